/*
 * Computes gradient noise without a table: whole coordinates are hashed to slopes, and what those
 * slopes give at the point is blended by its place in the cell. Nothing is stored between calls,
 * so equal inputs give equal results.
 */
#include "engine/core/Noise.h"

#include "base/Numbers.h"

namespace engine {

namespace {

std::uint32_t Mix(std::uint32_t hash) {
    hash ^= hash >> 16;
    hash *= 0x7feb352d;
    hash ^= hash >> 15;
    hash *= 0x846ca68b;
    return hash ^ hash >> 16;
}

// Its first and second derivatives are 0 at 0 and at 1, so neighbouring cells join without a
// crease.
float Fade(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

struct Cell {
    std::uint32_t index;
    float inside;
};
Cell CellOf(float value) {
    const float floor = std::floor(value);
    const float inside = value - floor;
    // For -0.25 the cell is -1 and inside 0.75; the unsigned index wraps, and adding 1 leads on to
    // cell 0.
    return {static_cast<std::uint32_t>(base::ToInt32(floor)), inside >= 0 ? inside : 0}; // 0 for infinity and NaN
}

/// The slope at a corner points to one of the twelve edges of a cube.
float Slope(std::uint32_t hash, float x, float y, float z) {
    // Edges 0 to 3 use x and y, 4 to 7 x and z, the others y and z; two further bits give the
    // signs.
    const std::uint32_t edge = hash % 12;
    const float a = edge < 8 ? x : y, b = edge < 4 ? y : z;
    return (hash & 0x1000 ? a : -a) + (hash & 0x2000 ? b : -b);
}

} // namespace

float PerlinNoise(float value) {
    const Cell x = CellOf(value);
    const auto slope = [&](std::uint32_t corner) {
        return static_cast<float>(Mix(x.index + corner) & 0xffff) / 32767.5f - 1;
    };
    // Slopes 1 and -1 give 0.5 in the middle, so doubling reaches 1.
    return 2 * base::Lerp(slope(0) * x.inside, slope(1) * (x.inside - 1), Fade(x.inside));
}

float PerlinNoise(base::Vec3 point) {
    const Cell x = CellOf(point.x), y = CellOf(point.y), z = CellOf(point.z);
    const auto corner = [&](unsigned dx, unsigned dy, unsigned dz) {
        const std::uint32_t hash = Mix(Mix(Mix(x.index + dx) + y.index + dy) + z.index + dz);
        return Slope(hash, x.inside - static_cast<float>(dx), y.inside - static_cast<float>(dy),
                     z.inside - static_cast<float>(dz));
    };
    const auto row = [&](unsigned dy, unsigned dz) {
        return base::Lerp(corner(0, dy, dz), corner(1, dy, dz), Fade(x.inside));
    };
    const auto plane = [&](unsigned dz) { return base::Lerp(row(0, dz), row(1, dz), Fade(y.inside)); };
    return base::Lerp(plane(0), plane(1), Fade(z.inside));
}

} // namespace engine
