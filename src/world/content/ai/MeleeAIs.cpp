// Monsters that run up to their enemy, and those of them that act when their HP fall.

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/SkillConfig.h"
#include "world/targeting/TargetCollector.h"

using engine::Time;
using Value = RoleStateValue;

namespace {

// Used below to keep skills reserved for a share of the HP out of the random choice.
bool IsListed(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

struct AIEnemyJZData : BaseFightAIData {};

/// The usual monster.
class AIEnemyJZ : public WithRow<AIEnemyJZData, FollowRules, BaseFightAIData> {};

// The base reads its own fields first in Fields, and then each member is tied to its stored name.
// A new member has to be added in both places, or it keeps its default.
struct AIEnemyWithOneRushSkillData : BaseFightAIData {
    int attackID = 0, rushSkillID = 0;
    float rushMinDis = 0;
    std::vector<int> otherSkillID;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("attackID", attackID);
        v("rushSkillID", rushSkillID);
        v("rushMinDis", rushMinDis);
        v("otherSkillID", otherSkillID, base::StoredArray());
    }
};

/// Rushes at an enemy who is far, also when it is on its way with another skill.
class AIEnemyWithOneRushSkill : public WithRow<AIEnemyWithOneRushSkillData, FightRules> {
    void OnStart() override {
        FightRules::OnStart();
        AddSkill(_data->attackID, true, true);
        AddSkill(_data->rushSkillID, false, true);
        InitSkill(_data->otherSkillID);
        AddIdleAndFocus();
        // The check of the current skill keeps a rush that is already on its way from being
        // started over by its own approach.
        AddSpell().AddApproachTransitionInfo(
            [this] { return CurrentUseSkill() != _data->rushSkillID && TryRushSpell(); });
    }
    // The conditions run from left to right and the cast comes last, so nothing is started unless
    // all the others hold. An ID of zero or less means that the monster has no rush.
    bool TryRushSpell() {
        return _data->rushSkillID > 0 && TargetIsFartherThan(_data->rushMinDis) && ReachSKillTime() &&
               TryUseSkill(_data->rushSkillID, "spell");
    }
    // The rush comes first, then the other skills in their stored order. The default attack
    // doesn't ask ReachSKillTime, so it fills the time in which no skill is due.
    bool TrySpell() override {
        return TryRushSpell() || (ReachSKillTime() && TryInOrder(_data->otherSkillID)) || TryDefaultAttack();
    }
};

// The lists belong together by position: entry 1 of each describes the second phase. Only as many
// phases exist as both triggerHP and skills have entries.
struct AIHPEnemyJZData : AIEnemyJZData {
    // By phase.
    std::vector<float> triggerHP;
    // Its length decides how a phase runs: one with an entry here sends it and waits, one beyond
    // the end casts at once.
    std::vector<std::string> msg;
    std::vector<float> waitTime; // after the message
    std::vector<int> skills;

    template<class V>
    void Fields(V& v) {
        AIEnemyJZData::Fields(v);
        v("triggerHP", triggerHP, base::StoredArray());
        v("msg", msg, base::StoredArray());
        v("waitTime", waitTime, base::StoredArray());
        v("skills", skills, base::StoredArray());
    }
};

/// Casts a skill of its own at each share of its HP, and can't be harmed below a quarter of them.
class AIHPEnemyJZ : public WithRow<AIHPEnemyJZData, AIEnemyJZ> {
    static constexpr float InvincibleHP = 0.25f;

