/*
 * Turns nodes a step per update. The two plain turners set the node exactly to the aim once they
 * are there, and then rest until Reset. RotateToTarget drives one of them: it waits for its window
 * to open, picks the aim by its follow type, and works out the turner's speed anew in each update.
 * Its clock moves on at the end of an update, unless the owner sets it.
 */
#include "world/motion/Turners.h"

#include "world/motion/MoveFunction.h"

using base::Quat;
using base::Vec3;

bool DirectionTurner::Prepare() {
    if (isFinished) return false;
    // Before the test for zero, so a direction straight up or down leaves nothing to turn to.
    if (frozenToY) dirction.y = 0;
    return trans && dirction != Vec3::Zero;
}

void RotateTowards::Update() {
    if (!Prepare()) return;
    const Quat aim = Quat::Look(dirction),
               next = base::RotateTowards(trans->Rotation(), aim, rotateSpeed * DeltaTime());
    isFinished = next == aim;
    trans->SetRotation(isFinished ? aim : next);
}

void SmoothRotateToward::Update() {
    constexpr float CloseEnough = 0.5f; // degrees
    if (!Prepare()) return;
    // At a speed of 15 and a frame of 0.02 seconds the step is 0.3 of the rest, so 90 degrees
    // shrink to 63. Such steps alone would only creep up to the aim, hence the jump over the last
    // half degree.
    const Quat aim = Quat::Look(dirction), next = Slerp(trans->Rotation(), aim, rotateSpeed * DeltaTime());
    currentAngle = Angle(dirction, next * Vec3::Forward);
    isFinished = currentAngle <= CloseEnough;
    trans->SetRotation(isFinished ? aim : next);
}

Vec3 RotateToTarget::GetDirection() const {
    return Horizontal(targetTrans && rotate.trans ? targetTrans->Position() - rotate.trans->Position() : Direction);
}

bool RotateToTarget::IsReachTarget() const {
    return state == STATE::ROTATE_OVER || (state == STATE::ROTATING && rotate.IsFinished());
}

void RotateToTarget::Reset() {
    TimeActionBase::Reset();
    rotate.Reset();
    timecount = 0;
    state = STATE::ROTATE_BEFORE;
}

void RotateToTarget::SetLocalTimeScale(float scale) {
    TimeActionBase::SetLocalTimeScale(scale);
    rotate.SetLocalTimeScale(scale);
}

void RotateToTarget::Update() {
    if (isFinished || RotateType == ROTATE_TYPE::None || EndRotateTime < StartRotateTime) return;
    currentDirection = GetDirection();
    if (currentDirection == Vec3::Zero || !rotate.trans) {
        isFinished = true;
        return;
    }
    // Kept from the very first update, even if the window opens later, for START_COUNT.
    if (!std::exchange(isStarted, true)) startDirection = currentDirection;
    if (state == STATE::ROTATE_BEFORE && timecount >= StartRotateTime) {
        startFollowDirection = currentDirection;
        startFollowMyForward = rotate.trans->Forward();
        state = STATE::ROTATING;
    }
    if (state == STATE::ROTATING) {
        rotate.dirction = Aim();
        RotateType == ROTATE_TYPE::BY_TIME ? TurnByTime(Aim()) : TurnBySpeed();
    }
    if (state == STATE::ROTATE_OVER) isFinished = true;
    if (autoTime) timecount += DeltaTime();
}

Vec3 RotateToTarget::Aim() const {
    switch (FollowType) {
    case ROTATE_FOLLOW_TYPE::START_COUNT:
        return startDirection;
    case ROTATE_FOLLOW_TYPE::START_ROTATE:
        return startFollowDirection;
    case ROTATE_FOLLOW_TYPE::FOLLOW_TARGET:
        return currentDirection;
    }
    return {};
}

void RotateToTarget::TurnByTime(Vec3 aim) {
    if (timecount >= EndRotateTime) {
        // Whatever angle is still left is made up in one go, so the turn is complete when the
        // window ends.
        rotate.trans->SetForward(aim);
        state = STATE::ROTATE_OVER;
    } else if (FollowType == ROTATE_FOLLOW_TYPE::FOLLOW_TARGET) {
        // The rest of the angle over the rest of the time: 90 degrees with 0.5 seconds left give
        // 180 per second. If the target runs on, the next update makes up for it.
        rotate.rotateSpeed = Angle(rotate.trans->Forward(), aim) / (EndRotateTime - timecount);
        rotate.Update();
        rotate.Reset();
    } else {
        const float window = EndRotateTime - StartRotateTime;
        rotate.rotateSpeed = window > 0 ? Angle(startFollowMyForward, aim) / window : 0;
        rotate.Update();
        if (rotate.IsFinished()) state = STATE::ROTATE_OVER;
    }
}

void RotateToTarget::TurnBySpeed() {
    // Here the end of the window stops the turn where it is, without a jump to the aim.
    if (EndRotateTime > 0 && timecount >= EndRotateTime) {
        state = STATE::ROTATE_OVER;
        return;
    }
    if (RotateSpeed <= 0) {
        isFinished = true;
        return;
    }
    rotate.rotateSpeed = RotateSpeed;
    rotate.Update();
    if (!rotate.IsFinished()) return;
    // While it follows, getting there isn't the end, as the target may move away again within the
    // window.
    if (FollowType == ROTATE_FOLLOW_TYPE::FOLLOW_TARGET)
        rotate.Reset();
    else
        state = STATE::ROTATE_OVER;
}
