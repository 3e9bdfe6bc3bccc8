#pragma once

#include "base/Enums.h"
#include "common/nodes/TransformObject.h"
#include "common/time/TimeActionBase.h"

/// What the two plain turners share. A zero direction never finishes.
class DirectionTurner : public TimeActionBase {
public:
    base::Ref<engine::Node> trans;
    base::Vec3 dirction;
    float rotateSpeed = 0;
    bool frozenToY = true; // the height of the direction is dropped

    bool IsEffective() const override { return enable && dirction != base::Vec3::Zero; }

protected:
    /// Whether there is anything to do in this update.
    bool Prepare();
};

/// Turns a node to a direction by `rotateSpeed` degrees per second.
class RotateTowards final : public DirectionTurner {
public:
    void Update() override;
};

/// Turns a node to a direction by the share `rotateSpeed` of the rest per second.
class SmoothRotateToward final : public DirectionTurner {
public:
    void Update() override;
    /// What was left after the last step.
    float GetCurrentAngle() const { return currentAngle; }

private:
    float currentAngle = 0;
};

// BY_TIME: the turn ends with its window.
#define ROTATE_TYPES(X) X(None, 0) X(BY_TIME, 1) X(BY_SPEED, 2)
BASE_ENUM(ROTATE_TYPE, int, ROTATE_TYPES)
// Where the target was at the first update, where it was when the window opened, or where it is.
#define ROTATE_FOLLOW_TYPES(X) X(START_COUNT, 1) X(START_ROTATE, 2) X(FOLLOW_TARGET, 3)
BASE_ENUM(ROTATE_FOLLOW_TYPE, int, ROTATE_FOLLOW_TYPES)

/// Turns a node about the vertical axis to a target, within a window of time.
class RotateToTarget final : public TimeActionBase {
public:
    float RotateSpeed = 0; // degrees per second
    base::Vec3 Direction;  // for want of a target
    float StartRotateTime = 0;
    float EndRotateTime = 0; // by speed, 0 leaves the window open
    ROTATE_TYPE RotateType = ROTATE_TYPE::BY_SPEED;
    ROTATE_FOLLOW_TYPE FollowType = ROTATE_FOLLOW_TYPE::START_ROTATE;
    bool autoTime = true; // else the owner sets the clock

    engine::Node* Trans() const { return rotate.trans.Get(); }
    void SetTrans(base::Ref<engine::Node> trans) { rotate.trans = trans; }
    void SetTargetTrans(base::Ref<TransformObject> target) { targetTrans = target; }
    void SetTime(float t) { timecount = t; }

    base::Vec3 GetDirection() const;
    // Of the direction at the last update.
    float GetCurrentAngle() const { return base::Angle(currentDirection, rotate.trans->Forward()); }
    bool IsRotateRight() const { return Dot(currentDirection, rotate.trans->Right()) > 0; }
    bool IsReachTarget() const;

    void Reset() override;
    void Update() override;
    void SetLocalTimeScale(float scale) override;

private:
    enum class STATE { ROTATE_BEFORE = 1, ROTATING = 2, ROTATE_OVER = 3 };

    base::Vec3 Aim() const;
    void TurnByTime(base::Vec3 aim);
    void TurnBySpeed();

    RotateTowards rotate;
    base::Ref<TransformObject> targetTrans;
    STATE state = STATE::ROTATE_BEFORE;
    float timecount = 0;
    base::Vec3 startDirection, startFollowDirection, currentDirection, startFollowMyForward;
};
