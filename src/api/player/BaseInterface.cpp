/*
 * Implements static functions for scripts over the clock, the character list, movement, map
 * changes and stored settings. Nothing is kept here: each call fetches the singleton or stage it
 * needs, so a result reflects the moment of the call. What is absent, such as a world stage, is
 * mostly skipped without a report.
 */
#include "api/player/BaseInterface.h"

#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/TimeAPI.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/StageLogin.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "resources/storage/StoredValues.h"

namespace LuaInterfaces {

using ClientLogic::LogicClient;
using ClientLogic::TimeAPI;

int BaseInterface::GetTime() { return static_cast<int>(TimeAPI::GetTime()); }
std::uint32_t BaseInterface::GetTick() { return TimeAPI::GetTick(); }
int BaseInterface::GetDaily() { return static_cast<int>(TimeAPI::GetDaily(0)); }
// Whole days of 86400 seconds: time 200000 with offset 27200 gives 172800 / 86400 = 2. Division
// cuts toward zero, so a time less than a day before the offset also gives 0.
int BaseInterface::GetDaily(int time, int offset) { return (time - offset) / 86400; }

int BaseInterface::GetCharModelNum() { return LogicClient::GetSingleton().GetMainPlayer().GetCharList().ValidNum; }

void BaseInterface::GetCharModelIndex(std::uint8_t index, script::LuaTable& table) {
    const auto& model = LogicClient::GetSingleton().GetMainPlayer().GetCharList().GetCharByIndex(index);
    // The table stays as it was, so a caller that reuses one must clear it first or it will read
    // the previous character.
    if (!model.IsValid()) return;
    table.Push(1, model.CharGUID);
    table.Push(2, model.Name.GetString());
    table.Push(3, model.Level);
    table.Push(4, model.Role);
    table.Push(5, model.Branch);
    table.Push(6, model.Sex);
}

void BaseInterface::CharDelete_Request(std::uint64_t guid) {
    // Without the logic module the request is dropped silently.
    if (auto* logic = LogicClient::GetSingleton().GetLogicBox().GetLogic<ClientLogic::BaseLogic>())
        logic->CharDelete_Request(guid);
}

void BaseInterface::StopAutoCombat() {
    Client::StageManager& stages = Client::StageManager::Instance();
    // Auto combat and the route are cleared before the character is stopped, so neither is still
    // set at that point. The route exists only in a world stage.
    base::Deref(stages.GetMainPlayerCmd()).SetAutoCombat(Client::AUTO_COMBAT_INVALID);
    if (Client::StageWorld* world = stages.GetStageWorld()) world->GetRouteManager().WorldRoute_CleanUp();
    Client::CharacterManager::Instance().StopMainPlayer();
}

void BaseInterface::ChangeMap(int map_id, bool /*immediately*/) {
    Client::StageBase* stage = Client::StageManager::Instance().GetActiveStage();
    // The cast finds out which kind of stage is active. With another kind, or none, both casts
    // give null and nothing happens.
    if (auto* characters = dynamic_cast<Client::StageChar*>(stage)) characters->ChangeMap(map_id);
    if (auto* login = dynamic_cast<Client::StageLogin*>(stage)) login->ChangeMap(map_id);
}

int BaseInterface::GetPlayerPrefsInt(const std::string& key, int default_value, bool isPublic) {
    return StoredValues::GetInt(key, default_value, isPublic);
}
void BaseInterface::SetPlayerPrefsInt(const std::string& key, int value, bool isPublic) {
    StoredValues::SetInt(key, value, isPublic);
}

} // namespace LuaInterfaces
