/*
 * Sweeps a sphere ahead of a bullet along its next step and returns the hits up to the nearest
 * wall that stops it. SetData and SetLayer supply the node, sizes and layers that the sweep uses.
 */
#include "engine/physics/Physics.h"
#include "world/actions/CastMoves.h"
#include "world/roles/FightTools.h"
using base::Vec3;

void BulletMoveCheckTarget::SetData(base::Ref<engine::Node> bulletTrans, float bulletRadius, float bulletHalfLength) {
    trans = bulletTrans;
    CheckRadius = bulletRadius;
    MoveRadius = CheckLength = bulletHalfLength;
}

void BulletMoveCheckTarget::SetLayer() {
    checkLayer = HitWallStop ? engine::CoverLayers | engine::HurtLayers : CheckTarget ? engine::HurtLayers : 0;
}

std::vector<engine::RayHit> BulletMoveCheckTarget::RayCheckTarget(Vec3 moveDelta, float deltaLength) {
    // The sweep starts at the node's position, so the half length is added to the step: 0.5 and a
    // step of 2 reach 2.5.
    auto hits = engine::Physics::SphereCastAll(trans->Position(), CheckRadius, moveDelta, CheckLength + deltaLength,
                                               checkLayer);
    // A long step must not reach those who stand behind the wall that ends it. A wall that it has met ends no more.
    const auto ends = [this](const engine::Collider* collider) {
        return HitWallStop && !(CheckOnce && HasMet(collider)) && !FightTools::GetTargetFromCollider(collider);
    };
    float wall = std::numeric_limits<float>::infinity();
    for (const engine::RayHit& hit : hits)
        if (ends(hit.collider.Get())) wall = std::min(wall, hit.distance);
    // The wall itself stays in the list; without one, infinity keeps every hit.
    std::erase_if(hits, [wall](const engine::RayHit& hit) { return hit.distance > wall; });
    return hits;
}
