/*
 * Ties the packets of login, scene, player and time to the handlers of BaseLogic, and sets up what
 * it needs before the first of them comes. RegisterPacketEventList is a plain table: one line
 * joins one kind of packet to one method. Init adds the event of the first scene, and HeartBeat
 * sends a ping.
 */
#include "logic/modules/player/BaseLogic.h"

#include "logic/protocol/activities/WelfareMessages.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/player/TunnelMessages.h"

namespace ClientLogic {

void BaseLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&BaseLogic::RegisterToServer_OnResult);
    RegisterPacketEvent(&BaseLogic::OnAccountLogin_OnResult);
    RegisterPacketEvent(&BaseLogic::OnLoginLineNo);

    RegisterPacketEvent(&BaseLogic::OnGetCharList_OnResult);
    RegisterPacketEvent(&BaseLogic::OnCreateChar_OnResult);
    RegisterPacketEvent(&BaseLogic::OnDeleteChar_OnResult);
    RegisterPacketEvent(&BaseLogic::OnLoginChar_OnResult);
    // The packet type is written out here and on a few lines below, while the others leave it to
    // be found from the handler. Check it with care when changing such a line, for the handler's
    // name alone doesn't tell which packet leads to it.
    RegisterPacketEvent<PDCharLogoutResult>(&BaseLogic::CharLogout_OnResult);
    RegisterPacketEvent(&BaseLogic::OnGetCharInfo_Result);

    RegisterPacketEvent(&BaseLogic::OnEnterScene_OnResult);
    RegisterPacketEvent<PDEnterSceneComplete>(&BaseLogic::OnEnterSceneComplete_OnResult);
    RegisterPacketEvent(&BaseLogic::OnNewPlayer);
    RegisterPacketEvent(&BaseLogic::OnNewMonster);
    RegisterPacketEvent(&BaseLogic::OnNewSpecialObj);
    RegisterPacketEvent(&BaseLogic::OnNewDisplayBox);
    RegisterPacketEvent(&BaseLogic::OnDeleteObj);
    RegisterPacketEvent(&BaseLogic::ReqObjBaseInfo_OnResult);
    RegisterPacketEvent(&BaseLogic::OnLineNumList);

    RegisterPacketEvent(&BaseLogic::OnPropertyUpdate);
    RegisterPacketEvent(&BaseLogic::PlayerShortDetail_OnResult);
    RegisterPacketEvent(&BaseLogic::PlayerDetail_OnResult);
    RegisterPacketEvent(&BaseLogic::OnAddExp_OnResult);

    RegisterPacketEvent<PDPingResult>(&BaseLogic::OnPing_OnResult);
    RegisterPacketEvent(&BaseLogic::OnUpdateServerTime);
    RegisterPacketEvent<PDResetDaily>(&BaseLogic::OnResetDaily);
    // The protocol has the names of these two messages the wrong way round.
    RegisterPacketEvent<PDResetMonth>(&BaseLogic::OnResetWeek);
    // Keep the two crossed: putting them straight would run the weekly reset once a month and the
    // monthly one every week.
    RegisterPacketEvent<PDResetWeek>(&BaseLogic::OnResetMonth);
    RegisterPacketEvent(&BaseLogic::OnServerError);
    RegisterPacketEvent(&BaseLogic::OnBoard);
    RegisterPacketEvent(&BaseLogic::OperateNotice_OnResult);

    RegisterPacketEvent(&BaseLogic::WorldClientToClient_OnResult);
    RegisterPacketEvent(&BaseLogic::OnCommonServerToClient);
    RegisterPacketEvent(&BaseLogic::OnCommonWorldToClient);

    RegisterPacketEvent(&BaseLogic::ClientSetting_OnResult);
    RegisterPacketEvent(&BaseLogic::ClientDataFlag_OnResult);
    RegisterPacketEvent(&BaseLogic::ClientDataUserGuide_OnResult);
    RegisterPacketEvent(&BaseLogic::OnMapStarLevel_OnResult);
    RegisterPacketEvent(&BaseLogic::OnStarReward_OnResult);
    RegisterPacketEvent(&BaseLogic::OnGetRankBox_OnResult);
    RegisterPacketEvent(&BaseLogic::SelectCamp_OnResult);
    RegisterPacketEvent(&BaseLogic::OnCampSettlement);
    RegisterPacketEvent(&BaseLogic::ChangeBranch_OnResult);
    RegisterPacketEvent(&BaseLogic::OnPlayerDie);
    // Despite its name this handler takes the answer about reviving; the death itself goes to
    // OnPlayerDie on the line above.
    RegisterPacketEvent<PDPlayerReliveResult>(&BaseLogic::PlayerDie_OnResult);

    RegisterPacketEvent(&BaseLogic::OnLogicObjBaseInfo);
    RegisterPacketEvent(&BaseLogic::OnPlayerModelInfo);
    RegisterPacketEvent(&BaseLogic::OnMonsterModelInfo);
    RegisterPacketEvent(&BaseLogic::OnSpecialObjBaseInfo);
    RegisterPacketEvent(&BaseLogic::OnObjLevelUp);
    RegisterPacketEvent(&BaseLogic::LockObj_OnResult);
    RegisterPacketEvent(&BaseLogic::TouchObj_OnResult);
}

bool BaseLogic::Init() {
    // Registered for the first scene only, so what OnEnterSceneFirst does isn't repeated at each
    // change of scene.
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &BaseLogic::OnEnterSceneFirst);
    m_OtherBox.HonorKill.FlagList.Set(0, true); // no reward waits before the server tells of one
    return true;
}

// The tick isn't used and nothing here limits the rate: each beat calls Ping_OnRequest.
void BaseLogic::HeartBeat(uint32_t /*tick*/) { Ping_OnRequest(); }

} // namespace ClientLogic
