// Bosses that no harm kills: their fights end in quick-time events.

#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "world/content/Register.h"
#include "world/content/ai/FightRules.h"

using Value = RoleStateValue;

namespace {

struct AIJiaoHuanData : BaseFightAIData {
    float chaseDis = 0; // not used
    float stopChaseDis = 0;
    std::vector<int> attackID; // only the first
    std::vector<int> normalFirstStageSkills, normalSecondStageSkills;
    int yuanSkillID = 0; // for an enemy who is far
    float yuanSkillMinDis = 0;
    int middleSkillID = 0, lastSkillID = 0; // among those of the role's row
    float useMiddleSkillHPPecent = 0, useLastSkillHPPecent = 0;
    std::vector<int> middleQTEID, endQTEID;

    // Shows the columns to the visitor under their names, those of the base first. A field that is
    // missing here keeps the default it has above.
    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("chaseDis", chaseDis);
        v("stopChaseDis", stopChaseDis);
        v("attackID", attackID, base::StoredArray());
        v("normalFirstStageSkills", normalFirstStageSkills, base::StoredArray());
        v("normalSecondStageSkills", normalSecondStageSkills, base::StoredArray());
        v("yuanSkillID", yuanSkillID);
        v("yuanSkillMinDis", yuanSkillMinDis);
        v("middleSkillID", middleSkillID);
        v("lastSkillID", lastSkillID);
        v("useMiddleSkillHPPecent", useMiddleSkillHPPecent);
        v("useLastSkillHPPecent", useLastSkillHPPecent);
        v("middleQTEID", middleQTEID, base::StoredArray());
        v("endQTEID", endQTEID, base::StoredArray());
    }
};

/// Two stages by its HP, each of which ends with a skill and a quick-time event.
class AIJiaoHuan : public WithRow<AIJiaoHuanData, FightRules> {
    void OnStart() override {
        FightRules::OnStart();
        if (!_data->attackID.empty()) AddSkill(_data->attackID.front(), true, true);
        InitSkill(_data->normalFirstStageSkills);
        InitSkill(_data->normalSecondStageSkills);
        if (_data->yuanSkillID > 0) AddSkill(_data->yuanSkillID, false, false);
        // Held until Scripted::OnDestroy lowers it, since the fight is to end in the last event
        // and not by a blow.
        SetHeld(true, {Value::Cant_Dead});
        State<AiStateIdle>("idle", Bind(&FightRules::NoTargetState));
        State<AiStateFocusKeepDis>("focus", Bind(&FightRules::FocusState), {}, _data->stopChaseDis, _data->stopChaseDis,
                                   _data->choseTargetDis);
        AddSpell().AddApproachTransitionInfo(Bind(&AIJiaoHuan::TryYuanSpell));
        State<AiStateGoUseSkill>("middleSpell", {}, [this] { return StartQTE(_data->middleQTEID, middleTrigged); });
        State<AiStateGoUseSkill>("lastSkill", {}, [this] { return StartQTE(_data->endQTEID, lastTrigged); });
        AddSpell("yuanSpell");
    }
    // Replaces FightRules::OnUpdate, so UpdateHPEvent isn't called here; thresholds added to this
    // script would need that call. The middle skill is tried first: with shares of 0.5 and 0.1, a
    // blow that takes the HP from 0.6 to 0.05 still asks for "middleSpell" before "lastSkill".
    void OnUpdate() override {
        if (!TryOnce(middleTrigged, _data->useMiddleSkillHPPecent, _data->middleSkillID, "middleSpell"))
            TryOnce(lastTrigged, _data->useLastSkillHPPecent, _data->lastSkillID, "lastSkill");
    }
    /// Until its event has begun: something may cut the skill off before.
    bool TryOnce(bool isDone, float share, int skillID, std::string_view state) {
        // The flag isn't set here but in StartQTE, when the event begins. A skill that was cut off
        // is therefore tried again at a later update, as long as the HP is still at or under the
        // share.
        if (isDone || IsBusy() || HPPecent() > share) return false;
        // False would let OnUpdate go on to the last skill while the middle one still runs.
        if (IsIn(state)) return true;
        FindTarget();
        return TryUseSkill(skillID, state);
    }
    // isDone is the member flag itself, so the answer outlasts the call. If the player can't take
    // part now it stays false, and OnUpdate tries the whole skill again until an event can begin.
    // True is returned in both cases, as the end of the state has been dealt with.
    bool StartQTE(const std::vector<int>& ids, bool& isDone) {
        StateMachine().StopCurrentState(); // or the end of this state would be met again
        isDone = PlayerCanPlayQte();
        if (isDone) PlayQteByJob(*_role, ids);
        return true;
    }
    bool TrySpell() override {
        // The same limit as in TryOnce: at exactly this share the first stage is over and the
        // middle skill is due. The stage follows the HP alone, so a boss that is healed above the
        // share goes back to the first list.
        const bool isFirstStage = HPPecent() > _data->useMiddleSkillHPPecent;
        return (ReachSKillTime() &&
                TryInOrder(isFirstStage ? _data->normalFirstStageSkills : _data->normalSecondStageSkills)) ||
               TryYuanSpell() || (ReachAttackTime() && TryUseSkill(EntryOf(_data->attackID, 0), "spell"));
    }
    // Waits for the same ReachSKillTime as the stage lists. TrySpell asks it after them, so there
    // it gets its turn when none of theirs was cast; "spell" also has it as its approach
    // transition.
    bool TryYuanSpell() {
        return _data->yuanSkillID > 0 && ReachSKillTime() && TargetIsFartherThan(_data->yuanSkillMinDis) &&
               TryUseSkill(_data->yuanSkillID, "yuanSpell");
    }
    bool FocusState() override {
        // Looks once more for an enemy before the base rule gives up and goes to "idle".
        if (!HaveTarget()) RefreshTarget();
        return FightRules::FocusState();
    }

