#include "base/Random.h"

#include <random>

namespace base {

namespace {
std::mt19937_64& Engine() {
    static std::mt19937_64 engine{std::random_device{}()};
    return engine;
}
} // namespace

void Random::Seed(std::uint64_t seed) { Engine().seed(seed); }
std::uint64_t Random::Next() { return Engine()(); }

int Random::Range(int low, int high) {
    if (high <= low) return low;
    const auto width = static_cast<std::uint64_t>(static_cast<std::int64_t>(high) - low);
    return static_cast<int>(low + static_cast<std::int64_t>(Next() % width));
}

float Random::Range(float low, float high) {
    const auto share = static_cast<double>(Next() >> 11) / static_cast<double>((1ULL << 53) - 1);
    return static_cast<float>(low + (static_cast<double>(high) - low) * share);
}

Vec2 Random::InsideUnitCircle() {
    const float radius = std::sqrt(Value());
    const float angle = Range(0.0f, 2 * Pi);
    return {radius * std::cos(angle), radius * std::sin(angle)};
}

Vec3 Random::InsideUnitSphere() {
    const float z = Range(-1.0f, 1.0f);
    const float angle = Range(0.0f, 2 * Pi);
    const float ring = std::sqrt(1 - z * z);
    return Vec3{ring * std::cos(angle), ring * std::sin(angle), z} * std::cbrt(Value());
}

} // namespace base
