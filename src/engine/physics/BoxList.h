#pragma once

#include "base/Math.h"

#include <cstdint>
#include <cstring>
#include <vector>

namespace engine {

/// Axis-aligned boxes, scanned from end to end in groups of four. For the few thousand colliders of a map this beats a
/// tree: a scan takes a nanosecond per box, and a box that moved costs no more than writing it down.
class BoxList {
public:
    void Resize(std::size_t count) {
        count_ = count;
        groups_.resize((count + 3) / 4);
    }
    void Set(std::size_t index, base::Vec3 low, base::Vec3 high) {
        Group& group = groups_[index / 4];
        const std::size_t lane = index % 4;
        group.low[0][lane] = low.x, group.low[1][lane] = low.y, group.low[2][lane] = low.z;
        group.high[0][lane] = high.x, group.high[1][lane] = high.y, group.high[2][lane] = high.z;
    }

    /// Calls `visit(index)` for every box that something with the given half size meets on its way. The visitor may
    /// lower `distance`. A distance of 0 asks for the boxes met at the start.
    template<class F>
    void Sweep(base::Vec3 start, base::Vec3 halfSize, base::Vec3 direction, const float& distance, F&& visit) const {
        // a large number in place of infinity, which would make NaN of a box that begins right at the start
        const auto inverse = [](float d) { return std::abs(d) < 1e-20f ? std::copysign(1e20f, d) : 1 / d; };
        const Floats toLow[3] = {All(start.x + halfSize.x), All(start.y + halfSize.y), All(start.z + halfSize.z)};
        const Floats toHigh[3] = {All(start.x - halfSize.x), All(start.y - halfSize.y), All(start.z - halfSize.z)};
        const Floats inverted[3] = {All(inverse(direction.x)), All(inverse(direction.y)), All(inverse(direction.z))};
        for (std::size_t g = 0; g < groups_.size(); ++g) {
            Floats enter = All(0), leave = All(distance);
            for (int axis = 0; axis < 3; ++axis) {
                const Floats a = (groups_[g].low[axis] - toLow[axis]) * inverted[axis];
                const Floats b = (groups_[g].high[axis] - toHigh[axis]) * inverted[axis];
                enter = Max(enter, Min(a, b));
                leave = Min(leave, Max(a, b));
            }
            const Mask met = enter <= leave;
            std::uint64_t any[2];
            std::memcpy(any, &met, sizeof met);
            if (!(any[0] | any[1])) continue;
            for (std::size_t lane = 0; lane < 4; ++lane)
                if (met[lane] && g * 4 + lane < count_) visit(g * 4 + lane);
        }
    }

private:
    using Floats = float __attribute__((vector_size(16)));
    using Mask = std::int32_t __attribute__((vector_size(16)));
    struct Group {
        Floats low[3], high[3];
    };
    static Floats All(float value) { return Floats{value, value, value, value}; }
    static Floats Min(Floats a, Floats b) { return a < b ? a : b; }
    static Floats Max(Floats a, Floats b) { return a > b ? a : b; }

    std::vector<Group> groups_;
    std::size_t count_ = 0;
};

} // namespace engine
