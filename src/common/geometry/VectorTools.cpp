/*
 * Computes directions, arcs, line intersections and rotations, and relates a camera's axes and
 * view to the world. Angles are degrees until they reach the trigonometric calls. Quaternion
 * products apply their right factor first, so GetUpForwardRotation and GetForwardUpRotation can
 * differ for the same two vectors. Nodes and cameras are only read.
 */
#include "common/geometry/VectorTools.h"

#include "base/Numbers.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "logic/support/Debug.h"

namespace Utility {

Vec3 VectorTools::GetAplombVector(Vec3 vec) {
    if (vec == Vec3::Zero) return {};
    // The seed mustn't be parallel to the vector, so a vertical unit vector starts from right
    // instead of up.
    Vec3 side = std::abs(vec.y) == 1 ? Vec3::Right : Vec3::Up;
    base::OrthoNormalize(vec, side);
    return side;
}

std::vector<Vec3> VectorTools::GetSectorPoint(Vec3 center, Vec3 from, Vec3 to, float minAngle) {
    const Vec3 start = from - center, end = to - center;
    const float angle = Angle(start, end);
    // 90 degrees with a minAngle of 20 gives 4.5, cut to 4 steps of 22.5. With 0 or 1 step only
    // the two ends remain.
    const int steps = minAngle > 0 ? base::ToInt32(angle / minAngle) : 1;
    std::vector<Vec3> points{from};
    for (int i = 1; i < steps; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(steps);
        const Vec3 direction = GetRotateVector(start, Cross(start, end), angle * share).Normalized();
        points.push_back(center + direction * base::Lerp(start.Length(), end.Length(), share));
    }
    points.push_back(to);
    return points;
}

Vec3 VectorTools::GetCrossLinePoint(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4) {
    const Vec3 u = p2 - p1, v = p3 - p1, w = p4 - p1, d = w - v;
    const char* reason = nullptr;
    if (u.x * v.y == u.y * v.x && u.x * w.y == u.y * w.x && u.x * w.z == u.z * w.x)
        reason = "two line is one";
    else if (Dot(u, Cross(v, w)) != 0)
        reason = "two line is not in one plane";
    else if (u.y * d.x == u.x * d.y && u.z * d.x == u.x * d.z)
        reason = "two line has not cross point ";
    if (reason) {
        ClientLogic::Debug::Log(reason);
        return {};
    }
    // The share of u is solved from x and y alone. Lines from (0, 0, 0) to (2, 2, 0) and from (0,
    // 2, 0) to (2, 0, 0) give 4 / 8, so they meet at (1, 1, 0).
    return p1 + u * ((v.y * w.x - v.x * w.y) / (u.y * d.x - u.x * d.y));
}

float VectorTools::GetDisFromPointToLineXZ(Vec3 point, Vec3 linePoint, Vec3 lineDirection) {
    const Vec3 way = Horizontal(point - linePoint);
    const float angle = Angle(way, Horizontal(lineDirection));
    // From 90 degrees on, no later point of the line is nearer than its start.
    return angle >= 90 ? way.Length() : way.Length() * std::sin(angle * base::DegToRad);
}

Vec3 VectorTools::GetEndPointInDistance(Vec3 start, Vec3 end, float maxDistance) {
    const float distance = Distance(start, end);
    // At 10 apart with a limit of 4, the offset is divided by 2.5 and ends up 4 long.
    return distance <= maxDistance ? start : end + (start - end) / (distance / maxDistance);
}

Quat VectorTools::GetUpForwardRotation(Vec3 up, Vec3 forward) {
    return Quat::FromTo(Vec3::Up, up) * Quat::FromTo(Vec3::Forward, forward);
}
Quat VectorTools::GetUpForwardRotation(Vec3 up, Vec3 forward, base::Ref<engine::Node> trans) {
    return Quat::FromTo(trans->Up(), up) * Quat::FromTo(trans->Forward(), forward);
}
Quat VectorTools::GetForwardUpRotation(Vec3 forward, Vec3 up) {
    return Quat::FromTo(Vec3::Forward, forward) * Quat::FromTo(Vec3::Up, up);
}

Quat VectorTools::GetNormalRotation(Vec3 normalUp, base::Ref<engine::Node> trans, bool frozenY) {
    const Vec3 up = trans->Up();
    // The turn from the node's up to the normal stands on the left, so it acts in world axes on
    // top of the present rotation.
    const Quat tilted = Quat::AngleAxis(Angle(up, normalUp), Cross(up, normalUp)) * trans->Rotation();
    if (!frozenY) return tilted;
    const Vec3 angles = tilted.EulerAngles();
    return Quat::Euler(angles.x, trans->EulerAngles().y, angles.z);
}

Vec3 VectorTools::GetInputWorldDirction(base::Ref<engine::Node> cameraTrans, Vec3 XYdirection) {
    const Vec3 direction = XYdirection.Normalized();
    return cameraTrans->Forward() * direction.y + cameraTrans->Right() * direction.x;
}

Vec3 VectorTools::GetInCameraMaxPos(float dis, base::Ref<engine::Camera> cam) {
    const engine::Screen& screen = engine::Screen::Get();
    const float height = std::tan(cam->fieldOfView * base::DegToRad / 2) * dis;
    // Dividing by height over width applies the aspect: a field of view of 90 at distance 10 on
    // 1920 by 1080 gives about (17.8, 10, 10).
    return {height / (static_cast<float>(screen.height) / static_cast<float>(screen.width)), height, dis};
}

} // namespace Utility
