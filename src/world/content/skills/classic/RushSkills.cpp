// Skills that carry their caster along the ground.

#include "common/framework/Man.h"
#include "media/effects/EffectManager.h"
#include "world/battle/Battle.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/PathSearch.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/classic/SkillRush.h"
#include "world/roles/Role.h"
#include "world/roles/RoleManager.h"
#include "world/skills/SpellStage.h"

using base::Vec3;

namespace {

/// One step toward the place that lies `stopDis` before the goal. True when it gets there, or no further.
bool Approach(Role& role, Vec3 goal, float stopDis, float step) {
    // Height is dropped, so a goal above or below the role is approached along the ground and
    // counts as reached by ground distance alone.
    const Vec3 toGoal = Horizontal(goal - role.Position());
    // With the goal 10 ahead and a `stopDis` of 2, 8 are left to go. With the goal 1 ahead the
    // result is 1 backward, as the role already stands too near.
    const Vec3 left = toGoal - toGoal.Normalized() * stopDis;
    // Turns only when the way left points forward. A role that has to back off keeps facing the
    // goal instead of turning its back on it.
    if (base::Dot(left, role.Body().Forward()) > 0) role.LookAt(role.Position() + left);
    // Caps the move at `step` without overshooting: with 8 left and a step of 0.5 it moves 0.5,
    // with 0.3 left it moves 0.3.
    const Vec3 way = base::MoveTowards({}, left, step);
    role.Motion().PassOthers(); // or it may never get there
    role.Motion().Move(way);
    // `left` was measured before the move, so a step at least that long has arrived. Being held up
    // counts as the end too, or a caller would go on pushing against an obstacle.
    return step >= left.Length() || role.Motion().IsHeldUp(way);
}

} // namespace

// Without a target, or without its feet transform, the skill finishes before any clip or effect
// begins. Otherwise the position is stored, so the rush has a goal even if the target is lost
// later.
void SkillRush::Active() {
    Skill::Active();
    if (!currentTarget || !currentTarget->GetFeetTrans()) return SetFinished();
    targetPos = currentTarget->Position();
    PlayClip(*_role, _data->animationName);
    _role->LookAt(targetPos);
    effectid = _role->Body().BindEffect(_data->rushEffect, CHILD_EFFECT_POINT::TOP);
}

// The goal follows a living target. Once the target is dead or gone, the rush carries on to the
// last position stored.
void SkillRush::OnUpdate() {
    if (currentTarget && !currentTarget->IsDead()) targetPos = currentTarget->Position();
    if (Approach(*_role, targetPos, stopDis, DeltaTime() * _data->rushSpeed)) SetFinished();
}

// The id is replaced by -1 as it is passed on, so a second break does not end the same effect
// again.
void SkillRush::OnBreak() {
    Skill::OnBreak();
    EndEffect(std::exchange(effectid, -1));
}

namespace {

/// Its times are shares of the clip.
struct SkillRushAttackData : WithFields<LocalLogicData, HitSettings> {
    float harmTime = 0, harmRange = 0, harmAngle = 0;
    std::string rushAnimation;
    float startRushTime = 0, endRushTime = 0, rushLength = 0;
    int rushEffectPlay = 0; // a timeline
    int rushSoundPlay = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("harmTime", harmTime);
        v("harmRange", harmRange);
        v("harmAngle", harmAngle);
        v("rushAnimation", rushAnimation);
        v("startRushTime", startRushTime);
        v("endRushTime", endRushTime);
        v("rushLength", rushLength);
        v("rushEffectPlay", rushEffectPlay);
        v("rushSoundPlay", rushSoundPlay);
    }
};

