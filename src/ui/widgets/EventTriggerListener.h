#pragma once

#include "engine/canvas/Pointer.h"

/// Takes the five plain pointer events of its node, and leaves drags and the rest to the nodes above.
class ClickEventTrigger final : public engine::Component, public engine::PointerHandler {
public:
    engine::TriggerList triggers;

    static bool IsPlain(engine::PointerKind kind) {
        return static_cast<unsigned>(kind) <= static_cast<unsigned>(engine::PointerKind::Click);
    }
    bool Handles(engine::PointerKind kind) const override { return IsPlain(kind); }
    void OnPointer(engine::PointerKind kind, engine::PointerEventData& data) override { Execute(kind, data); }
    /// The newest entry first. One that fails is logged, and the older ones miss this event.
    void Execute(engine::PointerKind type, engine::PointerEventData& data);
};

/// Hooks handlers to the pointer events of a node, which gets the trigger that it needs for them.
struct EventTriggerListener {
    using Handler = engine::WidgetEvent<engine::PointerEventData&>::Listener;
    using Once = std::weak_ptr<engine::TriggerEntry>;

    static engine::EventTrigger* GetEventTrigger(engine::Node& node) { return node.GetOrAdd<engine::EventTrigger>(); }
    static ClickEventTrigger* GetClickEventTrigger(engine::Node& node) { return node.GetOrAdd<ClickEventTrigger>(); }
    static engine::TriggerList& GetTriggers(engine::Node& node, engine::PointerKind type);

    /// In place of all others of the type.
    static void AddEventHandle(engine::TriggerList& list, engine::PointerKind type, Handler handler);
    /// Beside them.
    static void AppendHandle(engine::TriggerList& list, engine::PointerKind type, Handler handler);
    /// Beside them, for the next click or press only; a finger that is down already makes neither. It returns its
    /// entry, which is gone as soon as it has fired or somebody has taken it out.
    static Once AddOnce(engine::Node& node, engine::PointerKind type, base::Delegate<void()> call);
    static void Remove(engine::Node* node, const Once& once);
    static void RemoveHandle(engine::TriggerList& list, engine::PointerKind type);
};
