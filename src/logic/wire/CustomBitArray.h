#pragma once

#include "logic/wire/PacketStream.h"
#include "logic/wire/Slots.h"

namespace ClientLogic {

/// A fixed number of flags, eight to a byte, the first one lowest. Bits past the last flag travel and compare as well.
template<int N = AnyCapacity>
class CustomBitArray;

template<>
class CustomBitArray<AnyCapacity> {
public:
    explicit CustomBitArray(int32_t max_num) : slots_((max_num + 7) / 8), maxNum_(max_num) { CleanUp(); }
    CustomBitArray(const CustomBitArray&) = default;
    CustomBitArray& operator=(const CustomBitArray& other) {
        CopyFrom(other);
        return *this;
    }

    int32_t GetMaxNum() const { return maxNum_; }
    bool Get(int32_t idx, bool defaultval = false) const {
        return idx < 0 || idx >= maxNum_ ? defaultval : slots_.Data()[idx / 8] >> idx % 8 & 1;
    }
    bool operator[](int32_t index) const { return Get(index); }
    /// False when there is no such flag.
    bool Set(int32_t idx, bool val);
    int32_t GetValidNum() const;
    std::span<uint8_t> GetData() { return {slots_.begin(), slots_.end()}; }

    void CleanUp() { std::fill(slots_.begin(), slots_.end(), 0); }
    /// Clears the whole bytes that hold the two flags and those between.
    void CleanUp(int32_t idx1, int32_t idx2);
    /// As many bytes as this array has: ArgumentError for a shorter source.
    void CopyFrom(const CustomBitArray& src) {
        src.slots_.Require(slots_.Count());
        std::copy_n(src.slots_.begin(), slots_.Count(), slots_.begin());
    }
    bool Compare(const CustomBitArray& src) const {
        return std::equal(slots_.begin(), slots_.end(), src.slots_.begin(), src.slots_.end());
    }
    friend bool operator==(const CustomBitArray& src1, const CustomBitArray& src2) { return src1.Compare(src2); }
    uint32_t GetPacketSize() const { return slots_.Count(); }
    void Read(PacketStream& stream) { stream.ReadBytes(slots_.Data(), slots_.Count()); }
    void Write(PacketStream& stream) const { stream.WriteBytes(slots_.Data(), slots_.Count()); }

protected:
    CustomBitArray(uint8_t* place, int32_t bytes) : slots_(place, bytes) {}
    void SetMaxNum(int32_t max_num) { maxNum_ = max_num; }

private:
    detail::Slots<uint8_t> slots_;
    int32_t maxNum_ = 0;
};

template<int N>
class CustomBitArray : public detail::Inside<CustomBitArray<>, uint8_t, (N + 7) / 8> {
public:
    CustomBitArray() {
        this->SetMaxNum(N);
        this->CleanUp();
    }
    CustomBitArray(const CustomBitArray& other) : CustomBitArray() { this->CopyFrom(other); }
    CustomBitArray& operator=(const CustomBitArray&) = default;
};

} // namespace ClientLogic
