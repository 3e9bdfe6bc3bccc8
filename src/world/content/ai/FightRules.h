#pragma once

#include "resources/tables/WithRow.h"
#include "world/ai/ActionStates.h"
#include "world/ai/AttackStates.h"
#include "world/ai/BaseFightAI.h"
#include "world/ai/PositionStates.h"
#include "world/roles/Role.h"
#include "world/roles/RoleUIElement.h"

#include <bitset>

/// An entry of a row's list; what a list lacks is 0 or empty.
template<class T, class I>
T EntryOf(const std::vector<T>& list, I index) {
    return std::cmp_greater_equal(index, 0) && std::cmp_less(index, list.size())
               ? T(list[static_cast<std::size_t>(index)])
               : T();
}

/// To the level script. Rows write "0" for no message.
void SendLevelMessage(std::string_view message);
/// To an object of the map: "Active", or "SetCanUse" with a value.
void TellSceneObject(int id, const char* command, std::optional<bool> value = {});
/// The main player's quick-time event against a boss; nothing without him.
void PlayQteAgainst(Role& boss, int id);
/// The main player's event from a pair of ids, of which the first is for the job 1.
void PlayQteByJob(Role& boss, const std::vector<int>& ids);
/// False while it has to wait for him: he is dead, or in another one.
bool PlayerCanPlayQte();

/// What makes a script short to write: states with their transitions in one line, and counters that end with it.
template<class Base>
class Scripted : public Base {
protected:
    using Transition = BaseAiState::Transition;

    /// `update` is asked while the state runs, `finish` when it has ended.
    template<class T, class... A>
    T& State(std::string_view name, Transition update = {}, Transition finish = {}, A... arguments) {
        T& state = this->template AddState<T>(name, arguments...);
        if (update) state.AddUpdateTransitionInfo(std::move(update));
        if (finish) state.AddFinishTransitionInfo(std::move(finish));
        return state;
    }
    void ClipState(std::string_view name, const std::string& clip, Transition update = {}, Transition finish = {}) {
        State<AiStatePlayAnimation>(name, std::move(update), std::move(finish)).SetData(clip, 0, 0, 0, false);
    }
    Transition GoTo(std::string_view name) {
        return [this, name] { return this->ChangeState(name); };
    }

    /// Raises or lowers counters of the role, each only once.
    void SetHeld(bool isHeld, std::initializer_list<RoleStateValue> values) {
        for (const RoleStateValue value : values) {
            if (held_[static_cast<std::size_t>(value)] == isHeld) continue;
            held_[static_cast<std::size_t>(value)] = isHeld;
            this->_role->SetStateValue(value, isHeld);
        }
    }
    /// Hides the plate over the role, or shows it again, each only once.
    void HidePlate(bool hide) {
        if (std::exchange(isPlateHidden_, hide) != hide) this->_role->UI().ActiveRender(!hide);
    }
    void OnDestroy() override {
        Base::OnDestroy();
        HidePlate(false);
        for (std::size_t value = 0; value < held_.size(); ++value) SetHeld(false, {static_cast<RoleStateValue>(value)});
    }

private:
    std::bitset<static_cast<std::size_t>(RoleStateValue::Max)> held_;
    bool isPlateHidden_ = false;
};

/// The round of most fighters: "idle" without an enemy, "spell" when TrySpell finds something to cast, and "focus"
/// meanwhile.
class FightRules : public Scripted<BaseFightAI> {
public:
    /// A skill by chance, else the attack; each after its rest.
    virtual bool TrySpell() { return (ReachSKillTime() && TryRandomSkill()) || TryRestedAttack(); }
    bool NoTargetState() { return HaveTarget() && (TrySpell() || ChangeState("focus")); }
    virtual bool FocusState() { return HaveTarget() ? TrySpell() : ChangeState("idle"); }
    bool AfterAttack() { return HaveTarget() ? NoTargetState() : ChangeState("idle"); }

protected:
    bool StartBehaviour() override;
    void OnUpdate() override { UpdateHPEvent(); }

    /// Takes the skills of the role's row.
    void InitTableSkills();
    void AddIdleAndFocus();
    AiStateGoUseSkill& AddSpell(std::string_view name = "spell");
    /// One that holds the HP at that share until the next update.
    void AddThreshold(float pecent, HPEvent::Call call, base::Variant par = {}) {
        AddHPEvent(pecent, true, false, 1, std::move(call), std::move(par));
    }

    /// Of the normal skills that are ready and allowed.
    bool TryRandomSkill(std::string_view state = "spell", const std::function<bool(int id)>& isAllowed = {});
    bool TryInOrder(const std::vector<int>& ids, std::string_view state = "spell");
    bool TryDefaultAttack();
    bool TryRestedAttack() { return ReachAttackTime() && TryDefaultAttack(); }
    bool TargetIsFartherThan(float distance) const { return CalculateTargetDis(CurrentTarget()) > distance; }
    bool IsIn(std::string_view state) const {
        return !StateMachine().Empty() && StateMachine().CurrentStateName() == state;
    }
    bool IsBusy() const { return _role->GetStateValue(RoleStateValue::Busy); }

    /// A step that the fight needs: `enter` begins it, and begins it again when a story, a pause or a blow has cut it
    /// off. So StartBehaviour asks for ResumeStep first.
    bool BeginStep(Transition enter) {
        openStep_ = std::move(enter);
        return ResumeStep();
    }
    bool ResumeStep() const { return openStep_ && Transition(openStep_)(); }
    void EndStep() { openStep_ = {}; }

private:
    Transition openStep_;
};

/// Fights hand to hand: toward an enemy who is far it first waits a while ("idleAWhile"), and then runs ("follow").
/// Whoever can't run strikes at those whom it reaches.
class FollowRules : public FightRules {
public:
    bool FocusState() override { return HaveTarget() ? TryFollow() : ChangeState("idle"); }
    bool IdleAWhile() { return ReachIdleAWhileTime() && (CanRun() ? ChangeState("follow") : AfterAttack()); }
    bool TryFollow();

protected:
    bool StartBehaviour() override;
    /// With the skills of the role's row, and all five states.
    void OnStart() override;
    bool WaitAWhile();

private:
    bool CanRun() const { return !_role->GetStateValue(RoleStateValue::Static); }
};
