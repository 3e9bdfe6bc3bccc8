#pragma once

#include "base/Enums.h"

#include <algorithm>

namespace Engine::Scene::CsObject {

/// What an avatar does. Each style of a model names an action stage for these.
#define ACTION_TYPES(X)                                                                                                \
    X(NONE, 0)                                                                                                         \
    X(IDLE, 1) X(RUN, 2) X(DIE, 3) X(BORN, 4) X(HURT_NORMAL, 9) X(HURT_DOWN, 10) X(HURT_FLY, 11) X(HURT_FLOAT, 12)     \
        X(FROZEN, 13) X(DAZE, 14) X(SLEEP, 15) X(SHOW, 16) X(OTHER, 17) X(DAIJI, 18) X(NUM, 19)
BASE_ENUM(ACTION_TYPE, int, ACTION_TYPES)

} // namespace Engine::Scene::CsObject

namespace Engine {

using Scene::CsObject::ACTION_TYPE;

enum class AVATAR_EVENT_TYPE {
    ANIMATOR_MOTION = 0,        // Vector3Param is the motion
    ANIMATION_TOUCH_GROUND = 1, // Vector3Param is where, ObjectParam the node of the ground
    COLLIDER = 2,
    UPDATE_BODY = 3,     // one body has replaced another
    UPDATE_ANIMATOR = 4, // a loaded controller runs the body now
    COLLIDER_ENTER = 5,
    COLLIDER_EXIT = 6,
    BEHAVIOR_START = 7, // IntParam is the ACTION_TYPE
    SWICH_STYLE = 8,    // IntParam is the chosen style
    SCALE_CHANGE = 9,
    RENDER_UPDATE = 10, // at the tick after its renderers have changed
    NUM = 11
};

/// Stays on until all who hold it have let go, or until somebody switches it off for them all.
struct HeldFlag {
    bool isOn = false;
    int holders = 0;

    void Hold(bool hold) {
        holders = std::max(holders + (hold ? 1 : -1), 0);
        isOn = hold || (isOn && holders > 0);
    }
};

} // namespace Engine
