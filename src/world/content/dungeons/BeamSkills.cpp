// The beams that the substitute and the boss of a shooting stage channel at each other.

#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/battle/Battle.h"
#include "world/body/RoleBody.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/checkpoints/Register.h"
#include "world/content/dungeons/CheckpointLonghaihuangdi1.h"
#include "world/magic/areas/MagicLine.h"
#include "world/qte/QTEBase.h"
#include "world/roles/RoleManager.h"
#include "world/scene/EventArguments.h"
#include "world/skills/SKillLogicBase.h"
#include "world/skills/SpellStage.h"

using base::Vec3;

namespace {

/// What both beams have. Each row lists its fields itself.
struct BeamRow : SkillLogicBaseData {
    CHILD_EFFECT_POINT effPoint{}; // of both roles
    int magYindao = 0;             // a magic line
    int targetStaticID = 0;
    float deltaHarmTime = 0, totalTime = 0;
    int startSoundID = 0;

    // Also keeps the repeating timers off a zero or negative period: 0.25 stays 0.25, while 0
    // becomes one second.
    float HarmInterval() const { return deltaHarmTime > 0 ? deltaHarmTime : 1; }
};

// The base depends on Row, so inherited members have to be reached through this->.
template<class Row>
class BeamSkill : public WithRow<Row, SKillLogicBase> {
protected:
    /// Finds the opponent, and sounds.
    void Begin() {
        // May find nobody. Both skills check curTarget before they use it, and finish without it.
        curTarget = Man::Roles()->FindRoleByStaticID(this->_data->targetStaticID);
        Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, this->Position(), this->_data->startSoundID, 1);
    }
    TransformObject& PointOf(Role& role) const { return role.Body().GetEffectTransObj(this->_data->effPoint); }
    /// In place of the one that `beam` holds.
    void Connect(base::Ref<MagicObject>& beam, int id, Role& from, TransformObject& to, CallBack onReach) {
        // The old beam goes first, so a second call for the same reference leaves one beam, not
        // two.
        this->DestroyMagicObject(beam, true);
        beam = this->CreatMagicObject(id, CentreOf(from), this->_role->RotationEuler());
        // The cast gives null both for a missing object and for one that is no MagicLine, so
        // either ends the skill.
        auto* line = dynamic_cast<MagicLine*>(beam.Get());
        if (!line) return void(this->isFinished = true); // nothing would ever arrive
        // The line keeps plain pointers to both ends, so `from`'s body and `to` must outlive it.
        // This is why a moving end is a member of the skill and not a local.
        line->startTrans = &PointOf(from);
        line->endTrans = &to;
        line->OnReachTargetTrans = [onReach = std::move(onReach)](MagicObject&) { onReach(); };
    }

    base::Ref<Role> curTarget;
    base::Ref<MagicObject> magicLine;
};

struct SkillVehicleYindaoData : BeamRow {

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effPoint", effPoint);
        v("magYindao", magYindao);
        v("targetStaticID", targetStaticID);
        v("deltaHarmTime", deltaHarmTime);
        v("startSoundID", startSoundID);
        v("totalTime", totalTime);
    }
};

/// Harms one particular role again and again, for a while.
class SkillVehicleYindao final : public BeamSkill<SkillVehicleYindaoData> {
    void Active() override {
        Begin();
        if (curTarget) SetTarget(curTarget.Get(), Forward());
        Skill::Active();
        // Registered before the check for a missing opponent, so that the early finish has its
        // clean-up in place too.
        AtEnd(Bind(&SkillVehicleYindao::End));
        if (!curTarget) return SetFinished();
        TurningStage().AutoAll().OnFire(&SkillVehicleYindao::Fire).Start();
        // Counted from activation, so turning and the flight of the beam use up part of it. In
        // SkillVehicleYindao2 the same field counts from the arrival of the beam.
        After(_data->totalTime, [this] { isFinished = true; });
    }
    void OnUpdate() override {
        if (Spell().Enable()) Spell().Update();
    }
    void Fire() {
        // The opponent may have gone while the caster was turning.
        if (!curTarget) return SetFinished();
        Connect(magicLine, _data->magYindao, *_role, PointOf(*curTarget), Bind([this] {
                    // Harm starts with the arrival of the beam, not with the shot. Dropping the
                    // earlier timer first keeps a second arrival from doubling the rate.
                    CleanupFunc::Cleanup(updateTimer);
                    updateTimer = Every(_data->HarmInterval(), Bind(&SkillVehicleYindao::Hit));
                }));
    }
    void Hit() {
        if (!curTarget || curTarget->IsDead()) return void(isFinished = true);
        Battle::Harm(CreatSkillHarmInfo(0), {curTarget.Get()});
    }
    void End() {
        DestroyMagicObject(magicLine, true);
        Spell().DeActive();
        if (auto* stage = CheckpointLonghaihuangdi1::Instance()) stage->OnClickSkillUp(1);
    }

