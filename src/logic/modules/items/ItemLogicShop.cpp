/*
 * Sends the requests of the lottery and the shops, and stores the answers in m_PlayerLotteryBox
 * and m_ShopItemBox before the interface is told. Most requests change nothing locally.
 * RandShopTime_OnRequest is the exception: it compares the stored time with the shop's times of
 * change and notes the new time itself before it sends a command through BaseLogic.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/items/ShopMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/records/RecordKey.h"
#include "logic/session/LogicBox.h"

// The lottery, and the shops apart from the mall. Buying is a service of the NPCs.

namespace ClientLogic {

void ItemLogic::OnItemLottery_Request(ITEM_LOTTERY_TYPE lottery_type, bool is_much_lottery) {
    Request<PDItemLottery> request;
    request->LotteryType = static_cast<uint8_t>(lottery_type);
    request->MuchLottery = is_much_lottery;
    SendPacket(std::move(request));
}

void ItemLogic::OnLotteryInfo_OnResult(const PDLotteryInfoResult& input) {
    m_PlayerLotteryBox.CopyFrom(input.LotteryBox);
    GetGraphicInterface().OnGetLotteryBox();
}

void ItemLogic::OnLotteryInfoUpdate_OnResult(const PDUpdateLotteryInfoResult& input) {
    // The type is used as an index, so one beyond the list is dropped.
    if (input.LotteryType >= m_PlayerLotteryBox.InfoList.GetMaxNum()) return;
    m_PlayerLotteryBox.InfoList[input.LotteryType].CopyFrom(input.Info);
    GetGraphicInterface().OnLotterInfoUpdate(input.LotteryType);
}

namespace {

/// Whether the shop has changed its offer since that time. The times of a change are seconds of each day.
bool HasNewOffer(const DBCList& changes, uint32_t last, uint32_t now) {
    constexpr uint32_t day = 86400;
    const uint32_t today = TimeAPI::GetDailyTime(now, 0);
    return std::any_of(changes.begin(), changes.end(), [&](const DBCKeyValue& change) {
        const uint32_t time = today + static_cast<uint32_t>(change.IntValue);
        const auto isSince = [&](uint32_t moment) { return last < moment && moment <= now; };
        // Yesterday's change is looked at too, as today's may be yet to come. With a change at
        // 43200 (noon), now 10:00 and the last visit yesterday at 11:00, yesterday's noon lies
        // between them and the offer is new. After a visit yesterday at 13:00 it isn't, until
        // today's noon. An empty list never gives a new offer.
        return isSince(time) || isSince(time - day);
    });
}

} // namespace

void ItemLogic::OnShopItemBox(const PDShopItemBox& input) {
    m_ShopItemBox.CopyFrom(input.Box);
    GetGraphicInterface().OnGetShopBox();
}

void ItemLogic::OnShopItem(const PDShopItem& input) {
    Store(m_ShopItemBox.ItemList, input.ItemInfo);
    GetGraphicInterface().OnUpdateShopItem(input.ItemInfo.ShopID, input.ItemInfo.ItemNum);
}

void ItemLogic::OnRandShop_OnResult(const PDRandShop& input) {
    Store(m_ShopItemBox.RandShopList, input.ShopInfo);
    GetGraphicInterface().OnUpdateRandShop(input);
}

void ItemLogic::Shop_CleanUpShopItem(uint32_t shop_id) {
    auto& purchases = m_ShopItemBox.ItemList;
    const int32_t index = purchases.Find(KeyOf(&ShopItemInfo::ShopID, static_cast<uint16_t>(shop_id)));
    if (index < 0) return;
    purchases.Remove(index);
    purchases.Shrink();
}

void ItemLogic::RandShopTime_OnRequest(uint8_t shop_type) {
    if (shop_type >= 20) return;
    auto& shops = m_ShopItemBox.RandShopList;
    const int32_t index = shops.Find(KeyOf(&RandShopInfo::ShopType, shop_type));
    const uint32_t last = std::as_const(shops)[index].LastRandShopTime, now = TimeAPI::GetTime();
    const RowPtr row = GetClientConfig()->GetFirstRandShopConf(shop_type);
    if (!row || !HasNewOffer(row->GetDBCList("RefreshTime"), last, now)) return;
    // Noted at once and not on an answer, so that further calls for a stored shop send nothing
    // until its next time of change.
    if (index >= 0) shops[index].LastRandShopTime = now;
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::RandShopTime, {shop_type});
}

void ItemLogic::OnSellItemBatch(const PDSellItemBatchResult& input) { GetGraphicInterface().OnSellItemBatch(input); }

void ItemLogic::SellItemBatch_OnRequest(const std::vector<BOX_POS>& item_list) {
    Request<PDSellItemBatch> request;
    for (const BOX_POS& pos : item_list)
        if (pos.IsValid()) request->SellItemList.Add(pos);
    if (!request->SellItemList.IsEmpty()) SendPacket(std::move(request));
}

} // namespace ClientLogic
