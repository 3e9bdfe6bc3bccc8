// Monsters that fight from afar.

#include "common/framework/Man.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicBox.h"
#include "logic/session/LogicClient.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"

namespace {

// Fight scripts for roles that shoot or cast from a distance, each a class on top of FightRules
// with a data row of its own. OnStart registers skills and named states, StartBehaviour looks for
// an enemy and picks a state, and the overrides of FocusState and TrySpell choose between casting,
// exploding and backing off. The script with a single target is driven by timers instead, which
// its target changes start and stop. RegisterRangedAIs makes the classes known by name.
struct AIEnemyYCSimpleData : BaseFightAIData {
    float keepDis = 0, fleeStopDis = 0;

    // Visits the base row's fields first, then its own; a field that isn't listed here stays
    // unseen by a visitor.
    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("keepDis", keepDis);
        v("fleeStopDis", fleeStopDis);
    }
};

/// Casts whatever is ready, without a rest, and backs away from an enemy who is near meanwhile.
class AIEnemyYCSimple : public WithRow<AIEnemyYCSimpleData, FightRules> {
protected:
    virtual void AddSkills() { InitTableSkills(); }
    /// What it does without an enemy, other than standing.
    virtual bool TryUnopposed() { return false; }

    void OnStart() override {
        FightRules::OnStart();
        AddSkills();
        // Without an enemy it asks TryUnopposed again, so what wasn't possible when the behaviour
        // began can still happen later.
        State<AiStateIdle>("idle", [this] { return HaveTarget() ? NoTargetState() : TryUnopposed(); });
        State<AiStateFocusTarget>("focus", Bind(&FightRules::FocusState));
        State<AiStateGoUseSkill>("spell");
        State<AIStateFlee>("flee", {}, {}, _data->fleeStopDis);
    }
    bool StartBehaviour() override {
        FindEnemyTarget();
        return HaveTarget() ? FocusState() || ChangeState("focus") : TryUnopposed() || ChangeState("idle");
    }
    bool TrySpell() override { return TryRandomSkill() || TryDefaultAttack(); }
    // The base rules go first, so it flees only when they found nothing to do: with a keepDis of
    // 5, from an enemy at 4 but not from one at 7.
    bool FocusState() override {
        return FightRules::FocusState() || (!TargetIsFartherThan(_data->keepDis) && ChangeState("flee"));
    }
};

struct AIEnemyYCAttackKnightData : AIEnemyYCSimpleData {
    int targetID = 0; // of the role table
    int targetSkill = 0;

    template<class V>
    void Fields(V& v) {
        AIEnemyYCSimpleData::Fields(v);
        v("targetID", targetID);
        v("targetSkill", targetSkill);
    }
};

/// Fights from afar; without an enemy it attacks one certain role.
class AIEnemyYCAttackKnight : public WithRow<AIEnemyYCAttackKnightData, AIEnemyYCSimple> {
    // Adds the skills one by one because the target's skill takes flags of its own; the loop runs
    // over a copy of the list.
    void AddSkills() override {
        // First: one that is the target's skill as well serves against enemies, too.
        for (const int id : std::vector(_role->Data().LocalDatas()->SkillID)) AddSkill(id, false, false);
        AddSkill(_data->targetSkill, false, true, false);
    }
    // The role is the current target only during this call, so that it doesn't pass for an enemy
    // afterwards. The result is therefore kept before the target is dropped. If the role isn't
    // alive, the caller goes on to idle.
    bool TryUnopposed() override {
        Role* knight = Man::Roles()->FindAlive(_data->targetID);
        if (!knight) return false;
        SetCurrentTarget(knight);
        const bool hasStarted = TryUseSkill(_data->targetSkill, "spell");
        AbortCurrentTarget();
        return hasStarted;
    }
};

struct AITowerData : BaseFightAIData {};

/// Never moves.
class AITower : public WithRow<AITowerData, FightRules, BaseFightAIData> {
    void OnStart() override {
        FightRules::OnStart();
        InitTableSkills();
        // Idle casts by itself, since no focus state is registered here.
        State<AiStateIdle>("idle", [this] { return HaveTarget() && TrySpell(); });
        State<AiStateUseSkill>("spell");
    }
    bool StartBehaviour() override {
        FindEnemyTarget();
        return FocusState();
    }
};