/// Strikes on its way forward.
class SkillRushAttack : public WithRow<SkillRushAttackData, Skill> {
    // The direction is taken once, at the start. The strike hangs on `harmTime` alone, apart from
    // the start and end of the movement, so the data decides whether it lands during the rush.
    void Active() override {
        Skill::Active();
        _role->LookAt(Position() + currentTargetDirction);
        SpellStage cast =
            Cast(_data->rushAnimation).Moving(_data->rushLength, _data->startRushTime, _data->endRushTime);
        cast->lineAction = _data->rushEffectPlay;
        cast.At(_data->harmTime, &SkillRushAttack::Harm).Start();
    }
    void OnUpdate() override { UpdateAction(Spell(), true); }
    void Harm() {
        Battle::Harm(CreatSkillHarmInfo(*_data),
                     EnemiesAhead(_data->harmRange, _data->harmAngle, _role->Body().BodyHeight()));
    }
};

// `harmRange` does two jobs: it is the reach of the blow, and 0.8 of it decides how near the rush
// has to come.
struct SkillRushToTargetAttackData : WithFields<LocalLogicData, HitSettings> {
    float harmRange = 0, harmAngle = 0;
    std::string rushAnimation;
    float rushMaxLength = 0, rushSpeed = 0;
    int rushEffectPlay = 0, rushSoundPlay = 0;
    std::string attackAnimation;
    int attackEffect = 0, attackSound = 0, attackShake = 0;

    template<class V>
    void Fields(V& v) {
        WithFields::Fields(v);
        v("harmRange", harmRange);
        v("harmAngle", harmAngle);
        v("rushAnimation", rushAnimation);
        v("rushMaxLength", rushMaxLength);
        v("rushSpeed", rushSpeed);
        v("rushEffectPlay", rushEffectPlay);
        v("rushSoundPlay", rushSoundPlay);
        v("attackAnimation", attackAnimation);
        v("attackEffect", attackEffect);
        v("attackSound", attackSound);
        v("attackShake", attackShake);
    }
};

/// Rushes until its target is well within reach, then strikes.
class SkillRushToTargetAttack : public WithRow<SkillRushToTargetAttackData, Skill> {
    // These are values of the inherited `state`. StartAttack is the only method here that sets it,
    // so a rush relies on `state` being 0 when the skill begins.
    enum Step { Rushing, Attacking };

    void Active() override {
        Skill::Active();
        // The rush aims to stop inside the real range, which leaves some room if the target moves
        // before the blow. A `harmRange` of 5 gives a reach of 4.
        const float reach = _data->harmRange * 0.8f;
        // A target already within reach is attacked at once. Without a target the condition is
        // false, so the caster rushes straight ahead.
        currentTarget&& GroundGap(Position(), *currentTarget) <= reach ? StartAttack() : StartRush(reach);
        _role->LookAt(Position() + currentTargetDirction);
    }
    void OnUpdate() override {
        if (state == Rushing) {
            auto& rush = _role->GetAction<RoleActionRushToTarget>();
            rush.Update();
            // The test for Attacking below is not an else, so an attack begun here gets its first
            // update in the same frame.
            if (rush.IsFinished()) StartAttack();
        }
        if (state == Attacking) UpdateAction(Spell(), true);
    }

