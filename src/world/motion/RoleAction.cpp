#include "world/motion/RoleAction.h"

void RoleAction::Active() {
    enable = true;
    OnActive();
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

void RoleActionKeepTime::Update() {
    duration += DeltaTime();
    if (lifeTime > 0 && duration >= lifeTime) isFinished = true;
}
