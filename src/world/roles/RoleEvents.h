#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"

class Role;

/// What a role tells its listeners.
enum class EventNotify {
    Destroy = 0,
    UpdateBody = 1,
    Death = 2,
    Awake = 3,
    Resurrection = 4,
    PoseChange = 5,
    ModelChange = 6,
    KillEnemy = 7,
    WeaponChange = 8,
    ActiveSkill = 9,
    EndSkill = 10,
    EndSpellAni = 11,
    SkillStartCoolDown = 12,
    HarmTarget = 13,
    GetHarm = 14,
    HPChange = 15,
    SpellSlientChange = 16,
    BuffAdd = 17,
    BuffRemove = 18,
    BuffUpdate = 19,
    FuWenUseUpdate = 20,
    FuWenEnergyUpdate = 21,
    FuWenNearAbondonTime = 22,
    NormalSkillReplace = 23,
    CommonSkillUpdate = 24,
    TempSkillUpdate = 25,
    CurrentSkillChange = 26,
    CurrentAttackChange = 27,
    ChuJueStart = 28,
    ChuJueEnd = 29,
    EnemyTargetChange = 30,
    WeaponChangeEnd = 31,
    Max = 32
};

/// What comes with an event. It lives on the sender's stack, so nobody keeps it:
///
///     role.OnEvent(EventNotify::GetHarm, {.ObjectParam = base::ObjectRef(&info), .FloatParam = harm});
struct RoleEventParam {
    base::ObjectRef ObjectParam;
    std::string StringParam, StringParam2;
    base::Vec3 VecParam;
    base::Ref<Role> RoleParam;
    float FloatParam = 0, FloatParam2 = 0;
    int IntParam = 0, IntParam2 = 0, IntParam3 = 0;
    bool BoolParam = false, BoolParam2 = false;
};

/// The record is null for events without one.
using OnRoleEventNotify = base::Delegate<void(EventNotify type, Role& role, const RoleEventParam* param)>;
