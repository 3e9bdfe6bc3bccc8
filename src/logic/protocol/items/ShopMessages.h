#pragma once

#include "logic/records/items/ShopRecords.h"

namespace ClientLogic {

/// 747
class PDMallOpen : public Message<PDMallOpen> {
public:
    int32_t Version = INVALID_ID; // of the offers that the client knows

    template<class V>
    void Fields(V& v) {
        v("Version", Version);
    }
};
/// 748
class PDMallOpenResult : public Message<PDMallOpenResult> {
public:
    bool IsUpdate = false; // there are other offers now

    template<class V>
    void Fields(V& v) {
        v("IsUpdate", IsUpdate);
    }
};
/// 749: some of the mall's offers.
class PDMallItemList : public Message<PDMallItemList> {
public:
    uint8_t Opt = 0; // 0: the first ones, 1: further ones, 2: that was all
    CustomArray<MallItemData, 20> ItemList;
    int32_t Version = INVALID_ID;

    template<class V>
    void Fields(V& v) {
        v("Opt", Opt);
        v("ItemList", ItemList);
        v("Version", Version);
    }
};

/// 750
class PDRandShop : public Message<PDRandShop> {
public:
    RandShopInfo ShopInfo;

    template<class V>
    void Fields(V& v) {
        v("ShopInfo", ShopInfo);
    }
};

/// 808: all that the player bought of limited offers.
class PDShopItemBox : public Message<PDShopItemBox> {
public:
    PlayerDBShopBox Box;

    template<class V>
    void Fields(V& v) {
        v("Box", Box);
    }
};
/// 809: the same for one offer.
class PDShopItem : public Message<PDShopItem> {
public:
    ShopItemInfo ItemInfo;

    template<class V>
    void Fields(V& v) {
        v("ItemInfo", ItemInfo);
    }
};

} // namespace ClientLogic
