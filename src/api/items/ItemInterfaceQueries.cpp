#include "api/items/ItemInterface.h"
#include "api/player/PlayerFacades.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/items/ClientItem.h"

// What the player holds, and which items are of a kind. Nothing here changes anything or fails for a wrong place.

namespace LuaInterfaces::Facade {

namespace {

using ObjClient::ClientItem;
using Byte = std::optional<uint8_t>; // left out, it stands for any

int32_t GetItemCount(int32_t boxType, int32_t ItemID) {
    return ItemID < 0 ? 0 : Items().GetItemNum(boxType, static_cast<uint32_t>(ItemID));
}

base::ObjectRef GetDItem(int32_t box_type, int32_t box_index, Param1 param1) {
    const DItem* item = ItemAt(box_type, box_index, param1);
    if (!item) return {};
    // Mails and the links of the chat come and go.
    return Items().GetItemBox(static_cast<uint8_t>(box_type)) ? Live(*item)
                                                              : base::ObjectRef(std::make_shared<DItem>(*item));
}

/// A number of the slot's item.
template<auto Field, class Result, Result None>
Result ItemField(int32_t box_type, int32_t box_index, Param1 param1) {
    const DItem* item = ItemAt(box_type, box_index, param1);
    return item ? static_cast<Result>(item->*Field) : None;
}

void GetItemSkill(int32_t box_type, int32_t box_index, LuaTable& table, Param1 param1) {
    const DItem* item = ItemAt(box_type, box_index, param1);
    if (!item) return;
    int key = 0;
    for (const uint32_t skill : item->Skills.SkillList)
        if (skill != INVALID_ID) table.Push(++key, skill);
}

std::string GetEquipName(int32_t box_type, int32_t box_index, Param1 param1) {
    const DItem* item = ItemAt(box_type, box_index, param1);
    const RowPtr row = item ? Config().GetItemConfig(item->ItemID) : nullptr;
    if (!row) return {};
    const std::string name(row->GetString("Name").value_or(""));
    for (const uint32_t id : item->Skills.SkillList)
        if (const RowPtr skill = id != INVALID_ID ? Config().GetSkillConf(id) : nullptr)
            return std::string(skill->GetString("Comment").value_or("")) + name;
    return name;
}

template<int32_t (DItemBox::*Count)() const>
int32_t CountSlots(uint8_t box_type) {
    const DItemBox* box = Items().GetItemBox(box_type);
    return box ? (box->*Count)() : 0;
}

/// Among as many slots as can be used, with an item or not.
template<class Fits>
uint32_t FindSlot(uint8_t box_type, Fits fits) {
    const DItemBox* box = Items().GetItemBox(box_type);
    const auto count = static_cast<uint32_t>(box ? box->GetSlotNum() : 0);
    for (uint32_t slot = 0; slot < count; ++slot)
        if (fits(*box->Get(slot))) return slot;
    return INVALID_ID;
}

void GetNoticeItem(uint8_t notice_type, LuaTable& table) {
    const PDItemRewardNoticeResult* notice = Items().GetNoticeItem(notice_type);
    if (!notice) return;
    int key = 0;
    table.Push(++key, notice->OtherInfo.Exp);
    table.Push(++key, notice->OtherInfo.MoneyType);
    table.Push(++key, notice->OtherInfo.Money);
    for (const ItemRewardNotice& item : notice->ClientItemList) {
        table.Push(++key, item.ItemID);
        table.Push(++key, item.ItemNum);
        table.Push(++key, item.DataType);
    }
}
template<PDItemRewardNoticeResult::Kind Kind>
void GetReward(LuaTable& table) {
    GetNoticeItem(Kind, table);
}

bool IsMatchConfig(int32_t item_id, uint8_t item_type, Byte item_subtype1, Byte item_subtype2, Byte quality, Byte role,
                   std::optional<int32_t> req_lv, Byte it_lv) {
    const RowPtr row = item_id != -1 ? Config().GetItemConfig(static_cast<uint32_t>(item_id)) : nullptr;
    if (!row || row->GetByte("Type", 255) != item_type) return false;
    const auto matches = [&](Byte wanted, const char* column) {
        return wanted.value_or(255) == 255 || wanted == row->GetByte(column, 255);
    };
    return matches(item_subtype1, "SubType1") && matches(item_subtype2, "SubType2") && matches(quality, "Quality") &&
           matches(role, "Role") && matches(it_lv, "Level") &&
           (req_lv.value_or(-1) == -1 || row->GetInt("NeedLevel", -1) >= *req_lv);
}

bool IsMatchItem(int32_t box_type, int32_t box_index, uint8_t item_type, Byte item_subtype1, Byte item_subtype2) {
    return ClientItem(ItemAt(box_type, box_index))
        .IsMatchItem(item_type, item_subtype1.value_or(255), item_subtype2.value_or(255));
}

void FindItem(uint8_t box_type, uint8_t item_type, uint8_t item_subtype1, uint8_t item_subtype2, LuaTable& table) {
    ItemSlotList slots;
    Items().FindItem(box_type, item_type, item_subtype1, item_subtype2, slots);
    for (const auto& slot : slots) Append(table, slot.Key);
}

/// Time offline can be bought up to ten hours.
bool SpecialItemIsCanUse(const RowData* item_conf) {
    constexpr uint32_t mostOfflineTime = 36000;
    const bool addsOfflineTime =
        item_conf && item_conf->GetByte("Type", 255) == 6 && item_conf->GetByte("SubType1", 255) == 5;
    return !addsOfflineTime || LogicModule<OtherLogic>().GetWelfare().HangUp.MaxOfflineTime <= mostOfflineTime;
}

} // namespace

int32_t GetBoxSlotNum(uint8_t box_type) {
    return box_type == ItemBoxType::Bag ? CountSlots<&DItemBox::GetSlotNum>(box_type)
                                        : CountSlots<&DItemBox::GetMaxNum>(box_type);
}

bool ItemIsCanUse(int32_t item_id) {
    const RowPtr row = Config().GetItemConfig(static_cast<uint32_t>(item_id));
    return row && GetMainPlayerLevel() >= row->GetInt("NeedLevel", -1) &&
           GetMainPlayerSituation() >= row->GetInt("NeedSituation", -1) && SpecialItemIsCanUse(row.get());
}

void BindItemQueries(script::Module& facade) {
    constexpr auto GetItemID = &ItemField<&DItem::ItemID, int32_t, -1>;
    facade
        .Function(
            "GetItemNum", [](uint32_t item_id) { return Items().GetItemNum(item_id); },
            [](uint8_t box_type, uint32_t item_id) { return Items().GetItemNum(box_type, item_id); })
        .Function(
            "GetItemCount", [](int32_t item_id) { return Items().GetItemNum(static_cast<uint32_t>(item_id)); },
            &GetItemCount)
        .Function("GetAllBagItemCount", [](int32_t ItemID) { return GetItemCount(ItemBoxType::Bag, ItemID); })
        .Function("GetDefaultBoxType",
                  [](int32_t item_id) { return ClientItem::GetDefaultBoxType(static_cast<uint32_t>(item_id)); });

    facade.Function("GetDItem", &GetDItem)
        .Function("GetItemStack", &ItemField<&DItem::StackCount, int32_t, 0>)
        .Function("GetItemID", GetItemID)
        .Function("GetItemIcon", GetItemID)
        .Function("GetItemGUID", &ItemField<&DItem::ItemGUID, uint64_t, ~uint64_t{0}>)
        .Function("GetItemStarLevel", &ItemField<&DItem::StarLevel, int32_t, 0>)
        .Function("GetStarExp",
                  [](uint8_t box_type, uint32_t box_index, Param1 param1) {
                      return ItemField<&DItem::StarExp, uint32_t, 0>(box_type, static_cast<int32_t>(box_index), param1);
                  })
        .Function("HaveItemSkill",
                  [](int32_t box_type, int32_t box_index, Param1 param1) {
                      const DItem* item = ItemAt(box_type, box_index, param1);
                      return item && item->Skills.HaveSkill();
                  })
        .Function("GetItemSkill", &GetItemSkill)
        .Function("GetEquipName", &GetEquipName);

    facade.Function("GetBoxMaxNum", &CountSlots<&DItemBox::GetMaxNum>)
        .Function("GetBoxIdleNum", &CountSlots<&DItemBox::GetIdleNum>)
        .Function("GetBoxSlotNum", &GetBoxSlotNum)
        .Function("GetIsValidIdx",
                  [](uint8_t box_type, uint32_t real_idx, uint32_t new_time) {
                      const DItemBox* box = Items().GetItemBox(box_type);
                      return box && box->IsValidIdx(real_idx, new_time);
                  })
        .Function("GetEquipItemBoxIndexByItemGUID",
                  [](uint8_t box_type, uint64_t item_guid) {
                      return FindSlot(box_type, [=](const DItem& item) { return item.ItemGUID == item_guid; });
                  })
        .Function("GetItemBoxIndexByItemID",
                  [](uint8_t box_type, int32_t item_id) {
                      return FindSlot(box_type,
                                      [=](const DItem& item) { return std::cmp_equal(item.ItemID, item_id); });
                  })
        .Function("GetCurrentyBagSlotTime", [] { return LogicModule<OtherLogic>().GetCurrentyBagSlotTime(); });

    facade.Function("GetRewardByNoticeType", &GetNoticeItem)
        .Function("GetNoticeItem", &GetNoticeItem)
        .Function("GetPveReward", &GetReward<PDItemRewardNoticeResult::OfCopyMap>)
        .Function("GetPVPReward", &GetReward<PDItemRewardNoticeResult::OfPvp>)
        .Function("GetActivtyReward", &GetReward<PDItemRewardNoticeResult::OfActivity>)
        .Function("GetChargeReward", &GetReward<PDItemRewardNoticeResult::OfCharge>);

    facade.Function("IsItemCD", [](int32_t cd_id) { return LogicModule<CDLogic>().IsCD(cd_id); })
        .Function("GetItemIDListByCDID",
                  [](int32_t cd_id, LuaTable& table) {
                      if (const auto* items = Config().GetItemIDListByCdID(cd_id)) PushValues(table, *items);
                  })
        .Function("GetCdIDByItemID", [](int32_t item_id, LuaTable& table) {
            if (const auto* ids = Config().GetCdIDByItemID(static_cast<uint32_t>(item_id))) PushValues(table, *ids);
        });
}

void BindItemMatching(script::Module& facade) {
    facade.Function("IsMatchConfig", &IsMatchConfig)
        .Function("IsMatchItem", &IsMatchItem)
        .Function(
            "FindItem", [](uint8_t box, uint8_t type, LuaTable& table) { FindItem(box, type, 255, 255, table); },
            [](uint8_t box, uint8_t type, uint8_t sub1, LuaTable& table) { FindItem(box, type, sub1, 255, table); },
            &FindItem)
        .Function("GetItemIDByType",
                  [](uint8_t item_type, uint8_t sub_type1, uint8_t sub_type2) {
                      return static_cast<int32_t>(Config().GetItemIDByType(item_type, sub_type1, sub_type2));
                  })
        .Function("ItemIsCanUse", &ItemIsCanUse)
        .Function("SpecialItemIsCanUse", &SpecialItemIsCanUse);
}

} // namespace LuaInterfaces::Facade
