/*
 * Finds the ground below a place, along a straight way and around a role, by casting rays and
 * shapes against the ground layers. FollowGround is the core: it walks the way in short strides
 * and returns the rise, which OnGround, SummonPlace and DrawPlaceAround add to heights reckoned
 * level with the role. StandsOn and CarrierOf use the same downward ray to tell whether a role is
 * on board of what carries it.
 */
#include "world/motion/Ground.h"

#include "base/Numbers.h"
#include "engine/physics/Physics.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/stages/StageManager.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/roles/Role.h"

using base::Vec3;
using engine::Physics;

namespace {

/// Whether it flies by itself, or there is no ground below it.
bool Flies(const Role& role) { return !role.Motion().UseGravity() || role.Motion().CheckHeight() == 0; }

} // namespace

engine::RayHit GroundBelow(Vec3 feet, float lift, float length) {
    return Physics::RayCast(feet + Vec3::Up * lift, -Vec3::Up, length, engine::GroundLayers);
}

float GroundHeight(Vec3 place) {
    if (const engine::RayHit hit = GroundBelow(place, PinLift, GroundRayLength)) return hit.point.y;
    const Client::PathFinder* grid = WalkGrid();
    return grid ? grid->GetMapY(place) : place.y;
}

bool TouchesGround(Vec3 feet, float radius) {
    constexpr float Touch = 0.05f;
    // The sphere's lowest point moves from 0.05 above the feet to 0.05 below them, so ground
    // within that distance counts as touched.
    return static_cast<bool>(
        Physics::SphereCast(feet + Vec3::Up * (radius + Touch), radius, -Vec3::Up, 2 * Touch, engine::GroundLayers));
}

Client::PathFinder* WalkGrid() {
    const auto& stages = Client::StageManager::Instance();
    return stages.IsServerMap() ? stages.GetPathFinder() : nullptr;
}

GroundWay FollowGround(Vec3 from, Vec3 to) {
    constexpr float Stride = 0.25f; // so short that no slope rises above the start of the next ray
    constexpr int MostStrides = 400;
    constexpr float Near = 0.05f;
    const Vec3 way = Horizontal(to - from);
    // A way of 1 takes 4 strides. Beyond 100 the number stays at 400 and the strides grow longer.
    // A way of no length takes none, so the division in the loop is never reached.
    const int strides = std::min(base::ToInt32(std::ceil(way.Length() / Stride)), MostStrides);
    Vec3 foot = from;
    const auto finds = [&foot] {
        // The ray covers 0.5 above the foot to 0.5 below it. Where it meets nothing, the foot
        // keeps its height for the next stride.
        const engine::RayHit ground = GroundBelow(foot, PinLift, 2 * PinLift);
        if (ground) foot.y = ground.point.y;
        return static_cast<bool>(ground);
    };
    bool stands = finds(), isWhole = stands;
    // The rise counts from the ground found under the start, not from the height that was passed
    // in.
    const float start = foot.y;
    float highestStep = 0;
    for (int i = 1; i <= strides; ++i) {
        const float before = foot.y;
        // Each point is reckoned from the start, so rounding errors don't add up, while the height
        // comes from the stride before. That is how the walk follows a slope and stays on its
        // storey.
        foot = Vec3{from.x, foot.y, from.z} + way * (static_cast<float>(i) / static_cast<float>(strides));
        stands = finds();
        highestStep = std::max(highestStep, std::abs(foot.y - before));
        // One gap is enough to make the way not whole, but the walk goes on, as the ground may
        // continue behind it.
        isWhole &= stands;
    }
    const engine::RayHit top = GroundBelow(foot, Headroom, GroundRayLength);
    if (top && top.point.y > foot.y + Near) return {top.point.y - start, false}; // onto a terrace
    // When the way ends in the air, ground far below sets the height: from a start at 0 with the
    // last foot at 2, ground at 1 gives a rise of 1, and ground at -3 gives 0. With no ground at
    // all the higher of start and foot counts.
    if (stands) return {foot.y - start, isWhole, highestStep};
    // Whoever is put beyond an edge falls by himself.
    return {(top ? std::min(foot.y, std::max(start, top.point.y)) : std::max(start, foot.y)) - start, false};
}

