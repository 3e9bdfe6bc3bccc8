// Bosses whose fights are staged with other roles and with the map.

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/ShakeConfig.h"
#include "resources/tables/Float3.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/RoleBattle.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
#include "world/level/CheckpointManager.h"
#include "world/level/LevelTriggers.h"
#include "world/level/MarkSceneObject.h"
#include "world/level/MobSpawnTrigger.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"
#include "world/scene/SceneObject.h"
#include "world/scene/TriggerManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

using base::Vec3;
using engine::Time;
using Value = RoleStateValue;

namespace {

// Boss fights that move on by health, by the player's kills or by a partner's call. Thresholds and
// counters start scripted steps, which run through named states whose callbacks lead to the next
// one; where a step can be interrupted, StartBehaviour takes it up again before ordinary fighting.
// The furnace boss finds its partner by role ID and calls StartAction on that role's script, which
// then keeps its own clock. Messages, dialogues and stories tell the level how far a fight has
// come. RegisterStagedBossAIs makes the scripts known by name.
struct AIBossQuarkData : BaseFightAIData {
    std::vector<float> showTime;   // by descent
    std::vector<std::string> msgs; // at the end of each
    std::string upAction, downAction;
    float delayTime = 0;
    Float3 bottomPos, topPos; // where it hides, and where it comes down
    std::string downMsg;

    // Lists are passed with StoredArray and single values without it; a new field has to follow
    // suit.
    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("showTime", showTime, base::StoredArray());
        v("msgs", msgs, base::StoredArray());
        v("upAction", upAction);
        v("downAction", downAction);
        v("delayTime", delayTime);
        v("bottomPos", bottomPos);
        v("topPos", topPos);
        v("downMsg", downMsg);
    }
};

/// The furnace boss's partner, whom nobody can touch: it hides until it is called, and fights for a while. The third
/// time it stays.
class AIBossQuark : public WithRow<AIBossQuarkData, FightRules> {
public:
    // Starts the wait for a descent from zero, whatever it was doing. Called during the first
    // stay, mState is 1 and msgs[0] goes out early. Called while it still waits for that stay,
    // mState first rises from 0 to 1, and msgs[0] goes out for a stay that never began. Called
    // while hidden, it sends no closing message.
    void StartAction() {
        // Called again, he ends the last stay before its time, or before it has begun: the level waits for each.
        if (mIsDelayTime) ++mState;
        if (std::exchange(mIsMyTime, false) || mIsDelayTime) SendLevelMessage(EntryOf(_data->msgs, mState - 1));
        mIsDelayTime = true;
        mIsSendMsg = false;
        mTimeCount = 0;
    }

private:
    // The last descent from which it goes back up; at the third, mState is 3 and it stays.
    static constexpr int LastReturn = 2;

    void OnStart() override {
        FightRules::OnStart();
        InitTableSkills();
        AddIdleAndFocus();
        AddSpell();
        State<AiStateIdle>("idlehide");
        ClipState("downAction", _data->downAction, {}, GoTo("idle"));
        ClipState("upAction", _data->upAction, {}, Bind(&AIBossQuark::Hide));
        // Held from the start and not released anywhere in this class, so it stays out of reach
        // during its stays, too.
        SetHeld(true, {Value::Invincible, Value::Not_Targetable, Value::IgnorFight});
    }
    // Between stays it goes back into hiding, but not after the third descent, when it must remain
    // where it is.
    bool StartBehaviour() override {
        FindEnemyTarget();
        return mIsMyTime ? ChangeState("idle") : mState <= LastReturn && Hide();
    }
    bool Hide() {
        _role->SetPosition(Vec3(_data->bottomPos));
        return ChangeState("idlehide");
    }
    // Wait and stay share mTimeCount, which is why it is set back when one turns into the other.
    // With a delayTime of 2 and a first showTime of 10, downMsg goes out on the first update after
    // the call, the descent comes at about 2 seconds and msgs[0] at about 12.
    void OnUpdate() override {
        if (mIsDelayTime && !std::exchange(mIsSendMsg, true)) SendLevelMessage(_data->downMsg);
        if (mIsDelayTime && (mTimeCount += Time::Delta()) >= _data->delayTime) {
            mIsDelayTime = false;
            mIsMyTime = true;
            mTimeCount = 0;
            // Raised before showTime and msgs are read, so the first descent uses entry 0 of both.
            ++mState;
            ChangeState("downAction");
            _role->SetPosition(Vec3(_data->topPos));
        }
        if (!mIsMyTime || (mTimeCount += Time::Delta()) < EntryOf(_data->showTime, mState - 1)) return;
        mIsMyTime = false;
        // Only the way up is left out after the third stay; its message is still sent, since the
        // level waits for it.
        if (mState <= LastReturn) ChangeState("upAction");
        SendLevelMessage(EntryOf(_data->msgs, mState - 1));
    }