struct AIBomberData : BaseFightAIData {
    float keepDis = 0, explodeDis = 0;
    int explodeSkill = 0, yuanSkill = 0;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("keepDis", keepDis);
        v("explodeDis", explodeDis);
        v("explodeSkill", explodeSkill);
        v("yuanSkill", yuanSkill);
    }
};

/// Keeps its distance and shoots; blows itself up when the enemy gets too close.
class AIBomber : public WithRow<AIBomberData, FightRules> {
    void OnStart() override {
        // Flight ends 3 beyond the distance that starts it, so it doesn't begin again at once:
        // with a keepDis of 6 it runs until 9.
        constexpr float FleeMargin = 3;
        FightRules::OnStart();
        InitSkill(std::array{_data->explodeSkill, _data->yuanSkill});
        AddIdleAndFocus();
        AddSpell();
        State<AIStateFlee>("flee", {}, Bind(&FightRules::AfterAttack), _data->keepDis + FleeMargin);
    }
    // The order matters, as the closest range lies within the next. With an explodeDis of 2 and a
    // keepDis of 6 it explodes at 1, flees at 4 and shoots at 8. If the explosion can't be cast,
    // it falls through to fleeing.
    bool TrySpell() override {
        return (!TargetIsFartherThan(_data->explodeDis) && TryUseSkill(_data->explodeSkill, "spell")) ||
               (!TargetIsFartherThan(_data->keepDis) && ChangeState("flee")) || TryUseSkill(_data->yuanSkill, "spell");
    }
    bool FocusState() override {
        if (!HaveTarget()) RefreshTarget();
        return FightRules::FocusState();
    }
};

struct AIEnemyOneTargetData : BaseFightAIData {
    int targetID = 0;            // of the role table
    float attackTime = 0;        // from shot to shot
    float beforeWarningTime = 0; // the last part of that

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("targetID", targetID);
        v("attackTime", attackTime);
        v("beforeWarningTime", beforeWarningTime);
    }
};

/// Stands, and shoots at one certain role by the clock.
class AIEnemyOneTarget : public WithRow<AIEnemyOneTargetData, FightRules> {
public:
    // Looks the role up only when there is no target yet. A target already held has to pass the
    // same tests again, so it is lost once it turns friendly or is farther than lostTargetDis.
    void FindEnemyTarget() override {
        ITargetable* target = HaveTarget() ? CurrentTarget() : Man::Roles()->FindAlive(_data->targetID);
        const bool counts = target && !_role->IsFriendly(*target) && CalculateTargetDis(target) <= _data->lostTargetDis;
        SetCurrentTarget(counts ? target : nullptr);
    }

private:
    void OnStart() override {
        FightRules::OnStart();
        InitTableSkills();
        State<AiStateIdle>("idle");
        State<AiStateUseSkill>("spell");
    }
    void OnDestroy() override {
        // The timer calls back into this object and may not outlive it.
        FightRules::OnDestroy();
        StopTimer();
    }
    // Resuming starts the quiet part anew, however much of it or of the warning had passed.
    void OnPause(bool pause) override { pause ? StopTimer() : StartDelayTimer(); }
    bool StartBehaviour() override { return ChangeState("idle"); }
    // The first target ever gets only the warning, later ones the whole round. With an attackTime
    // of 5 and a warning of 2, the first shot comes after 2 seconds, the following ones 3 + 2
    // apart. A change straight from one target to another leaves the clock running.
    void OnEnemyTargetChange(ITargetable* before, ITargetable*) override {
        if (!HaveTarget()) return StopTimer();
        if (!before) std::exchange(firstFire, true) ? StartDelayTimer() : StartFireTimer();
    }
    bool TrySpell() override { return TryRandomSkill() || TryDefaultAttack(); }

