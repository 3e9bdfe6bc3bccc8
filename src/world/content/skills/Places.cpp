/*
 * Works out directions, places and distances from a role's transform, random draws and physics
 * casts. The two wall checks give a distance only if something was hit within the length.
 * EndOfOpenWay follows a path leg by leg and gives its last point, or a point short of whatever
 * closes the way.
 */
#include "world/content/skills/Places.h"

#include "base/Random.h"
#include "engine/core/Layers.h"
#include "engine/physics/Physics.h"
#include "world/body/RoleBody.h"
#include "world/roles/FightTools.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

using base::At;
using base::Vec3;

namespace {
constexpr int Walls = engine::LayerMask({engine::Layer::InvisibleWall});
std::optional<float> DistanceOf(const engine::RayHit& hit) { return hit ? std::optional(hit.distance) : std::nullopt; }
} // namespace

Vec3 AnyDirection() { return Turned(Vec3::Forward, base::Random::Range(0.0f, 360.0f)); }

Vec3 PointOf(const Role& role, Float3 offset) { return role.Body().TransObj().TransformPoint(Vec3(offset)); }

Vec3 AnyPlaceBut(Vec3 here, const std::vector<Float3>& places) {
    const auto count = static_cast<int>(places.size());
    if (count == 0) return {};
    constexpr float Near = 1; // whoever moves stands a little above the ground
    const int drawn = base::Random::Range(0, count);
    const bool isHere = Horizontal(Vec3(At(places, drawn)) - here).Length() < Near;
    // A draw of the present place moves on to the next index and wraps around: with 3 places and 2
    // drawn it becomes 0. With a single place (0 + 1) % 1 is 0, so the role stays where it is.
    return Vec3(At(places, isHere ? (drawn + 1) % count : drawn));
}

std::vector<Vec3> PlacesAround(const Role& role, int count, float radius) {
    std::vector<Vec3> places;
    for (int i = 0; i < count; ++i) {
        const float angle = 360.0f / static_cast<float>(count) * static_cast<float>(i % 2 == 0 ? i : -i);
        places.push_back(role.Position() + role.Body().TransObj().Rotation() * Turned(Vec3::Forward * radius, angle));
    }
    return places;
}

std::optional<float> RayToWall(const Role& role, Vec3 direction, float length) {
    return DistanceOf(engine::Physics::RayCast(role.Position(), direction, length, Walls));
}

std::optional<float> SweepToWall(const Role& role, Vec3 from, float radius, Vec3 direction, float length) {
    const Vec3 top = from + Vec3::Up * role.Body().BodyHeight();
    return DistanceOf(engine::Physics::CapsuleCast(from, top, radius, direction, length, Walls));
}

Vec3 EndOfOpenWay(const Role& role, const std::vector<Vec3>& path, const ITargetable* goal) {
    constexpr float Thin = 0.1f;
    const Role* atEnd = goal ? goal->OwnerRole() : nullptr;
    // A collider that belongs to no target is a wall. A target closes the way only if it is a
    // living, static role, isn't the one at the goal, and isn't touched at the very start of the
    // leg, where the distance is 0.
    const auto isClosed = [&](const engine::RayHit& hit) {
        const ITargetable* target = FightTools::GetTargetFromCollider(hit.collider.Get());
        if (!target) return true;
        const Role* other = target->OwnerRole();
        const bool isBetween = other != atEnd && hit.distance > 0; // else the caster stands in its reach already
        return other && isBetween && !other->IsDead() && other->Data().LocalDatas()->IsStatic;
    };
    const Vec3 waist = Vec3::Up * (role.Body().BodyHeight() / 2);
    Vec3 here = role.Position();
    for (const Vec3 point : path) {
        const Vec3 way = point - here;
        const auto hits = engine::Physics::SphereCastAll(here + waist, Thin, way, way.Length(),
                                                         engine::WallLayers | engine::HurtLayers);
        // Stops two target radii before the hit, but never behind the start of the leg: with a
        // radius of 0.5 a hit at 5 gives 4, and one at 0.6 gives 0.
        if (const auto gate = std::ranges::find_if(hits, isClosed); gate != hits.end())
            return here + way.Normalized() * std::max(gate->distance - 2 * role.GetTargetRadius(), 0.0f);
        here = point;
    }
    return here;
}
