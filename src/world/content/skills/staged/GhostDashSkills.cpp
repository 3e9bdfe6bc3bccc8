// Dashes through the target and back, while blades pierce all around the far end.

#include "base/Random.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "media/effects/EffectManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "world/battle/RoleBattle.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/RoleAttribute.h"

using base::Vec3;

namespace {

// The caster dashes out past its target and back a set number of times, while hits fall at the far
// end on a timer of their own. Active fixes the start and the far end once. Each pass then leads
// from Passing to Pausing, and TurnRound starts the next, until RushFinish sets Done. The fire of
// a pass calls CreateEffect, which adds hits to a number that CountHarm works off one by one. The
// derived skills replace or extend these steps: how a pass is checked, what its fire and its hits
// do, and how long the use is held open.
struct SkillGuiYingDaJiData : SkillLogicBaseData {
    std::string startAction, rushAction;
    int rushLineAction = 0;
    std::string backAction;
    int backLineAction = 0;
    float rushEffectTime = 0, backEffectTime = 0; // the fire of a pass
    float startRushTime = 0, endRushTime = 0, startBackTime = 0, endBackTime = 0;
    float minLength = 0, maxLength = 0; // it looks for a target as far as the second
    float rushLength = 0;               // beyond the target
    float stopTime = 0;                 // between two passes
    // With 3 the caster goes out, back and out, and so ends at the far side. The number is tested
    // after a pass, so even 0 makes one.
    int rushTimes = 0;                  // out and back count alike
    float effectLifeTime = 0;           // over which the hits of a pass are spread
    int harmTimes = 0;
    float radius = 0;
    bool isCureSelf = false;
    int endbuffID = 0, ghostEffectID = 0, chuanciEffectID = 0;
    float cameraSpeed = 0;

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("startAction", startAction);
        v("rushAction", rushAction);
        v("rushLineAction", rushLineAction);
        v("backAction", backAction);
        v("backLineAction", backLineAction);
        v("rushEffectTime", rushEffectTime);
        v("backEffectTime", backEffectTime);
        v("startRushTime", startRushTime);
        v("endRushTime", endRushTime);
        v("startBackTime", startBackTime);
        v("endBackTime", endBackTime);
        v("minLength", minLength);
        v("maxLength", maxLength);
        v("rushLength", rushLength);
        v("stopTime", stopTime);
        v("rushTimes", rushTimes);
        v("effectLifeTime", effectLifeTime);
        v("harmTimes", harmTimes);
        v("radius", radius);
        v("isCureSelf", isCureSelf);
        v("endbuffID", endbuffID);
        v("ghostEffectID", ghostEffectID);
        v("chuanciEffectID", chuanciEffectID);
        v("cameraSpeed", cameraSpeed);
    }
};

class SkillGuiYingDaJi : public WithRow<SkillGuiYingDaJiData, StagedSkill> {
protected:
    void Active() override {
        StagedSkill::Active();
        // Forgotten for each use, since the first return measures it anew.
        mBackLength.reset();
        mRushCount = mTotalHarmCount = 0;
        mChuanciEffectid = EffectManager::INVALID;
        mStartPos = Position();
        // The direction given with the target goes first, and currentTargetDirction fills in for a
        // zero one. Without a target the caster's own forward counts.
        const Vec3 toTarget = mTargetDirection == Vec3::Zero ? currentTargetDirction : mTargetDirection;
        const Vec3 direction = currentTarget ? toTarget.Normalized() : Forward();
        const float radius = _role->GetTargetRadius();
        // Way is the distance to the target plus rushLength: 6 and 4 make 10. If the sweep finds a
        // wall at 7, the far end is at 7. Blades, hits and buffs keep to this place, wherever the
        // caster itself comes to a stop.
        mEndPos =
            mStartPos + direction * SweepToWall(*_role, mStartPos, radius, direction, radius + Way()).value_or(Way());
        // Has to follow mEndPos, from which it takes the direction for all later turns.
        RushStart();
        RaiseStates({RoleStateValue::Invincible, RoleStateValue::BaTi, RoleStateValue::Not_Targetable});
    }

