/*
 * Turns floating values into integers and numbers into text and back, using to_chars and
 * from_chars, so that the locale plays no part. The public functions are instances of three
 * templates: Saturate, ParseWhole and Shortest. Shortest itself uses ParseWhole to read the
 * exponent of its own intermediate text.
 */
#include "base/Numbers.h"

#include "base/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace base {

namespace {

template<class I>
I Saturate(double value) {
    if (std::isnan(value)) return 0;
    // The upper limit of a wide type is no double: compare with the power of two above it.
    constexpr double top = static_cast<double>(std::numeric_limits<I>::max() / 2 + 1) * 2;
    // For int32 top is 1073741824 * 2 = 2147483648. Both limits must be tested before the cast,
    // which is undefined for a double out of range.
    if (value >= top) return std::numeric_limits<I>::max();
    if (value <= static_cast<double>(std::numeric_limits<I>::min())) return std::numeric_limits<I>::min();
    return static_cast<I>(value);
}

template<class N>
std::optional<N> ParseWhole(std::string_view text) {
    text = Trim(text);
    // from_chars takes no plus sign, so it is removed here; "+-5" must then be refused, or it
    // would read as -5.
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        if (text.starts_with('-')) return {};
    }
    // from_chars also knows words for floats, "inf" and "nan": here they are texts.
    if (std::is_floating_point_v<N> && text.find_first_of("0123456789") > 2) return {};
    N value{};
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number must reach the end of the text, so "12a" fails; values out of range fail by the
    // error code.
    if (text.empty() || result.ec != std::errc() || result.ptr != text.data() + text.size()) return {};
    return value;
}

template<class N>
std::string Shortest(N value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    // Negative zero also becomes "0", without its sign.
    if (value == 0) return "0";
    char digits[64];
    // Scientific form first: it tells the digits and the exponent, from which the plain form follows.
    const auto end = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::scientific).ptr;
    std::string_view text(digits, static_cast<std::size_t>(end - digits));
    const std::size_t mark = text.find('e');
    // The exponent comes as "+07" or "-05"; ParseWhole copes with the plus.
    const int exponent = ParseWhole<int>(text.substr(mark + 1)).value_or(0);
    const auto digitCount = std::count_if(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(mark),
                                          [](char c) { return c >= '0' && c <= '9'; });
    constexpr std::ptrdiff_t plainDigits = sizeof(N) == 4 ? 7 : 15;
    // For floats, 12345678 has exponent 7 and 8 digits, and 7 < 8 keeps it plain. 10000000 has one
    // digit, so the limit is 7 and it becomes "1E+07". 0.00001 has exponent -5 and becomes
    // "1E-05".
    if (exponent > -5 && exponent < std::max(plainDigits, digitCount)) {
        char plain[64];
        const auto plainEnd = std::to_chars(plain, plain + sizeof plain, value, std::chars_format::fixed).ptr;
        return {plain, plainEnd};
    }
    std::string result(text.substr(0, mark));
    result += exponent < 0 ? "E-" : "E+";
    const int size = std::abs(exponent);
    // The exponent gets at least two digits.
    if (size < 10) result += '0';
    return result + std::to_string(size);
}

} // namespace

std::int32_t ToInt32(double value) { return Saturate<std::int32_t>(value); }
std::uint32_t ToUInt32(double value) { return Saturate<std::uint32_t>(value); }
std::int64_t ToInt64(double value) { return Saturate<std::int64_t>(value); }
std::uint64_t ToUInt64(double value) { return Saturate<std::uint64_t>(value); }

std::optional<std::int32_t> ParseInt32(std::string_view text) { return ParseWhole<std::int32_t>(text); }
std::optional<std::uint32_t> ParseUInt32(std::string_view text) { return ParseWhole<std::uint32_t>(text); }
std::optional<std::int64_t> ParseInt64(std::string_view text) { return ParseWhole<std::int64_t>(text); }
std::optional<std::uint64_t> ParseUInt64(std::string_view text) { return ParseWhole<std::uint64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return ParseWhole<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return ParseWhole<double>(text); }

std::optional<bool> ParseBool(std::string_view text) {
    text = Trim(text);
    if (EqualsIgnoreCase(text, "true")) return true;
    if (EqualsIgnoreCase(text, "false")) return false;
    return {};
}

double AsMeant(double value) {
    // Whole numbers may have more than 15 digits, which the rounding below would cut; NaN and
    // infinity have none to round.
    if (!std::isfinite(value) || value == std::trunc(value)) return value;
    char digits[32];
    // 14 places after the first digit make 15 in all: 7.000000000000001 is written as
    // 7.00000000000000e+00 and reads back as 7.
    const auto end = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::scientific, 14).ptr;
    std::from_chars(digits, end, value);
    return value;
}

std::string NumberText(float value) { return Shortest(value); }
std::string NumberText(double value) { return Shortest(value); }

} // namespace base
