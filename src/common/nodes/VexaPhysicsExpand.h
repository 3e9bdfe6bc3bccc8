#pragma once

#include "engine/physics/Physics.h"

namespace engine {
class Camera;
class CharacterController;
} // namespace engine

namespace Utility {

using base::Vec2, base::Vec3;

/// Questions to the physics: the ground below, what lies under a finger, whether the way is free. Callers find them in
/// VexaExpand and UtilityEngineFunction, too.
class VexaPhysicsExpand {
public:
    /// Puts a point half a unit above the ground, or on the terrain where there is no other. False, and the point as it
    /// was, without either. Looks from a height of 800 down to -50, wherever the point is.
    static bool GetMapY(Vec3& src);
    /// On whatever lies below the point; zero when nothing does.
    static Vec3 GetDownRayCastPoint(Vec3 sourcePoint, float distance);
    /// Along the view through a screen point; with a radius other than 0 a sphere looks.
    static engine::RayHit GetScreenPositionHitInfo(float distance, float radius, Vec2 screenPoint,
                                                   base::Ref<engine::Camera> camera, int layerMask);
    /// Whether a body of the controller's shape would meet anything that way. Its feet are lifted by `hightOffset`, so
    /// that the ground and steps don't count; below 0 by a little more than the controller climbs.
    static bool ControllerRaycastForward(float distance, float hightOffset,
                                         base::Ref<engine::CharacterController> controller, Vec3 dirction,
                                         int checkLayer);
};

} // namespace Utility
