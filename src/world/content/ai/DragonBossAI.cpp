/*
 * Drives a boss through stages: an opening quick-time event, a ground fight, a flight, a second
 * event, then ground and flight in turn until its health is gone. OnUpdate decides when a stage is
 * over; TakeOff and Land begin the change, and the callbacks after their skills complete it
 * through ChangeActionStage. Within a stage, the idle states and the ends of most skills come back
 * to TrySpell, which chooses by stage and rest time. bSwitcher holds the stages still during a
 * change, and isPlayQTE holds back casting until an event is over. The camera follows the stage
 * too.
 */
#include "base/Random.h"
#include "engine/core/Time.h"
#include "logic/support/Debug.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
#include "world/qte/RoleQTE.h"
#include "world/roles/RoleManager.h"
#include "world/skills/SkillConfig.h"

using base::Random;
using base::Vec3;
using Client::CurrentRole;
using engine::Time;

namespace {

// Several lists are read by place through EntryOf, so the order of their entries in the data
// carries meaning. A new field needs its line in Fields as well, or it keeps its default.
struct AIBossFightBlueDragonData : BaseFightAIData {
    std::vector<std::string> fightAction; // clips of its rage
    std::vector<int> groundSkills;
    std::vector<int> zhuaJiSkill; // the claw among those, and its combo
    std::vector<int> moNengSkill; // the grip and the thorn
    int percent70SkySkill = 0, percent30SkySkill = 0;
    float skySkillCD = 0;
    int triggerId = 0; // spawns while it flies
    float startTriggerTime = 0;
    int magicAreaSkill = 0;
    std::vector<int> QTE;               // the first and the second for the jobs 1 and 0, then both for the job 2
    std::vector<std::string> flyAction; // taking off, hovering, landing
    std::vector<int> transitionSkill;   // taking off, landing
    std::vector<std::string> messages;  // of the first and of the later flights
    std::vector<std::string> strs;      // not used, nor the clip
    std::string dieAnimation;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("fightAction", fightAction, base::StoredArray());
        v("groundSkills", groundSkills, base::StoredArray());
        v("zhuaJiSkill", zhuaJiSkill, base::StoredArray());
        v("moNengSkill", moNengSkill, base::StoredArray());
        v("percent70SkySkill", percent70SkySkill);
        v("percent30SkySkill", percent30SkySkill);
        v("skySkillCD", skySkillCD);
        v("triggerId", triggerId);
        v("startTriggerTime", startTriggerTime);
        v("magicAreaSkill", magicAreaSkill);
        v("QTE", QTE, base::StoredArray());
        v("flyAction", flyAction, base::StoredArray());
        v("transitionSkill", transitionSkill, base::StoredArray());
        v("messages", messages, base::StoredArray());
        v("strs", strs, base::StoredArray());
        v("dieAnimation", dieAnimation);
    }
};

/// Fights on the ground and from the air in turn, with a quick-time event before each of the first two fights on the
/// ground. It leads the camera.
class AIBossFightBlueDragon : public WithRow<AIBossFightBlueDragonData, FightRules> {
    using Self = AIBossFightBlueDragon;
    // FirstGround ends by health and FirstFlight by time. After that Ground and Flight alternate
    // by time alone, until Dead.
    enum Stage { Before, OpeningQte, FirstGround, FirstFlight, Landed, Ground, Flight, Dead };
    static constexpr int WideSweep = 211001, WideBlast = 211006; // the camera draws back for these skills
    static constexpr Vec3 lookRoleDis{0, 1.5f, -15}, lookRoleRot{20, 0, 0};
    static constexpr Vec3 lookBossNearDis{0, 8, -18}, lookBossFarDis{0, 5, -10}, lookBossDis{0, 20, -10},
        lookBossOffset{0, -5, 0};
    static constexpr float CameraTime = 0.5f;

