#pragma once

#include "base/Delegate.h"
#include "base/Variant.h"
#include "common/objects/ICleanup.h"

#include <memory>
#include <string>
#include <vector>

namespace Utils {

enum class TimerState { None = 0, Running = 1, Pausing = 2 };

/// Calls back after some time, in game time or real time. The manager beats it once per frame and holds it while it
/// runs, so whoever doesn't need it again may let it go. Bind its callback with ThisLife: it then ends with its owner.
class Timer : public ICleanup, public std::enable_shared_from_this<Timer> {
public:
    /// Gets the timer that fires.
    using OnTimer = base::Delegate<void(Timer& sender)>;

    void Active() final;
    void Cleanup() final;
    void Disactive() { Cleanup(); }
    void Pause();
    void Continue();

    bool IsDead() const { return State == TimerState::None; }
    bool IsRunning() const { return State == TimerState::Running; }
    bool IsPause() const { return State == TimerState::Pausing; }
    /// Since the start, without the pauses that have ended.
    float Elapse() const { return GetNowTime() - fStartTimer - fUsedPauseTime; }
    /// The clock that this timer goes by.
    float GetNowTime() const;
    /// When it fires next.
    float GetCurTime() const { return fTimer; }
    float GetStartTime() const { return fStartTimer; }
    virtual float GetInterval() const { return fInterval; }

    // A running timer keeps its next date.
    void SetOnTimer(OnTimer callback) { onTimer = std::move(callback); }
    void SetInterval(float seconds) { fInterval = seconds; }
    void SetIsRealTime(bool realTime) { mRealTime = realTime; }

    /// By the next date; equal ones give 0.
    int CompareTo(const Timer& other) const;
    std::string ToString() const;

    /// For the manager, once per frame.
    void __HeartBeat();

    base::Variant obj; // the owner's

protected:
    Timer(float interval, OnTimer callback, base::Variant object, bool realTime)
        : obj(std::move(object)), fInterval(interval), onTimer(std::move(callback)), mRealTime(realTime) {}

    /// Sets the next date.
    virtual void Step() = 0;
    virtual void Run() = 0;

    TimerState State = TimerState::None;
    float fInterval;
    float fTimer = 0;
    float fStartTimer = 0;
    float fPauseTime = 0;
    float fUsedPauseTime = 0;
    OnTimer onTimer;
    bool mRealTime;

private:
    friend class TimerManager;
    bool isListed = false; // by the manager
};

/// Fires once. Its callback may start it again.
class DelayTimer final : public Timer {
public:
    static std::shared_ptr<DelayTimer> Create(float delay, OnTimer onTimer, bool autoRun = true, base::Variant obj = {},
                                              bool bRealTime = false);

private:
    using Timer::Timer;
    void Step() override { fTimer += fInterval; }
    void Run() override;
};

/// Fires at every interval since its start, once per frame at most.
class IntervalTimer final : public Timer {
public:
    static std::shared_ptr<IntervalTimer> Create(float delay, OnTimer onTimer, bool autoRun = true,
                                                 base::Variant obj = {}, bool bRealTime = false);

private:
    using Timer::Timer;
    void Step() override { fTimer += fInterval; }
    void Run() override { onTimer(*this); }
};

/// Fires in every frame.
class UpdateTimer final : public Timer {
public:
    static std::shared_ptr<UpdateTimer> Create(OnTimer onTimer, bool autoRun = true, base::Variant obj = {},
                                               bool bRealTime = false);
    /// The length of this frame.
    float GetInterval() const override;

private:
    using Timer::Timer;
    void Step() override { fTimer = 0; }
    void Run() override { onTimer(*this); }
};

/// Fires at every interval; after a long frame it catches up at once. It may end by itself.
class IntervalSafeTimer final : public Timer {
public:
    /// With a life of 0 or less it is endless.
    static std::shared_ptr<IntervalSafeTimer> Create(float interval, float life, bool callImmediately, OnTimer onTimer,
                                                     bool bRealTime = false);

    // For the next start.
    void SetTime(float interval, float life);
    /// `count` calls, the first one at the start. A count of 1 is endless.
    void SetTimeByCount(float interval, int count);

    OnTimer OnLifeEnd;

private:
    using Timer::Timer;
    void Step() override;
    void Run() override;

    float lifeTime = 0;
    int callCount = 0;
    bool immediatelyCall = false;
};

/// The timers of one owner, which it pauses and stops together. They stop with it.
class TimerCollection {
public:
    TimerCollection() = default;
    TimerCollection(const TimerCollection&) = delete;
    TimerCollection& operator=(const TimerCollection&) = delete;
    ~TimerCollection() { CleanAllTimer(); }

    /// A DelayTimer, IntervalTimer or IntervalSafeTimer in game time, not started.
    template<class T>
    std::shared_ptr<T> GetTimer(float time, Timer::OnTimer OnTimer) {
        std::shared_ptr<T> timer;
        if constexpr (std::is_same_v<T, IntervalSafeTimer>)
            timer = T::Create(time, 0, true, std::move(OnTimer));
        else
            timer = T::Create(time, std::move(OnTimer), false);
        createdTimer.push_back(timer);
        return timer;
    }
    /// Stopped ones included.
    int TimerCount() const { return static_cast<int>(createdTimer.size()); }
    void CleanAllTimer();
    void Pause(bool pause);

private:
    std::vector<std::shared_ptr<Timer>> createdTimer;
};

} // namespace Utils
