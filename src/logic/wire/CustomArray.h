#pragma once

#include "logic/wire/IPacket.h"
#include "logic/wire/Slots.h"

#include <functional>

namespace ClientLogic {

namespace detail {

/// One clean record of a class, for everybody to compare with and to read where nothing was ever written.
template<ICustomArray T>
const T& Clean() {
    static const T& clean = []() -> const T& {
        T& record = *new T();
        record.CleanUp();
        return record;
    }();
    return clean;
}

/// A record is found by its `bool Equals(const T&) const`, mostly a comparison of ids. Without one it equals only
/// itself.
template<class T>
bool Same(const T& a, const T& b) {
    if constexpr (requires { a.Equals(b); })
        return a.Equals(b);
    else
        return &a == &b;
}
/// A record that equals a clean one is a hole in its list, unless its class answers `bool IsHole() const` itself.
template<class T>
bool IsHole(const T& record) {
    if constexpr (requires { record.IsHole(); })
        return record.IsHole();
    else
        return Same(record, Clean<T>());
}

} // namespace detail

template<class T, int N = AnyCapacity, class Count = uint8_t>
class CustomArray;

/// A list of up to N records: a count travels, then the records. Removing leaves a hole, which the next Add fills.
///
/// Every slot of the capacity can be read and written, whatever the count. Records are made up to the highest slot that
/// was reached, and then stay where they are as long as the list lives; the slots above read as clean.
template<class T>
class CustomArray<T, AnyCapacity, uint8_t> {
public:
    /// With a count of 1, 2 or 4 bytes.
    explicit CustomArray(int32_t max_num, int32_t countWidth = 1)
        : maxNum_(max_num), countWidth_(PacketStream::CountWidth(countWidth)) {
        if (max_num < 0) throw base::Overflow("a list of " + std::to_string(max_num) + " records");
    }
    CustomArray(const CustomArray& other) : CustomArray(other.maxNum_, other.countWidth_) { CopyFrom(other); }
    CustomArray& operator=(const CustomArray& other) {
        CopyFrom(other);
        return *this;
    }
    ~CustomArray() {
        std::destroy_n(list_, made_);
        if (list_) std::allocator<T>().deallocate(list_, maxNum_);
    }

    int32_t GetSize() const { return num_; }
    /// The count within the capacity, which no operation lets it leave.
    int32_t FixNum() const { return num_; }
    int32_t GetMaxNum() const { return maxNum_; }
    bool IsEmpty() const { return num_ == 0; }
    bool IsFull() const { return num_ >= maxNum_; }

    // the used records
    T* begin() { return list_; }
    T* end() { return list_ + num_; }
    const T* begin() const { return list_; }
    const T* end() const { return list_ + num_; }
    /// All slots, also those beyond the count.
    std::span<T> ToArray() {
        Make(maxNum_);
        return {list_, list_ + maxNum_};
    }
    /// Any slot, whatever the count. Outside the capacity it is a new record that the list does not keep.
    T& operator[](int32_t index) {
        if (index < 0 || index >= maxNum_) return detail::Outside<T>();
        Make(index + 1);
        return list_[index];
    }
    const T& operator[](int32_t index) const { return index >= 0 && index < made_ ? list_[index] : detail::Clean<T>(); }

    /// Looks beyond the count too.
    int32_t Find(const T& var) const { return FindUpTo(made_, var); }
    /// A clean record when there is none. To change a found record, take its index from Find.
    const T& FindItem(const T& var) const { return (*this)[Find(var)]; }
    int32_t FindEmpty() const {
        const T* hole = std::find_if(begin(), end(), detail::IsHole<T>);
        return hole == end() ? -1 : static_cast<int32_t>(hole - list_);
    }
    /// Into the first hole, else at the end; -1 when the list is full. The same key may be there twice.
    int32_t Add(const T& var) {
        int32_t index = FindEmpty();
        if (index < 0 && !IsFull()) index = num_;
        if (index >= 0) Update(index, var);
        return index;
    }
    /// Adds the record, but a full list drops its first one and its holes before.
    void Push(const T& var) {
        if (IsFull() && num_ > 0) {
            for (int32_t i = 1; i < num_; ++i) list_[i - 1].CopyFrom(list_[i]);
            list_[--num_].CleanUp();
            Shrink();
        }
        Add(var);
    }
    /// Into any slot; the count grows to take it in.
    void Update(int32_t index, const T& var) {
        if (index == -1 || index >= maxNum_) return;
        if (index < 0) base::ThrowIndexOutOfRange(index, maxNum_);
        (*this)[index].CopyFrom(var);
        num_ = std::max(num_, index + 1);
    }
    /// Makes a hole, or puts another record in the place.
    void Remove(const T& var, const T& invalid_val = detail::Clean<T>()) {
        const int32_t index = FindUpTo(num_, var);
        if (index >= 0) list_[index].CopyFrom(invalid_val);
    }
    void Remove(int32_t idx, const T& invalid_val = detail::Clean<T>()) {
        if (idx < 0 || idx >= maxNum_) base::ThrowIndexOutOfRange(idx, maxNum_);
        (*this)[idx].CopyFrom(invalid_val);
    }
    /// Closes the holes; the records keep their order.
    void Shrink() {
        int32_t kept = 0;
        for (int32_t i = 0; i < num_; ++i) {
            if (detail::IsHole(list_[i])) continue;
            if (kept != i) {
                list_[kept].CopyFrom(list_[i]);
                list_[i].CleanUp();
            }
            ++kept;
        }
        num_ = kept;
    }
    /// Drops the holes at the end.
    void TrimEnd() {
        while (num_ > 0 && detail::IsHole(list_[num_ - 1])) --num_;
    }

