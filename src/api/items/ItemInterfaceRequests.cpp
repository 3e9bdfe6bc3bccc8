/*
 * Binds the script functions that send item requests and those that read lottery, shop and suit
 * data. Requests leave through the item module, OtherLogic or NpcService, with the script's values
 * put into the order that the receiver expects. Their outcome isn't returned: even the true of
 * UseItem says only that requests for the whole count were handed on. The readers look the data up
 * at each call and fill the script's table or return one value, so nothing is kept here between
 * calls.
 */
#include "api/items/ItemInterface.h"
#include "logic/modules/activities/OtherLogic.h"

// Using, moving and selling items, and the shops, draws and wishes that go with them. The server judges each request.

namespace LuaInterfaces::Facade {

namespace {

// Both numbers are converted without a range check, so callers must pass a box type from 0 to 255
// and an index that isn't negative: -1 would become 4294967295.
BOX_POS Place(int32_t box_type, int32_t box_index) {
    return {static_cast<uint8_t>(box_type), static_cast<uint32_t>(box_index)};
}

/// Equipment is put on instead.
void UseSlot(int32_t box_type, int32_t box_index, uint8_t use_num, int32_t use_arg) {
    // Each use of an item in this file ends here; only the place, the count and the argument vary.
    // Callers that offer no choice pass -1 as the argument.
    Items().OnGetItemUse_Request(Place(box_type, box_index), nullptr, 0, INVALID_ID, 0, false, use_num, use_arg);
}

// Takes the count from the stacks in the order of the list, and splits each stack's share into
// requests of at most 255. For 600 out of stacks of 400 and 300, the first gives 255 and 145, the
// second 200.
bool UseItem(int32_t box_type, int32_t item_id, int32_t item_num) {
    constexpr int32_t mostAtOnce = 255; // the count travels in one byte
    const auto box = static_cast<uint8_t>(box_type);
    const auto id = static_cast<uint32_t>(item_id);
    // Tested before anything is sent, so a count that the box can't cover uses nothing at all.
    if (item_num <= 0 || Items().GetItemNum(box, id) < item_num) return false;
    for (const auto& stack : Items().GetItemList(box, id)) {
        // Once the count is used up, the share of the remaining stacks is 0 and the inner loop
        // sends nothing for them.
        int32_t share = std::min<int32_t>(item_num, stack.Value->StackCount);
        item_num -= share;
        for (; share > 0; share -= mostAtOnce)
            UseSlot(box, static_cast<int32_t>(stack.Key), static_cast<uint8_t>(std::min(share, mostAtOnce)), -1);
    }
    return item_num == 0;
}

/// Box types and slots, in turn.
void SellItemBatch(LuaTable table) {
    if (!table) return;
    std::vector<BOX_POS> places;
    // The key points at the slot and key - 1 at its box type, so a last value without a partner is
    // ignored. {1, 5, 1, 9} gives slots 5 and 9 of box 1. An empty table still sends a request,
    // with no places in it.
    for (int key = 2, length = table.Length(); key <= length; key += 2)
        places.emplace_back(static_cast<uint8_t>(IntAt(table, key - 1)), base::ToUInt32(table.GetDouble(key)));
    Items().SellItemBatch_OnRequest(places);
}

// Hands out live entries instead of copies, so an entry that a script keeps shows later changes.
// The cast removes const to reach the ToArray that may write.
void GetLotteryBox(LuaTable& table) {
    const auto& lotteries = Items().GetPlayerLotteryBox().InfoList;
    // Until it is written, an entry is the clean one that all lists share: no script may hold that.
    for (const DBLotteryInfo& info : const_cast<std::remove_cvref_t<decltype(lotteries)>&>(lotteries).ToArray())
        Append(table, Live(info));
}

// Copies the numbers as they are now; a table filled earlier doesn't follow the entry.
void GetLotteryInfo(const DBLotteryInfo& lottery_info, LuaTable& table) {
    table.Push("Count", lottery_info.Count);
    table.Push("Timeout", lottery_info.Timeout);
    table.Push("TotalCount", lottery_info.TotalCount);
    table.Push("VipCount", lottery_info.VipCount);
}

/// An empty one for a type that the player has none of.
const RandShopInfo& RandShop(uint8_t shop_type) { return Items().GetPlayerDBShopBox().FindRandShop(shop_type); }

bool GetRandShop(uint8_t shop_type, LuaTable& table) {
    const RandShopInfo& shop = RandShop(shop_type);
    table.Push("FlushCount", shop.FlushCount);
    // Places without a valid offer are left out and the others move up, so the keys run from 1
    // without gaps and don't tell the place in the shop.
    LuaTable offers = table.AddTable("RandItemList");
    for (const RandShopItemInfo& offer : shop.RandItemList)
        if (offer.IsValid()) Append(offers, offer.ShopID);
    // True for a shop type that the player has none of, too, as RandShop then gives an empty shop.
    return true;
}

void GetSuitSlot(int32_t slotIndex, LuaTable& table) {
    const auto& slots = Items().GetSuitBox().SuitSlotList;
    // Slots count from 0 here, unlike the keys of a script's table. Outside the range the table
    // stays as it was.
    if (slotIndex < 0 || slotIndex >= slots.GetSize()) return;
    table.Push("Exp", slots[slotIndex].Exp);
    table.Push("Level", slots[slotIndex].Level);
}

// Each argument list is widened to 64 bits, so large unsigned ids keep their value. The order
// within the braces is the order in which the values are sent, and must not be changed to match
// the script's parameters.
void BindServices(script::Module& facade) {
    facade
        .Function("SellItem",
                  [](uint8_t box_type, uint32_t box_idx) {
                      NpcService(NPC_SERVICE_ITEM_SOLD, 0, {box_type, box_idx});
                  })
        // The server can't tell this from the sale of a slot.
        .Function("SellItemByCount",
                  [](int id, int count) {
                      NpcService(NPC_SERVICE_ITEM_SOLD, 0, {id, count});
                  })
        .Function("BuyBagSlot", [](int real_index) { LogicModule<OtherLogic>().BuyBagSlot(real_index); })
        .Function("BuyGamb", [](int gamb_id) { LogicModule<OtherLogic>().BuyGamb(gamb_id); })
        .Function("GetGambReward",
                  [](int idx, uint16_t reward) {
                      // The reward goes first and the index second, the reverse of the script's
                      // order.
                      NpcService(NPC_SERVICE_GAMB, 1, {reward, idx});
                  })
        .Function("BuyFund", [](int fund_type) { LogicModule<OtherLogic>().BuyFund(fund_type); })
        .Function("GetFundReward", [](int fund_id) { LogicModule<OtherLogic>().GetFundReward(fund_id); })
        .Function("ChangeWishState", [](uint8_t type, int wishId) { NpcService(NPC_SERIVCE_WISH, type, {wishId}); })
        .Function("WishWear",
                  [](int wishId, int iswear) {
                      // ChangeWishState sends its type as the command of this same service, so its
                      // types share one numbering with the 3 used here and the 4 of OpenWishSlot.
                      NpcService(NPC_SERIVCE_WISH, 3, {wishId, iswear});
                  })
        .Function("OpenWishSlot", [](int wishSlotIndex) { NpcService(NPC_SERIVCE_WISH, 4, {wishSlotIndex}); })
        .Function("JihuoWisperPices", [](uint16_t piece) { NpcService(NPC_SERVICE_UNLOCK_WISPER_PIEPE, 0, {piece}); })
        .Function("JihuoWisper", [](uint16_t wisper) { NpcService(NPC_SERVICE_UNLOCK_WISPER_PIEPE, 1, {wisper}); })
        .Function("WishFortune", [] { NpcService(NPC_SERVICE_FORTUNE, 0); })
        .Function("ActiveCelerity",
                  [](int id, int count) {
                      NpcService(NPC_SERIVCE_SWEEP_CARNIVAL, 0, {id, count});
                  })
        .Function("FlushRandShop", [](int shop_type) { NpcService(NPC_SERVICE_SHOP, 1, {shop_type}); })
        .Function("SuitSoltLevelUp", [](int slot, int bagType, int bagIndex) {
            NpcService(NPC_SERVICE_SUIT_EXPUP, 0, {slot, bagType, bagIndex});
        });
}

} // namespace

void BindItemRequests(script::Module& facade) {
    BindServices(facade);
    facade.Function("UseItem", &UseItem)
        .Function("OnGetItemUse_Request",
                  [](int box_type, int box_index, std::optional<uint8_t> use_num) {
                      // One item is used when the script leaves the count out; a count of 0 is
                      // passed on as 0.
                      UseSlot(box_type, box_index, use_num.value_or(1), -1);
                  })
        .Function("OnGetUseSelectItem_Request", &UseSlot)
        .Function("SwapItem", [](uint8_t src_type, int src_idx, uint8_t dst_type,
                                 int dst_idx) { Items().SwapItem(Place(src_type, src_idx), Place(dst_type, dst_idx)); })
        .Function("SellItemBatch", &SellItemBatch)
        .Function("OnItemSort_Request", [](uint8_t bag_type) { Items().OnItemSort_Request(bag_type); })
        .Function("OnItemLottery_Request",
                  [](ITEM_LOTTERY_TYPE type, bool is_much) { Items().OnItemLottery_Request(type, is_much); })
        .Function("GetLotteryBox", &GetLotteryBox)
        .Function("GetLotteryInfo", &GetLotteryInfo)
        .Function("GetShopPurchaseHistory",
                  [](uint32_t shop_id) {
                      // The lookup takes sixteen bits, so an id must not exceed 65535 to find its
                      // own entry.
                      return Items().GetPlayerDBShopBox().FindItem(static_cast<uint16_t>(shop_id)).ItemNum;
                  })
        .Function("GetRandShop", &GetRandShop)
        .Function("GetLastRandShopTime", [](uint8_t shop_type) { return RandShop(shop_type).LastRandShopTime; })
        .Function("RandShopTimeRequest", [](uint8_t shop_type) { Items().RandShopTime_OnRequest(shop_type); })
        .Function("GetSuitSlot", &GetSuitSlot)
        .Function("GetSuitActiveLevel", [] { return Items().GetSuitBox().ActiveLevel; })
        .Function("GetSuitIntensifyConfig",
                  [](int level, int num) { return Config().GetSuitIntensifyConfig(level, num); })
        .Function("GetEquipSlotConfig", [](int slot, int level) { return Config().GetEquipSuitConfig(slot, level); });
}

} // namespace LuaInterfaces::Facade
