#pragma once

#include "base/Tracked.h"
#include "world/roles/RoleTypes.h"

#include <array>

class Role;

/// Changes state counters of a role for one source, each at most once, and undoes that however the source ends.
class StateValueChanger {
public:
    explicit StateValueChanger(base::Ref<Role> role = nullptr) : _role(role) {}

    /// Raises or lowers the counter, unless a change of it is in force.
    void SetStateValue(RoleStateValue type, bool value);
    void RecoverStateValue(RoleStateValue type);
    void RecoverAllStateValue();

private:
    struct StateValueData {
        bool trigged = false;
        bool changeStartValue = false;
    };

    std::array<StateValueData, static_cast<std::size_t>(RoleStateValue::Max)> stateValueChangeData{};
    base::Ref<Role> _role;
};
