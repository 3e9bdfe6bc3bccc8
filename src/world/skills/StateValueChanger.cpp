/*
 * Remembers for each state the one change that this source has made to the role, so that exactly
 * that can be undone.
 */
#include "world/skills/StateValueChanger.h"

#include "world/roles/Role.h"

void StateValueChanger::SetStateValue(RoleStateValue type, bool value) {
    StateValueData& change = base::At(stateValueChangeData, type);
    // The first change wins until it is recovered: after true, a call with false does nothing.
    if (change.trigged) return;
    _role->SetStateValue(type, value);
    change = {true, value};
}

void StateValueChanger::RecoverStateValue(RoleStateValue type) {
    StateValueData& change = base::At(stateValueChangeData, type);
    // The mark is cleared even if the role is gone, and recovering twice has no effect. A state
    // set with true is undone with false.
    if (std::exchange(change.trigged, false) && _role) _role->SetStateValue(type, !change.changeStartValue);
}

void StateValueChanger::RecoverAllStateValue() {
    for (std::size_t i = 0; i < stateValueChangeData.size(); ++i) RecoverStateValue(static_cast<RoleStateValue>(i));
}
