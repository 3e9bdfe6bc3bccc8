/*
 * Recognises touch gestures by polling. The controller's Update, registered with KemoUpdate, runs
 * the enabled checks in its list; each of them reads the input through touchChecker, which reports
 * to the handlers that the gesture bound in its constructor. The handlers measure time and
 * distance and call back on success or failure. A check needs StartCheck to get its callbacks,
 * become enabled and enter the list, and it stays there, even when disabled, until StopCheck.
 */
#include "common/gestures/TouchController.h"

#include "base/Log.h"
#include "common/nodes/VexaExpand.h"
#include "common/time/KemoUpdate.h"
#include "engine/core/Time.h"

using base::Vec2;
using engine::Time;

TouchInputBase::TouchInputBase() { touchChecker.ignorUI = false; }

void TouchInputBase::Success() {
    // Set before the callback, which can thus already see it in SuccessOnce().
    successOnce = true;
    OnSuccess();
}

Touch4Direction::Touch4Direction() {
    touchChecker.OnStart = {this, &Touch4Direction::OnMoveStart};
    touchChecker.OnHold = {this, &Touch4Direction::OnMove};
    touchChecker.OnEnd = {this, &Touch4Direction::OnMoveEnd};
}

Vec2 Touch4Direction::TargetDirction() const {
    switch (touchDirection) {
    case TouchDirection::Up:
        return {0, 1};
    case TouchDirection::Down:
        return {0, -1};
    case TouchDirection::Left:
        return {-1, 0};
    case TouchDirection::Right:
        return {1, 0};
    }
    // Reached while no direction has been chosen: touchDirection starts at 0, and the named values
    // begin at 1.
    return {};
}

void Touch4Direction::OnStart() {
    TouchInputBase::OnStart();
    ReStart();
}

void Touch4Direction::ReStart() {
    isSwiping = false; // the end that the reader now reports is no release
    touchChecker.Reset();
}

void Touch4Direction::OnMoveStart(Vec2 pos) {
    startPos = pos;
    startTime = Time::UnscaledNow();
    isSwiping = true;
}

float Touch4Direction::Centimetres(Vec2 pos) const {
    using Unit = Utility::VexaExpand::DistanceUnit;
    // Straight distance from the landing point, whatever the way taken. In centimetres, so that
    // the limits don't depend on the pixel density.
    return Utility::VexaExpand::Convert(Distance(pos, startPos), Unit::Pixels, Unit::Centimeters);
}

void Touch4Direction::OnMove(Vec2 pos, Vec2 delta) {
    constexpr float MaxStray = 45; // degrees
    const float elapsed = Time::UnscaledNow() - startTime;
    // Judges the average speed since landing, not the present one. By default the first second is
    // free; after 1.5 seconds the finger must be at least 3 * 1.5 = 4.5 centimetres away.
    if (elapsed > startMaxIdleTime && Centimetres(pos) < minVelocity * elapsed) return ReStart();
    const Vec2 wanted = TargetDirction();
    // Only the latest step is judged, and a resting finger has no direction to judge. For Up, a
    // step of {1, 2} strays by about 27 degrees and passes; {2, 1} strays by about 63 and
    // restarts.
    if (delta != Vec2() && base::Angle(base::Vec3{delta.x, delta.y, 0}, {wanted.x, wanted.y, 0}) > MaxStray)
        return ReStart();
    if (!needRealease) TrySucceed(pos);
}

void Touch4Direction::OnMoveEnd(Vec2 pos) {
    // Reads and clears the flag in one go, so one landing gives at most one success here. An end
    // that follows ReStart finds it false already.
    if (std::exchange(isSwiping, false) && needRealease) TrySucceed(pos);
}

void Touch4Direction::TrySucceed(Vec2 pos) {
    // Without a callback a long enough swipe neither succeeds nor resets the check.
    if (OnSuccess && Centimetres(pos) >= minDistance) Success();
}

void Touch4Direction::Success() {
    // Before the callback, which may start this check again.
    if (autoReset)
        ReStart();
    else
        enable = false;
    TouchInputBase::Success();
}

