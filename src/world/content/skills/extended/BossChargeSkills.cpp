// How the lord of death crosses the arena.

#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/magic/areas/MagicLine.h"
#include "world/motion/RoleActionPushes.h"
#include "world/motion/RoleActionWalks.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/SkillLogicBasePro.h"

using base::At;
using base::Vec3;

namespace {

/// Sets up a run to a point.
void RunTo(RoleActionPathMove& run, const Role& role, Float3 point, std::string_view clip, float turnSpeed, float speed,
           bool fitsPace) {
    // The role's own mode decides the fourth argument of SetData: false when moveMod is 1, true
    // for any other value.
    constexpr int MovedByCode = 1;
    run.SetData(clip, turnSpeed, speed, role.Data().ModeData.moveMod != MovedByCode, true, fitsPace);
    // The run is only prepared here. The callers still have to set OnFinish and then start it with
    // ActiveAction.
    run.SetTarget(Vec3(point));
    run.endsAnywhere = true; // or he might run for ever, beyond harm
}

struct SkillSWLZTiaoYueData : SkillLogicBaseData {
    int TouchGroundEffect = 0;
    float jumpHeight = 0;
    int shakeID = 0, warningEffectID = 0, areaID = 0, buffID = 0;

    std::vector<std::string_view> MayBeShort() const override { return AllButClips(); }

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("TouchGroundEffect", TouchGroundEffect);
        v("jumpHeight", jumpHeight);
        v("shakeID", shakeID);
        v("warningEffectID", warningEffectID);
        v("areaID", areaID);
        v("buffID", buffID);
    }
};

/// Leaps onto its target, and leaves an area there that weakens the enemies in it.
class SkillSWLZTiaoYue final : public WithRow<SkillSWLZTiaoYueData, SkillLogicBasePro> {
    void Active() override {
        SkillLogicBasePro::Active();
        NextStage(0).Then(&SkillSWLZTiaoYue::StartJump).Start();
    }

    // Follows the wind-up of stage 0. The landing point is fixed here, from where the target
    // stands at take-off, and serves the warning, the landing effect and the area alike; it isn't
    // moved when the target walks on.
    void StartJump() {
        constexpr float Gravity = 15, UsualLength = 10;
        auto& jump = SetNextAction<RoleActionJumpToPoint>(true);
        // Entry 0 is the wind-up's, so the leap takes 1 to 4, and only from a list of exactly
        // five. With any other number no clips are set on the jump here.
        if (const auto& clips = _data->animationName; clips.size() == 5)
            jump.SetAnimation(clips[1], clips[2], clips[3], clips[4]);
        jump.airDamp = 0;
        jump.gravity = Gravity;
        jump.SetStartEffect(At(_data->effectPlay, 1), At(_data->soundPlay, 1), At(_data->timeEventID, 1));
        // Without a target it leaps 10 straight ahead.
        _JumpPoint = currentTarget ? currentTarget->Position() : Position() + Forward() * UsualLength;
        jump.SetTargetPoint(_JumpPoint, _data->jumpHeight);
        jump.rotateToTarget = true;
        // Set before ActiveAction starts the leap, since the harm, the shake and the area all hang
        // on this call.
        jump.OnTouchGround = Bind(&SkillSWLZTiaoYue::JumpTouchGround);
        ShowEffect(_data->warningEffectID, _JumpPoint);
        ActiveAction();
    }

    void JumpTouchGround() {
        ShowEffect(_data->TouchGroundEffect, _JumpPoint);
        // The harm is measured from where the caster really stands, while the effect and the area
        // use the point it aimed at.
        Battle::Harm(CreatSkillHarmInfo(0), EnemiesAround(Position(), AttackRange(0)));
        Battle::StartShake(_role.Get(), _data->shakeID);
        PlaceBuffArea(*_role, _data->areaID, _JumpPoint, CheckTargetType::Enemy, {CreatBuffInfo(_data->buffID)});
    }

    Vec3 _JumpPoint;
};

struct SkillSWLZRushTargetData : SkillLogicBaseData {
    float rushSpeed = 0, rotateTargetSpeed = 0, rushMaxTime = 0; // the clip gives the speed

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("rushSpeed", rushSpeed);
        v("rotateTargetSpeed", rotateTargetSpeed);
        v("rushMaxTime", rushMaxTime);
    }
};

