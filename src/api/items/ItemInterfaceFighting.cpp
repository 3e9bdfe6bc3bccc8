#include "api/items/ItemInterface.h"
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/quests/NPCLogic.h"

// The fighting power of items, slots, spirits and lists of properties. What is scored stays in the merged list.

namespace LuaInterfaces::Facade {

namespace {

using ObjClient::ClientItem;
using AnyRole = std::optional<int32_t>; // the short forms take one, and score for the player's all the same

int32_t GetAttributeFight(int32_t key, int32_t val) {
    PropertyList list;
    list.Add(key, val);
    return list.Fighting();
}

int32_t GetBoxFight(int32_t box_type, int32_t box_idx) {
    PropertyList& list = PropertyList::Merged().Cleared();
    const DItemBox* box = Items().GetItemBox(box_type);
    const RowPtr row = Config().GetRow("EquipSlot", box_idx);
    if (!box || !row) return 0;
    MergeSlotProps(list, row->GetDBCList("RefineProp"), box->GetMixStar(static_cast<uint32_t>(box_idx)));
    MergeSlotProps(list, row->GetDBCList("LevelupProp"), box->GetLevel(static_cast<uint32_t>(box_idx)));
    return list.Fighting();
}

int32_t GetBoxExtFighting(uint8_t /*box_type*/, uint32_t box_idx) {
    const EquipExtProp* props = Items().GetPlayerEquipBox().GetExtProp(static_cast<int32_t>(box_idx));
    if (!props) return 0;
    PropertyList& list = PropertyList::Merged().Cleared();
    for (int32_t i = 0; i < props->GetPropMaxNum(); ++i) list.Merge(props->IDList[i], props->ValList[i]);
    return list.Fighting();
}

int32_t GetBoxSpiFighting(uint8_t spirit_idx, int32_t level) {
    PropertyList& list = PropertyList::Merged().Cleared();
    for (const auto& [id, amount] : GetSpiritProperty(spirit_idx, level)) list.Merge(id, amount.flat);
    return list.Fighting();
}

int32_t GetNpcExtPropFight() {
    const EquipExtProp& props = LogicModule<NPCLogic>().GetNpcServiceDataBox().VirtualItem.ExtProp;
    PropertyList list;
    for (int32_t i = 0; i < props.GetPropMaxNum(); ++i)
        list.Add(props.IDList[i], static_cast<uint16_t>(props.ValList[i]));
    return list.Fighting();
}

int32_t GetCongigFighting(const RowData* conf, std::string_view key) {
    const DBCList props = conf ? conf->GetDBCList(key) : DBCList();
    if (!props) return 0;
    PropertyList& list = PropertyList::Merged().Cleared();
    for (const DBCKeyValue& prop : props) list.Merge(prop.KeyInt, prop.IntValue);
    return list.Fighting();
}

/// Id, value and percent mark of each property, in a row.
int32_t GetLuaTableFighting(LuaTable table) {
    if (!table || table.Length() % 3 != 0) return 0;
    PropertyList& list = PropertyList::Merged().Cleared();
    for (int key = 1, length = table.Length(); key < length; key += 3)
        list.Merge(IntAt(table, key), IntAt(table, key + 1));
    return list.Fighting();
}

/// One of the two scores that depend on a role, in all the forms that scripts ask for it.
template<int32_t (ClientItem::*Score)(int32_t, bool) const>
struct RoleScore {
    static int32_t Full(int32_t box_type, int32_t box_index, int32_t rote_type, bool useStartLevel, Param1 param1) {
        return (ClientItem(ItemAt(box_type, box_index, param1)).*Score)(rote_type, useStartLevel);
    }
    static int32_t Own(int32_t box_type, int32_t box_index, bool useStartLevel, Param1 param1) {
        return Full(box_type, box_index, LogicPlayer().GetRole(), useStartLevel, param1);
    }
    static int32_t Plain(int32_t box_type, int32_t box_index, AnyRole) { return Own(box_type, box_index, false, {}); }
};

float GetItemPropFactor(uint32_t item_id, uint16_t slot_level, uint8_t star_level) {
    const RowPtr level = Config().GetLevelConfig(slot_level), item = Config().GetItemConfig(item_id);
    const DBCPtr stars = item ? item->GetSubDBC("ExtendParam", "C_UP_START_PROP_FACTOR") : nullptr;
    const float factor = (level ? level->GetFloat("EquipSlotIntensify", 1) : 1) *
                         (stars ? static_cast<float>(stars->GetArg(star_level, 100)) / 100 : 1);
    return std::abs(factor) < 0.001f ? 1 : factor;
}

float GetBoxItemPropFactor(uint8_t box_type, uint32_t box_index, Param1 param1) {
    const DItem* item = ItemAt(box_type, static_cast<int32_t>(box_index), param1);
    const DItemBox* box = Items().GetItemBox(box_type);
    return item && box ? GetItemPropFactor(item->ItemID, box->GetLevel(box_index), item->StarLevel) : 1;
}

} // namespace

int32_t ItemSkillFight(const DItem* item) {
    const RowPtr row = item ? Config().GetItemConfig(item->ItemID) : nullptr;
    const int32_t rankID = row ? row->GetInt("GodEquipRankID", -1) : -1;
    const RowPtr rank = rankID >= 1 ? Config().GetRow("GodEquipRankID", rankID) : nullptr;
    if (!rank || rank->GetInt("GodShowID", -1) < 1) return 0;
    int32_t sum = 0;
    for (const uint32_t id : item->Skills.SkillList) {
        if (id == INVALID_ID) continue;
        const RowPtr skill = Config().GetSkillConf(id);
        if (!skill) return 0;
        if (const DBCList options = skill->GetDBCList("RuneOption")) sum += options[0].IntValue;
    }
    return sum;
}

void BindItemFighting(script::Module& facade) {
    using Whole = RoleScore<&ClientItem::GetFighting>;
    using Base = RoleScore<&ClientItem::GetFighting_BaseProp>;
    facade.Function("GetAttributeFight", &GetAttributeFight)
        .Function("GetBoxFight", &GetBoxFight)
        .Function("GetBoxExtFighting", &GetBoxExtFighting)
        .Function("GetBoxSpiFighting", &GetBoxSpiFighting)
        .Function("GetNpcExtPropFight", &GetNpcExtPropFight)
        .Function("GetCongigFighting", &GetCongigFighting)
        .Function("GetLuaTableFighting", &GetLuaTableFighting)
        .Function("GetBoxMaxExtFighting",
                  [](uint8_t /*box_type*/, uint32_t box_idx) {
                      return std::as_const(Items().GetPlayerEquipBox()).RandCountList[static_cast<int32_t>(box_idx)];
                  })
        .Function("GetBoxSpiHeartMaxFighting",
                  [](int32_t box_idx) {
                      return std::as_const(Items().GetPlayerDBSpiritBox()).SpiritHeartBox.RandCountList[box_idx];
                  })
        .Function("GetFighting", &Whole::Full, &Whole::Own, &Whole::Plain)
        .Function("GetFighting_BaseProp", &Base::Full, &Base::Own, &Base::Plain,
                  [](int32_t box_type, int32_t box_index, int32_t /*rote_type*/, uint64_t param1) {
                      return static_cast<float>(Base::Own(box_type, box_index, false, param1));
                  })
        .Function("GetFighting_ExtProp",
                  [](int32_t box_type, int32_t box_index, Param1 param1) {
                      return ClientItem(ItemAt(box_type, box_index, param1)).GetFighting_ExtProp();
                  })
        .Function("GetItemPropFactor", &GetItemPropFactor)
        .Function("GetBoxItemPropFactor", &GetBoxItemPropFactor)
        .Function("GetItemSkillFight", [](uint8_t box_type, uint8_t box_index) {
            return box_index == INVALID_ID ? 0 : ItemSkillFight(ItemAt(box_type, box_index));
        });
}

} // namespace LuaInterfaces::Facade
