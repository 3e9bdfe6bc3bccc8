#pragma once

#include "base/Math.h"

#include <span>

namespace Common {

/// A box along the axes, grown point by point. While it is empty, its corners mean nothing.
class AABBBound {
public:
    base::Vec3 Min() const { return min; }
    base::Vec3 Max() const { return max; }
    bool IsEmpty() const { return empty; }

    void SetMinMax(base::Vec3 _min, base::Vec3 _max) {
        min = _min;
        max = _max;
        empty = false;
    }
    /// Coordinates that are no numbers don't count, once there is a point.
    void AddPoint(base::Vec3 pos);
    void Clear() { empty = true; }
    void Caculate(std::span<const base::Vec3> points) {
        Clear();
        for (const base::Vec3 point : points) AddPoint(point);
    }

private:
    base::Vec3 min, max;
    bool empty = true;
};

} // namespace Common

namespace GameEditor::SceneEditor {

using Common::AABBBound;

struct EditorValue {
    static inline int MAP_WIDTH = 256;
};

} // namespace GameEditor::SceneEditor
