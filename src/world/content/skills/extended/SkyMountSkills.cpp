// The moves of the mount that flies through the city in the sky.

#include "engine/playback/Animator.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RolePartner.h"
#include "world/skills/SkillLogicBasePro.h"
#include "world/targeting/TargetCollector.h"

using base::At;
using base::Vec3;

namespace {

Vec3 RightOf(const Role& role) { return role.Body().TransObj().Right(); }

/// The rider holds still while its mount acts.
void CalmRider(const Role& mount) {
    // Does nothing for a mount without a rider or with a dead one.
    if (Role* rider = mount.Partner().Rider(); rider && !rider->IsDead()) rider->AI().StartIdle();
}

struct SkillTiankongMoveData : SkillLogicBaseData {
    // Units per second, since it is multiplied by the time of the frame.
    float moveSpeed = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("moveSpeed", moveSpeed);
    }
};

/// Flies where it is steered, for as long as it is.
class SkillTiankongMove final : public WithRow<SkillTiankongMoveData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        NextStage(0).Start();
    }

    // Each frame reads the steering direction afresh, turns the animation to it and moves the
    // mount. The use has no end of its own; it stops in the frame in which the direction is zero.
    void OnUpdate() override {
        static const int FlyAngle = engine::NameId("FlyAngle");
        SkillLogicBasePro::OnUpdate();
        const Vec3 direction = _role->Data().CurrentDirection;
        // Angle gives 0 to 180 and can't tell left from right, so the side is taken from the right
        // axis. Up gives 0, right 90 and down 180; left also measures 90, but its negative product
        // turns it into 360 - 90 = 270.
        const float angle = base::Angle(direction, Vec3::Up); // as the hand of a clock, seen from behind
        _role->Animation().SetAnimatorFloat(FlyAngle, Dot(direction, RightOf(*_role)) < 0 ? 360 - angle : angle);
        // Normalized, so that the length of the steering vector doesn't change the speed. At speed
        // 6 a frame of 0.05 seconds moves it 0.3.
        _role->Motion().Move(direction.Normalized() * (_data->moveSpeed * DeltaTime()));
        if (direction == Vec3::Zero) Stop();
    }
};

struct SkillTianKongAreaAttackData : SkillLogicBaseData {
    std::vector<float> attackTime; // shares of the clip

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("attackTime", attackTime, base::StoredArray());
    }
};

/// Several blasts around it.
class SkillTianKongAreaAttack final : public WithRow<SkillTianKongAreaAttackData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        SpellStage cast = LastStage(0).AutoBack();
        // Each entry books a blast of its own, which looks for enemies when it goes off. Who stays
        // near is hit by each of them, and who comes in between two is hit by the second. All use
        // the range of stage 0.
        for (const float time : _data->attackTime)
            cast.At(time, [this] { Battle::Harm(CreatSkillHarmInfo(), EnemiesInSphere(Position(), AttackRange(0))); });
        cast.Start();
    }
};

struct SkillTiankongRangeFireData : SkillLogicBaseData {
    float harmTime = 0; // a share of the clip

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("harmTime", harmTime);
    }
};

/// One blast around it.
class SkillTiankongRangeFire final : public WithRow<SkillTiankongRangeFireData, SkillLogicBasePro> {
    // The enemies are searched when harmTime is reached, around where the mount is by then.
    void Active() override {
        SkillLogicBasePro::Active();
        LastStage(0)
            .AutoBack()
            .At(_data->harmTime,
                [this] { Battle::Harm(CreatSkillHarmInfo(), EnemiesInSphere(Position(), AttackRange(0))); })
            .Start();
        CalmRider(*_role);
    }
};

struct SkillTiankongBulletData : WithFields<SkillLogicBaseData, Shots> {};

/// A volley at the nearest enemy ahead.
class SkillTiankongBullet final : public WithRow<SkillTiankongBulletData, SkillLogicBasePro> {
    // The number of bullet IDs sets the number of shots; the times, fire points and angles are
    // looked up by the same index.
    void Active() override {
        SkillLogicBasePro::Active();
        SpellStage cast = OnlyStage().AutoBack().AutoWait();
        for (int i = 0; i < std::ssize(_data->fireBulletID); ++i)
            cast.At(At(_data->fireBulletTime, i), [this, i] { FireBullet(i); });
        cast.Start();
    }

    // Runs at the moment of the shot, so the fire point and the angles are those of the mount
    // then, not at the start of the cast. The row's offset turns the shot about the vertical axis
    // only.
    void FireBullet(int i) {
        constexpr float Ahead = 20;
        const Vec3 start = FirePoint(At(_data->firePointType, i), At(_data->posOffset, i));
        MagicObject* bullet = Shoot(At(_data->fireBulletID, i), start,
                                    Angles() + Vec3{0, At(_data->fireAngleOffset, i), 0}, CreatSkillHarmInfo(i));
        const bool isAlive = currentTarget && !currentTarget->IsDead();
        // A live target gives its present position. Without one, or with a dead one, the bullet
        // gets a point 20 ahead of the mount.
        if (bullet)
            bullet->SetTarget(currentTarget, isAlive ? currentTarget->Position() : Position() + Forward() * Ahead);
    }

