/*
 * Builds the modules slot by slot, owns them, and passes start, beat and scene changes to each in
 * slot order. Setup has two steps: the constructor runs while the client is still being built, so
 * modules may reach the player and the object box only from the later Init on.
 */
#include "logic/session/LogicBox.h"

#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"

namespace ClientLogic {

ClientMainPlayer& ClientLogicBase::GetMainPlayer() const { return GetLogicClient().GetMainPlayer(); }
LogicObjBox& ClientLogicBase::GetObjBox() const { return GetLogicClient().GetObjBox(); }
GraphicInterface& ClientLogicBase::GetGraphicInterface() const { return GetLogicClient().GetGraphicInterface(); }
LogicBox& ClientLogicBase::GetLogicBox() const { return GetLogicClient().GetLogicBox(); }
const std::shared_ptr<LogicClientConfig>& ClientLogicBase::GetClientConfig() const {
    return GetLogicClient().GetClientConfig();
}
void ClientLogicBase::SendPacket(PacketPtr pack) const { GetLogicClient().SendPacket(std::move(pack)); }
// Handlers are kept in the main player's event box, so this is not for a module's constructor.
void ClientLogicBase::RegisterEvent(uint32_t event_id, LogicEventHandler handler) const {
    GetMainPlayer().GetEventBox().AddEventHandler(event_id, std::move(handler));
}

LogicBox::LogicBox(LogicClient& logic_client, const Factories& factories) : IPacketEventContainer(4096) {
    for (std::size_t slot = 0; slot < factories.size(); ++slot) {
        // An empty entry still gets a base object, since the loops below and GetLogic dereference
        // each slot without a null test.
        auto logic = factories[slot] ? factories[slot]() : std::make_unique<ClientLogicBase>();
        logic->Init(logic_client);
        RegisterLogic(slot, std::move(logic));
    }
}

void LogicBox::RegisterLogic(std::size_t logic_idx, std::unique_ptr<ClientLogicBase> logic) {
    m_LogicList[logic_idx] = std::move(logic);
    // The move has emptied the argument, so the address comes from the list, which owns the
    // module.
    RegisterChildPacketEvents(m_LogicList[logic_idx].get());
}

void LogicBox::Init() {
    for (const auto& logic : m_LogicList) logic->Init();
}
void LogicBox::HeartBeat(uint32_t tick) {
    for (const auto& logic : m_LogicList) logic->HeartBeat(tick);
}
void LogicBox::OnPreEnterScene(int flag) {
    for (const auto& logic : m_LogicList) logic->OnPreEnterScene(flag);
}
void LogicBox::OnLeaveScene(int flag) {
    for (const auto& logic : m_LogicList) logic->OnLeaveScene(flag);
}

} // namespace ClientLogic