    void OnStart() override {
        AIEnemyJZ::OnStart();
        InitSkill(_data->skills);
        // With three skills and two shares there are two flags, so the loop in OnUpdate never
        // reads past the end of either list.
        mActived.assign(std::min(_data->skills.size(), _data->triggerHP.size()), false);
        State<AiStateIdle>("waitWhile", Bind(&AIHPEnemyJZ::InWait));
        for (const float share : _data->triggerHP) AddThreshold(share, {}); // only holds the HP until the next update
    }
    // Invincibility is set before the return for a busy monster, so it also takes hold in the
    // middle of a cast. New phases have to wait until the monster is free, and since their flags
    // stay unset, they are found again in a later update.
    void OnUpdate() override {
        UpdateHPEvent();
        if (HasFallenTo(InvincibleHP)) SetHeld(true, {Value::Invincible});
        if (IsBusy()) return;
        for (std::size_t phase = 0; phase < mActived.size(); ++phase)
            if (!mActived[phase] && HasFallenTo(_data->triggerHP[phase])) StartPhase(phase);
    }
    void StartPhase(std::size_t phase) {
        // Set before anything is cast, so a phase begins once at most, whatever becomes of its
        // skill.
        mActived[phase] = true;
        if (phase >= _data->msg.size()) return void(TryUseSkill(_data->skills[phase], "spell"));
        SendLevelMessage(_data->msg[phase]);
        // A point in time, not a span: at 12 seconds with a wait of 1.5, InWait does nothing
        // before 13.5.
        mWaitEnd = Time::Now() + EntryOf(_data->waitTime, phase);
        mSpellSkillID = _data->skills[phase];
        BeginStep(GoTo("waitWhile"));
    }
    // A step that can be resumed goes before the usual start, so an interrupted wait isn't lost to
    // an ordinary attack.
    bool StartBehaviour() override { return ResumeStep() || AIEnemyJZ::StartBehaviour(); }
    // Once the time is up, this tries the skill at each check. While an animated or currently
    // refused skill doesn't begin, the step stays open. In all other cases the step ends, and if
    // no cast is running the usual behaviour starts. An ID without a row is neither animated nor
    // refused, so it can't hold the monster here forever.
    bool InWait() {
        if (Time::Now() < mWaitEnd) return false;
        const SkillBaseData* row = Skills().GetSkillBaseData(mSpellSkillID);
        const bool isCast = row && row->hasAnimation && row->useType != Skill_Use_Type::Passive;
        // Asked before the try, because a cast that goes through may itself make the skill
        // unavailable, and would then look like a refused one.
        const bool isRefused = row && !Skills().IsSpellAvalible(mSpellSkillID);
        const bool hasBegun = TryUseSkill(mSpellSkillID, "spell");
        if (!hasBegun && (isCast || isRefused)) return true; // until it succeeds
        EndStep();
        return hasBegun || AIEnemyJZ::StartBehaviour(); // one without a clip is over, and there may be none at all
    }
    // The phase skills are left out of the random choice, so they come only from StartPhase and
    // InWait.
    bool TrySpell() override {
        return (ReachSKillTime() && TryRandomSkill("spell", [this](int id) { return !IsListed(_data->skills, id); })) ||
               TryRestedAttack();
    }

    std::vector<bool> mActived;
    float mWaitEnd = 0;
    // Handed from StartPhase to InWait, which may run many updates later.
    int mSpellSkillID = 0;
};

/// Takes its skills in their order, and a step of its own at each of some shares of its HP.
template<class Data>
class SteppingAI : public WithRow<Data, FollowRules> {
protected:
    /// The steps count in the order in which the HP get there.
    virtual void TakeStep(int index) = 0;

    void OnStart() override {
        FollowRules::OnStart();
        // All shares use the same callback, and the counter tells the steps apart. With shares of
        // 0.3 and 0.7, falling HP reach 0.7 first, which becomes step 0. So the lists by step have
        // to follow the falling HP, not the order of explodeHP.
        for (const float share : this->_data->explodeHP)
            this->AddThreshold(share, [this](const base::Variant&) { TakeStep(mIndex++); });
    }
    bool TrySpell() override {
        return (this->ReachSKillTime() && this->TryInOrder(this->DefaultSkills())) || this->TryRestedAttack();
    }

private:
    // It is raised before TakeStep runs, so a further step set off from within one would already
    // get the next number.
    int mIndex = 0;
};

struct AIHPBomberData : BaseFightAIData {
    // By step.
    std::vector<float> explodeHP;
    // Each list may be shorter than explodeHP: a step beyond its end goes without that effect.
    std::vector<int> buffid, explodeSkill, triggerId;
    std::vector<std::string> messages;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("explodeHP", explodeHP, base::StoredArray());
        v("buffid", buffid, base::StoredArray());
        v("explodeSkill", explodeSkill, base::StoredArray());
        v("triggerId", triggerId, base::StoredArray());
        v("messages", messages, base::StoredArray());
    }
};

