// Fights around flying creatures: shots to either side, and a flight round a dragon.

#include "common/framework/Man.h"
#include "logic/support/Debug.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/MagicObject.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RolePartner.h"
#include "world/skills/SkillLogicBasePro.h"

using base::Vec3;

namespace {

base::Quat FacingOf(const ITargetable& target) {
    const TransformObject* feet = target.GetFeetTrans();
    // Without a feet transform the target counts as unturned, so the sides are those of the
    // world's axes.
    return feet ? feet->Rotation() : base::Quat();
}

/// Above 0 for a point to the left of the target.
float Leftness(const ITargetable& target, Vec3 point) {
    // Height plays no part. For a target at the origin that looks along z and a point at x = -2,
    // way is (2, 0, 0) and the result is 1 * 2 - 0 = 2, which is left.
    const Vec3 forward = FacingOf(target) * Vec3::Forward, way = target.Position() - point;
    return forward.z * way.x - forward.x * way.z;
}

struct SideShot {
    float fireTime = 0;
    int bulletID = 0, firePointType = 0;
    std::vector<Float3> firePointOffset; // by side
    std::vector<Float3> fireAngle;       // read by nothing

    template<class V>
    void Fields(V& v) {
        v("fireTime", fireTime);
        v("bulletID", bulletID);
        v("firePointType", firePointType);
        v("firePointOffset", firePointOffset, base::StoredArray(), EachEntry);
        v("fireAngle", fireAngle, base::StoredArray(), EachEntry);
    }
};

struct SkillFlyMonsterAttackData : WithFields<SkillLogicBaseData, SideShot> {
    // Nothing reads fireAngle, so a row with too few entries for it does no harm.
    std::vector<std::string_view> MayBeShort() const override { return {"fireAngle"}; }
};

/// Shoots with the stage for the side of the target that it is on.
class SkillFlyMonsterAttack : public WithRow<SkillFlyMonsterAttackData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        isFinished = !currentTarget;
        if (isFinished) return;
        // 0 for the left and 1 for the right, also for a place exactly before or behind the
        // target. The index picks both the clip and the offset of the fire point.
        mIndex = Leftness(*currentTarget, Position()) > 0 ? 0 : 1;
        // Noted at the start of the use, so the bullet gets this point even if the role's data
        // changes before the shot.
        mTargetSkillPos = _role->Data().CurrentSkillTargetPoint;
        LastStage(mIndex).AutoFire().AutoBack().OnFire(&SkillFlyMonsterAttack::OnFireHandle).Start();
    }
    void OnFireHandle() {
        const Vec3 from = FirePoint(_data->firePointType, base::At(_data->firePointOffset, mIndex));
        if (MagicObject* bullet = Shoot(_data->bulletID, from, AnglesToTarget(from), CreatSkillHarmInfo(0)))
            bullet->SetTarget(currentTarget, mTargetSkillPos);
    }

    int mIndex = 0;
    Vec3 mTargetSkillPos;
};

struct SkillFlyRiderMonsterAttackData : WithFields<SkillLogicBaseData, SideShot> {
    std::vector<std::string_view> MayBeShort() const override { return {"fireAngle"}; }
};