TouchOnceTap::TouchOnceTap() { touchChecker.OnEnd = {this, &TouchOnceTap::OnRelease}; }

void TouchOnceTap::OnRelease(Vec2) {
    OnSuccess();
    lastTime = Time::Now();
}

void TouchOnceTap::Update() {
    TouchInputBase::Update();
    // The input has been read just before, so a release in this frame still counts. With a
    // maxDelay of 0.5 and the last release at 10.0, 10.4 passes and 10.6 fails; the wait then
    // begins anew from 10.6.
    if (Time::Now() - lastTime <= maxDelay) return;
    OnFailed();
    lastTime = Time::Now();
}

TouchContinuesTap::TouchContinuesTap() { touchChecker.OnStart = {this, &TouchContinuesTap::OnTap}; }

void TouchContinuesTap::OnStart() {
    TouchInputBase::OnStart();
    touchChecker.Reset();
    ReStart();
}

void TouchContinuesTap::ReStart() {
    lastTapTime = 0;
    tapCount = 0;
    success = false;
}

void TouchContinuesTap::OnTap(Vec2) {
    const float now = Time::UnscaledNow();
    // A late tap opens a new series as its first. With a maxTime of 0.3, taps at 5.0, 5.2 and 5.6
    // count 1, 2, 1.
    tapCount = now - lastTapTime <= maxTime ? tapCount + 1 : 1;
    lastTapTime = now;
    // After a success further taps only renew lastTapTime, which puts off the failure in Update.
    if (success || static_cast<float>(tapCount) < minStartCount) return;
    Success();
    success = true;
    if (successReset) ReStart();
}

void TouchContinuesTap::Update() {
    TouchInputBase::Update();
    // A series that breaks off before its success fails silently: the next tap just counts from 1.
    if (!success || Time::UnscaledNow() - lastTapTime <= maxTime) return;
    OnFailed();
    ReStart();
}

TouchController::TouchController() { KemoUpdate::Creat({this, &TouchController::Update}, "TouchController"); }

TouchController::Check TouchController::StartCheck(CallBack onSuccess, CallBack onFailed, Check touch) {
    if (!touch) return nullptr;
    // Has to come before the new callbacks are set, since it clears the old ones. It also keeps a
    // check from standing in the list twice.
    StopCheck(touch);
    touch->OnSuccess = std::move(onSuccess);
    touch->OnFailed = std::move(onFailed);
    touch->OnStart();
    checkInstance.push_back(touch);
    return touch;
}

void TouchController::StopCheck(const Check& touchCheck) {
    const auto found = std::ranges::find(checkInstance, touchCheck);
    if (found == checkInstance.end()) return;
    touchCheck->OnStop();
    touchCheck->Clear();
    checkInstance.erase(found);
}

std::shared_ptr<Touch4Direction> TouchController::StartSwipCheck(CallBack onSuccess, TouchDirection direction) {
    auto swipe = std::make_shared<Touch4Direction>();
    // The callback thus comes for every swipe until StopCheck. There is no failure to pass on, as
    // Touch4Direction never reports one.
    swipe->autoReset = true;
    swipe->touchDirection = direction;
    StartCheck(std::move(onSuccess), {}, swipe);
    return swipe;
}

std::shared_ptr<TouchOnceTap> TouchController::StartTapOnceCheck(CallBack onSuccess, CallBack onFail, float deltaTime) {
    auto tap = std::make_shared<TouchOnceTap>();
    tap->maxDelay = deltaTime;
    StartCheck(std::move(onSuccess), std::move(onFail), tap);
    return tap;
}

void TouchController::Update() {
    // By index, with the size read anew each time, because callbacks may add or erase entries and
    // so invalidate iterators. A check added on the way still runs in this frame.
    for (std::size_t i = 0; i < checkInstance.size(); ++i) {
        // The copy keeps the check alive when its own callback stops it and the list lets go of
        // it.
        const Check check = checkInstance[i];
        if (check->enable) base::Guard("gesture check", [&] { check->Update(); });
    }
}
