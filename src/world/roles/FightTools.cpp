/*
 * Answers the spatial questions of a fight: how far a target is, whom a sweep meets, whether a
 * blow gets through, and which point of a path comes next. The functions keep no state of their
 * own, and turn physics hits into targets through the BattleTarget on the collider's node.
 * IsWayOpen tests scenery first, with a ray and two balls, and then looks for invincible enemies
 * with the same sweep that finds targets.
 */
#include "world/roles/FightTools.h"

#include "base/Random.h"
#include "engine/physics/Physics.h"
#include "world/battle/BattleTarget.h"
#include "world/battle/RoleBattle.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/motion/Ground.h"
#include "world/roles/Role.h"

using base::Vec3;

float FightTools::GetTargetDistanceXZ(const ITargetable& target1, const ITargetable& target2) {
    return Horizontal(CentreOf(target1) - CentreOf(target2)).Length();
}

float FightTools::GetTargetDistanceXZ(Vec3 point, const ITargetable& target) {
    // With a radius of 0.5, a point 2 away from the centre gives 1.5, and one 0.3 away gives -0.2.
    return Horizontal(point - CentreOf(target)).Length() - target.GetTargetRadius();
}

bool FightTools::TargetInRange(Vec3 pos, float r, const ITargetable& target) {
    // The radius of the target extends the range: r = 2 and a radius of 0.5 reach 2.5, so the
    // squared distance may be up to 6.25.
    const float reach = r + target.GetTargetRadius();
    return Horizontal(target.Position() - pos).SquaredLength() <= reach * reach;
}

void FightTools::RoleLookAtTarget(Role& role, const ITargetable& target) { role.LookAt(target.Position()); }

void FightTools::PutRoleOnGround(Vec3 pos, Role& role) {
    role.SetPosition(pos + Vec3::Up);
    role.Motion().PassOthers(); // whoever stands there
    role.Motion().Move(-Vec3::Up);
    role.Motion().ComeDown();
}

ITargetable* FightTools::GetTargetFromCollider(const engine::Collider* collider) {
    return collider ? collider->GetNode()->Get<BattleTarget>() : nullptr;
}

Role* FightTools::GetRoleFromCollider(const engine::Collider* collider) {
    const ITargetable* target = GetTargetFromCollider(collider);
    return target ? target->OwnerRole() : nullptr;
}

TargetList FightTools::FindEnemyTargetBySphereCast(const ITargetable& finder, Vec3 pos, Vec3 direction, float radius,
                                                   float dis) {
    TargetList enemies;
    for (const engine::RayHit& hit : engine::Physics::SphereCastAll(pos, radius, direction, dis, engine::HurtLayers)) {
        ITargetable* target = GetTargetFromCollider(hit.collider.Get());
        // Each collider counts for itself, so a role can be listed more than once if several of
        // its parts are hit.
        if (target && !target->IsDead() && !finder.IsFriendly(*target)) enemies.emplace_back(target);
    }
    return enemies;
}

bool FightTools::IsWayOpen(const Role& striker, const ITargetable& target, float reach) {
    constexpr auto NoTriggers = engine::Physics::Triggers::Ignore;
    constexpr float ArmsLength = 3, Touching = 0.2f, Shot = 0.5f, Fit = 0.9f;
    constexpr float Muzzle = 0.8f;
    constexpr float Knee = 0.3f; // at least so high: models that name no centre have it at their feet
    if (reach <= ArmsLength || !target.GetTargetTrans()) return true;
    Vec3 from = CentreOf(striker);
    // This also keeps height at 0.3 or more, so the bounds of the clamp below stay in order.
    from.y = std::max(from.y, striker.Position().y + Knee);
    const Vec3 way = Horizontal(CentreOf(target) - from) + Vec3::Up * GroundRise(striker, target);
    // A shot begins at that height, but ahead of him. So up a slope it flies closer to the ground, and may not get over
    // the brow.
    const float height = from.y - striker.Position().y, slope = way.y / std::max(Horizontal(way).Length(), Muzzle);
    // Only an upward slope lowers the start, by a quarter of its height at most. At height 1.2 a
    // slope of 0.25 takes off 0.2, while 0.5 would take 0.4 and is held to 0.3.
    from.y -= std::clamp(slope * Muzzle, 0.0f, height / 4);
    const float length = std::max(way.Length() - target.GetTargetRadius(), 0.0f);
    if (engine::Physics::RayCast(from, way, length, engine::CoverLayers, NoTriggers)) return false;
    // The slim ball has room where the striker stands. The thick one may touch the wall beside him.
    const float thick = std::min(Shot, Fit * (from.y - striker.Position().y)),
                slim = std::min(thick, Fit * striker.GetTargetRadius());
    for (const float radius : {slim, thick}) {
        // The front of the ball runs ahead of its centre, so the centre stops short by one radius:
        // for a length of 6, a ball of 0.5 travels 5.5.
        const float free = std::max(length - radius, 0.0f);
        const auto hits = engine::Physics::SphereCastAll(from, radius, way, free, engine::CoverLayers, NoTriggers);
        // A distance of 0 means that the ball touched the thing at its start. That blocks the slim
        // ball, but is forgiven for the thick one.
        if (std::ranges::any_of(hits, [&](const auto& hit) { return hit.distance > 0 || radius == slim; }))
            return false;
    }
    // With at most 0.2 between the two edges, nobody is looked for in between.
    if (length <= striker.GetTargetRadius() + Touching) return true;
    const TargetList met = FindEnemyTargetBySphereCast(striker, from, way, Shot, length);
    // Other parts of the same target don't block the way to it, nor does anyone behind the
    // striker, whom the wide ball may touch at its start.
    return std::ranges::none_of(met, [&](const auto& other) {
        return other->OwnerRole() != target.OwnerRole() && IsInvincible(*other) &&
               Dot(other->Position() - striker.Position(), way) > 0;
    });
}

bool FightTools::IsInvincible(const ITargetable& target) {
    const Role* role = target.OwnerRole();
    const RoleBattle* battle = role ? role->Ele<RoleBattle>() : nullptr;
    return battle && battle->Invincible();
}

// The test for 0 keeps a draw of exactly 0 from letting a chance of 0 succeed.
bool FightTools::RandomSuccess(float pecentValue) { return pecentValue != 0 && pecentValue >= base::Random::Value(); }

int FightTools::GetClosetNextPathIndex(Vec3 currentPos, std::span<const Vec3> path) {
    if (path.empty()) return -1;
    const auto closest =
        std::ranges::min_element(path, {}, [&](Vec3 point) { return Horizontal(point - currentPos).SquaredLength(); });
    // A point counts as passed once the position is level with it or beyond, seen towards the next
    // one. On a path from x = 0 to x = 10, a position at x = 2 is closest to point 0, and 2 * 10
    // >= 0 makes the answer 1. The last point has no successor, so its own index stays.
    const bool isPassed = closest + 1 != path.end() && Dot(currentPos - *closest, closest[1] - *closest) >= 0;
    return static_cast<int>(closest - path.begin()) + isPassed;
}
