/*
 * Does the geometry of a turned ground rectangle: SetArea derives two level axes from the angle,
 * and the test and the corners measure along them from the centre.
 */
#include "world/actions/AreaChecker.h"

#include "engine/render/Graphics.h"

using base::Vec3;

namespace Com::GameAction {

void GroundRectangle::SetArea(Vec3 center, float angle, Vec3 size) {
    centerPos = center;
    checkSize = size;
    forwarD = base::Quat::Euler(0, angle, 0) * Vec3::Forward;
    // Exactly along the axes, so that no rounding moves the borders of a rectangle that stands straight.
    if (std::fmod(angle, 90.0f) == 0) forwarD = {std::round(forwarD.x), 0, std::round(forwarD.z)};
    // A quarter turn of forwarD on the ground: forward (0, 0, 1) gives right (1, 0, 0).
    rightD = {forwarD.z, 0, -forwarD.x};
}

bool GroundRectangle::CycleInRect(Vec3 pos, float radius) const {
    const Vec3 offset = Horizontal(pos - centerPos);
    // Half the size counts to each side: width 4 and radius 1 reach 3 from the centre. The sign of
    // a size doesn't matter.
    return std::abs(Dot(offset, rightD)) <= std::abs(checkSize.x) / 2 + radius &&
           std::abs(Dot(offset, forwarD)) <= std::abs(checkSize.z) / 2 + radius;
}

std::array<Vec3, 4> GroundRectangle::Corners() const {
    const Vec3 ahead = forwarD * (checkSize.z / 2), aside = rightD * (checkSize.x / 2);
    return {centerPos + ahead + aside, centerPos - ahead + aside, centerPos - ahead - aside, centerPos + ahead - aside};
}

void GroundRectangle::Draw() const {
    const auto corners = Corners();
    for (std::size_t i = 0; i < corners.size(); ++i)
        engine::Gizmos::DrawLine(corners[i], corners[(i + 1) % corners.size()]);
}

} // namespace Com::GameAction
