/*
 * Translates between enumeration values and names by walking the entry list in order, so the first
 * match wins.
 */
#include "base/Enums.h"

#include "base/Numbers.h"
#include "base/Text.h"

namespace base {

std::string_view EnumInfo::NameOf(std::int64_t value) const {
    for (const Entry& entry : entries_)
        if (entry.value == value) return entry.name;
    return {};
}

std::optional<std::int64_t> EnumInfo::ValueOf(std::string_view name, bool ignoreCase) const {
    for (const Entry& entry : entries_)
        if (entry.name == name || (ignoreCase && EqualsIgnoreCase(entry.name, name))) return entry.value;
    return {};
}

std::optional<std::int64_t> EnumInfo::Parse(std::string_view text, bool ignoreCase) const {
    text = Trim(text);
    // Names go first; only text that matches none is read as a number.
    if (const auto value = ValueOf(text, ignoreCase)) return value;
    return ParseInt64(text);
}

std::string EnumInfo::Print(std::int64_t value) const {
    const std::string_view name = NameOf(value);
    return name.empty() ? std::to_string(value) : std::string(name);
}

} // namespace base