class AIHPBomber : public SteppingAI<AIHPBomberData> {
    void OnStart() override {
        SteppingAI::OnStart();
        InitSkill(_data->explodeSkill);
    }
    // The effects don't depend on one another. With one skill and two messages, the second step
    // sends its message without breaking off what the monster is doing.
    void TakeStep(int index) override {
        if (index < std::ssize(_data->explodeSkill)) {
            StopAllBev();
            TryUseSkill(EntryOf(_data->explodeSkill, index), "spell");
        }
        SendLevelMessage(EntryOf(_data->messages, index));
        // A monster that is gone or dead gets no buff, but the message before it and the trigger
        // after it are still sent.
        if (RoleBuff* buffs = _role && !_role->IsDead() ? _role->Ele<RoleBuff>() : nullptr;
            buffs && index < std::ssize(_data->buffid))
            buffs->TryAddBuff(BuffInfo(EntryOf(_data->buffid, index), _role->Owner()));
        if (index < std::ssize(_data->triggerId)) TellSceneObject(EntryOf(_data->triggerId, index), "Active");
    }
};

struct AIMoFaShenDianStoneData : BaseFightAIData {
    // By step.
    std::vector<float> explodeHP;
    std::vector<int> skills;
    std::vector<std::string> messages;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("explodeHP", explodeHP, base::StoredArray());
        v("skills", skills, base::StoredArray());
        v("messages", messages, base::StoredArray());
    }
};

class AIMoFaShenDianStone : public SteppingAI<AIMoFaShenDianStoneData> {
    void OnStart() override {
        SteppingAI::OnStart();
        InitSkill(_data->skills, false);
    }
    void TakeStep(int index) override {
        // A skill of zero marks a step that only sends its message, and leaves the running
        // behaviour alone.
        if (const int skill = EntryOf(_data->skills, index)) {
            StopAllBev();
            TryUseSkill(skill, "spell");
        }
        SendLevelMessage(EntryOf(_data->messages, index));
    }
};

struct AIFuHuaZhiYuanData : BaseFightAIData {
    std::vector<float> triggerHP; // the first is not used: that skill comes at the start
    std::vector<int> skills;

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("triggerHP", triggerHP, base::StoredArray());
        v("skills", skills, base::StoredArray());
    }
};

/// Casts from where it stands, and the next of its own skills at each share of its HP.
class AIFuHuaZhiYuan : public WithRow<AIFuHuaZhiYuanData, FightRules> {
    void OnStart() override {
        FightRules::OnStart();
        InitTableSkills();
        InitSkill(_data->skills);
        // Starts at 1 because StartBehaviour uses up the first skill. With three shares, two
        // thresholds are set, which go on to the second and third skill. Without skills none is
        // set.
        for (std::size_t i = 1; i < _data->triggerHP.size() && !_data->skills.empty(); ++i)
            AddThreshold(_data->triggerHP[i], [this](const base::Variant&) { UseSkill(); });
        State<AiStateUseSkill>("spell", {}, [this] { return TrySpell() || ChangeState("idleAWhile"); });
        State<AiStateIdle>("idleAWhile", [this] { return ReachIdleAWhileTime() && TrySpell(); });
    }
    bool StartBehaviour() override {
        StartAWhileIdle(); // for after the first skill, too
        // Holds only until the first skill has been tried. Every later start looks for an enemy
        // and idles instead.
        if (mIndex == 0) {
            UseSkill();
            return true;
        }
        FindEnemyTarget();
        return ChangeState("idleAWhile");
    }
    // The index moves on whether or not the cast begins, so a skill that fails is passed over and
    // not tried again.
    void UseSkill() { TryUseSkill(EntryOf(_data->skills, mIndex++), "spell"); }
    // Its own skills are left out, so that they come only through UseSkill.
    bool TrySpell() override {
        return (ReachSKillTime() && TryRandomSkill("spell", [this](int id) { return !IsListed(_data->skills, id); })) ||
               TryRestedAttack();
    }

