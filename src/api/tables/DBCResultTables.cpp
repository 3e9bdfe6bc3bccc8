// Lists and set cells, written into a table of the script. What else that holds stays, and it comes back as the result.
#include "api/tables/DBCInterface.h"
#include "script/binding/Module.h"

using namespace ClientLogic;
using script::LuaTable;

namespace LuaInterfaces::DBCInterface {

namespace {

using Entry = const DBCKeyValue*;

// Arguments take consecutive keys from firstKey on: with firstKey 4, {10, 20} gives [4] = 10 and
// [5] = 20. The same loop fills the tail of a flat entry and a separate argument table, which
// starts at 1.
void PushArguments(const DBCKeyValue& entry, int firstKey, LuaTable& table) {
    const Byte count = static_cast<Byte>(entry.IntArray.size());
    for (int i = 0; i < count; ++i) table.Push(firstKey + i, entry.GetArg(i, -1));
}

/// The values from key 1 on; then whether the entry is a percentage, and its arguments.
template<class... V>
void PushEntry(const DBCKeyValue& entry, LuaTable& table, const V&... values) {
    // The fold runs from left to right, so the order of the values fixes their keys, and scripts
    // depend on those positions. KeyInt 5, IntValue 30, a set flag and arguments {7, 8} give 5,
    // 30, true, 7, 8 at keys 1 to 5.
    int key = 0;
    (table.Push(++key, values), ...);
    // Compared with 1 so that the script gets a boolean; a raw 0 would count as true in Lua.
    table.Push(++key, entry.IsPecent == 1);
    PushArguments(entry, ++key, table);
}

// Two values come first, so the flag is at key 3 and the arguments start at 4. Without an entry
// the table is left as it was.
void PushShort(Entry entry, LuaTable& table) {
    if (entry) PushEntry(*entry, table, entry->KeyInt, entry->IntValue);
}
// Same positions as PushShort, with the string key in place of the number at key 1.
void PushKeyString(Entry entry, LuaTable& table) {
    if (entry) PushEntry(*entry, table, entry->KeyStr(), entry->IntValue);
}
// Four values push the flag to key 5 and the arguments to key 6 on, so a script can't read this
// layout with the positions of the short one.
void PushWhole(Entry entry, LuaTable& table) {
    if (entry) PushEntry(*entry, table, entry->KeyInt, entry->KeyStr(), entry->IntValue, entry->StrValue());
}

// One body serves columns by id or by name, with one sub key or several; RegisterResultTables
// lists the combinations a script may use.
template<class Key, class... SubKey>
constexpr auto KeyVal = [](Row conf, Key key, SubKey... sub_key, LuaTable& table) {
    // The look-up and the push stay in one expression: a holder returned by value lives until its
    // end, so the raw pointer is still good inside PushShort.
    if (conf) PushShort(conf->GetSubDBC(key, sub_key...).get(), table);
};

// Finds the entry by a value instead of a sub key, and writes it in the layout of PushWhole.
template<class Key>
void GetConfigKeyValByValue(Row conf, Key key, int sub_value, LuaTable& table) {
    if (conf) PushWhole(conf->GetSubDBCByValue(key, sub_value).get(), table);
}

// The layout is a template argument, so the short and the whole form share this look-up and can't
// drift apart.
template<class Key, auto Push>
void GetConfigFirstKeyVal(Row conf, Key key, LuaTable& table) {
    if (conf) Push(conf->GetSubFirstDBC(key).get(), table);
}

// Hands out the entries themselves instead of their fields. A missing row gives an empty list, so
// nothing is written.
template<class Key>
void GetConfigKeyVals(Row conf, Key key, LuaTable& table) {
    const DBCList set = conf ? conf->GetDBCList(key) : DBCList();
    // The key comes from the entry's place in its set and not from i: an entry of place 2 goes to
    // key 3, wherever it stands in the list.
    for (std::size_t i = 0; i < set.size(); ++i) table.Push(set[i].Place() + 1, set.Share(i));
}

// Writes one named sub-table for an entry, with fields by name. The number in that name is the
// place as it is, so place 0 gives "DBCKeyValue0", unlike the keys of GetConfigKeyVals, which are
// one higher.
void GetSetValueTable(Row conf, int key, LuaTable& table) {
    for (const DBCKeyValue& entry : conf ? conf->GetDBCList(key) : DBCList()) {
        LuaTable fields = table.AddTable("DBCKeyValue" + std::to_string(entry.Place()));
        fields.Push("KeyInt", entry.KeyInt);
        fields.Push("KeyStr", entry.KeyStr());
        fields.Push("IntValue", entry.IntValue);
        fields.Push("StrValue", entry.StrValue());
        fields.Push("IsPecent", entry.IsPecent == 1);
        // An entry without arguments gets no IntArray field at all, so a script has to test for
        // nil before it reads one.
        if (entry.IntArray.empty()) continue;
        LuaTable arguments = fields.AddTable("IntArray");
        PushArguments(entry, 1, arguments);
    }
}

template<class List>
void Append(const List& items, LuaTable& table) {
    // The length is asked anew for each item, so items land behind what the script already had: a
    // table of length 3 is filled from key 4 on.
    for (const auto& item : items) table.Push(table.Length() + 1, item);
}

// Takes the list operation as a template argument and calls it on the store in use at the time of
// the call.
template<auto List>
void AppendList(LuaTable& table) {
    Append((Config().*List)(), table);
}

void GetRandShopConf(Byte shop_type, LuaTable& table) {
    if (const RowList* rows = Config().GetRandShopConf(shop_type)) Append(*rows, table);
}

template<class Key>
void GetTableAllData(Key name, LuaTable& table) {
    if (const TablePtr found = Config().GetTable(name)) Append(found->AllData(), table);
}

void GetItemListByType(Byte item_type, Byte item_subtyp1, Byte item_subtype2, LuaTable& table) {
    Append(Config().GetItemListByType(item_type, item_subtyp1, item_subtype2), table);
}

// Pushes the ids, which are the keys of the map, and not the fashions. Numbering starts at 1 and
// not behind the table's present end, as Append would do it.
void GetFashionIDListByJob(Byte job_type, LuaTable& table) {
    int key = 0;
    if (const auto* fashions = Config().GetFashionItemByJob(job_type))
        for (const auto& [id, fashion] : *fashions) table.Push(++key, id);
}

void GetGuildSkillIDList(LuaTable& table) {
    int key = 0;
    for (const int id : Config().GetGuildPropIDList()) table.Push(++key, id);
}

// Sub-tables are keyed by property, so the result is no array to be walked by length. A property
// with a null row gets no sub-table; a bound missing from a row reads -1.
void GetProperShowListByQuality(int group_id, int quality, LuaTable& table) {
    const auto rows = Config().GetProperShowListByQuality(group_id, quality);
    if (!rows) return;
    for (const auto& [property, row] : *rows) {
        if (!row) continue;
        LuaTable band = table.AddTable(property);
        for (const char* column : {"MinVal", "MaxVal"}) band.Push(column, row->GetInt(column, -1));
    }
}

} // namespace

// Several functions under one name are its overloads. PushShort stands among those of
// GetConfigKeyVal for scripts that already hold an entry and need no look-up. The two functions on
// real titles write nothing, so the script's table comes back as it was.
void RegisterResultTables(script::Module& facade) {
    facade
        .Function("GetConfigKeyVal", KeyVal<int, int>, KeyVal<int, Name>, KeyVal<Name, int>, KeyVal<Name, Name>,
                  KeyVal<int, int, Name>, KeyVal<Name, int, Name>, &PushShort)
        .Function("GetConfigKeyValByValue", &GetConfigKeyValByValue<int>, &GetConfigKeyValByValue<Name>)
        .Function("GetConfigFirstKeyVal", &GetConfigFirstKeyVal<int, PushShort>, &GetConfigFirstKeyVal<Name, PushShort>)
        .Function("GetConfigFirstKeyValWhole", &GetConfigFirstKeyVal<int, PushWhole>)
        .Function("GetConfigKeyValKeyStr", &PushKeyString)
        .Function("GetConfigKeyValKeyStrEx", &PushWhole)
        .Function("GetConfigKeyVals", &GetConfigKeyVals<int>, &GetConfigKeyVals<Name>)
        .Function("GetSetValueTable", &GetSetValueTable)
        .Function("GetRandShopList", &AppendList<&LogicClientConfig::GetRandShopList>)
        .Function("GetRandShopConf", &GetRandShopConf)
        .Function("GetTableAllData", &GetTableAllData<int>, &GetTableAllData<Name>)
        .Function("GetItemListByType", &GetItemListByType)
        .Function("GetExtpropCostItemList", &AppendList<&LogicClientConfig::GetExtpropCostItemList>)
        .Function("GetSpiritExtpropMaterialList", &AppendList<&LogicClientConfig::GetSpiritExtpropMaterialList>)
        .Function("GetSpiritLevelupMaterial", &AppendList<&LogicClientConfig::GetSpiritLevelupMaterial>)
        .Function("GetFashionIDListByJob", &GetFashionIDListByJob)
        .Function("GetGuildSkillIDList", &GetGuildSkillIDList)
        .Function("GetRealTitleIDList", [](LuaTable&) {})
        .Function("GetTileIDListByRealTitleID", [](int /*real_id*/, LuaTable&) {})
        .Function("GetProperShowListByQuality", &GetProperShowListByQuality);
}

} // namespace LuaInterfaces::DBCInterface