    float mTimeCount = 0;
    bool mIsDelayTime = false, mIsMyTime = false, mIsSendMsg = false;
    int mState = 0; // descents so far
};

struct AIBossGuLuSiData : BaseFightAIData {
    std::vector<float> stateHP; // each begins a phase
    int quarkID = 0;
    std::vector<std::string> aniName; // fainting, the coma, waking
    std::vector<float> comaTime;
    std::vector<int> mobID1, mobID2, mobID3; // spawners
    int shihunID = 0;                        // the skill that devours what they have spawned
    std::string openMsg, closeMsg, furnaceAction;
    float furnaceTime = 0; // a share of that clip
    std::vector<int> skills1, skills2, skills3, skills4;
    std::vector<float> shihunWaitTime; // before and after its message
    std::vector<std::string> AfterShiHunMsg;
    int sceneObjId = 0, bornSound = 0; // shown from its waking until the furnace fires

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("stateHP", stateHP, base::StoredArray());
        v("quarkID", quarkID);
        v("aniName", aniName, base::StoredArray());
        v("comaTime", comaTime, base::StoredArray());
        v("mobID1", mobID1, base::StoredArray());
        v("mobID2", mobID2, base::StoredArray());
        v("mobID3", mobID3, base::StoredArray());
        v("shihunID", shihunID);
        v("openMsg", openMsg);
        v("closeMsg", closeMsg);
        v("furnaceAction", furnaceAction);
        v("furnaceTime", furnaceTime);
        v("skills1", skills1, base::StoredArray());
        v("skills2", skills2, base::StoredArray());
        v("skills3", skills3, base::StoredArray());
        v("skills4", skills4, base::StoredArray());
        v("shihunWaitTime", shihunWaitTime, base::StoredArray());
        v("AfterShiHunMsg", AfterShiHunMsg, base::StoredArray());
        v("sceneObjId", sceneObjId);
        v("bornSound", bornSound);
    }
};

/// Begins each phase with a coma, in which its partner and its mobs fight; then it devours those that are left, and
/// fires its furnace.
class AIBossGuLuSi : public WithRow<AIBossGuLuSiData, FollowRules> {
    using Self = AIBossGuLuSi;

