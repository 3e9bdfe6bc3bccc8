/*
 * Keeps the list of registered triggers and passes calls on to them. Triggers enter and leave it
 * themselves, from OnAdded and OnDestory; the event "Trigger" reaches them through OnTrigger, by
 * id. Nearly all calls to triggers go through ForEach, which allows the list to change meanwhile.
 * DoMapLoaded and ClearAllTrigger mark the beginning and end of a map and share the timer behind
 * StartTrigger.
 */
#include "world/scene/TriggerManager.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/objects/CleanupFunc.h"
#include "common/text/Guid.h"
#include "common/time/Timer.h"
#include "engine/device/Application.h"
#include "logic/support/Debug.h"
#include "world/scene/EventArguments.h"

using ClientLogic::Debug;

TriggerManager::TriggerManager() { Man::Event().Register(EventDefine::Trigger, {this, &TriggerManager::OnTrigger}); }

template<class F>
void TriggerManager::ForEach(F&& call) const {
    // Runs over a copy, because a call may add to or erase from _triggers, which would invalidate
    // the iterators. Triggers added meanwhile wait for the next round, and those destroyed
    // meanwhile are skipped by the null test.
    for (const auto& trigger : std::vector(_triggers))
        if (trigger) base::Guard("trigger", [&] { call(*trigger); });
}

void TriggerManager::RegTiggerMessage(TriggerBase& trigger) {
    if (trigger.TriggerId == 0 && !_triggers.empty()) trigger.TriggerId = base::StringHash(Utility::NewGuid());
    const auto repeated = [&] {
        return "注册的触发器重复:" + trigger.Name() + " 重复触发器ID：" + std::to_string(trigger.TriggerId);
    };
    if (std::ranges::count(_triggers, &trigger, &base::Ref<TriggerBase>::Get) > 0) return Debug::LogWarning(repeated());
    // Only the editor refuses a second trigger with the same id. Elsewhere both are kept:
    // DoScriptTrigger then reaches both, GetTrigger the first.
    if (engine::Application::Get().isEditor && GetTrigger(trigger.TriggerId)) return Debug::LogError(repeated());
    _triggers.push_back(&trigger);
}

void TriggerManager::UnRegTiggerMessage(const TriggerBase& trigger) {
    // Also sweeps out references whose trigger is already gone.
    std::erase_if(_triggers, [&](const auto& present) { return !present || present == &trigger; });
}

TriggerBase* TriggerManager::GetTrigger(int triggerId) const {
    const auto found = std::ranges::find_if(
        _triggers, [&](const auto& trigger) { return trigger && trigger->TriggerId == triggerId; });
    return found == _triggers.end() ? nullptr : found->Get();
}

void TriggerManager::DoScriptTrigger(int triggerId) {
    ForEach([&](TriggerBase& trigger) {
        if (trigger.TriggerId == triggerId) trigger.OnScriptTrigger();
    });
}

void TriggerManager::EnableTrigger(int triggerId, bool enable) {
    ForEach([&](TriggerBase& trigger) {
        if (trigger.TriggerId == triggerId) trigger.IsUse = enable;
    });
}

void TriggerManager::EnableTrigger(const std::type_info& triggerType, bool enable) {
    ForEach([&](TriggerBase& trigger) {
        if (typeid(trigger) == triggerType) trigger.IsUse = enable;
    });
}

void TriggerManager::EnableAllTirgger(bool enable) {
    ForEach([&](TriggerBase& trigger) { trigger.IsUse = enable; });
}

void TriggerManager::DoMapLoaded() {
    constexpr float SettlingTime = 3;
    isStarted_ = false;
    ForEach([](TriggerBase& trigger) {
        if (trigger.checkType == TriggerBase::CheckType::RunInMapLoaded) trigger.OnMapLoaded();
    });
    // The earlier timer has to go first: with calls at seconds 0 and 2, it would otherwise set
    // isStarted_ at 3 instead of 5.
    CleanupFunc::Cleanup(delay);
    delay = Utils::DelayTimer::Create(
        SettlingTime, Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) { isStarted_ = true; }));
}

void TriggerManager::ClearAllTrigger() {
    isStarted_ = false;
    CleanupFunc::Cleanup(delay);
    // Each OnDestory unregisters its trigger, and so shortens _triggers during the loop.
    ForEach([](TriggerBase& trigger) { trigger.OnDestory(); });
    _triggers.clear();
}

void TriggerManager::OnTrigger(EventDefine /*id*/, const base::VariantList& param) {
    if (param.empty() || param.size() > 2) return Debug::LogWarning("消息长度不对：", param.size());
    // The id is read from its printed form, so a number and its text both work; what can't be
    // parsed counts as id 0.
    const int id = base::ParseInt32(param[0].Print()).value_or(0);
    if (param.size() == 1) return DoScriptTrigger(id);
    // A second argument other than 0 or 1 changes nothing: (12,0) switches trigger 12 off, (12,5)
    // is ignored.
    if (const std::optional<int> use = IntArgument(param, 1); use == 0 || use == 1) EnableTrigger(id, use == 1);
}
