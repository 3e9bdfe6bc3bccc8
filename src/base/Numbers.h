#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace base {

/// Float to integer, truncated toward zero and held within the range; NaN gives 0. Narrower types then keep the low
/// bits of the result. Every conversion of a floating value to an integer goes through these.
std::int32_t ToInt32(double value);
std::uint32_t ToUInt32(double value);
std::int64_t ToInt64(double value);
std::uint64_t ToUInt64(double value);

// Texts to numbers, always with a decimal point. The whole text must be a number (white space around it is allowed);
// nothing comes back for anything else, values out of range included.
std::optional<std::int32_t> ParseInt32(std::string_view text);
std::optional<std::uint32_t> ParseUInt32(std::string_view text);
std::optional<std::int64_t> ParseInt64(std::string_view text);
std::optional<std::uint64_t> ParseUInt64(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
/// "true" or "false" in any case.
std::optional<bool> ParseBool(std::string_view text);

/// A sum in double precision has 15 digits that are right: 0.07 * 100 is 7.000000000000001, and was meant to be 7.
/// Whole numbers keep all theirs.
double AsMeant(double value);

/// The shortest text that reads back as the same value: "1.5", "2", "0.0001", "1E-05", "12345678", "1E+20", "NaN".
std::string NumberText(float value);
std::string NumberText(double value);

} // namespace base