    void OnStart() override {
        FollowRules::OnStart();
        // The wait begins when the devouring has ended; without prey, AfterWakeUp starts it
        // directly.
        State<AiStateGoUseSkill>("shihun", {}, [this] { return WaitForFurnace(EntryOf(_data->shihunWaitTime, 0)); });
        ClipState("coma", EntryOf(_data->aniName, 0), {}, Bind(&Self::AfterComa));
        ClipState("comaing", EntryOf(_data->aniName, 1), Bind(&Self::CheckComa));
        ClipState("wakeup", EntryOf(_data->aniName, 2), {}, Bind(&Self::AfterWakeUp));
        ClipState("furnaceAction", _data->furnaceAction, Bind(&Self::UpdateFurnace), [this] {
            EndStep();
            return ChangeState("idle");
        });
        State<AiStateIdle>("idleAfterShihun", Bind(&Self::UpdateAfterShihun));
        // All thresholds lead to one method that ignores its argument, so phases are numbered in
        // the order in which they are crossed, not by their place in the list.
        for (const float share : _data->stateHP) AddThreshold(share, Bind(&Self::OnHandle));
    }
    // An unfinished step comes first; otherwise an interrupted coma would give way to ordinary
    // attacks while the boss is still held.
    bool StartBehaviour() override { return ResumeStep() || FollowRules::StartBehaviour(); }
    // Each phase allows its own list: skills1 before the first threshold, skills2 after it, and so
    // on; beyond phase 3 it is skills1 again. The devouring skill is left out even if a list names
    // it, because it belongs to the step after waking. If no skill is due or ready, a plain attack
    // is tried.
    bool TrySpell() override {
        const auto& allowed = mState == 1   ? _data->skills2
                              : mState == 2 ? _data->skills3
                              : mState == 3 ? _data->skills4
                                            : _data->skills1;
        return (ReachSKillTime() &&
                TryRandomSkill(
                    "spell", [&](int id) { return id != _data->shihunID && std::ranges::count(allowed, id) != 0; })) ||
               TryRestedAttack();
    }
    const std::vector<int>& Spawners() const {
        return mState == 2 ? _data->mobID2 : mState == 3 ? _data->mobID3 : _data->mobID1;
    }
    static MobSpawnTrigger* Spawner(int id) { return SceneObjectManager::Instance().GetMobSpawnTrigger(id); }
    MarkSceneObject* Furnace() const { return Man::Checkpoint()->getSceneObject(_data->sceneObjId); }
    // OnHandle switches this on and AfterWakeUp off; in between the boss can't be hurt or
    // targeted, and its plate is hidden.
    void SetComa(bool isDown) {
        SetHeld(isDown, {Value::Invincible, Value::Not_Targetable, Value::IgnorFight});
        HidePlate(isDown);
    }

    // Starts a phase. The count goes up first because later methods index their lists by mState -
    // 1: the second threshold makes it 2, so the coma lasts comaTime[1] and the mobs come from
    // mobID2.
    void OnHandle(const base::Variant&) {
        ++mState;
        const Role* partner = Man::Roles()->FindRoleByStaticID(_data->quarkID);
        // Null if the partner isn't there or runs another script; the phase then goes on without
        // it.
        if (auto* quark = partner ? dynamic_cast<AIBossQuark*>(partner->AI().CurrentAI()) : nullptr)
            quark->StartAction();
        // Begun as a step and not merely as a state, so that ResumeStep can enter it again.
        BeginStep(GoTo("coma"));
        SetComa(true);
        SendLevelMessage(_data->closeMsg);
    }
    // The mobs are let loose only when the fainting clip is over. IDs without a spawner are passed
    // over.
    bool AfterComa() {
        for (const int spawnerID : Spawners())
            if (MobSpawnTrigger* spawner = Spawner(spawnerID)) spawner->Active();
        mTimeCount = 0;
        return BeginStep(GoTo("comaing"));
    }
    // Asked again and again by the "comaing" state, where false means to go on lying. The time
    // starts with that state and doesn't include the fainting clip.
    bool CheckComa() {
        if ((mTimeCount += Time::Delta()) < EntryOf(_data->comaTime, mState - 1)) return false;
        if (MarkSceneObject* furnace = Furnace()) {
            furnace->SetActive(true);
            Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, furnace->Position(), _data->bornSound, 1);
        }
        return BeginStep(GoTo("wakeup")); // and what it devours
    }
    // Makes the boss vulnerable again, then looks for prey: a spawner with 5 roles in total and 3
    // dead has some, one with 5 dead has none. No new step begins for the devouring, so "wakeup"
    // remains the step until the wait after it. Without prey, or if the skill can't be cast, the
    // wait begins at once with 0 seconds.
    bool AfterWakeUp() {
        SetComa(false);
        const bool hasPrey = std::ranges::any_of(
            Spawners(), [](int id) { return Spawner(id) && Spawner(id)->DeadCount() < Spawner(id)->TotalRoleCount; });
        return (hasPrey && TryUseSkill(_data->shihunID, "shihun")) || WaitForFurnace(0);
    }
    // Prepares a wait in two parts, one before the message and one after it. The flag has to be
    // cleared here, or a later phase would skip its message.
    bool WaitForFurnace(float seconds) {
        mTimeCount = 0;
        mHasAnnounced = false;
        mShiHunWaitTime = seconds;
        return BeginStep(GoTo("idleAfterShihun"));
    }
    // Runs out twice: the first time it sends the message and starts the second part, the second
    // time it starts the furnace. With a shihunWaitTime of 1 and 3, the message comes 1 second
    // after the devouring and the furnace 3 seconds later; without prey the message comes at once.
    bool UpdateAfterShihun() {
        if ((mTimeCount += Time::Delta()) < mShiHunWaitTime) return false;
        if (std::exchange(mHasAnnounced, true)) {
            // Still true from the phase before; without this the furnace would fire in the first
            // phase alone.
            mIsFurnaceFired = false;
            return BeginStep(GoTo("furnaceAction"));
        }
        // A phase beyond the end of the list takes the first message: with two messages, phase 3
        // sends entry 0.
        SendLevelMessage(EntryOf(_data->AfterShiHunMsg, mState <= std::ssize(_data->AfterShiHunMsg) ? mState - 1 : 0));
        mShiHunWaitTime = EntryOf(_data->shihunWaitTime, 1);
        mTimeCount = 0;
        return false;
    }
    // Fires once, when the clip has reached its share: with a furnaceTime of 0.5, halfway. The
    // progress is tested before the flag is taken, or the flag would be used up on the first call.
    // It returns false even after firing, so that the clip plays on to its end, where the step is
    // closed.
    bool UpdateFurnace() {
        constexpr int FurnaceShake = 300024;
        if (_role->Animation().GetCurrentAnimationProgress() < _data->furnaceTime ||
            std::exchange(mIsFurnaceFired, true))
            return false;
        SendLevelMessage(_data->openMsg);
        // Without an openMsg the furnace stays shown.
        if (MarkSceneObject* furnace = _data->openMsg.empty() ? nullptr : Furnace()) furnace->SetActive(false);
        const auto* shakes = ShakePlayConfig::Instance().GetData(FurnaceShake);
        const auto shake = shakes ? EntryOf(*shakes, 0) : nullptr;
        if (auto* camera = CamerasManager::Current(); camera && shake)
            camera->Shake().StartShake(shake->range, _role->Position(), shake->time, shake->randomStrength,
                                       shake->fadeIn);
        return false;
    }

    int mState = 0; // the phase
    float mTimeCount = 0, mShiHunWaitTime = 0;
    bool mHasAnnounced = false, mIsFurnaceFired = false;
};

