#pragma once

#include "logic/net/IPacketEventContainer.h"
#include "logic/session/IClientLogic.h"
#include "logic/support/EventBox.h"

#include <memory>

namespace ClientLogic {

class ClientMainPlayer;
class GraphicInterface;
class LogicBox;
class LogicClient;
class LogicClientConfig;
class LogicObjBox;

/// Base of the 23 modules. A module's constructor makes its own records only: the logic client, the main player and the
/// other modules may be used from `Init` on.
class ClientLogicBase : public IPacketEventContainer, public IClientLogic {
public:
    ClientLogicBase() : IPacketEventContainer(4096) {}
    /// Once, when the module takes its slot.
    void Init(LogicClient& logic_client) { m_CurLogicClient = &logic_client; }
    using IClientLogic::Init;

    LogicClient& GetLogicClient() const { return base::Deref(m_CurLogicClient, "logic client"); }
    ClientMainPlayer& GetMainPlayer() const;
    LogicObjBox& GetObjBox() const;
    GraphicInterface& GetGraphicInterface() const;
    LogicBox& GetLogicBox() const;
    const std::shared_ptr<LogicClientConfig>& GetClientConfig() const;
    void SendPacket(PacketPtr pack) const;
    /// Another module. NullReference while its slot is empty.
    template<class Module>
    Module& GetLogic() const;

protected:
    /// Registers a message that only the presentation has a use for: RegisterRelay(&GraphicInterface::OnChatNofity).
    template<class M, class Notices>
    void RegisterRelay(void (Notices::*notification)(const M&)) {
        RegisterMessage<M>([=, this](const M& input) { (GetGraphicInterface().*notification)(input); });
    }

    /// Subscribes to an event of the main player (MainPlayerEvent), from Init.
    void RegisterEvent(uint32_t event_id, LogicEventHandler handler) const;
    template<class Module>
    void RegisterEvent(uint32_t event_id, void (Module::*operation)()) {
        RegisterEvent(event_id, [self = static_cast<Module*>(this), operation](
                                    const base::ObjectRef&, int32_t, uint64_t, Args*) { (self->*operation)(); });
    }
    /// Takes over what a message brings whole, then calls the notification, which may want the message, too:
    /// RegisterCopy(&PDMailList::Mails, m_Mails, &GraphicInterface::OnMailList). Without one nobody is told.
    template<class M, class Part, class Own, class Notification = std::nullptr_t>
    void RegisterCopy(Part M::*received, Own& own, Notification notification = nullptr) {
        RegisterMessage<M>([=, this, &own](const M& input) {
            own.CopyFrom(input.*received);
            if constexpr (std::is_invocable_v<Notification, GraphicInterface&, const M&>)
                (GetGraphicInterface().*notification)(input);
            else if constexpr (!std::is_null_pointer_v<Notification>)
                (GetGraphicInterface().*notification)();
        });
    }

private:
    LogicClient* m_CurLogicClient = nullptr;
};

} // namespace ClientLogic
