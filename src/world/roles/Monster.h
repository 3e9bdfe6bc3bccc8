#pragma once

#include "world/roles/Role.h"

class DetectCol;
class MonsterBattle;
class RoleBuff;
namespace ClientLogic {
class ClientMonster;
}

/// An enemy, unless a script gives it another group: skills, quick-time events, buffs, and a finisher to die by.
class Monster final : public Role {
public:
    Monster();

    RoleType Type() const override { return RoleType::MONSTER; }
    ::MonsterBattle& MonsterBattle() const { return *battle; }
    RoleBuff& Buff() const { return *buff; }
    void SetClientMonsterInfo(ClientLogic::ClientMonster& monsterInfo);
    void Hurt(HarmInfo& info) override;

private:
    void OnSpwan() override;
    void OnRender(bool on) override;
    void OnResurrection() override;

    ::MonsterBattle* battle = nullptr;
    RoleBuff* buff = nullptr;
};

/// A bystander, never a target. It notices the roles that come near.
class Npc final : public Role {
public:
    RoleType Type() const override { return RoleType::NPC; }
    bool IsTargetAvailable() const override { return false; }
    bool IsBattleTarget() const override { return false; }

    DetectCol* DetCol() const { return detCol.Get(); }
    /// The roles that are near.
    const std::vector<base::Ref<Role>>& TriggerRoles() const { return triggerRoles; }
    void OnTrigger(bool bo, engine::Collider& col);

private:
    void OnCreate() override { group = GroupType::Neutral; }
    void OnRender(bool on) override;
    void PlaceDetection(EventNotify, Role&, const RoleEventParam*);

    base::Ref<DetectCol> detCol;
    std::vector<base::Ref<Role>> triggerRoles;
};
