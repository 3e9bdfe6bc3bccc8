/*
 * Keeps one current state out of those it owns. A tick first carries out the queued change, falls
 * back to the default state if none is current, ticks the state, then queues what CheckTransition
 * answers for the next tick.
 */
#include "common/objects/StateMachine.h"

#include "base/Tracked.h"

#include <utility>

namespace Com::State {

bool StateMachine::ChangeStateImmediately(int stateType, bool force) {
    m_NextState = INVALID_STATE;
    return ChangeState(stateType, force);
}

// The queue and the default state survive, so a later tick may enter a state again.
void StateMachine::Stop() {
    if (m_Current) m_Current->Exit();
    m_Current = nullptr;
}

void StateMachine::Tick(float delta) {
    if (m_NextState != INVALID_STATE) {
        ChangeState(m_NextState, true);
        // Cleared even when the state is missing, so a failed change is not tried again.
        m_NextState = INVALID_STATE;
    }
    if (!m_Current && m_DefaultState != INVALID_STATE) ChangeState(m_DefaultState, true);
    if (!m_Current) return;
    m_Current->Tick(delta);
    // The state may have changed the machine, or stopped it.
    const int next = m_Current ? m_Current->CheckTransition() : INVALID_STATE;
    if (next != INVALID_STATE) m_NextState = next;
}

void StateMachine::FixedTick(float delta) {
    if (m_Current) m_Current->FixedTick(delta);
}

void StateMachine::Release() {
    Stop();
    // The member map is empty before any state's Release runs.
    auto states = std::exchange(m_StateCollection, {});
    m_NextState = m_DefaultState = INVALID_STATE;
    for (auto& [type, state] : states) {
        state->Release();
        base::Retire(state.release());
    }
}

void StateMachine::AddState(std::unique_ptr<SateBase> state) {
    const int type = base::Deref(state).GetStateType();
    m_StateCollection.TryAdd(type, std::move(state));
}

SateBase* StateMachine::GetState(int stateType) const {
    const auto* state = m_StateCollection.Find(stateType);
    return state ? state->get() : nullptr;
}

bool StateMachine::ChangeState(int stateType, bool force) {
    SateBase* next = GetState(stateType);
    if (!next) return false;
    if (m_Current) {
        // A change to the current state is no special case: it exits and enters again.
        if (!force && !IsSwitchable(m_Current->GetStateType(), stateType)) return false;
        m_Current->Exit();
    }
    m_Current = next;
    next->Enter();
    // Also drops a change queued during Exit or Enter.
    m_NextState = INVALID_STATE;
    return true;
}

} // namespace Com::State