struct AIMoFaShenDianBossData : BaseFightAIData {
    // The numbers count the player's kills; below 0 there is no such step, and without a flash none at all.
    int spellNum = 0;
    Float3 pointA, angleA;
    std::string message; // after the flash
    int skillID = 0, flashSkillB = 0;
    Float3 angleB;
    int talkNum = 0;
    std::string storymsg;
    int flyNum = 0;
    std::string flyupAction;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("spellNum", spellNum);
        v("pointA", pointA);
        v("angleA", angleA);
        v("message", message);
        v("skillID", skillID);
        v("flashSkillB", flashSkillB);
        v("angleB", angleB);
        v("talkNum", talkNum);
        v("storymsg", storymsg);
        v("flyNum", flyNum);
        v("flyupAction", flyupAction);
    }
};

/// Stands out of reach, and takes its steps as the player kills others.
class AIMoFaShenDianBoss : public WithRow<AIMoFaShenDianBossData, FightRules> {
    // Unplaced lasts until the first StartBehaviour, Placed until the flash has succeeded.
    enum class Step { Unplaced, Placed, Flashed };

    void OnStart() override {
        FightRules::OnStart();
        SetHeld(true, {Value::Not_Targetable, Value::Invincible});
        InitSkill(std::array{_data->skillID, _data->flashSkillB});
        State<AiStateIdle>("idle", Bind(&AIMoFaShenDianBoss::IsEnough));
        State<AiStateGoUseSkill>("spellSkill", {}, GoTo("idle"));
        // The step changes on success, not when the cast begins, so a flash that was broken off
        // leaves it Placed and can be tried again.
        State<AiStateGoUseSkill>("flashSkill").AddSuccessTransitionInfo([this] {
            state = Step::Flashed;
            _role->SetRotationEuler(Vec3(_data->angleB));
            SendLevelMessage(_data->message);
            return TryUseSkill(_data->skillID, "spellSkill");
        });
        ClipState("flyUpAction", _data->flyupAction, {}, [] { return true; }); // it stays up
    }
    // The first call only puts it in its place; the next one enters idle, where the kills are
    // counted. Once it has flown up, idle is refused, which keeps it from coming back down.
    bool StartBehaviour() override {
        if (state != Step::Unplaced) return (state == Step::Placed || !mFly) && ChangeState("idle");
        _role->SetPosition(Vec3(_data->pointA));
        _role->SetRotationEuler(Vec3(_data->angleA));
        state = Step::Placed;
        return true;
    }
    // Checked from idle; takes at most one step at a time, in the order flash, talk, flight.
    bool IsEnough() {
        const MainPlayer* player = Man::Roles()->Current();
        const int total = player ? player->PlayerBattle().KillCount() : 0;
        // Counting starts at the first check, not at 0: with 12 kills by then and a spellNum of 5,
        // the flash is due at 17.
        if (!mLastKillNum) mLastKillNum = total;
        // The flag comes last in the condition, so it is taken only when the step is really due,
        // and the step happens once.
        const auto isDue = [&](int kills, bool& isTaken) {
            return kills >= 0 && total - *mLastKillNum >= kills && !std::exchange(isTaken, true);
        };
        // Nobody is a target while he finishes somebody off, so this may have to wait.
        if (_data->spellNum > 0 && state != Step::Flashed && total - *mLastKillNum >= _data->spellNum &&
            TryUseSkill(_data->flashSkillB, "flashSkill"))
            return true;
        // Talk and flight wait for the flash; only a negative spellNum lets them come without one.
        if (state != Step::Flashed && _data->spellNum >= 0) return false;
        // If both are due, the talk goes first and the flight is left for a later check.
        if (!isDue(_data->talkNum, mTalk)) return isDue(_data->flyNum, mFly) && ChangeState("flyUpAction");
        SendLevelMessage(_data->storymsg);
        return true;
    }

