#pragma once

#include "engine/core/Component.h"
#include "engine/render/GizmoDrawer.h"
#include "resources/tables/Float3.h"
#include "resources/tables/LocalTable.h"

/// A pose in the world.
struct ScenePoint {
    std::string Name;
    Float3 Position, Rotation;

    template<class V>
    void Fields(V& v) {
        v("Name", Name);
        v("Position", Position);
        v("Rotation", Rotation);
    }
};

/// A named group of them, on which level scripts place carriers, drums and platforms.
struct ScenePoints {
    std::string Name;
    int ID = 0;
    Float3 ZoneSize, Position, Rotation;
    std::vector<ScenePoint> Points;

    template<class V>
    void Fields(V& v) {
        v("Name", Name);
        v("ID", ID);
        v("ZoneSize", ZoneSize);
        v("Position", Position);
        v("Rotation", Rotation);
        v("Points", Points, base::StoredArray());
    }
};

class ScenePointConfig : public CLocalConfig<ScenePointConfig> {
public:
    std::unordered_map<int, std::shared_ptr<ScenePoints>> data;

    /// Null for an unknown group.
    std::shared_ptr<const ScenePoints> Item(int id) const;
    static std::string GetPath();
    void Load() override {}

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("data", data);
    }
};

/// A group of points as designers edit it: one child node for each.
class ScenePointInspector final : public engine::Component, public engine::GizmoDrawer {
public:
    ScenePoints Points;
    int Count = 0;
    base::Color color;

    void FromConfig(const ScenePoints& group);
    /// Null without an id or without points.
    const ScenePoints* ToConfig();
    /// `Count` new points, anywhere in the zone.
    void RandPos();
    void AutoSetMap();
    void ClearChilds();
    void OnDrawGizmos() override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("Points", Points);
        v("Count", Count);
        v("color", color);
    }
};
