/*
 * Moves items between the bags, the spirits' bags and the worn equipment. SwapItem picks a helper
 * by the target's box; the helper finds a slot if none was named, and SendSwapItemMsg notes the
 * move in m_Moves and sends it. The boxes themselves change only when ItemSwap_OnResult gets the
 * answer. Until then m_Moves keeps the searches for a slot from giving the same place away twice,
 * and a repeated click from sending the same move again.
 */
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/support/GameError.h"

namespace ClientLogic {

using ObjClient::ClientItem;

namespace {

bool IsBag(uint8_t box_type) {
    return box_type == ItemBoxType::Bag || box_type == ItemBoxType::Horse || box_type == ItemBoxType::Horse2;
}
// Relies on the order of the box types: every value from SpiritBag up to, but not including, Horse
// counts as a spirit's bag. A new type put between them would count as one too.
bool IsSpiritBag(uint8_t box_type) { return box_type >= ItemBoxType::SpiritBag && box_type < ItemBoxType::Horse; }

} // namespace

// A target without a valid position asks for a place to be found. An empty source or a box of
// another kind ends quietly, and only a result other than 0 reaches the interface.
void ItemLogic::SwapItem(const BOX_POS& source_pos, const BOX_POS& target_pos) {
    const DItem* item = GetItem(source_pos);
    if (!item) return;
    int32_t error = 0;
    if (IsSpiritBag(target_pos.BoxType))
        error = SwapItemto_UserSpiritBag(*item, target_pos, source_pos);
    else if (IsBag(target_pos.BoxType))
        error = SwapItemto_UserBag(*item, target_pos, source_pos);
    else if (target_pos.BoxType == ItemBoxType::Equip)
        error = SwapItemto_UserEquip(*item, target_pos, source_pos);
    if (error != 0) GetGraphicInterface().OnServerError(error, "");
}

int32_t ItemLogic::SwapItemto_UserBag(const DItem& pitem, BOX_POS target_pos, const BOX_POS& source_pos) {
    if (!GetItemBox(target_pos.BoxType)) return ERR_ITEM_BOX_INVALID_IDX;
    if (!target_pos.IsValid()) {
        // Without this a second click would find the first target awaited, choose the next free
        // slot and send the item there as well.
        if (IsOnItsWay(source_pos)) return 0;
        target_pos.BoxIndex = CanStackIndex(target_pos.BoxType, pitem);
        // Stacking is tried first, so a new slot is used only when the item can't join a stack.
        if (target_pos.BoxIndex == INVALID_ID) target_pos.BoxIndex = EmptyIndex(target_pos.BoxType);
        if (target_pos.BoxIndex == INVALID_ID) return ERR_ITEM_BOX_IS_FULL;
    }
    if (!IsValidBoxPos(target_pos)) return ERR_ITEM_BOX_INVALID_IDX;
    const uint8_t source = source_pos.BoxType;
    // Moving within a bag needs two different slots of the same box. From Bag to Horse nothing is
    // sent, yet the result is still 0.
    const bool isMoveWithin = IsBag(source) && source == target_pos.BoxType && source_pos != target_pos;
    if (source == ItemBoxType::Equip || IsSpiritBag(source) || isMoveWithin) SendSwapItemMsg(target_pos, source_pos);
    return 0;
}

int32_t ItemLogic::SwapItemto_UserEquip(const DItem& pitem, BOX_POS target_pos, const BOX_POS& source_pos) {
    if (!target_pos.IsValid()) {
        // Fills in the index as well as checking the wearer; on an error the index may not be
        // used.
        if (const int32_t error = Equip_GetEquipIndex(target_pos.BoxIndex, pitem)) return error;
    }
    if (IsBag(source_pos.BoxType)) SendSwapItemMsg(target_pos, source_pos);
    return 0;
}

/// Whether the player may wear it, and where.
int32_t ItemLogic::Equip_GetEquipIndex(uint32_t& target_point, const DItem& item) {
    const ClientItem view(&item);
    ClientMainPlayer& player = GetMainPlayer();
    // Only type 0 can be worn. The tests run from role over level to situation, and the first that
    // fails decides which error the player sees.
    if (view.GetType() != 0) return RET_FAIL;
    if (view.GetRole() != INVALID_ID && view.GetRole() != player.GetRole()) return ERR_ITEM_INVALID_ROLE;
    if (player.GetLevel() < view.GetNeedLevel()) return ERR_ITEM_LEVEL_TOO_HIGH;
    const int32_t situation = player.GetPlayerDetail().Detail.ExtProp[PlayerPropertyType::SITUATION_LEVEL];
    // A needed situation of -1 means that there is no such demand.
    if (view.GetNeedSituation() != -1 && situation < view.GetNeedSituation()) return ERR_BASE_SITUATION_LACK;
    if (view.GetEquipSlot() == INVALID_ID) return ERR_ITEM_EQUIP_INVALID;
    target_point = view.GetEquipSlot();
    return 0;
}

/// The first stack of the same item and the same locks decides: if there is too little room on it, no other is tried.
uint32_t ItemLogic::CanStackIndex(uint8_t box_type, const DItem& item) {
    const ClientItem view(&item);
    // An item that doesn't stack is treated like a missing box, so both leave by the same return.
    const DItemBox* box = view.IsStack() ? GetItemBox(box_type) : nullptr;
    if (!box) return INVALID_ID;
    const uint32_t now = TimeAPI::GetTime();
    for (uint32_t slot = 0; slot < static_cast<uint32_t>(box->GetMaxNum()); ++slot) {
        const DItem& stack = *box->Get(slot);
        if (!box->IsValidIdx(slot, now) || !stack.IsValid() || stack.ItemID != item.ItemID ||
            !stack.IsEqual(item.Locker))
            continue;
        // Counts what lies there, what is to be added and what other unanswered moves will bring.
        // With a limit of 99, a stack of 50, an item of 30 and 20 on the way, the sum is 100 and
        // the stack is refused, though 80 alone would fit.
        int32_t count = item.StackCount + stack.StackCount;
        for (const Move& move : UnansweredMoves())
            if (const DItem* other = move.target == BOX_POS(box_type, slot) ? GetItem(move.source) : nullptr)
                count += other->StackCount;
        return count > view.GetMaxStackNum() ? uint32_t{INVALID_ID} : slot;
    }
    return INVALID_ID;
}

uint32_t ItemLogic::EmptyIndex(uint8_t box_type) {
    const DItemBox* box = GetItemBox(box_type);
    const uint32_t now = TimeAPI::GetTime();
    // IsFree also passes over slots that a sent move is bound for. If slot 4 is empty but awaited,
    // the next item gets slot 5, provided that one is valid and free.
    for (uint32_t slot = 0; box && slot < static_cast<uint32_t>(box->GetMaxNum()); ++slot)
        if (box->IsValidIdx(slot, now) && IsFree({box_type, slot})) return slot;
    return INVALID_ID;
}

bool ItemLogic::IsValidBoxPos(const BOX_POS& pos) {
    const DItemBox* box = pos.IsValid() ? GetItemBox(pos.BoxType) : nullptr;
    return box && box->IsValidIdx(pos.BoxIndex, TimeAPI::GetTime());
}

/// The moves that may still come true. No answer names one that the server refuses, so each is given up after a second.
const std::vector<ItemLogic::Move>& ItemLogic::UnansweredMoves() {
    constexpr uint32_t Patience = 1000;
    // Clearing out happens on each call, so the list needs no timer. A move sent at tick 5000
    // still counts at 5999 and is gone at 6000. As the call can erase, don't hold on to an
    // iterator into m_Moves across it.
    std::erase_if(m_Moves, [now = TimeAPI::GetTick()](const Move& move) { return now - move.tick >= Patience; });
    return m_Moves;
}

/// After a sort another thing may lie where a refused one was, so the place alone doesn't tell.
bool ItemLogic::IsOnItsWay(const BOX_POS& source_pos) {
    // The GUID ties the move to the item itself, so another item that has come to lie in the same
    // place can be moved at once.
    const uint64_t guid = base::Deref(GetItem(source_pos)).ItemGUID;
    return std::ranges::any_of(UnansweredMoves(),
                               [&](const Move& move) { return move.source == source_pos && move.guid == guid; });
}

/// Whether nothing lies there, and nothing is on its way there.
bool ItemLogic::IsFree(const BOX_POS& pos) {
    return !GetItem(pos) && std::ranges::count(UnansweredMoves(), pos, &Move::target) == 0;
}

/// The same move isn't sent again before its answer: it would take back the first.
void ItemLogic::SendSwapItemMsg(const BOX_POS& target_pos, const BOX_POS& source_pos) {
    const uint64_t guid = base::Deref(GetItem(source_pos)).ItemGUID;
    for (const Move& move : UnansweredMoves())
        if (move.source == source_pos && move.target == target_pos && move.guid == guid) return;
    // Added after the loop, since growing the vector while walking it would make its iterators
    // invalid.
    m_Moves.push_back({source_pos, target_pos, guid, TimeAPI::GetTick()});
    Request<PDSwapItem> request;
    request->Source = source_pos;
    request->Target = target_pos;
    SendPacket(std::move(request));
}

void ItemLogic::DoMoveItem(const BOX_POS& target_pos, const DItem& new_ditem) {
    if (DItemBox* box = GetItemBox(target_pos.BoxType)) box->Update(target_pos.BoxIndex, new_ditem);
}

void ItemLogic::ItemSwap_OnResult(const PDSwapItemResult& input) {
    // The answer settles every move from this source, whatever target it was sent with. This comes
    // before the early return below, so the moves are forgotten even if the slots don't exist.
    std::erase_if(m_Moves, [&](const Move& move) { return move.source == input.Source; });
    // A box that the client doesn't have gives a null slot and is allowed: if only the target's
    // box is missing, the item simply leaves its source. A box that is there but lacks the slot
    // stops the exchange.
    DItemBox* boxes[] = {GetItemBox(input.Source.BoxType), GetItemBox(input.Target.BoxType)};
    DItem* source = boxes[0] ? boxes[0]->Get(input.Source.BoxIndex) : nullptr;
    DItem* target = boxes[1] ? boxes[1]->Get(input.Target.BoxIndex) : nullptr;
    if ((boxes[0] && !source) || (boxes[1] && !target)) return; // a slot beyond the box

    if (source && source->IsValid()) {
        // The copy is needed because the next line overwrites the source. With an empty target the
        // source becomes empty, so one path serves both a move and an exchange.
        const DItem moved = *source;
        source->CopyFrom(target ? *target : DItem());
        if (target) target->CopyFrom(moved);
    }
    const auto tellEquip = [&](const BOX_POS& pos, const DItem* item) {
        if (pos.BoxType == ItemBoxType::Equip)
            GetGraphicInterface().OnUpdateEquip(GetMainPlayer().GetObjID(), pos.BoxIndex, item->IsValid());
    };
    tellEquip(input.Source, source);
    tellEquip(input.Target, target);
    GetGraphicInterface().OnUpdateBoxPos(input.Source);
    GetGraphicInterface().OnUpdateBoxPos(input.Target);
}

void ItemLogic::ItemMerge_OnResult(const PDMergeItemResult& input) {
    // Wherever it lies: also among the rewards of a notice, or behind a link of the chat.
    if (const DItem* item = GetItem(input.BoxPos)) const_cast<DItem*>(item)->CopyFrom(input.Item);
    GetGraphicInterface().OnUpdateBoxPos(input.BoxPos);
}

void ItemLogic::OnGetItemUse_Request(const BOX_POS& bag, const POS* select_pos, float select_dir,
                                     uint32_t target_obj_id, uint8_t use_index, bool is_use, uint8_t use_num,
                                     int32_t use_arg) {
    const DItem* item = GetItem(bag);
    if (!item) return;
    // Type 0 is worn rather than used, unless the caller insists on use. The invalid index makes
    // SwapItemto_UserEquip look up the slot and check the wearer.
    if (!is_use && ClientItem(item).GetType() == 0) return SwapItem(bag, BOX_POS(ItemBoxType::Equip, INVALID_ID));
    Request<PDUseItem> request;
    request->ItemGUID = item->ItemGUID;
    request->ItemPos = bag;
    request->Target = target_obj_id;
    if (select_pos) request->TargetPos = *select_pos;
    request->TargetDir = select_dir;
    request->UseIndex = use_index;
    request->UseNum = use_num;
    request->UseArg = use_arg;
    SendPacket(std::move(request));
}

// Nothing is reordered here; this only sends the request for the given box.
void ItemLogic::OnItemSort_Request(uint8_t box_type) {
    Request<PDBoxItemSort> request;
    request->BoxType = box_type;
    SendPacket(std::move(request));
}

} // namespace ClientLogic
