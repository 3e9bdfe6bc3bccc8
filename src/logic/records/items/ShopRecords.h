/*
 * Holds what the player bought in shops, what the changing shops offer now, the offers of the mall
 * and the lottery counters. Entries are recognised by one id: Equals compares only that id, and
 * IsValid tests it against INVALID_ID. The lottery entries differ, as they are known by position
 * alone. Each Fields names its members to a visitor in turn, so the order of those calls is part
 * of the format.
 */
#pragma once

#include "logic/wire/Record.h"

namespace ClientLogic {

/// How many of a limited shop entry the player has bought.
class ShopItemInfo : public Record<ShopItemInfo> {
public:
    uint16_t ShopID = INVALID_ID;
    int32_t ItemNum = 0;

    bool IsValid() const { return ShopID != INVALID_ID; }
    // The count plays no part: two entries with ShopID 7 are equal even if one has ItemNum 1 and
    // the other 3.
    bool Equals(const ShopItemInfo& other) const { return ShopID == other.ShopID; }
    friend bool operator==(const ShopItemInfo& a, const ShopItemInfo& b) { return a.Equals(b); }

    template<class V>
    void Fields(V& v) {
        v("ShopID", ShopID);
        v("ItemNum", ItemNum);
    }
};

// One place in a changing shop's offer. It holds only the shop entry's id; how many were bought is
// kept in ShopItemInfo.
class RandShopItemInfo : public Record<RandShopItemInfo> {
public:
    uint16_t ShopID = INVALID_ID;

    bool IsValid() const { return ShopID != INVALID_ID; }
    bool Equals(const RandShopItemInfo& other) const { return ShopID == other.ShopID; }

    template<class V>
    void Fields(V& v) {
        v("ShopID", ShopID);
    }
};

/// The present offer of a shop that changes it by chance.
class RandShopInfo : public Record<RandShopInfo> {
public:
    uint8_t ShopType = INVALID_ID;
    CustomArray<RandShopItemInfo, 16> RandItemList;
    uint16_t FlushCount = 0;
    uint32_t LastRandShopTime = 0;

    bool IsValid() const { return ShopType != INVALID_ID; }
    // One shop type stands for one shop, so offers with different goods or flush counts still
    // compare equal.
    bool Equals(const RandShopInfo& other) const { return ShopType == other.ShopType; }
    friend bool operator==(const RandShopInfo& a, const RandShopInfo& b) { return a.Equals(b); }

    template<class V>
    void Fields(V& v) {
        v("ShopType", ShopType);
        v("RandItemList", RandItemList);
        v("FlushCount", FlushCount);
        v("LastRandShopTime", LastRandShopTime);
    }
};

class PlayerDBShopBox : public Record<PlayerDBShopBox> {
public:
    CustomArray<ShopItemInfo, 48, uint16_t> ItemList;
    CustomArray<RandShopInfo, 48> RandShopList;

    /// By shop entry, not by item. An invalid one when the player bought none.
    const ShopItemInfo& FindItem(uint16_t item_id) const;
    const RandShopInfo& FindRandShop(uint8_t shop_type) const;

    template<class V>
    void Fields(V& v) {
        v("ItemList", ItemList);
        v("RandShopList", RandShopList);
    }
};

/// An offer of the mall.
class MallItemData : public Record<MallItemData> {
public:
    int32_t MallID = INVALID_ID;
    int32_t ShopType = 0;
    int32_t SubType = INVALID_ID; // never set
    uint32_t ItemID = INVALID_ID;
    uint8_t ItemStackNum = 0; // items for each purchase
    uint8_t BuyNum = 0;
    uint8_t MoneyType = INVALID_ID;
    int32_t DiscountPrice = 0;
    int32_t Price = 0;
    int32_t Mask = 0;
    uint32_t DiscountStartTime = 0;
    uint32_t DiscountEndTime = 0;
    uint32_t SellStartTime = 0;
    uint32_t SellEndTime = 0;

    // Only the id decides; prices and times may all be 0 in a valid offer.
    bool IsValid() const { return MallID != INVALID_ID; }
    bool Equals(const MallItemData& other) const { return MallID == other.MallID; }
    std::string ToString() const;

    template<class V>
    void Fields(V& v) {
        v("MallID", MallID);
        v("ShopType", ShopType);
        // The two marks keep SubType off the wire and out of copies, so neither a received nor a
        // copied offer brings a value for it.
        v("SubType", SubType, NotOnWire(), NotCopied());
        v("ItemID", ItemID);
        v("ItemStackNum", ItemStackNum);
        v("BuyNum", BuyNum);
        v("MoneyType", MoneyType);
        v("DiscountPrice", DiscountPrice);
        v("Price", Price);
        v("Mask", Mask);
        v("DiscountStartTime", DiscountStartTime);
        v("DiscountEndTime", DiscountEndTime);
        v("SellStartTime", SellStartTime);
        v("SellEndTime", SellEndTime);
    }
};

enum class ITEM_LOTTERY_TYPE : uint8_t {
    ITEM_LOTTERY_TYPE_0 = 0,
    ITEM_LOTTERY_TYPE_1 = 1,
    ITEM_LOTTERY_TYPE_2 = 2,
    // The number of kinds, not a kind itself. It equals the length of InfoList, and the two must
    // change together.
    ITEM_LOTTERY_TYPE_NUM = 3,
};

class DBLotteryInfo : public Record<DBLotteryInfo> {
public:
    uint8_t Count = 0;
    uint8_t TotalCount = 0;
    uint8_t VipCount = 0;
    uint32_t Timeout = 0;

    // Zero counts are a normal state and there is no id to test, so an entry can't be told from an
    // unused one.
    static bool IsValid() { return true; }

    template<class V>
    void Fields(V& v) {
        v("Count", Count);
        v("TotalCount", TotalCount);
        v("VipCount", VipCount);
        v("Timeout", Timeout);
    }
};

/// One entry for each kind of lottery.
class DPlayerLotteryBox : public Record<DPlayerLotteryBox> {
public:
    CustomArray<DBLotteryInfo, 3> InfoList;

    /// The lottery in the middle goes on over the days.
    void DailyReset();

    template<class V>
    void Fields(V& v) {
        // No number of entries goes with the list, so both ends must agree on three.
        v("InfoList", InfoList, Uncounted());
    }
};

} // namespace ClientLogic