    void CleanUp(int32_t = 0) {
        num_ = 0;
        std::for_each(list_, list_ + made_, [](T& record) { record.CleanUp(); });
    }
    /// As many slots as both have. The width of the count stays: it belongs to the layout of the message.
    void CopyFrom(const CustomArray& src) {
        if (&src == this) return;
        const int32_t copied = std::min(src.made_, maxNum_);
        Make(copied);
        for (int32_t i = 0; i < copied; ++i) list_[i].CopyFrom(src.list_[i]);
        for (int32_t i = copied; i < made_; ++i) list_[i].CleanUp();
        num_ = std::min(src.num_, maxNum_);
    }
    uint32_t GetPacketSize() const {
        uint32_t size = countWidth_;
        for (const T& record : *this) size += record.GetPacketSize();
        return size;
    }
    /// A count beyond the capacity reads as an empty list.
    void Read(PacketStream& stream) {
        const int32_t count = stream.ReadCount(countWidth_, num_);
        num_ = count > 0 && count <= maxNum_ ? count : 0;
        Make(num_);
        for (T& record : *this) record.Read(stream);
    }
    void Write(PacketStream& stream) const {
        stream.WriteCount(num_, countWidth_);
        for (const T& record : *this) record.Write(stream);
    }

private:
    int32_t FindUpTo(int32_t count, const T& var) const {
        for (int32_t i = 0; i < count; ++i)
            if (!detail::IsHole(list_[i]) && detail::Same(list_[i], var)) return i;
        return -1;
    }
    void Make(int32_t count) {
        if (made_ >= count) return;
        if (!list_) list_ = std::allocator<T>().allocate(maxNum_);
        for (; made_ < count; ++made_) std::construct_at(list_ + made_)->CleanUp();
    }

    T* list_ = nullptr;
    int32_t made_ = 0;
    int32_t num_ = 0;
    int32_t maxNum_;
    int32_t countWidth_;
};

template<class T, int N, class Count>
class CustomArray : public CustomArray<T> {
public:
    static_assert(sizeof(Count) == 4 || N < 1 << 8 * sizeof(Count), "the count needs more bytes");
    CustomArray() : CustomArray<T>(N, sizeof(Count)) {}
};

/// A fixed number of records; all of them travel, without a count.
template<class T, int N>
class CArrayEx {
public:
    std::span<T> GetBuf() { return list_; }
    T* begin() { return list_; }
    T* end() { return list_ + N; }
    const T* begin() const { return list_; }
    const T* end() const { return list_ + N; }
    /// Outside the array it is a new record that the array does not keep.
    T& operator[](int32_t index) { return index >= 0 && index < N ? list_[index] : detail::Outside<T>(); }
    const T& operator[](int32_t index) const { return index >= 0 && index < N ? list_[index] : detail::Outside<T>(); }
    static constexpr int32_t GetSize() { return N; }

    void CleanUp(int32_t = 0) {
        for (T& record : list_) record.CleanUp();
    }
    void CopyFrom(const CArrayEx& src) {
        for (int32_t i = 0; i < N; ++i) list_[i].CopyFrom(src.list_[i]);
    }
    /// Counts every record like a new one, whatever it holds.
    static uint32_t GetPacketSize() {
        static const uint32_t size = T().GetPacketSize() * N;
        return size;
    }
    void Read(PacketStream& stream) {
        for (T& record : list_) record.Read(stream);
    }
    void Write(PacketStream& stream) const {
        for (const T& record : list_) record.Write(stream);
    }

private:
    T list_[N];
};

} // namespace ClientLogic
