#pragma once

#include "logic/net/PacketPool.h"

#include <functional>
#include <vector>

namespace ClientLogic {

struct Args;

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

/// Takes a message, which comes with its id and without arguments, or an event of the socket, which may come without a
/// packet. The packet belongs to the caller and goes back to its pool afterwards: copy what is kept.
using PacketEventHandler = std::function<int(uint32_t event_id, const Packet* pack, Args* args)>;

/// The handler's answer; RET_SUCCESS when none is set.
inline int DoEvent(const PacketEventHandler& handler, uint32_t event_id, const Packet* pack, Args* args) {
    return handler ? handler(event_id, pack, args) : RET_SUCCESS;
}

/// A node of the tree through which messages find their handlers.
class IPacketEventContainerBase {
public:
    IPacketEventContainerBase() = default;
    virtual ~IPacketEventContainerBase() = default;
    IPacketEventContainerBase(const IPacketEventContainerBase&) = delete;
    IPacketEventContainerBase& operator=(const IPacketEventContainerBase&) = delete;

    /// Registers the container's own handlers. Called once, when it becomes a child.
    virtual void RegisterPacketEventList() {}
    /// Stands in for a handler that was registered empty.
    virtual int DefaultHandler(uint32_t event_id, const Packet* pack) = 0;
    virtual bool HasHandler(uint32_t event_id) const = 0;
    /// Routes the ids that the child handles to it, unless another child has them already. Null is ignored.
    virtual void RegisterChildPacketEvents(IPacketEventContainerBase* /*child*/) {}
    /// The handler's answer; RET_FAIL when nobody handles the id.
    virtual int DoEvent(uint32_t event_id, const Packet* pack, Args* args) = 0;
    // The ids of its own handlers lie from the minimum to before the maximum. A parent asks for these only.
    virtual uint32_t GetMaxPEID() const = 0;
    virtual uint32_t GetMinPEID() const = 0;
};

/// Routes messages by id: to a handler of its own, or to the child container that handles the id. Between these two the
/// later registration counts.
class IPacketEventContainer : public IPacketEventContainerBase {
public:
    explicit IPacketEventContainer(int max_event_num);

    /// The first handler of an id stays. False for an id beyond the container's capacity.
    bool RegisterPacketEvent(uint32_t event_id, PacketEventHandler func);
    /// Binds a message to a function that takes it: RegisterMessage<PDChat>([this](const PDChat& input) { … }).
    template<class M, class Handler>
    bool RegisterMessage(Handler handler, uint32_t event_id = MessageId<M>) {
        return RegisterPacketEvent(event_id, [handler](uint32_t, const Packet* pack, Args*) {
            handler(base::Deref(pack).template As<M>());
            return RET_SUCCESS;
        });
    }
    /// Binds a message to the operation that takes it: RegisterPacketEvent(&MoveLogic::OnMoveTo).
    template<class Module, class M>
    bool RegisterPacketEvent(void (Module::*handler)(M&), uint32_t event_id = MessageId<std::remove_const_t<M>>) {
        static_assert(std::is_base_of_v<IPacketEventContainer, Module>);
        return RegisterMessage<std::remove_const_t<M>>(
            [self = static_cast<Module*>(this), handler](M& input) { (self->*handler)(input); }, event_id);
    }
    /// Binds a message whose fields don't matter:
    /// RegisterPacketEvent<PDPingResult>(&BaseLogic::OnPing_OnResult).
    template<class M, class Module>
    bool RegisterPacketEvent(void (Module::*handler)()) {
        return RegisterPacketEvent(MessageId<M>, [self = static_cast<Module*>(this), handler](auto...) {
            (self->*handler)();
            return RET_SUCCESS;
        });
    }

    int DefaultHandler(uint32_t /*event_id*/, const Packet* /*pack*/) override { return RET_SUCCESS; }
    bool HasHandler(uint32_t event_id) const override { return event_id < m_Route.size() && m_Route[event_id] != 0; }
    void RegisterChildPacketEvents(IPacketEventContainerBase* child) override;
    int DoEvent(uint32_t event_id, const Packet* pack, Args* args) override;
    uint32_t GetMaxPEID() const override { return m_MaxEventID; }
    uint32_t GetMinPEID() const override { return m_MinEventID; }

private:
    std::vector<int16_t> m_Route; // by id: n is handler n - 1, -n is child n - 1, 0 nobody
    std::vector<PacketEventHandler> m_EventHandlerList;
    std::vector<IPacketEventContainerBase*> m_ChildList;
    uint32_t m_MinEventID;
    uint32_t m_MaxEventID = 0;
};

} // namespace ClientLogic
