#pragma once

#include "base/Enums.h"

#include <string>
#include <string_view>
#include <vector>

/// Small functions on texts that hold values.
class UtilityFunction {
public:
    using Groups = std::vector<std::vector<int>>;

    /// "1&2|3" as [[1, 2], [3]]. FormatError for a piece that is no number, empty ones included.
    static Groups AnalyticalStringValue(std::string_view str);
    static std::string AnalyticalIntValue(const Groups& value);
    /// The written "\n" and "\t" become line feeds and tabs.
    static std::string ConvertSpace(std::string_view s);
    /// The numbers of all members, in ascending order.
    static std::vector<int> GetEnumValues(const base::EnumInfo& type);
    static bool IsStringIDEffective(std::string_view s) { return !s.empty() && s != "null"; }
};
