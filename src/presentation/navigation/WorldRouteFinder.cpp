/*
 * Turns a journey into the list of doors to pass, between maps or between the areas of one map.
 * `PathFinder` supplies the order of maps or areas, and the config tables supply the doors, whose
 * places are read from rows of "Path". Nothing is kept between calls.
 */
#include "presentation/navigation/WorldRouteFinder.h"

#include "presentation/navigation/PathFinder.h"
#include "presentation/stages/WorldAccess.h"

#include <limits>

namespace Client {

using ClientLogic::RowPtr;

namespace {

std::optional<WalkPoint> PlaceOfDoor(const RowPtr& door) {
    return door ? WalkPoint::OfPath(Config().GetPathConf(door->GetInt("PathID", -1))) : std::nullopt;
}

/// Of equally near ones the last.
RowPtr NearestDoor(WalkPoint from, int next_map, int camp_id) {
    const auto* doors = Config().GetTransmissionDoorByMapID(from.MapID, next_map);
    if (!doors) return {};
    RowPtr nearest;
    float least = std::numeric_limits<float>::max();
    for (const RowPtr& door : *doors) {
        const auto place = PlaceOfDoor(door);
        // Doors without a readable place are left out here, which is why `FindPath` may
        // dereference the place of the result.
        if (!place || !Config().TransmissionCheckCamp(door->GetDBCList("CampIDSet"), camp_id)) continue;
        const float distance = SqrDistance({from.X, 0, from.Z}, {place->X, 0, place->Z});
        if (distance > least) continue;
        least = distance;
        nearest = door;
    }
    return nearest;
}

} // namespace

std::optional<WalkPoint> WalkPoint::OfPath(const RowPtr& path_conf, int pos_idx) {
    static constexpr std::array Columns{"PosSet0", "PosSet1", "PosSet2"};
    if (!path_conf) return {};
    const auto map = path_conf->GetSubFirstDBC("MapID");
    // An index outside 0 to 2 falls back to the first set. The second number of a set is skipped:
    // 120, 5, 64 gives X 120 and Z 64.
    const auto set =
        path_conf->GetDBCList(Columns[pos_idx >= 0 && pos_idx < 3 ? static_cast<std::size_t>(pos_idx) : 0]);
    if (!map || set.size() < 3) return {};
    return WalkPoint{map->IntValue, static_cast<float>(set[0].IntValue), static_cast<float>(set[2].IntValue)};
}

std::vector<WalkPoint> WorldRouteFinder::FindPath(WalkPoint src_point, WalkPoint dest_point, int camp_id) {
    std::vector<int> maps;
    Paths().FindShotestPath(maps, src_point.MapID, dest_point.MapID);
    std::vector<WalkPoint> route;
    WalkPoint at = src_point;
    // Starts at 1, as the list of maps begins with the present one. For maps 1, 4, 7 it picks the
    // door from 1 to 4, moves to where that leads, and picks the next from there. If a door is
    // missing, the whole route is dropped. On the same map only the destination remains.
    for (std::size_t next = 1; at.MapID != dest_point.MapID; ++next) {
        const RowPtr door = next < maps.size() ? NearestDoor(at, maps[next], camp_id) : RowPtr();
        if (!door) return {};
        route.push_back(*PlaceOfDoor(door));
        at = {door->GetInt("MapID", -1), door->GetFloat("DestX", 0), door->GetFloat("DestZ", 0)};
    }
    route.push_back(dest_point);
    return route;
}

void WorldRouteFinder::FindAreaPath(WalkPoint src_point, WalkPoint dest_point, int camp_id,
                                    std::vector<WalkPoint>& wap_point_list) {
    const StageWorld* world = World();
    if (!world) return;
    const int from = world->GetTransAreaID({src_point.X, 0, src_point.Z}, 0);
    const int to = world->GetTransAreaID({dest_point.X, 0, dest_point.Z}, 0);
    if (from == -1 || to == -1) return;
    std::vector<int> areas;
    Paths().FindAreaShotestPath(areas, from, to);
    for (std::size_t i = 1; i < areas.size(); ++i) {
        const auto place = PlaceOfDoor(Config().GetTransmissionAreaConfig(areas[i - 1], areas[i], camp_id));
        // Unlike `FindPath` this keeps the doors already appended. The destination itself isn't
        // added.
        if (!place) return;
        wap_point_list.push_back(*place);
    }
}

} // namespace Client
