#pragma once

#include "world/targeting/ITargetable.h"

/// Without its height.
constexpr base::Vec3 Flat(base::Vec3 v) { return {v.x, 0, v.z}; }

/// From a point to the rim of a target at its feet, heights aside. Negative inside it.
inline float GroundGap(base::Vec3 from, const ITargetable& target) {
    return Flat(target.Position() - from).Length() - target.GetTargetRadius();
}

inline bool IsAvailable(const ITargetable* target) { return target && target->IsTargetAvailable(); }
