#pragma once

#include "base/Math.h"
#include "base/Tracked.h"

#include <vector>

namespace engine {
class Camera;
class Node;
} // namespace engine

namespace Utility {

using base::Quat, base::Vec2, base::Vec3;

/// Directions, rotations and lines in the world, and how a camera sees them. Nothing here keeps a node or camera that
/// it was given.
class VectorTools {
public:
    static Vec3 GetRotateVector(Vec3 direction, Vec3 axis, float angle) {
        return Quat::AngleAxis(angle, axis) * direction;
    }
    /// About the line through the centre.
    static Vec3 RotateRound(Vec3 position, Vec3 center, Vec3 axis, float angle) {
        return center + GetRotateVector(position - center, axis, angle);
    }
    /// The other way round than GetRotateVector.
    static Vec3 RotateVectorByAxe(float degree, Vec3 axe, Vec3 vec) { return GetRotateVector(vec, axe, -degree); }
    /// A unit vector at a right angle to this one; zero for zero.
    static Vec3 GetAplombVector(Vec3 vec);

    /// The points of an arc about the centre, both ends included, whose radius changes evenly. Its steps are `minAngle`
    /// or a little wider.
    static std::vector<Vec3> GetSectorPoint(Vec3 center, Vec3 from, Vec3 to, float minAngle);
    /// Of the lines through p1 and p2 and through p3 and p4. Zero, with a line in the log, when there is none; not a
    /// number when all four points have the same height.
    static Vec3 GetCrossLinePoint(Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4);
    /// To the part of the line that begins at `linePoint`, on the ground.
    static float GetDisFromPointToLineXZ(Vec3 point, Vec3 linePoint, Vec3 lineDirection);
    /// The start, pulled toward the end until it lies within the distance of it.
    static Vec3 GetEndPointInDistance(Vec3 start, Vec3 end, float maxDistance);
    /// Closer than 0.1.
    static bool PosCompare(Vec3 val1, Vec3 val2) { return (val1 - val2).SquaredLength() < 0.1f * 0.1f; }

    static Quat GetUpForwardRotation(Vec3 up, Vec3 forward);
    /// From the node's own axes.
    static Quat GetUpForwardRotation(Vec3 up, Vec3 forward, base::Ref<engine::Node> trans);
    static Quat GetForwardUpRotation(Vec3 forward, Vec3 up);
    /// The node's rotation, tilted to stand upright on a slope. With `frozenY` it keeps its heading.
    static Quat GetNormalRotation(Vec3 normalUp, base::Ref<engine::Node> trans, bool frozenY);

    /// Where a direction on the screen points in the world, in the plane of the camera's right and forward axes.
    static Vec3 GetInputWorldDirction(base::Ref<engine::Node> cameraTrans, Vec3 XYdirection);
    /// Half the width and height of what the camera sees at the distance, and the distance itself.
    static Vec3 GetInCameraMaxPos(float dis, base::Ref<engine::Camera> cam);
};

} // namespace Utility