/// Lets the rider shoot, whose stages follow the two of its mount. A mount's clip named "0" is none.
class SkillFlyRiderMonsterAttack : public WithRow<SkillFlyRiderMonsterAttackData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // Cleared before the early return, so that OnUpdate can't go on with the rider of an
        // earlier use.
        mRider = nullptr;
        if (!currentTarget) return SetFinished();
        // Here 1 is the left and 0 the right, the other way round than in SkillFlyMonsterAttack.
        // At x = -2 from a target that looks along z, the way to it is (2, 0, 0) and its product
        // with the right is 2, hence 1. Offsets can't simply be copied between the rows of the two
        // skills.
        mIndex = base::Dot(FacingOf(*currentTarget) * Vec3::Right, currentTarget->Position() - Position()) > 0 ? 1 : 0;
        mTargetSkillPos = _role->Data().CurrentSkillTargetPoint;
        animationOverEnd = ClipOf(mIndex) == "0";
        if (!animationOverEnd) NextStage(mIndex).AutoFire().AutoBack().Then([this] { spellFinished = true; }).Start();

        mRider = _role->Partner().Rider();
        if (mRider && mRider->IsDead()) mRider = nullptr;
        isFinished = !mRider;
        if (isFinished) return ClientLogic::Debug::LogWarning("Rider is null");
        // Clips 0 and 1 are the mount's and 2 and 3 the rider's, so side 1 gives the rider clip 3.
        SetSpellAnimationData(RiderSpell(), mIndex + 2);
        SpellStage(*this, RiderSpell())
            .AutoFire()
            .AutoBack()
            .FireAt(_data->fireTime)
            .OnFire(&SkillFlyRiderMonsterAttack::OnFireHandle)
            .Start();
    }
    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        if (isFinished || !enable) return;
        // He lies where he fell, or staggers: another clip would never end the shot.
        if (mRider && (mRider->IsDead() || !mRider->Animation().IsPlaying(RiderSpell().animationName)))
            mRider = nullptr;
        // The rider's shot is an action of another role, and this skill moves it on in each frame.
        if (mRider) RiderSpell().Update();
        isFinished = !mRider || RiderSpell().AnimationOver();
        // Only a rider who has finished his clip is sent back to idle. One who died or was
        // staggered has been dropped above, and is left in the clip he has now.
        if (!isFinished || !mRider) return;
        CastOn(*mRider, "idle").Active();
    }
    // Needs a rider: callers must test mRider first.
    RoleActionSpellAnimation& RiderSpell() const { return mRider->GetAction<RoleActionSpellAnimation>(); }
    void OnFireHandle() {
        if (!mRider) return;
        const TransformObject& point =
            mRider->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->firePointType));
        // The offset is in the space of the rider's own fire point, so it turns with him.
        const Vec3 from = point.TransformPoint(Vec3(base::At(_data->firePointOffset, mIndex)));
        if (MagicObject* bullet = Shoot(_data->bulletID, from, AnglesToTarget(from), CreatSkillHarmInfo(0)))
            bullet->SetTarget(currentTarget, mTargetSkillPos);
    }

    base::Ref<Role> mRider;
    int mIndex = 0;
    Vec3 mTargetSkillPos;
};

struct SkillFlyToOtherSideData : SkillLogicBaseData {
    int dragonID = 0;
    float rate = 0;       // below 0 it passes under the dragon, else over it
    float angleSpeed = 0; // degrees in a second

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("dragonID", dragonID);
        v("rate", rate);
        v("angleSpeed", angleSpeed);
    }
};

/// Flies half a circle from one flank of a dragon to the other.
class SkillFlyToOtherSide : public WithRow<SkillFlyToOtherSideData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        mDragon = Man::Roles()->FindRoleByStaticID(_data->dragonID);
        // Without such a dragon the use ends at once, and the role stays where it is.
        isFinished = !mDragon;
        if (isFinished) return;
        // 1 on the dragon's right, -1 on its left or exactly in line with it.
        const float side = Leftness(*mDragon, Position()) < 0 ? 1 : -1;
        mLastAngle = 180;
        // Keeps the distance but not the exact place: the flight begins straight out from the
        // dragon's flank, even if the role was somewhat before, behind or above it.
        mOffset = FacingOf(*mDragon) * Vec3::Right * (side * (mDragon->Position() - Position()).Length());
        // The sign goes with the side, so that both flanks rise for a rate of 0 or more. From the
        // right at distance 10, the offset goes from (10, 0, 0) over (0, 10, 0) to (-10, 0, 0). A
        // negative rate turns the axis round and leads through (0, -10, 0).
        mAxis = FacingOf(*mDragon) * Vec3::Forward * (_data->rate >= 0 ? side : -side);
        LastStage(0).Start();
    }
    void OnUpdate() override {
        SkillLogicBasePro::OnUpdate();
        if (!mDragon) isFinished = true;
        if (!mDragon || !enable) return;
        // The last step is cut to what is left, so the turn is exactly 180 degrees. At 90 degrees
        // a second and frames of 0.1 seconds a step is 9 degrees, and the flight takes 2 seconds.
        const float step = std::min(_data->angleSpeed * DeltaTime(), mLastAngle);
        mLastAngle -= step;
        // Joined with the old value, so an end that has already been set isn't taken back.
        isFinished |= mLastAngle <= 0;
        mOffset = base::Quat::AngleAxis(step, mAxis) * mOffset;
        // The dragon's position is read in each frame, so the circle travels with it. The axis
        // stays as it was at the start, so a turn of the dragon doesn't swing the path.
        _role->SetPosition(mDragon->Position() + mOffset);
    }

    base::Ref<Role> mDragon;
    float mLastAngle = 0; // still to turn
    // The way from the dragon to the role, and the line about which it turns.
    Vec3 mOffset, mAxis;
};

} // namespace

void RegisterFlyingSkills() {
    RegisterSkill<SkillFlyMonsterAttack>("SkillFlyMonsterAttack");
    RegisterSkill<SkillFlyRiderMonsterAttack>("SkillFlyRiderMonsterAttack");
    RegisterSkill<SkillFlyToOtherSide>("SkillFlyToOtherSide");
}
