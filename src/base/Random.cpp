/*
 * Ranged draws rest on a share from 0 to 1, taken from the planned list while that lasts and from
 * one process-wide Mersenne Twister afterwards. Raw 64-bit draws go straight to the engine and
 * leave the plan as it is. The engine starts from a system seed until Seed sets its state.
 */
#include "base/Random.h"

#include <algorithm>
#include <random>

namespace base {

namespace {
std::mt19937_64& Engine() {
    static std::mt19937_64 engine{std::random_device{}()};
    return engine;
}

std::vector<double>& PlannedShares() { // the next one last
    static std::vector<double> shares;
    return shares;
}
/// Both ends included.
double Share() {
    if (auto& shares = PlannedShares(); !shares.empty()) {
        const double share = shares.back();
        shares.pop_back();
        return share;
    }
    // The top 53 bits are as many as a double holds exactly, so the largest draw gives exactly 1.
    return static_cast<double>(Random::Next() >> 11) / static_cast<double>((1ULL << 53) - 1);
}
} // namespace

void Random::Seed(std::uint64_t seed) { Engine().seed(seed); }
void Random::SetNext(std::vector<double> shares) {
    std::reverse(shares.begin(), shares.end());
    PlannedShares() = std::move(shares);
}
std::uint64_t Random::Next() { return Engine()(); }
std::uint64_t Random::Unique() {
    std::random_device system;
    return std::uint64_t{system()} << 32 | system();
}

int Random::Range(int low, int high) {
    if (high <= low) return low;
    const double width = static_cast<double>(high) - low;
    // Share 1 would give high itself, hence the cap: for 0 to 10 it yields min(10, 9) = 9.
    return static_cast<int>(low + static_cast<std::int64_t>(std::min(Share() * width, width - 1)));
}

float Random::Range(float low, float high) {
    return static_cast<float>(low + (static_cast<double>(high) - low) * Share());
}

Vec2 Random::InsideUnitCircle() {
    // The root spreads points evenly over the area; a plain share would crowd them at the centre.
    const float radius = std::sqrt(Value());
    const float angle = Range(0.0f, 2 * Pi);
    return {radius * std::cos(angle), radius * std::sin(angle)};
}

} // namespace base
