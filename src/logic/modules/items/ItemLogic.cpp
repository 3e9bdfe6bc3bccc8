/*
 * Holds the main player's item boxes, answers lookups by box and slot, and applies the server's
 * messages to them. A table of pointers leads from a box type to its box, whether that belongs to
 * this class or was entered by another module. Boxes arrive whole, and add, update and delete
 * messages then change single slots. Such a change is stored first and announced afterwards, to
 * the presentation and, where an item's count may have changed, through the ItemNum event. Looking
 * at other players runs beside this, with its own equipment box and a map of waiting callbacks.
 */
#include "logic/modules/items/ItemLogic.h"

#include "logic/modules/items/ClientItem.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/items/ShopMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

ItemLogic::ItemLogic() {
    // The table points at the member boxes themselves, so they may be refilled or emptied but not
    // replaced by other objects. Types left out stay null, which GetItemBox passes on as having no
    // box.
    m_AllBoxList[ItemBoxType::Equip] = &m_EquipBox.EquipBoxInfo;
    m_AllBoxList[ItemBoxType::Bag] = &m_BagBox;
    m_AllBoxList[ItemBoxType::RuneBag] = &m_RuneBagBox;
    m_AllBoxList[ItemBoxType::Chests] = &m_ChestsBox;
    // Each spirit bag has a type of its own, counted up from SpiritBag: the bag at index 2 is
    // found under SpiritBag + 2.
    for (std::size_t i = 0; i < m_PlayerDBSpiritBox.SpiritBag.size(); ++i)
        m_AllBoxList[ItemBoxType::SpiritBag + i] = &m_PlayerDBSpiritBox.SpiritBag[i];
    m_AllBoxList[ItemBoxType::Horse] = &m_HorseBox0;
    m_AllBoxList[ItemBoxType::Quest] = &m_QuestBox;
    OpenNotice();
}

/// Takes over a box that a message brings whole.
template<class M, class Box>
void ItemLogic::RegisterBox(Box M::*received, Box& own, uint8_t box_type, bool init_data) {
    // The handler outlives this call, so it copies the member pointer and the two plain values.
    // Only own is held by reference, which works because the boxes passed in are members of the
    // module. The member pointer lets one handler serve messages whose box fields have different
    // names.
    RegisterMessage<M>([=, this, &own](const M& input) {
        own.CopyFrom(input.*received);
        GetGraphicInterface().OnItemBoxUpdate(box_type, init_data);
    });
}

void ItemLogic::RegisterPacketEventList() {
    RegisterBox(&PDGetBagResult::Bag, m_BagBox, ItemBoxType::Bag, true);
    RegisterBox(&PDGetEquipBoxResult::EquipBox, m_EquipBox, ItemBoxType::Equip, true);
    RegisterBox(&PDGetChestsResult::Bag, m_ChestsBox, ItemBoxType::Chests, true);
    RegisterBox(&PDGetQuestResult::Quest, m_QuestBox, ItemBoxType::Quest, false);
    RegisterBox(&PDGetRuneBagResult::RuneBag, m_RuneBagBox, ItemBoxType::RuneBag, false);
    RegisterBox(&PDGetHorseBoxResult::HorseBox0, m_HorseBox0, ItemBoxType::Horse, false);
    RegisterPacketEvent(&ItemLogic::OnAddItem);
    RegisterPacketEvent(&ItemLogic::OnItemUpdate);
    RegisterPacketEvent(&ItemLogic::ItemDelete_OnResult);
    RegisterPacketEvent(&ItemLogic::ItemSwap_OnResult);
    RegisterPacketEvent(&ItemLogic::ItemMerge_OnResult);
    RegisterPacketEvent(&ItemLogic::OnEquipSlotPropertyUpdate);
    RegisterPacketEvent(&ItemLogic::OnEquipSlotLevel);
    RegisterPacketEvent(&ItemLogic::OnEquipBoxStar);
    RegisterPacketEvent(&ItemLogic::OnRewardItemMessage_OnResult);
    RegisterPacketEvent(&ItemLogic::OnLotteryInfo_OnResult);
    RegisterPacketEvent(&ItemLogic::OnLotteryInfoUpdate_OnResult);
    RegisterPacketEvent(&ItemLogic::FashionOpt_OnResult);
    RegisterPacketEvent(&ItemLogic::OnFashionBox_OnResult);
    RegisterPacketEvent(&ItemLogic::OnFashionBoxUpdate_OnResult);
    RegisterPacketEvent(&ItemLogic::GetSpiritBag_OnResult);
    RegisterPacketEvent(&ItemLogic::GetWishBoxResult_OnResult);
    RegisterPacketEvent(&ItemLogic::GetWishInfoUpdate_OnResult);
    RegisterPacketEvent(&ItemLogic::GetSuitBoxResult_OnResult);
    RegisterPacketEvent(&ItemLogic::OnShopItemBox);
    RegisterPacketEvent(&ItemLogic::OnShopItem);
    RegisterPacketEvent(&ItemLogic::OnRandShop_OnResult);
    RegisterPacketEvent(&ItemLogic::OnSellItemBatch);
    RegisterPacketEvent(&ItemLogic::OnOtherPlayerInfo_OnResult);
    // These hold nothing that the client keeps.
    for (const uint32_t id : {MessageId<PDItemLockInfo>, MessageId<PDThroneSlotPropertyUpdate>,
                              MessageId<PDGetFashionBoxResult>, MessageId<PDGetWingBoxResult>})
        RegisterPacketEvent(id, nullptr);
}

