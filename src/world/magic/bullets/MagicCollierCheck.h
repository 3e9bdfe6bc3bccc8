#pragma once

#include "base/Delegate.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"

class ITargetable;

/// Gives the node of a bullet a collider and a body, and tells what they run into. A trigger knows no point of contact:
/// it tells its own position and no normal.
class MagicCollierCheck final : public engine::Component {
public:
    using TargetHandle = base::Delegate<void(ITargetable& target, base::Vec3 hitPos, base::Vec3 hitNormal)>;

    /// Takes the node's collider, or else a sphere; a sphere gets the radius on request.
    static MagicCollierCheck* Creat(engine::Node& node, bool isTrigger, bool checkWall, bool checkTarget,
                                    bool resetRadius, float radius);
    void ClearHandle();
    /// Leaves the node as it was found, for the next user of its effect.
    void Restore();

    base::Delegate<void(engine::Collider& wall, base::Vec3 hitPos, base::Vec3 hitNormal)> OnHitWall;
    TargetHandle OnHitTargetEnter, OnHitTargetExit;
    base::Ref<engine::Rigidbody> rigidBodyCom;
    base::Ref<engine::Collider> colliderCom;

private:
    void OnTriggerEnter(engine::Collider& other) override { Enter(other, GetNode()->Position(), {}); }
    void OnTriggerExit(engine::Collider& other) override { Exit(other, GetNode()->Position(), {}); }
    void OnCollisionEnter(const engine::Collision& hit) override { Enter(*hit.collider, hit.point, hit.normal); }
    void OnCollisionExit(const engine::Collision& hit) override { Exit(*hit.collider, hit.point, hit.normal); }
    void Enter(engine::Collider& other, base::Vec3 point, base::Vec3 normal);
    void Exit(engine::Collider& other, base::Vec3 point, base::Vec3 normal);

    struct Found {
        int layer = 0;
        float radius = 0;
        bool isTrigger = false, hadCollider = false, hadBody = false;
    };
    std::optional<Found> found_;
};
