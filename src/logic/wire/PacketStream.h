#pragma once

#include "logic/support/ValueHelper.h"

#include <limits>
#include <string_view>

namespace ClientLogic {

/// Reads and writes the fields of a message body in a buffer of the caller: little-endian, one after another, without
/// tags, lengths or padding.
///
/// A read past the end fails, and from then on the stream neither reads nor writes until the next Init. A write that
/// does not fit is left out alone, and noted. So a record needs no test of its own: the frame layer compares the sizes
/// at the end.
class PacketStream {
public:
    /// Of a longer buffer only the first max_size bytes are used.
    void Init(std::span<uint8_t> buffer, int32_t max_size = std::numeric_limits<int32_t>::max());
    int32_t GetReadSize() const { return readSize_; }
    int32_t GetWriteSize() const { return writeSize_; }
    bool IsFail() const { return isFail_; }
    /// A write didn't fit, or a text was longer than its length can tell.
    bool IsCut() const { return isCut_; }

    bool WriteBytes(const void* bytes, int32_t size) {
        if (isFail_ || size < 0 || size > maxSize_ - writeSize_) {
            isCut_ = true;
            return false;
        }
        if (size > 0) std::memmove(buffer_ + writeSize_, bytes, size); // a script may pass the buffer itself
        writeSize_ += size;
        return true;
    }
    bool ReadBytes(void* bytes, int32_t size) {
        const uint8_t* from = Take(size);
        if (!isFail_ && size > 0) std::memmove(bytes, from, size);
        return !isFail_;
    }
    /// Moves past the next bytes and shows them in place; null when they aren't there.
    const uint8_t* Take(int32_t size) {
        if (isFail_ || size < 0 || size > maxSize_ - readSize_) {
            isFail_ = true;
            return nullptr;
        }
        readSize_ += size;
        return buffer_ + readSize_ - size;
    }

    /// The type is always named, `stream.Write<uint8_t>(a + b)`: sums of small integers are ints, and would take 4
    /// bytes.
    template<class T>
    bool Write(std::type_identity_t<T> value) {
        static_assert(std::is_arithmetic_v<T>);
        return WriteBytes(&value, sizeof(T));
    }
    /// A failed read leaves the value as it is, or 0 for uint16_t. Only the byte 1 is true.
    template<class T>
    bool Read(T& value) {
        static_assert(std::is_arithmetic_v<T>);
        if constexpr (std::is_same_v<T, bool>) {
            uint8_t byte;
            if (!ReadBytes(&byte, 1)) return false;
            value = byte == 1;
            return true;
        } else {
            if (ReadBytes(&value, sizeof(T))) return true;
            if constexpr (std::is_same_v<T, uint16_t>) value = 0;
            return false;
        }
    }

    /// The count of a list or the length of a text, in 1, 2 or 4 bytes.
    void WriteCount(int32_t count, int32_t width);
    /// When it can't be read, a count of 1 or 2 bytes is 0 and one of 4 bytes stays the previous one.
    int32_t ReadCount(int32_t width, int32_t previous = 0);
    /// Any width but 1 and 2 stands for 4.
    static constexpr int32_t CountWidth(int32_t width) { return width == 1 || width == 2 ? width : 4; }

