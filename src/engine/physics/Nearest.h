#pragma once

#include <LinearMath/btVector3.h>
#include <algorithm>

namespace engine {

// The nearest points of segments and triangles. Walkers ask for them thousands of times in a frame, which the library's
// general way is too slow for.

struct Segment {
    btVector3 from, to;
    Segment operator+(const btVector3& shift) const { return {from + shift, to + shift}; }
};

/// A point on each of two shapes.
struct Nearest {
    btVector3 onFirst, onSecond;
    float SquaredDistance() const { return onFirst.distance2(onSecond); }
};

inline Nearest NearestOf(const Segment& first, const Segment& second) {
    const btVector3 u = first.to - first.from, v = second.to - second.from, w = first.from - second.from;
    const float uu = u.dot(u), uv = u.dot(v), vv = v.dot(v), uw = u.dot(w), vw = v.dot(w);
    const auto share = [](float part, float whole) { return whole > 1e-12f ? std::clamp(part / whole, 0.f, 1.f) : 0; };
    const float t = share(uv * share(uv * vw - vv * uw, uu * vv - uv * uv) + vw, vv);
    return {first.from + u * share(uv * t - uw, uu), second.from + v * t};
}

/// `normal` is the triangle's, of unit length.
inline Nearest NearestOf(const Segment& segment, const btVector3* corner, const btVector3& normal) {
    const auto isInside = [&](const btVector3& point) {
        for (int i = 0; i < 3; ++i)
            if ((corner[(i + 1) % 3] - corner[i]).cross(point - corner[i]).dot(normal) < 0) return false;
        return true;
    };
    const float a = (segment.from - corner[0]).dot(normal), b = (segment.to - corner[0]).dot(normal);
    const btVector3 lowest = a * b < 0                   ? segment.from.lerp(segment.to, a / (a - b))
                             : std::abs(a) < std::abs(b) ? segment.from
                                                         : segment.to;
    if (isInside(lowest)) return {lowest, lowest - normal * (lowest - corner[0]).dot(normal)};
    Nearest best = NearestOf(segment, {corner[2], corner[0]});
    for (int i = 0; i < 2; ++i)
        if (const Nearest edge = NearestOf(segment, {corner[i], corner[i + 1]});
            edge.SquaredDistance() < best.SquaredDistance())
            best = edge;
    return best;
}

} // namespace engine
