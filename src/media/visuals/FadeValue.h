#pragma once

#include "base/Delegate.h"
#include "engine/core/Easing.h"

enum class FADE_STATE { NONE = 0, FADE_IN = 1, FADE_OUT = 2, FADE_OUT_IN = 3 };

/// Moves a number to a target along a curve. Its owner calls Update in each frame and reads `currentValue`.
class FadeValue {
public:
    // A start replaces what ran. Times are seconds of the fader's clock.
    void FadeIn(float start, float target, float time);
    void FadeOut(float start, float target, float time);
    void FadeOutIn(float start, float outValue, float inValue, float outTime, float inTime);

    void Update();
    /// Ends the running stage at its target.
    void FinishFade();
    /// Leaves the value where it is, and drops the callbacks.
    void Stop();
    bool IsFading() const { return state != FADE_STATE::NONE; }
    FADE_STATE State() const { return state; }

    /// The time in between doesn't count. The owner leaves out Update meanwhile.
    void SetPause(bool on);
    bool Pause() const { return pause; }
    /// The clock becomes a counter, which each Update moves by this step.
    void SetSmoothTime(float time);
    void SetEasingInType(engine::EaseType type) { easingIn = type; }
    void SetEasingOutType(engine::EaseType type) { easingOut = type; }

    /// Between two ends in any order.
    static float ClampValue(float v, float a, float b);

    float currentValue = 0;
    bool useRealTime = false; // else game time
    /// The end of a fade-out, and of a fade-in. A fade that they start ends with the one that called them.
    base::Delegate<void()> OnReachMin, OnReachMax;

private:
    float GetTime() const;
    void Start(FADE_STATE stage, float start);

    FADE_STATE state = FADE_STATE::NONE;
    float startFadeValue = 0, fadeInValue = 0, fadeOutValue = 0;
    float fadeInTime = 0, fadeOutTime = 0;
    float startTime = 0, lastPauseTime = 0;
    float smoothTime = 0, smoothTimeCount = 0;
    bool useSmoothTime = false, pause = false;
    engine::EaseType easingIn = engine::EaseType::linear, easingOut = engine::EaseType::linear;
};
