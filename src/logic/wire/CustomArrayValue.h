#pragma once

#include "logic/wire/PacketStream.h"
#include "logic/wire/Slots.h"

namespace ClientLogic {

template<class T, int N = AnyCapacity, class Count = uint8_t>
class CustomArrayValue;

/// A list of up to N integers: a count travels, then the values. Free slots within the count hold the invalid id.
template<class T>
class CustomArrayValue<T, AnyCapacity, uint8_t> {
public:
    explicit CustomArrayValue(int32_t max_num) : slots_(max_num) {}
    /// With a count of 1, 2 or 4 bytes; its slots hold 0 until the first clean-up.
    CustomArrayValue(int32_t max_num, int32_t countWidth)
        : slots_(max_num), countWidth_(PacketStream::CountWidth(countWidth)) {
        std::fill(slots_.begin(), slots_.end(), T());
    }
    CustomArrayValue(const CustomArrayValue&) = default;
    CustomArrayValue& operator=(const CustomArrayValue& other) {
        CopyFrom(other);
        return *this;
    }

    int32_t GetMaxNum() const { return slots_.Count(); }
    int32_t GetSize() const { return num_; }
    void SetSize(int32_t val) { num_ = std::clamp(val, 0, GetMaxNum()); }
    /// All slots, also those beyond the count.
    std::span<T> ToArray() { return {slots_.begin(), slots_.end()}; }
    // the used ones
    const T* begin() const { return slots_.begin(); }
    const T* end() const { return slots_.begin() + num_; }
    /// Any slot, whatever the count. Outside the capacity a read gives zero and a write is lost.
    T& operator[](int32_t index) { return slots_[index]; }
    T operator[](int32_t index) const { return slots_[index]; }

    /// Into the first free used slot, else at the end; -1 when the list is full.
    int32_t Add(T var) {
        int32_t index = slots_.Find(slots_.Free(), num_);
        if (index < 0 && num_ < GetMaxNum()) index = num_++;
        if (index >= 0) slots_[index] = var;
        return index;
    }
    /// Places an argument; the count grows to take it in.
    void Set(int32_t vIdx, T var) {
        if (!slots_.Has(vIdx)) return;
        slots_[vIdx] = var;
        num_ = std::max(num_, vIdx + 1);
    }
    /// Looks beyond the count too; -1 for the invalid id.
    int32_t Find(T var) const { return var == slots_.Free() ? -1 : slots_.Find(var, GetMaxNum()); }
    /// The first used slot that holds var takes invalid_val.
    void Remove(T var, T invalid_val) { slots_[slots_.Find(var, num_)] = invalid_val; }
    /// All slots of this list, without the counts.
    bool Compare(const CustomArrayValue& Dest) const {
        for (int32_t i = 0; i < GetMaxNum(); ++i)
            if ((*this)[i] != Dest[i]) return false;
        return true;
    }

    void CleanUp(int32_t = 0) {
        num_ = 0;
        if (slots_.InUse()) std::fill(slots_.begin(), slots_.end(), slots_.Free());
    }
    /// As many slots as both have.
    void CopyFrom(const CustomArrayValue& Dest) {
        countWidth_ = Dest.countWidth_;
        SetSize(Dest.num_);
        if (Dest.slots_.InUse())
            std::copy_n(Dest.slots_.begin(), std::min(GetMaxNum(), Dest.GetMaxNum()), slots_.begin());
        else if (slots_.InUse())
            std::fill(slots_.begin(), slots_.end(), slots_.Free());
    }
    uint32_t GetPacketSize() const { return countWidth_ + num_ * sizeof(T); }
    /// A count beyond the capacity reads as an empty list.
    void Read(PacketStream& stream) {
        const int32_t count = stream.ReadCount(countWidth_, num_);
        num_ = count > 0 && count <= GetMaxNum() ? count : 0;
        if (num_ > 0) slots_.ReadBlock(stream, num_);
    }
    void Write(PacketStream& stream) const {
        stream.WriteCount(num_, countWidth_);
        if (num_ > 0) slots_.WriteBlock(stream, num_);
    }

protected:
    CustomArrayValue(T* place, int32_t max_num) : slots_(place, max_num) {}
    void SetCountWidth(int32_t width) { countWidth_ = width; }

private:
    detail::Slots<T> slots_;
    int32_t num_ = 0;
    int32_t countWidth_ = 1;
};

namespace detail {
/// Large lists cost nothing until they are used.
template<class T, int N>
class OnHeap : public CustomArrayValue<T> {
protected:
    OnHeap() : CustomArrayValue<T>(N) {}
};
template<class T, int N>
using ValueListBase = std::conditional_t<N * sizeof(T) <= 1024, Inside<CustomArrayValue<T>, T, N>, OnHeap<T, N>>;
} // namespace detail

template<class T, int N, class Count>
class CustomArrayValue : public detail::ValueListBase<T, N> {
public:
    static_assert(sizeof(Count) == 4 || N < 1 << 8 * sizeof(Count), "the count needs more bytes");
    CustomArrayValue() {
        this->SetCountWidth(sizeof(Count));
        this->CleanUp();
    }
};

extern template class CustomArrayValue<uint8_t>;
extern template class CustomArrayValue<int16_t>;
extern template class CustomArrayValue<uint16_t>;
extern template class CustomArrayValue<int32_t>;
extern template class CustomArrayValue<uint32_t>;
extern template class CustomArrayValue<int64_t>;
extern template class CustomArrayValue<uint64_t>;

/// Orders values from large to small. Scripts sort with these, and name them when they make a container.
template<class T>
class ComparerCustomArrayValue {
public:
    static const ComparerCustomArrayValue& GetStaticIns() {
        static const ComparerCustomArrayValue instance;
        return instance;
    }
    int32_t Compare(T x, T y) const { return y < x ? -1 : x < y ? 1 : 0; }
};
using ComparerCustomArrayValueByte = ComparerCustomArrayValue<uint8_t>;
using ComparerCustomArrayValueShort = ComparerCustomArrayValue<int16_t>;
using ComparerCustomArrayValueUshort = ComparerCustomArrayValue<uint16_t>;
using ComparerCustomArrayValueInt = ComparerCustomArrayValue<int32_t>;
using ComparerCustomArrayValueUInt = ComparerCustomArrayValue<uint32_t>;
using ComparerCustomArrayValueLong = ComparerCustomArrayValue<int64_t>;
using ComparerCustomArrayValueULong = ComparerCustomArrayValue<uint64_t>;

} // namespace ClientLogic
