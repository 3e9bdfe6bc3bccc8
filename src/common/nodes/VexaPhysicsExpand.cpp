/*
 * Answers spatial questions by casting rays, spheres and capsules into the physics world, with the
 * terrain's height as a fallback for the ground. The methods keep no state between calls and don't
 * use one another, so each can be called in any order.
 */
#include "common/nodes/VexaPhysicsExpand.h"

#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/render/Terrain.h"

#include <algorithm>

namespace Utility {

using engine::Physics;

bool VexaPhysicsExpand::GetMapY(Vec3& src) {
    if (const auto hit = Physics::RayCast({src.x, 800, src.z}, -Vec3::Up, 850, engine::GroundLayers)) {
        src.y = hit.point.y + 0.5f;
        return true;
    }
    const engine::Terrain* terrain = engine::Terrain::Active();
    if (!terrain || !terrain->HasHeights()) return false;
    // The sampled height is taken as it is; the half unit is added only to a ray's hit.
    src.y = terrain->SampleHeight(src);
    return true;
}

Vec3 VexaPhysicsExpand::GetDownRayCastPoint(Vec3 sourcePoint, float distance) {
    return Physics::RayCast(sourcePoint, -Vec3::Up, distance).point;
}

engine::RayHit VexaPhysicsExpand::GetScreenPositionHitInfo(float distance, float radius, Vec2 screenPoint,
                                                           base::Ref<engine::Camera> camera, int layerMask) {
    const base::Ray ray = camera->ScreenRay(screenPoint);
    // The exact comparison with 0 picks the thin ray, so even a tiny radius sweeps a sphere.
    return radius == 0 ? Physics::RayCast(ray.origin, ray.direction, distance, layerMask)
                       : Physics::SphereCast(ray.origin, radius, ray.direction, distance, layerMask);
}

bool VexaPhysicsExpand::ControllerRaycastForward(float distance, float hightOffset,
                                                 base::Ref<engine::CharacterController> controller, Vec3 dirction,
                                                 int checkLayer) {
    const engine::Node& node = *controller->GetNode();
    const float scale = node.LocalScale().x;
    const float radius = scale * controller->Radius(), height = scale * controller->Height();
    // Any negative offset is a request for the default: a step offset of 0.3 gives 0.4. With a
    // scaled height of 2, the lower point then lies 0.6 below the center and the upper one 1 above
    // it.
    if (hightOffset < 0) hightOffset = controller->StepOffset() + 0.1f;
    const Vec3 center = node.Position() + controller->Center();
    const Vec3 bottom = center + Vec3::Up * (hightOffset - height / 2), top = center + Vec3::Up * (height / 2);
    // The sweep begins inside the controller itself.
    const auto hits = Physics::CapsuleCastAll(top, bottom, radius, dirction, radius + distance, checkLayer);
    // All hits are needed, not just the nearest, because the controller's own collider may be
    // among them and would hide an obstacle behind it.
    return std::any_of(hits.begin(), hits.end(), [&](const auto& hit) { return hit.collider != controller.Get(); });
}

} // namespace Utility
