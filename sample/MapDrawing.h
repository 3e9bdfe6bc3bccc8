#pragma once

#include "engine/assets/Json.h"

#include <string>
#include <vector>

namespace sample {

/// The ground of a map in characters, one for each square metre, north at the top and the origin at the lower left:
///
///     #        a wall
///     =        the main road
///     0-9 a-z  ground that lies so many steps high, of 0.3 m each
///     /        a slope, from the ground in the south of it to that in the north, by at most a step for each metre
///     |        the shaft of a lift, from the ground in the south of it up to that in the north
///
/// Anything else is open ground at the height 0. All that has to agree is made from it.
class MapDrawing {
public:
    explicit MapDrawing(std::string_view text);

    /// The table "Path", with the walk grid of server maps.
    std::string PathTable() const;
    /// A node for the map's scene, with the search graph and the colliders of ground and walls.
    engine::Json SceneNode() const;
    bool IsOpen(float x, float z) const;
    float HeightAt(float x, float z) const;

private:
    char At(int x, int z) const;
    /// The sign of the ground there. Under a wall it is that of the open ground to the west.
    char GroundAt(int x, int z) const;
    /// The height in that square, `north` of the way from its southern edge (0) to the northern one (1).
    float Height(int x, int z, float north) const;
    engine::Json Hills() const;

    std::vector<std::string> rows_;
    int width_ = 0, size_ = 0; // size_ is the side of the square around it
    float highest_ = 0;
};

} // namespace sample