    Step state = Step::Unplaced;
    // Empty until the first check, because 0 is a valid count to start from.
    std::optional<int> mLastKillNum; // when it began to count
    bool mTalk = false, mFly = false;
};

struct AIKenruisData : BaseFightAIData {
    // By stage: skills of the role's row, how far the enemy has to be for each, and whether it backs off for that.
    std::vector<int> stage1Skills, stage2Skills, stage3Skills;
    std::vector<float> stage1SkillMinDis, stage2SkillMinDis, stage3SkillMinDis;
    std::vector<bool> stage1AutoBack, stage2AutoBack, stage3AutoBack;
    float stage1HP = 0;
    int stage1EndQTE = 0; // a story
    int stage2ChangeSkill = 0, stage2SuccessSKill = 0, stage2FailSkill = 0;
    // Added to the threshold of the current chain, not to the health that is left.
    float stage2AddHPPecent = 0;
    float stage2HP1 = 0, stage2HP2 = 0;
    int connectRoleID1 = 0, connectRoleID2 = 0;
    int stage3ChangeSkill = 0;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("stage1Skills", stage1Skills, base::StoredArray());
        v("stage1SkillMinDis", stage1SkillMinDis, base::StoredArray());
        v("stage1AutoBack", stage1AutoBack, base::StoredArray());
        v("stage2Skills", stage2Skills, base::StoredArray());
        v("stage2SkillMinDis", stage2SkillMinDis, base::StoredArray());
        v("stage2AutoBack", stage2AutoBack, base::StoredArray());
        v("stage3Skills", stage3Skills, base::StoredArray());
        v("stage3SkillMinDis", stage3SkillMinDis, base::StoredArray());
        v("stage3AutoBack", stage3AutoBack, base::StoredArray());
        v("stage1HP", stage1HP);
        v("stage1EndQTE", stage1EndQTE);
        v("stage2ChangeSkill", stage2ChangeSkill);
        v("stage2SuccessSKill", stage2SuccessSKill);
        v("stage2FailSkill", stage2FailSkill);
        v("stage2AddHPPecent", stage2AddHPPecent);
        v("stage2HP1", stage2HP1);
        v("connectRoleID1", connectRoleID1);
        v("stage2HP2", stage2HP2);
        v("connectRoleID2", connectRoleID2);
        v("stage3ChangeSkill", stage3ChangeSkill);
    }
};