    // The rush action belongs to the role and OnUpdate fetches the same one again. Values from an
    // earlier rush may still be in it, so it is cleared before being filled, and filled before
    // Active.
    void StartRush(float reach) {
        auto& rush = _role->GetAction<RoleActionRushToTarget>();
        rush.ClearTempData();
        rush.rushSpeed = _data->rushSpeed;
        rush.maxRushLength = _data->rushMaxLength;
        // The direction may have any length, so it is normalized first: with a maximum of 6, a
        // direction of (0, 0, 3) puts the goal 6 ahead, not 18.
        rush.targetPos = Position() + currentTargetDirction.Normalized() * _data->rushMaxLength;
        // The distance counts from the target's centre, so its radius is added: a radius of 0.5
        // and a reach of 4 stop the rush at 4.5. With no target, it runs the whole length.
        rush.stopDis = currentTarget ? currentTarget->GetTargetRadius() + reach : 0;
        if (currentTarget) rush.SetTargetTrans(currentTarget->GetFeetTrans());
        rush.Active();
        PlayClip(*_role, _data->rushAnimation, _data->rushEffectPlay, _data->rushSoundPlay);
    }
    void StartAttack() {
        state = Attacking;
        SpellStage cast = Cast(_data->attackAnimation).AutoAll().OnFire(&SkillRushToTargetAttack::Harm);
        cast->SetEffect(_data->attackEffect, _data->attackSound, _data->attackShake, 0);
        cast.Start();
    }
    // Uses the full `harmRange`, not the shortened reach that ended the rush. Enemies are looked
    // up when the blow fires, so a target that has left the sector by then is missed.
    void Harm() {
        Battle::Harm(CreatSkillHarmInfo(*_data),
                     EnemiesAhead(_data->harmRange, _data->harmAngle, _role->Body().BodyHeight()));
    }
};

// A `hurt` of 0 makes a charge that collides without harming. `chargeDisdent` is a whole number
// and is converted to float before use.
struct SkillStrongCollisionData : LocalLogicData {
    std::string aniName, aniStrong, aniAttack; // the warning, the charge, the collision
    int warningEffectId = 0;
    float warningTime = 0;
    int chargeEffectId = 0, collisionEffectId = 0;
    int chargeDisdent = 0; // its length; the player has to be within that
    float chargeSpeed = 0, hurt = 0, hitDis = 0;

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("aniName", aniName);
        v("aniStrong", aniStrong);
        v("aniAttack", aniAttack);
        v("warningEffectId", warningEffectId);
        v("warningTime", warningTime);
        v("chargeEffectId", chargeEffectId);
        v("collisionEffectId", collisionEffectId);
        v("chargeDisdent", chargeDisdent);
        v("chargeSpeed", chargeSpeed);
        v("hurt", hurt);
        v("hitDis", hitDis);
    }
};

/// A boss warns, then charges straight through where the main player stood. A collision hurts a moment later, even if
/// the skill is broken meanwhile.
class SkillStrongCollision : public WithRow<SkillStrongCollisionData, Skill> {
    // `StopDis` is both how far short of its goal the charge ends and how near the player must be
    // for a collision.
    static constexpr float StopDis = 2, HurtDelay = 0.5f;
    // The steps run in this order. Active does not set `state`, so it relies on it being 0,
    // Warning, at the start.
    enum Step { Warning, Charging, Colliding };

    void Active() override {
        Skill::Active();
        RaiseStates({RoleStateValue::BaTi});
        const auto length = static_cast<float>(_data->chargeDisdent);
        // The main player is the target, whatever `currentTarget` holds.
        _target = Man::Roles()->Current();
        if (!_target || base::Distance(_target->Position(), Position()) > length) return SetFinished();
        _role->LookAt(_target->Position());
        // Forward() is read after LookAt, so the line runs through the player. With a length of 10
        // and the player 4 away, it ends 6 behind them. This goal stands until the search answers.
        _targetPos = Position() + Forward() * length;
        timeCount = 0;
        SpellStage warning = Cast(_data->aniName).AutoFire();
        warning->effectPlayID = _data->warningEffectId;
        warning.Start();
        // Cancels a search still under way when the skill ends, so that its answer does not reach
        // a skill that is over.
        AtEnd([this] { search_.Cancel(); });
        search_.Find(Position(), _targetPos, Bind(&SkillStrongCollision::OnFinishPath));
    }
    // A path of one point or none leads nowhere, so the skill ends. Otherwise only the last point
    // is used: the charge still runs straight, and the search merely settles where it stops.
    void OnFinishPath(const PathSearch::Points& points) {
        if (points.size() <= 1) return SetFinished();
        _targetPos = points.back();
    }
    // The search goes first because its answer may finish the skill through OnFinishPath; the
    // check after it keeps the rest from running then.
    void OnUpdate() override {
        search_.Update();
        if (Finished()) return;
        Spell().Update();
        timeCount += engine::Time::Delta();
        // The charge starts once the time has passed `warningTime`, and it makes its first move in
        // this same frame, as the next test is a separate if.
        if (state == Warning && timeCount > _data->warningTime) {
            state = Charging;
            PlayClip(*_role, _data->aniStrong, _data->chargeEffectId);
        }
        if (state == Charging)
            Charge();
        else if (state == Colliding && _role->Animation().HasEnded())
            SetFinished();
    }
    void OnBreak() override {
        Skill::OnBreak();
        Spell().DeActive();
    }

