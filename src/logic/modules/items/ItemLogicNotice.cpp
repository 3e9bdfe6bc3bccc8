/*
 * Gathers the rewards of a notice, keeps a record of notable draws, and applies small updates to
 * the wish, suit, equipment, spirit and shop data. A notice comes in steps: one message opens it
 * and clears the last one, later ones add lines, and the closing one shows it. Items of a notice
 * are copied into a box of its own, and their lines then point there. The resets at the end share
 * ForgetPurchases and differ only in which offers they pick.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/PlayerMessages.h"

namespace ClientLogic {

namespace {

constexpr uint8_t NoticeTypes = 150;
constexpr uint8_t FirstDrawNotice = 26; // and three more, one for each type of draw
constexpr uint8_t NotableQuality = 5;

/// How a line of a notice names its item.
enum NoticeData : uint8_t { DataItemID = 0, DataOther = 1, DataPosition = 2, DataItem = 3 };

bool IsMerged(uint8_t notice_type) {
    const auto& merge = PDItemRewardNoticeResult::ITEM_NOTICE_TYPE_MERGE;
    // Types beyond the end of the table count as merged, so the size is tested before the table is
    // read.
    return notice_type >= merge.size() || merge[notice_type] == 1;
}

BOX_POS PositionOf(const ItemRewardNotice& line) {
    // A line with DataPosition reuses its fields: ItemID holds the box type and ItemNum the slot.
    // AddNoticeItem writes them in the same way, so the two must change together.
    return {static_cast<uint8_t>(line.ItemID), static_cast<uint32_t>(line.ItemNum)};
}

} // namespace

void ItemLogic::OnRewardItemMessage_OnResult(const PDItemRewardNoticeResult& input) {
    if (input.NoticeType >= NoticeTypes || input.NoticeState > PDItemRewardNoticeResult::Closes) return;
    // The opening message only clears; lines that it might carry are not read.
    if (input.NoticeState == PDItemRewardNoticeResult::Opens) {
        m_NoticeItem.ClientItemList.clear();
        return OpenNotice();
    }
    // The closing message may bring lines too, so they are added before the state is looked at.
    // Any state before Closes just gathers and shows nothing yet.
    for (const ItemRewardNotice& line : input.ItemList) AddNoticeItem(input.NoticeType, line);
    if (input.NoticeState != PDItemRewardNoticeResult::Closes) return;
    m_NoticeItem.OtherInfo.CopyFrom(input.OtherInfo);
    m_NoticeItem.NoticeType = input.NoticeType;
    m_NoticeItem.NoticeState = input.NoticeState;
    GetGraphicInterface().OnRewardItemMessage(input);
}

void ItemLogic::OpenNotice() {
    // The lines and the box are emptied together, because lines hold slot numbers of that box and
    // an old line would otherwise point at a new item.
    m_NoticeItem.CleanUp();
    m_NoticeItemBox.CleanUp();
    for (int32_t slot = 0; slot < m_NoticeItemBox.GetMaxNum(); ++slot) m_NoticeItemBox.SetValidTime(slot, INVALID_ID);
}

void ItemLogic::AddNoticeItem(uint8_t notice_type, const ItemRewardNotice& notice_item) {
    ItemRewardNotice* line = nullptr;
    // Only lines that name an item by its ID or are of the other kind may be summed. In the
    // remaining kinds ItemNum can be a slot, and adding slots would make no sense. Two merged
    // lines of 3 and 5 become one of 8.
    if (IsMerged(notice_type) && notice_item.DataType <= DataOther) line = m_NoticeItem.FindClientItemList(notice_item);
    if (line)
        line->ItemNum += notice_item.ItemNum;
    else
        line = &m_NoticeItem.ClientItemList.emplace_back(notice_item);

    // The notice keeps items of its own: those in the player's boxes may be gone when it is looked at.
    const DItem* item = nullptr;
    if (line->DataType == DataItem) item = &line->ItemInfo;
    if (line->DataType == DataPosition) item = GetItem(PositionOf(*line));
    // The item is copied before the line is rewritten, since its position is read from those very
    // fields. If the box takes no more, the line stays as it came.
    const uint32_t slot = item && item->IsValid() ? m_NoticeItemBox.Add(*item) : uint32_t{INVALID_ID};
    if (slot != INVALID_ID) {
        line->DataType = DataPosition;
        // From here on the line names the notice's own copy. For notice type 26 and slot 3, ItemID
        // becomes Notice + 26 and ItemNum 3, which PositionOf turns back into a position.
        line->ItemID = ItemBoxType::Notice + notice_type;
        line->ItemNum = static_cast<int32_t>(slot);
    }
    OnAddNoticeItem(notice_type, *line);
}

/// Notes what the player drew, if it is worth telling.
void ItemLogic::OnAddNoticeItem(uint8_t notice_type, const ItemRewardNotice& notice_item) {
    // Types 26 to 29 give draws 0 to 3; type 25 gives -1 and is ignored. The difference is signed
    // so that lower types don't wrap round to large numbers.
    const int32_t draw = notice_type - FirstDrawNotice;
    if (draw < 0 || draw >= std::ssize(m_GambItemList) || notice_item.DataType == DataOther) return;
    PDGambItemMsg record;
    if (notice_item.DataType == DataPosition) {
        // Reads the position that AddNoticeItem has just written, so this has to run after the
        // item was copied.
        const DItem* item = GetItem(PositionOf(notice_item));
        if (!item) return;
        record.ItemID = item->ItemID;
        record.ItemGUID = item->ItemGUID;
        record.SkillID = item->Skills.GetFirstValidSkill();
    } else {
        record.ItemID = notice_item.ItemID;
    }
    const RowPtr row = GetClientConfig()->GetItemConfig(record.ItemID);
    const uint8_t quality = row ? row->GetByte("Quality", INVALID_ID) : uint8_t{INVALID_ID};
    // A missing row or quality yields INVALID_ID. It is tested by name and not left to the
    // comparison, so that an unknown item doesn't pass as a notable one.
    if (quality == INVALID_ID || quality < NotableQuality) return;

    record.CharGUID = GetMainPlayer().GetCharGUID();
    record.GambType = static_cast<uint8_t>(draw);
    record.CreateTime = TimeAPI::GetTime();
    record.CharName.SetString(GetMainPlayer().GetName());
    m_GambItemList[static_cast<std::size_t>(draw)].Push(record);
    GetGraphicInterface().OnOwnerGambItemMsg(record);
}

const PDItemRewardNoticeResult* ItemLogic::GetNoticeItem(uint8_t notice_type) const {
    // There is one notice for all types: the argument is only checked for its range, and the
    // caller gets the latest notice whatever its type. The pointer leads to a member that the next
    // notice overwrites.
    return notice_type < NoticeTypes ? &m_NoticeItem : nullptr;
}

const CustomArray<PDGambItemMsg>* ItemLogic::GetGambItemList(int32_t gamb_type) const {
    // Gives null for a type without a list, so callers must test the result.
    const bool isDraw = gamb_type >= 0 && gamb_type < std::ssize(m_GambItemList);
    return isDraw ? &m_GambItemList[static_cast<std::size_t>(gamb_type)] : nullptr;
}

void ItemLogic::OnPropertyUpdate_Item(const PDPlayerToClientSC& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    const int32_t slot = input.Val, value = input.Val2;
    // Only 91 and 92 index the wish slots, so the result is used in those two cases alone; in the
    // others Val may be a level or an ID.
    const bool isWishSlot = slot >= 0 && slot < m_WishBox.WishSlotList.GetMaxNum();
    switch (input.Type) {
    case 91:
        if (!isWishSlot) return;
        m_WishBox.WishSlotList[slot].IsActive = 1;
        return graphics.OnWishSlotUnlock(slot);
    case 92:
        if (!isWishSlot) return;
        // Both the store and the interface get the value cut to 16 bits, so they agree.
        m_WishBox.WishSlotList[slot].WishID = static_cast<uint16_t>(value);
        return graphics.OnWishWear(slot, static_cast<uint16_t>(value));
    case 93:
        m_SuitBox.ActiveLevel = static_cast<uint8_t>(input.Val);
        return graphics.OnSuitActiveLevelUpdate(m_SuitBox.ActiveLevel);
    case 94:
        m_EquipBox.RandCountList.Set(slot, static_cast<uint32_t>(value));
        return graphics.OnEquipBoxRandCountUpdate(slot);
    case 95:
        m_PlayerDBSpiritBox.SpiritHeartBox.RandCountList.Set(slot, static_cast<uint32_t>(value));
        return graphics.OnSpiritHeartRandCountUpdate(slot);
    case 96:
        return graphics.OnUseItemSuccess(static_cast<uint32_t>(input.Val), input.Val2);
    }
}

void ItemLogic::OnEquipSlotPropertyUpdate(const PDEquipSlotPropertyUpdate& input) {
    m_EquipBox.EquipBoxInfo.SetExp(input.SlotIndex, input.Val);
}

void ItemLogic::OnEquipSlotLevel(const PDEquipSlotLevel& input) {
    // Slots that the message doesn't name keep their level.
    for (const EquipSlotLevel_Info& info : input.SlotLevelList)
        m_EquipBox.EquipBoxInfo.SetLevel(info.SlotIndex, info.Level);
}

void ItemLogic::OnEquipBoxStar(const PDEquipBoxStar& input) {
    DItemBox& box = m_EquipBox.EquipBoxInfo;
    for (const EquipBoxStar_Info& info : input.BoxStarList) {
        box.SetStar(info.SlotIndex, info.Star);
        box.SetStage(info.SlotIndex, info.Stage);
        box.SetExp(info.SlotIndex, info.Exp);
    }
}

/// Drops the counts of limited offers that start anew. `ends` sees the offer and its limit, if it has one.
template<class Ends>
void ItemLogic::ForgetPurchases(Ends ends) {
    auto& purchases = m_ShopItemBox.ItemList;
    for (ShopItemInfo& purchase : purchases) {
        // Purchases whose offer is no longer in the configuration are left alone, as their limit
        // can't be known.
        const RowPtr row = purchase.IsValid() ? GetClientConfig()->GetShopConf(purchase.ShopID) : nullptr;
        if (!row) continue;
        const DBCPtr limit = row->GetSubFirstDBC("BuyLimitType");
        if (ends(*row, limit ? limit->StrValue() : ConfigText())) purchase.CleanUp();
    }
    // Done after the loop, because taking entries out during it would disturb the walk over the
    // list.
    purchases.Shrink();
}

void ItemLogic::OnResetDaily_Item() {
    m_PlayerLotteryBox.DailyReset();
    // Offers without a limit type are dropped daily as well. The text has to match the
    // configuration exactly.
    ForgetPurchases([](RowData&, ConfigText limit) { return !limit || *limit == "[每日刷新]"; });
}

void ItemLogic::OnResetWeek_Item() {
    ForgetPurchases([](RowData&, ConfigText limit) { return limit == "[每周刷新]"; });
}

void ItemLogic::Shop_ResetFestival(uint8_t festival_id) {
    // The limit alone isn't enough here: offers of other festivals keep their counts.
    ForgetPurchases([&](RowData& offer, ConfigText limit) {
        return limit == "[节日刷新]" && offer.GetByte("FestivalID", INVALID_ID) == festival_id;
    });
}

} // namespace ClientLogic
