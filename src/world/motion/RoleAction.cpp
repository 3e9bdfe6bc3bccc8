/*
 * Keeps the state of a role's timed action, whose two event timelines UpdateTimeEvent feeds from
 * progress and duration after the action has advanced them.
 */
#include "world/motion/RoleAction.h"

#include "world/motion/MoveFunction.h"
#include "world/roles/Role.h"

void RoleAction::Active() {
    enable = true;
    OnActive();
    // Comes after OnActive, so the flags and timelines start afresh whatever the callback did.
    Reset();
}

void RoleAction::DeActive() {
    enable = false;
    OnDeactive();
}

void RoleAction::ClearTempData() {
    OnActive = OnDeactive = OnFinish = nullptr;
    timeEvent.ClearEvent();
    timeEventRealTime.ClearEvent();
}

void RoleAction::Reset() {
    TimeActionBase::Reset();
    timeEvent.Reset();
    timeEventRealTime.Reset();
    isBack = isWait = false;
}

void RoleAction::UpdateTimeEvent() {
    timeEvent.SetTimeProgress(progress);
    timeEvent.Update();
    timeEventRealTime.SetTimeProgress(duration);
    timeEventRealTime.Update();
}

base::Vec3 RoleAction::StepTowards(base::Vec3 point, float speed) {
    const base::Vec3 rest = Horizontal(point - _role->Position());
    // Progress may pass 1 while the step ends at the point: 0.5 of travel with 0.25 left gives 2
    // and a step of 0.25.
    progress = rest == base::Vec3::Zero ? 1 : DeltaTime() * speed / rest.Length();
    return rest * std::min(progress, 1.0f);
}

void RoleActionKeepTime::Update() {
    duration += DeltaTime();
    if (lifeTime > 0 && duration >= lifeTime) isFinished = true;
}
