/*
 * Calls back by game time or real time. Active starts a timer, lets Step set its first date and
 * hands it to the manager, whose beat compares the clock with that date; once it is reached, Step
 * moves the date on and Run does the calling. State decides what has effect: a start needs a
 * stopped timer, Pause a running one and Continue a pausing one.
 */
#include "common/time/Timer.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "common/time/TimerManager.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cmath>

namespace Utils {

namespace {

// Starting has to wait until a shared_ptr owns the timer, since Active calls shared_from_this; a
// constructor couldn't do it.
template<class T>
std::shared_ptr<T> Started(std::shared_ptr<T> timer, bool autoRun) {
    if (autoRun) timer->Active();
    return timer;
}

} // namespace

void Timer::Active() {
    if (State != TimerState::None) return;
    State = TimerState::Running;
    fTimer = fStartTimer = GetNowTime();
    fPauseTime = fUsedPauseTime = 0;
    Step();
    TimerManager::Instance().__SetTimer(shared_from_this());
}

void Timer::Cleanup() { State = TimerState::None; }

void Timer::Pause() {
    if (State != TimerState::Running) return;
    fPauseTime = GetNowTime();
    State = TimerState::Pausing;
}

void Timer::Continue() {
    if (State != TimerState::Pausing) return;
    const float paused = GetNowTime() - fPauseTime;
    fUsedPauseTime += paused;
    // The next date moves by the length of the pause, so the rest of the wait stays the same: with
    // a date of 15, paused at 12 and continued at 20, it becomes 23, again 3 seconds away.
    fTimer += paused;
    fPauseTime = 0;
    State = TimerState::Running;
}

float Timer::GetNowTime() const { return mRealTime ? engine::Time::UnscaledNow() : engine::Time::Now(); }

int Timer::CompareTo(const Timer& other) const { return (fTimer > other.fTimer) - (fTimer < other.fTimer); }

std::string Timer::ToString() const { return base::Format("{0:#.##}/{1:#.##}", fStartTimer, fTimer); }

void Timer::__HeartBeat() {
    if (GetNowTime() < fTimer) return;
    // Step comes before Run, so that the callback finds the next date already set and a start from
    // within it isn't moved on once more.
    Step();
    Run();
}

std::shared_ptr<DelayTimer> DelayTimer::Create(float delay, OnTimer onTimer, bool autoRun, base::Variant obj,
                                               bool bRealTime) {
    return Started(std::shared_ptr<DelayTimer>(new DelayTimer(delay, std::move(onTimer), std::move(obj), bRealTime)),
                   autoRun);
}

void DelayTimer::Run() {
    // Stopped first, because Active does nothing on a timer that isn't.
    Cleanup();
    onTimer(*this);
}

std::shared_ptr<IntervalTimer> IntervalTimer::Create(float delay, OnTimer onTimer, bool autoRun, base::Variant obj,
                                                     bool bRealTime) {
    return Started(
        std::shared_ptr<IntervalTimer>(new IntervalTimer(delay, std::move(onTimer), std::move(obj), bRealTime)),
        autoRun);
}

std::shared_ptr<UpdateTimer> UpdateTimer::Create(OnTimer onTimer, bool autoRun, base::Variant obj, bool bRealTime) {
    return Started(std::shared_ptr<UpdateTimer>(new UpdateTimer(-1, std::move(onTimer), std::move(obj), bRealTime)),
                   autoRun);
}

float UpdateTimer::GetInterval() const { return engine::Time::Delta(); }

std::shared_ptr<IntervalSafeTimer> IntervalSafeTimer::Create(float interval, float life, bool callImmediately,
                                                             OnTimer onTimer, bool bRealTime) {
    std::shared_ptr<IntervalSafeTimer> timer(new IntervalSafeTimer(interval, std::move(onTimer), {}, bRealTime));
    timer->lifeTime = life;
    timer->immediatelyCall = callImmediately;
    return timer;
}

void IntervalSafeTimer::SetTime(float interval, float life) {
    fInterval = interval;
    lifeTime = life;
}

void IntervalSafeTimer::SetTimeByCount(float interval, int count) {
    immediatelyCall = true;
    // A count of 3 at an interval of 2 gives a life of 4, with calls at 0, 2 and 4.
    SetTime(interval, static_cast<float>(count - 1) * interval);
}

void IntervalSafeTimer::Step() {
    fTimer += fInterval;
    // In the call from Active the clock still stands at the start time, which tells a start from a
    // later beat.
    if (GetNowTime() != fStartTimer) return;
    if (immediatelyCall) onTimer(*this);
    callCount = 0; // the call at the start doesn't count
}

void IntervalSafeTimer::Run() {
    // Its date has come, also where the difference of the two times is rounded down.
    float elapsed = Elapse() + 4 * std::numeric_limits<float>::epsilon() * GetNowTime();
    if (lifeTime > 0) elapsed = std::clamp(elapsed, 0.0f, lifeTime);
    // Without an interval there is nothing to catch up with.
    // A life of whole intervals may come to a hair less in single precision.
    const float slack = lifeTime > 0 && elapsed >= lifeTime ? 1 + 4 * std::numeric_limits<float>::epsilon() : 1;
    // Counts from the whole elapsed time, not from the beats. With an interval of 0.5, 1.7 seconds
    // elapsed and one call made, floor gives 3, so 2 are due; the following beats find none until
    // 2.0.
    const int due = fInterval > 0 ? base::ToInt32(std::floor(elapsed / fInterval * slack)) - callCount : 0;
    for (int i = 0; i < due; ++i) {
        onTimer(*this);
        ++callCount;
    }
    // Checked at beats only: a life of 2.5 with an interval of 1 ends at the beat for 3, after two
    // counted calls.
    if (lifeTime <= 0 || elapsed < lifeTime) return;
    Cleanup();
    OnLifeEnd(*this);
}

void TimerCollection::CleanAllTimer() {
    for (const auto& timer : createdTimer) timer->Cleanup();
    createdTimer.clear();
}

void TimerCollection::Pause(bool pause) {
    for (const auto& timer : createdTimer) pause ? timer->Pause() : timer->Continue();
}

} // namespace Utils
