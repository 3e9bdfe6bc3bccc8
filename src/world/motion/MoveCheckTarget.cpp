/*
 * Cuts a move short where it meets a wall or a target, and reports the targets met.
 * CheckTargetMove gets its hits from RayCheckTarget, which RoleMoveCheckTarget answers with a
 * capsule the size of the role's body. The colliders met are remembered across moves until Start
 * clears them, so Start belongs before each new run.
 */
#include "world/motion/MoveCheckTarget.h"

#include "world/body/RoleBody.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"

using base::Vec3;
using engine::RayHit;

void MoveCheckTarget::Start() {
    isStop = false;
    if (!useCustomCheckLayer) SetLayer();
    hitedTarget.clear();
}

void MoveCheckTarget::SetLayer() {
    checkLayer = (CheckTarget ? engine::HurtLayers : 0) | (HitWallStop ? engine::WallLayers : 0);
}

// A mask set here outlasts Start, which then no longer derives one from the flags.
void MoveCheckTarget::SetCheckLayer(int layer) {
    checkLayer = layer;
    useCustomCheckLayer = true;
}

bool MoveCheckTarget::HasMet(const engine::Collider* collider) const {
    return std::find(hitedTarget.begin(), hitedTarget.end(), collider) != hitedTarget.end();
}

bool MoveCheckTarget::IsHited(engine::Collider* collider) {
    // A collider met before counts again only while CheckOnce is off.
    if (HasMet(collider)) return !CheckOnce;
    hitedTarget.emplace_back(collider);
    return true;
}

Vec3 MoveCheckTarget::CheckTargetMove(Vec3 moveDelta, float deltaLength) {
    targets.clear();
    RayHit wall, blocker;
    for (const RayHit& hit : RayCheckTarget(moveDelta, deltaLength)) {
        if (!hit || !IsHited(hit.collider.Get())) continue;
        ITargetable* target = FightTools::GetTargetFromCollider(hit.collider.Get());
        if (!target) {
            if (HitWallStop && !wall) wall = hit;
        } else if (!target->IsDead() && target->IsBattleTarget() && (!Check || Check(*target))) {
            targets.emplace_back(target);
            if (HitTargetStop && !blocker) blocker = hit;
        }
    }
    isStop = wall || blocker;
    if (!isStop && targets.empty()) return moveDelta;

    const TargetList met = targets; // callbacks may begin the next move
    if (isStop) {
        // At equal distance the target wins over the wall.
        const RayHit stop = blocker && (!wall || blocker.distance <= wall.distance) ? blocker : wall;
        // A hit at 3 with a radius of 0.5 leaves room for 2.5: a move of 4 is cut to that, while
        // one of 2 stays whole although isStop is set. A distance of 0 leaves no room, and the
        // move becomes zero.
        const float room = stop.distance > 0 ? std::max(stop.distance - MoveRadius, 0.0f) : 0;
        if (room < deltaLength || room == 0) moveDelta = moveDelta.Normalized() * room;
        OnHitStop(stop);
        if (!met.empty()) OnHitTargetStop(met);
        LastStopHit = stop;
    }
    if (!met.empty()) OnHitTarget(met);
    return moveDelta;
}

std::vector<RayHit> RoleMoveCheckTarget::RayCheckTarget(Vec3 moveDelta, float deltaLength) {
    const RoleBody& body = base::Deref(MoveRole).Body();
    // The cast reaches CheckLength beyond the move, so an obstacle is noticed before the body gets
    // to it.
    return engine::Physics::CapsuleCastAll(body.Position(), body.Position() + Vec3::Up * body.BodyHeight(), CheckRadius,
                                           moveDelta, CheckLength + deltaLength, checkLayer);
}
