#pragma once

#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"

#include <limits>
#include <vector>

namespace engine {

/// What a cast met first. Without a collider it met nothing, and all else is zero.
struct RayHit {
    Ref<Collider> collider;
    Vec3 point, normal;
    float distance = 0;
    int triangle = 0; // of a mesh
    Vec2 uv;          // of a mesh, at the point

    explicit operator bool() const { return static_cast<bool>(collider); }
};

/// Questions to the colliders where they are now, moved in this frame or not. Layers are a mask, bit n for layer n; the
/// colliders of inactive nodes and disabled ones are never met. A direction needs no unit length; a zero one meets
/// nothing.
class Physics {
public:
    static constexpr int AllLayers = -1;
    /// What casts meet when they name no layers.
    static constexpr int DefaultLayers = ~LayerMask({Layer::IgnoreRaycast});
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();
    enum class Triggers { Meet, Ignore };

    static RayHit RayCast(Vec3 origin, Vec3 direction, float distance = Unlimited, int layers = DefaultLayers,
                          Triggers triggers = Triggers::Meet);

    // Shapes in motion. What they overlap at the start comes first, with distance 0, no point and a normal against the
    // motion; then follows what the motion meets, by distance.
    static RayHit SphereCast(Vec3 origin, float radius, Vec3 direction, float distance = Unlimited,
                             int layers = DefaultLayers, Triggers triggers = Triggers::Meet);
    /// The two points are the centres of the capsule's caps.
    static RayHit CapsuleCast(Vec3 from, Vec3 to, float radius, Vec3 direction, float distance = Unlimited,
                              int layers = DefaultLayers, Triggers triggers = Triggers::Meet);
    static std::vector<RayHit> SphereCastAll(Vec3 origin, float radius, Vec3 direction, float distance = Unlimited,
                                             int layers = DefaultLayers, Triggers triggers = Triggers::Meet);
    static std::vector<RayHit> CapsuleCastAll(Vec3 from, Vec3 to, float radius, Vec3 direction,
                                              float distance = Unlimited, int layers = DefaultLayers,
                                              Triggers triggers = Triggers::Meet);
    static std::vector<Collider*> OverlapSphere(Vec3 center, float radius, int layers = AllLayers,
                                                Triggers triggers = Triggers::Meet);

    // Which colliders stop and notice each other. Casts don't care.
    static bool LayersMeet(int a, int b);
    static void SetLayersMeet(int a, int b, bool meet);
    /// Holds until one of the two is disabled or its node deactivated: pooled bodies start afresh.
    static void IgnoreCollision(Collider* a, Collider* b, bool ignore = true);
};

} // namespace engine
