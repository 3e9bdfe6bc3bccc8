/*
 * Reads text tables in steps. GetLineStringAndFilePath loads the files and drops lines that don't
 * count, GetInvalidColume works out from the header lines which columns to leave out, and
 * GetSingleString cuts a line into cells without them. The TryConvert methods then turn single
 * cells into numbers, arrays or key-value sets. One bad piece makes a whole array or set fail, so
 * callers don't get half of one.
 */
#include "logic/config/TableConverter.h"

#include "base/Files.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"

#include <cmath>
#include <limits>

namespace ClientLogic {

namespace {

// Reads all pieces as int32 first and then checks them against the range of T. "1|2;3" gives 1, 2,
// 3, while "1|300" gives null for bytes, because 300 is above 255.
template<class T>
TableConverter::Array<T> NumberArray(std::string_view text) {
    const auto pieces = base::SplitAny(text, "|,;");
    if (pieces.empty()) return nullptr;
    auto array = std::make_shared<std::vector<T>>();
    for (const std::string_view piece : pieces) {
        const auto number = base::ParseInt32(piece);
        if (!number || *number < std::numeric_limits<T>::min() || *number > std::numeric_limits<T>::max())
            return nullptr;
        array->push_back(static_cast<T>(*number));
    }
    return array;
}

/// Cuts a text at its percent sign; one at the start is no such sign.
bool CutPercent(std::string_view& text) {
    // What follows the sign goes too: "50%x" becomes "50".
    const std::size_t at = text.find('%');
    if (at == std::string_view::npos || at == 0) return false;
    text = text.substr(0, at);
    return true;
}

std::string ToText(const std::string& bytes) {
    if (const base::ByteOrderMark* mark = base::FindByteOrderMark(bytes))
        return base::Decode(std::string_view(bytes).substr(mark->bytes.size()), mark->encoding);
    // UTF-8 has to be tested before GBK, because UTF-8 bytes often decode as GBK too, into wrong
    // characters.
    return base::ValidUtf8(bytes) == bytes ? bytes : base::Decode(bytes, "GBK");
}

} // namespace

const KeyNameValues* KeyNameCollection::TryGetValue(std::string_view name) const {
    for (const KeyNames& names : lst)
        if (const KeyNameValues* value = names.Find(name)) return value;
    return nullptr;
}

const KeyNameValues* TableConverter::TryConvertChinese(const KeyNameCollection* names, std::string_view text) {
    // The test of the size also keeps front() and back() from being called on an empty text.
    if (!names || text.size() < 2 || text.front() != '[' || text.back() != ']') return nullptr;
    return names->TryGetValue(text.substr(1, text.size() - 2));
}

std::optional<std::int32_t> TableConverter::TryConvertInt(const KeyNameCollection* names, std::string_view text) {
    if (const KeyNameValues* named = TryConvertChinese(names, text)) return named->IntValue;
    return base::ParseInt32(text);
}

TableConverter::Array<std::int32_t> TableConverter::TryConvertIntArray(std::string_view text) {
    return NumberArray<std::int32_t>(text);
}
TableConverter::Array<std::uint8_t> TableConverter::TryConvertByteArray(std::string_view text) {
    return NumberArray<std::uint8_t>(text);
}
TableConverter::Array<std::uint16_t> TableConverter::TryConvertUInt16Array(std::string_view text) {
    return NumberArray<std::uint16_t>(text);
}

bool TableConverter::TryConvertFloat3(std::string_view text) {
    const auto pieces = base::SplitAny(text, ",()");
    return pieces.size() == 3 &&
           std::all_of(pieces.begin(), pieces.end(), [](std::string_view piece) { return base::ParseFloat(piece); });
}

TableConverter::Array<DBCKeyValue>
TableConverter::TryConvertSet(std::string_view text, const KeyNameCollection* names,
                              const std::function<std::int32_t(std::string_view)>& addString) {
    // A plain key keeps its text in the pool, and its number is the parsed one or else comes from
    // LocalStringConvert. For a named key, the lowest int32 counts as no number: it is replaced by
    // the converted text, or by 0 without one. A text that starts with "[" is not used.
    const auto readKey = [&](std::string_view key, DBCKeyValue& entry) {
        const KeyNameValues* named = TryConvertChinese(names, key);
        if (!named) {
            entry.KeyStrIndex = addString(key);
            entry.KeyInt = base::ParseInt32(key).value_or(LogicClientConfig::LocalStringConvert(key));
            return;
        }
        const bool hasText = named->StrValue && !named->StrValue->starts_with('[');
        if (hasText) entry.KeyStrIndex = addString(*named->StrValue);
        entry.KeyInt = named->IntValue;
        if (entry.KeyInt == std::numeric_limits<std::int32_t>::min())
            entry.KeyInt = hasText ? LogicClientConfig::LocalStringConvert(*named->StrValue) : 0;
    };
    // The order decides the type: a known name, then a whole number, then a finite real number cut
    // to int32, and only then a text for the pool.
    const auto readValue = [&](std::string_view value, DBCKeyValue& entry) {
        if (const KeyNameValues* named = TryConvertChinese(names, value)) {
            entry.IntValue = named->IntValue;
            if (named->StrValue) entry.StrValueIndex = addString(*named->StrValue);
        } else if (const auto number = base::ParseInt32(value)) {
            entry.IntValue = *number;
        } else if (const auto real = base::ParseFloat(value); real && std::isfinite(*real)) {
            entry.IntValue = base::ToInt32(*real);
        } else {
            entry.StrValueIndex = addString(value);
        }
    };

    auto set = std::make_shared<std::vector<DBCKeyValue>>();
    for (const std::string_view entryText : base::SplitAny(text, "\n;")) {
        const auto halves = base::SplitAny(entryText, "=");
        if (halves.empty()) return nullptr;
        DBCKeyValue entry;
        if (halves.size() == 2) readKey(halves.front(), entry);

        // `value` and the parts below are views into this string, so it has to live until the
        // entry is finished.
        const std::string full = base::Replace(halves.back(), "，", ",");
        std::string_view value = full;
        const std::size_t bracket = value.find('(');
        // A space before the bracket makes it part of a text.
        if (bracket == std::string_view::npos || value.find(" (") != std::string_view::npos ||
            value.find("\u00A0(") != std::string_view::npos) {
            // Without arguments in brackets, a comma makes the whole value a text: "1,2" goes to
            // the pool as it is.
            if (value.find(',') != std::string_view::npos) {
                entry.StrValueIndex = addString(value);
            } else {
                // The sign has to go before the value is read: "50%" sets IsPecent and leaves
                // "50", which gives IntValue 50.
                entry.IsPecent = CutPercent(value);
                readValue(value, entry);
            }
        } else {
            auto parts = base::SplitAny(value, ",()");
            if (parts.empty()) return nullptr;
            CutPercent(parts.front());
            // In "5(1,2)" the first part is the value 5 and the rest are arguments. In "(1,2)" the
            // bracket is at 0, so there is no value and both parts are arguments.
            if (bracket > 0) {
                readValue(parts.front(), entry);
                parts.erase(parts.begin());
            }
            for (const std::string_view part : parts) {
                const auto argument = TryConvertInt(names, part);
                if (!argument) return nullptr;
                entry.IntArray.push_back(*argument);
            }
        }
        set->push_back(std::move(entry));
    }
    return set->empty() ? nullptr : set;
}

std::vector<std::pair<std::string, std::vector<std::string>>>
TableConverter::GetLineStringAndFilePath(const std::string& path) {
    std::vector<std::string> files;
    std::error_code error;
    if (std::filesystem::is_directory(path, error)) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(path, error))
            if (entry.path().extension() == ".txt") files.push_back(entry.path().string());
        std::sort(files.begin(), files.end()); // the first file's header rules the table
    } else if (std::filesystem::is_regular_file(path, error)) {
        files.push_back(path);
    } else {
        Debug::LogWarning(path);
    }

    std::vector<std::pair<std::string, std::vector<std::string>>> texts;
    for (const std::string& file : files) {
        std::vector<std::string> lines = base::Split(ToText(base::ReadFile(file).value_or("")), "\r\n", false);
        // Only the first character counts here; a "#" further on is left for RemoveInvalidString.
        std::erase_if(lines, [](const std::string& line) { return line.find_first_of("#\"\n") == 0; });
        texts.emplace_back(file, std::move(lines));
    }
    return texts;
}

