#include "world/ai/AiStateMachine.h"

#include "engine/core/Time.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/Role.h"

void BaseAiState::Init(Role& role, RoleBahaviourController& controller) {
    _role = &role;
    _controller = &controller;
}

void BaseAiState::Enter() {
    StateBase::Enter();
    OnFinishCallTemp = nullptr;
    enterTime = engine::Time::Now();
    exited = false;
}

void BaseAiState::Exit() {
    StateBase::Exit();
    exited = true;
}

float BaseAiState::LiveTime() const { return engine::Time::Now() - enterTime; }

void BaseAiState::Behave(StateKind kind, const BehaviourParam& param) { _role->Behavior().Start(kind, param); }

void BaseAiState::BehaveUntilDone(StateKind kind, const BehaviourParam& param) {
    _role->Behavior().Start({this, &BaseAiState::BehaviourFinish}, kind, param);
}

void BaseAiState::ClearTransition() {
    for (Transitions* list : {&updateTransition, &finishTransition, &successTransition}) list->clear();
}

bool BaseAiState::TryAny(const Transitions& transitions) {
    // One that ends its script empties the list.
    for (std::size_t i = 0; i < transitions.size(); ++i)
        if (const Transition transition = transitions[i]; transition()) return true;
    return false;
}

bool BaseAiState::CheckTransition() {
    if (isFinished && TryAny(successTransition)) return true;
    if (IsEnd()) return TryAny(finishTransition);
    return (minStayTime <= 0 || LiveTime() >= minStayTime) && TryAny(updateTransition);
}

BaseAiState& AiStateMachine::AddSate(std::string_view name, std::unique_ptr<BaseAiState> state, bool isDefault) {
    if (BaseAiState* known = GetState(name)) return *known;
    base::Deref(state).name = name;
    state->isDefaultState = isDefault;
    state->Init(_role, _controller);
    return *stateCollection.Add(std::string(name), {state.release(), base::Retire<BaseAiState>});
}

BaseAiState* AiStateMachine::GetState(std::string_view name) const {
    const auto* state = stateCollection.Find(name);
    return state ? state->get() : nullptr;
}

void AiStateMachine::RemoveState(std::string_view name) {
    if (GetState(name) == CurrentState()) StopCurrentState();
    stateCollection.Remove(name);
}

void AiStateMachine::ClearCustomState() {
    for (auto entry = stateCollection.begin(); entry != stateCollection.end();)
        entry = entry->second->IsDefaultState() ? std::next(entry) : stateCollection.Erase(entry);
}

void AiStateMachine::ClearTransition() {
    for (const auto& [name, state] : stateCollection) state->ClearTransition();
}

std::string_view AiStateMachine::CurrentStateName() const {
    return currentState ? currentState->Name() : std::string_view();
}

bool AiStateMachine::ChangeState(std::string_view name, CallBack finishCall) {
    const auto* found = stateCollection.Find(name);
    if (!found) return false;
    const std::shared_ptr<BaseAiState> next = *found;
    if (!next->StateAvailable() && UseValidCheck) return false;
    StopCurrentState();
    currentState = next;
    next->Enter();
    next->OnFinishCallTemp = std::move(finishCall);
    return true;
}

void AiStateMachine::UpdateState() {
    if (Empty()) return;
    BaseAiState& state = *currentState;
    state.Update();
    if (state.Finished() && !state.Exited()) CallBack(state.OnFinishCallTemp)();
    if (state.Exited() || (EnableTransition && state.CheckTransition())) return;
    if (Empty() || !currentState->IsEnd()) return;
    currentState->Exit();
    _role.Behavior().Start<Idle>();
}

void AiStateMachine::StopCurrentState() {
    if (!Empty()) currentState->Exit();
}

void AiStateMachine::Clear() {
    StopCurrentState();
    currentState = nullptr;
}
