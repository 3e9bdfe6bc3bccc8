#pragma once

#include "base/Tracked.h"
#include "engine/core/Time.h"

namespace engine {
class Node;
}

/// Something whose time runs at a pace of its own.
class ILocalTime {
public:
    virtual ~ILocalTime() = default;
    virtual float TimeScale() const = 0;
    virtual void SetLocalTimeScale(float scale) = 0;
};

/// Does one thing over time and says when it is done. It never runs by itself: its owner calls Reset to start a run,
/// and Update once per frame until it has finished.
class TimeActionBase : public base::Tracked, public ILocalTime {
public:
    float TimeScale() const override { return localtimeScale; }
    float LocalTimeScale() const { return localtimeScale; }
    /// Kinds with inner actions pass it on.
    void SetLocalTimeScale(float scale) override { localtimeScale = scale; }

    virtual bool IsFinished() const { return isFinished; }
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void FixedUpdate() {}
    /// Switched on, and with all that its kind needs to work.
    virtual bool IsEffective() const { return enable; }
    /// Leaves the switch and the time scale as they are.
    virtual void Reset() {
        isStarted = isFinished = false;
        progress = duration = 0;
    }
    virtual void Pause(bool /*pause*/) {}

    bool Enable() const { return enable; }
    void SetEnable(bool on) { enable = on; }
    // Each kind says what these two count.
    float Progress() const { return progress; }
    float Duration() const { return duration; }

    /// The only one of the clocks that the local scale acts on.
    float DeltaTime() const { return localtimeScale * engine::Time::Delta(); }
    static float Time() { return engine::Time::Now(); }
    static float FixedTime() { return engine::Time::FixedNow(); }
    static float FixedDeltaTime() { return engine::Time::FixedDelta(); }

protected:
    float localtimeScale = 1;
    bool enable = true;
    bool isStarted = false; // the kind's work at the start of a run is done
    bool isFinished = false;
    float progress = 0;
    float duration = 0;
};

/// A timed action that drives one node.
class TransActionBase : public TimeActionBase {
public:
    bool IsEffective() const override { return enable && trans; }

    base::Ref<engine::Node> trans;
};