    // Ignores the direction it is given and goes by where the mount faces. It takes the nearest
    // living target that isn't friendly within 30 degrees of straight ahead, at whatever distance.
    // An enemy 10 away but 40 degrees off loses to one 50 away and 20 degrees off. Null when none
    // fits.
    ITargetable* FindTarget(Vec3 /*direction*/) override {
        constexpr float MostOff = 30;
        const Vec3 eye = CentreOf(*_role), ahead = Forward();
        ITargetable* nearest = nullptr;
        float least = std::numeric_limits<float>::max();
        for (const auto& target : TargetCollector::Instance().Targets()) {
            if (!target || _role->IsFriendly(*target) || target->IsDead()) continue;
            const Vec3 offset = CentreOf(*target) - eye;
            // Squared lengths do for comparing and save the roots. Of two at the same distance the
            // first one found stays.
            if (offset.SquaredLength() >= least || base::Angle(offset, ahead) > MostOff) continue;
            least = offset.SquaredLength();
            nearest = target.Get();
        }
        return nearest;
    }
};

struct SkillTiankongRushData : SkillLogicBaseData {
    float rushStartTime = 0, rushEndTime = 0, rushLength = 0, harmStartTime = 0;

    // Active doesn't read this list.
    std::vector<std::string_view> MayBeShort() const override { return {"shakePlay"}; }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("rushStartTime", rushStartTime);
        v("rushEndTime", rushEndTime);
        v("rushLength", rushLength);
        v("harmStartTime", harmStartTime);
    }
};

/// A dash ahead. What harm it does comes from the timeline of its clip.
class SkillTiankongRush final : public WithRow<SkillTiankongRushData, SkillLogicBasePro> {
    // The action is filled in completely before ActiveAction starts it. The length of the dash
    // comes from the row, as do the times at which it begins and ends.
    void Active() override {
        SkillLogicBasePro::Active();
        auto& dash = SetNextAction<RoleActionSpellAnimation>(true);
        dash.animationName = ClipOf(0);
        dash.SetEffect(At(_data->effectPlay, 0), At(_data->soundPlay, 0), 0, At(_data->timeEventID, 0));
        dash.autoBack = true;
        dash.SetMove(_data->rushLength, _data->rushStartTime, _data->rushEndTime);
        CalmRider(*_role);
        ActiveAction();
    }
};

struct SkillTiankongRushBombData : SkillLogicBaseData {
    int explodeEffect = 0;
    float rushSpeed = 0;

    // Active reads neither of these lists; it takes only the effect and the sound of stage 0.
    std::vector<std::string_view> MayBeShort() const override { return {"timeEventID", "shakePlay"}; }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("explodeEffect", explodeEffect);
        v("rushSpeed", rushSpeed);
    }
};

/// Dives at its target and explodes: at the first enemy that it touches, or a while after it has passed or lost the
/// target, or come up against something. However the cast ends, the caster dies.
class SkillTiankongRushBomb final : public WithRow<SkillTiankongRushBombData, SkillLogicBasePro> {
    // Sets up a dive that goes straight ahead while RotateTowards turns the body to the target, so
    // that the path bends after it. What the dive touches goes to OnHitTarget, and OnUpdate ends a
    // dive that misses.
    void Active() override {
        // A length meant not to be flown to its end; a touch or the fuse in OnUpdate normally
        // stops the dive sooner.
        constexpr float Endless = 1000;
        SkillLogicBasePro::Active();
        auto& rush = SetNextAction<RoleActionRushMove>(true);
        rush.SetAnimation(ClipOf(0), At(_data->effectPlay, 0), At(_data->soundPlay, 0));
        rush.SetMove(Endless, _data->rushSpeed);
        const float radius = _role->GetTargetRadius();
        rush.SetCheck(CheckTargetType::Enemy, radius, radius, false, false, true,
                      Bind(&SkillTiankongRushBomb::OnHitTarget));
        rotate.rotateSpeed = _data->rotateSpeed;
        rotate.trans = _role->Body().RoleTrans();
        rotate.frozenToY = false;
        rotate.Reset();
        ActiveAction();
        // The way to the target at the start is the measure by which OnUpdate sees that the target
        // has been passed. Both counts must go back to 0 with it, or a new dive would begin with
        // part of its fuse burnt.
        startVec = WayToTarget();
        flyOverTimeCount = heldUpTimeCount = 0;
    }

    /// Zero without one.
    Vec3 WayToTarget() const { return currentTarget ? CentreOf(*currentTarget) - Position() : Vec3(); }

