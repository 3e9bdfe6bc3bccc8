#include "base/Numbers.h"
#include "base/Text.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/config/TableConverter.h"
#include "logic/config/TableWatch.h"
#include "logic/records/player/GameProperties.h"
#include "logic/support/Debug.h"

#include <bit>

namespace ClientLogic {

using Common::ConfigBase::ConfigDataType;
using Common::ConfigBase::ValueInfo;

namespace {

using Lines = std::vector<std::string>;

enum class SlotKind { None, Scalar, Object, Float3, Int64 };

SlotKind KindOf(ConfigDataType type) {
    switch (type) {
    case ConfigDataType::NONE:
        return SlotKind::None;
    case ConfigDataType::FLOAT3:
        return SlotKind::Float3;
    case ConfigDataType::INT64:
        return SlotKind::Int64;
    case ConfigDataType::ARRAYINT:
    case ConfigDataType::SET:
    case ConfigDataType::ARRAYBYTE:
    case ConfigDataType::ARRAYUINT16:
        return SlotKind::Object;
    default:
        return SlotKind::Scalar;
    }
}

/// The columns that the first two lines of a file declare; none, with a warning, when these are no header.
std::optional<std::vector<ValueInfo>> CreatValueInfo(const Lines& lines, const std::string& file,
                                                     const std::vector<std::size_t>& leftOut,
                                                     const std::function<std::int32_t(std::string_view)>& toId) {
    const auto isBlank = [](const std::string& line) { return line.find_first_not_of('\t') == std::string::npos; };
    if (isBlank(lines[0]) || isBlank(lines[1])) {
        Debug::LogWarning("config table is not valid:", file);
        return {};
    }
    const Lines types = TableConverter::GetSingleString(lines[0], nullptr, leftOut);
    const Lines names = TableConverter::GetSingleString(lines[1], nullptr, leftOut);
    if (types.size() != names.size()) {
        Debug::LogWarning("valueType Length:", types.size(), " valueName Length:", names.size());
        Debug::LogWarning("config table Length is not same:", file);
        return {};
    }
    std::vector<ValueInfo> columns;
    std::array<std::int32_t, 5> slots{};
    for (std::size_t i = 0; i < types.size(); ++i) {
        const auto type = base::EnumOf<ConfigDataType>().ValueOf(types[i]);
        if (!type) {
            Debug::LogError("表头格式错误:", types[i], " file:", file);
            return {};
        }
        if (std::find(names.begin(), names.begin() + static_cast<std::ptrdiff_t>(i), names[i]) !=
            names.begin() + static_cast<std::ptrdiff_t>(i)) {
            Debug::LogError("table value name is repeat:", file);
            return {};
        }
        ValueInfo column{names[i], toId ? toId(names[i]) : 0, 0, static_cast<ConfigDataType>(*type)};
        if (column.valueType == ConfigDataType::CONST) column.valueType = ConfigDataType::INT;
        if (column.valueType == ConfigDataType::BOOL) column.valueType = ConfigDataType::BYTE;
        column.valueIndex = slots[static_cast<std::size_t>(KindOf(column.valueType))]++;
        columns.push_back(std::move(column));
    }
    return columns;
}

struct Row {
    std::vector<std::int32_t> scalars;
    std::vector<RowData::ObjectCell> objects;
};

/// Reads the rows of one file. Set cells with the same text share one array.
class RowReader {
public:
    RowReader(LogicClientConfig& store, const std::vector<ValueInfo>& columns, const KeyNameCollection* names)
        : store_(store), columns_(columns), names_(names) {}

