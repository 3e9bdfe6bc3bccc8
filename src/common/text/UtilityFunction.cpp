/*
 * Converts between packed texts and the values they hold. Two of the functions are each other's
 * reverse for groups of numbers, with "|" between groups and "&" inside them; the others turn
 * written escapes into control characters and list an enum's numbers.
 */
#include "common/text/UtilityFunction.h"

#include "base/Error.h"
#include "base/Numbers.h"
#include "base/Text.h"

#include <algorithm>

UtilityFunction::Groups UtilityFunction::AnalyticalStringValue(std::string_view str) {
    Groups groups;
    for (const std::string_view group : base::SplitAny(str, "|", true)) {
        auto& numbers = groups.emplace_back();
        for (const std::string_view piece : base::SplitAny(group, "&", true)) {
            const auto number = base::ParseInt32(piece);
            if (!number) throw base::FormatError("'" + std::string(piece) + "' is no number");
            numbers.push_back(*number);
        }
    }
    return groups;
}

// An empty group leaves nothing between its bars, so [[1], [], [2]] becomes "1||2".
std::string UtilityFunction::AnalyticalIntValue(const Groups& value) {
    std::vector<std::string> groups;
    for (const std::vector<int>& numbers : value) {
        std::vector<std::string> texts;
        for (const int number : numbers) texts.push_back(std::to_string(number));
        groups.push_back(base::Join(texts, "&"));
    }
    return base::Join(groups, "|");
}

std::string UtilityFunction::ConvertSpace(std::string_view s) {
    return base::Replace(base::Replace(s, "\\n", "\n"), "\\t", "\t");
}

std::vector<int> UtilityFunction::GetEnumValues(const base::EnumInfo& type) {
    std::vector<int> values;
    // Members that share a number each add it, as nothing here removes duplicates.
    for (const auto& entry : type.Entries()) values.push_back(static_cast<int>(entry.value));
    std::sort(values.begin(), values.end());
    return values;
}
