/*
 * Checks of a role's state for assertions: one lists its set state counters in the order of their
 * enumeration, the other compares its position with a place.
 */
#pragma once

#include "world/roles/Role.h"

#include <gtest/gtest.h>

/// The names of the counters that are set: "Busy Lay_Down".
inline std::string SetCounters(const Role& role) {
    std::string names;
    for (int value = 0; value < static_cast<int>(RoleStateValue::Max); ++value)
        if (role.GetStateValue(static_cast<RoleStateValue>(value)))
            (names += names.empty() ? "" : " ") += base::EnumOf<RoleStateValue>().NameOf(value);
    return names;
}

// A distance equal to the tolerance still passes.
inline testing::AssertionResult IsAt(const Role& role, base::Vec3 place, float tolerance = 0.15f) {
    if (base::Distance(role.Position(), place) <= tolerance) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is at " << role.Position().ToString();
}