    // Keeps the dive on its target and burns two separate fuses of 2 seconds each: one for a
    // target passed or lost, one for being held up.
    void OnUpdate() override {
        constexpr float Fuse = 2;
        SkillLogicBasePro::OnUpdate();
        // The update of the base class may have ended the use, and then nothing may be steered or
        // counted.
        if (!enable) return;
        rotate.dirction = WayToTarget();
        rotate.Update();
        // The target keeps moving, so a finished turn is started again.
        if (rotate.IsFinished()) rotate.Reset();
        // A negative product means that the target now lies behind, measured along the way at the
        // start: from 10 ahead to 1 behind gives -10. This count isn't set back when the target
        // comes ahead again, so separate stretches add up.
        if (!currentTarget || Dot(startVec, WayToTarget()) < 0) flyOverTimeCount += DeltaTime();
        const bool isHeldUp = _role->Motion().IsHeldUp(Forward() * (_data->rushSpeed * DeltaTime()));
        // Only an unbroken hold-up counts. After 1.5 seconds against a wall one free frame sets it
        // back to 0.
        heldUpTimeCount = isHeldUp ? heldUpTimeCount + DeltaTime() : 0;
        // The larger count decides, not the sum: 1.5 seconds on each don't stop the dive.
        if (std::max(flyOverTimeCount, heldUpTimeCount) >= Fuse) Stop();
    }

    void OnHitTarget(const TargetList& targets) {
        Battle::Harm(CreatSkillHarmInfo(), targets);
        Stop();
    }

    // The death sits here and not in OnHitTarget, so that a dive ended by its fuse explodes too. A
    // caster already dead isn't killed twice.
    void OnAnimationSpellEnd() override {
        SkillLogicBasePro::OnAnimationSpellEnd();
        if (!_role->IsDead()) _role->Die(DieInfo(DieType::Effect, _data->explodeEffect, {}, false));
    }

    RotateTowards rotate;
    Vec3 startVec;
    float flyOverTimeCount = 0, heldUpTimeCount = 0;
};

struct SkillTiankongSideAttackData : WithFields<SkillLogicBaseData, SideBox> {
    float spellTime = 0, backTime = 0, fireTime = 0; // seconds

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("spellTime", spellTime);
        v("backTime", backTime);
        v("fireTime", fireTime);
    }
};

/// A swipe at what flies beside and below it, timed by the row and not by its clip.
class SkillTiankongSideAttack final : public WithRow<SkillTiankongSideAttackData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // The action only keeps time; the clip is started apart from it below, so the length of
        // the clip changes neither the moment of harm nor the end.
        auto& wait = SetNextAction<RoleActionKeepTime>(true);
        wait.SetLife(_data->spellTime);
        // With spellTime 2 and backTime 0.5 the mount is free after 1.5 seconds, while the action
        // runs on to 2.
        wait.AddEventUseRealTime(_data->spellTime - _data->backTime, Bind([this] { isFree = true; }));
        wait.AddEventUseRealTime(_data->fireTime, Bind(&SkillTiankongSideAttack::Fire));
        ActiveAction();
        PlayClip(*_role, ClipOf(0), At(_data->effectPlay, 0), At(_data->soundPlay, 0), At(_data->shakePlay, 0),
                 At(_data->timeEventID, 0));
    }

    void Fire() {
        // The search starts lower by the height of the box, to reach what flies below. A sideType
        // of 1 picks the right side, and other values the left.
        const Vec3 start = Position() - Vec3::Up * _data->height;
        Battle::Harm(CreatSkillHarmInfo(0), EnemiesBeside(*_role, *_data, start, _data->sideType == 1));
    }
};

struct SkillTiankongSidePushData : WithFields<SkillLogicBaseData, SideBox> {
    float fireTime = 0; // a share of the clip

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("fireTime", fireTime);
    }
};

/// A swipe to the side of its target: stage 0 to the left, stage 1 to the right.
class SkillTiankongSidePush final : public WithRow<SkillTiankongSidePushData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        // The sign of the product with the right axis tells the side. A target straight ahead or
        // behind gives 0 and, like no target, leads to the left swipe.
        const bool isRight = currentTarget && Dot(RightOf(*_role), currentTarget->Position() - Position()) > 0;
        // The side is fixed here for both the clip and the harm, so a target that crosses over
        // before fireTime doesn't make them differ.
        LastStage(isRight ? 1 : 0).AutoBack().At(_data->fireTime, [this, isRight] { Fire(isRight); }).Start();
        CalmRider(*_role);
    }

    // Searches from the mount's own height, unlike SkillTiankongSideAttack, which lowers the
    // start.
    void Fire(bool isRight) { Battle::Harm(CreatSkillHarmInfo(0), EnemiesBeside(*_role, *_data, Position(), isRight)); }
};

} // namespace

// The strings are the keys that the classes, local to this file, are registered under.
void RegisterSkyMountSkills() {
    RegisterSkill<SkillTiankongMove>("SkillTiankongMove");
    RegisterSkill<SkillTianKongAreaAttack>("SkillTianKongAreaAttack");
    RegisterSkill<SkillTiankongRangeFire>("SkillTiankongRangeFire");
    RegisterSkill<SkillTiankongBullet>("SkillTiankongBullet");
    RegisterSkill<SkillTiankongRush>("SkillTiankongRush");
    RegisterSkill<SkillTiankongRushBomb>("SkillTiankongRushBomb");
    RegisterSkill<SkillTiankongSideAttack>("SkillTiankongSideAttack");
    RegisterSkill<SkillTiankongSidePush>("SkillTiankongSidePush");
}