/// Charges its target, harming all in the way. It strikes when it gets there, and else slows to a stop.
class SkillSWLZRushTarget : public WithRow<SkillSWLZRushTargetData, SkillLogicBasePro> {
protected:
    // The numbers go to NextStage and LastStage. The last three are also written to state, by
    // which OnLoseTarget tells a charge from the rest.
    enum Phase { WindUp, Charge, Strike, SlowDown }; // the stages of the row

    void Active() final {
        SkillLogicBasePro::Active();
        // Without a target it leaves by Stop, before anything is focused or started.
        if (!currentTarget) return Stop();
        FocusTarget(currentTarget.Get(), 0);
        Approach();
    }

    // The step that a derived skill can change, as Active is final. A replacement has to lead to
    // WindingUp in the end, for that is what ties StartRush to the clip.
    virtual void Approach() { WindingUp().Start(); }
    // Hands the stage back before it is started, so that a caller can still change it. Starting it
    // is the caller's duty.
    SpellStage WindingUp() {
        return NextStage(WindUp).Turning(*_data).AtTarget(0).Then(&SkillSWLZRushTarget::StartRush);
    }

private:
    // The charge can end in two ways. Its clip runs out, rushMaxTime passes or the target is lost:
    // all three lead to SlownDownStop. Or it touches the target, which leads to the strike.
    void StartRush() {
        state = Charge;
        SpellStage charge = NextStage(Charge).AtTarget(0).Then(&SkillSWLZRushTarget::SlownDownStop);
        charge->AddEventUseRealTime(_data->rushMaxTime, Bind(&SkillSWLZRushTarget::SlownDownStop));
        charge->SetRotate(ROTATE_FOLLOW_TYPE::FOLLOW_TARGET, ROTATE_TYPE::BY_SPEED, 0, 0, _data->rotateTargetSpeed);
        const float radius = _role->GetTargetRadius();
        charge->SetCheck(CheckTargetType::Enemy, radius, radius, true, false, true,
                         Bind(&SkillSWLZRushTarget::OnHitTarget));
        charge->HitContinueMove = false;
        charge.Start();
    }

    void SlownDownStop() {
        // Leaves Charge, so that a target lost from now on doesn't start the slowing down a second
        // time.
        state = SlowDown;
        LastStage(SlowDown).AutoBack()->frozenXMove = false;
        ActiveAction();
    }

    void OnHitTarget(const TargetList& targets) {
        // Asked before the harm, which may kill the target and so change currentTarget. Owners are
        // compared, because the thing touched need not be the very one that is focused.
        const bool isThere = currentTarget && std::ranges::any_of(targets, [this](const auto& touched) {
                                 return touched && touched->Owner() == currentTarget->Owner();
                             });
        Battle::Harm(CreatSkillHarmInfo(0), targets);
        // Others in the way are harmed and the charge goes on. The test of enable comes after the
        // harm, since its consequences may have ended the skill.
        if (!isThere || !enable) return;
        state = Strike;
        // The strike has harm entry 1 and sector 1 of its own; entry 0 was for those touched on
        // the way.
        LastStage(Strike)
            .AutoFire()
            .AutoBack()
            .OnFire([this] { Battle::Harm(CreatSkillHarmInfo(1), EnemiesInSector(1)); })
            .Start();
    }

    // A charge slows down at once. In any other state there is no rush to brake, so the action
    // under way is made the last one, and after a wind-up no charge follows.
    void OnLoseTarget() final { state == Charge ? SlownDownStop() : SetCurrentActionAsLast(true); }
};

struct SkillSWLZRunThenRushData : SkillSWLZRushTargetData {
    std::string runAni;
    float runSpeed = 0;
    Float3 targetPos;

    template<class V>
    void Fields(V& v) {
        SkillSWLZRushTargetData::Fields(v);
        v("runAni", runAni);
        v("runSpeed", runSpeed);
        v("targetPos", targetPos);
    }
};

/// Charges from a point of the map, to which it runs first.
class SkillSWLZRunThenRush final : public WithRow<SkillSWLZRunThenRushData, SkillSWLZRushTarget> {
    // Puts a run in front of the wind-up. Only OnFinish leads on from it, so it is set before
    // ActiveAction.
    void Approach() override {
        constexpr float TurnSpeed = 1500;
        auto& run = SetNextAction<RoleActionPathMove>(false);
        RunTo(run, *_role, _data->targetPos, _data->runAni, TurnSpeed, _data->runSpeed, false);
        run.OnFinish = Bind(&SkillSWLZRunThenRush::StartPrepare);
        ActiveAction();
    }

