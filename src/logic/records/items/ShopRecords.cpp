/*
 * Searches the player's shop lists by key, prints mall offers and resets the daily lotteries, then
 * instantiates Record for the shop types.
 */
#include "logic/records/items/ShopRecords.h"

#include "base/Format.h"
#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const ShopItemInfo& PlayerDBShopBox::FindItem(uint16_t item_id) const {
    // The key names the member to match, so item_id is compared with ShopID.
    return ItemList.FindItem(KeyOf(&ShopItemInfo::ShopID, item_id));
}

const RandShopInfo& PlayerDBShopBox::FindRandShop(uint8_t shop_type) const {
    return RandShopList.FindItem(KeyOf(&RandShopInfo::ShopType, shop_type));
}

std::string MallItemData::ToString() const {
    // The label ItemNum shows BuyNum; ShopType, SubType and MoneyType are left out of the text.
    return base::Format("MallID:{0} ItemID:{1} ItemStackNum:{2} ItemNum:{3} DiscountPrice:{4} Price:{5} Mask:{6} "
                        "DiscountStartTime:{7} DiscountEndTime:{8} SellStartTime:{9} SellEndTime:{10}",
                        MallID, ItemID, ItemStackNum, BuyNum, DiscountPrice, Price, Mask, DiscountStartTime,
                        DiscountEndTime, SellStartTime, SellEndTime);
}

void DPlayerLotteryBox::DailyReset() {
    // Clears entries 0 and 2 in place, so the other entry keeps its position, counts and Timeout.
    InfoList[0].CleanUp();
    InfoList[2].CleanUp();
}

template class Record<ShopItemInfo>;
template class Record<RandShopItemInfo>;
template class Record<RandShopInfo>;
template class Record<PlayerDBShopBox>;
template class Record<MallItemData>;
template class Record<DBLotteryInfo>;
template class Record<DPlayerLotteryBox>;

} // namespace ClientLogic
