#pragma once

#include "presentation/characters/Character.h"
#include "script/host/UI_EVENT_TYPE.h"

namespace Client {

/// Everything of the server that is no player: monsters, NPCs, vehicles, things to collect, items on the ground. It
/// tells the scripts when the main player comes near and leaves again, and decides about its own head plate.
class CharacterCreature final : public Character {
public:
    static constexpr int DEFAULT_VEHICLE_CHECK_DIS = 10;

    CHARACTER_DEFINE GetObjType() const override { return CHARACTER_CREATURE; }
    void Init() override;
    void HeartBeat(std::uint32_t tick) override;
    void CleanUp() override;
    bool IsShowHeadPanel() const override;
    bool IsForbidStoryHide() const override;
    void UpdateAvator() override;
    using Character::UpdateModelList;
    void UpdateModelList() override { ApplyVehicleUser(); }

    // Of a vehicle that somebody rides.
    void ApplyVehicleUser();
    void RemoveVehicleUser();

    // By force the player leaves, wherever it stands.
    void CheckCollectObj(bool trigger_force_leave);
    void CheckNearNpc(bool force_leave);
    void CheckNearVehicle(bool force_leave);

protected:
    std::unique_ptr<Common::ObjLogicBox> NewLogicBox() const override;
    void OnLogicEventRegister() override;

private:
    void HeartBeat_CollectObj(std::uint32_t tick);
    void HeartBeat_Npc(std::uint32_t tick);
    void HeartBeat_RoleHead(std::uint32_t tick);
    bool IsNear(const Character& other, float range) const;
    void Tell(Com::Define::UI_EVENT_TYPE event) const;

    ClientLogic::TickTimer m_CollectTimer, m_NpcNearTimer, m_RoleHeadTimer;
    int templateID_ = 0; // of the server's object, which may go before the character
};

} // namespace Client
