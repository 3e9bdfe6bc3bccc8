#pragma once

#include "common/geometry/AreaTests.h"

#include <span>
#include <vector>

struct Mathfex {
    static constexpr float Pi = 3.141593f;
    /// 0 for 0.
    static float InvSqrt(float value) { return value == 0 ? 0 : 1 / std::sqrt(value); }
};

/// Smooth paths through given points, beside the area tests. A fraction of 0 is the first point of a path, 1 the last;
/// each section between two points takes the same share. Paths of fewer than two points and negative fractions are
/// ArgumentErrors.
class VexaMathExpand : public Utility::AreaTests {
public:
    using Vec3 = base::Vec3;

    /// Allocates nothing.
    static Vec3 PointOnPath(std::span<const Vec3> path, float percent);
    /// Measured in 20 steps for each point.
    static float PathLength(std::span<const Vec3> path);
    /// The path with a further point at each end, which shape the curve there.
    static std::vector<Vec3> PathControlPointGenerator(std::span<const Vec3> path);
    /// The point on a path that already has these.
    static Vec3 Interp(std::span<const Vec3> pts, float t);

    /// Adds points anywhere in a disc that lies across `up`.
    static void GetRandomPointInCycleArea(std::vector<Vec3>& posList, Vec3 pos, Vec3 up, float radius, int amount);
    /// Close to the sine of pi times x, for x from -1 to 1.
    static float SimpleSin(float x) { return 4 * (x - std::abs(x) * x); }
};
