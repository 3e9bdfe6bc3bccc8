#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine {

/// Heights over a rectangle of ground.
class TerrainData : public Asset {
public:
    Vec2 size{1000, 1000}; // along x and z
    int columns = 0;
    /// In metres, row by row: x grows within a row, z from row to row.
    std::vector<float> heights;

    bool HasHeights() const;
    /// Between the samples, linear; beyond the border as high as the border.
    float HeightAt(Vec2 place) const;

    template<class V>
    void Fields(V& v) {
        v("size", size);
        v("columns", columns);
        v("heights", heights);
    }
};

/// Ground that has its corner in the position of its node; turning and scaling the node change nothing.
class Terrain : public Component {
public:
    Ref<TerrainData> data;

    // Recorded only.
    bool castShadows = true;
    float detailDensity = 1;
    float detailDistance = 80;
    int lightmapIndex = -1;
    base::Vec4 lightmapScaleOffset{1, 1, 0, 0};

    /// The first one that is enabled; null when there is none.
    static Terrain* Active();

    bool HasHeights() const { return data && data->HasHeights(); }
    /// The height of the ground in the world, above or below the point.
    float SampleHeight(Vec3 point) const;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("data", data);
        v("castShadows", castShadows);
        v("detailDensity", detailDensity);
        v("detailDistance", detailDistance);
        v("lightmapIndex", lightmapIndex);
        v("lightmapScaleOffset", lightmapScaleOffset);
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

} // namespace engine
