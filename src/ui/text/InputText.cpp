/*
 * Converts emoticons between their typed and shown forms, and cuts UTF-8 text at whole characters.
 * Limit joins the two: it turns the input into tags, cuts it by weight and turns it back. No state
 * is kept, and what matches neither form is copied byte by byte.
 */
#include "ui/text/InputText.h"

#include "base/Text.h"

#include <algorithm>
#include <bit>

namespace {

bool IsDigitAt(std::string_view text, std::size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; }

/// Of the character that begins with this byte.
std::size_t LengthOf(char lead) {
    // The leading one bits give the length: 0xE4 is 1110 0100 and so 3. ASCII has none and is
    // raised to 1; a stray following byte counts as 1.
    return static_cast<std::size_t>(std::clamp(std::countl_one(static_cast<unsigned char>(lead)), 1, 6));
}

} // namespace

std::string InputText::TextToKeyboard(std::string_view msg) {
    constexpr std::string_view Opening = "<x=";
    std::string result;
    while (!msg.empty()) {
        const std::string_view rest = msg.starts_with(Opening) ? msg.substr(Opening.size()) : "";
        const std::size_t digits = !IsDigitAt(rest, 0) ? 0 : IsDigitAt(rest, 1) ? 2 : 1;
        // "<x=5>" becomes "#05" and "<x=12>" becomes "#12". With three digits, as in "<x=123>", no
        // bracket follows the second, and the text stays.
        if (digits > 0 && rest.substr(digits).starts_with('>')) {
            result.append(digits == 1 ? "#0" : "#").append(rest.substr(0, digits));
            msg = rest.substr(digits + 1);
        } else {
            result += msg.front();
            msg.remove_prefix(1);
        }
    }
    return result;
}

std::string InputText::KeyboardToText(std::string_view msg) {
    std::string result;
    while (!msg.empty()) {
        if (msg.front() == '#' && IsDigitAt(msg, 1) && IsDigitAt(msg, 2)) {
            // The leading zero is dropped, so "#05" gives "<x=5>". Just two digits are taken:
            // "#123" gives "<x=12>3".
            result.append("<x=").append(msg[1] == '0' ? msg.substr(2, 1) : msg.substr(1, 2)).append(">");
            msg.remove_prefix(3);
        } else {
            result += msg.front();
            msg.remove_prefix(1);
        }
    }
    return result;
}

// Stops at a last character whose bytes are incomplete, and doesn't count it.
int InputText::GetUtf8Len(std::string_view input) {
    int count = 0;
    for (; !input.empty() && LengthOf(input.front()) <= input.size(); input.remove_prefix(LengthOf(input.front())))
        ++count;
    return count;
}

std::string InputText::GetUtf8ByAscii(std::string_view input, int limit_num) {
    std::size_t end = 0;
    for (std::int64_t room = limit_num; end < input.size();) {
        const std::size_t length = LengthOf(input[end]);
        // With a limit of 10, "ab" takes 4 and two Chinese characters of three bytes take the
        // other 6. A limit below 2 gives an empty text.
        room -= static_cast<std::int64_t>(std::max<std::size_t>(length, 2));
        if (room < 0 || end + length > input.size()) break;
        end += length;
    }
    return std::string(input.substr(0, end));
}

std::string InputText::Limit(std::string_view typed, int limit_num) {
    return TextToKeyboard(GetUtf8ByAscii(KeyboardToText(typed), limit_num));
}

std::string InputText::ConvertSpace(std::string_view str) { return base::Replace(str, " ", "\u00A0"); }
