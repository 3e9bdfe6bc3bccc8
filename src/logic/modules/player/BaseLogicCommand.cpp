/*
 * Sends numbered commands with indexed arguments to the server and distributes the answers that
 * come back in the same form. Most requests go through SendWorldCommand or SendPlayerCommand,
 * which build a fresh record from a list of integers. Queries about a player may leave a callback
 * in m_PlayerBaseInfoList, where each GUID has its own queue, served from the front as answers
 * arrive. Other answers pass through one switch to the team or scene module, to the presentation,
 * or to the name handling here.
 */
#include "base/Text.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/player/SceneLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/session/GameplayModules.h"
#include "logic/session/LogicClient.h"

namespace ClientLogic {

void BaseLogic::ClientToWorld_OnRequest(const PDClientToWorldClientCS& input) {
    Request<PDClientToWorldClientCS> request;
    request->CopyFrom(input);
    SendPacket(std::move(request));
}

void BaseLogic::ClientToPlayer_Request(const PDClientToPlayerCS& input) {
    Request<PDClientToPlayerCS> request;
    request->CopyFrom(input);
    SendPacket(std::move(request));
}

void BaseLogic::ClientScript_Request(int32_t event_id, int32_t arg0, int32_t arg1, int32_t arg2, int32_t arg3) {
    Request<PDClientScript> request;
    request->EventID = event_id;
    request->Arg0 = arg0;
    request->Arg1 = arg1;
    request->Arg2 = arg2;
    request->Arg3 = arg3;
    SendPacket(std::move(request));
}

void BaseLogic::ReCharName_Request(const std::string& new_char_name, bool consume_item) {
    // Built by hand because the new name travels in StrArg, and SendWorldCommand carries integers
    // only.
    PDClientToWorldClientCS command;
    command.Cmd = PDClientToWorldClientCS::ReCharName;
    command.StrArg.SetString(new_char_name);
    command.SetArg(0, consume_item);
    ClientToWorld_OnRequest(command);
}

void BaseLogic::FindTargetBaseInfo_Request(uint64_t char_guid, PlayerBaseInfoCallBack call_back, int64_t param1) {
    if (call_back) {
        auto& waiting = m_PlayerBaseInfoList[char_guid];
        // Braces evaluate from left to right and before push_back runs, so empty() still sees the
        // queue without this query. Of two queries for the same player in a row, the first gets
        // true and the second false, and this stays so after the first has been answered.
        waiting.push_back({std::move(call_back), waiting.empty()});
    }
    // Sent on every call, even if a query for the same player is under way, since one answer
    // serves one callback. Arguments are signed, so the GUID is converted here and back again in
    // PlayerBaseInfo_OnResult.
    SendWorldCommand(PDClientToWorldClientCS::FindTargetBaseInfo, {ValueHelper::UINT64_TO_INT64(char_guid), param1});
}

void BaseLogic::QueryLineInfo_Request() { SendWorldCommand(PDClientToWorldClientCS::QueryLineInfo, {}); }

void BaseLogic::SendWorldCommand(uint8_t cmd, std::initializer_list<int64_t> args) {
    Request<PDClientToWorldClientCS> request;
    request->Cmd = cmd;
    uint8_t index = 0;
    // The position in the list is the argument's index: {guid, param1} puts the GUID into argument
    // 0 and param1 into argument 1. Reordering a caller's list therefore changes what the server
    // reads.
    for (const int64_t arg : args) request->SetArg_INT64(index++, arg);
    SendPacket(std::move(request));
}

void BaseLogic::SendPlayerCommand(uint8_t cmd_id, std::initializer_list<int64_t> args) {
    Request<PDClientToPlayerCS> request;
    request->CmdID = cmd_id;
    uint8_t index = 0;
    // Numbered as in SendWorldCommand, but in the player's record: {data_id, arg1, arg2} fills the
    // arguments 0, 1 and 2.
    for (const int64_t arg : args) request->SetArg_INT64(index++, arg);
    SendPacket(std::move(request));
}

void BaseLogic::WizardData_Request(int32_t data_id, int32_t arg1, int32_t arg2) {
    SendPlayerCommand(PDClientToPlayerCS::WizardData, {data_id, arg1, arg2});
}
void BaseLogic::BindPhone_Request(int64_t phone) { SendPlayerCommand(PDClientToPlayerCS::BindPhone, {phone}); }
void BaseLogic::GetRankReward_Request(uint8_t rank_type) {
    SendPlayerCommand(PDClientToPlayerCS::GetRankReward, {rank_type});
}
void BaseLogic::DieGuildHelp_Request(uint64_t attacker, uint8_t role_type, uint8_t param) {
    // The small types widen by themselves, but a list in braces refuses an implicit change from
    // uint64_t to int64_t, hence the explicit conversion.
    SendPlayerCommand(PDClientToPlayerCS::DieGuildHelp, {ValueHelper::UINT64_TO_INT64(attacker), role_type, param});
}

void BaseLogic::PlayerBaseInfo_OnResult(const PDWorldClientToClientSC& input) {
    const auto waiting = m_PlayerBaseInfoList.find(ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0)));
    // Nobody waits if the query was made without a callback or the queues were cleared in the
    // meantime. The presentation then takes the answer.
    if (waiting == m_PlayerBaseInfoList.end()) return GetGraphicInterface().FindPlayerBaseInfo(input);
    // The query leaves the queue before its callback runs, because the callback may ask about the
    // same player again or cause the map to be cleared. The iterator must not be used after that
    // call.
    const PlayerBaseInfoQuery query = std::move(waiting->second.front());
    waiting->second.pop_front();
    // An emptied queue is erased, so a queue that is found has a front to take, and the next query
    // counts as first again.
    if (waiting->second.empty()) m_PlayerBaseInfoList.erase(waiting);
    base::Guard("answer about a player", [&] { query.callback(input); });
    // With A and then B waiting for one player, the first answer goes to A alone and the second to
    // B and the presentation.
    if (!query.isFirst) GetGraphicInterface().FindPlayerBaseInfo(input);
}

