#pragma once

#include "world/battle/Battle.h"
#include "world/skills/SkillLogicBasePro.h"

/// Where on the caster's body an effect hangs.
struct BodyPlace {
    int bindType = 0;
    Float3 offsetPos, offsetRot;

    template<class V>
    void Fields(V& v) {
        v("bindType", bindType);
        v("offsetPos", offsetPos);
        v("offsetRot", offsetRot);
    }
};

/// What many scripts of this family do in the same way.
class ExtendedSkill : public SkillLogicBasePro {
protected:
    using Vec3 = base::Vec3;
    static constexpr float Band = 20; // the height within which most of them look for enemies
    /// Those behind the values that all skills have; each script says what they mean.
    enum OwnValue { FirstOwn = 15, SecondOwn = 16, ThirdOwn = 17 };

    float SkillValue(int index) const;
    Vec3 Angles() const { return _role->RotationEuler(); }
    /// About the vertical axis.
    static Vec3 Turned(Vec3 direction, float degrees) { return base::Quat::AngleAxis(degrees, Vec3::Up) * direction; }
    static Vec3 AnglesOf(Vec3 direction) { return base::Quat::Look(direction).EulerAngles(); }
    /// From the role on, so far to either side.
    TargetList EnemiesInStrip(Vec3 direction, float halfWidth, float length, float maxHeight = 0) const;
    /// The role itself comes last.
    TargetList FriendsAndSelf(float radius, float maxHeight) const;

    /// Nothing for an id of 0 or less.
    void AddBuff(int buffID, const TargetList& targets) const;
    /// A bullet that flies at the target of the use, or else straight ahead.
    void ShootAtTarget(int bulletID, Vec3 from, Vec3 targetPoint, HarmInfo::Ptr harm, Vec3 moreAngles = {});

    // They give the effect's unique id, or -1.
    static int ShowEffect(int effectID, Vec3 position, Vec3 angles = {});
    static int BindEffect(Role& role, int effectID, const BodyPlace& place);
    int BindEffect(int effectID, const BodyPlace& place) const { return BindEffect(*_role, effectID, place); }

    /// Calls at once and then at every interval, for as long as its life (endlessly for 0) and the use last.
    void Repeat(float interval, float life, CallBack call, CallBack onEnd = {});
};
