#pragma once

#include "base/Math.h"
#include "engine/navigation/NavGraph.h"

#include <vector>

/// Uneven ground, made from a seed, that reaches 100 m to each side of the origin. A hillside of 24 m, which rises by
/// up to 20°, lies between a valley and a height. Three strips lead up it: a slope, stairs of 0.3 m, and a slope that a
/// ledge of 1.5 m cuts in two. The origin lies in the middle of the slope (even seeds) or of the stairs (odd ones), has
/// the height 0, and a way up that leads along x or z. Pillars and walls stand about outside the clearing.
class Ground {
public:
    using Vec3 = base::Vec3;

    struct Wall {
        Vec3 centre;
        float width, depth;
    };

    /// Level and empty.
    Ground() = default;
    Ground(int seed, float clearing);

    float HeightAt(Vec3 place) const;
    /// The height of the feet of somebody with that radius, who is round below.
    float RestAt(Vec3 place, float radius) const;
    /// The hillside with its walls.
    void Build() const;
    /// Sets a box on the ground, 4 m high.
    engine::Node* Build(const Wall& wall) const;
    /// The middle of it, as the ways of somebody with that radius.
    void Draw(engine::NavGraph& graph, const std::vector<Wall>& more, float radius) const;

private:
    /// `along` the way up, and to its side.
    float Profile(float along, float aside) const;

    Vec3 up_{0, 0, 1}, side_{1, 0, 0};
    int steps_ = 0;
    bool isOnStairs_ = false;
    std::vector<Wall> walls_;
};
