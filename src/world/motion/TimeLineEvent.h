#pragma once

#include "common/objects/CallBack.h"
#include "common/time/TimeActionBase.h"

#include <span>

/// Callbacks at points in time, each called once per run, in the order in which they were added. The clock is its own
/// or its owner's. A callback may add events, and may reset or clear the timeline, which ends that update.
class TimeLineEvent final : public TimeActionBase {
public:
    float Length = 0; // by its own clock it finishes then; with the first event, 0 becomes endless
    bool autoTime = true;

    void AddEvent(CallBack call, float time);
    /// In place of all that it had; a time for each call.
    void SetValue(float time, std::span<const CallBack> call, std::span<const float> eventTime);
    int EventCount() const { return static_cast<int>(events.size()); }
    void ClearEvent();
    /// The length and the clock, too.
    void Destroy();
    void SetTimeProgress(float time) { timeCount = time; }

    void Reset() override;
    void Update() override;

private:
    struct Event {
        float time;
        CallBack call;
        bool done = false;
    };
    std::vector<Event> events;
    float timeCount = 0;
    unsigned run_ = 0; // counts resets and clearings
};
