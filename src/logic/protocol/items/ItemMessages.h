#pragma once

#include "logic/records/items/ItemBox.h"
#include "logic/records/items/ShopRecords.h"
#include "logic/records/items/SpiritRecords.h"

#include <array>
#include <vector>

namespace ClientLogic {

// The main player's item boxes, the lottery, and the notices of what the player has just received.

/// 535
class PDAddItem : public Message<PDAddItem> {
public:
    int32_t Error = 0;
    BOX_POS BoxPos{INVALID_ID, INVALID_ID};
    DItem Item;

    template<class V>
    void Fields(V& v) {
        v("Error", Error);
        v("BoxPos", BoxPos);
        v("Item", Item);
    }
};

/// 537
class PDGetBagResult : public Message<PDGetBagResult> {
public:
    DItemBox Bag{300};
    bool IsSort = false;

    template<class V>
    void Fields(V& v) {
        v("Bag", Bag);
        v("IsSort", IsSort);
    }
};

/// 539
class PDGetEquipBoxResult : public Message<PDGetEquipBoxResult> {
public:
    PlayerEquipBoxAll EquipBox;

    template<class V>
    void Fields(V& v) {
        v("EquipBox", EquipBox);
    }
};

/// 541
class PDGetSpiritBagResult : public Message<PDGetSpiritBagResult> {
public:
    PlayerDBSpiritBox Bag;

    template<class V>
    void Fields(V& v) {
        v("Bag", Bag);
    }
};

/// 542
class PDUpdateItem : public Message<PDUpdateItem> {
public:
    int32_t Error = 0;
    bool IsNewAdd = false;
    BOX_POS BoxPos{INVALID_ID, INVALID_ID};
    DItem Item;

    template<class V>
    void Fields(V& v) {
        v("Error", Error);
        v("IsNewAdd", IsNewAdd);
        v("BoxPos", BoxPos);
        v("Item", Item);
    }
};

/// 543
class PDDeleteItem : public Message<PDDeleteItem> {
public:
    BOX_POS BoxPos{INVALID_ID, INVALID_ID};

    template<class V>
    void Fields(V& v) {
        v("BoxPos", BoxPos);
    }
};

/// 544
class PDDeleteItemResult : public Message<PDDeleteItemResult> {
public:
    int32_t Error = 0;
    BOX_POS BoxPos{INVALID_ID, INVALID_ID};

    template<class V>
    void Fields(V& v) {
        v("Error", Error);
        v("BoxPos", BoxPos);
    }
};

/// 545: swaps two slots, also of different boxes.
class PDSwapItem : public Message<PDSwapItem> {
public:
    BOX_POS Source;
    BOX_POS Target;

    template<class V>
    void Fields(V& v) {
        v("Source", Source, Kept());
        v("Target", Target, Kept());
    }
};
/// 546
class PDSwapItemResult : public PDSwapItem {};

/// 547: the stack that two have become.
class PDMergeItemResult : public Message<PDMergeItemResult> {
public:
    BOX_POS BoxPos{INVALID_ID, INVALID_ID};
    DItem Item;

    template<class V>
    void Fields(V& v) {
        v("BoxPos", BoxPos);
        v("Item", Item);
    }
};

/// 548: the quest items.
class PDGetQuestResult : public Message<PDGetQuestResult> {
public:
    DItemBox Quest{20};
    bool IsSort = false;

    template<class V>
    void Fields(V& v) {
        v("Quest", Quest);
        v("IsSort", IsSort);
    }
};

/// 549
class PDSellItemBatch : public Message<PDSellItemBatch> {
public:
    CustomArray<BOX_POS, 100, uint16_t> SellItemList;

    template<class V>
    void Fields(V& v) {
        v("SellItemList", SellItemList);
    }
};

/// 551: draws.
class PDItemLottery : public Message<PDItemLottery> {
public:
    uint8_t LotteryType = INVALID_ID; // ITEM_LOTTERY_TYPE
    uint8_t MuchLottery = INVALID_ID; // not 0: several draws at once

    template<class V>
    void Fields(V& v) {
        v("LotteryType", LotteryType);
        v("MuchLottery", MuchLottery);
    }
};

/// 553
class PDLotteryInfoResult : public Message<PDLotteryInfoResult> {
public:
    DPlayerLotteryBox LotteryBox;

    template<class V>
    void Fields(V& v) {
        v("LotteryBox", LotteryBox);
    }
};

/// 554
class PDUpdateLotteryInfoResult : public Message<PDUpdateLotteryInfoResult> {
public:
    uint8_t LotteryType = INVALID_ID;
    DBLotteryInfo Info;

    template<class V>
    void Fields(V& v) {
        v("LotteryType", LotteryType);
        v("Info", Info);
    }
};

class ItemRewardOther : public Record<ItemRewardOther> {
public:
    uint8_t MoneyType = INVALID_ID;
    int32_t Money = INVALID_ID;
    int32_t Exp = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("MoneyType", MoneyType);
        v("Money", Money);
        v("Exp", Exp);
    }
};

/// One line of a notice: an item id and a count, or (DataType 2) a slot of the player's own boxes, the box type in the
/// low byte of ItemID and the slot in ItemNum, or (DataType 3) a whole item.
class ItemRewardNotice : public Record<ItemRewardNotice> {
public:
    uint32_t ItemID = INVALID_ID;
    int32_t ItemNum = INVALID_ID;
    uint8_t DataType = INVALID_ID;
    DItem ItemInfo;

    bool IsValid() const { return DataType <= 3; }

    template<class V>
    void Fields(V& v) {
        v("ItemID", ItemID);
        v("ItemNum", ItemNum);
        v("DataType", DataType);
        v("ItemInfo", ItemInfo, OnlyIf(DataType == 3));
    }
};

/// 555: what a deed has earned, in one or more steps.
class PDItemRewardNoticeResult : public Message<PDItemRewardNoticeResult> {
public:
    /// What the rewards are for, as far as the client tells it apart.
    enum Kind : uint8_t { OfCopyMap = 2, OfPvp = 5, OfActivity = 6, OfOtherCopyMap = 17, OfCharge = 23 };
    /// A notice comes in several messages. The first opens it, all others add items, and the last also closes it with
    /// OtherInfo.
    enum Step : uint8_t { Opens = 0, GoesOn = 1, Closes = 2 };

    /// For the first types: whether lines of one item are added up. All later types do so.
    static constexpr std::array<int32_t, 34> ITEM_NOTICE_TYPE_MERGE{0, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1,
                                                                    1, 1, 1, 1, 1, 1, 1, 1, 0, 0, 0, 0, 0, 0, 1, 1, 1};

    uint8_t NoticeType = INVALID_ID;  // a Kind
    uint8_t NoticeState = INVALID_ID; // a Step
    ItemRewardOther OtherInfo;
    CustomArray<ItemRewardNotice, 10> ItemList;
    /// What the receiver has collected of this notice.
    std::vector<ItemRewardNotice> ClientItemList;

    /// The line of the same kind and item; null when there is none.
    ItemRewardNotice* FindClientItemList(const ItemRewardNotice& find_cond);

    template<class V>
    void Fields(V& v) {
        v("NoticeType", NoticeType);
        v("NoticeState", NoticeState);
        v("OtherInfo", OtherInfo);
        v("ItemList", ItemList);
    }
};

/// 556
class PDBoxItemSort : public Message<PDBoxItemSort> {
public:
    uint8_t BoxType = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("BoxType", BoxType);
    }
};

} // namespace ClientLogic