float GroundRise(const Role& role, const ITargetable& target) {
    const auto floorBelow = [](const ITargetable& one) {
        const Vec3 feet = one.Position();
        // Feet that rest on an edge count with their own height, because a ray from their middle
        // would drop past it to the ground below.
        return TouchesGround(feet, one.GetTargetRadius()) ? feet.y : GroundHeight(feet);
    };
    const Role* other = target.OwnerRole();
    if (Flies(role) || (other && Flies(*other))) return 0;
    return floorBelow(target) - floorBelow(role);
}

Vec3 OnGround(const Role& role, Vec3 place) { return place + Vec3::Up * FollowGround(role.Position(), place).rise; }

Vec3 SummonPlace(const Role& role, Vec3 point) {
    constexpr float Drop = 1, Near = 0.1f;
    const Vec3 here = role.Position();
    // From 0.1 below the role to 1.1 above it, a point counts as level. With the role at 10 and
    // the point at 10.5, ground at 12 lifts the point to 12, and ground at 7 lowers it to 8.1,
    // which leaves a short drop.
    if (point.y < here.y - Near || point.y > here.y + Drop + Near) return point;
    const float ground = here.y + FollowGround(here, point).rise;
    point.y = point.y < ground - Near ? ground : std::min(point.y, ground + Drop + Near);
    return point;
}

bool IsPartOf(const engine::RayHit& ground, const engine::Node& platform) {
    const engine::Node* floor = ground ? ground.collider->GetNode() : nullptr;
    return floor && (floor == &platform || floor->IsBelow(&platform));
}

bool StandsOn(const Role& role, const engine::Node& platform) {
    // Whoever steps down to a lower deck is on board also while he is in the air.
    if (IsPartOf(GroundBelow(role.Position(), PinLift, GroundRayLength), platform)) return true;
    // A platform counts as having no floor when none of its colliders lies on a ground layer. The
    // shift brings the bit of the collider's layer to the lowest place, where it is tested.
    return std::ranges::none_of(platform.AllBelow<engine::Collider>(), [](const engine::Collider* part) {
        return engine::GroundLayers >> part->GetNode()->Layer() & 1;
    });
}

const engine::Node* CarrierOf(const Role& role) {
    const engine::Node* carrier = role.Body().IsCarried() && role.GetTrans() ? role.GetTrans()->Parent() : nullptr;
    return carrier && StandsOn(role, *carrier) ? carrier : nullptr;
}

Vec3 DrawPlaceAround(const Role& centre, const std::function<Vec3(int draws)>& draw) {
    constexpr int MostDraws = 200; // few fit into a narrow dead end
    constexpr float Thin = 0.1f, Leap = 0.5f;
    const bool flies = Flies(centre);
    Vec3 from = centre.Position();
    // FollowGround looks only 0.5 below its start. From 2 above the ground it would find none
    // there, and no drawn place could count as whole.
    if (const float ground = GroundHeight(from); !flies && from.y > ground + Leap) from.y = ground;
    const float room = centre.GetTargetRadius();
    // A capsule that begins one body radius above the feet just reaches down to them at full
    // width.
    const Vec3 knee = Vec3::Up * room, head = Vec3::Up * centre.Body().BodyHeight();
    const auto meetsWall = [&](Vec3 feet, Vec3 way, float radius) {
        return static_cast<bool>(
            Physics::CapsuleCast(feet + knee, feet + head, radius, way, way.Length(), engine::WallLayers));
    };
    std::optional<Vec3> first;
    for (int draws = 0; draws < MostDraws; ++draws) {
        Vec3 place = draw(draws);
        const GroundWay ground = FollowGround(from, place);
        place.y = from.y + ground.rise;
        // A thin capsule checks the way for walls, then one as wide as the body is moved slightly
        // upward to see whether the role fits there. Gaps in the ground don't matter to somebody
        // who flies.
        if ((ground.isWhole || flies) && !meetsWall(from, place - from, Thin) &&
            !meetsWall(place, Vec3::Up * Thin, room))
            return place;
        // The first place is kept with its height already corrected, so the fallback lies on the
        // ground too.
        if (!first) first = place;
    }
    return *first;
}
