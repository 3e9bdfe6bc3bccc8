#include "ui/widgets/EventTriggerListener.h"

#include "engine/core/Time.h"

using namespace engine;

void ClickEventTrigger::Execute(PointerKind type, PointerEventData& data) {
    // Handlers take entries out and put others in: those of now are walked, and removed ones have no listeners.
    const TriggerList entries = triggers;
    base::Guard("pointer event", [&] {
        for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry)
            if (*entry && (*entry)->kind == type) (*entry)->callback.Invoke(data);
    });
}

TriggerList& EventTriggerListener::GetTriggers(Node& node, PointerKind type) {
    return ClickEventTrigger::IsPlain(type) ? GetClickEventTrigger(node)->triggers : GetEventTrigger(node)->triggers;
}

void EventTriggerListener::AddEventHandle(TriggerList& list, PointerKind type, Handler handler) {
    RemoveHandle(list, type);
    AppendHandle(list, type, std::move(handler));
}

void EventTriggerListener::AppendHandle(TriggerList& list, PointerKind type, Handler handler) {
    TriggerEntry& entry = *list.emplace_back(std::make_shared<TriggerEntry>());
    entry.kind = type;
    entry.callback.Add(std::move(handler));
}

base::Delegate<void()> EventTriggerListener::AddOnce(Node& node, PointerKind type, base::Delegate<void()> call) {
    const auto entry = GetTriggers(node, type).emplace_back(std::make_shared<TriggerEntry>());
    entry->kind = type;
    const auto remove = [node = Ref<Node>(&node), own = std::weak_ptr(entry), type] {
        const auto self = own.lock();
        if (!self) return;
        self->callback.Clear();
        if (node) std::erase(GetTriggers(*node, type), self);
    };
    entry->callback.Add([remove, call, since = Time::FrameCount()](PointerEventData& data) {
        if (data.landed <= since) return;
        remove();
        call();
    });
    return remove;
}

void EventTriggerListener::RemoveHandle(TriggerList& list, PointerKind type) {
    std::erase_if(list, [type](const auto& entry) {
        if (!entry || entry->kind != type) return false;
        entry->callback.Clear();
        return true;
    });
}
