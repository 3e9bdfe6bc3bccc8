/*
 * Turns the loaded configuration tables into Lua modules, and enumerations into Lua tables.
 * InitLuaConfigTable walks the rows of the main table; for each table to export, a ModuleWriter
 * gathers statistics, collects rows and puts the source together, which goes into a file of its
 * own. In the compact form, frequent scalars become defaults and repeated texts and lists are
 * defined once and named by number. The methods that take a text append to it and leave the
 * writing to the caller.
 */
#include "script/host/LuaConfigExporter.h"

#include "base/Numbers.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/net/IPacketEventContainer.h"
#include "logic/protocol/quests/NpcMessages.h"
#include "logic/records/player/GameProperties.h"
#include "logic/support/Debug.h"
#include "logic/support/GameError.h"
#include "script/host/UI_EVENT_TYPE.h"

#include <set>

using namespace ClientLogic;
using ClientLogic::Common::ConfigBase::ConfigDataType;
using ClientLogic::Common::ConfigBase::ValueInfo;
using std::to_string;

namespace Com::Manager {

namespace {

/// The second table is written into the module of the first.
struct TablePair {
    std::string_view first, second;
    // Says whose column list serves the rows of both tables: that of the second when true, else
    // that of the first.
    bool hasColumnsOfSecond = false;
};
// A table that stands second here gets no module of its own, even when its listing asks for
// export.
constexpr TablePair Pairs[] = {{"Item", "Equip", true},
                               {"SpecialObj", "CollectObj"},
                               {"Monster", "Robot", true},
                               {"Effect", "Effect2"},
                               {"Skill", "Skill2"}};

// This one is too large for one module: it gets one for each value of a column.
constexpr std::string_view SplitTable = "Spirit";
// Rows with the values 0 to 3 in this column go to the modules Spirit0 to Spirit3; a row with
// another value goes to none.
constexpr int SplitColumn = 753727511, SplitCount = 4;

// Modules may be loaded in any order, so each one makes the common table if it is the first and
// otherwise keeps what is there.
constexpr const char* Preamble = "DBCConfig = DBCConfig or {}\n";

/// Between brackets that the text can't close.
std::string LongString(std::string_view text) {
    // The level grows until the closing bracket doesn't occur in the text: "a]]b" becomes [=[ a]]b
    // ]=]. The blanks keep a "]" at the end from joining the closing bracket, and a line break at
    // the start from being dropped by Lua. They are part of the string that scripts read.
    std::string level;
    while (text.find(']' + level + ']') != text.npos) level += '=';
    return '[' + level + "[ " + std::string(text) + " ]" + level + ']';
}

std::string Quoted(std::string_view text) {
    // A bare line break would end a Lua string between quotes; with a backslash before it, it
    // belongs to the string.
    std::string quoted = "\"";
    for (const char c : text) {
        if (c == '"' || c == '\\' || c == '\n' || c == '\r') quoted += '\\';
        quoted += c;
    }
    return quoted + '"';
}

/// Values that a module defines once, and names by their number.
class SharedValues {
public:
    explicit SharedValues(std::string name) : name_(std::move(name)), source_("local " + name_ + " = {}\n") {}

    std::string Reference(const std::string& value) {
        // The number is worked out before the insertion, so the first value gets 1, as Lua counts.
        // A value seen before keeps its number and adds nothing to the source.
        const auto [place, isNew] = numbers_.try_emplace(value, numbers_.size() + 1);
        std::string reference = name_ + '[' + to_string(place->second) + ']';
        if (isNew) source_ += reference + '=' + value + '\n';
        return reference;
    }
    const std::string& Source() const { return source_; }

private:
    // source_ is initialised from name_, so name_ has to be declared first.
    std::string name_, source_;
    std::unordered_map<std::string, std::size_t> numbers_;
};

// Collects the parts of one module. The calls have an order: the statistics first, because rows
// are compared with the defaults; then DBCConfigOutput for each table; Source last, when the
// shared values are complete.
class ModuleWriter {
public:
    ModuleWriter(std::vector<ValueInfo> columns, std::optional<ValueInfo> keyColumn, bool isCompact)
        : columns_(std::move(columns)), keyColumn_(std::move(keyColumn)), isCompact_(isCompact) {}

