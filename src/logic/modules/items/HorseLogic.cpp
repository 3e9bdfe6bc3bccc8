/*
 * Keeps the client's copy of the main player's horses in step with the server, and links riders to
 * vehicles in the scene. Requests change nothing here: the whole horse box is asked for on
 * EnterSceneFirst, and later results alter it through one switch that hands the larger cases to
 * helpers. Updates of a single field find their record by horse id or type, and are dropped when
 * there is none. Type 0 is special, as its entry holds the horse being ridden, whose saddle lies
 * in ItemLogic's equipment box. The presentation is told after the data has changed, so it can
 * read the new state.
 */
#include "logic/modules/items/HorseLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

void HorseLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&HorseLogic::HorseOpt_OnResult);
    RegisterPacketEvent(&HorseLogic::OnHorseBox_OnResult);
}

bool HorseLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &HorseLogic::GetHorseBox_Request);
    return true;
}

void HorseLogic::GetHorseBox_Request() { SendPacket(Request<PDHorseBox>()); }

void HorseLogic::OnHorseOpt_Request(uint8_t opt_type, int32_t horse_id, int32_t horse_type, int32_t pararm) {
    Request<PDItemHorse> request;
    request->Opt = opt_type;
    request->HorseID = horse_id;
    // The cast keeps the low byte, so the -1 for a type that isn't needed becomes 255.
    request->HorseType = static_cast<uint8_t>(horse_type);
    request->Param = pararm;
    SendPacket(std::move(request));
}

// Entry 0 belongs to horse type 0, the one that can be ridden. The request names no horse, and
// UseHorseID stays set until the Unuse result reaches ItemHorseUnuse.
void HorseLogic::UnUseHorse() {
    if (m_DHorseBox.IntensifyList[0].UseHorseID != INVALID_ID) OnHorseOpt_Request(PDItemHorse::Unuse, -1, -1, -1);
}

void HorseLogic::UnlockHorse(int32_t horse_id) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_HORSE_UN_LOCK, 0, {horse_id});
}
void HorseLogic::HorseSlotUse(uint8_t horse_type, uint8_t horse_slot_index) {
    GetLogic<NPCLogic>().SendNpcServiceCmd(NPC_SERVICE_SLOT_ITEM_ID, 0, {horse_type, horse_slot_index});
}

void HorseLogic::VehicleRide_Request(uint32_t obj_id) {
    GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::VehicleRide, {static_cast<int32_t>(obj_id)});
}
void HorseLogic::VehicleLeave_Request() {
    if (GetMainPlayer().GetVehicleObjID() != INVALID_ID)
        GetLogic<BaseLogic>().SendPlayerCommand(PDClientToPlayerCS::VehicleLeave, {});
}

// The link is kept on both sides, rider to vehicle and vehicle to rider. An unknown rider ends the
// matter, but an unknown vehicle doesn't: the rider's side is set and the presentation told all
// the same.
void HorseLogic::VehicleRideResult(uint32_t obj_id, uint32_t vehicle_obj_id) {
    const auto obj = GetObjBox().GetClientLogicObj(obj_id);
    if (!obj) return;
    obj->SetVehicleObjID(vehicle_obj_id);
    if (const auto vehicle = GetObjBox().GetClientMonster(vehicle_obj_id)) vehicle->SetVehicleUseObjID(obj_id);
    GetGraphicInterface().OnVehicleRide(obj_id, vehicle_obj_id);
}

void HorseLogic::VehicleLeaveResult(uint32_t obj_id) {
    const auto obj = GetObjBox().GetClientLogicObj(obj_id);
    if (!obj) return;
    // Read before the next line clears it, since the vehicle's side of the link and the notice
    // still need the id.
    const uint32_t vehicle_obj_id = obj->GetVehicleObjID();
    obj->SetVehicleObjID(INVALID_ID);
    if (const auto vehicle = GetObjBox().GetClientMonster(vehicle_obj_id)) vehicle->SetVehicleUseObjID(INVALID_ID);
    GetGraphicInterface().OnVehicleLeave(obj_id, vehicle_obj_id);
}