    // Without a target nothing starts, and the clock rests until OnEnemyTargetChange sets it
    // going.
    void StartDelayTimer() {
        if (HaveTarget()) After(_data->attackTime - _data->beforeWarningTime, &AIEnemyOneTarget::StartFireTimer);
    }
    void StartFireTimer() {
        _data->beforeWarningTime == 0 ? Fire() : After(_data->beforeWarningTime, &AIEnemyOneTarget::Fire);
    }
    void Fire() {
        if (HaveTarget()) TrySpell();
        // Checked after the cast, so that no timer starts once the role is gone. A cast that
        // failed isn't made up for: the next try comes a round later.
        if (_role) StartDelayTimer();
    }
    // Quiet part and warning share one timer; stopping the old one first keeps a second chain of
    // shots from running beside it.
    void After(float seconds, void (AIEnemyOneTarget::*step)()) {
        StopTimer();
        timer = Utils::DelayTimer::Create(seconds, [next = Bind(step)](Utils::Timer&) { next(); });
    }
    void StopTimer() {
        if (timer) timer->Cleanup();
    }

    std::shared_ptr<Utils::DelayTimer> timer; // of the quiet part or of the warning
    // True from the first target on and not set back, so the short wait is given once.
    bool firstFire = false;
};

struct AIEnemyUseSkillThenDestroyData : BaseFightAIData {
    int specifiedSkillID1 = 0;
    std::string msg1;
    int specifiedSkillID2 = 0;
    std::string msg2, disappearAni;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("specifiedSkillID1", specifiedSkillID1);
        v("msg1", msg1);
        v("specifiedSkillID2", specifiedSkillID2);
        v("msg2", msg2);
        v("disappearAni", disappearAni);
    }
};

/// Casts two skills in turn. The first cast of each that an account ever sees comes with a message.
class AIEnemyUseSkillThenDestroy : public WithRow<AIEnemyUseSkillThenDestroyData, FightRules> {
    void OnStart() override {
        FightRules::OnStart();
        InitSkill(std::array{_data->specifiedSkillID1, _data->specifiedSkillID2});
        AddIdleAndFocus();
        for (const char* name : {"spellSkillA", "spellSkillB"})
            State<AiStateGoUseSkill>(name, {}, Bind(&AIEnemyUseSkillThenDestroy::AfterSkill));
        ClipState("disappear", _data->disappearAni, {}, [this] {
            _role->Die();
            return true;
        });
    }
    // Counts when a cast ends, so one that couldn't start leaves the turn where it was: 0 casts
    // the first skill, 1 the second, 2 the first again.
    bool AfterSkill() {
        ++mTimes;
        return ReachSKillTime() ? AfterAttack() : ChangeState("idle");
    }
    bool TrySpell() override {
        const bool isFirst = mTimes % 2 == 0;
        const int skillID = isFirst ? _data->specifiedSkillID1 : _data->specifiedSkillID2;
        if (!ReachSKillTime() || !Skills().IsSpellAvalible(skillID)) return false;
        // A skill without an animation may take effect without entering a state, so hasEntered
        // alone would miss its message.
        const bool isAtOnce = !Skills().GetSkillBaseData(skillID)->hasAnimation;
        const bool hasEntered = TryUseSkill(skillID, isFirst ? "spellSkillA" : "spellSkillB");
        if (hasEntered || isAtOnce) isFirst ? TellOnce(1, _data->msg1) : TellOnce(2, _data->msg2);
        return hasEntered;
    }
    // Each skill has its own flag in the player's settings; requesting it after the message is
    // what silences later casts.
    static void TellOnce(std::uint16_t flag, const std::string& message) {
        if (ClientLogic::LogicPlayer().GetSetting().CommonFlag.Get(flag)) return;
        SendLevelMessage(message);
        ClientLogic::LogicModule<ClientLogic::BaseLogic>().ClientDataFlag_Request(flag, true);
    }

    int mTimes = 0; // casts that have ended
};

} // namespace

// The classes sit in an unnamed namespace, so code elsewhere reaches them by these names.
void RegisterRangedAIs() {
    RegisterScript<AIEnemyYCSimple, BaseAI>("AIEnemyYCSimple");
    RegisterScript<AIEnemyYCAttackKnight, BaseAI>("AIEnemyYCAttackKnight");
    RegisterScript<AITower, BaseAI>("AITower");
    RegisterScript<AIBomber, BaseAI>("AIBomber");
    RegisterScript<AIEnemyOneTarget, BaseAI>("AIEnemyOneTarget");
    RegisterScript<AIEnemyUseSkillThenDestroy, BaseAI>("AIEnemyUseSkillThenDestroy");
}