std::vector<std::size_t> TableConverter::GetInvalidColume(const std::string& types, const std::string& names,
                                                          const std::vector<std::string>& leftOut) {
    const auto typeCells = base::SplitAny(types, "\t"), nameCells = base::SplitAny(names, "\t");
    std::vector<std::size_t> places;
    if (typeCells.empty()) return places;
    // Places are only meaningful if both lines have the same number of cells. Otherwise no column
    // is left out.
    if (typeCells.size() != nameCells.size()) {
        Debug::LogWarningFormat("配置表的第一行和第三行列数不一致,{0},{1}", types, names);
        return places;
    }
    // The places come out in ascending order, which GetSingleString relies on. Types "int",
    // "#int", "string" with the third name in leftOut give 1 and 2.
    for (std::size_t i = 0; i < typeCells.size(); ++i)
        if (typeCells[i].front() == '#' || std::find(leftOut.begin(), leftOut.end(), nameCells[i]) != leftOut.end())
            places.push_back(i);
    return places;
}

std::vector<std::string> TableConverter::GetSingleString(const std::string& line,
                                                         const std::vector<Common::ConfigBase::ValueInfo>* columns,
                                                         const std::vector<std::size_t>& leftOut) {
    std::vector<std::string> cells = base::Split(line, "\t", columns != nullptr);
    // Erasing from the back keeps the remaining places right. Without 1 and 3, "a b c d" loses d,
    // then b; from the front, d would have moved to 2 and stayed. Short lines may lack some
    // places.
    for (auto place = leftOut.rbegin(); place != leftOut.rend(); ++place)
        if (*place < cells.size()) cells.erase(cells.begin() + static_cast<std::ptrdiff_t>(*place));
    for (std::size_t i = 0; i < cells.size(); ++i) {
        cells[i] = base::Replace(cells[i], "\\n", "\n");
        // The cells have closed up by now, so `columns` must hold only the columns that are kept.
        // Cells beyond its end are cleaned.
        const bool isText =
            columns && i < columns->size() && (*columns)[i].valueType == Common::ConfigBase::ConfigDataType::STRING;
        if (!isText) cells[i] = RemoveInvalidString(cells[i]);
    }
    return cells;
}

// The remark goes first, so that a quote before it can count as the last character: "\"12\"#x"
// gives 12. A closing quote is removed only if no other quote is left before it. The wide
// semicolon becomes a plain one, at which the set and array conversions split.
std::string TableConverter::RemoveInvalidString(std::string_view cell) {
    cell = cell.substr(0, cell.find('#'));
    if (cell.starts_with('"')) cell.remove_prefix(1);
    if (!cell.empty() && cell.find('"') == cell.size() - 1) cell.remove_suffix(1);
    return std::string(base::Trim(base::Replace(cell, "；", ";")));
}

} // namespace ClientLogic
