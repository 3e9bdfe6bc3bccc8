/*
 * Compiles the record code of the item messages, enters them in the packet register, and looks up
 * lines that a receiver has gathered from reward notices.
 */
#include "logic/protocol/items/ItemMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/protocol/RegisterMessages.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

// Returns the first line that matches, as a pointer into ClientItemList: adding to the vector may
// move its lines and leave the pointer dangling.
ItemRewardNotice* PDItemRewardNoticeResult::FindClientItemList(const ItemRewardNotice& find_cond) {
    const auto line = std::find_if(ClientItemList.begin(), ClientItemList.end(), [&](const ItemRewardNotice& notice) {
        // Count and item data are ignored, so lines of 5 and 3 of one item meet here. For DataType
        // 2 ItemID holds the box type, and two slots of one box match as well.
        return notice.DataType == find_cond.DataType && notice.ItemID == find_cond.ItemID;
    });
    return line == ClientItemList.end() ? nullptr : &*line;
}

template class Record<PDAddItem, IPacket>;
template class Record<PDGetBagResult, IPacket>;
template class Record<PDGetEquipBoxResult, IPacket>;
template class Record<PDGetSpiritBagResult, IPacket>;
template class Record<PDUpdateItem, IPacket>;
template class Record<PDDeleteItem, IPacket>;
template class Record<PDDeleteItemResult, IPacket>;
template class Record<PDSwapItem, IPacket>;
template class Record<PDMergeItemResult, IPacket>;
template class Record<PDGetQuestResult, IPacket>;
template class Record<PDSellItemBatch, IPacket>;
template class Record<PDItemLottery, IPacket>;
template class Record<PDLotteryInfoResult, IPacket>;
template class Record<PDUpdateLotteryInfoResult, IPacket>;
template class Record<ItemRewardOther>;
template class Record<ItemRewardNotice>;
template class Record<PDItemRewardNoticeResult, IPacket>;
template class Record<PDBoxItemSort, IPacket>;

void AddItemMessages() {
    // PDSwapItemResult takes its record from PDSwapItem and is thus missing among the
    // instantiations.
    PacketRegister::Add<PDAddItem, PDGetBagResult, PDGetEquipBoxResult, PDGetSpiritBagResult, PDUpdateItem,
                        PDDeleteItem, PDDeleteItemResult, PDSwapItem, PDSwapItemResult, PDMergeItemResult,
                        PDGetQuestResult, PDSellItemBatch, PDItemLottery, PDLotteryInfoResult,
                        PDUpdateLotteryInfoResult, PDItemRewardNoticeResult, PDBoxItemSort>();
}

} // namespace ClientLogic
