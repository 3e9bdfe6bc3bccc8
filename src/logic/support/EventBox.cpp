#include "logic/support/EventBox.h"

#include "base/Log.h"
#include "base/Statics.h"

#include <algorithm>

namespace ClientLogic {

int LogicEvent::AddHandler(LogicEventHandler handler) {
    auto place = std::find(HandlerList.begin(), HandlerList.end(), nullptr);
    if (place == HandlerList.end()) place = HandlerList.emplace(place);
    *place = std::move(handler);
    return static_cast<int>(place - HandlerList.begin());
}

void LogicEvent::RemoveHandlerByIndex(int handlerIndex) {
    if (handlerIndex < 0 || handlerIndex >= std::ssize(HandlerList)) return;
    HandlerList[static_cast<std::size_t>(handlerIndex)].Reset();
}

void LogicEvent::DoEvent(const base::ObjectRef& obj, int32_t arg1, uint64_t arg2, Args* ext_arg) {
    // A handler may add handlers, remove them, or clean the event.
    for (std::size_t i = 0, count = HandlerList.size(); i < std::min(count, HandlerList.size()); ++i) {
        const LogicEventHandler handler = HandlerList[i];
        base::Guard("event handler", [&] { handler(obj, arg1, arg2, ext_arg); });
    }
}

int EventBox::AddEventHandler(uint32_t event_id, LogicEventHandler handler) {
    return event_id < m_Event.size() ? m_Event[event_id].AddHandler(std::move(handler)) : -1;
}

void EventBox::RemoveEventHandlerByIndex(uint32_t event_id, int handlerIndex) {
    if (event_id < m_Event.size()) m_Event[event_id].RemoveHandlerByIndex(handlerIndex);
}

void EventBox::DoEvent(uint32_t event_id, const base::ObjectRef& obj, int32_t arg1, uint64_t arg2, Args* ext_arg) {
    if (event_id < m_Event.size()) m_Event[event_id].DoEvent(obj, arg1, arg2, ext_arg);
}

ObjMgr& ObjMgr::GetInstance() {
    static base::StaticSlot<ObjMgr, base::ResetStage::Logic> slot;
    return slot.Get();
}

uint32_t ObjMgr::NewObjID() {
    if (!IsClientObjID(NewIDIndex)) NewIDIndex = FirstID;
    return NewIDIndex++;
}

} // namespace ClientLogic
