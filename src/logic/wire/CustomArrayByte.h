#pragma once

#include "logic/wire/PacketStream.h"
#include "logic/wire/Slots.h"

namespace ClientLogic {

/// A field of a fixed number of bytes: mostly a text, padded with zeros, else opaque bytes.
template<int N = AnyCapacity>
class CustomArrayByte;

template<>
class CustomArrayByte<AnyCapacity> {
public:
    explicit CustomArrayByte(int32_t max_num) : slots_(max_num) { CleanUp(); }
    CustomArrayByte(const CustomArrayByte&) = default;
    CustomArrayByte& operator=(const CustomArrayByte& other) {
        CopyFrom(other);
        return *this;
    }

    int32_t GetMaxNum() const { return slots_.Count(); }
    std::span<uint8_t> GetBuf() { return {slots_.begin(), slots_.end()}; }
    std::span<const uint8_t> GetBuf() const { return {slots_.begin(), slots_.end()}; }

    /// Cut to the field, also inside a character.
    void SetString(std::string_view value);
    /// Up to the last byte that is not 0; a character that was cut shows as U+FFFD.
    std::string GetString() const;

    bool Compare(const CustomArrayByte& Dest) const {
        return ValueHelper::Memcmp_Byte(GetBuf(), 0, Dest.GetBuf(), 0, GetMaxNum());
    }
    // Both copy as many bytes as this field has: ArgumentError for a shorter other one.
    void CopyTo(CustomArrayByte& Dest) const {
        Dest.slots_.Require(GetMaxNum());
        Dest.CopyFrom(GetBuf());
    }
    void CopyFrom(const CustomArrayByte& Dest) {
        Dest.slots_.Require(GetMaxNum());
        CopyFrom(Dest.GetBuf());
    }
    /// Bytes that the source lacks stay as they are.
    void CopyFrom(std::span<const uint8_t> src) {
        std::copy_n(src.data(), std::min<std::size_t>(GetMaxNum(), src.size()), slots_.begin());
    }
    void CleanUp(int32_t = 0) { std::fill(slots_.begin(), slots_.end(), 0); }
    uint32_t GetPacketSize() const { return GetMaxNum(); }
    void Read(PacketStream& stream) { stream.ReadBytes(slots_.Data(), GetMaxNum()); }
    void Write(PacketStream& stream) const { stream.WriteBytes(slots_.Data(), GetMaxNum()); }

protected:
    CustomArrayByte(uint8_t* place, int32_t max_num) : slots_(place, max_num) {}

private:
    detail::Slots<uint8_t> slots_;
};

template<int N>
class CustomArrayByte : public detail::Inside<CustomArrayByte<>, uint8_t, N> {
public:
    CustomArrayByte() { this->CleanUp(); }
};

} // namespace ClientLogic
