/*
 * Keeps the client's spirit, wish and suit boxes in step with the server. Most handlers store what
 * came and only then call the graphic interface, so that it can read the new state; the two
 * setters of the spirit heart just store. The one request made here moves a gem into a spirit's
 * bag, and it goes out through SendSwapItemMsg, so the gem stays where it is until the server
 * answers.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/support/GameError.h"

// Spirits, wishes and suits.

namespace ClientLogic {

void ItemLogic::GetSpiritBag_OnResult(const PDGetSpiritBagResult& input) {
    m_PlayerDBSpiritBox.CopyFrom(input.Bag);
    GetGraphicInterface().OnDragonUpdate();
}

void ItemLogic::SetSpiritExp(int32_t slot_type, int32_t exp) {
    m_PlayerDBSpiritBox.SetExp(slot_type, exp);
    GetGraphicInterface().OnUpdateSpiritExp(slot_type);
}

void ItemLogic::SetSpiritLevel(int32_t slot_type, int32_t level) {
    m_PlayerDBSpiritBox.SetLevel(slot_type, level);
    GetGraphicInterface().OnUpdateSpiritLevel(slot_type);
}

void ItemLogic::SetSpiritHeartActive(uint8_t slot_type, bool is_active) {
    m_PlayerDBSpiritBox.SpiritHeartBox.ActiveFlag.Set(slot_type, is_active);
}

void ItemLogic::SetSpiritHeartItem(uint8_t slot_type, uint32_t item_id) {
    // INVALID_ID leaves the stored gem as it was, so that value can't be used to empty a slot.
    if (item_id != INVALID_ID) m_PlayerDBSpiritBox.SpiritHeartBox.InsetGemList.Set(slot_type, item_id);
}

// Returns 0 both when the request was sent and when the same thing is already on its way; any
// other value is an error that SwapItem passes to the interface.
int32_t ItemLogic::SwapItemto_UserSpiritBag(const DItem& pitem, BOX_POS target_pos, const BOX_POS& source_pos) {
    if (!target_pos.IsValid()) {
        // A gem goes into the bag of its own spirit, whichever bag was named.
        constexpr uint8_t gem = 8;
        const ObjClient::ClientItem view(&pitem);
        if (!view.IsMatchItem(gem)) return RET_FAIL;
        const uint8_t spirit = view.GetSubType1();
        const RowPtr row = GetClientConfig()->GetSpiritConf(spirit, m_PlayerDBSpiritBox.GetLevel(spirit));
        if (!row) return RET_FAIL;
        if (!view.IsMatchItem(gem, static_cast<uint8_t>(row->GetInt("InsetType", -1))))
            return ERR_SPIRIT_ITEM_NOT_MATCH;

        // Must come before the search below, which would find the first move's slot awaited and
        // pick another for the same gem.
        if (IsOnItsWay(source_pos)) return 0;
        const int32_t open = row->GetInt("Openlv", 0);
        // Slots 0 to Openlv - 1 are open. With Openlv 3 and slots 0 and 1 taken or awaited, the
        // search stops at 2; if 2 is taken as well, it reaches 3 and the level is reported as too
        // low.
        target_pos = BOX_POS(static_cast<uint8_t>(GameCommon::SpiritHelper::SPIRIT_TYPE_TRASN_BAG_TYPE(spirit)), 0);
        while (static_cast<int32_t>(target_pos.BoxIndex) < open && !IsFree(target_pos)) ++target_pos.BoxIndex;
        if (static_cast<int32_t>(target_pos.BoxIndex) >= open) return ERR_SPIRIT_OPEN_LEVEL_LACK;
    }
    if (!IsValidBoxPos(target_pos)) return ERR_ITEM_BOX_INVALID_IDX;
    SendSwapItemMsg(target_pos, source_pos);
    return 0;
}

void ItemLogic::GetWishBoxResult_OnResult(const PDGetWishBoxResult& input) {
    m_WishBox.CopyFrom(input.WishBox);
    GetGraphicInterface().OnGetWishBox();
}

void ItemLogic::GetWishInfoUpdate_OnResult(const PDWishInfoUpdateSC& input) {
    if (!input.Info.IsValid()) return;
    auto& wishes = m_WishBox.WishList;
    const int32_t index = wishes.Find(input.Info);
    // Copied before the list is written, because the interface is given the new state together
    // with the old one.
    const WishInfo old = std::as_const(wishes)[index];
    if (index >= 0)
        wishes[index].CopyFrom(input.Info);
    else
        wishes.Add(input.Info);
    GetGraphicInterface().OnWishInfoUpdate(input.Info, old);
}

void ItemLogic::GetSuitBoxResult_OnResult(const PDGetSuitBoxResult& input) {
    m_SuitBox.CopyFrom(input.SuitBox);
    GetGraphicInterface().OnGetSuitBox();
}

void ItemLogic::OnSuitLevelUp(uint8_t slot_idx, uint8_t level, uint32_t exp) {
    // The slot comes from outside, so one beyond the list is dropped without telling the
    // interface.
    if (slot_idx >= m_SuitBox.SuitSlotList.GetSize()) return;
    DSuitSlot& slot = m_SuitBox.SuitSlotList[slot_idx];
    slot.Level = level;
    slot.Exp = exp;
    GetGraphicInterface().OnSuitLevelUp(slot_idx);
}

} // namespace ClientLogic