void HorseLogic::OnHorseBox_OnResult(const PDHorseBoxResult& input) {
    m_DHorseBox.CopyFrom(input.HorseBox);
    GetGraphicInterface().OnGetHorseBox();
}

int32_t HorseLogic::GetHorseType(int32_t horse_id) const {
    const RowPtr row = GetClientConfig()->GetRow("ItemHorse", horse_id);
    return row ? row->GetInt("Type", -1) : -1;
}

// The result points into m_DHorseBox, so writing through it changes the player's data. Types come
// from the server or from GetHorseType, which answers -1 for an unknown horse; the range check
// turns that into null.
HorseIntensify* HorseLogic::GetIntensify(int32_t horse_type) {
    auto& types = m_DHorseBox.IntensifyList;
    return horse_type >= 0 && horse_type < types.GetMaxNum() ? &types[horse_type] : nullptr;
}

// The three lookups are made whatever the operation is, so any of them may be null, and a case
// checks the one it writes to. HorseID names a fashion in the two fashion cases. What Param holds
// depends on the operation: a star, an amount, a horse id or a slot index.
void HorseLogic::HorseOpt_OnResult(const PDItemHorseResult& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    const int32_t id = input.HorseID, param = input.Param;
    const auto star = static_cast<uint8_t>(param);
    HorseIntensify* type = GetIntensify(input.HorseType);
    HorseInfo* horse = m_DHorseBox.GetOwned(id);
    FashionInfo* fashion = GetLogic<ItemLogic>().GetFashionBox().GetOwned(id);

    switch (input.Opt) {
    case PDItemHorse::Transfer:
    case PDItemHorse::UnTransfer:
        return ItemHorseTransfer(id, input.Opt == PDItemHorse::Transfer);
    case PDItemHorse::Unuse:
        return ItemHorseUnuse(id);
    case PDItemHorse::Added:
        return ItemHorseAdd(id, static_cast<uint32_t>(input.Timeout));
    case PDItemHorse::Removed:
        // Asked first because losing one horse must not disturb another. With horse 5 ridden,
        // removing 7 leaves the mount alone, while removing 5 goes on to ItemHorseUnuse.
        if (!HasOtherReady(id)) ItemHorseUnuse(id);
        m_DHorseBox.RemoveHorseInfo(id);
        return graphics.OnHorseUpdate(id);

    case PDItemHorse::TypeStar:
        if (!type) return;
        type->Star = star;
        return graphics.OnHorseStarUp(star);
    case PDItemHorse::TypeHorse:
        if (!type) return;
        // The type moves on to another horse, so Bless and Star start again from 0. Exp is left as
        // it was.
        type->HorseID = static_cast<uint16_t>(param);
        type->Bless = 0;
        type->Star = 0;
        return graphics.OnHorseQualityUp(param);
    case PDItemHorse::TypeBless:
        if (!type) return;
        // std::exchange stores the new value and yields the old one, so the presentation gets
        // both. With Bless at 10 and a param of 25 it receives 10 and 25.
        return graphics.OnHorseBlessUp(input.HorseType, std::exchange(type->Bless, param), param);
    case PDItemHorse::TypeExp:
        if (!type) return;
        type->Exp = param;
        return graphics.OnHorseExp(input.HorseType, param);
    case PDItemHorse::SlotUsed:
        // Here param is a slot index, checked before it is used on the list. The message brings no
        // counts, so both are raised by one: 4 in total and 1 today become 5 and 2.
        if (!type || param < 0 || param >= type->SlotList.GetMaxNum()) return;
        ++type->SlotList[param].TotalTimes;
        ++type->SlotList[param].DailyTimes;
        return graphics.OnHorseSlotUpdate(input.HorseType, param);

    case PDItemHorse::HorseExp:
        if (!horse) return;
        horse->Exp = param;
        return graphics.OnHorseDataUpdateExp(id, param);
    case PDItemHorse::HorseStar:
        if (!horse) return;
        horse->Star = star;
        return graphics.OnHorseDataStarUp(id, star);
    case PDItemHorse::TotalTime:
        if (!horse) return;
        horse->TotalTime = static_cast<uint32_t>(param);
        return graphics.OnHorseAddTime(id);

    case PDItemHorse::FashionStar:
        if (!fashion) return;
        fashion->Star = star;
        return graphics.OnFashionUpStar(id, star);
    case PDItemHorse::FashionExp:
        if (!fashion) return;
        fashion->Exp = param;
        return graphics.OnFashionUpStarExp(id, param);
    }
}

