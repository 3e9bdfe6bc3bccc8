/*
 * Finds the height of the ground by blending the four samples around a place. Terrain turns a
 * world point into a place relative to its node's corner and adds the corner's height. Enabled
 * terrains list themselves, which is how Active finds one.
 */
#include "engine/render/Terrain.h"

#include "base/Numbers.h"
#include "engine/core/EnabledList.h"
#include "engine/core/Node.h"

namespace engine {

// Asks for at least one full row, so that HeightAt never divides by 0 and has a row to read.
bool TerrainData::HasHeights() const { return columns > 0 && heights.size() >= static_cast<std::size_t>(columns); }

float TerrainData::HeightAt(Vec2 place) const {
    if (!HasHeights()) return 0;
    const int rows = static_cast<int>(heights.size()) / columns;
    struct Between {
        int low, high;
        float share;
        Between(float at, float length, int samples) {
            // With 3 samples over a length of 10, a place at 7.5 gives 1.5: halfway between
            // samples 1 and 2.
            const float exact = length > 0 ? base::Clamp01(at / length) * static_cast<float>(samples - 1) : 0;
            low = base::ToInt32(exact);
            // At the far border low is the last sample already, so high stays there too.
            high = std::min(low + 1, samples - 1);
            share = exact - static_cast<float>(low);
        }
    };
    const Between x(place.x, size.x, columns), z(place.y, size.y, rows);
    const auto along = [&](int row) {
        return base::Lerp(base::At(heights, row * columns + x.low), base::At(heights, row * columns + x.high), x.share);
    };
    return base::Lerp(along(z.low), along(z.high), z.share);
}

void Terrain::OnEnabled() { EnabledList<Terrain>().push_back(this); }
void Terrain::OnDisabled() { std::erase(EnabledList<Terrain>(), this); }

Terrain* Terrain::Active() {
    // Terrains join at the end, so the front is the one that has been enabled longest.
    const auto& enabled = EnabledList<Terrain>();
    return enabled.empty() ? nullptr : enabled.front();
}

float Terrain::SampleHeight(Vec3 point) const {
    const Vec3 corner = GetNode()->Position();
    return corner.y + (data ? data->HeightAt({point.x - corner.x, point.z - corner.z}) : 0);
}

} // namespace engine
