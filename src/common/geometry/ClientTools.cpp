/*
 * Converts directions and positions between server and client units and puts points on the ground
 * by ray cast.
 */
#include "common/geometry/ClientTools.h"

#include "base/Numbers.h"
#include "engine/physics/Physics.h"

namespace Common {

float ClientTools::ConvertClientAngle(float angle) {
    float turned = std::fmod(90 - angle, 360.0f);
    // The remainder keeps its sign, so 300 degrees gives -210, which this folds to 150, about
    // 2.618 radians.
    if (std::abs(turned) > 180) turned -= std::copysign(360.0f, turned);
    return turned * base::DegToRad;
}

int ClientTools::ConvertPosValueToInt(float value) { return base::ToInt32(value * 100); }

base::Vec3 ClientTools::PhysicsCheckGroundY(base::Vec3 pos) {
    const auto hit = engine::Physics::RayCast(pos + base::Vec3::Up * 800, -base::Vec3::Up, 1000, engine::GroundLayers);
    return hit ? base::Vec3{pos.x, hit.point.y, pos.z} : pos;
}

} // namespace Common
