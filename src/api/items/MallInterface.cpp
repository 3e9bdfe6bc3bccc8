/*
 * Lists the valid offers of the mall, reads single fields of an offer, and sends purchases to the
 * shop service. Scripts take an offer from GetMallItemList and pass it back to the getters. A
 * purchase carries the price and stack size that the script gives, which aren't compared with the
 * list here.
 */
#include "api/items/ItemInterface.h"
#include "logic/modules/items/MallLogic.h"

// The offers of the mall, and buying in any shop.

namespace LuaInterfaces::Facade {

namespace {

void GetMallItemList(LuaTable& table) {
    for (const MallItemData& offer : LogicModule<ClientLogic::Logic::MallLogic>().GetItemList())
        if (offer.IsValid()) Append(table, offer);
}

/// The rows of the shops that sell an item, by their type.
void GetShopItemConf(int32_t itemID, LuaTable& table) {
    // There may be no list for an item, and the table then stays as it was. A row without a type
    // goes under -1.
    if (const RowList* shops = Config().GetShopItemConf(itemID))
        for (const RowPtr& shop : *shops) table.Push(shop->GetInt("ShopType", -1), shop);
}

} // namespace

void BindMallInterface(script::State& state) {
    state.GetModule("LuaInterfaces.MallInterface")
        .Function("GetMallItemList", &GetMallItemList)
        .Function("GetMallID", [](const MallItemData& offer) { return offer.MallID; })
        .Function("GetMallItemID", [](const MallItemData& offer) { return static_cast<int32_t>(offer.ItemID); })
        .Function("GetMallItemNum", [](const MallItemData& offer) { return offer.ItemStackNum; })
        .Function("GetMallItemPrice", [](const MallItemData& offer) { return offer.Price; })
        .Function("ShopBuy",
                  [](int shop_type, int mall_id, uint32_t item_id, int buy_num, int item_price, int item_stack) {
                      NpcService(NPC_SERVICE_SHOP, 0, {shop_type, mall_id, item_id, buy_num, item_price, item_stack});
                  })
        .Function("GetShopItemConf", &GetShopItemConf);
}

} // namespace LuaInterfaces::Facade
