/*
 * Keeps lists of handlers by event id and calls them in slot order, and hands out the object ids
 * of ObjMgr. A handler's index in its list serves as its handle for removal, so removing empties
 * the slot and shifts nothing.
 */
#include "logic/objects/EventBox.h"

#include "base/Log.h"
#include "base/Statics.h"

namespace ClientLogic {

int EventBox::AddEventHandler(uint32_t event_id, LogicEventHandler handler) {
    if (event_id >= m_Event.size()) return -1;
    auto& handlers = m_Event[event_id];
    // With slots 0 to 2 taken and 1 removed, the next handler gets 1 again.
    auto place = std::find(handlers.begin(), handlers.end(), nullptr);
    if (place == handlers.end()) place = handlers.emplace(place);
    *place = std::move(handler);
    return static_cast<int>(place - handlers.begin());
}

void EventBox::RemoveEventHandlerByIndex(uint32_t event_id, int handlerIndex) {
    if (event_id >= m_Event.size() || handlerIndex < 0 || handlerIndex >= std::ssize(m_Event[event_id])) return;
    m_Event[event_id][static_cast<std::size_t>(handlerIndex)].Reset();
}

void EventBox::DoEvent(uint32_t event_id, const base::ObjectRef& obj, int32_t arg1, uint64_t arg2, Args* ext_arg) {
    if (event_id >= m_Event.size()) return;
    const auto& handlers = m_Event[event_id];
    // The count is taken once, so handlers appended during the event wait for the next one.
    for (std::size_t i = 0, count = handlers.size(); i < count; ++i) {
        const LogicEventHandler handler = handlers[i]; // it may add and remove handlers
        base::Guard("event handler", [&] { handler(obj, arg1, arg2, ext_arg); });
    }
}

ObjMgr& ObjMgr::GetInstance() {
    static base::StaticSlot<ObjMgr, base::ResetStage::Logic> slot;
    return slot.Get();
}

uint32_t ObjMgr::NewObjID() {
    const uint32_t id = NewIDIndex;
    NewIDIndex = id == LastID ? FirstID : id + 1;
    return id;
}

} // namespace ClientLogic
