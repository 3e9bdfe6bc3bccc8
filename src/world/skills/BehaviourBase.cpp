/*
 * Leads a behaviour through its hooks: Active at the start, OnUpdate while it is enabled, then
 * OnFinish or OnBreak, and OnDestroy a single time.
 */
#include "world/skills/BehaviourBase.h"

#include "world/roles/Role.h"

void BehaviourBase::Init(Role& role) { _role = &role; }

void BehaviourBase::Start() {
    enable = true;
    isFinished = false;
    Active();
}

void BehaviourBase::Update() {
    if (isFinished || !enable) return;
    OnUpdate();
    // OnUpdate may have broken it off, and OnFinish must not follow OnBreak.
    if (enable && Finished()) OnFinish();
}

void BehaviourBase::Break() {
    if (!IsRunning()) return;
    enable = false;
    OnBreak();
}

void BehaviourBase::Destroy() {
    enable = false;
    if (!std::exchange(released, true)) OnDestroy();
}

float BehaviourBase::DeltaTime() const { return engine::Time::Delta() * localtimeScale; }
float BehaviourBase::Time() { return engine::Time::Now(); }