    // False without a player too, so code behind this check may use CurrentRole() directly, as
    // TakeOff does.
    static bool PlayerIsFree() { return CurrentRole() && !CurrentRole()->QTE()->IsQting(); }
    // A skill without a row is logged and gets 0, so the fight goes on, but with no pause for that
    // skill.
    static float CoolDownOf(int skillID) {
        const auto& row = SkillConfig::Instance().GetBaseData(skillID);
        if (!row) ClientLogic::Debug::LogFormat("the dragon's skill {0} has no row", skillID);
        return row ? row->coolDownTime : 0;
    }
    int Grip() const { return EntryOf(_data->moNengSkill, 0); }
    int Thorn() const { return EntryOf(_data->moNengSkill, 1); }
    bool IsFlying() const { return ActionStageIndex == FirstFlight || ActionStageIndex == Flight; }
    float StageTime() const { return Time::Now() - stageStartTime; }

    void OnStart() override {
        FightRules::OnStart();
        SetCamera();
        BuwendingquyuConfigCD = CoolDownOf(_data->magicAreaSkill);
        MoNengZhiWoCD = CoolDownOf(Grip());
        MonengzhiciConfigCD = CoolDownOf(Thorn());
        InitSkill(std::array{Grip(), Thorn(), _data->percent70SkySkill, _data->percent30SkySkill});
        InitAttack(std::array{_data->magicAreaSkill, EntryOf(_data->zhuaJiSkill, 1), EntryOf(_data->transitionSkill, 0),
                              EntryOf(_data->transitionSkill, 1)});
        InitAttack(_data->groundSkills);

        // inIdle asks for a target first, because TrySpell without one would enter the idle state
        // again. afterSkill always ends in some state, since PlayIdle returns true.
        const Transition afterSkill = [this] { return TrySpell() || PlayIdle(); },
                         inIdle = [this] { return HaveTarget() && TrySpell(); };
        State<AiStateIdle>("idle", inIdle);
        for (const char* name : {"spellGroundGroupSkill", "spellGroundSkillB", "spellSkySkill", "unBossSkillB"})
            State<AiStateGoUseSkill>(name, {}, afterSkill);
        // The grip leads straight into the thorn, without waiting for the rest between great
        // skills.
        State<AiStateGoUseSkill>("spellGroundSkillA", {},
                                 [this] { return HaveTarget() && CastGreat(Thorn(), "spellGroundSkillB"); });
        for (std::size_t i = 0; i < _data->fightAction.size(); ++i)
            ClipState("fightAction" + std::to_string(i), _data->fightAction[i], {}, afterSkill);
        ClipState("durFlyAction", EntryOf(_data->flyAction, 1),
                  [this, inIdle] { return inIdle() || ChangeState("durFlyAction"); });
        // The clip's end casts the take-off skill. If that can't be cast, the stage changes at
        // once, or the dragon would hang between ground and air.
        ClipState("flyUpAction", EntryOf(_data->flyAction, 0), {}, [this] {
            SetCamera();
            return TryUseSkill(EntryOf(_data->transitionSkill, 0), "skillAnyingStart") || AfterSkillAnyingStart();
        });
        State<AiStateGoUseSkill>("skillAnyingStart", {}, Bind(&Self::AfterSkillAnyingStart));
        State<AiStateGoUseSkill>("skillAnyingEnd", {}, Bind(&Self::AfterSkillAnyingEnd));
    }
    void OnDestroy() override {
        FightRules::OnDestroy();
        // The camera is shared and has been aimed at this role, so it must be let go when the
        // script ends.
        if (auto* camera = CamerasManager::Current()) camera->ResetToDefautMod();
    }

    // Stages.