void BaseLogic::WorldClientToClient_OnResult(const PDWorldClientToClientSC& input) {
    GraphicInterface& graphics = GetGraphicInterface();
    // There is no default, so a command that isn't listed is dropped silently.
    switch (input.Cmd) {
    case PDWorldClientToClientSC::PlayerBaseInfo:
        return PlayerBaseInfo_OnResult(input);
    case PDWorldClientToClientSC::RecruitTeleport:
        return GetLogic<ITeamLogic>().RecruitReqTeleport_OnResult(input);
    case PDWorldClientToClientSC::TeamFollow:
        return GetLogic<ITeamLogic>().OnTeamFollow_OnResult(input.GetArg_BYTE(0));
    case PDWorldClientToClientSC::WorldLevel:
        return GetLogic<SceneLogic>().OnGetWorldLevel(input.GetArg_BYTE(0));
    case PDWorldClientToClientSC::WorldLevelUpdate:
        return GetLogic<SceneLogic>().OnWorldLevelUpdate(input.GetArg_BYTE(0), input.StrArg.GetString());
    case PDWorldClientToClientSC::AgreeTeamFollow:
        // Only the value 1 in argument 2 counts as true.
        return GetLogic<ITeamLogic>().OnAgreeTeamFollow_OnResult(input.GetArg_BYTE(0), input.GetArg_INT64(1),
                                                                 input.GetArg(2) == 1);
    case PDWorldClientToClientSC::MainPlayerName:
        return OnMainPlayerName(input);
    case PDWorldClientToClientSC::ShowMainPlayerName:
        return graphics.OnShowMainPlayerCharName();
    case PDWorldClientToClientSC::EnterSceneNotifyPos:
        return graphics.EnterSceneNotifyPos(input);
    case PDWorldClientToClientSC::OwnerRecruitOpened:
        return graphics.OwnerRecruitOpenSuccess(input.GetArg_BYTE(0));
    case PDWorldClientToClientSC::OwnerRecruitEdited:
        return graphics.OwnerRecruitEditSuccess(input.GetArg_BYTE(0));
    case PDWorldClientToClientSC::TeamInviteDelete:
        GetLogic<ITeamLogic>().DelInvite(input.GetArg_INT64(0));
        return graphics.TeamInviteDelete();
    case PDWorldClientToClientSC::UpdatePlayerCharName: {
        const uint64_t char_guid = ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0));
        // The cached name is dropped, not replaced, so the next RequestCharName fetches the new
        // one. This comes before the notice, whose receiver may ask for the name at once.
        RemoveCharNameByCharGUID(char_guid);
        return graphics.OnUpdatePlayerCharName(char_guid);
    }
    }
}

void BaseLogic::OnMainPlayerName(const PDWorldClientToClientSC& input) {
    // The explicit length is needed: read as a C string, "\0" would be empty and no zero
    // characters would be trimmed.
    const std::string name = std::string(base::TrimChars(input.StrArg.GetString(), {"\0", 1}));
    LogicClientConfig& config = *GetClientConfig();
    // The name is kept in three places: in the list's model and as the player's name, each put
    // through ReplaceName with a different second argument, and unchanged as the original name. If
    // the GUID has no model, only the player's two are set.
    if (CharModel* model = GetMainPlayer().GetCharModel(ValueHelper::INT64_TO_UINT64(input.GetArg_INT64(0))))
        model->Name.SetString(config.ReplaceName(name, ""));
    GetMainPlayer().SetName(config.ReplaceName(name, std::nullopt));
    GetMainPlayer().SetOrgName(name);
    GetGraphicInterface().OnUpdateMainPlayerCharName();
}

void BaseLogic::OnCommonServerToClient(PDCommonServerToClientSC& input) {
    // One stream object serves all of these messages, so its content has to be read before the
    // next one arrives.
    CommonMsgStream.Init(input.CommonBuff.ToArray(), input.CommonBuff.GetSize());
    GetGraphicInterface().OnCommonServerToClient(input.PacketID, CommonMsgStream);
}
// The record is accepted as a PDCommonServerToClientSC, so both kinds of message share one path
// and one stream.
void BaseLogic::OnCommonWorldToClient(PDCommonWorldToClientSC& input) { OnCommonServerToClient(input); }

} // namespace ClientLogic
