/*
 * Sends text events at set times after a start, once or in repeated rounds, by timers that point
 * into the runner's own frames.
 */
#include "world/level/Timelines.h"

#include "base/Numbers.h"
#include "base/Random.h"
#include "world/scene/EventArguments.h"

void TimelineFrameConfigItem::Send() const {
    if (randomCount == Float2()) return SendTextEvents(messages);
    const int choices = static_cast<int>(messages.size());
    // The cap also keeps an empty list from being drawn from.
    for (int left = std::min(base::ToInt32(base::Random::Range(randomCount._x, randomCount._y)), choices); left > 0;
         --left)
        SendTextEvent(base::At(messages, base::Random::Range(0, choices)));
}

void TimelineConfigItemFunc::Active() {
    for (const TimelineFrameConfigItem& frame : frames)
        After(frame.timePoint, {&frame, &TimelineFrameConfigItem::Send});
}

void TimelineRecycleConfigItemFunc::Active() {
    for (const TimelineFrameConfigItem& frame : Data.frames)
        After(frame.timePoint, {&frame, &TimelineFrameConfigItem::Send});
    // `Cleanup` comes first, so a frame at 12 in a round of 10 is stopped and can't fire in the
    // next round.
    After(Data.totalTime, [this] { Cleanup(), Active(); });
}
