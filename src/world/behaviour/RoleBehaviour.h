#pragma once

#include "world/behaviour/RoleBevSate.h"
#include "world/roles/RoleElement.h"

/// Runs one behaviour state of a role at a time, or none:
///
///     role.Behavior().Start<HitBack>(HitBack::CreatParam(2, away));
///
/// A start gives the state that runs afterwards: the old one when that has a higher priority.
class RoleBehaviour final : public RoleElement {
public:
    template<class T>
    RoleBevSate* Start() {
        return Switch(base::ClassOf<T>(), nullptr, nullptr);
    }
    template<class T>
    RoleBevSate* Start(const BehaviourParam& data) {
        return Switch(base::ClassOf<T>(), &data, nullptr);
    }
    RoleBevSate* Start(StateKind stateType) { return Switch(stateType, nullptr, nullptr); }
    RoleBevSate* Start(StateKind stateType, const BehaviourParam& data) { return Switch(stateType, &data, nullptr); }
    // These call back if the state finishes, once it is left. They let a turn of the role go on.
    RoleBevSate* Start(const CallBack& OnFinish, StateKind stateType) { return Switch(stateType, nullptr, &OnFinish); }
    RoleBevSate* Start(const CallBack& OnFinish, StateKind stateType, const BehaviourParam& data) {
        return Switch(stateType, &data, &OnFinish);
    }
    /// Without force a death goes on.
    void Stop(bool force);

    RoleBevSate* CurrentState() const { return currentState; }
    /// The running state where it is a T.
    template<class T>
    T* CurrentAs() const {
        return dynamic_cast<T*>(currentState);
    }
    bool Empty() const { return !currentState; }
    StateKind CurrentStateType() const { return currentStateType; }
    /// A state of exactly that kind runs.
    bool IsState(StateKind type) const { return currentState && type == currentStateType; }
    /// Whether a state of that kind runs, or has been ended by the end of the role's rendering.
    bool IsCurrentState(StateKind type) const { return type == currentStateType; }
    /// The direct base of the running one.
    bool IsBaseState(StateKind type) const { return currentState && currentStateType->Base() == type; }
    template<class T>
    bool IsState() const {
        return IsState(base::ClassOf<T>());
    }
    template<class T>
    bool IsCurrentState() const {
        return IsCurrentState(base::ClassOf<T>());
    }
    template<class T>
    bool IsBaseState() const {
        return IsBaseState(base::ClassOf<T>());
    }

    /// Made when it is first needed. InvalidCast for a class that is no registered state.
    RoleBevSate& GetState(StateKind type);
    template<class T>
    T& GetState() {
        return static_cast<T&>(GetState(base::ClassOf<T>()));
    }

    /// The kinds before and after each start, between the exit of one and the entry of the other. Ends are silent.
    base::EventList<StateKind, StateKind> OnStateChange;

    void OnSpwan() override { currentStateType = lastStateType = nullptr; }
    bool OnUpdate() override;
    void OnRender(bool bIsRender) override;
    void OnRelease() override;

private:
    RoleBevSate* Switch(StateKind stateType, const BehaviourParam* data, const CallBack* OnFinish);
    /// False when a state of a higher priority stays.
    bool MakeRoomFor(const RoleBevSate& state);
    void Enter(RoleBevSate& state);
    void ExitCurrent();

    struct Request {
        StateKind kind;
        BehaviourParam data;
        CallBack OnFinish;
    };

    std::vector<std::pair<StateKind, std::unique_ptr<RoleBevSate>>> stateCollction;
    RoleBevSate* currentState = nullptr;
    StateKind currentStateType = nullptr, lastStateType = nullptr;
    RoleBevSate* entering_ = nullptr;
    std::optional<Request> deferred_; // until that entry is over
};
