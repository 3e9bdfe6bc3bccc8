#pragma once

#include "logic/config/ConfigTable.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ClientLogic {

/// What a name in square brackets stands for.
struct KeyNameValues {
    std::optional<std::string> StrValue;
    std::int32_t IntValue = 0;
};
using KeyNames = base::OrderedMap<std::string, KeyNameValues>;

/// The names that the cells of a table may use in place of numbers.
class KeyNameCollection {
public:
    /// Earlier lists win.
    void AddNameDic(KeyNames names) { lst.push_back(std::move(names)); }
    const KeyNameValues* TryGetValue(std::string_view name) const;

private:
    std::vector<KeyNames> lst;
};

/// The grammar of text tables: lines, cells, and the values in cells. Conversions that fail give none.
class TableConverter {
public:
    template<class T>
    using Array = base::SharedArray<T>;

    /// "[name]", when one of the lists has it.
    static const KeyNameValues* TryConvertChinese(const KeyNameCollection* names, std::string_view text);
    static std::optional<std::int32_t> TryConvertInt(const KeyNameCollection* names, std::string_view text);
    /// Numbers between "|", "," or ";".
    static Array<std::int32_t> TryConvertIntArray(std::string_view text);
    static Array<std::uint8_t> TryConvertByteArray(std::string_view text);
    static Array<std::uint16_t> TryConvertUInt16Array(std::string_view text);
    /// Three numbers, as in "(1,2,3)".
    static bool TryConvertFloat3(std::string_view text);
    /// Entries like "key=value%" or "key=value(1,2)" between ";" or line ends. `addString` gives a text its place in
    /// the string pool.
    static Array<Common::ConfigBase::DBCKeyValue>
    TryConvertSet(std::string_view text, const KeyNameCollection* names,
                  const std::function<std::int32_t(std::string_view)>& addString);

    /// The lines that count, for a file or for all "*.txt" files below a folder, by name. Empty when there is none.
    static std::vector<std::pair<std::string, std::vector<std::string>>>
    GetLineStringAndFilePath(const std::string& path);
    /// The places of columns that the table does without: marked "#" in the line of types, or named in the list.
    static std::vector<std::size_t> GetInvalidColume(const std::string& types, const std::string& names,
                                                     const std::vector<std::string>& leftOut);
    /// The cells of a line, cleaned except in text columns. Without columns it is a header line, where empty cells
    /// don't count.
    static std::vector<std::string> GetSingleString(const std::string& line,
                                                    const std::vector<Common::ConfigBase::ValueInfo>* columns,
                                                    const std::vector<std::size_t>& leftOut);
    /// Without remark, quotes at the ends and white space around it.
    static std::string RemoveInvalidString(std::string_view cell);
};

} // namespace ClientLogic
