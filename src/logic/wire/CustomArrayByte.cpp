/*
 * Converts between text and a fixed byte field padded with zeros.
 */
#include "logic/wire/CustomArrayByte.h"

#include "base/Text.h"

namespace ClientLogic {

void CustomArrayByte<>::SetString(std::string_view value) {
    // Without this a shorter value would leave the old tail behind it.
    CleanUp();
    std::copy_n(value.data(), std::min<std::size_t>(value.size(), GetMaxNum()), slots_.begin());
}

// In a field of four, 0 0 a b reads as "ab", while 0 a 0 0 keeps its leading zero.
std::string CustomArrayByte<>::GetString() const {
    std::string_view text(reinterpret_cast<const char*>(slots_.begin()), GetMaxNum());
    const std::size_t last = text.find_last_not_of('\0');
    if (last == text.npos) return {};
    // Only a full field loses the zeros before its text.
    if (last + 1 == text.size())
        text.remove_prefix(text.find_first_not_of('\0'));
    else
        text = text.substr(0, last + 1);
    return base::ValidUtf8(text);
}

} // namespace ClientLogic
