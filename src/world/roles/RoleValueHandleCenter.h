#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"

#include <span>

class Role;

#define ROLE_VALUE_TYPES(X) X(LastHarm, 0) X(LastHarmOther, 1) X(SkillCD, 2) X(RecoverHP, 3)
BASE_ENUM(RoleValueType, int, ROLE_VALUE_TYPES)
#define VALUE_HANDLE_TYPES(X) X(PecentChange, 0) X(AddChange, 1) X(SetChange, 2)
BASE_ENUM(ValueHandleType, int, VALUE_HANDLE_TYPES)
enum class SetHandlePriority { Min = 0, Buff = 1, Skill = 2, Max = 3 };

using HandleValue =
    base::Delegate<float(Role& role, float orignValue, float currentValue, std::span<const base::Variant> pars)>;

/// Lets buffs, skills and AIs reshape values of a role: the harm that it takes and deals, its cool-downs, the hit
/// points that save it from death.
class RoleValueHandleCenter {
public:
    explicit RoleValueHandleCenter(Role& role) : _role(role) {}

    void AddValueHandle(RoleValueType valueType, ValueHandleType handleType, HandleValue handle,
                        SetHandlePriority setPrority = SetHandlePriority::Buff);
    /// The first of them, where it was added several times.
    void Remove(RoleValueType valueType, const HandleValue& handle);
    void Clear();
    /// The value times the positive factors, plus the additions; then what the setter of the highest priority makes of
    /// that. Handlers may come and go meanwhile.
    float GetHandledValue(RoleValueType valueType, float inValue, std::span<const base::Variant> pars = {});

private:
    struct HandleValueData {
        RoleValueType _valueType;
        ValueHandleType _handleType;
        HandleValue _handle; // empty once it was removed
        SetHandlePriority setPriority;
    };

    Role& _role;
    std::vector<HandleValueData> handleCollection;
    int walks_ = 0; // running ones, under which the list must not close up
};