bool ItemLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &ItemLogic::OnEnterSceneFirst);
    RegisterEvent(MainPlayerEvent::ResetDaily, &ItemLogic::OnResetDaily_Item);
    RegisterEvent(MainPlayerEvent::ResetWeek, &ItemLogic::OnResetWeek_Item);
    return true;
}

void ItemLogic::OnEnterSceneFirst() {
    SendPacket(Request<PDGetBag>());
    SendPacket(Request<PDGetEquipBox>());
    SendPacket(Request<PDGetSpiritBag>());
    SendPacket(Request<PDLotteryInfo>());
    SendPacket(Request<PDGetSuitBox>());
    SendPacket(Request<PDGetWishBox>());
}

// Any flag but 1 leaves the data standing. With 1, waiting requests for other players are dropped
// too, without their callbacks being called.
void ItemLogic::OnLeaveScene(int flag) {
    if (flag != 1) return;
    CleanUp();
    m_PlayerInfoReqList.clear();
}

void ItemLogic::CleanUp() {
    // The boxes are emptied in place, so the table's pointers stay good. Those that other modules
    // entered with SetItemBox are emptied as well.
    for (DItemBox* box : m_AllBoxList)
        if (box) box->CleanUp();
    m_Moves.clear();
    m_DFashionBox.CleanUp();
    m_PlayerDBSpiritBox.CleanUp();
    m_PlayerLotteryBox.CleanUp();
    m_ShopItemBox.CleanUp();
    OpenNotice();
    for (auto& draws : m_GambItemList) draws.CleanUp();
    m_SuitBox.CleanUp();
    m_WishBox.CleanUp();
}

DItemBox* ItemLogic::GetItemBox(int32_t box_type) {
    // Types also come straight from messages, so the range is checked before the value becomes an
    // index.
    if (box_type < 0 || box_type >= ItemBoxType::End) return nullptr;
    // The constructor gives this box no entry in the table, so it has to be caught before the
    // lookup.
    if (box_type == ItemBoxType::OtherEquip) return &m_OtherEquipBox.EquipBoxInfo;
    return m_AllBoxList[static_cast<std::size_t>(box_type)];
}

void ItemLogic::SetItemBox(int32_t box_type, DItemBox* box_info) {
    if (box_type >= 0 && box_type < ItemBoxType::End) m_AllBoxList[static_cast<std::size_t>(box_type)] = box_info;
}

// A box found under the type wins; mail, chat links and notices are tried only when there is none.
// The notice types, from Notice to Notice + 149, all read the same box, so there the slot alone
// decides.
const DItem* ItemLogic::GetItem(const BOX_POS& pos, uint64_t param1) {
    const DItem* item = nullptr;
    if (const DItemBox* box = GetItemBox(pos.BoxType))
        item = box->Get(pos.BoxIndex);
    else if (pos.BoxType == ItemBoxType::Mail && param1 != INVALID_ID)
        item = GetLogic<IMailLogic>().GetMailItem(param1, pos.BoxIndex);
    else if (pos.BoxType == ItemBoxType::ChatLinks)
        item = GetLogic<IChatLogic>().GetChatItemByIndex(pos.BoxIndex);
    else if (pos.BoxType >= ItemBoxType::Notice && pos.BoxType < ItemBoxType::Notice + 150)
        item = std::as_const(m_NoticeItemBox).Get(pos.BoxIndex);
    // An item that isn't valid, such as an emptied slot, becomes null here, so callers need only
    // one check.
    return item && item->IsValid() ? item : nullptr;
}

const DItem* ItemLogic::GetItemFirst(uint8_t box_type, uint32_t item_id) {
    const ItemSlotList items = GetItemList(box_type, item_id);
    // The pointer leads to the item in its box, so it outlasts the local list. Later messages may
    // overwrite that item in place.
    return items.empty() ? nullptr : items.front().Value;
}