    void OnUpdate() override {
        if (state == Done) {
            // RushFinish leaves spellFinished alone, and the next line sets it, so IsBack is asked
            // here once at most.
            if (!spellFinished) isFree = Spell().IsBack();
            spellFinished = true;
            return;
        }
        // Stands before the test of the state, so hits also fall during the pauses. In Done it
        // isn't reached, and hits that are still due then lapse.
        CountHarm();
        // A hit may end the use, and then no pass may be stepped or begun.
        if (!enable) return;
        if (state == Pausing) {
            if ((mStopTime += DeltaTime()) >= _data->stopTime) TurnRound();
        } else if (StepCast()) {
            if (++mRushCount >= _data->rushTimes) return RushFinish();
            state = Pausing;
            mStopTime = 0;
        }
    }

    virtual void RushStart() {
        // If the far end is at the start, or straight above or below it, there is no direction to
        // face, and the caster's own is taken.
        mForward = Horizontal(mEndPos - mStartPos) == Vec3::Zero ? Forward() : (mEndPos - mStartPos).Normalized();
        TakeCamera();
        StartPass(SetRushAction());
    }

    virtual void RushFinish() {
        EndEffect(mChuanciEffectid);
        // This goes to those who are at the far end now, whether or not they were hit before.
        AddBuff(_data->endbuffID, EnemiesAtTheEnd());
        state = Done;
    }

    virtual SpellStage SetRushAction() {
        // Only the first pass turns to the target. Before later ones TurnRound has set the
        // direction already.
        SpellStage pass = mRushCount == 0 ? TurningStage() : Cast({});
        if (mRushCount == 0) pass->SetITargetable(currentTarget, mTargetDirection, BaseData().spellDistance);
        Fill(pass, _data->rushAction, _data->rushLineAction, true);
        return pass.FireAt(_data->rushEffectTime).Moving(Way(), _data->startRushTime, _data->endRushTime);
    }

    virtual void CreateEffect() {
        EndEffect(mChuanciEffectid);
        mChuanciEffectid = FadeAtEnd(ShowEffect(_data->chuanciEffectID, mEndPos));
        // Added and not set, so hits left over from the pass before aren't lost: 1 still due and 4
        // new ones make 5.
        mTotalHarmCount += _data->harmTimes;
    }

    virtual void HarmHandle() {
        constexpr float CureShare = 0.05f; // of the attack
        Pierce();
        // Each hit heals, even one that strikes nobody: an attack of 2000 gives 100.
        if (_data->isCureSelf) CureSelf(CureShare * _role->Attribute().GetAttrByIndex(EnumComAttr_ATTACK));
    }

    void Pierce() const { Battle::Harm(CreatSkillHarmInfo(0), EnemiesAtTheEnd()); }
    TargetList EnemiesAtTheEnd() const { return EnemiesAround(mEndPos, _data->radius, UsualBand); }

    Vec3 mEndPos;

private:
    enum { Passing, Pausing, Done };

    ITargetable* FindTarget(Vec3 direction) override {
        return ClosestEnemy(_data->maxLength, direction, {60, 180, 360});
    }

    void SetTarget(ITargetable* target, Vec3 targetDirection) override {
        StagedSkill::SetTarget(target, targetDirection);
        mTargetDirection = targetDirection;
        // Without a target the distance is 0, and Way is rushLength alone.
        mTargetDistance = target ? base::Distance(target->Position(), Position()) : 0;
    }

    // The camera may have been given back already by OnAnimationSpellEnd. The flag in
    // RestoreCamera makes the second call do nothing.
    void TidyUp() override { RestoreCamera(); }

    void OnAnimationSpellEnd() override {
        StagedSkill::OnAnimationSpellEnd();
        RestoreCamera();
        if (state != Done) Break(); // the bonds alone would hold the caster
    }

