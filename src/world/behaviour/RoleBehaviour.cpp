/*
 * Makes, switches, updates and ends the behaviour states of a role. Switch exits the running
 * state, raises OnStateChange, hands over the parameters and enters the new state, while OnUpdate
 * drops a state that has finished or been switched off. Exits, listeners and entries may start
 * states or release the role, so Switch checks the role's life and the running state again after
 * them.
 */
#include "world/behaviour/RoleBehaviour.h"

#include "base/Log.h"
#include "common/objects/NewObject.h"
#include "world/body/RoleRotation.h"
#include "world/roles/Role.h"

RoleBevSate& RoleBehaviour::GetState(StateKind type) {
    for (const auto& [kind, state] : stateCollction)
        if (kind == type) return *state;
    std::unique_ptr<RoleBevSate> made = Common::NewObject<RoleBevSate>(type);
    if (!made)
        throw base::InvalidCast((type ? type->FullName() : "a class that is not registered") +
                                " is no behaviour state");
    made->Init(*_Role);
    // The vector owns pointers, so a state keeps its address when the collection grows, and
    // currentState stays valid.
    return *stateCollction.emplace_back(type, std::move(made)).second;
}

RoleBevSate* RoleBehaviour::Switch(StateKind stateType, const BehaviourParam* data, const CallBack* OnFinish) {
    RoleBevSate& state = GetState(stateType);
    if (!data && state.NeedsData()) throw base::NullReference("the parameters of " + stateType->ShortName());
    if (_Role->IsRelease()) return nullptr;
    if (entering_) {
        // What a state sets off while it is entered doesn't replace it, unless that is its death.
        if (state.Priority() > entering_->Priority())
            deferred_ = {stateType, data ? *data : BehaviourParam(), OnFinish ? *OnFinish : nullptr};
        return entering_;
    }
    if (currentState == &state && !state.EnterSelf()) {
        if (data) state.SetData(*data);
        return &state;
    }

    const base::Life life = Life();
    // After an ordinary end currentStateType is null, and listeners get the kind that ended last.
    const StateKind before = currentState ? currentStateType : lastStateType;
    if (!MakeRoomFor(state)) return currentState;
    if (life.IsCurrent()) OnStateChange.Raise(before, stateType);
    if (!life.IsCurrent() || !MakeRoomFor(state) || !life.IsCurrent()) return currentState;

    if (data) state.SetData(*data);
    if (!OnFinish && !state.IsFree()) _Role->Rotate().StopRotate();
    Enter(state);
    // The state isn't current yet, so the Stop in OnRelease can't have reached it. Without this
    // exit it would keep what it holds of the role.
    if (!life.IsCurrent() || _Role->IsRelease()) {
        state.Exit();
        return nullptr;
    }
    currentState = &state;
    lastStateType = std::exchange(currentStateType, stateType);
    // Set only after the entry, because RoleBevSate::Enter clears OnFinishTemp.
    if (OnFinish) state.OnFinishTemp = *OnFinish;
    if (!deferred_) return &state;
    // Taken out first, since the nested Enter resets deferred_. The request outranks the state
    // just entered, which therefore exits at once.
    const Request next = *std::exchange(deferred_, std::nullopt);
    return Switch(next.kind, &next.data, next.OnFinish ? &next.OnFinish : nullptr);
}

// Equal priorities give way: a HitDownDeath at 1000 yields to another one, but stays when a
// HitBack at 0 wants to start.
bool RoleBehaviour::MakeRoomFor(const RoleBevSate& state) {
    // Exits and listeners may start states of their own.
    while (currentState && currentState->Priority() <= state.Priority()) std::exchange(currentState, nullptr)->Exit();
    return !currentState;
}

void RoleBehaviour::Enter(RoleBevSate& state) {
    entering_ = &state;
    deferred_.reset();
    // One that fails is dropped at its first beat, and gives back what it has taken.
    if (!base::Guard("entering a behaviour state", [&] { state.Enter(); })) state.SetEnable(false);
    entering_ = nullptr;
}

void RoleBehaviour::ExitCurrent() {
    lastStateType = std::exchange(currentStateType, nullptr);
    std::exchange(currentState, nullptr)->Exit();
}

void RoleBehaviour::Stop(bool force) {
    constexpr int MostOrdinaryPriority = 100;
    if (currentState && (force || currentState->Priority() <= MostOrdinaryPriority)) ExitCurrent();
}

bool RoleBehaviour::OnUpdate() {
    if (currentState && currentState->Enable()) currentState->Update();
    // Read again, because Update may have started another state.
    RoleBevSate* state = currentState;
    if (!state || (state->Enable() && !state->Finished())) return true;
    // Asked before the exit, which clears the enable flag. The finish callback comes last, when
    // the old state no longer stands in the way of a new one.
    const bool hasFinished = state->Enable();
    const base::Life life = Life();
    ExitCurrent();
    if (hasFinished && life.IsCurrent()) state->FinishHandle();
    return true;
}

void RoleBehaviour::OnRender(bool bIsRender) {
    SetUpdate(bIsRender);
    // Unlike ExitCurrent this keeps currentStateType, by which IsCurrentState still knows the
    // state.
    if (!bIsRender && currentState) std::exchange(currentState, nullptr)->Exit();
}

void RoleBehaviour::OnRelease() {
    Stop(true);
    OnStateChange.Clear();
}
