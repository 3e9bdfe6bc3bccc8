/*
 * Turns numbers into text by a pattern and fills such texts into the places of a format string.
 * FormatList finds each place, picks its argument and hands the pattern to FormatNumber, which
 * chooses between a standard letter with an optional width and a picture of "0" and "#". Fractions
 * are formatted through Decimal, which holds decimal digits and the position of the point, so that
 * rounding, shifting by hundredths and cutting into whole and part are work on text and not on
 * binary floating point.
 */
#include "base/Format.h"

#include "base/Numbers.h"
#include "base/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

namespace base {

namespace {

/// A number as the digits that a person reads, so that rounding goes by them: 1.005 rounds to 1.01, and 2.5 to 3.
struct Decimal {
    explicit Decimal(const Variant& number) {
        if (number.IsInteger()) {
            digits = number.Print();
            point = static_cast<int>(digits.size());
        } else {
            char buffer[64];
            // Without a precision to_chars writes the shortest digits that read back as the same
            // value, so 1.005 gives "1.005e+00" and not the longer binary expansion. A float is
            // written as a float, because widening it to double first would bring in more digits.
            const auto write = [&](auto value) {
                return std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
            };
            char* end = number.GetKind() == Variant::Kind::Float ? write(number.ToFloat()) : write(number.ToDouble());
            char* mark = std::find(buffer, end, 'e');
            digits.assign(buffer, mark);
            std::erase(digits, '.');
            point = 1 + ParseInt32({mark + 1, end}).value_or(0);
        }
        isNegative = digits[0] == '-';
        if (isNegative) {
            digits.erase(0, 1);
            // The size of an integer's text counted the minus sign as a digit: "-15" gave 3 where
            // the point stands after 2. The scientific form takes its point from the exponent, so
            // it needs no such step.
            if (number.IsInteger()) --point;
        }
        Trim();
    }

    // Rounds half away from zero. 1.005 is "1005" with point 1; for 2 decimals 3 digits are kept,
    // the next is '5', and "100" becomes "101", or 1.01. When kept is 0 the first digit still
    // decides, so 0.05 to one decimal gives 0.1; below 0 the number becomes 0.
    void Round(int decimals) {
        const int kept = point + decimals;
        if (kept >= static_cast<int>(digits.size())) return;
        const bool isUp = kept >= 0 && digits[static_cast<std::size_t>(kept)] >= '5';
        digits.resize(static_cast<std::size_t>(std::max(kept, 0)));
        if (isUp) {
            while (!digits.empty() && digits.back() == '9') digits.pop_back();
            // Only nines stood before the cut, so the carry makes a new leading digit: 9.99 to one
            // decimal keeps "99", which becomes "1" with point 2, or 10. Nines dropped after
            // another digit need no zeros in their place, because Whole and Part fill them in.
            if (digits.empty()) {
                digits = "1";
                ++point;
            } else {
                ++digits.back();
            }
        }
        Trim();
    }
    void ToHundredths() {
        if (!digits.empty()) point += 2;
    }
    /// Nothing for numbers below 1.
    std::string Whole() const {
        if (point <= 0) return {};
        std::string whole = digits.substr(0, static_cast<std::size_t>(point));
        whole.resize(static_cast<std::size_t>(point), '0');
        return whole;
    }
    std::string Part(int decimals) const {
        // Zeros between the point and the first digit come first: 0.05 is "5" with point -1, so
        // two decimals give "0" and then "5". The last resize cuts or fills to the exact length,
        // and rounding is expected to have happened before.
        std::string part(static_cast<std::size_t>(std::clamp(-point, 0, decimals)), '0');
        if (point < static_cast<int>(digits.size()))
            part += digits.substr(static_cast<std::size_t>(std::max(point, 0)));
        part.resize(static_cast<std::size_t>(decimals), '0');
        return part;
    }