    /// Of all rows, before the first is written.
    void DBCConfigStatisticalInfo(const RowList& rows) {
        if (!isCompact_) return;
        for (const ValueInfo& column : columns_) {
            base::OrderedMap<std::string, int> counts;
            for (const RowPtr& row : rows)
                if (const auto value = Scalar(*row, column)) ++counts[*value];
            // Starting at 1 keeps a value that occurs once from becoming a default. With 0, 0 and
            // 3 in a column the default is 0, and only the row with 3 writes its cell. Of equally
            // frequent values the first in the map stays.
            int most = 1;
            for (const auto& [value, count] : counts)
                if (count > most) {
                    most = count;
                    defaults_[column.valueHash] = value;
                }
        }
    }

    void DBCConfigOutput(std::string_view tableName, const RowList& rows) {
        rows_ += "--------------------" + std::string(tableName) + "--------------------\n";
        for (const RowPtr& row : rows) {
            const std::string key = KeyOf(*row);
            // KeyOf gives -1 for a row whose key column holds no number; such a row can't be
            // addressed and is left out.
            if (key == "-1") continue;
            rows_ += '[' + key + "] = {";
            for (const ValueInfo& column : columns_) {
                const auto value = Cell(*row, column);
                const std::string* usual = defaults_.Find(column.valueHash);
                // Only scalar columns have defaults, and their cells are never empty. So a cell
                // missing from a row means the default there, and an empty text or list, read as
                // nil, in the other columns.
                if (value && !(usual && *usual == *value))
                    rows_ += '[' + to_string(column.valueHash) + "]=" + *value + ',';
            }
            rows_ += "},\n";
        }
    }

    // The module key is Lua source already: a number, or a name in quotes.
    std::string Source(const std::string& moduleKey) const {
        std::string source = std::string(Preamble) + "local __default_values ={\n";
        for (const auto& [column, value] : defaults_) source += '[' + to_string(column) + "]=" + value + ",\n";
        const std::string table = "DBCConfig[" + moduleKey + ']';
        // The shared values stand in the order in which they use one another: entries name arrays,
        // sets name entries, and rows name texts, arrays and sets. Lua runs the module from top to
        // bottom, so another order would index values that aren't there yet. The closing block
        // gives each row a metatable: keys it lacks are read from the defaults, and assigning such
        // a key raises an error.
        return source + "}\n" + texts_.Source() + arrays_.Source() + entries_.Source() + sets_.Source() + table +
               "= {\n" + rows_ + "}\n" +
               "do\nlocal base = {\n__index = __default_values, --基类，默认值存取\n__newindex = function()\n"
               "error('Attempt to modify read-only table')\nend\n}\nfor k, v in pairs(" +
               table + ") do\nsetmetatable(v, base)\nend\nbase.__metatable = false\nend\n";
    }

private:
    // The result is put between brackets as Lua source. A text key gives way to the row's number
    // when that isn't 0; otherwise it is quoted.
    std::string KeyOf(const RowData& row) const {
        if (!keyColumn_) return to_string(row.FirstInt());
        if (keyColumn_->valueType != ConfigDataType::STRING) return to_string(row.GetInt(keyColumn_->valueName, -1));
        return row.Key() != 0 ? to_string(row.Key()) : Quoted(row.GetString(keyColumn_->valueName).value_or(""));
    }

    static std::optional<std::string> Scalar(const RowData& row, const ValueInfo& column) {
        const std::string& name = column.valueName;
        switch (column.valueType) {
        case ConfigDataType::INT:
        case ConfigDataType::UINT16:
            return to_string(row.GetInt(name, -1));
        case ConfigDataType::BYTE: // truth values too
            // 255 counts as missing, whether stored or not, and is written as -1 like a missing
            // integer.
            return row.GetByte(name, 255) == 255 ? "-1" : to_string(row.GetByte(name, 255));
        case ConfigDataType::FLOAT:
            return base::NumberText(row.GetFloat(name, 0));
        default:
            return {};
        }
    }

