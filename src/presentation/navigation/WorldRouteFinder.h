#pragma once

#include "logic/config/ConfigFwd.h"

#include <optional>
#include <vector>

namespace Client {

/// A place on a map.
struct WalkPoint {
    int MapID = 0;
    float X = 0, Z = 0;

    bool IsValid() const { return MapID != -1; }
    /// One of the three places of a row of "Path"; none where the row doesn't name it in full.
    static std::optional<WalkPoint> OfPath(const ClientLogic::RowPtr& path_conf, int pos_idx = 0);
    friend bool operator==(const WalkPoint&, const WalkPoint&) = default;
};

/// Plans through which doors the main player has to go.
class WorldRouteFinder {
public:
    /// On each map the door to the next that is nearest to where the player arrives, and at last the destination.
    /// Empty when there is no route for the camp.
    static std::vector<WalkPoint> FindPath(WalkPoint src_point, WalkPoint dest_point, int camp_id);
    static std::vector<WalkPoint> FindPath(int src_map_id, float src_x, float src_z, int dest_map_id, float dest_x,
                                           float dest_z, int camp_id) {
        return FindPath({src_map_id, src_x, src_z}, {dest_map_id, dest_x, dest_z}, camp_id);
    }
    /// Appends the doors between the areas of the present map.
    static void FindAreaPath(WalkPoint src_point, WalkPoint dest_point, int camp_id,
                             std::vector<WalkPoint>& wap_point_list);
};

} // namespace Client
