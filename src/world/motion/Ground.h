#pragma once

#include "base/Math.h"

#include <functional>

class ITargetable;
class Role;
namespace Client {
class PathFinder;
}
namespace engine {
class Node;
struct RayHit;
} // namespace engine

// Where the ground is: below a place, on the way to another one, and around somebody.

// Rays for it begin this far above the feet, and end that far below their start.
constexpr float PinLift = 0.5f, GroundRayLength = 50;
constexpr float Headroom = 1.6f; // any ceiling is higher, or nobody could stand there
/// What such a ray meets.
engine::RayHit GroundBelow(base::Vec3 feet, float lift, float length);
/// How high the ground lies below the place; the place's own height where there is none.
float GroundHeight(base::Vec3 place);
/// Whether a foot of that radius rests there. It is round, so it may rest on an edge, beside what is below its middle.
bool TouchesGround(base::Vec3 feet, float radius);
/// The server's own map of it. Null unless the server runs the map.
Client::PathFinder* WalkGrid();

/// The ground that leads straight from one place to another that was reckoned level with it: no ceiling, and no other
/// storey.
struct GroundWay {
    float rise = 0;
    bool isWhole = false;
    float highestStep = 0; // up or down, where it is whole
    /// Whether it leads over no edge, not even a low one.
    bool IsEven() const { return isWhole && highestStep < 0.28f; }
};
GroundWay FollowGround(base::Vec3 from, base::Vec3 to);
/// How much higher the ground lies below the target than below the role: shots fly along that slope. 0 when one of the
/// two flies.
float GroundRise(const Role& role, const ITargetable& target);

/// Puts a place that was reckoned level with the role on the ground that leads there.
base::Vec3 OnGround(const Role& role, base::Vec3 place);
/// Where somebody comes whom the role summons to this point. Most points are reckoned level with the role, or a little
/// above for a drop: these stand for the ground that leads there. A point at any other height has been looked up, and
/// stays.
base::Vec3 SummonPlace(const Role& role, base::Vec3 point);
/// Whether the ground that a ray has met is a part of that platform.
bool IsPartOf(const engine::RayHit& ground, const engine::Node& platform);
/// Whether it is a part of the platform on which the role stands. One without a floor carries whom it takes.
bool StandsOn(const Role& role, const engine::Node& platform);
/// The platform, mount or other thing that carries the role. Null as soon as it stands beside that, for instance
/// ashore, although it may still belong there.
const engine::Node* CarrierOf(const Role& role);
/// Draws places around the role, which are reckoned level with it, until one can be reached straight from there: on its
/// own ground, and before all walls. For want of any the first one.
base::Vec3 DrawPlaceAround(const Role& centre, const std::function<base::Vec3(int draws)>& draw);