    int mIndex = 0;
};

struct AIYingLingDianBossData : AIEnemyJZData {
    float eventHP = 0;
    std::vector<std::string> msgs;
    std::vector<int> bossIDs; // they die then, if there are messages

    template<class V>
    void Fields(V& v) {
        AIEnemyJZData::Fields(v);
        v("eventHP", eventHP);
        v("msgs", msgs, base::StoredArray());
        v("bossIDs", bossIDs, base::StoredArray());
    }
};

/// From a share of its HP on it is out of reach for good, and takes turns at casting with the others of its kind.
class AIYingLingDianBoss : public WithRow<AIYingLingDianBossData, AIEnemyJZ> {
    // It changes once, in OnHandle, and nothing here sets it back. StartBehaviour and TrySpell
    // both choose their branch by it.
    enum class BossState { Normal, Invincible };

    void OnStart() override {
        AIEnemyJZ::OnStart();
        State<AiStateIdle>("InvincibleIdle", [this] { return CheckOtherIdle() && TrySpell(); });
        // After each cast it goes back to InvincibleIdle and has to pass CheckOtherIdle again,
        // which gives the others a turn.
        State<AiStateGoUseSkill>("InvincibleSpell", {}, GoTo("InvincibleIdle"));
        AddThreshold(_data->eventHP, Bind(&AIYingLingDianBoss::OnHandle));
    }
    void OnHandle(const base::Variant&) {
        // Has to come before the change of state, since TrySpell, called from InvincibleIdle,
        // would otherwise still take the normal branch.
        mCurrentState = BossState::Invincible;
        SetHeld(true, {Value::Invincible, Value::Not_Targetable});
        ChangeState("InvincibleIdle");
        if (_data->msgs.empty()) return;
        for (const std::string& message : _data->msgs) SendLevelMessage(message);
        for (const int bossID : _data->bossIDs)
            if (Role* other = bossID > 0 ? Man::Roles()->FindRoleByStaticID(bossID) : nullptr) other->Die();
    }
    bool StartBehaviour() override {
        return mCurrentState == BossState::Normal ? AIEnemyJZ::StartBehaviour()
                                                  : TrySpell() || ChangeState("InvincibleIdle");
    }
    // The second branch has no default attack to fall back on: when no skill is due, it fails and
    // the monster stays idle.
    bool TrySpell() override {
        return mCurrentState == BossState::Normal ? AIEnemyJZ::TrySpell()
                                                  : ReachSKillTime() && TryRandomSkill("InvincibleSpell");
    }
    // False as long as one target with this AI is doing anything but idling, even if that one is
    // still in its normal state. With two of them, the second waits until the first has finished
    // its cast. Roles with another AI don't count.
    static bool CheckOtherIdle() {
        return std::ranges::none_of(TargetCollector::Instance().Targets(), [](const auto& target) {
            const auto* role = dynamic_cast<const Role*>(target.Get());
            return role && dynamic_cast<AIYingLingDianBoss*>(role->AI().CurrentAI()) &&
                   !role->Behavior().template CurrentAs<Idle>();
        });
    }

    BossState mCurrentState = BossState::Normal;
};

} // namespace

// The classes above are local to this file, so a new one can be reached from outside only once it
// is registered here. SteppingAI is missing because it is just a base and leaves TakeStep open.
void RegisterMeleeAIs() {
    RegisterScript<AIEnemyJZ, BaseAI>("AIEnemyJZ");
    RegisterScript<AIEnemyWithOneRushSkill, BaseAI>("AIEnemyWithOneRushSkill");
    RegisterScript<AIHPEnemyJZ, BaseAI>("AIHPEnemyJZ");
    RegisterScript<AIHPBomber, BaseAI>("AIHPBomber");
    RegisterScript<AIMoFaShenDianStone, BaseAI>("AIMoFaShenDianStone");
    RegisterScript<AIFuHuaZhiYuan, BaseAI>("AIFuHuaZhiYuan");
    RegisterScript<AIYingLingDianBoss, BaseAI>("AIYingLingDianBoss");
}
