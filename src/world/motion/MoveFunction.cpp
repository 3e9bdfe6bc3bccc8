/*
 * Solves the launch velocities that carry a body from one point to another under constant gravity
 * and constant horizontal damping. The throws by time and by share of the distance work out an
 * apex height and go through the throw by height; a time that leaves no room for an apex is solved
 * directly. The ragdoll and piece forces are separate, shared statics.
 */
#include "world/motion/MoveFunction.h"

#include "base/Statics.h"

using base::Vec3;

namespace {

Vec3 Velocity(Vec3 way, float time, float airDamp, float upward) {
    const Vec3 across = Horizontal(way);
    return across.Normalized() * MoveFunction::CalculateSpeedByDistance(across.Length(), airDamp, time) +
           Vec3::Up * upward;
}

} // namespace

// The reset restores the values captured here, before they are overwritten. The scale applies to
// the ORIGN constants, so calls don't build up.
void PhysicsValue::SetRagdollAndPieceForceScale(float scale) {
    base::Statics::OnReset(base::ResetStage::World,
                           [body = RAGDOLL_FLY_FORCE, root = RAGDOLL_ROOT_FLY_FORCE, piece = PIECE_FLY_FORCE] {
                               RAGDOLL_FLY_FORCE = body;
                               RAGDOLL_ROOT_FLY_FORCE = root;
                               PIECE_FLY_FORCE = piece;
                           });
    RAGDOLL_FLY_FORCE = RAGDOLL_FLY_FORCE_ORIGN * scale;
    RAGDOLL_ROOT_FLY_FORCE = RAGDOLL_ROOT_FLY_FORCE_ORIGN * scale;
    PIECE_FLY_FORCE = PIECE_FLY_FORCE_ORIGN * scale;
}

float MoveFunction::CalculateJumpTime(float height, float gravity) {
    return gravity <= 0 ? 0 : std::sqrt(2 * std::abs(height) / gravity);
}

// Solves distance = speed * time - damp * time² / 2 for the starting speed: 10 units in 2 s at a
// damp of 5 need (10 + 10) / 2 = 10.
float MoveFunction::CalculateSpeedByDistance(float distance, float damp, float time) {
    return time <= 0 ? 0 : (distance + damp * 0.5f * time * time) / time;
}

Vec3 MoveFunction::CalculateJumpFoceBetweenPoints(float height, float gravity, float airDamp, Vec3 startPoint,
                                                  Vec3 endPoint) {
    if (height == 0) return {};
    const Vec3 way = endPoint - startPoint;
    // Whoever doesn't rise as high as his goal comes down below it. An apex at the goal may be a hair too low.
    const float apex = std::abs(height), drop = way.y > apex * 1.01f ? apex : std::max(apex - way.y, 0.0f);
    const float rise = CalculateJumpTime(apex, gravity), fall = CalculateJumpTime(drop, gravity);
    return Velocity(way, rise + fall, airDamp, rise * gravity);
}

Vec3 MoveFunction::CalculateJumpFoceBetweenPointsAutoHeight(float heightDistanceValue, float gravity, float airDamp,
                                                            Vec3 startPoint, Vec3 endPoint) {
    return CalculateJumpFoceBetweenPoints(Horizontal(endPoint - startPoint).Length() * heightDistanceValue, gravity,
                                          airDamp, startPoint, endPoint);
}

Vec3 MoveFunction::CalculateJumpFoceBetweenPointsByTime(float time, float gravity, float airDamp, Vec3 startPoint,
                                                        Vec3 endPoint) {
    if (time <= 0) return {};
    const float climb = endPoint.y - startPoint.y;
    // An arc over an apex doesn't fit this time: a goal above is reached no later than the apex,
    // one below needs a level or downward start.
    if (gravity <= 0 || CalculateJumpTime(climb, gravity) >= time)
        return CalculateCastForceWithoutHeight(time, startPoint, endPoint, airDamp, gravity);
    // The apex is (sum / (2 * time))² / (2 * gravity): 0.8 s at gravity 50 on the level give drop
    // = sum = 32 and a height of 4.
    const float drop = gravity * time * time, sum = drop + 2 * climb;
    return CalculateJumpFoceBetweenPoints(sum * sum / (8 * drop), gravity, airDamp, startPoint, endPoint);
}

Vec3 MoveFunction::CalculateCastForceWithoutHeight(float time, Vec3 startPoint, Vec3 endPoint, float airDamp,
                                                   float gravity) {
    if (time <= 0) return {};
    const Vec3 way = endPoint - startPoint;
    return Velocity(way, time, airDamp, way.y == 0 ? 0 : CalculateSpeedByDistance(way.y, gravity, time));
}