    /// Nothing for an empty cell.
    std::optional<std::string> Cell(const RowData& row, const ValueInfo& column) {
        const std::string& name = column.valueName;
        switch (column.valueType) {
        case ConfigDataType::STRING: {
            const std::string_view text = row.GetString(name).value_or("");
            return text.empty() ? std::nullopt : std::optional(Share(texts_, LongString(text)));
        }
        case ConfigDataType::ARRAYINT:
            return Array(row.GetObject<std::int32_t>(name));
        case ConfigDataType::ARRAYBYTE:
            return Array(row.GetObject<std::uint8_t>(name));
        case ConfigDataType::ARRAYUINT16:
            return Array(row.GetObject<std::uint16_t>(name));
        case ConfigDataType::SET:
            return Set(row.GetDBCList(name));
        default:
            return Scalar(row, column);
        }
    }

    template<class List>
    std::optional<std::string> Array(const List& values) {
        if (values.empty()) return {};
        std::string source = "{";
        int position = 0;
        // The values 4 and 9 give {[1]=4,[2]=9,}.
        for (const int value : values) source += '[' + to_string(++position) + "]=" + to_string(value) + ',';
        return Share(arrays_, source + '}');
    }

    std::optional<std::string> Set(const DBCList& entries) {
        if (entries.empty()) return {};
        std::string source = "{";
        int position = 0;
        for (const DBCKeyValue& entry : entries) {
            const std::string_view key = entry.KeyStr().value_or("");
            // An entry whose key contains "[" is filed under that key and has no KInt; any other
            // is filed under its position.
            const bool isNamed = key.find('[') != key.npos;
            std::string fields = isNamed ? "{" : "{KInt=" + to_string(entry.KeyInt) + ',';
            fields += "IVal=" + to_string(entry.IntValue) + ',';
            if (const ConfigText text = entry.StrValue()) fields += "SVal=" + LongString(*text) + ',';
            if (entry.IsPecent == 1) fields += "Pct=1,";
            // In the compact form this is a reference. Equal arrays have the same number, so
            // entries with equal fields are still equal texts and can be shared in turn.
            if (const auto arguments = Array(entry.IntArray)) fields += "Array=" + *arguments + ',';
            // Named entries count too: a plain, a named and a plain one get the keys 1, the name,
            // and 3.
            ++position;
            source += '[' + (isNamed ? Quoted(key) : to_string(position)) + "]=" + Share(entries_, fields + '}') + ',';
        }
        return Share(sets_, source + '}');
    }

    // Gives a name such as __subrt[3], or the value itself when the module isn't compact. Both are
    // Lua expressions, so callers put either in the same place.
    std::string Share(SharedValues& values, const std::string& value) const {
        return isCompact_ ? values.Reference(value) : value;
    }