// Works only for an owned horse whose type has an entry. One transfer horse is kept per type, so a
// new one replaces the last, and undoing clears the entry whichever horse it held.
void HorseLogic::ItemHorseTransfer(int32_t horse_id, bool is_transfer) {
    HorseIntensify* type = m_DHorseBox.GetOwned(horse_id) ? GetIntensify(GetHorseType(horse_id)) : nullptr;
    if (!type) return;
    type->TransferHorse = is_transfer ? horse_id : -1;
    if (is_transfer)
        GetGraphicInterface().OnHorseTransfer(horse_id);
    else
        GetGraphicInterface().onHorseUnTransfer(horse_id);
}

void HorseLogic::ItemHorseUnuse(int32_t horse_id) {
    if (GetHorseType(horse_id) != 0) return; // others aren't ridden
    // The row needs no check here: a horse missing from the table has type -1 and has already
    // returned above.
    ItemHorseUninstall(static_cast<uint32_t>(GetClientConfig()->GetRow("ItemHorse", horse_id)->GetInt("EquipID", -1)));
    m_DHorseBox.IntensifyList[0].UseHorseID = -1;
    GetGraphicInterface().OnHorseUnuse(horse_id);
}

/// The player rides another, or wears its saddle.
bool HorseLogic::HasOtherReady(int32_t horse_id) const {
    const int32_t ridden = m_DHorseBox.IntensifyList[0].UseHorseID;
    // A ridden horse settles the question by itself. The saddle is looked at only when none is
    // recorded.
    if (ridden != INVALID_ID) return ridden != horse_id;
    const DItem* saddle = GetLogic<ItemLogic>().GetItem(ItemBoxType::Equip, PLAYER_EQUIP_HORSE);
    // The horse asked about is still in the list when a removal gets here, so it is passed over.
    // Otherwise its own saddle would count as another's.
    return saddle && std::ranges::any_of(m_DHorseBox.HorseList, [&](const HorseInfo& horse) {
               const RowPtr row =
                   horse.HorseID == horse_id ? nullptr : GetClientConfig()->GetRow("ItemHorse", horse.HorseID);
               return row && row->GetInt("EquipID", 0) == static_cast<int32_t>(saddle->ItemID);
           });
}

// The slot comes from the item's configuration, not from a search of what is worn, so whatever
// lies in that slot is cleared.
void HorseLogic::ItemHorseUninstall(uint32_t item_id) {
    const RowPtr row = GetClientConfig()->GetItemConfig(item_id);
    const uint8_t slot = row ? row->GetByte("EquipSlot", 255) : 255;
    if (slot != INVALID_ID) GetLogic<ItemLogic>().DoMoveItem(BOX_POS(ItemBoxType::Equip, slot), DItem());
}

void HorseLogic::ItemHorseAdd(int32_t horse_id, uint32_t timeout) {
    // A repeated Added result changes nothing, not even the timeout.
    if (m_DHorseBox.GetOwned(horse_id)) return;
    HorseInfo horse;
    horse.HorseID = horse_id;
    horse.Timeout = timeout;
    m_DHorseBox.AddHorseInfo(horse);
    HorseIntensify* type = GetIntensify(GetHorseType(horse_id));
    // The first horse of a type becomes that type's horse, and later ones leave it alone. A horse
    // of unknown type is still stored and announced, only without this step.
    if (type && !type->IsValid()) type->HorseID = static_cast<uint16_t>(horse_id);
    GetGraphicInterface().OnHorseUpdate(horse_id);
}

} // namespace ClientLogic
