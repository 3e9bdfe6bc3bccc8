#pragma once

#include "base/Math.h"

namespace engine {

/// A box along the axes of the world. Its faces belong to it.
struct Bounds {
    base::Vec3 center;
    base::Vec3 extents; // half of its size

    static Bounds WithSize(base::Vec3 center, base::Vec3 size) { return {center, size * 0.5f}; }
    static Bounds Between(base::Vec3 min, base::Vec3 max) { return {(min + max) * 0.5f, (max - min) * 0.5f}; }

    base::Vec3 Min() const { return center - extents; }
    base::Vec3 Max() const { return center + extents; }
    base::Vec3 Size() const { return extents * 2; }

    bool Intersects(const Bounds& other) const {
        return std::abs(center.x - other.center.x) <= extents.x + other.extents.x &&
               std::abs(center.z - other.center.z) <= extents.z + other.extents.z &&
               std::abs(center.y - other.center.y) <= extents.y + other.extents.y;
    }
    bool Contains(base::Vec3 point) const { return Intersects({point, {}}); }
};

} // namespace engine
