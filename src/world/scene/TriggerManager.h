#pragma once

#include "base/Variant.h"
#include "common/objects/Singleton.h"
#include "world/scene/TriggerBase.h"

enum class EventDefine : int;
namespace Utils {
class DelayTimer;
}

/// The triggers of the present map. The event "Trigger(id)" fires those of an id, and "Trigger(id,0)" and
/// "Trigger(id,1)" switch them off and on.
class TriggerManager : public Common::Singleton<TriggerManager>, public base::Tracked {
public:
    TriggerManager();

    /// One without an id gets one by chance.
    void RegTiggerMessage(TriggerBase& trigger);
    void UnRegTiggerMessage(const TriggerBase& trigger);
    /// The first of that id, or null.
    TriggerBase* GetTrigger(int triggerId) const;

    void DoScriptTrigger(int triggerId);
    void EnableTrigger(int triggerId, bool enable);
    /// The triggers of exactly that class.
    void EnableTrigger(const std::type_info& triggerType, bool enable);
    template<class T>
    void EnableTiggerByType(bool enable) {
        EnableTrigger(typeid(T), enable);
    }
    void EnableAllTirgger(bool enable);

    void DoMapLoaded();
    /// Destroys them, with their nodes.
    void ClearAllTrigger();
    /// The map has stood for three seconds: changes of the camera are seen from now on, and so they take their time.
    bool StartTrigger() const { return isStarted_; }

private:
    void OnTrigger(EventDefine id, const base::VariantList& param);
    /// The calls may make and destroy triggers.
    template<class F>
    void ForEach(F&& call) const;

    bool isStarted_ = false;
    std::shared_ptr<Utils::DelayTimer> delay;
    std::vector<base::Ref<TriggerBase>> _triggers;
};
