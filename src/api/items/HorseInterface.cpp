/*
 * Shows scripts the player's mounts and the growth of each mount type, and sends their requests to
 * ride, unlock or improve them. Growth is read by type from IntensifyList, single mounts by id
 * from HorseList. Requests go out in three ways: through HorseLogic, through the NPC service, and
 * for InstallHorse through the item use request of Items().
 */
#include "api/items/ItemInterface.h"
#include "logic/modules/items/HorseLogic.h"
#include "logic/protocol/items/EquipmentMessages.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/CharacterManager.h"

// The mounts that the player owns and how each type grows; vehicles in the scene go the same way.

namespace LuaInterfaces::Facade {

namespace {

// Empty; it gives OpenFacadeClass a type to register the functions under.
struct HorseInterface {};

HorseLogic& Horses() { return LogicModule<HorseLogic>(); }
const DHorseBox& Box() { return Horses().GetHorseBox(); }

/// IndexOutOfRange beyond the places of the list.
template<class T>
const T& EntryOf(const CustomArray<T>& list, int32_t index) {
    // Checked against GetMaxNum, the room in the list, and not against how much is filled: with
    // room for 10, index 9 passes, while 10 and -1 throw.
    if (index < 0 || index >= list.GetMaxNum())
        base::ThrowIndexOutOfRange(index, static_cast<std::size_t>(list.GetMaxNum()));
    return list[index];
}

void GetHorseBoxInfo(int32_t horse_type, LuaTable& table) {
    const HorseIntensify& growth = EntryOf(Box().IntensifyList, horse_type);
    table.Push("TransferHorse", growth.TransferHorse);
    table.Push("UseHorse", growth.UseHorseID);
    table.Push("HorseStar", growth.Star);
    table.Push("HorseStarExp", growth.Exp);
    table.Push("HorseBless", growth.Bless);
    table.Push("HorseID", growth.HorseID);
}

void GetHorseSpiritInfo(int32_t horse_type, int32_t horse_spirit_id, LuaTable& table) {
    // The type is checked before the slot, and both before the table is touched.
    const HorseSlotInfo& slot = EntryOf(EntryOf(Box().IntensifyList, horse_type).SlotList, horse_spirit_id);
    table.Push("DailyTimes", slot.DailyTimes);
    table.Push("TotalTimes", slot.TotalTimes);
}

void GetAllHorseInfo(int32_t horse_type, LuaTable& table) {
    for (const HorseInfo& horse : Box().HorseList) {
        const RowPtr row = horse.IsValid() ? Config().GetRow("ItemHorse", horse.HorseID) : nullptr;
        // A row without a Type counts as -1, so it matches no mount type from 0 up. Invalid
        // entries and mounts without a row are skipped.
        if (row && row->GetInt("Type", -1) == horse_type) Append(table, horse.HorseID);
    }
}

bool GetHorseInfo(int32_t horse_id, LuaTable& table) {
    const HorseInfo& horse = Box().FindHorseInfo(horse_id);
    if (!horse.IsValid()) return false;
    // INVALID_ID reaches the script as -1. The -1.0 makes both branches double, which holds any
    // 32-bit number exactly; with a plain -1 the result would be unsigned and turn into
    // 4294967295.
    const auto seconds = [](uint32_t time) { return time == INVALID_ID ? -1.0 : time; };
    table.Push("HorseID", horse.HorseID);
    table.Push("Star", horse.Star);
    table.Push("Timeout", seconds(horse.Timeout));
    table.Push("IsTimeout", horse.IsTimeout(TimeAPI::GetTime()));
    table.Push("TotalTime", seconds(horse.TotalTime));
    table.Push("ReallTime", horse.GetRealTimeout());
    return true;
}

/// Mounts the one that is worn, whatever the id.
void InstallHorse(int32_t /*horse_id*/) {
    // The event goes to the character before the request is sent. Without a main player this step
    // falls away and the request still goes out.
    if (const auto& player = Client::CharacterManager::Instance().GetMainPlayer())
        player->DoEvent(Client::CHARACTGER_EVENT::CHARACTER_CLEAR_RECORD_SKILL, base::ObjectRef(player));
    // Names the equipment place for mounts rather than an item, which is why the id isn't needed.
    Items().OnGetItemUse_Request({ItemBoxType::Equip, PLAYER_EQUIP_HORSE}, nullptr, 0, INVALID_ID, 0, true, 1, -1);
}

void SetVehicleObjID(uint32_t vehicleObjID) {
    if (const auto& player = Client::CharacterManager::Instance().GetMainPlayer())
        player->SetVehicleObjID(vehicleObjID);
}

} // namespace

void BindHorseInterface(script::State& state) {
    // UninstallHorse takes an id but ignores it, like InstallHorse.
    OpenFacadeClass<HorseInterface>(state, "LuaInterfaces.HorseInterface")
        .Function("GetHorseBoxInfo", &GetHorseBoxInfo)
        .Function("GetHorseSpiritInfo", &GetHorseSpiritInfo)
        .Function("GetAllHorseInfo", &GetAllHorseInfo)
        .Function("GetHorseInfo", &GetHorseInfo)
        .Function("IsHorseUnlock", [](int horse_id) { return Box().FindHorseInfo(horse_id).IsValid(); })
        .Function("TransferHorse", [](int id) { Horses().OnHorseOpt_Request(PDItemHorse::Transfer, id, -1, -1); })
        .Function("UnTransferHorse", [](int id) { Horses().OnHorseOpt_Request(PDItemHorse::UnTransfer, id, -1, -1); })
        .Function("InstallHorse", &InstallHorse)
        .Function("UninstallHorse", [](int /*horse_id*/) { Horses().UnUseHorse(); })
        .Function("HorseUnlock", [](int horse_id) { Horses().UnlockHorse(horse_id); })
        .Function("HorseSlotUse", [](uint8_t horse_type, uint8_t slot) { Horses().HorseSlotUse(horse_type, slot); })
        .Function("HorseStarUp",
                  [](int horse_type, int horse_id, int num1, int num2, int num3) {
                      // The service gets the numbers in the order of the braces, so that order
                      // must stay.
                      NpcService(NPC_SERVICE_HORSE_STAR_UP, 0, {horse_type, horse_id, num1, num2, num3});
                  })
        .Function("HorseQualityUp",
                  [](int type, int arg1) {
                      NpcService(NPC_SERVICE_HORSE_QUALITY_UP, 0, {type, arg1});
                  })
        .Function("AddExpPetTime",
                  [](int id, int index) {
                      NpcService(NPC_SERVICE_HORSE_ADD_TIME, 0, {id, index});
                  })
        .Function("VehicleRide_Request", [](uint32_t obj_id) { Horses().VehicleRide_Request(obj_id); })
        .Function("VehicleLeave_Request", [] { Horses().VehicleLeave_Request(); })
        .Function("SetVehicleObjID", &SetVehicleObjID);
}

} // namespace LuaInterfaces::Facade
