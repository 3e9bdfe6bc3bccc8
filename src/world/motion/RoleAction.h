#pragma once

#include "base/Math.h"
#include "world/motion/TimeLineEvent.h"

class Role;

/// Something that a role does over time. The role keeps one of each class (Role::GetAction), so a run goes:
/// ClearTempData, set what it needs, Active; Update in each frame, and UpdateTimeEvent where there are events;
/// DeActive.
class RoleAction : public TimeActionBase {
public:
    RoleAction() { timeEvent.autoTime = timeEventRealTime.autoTime = false; }

    CallBack OnActive, OnDeactive;
    CallBack OnFinish; // for the owner to call

    /// Again with each new body.
    virtual void Init(Role& role) { _role = &role; }
    virtual void Active();
    virtual void DeActive();
    virtual void Clear() { _role = nullptr; }
    /// Forgets callbacks and events, and what else its kind says.
    virtual void ClearTempData();
    void Reset() override;

    void AddEventUseProgress(float time, CallBack call) { timeEvent.AddEvent(std::move(call), time); }
    /// By its duration.
    void AddEventUseRealTime(float time, CallBack call) { timeEventRealTime.AddEvent(std::move(call), time); }
    void UpdateTimeEvent();

    /// The back-swing is reached: the role may act again.
    bool IsBack() const { return isBack; }
    /// The next input may be queued.
    bool IsWait() const { return isWait; }

protected:
    /// The step of this frame over the ground to a point. The progress becomes its share of the way that was left.
    base::Vec3 StepTowards(base::Vec3 point, float speed);

    Role* _role = nullptr;
    bool isBack = false, isWait = false;

private:
    TimeLineEvent timeEvent, timeEventRealTime;
};

/// Waits; its duration counts the seconds.
class RoleActionKeepTime final : public RoleAction {
public:
    /// 0 or less never ends.
    void SetLife(float time) { lifeTime = time; }
    void Update() override;

private:
    float lifeTime = 0;
};
