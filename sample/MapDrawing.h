#pragma once

#include "engine/assets/Json.h"

#include <string>
#include <vector>

namespace sample {

/// The level ground of a map in characters, one for each square metre, north at the top and the origin at the lower
/// left: '#' is a wall, '=' the main road, anything else open ground. All that has to agree is made from it.
class MapDrawing {
public:
    explicit MapDrawing(std::string_view text);

    /// The table "Path", with the walk grid of server maps.
    std::string PathTable() const;
    /// A node for the map's scene, with the search graph and the colliders of ground and walls.
    engine::Json SceneNode() const;
    bool IsOpen(float x, float z) const;

private:
    char At(int x, int z) const;

    std::vector<std::string> rows_;
    int size_ = 0; // of the square around it
};

} // namespace sample
