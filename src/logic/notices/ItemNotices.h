/*
 * Notifies the presentation of changes to items, outfits, shops, mounts and vehicles through
 * virtual calls that are empty unless overridden. For an item, adding passes the message alone,
 * while updating and deleting also pass the former DItem, so a listener can tell what the item was
 * before. Others, such as OnFashionUpStar and OnHorseDataStarUp, pass an id and a figure without
 * the former one, so a listener that shows a difference must remember the last value.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

class BOX_POS;
class DItem;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: what the player owns, wears and rides.
class ItemNotices {
public:
    // Items, equipment, outfits and shops
    virtual void OnItemAdd(const PDAddItem& input) {}
    virtual void OnItemUpdate(const PDUpdateItem& input, const DItem& old_item) {}
    virtual void OnItemDelete(const PDDeleteItemResult& input, const DItem& old_item) {}
    virtual void OnUpdateEquip(uint32_t obj_id, uint32_t box_index, bool is_item_valid) {}
    virtual void OnUpdateBoxPos(const BOX_POS& box_pos) {}
    virtual void OnItemBoxUpdate(uint8_t box_type, bool init_data) {}
    virtual void OnGetSuitBox() {}
    virtual void OnSuitLevelUp(uint8_t slot_idx) {}
    virtual void OnDragonUpdate() {}
    virtual void OnRewardItemMessage(const PDItemRewardNoticeResult& input) {}
    virtual void OnOwnerGambItemMsg(const PDGambItemMsg& input) {}
    virtual void OnFashionUpdate(int fashion_id) {}
    virtual void OnGetShopBox() {}
    virtual void OnFashionUse(int fashion_id) {}
    // Use and unuse are separate methods, here as in OnFashionEffectUnuse and OnHorseUnuse, so a
    // listener that shows the one needs the other to undo it.
    virtual void OnFashionUnuse(int fashion_id) {}
    virtual void OnFashionUpStar(int fashion_id, uint8_t star) {}
    virtual void OnFashionUpStarExp(int fashion_id, int exp) {}
    virtual void OnUpdateSpiritExp(int slot_type) {}
    virtual void OnUpdateSpiritLevel(int slot_type) {}
    virtual void OnFashionEffectUse(int fashion_id, int effect_idx) {}
    virtual void OnFashionEffectUnuse(int fashion_id, int effect_idx) {}
    virtual void OnLotterInfoUpdate(uint8_t lottery_type) {}
    virtual void OnGetLotteryBox() {}
    virtual void OnUpdateShopItemBox() {}
    virtual void OnUpdateShopItem(uint32_t item_id, int num) {}
    virtual void OnUpdateRandShop(const PDRandShop& input) {}
    virtual void OnSellItemBatch(const PDSellItemBatchResult& input) {}

    // Mounts, bag slots and vehicles
    virtual void OnHorseTransfer(int horse_id) {}
    // Begins with a small o, unlike its neighbours. C++ names are case-sensitive, so a method
    // spelled OnHorseUnTransfer would override nothing, and calls would still end in this empty
    // body.
    virtual void onHorseUnTransfer(int horse_id) {}
    virtual void OnHorseUse(int horse_id) {}
    virtual void OnHorseUnuse(int horse_id) {}
    virtual void OnHorseUpdate(int horse_id) {}
    virtual void OnHorseStarUp(int star) {}
    virtual void OnHorseSlotUpdate(uint8_t horse_type, int slot_idx) {}
    virtual void OnHorseDataUpdateExp(int horse_id, int cur_exp) {}
    virtual void OnHorseDataStarUp(int horse_id, int star) {}
    virtual void OnHorseQualityUp(int quality) {}
    // Old comes before new, and both are int: with 30 and 45 the rise is new_bless - old_bless =
    // 15, while swapped names give -15 without a compile error.
    virtual void OnHorseBlessUp(uint8_t horse_type, int old_bless, int new_bless) {}
    virtual void OnHorseExp(uint8_t horse_type, int cur_exp) {}
    virtual void OnBuyBagSlot(int min_slot, int max_slot, int box_type) {}
    virtual void OnHorseAddTime(int horse_id) {}
    virtual void OnGetHorseBox() {}
    // Both ids are uint32_t, so only their order tells them apart: the vehicle is second, as in
    // OnVehicleLeave.
    virtual void OnVehicleRide(uint32_t opt_obj_id, uint32_t vehicle_obj_id) {}
    virtual void OnVehicleLeave(uint32_t opt_obj_id, uint32_t vehicle_obj_id) {}

protected:
    ~ItemNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
