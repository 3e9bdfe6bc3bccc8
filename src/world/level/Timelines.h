#pragma once

#include "world/level/CheckpointBase.h"
#include "world/level/LevelRunner.h"

/// Text events at a time after the start of a timeline.
struct TimelineFrameConfigItem {
    float timePoint = 0;
    std::vector<std::string> messages;
    /// Zero for all of them. Else the whole part of a number between its two says how many are drawn, perhaps one
    /// twice.
    Float2 randomCount;

    void Send() const;

    template<class V>
    void Fields(V& v) {
        v("timePoint", timePoint);
        v("messages", messages, base::StoredArray());
        v("randomCount", randomCount);
    }
};

struct TimelineConfigItem {
    std::string name;
    std::vector<TimelineFrameConfigItem> frames;

    template<class V>
    void Fields(V& v) {
        v("name", name);
        v("frames", frames, base::StoredArray());
    }
};

struct TimelineRecycleConfigItem {
    std::string name;
    float totalTime = 0; // of a round; later frames never come
    std::vector<TimelineFrameConfigItem> frames;

    template<class V>
    void Fields(V& v) {
        v("name", name);
        v("totalTime", totalTime);
        v("frames", frames, base::StoredArray());
    }
};

/// One pass for each start. Spent after `Cleanup`.
class TimelineConfigItemFunc final : public LevelRunner {
public:
    explicit TimelineConfigItemFunc(const TimelineConfigItem& data) : frames(data.frames) {}

    void Active() override;
    void Cleanup() override { StopTimers(), frames.clear(); }

private:
    std::vector<TimelineFrameConfigItem> frames;
};

/// Round after round, until `Cleanup`; it may be started again.
class TimelineRecycleConfigItemFunc final : public LevelRunner {
public:
    explicit TimelineRecycleConfigItemFunc(const TimelineRecycleConfigItem& data) : Data(data) {}

    void Active() override;
    void Cleanup() override { StopTimers(); }

private:
    TimelineRecycleConfigItem Data;
};

template<class Item>
struct TimelineRow final : CheckpointConfigItem {
    Item timeline;

    template<class V>
    void Fields(V& v) {
        CheckpointConfigItem::Fields(v);
        v("timeline", timeline);
    }
};
using CheckpointTimelineConfigItem = TimelineRow<TimelineConfigItem>;
using CheckpointTimelineRecycleConfigItem = TimelineRow<TimelineRecycleConfigItem>;

/// A checkpoint that is nothing but a timeline. Once it was stopped it doesn't start again.
template<class Row, class Runner>
class TimelineCheckpoint final : public CheckpointOf<Row> {
public:
    void Init() override { timeline = std::make_unique<Runner>(this->Data->timeline); }
    void Active() { CleanupFunc::Active(timeline); }
    void Disactive() { CleanupFunc::Cleanup(timeline); }
    void Cleanup() override { Disactive(); }

private:
    std::unique_ptr<Runner> timeline;
};
using CheckpointTimeline = TimelineCheckpoint<CheckpointTimelineConfigItem, TimelineConfigItemFunc>;
using CheckpointTimelineRecycle =
    TimelineCheckpoint<CheckpointTimelineRecycleConfigItem, TimelineRecycleConfigItemFunc>;
