#pragma once

#include "resources/tables/Float3.h"
#include "world/targeting/ITargetable.h"

#include <optional>
#include <string>
#include <vector>

class Role;

// Directions and places that skills work out.

/// About the vertical axis.
inline base::Vec3 Turned(base::Vec3 direction, float degrees) {
    return base::Quat::AngleAxis(degrees, base::Vec3::Up) * direction;
}
/// Of one who looks that way.
inline base::Vec3 AnglesOf(base::Vec3 direction) { return base::Quat::Look(direction).EulerAngles(); }
/// One unit long, on the ground.
base::Vec3 AnyDirection();

/// From the role's own space.
base::Vec3 PointOf(const Role& role, Float3 offset);
/// One of a row's places, and not the one where the role is if there is another. The origin without any.
base::Vec3 AnyPlaceBut(base::Vec3 here, const std::vector<Float3>& places);
/// How somebody goes under the ground and comes up at another of those places.
struct DiveSettings {
    std::string zuandiAction, zuandiMsg;   // the clip and the text event of going under
    std::string zuanchuAction, zuanchuMsg; // and of coming up
    int zuanruEffectID = 0, zuanchuEffectID = 0;
    float totalTime = 0;           // seconds under the ground
    std::vector<Float3> positions; // in the world; without any it comes up in the origin

    template<class V>
    void Fields(V& v) {
        v("zuandiAction", zuandiAction);
        v("zuandiMsg", zuandiMsg);
        v("zuanchuAction", zuanchuAction);
        v("zuanchuMsg", zuanchuMsg);
        v("zuanruEffectID", zuanruEffectID);
        v("zuanchuEffectID", zuanchuEffectID);
        v("totalTime", totalTime);
        v("positions", positions, base::StoredArray());
    }
};
/// On a circle around the role: the first one ahead, the others to its left and right by turns.
std::vector<base::Vec3> PlacesAround(const Role& role, int count, float radius);

// How far it is to an invisible wall, for a line from the role and for its upright body; none without one.
std::optional<float> RayToWall(const Role& role, base::Vec3 direction, float length);
std::optional<float> SweepToWall(const Role& role, base::Vec3 from, float radius, base::Vec3 direction, float length);
/// Of a way that the graph has found. It knows neither closed doors nor gates of roles that never move. The one that it
/// leads to is none.
base::Vec3 EndOfOpenWay(const Role& role, const std::vector<base::Vec3>& path, const ITargetable* goal = nullptr);
