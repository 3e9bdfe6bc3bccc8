#pragma once

#include "base/Math.h"

#include <array>

namespace Utility {

using base::Quat, base::Vec2, base::Vec3;

/// Whether something on the ground lies in an area; heights don't count unless it says so. The tests run for every
/// possible target, so they allocate nothing.
///
/// The corners of a rectangle go around it in order. Targets are circles. The angle of a sector is its full opening,
/// half of it on each side of the direction.
class AreaTests {
public:
    /// Borders and corners belong to the rectangle.
    static bool IsInRect(Vec3 point, Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3);
    /// The square with sides of `dis` that begins at the start and lies forward of it, as `r` turns.
    static bool CheckPosInRect(Vec3 checkPos, Vec3 startPos, Quat r, float dis, float leftOffset, float forwardOffset);
    /// At the corners of the rectangle the height does count.
    static bool CycleInRect(Vec3 targetCenter, float targetR, Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3);

    /// Where lines from a point outside touch the circle.
    static std::array<Vec2, 2> GetCycleTangentPoint(Vec2 point, Vec2 centerPoint, float radius);
    /// Whether the sector holds the target's centre; the target's size only adds to its reach.
    static bool CycleInSectorAreaXZSimple(Vec3 targetCenter, float targetR, Vec3 sectorPos, Vec3 sectorForward,
                                          float sectorR, float sectorAngle);
    /// Finds targets that reach into the sector from the side, too, by the lines that touch them.
    static bool CycleInSectorAreaXZ(Vec3 targetCenter, float targetR, Vec3 sectorPos, Vec3 sectorForward, float sectorR,
                                    float sectorAngle);
    /// Finds targets that reach into the sector from the side by its edges, which is exact.
    static bool CycleInSector(Vec3 targetCenter, float targetR, Vec3 sectorPos, Vec3 sectorForward, float sectorR,
                              float sectorAngle);

    static bool TwoCycleIsCross(float centerX1, float centerY1, float radius1, float centerX2, float centerY2,
                                float radius2);
};

} // namespace Utility
