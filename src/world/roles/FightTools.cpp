#include "world/roles/FightTools.h"

#include "base/Random.h"
#include "engine/physics/Physics.h"
#include "world/battle/BattleTarget.h"
#include "world/body/RoleMotion.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/Role.h"

using base::Vec3;

namespace {

Vec3 CentreOf(const ITargetable& target) {
    return base::Deref(target.GetTargetTrans(), "centre of a target").Position();
}
Vec3 FeetOf(const ITargetable& target) { return base::Deref(target.GetFeetTrans(), "feet of a target").Position(); }

} // namespace

float FightTools::GetTargetDistanceXZ(const ITargetable& target1, const ITargetable& target2) {
    return Horizontal(CentreOf(target1) - CentreOf(target2)).Length();
}

float FightTools::GetTargetDistanceXZ(Vec3 point, const ITargetable& target) {
    return Horizontal(point - CentreOf(target)).Length() - target.GetTargetRadius();
}

bool FightTools::TargetInRange(Vec3 pos, float r, const ITargetable& target) {
    const float reach = r + target.GetTargetRadius();
    return Horizontal(FeetOf(target) - pos).SquaredLength() <= reach * reach;
}

void FightTools::RoleLookAtTarget(Role& role, const ITargetable& target) { role.LookAt(FeetOf(target)); }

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
    for (const engine::RayHit& hit :
         engine::Physics::SphereCastAll(pos, radius, direction, dis, PhysicsValue::HurtLayers)) {
        ITargetable* target = GetTargetFromCollider(hit.collider.Get());
        if (target && !target->IsDead() && !finder.IsFriendly(*target)) enemies.emplace_back(target);
    }
    return enemies;
}

bool FightTools::RandomSuccess(float pecentValue) { return pecentValue != 0 && pecentValue >= base::Random::Value(); }

int FightTools::GetClosetNextPathIndex(Vec3 currentPos, std::span<const Vec3> path) {
    if (path.empty()) return -1;
    const auto closest =
        std::ranges::min_element(path, {}, [&](Vec3 point) { return Horizontal(point - currentPos).SquaredLength(); });
    const bool isPassed = closest + 1 != path.end() && Dot(currentPos - *closest, closest[1] - *closest) >= 0;
    return static_cast<int>(closest - path.begin()) + isPassed;
}