    /// None when a cell does not convert: one wrong number would go unnoticed among thousands.
    std::optional<std::vector<Row>> Read(const Lines& lines, const std::vector<std::size_t>& leftOut,
                                         const std::string& file) {
        std::vector<Row> rows;
        for (std::size_t line = 3; line < lines.size(); ++line) {
            const Lines cells = TableConverter::GetSingleString(lines[line], &columns_, leftOut);
            if (cells.size() < columns_.size()) {
                Debug::LogErrorFormat(
                    "config info line count is greater than data line count,file is:{0},line is:{1},{2},{3}", file,
                    line, columns_.size(), cells.size());
                continue;
            }
            if (cells.size() > columns_.size())
                Debug::LogErrorFormat("config info line count is less than data line count,file is:{0},line "
                                      "is:{1},行数不一致,一般复制表格错误:info.Count:{2},splitString.Length:{3}",
                                      file, line, columns_.size(), cells.size());
            Row row;
            for (std::size_t i = 0; i < columns_.size(); ++i) {
                const std::int32_t emptyInt = i == 0 ? static_cast<std::int32_t>(line) : -1;
                if (ReadCell(columns_[i].valueType, cells[i], emptyInt, row)) continue;
                Debug::LogErrorFormat("config data convert error,file path:{0}-------------row:{1}--------------column:"
                                      "{2}------------error string:{3}--------------error type:{4}",
                                      file, line, i, cells[i], columns_[i].valueType);
                return {};
            }
            rows.push_back(std::move(row));
        }
        return rows;
    }

private:
    bool ReadCell(ConfigDataType type, const std::string& text, std::int32_t emptyInt, Row& row) {
        const auto addInt = [&](std::optional<std::int32_t> value) {
            if (value) row.scalars.push_back(store_.TryAddIntData(*value));
            return value.has_value();
        };
        const auto addObject = [&](const auto& array) {
            if (array)
                row.objects.emplace_back(array);
            else
                row.objects.emplace_back();
            return array || text.empty();
        };
        switch (type) {
        case ConfigDataType::INT:
            return addInt(text.empty() ? emptyInt : TableConverter::TryConvertInt(names_, text));
        case ConfigDataType::FLOAT: {
            const auto value = text.empty() ? 0.f : base::ParseFloat(text);
            return value && addInt(std::bit_cast<std::int32_t>(*value));
        }
        case ConfigDataType::BYTE: {
            if (text.empty()) return addInt(0);
            if (const KeyNameValues* named = TableConverter::TryConvertChinese(names_, text))
                return addInt(static_cast<std::uint8_t>(named->IntValue));
            const auto value = base::ParseInt32(text);
            return value && *value >= -1 && *value <= 255 && addInt(static_cast<std::uint8_t>(*value));
        }
        case ConfigDataType::UINT16: {
            const auto value = text.empty() ? 0 : base::ParseInt32(text);
            return value && *value >= 0 && *value <= 65535 && addInt(value);
        }
        case ConfigDataType::STRING:
            row.scalars.push_back(text.empty() ? 0 : store_.TryAddStringData(text));
            return true;
        case ConfigDataType::FLOAT3: // checked, but no table keeps these cells
            return text.empty() || TableConverter::TryConvertFloat3(text);
        case ConfigDataType::INT64:
            return text.empty() || base::ParseInt64(text);
        case ConfigDataType::ARRAYINT:
            return addObject(TableConverter::TryConvertIntArray(text));
        case ConfigDataType::ARRAYBYTE:
            return addObject(TableConverter::TryConvertByteArray(text));
        case ConfigDataType::ARRAYUINT16:
            return addObject(TableConverter::TryConvertUInt16Array(text));
        case ConfigDataType::SET: {
            auto& set = sets_[text];
            if (!set && !text.empty())
                set = TableConverter::TryConvertSet(text, names_,
                                                    [this](std::string_view s) { return store_.TryAddStringData(s); });
            return addObject(set);
        }
        default:
            return true;
        }
    }

