/*
 * Keeps the handlers of a node's pointer events in the trigger lists of two components: plain
 * kinds go to ClickEventTrigger, the others to EventTrigger. Entries are shared pointers, so a
 * walk over a copied list holds its entries while handlers edit the real one. Removal therefore
 * also clears an entry's listeners, which silences it in a walk already under way.
 */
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

EventTriggerListener::Once EventTriggerListener::AddOnce(Node& node, PointerKind type, base::Delegate<void()> call) {
    const auto entry = GetTriggers(node, type).emplace_back(std::make_shared<TriggerEntry>());
    entry->kind = type;
    // The handler is stored in the entry itself; a shared pointer to it there would keep the entry
    // alive for good.
    const Once own = entry;
    entry->callback.Add([node = Ref<Node>(&node), own, call, since = Time::FrameCount()](PointerEventData& data) {
        // Hooked in frame 120, it ignores a press that landed in frame 120 or before and stays;
        // one from 121 fires it.
        if (data.landed <= since) return;
        Remove(node.Get(), own);
        call();
    });
    return own;
}

void EventTriggerListener::Remove(Node* node, const Once& once) {
    const auto entry = once.lock();
    if (!entry) return;
    entry->callback.Clear();
    // The kind leads back to the list that AddOnce chose.
    if (node) std::erase(GetTriggers(*node, entry->kind), entry);
}

void EventTriggerListener::RemoveHandle(TriggerList& list, PointerKind type) {
    std::erase_if(list, [type](const auto& entry) {
        if (!entry || entry->kind != type) return false;
        entry->callback.Clear();
        return true;
    });
}