ItemSlotList ItemLogic::GetItemList(uint8_t box_type, uint32_t item_id) {
    ItemSlotList items;
    if (const DItemBox* box = GetItemBox(box_type)) box->FindGroup(item_id, items);
    return items;
}

// Doesn't clear output, so the finds from several boxes can be gathered in one list. A type
// without a box adds nothing, as the loop condition tests for it.
void ItemLogic::FindItem(uint8_t box_type, uint8_t item_type, uint8_t sub_type1, uint8_t sub_type2,
                         ItemSlotList& output) {
    const DItemBox* box = GetItemBox(box_type);
    for (uint32_t slot = 0; box && slot < static_cast<uint32_t>(box->GetMaxNum()); ++slot)
        if (ObjClient::ClientItem(box->Get(slot)).IsMatchItem(item_type, sub_type1, sub_type2))
            output.push_back({slot, box->Get(slot)});
}

int32_t ItemLogic::GetItemNum(int32_t box_type, uint32_t item_id) {
    const DItemBox* box = GetItemBox(box_type);
    return box ? box->GetItemCount(item_id) : 0;
}

int32_t ItemLogic::GetItemNum(uint32_t item_id) {
    return GetItemNum(ObjClient::ClientItem::GetDefaultBoxType(item_id), item_id);
}

// The item is stored before the event goes out, so a listener that counts in answer to it finds
// the new item included.
void ItemLogic::OnAddItem(const PDAddItem& input) {
    DItemBox* box = GetItemBox(input.BoxPos.BoxType);
    if (!box) return;
    box->Update(input.BoxPos.BoxIndex, input.Item);
    OnUpdateItemNum(input.Item.ItemID);
    GetGraphicInterface().OnItemAdd(input);
}

void ItemLogic::OnItemUpdate(const PDUpdateItem& input) {
    DItemBox* box = GetItemBox(input.BoxPos.BoxType);
    DItem* item = box ? box->Get(input.BoxPos.BoxIndex) : nullptr;
    if (!item) return;
    // Copied before the slot is overwritten: item points into the box, and both the comparison
    // below and the presentation need the former state.
    const DItem old = *item;
    item->CopyFrom(input.Item);
    // A stack going from 5 to 3 raises the event. One that stays at 5 while something else about
    // it changes doesn't.
    if (old.StackCount != input.Item.StackCount) OnUpdateItemNum(input.Item.ItemID);
    GetGraphicInterface().OnItemUpdate(input, old);
}

void ItemLogic::ItemDelete_OnResult(const PDDeleteItemResult& input) {
    DItemBox* box = GetItemBox(input.BoxPos.BoxType);
    DItem* item = box ? box->Get(input.BoxPos.BoxIndex) : nullptr;
    if (!item) return;
    std::erase_if(m_Moves, [&](const Move& move) { return move.source == input.BoxPos; }); // merged into another stack
    const DItem old = *item;
    item->CleanUp();
    GetGraphicInterface().OnItemDelete(input, old);
    // The slot is already empty, so the id has to come from the copy. A listener now counts
    // without the item: of two stacks of 3 and 4, deleting the first leaves 4.
    OnUpdateItemNum(old.ItemID);
}

// The event carries the item id and no number. A listener that wants the count can ask GetItemNum.
void ItemLogic::OnUpdateItemNum(uint32_t item_id) {
    ClientMainPlayer& player = GetMainPlayer();
    player.GetEventBox().DoEvent(MainPlayerEvent::ItemNum, base::ObjectRef(&player), static_cast<int32_t>(item_id));
}

// Emptying the box first keeps the last player's equipment from being read while the answer is
// under way. A request without a callback leaves one that already waits for this value in place,
// and that one takes the answer.
void ItemLogic::OnOtherPlayerInfo_OnRequest(uint8_t obj_type, uint64_t value, ReqOtherPlayerInfoCallBack call_back) {
    if (call_back) m_PlayerInfoReqList[value] = std::move(call_back);
    m_OtherEquipBox.CleanUp();
    Request<PDOtherPlayerInfo> request;
    request->ObjType = obj_type;
    request->Value = value;
    SendPacket(std::move(request));
}

void ItemLogic::OnOtherPlayerInfo_OnResult(const PDOtherPlayerInfoResult& input) {
    // Filled before anyone is told, so a callback can read the equipment through GetItemBox under
    // OtherEquip.
    m_OtherEquipBox.CopyFrom(input.EquipBox);
    // Taken out first: the callback may ask for the same player again.
    const auto waiting = m_PlayerInfoReqList.extract(input.Value);
    // An empty node means that nobody waited. Otherwise the node owns the callback until this
    // function ends, so it stays alive while it runs, even if it enters a new one under the same
    // value.
    waiting ? waiting.mapped()(input) : GetGraphicInterface().OtherPlayerInfo(input);
}

} // namespace ClientLogic
