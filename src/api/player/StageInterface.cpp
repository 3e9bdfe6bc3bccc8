#include "api/player/StageInterface.h"

#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "presentation/stages/StageManager.h"

namespace LuaInterfaces {

using ClientLogic::LogicClient;

void StageInterface::ChangeStage(int stage_type, bool isBool) {
    Client::StageManager::Instance().ChangeStage(static_cast<Client::STAGE_DEFINE>(stage_type), isBool);
}
void StageInterface::CharLogout() {
    LogicClient& client = LogicClient::GetSingleton();
    base::Deref(client.GetLogicBox().GetLogic<ClientLogic::BaseLogic>()).CharLogout_Request();
    client.GetNetHandler().Flush();
}
void StageInterface::Stop() { LogicClient::GetSingleton().Stop(); }
void StageInterface::InReconnect(int rec_type) {
    LogicClient::GetSingleton().Reconect(static_cast<ClientLogic::RELOGIN_MODE>(rec_type));
}
std::string StageInterface::GetName() {
    const auto& player = LogicClient::GetSingleton().GetMainPlayer();
    return player.GetIsEnterScene() ? player.GetName() : std::string();
}

} // namespace LuaInterfaces
