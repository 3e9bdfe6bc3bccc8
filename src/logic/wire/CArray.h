#pragma once

#include "logic/wire/PacketStream.h"
#include "logic/wire/Slots.h"

namespace ClientLogic {

template<class T, int N = AnyCapacity>
class CArray;

/// A fixed number of values; all of them travel, without a count. Used as a set of ids it has free slots, which hold
/// the invalid id.
template<class T>
class CArray<T, AnyCapacity> {
public:
    explicit CArray(int32_t max_num, T default_val = T()) : slots_(max_num) { CleanUp(default_val); }
    CArray(const CArray&) = default;
    CArray& operator=(const CArray& other) {
        CopyFrom(other);
        return *this;
    }

    std::span<T> GetBuf() { return {begin(), end()}; }
    T* begin() { return slots_.begin(); }
    T* end() { return slots_.end(); }
    const T* begin() const { return slots_.begin(); }
    const T* end() const { return slots_.end(); }
    /// Outside the array a read gives zero and a write is lost.
    T& operator[](int32_t index) { return slots_[index]; }
    T operator[](int32_t index) const { return slots_[index]; }
    int32_t GetSize() const { return slots_.Count(); }
    int32_t GetMaxSize() const { return slots_.Count(); }

    /// -1 when no slot is free. A value may be there twice.
    int32_t Add(T var) {
        const int32_t free = slots_.Find(slots_.Free(), GetSize());
        return free < 0 ? -1 : Set(free, var);
    }
    /// -1 for the invalid id too.
    int32_t Find(T var) const { return var == slots_.Free() ? -1 : slots_.Find(var, GetSize()); }
    int32_t Set(int32_t idx, T var) {
        if (!slots_.Has(idx)) return -1;
        slots_[idx] = var;
        return idx;
    }
    /// The first slot that holds var takes invalid_val.
    void Remove(T var, T invalid_val) { slots_[slots_.Find(var, GetSize())] = invalid_val; }
    bool IsEmpty() const {
        return std::all_of(begin(), end(), [](const T& value) { return value == detail::Slots<T>::Free(); });
    }
    bool IsFull() const { return slots_.Find(slots_.Free(), GetSize()) < 0; }
    /// Over the slots of this array; false for a shorter source.
    bool Compare(const CArray& src) const {
        return src.GetSize() >= GetSize() && std::equal(begin(), end(), src.begin());
    }

    void CleanUp(T memset_val) { std::fill(begin(), end(), memset_val); }
    /// As many slots as both have.
    void CopyFrom(const CArray& src) { std::copy_n(src.begin(), std::min(GetSize(), src.GetSize()), begin()); }
    uint32_t GetPacketSize() const { return slots_.Bytes(); }
    void Read(PacketStream& stream) { slots_.ReadBlock(stream, GetSize()); }
    void Write(PacketStream& stream) const { slots_.WriteBlock(stream, GetSize()); }

protected:
    CArray(T* place, int32_t max_num) : slots_(place, max_num) {}

private:
    detail::Slots<T> slots_;
};

template<class T, int N>
class CArray : public detail::Inside<CArray<T>, T, N> {
public:
    explicit CArray(T default_val = T()) { this->CleanUp(default_val); }
};

extern template class CArray<uint8_t>;
extern template class CArray<int16_t>;
extern template class CArray<uint16_t>;
extern template class CArray<int32_t>;
extern template class CArray<uint32_t>;
extern template class CArray<int64_t>;
extern template class CArray<uint64_t>;

} // namespace ClientLogic