    /// Takes the player's camera. What a level lets him look at stays in view.
    void TakeCamera() {
        using enum Engine::Camera::CAMERA_STATE;
        // For any role but the main player, or without a camera, this is null. holdsCamera_ then
        // stays false, and RestoreCamera has nothing to do.
        const auto* camera = Battle::IsMainPlayer(_role.Get()) ? CamerasManager::Current() : nullptr;
        if (!camera) return;
        holdsCamera_ = true;
        // In these three cases the camera keeps what it looks at, and only the zoom is added.
        if (!camera->IsFrozen() && !camera->IsInState(LOOK_TARGET) && !camera->IsInState(FOLLOW_TWO))
            Battle::SetCameraFollow(_role.Get());
        zoom_ = Battle::StartZoom(_role.Get(), -10, 0.2f, engine::EaseType::easeOutCubic);
    }
    /// Once, and only from itself: a level may have taken it since, or on the way.
    void RestoreCamera() {
        auto* camera = std::exchange(holdsCamera_, false) ? CamerasManager::Current() : nullptr;
        if (!camera) return;
        camera->Zoom().End(zoom_);
        // Any other state means that the camera is following something else by now or was never
        // set on the caster, so only the zoom is ended.
        if (camera->IsInState(Engine::Camera::CAMERA_STATE::FOLLOW_ONE)) camera->GiveBack();
    }

    float Way() const { return mTargetDistance + _data->rushLength; }

    void Fill(SpellStage& pass, const std::string& clip, int lineAction, bool checkOnce) {
        pass->animationName = clip;
        pass->effectPlayID = _data->ghostEffectID;
        pass->lineAction = lineAction;
        pass->SetCheck(CheckTargetType::None, _role->GetTargetRadius(), _role->GetTargetRadius(), true, false,
                       checkOnce, {});
        // A pointer to a virtual method calls the override. That is how the CreateEffect of
        // SkillGuiYingDaJiR2 runs on the fire of each pass, out and back.
        pass.AutoBack().AutoFire().OnFire(&SkillGuiYingDaJi::CreateEffect);
    }

    SpellStage SetBackAction() {
        // Measured from where the first pass really ended and then kept. If that was 5 away from
        // the start although Way is 10, each return moves 5.
        if (!mBackLength) mBackLength = base::Distance(Position(), mStartPos);
        SpellStage pass = Cast({});
        Fill(pass, _data->backAction, _data->backLineAction, false);
        return pass.FireAt(_data->backEffectTime).Moving(*mBackLength, _data->startBackTime, _data->endBackTime);
    }

    void StartPass(SpellStage pass) {
        state = Passing;
        // Only the time since the last hit starts anew. The hits still due stay in
        // mTotalHarmCount.
        mPerTimeCount = 0;
        pass.Start();
    }

    void TurnRound() {
        // mRushCount holds the finished passes: after 1 comes a return, after 2 the next way out.
        const bool isOutward = mRushCount % 2 == 0;
        EndEffect(mChuanciEffectid);
        // Along mForward and not towards the target, so the passes keep their line wherever the
        // target goes. The turn has to come before the pass starts to move.
        _role->LookAt(Position() + (isOutward ? mForward : -mForward));
        StartPass(isOutward ? SetRushAction() : SetBackAction());
    }

    void CountHarm() {
        // This also guards the division below: the number grows only by harmTimes, so above 0 it
        // shows that harmTimes is above 0 too.
        if (mTotalHarmCount <= 0) return;
        // An effectLifeTime of 1.2 with 4 hits gives one every 0.3 seconds.
        const float interval = _data->effectLifeTime / static_cast<float>(_data->harmTimes);
        if ((mPerTimeCount += DeltaTime()) < interval) return;
        // The rest stays in the count, so a late hit doesn't delay the next. A long update still
        // brings one hit only.
        mPerTimeCount -= interval;
        --mTotalHarmCount;
        HarmHandle();
    }

