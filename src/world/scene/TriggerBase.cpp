/*
 * Decides when a placed trigger fires and how often. Adding it registers it with TriggerManager;
 * then its first frame, a body that enters, a script's call or the loaded map leads to Activate,
 * which calls OnTrigger of the derived class while IsEnableSpawn holds. The count rises only in
 * CountFiring, so a derived class has to call that for SpawnCount to take effect.
 */
#include "world/scene/TriggerBase.h"

#include "base/Random.h"
#include "common/time/Timer.h"
#include "engine/core/Invoke.h"
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "world/scene/TriggerManager.h"

PointsAncher PointsAncher::Of(const engine::Node& node) {
    PointsAncher points;
    // Both lists follow the order of the children, so one index gives the position and angles of
    // the same child.
    for (const engine::Node* child : node.Children()) {
        points.positions.push_back(child->Position());
        points.angles.push_back(child->EulerAngles());
    }
    return points;
}

void TriggerBase::OnAdded() {
    CheckBoxCollider();
    TriggerManager::Instance().RegTiggerMessage(*this);
    if (std::ranges::count(EnableTag, "MAIN_PLAYER") == 0) EnableTag.push_back("MAIN_PLAYER");
    GetNode()->SetLayer(static_cast<int>(engine::Layer::Trigger));
}

void TriggerBase::CheckBoxCollider() {
    if (boxCollider || checkType != CheckType::TriggerEnter) return;
    boxCollider = GetNode()->GetOrAdd<engine::BoxCollider>();
    boxCollider->SetTrigger(true);
}

bool TriggerBase::RanTrueFalse() { return base::Random::Range(0, 2) == 1; }

void TriggerBase::OnFirstFrame() {
    if (checkType == CheckType::RunInStart) Activate();
}

void TriggerBase::OnTriggerEnter(engine::Collider& other) {
    if (!EnableTag.empty() && std::ranges::count(EnableTag, other.GetNode()->Tag()) == 0) return;
    // The visitor is noted before IsUse is looked at, so visitors_ also knows bodies that came
    // while the trigger was off.
    const bool hasCome = visitors_.Enter(other);
    if (hasCome && IsUse && checkType == CheckType::TriggerEnter) OnTriggerMessageEnter(other);
}

void TriggerBase::OnScriptTrigger() {
    if (checkType == CheckType::ScriptTrigger) Activate();
}

void TriggerBase::OnDestory() {
    TriggerId = -1;
    TriggerManager::Instance().UnRegTiggerMessage(*this);
    // Comes last, since the node takes this component with it.
    engine::DestroyNow(GetNode());
}

bool TriggerBase::CountFiring() {
    // With a SpawnCount of 2, the first two calls return true and bring nNowSpawn to 1 and 2; the
    // third returns false and cancels the pending calls.
    const bool mayFire = IsEnableSpawn();
    mayFire ? void(++nNowSpawn) : engine::CancelInvoke(*this);
    return mayFire;
}

void TriggerBase::Repeat(const char* operation, float firstDelay) {
    if (!engine::IsInvoking(*this, operation)) engine::InvokeRepeating(*this, operation, firstDelay, IntervalTime);
}

void TriggerBase::After(float seconds, base::Delegate<void()> call) {
    Utils::DelayTimer::Create(seconds, Utils::Timer::OnTimer::Guarded(this, [call](Utils::Timer&) { call(); }));
}
