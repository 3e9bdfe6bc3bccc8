#pragma once

#include "base/Delegate.h"
#include "base/Math.h"
#include "base/Variant.h"
#include "common/objects/LogicScriptBase.h"
#include "logic/config/ConfigFwd.h"
#include "logic/config/TableWatch.h"
#include "presentation/navigation/PointPathFinder.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace Client {

class SceneMap;

/// The points of a way, their number, and what the request brought along.
using HanleFinishSearch =
    base::Delegate<void(const std::vector<base::Vec3>& pathPoints, float pathLength, const base::Variant& par)>;

/// Knows the ground of the present map and finds ways over it, and from map to map. Searches call back before they
/// return. Without a walk grid nothing can be walked, and the ground lies where the asker stands.
class PathFinder final : public Common::LogicScriptBase {
public:
    PathFinder();
    ~PathFinder() override;
    void Init() override {}
    void Tick(float /*delta*/) override {}
    void Release() override;

    /// Takes the walk grid of a map.
    void LoadPath(const ClientLogic::RowPtr& pathConfig);
    bool GridWalkable(base::Vec3 cur_point) const;
    /// Whether a door has shut there.
    bool IsInShutDoor(base::Vec3 pos) const;
    bool CanLineGo(base::Vec3 start, base::Vec3 target) const;
    /// Doors open and close cells.
    void UpdateWalkable(std::span<const int> index, bool walkable);
    /// The height of the ground; that of the point itself outside the grid.
    float GetMapY(base::Vec3 pos) const;
    /// Not of length 1.
    base::Vec3 GetMapNormal(base::Vec3 pos) const;

    /// Without points when there is no way. For a blocked target the way ends before it.
    void Seek(std::uint32_t finderID, base::Vec3 start, base::Vec3 target, const HanleFinishSearch& OnFindFinish);
    void Seek(std::uint32_t finderID, base::Vec3 start, base::Vec3 target, bool /*is_line_path*/,
              const HanleFinishSearch& OnFindFinish) {
        Seek(finderID, start, target, OnFindFinish);
    }
    /// One point: the farthest cell that a straight line reaches. False, and no call, when it reaches none.
    bool LineFindPath(std::uint32_t finderID, base::Vec3 start, base::Vec3 target,
                      const HanleFinishSearch& OnFindFinish);

    /// Which maps lead to which, and which areas of the present map.
    void InitMapConnect();
    void InitAreaConnect(int mapID);
    // The chain with the fewest links, both ends included; empty when there is none.
    void FindShotestPath(std::vector<int>& path, int srcMap, int targetMap) {
        if (m_Tables.HaveChanged()) InitMapConnect();
        m_MapFinder.FindClosetPath(path, srcMap, targetMap);
    }
    void FindAreaShotestPath(std::vector<int>& path, int srcArea, int targetArea) const {
        m_MapAreaFinder.FindClosetPath(path, srcArea, targetArea);
    }

private:
    /// Takes the list back for the next search.
    void Answer(std::vector<base::Vec3> way, const HanleFinishSearch& OnFindFinish);

    std::vector<base::Vec3> m_PathList;
    std::unique_ptr<SceneMap> m_SceneMap;
    PointPath::PointPathFinder m_MapFinder, m_MapAreaFinder;
    ClientLogic::TableWatch m_Tables;
};

} // namespace Client
