#pragma once

#include "base/OrderedMap.h"
#include "common/objects/CallBack.h"
#include "world/behaviour/RoleBevSate.h"

#include <memory>
#include <typeinfo>

class Role;
class RoleBahaviourController;

/// The names of the states that come with the controller.
struct AiStateDefine {
    static constexpr std::string_view DefaultIdle = "d_idle", DefaultRunToPoint = "d_runToP", DefaultSpell = "d_spell",
                                      DefaultRushAttack = "d_rushA", DefaultRunDirction = "d_run",
                                      DefaultPlayAnimation = "d_play", DefaultChuJue = "d_chuJue",
                                      DefaultRoll = "d_roll", DefaultRotate = "d_rotate", DefaultToPoint = "d_ToP",
                                      DefaultToTarget = "d_ToT";
};

/// A small goal that a role reaches by starting behaviour states and watching them. It ends when it is finished, or
/// when it gives up. The same object is entered again and again.
class BaseAiState : public StateBase {
public:
    /// True when it has dealt with the moment, as a rule by changing the state. Then no other one is asked.
    using Transition = base::Delegate<bool()>;

    virtual void Init(Role& role, RoleBahaviourController& controller);
    void Enter() override;
    void Exit() override;
    /// Asked before every entry.
    virtual bool StateAvailable() { return true; }

    /// While it runs, from `minStayTime` on.
    void AddUpdateTransitionInfo(Transition transition) { updateTransition.push_back(std::move(transition)); }
    /// When it has finished.
    void AddSuccessTransitionInfo(Transition transition) { successTransition.push_back(std::move(transition)); }
    /// When it has ended in any way, after those.
    void AddFinishTransitionInfo(Transition transition) { finishTransition.push_back(std::move(transition)); }
    virtual void ClearTransition();
    virtual bool CheckTransition();

    const std::string& Name() const { return name; }
    bool IsDefaultState() const { return isDefaultState; }
    bool Exited() const { return exited; }
    bool IsEnd() const { return isFinished || !enable; }
    float EnterTime() const { return enterTime; }
    float LiveTime() const;

    float minStayTime = 0;

protected:
    using Transitions = std::vector<Transition>;
    static bool TryAny(const Transitions& transitions);

    void BehaviourFinish() { isFinished = true; }
    void GiveUp() { enable = false; }
    /// Starts a behaviour state of the role.
    void Behave(StateKind kind, const BehaviourParam& param);
    /// Starts a behaviour state of the role, and finishes when that does.
    void BehaveUntilDone(StateKind kind, const BehaviourParam& param);

    Role* _role = nullptr;
    RoleBahaviourController* _controller = nullptr;

private:
    friend class AiStateMachine;

    std::string name;
    CallBack OnFinishCallTemp;
    float enterTime = 0;
    bool exited = false;
    bool isDefaultState = false;
    Transitions updateTransition, finishTransition, successTransition;
};

/// The AI states of a role by name, of which one is current. A state may remove itself, or end its role, in any call.
class AiStateMachine {
public:
    AiStateMachine(Role& role, RoleBahaviourController& controller) : _role(role), _controller(controller) {}

    /// The first state of a name stays, and is the answer.
    BaseAiState& AddSate(std::string_view name, std::unique_ptr<BaseAiState> state, bool isDefault);
    void RemoveState(std::string_view name);
    bool ContainsState(std::string_view name) const { return stateCollection.Contains(name); }
    BaseAiState* GetState(std::string_view name) const;
    /// Leaves the default ones.
    void ClearCustomState();
    void ClearTransition();

    /// False for an unknown state, and for one that isn't available. The callback comes when it has finished.
    bool ChangeState(std::string_view name, CallBack finishCall = {});
    void UpdateState();
    /// Ends the current state, which stays the current one.
    void StopCurrentState();
    void Clear();

    BaseAiState* CurrentState() const { return currentState.get(); }
    /// Empty without a state.
    std::string_view CurrentStateName() const;
    /// The current state is exactly a T, ended or not.
    template<class T>
    bool IsStateType() const {
        return currentState && typeid(*CurrentState()) == typeid(T);
    }
    template<class T>
    bool IsRuningState() const {
        return IsStateType<T>() && !currentState->IsEnd();
    }
    bool Empty() const { return !currentState || currentState->Exited(); }

    bool UseValidCheck = true; // false enters states that aren't available, too
    bool EnableTransition = true;

private:
    Role& _role;
    RoleBahaviourController& _controller;
    base::OrderedMap<std::string, std::shared_ptr<BaseAiState>> stateCollection;
    std::shared_ptr<BaseAiState> currentState;
};
