#pragma once

#include "engine/core/Component.h"
#include "engine/render/GizmoDrawer.h"
#include "resources/tables/Float3.h"

/// A way through a map that a designer has laid. One of them is the main path, along which the automatic fight goes on.
class PathPoints final : public engine::Component, public engine::GizmoDrawer {
public:
    bool drawPathLine = true;
    bool isMainPath = false;
    float height = 0.05f; // of the points above the ground
    int ID = 0;
    std::vector<base::Ref<engine::Node>> pointTrans; // by which designers move them
    std::vector<base::Vec3> points;                  // as the game uses them

    /// Null when there is none.
    static PathPoints* MainPath();
    static const std::vector<base::Vec3>* GetCurrentMapPath();
    /// An id that no path has leaves none.
    static void SetMainPath(int id);

    // Zero without points.
    base::Vec3 FirstPoint() const { return points.empty() ? base::Vec3() : points.front(); }
    base::Vec3 LastPoint() const { return points.empty() ? base::Vec3() : points.back(); }
    /// Where the nodes are now.
    std::vector<base::Vec3> GetPathPoints() const;
    std::vector<Float3> ConvertPathToFloat3() const;

    // For designers. A new point continues the path, or halves a stretch of it.
    void AddNewTrans() { InsertTrans(static_cast<int>(pointTrans.size())); }
    void InsertTrans(int index);
    void AdjustAllPos();
    /// Names, numbers and orders the nodes by their places in the path.
    void ResetInfo();
    void OnDrawGizmos() override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("drawPathLine", drawPathLine);
        v("isMainPath", isMainPath);
        v("height", height);
        v("ID", ID);
        v("pointTrans", pointTrans);
        v("points", points);
    }

private:
    void OnAdded() override;
    void OnDestroyed() override;
};

/// Keeps one point of a path on the ground while it is edited.
class PointKemo final : public engine::Component, public engine::GizmoDrawer {
public:
    base::Ref<PathPoints> path;
    float height = 0.1f;
    int index = 0;

    void AdjustPos();
    void OnDrawGizmos() override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("path", path);
        v("height", height);
        v("index", index);
    }

private:
    base::Vec3 lastPos;
};