    Vec3 mTargetDirection, mStartPos, mForward;
    float mTargetDistance = 0, mStopTime = 0, mPerTimeCount = 0;
    std::optional<float> mBackLength;        // as it was at the first return
    int mRushCount = 0, mTotalHarmCount = 0; // passes that are done, hits that are due
    int mChuanciEffectid = EffectManager::INVALID;
    bool holdsCamera_ = false;
    int zoom_ = 0;
};

struct BindingData : SkillGuiYingDaJiData {
    int jinguEffectID = 0;
    float jinguTime = 0;

    // Passes through the fields of the plain dash first, so a row of this kind holds all of them
    // and these two.
    template<class V>
    void Fields(V& v) {
        SkillGuiYingDaJiData::Fields(v);
        v("jinguEffectID", jinguEffectID);
        v("jinguTime", jinguTime);
    }
};

/// With bonds at the far end. The use lasts as long as they do, and the caster stays invincible.
class BindingDash : public WithRow<BindingData, SkillGuiYingDaJi> {
    void Active() override {
        // The base comes first because it works out mEndPos, where the bonds are shown.
        SkillGuiYingDaJi::Active();
        animationOverEnd = false;
        mJinGuTime = 0;
        mJinGuEffectid = FadeAtEnd(ShowEffect(_data->jinguEffectID, mEndPos));
    }

    void OnUpdate() override {
        // The exchange leaves INVALID behind, so the effect is ended once by its handle and the
        // test below no longer finds it.
        if ((mJinGuTime += DeltaTime()) >= _data->jinguTime)
            EndEffect(std::exchange(mJinGuEffectid, EffectManager::INVALID));
        // Two things must be over: the dash, which sets spellFinished, and the bonds. With bonds
        // of 5 seconds and a dash of 3, the use goes on for the 2 seconds between.
        if (spellFinished && !NodeOfEffect(mJinGuEffectid)) isFinished = true;
        SkillGuiYingDaJi::OnUpdate();
    }

    int mJinGuEffectid = EffectManager::INVALID;
    float mJinGuTime = 0;
};

struct SkillGuiYingDaJiJinGuData : BindingData {};

/// Only invisible walls stop its outward passes, and its hits heal nobody.
class SkillGuiYingDaJiJinGu final : public WithRow<SkillGuiYingDaJiJinGuData, BindingDash> {
    void RushStart() override {
        constexpr int DashingLayer = 18;
        SkillGuiYingDaJi::RushStart();
        _role->Body().ChangeLayTemp(DashingLayer);
        isOnLayer_ = true;
        // RushFinish isn't reached if the use is broken off during a pass. This brings the caster
        // back to its layer in that case.
        AtEnd(Bind([this] { LeaveLayer(); }));
    }

    void RushFinish() override {
        SkillGuiYingDaJi::RushFinish();
        // The passes are over here, but the bonds can hold the use open for longer. The layer
        // doesn't wait for them.
        LeaveLayer();
    }

    void LeaveLayer() {
        // Called by RushFinish and once more at the end of the use. The flag lets only the first
        // call through, so the layer isn't restored twice.
        if (!std::exchange(isOnLayer_, false)) return;
        _role->Body().RecoverLayer();
        Spell().Check().ClearLayer(); // other skills of the role share it
        _role->Motion().PassOthers(); // he may stand in one whom he hasn't met there
    }

    // RushStart and TurnRound both get their outward passes from here, so the layer is set for
    // each of them. SetBackAction doesn't come through here.
    SpellStage SetRushAction() override {
        const SpellStage pass = SkillGuiYingDaJi::SetRushAction();
        pass->Check().SetCheckLayer(engine::LayerMask({engine::Layer::InvisibleWall}));
        return pass;
    }

    void HarmHandle() override { Pierce(); }

    bool isOnLayer_ = false;
};

struct SkillGuiYingDaJiR2Data : BindingData {
    int buffID = 0;

    template<class V>
    void Fields(V& v) {
        BindingData::Fields(v);
        v("buffID", buffID);
    }
};

