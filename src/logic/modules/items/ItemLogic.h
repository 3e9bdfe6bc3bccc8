#pragma once

#include "logic/protocol/activities/CarnivalNewsMessages.h"
#include "logic/protocol/items/ItemMessages.h"
#include "logic/records/activities/WishRecords.h"
#include "logic/records/items/FashionRecords.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"

#include <functional>
#include <unordered_map>

namespace ClientLogic {

class POS;

using ReqOtherPlayerInfoCallBack = std::function<void(const PDOtherPlayerInfoResult& input)>;

/// What the main player owns: the item boxes, and what goes with them. The server keeps it; requests only ask, and what
/// stands here changes when the answer comes. Boxes and their items stay in their place for as long as the module
/// lives.
class ItemLogic : public ClientLogicBase, public IItemLogic {
public:
    static constexpr int GetLogicType() { return 2; }
    ItemLogic();
    void RegisterPacketEventList() override;
    bool Init() override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    // Boxes and their items; see ItemBoxType.
    /// Null for a type without a box.
    DItemBox* GetItemBox(int32_t box_type) override;
    /// Makes another module's box known under a type. The box has to live as long as the modules do.
    void SetItemBox(int32_t box_type, DItemBox* box_info);
    PlayerEquipBoxAll& GetPlayerEquipBox() { return m_EquipBox; }
    /// A valid item, or null. It understands all types: mail attachments, whose mail is param1, chat links and reward
    /// notices too.
    const DItem* GetItem(const BOX_POS& pos, uint64_t param1 = INVALID_ID);
    const DItem* GetItem(int32_t box_type, uint32_t box_index, uint64_t param1 = INVALID_ID) {
        return GetItem(BOX_POS(static_cast<uint8_t>(box_type), box_index), param1);
    }
    /// The item of that id in the lowest slot, or null.
    const DItem* GetItemFirst(uint8_t box_type, uint32_t item_id);
    /// Slots and items by ascending slot.
    ItemSlotList GetItemList(uint8_t box_type, uint32_t item_id);
    /// Appends the slots whose items ClientItem::IsMatchItem accepts.
    void FindItem(uint8_t box_type, uint8_t item_type, uint8_t sub_type1, uint8_t sub_type2, ItemSlotList& output);
    /// Over all stacks.
    int32_t GetItemNum(int32_t box_type, uint32_t item_id);
    /// In the box where such items lie.
    int32_t GetItemNum(uint32_t item_id);

    // Moving and using items. What the client can tell to be wrong is shown as an error, and not sent.
    /// With an invalid target index the place is chosen: a stack that takes the item, a free slot, or the slot where
    /// such equipment is worn.
    void SwapItem(const BOX_POS& source_pos, const BOX_POS& target_pos);
    /// Uses the item at `bag`; equipment is put on instead, unless is_use says otherwise. select_pos may be null.
    void OnGetItemUse_Request(const BOX_POS& bag, const POS* select_pos, float select_dir, uint32_t target_obj_id,
                              uint8_t use_index, bool is_use, uint8_t use_num, int32_t use_arg);
    void OnItemSort_Request(uint8_t box_type);
    /// Puts a copy of an item into a slot of the client's own picture, without asking the server.
    void DoMoveItem(const BOX_POS& target_pos, const DItem& new_ditem);

    // Rewards and draws.
    /// The notice that is being shown, for any type from 0 to 149; null for others.
    const PDItemRewardNoticeResult* GetNoticeItem(uint8_t notice_type) const;
    /// The player's own notable draws of type 0 to 3, the oldest first; null for others.
    const CustomArray<PDGambItemMsg>* GetGambItemList(int32_t gamb_type) const;
    const DPlayerLotteryBox& GetPlayerLotteryBox() const { return m_PlayerLotteryBox; }
    void OnItemLottery_Request(ITEM_LOTTERY_TYPE lottery_type, bool is_much_lottery);

    // Fashions. The operations are those of PDItemFashion.
    DFashionBox& GetFashionBox() { return m_DFashionBox; }
    void OnFashionOpt_Request(uint8_t opt_type, int32_t fashion_id, int32_t pararm = -1);

    // Spirits, wishes and suits.
    PlayerDBSpiritBox& GetPlayerDBSpiritBox() { return m_PlayerDBSpiritBox; }
    void SetSpiritExp(int32_t slot_type, int32_t exp) override;
    void SetSpiritLevel(int32_t slot_type, int32_t level) override;
    void SetSpiritHeartActive(uint8_t slot_type, bool is_active) override;
    void SetSpiritHeartItem(uint8_t slot_type, uint32_t item_id) override;
    const DWishBox& GetWishBox() const { return m_WishBox; }
    const DSuitBox& GetSuitBox() const { return m_SuitBox; }
    void OnSuitLevelUp(uint8_t slot_idx, uint8_t level, uint32_t exp) override;

    // Shops.
    const PlayerDBShopBox& GetPlayerDBShopBox() const { return m_ShopItemBox; }
    void Shop_CleanUpShopItem(uint32_t shop_id) override;
    /// The festival begins anew, and with it the limits of its offers.
    void Shop_ResetFestival(uint8_t festival_id);
    /// Asks for a new offer if the shop has changed it since the last one.
    void RandShopTime_OnRequest(uint8_t shop_type);
    void SellItemBatch_OnRequest(const std::vector<BOX_POS>& item_list);