    std::shared_ptr<Utils::Timer> updateTimer;
};

/// The beams meet at a point between 0, the opponent, and 1, the caster. Forces and speeds move it, per second.
struct SkillVehicleYindao2Data : BeamRow {
    int effPrefix = 0;
    float effPrefixTimer = 0; // until the beam
    int defendBuffID = 0;     // with it, the opponent answers
    int magYindao2 = 0;       // its beam
    std::vector<std::string> startMessage, endMessage;
    float startPauseTime = 0, startDuiboRate = 0; // until the point begins to move, and how far it comes by itself
    float pauseTime = 0, pauseTimescale = 0;
    float battalAForce = 0, battalBForce = 0, battleTime = 0; // down at all times, up while the player taps
    float calcPoint = 0, calcTime = 0, calcChongjiSpeed = 0;  // the player wins from there on; then the end
    int effFull = 0, reachShakeID = 0;                        // with the point at either end

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("effPrefix", effPrefix);
        v("effPrefixTimer", effPrefixTimer);
        v("effPoint", effPoint);
        v("totalTime", totalTime);
        v("magYindao", magYindao);
        v("magYindao2", magYindao2);
        v("targetStaticID", targetStaticID);
        v("deltaHarmTime", deltaHarmTime);
        v("defendBuffID", defendBuffID);
        v("startMessage", startMessage, base::StoredArray());
        v("endMessage", endMessage, base::StoredArray());
        v("battalAForce", battalAForce);
        v("battalBForce", battalBForce);
        v("battleTime", battleTime);
        v("effFull", effFull);
        v("pauseTime", pauseTime);
        v("pauseTimescale", pauseTimescale);
        v("calcPoint", calcPoint);
        v("calcTime", calcTime);
        v("reachShakeID", reachShakeID);
        v("startPauseTime", startPauseTime);
        v("startDuiboRate", startDuiboRate);
        v("calcChongjiSpeed", calcChongjiSpeed);
        v("startSoundID", startSoundID);
    }
};

/// The beam of a boss, which the player's substitute may answer. Whoever the point where they meet has reached is hurt.
class SkillVehicleYindao2 final : public BeamSkill<SkillVehicleYindao2Data> {
    using Self = SkillVehicleYindao2;
    using Stage = CheckpointLonghaihuangdi1;
    // An answered duel passes through these in order, and an unanswered one stays in Reached until
    // totalTime is over. None stands before the start and after End. Callbacks of timers, lines
    // and taps compare the state to find out whether they still apply.
    enum class EnumState { None, Charging, Growing, Reached, Answered, RunUp, Paused, Struggle, Decided };

