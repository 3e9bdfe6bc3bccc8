#pragma once

#include "logic/records/items/HorseRecords.h"
#include "logic/session/ClientLogicBase.h"
#include "logic/session/GameplayModules.h"

namespace ClientLogic {

/// The main player's horses: those it owns, how far each type has grown, and who rides what. The server keeps all that,
/// and sends the whole box anew after a login.
class HorseLogic : public ClientLogicBase, public IHorseLogic {
public:
    static constexpr int GetLogicType() { return 22; }
    void RegisterPacketEventList() override;
    bool Init() override;

    DHorseBox& GetHorseBox() override { return m_DHorseBox; }
    void GetHorseBox_Request();
    /// The operations are those of PDItemHorse. -1 stands for what an operation doesn't need.
    void OnHorseOpt_Request(uint8_t opt_type, int32_t horse_id, int32_t horse_type, int32_t pararm);
    /// Dismounts, if the player rides a horse.
    void UnUseHorse();
    void UnlockHorse(int32_t horse_id);
    void HorseSlotUse(uint8_t horse_type, uint8_t horse_slot_index);

    // Vehicles are objects of the scene.
    void VehicleRide_Request(uint32_t obj_id);
    void VehicleLeave_Request();
    void VehicleRideResult(uint32_t obj_id, uint32_t vehicle_obj_id) override;
    void VehicleLeaveResult(uint32_t obj_id) override;

private:
    void OnHorseBox_OnResult(const PDHorseBoxResult& input);
    void HorseOpt_OnResult(const PDItemHorseResult& input);
    void ItemHorseTransfer(int32_t horse_id, bool is_transfer);
    void ItemHorseUnuse(int32_t horse_id);
    bool HasOtherReady(int32_t horse_id) const;
    void ItemHorseUninstall(uint32_t item_id);
    void ItemHorseAdd(int32_t horse_id, uint32_t timeout);

    /// -1 for a horse that the tables don't know.
    int32_t GetHorseType(int32_t horse_id) const;
    /// Null for a type that doesn't grow.
    HorseIntensify* GetIntensify(int32_t horse_type);

    DHorseBox m_DHorseBox;
};

} // namespace ClientLogic
