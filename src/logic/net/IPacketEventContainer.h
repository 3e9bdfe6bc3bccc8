#pragma once

#include "logic/net/PacketPool.h"

#include <functional>
#include <vector>

namespace ClientLogic {

/// What handlers and dispatch answer.
enum COMMON_RET_CODE {
    RET_IGNORE = -1,
    RET_SUCCESS = 0,
    RET_FAIL = 1,
    RET_POSTED = 2,
    RET_BREAK = 3,
    RET_EXIT = 4,
    RET_DELAY = 5,
    RET_DELETE = 6,
    ERR_BASE_CONFIG_ENC_FUNC_TIMEOUT = 7,
    RET_NUM = 10
};

/// The packet belongs to the caller and goes back to its pool afterwards: copy what is kept.
using PacketEventHandler = std::function<int(uint32_t event_id, const Packet& packet)>;

/// Routes messages by id: to a handler of its own, or to the child container that handles the id.
class IPacketEventContainer {
public:
    explicit IPacketEventContainer(int max_event_num);
    virtual ~IPacketEventContainer() = default;
    IPacketEventContainer(const IPacketEventContainer&) = delete;
    IPacketEventContainer& operator=(const IPacketEventContainer&) = delete;

    /// Registers the container's own handlers. Called once, when it becomes a child.
    virtual void RegisterPacketEventList() {}

    /// The first handler of an id stays. False for an id beyond the container's capacity.
    bool RegisterPacketEvent(uint32_t event_id, PacketEventHandler func);
    /// Binds a message to the operation that takes it: RegisterPacketEvent(&MoveLogic::OnMoveTo).
    template<class Module, class M>
    bool RegisterPacketEvent(void (Module::*handler)(M&), uint32_t event_id = MessageId<std::remove_const_t<M>>) {
        static_assert(std::is_base_of_v<IPacketEventContainer, Module>);
        return RegisterPacketEvent(event_id,
                                   [self = static_cast<Module*>(this), handler](uint32_t, const Packet& packet) {
                                       (self->*handler)(packet.As<std::remove_const_t<M>>());
                                       return RET_SUCCESS;
                                   });
    }
    /// The same for a message whose fields don't matter:
    /// RegisterPacketEvent<PDPingResult>(&BaseLogic::OnPing_OnResult).
    template<class M, class Module>
    bool RegisterPacketEvent(void (Module::*handler)()) {
        return RegisterPacketEvent(MessageId<M>, [self = static_cast<Module*>(this), handler](uint32_t, const Packet&) {
            (self->*handler)();
            return RET_SUCCESS;
        });
    }
    /// Routes the ids that the child handles to it, unless another child has them already.
    void RegisterChildPacketEvents(IPacketEventContainer& child);

    bool HasHandler(uint32_t event_id) const { return event_id < m_Route.size() && m_Route[event_id] != 0; }
    /// The handler's answer; RET_FAIL when nobody handles the id.
    int DoEvent(uint32_t event_id, const Packet& packet) const;

private:
    std::vector<int16_t> m_Route; // by id: n is handler n - 1, -n is child n - 1, 0 nobody
    std::vector<PacketEventHandler> m_EventHandlerList;
    std::vector<IPacketEventContainer*> m_ChildList;
};

} // namespace ClientLogic