    std::string digits; // no zeros at either end; empty for 0
    int point = 0;      // how many of them stand before the decimal point
    bool isNegative = false;

private:
    void Trim() {
        const std::size_t zeros = std::min(digits.find_first_not_of('0'), digits.size());
        digits.erase(0, zeros);
        // Each leading zero that goes moves the point with it, so the value stays the same.
        point -= static_cast<int>(zeros);
        while (!digits.empty() && digits.back() == '0') digits.pop_back();
        // Zero has one form only. It loses its sign, so -0.001 with two decimals prints as "0.00".
        if (digits.empty()) {
            point = 0;
            isNegative = false;
        }
    }
};

void GroupThousands(std::string& digits) {
    // Goes from the right, so that a comma put in doesn't shift the places still to come:
    // "1234567" becomes "1234,567" and then "1,234,567".
    for (int i = static_cast<int>(digits.size()) - 3; i > 0; i -= 3) digits.insert(static_cast<std::size_t>(i), ",");
}

std::string Fixed(Decimal number, int decimals, bool isGrouped = false) {
    // Rounding must come before Whole, because a carry can change the whole part, as when 9.99
    // becomes 10.0.
    number.Round(decimals);
    std::string text = number.Whole();
    if (text.empty()) text = "0";
    if (isGrouped) GroupThousands(text);
    if (decimals > 0) text += "." + number.Part(decimals);
    return number.isNegative ? "-" + text : text;
}

// "0" stands for a digit that always shows, "#" for one that shows where it counts; "," groups thousands, "%" shows
// hundredths. Other characters stand for themselves.
std::string ByPicture(Decimal number, std::string_view picture) {
    const std::size_t first = picture.find_first_of("0#.");
    if (first == std::string_view::npos) return std::string(picture);
    const std::size_t last = picture.find_last_of("0#.");
    // What lies between the first and the last placeholder is the number; the text around it is
    // copied as it stands. "#,##0.00 m" gives the whole "#,##0", the part "00" and the ending "
    // m".
    const std::string_view places = picture.substr(first, last - first + 1);
    const std::string_view whole = places.substr(0, places.find('.'));
    const std::string_view part = places.substr(std::min(places.size(), whole.size() + 1));
    const auto count = [](std::string_view text, std::string_view characters) {
        return std::count_if(text.begin(), text.end(),
                             [&](char c) { return characters.find(c) != std::string_view::npos; });
    };

    // The shift must come before rounding, so that decimals count in the result: 0.1234 by "0.0%"
    // gives "12.3%". The sign itself is copied with the surrounding text.
    if (picture.find('%') != std::string_view::npos) number.ToHundredths();
    const int decimals = static_cast<int>(count(part, "0#"));
    number.Round(decimals);

    std::string left = number.Whole(), right = number.Part(decimals);
    const std::size_t firstZero = std::min(whole.find('0'), whole.size());
    // Every place from the first "0" on must show, even where it is a "#". "#.##" asks for no
    // whole digit, so 0.5 gives ".5", while "0.##" gives "0.5".
    const auto least = static_cast<std::size_t>(count(whole.substr(firstZero), "0#"));
    if (left.size() < least) left.insert(0, least - left.size(), '0');
    if (whole.find(',') != std::string_view::npos) GroupThousands(left);
    const std::size_t lastZero = part.rfind('0');
    // Zeros at the end stay up to the last "0" of the part: by "0.0#" the number 2 gives "2.0",
    // and by "0.##" it gives "2", without a point.
    const std::size_t kept = lastZero == std::string_view::npos ? 0 : lastZero + 1;
    while (right.size() > kept && right.back() == '0') right.pop_back();

    std::string result = number.isNegative ? "-" : "";
    result += picture.substr(0, first);
    result += left;
    if (!right.empty()) result += "." + right;
    return result += picture.substr(last + 1);
}

} // namespace

std::string FormatNumber(const Variant& number, std::string_view pattern) {
    if (pattern.empty() || !number.IsNumber() || !std::isfinite(number.ToDouble())) return number.Print();
    if (number.GetKind() == Variant::Kind::Double)
        if (const double meant = AsMeant(number.ToDouble()); meant != number.ToDouble())
            return FormatNumber(meant, pattern);
    // Clearing this bit makes an ASCII letter upper case, so "d3" works like "D3". A "0" or "#"
    // turns into a character that is no standard letter and goes on to ByPicture.
    const char letter = static_cast<char>(pattern[0] & ~0x20);
    const std::string_view rest = pattern.substr(1);
    const bool isStandard = std::string_view("DXFNGP").find(letter) != std::string_view::npos && rest.size() <= 2 &&
                            rest.find_first_not_of("0123456789") == std::string_view::npos;
    if (!isStandard) return ByPicture(Decimal(number), pattern);
    // With -1, pad adds nothing, and F, N and P take two decimals.
    const int width = ParseInt32(rest).value_or(-1);
    const auto pad = [width](std::string digits) {
        if (static_cast<int>(digits.size()) < width)
            digits.insert(0, static_cast<std::size_t>(width) - digits.size(), '0');
        return digits;
    };
    switch (letter) {
    case 'D': {
        const std::string text = number.IsInteger() ? number.Print() : std::to_string(number.ToInt64());
        // The zeros go after the sign, and the sign doesn't count towards the width: -5 by "D3"
        // gives "-005".
        return text[0] == '-' ? "-" + pad(text.substr(1)) : pad(text);
    }
    case 'X': {
        // Widening a negative number fills the upper bits with ones. The masks cut it back to its
        // own size, so an Int8 of -1 gives "FF" and not sixteen digits.
        auto value = static_cast<std::uint64_t>(number.ToInt64());
        if (number.GetKind() == Variant::Kind::Int8) value &= 0xFF;
        if (number.GetKind() == Variant::Kind::Int16) value &= 0xFFFF;
        if (number.GetKind() == Variant::Kind::Int32) value &= 0xFFFFFFFF;
        char buffer[20];
        std::snprintf(buffer, sizeof buffer, pattern[0] == 'X' ? "%llX" : "%llx",
                      static_cast<unsigned long long>(value));
        return pad(buffer);
    }
    case 'F':
        return Fixed(Decimal(number), width < 0 ? 2 : width);
    case 'N':
        return Fixed(Decimal(number), width < 0 ? 2 : width, true);
    case 'P': {
        Decimal hundredths(number);
        hundredths.ToHundredths();
        return Fixed(hundredths, width < 0 ? 2 : width, true) + "%";
    }
    default:
        return number.Print();
    }
}

std::string FormatList(std::string_view text, std::span<const Variant> arguments) {
    std::string result;
    result.reserve(text.size() + 16);
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        if ((c == '{' || c == '}') && i + 1 < text.size() && text[i + 1] == c) {
            result += c;
            ++i;
            continue;
        }
        const std::size_t end = c == '{' ? text.find('}', i) : std::string_view::npos;
        // A single "}" or a "{" that is never closed is plain text.
        if (end == std::string_view::npos) {
            result += c;
            continue;
        }
        // {index[,width][:pattern]}
        std::string_view place = text.substr(i + 1, end - i - 1);
        const std::size_t colon = place.find(':');
        const std::string_view pattern = colon == std::string_view::npos ? std::string_view() : place.substr(colon + 1);
        place = place.substr(0, colon);
        const std::size_t comma = place.find(',');
        const auto index = ParseUInt32(place.substr(0, comma));
        const auto width = comma == std::string_view::npos ? 0 : ParseInt32(place.substr(comma + 1));
        // Only the brace is copied for a place that isn't valid, and the loop goes on right behind
        // it, so a valid place further on is still filled. The limit on the width bounds the
        // padding and keeps std::abs clear of the smallest int.
        if (!index || !width || *index >= arguments.size() || *width < -1000 || *width > 1000) {
            result += c;
            continue;
        }
        const std::string value = FormatNumber(arguments[*index], pattern);
        const auto length = static_cast<int>(Utf16Length(value));
        // A positive width puts the spaces before the value and a negative one after it: 42 in
        // "{0,5}" gets three spaces in front. A value longer than the width isn't cut.
        const auto padding = static_cast<std::size_t>(std::max(0, std::abs(*width) - length));
        if (*width > 0) result.append(padding, ' ');
        result += value;
        if (*width < 0) result.append(padding, ' ');
        i = end;
    }
    return result;
}

} // namespace base
