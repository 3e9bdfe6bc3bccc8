#pragma once

#include <cstdint>
#include <span>

namespace DesModule {

/// A block cipher with the rounds and tables of DES, but not its ciphertext: the bits of a byte count from the lowest
/// one, and the halves aren't exchanged at the end. It keeps nothing between calls.
class Des {
public:
    static constexpr bool DES_ENCRYPT = false, DES_DECRYPT = true;

    /// Whole blocks of 8 bytes, each by itself; `Out` may be `In`. A `keylen` above 8 chooses the triple form with two
    /// keys. False when there is nothing to do. An error for a key above 16 bytes, and for arrays that end in a block.
    static bool Des_Go(std::span<std::uint8_t> Out, std::span<const std::uint8_t> In, std::int64_t datalen,
                       std::span<const std::uint8_t> Key, int keylen, bool Type);
};

} // namespace DesModule
