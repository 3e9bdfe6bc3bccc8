#pragma once

#include "logic/config/ConfigTable.h"
#include "presentation/avatar/AvatarLogicComponent.h"
#include "presentation/avatar/AvatarRider.h"

namespace Engine {

/// Seats the avatar on another character, a monster whose row names a seat. It sits down again whenever either of the
/// two gets a new body.
class AvatarVehicleUser final : public AvatarLogicComponent {
public:
    void SetVehicle(std::uint32_t vehicleID);
    /// False when the vehicle is no monster with a body, or not yet.
    bool ApplyVehicle();
    /// Brings a seated avatar back into its seat, from which a motion may have carried it.
    void TakeSeat();
    void LevelVehicle();
    bool IsUseVehicle() const;
    /// Whether the vehicle is there, and carries it.
    bool IsSeated() const { return !othersShown_; }
    void Stop();

    void OnCatachBody(PrefabInstance& /*body*/) override { ApplyVehicle(); }
    void Clear() override { Stop(); }

private:
    static constexpr int RidingStyle = 101;

    void ResetController();
    /// Where the vehicle has brought it.
    void StandUp();
    /// Attachments, souls and wings.
    void RenderOtherComponent(bool isRender);

    std::uint32_t m_VehicleID = 0;
    Seat seat_;
    bool othersShown_ = true;
    ClientLogic::DBCList m_RiderActions;
};

/// The other side: knows who rides this avatar.
class AvatarVehicle final : public AvatarLogicComponent {
public:
    void SetVehicleUser(std::uint32_t userID);
    void ApplyVehicleUser();
    void RemoveVehicleUser();
    void Stop() { RemoveVehicleUser(); }

    void OnCatachBody(PrefabInstance& /*body*/) override { ApplyVehicleUser(); }
    void Clear() override { Stop(); }

private:
    std::uint32_t m_VehiclerID = 0;
};

} // namespace Engine
