/*
 * Keeps flags eight to a byte, lowest bit first: index 10 is bit 2 of byte 1.
 */
#include "logic/wire/CustomBitArray.h"

namespace ClientLogic {

bool CustomBitArray<>::Set(int32_t idx, bool val) {
    if (idx < 0 || idx >= maxNum_) return false;
    uint8_t& byte = slots_.Data()[idx / 8];
    const auto bit = static_cast<uint8_t>(1 << idx % 8);
    byte = val ? byte | bit : byte & ~bit;
    return true;
}

int32_t CustomBitArray<>::GetValidNum() const {
    int32_t num = 0;
    for (int32_t i = 0; i < maxNum_; ++i) num += Get(i);
    return num;
}

// Clears whole bytes, so flags that share a byte with either end go too: 3 to 9 clears 0 to 15.
void CustomBitArray<>::CleanUp(int32_t idx1, int32_t idx2) {
    const int32_t end = std::min(idx2 / 8 + 1, slots_.Count());
    for (int32_t i = std::max(idx1, 0) / 8; i < end; ++i) slots_.Data()[i] = 0;
}

} // namespace ClientLogic
