/*
 * Routes messages through one table indexed by id, whose entries lead to a handler of the
 * container's own or on to a child, which looks the id up in its turn.
 */
#include "logic/net/IPacketEventContainer.h"

#include <algorithm>

namespace ClientLogic {

IPacketEventContainer::IPacketEventContainer(int max_event_num)
    : m_Route(static_cast<std::size_t>(max_event_num)), m_MinEventID(static_cast<uint32_t>(max_event_num)) {}

bool IPacketEventContainer::RegisterPacketEvent(uint32_t event_id, PacketEventHandler func) {
    if (event_id >= m_Route.size()) return false;
    m_MinEventID = std::min(m_MinEventID, event_id);
    m_MaxEventID = std::max(m_MaxEventID, event_id + 1);
    // A child's negative entry doesn't stop an own handler: with -1 here, the first one registered
    // turns it into 1.
    if (m_Route[event_id] > 0) return true;
    m_EventHandlerList.push_back(std::move(func));
    m_Route[event_id] = static_cast<int16_t>(m_EventHandlerList.size());
    return true;
}

void IPacketEventContainer::RegisterChildPacketEvents(IPacketEventContainerBase* child) {
    if (!child) return;
    // The child registers first, because its id range and its handlers are read below.
    child->RegisterPacketEventList();
    m_ChildList.push_back(child);
    const uint32_t end = std::min(child->GetMaxPEID(), static_cast<uint32_t>(m_Route.size()));
    // A second child leaves a -1 alone, but turns the 1 of an own handler into -2.
    for (uint32_t id = child->GetMinPEID(); id < end; ++id)
        if (child->HasHandler(id) && m_Route[id] >= 0) m_Route[id] = static_cast<int16_t>(-std::ssize(m_ChildList));
}

int IPacketEventContainer::DoEvent(uint32_t event_id, const Packet* pack, Args* args) {
    if (!IPacketEventContainer::HasHandler(event_id)) return RET_FAIL;
    const int route = m_Route[event_id];
    if (route < 0) return m_ChildList[static_cast<std::size_t>(-route - 1)]->DoEvent(event_id, pack, args);
    const PacketEventHandler& handler = m_EventHandlerList[static_cast<std::size_t>(route - 1)];
    return handler ? handler(event_id, pack, args) : DefaultHandler(event_id, pack);
}

} // namespace ClientLogic
