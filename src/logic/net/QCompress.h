#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace ClientLogic {

/// The run-length code of small message bodies. A byte of 0x80 + n (n below 32) stands for n times the byte behind it.
class QCompress {
public:
    /// Returns the number of bytes written. Twice the input is always room enough; in less, the code may end early.
    static int32_t Compress(std::span<const uint8_t> input, std::span<uint8_t> output);
    /// Returns the number of bytes written; what has no room is cut.
    static int32_t Decompress(std::span<const uint8_t> input, std::span<uint8_t> output);

    // The protocol has a mode for a code by byte maps, but no such code: both directions yield nothing.
    using ByteMap = std::array<uint8_t, 256>;
    static int32_t Compress_Short(std::span<const uint8_t>, std::span<uint8_t>, const ByteMap&) { return 0; }
    static int32_t Decompress_Short(std::span<const uint8_t>, std::span<uint8_t>, const ByteMap&) { return 0; }
    static void Compress_Short_CreateByteMap(ByteMap& byte_map, ByteMap& dec_byte_map);
};

} // namespace ClientLogic