    void OnUpdate() override {
        constexpr float FirstFlightHP = 0.7f, GroundTime = 90, FlightTime = 45, DeadHP = 1e-4f;
        if (!PlayerIsFree()) return;
        // Set by StartQTE, and reached only once the player is free again. It's cleared before the
        // call because TrySpell refuses to cast while it is set.
        if (std::exchange(isPlayQTE, false)) StartBehaviour();
        // It would break off a take-off or a landing, whose end alone lets the stages go on.
        if (bSwitcher && (ActionStageIndex == Ground || ActionStageIndex == Flight)) TryUseUnBossSkillB();
        // The exchange stands last, so the flag is set only when the time has come, and the
        // spawner starts once in each flight.
        if (IsFlying() && StageTime() >= _data->startTriggerTime && !std::exchange(isTrigger, true))
            TellSceneObject(_data->triggerId, "Active");
        if (!bSwitcher) return;
        UpdateCamera();
        if (IsBusy()) return;
        // The first ground fight lasts until health is at 70 percent, however long that takes;
        // later ones last 90 seconds, whatever the health.
        if (ActionStageIndex == FirstGround ? HPPecent() <= FirstFlightHP
                                            : ActionStageIndex == Ground && StageTime() >= GroundTime)
            TakeOff();
        else if (IsFlying() && StageTime() >= FlightTime)
            Land();
        // Checked after TakeOff, so a blow that takes health from above 70 percent to nothing
        // starts a take-off and sets Dead in the same update. AfterSkillAnyingStart then leaves
        // the stage alone.
        if (ActionStageIndex != Dead && HPPecent() <= DeadHP) ChangeActionStage(Dead);
    }
    bool StartBehaviour() override {
        if (!PlayerIsFree()) return false;
        FindEnemyTarget();
        // A take-off or landing that was broken off goes first; the stage logic below must not run
        // in the middle of it.
        if (ResumeStep()) return true;
        PlayIdle();
        SetCamera();
        if (ActionStageIndex == Before) {
            ChangeActionStage(OpeningQte);
            StartQTE({1, 0, 4});
        } else if (ActionStageIndex == OpeningQte || ActionStageIndex == Landed) {
            ChangeActionStage(ActionStageIndex == Landed ? Ground : FirstGround);
            return TrySpell();
        }
        return false;
    }
    // SetCamera reads the new stage, so it comes after the assignment. A stage without a rest time
    // of its own keeps the last one. The rest delays only the great skills on the ground; ordinary
    // ones have their own clock.
    void ChangeActionStage(Stage stage) {
        ActionStageIndex = stage;
        stageStartTime = Time::Now();
        SetCamera();
        if (stage == FirstGround) noneSkillTime = MonengzhiciConfigCD;
        if (stage == Ground) noneSkillTime = MoNengZhiWoCD;
        if (IsFlying()) {
            noneSkillTime = _data->skySkillCD;
            isTrigger = false;
        }
        RestFromSkills(noneSkillTime);
    }
    /// Places in the row's list, by job.
    void StartQTE(const std::vector<int>& places) {
        // With the places {1, 0, 4}, job 0 plays entry 1 of the row's list, job 1 entry 0 and job
        // 2 entry 4. A job beyond the places plays nothing, but the flag is still set, so the next
        // update with a free player moves the fight on.
        const int job = CurrentRole()->JopType();
        isPlayQTE = true;
        if (job < std::ssize(places)) PlayQteAgainst(*_role, EntryOf(_data->QTE, EntryOf(places, job)));
    }
    void TakeOff() {
        // If the step can't begin, nothing has been changed yet, and OnUpdate tries again.
        if (!BeginStep(GoTo("flyUpAction"))) return;
        TellSceneObject(_data->triggerId, "SetCanUse", true);
        SetHeld(true, {RoleStateValue::Invincible});
        _role->LookAt(CurrentRole()->Position());
        if (auto* camera = CamerasManager::Current()) {
            camera->SetLookDis(lookBossDis, 0.1f);
            camera->StartLookAt(_role, {});
        }
        bSwitcher = false;
        SendLevelMessage(EntryOf(_data->messages, ActionStageIndex == FirstGround ? 0 : 1));
    }
    void Land() {
        TellSceneObject(_data->triggerId, "SetCanUse", false);
        SetHeld(false, {RoleStateValue::Invincible});
        // Cleared before the step begins: without a castable landing skill the step calls
        // AfterSkillAnyingEnd directly, which sets it again. Clearing it afterwards could leave
        // the stages stopped.
        bSwitcher = false;
        BeginStep([this] {
            return TryUseSkill(EntryOf(_data->transitionSkill, 1), "skillAnyingEnd") || AfterSkillAnyingEnd();
        });
    }
    bool AfterSkillAnyingStart() {
        EndStep();
        // Any other stage, such as Dead, stays as it is, and bSwitcher stays false.
        if (ActionStageIndex == FirstGround || ActionStageIndex == Ground) {
            bSwitcher = true;
            ChangeActionStage(ActionStageIndex == Ground ? Flight : FirstFlight);
        }
        return TrySpell();
    }
    bool AfterSkillAnyingEnd() {
        EndStep();
        if (!IsFlying()) return false;
        // Read before the stage changes, since only the first landing is followed by an event. The
        // 90 seconds of Ground count from the landing, not from the end of that event.
        const bool wasFirst = ActionStageIndex == FirstFlight;
        bSwitcher = true;
        ChangeActionStage(Ground);
        if (!wasFirst) return TrySpell();
        if (!_role->IsDead() && CurrentRole() && !CurrentRole()->IsDead()) StartQTE({3, 2, 5});
        return false;
    }