    // What scripts call by name. The readers answer the largest value when the bytes aren't there, but false and, for
    // ReadUShort, 0.
    bool WriteBool(bool value) { return Write<bool>(value); }
    bool WriteByte(uint8_t value) { return Write<uint8_t>(value); }
    bool WriteShort(int16_t value) { return Write<int16_t>(value); }
    bool WriteUShort(uint16_t value) { return Write<uint16_t>(value); }
    bool WriteInt(int32_t value) { return Write<int32_t>(value); }
    bool WriteUInt(uint32_t value) { return Write<uint32_t>(value); }
    bool WriteLong(int64_t value) { return Write<int64_t>(value); }
    bool WriteULong(uint64_t value) { return Write<uint64_t>(value); }
    bool WriteFloat(float value) { return Write<float>(value); }
    bool ReadBool() { return ReadOr(false); }
    uint8_t ReadByte() { return ReadOr(std::numeric_limits<uint8_t>::max()); }
    int16_t ReadShort() { return ReadOr(std::numeric_limits<int16_t>::max()); }
    uint16_t ReadUShort() { return ReadOr(uint16_t{0}); }
    int32_t ReadInt() { return ReadOr(std::numeric_limits<int32_t>::max()); }
    uint32_t ReadUInt() { return ReadOr(std::numeric_limits<uint32_t>::max()); }
    int64_t ReadLong() { return ReadOr(std::numeric_limits<int64_t>::max()); }
    uint64_t ReadULong() { return ReadOr(std::numeric_limits<uint64_t>::max()); }
    float ReadFloat() { return ReadOr(std::numeric_limits<float>::max()); }

    /// Texts go out as their length in bytes and their UTF-8. A length that is too large for its width keeps its low
    /// bits, and so many bytes of the text follow.
    bool WriteString(std::string_view value) { return WriteText<int32_t>(value); }
    bool WriteUShortString(std::string_view value) { return WriteText<uint16_t>(value); }
    bool WriteByteString(std::string_view value) { return WriteText<uint8_t>(value); }
    /// False, with the text as it was, for an empty text too.
    bool ReadString(std::string& value) { return ReadText<int32_t>(value); }
    bool ReadUShortString(std::string& value) { return ReadText<uint16_t>(value); }
    bool ReadByteString(std::string& value) { return ReadText<uint8_t>(value); }

    /// The first bytes of an array; nothing at all when it has fewer.
    bool WriteWriteSize(std::span<const uint8_t> buf, int32_t write_size) {
        return WriteBytes(buf.data(), write_size <= std::ssize(buf) ? write_size : -1);
    }
    bool ReadReadSize(std::span<uint8_t> buf, int32_t read_size) {
        return read_size <= std::ssize(buf) && ReadBytes(buf.data(), read_size);
    }
    /// Arrays travel without a count: the reader fills as many values as it is given, with 0 when they aren't there.
    bool WriteArrayByte(std::span<const uint8_t> values) { return WriteArray(values); }
    bool WriteArrayShort(std::span<const int16_t> values) { return WriteArray(values); }
    bool WriteArrayUShort(std::span<const uint16_t> values) { return WriteArray(values); }
    bool WriteArrayInt(std::span<const int32_t> values) { return WriteArray(values); }
    bool WriteArrayUInt(std::span<const uint32_t> values) { return WriteArray(values); }
    bool ReadArrayByte(std::span<uint8_t> values) { return ReadBytes(values.data(), Size(values)); }
    bool ReadArrayShort(std::span<int16_t> values) { return ReadArray(values); }
    bool ReadArrayUShort(std::span<uint16_t> values) { return ReadArray(values); }
    bool ReadArrayInt(std::span<int32_t> values) { return ReadArray(values); }
    bool ReadArrayUInt(std::span<uint32_t> values) { return ReadArray(values); }

private:
    template<class T>
    T ReadOr(T failure) {
        Read(failure);
        return failure;
    }
    template<class Length>
    bool WriteText(std::string_view value);
    template<class Length>
    bool ReadText(std::string& value);
    template<class T>
    static int32_t Size(std::span<T> values) {
        return static_cast<int32_t>(std::min<std::size_t>(values.size_bytes(), std::numeric_limits<int32_t>::max()));
    }
    template<class T>
    bool WriteArray(std::span<T> values) {
        return WriteBytes(values.data(), Size(values));
    }
    template<class T>
    bool ReadArray(std::span<T> values) {
        if (ReadBytes(values.data(), Size(values))) return true;
        std::fill(values.begin(), values.end(), T());
        return false;
    }

    uint8_t* buffer_ = nullptr;
    int32_t maxSize_ = 0;
    int32_t readSize_ = 0;
    int32_t writeSize_ = 0;
    bool isFail_ = false, isCut_ = false;
};

} // namespace ClientLogic
