#pragma once

#include "sample/MapDrawing.h"
#include "sample/checks/Mistakes.h"

#include <map>

namespace sample {

/// The ground of the maps, and what has its place there.
class Places {
public:
    const MapDrawing& AddGround(int map, std::string_view drawing) {
        return grounds_.try_emplace(map, drawing).first->second;
    }
    /// Notes that `what` stands there: at that height, or without one on the ground.
    void AddUse(const std::string& file, const std::string& what, int map, float x, float z,
                std::optional<float> height = {}) {
        uses_.push_back({file, what, map, x, z, height});
    }

    /// Tells of whatever doesn't stand on open ground. Maps without a drawing have none to check.
    void Check(Mistakes& mistakes) const;

private:
    struct Use {
        std::string file, what;
        int map;
        float x, z;
        std::optional<float> height;
    };
    std::map<int, MapDrawing> grounds_;
    std::vector<Use> uses_;
};

} // namespace sample
