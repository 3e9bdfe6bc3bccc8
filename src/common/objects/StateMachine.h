#pragma once

#include "base/OrderedMap.h"
#include "common/objects/LogicScriptBase.h"

#include <memory>

namespace Com::State {

inline constexpr int INVALID_STATE = -1;

/// One phase of an object's behaviour.
class SateBase {
public:
    virtual ~SateBase() = default;
    /// Its key in the machine.
    virtual int GetStateType() const = 0;
    /// For whoever makes the state; the machine doesn't call it.
    virtual void Init() = 0;
    virtual void Release() = 0;
    virtual void Enter() = 0;
    virtual void Tick(float deltaTime) = 0;
    virtual void FixedTick(float deltaTime) = 0;
    virtual void Exit() = 0;
    /// The state to change to at the next tick, or INVALID_STATE.
    virtual int CheckTransition() = 0;
};

/// A state that knows its controller, as a rule the machine it belongs to.
template<class T>
class SateBaseT : public SateBase {
public:
    explicit SateBaseT(T* t) : m_Controller(t) {}
    void SetController(T* controller) { m_Controller = controller; }

    void Release() override { m_Controller = nullptr; }
    void Enter() override { m_Enter = true; }
    void FixedTick(float /*deltaTime*/) override {}
    void Exit() override { m_Enter = false; }

protected:
    T* m_Controller;
    bool m_Enter = false;
};

/// Owns states, of which one is current, and beats that one. A concrete machine adds its states in Init.
class StateMachine : public Common::LogicScriptBase {
public:
    int DefaultState() const { return m_DefaultState; }
    /// Entered at a tick that finds no current state.
    void SetDefaultState(int stateType) { m_DefaultState = stateType; }
    int GetCurrentStateType() const { return m_Current ? m_Current->GetStateType() : INVALID_STATE; }

    /// Drops the queued change. False when the state is missing, or when IsSwitchable forbids the change and `force` is
    /// not set.
    bool ChangeStateImmediately(int stateType, bool force);
    void Stop();

    void Tick(float delta) override;
    void FixedTick(float delta);
    /// Ends and drops all states. They stay in memory until the end of the frame, so a state may ask for it.
    void Release() override;

protected:
    virtual bool IsSwitchable(int /*current*/, int /*target*/) { return true; }

    /// The first state of a type stays.
    void AddState(std::unique_ptr<SateBase> state);
    /// For the next tick; the last request counts.
    void SetNextState(int stateType) { m_NextState = stateType; }
    SateBase* GetState(int stateType) const;
    bool ChangeState(int stateType, bool force);

private:
    base::OrderedMap<int, std::unique_ptr<SateBase>> m_StateCollection;
    SateBase* m_Current = nullptr;
    int m_NextState = INVALID_STATE;
    int m_DefaultState = INVALID_STATE;
};

} // namespace Com::State