    // The collision is measured after the move, from the new position. Reaching the goal without
    // touching the player also plays the collision clip, but brings no hurt. At a distance of 1.5
    // the player is hit, at exactly 2 not.
    void Charge() {
        if (!_target) return SetFinished();
        const bool isThere = Approach(*_role, _targetPos, StopDis, DeltaTime() * _data->chargeSpeed);
        const bool collides = base::Distance(_target->Position(), Position()) < StopDis;
        if (!isThere && !collides) return;
        state = Colliding;
        PlayClip(*_role, _data->aniAttack, _data->collisionEffectId);
        if (collides) Later(HurtDelay, [this] { DoHurt(); });
    }
    void DoHurt() {
        if (_data->hurt == 0) return;
        const HarmInfo::Ptr info = _role->CreatHarmInfo();
        info->harmType = HarmType::Pure;
        info->harm = _data->hurt;
        info->hitDis = _data->hitDis;
        info->hitType = HitType::Hit_Fly;
        // Taken when the hurt lands, `HurtDelay` after the collision, so it is where the boss
        // stands by then.
        info->harmSourcePoint = Position();
        Battle::Harm(info, {_target});
    }

    base::Ref<Role> _target;
    Vec3 _targetPos;
    float timeCount = 0;
    PathSearch search_;
};

struct SkillNormalRollData : LocalLogicData {
    std::string animationName;
    int timeEventID = 0, effectPlayID = 0, soundPlayID = 0, shakePlayID = 0;
    float rollLengthScale = 0; // of what the clip does

    template<class V>
    void Fields(V& v) {
        LocalLogicData::Fields(v);
        v("animationName", animationName);
        v("timeEventID", timeEventID);
        v("effectPlayID", effectPlayID);
        v("soundPlayID", soundPlayID);
        v("shakePlayID", shakePlayID);
        v("rollLengthScale", rollLengthScale);
    }
};

// It sets no speed or goal of its own: the movement comes from the clip, and the roll harms
// nobody.
class SkillNormalRoll : public WithRow<SkillNormalRollData, Skill> {
    void Active() override {
        Skill::Active();
        SpellStage roll = Cast(_data->animationName).AutoBack();
        // The time event goes last here, although it comes first among the row's fields.
        roll->SetEffect(_data->effectPlayID, _data->soundPlayID, _data->shakePlayID, _data->timeEventID);
        // A clip that moves 4 forward carries the caster 2 at a scale of 0.5, and a scale of 0
        // keeps it in place.
        roll->aniMotionScale = _data->rollLengthScale;
        roll.Start();
        _role->LookAt(Position() + currentTargetDirction);
    }
    void OnUpdate() override { UpdateAction(Spell(), true); }
};

} // namespace

// SkillRush is declared in its header; the other four exist only in this source file, so this
// function is what makes them available to the rest of the program.
void RegisterRushSkills() {
    RegisterSkill<SkillRush>("SkillRush");
    RegisterSkill<SkillRushAttack>("SkillRushAttack");
    RegisterSkill<SkillRushToTargetAttack>("SkillRushToTargetAttack");
    RegisterSkill<SkillStrongCollision>("SkillStrongCollision");
    RegisterSkill<SkillNormalRoll>("SkillNormalRoll");
}