/// Three stages. In the second it heals by a chain to another role, again and again until that one is killed; and the
/// same with a second chain. The third begins in place of its death.
class AIKenruis : public WithRow<AIKenruisData, FightRules> {
    using Self = AIKenruis;
    static constexpr int CounteredSkill = 2401110, SecondLastSkill = 240124, CounterSkill = 2401112,
                         ChainEffect = 911447420;
    // Both are indexed by chain, which is 0 or 1.
    static constexpr int ChainBegins[]{1020637, 1020632}, ChainBreaks[]{1020633, 1020634},
        LastStageBegins = 1020621; // dialogues

    void OnStart() override {
        FightRules::OnStart();
        _role->Motion().SetEnableAvoid(false);
        State<AIStateGoUseComboAttack>("combo", {}, {}, 0.f);
        State<AiStateGoUseSkill>("normalSkill");
        State<AiStateIdle>("idle", [this] {
            if (HaveTarget()) StateMachine().StopCurrentState();
            return false;
        });
        State<AiStateFocusTarget>("lookTarget", Bind(&Self::TryAttack));
        // Kept at hand because the length differs by skill: TrySkill sets it before each entry,
        // and the 10 is only a start value. At the end of the flight the skill it fled for is
        // cast.
        fleeToSpell = &State<AIStateFleePoint>(
            "fleeToSpell", {}, [this] { return CastNormal(fleeSkillID); }, 10.f);
        for (const char* name : {"staySkill", "rotateSkill"}) State<AiStateUseSkill>(name);
        // One state for each chain; success means that the cast ran through before the other role
        // died.
        for (const char* name : {"chainSkill1", "chainSkill2"})
            State<AiStateUseSkill>(name).AddSuccessTransitionInfo(Bind(&Self::SuccessChain));
        AddThreshold(_data->stage1HP, Bind(&Self::StartFirstQTE));
        if (auto* camera = CamerasManager::Current()) camera->SetCameraMod(Engine::Camera::CAMERA_MOD::NONE, false);
        FrameBoth();
        _role->Body().AlwaysRender(true);
    }
    // The chained role and the player's skill both hold callbacks into this object, so they are
    // taken back here, as is the lent skill. The camera gets back the mode that OnStart took away.
    void OnDestroy() override {
        FightRules::OnDestroy();
        StopListening();
        if (counter_) {
            counter_->OnSpellEnd.Remove(Bind(&Self::RemoveTempSkill));
            RemoveTempSkill(*counter_);
        }
        if (auto* camera = CamerasManager::Current()) {
            camera->SetCameraMod(Engine::Camera::CAMERA_MOD::AUTO, false);
            camera->ResetToDefautMod();
        }
    }
    void FrameBoth() const {
        auto* camera = CamerasManager::Current();
        if (Role* player = Man::Roles()->Current(); player && camera) camera->StartFolowTwo(player, _role);
    }
    // An unfinished chain is resumed before any attack is considered.
    bool StartBehaviour() override {
        FrameBoth();
        FindTarget();
        if (ResumeStep()) return true;
        return HaveTarget() ? TryAttack() || ChangeState("lookTarget") : ChangeState("idle");
    }