    std::vector<ValueInfo> columns_;
    std::optional<ValueInfo> keyColumn_;
    bool isCompact_;
    base::OrderedMap<int, std::string> defaults_; // by column id
    SharedValues texts_{"__substrrt"}, arrays_{"__subchildrt"}, entries_{"__subrt"}, sets_{"__subsetrt"};
    std::string rows_;
};

/// For the columns that a row of the main table names.
ModuleWriter WriterFor(const RowData& listing, std::string_view columnsOf, bool isCompact) {
    std::set<std::string_view> wanted;
    for (const char* list : {"ReadColum", "LuaReadColum"})
        for (const DBCKeyValue& entry : listing.GetDBCList(list)) wanted.insert(entry.StrValue().value_or(""));
    std::vector<ValueInfo> columns;
    std::optional<ValueInfo> keyColumn;
    if (const auto* known = Config().TableColList.Find(std::string(columnsOf)))
        for (const ValueInfo& column : *known) {
            if (wanted.contains(column.valueName)) columns.push_back(column);
            // The first column serves until the one called LineKey turns up: with the columns Id,
            // Name, Level and the LineKey "Name", Id is taken and then replaced by Name. The key
            // column need not be among the wanted ones. For a table without a column list there is
            // none, and KeyOf falls back on the row's first integer.
            if (!keyColumn || column.valueName == listing.GetString("LineKey")) keyColumn = column;
        }
    return {std::move(columns), std::move(keyColumn), isCompact};
}

// The number of a table in DBCConfig. InitConfigTable writes the same numbers beside the names, so
// both have to use this function.
int TableKey(const std::string& name) { return LogicClientConfig::LocalStringConvert(name); }

void Write(const base::Path& file, const std::string& text) {
    if (!base::WriteFile(file, text)) throw base::InvalidOperation(file.string() + " can't be written");
}

// Whether a number without a name in the range is written, as [7]=7, or skipped.
enum class Unnamed { Listed, LeftOut };
template<class E>
std::string Members(int first, int last, Unnamed unnamed = Unnamed::Listed) {
    const base::EnumInfo& info = base::EnumOf<E>();
    std::string lines;
    for (int value = first; value <= last; ++value) {
        const std::string_view name = info.NameOf(value);
        if (name.empty() && unnamed == Unnamed::LeftOut) continue;
        lines += (name.empty() ? '[' + to_string(value) + ']' : std::string(name)) + '=' + to_string(value) + ",\n";
    }
    return lines;
}

// The inner parentheses make a string first; a name and a literal are both pointers, which can't
// be added.
std::string Table(const char* name, const std::string& lines) { return name + ("={\n" + lines) + "}\n"; }

} // namespace

void LuaConfigExporter::InitLuaConfigTable(const base::Path& workingFolder, OptType optType) {
    const RowList& listings = base::Deref(Config().MainTable, "the main table").AllData();
    const base::Path folder = workingFolder / "Assets/Scripts/Lua/Config";
    // Emptied first, so that no module remains of a table that is no longer exported.
    std::filesystem::remove_all(folder / "DBC");
    std::filesystem::create_directories(folder / "DBC");
    std::string index = std::string(Preamble) + "DBCConfig[\"All_Data\"]={\n";
    std::string test = std::string(Preamble) + "DBCConfig[\"All_Data\"]={}\n";

    for (const RowPtr& listing : listings) {
        const std::string name(listing->GetString("Type").value_or(""));
        if (!listing->GetBool("IsExport", false) || std::ranges::count(Pairs, name, &TablePair::second) > 0) continue;
        const TablePtr table = Config().GetTable(name);
        // The name becomes a file name and a part of the module name, so anything but a plain file
        // name is logged and passed over.
        if (!table || !base::IsPlainFileName(name)) {
            Debug::LogError("错误表格解析", name);
            continue;
        }
        const auto found = std::ranges::find(Pairs, name, &TablePair::first);
        // A table without a partner becomes a pair with an empty second, and the steps below treat
        // both alike. The view points into `name`, which lasts as long as this round of the loop.
        const TablePair pair = found == std::end(Pairs) ? TablePair{name, ""} : *found;
        const TablePtr second = pair.second.empty() ? nullptr : Config().GetTable(pair.second);
        const bool isSplit = name == SplitTable;

        for (int pass = 0; pass < (isSplit ? SplitCount : 1); ++pass) {
            RowList rows = table->AllData();
            // Works on a copy, as the next pass needs all rows again. A row without the column
            // reads as -1, which matches no pass.
            if (isSplit) std::erase_if(rows, [&](const RowPtr& row) { return row->GetInt(SplitColumn, -1) != pass; });
            // Both tables end up in one module with one set of defaults, so the statistics have to
            // cover the rows of both.
            RowList all = rows;
            if (second) all.insert(all.end(), second->AllData().begin(), second->AllData().end());

            ModuleWriter writer = WriterFor(*listing, second && pair.hasColumnsOfSecond ? pair.second : pair.first,
                                            optType == OptType::Compact);
            writer.DBCConfigStatisticalInfo(all);
            writer.DBCConfigOutput(name, rows);
            if (second) writer.DBCConfigOutput(pair.second, second->AllData());

            const std::string module = isSplit ? name + to_string(pass) : name;
            // The parts of the split table would share one number, so they go by their quoted
            // names, such as "Spirit0".
            const std::string key = isSplit ? Quoted(module) : to_string(TableKey(name));
            Write(folder / "DBC" / (module + ".lua"), writer.Source(key));
            // This is the name for `require`, whose finder turns "Config.DBC.Item" into the path
            // Config/DBC/Item.
            index += '[' + key + "]=" + Quoted("Config.DBC." + module) + ",\n";
            // Each line of the test loads one module and prints by how many kilobytes Lua's memory
            // has grown.
            test += "a1 = collectgarbage('count');require " + Quoted("DBC." + module) + ";print(" + Quoted(module) +
                    ", collectgarbage('count') - a1)\n";
        }
    }
    // Write throws at the first failure, so a new index appears only when all its modules have
    // been written.
    Write(folder / "Config.lua", index + "}\n");
    Write(folder / "Configtest.lua", test);
}

void LuaConfigExporter::InitUIEventType(std::string& text) {
    // The ends are fixed numbers and both belong to the range: a member above 424 is written only
    // once the range covers it.
    text += Table("UI_EVENT_TYPE", Members<Com::Define::UI_EVENT_TYPE>(0, 424));
}

void LuaConfigExporter::InitGameErrorType(std::string& text) {
    std::string lines = Members<GameError>(10, 10001, Unnamed::LeftOut);
// Takes the name both as text and as value, so the two can't differ. The lines join those of the
// enumeration in one table.
#define RESULT_CODE(name) lines += #name "=" + to_string(name) + ",\n"
    RESULT_CODE(RET_IGNORE);
    RESULT_CODE(RET_SUCCESS);
    RESULT_CODE(RET_FAIL);
    RESULT_CODE(RET_POSTED);
    RESULT_CODE(RET_BREAK);
    RESULT_CODE(RET_EXIT);
    RESULT_CODE(RET_DELAY);
    RESULT_CODE(RET_DELETE);
    RESULT_CODE(ERR_BASE_CONFIG_ENC_FUNC_TIMEOUT);
    RESULT_CODE(RET_NUM);
#undef RESULT_CODE
    text += Table("GameError", lines);
}

void LuaConfigExporter::InitObjProperty(std::string& text) {
    text += Table("PropertyType", Members<PropertyType>(0, 77));
    text += Table("PlayerPropertyType", Members<PlayerPropertyType>(0, 24));
}

void LuaConfigExporter::InitServiceTable(std::string& text) {
    text += Table("NPC_SERVICE_TYPE", Members<NPC_SERVICE_TYPE>(0, 71));
}

void LuaConfigExporter::InitConfigTable(std::string& text) {
    std::string columns, tables;
    std::set<std::string_view> known;
    for (const auto& [table, infos] : Config().TableColList)
        for (const ValueInfo& column : infos)
            if (known.insert(column.valueName).second)
                columns += column.valueName + '=' + to_string(column.valueHash) + ",\n";
    for (const std::string& name : Config().stringKeyName) tables += name + '=' + to_string(TableKey(name)) + ",\n";
    text += Table("ConfigNameKey", columns) + Table("ConfigNameTable", tables);
}

void LuaConfigExporter::DelectDir(const base::Path& folder) {
    // The content is listed in full before anything is removed, because changing a folder during
    // the walk leaves open what the iterator still finds. The folder itself stays; if it doesn't
    // exist, the iterator throws.
    const std::vector<base::Path> content(std::filesystem::directory_iterator(folder), {});
    for (const base::Path& path : content) std::filesystem::remove_all(path);
}

} // namespace Com::Manager
