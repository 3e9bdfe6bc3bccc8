/*
 * Calls the events whose time the clock has reached, and only then moves its own clock on, so an
 * event at 0 is called in the first update.
 */
#include "world/motion/TimeLineEvent.h"

#include <limits>

void TimeLineEvent::AddEvent(CallBack call, float time) {
    if (Length <= 0) Length = std::numeric_limits<float>::max();
    events.push_back({time, std::move(call)});
}

void TimeLineEvent::SetValue(float time, std::span<const CallBack> call, std::span<const float> eventTime) {
    Destroy();
    Length = time;
    for (std::size_t i = 0; i < call.size(); ++i) AddEvent(call[i], base::At(eventTime, i));
}

void TimeLineEvent::ClearEvent() {
    events.clear();
    ++run_;
}

void TimeLineEvent::Destroy() {
    ClearEvent();
    Length = timeCount = 0;
}

void TimeLineEvent::Reset() {
    TimeActionBase::Reset();
    timeCount = 0;
    for (Event& event : events) event.done = false;
    ++run_;
}

void TimeLineEvent::Update() {
    if (isFinished) return;
    const unsigned run = run_;
    // By index and with a copy of the callback, since a call may add events and so move the
    // storage of the vector. A changed run_ tells that the call has reset or cleared the events.
    for (std::size_t i = 0; i < events.size(); ++i) {
        if (events[i].done || timeCount < events[i].time) continue;
        events[i].done = true;
        const CallBack call = events[i].call;
        call();
        if (run != run_) return;
    }
    if (!autoTime || Length <= 0) return;
    timeCount += DeltaTime();
    isFinished = timeCount >= Length;
}
