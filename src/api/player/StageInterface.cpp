/*
 * Lets scripts change the stage, log the character out, stop or reopen the connection, and read
 * the character's name. The functions pass each call on to the stage manager, the base module or
 * the client singleton and keep nothing themselves. Stop and InReconnect both call off a login in
 * progress before they touch the client.
 */
#include "api/player/PlayerFacades.h"
#include "api/system/AccountInterface.h"
#include "logic/modules/player/BaseLogic.h"

// The stage of the game, and the way to the server.

namespace LuaInterfaces::Facade {

namespace {

struct StageInterface {};

void ChangeStage(Client::STAGE_DEFINE stage_type, bool is_immediate) {
    StageManager::Instance().ChangeStage(stage_type, is_immediate);
}
void CharLogout() {
    LogicModule<BaseLogic>().CharLogout_Request();
    // Flushing comes after the request has been queued, so that the request is part of what is
    // flushed.
    LogicClient::GetSingleton().GetNetHandler().Flush();
}
void Stop() {
    AccountInterface::CallOffLogin();
    LogicClient::GetSingleton().Stop();
}
/// Any other number stands for a fresh login.
void InReconnect(int rec_type) {
    AccountInterface::CallOffLogin();
    const bool isKnown = rec_type == RELOGIN_MODE_TYPE1 || rec_type == RELOGIN_MODE_TYPE2;
    LogicClient::GetSingleton().Reconect(isKnown ? static_cast<RELOGIN_MODE>(rec_type) : RELOGIN_MODE_NONE);
}
std::string GetName() {
    // The name is empty while there is no character or it has no logic object.
    const auto object = MainCharacter() ? MainCharacter()->GetLogicObj() : nullptr;
    return object ? object->GetName() : std::string();
}

} // namespace

void BindStageInterface(script::State& state) {
    OpenFacadeClass<StageInterface>(state, "LuaInterfaces.StageInterface")
        .Function("ChangeStage", &ChangeStage)
        .Function("CharLogout", &CharLogout)
        .Function("Stop", &Stop)
        .Function("InReconnect", &InReconnect)
        .Function("GetName", &GetName);
}

} // namespace LuaInterfaces::Facade
