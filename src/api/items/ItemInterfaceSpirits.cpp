/*
 * Adds up what spirits, their gems and single items give the player's role, and sends the requests
 * that raise spirits and change hearts. An item's row becomes a PropertySum, the gems of a spirit
 * are added into one, and the row of the spirit's level is added on top. Flat amounts and percents
 * stay apart all the way, until Output writes them to two tables. The data is read from the
 * player's spirit box at each call, so results follow its current state.
 */
#include "api/items/ItemInterface.h"
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/quests/NPCLogic.h"

// The four spirits with their gems, and the forty places of their heart.

namespace LuaInterfaces::Facade {

namespace {

// Both are counts for indexes from 0: spirits run from 0 to 3 and hearts from 0 to 39. SpiritNum
// also fixes how many words SpiritLevelUpAll_OnRequest sends.
constexpr uint8_t SpiritNum = 4, HeartNum = 40;

const PlayerDBSpiritBox& Spirits() { return Items().GetPlayerDBSpiritBox(); }
const DBSpiritHeartBox& Hearts() { return Spirits().SpiritHeartBox; }

/// Entries of role, property, (flat amount, percent).
void AddRoleProps(PropertySum& sum, const DBCList& props) {
    // Entries for other roles are skipped, missing amounts count as 0, and repeated properties add
    // up. For role 2, an entry of 2, 7, (50, 3) adds 50 flat and 3 percent to property 7.
    for (const DBCKeyValue& prop : props) {
        if (prop.KeyInt != LogicPlayer().GetRole()) continue;
        sum[prop.IntValue].flat += prop.GetArg(0, 0);
        sum[prop.IntValue].percent += prop.GetArg(1, 0);
    }
}

void Add(PropertySum& sum, const PropertySum& more) {
    for (const auto& [id, amount] : more) {
        sum[id].flat += amount.flat;
        sum[id].percent += amount.percent;
    }
}

/// What an item gives the player's role; nothing without a role or a row.
std::optional<PropertySum> GetRoleItemPropertys(uint32_t item_id) {
    const RowPtr row =
        LogicPlayer().GetRole() != INVALID_ID && item_id != INVALID_ID ? Config().GetItemConfig(item_id) : nullptr;
    // An empty result means no role or no row; an item whose row lists no properties gives a sum
    // without entries instead.
    if (!row) return {};
    PropertySum sum;
    // The key is the property in this column, and one mark chooses between flat and percent. In
    // RoleItemProperty the key is the role and the property is the value, hence the separate
    // helper.
    for (const DBCKeyValue& prop : row->GetDBCList("ItemProperty")) {
        PropertyAmount& amount = sum[prop.KeyInt];
        (prop.IsPecent == 1 ? amount.percent : amount.flat) += prop.IntValue;
    }
    AddRoleProps(sum, row->GetDBCList("RoleItemProperty"));
    return sum;
}

PropertySum GemProperty(uint8_t spirit_type) {
    const DItemBox& bag = base::At(Spirits().SpiritBag, spirit_type);
    PropertySum sum;
    // Empty slots are skipped, but a gem that is there must yield a sum. The temporary result
    // lives until Add returns, so it has to be used up within this one statement.
    for (int32_t slot = 0; slot < bag.GetMaxNum(); ++slot)
        if (const DItem& gem = *bag.Get(static_cast<uint32_t>(slot)); gem.IsValid())
            Add(sum, base::Deref(GetRoleItemPropertys(gem.ItemID), "the row of a gem"));
    return sum;
}

/// Either table may be nil.
void Output(const PropertySum& sum, LuaTable& flat, LuaTable& percent) {
    // Only amounts above 0 are written. A property with -5 flat and 3 percent appears in the
    // percent table alone.
    for (const auto& [id, amount] : sum) {
        if (flat && amount.flat > 0) flat.Push(id, amount.flat);
        if (percent && amount.percent > 0) percent.Push(id, amount.percent);
    }
}

void OutputSpirit(uint8_t spirit_type, int32_t level, LuaTable& flat, LuaTable& percent) {
    if (spirit_type < SpiritNum) Output(GetSpiritProperty(spirit_type, level), flat, percent);
}

void GetSpiritTotalProperty(LuaTable& flat, LuaTable& percent) {
    PropertySum sum;
    // Everything is summed before the output, because both tables are keyed by property: 10 from
    // one spirit and 15 from another must give 25, not two writes to the same key.
    for (uint8_t type = 0; type < SpiritNum; ++type) Add(sum, GetSpiritProperty(type, Spirits().GetLevel(type)));
    Output(sum, flat, percent);
}

int32_t GetSpiritLimitNum(uint8_t spirit_type) {
    const RowPtr row = Config().GetSpiritConf(spirit_type, Spirits().GetLevel(spirit_type));
    return row && spirit_type < SpiritNum ? row->GetInt("LimitNum", 0) : 0;
}

/// Id, value and percent mark of each property, in a row.
void GetSpiritHeartProperty(uint8_t heart_idx, const EquipExtProp* ext_prop, LuaTable& table) {
    // The heart serves only as a range check; the properties come from the argument.
    if (heart_idx >= HeartNum || !ext_prop) return;
    for (int32_t i = 0; i < ext_prop->GetPropMaxNum(); ++i) {
        Append(table, ext_prop->IDList[i]);
        // Goes out as an unsigned number of sixteen bits, so a stored -1 reads as 65535.
        Append(table, static_cast<uint16_t>(ext_prop->ValList[i]));
        Append(table, ext_prop->PercentList[i]);
    }
}

/// The place counts as the item whose id is its number.
int32_t GetSpiritHeartFight(uint8_t heart_idx) {
    if (heart_idx >= HeartNum) return 0;
    // A temporary item carries a copy of the heart's properties, so that the calculation for items
    // can be used on them. It has to outlive the ClientItem, which is given its address.
    DItem item;
    item.ItemGUID = item.ItemID = heart_idx;
    item.ExtProp.CopyFrom(Hearts().PropList[heart_idx]);
    return ObjClient::ClientItem(&item).GetFighting(LogicPlayer().GetRole(), true);
}

/// Three amounts for each spirit, two of them in each argument.
void SpiritLevelUpAll_OnRequest(LuaTable& levelup_list) {
    constexpr int amounts = 3;
    std::array<int64_t, SpiritNum * amounts / 2> words{};
    for (int spirit = 0; spirit < SpiritNum; ++spirit) {
        const LuaTable entry = levelup_list.GetLuaTable(spirit + 1);
        // A spirit without a table of its own keeps zeros in its places.
        for (int i = 0; entry && i < amounts; ++i) {
            const int place = spirit * amounts + i;
            // Even places fill the low 32 bits of a word and odd ones the high. The first amount
            // of spirit 1 has place 3, so it lands in the high half of word 1. Negative amounts
            // become 0, since one in a low half would also change the high half when added.
            base::At(words, place / 2) += int64_t{std::max(IntAt(entry, i + 1), 0)} << place % 2 * 32;
        }
    }
    // The binding needs exactly as many names as there are words, so another number of spirits or
    // amounts calls for a change here and in the arguments below.
    const auto& [a, b, c, d, e, f] = words;
    NpcService(NPC_SERVICE_SPIRIT_LEVELUP, 1, {a, b, c, d, e, f, 0});
}

} // namespace

PropertySum GetSpiritProperty(uint8_t spirit_type, int32_t level) {
    PropertySum sum = GemProperty(spirit_type);
    // The level needn't be the current one, so scripts can ask for another, with the gems that are
    // in place now. A level without a row leaves the gems alone in the sum.
    if (const RowPtr row = Config().GetSpiritConf(spirit_type, level)) AddRoleProps(sum, row->GetDBCList("PropSet"));
    return sum;
}

void BindSpirits(script::Module& facade) {
    facade.Function("GetSpiritLevel", [](uint8_t spirit_type) { return Spirits().GetLevel(spirit_type); })
        .Function("GetSpiritExp", [](uint8_t spirit_type) { return Spirits().GetExp(spirit_type); })
        .Function("GetSpiritLimitNum", &GetSpiritLimitNum)
        .Function("GetSpiritProperty", &OutputSpirit,
                  [](uint8_t spirit_type, LuaTable& flat, LuaTable& percent) {
                      // Without a level from the script, the spirit's current one counts.
                      OutputSpirit(spirit_type, Spirits().GetLevel(spirit_type), flat, percent);
                  })
        .Function("GetSpiritTotalProperty", &GetSpiritTotalProperty)
        .Function("GetSpiritGemProperty",
                  [](uint8_t spirit_type, LuaTable& flat, LuaTable& percent) {
                      if (spirit_type < SpiritNum) Output(GemProperty(spirit_type), flat, percent);
                  })
        .Function("GetMainPlayerRoleItemProperty", [](uint32_t item_id, LuaTable& flat, LuaTable& percent) {
            // Without a role or a row, both tables stay as they were.
            if (const auto sum = GetRoleItemPropertys(item_id)) Output(*sum, flat, percent);
        });

    facade
        .Function(
            "GetSpiritHeartItemID",
            [](uint8_t heart) { return heart < HeartNum ? static_cast<int32_t>(Hearts().InsetGemList[heart]) : -1; })
        .Function("GetSpiritHeartIsActive", [](uint8_t heart) { return Hearts().ActiveFlag[heart]; })
        .Function("GetSpiritHeartExtPropSize", [](uint8_t heart) { return Hearts().PropList[heart].GetPropMaxNum(); })
        .Function(
            "GetSpiritHeartProperty", &GetSpiritHeartProperty,
            [](uint8_t heart, LuaTable& table) { GetSpiritHeartProperty(heart, &Hearts().PropList[heart], table); })
        .Function("GetSpiritHeartSaveProperty",
                  [](uint8_t heart, LuaTable& table) {
                      // These properties come from the one virtual item of the service data,
                      // whichever heart is asked for.
                      GetSpiritHeartProperty(heart, &LogicModule<NPCLogic>().GetNpcServiceDataBox().VirtualItem.ExtProp,
                                             table);
                  })
        .Function("GetSpiritHeartFight", &GetSpiritHeartFight);

    facade
        .Function("SpiritLevelup",
                  [](uint8_t type, uint32_t item_id) {
                      NpcService(NPC_SERVICE_SPIRIT_LEVELUP, 0, {type, item_id});
                  })
        .Function("SpiritLevelUpAll_OnRequest", &SpiritLevelUpAll_OnRequest)
        .Function("SpiritHeartActive", [](uint8_t heart) { NpcService(NPC_SERVICE_SPIRIT_SLOT_ACTIVE, 0, {heart}); })
        .Function("SpiritHeartInset",
                  [](uint8_t heart, uint32_t item_id) {
                      NpcService(NPC_SERVICE_SPIRIT_HEART_INSET, 0, {heart, item_id});
                  })
        .Function("SpiritHeartResetExt",
                  [](uint8_t heart, int lock_flag) {
                      // Reset, save and unlock share this service and differ by the commands 0, 1
                      // and 2.
                      NpcService(NPC_SERVICE_SPIRIT_RESET_PROP, 0, {heart, lock_flag});
                  })
        .Function("SpiritHeartSaveExt", [](uint8_t heart) { NpcService(NPC_SERVICE_SPIRIT_RESET_PROP, 1, {heart}); })
        .Function("SpiritHeartUnlockExt", [](int heart) { NpcService(NPC_SERVICE_SPIRIT_RESET_PROP, 2, {heart}); });
}

} // namespace LuaInterfaces::Facade
