#pragma once

#include "resources/tables/LocalMapConfig.h"
#include "world/actions/Actor.h"

/// Something that happens at a time of a clip, where 0 is its start and 1 its end. It happens once, however often the
/// clip loops.
class TimeLineAction {
public:
    virtual ~TimeLineAction() = default;
    virtual std::unique_ptr<TimeLineAction> Clone() const = 0;
    /// What it does, in the words of the designers.
    virtual std::string ToString() const = 0;

    void SetActor(const Com::GameAction::Actor& actor) { _actor = &actor; }
    virtual void Trick(float /*time*/) {}
    virtual void Reset() {}
    /// The timeline is being ended.
    virtual void End() {}

    bool endDestroy = true; // it hears of that

    template<class V>
    void Fields(V& v) {
        v("endDestroy", endDestroy);
    }

protected:
    /// Null once the timeline has gone back to its pool.
    Role* ActingRole() const { return _actor->role.Get(); }

    const Com::GameAction::Actor* _actor = nullptr;
};

class TimePointAction : public TimeLineAction {
public:
    void Trick(float time) override {
        if (time >= startTime && !std::exchange(isStarted, true)) OnStart();
    }
    void Reset() override { isStarted = false; }
    std::string ToString() const override;

    float startTime = 0;

    template<class V>
    void Fields(V& v) {
        TimeLineAction::Fields(v);
        v("startTime", startTime);
    }

protected:
    virtual void OnStart() {}
    virtual std::string Describe() const = 0;

private:
    bool isStarted = false;
};

/// One that ends, too: once, at its time or with the timeline, which may go before it has begun.
class TimeStartEndAction : public TimePointAction {
public:
    void Trick(float time) override {
        TimePointAction::Trick(time);
        if (time >= endTime && endTime > startTime) End();
    }
    void End() override {
        if (!std::exchange(isEnded, true)) OnEnd();
    }
    void Reset() override {
        TimePointAction::Reset();
        isEnded = false;
    }
    std::string ToString() const override;

    float endTime = 0; // counts when it lies after the start

    template<class V>
    void Fields(V& v) {
        TimePointAction::Fields(v);
        v("endTime", endTime);
    }

protected:
    /// Of what it has begun itself, if anything.
    virtual void OnEnd() {}

private:
    bool isEnded = false;
};

struct TimeLineActionData {
    int id = 0;
    std::string des;
    std::vector<base::Shared<TimeLineAction>> actions; // these never run

    std::vector<std::unique_ptr<TimeLineAction>> CloneAction() const;

    template<class V>
    void Fields(V& v) {
        v("id", id);
        v("des", des);
        v("actions", actions);
    }
};

class TimeLineActionConfig : public LocalMapConfig<TimeLineActionConfig, TimeLineActionData> {
public:
    static std::string GetPath();
};

void RegisterTimeLines();
