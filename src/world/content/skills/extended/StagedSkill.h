#pragma once

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Ground.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/extended/ExtendedSkill.h"
#include "world/magic/MagicObject.h"
#include "world/targeting/TargetCollector.h"

/// What the scripts of bosses, mounts and vehicles do again and again.
class StagedSkill : public ExtendedSkill {
protected:
    /// Where shots aim at it.
    static Vec3 CentreOf(const ITargetable& target);

    Vec3 Right() const { return _role->Body().TransObj().Right(); }
    TargetList Caster() const { return {_role.Get()}; }
    /// The share of the greatest health that the skill's values name for healing.
    float HealRate() const;
    /// Until the use ends.
    void RaiseStates(std::initializer_list<RoleStateValue> states);

    void HarmAround(float radius, const HarmInfo::Ptr& harm, float maxHeight = 0) const {
        Battle::Harm(harm, EnemiesAround(Position(), radius, maxHeight));
    }
    void HarmInSphere(Vec3 centre, float radius, const HarmInfo::Ptr& harm) const;

    /// A magic object that touches that side of the caster's; null when there is none of that id.
    MagicObject* Launch(int id, Vec3 place, Vec3 angles, CheckTargetType side = CheckTargetType::Enemy);
    /// The same for one that harms the enemies by itself.
    MagicObject* LaunchHarm(int id, Vec3 place, Vec3 angles, HarmInfo::Ptr harm);
    /// An area that gives buffs to those of a side while they stand in it.
    void LeaveBuffArea(int id, Vec3 place, CheckTargetType side, std::vector<int> buffs);
    // Callbacks of a magic object, also after the use, but not once the role is gone.
    void OnReport(MagicObject& object, std::function<void(const EventMagicObjHandleTarget&)> call);
    void OnEndOf(MagicObject& object, std::function<void()> call);
};