    LogicClientConfig& store_;
    const std::vector<ValueInfo>& columns_;
    const KeyNameCollection* names_;
    std::unordered_map<std::string, base::SharedArray<DBCKeyValue>> sets_;
};

/// The names of the characters' properties, each for its number.
KeyNames PropertyNames() {
    KeyNames names;
    for (const auto* properties : {&GameProperyInfo::PropList(), &GameProperyInfo::PlayerPropList()})
        for (const auto& [name, property] : *properties) names.Set(name, {name, property.Type});
    return names;
}

/// The constants that apply to a table; the first of a name stays.
KeyNames ConstantsOf(std::string_view tableName, const std::array<TablePtr, 2>& tables) {
    KeyNames names;
    for (const TablePtr& table : tables) {
        if (!table) continue;
        for (const RowPtr& row : table->AllData()) {
            const std::string_view appliesTo = row->GetString("TableName").value_or("");
            const ConfigText key = row->GetString("Key");
            if (!key || (!appliesTo.empty() && appliesTo.find(tableName) == std::string_view::npos)) continue;
            const ConfigText comment = row->GetString("Comment");
            names.TryAdd(std::string(*key),
                         {comment ? std::optional(std::string(*comment)) : std::nullopt, row->GetInt("Const", 0)});
        }
    }
    return names;
}

/// The names of a "KeyName" set. Their number says that the hash of the text is meant.
KeyNames NamesOf(const DBCList& set) {
    KeyNames names;
    for (const DBCKeyValue& entry : set) {
        const ConfigText text = entry.StrValue();
        if (const ConfigText key = entry.KeyStr())
            names.TryAdd(std::string(*key), {text ? std::optional(std::string(*text)) : std::nullopt,
                                             std::numeric_limits<std::int32_t>::min()});
    }
    return names;
}

} // namespace

void LogicClientConfig::Init(const std::string& path) {
    ClearTempData();
    tableCollection = LoadAllTable(path).value_or(Map<std::string, TablePtr>());
    tableCollectionIntKey.clear();
    OnHandleAllTable(false); // drops the tables that only feed a look-up
    intKeyName.clear();
    stringKeyName.clear();
    for (const auto& [name, table] : tableCollection) {
        intKeyName.push_back(LocalStringConvert(name));
        stringKeyName.push_back(name);
        tableCollectionIntKey.emplace(intKeyName.back(), table);
    }
    m_IntDataIndex.clear();
    m_StringDataIndex.clear();
    TableWatch::Raise();
}

std::array<TablePtr, 2> LogicClientConfig::LoadConstTable(const std::string& relativePath) {
    return {LoadTable("Const", relativePath + "/Public/Const.txt", false, nullptr, {}, nullptr, {}),
            LoadTable("Const", relativePath + "/Client/Const.txt", false, nullptr, {}, nullptr, {})};
}

std::optional<LogicClientConfig::Map<std::string, TablePtr>>
LogicClientConfig::LoadAllTable(const std::string& relativePath) {
    const KeyNames properties = PropertyNames();
    const auto constants = LoadConstTable(relativePath);
    MainTable = LoadTable("main", relativePath + "/Client/TableConfig.txt", false, nullptr, {}, nullptr, {});
    if (!MainTable || MainTable->AllData().empty()) return {};

    Map<std::string, TablePtr> tables;
    for (const RowPtr& row : MainTable->AllData()) {
        if (!row->GetBool("Combine", false) || (!IsReadPack && !row->GetBool("ReadPack", true))) continue;
        const ConfigText type = row->GetString("Type"), path = row->GetString("Path");
        if (!type || !path) return {};
        const std::string name(*type);

        KeyNameCollection names;
        names.AddNameDic(properties);
        names.AddNameDic(NamesOf(row->GetDBCList("KeyName")));
        names.AddNameDic(ConstantsOf(name, constants));
        std::vector<std::string> leftOut;
        for (const DBCKeyValue& column : row->GetDBCList("ReadColum"))
            leftOut.emplace_back(column.StrValue().value_or(""));

        const TablePtr table =
            LoadTable(name, relativePath + std::string(*path), row->GetBool("RepeatKey", false), &names,
                      std::string(row->GetString("LineKey").value_or("")),
                      row->GetBool("ConvertToInt", false) ? HandleConvertStringKey : nullptr, leftOut);
        if (table && !tables.TryAdd(name, table)) Debug::LogErrorFormat("the table {0} is listed twice", name);
    }
    return tables;
}

TablePtr LogicClientConfig::LoadTable(const std::string& tableName, const std::string& tablePath, bool allowRepeatKey,
                                      const KeyNameCollection* names, const std::string& lineKey,
                                      const std::function<std::int32_t(std::string_view)>& convert,
                                      const std::vector<std::string>& leftOut) {
    if (!HandleConvertStringKey)
        Debug::LogWarning("String convert function is null,please set delegate:HandleConvertStringKey");
    const auto files = TableConverter::GetLineStringAndFilePath(tablePath);
    if (files.empty()) {
        Debug::LogWarning("config is empty!", tablePath);
        return nullptr;
    }

    const auto& [firstFile, header] = files.front();
    if (header.size() <= 3) {
        Debug::LogWarning("lines is null or lines length < 3 !:", firstFile);
        Debug::LogWarning("CreatValueInfo is null!", tablePath);
        return nullptr;
    }
    const std::vector<std::size_t> unread = TableConverter::GetInvalidColume(header[0], header[1], leftOut);
    const auto columns = CreatValueInfo(header, firstFile, unread, HandleConvertStringKey);
    if (!columns || columns->empty()) {
        Debug::LogWarning(columns ? "CreatValueInfo is empty!" : "CreatValueInfo is null!", tablePath);
        return nullptr;
    }
    TableColList.TryAdd(tableName, *columns);

    const bool isIntKey = columns->front().valueType != ConfigDataType::STRING;
    const auto keyColumn = std::find_if(columns->begin(), columns->end(),
                                        [&](const ValueInfo& column) { return column.valueName == lineKey; });
    // The key of a row as a number or a text, from the named column or else the first scalar one.
    const auto keyCell = [&](const Row& row) {
        if (lineKey.empty()) return row.scalars.empty() ? -1 : row.scalars.front();
        if (keyColumn == columns->end() || KindOf(keyColumn->valueType) != SlotKind::Scalar) return -1;
        return row.scalars[static_cast<std::size_t>(keyColumn->valueIndex)];
    };

    Map<std::int32_t, RowList> intRows;
    Map<std::string, RowList> textRows;
    std::int32_t lastInt = 0;
    std::string lastText;
    const auto add = [&](auto& rows, auto& lastKey, const auto& key, const RowPtr& row) {
        if (rows.TryAdd(key, {row})) {
            lastKey = key;
            return true;
        }
        if (allowRepeatKey && key == lastKey) rows[key].push_back(row);
        return allowRepeatKey && key == lastKey;
    };

    for (const auto& [file, lines] : files) {
        auto rows = RowReader(*this, *columns, names).Read(lines, unread, file);
        if (!rows || rows->empty()) {
            Debug::LogWarning("ReadSingleFile is empty!", tablePath);
            return nullptr;
        }
        for (std::size_t position = 0; position < rows->size(); ++position) {
            Row& row = (*rows)[position];
            const std::int32_t cell = keyCell(row);
            const std::int32_t intKey = isIntKey ? GetInt(cell, lineKey.empty() ? 0 : -1) : 0;
            const std::string textKey(isIntKey ? "" : GetString(cell).value_or(""));
            if (!lineKey.empty() && (isIntKey ? intKey == -1 : textKey.empty()))
                Debug::LogErrorFormat("config custom id error,{0},customKeyLineName:{1}", tablePath, lineKey);
            const RowPtr data = std::make_shared<RowData>(std::move(row.scalars), std::move(row.objects));
            if (isIntKey ? add(intRows, lastInt, intKey, data) : add(textRows, lastText, textKey, data)) continue;
            Debug::LogErrorFormat("key repeat,filePath:{0},line:{1},key:{2}", file, position,
                                  isIntKey ? std::to_string(intKey) : textKey);
            return nullptr;
        }
    }

    const TablePtr table = std::make_shared<ConfigTable>();
    table->name = tableName;
    table->SetPools(m_Pools);
    if (!isIntKey && convert) {
        for (auto& [key, rows] : textRows)
            if (!intRows.TryAdd(convert(key), rows))
                Debug::LogErrorFormat("{0}: the number of the key {1} is taken", tablePath, key);
    }
    if (isIntKey || convert)
        table->SetIntKeyData(lineKey, *columns, std::move(intRows));
    else
        table->SetStringKeyData(lineKey, *columns, std::move(textRows));
    return table;
}

} // namespace ClientLogic
