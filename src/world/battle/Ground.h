#pragma once

#include "world/targeting/ITargetable.h"

/// From a point to the rim of a target at its feet, heights aside. Negative inside it.
inline float GroundGap(base::Vec3 from, const ITargetable& target) {
    return Horizontal(target.Position() - from).Length() - target.GetTargetRadius();
}

inline bool IsAvailable(const ITargetable* target) { return target && target->IsTargetAvailable(); }
