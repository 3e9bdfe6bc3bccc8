#include "engine/core/NodeMoves.h"

#include "base/Random.h"

namespace engine {

Quat RandomRotation() {
    // A point on the unit sphere of four dimensions: two circles whose squared radii share 1 evenly.
    const float share = base::Random::Value(), a = std::sqrt(1 - share), b = std::sqrt(share);
    const float first = base::Random::Value() * 2 * base::Pi, second = base::Random::Value() * 2 * base::Pi;
    return {a * std::sin(first), a * std::cos(first), b * std::sin(second), b * std::cos(second)};
}

} // namespace engine
