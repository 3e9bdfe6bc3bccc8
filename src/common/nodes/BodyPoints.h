#pragma once

#include "base/Enums.h"

/// The places on a body at which effects appear. The model's description names a node for each that it has.
#define CHILD_EFFECT_POINTS(X)                                                                                         \
    X(TOP, 0)                                                                                                          \
    X(HEAD, 1)                                                                                                         \
    X(MOUTH, 2) X(THROAT, 3) X(NECK, 4) X(CHEST, 5) X(ABDOMEN, 6) X(ASS, 7) X(LEFT_SHOULDER, 8) X(LEFT_ELBOW, 9)       \
        X(LEFT_HAND, 10) X(RIGHT_SHOULDER, 11) X(RIGHT_ELBOW, 12) X(RIGHT_HAND, 13) X(LEFT_KNEE, 14) X(LEFT_FOOT, 15)  \
            X(RIGHT_KNEE, 16) X(RIGHT_FOOT, 17) X(TOP_HEAD, 18) X(RIGHT_WEAPON, 19) X(LEFT_WEAPON, 20) X(BONE1, 21)    \
                X(BONE2, 22) X(BONE3, 23) X(BONE4, 24) X(BONE5, 25) X(NUM, 26)
BASE_ENUM(CHILD_EFFECT_POINT, int, CHILD_EFFECT_POINTS)

/// The places at which a body holds and wears things.
#define CHILD_ARM_POINTS(X)                                                                                            \
    X(HEAD, 0)                                                                                                         \
    X(BACK, 1)                                                                                                         \
    X(LEFT_HAND, 2) X(RIGHT_HAND, 3) X(LEFT_SHOULDER, 4) X(RIGHT_SHOULDER, 5) X(TAIL, 6) X(LEFT_ELBOW, 7)              \
        X(RIGHT_ELBOW, 8) X(NUM, 9)
BASE_ENUM(CHILD_ARM_POINT, int, CHILD_ARM_POINTS)
inline constexpr int ArmPoints = static_cast<int>(CHILD_ARM_POINT::NUM);

namespace Engine {

/// The names of the effect points as texts: `ConstBoneName::HEAD` is "HEAD".
struct ConstBoneName {
#define BONE_NAME(name, value) static constexpr const char* name = #name;
    CHILD_EFFECT_POINTS(BONE_NAME)
#undef BONE_NAME
};

} // namespace Engine
