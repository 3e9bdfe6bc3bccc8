/*
 * Rewrites a text unit by unit so that control characters show as harmless signs, and line breaks
 * as indented lines behind a bar.
 */
#include "client/Terminal.h"

#include "base/Text.h"

std::string ForTerminal(std::string_view text) {
    // Adding 0x2400 gives the Unicode picture of a control character: escape, 0x1B, becomes
    // 0x241B.
    constexpr char16_t Pictures = 0x2400, Delete = 0x7F, Unprintable = 0xFFFD;
    // Inclusive ranges: delete and the C1 controls, then line separators and marks that change the
    // writing direction.
    constexpr std::pair<char16_t, char16_t> Steering[] = {
        {Delete, 0x9F}, {0x61C, 0x61C}, {0x200E, 0x200F}, {0x2028, 0x202E}, {0x2066, 0x2069}};
    const auto steers = [&](char16_t unit) {
        return std::ranges::any_of(Steering, [=](auto& range) { return unit >= range.first && unit <= range.second; });
    };
    std::u16string shown;
    for (const char16_t unit : base::Utf16Units(base::TrimEnd(text))) {
        if (unit == '\n')
            shown += u"\n          | ";
        else if (unit == '\t')
            shown += u"    ";
        else if (unit < ' ')
            shown += static_cast<char16_t>(Pictures + unit);
        else if (steers(unit))
            shown += Unprintable;
        else
            shown += unit;
    }
    return base::FromUtf16(shown);
}
