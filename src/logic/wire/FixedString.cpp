/*
 * Reads a text with its length in front and turns invalid UTF-8 into valid, compiled here for the
 * three length types.
 */
#include "logic/wire/FixedString.h"

#include "base/Text.h"

namespace ClientLogic {

template<class Length>
void FixedString<Length, AnyCapacity>::Read(PacketStream& stream) {
    const int32_t length = stream.ReadCount(sizeof(Length));
    // A rejected length has already been consumed, so the next field is read from right behind it.
    if (length < 1 || length > maxNum_) return;
    text_.assign(length, '\0');
    stream.ReadBytes(text_.data(), length);
    if (!base::IsValidUtf8(text_)) text_ = base::ValidUtf8(text_);
}

template class FixedString<uint8_t>;
template class FixedString<uint16_t>;
template class FixedString<int32_t>;

} // namespace ClientLogic
