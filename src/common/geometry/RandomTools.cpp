/*
 * Draws random points and directions from base::Random and cuts ranges into even values. Sector
 * directions come from turning the given one about the up axis, normalising it and scaling it, so
 * the length of the input doesn't matter. GetRadomValues picks from the values that GetPartValue
 * lays out.
 */
#include "common/geometry/RandomTools.h"

#include "base/Error.h"
#include "base/Random.h"

namespace Utility {

using base::Quat, base::Random;

Vec2 RandomTools::GetOnSphereRandomPoint2D(float radius) {
    const float angle = Random::Range(0.0f, 360.0f) * base::DegToRad;
    return {std::cos(angle) * radius, std::sin(angle) * radius};
}

Vec3 RandomTools::GetRandomVectorInCycle(Vec3 up, float radius) {
    const Vec2 point = Random::InsideUnitCircle() * radius;
    return Quat::FromTo(Vec3::Up, up) * Vec3{point.x, 0, point.y};
}

void RandomTools::RandomCycleAreaPoints(std::vector<Vec3>& pos, Vec3 center, float radius, int randomAmount,
                                        float /*spreadScale*/) {
    pos.clear();
    for (int i = 0; i < randomAmount; ++i) {
        // The chance is even over the distance, not the area: about half the points land within
        // half the radius, a quarter of the disc.
        const float distance = radius * Random::Value();
        const float angle = static_cast<float>(Random::Range(0, 360)) * base::DegToRad;
        pos.push_back(center + Vec3{distance * std::cos(angle), 0, distance * std::sin(angle)});
    }
}

Vec3 RandomTools::GetRandomDirectionSectorXZ(Vec3 direction, float angle, float minDistance, float maxDistance) {
    const float turn = Random::Range(-angle / 2, angle / 2);
    const float distance = Random::Range(minDistance, maxDistance);
    return (Quat::AngleAxis(turn, Vec3::Up) * direction).Normalized() * distance;
}

std::vector<Vec3> RandomTools::GetRandomDirectionPoint(Vec3 direction, float angle, float Distance, int count) {
    std::vector<Vec3> points(static_cast<std::size_t>(count));
    const float high = angle / 2;
    // The count is halved as an integer. For 60 degrees and 4 points the step is 30: the first
    // point lies at -30, the second between -30 and 0.
    const float step = angle / static_cast<float>(count / 2);
    float turn = -high;
    for (Vec3& point : points) {
        point = (Quat::AngleAxis(turn, Vec3::Up) * direction).Normalized() * Distance;
        turn = Random::Range(turn, std::fmod(turn + step, high));
    }
    return points;
}

Vec3 RandomTools::GetRandomAngleDirection(Vec3 direction, float randomAngle) {
    const float pitch = Random::Range(-randomAngle, randomAngle);
    const float yaw = Random::Range(-randomAngle, randomAngle);
    // Read from the right: forward is tilted by the random angles first, then carried into the
    // frame of the direction.
    return Quat::Look(direction) * Quat::Euler(pitch, yaw, 0) * Vec3::Forward;
}

std::vector<float> RandomTools::GetPartValue(float min, float max, int count) {
    std::vector<float> values(static_cast<std::size_t>(count));
    const float step = (max - min) / static_cast<float>(count);
    // min is a local copy that runs along: 0 to 10 in 4 parts gives 2.5, 5, 7.5 and 10.
    for (float& value : values) value = min += step;
    return values;
}

std::vector<float> RandomTools::GetRadomValues(float min, float max, int Count, int radomCount) {
    const std::vector<float> parts = GetPartValue(min, max, Count);
    std::vector<float> values(static_cast<std::size_t>(radomCount));
    // Draws are independent, so a value may come more than once.
    for (float& value : values) value = base::At(parts, Random::Range(0, Count));
    return values;
}

} // namespace Utility
