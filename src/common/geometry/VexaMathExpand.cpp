/*
 * Runs smooth curves through points and scatters points over a disc. PointOnPath wraps a path in
 * ControlPoints, which works out an extra point at each end without copying the path, and OnCurve
 * picks the section and evaluates it. Interp expects points that already include those ends, as
 * PathControlPointGenerator makes them.
 */
#include "common/geometry/VexaMathExpand.h"

#include "base/Error.h"
#include "base/Random.h"

#include <algorithm>

namespace {

using base::Quat, base::Vec3;

/// A path as if it had its further points.
struct ControlPoints {
    std::span<const Vec3> path;

    std::size_t size() const { return path.size() + 2; }
    Vec3 operator[](std::size_t i) const {
        const std::size_t last = path.size();
        if (i > 0 && i <= last) return path[i - 1];
        // Equal first and last points make a closed path, whose extra points are the neighbours
        // across the seam, so the curve passes it smoothly. An open path is mirrored at its ends:
        // 0 and 2 get -2 and 4.
        const bool closed = path.front() == path.back();
        if (i == 0) return closed ? path[last - 2] : path[0] + (path[0] - path[1]);
        return closed ? path[1] : path[last - 1] + (path[last - 1] - path[last - 2]);
    }
};

template<class P>
Vec3 OnCurve(const P& points, float t) {
    if (points.size() < 4) throw base::ArgumentError("a path needs two points");
    // Written this way round, the test refuses NaN as well.
    if (!(t >= 0)) throw base::ArgumentError("a path begins at 0");
    const std::size_t sections = points.size() - 3;
    const float place = t * static_cast<float>(sections);
    // Four path points make 3 sections, so a t of 0.5 gives place 1.5: section 1 with u 0.5. The
    // cap keeps a t of 1 in the last section, with u 1, instead of reading past the points.
    const float start = std::min(std::floor(place), static_cast<float>(sections - 1));
    const float u = place - start;
    const auto i = static_cast<std::size_t>(start);
    const Vec3 a = points[i], b = points[i + 1], c = points[i + 2], d = points[i + 3];
    // A Catmull-Rom cubic: u 0 gives b and u 1 gives c, so neighbouring sections meet at the given
    // points.
    return 0.5f *
           ((-a + 3 * b - 3 * c + d) * (u * (u * u)) + (2 * a - 5 * b + 4 * c - d) * (u * u) + (-a + c) * u + 2 * b);
}

} // namespace

Vec3 VexaMathExpand::PointOnPath(std::span<const Vec3> path, float percent) {
    return OnCurve(ControlPoints{path}, percent);
}

Vec3 VexaMathExpand::Interp(std::span<const Vec3> pts, float t) { return OnCurve(pts, t); }

float VexaMathExpand::PathLength(std::span<const Vec3> path) {
    Vec3 last = PointOnPath(path, 0);
    const std::size_t steps = 20 * path.size();
    float length = 0;
    for (std::size_t i = 1; i <= steps; ++i) {
        const Vec3 next = PointOnPath(path, static_cast<float>(i) / static_cast<float>(steps));
        length += Distance(last, next);
        last = next;
    }
    return length;
}

std::vector<Vec3> VexaMathExpand::PathControlPointGenerator(std::span<const Vec3> path) {
    if (path.size() < 2) throw base::ArgumentError("a path needs two points");
    const ControlPoints points{path};
    std::vector<Vec3> result;
    for (std::size_t i = 0; i < points.size(); ++i) result.push_back(points[i]);
    return result;
}

void VexaMathExpand::GetRandomPointInCycleArea(std::vector<Vec3>& posList, Vec3 pos, Vec3 up, float radius,
                                               int amount) {
    const Quat turned = Quat::FromTo(Vec3::Up, up);
    for (int i = 0; i < amount; ++i) {
        const Quat around = Quat::AngleAxis(base::Random::Range(0.0f, 360.0f), Vec3::Up);
        // The root spreads the points evenly by area: half the radius holds about a quarter of
        // them.
        const float share = std::sqrt(base::Random::Value());
        posList.push_back(pos + turned * around * Vec3::Forward * share * radius);
    }
}
