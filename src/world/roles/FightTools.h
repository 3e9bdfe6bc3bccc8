#pragma once

#include "world/targeting/ITargetable.h"

#include <span>

/// Distances, facing and sweeps for those who fight. Heights don't count unless it says so.
class FightTools {
    using Vec3 = base::Vec3;

public:
    /// From centre to centre.
    static float GetTargetDistanceXZ(const ITargetable& target1, const ITargetable& target2);
    /// To the edge of the target; negative inside it.
    static float GetTargetDistanceXZ(Vec3 point, const ITargetable& target);
    static bool TargetInRange(Vec3 pos, float r, const ITargetable& target);
    static void RoleLookAtTarget(Role& role, const ITargetable& target);
    /// Lets it drop there from one unit above.
    static void PutRoleOnGround(Vec3 pos, Role& role);

    // Null for a collider that stands for nobody.
    static ITargetable* GetTargetFromCollider(const engine::Collider* collider);
    static Role* GetRoleFromCollider(const engine::Collider* collider);
    /// The living enemies that a sphere meets on its way.
    static TargetList FindEnemyTargetBySphereCast(const ITargetable& finder, Vec3 pos, Vec3 direction, float radius,
                                                  float dis);
    /// Whether a blow or a shot of that reach gets there. Beyond an arm's length scenery stops it, though not invisible
    /// walls, and so do enemies whom nothing harms.
    static bool IsWayOpen(const Role& striker, const ITargetable& target, float reach);
    static bool IsInvincible(const ITargetable& target);

    /// The chance is a share of 1.
    static bool RandomSuccess(float pecentValue);
    /// The point of a path to go to next: the closest one, or the one after it when that is passed. -1 without any.
    static int GetClosetNextPathIndex(Vec3 currentPos, std::span<const Vec3> path);
};
