/*
 * Applies the server's answers about fashions to the fashion box, and shows the worn ones among
 * the main player's equipment. The box may arrive whole, and single operations change it through
 * one switch. Two types can be worn side by side, type 0 on the body and type 1 as a pair of
 * weapons, each with its own entry in UseFashionList. Putting one on copies its pieces into
 * fashion slots of the equipment box, and taking it off empties them.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ClientItem.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/protocol/items/CollectionMessages.h"
#include "logic/protocol/items/EquipmentMessages.h"

namespace ClientLogic {

namespace {

/// The fashion's row if it is of one of the two types that can be worn.
RowPtr WearableFashion(int32_t fashion_id) {
    // Other types end as null, just like unknown ids, so callers may use the type of a returned
    // row as an index into UseFashionList.
    const RowPtr row = Config().GetRow("ItemFashion", fashion_id);
    const int32_t type = row ? row->GetInt("Type", -1) : -1;
    return type == 0 || type == 1 ? row : nullptr;
}

} // namespace

void ItemLogic::OnFashionOpt_Request(uint8_t opt_type, int32_t fashion_id, int32_t pararm) {
    if (fashion_id == INVALID_ID) return;
    Request<PDItemFashion> request;
    request->Opt = opt_type;
    request->FashionID = fashion_id;
    request->Param = pararm;
    SendPacket(std::move(request));
}

void ItemLogic::FashionOpt_OnResult(const PDItemFashionResult& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    const int32_t id = input.FashionID;
    FashionInfo* fashion = m_DFashionBox.GetOwned(id);
    // A null fashion is one that isn't owned. Added wants exactly that, so a repeat is ignored,
    // while Use and the effect cases need the entry. Unuse and Removed work from the id alone.
    switch (input.Opt) {
    case PDItemFashion::Use:
        if (fashion) ItemFashionUse(id);
        return;
    case PDItemFashion::Unuse:
        return ItemFashionUnuse(id);
    case PDItemFashion::Added:
        if (fashion) return;
        ItemFashionAdd(id, static_cast<uint32_t>(input.Timeout));
        return graphics.OnFashionUpdate(id);
    case PDItemFashion::Removed:
        m_DFashionBox.RemoveFashionInfo(id);
        return graphics.OnFashionUpdate(id);
    case PDItemFashion::UnlockEffect:
        if (!fashion) return;
        // Sets one flag and leaves UseEffectIndex alone, so unlocking an effect doesn't put it to
        // use.
        fashion->EffectFlag.Set(input.Param, true);
        return graphics.OnFashionUpdate(id);
    case PDItemFashion::UseEffect:
        if (!fashion) return;
        fashion->UseEffectIndex = static_cast<uint8_t>(input.Param);
        return graphics.OnFashionEffectUse(id, input.Param);
    case PDItemFashion::UnuseEffect:
        if (!fashion) return;
        fashion->UseEffectIndex = INVALID_ID;
        return graphics.OnFashionEffectUnuse(id, input.Param);
    }
}

void ItemLogic::ItemFashionUse(int32_t fashion_id) {
    const RowPtr row = WearableFashion(fashion_id);
    if (!row) return;
    m_DFashionBox.UseFashionList[row->GetInt("Type", -1)] = fashion_id;
    // All three columns are tried for either type. A missing one reads as -1, and a piece that
    // doesn't belong in a fashion slot is passed over by Fashion_DoInstall.
    for (const char* piece : {"EquipID", "WeaponID1", "WeaponID2"})
        Fashion_DoInstall(static_cast<uint32_t>(row->GetInt(piece, -1)));
    GetGraphicInterface().OnFashionUse(fashion_id);
}

/// Shows a piece of a fashion among the equipment. The item stays in its own box as well.
void ItemLogic::Fashion_DoInstall(uint32_t item_id) {
    const DItem* item = GetItemFirst(ObjClient::ClientItem::GetDefaultBoxType(item_id), item_id);
    const BOX_POS target(ItemBoxType::Equip, ObjClient::ClientItem(item).GetEquipSlot());
    // Other equipment, such as the saddle, shares this box. The check keeps a fashion piece from
    // overwriting it.
    if (!ValueHelper::Between(target.BoxIndex, PLAYER_EQUIP_FASHION_BEGIN, PLAYER_EQUIP_FASHION_END)) return;
    DoMoveItem(target, *item);
    GetGraphicInterface().OnItemBoxUpdate(ItemBoxType::Equip, false);
    GetGraphicInterface().OnUpdateBoxPos(target);
}

void ItemLogic::ItemFashionUnuse(int32_t fashion_id) {
    const RowPtr row = WearableFashion(fashion_id);
    if (!row) return;
    const int32_t type = row->GetInt("Type", -1);
    m_DFashionBox.UseFashionList[type] = INVALID_ID;
    const auto takeOff = [&](uint32_t slot) { DoMoveItem(BOX_POS(ItemBoxType::Equip, slot), DItem()); };
    // Only this type's slots are emptied: type 1 leaves the body as it is, and type 0 leaves the
    // two weapons.
    if (type == 1) {
        takeOff(PLAYER_EQUIP_FASHION_WEAPON1);
        takeOff(PLAYER_EQUIP_FASHION_WEAPON2);
    } else {
        takeOff(PLAYER_EQUIP_FASHION_BODY);
    }
    GetGraphicInterface().OnFashionUnuse(fashion_id);
}

// Doesn't look for an entry with the same id; FashionOpt_OnResult does that before calling.
void ItemLogic::ItemFashionAdd(int32_t fashion_id, uint32_t timeout) {
    FashionInfo fashion;
    fashion.FashionID = fashion_id;
    fashion.Timeout = timeout;
    m_DFashionBox.AddFashionInfo(fashion);
}

void ItemLogic::OnFashionBox_OnResult(const PDFashionBoxResult& input) {
    m_DFashionBox.CopyFrom(input.FashionBox);
    GetGraphicInterface().OnUpdateShopItemBox();
}

void ItemLogic::OnFashionBoxUpdate_OnResult(const PDFashionBoxUpdate& input) {
    // Replaces an entry that is already there and adds none. With 3 fashions in the list, index 2
    // is the last one accepted, and 3 is dropped.
    if (input.FashionIndex >= m_DFashionBox.FashionList.GetSize()) return;
    m_DFashionBox.FashionList[input.FashionIndex].CopyFrom(input.Fashion);
    GetGraphicInterface().OnFashionUpdate(input.Fashion.FashionID);
}

} // namespace ClientLogic
