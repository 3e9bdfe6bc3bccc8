/*
 * Keeps the role's state counters in step with the run of a state. Hold and LetGo track single
 * values in held_, which Exit empties, while controlled states raise a fixed set at their start
 * and lower it in EndControl. An override of OnStartControl needs a matching OnEndControl, as Exit
 * doesn't find these values in held_.
 */
#include "world/behaviour/RoleBevSate.h"

#include "world/roles/Role.h"

using enum RoleStateValue;

void RoleBevSate::Enter() {
    StateBase::Enter();
    OnFinishTemp = nullptr;
}

void RoleBevSate::Exit() {
    // Runs while the held values are still raised.
    OnExitCallback();
    StateBase::Exit();
    for (std::size_t value = 0; held_.any(); ++value) LetGo({static_cast<RoleStateValue>(value)});
}

// Emptied before the call, so that a callback which starts this state again doesn't lose the new
// run's callback.
void RoleBevSate::FinishHandle() { std::exchange(OnFinishTemp, nullptr)(); }

bool RoleBevSate::IsFree() const { return !_role->GetStateValue(Busy); }

void RoleBevSate::SetHeld(std::initializer_list<RoleStateValue> values, bool held) {
    for (const RoleStateValue value : values) {
        // A proxy into the bitset, not a copy: assigning to it changes held_. Holding a value
        // twice thus raises its counter once, and the exit lowers it once.
        auto bit = held_[static_cast<std::size_t>(value)];
        if (bit == held) continue;
        bit = held;
        _role->SetStateValue(value, held);
    }
}

void ControlledState::Enter() {
    RoleBevSate::Enter();
    if (!std::exchange(hasControl, true)) OnStartControl();
}

void ControlledState::Exit() {
    RoleBevSate::Exit();
    EndControl();
}

// May be called early, as the exchange keeps the later Exit from lowering the counters a second
// time.
void ControlledState::EndControl() {
    if (std::exchange(hasControl, false)) OnEndControl();
}

void ControlledState::OnStartControl() {
    _role->SetStateValueStrict(true, {ForbiddenChangeWeapon, Busy, ForbiddenMove});
}
void ControlledState::OnEndControl() {
    _role->SetStateValueStrict(false, {ForbiddenChangeWeapon, Busy, ForbiddenMove});
}

void BeControledState::OnStartControl() {
    ControlledState::OnStartControl();
    _role->SetStateValueStrict(true, {Under_Control, ForbiddenAttack, ForbiddenChuJue, ForbiddenSkill});
}

void BeControledState::OnEndControl() {
    ControlledState::OnEndControl();
    _role->SetStateValueStrict(false, {Under_Control, ForbiddenAttack, ForbiddenChuJue, ForbiddenSkill});
}
