/*
 * Answers questions about the ground by passing them to one SceneMap, and questions about chains
 * of maps and areas from two link graphs filled out of the MapConnect table. Both ground searches
 * borrow the member list for their points, and Answer hands it to the caller's delegate and then
 * puts it back.
 */
#include "presentation/navigation/PathFinder.h"

#include "logic/config/LogicClientConfig.h"
#include "presentation/navigation/SceneMap.h"

namespace Client {

using base::Vec3;
using ClientLogic::Config;

PathFinder::PathFinder() : m_SceneMap(std::make_unique<SceneMap>()) {}
PathFinder::~PathFinder() = default;
void PathFinder::Release() { m_SceneMap->CleanUp(); }

void PathFinder::LoadPath(const ClientLogic::RowPtr& pathConfig) { m_SceneMap->Create(pathConfig); }
bool PathFinder::GridWalkable(Vec3 cur_point) const { return m_SceneMap->CanGo(cur_point); }
bool PathFinder::IsInShutDoor(Vec3 pos) const {
    return m_SceneMap->IsDoorObstacle(static_cast<int>(m_SceneMap->PosToGridIndex(pos)));
}
bool PathFinder::CanLineGo(Vec3 start, Vec3 target) const { return m_SceneMap->CanLineGo(start, target, true); }
float PathFinder::GetMapY(Vec3 pos) const { return m_SceneMap->GetHeight(pos).value_or(pos.y); }
Vec3 PathFinder::GetMapNormal(Vec3 pos) const { return m_SceneMap->GetNormal(pos); }

void PathFinder::UpdateWalkable(std::span<const int> index, bool walkable) {
    m_SceneMap->UpdateDoorObstacleGrids(index, walkable);
}

void PathFinder::Seek(std::uint32_t /*finderID*/, Vec3 start, Vec3 target, const HanleFinishSearch& OnFindFinish) {
    // The list is taken out of the member, so a search begun inside the callback fills another one
    // and leaves these points alone.
    std::vector<Vec3> way = std::exchange(m_PathList, {});
    m_SceneMap->FindPath(start, target, way, false, true);
    Answer(std::move(way), OnFindFinish);
}

// The number passed as the length is the count of points: 7 points give 7, however far apart they
// lie. The list is emptied after the callback, so a receiver that needs the points later has to
// copy them.
void PathFinder::Answer(std::vector<Vec3> way, const HanleFinishSearch& OnFindFinish) {
    OnFindFinish(way, static_cast<float>(way.size()), {}); // may begin another search
    m_PathList = std::move(way);
    m_PathList.clear();
}

bool PathFinder::LineFindPath(std::uint32_t /*finderID*/, Vec3 start, Vec3 target,
                              const HanleFinishSearch& OnFindFinish) {
    const auto end = m_SceneMap->FindLinePath(start, target);
    if (!end) return false;
    // Without a delegate this only asks whether the line leads anywhere.
    if (!OnFindFinish) return true;
    std::vector<Vec3> way = std::exchange(m_PathList, {});
    way.push_back(*end);
    Answer(std::move(way), OnFindFinish);
    return true;
}

void PathFinder::InitMapConnect() {
    // Cleared before the table is asked for, so that a missing table leaves no old links behind.
    m_MapFinder.ClearNode();
    const auto table = Config().GetTable("MapConnect");
    if (!table) return;
    for (const auto& row : table->AllData())
        if (const auto maps = row->GetObject<std::int32_t>("ConnectMap"))
            m_MapFinder.AddNode(row->Key(), {maps.begin(), maps.end()});
}

void PathFinder::InitAreaConnect(int mapID) {
    m_MapAreaFinder.ClearNode();
    const auto row = Config().GetRow("MapConnect", mapID);
    if (!row) return;
    // An area without links needs no entry: the search treats an unknown point as one that leads
    // nowhere.
    for (const auto& area : row->GetDBCList("ConnectArea"))
        if (!area.IntArray.empty()) m_MapAreaFinder.AddNode(area.KeyInt, area.IntArray);
}

} // namespace Client
