#pragma once

#include "base/Enums.h"
#include "common/gestures/TouchAndMouseInput.h"
#include "common/objects/CallBack.h"
#include "common/objects/Singleton.h"

#define TOUCH_DIRECTIONS(X) X(Up, 1) X(Down, 2) X(Left, 3) X(Right, 4)
BASE_ENUM(TouchDirection, int, TOUCH_DIRECTIONS)

/// Watches for one gesture, also over widgets, while the TouchController runs it.
class TouchInputBase {
public:
    TouchInputBase();
    virtual ~TouchInputBase() = default;

    CallBack OnSuccess, OnFailed;

    bool Enable() const { return enable; }
    bool SuccessOnce() const { return successOnce; }
    /// Where the gesture may begin, in shares of the screen.
    void SetEffectiveArea(float left, float bottom, float width, float heigh) {
        touchChecker.SetEffectiveArea(left, bottom, width, heigh);
    }
    /// Where the gesture may not begin, in shares of the screen.
    void SetIgnoredArea(float left, float bottom, float width, float heigh) {
        touchChecker.SetIgnoredArea(left, bottom, width, heigh);
    }

protected:
    friend class TouchController;

    virtual void Update() { touchChecker.UpdateInput(); }
    virtual void OnStart() { enable = true; }
    virtual void OnStop() { enable = false; }
    virtual void Success();
    void Clear() { OnSuccess = OnFailed = nullptr; }

    TouchAndMouseInput touchChecker;
    bool enable = false;

private:
    bool successOnce = false;
};

/// A swipe in one direction. A finger that strays or dawdles has to land anew.
class Touch4Direction final : public TouchInputBase {
public:
    Touch4Direction();

    TouchDirection touchDirection{};
    bool autoReset = false;     // it goes on after a success
    bool needRealease = false;  // it succeeds only when the finger lifts
    float startMaxIdleTime = 1; // seconds in which the finger may be slow
    float minDistance = 0.5f;   // centimetres
    float minVelocity = 3;      // centimetres per second

    void ReStart();
    float StartTime() const { return startTime; }
    base::Vec2 TargetDirction() const;

private:
    void OnStart() override;
    void Success() override;
    void OnMoveStart(base::Vec2 pos);
    void OnMove(base::Vec2 pos, base::Vec2 delta);
    void OnMoveEnd(base::Vec2 pos);
    float Centimetres(base::Vec2 pos) const;
    void TrySucceed(base::Vec2 pos);

    base::Vec2 startPos;
    float startTime = 0;
    bool isSwiping = false;
};

/// Succeeds whenever a finger lifts, and fails whenever none has for a while.
class TouchOnceTap final : public TouchInputBase {
public:
    TouchOnceTap();

    float maxDelay = 0.5f; // seconds of game time

private:
    void Update() override;
    void OnRelease(base::Vec2 pos);

    float lastTime = 0;
};

/// Succeeds after enough quick taps, and fails when they then stop.
class TouchContinuesTap final : public TouchInputBase {
public:
    TouchContinuesTap();

    float maxTime = 0; // real seconds between two taps
    float minStartCount = 0;
    bool successReset = false; // it counts anew after each success, and so never fails

    void ReStart();

private:
    void OnStart() override;
    void Update() override;
    void OnTap(base::Vec2 pos);

    float lastTapTime = 0;
    int tapCount = 0;
    bool success = false;
};

// Gestures that nothing ever completes.
class TouchDoubleSwipe final : public TouchInputBase {};
class TouchTap final : public TouchInputBase {};

/// Runs the gesture checks in each frame, and keeps each until it is stopped. Callbacks may start and stop any of them.
class TouchController : public Common::Singleton<TouchController>, public base::Tracked {
public:
    using Check = std::shared_ptr<TouchInputBase>;

    TouchController();

    /// One that runs already starts afresh.
    Check StartCheck(CallBack onSuccess, CallBack onFailed, Check touch);
    /// Ends the check, which forgets its callbacks.
    void StopCheck(const Check& touchCheck);

    std::shared_ptr<Touch4Direction> StartSwipCheck(CallBack onSuccess, TouchDirection direction);
    std::shared_ptr<TouchOnceTap> StartTapOnceCheck(CallBack onSuccess, CallBack onFail = {}, float deltaTime = 0.5f);

private:
    void Update();

    std::vector<Check> checkInstance;
};