    void Active() override {
        Skill::Active();
        Begin();
        estate = EnumState::Charging;
        owesEndMessage_ = false;
        // At 0 the point lies on the opponent, so Loser() names him from the first hit on, even if
        // he never answers.
        curBattlePoint = 0;
        tmpObj.SetTrans(engine::Node::Create("__SkillVehicleYindao2"));
        AtEnd(Bind(&Self::End));
        effPrefix_ = ShowAt(*_role, _data->effPrefix, Forward());
        After(_data->effPrefixTimer, Bind(&Self::Fire));
    }
    void End() {
        // Time is still slowed just in Paused, since Struggle restores it on leaving that state.
        // Setting None first also makes a late arrival or a late tap fall through its state check.
        if (std::exchange(estate, EnumState::None) == EnumState::Paused) TimeController::Instance().RecoverTimeScale();
        if (Stage::Instance()) {
            Stage::Instance()->EndYindao();
            TellOfEnd(); // also when a death has cut the duel short
        }
        DestroyMagicObject(magicLine, true);
        DestroyMagicObject(magicLine2, true);
        DestroyEffectObject(effPrefix_, true);
        DestroyEffectObject(effFull_, true);
        // After both lines, because they hold tmpObj as their end.
        engine::Destroy(tmpObj.GetTrans());
    }
    void OnFinish() override {
        Skill::OnFinish();
        ClientLogic::Debug::Log("OnFinish");
    }
    void OnBreak() override {
        Skill::OnBreak();
        ClientLogic::Debug::Log("OnBreak");
    }
    void OnDestroy() override {
        engine::Destroy(tmpObj.GetTrans());
        Skill::OnDestroy();
    }
    /// Finishes when one of the two is gone.
    bool MustEnd() {
        // The flag stays set once anything has raised it, so callers also stop when a timer has
        // already finished the skill.
        if (!curTarget || curTarget->IsDead() || _role->IsDead()) isFinished = true;
        return isFinished;
    }
    static EffectObject* ShowAt(const Role& role, int id, Vec3 direction) {
        return FindEffect(Level::Effects().CreatEffect(id, CentreOf(role), base::Quat::Look(direction)));
    }

    void Fire() {
        DestroyEffectObject(effPrefix_, true);
        if (MustEnd()) return;
        estate = EnumState::Growing;
        // Placed before the line is connected, so that the beam grows towards the opponent, which
        // is where a curBattlePoint of 0 puts the meeting point.
        tmpObj.SetPosition(PointOf(*curTarget).Position());
        Connect(magicLine, _data->magYindao, *_role, tmpObj, Bind([this] {
                    // A repeated arrival, or one after End, must not start a second harm timer.
                    if (estate != EnumState::Growing) return;
                    estate = EnumState::Reached;
                    // Runs on through the later states; Hit itself decides by the state whether a
                    // tick harms.
                    Every(_data->HarmInterval(), Bind(&Self::Hit));
                    endTimer1 = After(_data->totalTime, [this] { isFinished = true; });
                }));
    }

    void OnUpdate() override {
        if (MustEnd()) return;
        switch (estate) {
        case EnumState::Growing:
            if (!magicLine) isFinished = true; // it has ended on its way, or could not be shown
            break;
        case EnumState::Reached:
            // Looked up on each frame while the beam rests on the opponent, so he can answer at
            // any moment until totalTime ends the skill.
            if (const auto* buffs = curTarget->Ele<RoleBuff>(); buffs && buffs->HaveBuffByID({&_data->defendBuffID, 1}))
                Answer();
            break;
        case EnumState::RunUp:
            // The point moves one unit per second here, so a startDuiboRate of 0.4 takes about 0.4
            // seconds. MovePoint clamps at 1, so without the min a rate of 1.5 would never be
            // reached and the duel would hang in RunUp.
            curBattlePoint < std::min(_data->startDuiboRate, 1.0f) ? MovePoint(1) : Pause();
            break;
        case EnumState::Struggle:
            // The downward force applies in both cases. With battalAForce 0.1 and battalBForce
            // 0.3, the point climbs 0.2 per second while taps are recent and sinks 0.1 per second
            // otherwise.
            if (Stage::Instance() && Stage::Instance()->YinDaoPoint())
                MovePoint(_data->battalBForce - _data->battalAForce);
            else
                MovePoint(-_data->battalAForce);
            break;
        case EnumState::Decided:
            // Runs the point to the winner's far end, where the clamp holds it and Hit harms the
            // loser until calcTime is over.
            MovePoint(myWin ? _data->calcChongjiSpeed : -_data->calcChongjiSpeed);
            break;
        default:
            break;
        }
    }