    // Other players.
    /// By object id (obj_type 0) or by GUID (1). The answer goes to the callback, or without one to the presentation. A
    /// new callback takes the place of one that waits for the same value.
    void OnOtherPlayerInfo_OnRequest(uint8_t obj_type, uint64_t value, ReqOtherPlayerInfoCallBack call_back);

    void OnPropertyUpdate_Item(const PDPlayerToClientSC& input) override;

private:
    template<class M, class Box>
    void RegisterBox(Box M::*received, Box& own, uint8_t box_type, bool init_data);
    void OnEnterSceneFirst();

    void OnAddItem(const PDAddItem& input);
    void OnItemUpdate(const PDUpdateItem& input);
    void ItemDelete_OnResult(const PDDeleteItemResult& input);
    void OnUpdateItemNum(uint32_t item_id);

    // The rules of a move, by the target's type. They answer an error code, or 0 when there is nothing to complain of.
    int32_t SwapItemto_UserBag(const DItem& pitem, BOX_POS target_pos, const BOX_POS& source_pos);
    int32_t SwapItemto_UserEquip(const DItem& pitem, BOX_POS target_pos, const BOX_POS& source_pos);
    int32_t SwapItemto_UserSpiritBag(const DItem& pitem, BOX_POS target_pos, const BOX_POS& source_pos);
    int32_t Equip_GetEquipIndex(uint32_t& target_point, const DItem& item);
    uint32_t CanStackIndex(uint8_t box_type, const DItem& item);
    uint32_t EmptyIndex(uint8_t box_type);
    struct Move {
        BOX_POS source, target;
        uint64_t guid;
        uint32_t tick;
    };
    const std::vector<Move>& UnansweredMoves();
    bool IsOnItsWay(const BOX_POS& source_pos);
    bool IsFree(const BOX_POS& pos);
    bool IsValidBoxPos(const BOX_POS& pos);
    void SendSwapItemMsg(const BOX_POS& target_pos, const BOX_POS& source_pos);
    void ItemSwap_OnResult(const PDSwapItemResult& input);
    void ItemMerge_OnResult(const PDMergeItemResult& input);

    void OnRewardItemMessage_OnResult(const PDItemRewardNoticeResult& input);
    void OpenNotice();
    void AddNoticeItem(uint8_t notice_type, const ItemRewardNotice& notice_item);
    void OnAddNoticeItem(uint8_t notice_type, const ItemRewardNotice& notice_item);
    void OnEquipSlotPropertyUpdate(const PDEquipSlotPropertyUpdate& input);
    void OnEquipSlotLevel(const PDEquipSlotLevel& input);
    void OnEquipBoxStar(const PDEquipBoxStar& input);
    void OnResetDaily_Item();
    void OnResetWeek_Item();
    template<class Ends>
    void ForgetPurchases(Ends ends);

    void FashionOpt_OnResult(const PDItemFashionResult& input);
    void OnFashionBox_OnResult(const PDFashionBoxResult& input);
    void OnFashionBoxUpdate_OnResult(const PDFashionBoxUpdate& input);
    void ItemFashionUse(int32_t fashion_id);
    void ItemFashionUnuse(int32_t fashion_id);
    void ItemFashionAdd(int32_t fashion_id, uint32_t timeout);
    void Fashion_DoInstall(uint32_t item_id);

    void GetSpiritBag_OnResult(const PDGetSpiritBagResult& input);
    void GetWishBoxResult_OnResult(const PDGetWishBoxResult& input);
    void GetWishInfoUpdate_OnResult(const PDWishInfoUpdateSC& input);
    void GetSuitBoxResult_OnResult(const PDGetSuitBoxResult& input);
    void OnLotteryInfo_OnResult(const PDLotteryInfoResult& input);
    void OnLotteryInfoUpdate_OnResult(const PDUpdateLotteryInfoResult& input);

    void OnShopItemBox(const PDShopItemBox& input);
    void OnShopItem(const PDShopItem& input);
    void OnRandShop_OnResult(const PDRandShop& input);
    void OnSellItemBatch(const PDSellItemBatchResult& input);
    void OnOtherPlayerInfo_OnResult(const PDOtherPlayerInfoResult& input);

    DItemBox m_BagBox{300};
    DItemBox m_QuestBox{20};
    DItemBox m_RuneBagBox{50};
    DItemBox m_ChestsBox{30};
    DItemBox m_HorseBox0{100};
    PlayerEquipBoxAll m_EquipBox;
    PlayerEquipBoxAll m_OtherEquipBox; // of the player who was looked at last
    std::array<DItemBox*, 251> m_AllBoxList{};
    std::vector<Move> m_Moves; // that the server was asked for

    DFashionBox m_DFashionBox;
    PlayerDBSpiritBox m_PlayerDBSpiritBox;
    DWishBox m_WishBox;
    DSuitBox m_SuitBox;
    DPlayerLotteryBox m_PlayerLotteryBox;
    PlayerDBShopBox m_ShopItemBox;

    PDItemRewardNoticeResult m_NoticeItem;
    DItemBox m_NoticeItemBox{20};
    std::array<CustomArray<PDGambItemMsg, 100>, 4> m_GambItemList;

    std::unordered_map<uint64_t, ReqOtherPlayerInfoCallBack> m_PlayerInfoReqList;
};

} // namespace ClientLogic
