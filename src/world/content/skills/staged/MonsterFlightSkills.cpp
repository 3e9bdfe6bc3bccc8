// Straight flights, through whatever is in the way.

#include "base/Random.h"
#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

using base::Vec3;

namespace {

// Moves a role in a straight line to a fixed goal by setting its position at each update, without
// any test for walls. A subclass picks the goal in its Active and hands it to FlyTo, which stores
// the direction and the distance left; OnUpdate then uses up that distance at the subclass's
// Speed. One subclass flies to the point its role's data holds, the other to one side of a given
// role.
class MonsterFlight : public StagedSkill {
protected:
    virtual float Speed() const = 0;

    // Call it after the base's Active. A goal where the role already stands leaves distance 0, and
    // the first update finishes.
    void FlyTo(Vec3 goal) {
        mTargetPos = goal;
        mLastDis = base::Distance(Position(), goal);
        mDirection = (goal - Position()).Normalized();
        TurningStage().Start();
    }

private:
    void OnUpdate() override {
        // The result is not used: the distance decides when the flight is over.
        StepCast();
        const float step = Speed() * DeltaTime();
        // The last step goes to the goal itself, so the role cannot overshoot. With 10 to go and
        // steps of 3, 7, 4 and 1 are left, and the fourth step lands. The speed must be above 0
        // for the distance to run out.
        isFinished = step >= mLastDis;
        mLastDis -= step;
        _role->SetPosition(isFinished ? mTargetPos : Position() + mDirection * step);
    }

    Vec3 mTargetPos, mDirection;
    // Counted down and not measured again, so a push from elsewhere does not lengthen the flight.
    float mLastDis = 0;
};

struct SkillMonsterFlyToPointData : SkillLogicBaseData {
    float speed = 0; // unless above 0, that of the role as it sets out

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("speed", speed);
    }
};

/// To where its AI wants to be.
class SkillMonsterFlyToPoint final : public WithRow<SkillMonsterFlyToPointData, MonsterFlight> {
    void Active() override {
        MonsterFlight::Active();
        mSpeed = _data->speed > 0 ? _data->speed : _role->Attribute().GetMoveSpeed();
        // Read once: a later change of the AI's goal does not bend the flight.
        FlyTo(_role->Data().CurrentTargetPos);
    }

    float Speed() const override { return mSpeed; }

    float mSpeed = 0;
};

struct SkillMonsterFlyToTargetData : SkillLogicBaseData {
    int dragonID = 0;
    std::vector<float> distance; // at least, and at most
    float radius = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("dragonID", dragonID);
        v("distance", distance, base::StoredArray());
        v("radius", radius);
    }
};

/// To the left or the right of another role.
class SkillMonsterFlyToTarget final : public WithRow<SkillMonsterFlyToTargetData, MonsterFlight> {
    void Active() override {
        MonsterFlight::Active();
        // Kept from use to use, and searched for again only when the reference is empty.
        if (!mDragon) mDragon = Man::Roles()->FindRoleByStaticID(_data->dragonID);
        if (!mDragon) return SetFinished();
        // The side is that of the body as it is turned now; the goal stays if the other role moves
        // or turns.
        const Vec3 aside = mDragon->Body().TransObj().Right() * DrawDistance();
        FlyTo(mDragon->Position() + (base::Random::Value() > 0.5f ? -aside : aside));
    }

    float DrawDistance() const {
        // The row needs two numbers. With fewer, a warning is logged and a whole number is drawn
        // from 5 to 8 instead.
        if (_data->distance.size() >= 2) return base::Random::Range(_data->distance[0], _data->distance[1]);
        ClientLogic::Debug::LogWarning("SkillMonsterFlyToTargetData distance error");
        return static_cast<float>(base::Random::Range(5, 8));
    }

    // Asked at each update, unlike the speed of the flight to a point.
    float Speed() const override { return _role->Attribute().GetMoveSpeed(); }

    base::Ref<Role> mDragon;
};

} // namespace

void RegisterMonsterFlightSkills() {
    RegisterSkill<SkillMonsterFlyToPoint>("SkillMonsterFlyToPoint");
    RegisterSkill<SkillMonsterFlyToTarget>("SkillMonsterFlyToTarget");
}
