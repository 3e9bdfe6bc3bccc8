#pragma once

#include "common/framework/CSScriptBase.h"
#include "common/time/Timer.h"
#include "resources/tables/LocalLogicData.h"
#include "resources/tables/LocalMapConfig.h"
#include "world/ai/AiStateMachine.h"

class ITargetable;
class RoleSkill;
class TargetFinder;

/// The AI scripts by id: each row names its class.
class AIConfigX : public LocalMapConfig<AIConfigX, LocalLogicData> {
public:
    static std::string GetPath();
};

/// Base of the scripts that drive a role. In OnStart a script adds its states and hangs its transitions on them;
/// StartBehaviour chooses one whenever none runs. Its life ends when it is stopped or replaced.
class BaseAI : public CSScriptBase {
public:
    // For the controller.
    virtual void Init(Role& role, RoleBahaviourController& controller);
    void Start() { OnStart(); }
    void Destroy();
    /// Every true needs one false. While it is paused its timers stand and it chooses no state.
    void Pause(bool pause);
    bool StartTransition() { return pauseValue == 0 && StartBehaviour(); }
    virtual void FindEnemyTarget() {}
    void Update() { OnUpdate(); }
    void TargetChange(ITargetable* before, ITargetable* current) { OnEnemyTargetChange(before, current); }

    int id = 0;
    bool autoFindTarget = true; // FindEnemyTarget comes before every update

protected:
    virtual void OnStart() {}
    virtual void OnDestroy() {}
    virtual void OnUpdate() {}
    virtual void OnPause(bool /*pause*/) {}
    virtual bool StartBehaviour() { return false; }
    virtual void OnEnemyTargetChange(ITargetable* /*before*/, ITargetable* /*current*/) {}

    /// Adds a state, which goes with the script. A name that is taken keeps its state, which has to be a T as well.
    template<class T, class... A>
    T& AddState(std::string_view name, A&&... arguments) {
        return base::Deref(dynamic_cast<T*>(&AddState(name, std::make_unique<T>(std::forward<A>(arguments)...))));
    }
    BaseAiState& AddState(std::string_view name, std::unique_ptr<BaseAiState> state);
    /// An operation of this script as a transition or a callback.
    template<class Self, class R, class... A>
    base::Delegate<R(A...)> Bind(R (Self::*operation)(A...)) {
        return base::Delegate<R(A...)>::ThisLife(static_cast<Self*>(this), operation);
    }
    bool ChangeState(std::string_view name) { return StateMachine().ChangeState(name); }

    AiStateMachine& StateMachine() const;
    ::TargetFinder& TargetFinder() const;
    std::string_view CurrentAiStateName() const { return StateMachine().CurrentStateName(); }
    /// Null unless it is available.
    ITargetable* CurrentTarget() const;
    void SetCurrentTarget(ITargetable* target);
    /// What the skill states cast.
    int CurrentUseSkill() const;
    void SetCurrentUseSkill(int skillID);
    RoleSkill& Skills() const;
    /// True when that state was entered to cast it. One without an animation is cast at once, and gives false.
    bool TryUseSkill(int skillID, std::string_view spellStateName);
    /// Squared, on the ground.
    float SDisToTargettPoint(base::Vec3 targetPoint) const;

    base::Ref<Role> _role;
    RoleBahaviourController* _controller = nullptr;
    Utils::TimerCollection timerCollection;

private:
    int pauseValue = 0;
    std::vector<std::string> addState;
};

/// Keeps its role idle.
class AIDefault : public BaseAI {
protected:
    void OnUpdate() override;
};