    // Skills.

    bool PlayIdle() {
        if (ChangeState(IsFlying() ? "durFlyAction" : "idle") && IsFlying()) SetCamera();
        return true;
    }
    bool TrySpell() override {
        if (isPlayQTE) return false;
        if (!HaveTarget()) return PlayIdle();
        if (IsFlying()) return UseSkyBossSkill();
        if (ActionStageIndex != FirstGround && ActionStageIndex != Ground) return false;
        if (ReachSKillTime())
            return ActionStageIndex == Ground ? CastGreat(Grip(), "spellGroundSkillA")
                                              : CastGreat(Thorn(), "spellGroundSkillB");
        return ReachAttackTime() && UseGroundSkill();
    }
    // RunningSkillID changes only when the cast succeeds, because OnSkillEnd picks the next rest
    // by it.
    bool CastGreat(int skillID, std::string_view state) {
        if (!TryUseSkill(skillID, state)) return false;
        RunningSkillID = skillID;
        return true;
    }
    /// Never the same twice. The choice behind the last skill is a rage.
    bool UseGroundSkill() {
        constexpr int ComboChance = 35;
        const int rage = static_cast<int>(_data->groundSkills.size());
        // With four skills the draw is 0 to 4, and 4 is the rage. A repeated 2 becomes 3, and a
        // repeated 4 wraps to 0. As prevIndex starts at 0, the first choice is never the first
        // skill.
        const int drawn = Random::Range(0, rage + 1);
        prevIndex = drawn == prevIndex ? (drawn + 1) % (rage + 1) : drawn;
        if (prevIndex == rage)
            return ChangeState("fightAction" +
                               std::to_string(Random::Range(0, static_cast<int>(_data->fightAction.size()))));
        int skillID = EntryOf(_data->groundSkills, prevIndex);
        // Only in the later ground fights does the claw turn into its combo, 35 times in 100.
        if (ActionStageIndex == Ground && skillID == EntryOf(_data->zhuaJiSkill, 0) &&
            Random::Range(1, 101) <= ComboChance)
            skillID = EntryOf(_data->zhuaJiSkill, 1);
        if (!TryUseSkill(skillID, "spellGroundGroupSkill")) return false;
        if (skillID == WideSweep || skillID == WideBlast) skillCameraStartTime = Time::Now();
        return true;
    }
    bool UseSkyBossSkill() {
        PlayIdle();
        if (!ReachSKillTime()) return false;
        RestFromSkills(noneSkillTime = _data->skySkillCD);
        // The second sky skill never comes twice running: after it the first is certain, after the
        // first the odds are even. So it makes up about a third of the casts.
        bPrePer30SkySkill = !bPrePer30SkySkill && Random::Range(1, 101) <= 50;
        RunningSkillID = bPrePer30SkySkill ? _data->percent30SkySkill : _data->percent70SkySkill;
        TryUseSkill(RunningSkillID, "spellSkySkill");
        return true;
    }
    void TryUseUnBossSkillB() {
        if (Time::Now() - cdBuwendingquyu < BuwendingquyuConfigCD) return;
        // Noted before the try, so a failed cast also waits a full period.
        cdBuwendingquyu = Time::Now();
        TryUseSkill(_data->magicAreaSkill, "unBossSkillB");
    }
    // Which skill has ended isn't looked at, so an ordinary one renews the rest as well. On Ground
    // the last great skill decides its length; after a flight, that is the grip's from
    // ChangeActionStage until one is cast.
    void OnSkillEnd(RoleSkillInstance&) override {
        if (ActionStageIndex == FirstGround || (ActionStageIndex == Ground && RunningSkillID == Thorn()))
            noneSkillTime = MonengzhiciConfigCD;
        if (ActionStageIndex == Ground && RunningSkillID == Grip()) noneSkillTime = MoNengZhiWoCD;
        RestFromSkills(noneSkillTime);
    }

