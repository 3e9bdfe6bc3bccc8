/*
 * Prepares the stream for a buffer and moves counts, and texts with their length in front, through
 * the byte methods of the header, which keep the bounds and the failure state.
 */
#include "logic/wire/PacketStream.h"

#include "base/Text.h"

#include <bit>

namespace ClientLogic {

static_assert(std::endian::native == std::endian::little, "values go to and from the wire as they lie in memory");

void PacketStream::Init(std::span<uint8_t> buffer, int32_t max_size) {
    buffer_ = buffer.data();
    maxSize_ = std::clamp<int32_t>(max_size, 0, Size(buffer));
    readSize_ = writeSize_ = 0;
    isFail_ = isCut_ = false;
}

void PacketStream::WriteCount(int32_t count, int32_t width) { WriteBytes(&count, CountWidth(width)); }

int32_t PacketStream::ReadCount(int32_t width, int32_t previous) {
    width = CountWidth(width);
    // A narrow read fills only the low bytes, so the others must start as 0. A count of 4 bytes
    // starts as the previous one, which a failed read leaves in place.
    int32_t count = width == 4 ? previous : 0;
    ReadBytes(&count, width);
    return count;
}

template<class Length>
bool PacketStream::WriteText(std::string_view value) {
    const auto length = static_cast<Length>(value.size());
    // A text of 300 bytes with a uint8_t length goes out as the length 44 and its first 44 bytes,
    // and counts as cut.
    isCut_ |= static_cast<std::size_t>(length) != value.size();
    return Write<Length>(length) && WriteBytes(value.data(), static_cast<int32_t>(length));
}

template<class Length>
bool PacketStream::ReadText(std::string& value) {
    Length length = 0;
    // A zero or negative length ends here with its own bytes consumed, but doesn't put the stream
    // into the failed state.
    if (!Read(length) || static_cast<int32_t>(length) <= 0) return false;
    const uint8_t* text = Take(length);
    if (!text) return false;
    value = base::ValidUtf8({reinterpret_cast<const char*>(text), static_cast<std::size_t>(length)});
    return true;
}

template bool PacketStream::WriteText<uint8_t>(std::string_view);
template bool PacketStream::WriteText<uint16_t>(std::string_view);
template bool PacketStream::WriteText<int32_t>(std::string_view);
template bool PacketStream::ReadText<uint8_t>(std::string&);
template bool PacketStream::ReadText<uint16_t>(std::string&);
template bool PacketStream::ReadText<int32_t>(std::string&);

} // namespace ClientLogic