/// Each pass begins a buff anew on those at the far end.
class SkillGuiYingDaJiR2 final : public WithRow<SkillGuiYingDaJiR2Data, BindingDash> {
    // Runs when a pass fires, so the buff is in place before the hits that this pass adds.
    void CreateEffect() override {
        SkillGuiYingDaJi::CreateEffect();
        for (const auto& enemy : EnemiesAtTheEnd()) {
            const Role* role = enemy ? enemy->OwnerRole() : nullptr;
            // An entry may be empty or belong to no role, and the dead get no buff.
            if (!role || role->IsDead()) continue;
            // The old buff can only be removed where the role has a RoleBuff, but the new one is
            // given in either case.
            if (auto* buffs = role->Ele<RoleBuff>()) buffs->RemoveBuff(_data->buffID);
            AddBuff(_data->buffID, {enemy});
        }
    }
};

struct SkillGuiYingDaJiLieYanData : SkillGuiYingDaJiData {
    float explodeRadius = 0;
    int explodeEffectID = 0;
    float delayTime = 0;

    template<class V>
    void Fields(V& v) {
        SkillGuiYingDaJiData::Fields(v);
        v("explodeRadius", explodeRadius);
        v("explodeEffectID", explodeEffectID);
        v("delayTime", delayTime);
    }
};

/// Whom it kills bursts, with the second hit of the row.
class SkillGuiYingDaJiLieYan final : public WithRow<SkillGuiYingDaJiLieYanData, SkillGuiYingDaJi> {
    void Active() override {
        SkillGuiYingDaJi::Active();
        const GlobleMessage::MessageHandle onDeath = Bind(&SkillGuiYingDaJiLieYan::OnRoleDie);
        Man::Message().Register(GlobleMSGType::RoleDie, onDeath);
        // Remove gets the same handle as Register. Without it the handler would go on answering
        // deaths after the use.
        AtEnd([onDeath] { Man::Message().Remove(GlobleMSGType::RoleDie, onDeath); });
    }

    void OnRoleDie(const base::ObjectRef& /*sender*/, MSGArgs& args) {
        const auto* death = dynamic_cast<const ArgsRole*>(&args);
        const base::Ref<Role> dead = death ? death->SourceRole() : nullptr;
        RoleBattle* battle = dead ? dead->Ele<RoleBattle>() : nullptr;
        // The message comes for any death, so this keeps those whose last harm came from this
        // skill. The caster's own death is left out.
        if (!battle || battle->LastHarmSkillID() != id || dead == _role) return;
        // Copied now, because the burst may come after a delay, when the dead role may no longer
        // exist.
        const Vec3 centre = dead->Position();
        ShowEffect(_data->explodeEffectID, centre,
                   dead->RotationEuler() + Vec3{0, base::Random::Range(0.0f, 360.0f), 0});
        dead->Behavior().Stop(false);
        // Stop may have emptied the reference. The battle pointer belongs to that role, so it is
        // used only if the role is still there.
        if (dead) {
            DieInfo info; // nothing of him is left
            info.killer = battle->LastHarmSource();
            battle->Die(info);
        }
        const auto burst = [this, centre] {
            Battle::Harm(CreatSkillHarmInfo(1), EnemiesAround(centre, _data->explodeRadius, UsualBand));
        };
        // Without a delay the burst happens at once, while the message of the death is still being
        // handled.
        if (_data->delayTime > 0)
            Later(_data->delayTime, burst);
        else
            burst();
    }
};

} // namespace

// The plain dash is a skill of its own as well as the base of the other three, so changes to it
// reach all four.
void RegisterGhostDashSkills() {
    RegisterSkill<SkillGuiYingDaJi>("SkillGuiYingDaJi");
    RegisterSkill<SkillGuiYingDaJiJinGu>("SkillGuiYingDaJiJinGu");
    RegisterSkill<SkillGuiYingDaJiR2>("SkillGuiYingDaJiR2");
    RegisterSkill<SkillGuiYingDaJiLieYan>("SkillGuiYingDaJiLieYan");
}