    // The camera.

    void SetCamera() const {
        if (!IsFlying()) return GroundCamera(lookBossFarDis, CameraTime);
        auto* camera = CamerasManager::Current();
        if (!camera) return;
        if (CurrentRole()) camera->StartFollowOne(CurrentRole());
        camera->SetLookDis(lookRoleDis, 1);
        camera->SetLookAngle(lookRoleRot, 0);
    }
    void GroundCamera(Vec3 distance, float time) const {
        auto* camera = CamerasManager::Current();
        if (!camera) return;
        if (CurrentRole()) camera->SetTarget(CurrentRole());
        camera->SetLookDis(distance, time);
        camera->StartLookAt(_role, lookBossOffset);
    }
    /// The nearer the player, the higher and farther back it goes.
    void UpdateCamera() const {
        if (IsFlying() || !PlayerIsFree()) return;
        const float viewDis = base::Distance(_role->Position(), CurrentRole()->Position()),
                    sinceCast = Time::Now() - skillCameraStartTime;
        const bool isNear = viewDis < 20;
        // At a distance of 24 the height is 10 - 4 = 6 and the depth 24 - 40 = -16. Up to 12 the
        // clamps give 8 and -18, from 30 on 5 and -10.
        Vec3 framing{lookBossDis.x, std::clamp(10 - viewDis / 6, lookBossFarDis.y, lookBossNearDis.y),
                     std::clamp(viewDis - 40, lookBossNearDis.z, lookBossFarDis.z)};
        float time = CameraTime;
        // The times count from the cast in UseGroundSkill. At a distance of 12 the sweep widens
        // the framing to a height of 11 and a depth of -36; when that ends, a shorter camera time
        // brings it back quickly.
        if (CurrentUseSkill() == WideSweep) {
            if (sinceCast > 1.2f && sinceCast < 4) framing += isNear ? Vec3{0, 3, -18} : Vec3{0, 4, -8};
            if (sinceCast >= 4 && sinceCast < 5) time = 0.2f;
        } else if (CurrentUseSkill() == WideBlast) {
            if (sinceCast < 2.5f) framing += isNear ? Vec3{0, 2.2f, -18} : Vec3{0, 3, -13};
            if (sinceCast >= 2.5f && sinceCast < 3.5f) time = 0.1f;
        }
        GroundCamera(framing, time);
    }

    Stage ActionStageIndex = Before;
    float stageStartTime = 0, noneSkillTime = 0, skillCameraStartTime = 0;
    float BuwendingquyuConfigCD = 0, cdBuwendingquyu = 0; // the period of the area skill, and its last try
    float MoNengZhiWoCD = 0, MonengzhiciConfigCD = 0;     // of the grip and the thorn
    int prevIndex = 0, RunningSkillID = 0;
    bool bSwitcher = true; // false while it takes off or lands
    bool bPrePer30SkySkill = false, isPlayQTE = false;
    bool isTrigger = false; // the spawner of this flight has begun
};

} // namespace

void RegisterDragonBossAI() { RegisterScript<AIBossFightBlueDragon, BaseAI>("AIBossFightBlueDragon"); }
