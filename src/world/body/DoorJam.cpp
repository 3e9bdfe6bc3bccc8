#include "world/body/DoorJam.h"

#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "world/body/RoleMotion.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

#include <span>

using base::Vec3;
using engine::Physics;
using engine::Time;

namespace {

/// Whether walls are close to the way that is left, but not in it.
bool IsInNarrowPlace(const RoleMotion& motion, std::span<const Vec3> ahead) {
    constexpr float Room = 2;
    const Vec3 middle = Vec3::Up * (motion.GetHeight() / 2);
    const auto meetsWall = [&](Vec3 from, Vec3 to, float radius) {
        const Vec3 way = to - from;
        return static_cast<bool>(Physics::SphereCast(from + middle, radius, way, way.Length(), engine::WallLayers,
                                                     Physics::Triggers::Ignore));
    };
    Vec3 from = motion.GetFeetPos();
    if (!meetsWall(from, ahead.back(), Room)) return false;
    for (const Vec3 point : ahead)
        if (meetsWall(std::exchange(from, point), point, 0.1f)) return false; // a closed door
    return true;
}

/// How far he has to go through the friends who stand in his way, of all the way that is `left`. 0 where an enemy or a
/// gate is among them, and near a goal that has its crowd: whoever waits there for his turn doesn't push in.
float WayThroughFriends(const RoleMotion& motion, std::span<const Vec3> ahead, float left) {
    constexpr float Usual = 3, Least = 2, Most = 5, Sight = 12, Step = 0.5f; // of the way
    constexpr float Gap = 0.2f, Ring = 1.9f, CrowdRadius = 4.5f;
    constexpr int Crowd = 6;
    const Role& role = motion.GetRole();
    const float radius = motion.GetRadius(), reach = 2 + radius;
    const Vec3 goal = ahead.back();
    const auto stands = [&](const base::Ref<Role>& other, Vec3 place, float gap) {
        return other && other != &role && !other->IsDead() &&
               Horizontal(other->Position() - place).Length() < radius + other->GetTargetRadius() + gap;
    };
    const auto& roles = Man::Roles()->Roles();
    const bool hasRoom =
        std::ranges::count_if(roles, [&](const auto& other) { return stands(other, goal, Ring); }) < Crowd &&
        Physics::OverlapSphere(goal + Vec3::Up * (motion.GetHeight() / 2), Ring, engine::WallLayers,
                               Physics::Triggers::Ignore)
            .empty();
    float through = 0;
    Vec3 place = motion.GetFeetPos();
    std::size_t next = 0;
    for (float way = Step; way <= std::min(Sight, left - reach); way += Step) {
        while (next + 1 < ahead.size() && Distance(place, ahead[next]) < Step) ++next;
        place = base::MoveTowards(place, ahead[next], Step);
        bool isFree = true;
        for (const auto& other : roles) {
            if (!stands(other, place, Gap)) continue;
            if (other->Data().LocalDatas()->IsStatic || !role.IsFriendly(*other)) return 0;
            isFree = false;
        }
        const bool isFarEnough = way >= Usual && left - way >= CrowdRadius;
        const bool isAtFreeGoal = hasRoom && (way >= Usual || left - way < reach + Step);
        if (through == 0 && way <= Most && (isFarEnough || isAtFreeGoal || (isFree && way >= Least))) through = way;
    }
    return through;
}

} // namespace

bool DoorJam::GoesThrough(const RoleMotion& motion, std::size_t next, Vec3 heading, Vec3 target) {
    constexpr float Patience = 1, LeastGain = 0.3f, Reached = 2;
    if (wayThrough_ > 0) {
        wayThrough_ -= motion.RealMoveSpeed() * Time::Delta();
        return true;
    }
    const std::vector<Vec3>& path = motion.Path();
    const std::span ahead = std::span(path).subspan(next);
    float left = 0;
    Vec3 from = motion.GetFeetPos();
    for (const Vec3 point : ahead) left += Distance(std::exchange(from, point), point);
    // A goal that runs away is followed all the same, and its own steps are neither gain nor loss.
    const Vec3 goal = path.back(), lastWay = path.size() > 1 ? goal - path[path.size() - 2] : heading;
    closest_ += Dot(goal - std::exchange(goal_, goal), lastWay.Normalized());
    waitingTime_ += Time::Delta();
    const bool isNearer = closest_ - left >= motion.RealMoveSpeed() * Patience * LeastGain;
    if (!isNearer && waitingTime_ < Patience) return false;
    closest_ = left;
    waitingTime_ = 0;
    const bool leadsToTarget = Horizontal(goal - target).Length() <= Reached; // otherwise nobody gets there
    if (!isNearer && leadsToTarget && IsInNarrowPlace(motion, ahead))
        wayThrough_ = WayThroughFriends(motion, ahead, left);
    return wayThrough_ > 0;
}
