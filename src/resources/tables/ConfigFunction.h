#pragma once

#include "base/ClassRegistry.h"
#include "base/OrderedMap.h"
#include "resources/tables/Float3.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The text cells of configuration rows as values. A cell may hold several, between "|", "," or ";"; the cell "null"
/// holds none, for which an absent array stands. Empty pieces never count.
class ConfigFunction {
public:
    template<class T>
    using Array = base::SharedArray<T>;

    static constexpr std::string_view NUMBER_COMBINE = "|,;", CONNECT_WORD = ",", UNEFFECTIVE_WORD = "null";

    /// Pieces that are no number give 0. Another separator is one text, not a set of characters.
    static Array<int> GetIntFromCombineStr(std::string_view s, std::string_view otherSplitFlag = {});
    /// False, and no array, unless every piece is a number; true also for "null".
    static bool TryConvertIntArray(std::string_view s, Array<int>& array);
    // Pieces that are no number are left out; no array when none is left.
    static Array<std::uint32_t> GetUInt32FromCombineStr(std::string_view s);
    static Array<float> GetFloatFromCombineStr(std::string_view s);
    static Array<double> GetDoubleFromCombineStr(std::string_view s);
    static Array<bool> GetBooltFromCombineStr(std::string_view s);
    /// Names without a class are empty.
    static Array<base::ClassName> GetTypetFromCombineStr(std::string_view s);
    static Array<std::string> GetStringFromCombineStr(std::string_view s, std::string_view splitFlag);
    static std::vector<Array<int>> GetIntLstFromCombineStr(std::string_view line, std::string_view split0,
                                                           std::string_view split1, std::string_view emptyFlag);
    /// "A(1,2),B(3)" as "A(1,2)" and "B(3)".
    static std::vector<std::string> SplitStringWithComma(std::string_view line);

    /// True for what begins with "1" or "true", in any case.
    static bool GetBoolFromStr(std::string_view s);
    /// Reads a truth value in the same way, and answers whether the text is one at all.
    static bool TryConvertBool(std::string_view s, bool& b);
    static std::string RepalaceTextEnter(std::string_view s);

    // Vectors are numbers between commas, with or without brackets.
    /// What was read before a piece that is no number stays in the point.
    static bool TryGetFloat3(std::string_view str, Float3& point);
    static Float3 ConverToFloat3(std::string_view str);
    // Zero when it fails.
    static bool TryGetVector2(std::string_view str, base::Vec2& point);
    static bool TryGetVector3(std::string_view str, base::Vec3& point);
    static bool TryGetVector4(std::string_view str, base::Vec4& point);
    static base::Vec2 GetVector2FromStr(std::string_view str);
    static base::Vec3 GetVector3FromStr(std::string_view str);
    static base::Vec4 GetVector4FromStr(std::string_view str);
    // Vectors between "|"; those that fail are left out.
    static Array<base::Vec3> GetVector3FromCombineStr(std::string_view s);
    static Array<Float3> GetFloat3FromCombineStr(std::string_view s);

    // Text tables: a file, or every "*.txt" file in a folder and below, in the order of their names. Lines are trimmed;
    // empty ones and those that begin with "#" or "//" don't count. None without a file.
    static Array<std::string> GetLineString(const std::string& path);
    static std::optional<base::OrderedMap<std::string, std::vector<std::string>>>
    GetLineStringAndFilePath(const std::string& path);
    /// The cells of all lines.
    static Array<std::string> GetSingleStringFromFile(const std::string& path);
    static std::vector<std::string> GetLineFromString(std::string_view s);
    /// The cells of a line, which tabs and line ends separate, without remarks.
    static Array<std::string> GetSingleString(std::string_view line);
    static Array<float> GetSingleFloat(std::string_view line);
    /// Cuts a remark, which "#" begins, unless the text holds a colour.
    static std::string RemoveInvalidString(std::string_view s);

    // Files of a folder and below whose names match a pattern with "*" and "?".
    static Array<std::string> GetDirectoryFileName(const std::string& path, const std::string& pattern,
                                                   bool includeExtension);
    /// Whole paths. Without a pattern those directly in the folder.
    static Array<std::string> GetDirectoryFilePath(const std::string& path, const std::string& pattern);

    /// "Assets" stands for the application's data folder.
    static std::string ConvertFullPathToEnginePath(std::string_view fullPath);
    static std::string ConvertEnginePathToFullPath(std::string_view enginePath);
};
