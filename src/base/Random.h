#pragma once

#include "base/Math.h"

#include <cstdint>
#include <vector>

namespace base {

/// The client's one source of chance; a test seeds it.
class Random {
public:
    static void Seed(std::uint64_t seed);
    /// What the next draws give, as shares of their range from 0 to 1. After these, chance takes over again.
    static void SetNext(std::vector<double> shares);
    static std::uint64_t Next();
    /// From the system, for what no other device may draw. No seed counts.
    static std::uint64_t Unique();
    /// From low up to, but without, high; low when the range is empty.
    static int Range(int low, int high);
    /// Both ends included; low may exceed high.
    static float Range(float low, float high);
    static float Value() { return Range(0.0f, 1.0f); }
    static Vec2 InsideUnitCircle();
};

} // namespace base