    void StartPrepare() {
        constexpr float TurnSpeed = 500;
        // Gives the wind-up a turning of its own in place of the one that WindingUp has set,
        // before the stage starts.
        WindingUp()->SetRotate(ROTATE_FOLLOW_TYPE::START_ROTATE, ROTATE_TYPE::BY_SPEED, 0, 1, TurnSpeed);
        ActiveAction();
    }
};

struct SkillSWLZHeiAnZhuanHuaData : SkillLogicBaseData {
    float stayTime = 0; // 0 or less leaves the end to the clip
    Float3 stayPoint;
    float runSpeed = 0;
    int line = 0, overEffect = 0, connectRoleID = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("stayTime", stayTime);
        v("stayPoint", stayPoint);
        v("runSpeed", runSpeed);
        v("line", line);
        v("overEffect", overEffect);
        v("connectRoleID", connectRoleID);
    }
};

/// Runs to a point and channels there, beyond harm, with a line to another role.
class SkillSWLZHeiAnZhuanHua final : public WithRow<SkillSWLZHeiAnZhuanHuaData, SkillLogicBasePro> {
    void Active() override {
        constexpr float TurnSpeed = 1000;
        SkillLogicBasePro::Active();
        auto& run = SetNextAction<RoleActionPathMove>(false);
        RunTo(run, *_role, _data->stayPoint, _role->Data().ModeData.runAni, TurnSpeed, _data->runSpeed, true);
        run.OnFinish = Bind(&SkillSWLZHeiAnZhuanHua::StartStayState);
        ActiveAction();
        RaiseStates({RoleStateValue::BaTi, RoleStateValue::Invincible});
        // Looked up anew for each use. It may find nobody, so StartStayState tests it before tying
        // the far end of the line.
        connected_ = Man::Roles()->FindRoleByStaticID(_data->connectRoleID);
        FocusTarget(connected_.Get(), 0);
        // The effect belongs to the end of the use and not to the channel, so it also shows when
        // the use ends during the run. The caster may be gone by then, hence the test.
        AtEnd(Bind([this] {
            if (_role) ShowEffect(_data->overEffect, Position());
        }));
    }

    void StartStayState() {
        SpellStage channel = OnlyStage();
        channel->SetITargetable(connected_, {}, 0);
        if (_data->stayTime > 0) channel->AddEventUseRealTime(_data->stayTime, Bind([this] { isFinished = true; }));
        line = CreatMagicObject(_data->line, CentreOf(*_role), {});
        // Holds a reference of its own, as the member may have changed by the end. The test covers
        // a line that is already gone.
        AtEnd([drawn = line] {
            if (drawn) drawn->Die();
        });
        // Only a MagicLine has ends to tie to the two roles. Any other kind of object is left as
        // it was made.
        if (auto* drawn = dynamic_cast<MagicLine*>(line.Get())) {
            drawn->startTrans = _role->GetTargetTrans();
            if (connected_) drawn->endTrans = connected_->GetTargetTrans();
        }
        channel.Start();
    }

    // Cuts the line but not the channel: isFinished isn't touched, so the caster stays until the
    // time or the clip ends the use. If the other role is lost during the run, the empty
    // connected_ keeps StartStayState from reaching for it.
    void OnLoseTarget() override {
        connected_ = nullptr;
        DestroyMagicObject(line, true);
    }

    base::Ref<ITargetable> connected_;
    base::Ref<MagicObject> line;
};

} // namespace

// The string, not the class, is the name under which a skill is registered, so a renamed class has
// to keep its string.
void RegisterBossChargeSkills() {
    RegisterSkill<SkillSWLZTiaoYue>("SkillSWLZTiaoYue");
    RegisterSkill<SkillSWLZRushTarget>("SkillSWLZRushTarget");
    RegisterSkill<SkillSWLZRunThenRush>("SkillSWLZRunThenRush");
    RegisterSkill<SkillSWLZHeiAnZhuanHua>("SkillSWLZHeiAnZhuanHua");
}