    // Doesn't ask whether the skill is ready; TrySkill does that before it chooses.
    bool Cast(int skillID, std::string_view state) {
        SetCurrentUseSkill(skillID);
        return ChangeState(state);
    }
    // The countered skill has to pass through here or be followed by AddTempSkill, as in
    // TryAttack; otherwise the player gets no answer to it.
    bool CastNormal(int skillID) {
        if (!Cast(skillID, "normalSkill")) return false;
        if (skillID == CounteredSkill) AddTempSkill();
        return true;
    }
    // In stage 3 the countered skill is tried first, then SecondLastSkill, then the list. In each
    // stage the combo is what remains if nothing else starts.
    bool TryAttack() {
        const AIKenruisData& row = *_data;
        if (stage == 3 && TryUseSkill(CounteredSkill, "normalSkill")) {
            AddTempSkill();
            return true;
        }
        return (stage == 1   ? TrySkill(row.stage1Skills, row.stage1SkillMinDis, row.stage1AutoBack)
                : stage == 2 ? TrySkill(row.stage2Skills, row.stage2SkillMinDis, row.stage2AutoBack)
                             : TryUseSkill(SecondLastSkill, "normalSkill") ||
                                   TrySkill(row.stage3Skills, row.stage3SkillMinDis, row.stage3AutoBack)) ||
               ChangeState("combo");
    }
    // Casts the first ready skill for which the enemy is far enough away, and backs off only if
    // there is none. At a distance of 4, with minimums of 6 and 8 that both allow backing off, the
    // last one wins and the flight length is 8 * 1.2 = 9.6; a third skill with a minimum of 3
    // would be cast at once instead. It needs a current target, whose position it reads.
    bool TrySkill(const std::vector<int>& skills, const std::vector<float>& minDis, const std::vector<bool>& autoBack) {
        constexpr float BackOffMargin = 1.2f;
        const float distance = CalculateTargetDis(CurrentTarget());
        float backOff = 0;
        for (std::size_t i = 0; i < skills.size(); ++i) {
            if (!Skills().IsSpellAvalible(skills[i])) continue;
            const float least = EntryOf(minDis, i);
            if (least <= 0 || distance >= least) {
                if (CastNormal(skills[i])) return true;
            } else if (EntryOf(autoBack, i)) {
                fleeSkillID = skills[i];
                backOff = least * BackOffMargin;
            }
        }
        if (backOff == 0) return false;
        fleeToSpell->SetFleeLength(backOff);
        _controller->CurrentFleePos = CurrentTarget()->Position();
        return ChangeState("fleeToSpell");
    }

    void AddTempSkill() { timerCollection.GetTimer<Utils::DelayTimer>(2, Bind(&Self::DelayAddSkill))->Active(); }
    // The skill is lent after a delay, so the player is looked up again; if there is none,
    // counter_ becomes null and nothing is hooked up.
    void DelayAddSkill(Utils::Timer&) {
        const Role* player = Man::Roles()->Current();
        counter_ = player ? player->Skill()->SetTempSkill(CounterSkill) : nullptr;
        if (!counter_) return;
        // Removed before it is added, so the handler is there once even if the same instance is
        // lent again.
        counter_->OnSpellEnd.Remove(Bind(&Self::RemoveTempSkill));
        counter_->OnSpellEnd.Add(Bind(&Self::RemoveTempSkill));
    }
    // Takes the skill away only if it is still the one lent here, so that another temporary skill
    // survives.
    void RemoveTempSkill(RoleSkillInstance&) {
        const Role* player = Man::Roles()->Current();
        if (player && player->Skill()->TempSkill() == CounterSkill) player->Skill()->RemoveTempSkill(false);
    }

