/*
 * Sends requests for matches and duels to the server, and changes marked objects of the current
 * map for scripts. The requests return nothing to the caller. Objects are found by their key at
 * each call, and a key without an object is passed over.
 */
#include "api/player/PlayerFacades.h"
#include "engine/playback/Animation.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "world/level/CheckpointBase.h"
#include "world/level/MarkSceneObject.h"

// Matches against other players, and the marked objects of their maps.

namespace LuaInterfaces::Facade {

namespace {

void StartMatchCarnival(int32_t carnival_id) { Net().OnJoinMatchCarnival_Request(carnival_id); }
void InviteOthers(uint16_t mapID) { Net().OnMatchTeamAssemble_OnRequest(mapID); }
void CancelMatch() { Net().OnQuitMatch_Request(); }
// Takes no arguments from the script: it reports one fixed event, with zeros for the rest.
void ClientScript_Request() { Net().ClientScript_Request(PDClientScript::CopyMapFinished, 0, 0); }

// Command ids within the duel service, sent as they are, so the numbers have to match the
// server's.
enum DuelCommand : uint8_t { Ranking = 0, Challenge = 1 };
void Carnival1V1Rank_Request(bool isRefrsh) { NpcService(NPC_SERVICE_CARNIVAL_1V1_RAND, Ranking, {isRefrsh}); }
// The second argument is the reverse of isFree: a free challenge sends 0 there and one that isn't
// free sends 1. The order in the braces is the order in the message.
void Carnival1V1Challenge_Request(int64_t char_guid, bool isFree, bool isStart) {
    NpcService(NPC_SERVICE_CARNIVAL_1V1_RAND, Challenge, {char_guid, !isFree, isStart});
}

void ActiveSceneObj(int32_t key, bool active) {
    if (auto* object = CheckpointBase::FindSceneObj(key)) object->SetActive(active);
}
// WrapMode::Once lets the animation run through a single time instead of looping.
void PlaySceneObj(int32_t key, const std::string& aniname) {
    if (auto* object = CheckpointBase::FindSceneObj(key)) object->Play(aniname, engine::WrapMode::Once);
}
void SetShaderColor(int32_t key, base::Color color) {
    if (auto* object = CheckpointBase::FindSceneObj(key)) object->SetShaderColor(color);
}

} // namespace

// TeamMatchJoinCarnival_Request and StartMatchCarnival are two names for one function, so a change
// to it reaches scripts that use either.
void BindPVPInterface(script::State& state) {
    state.GetModule("LuaInterfaces.PVPInterface")
        .Function("UpdateTeamInfo", &Client::LogicGraphicInterface::UpdateTeamInfo)
        .Function("TeamMatchJoinCarnival_Request", &StartMatchCarnival)
        .Function("StartMatchCarnival", &StartMatchCarnival)
        .Function("InviteOthers", &InviteOthers)
        .Function("CancelMatch", &CancelMatch)
        .Function("ClientScript_Request", &ClientScript_Request)
        .Function("Carnival1V1Rank_Request", &Carnival1V1Rank_Request)
        .Function("Carnival1V1Challenge_Request", &Carnival1V1Challenge_Request)
        .Function("ActiveSceneObj", &ActiveSceneObj)
        .Function("PlaySceneObj", &PlaySceneObj)
        .Function("SetShaderColor", &SetShaderColor);
}

} // namespace LuaInterfaces::Facade
