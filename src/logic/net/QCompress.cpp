/*
 * Packs runs of equal bytes into a count byte and the value, and unpacks them again. Both
 * directions make one pass over the caller's spans and stop when the input ends or the output
 * lacks room.
 */
#include "logic/net/QCompress.h"

#include <algorithm>
#include <cstring>

namespace ClientLogic {

namespace {
constexpr uint8_t Token = 0x80; // to 0x9F
constexpr std::ptrdiff_t MaxRun = 31;
} // namespace

int32_t QCompress::Compress(std::span<const uint8_t> input, std::span<uint8_t> output) {
    const uint8_t *in = input.data(), *const end = in + input.size();
    uint8_t *out = output.data(), *const limit = out + output.size();
    // One pass writes up to two bytes, so it starts only with room for both.
    while (in < end && limit - out >= 2) {
        const uint8_t value = *in;
        const uint8_t* const runEnd = in + std::min(end - in, MaxRun);
        const uint8_t* next = in + 1;
        while (next < runEnd && *next == value) ++next;
        // The peer expects a lone 0xA0 escaped too when it ends the body.
        const uint8_t lastEscaped = next == end ? 0xA0 : 0x9F;
        // A lone byte from 0x80 to 0x9F would be read as a count, so it is written as a run of
        // one: 0x85 becomes 0x81 0x85. Three times 0x41 becomes 0x83 0x41, and 40 equal bytes
        // split into runs of 31 and 9.
        if (next - in > 1 || (value >= Token && value <= lastEscaped))
            *out++ = static_cast<uint8_t>(Token | (next - in));
        *out++ = value;
        in = next;
    }
    return static_cast<int32_t>(out - output.data());
}

int32_t QCompress::Decompress(std::span<const uint8_t> input, std::span<uint8_t> output) {
    const uint8_t *in = input.data(), *const end = in + input.size();
    uint8_t *out = output.data(), *const limit = out + output.size();
    while (in < end && out < limit) {
        const uint8_t value = *in++;
        // A count byte with nothing behind it is taken as a plain byte.
        if ((value & 0xE0) != Token || in == end) {
            *out++ = value;
            continue;
        }
        const auto count = std::min<std::ptrdiff_t>(value & MaxRun, limit - out);
        std::memset(out, *in++, static_cast<std::size_t>(count));
        out += count;
    }
    return static_cast<int32_t>(out - output.data());
}

void QCompress::Compress_Short_CreateByteMap(ByteMap& byte_map, ByteMap& dec_byte_map) {
    // The map is its own inverse, 10 to 245 and back to 10, so both arrays get the same values.
    for (std::size_t k = 0; k < byte_map.size(); ++k) byte_map[k] = dec_byte_map[k] = static_cast<uint8_t>(255 - k);
}

} // namespace ClientLogic
