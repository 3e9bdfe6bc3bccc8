#pragma once

#include "base/Math.h"

#include <vector>

namespace Utility {

using base::Vec2, base::Vec3;

/// Scattered points and directions, and evenly spaced values.
class RandomTools {
public:
    /// On the circle, not inside.
    static Vec2 GetOnSphereRandomPoint2D(float radius);
    /// Anywhere in the disc about the origin that lies across `up`.
    static Vec3 GetRandomVectorInCycle(Vec3 up, float radius);
    /// Replaces the list by points at the height of the centre, which gather toward it.
    static void RandomCycleAreaPoints(std::vector<Vec3>& pos, Vec3 center, float radius, int randomAmount,
                                      float spreadScale);

    /// At most half the angle to either side of the direction, turned about the world's up axis.
    static Vec3 GetRandomDirectionSectorXZ(Vec3 direction, float angle, float minDistance, float maxDistance);
    /// The first lies on the edge of the angle, each other one beyond that before it.
    static std::vector<Vec3> GetRandomDirectionPoint(Vec3 direction, float angle, float Distance, int count);
    /// A unit vector that differs by at most `randomAngle` in pitch and in yaw.
    static Vec3 GetRandomAngleDirection(Vec3 direction, float randomAngle);

    /// Even steps from min, which is left out, to max.
    static std::vector<float> GetPartValue(float min, float max, int count);
    /// Some of these, by chance.
    static std::vector<float> GetRadomValues(float min, float max, int Count, int radomCount);
};

} // namespace Utility