    void ClearBuffs() const {
        if (RoleBuff* buffs = _role->Ele<RoleBuff>()) buffs->ClearAllBuff();
    }
    // End of stage 1: arms the first chain, whose threshold is stage2HP1, and plays the story.
    void StartFirstQTE(const base::Variant&) {
        ClearBuffs();
        ArmChain();
        stage = 2;
        Man::Story()->StartStory(_data->stage1EndQTE);
    }
    float ChainHP() const { return chain == 0 ? _data->stage2HP1 : _data->stage2HP2; }
    void ArmChain() { AddThreshold(ChainHP(), Bind(&Self::StartChain)); }
    // Finds the threshold by its share and callback, so it has to run before chain changes;
    // afterwards ChainHP would name the other one.
    void DisarmChain() { RemoveHPHPEvent(ChainHP(), Bind(&Self::StartChain)); }
    // The reference is cleared first, so a second call does nothing.
    void StopListening() {
        if (const auto role = std::exchange(chained_, nullptr))
            role->RmvEvent(EventNotify::Death, Bind(&Self::FailChain));
    }
    // Begins the cast as a step, so that it is taken up again after an interruption until
    // SuccessChain or FailChain ends it. If the other role isn't found, the cast runs all the
    // same, with no death to break it.
    void StartChain(const base::Variant&) {
        StopAllBev();
        ClearBuffs();
        BeginStep([this] { return Cast(_data->stage2ChangeSkill, chain == 0 ? "chainSkill1" : "chainSkill2"); });
        chained_ = Man::Roles()->FindRoleByStaticID(chain == 0 ? _data->connectRoleID1 : _data->connectRoleID2);
        ActiveChain(true);
        if (chained_) chained_->AddEvent(EventNotify::Death, Bind(&Self::FailChain));
        Man::Chat()->ShowChatStory(ChainBegins[chain], 0);
    }
    // While the chain is on, the other role can be hurt and its display is shown; switching it off
    // makes that role invincible again and ends the effect.
    void ActiveChain(bool active) {
        if (!chained_) return;
        chained_->SetStateValueStrict(!active, {Value::IgnorFight, Value::Invincible});
        chained_->UI().ActiveRender(active);
        if (active)
            bindEffectid = chained_->Body().BindEffect(ChainEffect, CHILD_EFFECT_POINT::HEAD);
        else
            EndEffect(bindEffectid, false);
    }
    // The cast ran through: the boss heals, and the same chain is armed again. A threshold of 0.5
    // with 0.2 to add sets the health to 0.7, so the chain returns when it falls to 0.5 once more.
    // ActiveChain has to come before StopListening, which clears the role it works on.
    bool SuccessChain() {
        EndStep();
        ActiveChain(false);
        StopListening();
        DisarmChain();
        ArmChain();
        _role->Ele<RoleBattle>()->SetHPByPecent(_data->stage2AddHPPecent + ChainHP());
        return Cast(_data->stage2SuccessSKill, "rotateSkill");
    }
    // The chained role has died. Its reference is dropped first, so nothing below touches it, and
    // the step is ended, or StartBehaviour would resume the chain. The old number is kept for the
    // choice and the dialogue, because chain changes in between.
    void FailChain(EventNotify, Role&, const RoleEventParam*) {
        const int broken = chain;
        chained_ = nullptr;
        EndStep();
        StopAllBev();
        DisarmChain();
        chain = 1;
        // The first break arms the second chain; the second one arranges that the boss's next
        // death calls StartLast instead.
        broken == 0 ? ArmChain() : SetDeadEvent(true, 1, Bind(&Self::StartLast));
        Cast(_data->stage2FailSkill, "staySkill");
        Man::Chat()->ShowChatStory(ChainBreaks[broken], 0);
    }
    // Runs in place of the death. From here on TryAttack uses the skills of stage 3, and the
    // level's camera triggers are switched off.
    void StartLast(const base::Variant&) {
        ClearBuffs();
        StopAllBev();
        Cast(_data->stage3ChangeSkill, "staySkill");
        stage = 3;
        TriggerManager::Instance().EnableTrigger(typeid(CameraTrigger), false);
        Man::Chat()->ShowChatStory(LastStageBegins, 0);
    }

    int stage = 1, chain = 0;
    base::Ref<AIStateFleePoint> fleeToSpell;
    // The skill to cast after backing off, and the effect that ActiveChain has to end.
    int fleeSkillID = 0, bindEffectid = -1;
    base::Ref<Role> chained_;
    base::Ref<RoleSkillInstance> counter_; // the player's
};

} // namespace

// The furnace boss recognizes its partner by class, so the partner's role has to run the script
// registered as AIBossQuark.
void RegisterStagedBossAIs() {
    RegisterScript<AIBossQuark, BaseAI>("AIBossQuark");
    RegisterScript<AIBossGuLuSi, BaseAI>("AIBossGuLuSi");
    RegisterScript<AIMoFaShenDianBoss, BaseAI>("AIMoFaShenDianBoss");
    RegisterScript<AIKenruis, BaseAI>("AIKenruis");
}
