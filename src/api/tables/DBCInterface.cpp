/*
 * Lets scripts look up rows of the configuration tables and read their cells. A script first gets
 * a row from one of the functions in RegisterRows, by id or by some other key, and then hands it
 * to a reader from RegisterCells together with a column. A missing table or row comes back as
 * null, and the readers accept a null row and answer with a default, so a script can chain the two
 * steps without a test between them. Register puts all groups into one module.
 */
#include "api/tables/DBCInterface.h"

#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "script/binding/State.h"

using namespace ClientLogic;

namespace LuaInterfaces::DBCInterface {

namespace {

// The table is named by number or by text. An unknown table and an unknown id both give null, so
// the caller can't tell which of them was wrong.
template<class Key>
RowPtr GetTableConf(Key table, int id) {
    const TablePtr found = Config().GetTable(table);
    return found ? found->GetRow(id) : nullptr;
}

// Scripts get a copy of the list, so changing it leaves the configuration's own list alone. No
// list at all gives nil, which differs from a list that is empty.
std::optional<RowList> GetRandCopyConfList(int id) {
    const RowList* rows = Config().GetRandCopyMapList(id);
    return rows ? std::optional(*rows) : std::nullopt;
}

RowPtr GetClientRoleConfByJob(Byte job_type) {
    // Walks the whole table on each call and returns the first match, so the order of the rows
    // decides between two with the same job. A row without a JobType reads as -1, which no Byte
    // equals, and is passed over.
    if (const TablePtr table = Config().GetTable("ClientRoleTemplate"))
        for (const RowPtr& row : table->AllData())
            if (row->GetInt("JobType", -1) == job_type) return row;
    return nullptr;
}

// The role and sex that select the row come from the player, so they are read only after the model
// has proved valid.
RowPtr GetCurrentRoleConf() {
    const ClientMainPlayer& player = LogicPlayer();
    if (!player.GetModelInfo().IsValid()) return nullptr; // nobody plays
    return Config().GetClientRoleTemplateConf(player.GetRole(), player.GetSex());
}

// Looks up the fashion first and then the level within it; failing at either step gives null.
RowPtr GetFashionLevelConf(int fashion_id, int level) {
    const auto* levels = Config().GetFashionLevelList(fashion_id);
    const RowPtr* row = levels ? levels->Find(level) : nullptr;
    return row ? *row : nullptr;
}

// The default covers both a missing row and what GetInt can't find. When the script leaves it out
// it is -1, so a null row gives -1, or 5 if the script passed 5.
template<class Key>
int GetConfigInt(Row conf, Key key, std::optional<int> default_val) {
    return conf ? conf->GetInt(key, default_val.value_or(-1)) : default_val.value_or(-1);
}

// Takes no default, unlike the readers of numbers.
template<class Key>
ConfigText GetConfigString(Row conf, Key key) {
    return conf ? conf->GetString(key) : "";
}

// 255 marks a cell without a value, because the script's default is an int, such as -1 or 1000,
// that a Byte can't carry through GetByte. A cell of 7 gives 7, while one that holds 255 gives the
// default.
template<class Key>
int GetConfigByte(Row conf, Key key, std::optional<int> default_val) {
    constexpr Byte Invalid = 255;
    const Byte value = conf ? conf->GetByte(key, Invalid) : Invalid;
    return value == Invalid ? default_val.value_or(-1) : value;
}

// The default left out is 0 here, not the -1 of the whole numbers.
template<class Key>
float GetConfigFloat(Row conf, Key key, std::optional<float> default_val) {
    return conf ? conf->GetFloat(key, default_val.value_or(0)) : default_val.value_or(0);
}

// Reads one entry inside a cell, picked by sub_key. The default stands in only when the row or the
// entry is missing; an entry that holds 0 gives 0.
template<class Key, class SubKey>
int GetConfigSubInt(Row conf, Key key, SubKey sub_key, std::optional<int> default_val) {
    const DBCPtr entry = conf ? conf->GetSubDBC(key, sub_key) : nullptr;
    return entry ? entry->IntValue : default_val.value_or(-1);
}

// Only an entry of exactly 1 is true: 2 gives false, and so does a missing entry when the script
// passes no default.
template<class Key>
bool GetConfigSubBOOL(Row conf, Key key, Name sub_key, std::optional<bool> default_val) {
    const DBCPtr entry = conf ? conf->GetSubDBC(key, sub_key) : nullptr;
    return entry ? entry->IntValue == 1 : default_val.value_or(false);
}

// Takes the first entry of the cell, so it needs no sub_key. The default is not optional here; the
// script has to pass it.
template<class Key>
int GetConfigFirstDBCIntValue(Row conf, Key key, int define_val) {
    const DBCPtr entry = conf ? conf->GetSubFirstDBC(key) : nullptr;
    return entry ? entry->IntValue : define_val;
}

// The conversion is a handler that may not be set; calling it unset would fail, so the answer is
// -1 until then.
int ConvertStringKey(Name str) { return Config().HandleConvertStringKey ? Config().HandleConvertStringKey(str) : -1; }

/// For scripts that time a million reads by id.
void TestDBC() {
    // The row is fetched once, outside the loop, so the time measured is that of reading a cell.
    // The pointer held here keeps the row for the whole loop, since GetConfigInt gets only a bare
    // one. Without this item the loop doesn't run, and the timing says nothing.
    constexpr int Item = 1101001, ColumnID = 451893950;
    if (const RowPtr row = Config().GetItemConfig(Item))
        for (int i = 0; i < 1'000'000; ++i) GetConfigInt(row.get(), ColumnID, {});
}

} // namespace

// The groups share one module, so a script name has to be unique across them.
void Register(script::State& state) {
    script::Module facade = state.GetModule("LuaInterfaces.DBCInterface");
    RegisterRows(facade);
    RegisterCells(facade);
    RegisterResultTables(facade);
    RegisterLocalLists(facade);
    RegisterValues(facade);
}

// Simple lookups name their table and go through GetRow; the others forward to a method of the
// configuration that has its own way to find the row. The script name does not always give the
// table away: "GetHorseConf" reads "ItemHorse" and "GetFashionConf" reads "ItemFashion". Where
// several functions follow one name, they are forms of it that differ in their arguments, as
// "GetClientRoleConf" takes a row id, or a role with a sex.
void RegisterRows(script::Module& facade) {
    facade.Function("GetTableConf", &GetTableConf<int>, &GetTableConf<Name>)
        .Function("GetCurrencyConf", [](int id) { return Config().GetRow("Currency", id); })
        .Function("GetSceneConf", [](int id) { return Config().GetRow("Scene", id); })
        .Function("GetSignConf", [](int id) { return Config().GetRow("Sign", id); })
        .Function("GetHorseConf", [](int id) { return Config().GetRow("ItemHorse", id); })
        .Function("GetLevel2Config", [](int id) { return Config().GetRow("Level2", id); })
        .Function("GetUIRes", [](int id) { return Config().GetRow("UIRes", id); })
        .Function("GetRuneLevelConfig", [](int id) { return Config().GetRow("RuneLevelUp", id); })
        .Function("GetTransmissionConf", [](int id) { return Config().GetRow("Transmission", id); })
        .Function("GetNewFunctionConf", [](int id) { return Config().GetRow("NewFunction", id); })
        .Function("GetItemRuleConfig", [](int id) { return Config().GetRow("ItemRule", id); })
        .Function("GetSpiritHeartConfig", [](int id) { return Config().GetRow("SpiritHeart", id); })
        .Function("GetFashionConf", [](int id) { return Config().GetRow("ItemFashion", id); })
        .Function("GetEquipSlotConf", [](int id) { return Config().GetRow("EquipSlot", id); })
        .Function("GetShopConf", Forward<&LogicClientConfig::GetShopConf>)
        .Function("GetFirstRandShopConf", Forward<&LogicClientConfig::GetFirstRandShopConf>)
        .Function("GetCarnivalConf", Forward<&LogicClientConfig::GetCarnivalConf>)
        .Function("GetVipConf", Forward<&LogicClientConfig::GetVipDataByVipLevel>)
        .Function("GetHorseBaseConf", Forward<&LogicClientConfig::GetItemHorseBaseConfig>)
        .Function("GetLevelConfig", Forward<&LogicClientConfig::GetLevelConfig>)
        .Function("GetSkillTmpConfig", Forward<&LogicClientConfig::GetSkillTemplateConfBySkillID>)
        .Function("GetSkillConfig", Forward<&LogicClientConfig::GetSkillConf>)
        .Function("GetLotteryConf", Forward<&LogicClientConfig::GetLotteryConf>)
        .Function("GetEquipStarupConfig", Forward<&LogicClientConfig::GetEquipStarupConf>)
        .Function("GetHorseEquipStarupConfig", Forward<&LogicClientConfig::GetHorseEquipStarupConf>)
        .Function("GetItemConfig", Forward<&LogicClientConfig::GetItemConfig>)
        .Function("GetSpiritConf", Forward<&LogicClientConfig::GetSpiritConf>)
        .Function("GetMonsterConf", Forward<&LogicClientConfig::GetMonsterConf>)
        .Function("GetEquipStarExtPropConf", Forward<&LogicClientConfig::GetEquipStarRandPropConf>)
        .Function("GetGuildSkillConfig", Forward<&LogicClientConfig::GetGuildPropConfig>)
        .Function("GetRandCopyConfList", &GetRandCopyConfList)
        .Function(
            "GetWishStarUpConf", [](int wish_id, Byte star) { return Config().GetWishStarUpConf(wish_id, star); },
            [](int group, Byte quality, Byte star) { return Config().GetWishStarUpConf(group, quality, star); })
        .Function("GetHorseStarUpConf",
                  [](int horse_id, Byte star) { return Config().GetHorseStarUpConf(horse_id, star); })
        .Function(
            "GetFashionStarUpConf",
            [](int group_id, Byte quality, Byte star) { return Config().GetHorseStarUpConf(group_id, quality, star); })
        .Function(
            "GetGameErrorConf", [](int key) { return Config().GetGameErrorConf(key); },
            [](Name key) { return Config().GetGameErrorConf(key); })
        .Function(
            "GetUIResConf", [](int id) { return Config().GetRow("UIRes", id); },
            Forward<&LogicClientConfig::GetUIResConf>)
        .Function(
            "GetClientRoleConf", [](Byte role) { return Config().GetRow("ClientRoleTemplate", role); },
            [](Byte role_type, Byte sex) { return Config().GetClientRoleTemplateConf(role_type, sex); })
        .Function("GetClientRoleConfByJob", &GetClientRoleConfByJob)
        .Function("GetCurrentRoleConf", &GetCurrentRoleConf)
        .Function("GetPropertyShowConf",
                  [](int group_id, Byte quality, Byte prop_id) {
                      return Config().GetProperShowConf(group_id, quality, prop_id);
                  })
        .Function("GetFashionLevelConf", &GetFashionLevelConf);
}

// The forms by id stand first: scripts use them where it counts.
void RegisterCells(script::Module& facade) {
    // Key and sub_key may each be an id or a name, which is why "GetConfigSubInt" needs four forms
    // where readers with a single such choice need two. A new reader has to register each form it
    // wants to offer, as the templates are instantiated here.
    facade.Function("GetConfigInt", &GetConfigInt<int>, &GetConfigInt<Name>)
        .Function("GetConfigString", &GetConfigString<int>, &GetConfigString<Name>)
        .Function("GetConfigByte", &GetConfigByte<int>, &GetConfigByte<Name>)
        .Function("GetConfigFloat", &GetConfigFloat<int>, &GetConfigFloat<Name>)
        .Function("GetConfigSubBOOL", &GetConfigSubBOOL<int>, &GetConfigSubBOOL<Name>)
        .Function("GetConfigFirstDBCIntValue", &GetConfigFirstDBCIntValue<int>, &GetConfigFirstDBCIntValue<Name>)
        .Function("GetConfigSubInt", &GetConfigSubInt<int, int>, &GetConfigSubInt<int, Name>,
                  &GetConfigSubInt<Name, int>, &GetConfigSubInt<Name, Name>)
        .Function("ConvertStringKey", &ConvertStringKey)
        .Function("TestDBC", &TestDBC);
}

} // namespace LuaInterfaces::DBCInterface
