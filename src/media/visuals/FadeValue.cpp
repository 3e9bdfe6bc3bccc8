/*
 * Works out a fading number from the time since its start. The fade calls store target and
 * duration and go through Start; each Update then sets currentValue, and FinishFade closes the
 * stage and calls the listener. All times come from GetTime, so the clock should be chosen before
 * a fade starts.
 */
#include "media/visuals/FadeValue.h"

#include "engine/core/Time.h"

#include <algorithm>

// Real time goes before the counter, which is why SetSmoothTime switches it off.
float FadeValue::GetTime() const {
    return useRealTime ? engine::Time::Real() : useSmoothTime ? smoothTimeCount : engine::Time::Now();
}

// std::clamp needs its lower bound first, but a fade-out starts above its target, so the ends are
// sorted.
float FadeValue::ClampValue(float v, float a, float b) { return std::clamp(v, std::min(a, b), std::max(a, b)); }

void FadeValue::Start(FADE_STATE stage, float start) {
    state = stage;
    startFadeValue = currentValue = start;
    // The counter goes back to 0 before GetTime is read, as it may be the clock itself.
    smoothTimeCount = 0;
    startTime = lastPauseTime = GetTime();
}

void FadeValue::FadeIn(float start, float target, float time) {
    fadeInValue = target;
    fadeInTime = time;
    Start(FADE_STATE::FADE_IN, start);
}

void FadeValue::FadeOut(float start, float target, float time) {
    fadeOutValue = target;
    fadeOutTime = time;
    Start(FADE_STATE::FADE_OUT, start);
}

void FadeValue::FadeOutIn(float start, float outValue, float inValue, float outTime, float inTime) {
    FadeOut(start, outValue, outTime);
    fadeInValue = inValue;
    fadeInTime = inTime;
    // Overwrites the FADE_OUT that FadeOut has just set; FinishFade then knows that a fade-in
    // follows.
    state = FADE_STATE::FADE_OUT_IN;
}

void FadeValue::Update() {
    if (!IsFading()) return;
    if (useSmoothTime) smoothTimeCount += smoothTime;
    const bool isIn = state == FADE_STATE::FADE_IN;
    const float duration = isIn ? fadeInTime : fadeOutTime, target = isIn ? fadeInValue : fadeOutValue;
    // A duration of 0 or less finishes at the first Update. Going from 0.4 to 0 in 2 seconds,
    // progress after 0.5 seconds is 0.25 and the linear value 0.3.
    const float progress = duration <= 0 ? 1 : (GetTime() - startTime) / duration;
    if (progress >= 1) return FinishFade();
    currentValue =
        ClampValue(Ease(isIn ? easingIn : easingOut, startFadeValue, target, progress), startFadeValue, target);
}

void FadeValue::FinishFade() {
    if (!IsFading()) return;
    if (state == FADE_STATE::FADE_OUT_IN) {
        // The second stage starts before the listener is called, so a Stop in the listener ends
        // that stage too.
        FadeIn(fadeOutValue, fadeInValue, fadeInTime);
        return OnReachMin();
    }
    const bool isIn = state == FADE_STATE::FADE_IN;
    currentValue = isIn ? fadeInValue : fadeOutValue;
    (isIn ? OnReachMax : OnReachMin)();
    state = FADE_STATE::NONE;
}

void FadeValue::Stop() {
    OnReachMin = OnReachMax = nullptr;
    state = FADE_STATE::NONE;
    pause = false;
}

// On going on, the start moves by the length of the pause: started at 8 and paused from 10 to 13,
// it becomes 11, and 2 seconds still count as elapsed. A repeated call changes nothing.
void FadeValue::SetPause(bool on) {
    if (std::exchange(pause, on) == on) return;
    if (on)
        lastPauseTime = GetTime();
    else
        startTime += GetTime() - lastPauseTime;
}

void FadeValue::SetSmoothTime(float time) {
    useSmoothTime = true;
    useRealTime = false;
    smoothTime = time;
}
