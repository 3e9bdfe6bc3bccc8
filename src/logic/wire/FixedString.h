#pragma once

#include "logic/wire/PacketStream.h"
#include "logic/wire/Slots.h"

namespace ClientLogic {

/// A text that travels with its length in front, as wide as Length, and with at most N bytes. Here it may be longer.
template<class Length, int N = AnyCapacity>
class FixedString;

template<class Length>
class FixedString<Length, AnyCapacity> {
public:
    explicit FixedString(int32_t max_num) : maxNum_(std::max(max_num, 0)) {}
    FixedString(const FixedString&) = default;
    /// The text only: how much of it travels is a property of the field.
    FixedString& operator=(const FixedString& other) {
        CopyFrom(other);
        return *this;
    }

    void SetString(std::string_view value) { text_ = value; }
    const std::string& GetString() const { return text_; }

    void CleanUp() { text_.clear(); }
    void CopyFrom(const FixedString& src) { text_ = src.text_; }
    uint32_t GetPacketSize() const { return sizeof(Length) + SentSize(); }
    /// A length of 0 or beyond the maximum leaves the text as it is. Bytes that the stream lacks read as zeros.
    void Read(PacketStream& stream);
    /// The cut may fall inside a character.
    void Write(PacketStream& stream) const {
        stream.WriteCount(SentSize(), sizeof(Length));
        stream.WriteBytes(text_.data(), SentSize());
    }

private:
    int32_t SentSize() const { return static_cast<int32_t>(std::min<std::size_t>(text_.size(), maxNum_)); }

    std::string text_;
    int32_t maxNum_;
};

template<class Length, int N>
class FixedString : public FixedString<Length> {
public:
    static_assert(sizeof(Length) == 4 || N < 1 << 8 * sizeof(Length), "the length needs more bytes");
    FixedString() : FixedString<Length>(N) {}
};

extern template class FixedString<uint8_t>;
extern template class FixedString<uint16_t>;
extern template class FixedString<int32_t>;

} // namespace ClientLogic
