#pragma once

#include "base/Math.h"

/// How roles and what is thrown fall and slow down, in units per second squared.
struct PhysicsValue {
    static constexpr float GROUND_DAMP = 40, ROLE_GRAVITY = 50, AIR_DAMP = 5;
    static constexpr float ROLE_HIT_FLY_GRAVITY = 25, ROLE_HIT_GROUND_DAMP = 60;

    static constexpr float RAGDOLL_FLY_FORCE_ORIGN = 1000, RAGDOLL_ROOT_FLY_FORCE_ORIGN = 15000,
                           PIECE_FLY_FORCE_ORIGN = 400;
    static inline float RAGDOLL_FLY_FORCE = 1000, RAGDOLL_ROOT_FLY_FORCE = 8000, PIECE_FLY_FORCE = 400;
    /// Of the original forces.
    static void SetRagdollAndPieceForceScale(float scale);
};

/// The velocities with which something is thrown from one point to another. Zero for a height or a time of 0.
class MoveFunction {
    using Vec3 = base::Vec3;

public:
    /// Of a free fall; 0 without gravity.
    static float CalculateJumpTime(float height, float gravity);
    static float CalculateSpeedByDistance(float distance, float damp, float time);
    /// The flight rises that high above its start.
    static Vec3 CalculateJumpFoceBetweenPoints(float height, float gravity, float airDamp, Vec3 startPoint,
                                               Vec3 endPoint);
    /// The height is that share of the distance.
    static Vec3 CalculateJumpFoceBetweenPointsAutoHeight(float heightDistanceValue, float gravity, float airDamp,
                                                         Vec3 startPoint, Vec3 endPoint);
    static Vec3 CalculateJumpFoceBetweenPointsByTime(float time, float gravity, float airDamp, Vec3 startPoint,
                                                     Vec3 endPoint);
    static Vec3 CalculateCastForceWithoutHeight(float time, Vec3 startPoint, Vec3 endPoint, float airDamp,
                                                float gravity);
};
