#pragma once

#include "base/Math.h"

#include <functional>

class ITargetable;
class Role;
namespace Client {
class PathFinder;
}
namespace engine {
struct RayHit;
}

// Where the ground is: below a place, on the way to another one, and around somebody.

// Rays for it begin this far above the feet, and end that far below their start.
constexpr float PinLift = 0.5f, GroundRayLength = 50;
/// What such a ray meets.
engine::RayHit GroundBelow(base::Vec3 feet, float lift, float length);
/// Its own height where there is no ground below.
float GroundHeight(base::Vec3 place);
/// A foot is round, and may rest on an edge, beside what is below its middle.
bool TouchesGround(base::Vec3 feet, float radius);
/// The server's own map of it. Null unless the server runs the map.
Client::PathFinder* WalkGrid();

/// The ground that leads straight from one place to another that was reckoned level with it: no ceiling, and no other
/// storey.
struct GroundWay {
    float rise = 0;
    bool isWhole = false;
    float highestStep = 0; // up or down, where it is whole
    /// Leads over no edge, not even a low one.
    bool IsEven() const { return isWhole && highestStep < 0.28f; }
};
GroundWay FollowGround(base::Vec3 from, base::Vec3 to);
/// From below the role to below the target, along which its shots fly. 0 when one of them flies itself.
float GroundRise(const Role& role, const ITargetable& target);

/// A place that was reckoned level with the role, on the ground that leads there.
base::Vec3 OnGround(const Role& role, base::Vec3 place);
/// Where somebody comes whom the role summons to this point. One level with the role, or a little above to drop from
/// there, stands for the ground that leads there; those at other heights have been found.
base::Vec3 SummonPlace(const Role& role, base::Vec3 point);
/// Draws places around the role, which are reckoned level with it, until one can be reached straight from there: on its
/// own ground, and before all walls. For want of any the first one.
base::Vec3 DrawPlaceAround(const Role& centre, const std::function<base::Vec3(int draws)>& draw);
