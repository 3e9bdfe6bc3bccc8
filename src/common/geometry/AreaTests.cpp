/*
 * Tests on the ground plane whether points and circles meet rectangles, sectors or other circles.
 * IsInRect compares the signs of cross products, and the other rectangle tests as well as
 * CycleInSector call it with corners of their own. The three sector tests begin with TestCenter
 * and differ only where it can't decide: the simple one says no, CycleInSectorAreaXZ measures the
 * angles of the tangents, and CycleInSector looks at strips along the edges.
 */
#include "common/geometry/AreaTests.h"

#include <optional>

namespace Utility {

namespace {

/// Of p1 - p0 and p2 - p0.
constexpr float Multiply(float p1x, float p1y, float p2x, float p2y, float p0x, float p0y) {
    // The sign tells on which side of the line from p0 to p1 the point p2 lies, and 0 means on it.
    // For p0 (0,0), p1 (1,0) and p2 (0,1) the result is 1.
    return (p1x - p0x) * (p2y - p0y) - (p2x - p0x) * (p1y - p0y);
}

/// What distance and direction of the target's centre tell: in or out, or nothing when only its rim may reach in.
std::optional<bool> TestCenter(Vec3 targetCenter, float targetR, Vec3 sectorPos, Vec3 sectorForward, float sectorR,
                               float sectorAngle) {
    const Vec3 way = Horizontal(targetCenter) - Horizontal(sectorPos), forward = Horizontal(sectorForward);
    const float squared = way.SquaredLength();
    if (squared > (targetR + sectorR) * (targetR + sectorR)) return false;
    // In reach, and the angle doesn't matter: the sector is a full circle, the target covers its
    // tip, or it has no direction on the ground. Whoever gets no answer from here can thus rely on
    // the tip lying outside the target, which the tangents need.
    if (sectorAngle >= 360 || squared <= targetR * targetR || forward == Vec3::Zero) return true;
    if (Angle(way, forward) <= sectorAngle / 2) return true;
    // The centre is near enough but beside the opening, for example at 50 degrees from the
    // direction when an opening of 90 covers 45.
    return {};
}

} // namespace

bool AreaTests::IsInRect(Vec3 point, Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3) {
    const auto side = [&](Vec3 to, Vec3 from) { return Multiply(point.x, point.z, to.x, to.z, from.x, from.z); };
    // Opposite edges are taken in the same direction, so a point between them has different signs
    // and a product below 0. In the square (0,0), (0,1), (1,1), (1,0) the point (0.5,0.5) gives
    // -0.5 * 0.5 for the first pair, while (2,0.5) gives -2 * -1 and is out. The order of the
    // corners may run either way round.
    return side(v0, v1) * side(v3, v2) <= 0 && side(v2, v1) * side(v3, v0) <= 0;
}

bool AreaTests::CheckPosInRect(Vec3 checkPos, Vec3 startPos, Quat r, float dis, float leftOffset, float forwardOffset) {
    const Vec3 forward = r * Vec3::Forward, left = r * -Vec3::Right, right = r * Vec3::Right;
    // The start is the middle of the near side: a `dis` of 4 reaches 2 to the left, 2 to the right
    // and 4 forward. Both near corners get the same offsets, which shift the square without
    // resizing it.
    const Vec3 nearLeft = startPos + left * dis / 2 + left * leftOffset + forward * forwardOffset;
    const Vec3 nearRight = startPos + right * dis / 2 + left * leftOffset + forward * forwardOffset;
    return IsInRect(checkPos, nearLeft + forward * dis, nearRight + forward * dis, nearRight, nearLeft);
}

bool AreaTests::CycleInRect(Vec3 targetCenter, float targetR, Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3) {
    // The centre has to lie in the rectangle grown by the radius with rounded corners. That shape
    // is made of two boxes, each widened in one direction, and a circle around each corner. A
    // single box widened both ways would take too much: with radius 1, a centre 0.9 beyond two
    // sides is 1.27 away from the corner.
    const Vec3 along = (v1 - v0).Normalized() * targetR, across = (v2 - v1).Normalized() * targetR;
    if (IsInRect(targetCenter, v0 - across, v1 - across, v2 + across, v3 + across)) return true;
    if (IsInRect(targetCenter, v0 - along, v1 + along, v2 + along, v3 - along)) return true;
    for (const Vec3 corner : {v0, v1, v2, v3})
        if ((targetCenter - corner).SquaredLength() <= targetR * targetR) return true;
    return false;
}

std::array<Vec2, 2> AreaTests::GetCycleTangentPoint(Vec2 point, Vec2 centerPoint, float radius) {
    const Vec2 way = point - centerPoint;
    // The share is the cosine of the angle at the centre between the way to the point and the
    // radius to a touching point. A radius of 1 at distance 2 gives 0.5, so 60 degrees to each
    // side. From inside the circle the share exceeds 1 and acos gives NaN.
    const float share = radius / way.Length(), angle = std::acos(share);
    const Vec2 toward = way * share;
    const float cosine = std::cos(angle), sine = std::sin(angle);
    return {centerPoint + Vec2{toward.x * cosine - toward.y * sine, toward.y * cosine + toward.x * sine},
            centerPoint + Vec2{toward.x * cosine + toward.y * sine, toward.y * cosine - toward.x * sine}};
}

bool AreaTests::CycleInSectorAreaXZSimple(Vec3 targetCenter, float targetR, Vec3 sectorPos, Vec3 sectorForward,
                                          float sectorR, float sectorAngle) {
    return TestCenter(targetCenter, targetR, sectorPos, sectorForward, sectorR, sectorAngle).value_or(false);
}

bool AreaTests::CycleInSectorAreaXZ(Vec3 targetCenter, float targetR, Vec3 sectorPos, Vec3 sectorForward, float sectorR,
                                    float sectorAngle) {
    if (const auto known = TestCenter(targetCenter, targetR, sectorPos, sectorForward, sectorR, sectorAngle))
        return *known;
    const auto tangent = GetCycleTangentPoint({sectorPos.x, sectorPos.z}, {targetCenter.x, targetCenter.z}, targetR);
    const Vec3 forward = Horizontal(sectorForward);
    const Vec3 first = Vec3{tangent[0].x, 0, tangent[0].y} - Horizontal(sectorPos);
    const Vec3 second = Vec3{tangent[1].x, 0, tangent[1].y} - Horizontal(sectorPos);
    // These angles have no sign, so the crosses at the end tell whether the tangents lie on
    // different sides of the direction. If they do, a sum above 180 means that the target is
    // behind the sector, not in front of it.
    const float firstAngle = Angle(first, forward), secondAngle = Angle(second, forward);
    const bool firstIn = firstAngle <= sectorAngle / 2, secondIn = secondAngle <= sectorAngle / 2;
    if (firstIn && secondIn) return true;
    // Only one tangent runs inside the opening, so its touching point must also be within the
    // radius of the sector.
    if (firstIn || secondIn) return (firstIn ? first : second).SquaredLength() <= sectorR * sectorR;
    // Both lines pass the opening: it may lie between them.
    return firstAngle + secondAngle <= 180 && Dot(Cross(forward, first), Cross(forward, second)) < 0;
}

bool AreaTests::CycleInSector(Vec3 targetCenter, float targetR, Vec3 sectorPos, Vec3 sectorForward, float sectorR,
                              float sectorAngle) {
    if (const auto known = TestCenter(targetCenter, targetR, sectorPos, sectorForward, sectorR, sectorAngle))
        return *known;
    const Vec3 center = Horizontal(targetCenter), apex = Horizontal(sectorPos);
    for (const float side : {1.0f, -1.0f}) {
        const Vec3 edge = Quat::AngleAxis(side * sectorAngle / 2, Vec3::Up) * Horizontal(sectorForward).Normalized();
        // Turned on by 90 degrees in the same sense as the edge, so it points away from the sector
        // on both sides. The strip between the edge and this offset holds the centres whose
        // circles reach the edge from the side.
        const Vec3 outward = Quat::AngleAxis(side * 90, Vec3::Up) * edge * targetR;
        const Vec3 end = apex + edge * sectorR;
        if (IsInRect(center, apex, apex + outward, end + outward, end)) return true;
        // The strip stops at the end of the edge, so a target beyond it is tested against that
        // corner. The tip needs no such test, as TestCenter has already accepted targets that
        // cover it.
        if ((end - center).SquaredLength() <= targetR * targetR) return true;
    }
    return false;
}

bool AreaTests::TwoCycleIsCross(float centerX1, float centerY1, float radius1, float centerX2, float centerY2,
                                float radius2) {
    const Vec2 way{centerX1 - centerX2, centerY1 - centerY2};
    // Touching counts as crossing: radii 1 and 2 at distance 3 compare 9 with 9.
    return way.SquaredLength() <= (radius1 + radius2) * (radius1 + radius2);
}

} // namespace Utility
