#include "base/Format.h"

#include "base/Numbers.h"
#include "base/Text.h"

#include <charconv>
#include <cstdio>

namespace base {

namespace {

std::string Fixed(double value, int decimals) {
    char buffer[400];
    std::snprintf(buffer, sizeof buffer, "%.*f", std::min(decimals, 15), value);
    return buffer;
}

void GroupThousands(std::string& digits) {
    for (int i = static_cast<int>(digits.size()) - 3; i > 0; i -= 3) digits.insert(static_cast<std::size_t>(i), ",");
}

// "0" stands for a digit that always shows, "#" for one that shows where it counts; other characters stand for
// themselves.
std::string ByPicture(double value, std::string_view picture) {
    const std::size_t first = picture.find_first_of("0#.");
    if (first == std::string_view::npos) return std::string(picture);
    std::size_t last = picture.find_last_of("0#.");
    const std::string_view prefix = picture.substr(0, first), suffix = picture.substr(last + 1);
    const std::string_view digits = picture.substr(first, last - first + 1);
    const std::size_t point = digits.find('.');
    const std::string_view whole = digits.substr(0, point);
    const std::string_view part = point == std::string_view::npos ? std::string_view() : digits.substr(point + 1);

    const bool percent = suffix.find('%') != std::string_view::npos || prefix.find('%') != std::string_view::npos;
    if (percent) value *= 100;
    const auto decimals =
        static_cast<int>(std::count_if(part.begin(), part.end(), [](char c) { return c == '0' || c == '#'; }));
    std::string text = Fixed(std::abs(value), decimals);
    const bool isZero = text.find_first_not_of("0.") == std::string::npos;

    std::string left = text.substr(0, text.find('.'));
    std::string right = decimals ? text.substr(text.find('.') + 1) : std::string();
    const std::size_t firstZero = whole.find('0');
    const auto least = firstZero == std::string_view::npos
                           ? 0
                           : std::count_if(whole.begin() + static_cast<std::ptrdiff_t>(firstZero), whole.end(),
                                           [](char c) { return c != ','; });
    left.erase(0, std::min(left.find_first_not_of('0'), left.size()));
    if (static_cast<std::ptrdiff_t>(left.size()) < least)
        left.insert(0, static_cast<std::size_t>(least) - left.size(), '0');
    if (whole.find(',') != std::string_view::npos) GroupThousands(left);
    const std::size_t lastZero = part.rfind('0');
    const std::size_t kept = lastZero == std::string_view::npos ? 0 : lastZero + 1;
    while (right.size() > kept && right.back() == '0') right.pop_back();

    std::string result = value < 0 && !isZero ? "-" : "";
    result += prefix;
    result += left;
    if (!right.empty()) result += "." + right;
    return result + std::string(suffix);
}

} // namespace

std::string FormatNumber(const Variant& number, std::string_view pattern) {
    if (pattern.empty() || !number.IsNumber()) return number.Print();
    const char letter = static_cast<char>(pattern[0] & ~0x20);
    const std::string_view rest = pattern.substr(1);
    const bool standard = std::string_view("DXFNGP").find(letter) != std::string_view::npos && rest.size() <= 2 &&
                          rest.find_first_not_of("0123456789") == std::string_view::npos;
    if (!standard) return ByPicture(number.ToDouble(), pattern);
    const int width = ParseInt32(rest).value_or(-1);
    const auto pad = [width](std::string digits) {
        if (static_cast<int>(digits.size()) < width)
            digits.insert(0, static_cast<std::size_t>(width) - digits.size(), '0');
        return digits;
    };
    switch (letter) {
    case 'D': {
        const std::string text = number.IsInteger() ? number.Print() : std::to_string(number.ToInt64());
        return text[0] == '-' ? "-" + pad(text.substr(1)) : pad(text);
    }
    case 'X': {
        auto value = static_cast<std::uint64_t>(number.ToInt64());
        if (number.GetKind() == Variant::Kind::Int32) value = static_cast<std::uint32_t>(value);
        char buffer[20];
        std::snprintf(buffer, sizeof buffer, pattern[0] == 'X' ? "%llX" : "%llx",
                      static_cast<unsigned long long>(value));
        return pad(buffer);
    }
    case 'F':
        return Fixed(number.ToDouble(), width < 0 ? 2 : width);
    case 'P':
        return Fixed(number.ToDouble() * 100, width < 0 ? 2 : width) + "%";
    case 'N': {
        std::string text = Fixed(std::abs(number.ToDouble()), width < 0 ? 2 : width);
        std::string whole = text.substr(0, text.find('.'));
        const std::string part = text.substr(whole.size());
        GroupThousands(whole);
        return (number.ToDouble() < 0 ? "-" : "") + whole + part;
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
        if (!index || !width || *index >= arguments.size() || std::abs(*width) > 1000) {
            result += c;
            continue;
        }
        const std::string value = FormatNumber(arguments[*index], pattern);
        const auto length = static_cast<int>(Utf16Length(value));
        const auto padding = static_cast<std::size_t>(std::max(0, std::abs(*width) - length));
        if (*width > 0) result.append(padding, ' ');
        result += value;
        if (*width < 0) result.append(padding, ' ');
        i = end;
    }
    return result;
}

} // namespace base