    // Once a flag is true TryOnce passes its skill over, so each of the two events begins once at
    // most.
    bool middleTrigged = false, lastTrigged = false;
};

struct AIScorpionData : BaseFightAIData {
    std::vector<int> attackID; // only the first
    std::vector<int> normalFirstStageSkills;
    std::vector<int> normalSecondStageSkills; // in turn; the first is also the last skill of all
    int storyID = 0;                          // not used
    float useLastSkillHPPecent = 0;
    std::vector<int> endQTEID;
    int stageID = 0; // of the level script

    template<class V>
    void Fields(V& v) {
        BaseFightAIData::Fields(v);
        v("attackID", attackID, base::StoredArray());
        v("normalFirstStageSkills", normalFirstStageSkills, base::StoredArray());
        v("normalSecondStageSkills", normalSecondStageSkills, base::StoredArray());
        v("storyID", storyID);
        v("useLastSkillHPPecent", useLastSkillHPPecent);
        v("endQTEID", endQTEID, base::StoredArray());
        v("stageID", stageID);
    }
};

/// Stands, and is invincible until the level script begins its second stage.
class AIScorpion : public WithRow<AIScorpionData, FightRules> {
    void OnStart() override {
        FightRules::OnStart();
        // OnDestroy has to deregister the same event and method, or the message could still reach
        // a script that is gone.
        Man::Event().Register(EventDefine::Boss_Stage_Active, Bind(&AIScorpion::OnBossStageActiveMsg));
        if (!_data->attackID.empty()) AddSkill(_data->attackID.front(), true, true);
        InitSkill(_data->normalFirstStageSkills);
        InitSkill(_data->normalSecondStageSkills);
        // Cant_Dead stays up until OnDestroy. Invincible comes down earlier, with the message for
        // stage 2.
        SetHeld(true, {Value::Cant_Dead, Value::Invincible});
        InitTableSkills();
        // There is no "focus" here: without a target or a skill to cast, the boss remains in
        // "idle", which goes on asking.
        State<AiStateIdle>("idle", [this] {
            FindTarget();
            return HaveTarget() && TrySpell();
        });
        // The next skill follows straight on the end of this one. If there is none to cast yet,
        // "idle" takes over the asking.
        State<AiStateUseSkill>("spell", {}, [this] {
            RefreshTarget();
            return (HaveTarget() && TrySpell()) || ChangeState("idle");
        });
        State<AiStateUseSkill>("lastSkill", {}, Bind(&AIScorpion::StartSecondQTE));
    }
    void OnDestroy() override {
        FightRules::OnDestroy();
        Man::Event().Deregister(EventDefine::Boss_Stage_Active, Bind(&AIScorpion::OnBossStageActiveMsg));
    }
    void OnBossStageActiveMsg(EventDefine, const base::VariantList& parameters) {
        // The stage is stored even when it isn't 2. TrySpell knows just 1 and 2, so a 3 would
        // leave the boss without normal skills. A message with no parameter, or with several,
        // leaves the stage as it was.
        if (parameters.size() != 1 || (bossStage = parameters.front().ToInt32()) != 2) return;
        SetHeld(false, {Value::Invincible});
        Man::Event().Send(EventDefine::Stage, {_data->stageID});
    }
    bool StartBehaviour() override {
        RefreshTarget();
        return FocusState();
    }
    void OnUpdate() override {
        // IsIn keeps a running last skill from being begun anew at each update. lastTrigged, which
        // StartSecondQTE sets, ends the asking altogether.
        if (lastTrigged || IsBusy() || HPPecent() > _data->useLastSkillHPPecent || IsIn("lastSkill")) return;
        FindTarget();
        TryUseSkill(EntryOf(_data->normalSecondStageSkills, 0), "lastSkill");
    }
    bool TrySpell() override {
        // An empty list has to be ruled out first, as TryRotation indexes it and takes a remainder
        // by its size. Unlike the first stage, this one has no attack to fall back on.
        if (bossStage == 2) return !_data->normalSecondStageSkills.empty() && ReachSKillTime() && TryRotation();
        return bossStage == 1 && ((ReachSKillTime() && TryInOrder(_data->normalFirstStageSkills)) ||
                                  (ReachAttackTime() && TryUseSkill(EntryOf(_data->attackID, 0), "spell")));
    }
    // Goes round the list, and puts the opener before either of two skills. The list 2002001,
    // 2002003 gives 2002006, 2002001, 2002003 and then 2002006 again. The opener doesn't move
    // skillIndex; preveSkillId is what lets the skill itself follow it. An opener that can't be
    // cast is left out, while a listed skill that can't be cast keeps its turn.
    bool TryRotation() {
        constexpr int Opener = 2002006, Opened[]{2002001, 2002004};
        const int next = _data->normalSecondStageSkills[skillIndex];
        if (std::ranges::count(Opened, next) != 0 && preveSkillId != Opener && TryUseSkill(Opener, "spell")) {
            preveSkillId = Opener;
            return true;
        }
        if (!TryUseSkill(next, "spell")) return false;
        preveSkillId = next;
        skillIndex = (skillIndex + 1) % _data->normalSecondStageSkills.size();
        return true;
    }
    bool StartSecondQTE() {
        StateMachine().StopCurrentState(); // or the end of this state would be met again
        lastTrigged = PlayerCanPlayQte();  // something may cut the skill off before
        if (!lastTrigged) return true;
        // A stageID of 7 gives "2(7,Cleanup)". It is sent just when the event can begin, so a last
        // skill that has to be repeated doesn't send it twice.
        SendLevelMessage(base::Format("2({0},Cleanup)", _data->stageID));
        PlayQteByJob(*_role, _data->endQTEID);
        return true;
    }

    bool lastTrigged = false;
    // The first stage needs no message, as bossStage starts at 1. preveSkillId is written by the
    // rotation alone, so skills of the first stage don't count as an opener.
    int bossStage = 1, preveSkillId = 0;
    std::size_t skillIndex = 0;
};

} // namespace

// The classes are in an unnamed namespace, so other files reach them through the names registered
// here.
void RegisterFinisherBossAIs() {
    RegisterScript<AIJiaoHuan, BaseAI>("AIJiaoHuan");
    RegisterScript<AIScorpion, BaseAI>("AIScorpion");
}