    void Answer() {
        // Changed at once, so that the next frame doesn't answer again. It also suspends the harm,
        // although the point still lies on the opponent.
        estate = EnumState::Answered;
        // From here on the duel decides when the skill ends; the old time limit would cut it off
        // midway.
        CleanupFunc::Cleanup(endTimer1);
        After(_data->startPauseTime, [this] { estate = EnumState::RunUp; });
        // Both lines end at tmpObj, so moving that one object shifts the meeting point of the two
        // beams.
        Connect(magicLine2, _data->magYindao2, *curTarget, tmpObj, {});
        SendTextEvents(_data->startMessage);
        owesEndMessage_ = true;
        if (Stage::Instance()) Stage::Instance()->StartYindao();
    }
    /// Until its time is up, or the first tap.
    void Pause() {
        estate = EnumState::Paused;
        TimeController::Instance().ChangeTimeScale(_data->pauseTime, _data->pauseTimescale, 0);
        After(_data->pauseTime, Bind(&Self::Struggle));
        if (Stage::Instance()) Stage::Instance()->PauseYindao(Bind(&Self::Struggle));
    }
    void Struggle() {
        // The timer and the tap both lead here. Whichever comes second finds another state and
        // returns; otherwise it would start a second countdown to Decide.
        if (estate != EnumState::Paused) return;
        estate = EnumState::Struggle;
        TimeController::Instance().RecoverTimeScale();
        After(_data->battleTime, Bind(&Self::Decide));
    }
    void Decide() {
        using enum QTEBase::QTEEvaluate;
        estate = EnumState::Decided;
        // Reaching the mark exactly is a win: with calcPoint 0.6, a point of 0.6 wins and 0.59
        // loses.
        myWin = curBattlePoint >= _data->calcPoint;
        QTEBase::ShowQTapEvaluateEffect(myWin ? QE_Excellent : QE_Bad);
        After(_data->calcTime, [this] {
            ClientLogic::Debug::Log("OnFinishDelayTimer");
            TellOfEnd();
            isFinished = true;
        });
    }
    void TellOfEnd() {
        // Both Decide's timer and End call this. Clearing the flag while reading it sends the
        // messages once per answered duel, and not at all for an unanswered one.
        if (std::exchange(owesEndMessage_, false)) SendTextEvents(_data->endMessage);
    }

    /// The role that the point has reached; null while it is between them.
    Role* Loser() const { return curBattlePoint == 0 ? curTarget.Get() : curBattlePoint == 1 ? _role.Get() : nullptr; }
    void MovePoint(float speed) {
        // The clamp gives exactly 0 or 1 at the ends, which the equality tests in Loser() rely on:
        // 0.95 at speed 1 over 0.1 seconds becomes 1, not 1.05.
        const float moved = base::Clamp01(curBattlePoint + speed * DeltaTime());
        if (std::exchange(curBattlePoint, moved) == moved) return;
        tmpObj.SetPosition(Lerp(PointOf(*curTarget).Position(), PointOf(*_role).Position(), moved));
        // The effect stays while the point rests at an end, and goes as soon as it leaves. Since
        // this runs on movement, an unanswered beam doesn't show it.
        if (!Loser())
            DestroyEffectObject(effFull_, true);
        else if (!effFull_)
            effFull_ = ShowAt(*Loser(), _data->effFull, -Forward());
    }
    void Hit() {
        // Answered, RunUp and Paused are left out, so nobody is hurt between the answer and the
        // start of the struggle.
        const bool harms =
            estate == EnumState::Reached || estate == EnumState::Struggle || estate == EnumState::Decided;
        // MustEnd comes first, so that a death ends the skill even on a tick that would not harm.
        if (MustEnd() || !harms || !Loser()) return;
        const HarmInfo::Ptr harm = Skill::CreatSkillHarmInfo();
        // The harm is made in the caster's name. When he is the one hit, it has to count as the
        // opponent's and come from the opponent's position.
        if (_role == Loser()) {
            harm->harmSourceObj = base::ObjectRef(curTarget);
            harm->harmSourcePoint = curTarget->Position();
        }
        CamerasManager::Camera().Shake().StartShake(_data->reachShakeID);
        Battle::Harm(harm, {Loser()});
    }

    EnumState estate = EnumState::None;
    TransformObject tmpObj; // where the beams meet
    float curBattlePoint = 0;
    bool myWin = false, owesEndMessage_ = false;
    base::Ref<MagicObject> magicLine2;
    base::Ref<EffectObject> effPrefix_, effFull_;
    std::shared_ptr<Utils::Timer> endTimer1; // for want of an answer
};

} // namespace

// Both classes are local to this source, so registering them here is how they become available
// elsewhere.
void RegisterBeamSkills() {
    RegisterSkill<SkillVehicleYindao>("SkillVehicleYindao");
    RegisterSkill<SkillVehicleYindao2>("SkillVehicleYindao2");
}
