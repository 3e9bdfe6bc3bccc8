#pragma once

#include <cstdint>
#include <span>

namespace ClientLogic {

/// The run-length code of small message bodies. A byte of 0x80 + n (n below 32) stands for n times the byte behind it.
class QCompress {
public:
    /// Returns the number of bytes written. The output needs room for twice the input.
    static int32_t Compress(std::span<const uint8_t> input, std::span<uint8_t> output);
    /// Returns the number of bytes written; what has no room is cut.
    static int32_t Decompress(std::span<const uint8_t> input, std::span<uint8_t> output);
};

} // namespace ClientLogic
