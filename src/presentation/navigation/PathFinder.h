#pragma once

#include "base/Delegate.h"
#include "base/Math.h"
#include "base/Variant.h"
#include "logic/config/ConfigFwd.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Client {

/// The points of a way, its length, and what the request brought along.
using HanleFinishSearch =
    base::Delegate<void(const std::vector<base::Vec3>& pathPoints, float pathLength, const base::Variant& par)>;

/// Stand-in: finds ways over the ground of a server map. No map has a walk grid yet: the ground lies where the asker
/// stands, and every search ends without a way.
class PathFinder {
public:
    void Init() {}
    void Release() {}
    /// Which maps lead to which, and which areas of the present map.
    void InitMapConnect() {}
    void InitAreaConnect(int /*map_id*/) {}
    /// Takes the walk grid of a map.
    void LoadPath(const ClientLogic::RowPtr& /*pathConfig*/) {}

    /// Calls back before it returns, without points when there is no way.
    void Seek(std::uint32_t /*finderID*/, base::Vec3 /*start*/, base::Vec3 /*target*/,
              const HanleFinishSearch& OnFindFinish) {
        OnFindFinish({}, 0, {});
    }
    /// The height of the ground; that of the point itself outside the grid.
    float GetMapY(base::Vec3 pos) const { return pos.y; }
    base::Vec3 GetMapNormal(base::Vec3 /*pos*/) const { return base::Vec3::Up; }
    void UpdateWalkable(std::span<const int> /*index*/, bool /*walkable*/) {}
};

} // namespace Client
