#include "logic/net/IPacketEventContainer.h"

namespace ClientLogic {

IPacketEventContainer::IPacketEventContainer(int max_event_num) : m_Route(static_cast<std::size_t>(max_event_num)) {}

bool IPacketEventContainer::RegisterPacketEvent(uint32_t event_id, PacketEventHandler func) {
    if (event_id >= m_Route.size()) return false;
    if (m_Route[event_id] > 0) return true;
    m_EventHandlerList.push_back(std::move(func));
    m_Route[event_id] = static_cast<int16_t>(m_EventHandlerList.size());
    return true;
}

void IPacketEventContainer::RegisterChildPacketEvents(IPacketEventContainer& child) {
    child.RegisterPacketEventList();
    m_ChildList.push_back(&child);
    for (uint32_t id = 0; id < m_Route.size(); ++id)
        if (child.HasHandler(id) && m_Route[id] >= 0) m_Route[id] = static_cast<int16_t>(-std::ssize(m_ChildList));
}

int IPacketEventContainer::DoEvent(uint32_t event_id, const Packet& packet) const {
    if (!HasHandler(event_id)) return RET_FAIL;
    const int route = m_Route[event_id];
    if (route < 0) return m_ChildList[static_cast<std::size_t>(-route - 1)]->DoEvent(event_id, packet);
    return m_EventHandlerList[static_cast<std::size_t>(route - 1)](event_id, packet);
}

} // namespace ClientLogic
