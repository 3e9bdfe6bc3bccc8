/*
 * Turns calls from the presentation and the local world into requests of the logic client's
 * modules. Most methods fetch their module through an accessor and pass the arguments on, adding
 * the fixed values that the request needs. `Transmission_Request` and `SendGossip` first look at
 * the local world and may send nothing, and leaving a team copy depends on the team's type. No
 * state is kept here, so apart from the session itself the calls need no order among themselves.
 */
#include "world/login/NetworkInterface.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/activities/AchieveLogic.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/items/ItemLogic.h"
#include "logic/modules/items/MallLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/player/MoveLogic.h"
#include "logic/modules/player/SceneLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/modules/quests/QuestLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"

using namespace ClientLogic;

namespace {

// Measured over x and z only, so a difference in height doesn't count.
constexpr float TalkDistance = 20;

} // namespace

// The accessors look their module up at each call and keep no pointer to it.
BaseLogic& NetworkInterface::baseLogic() const { return LogicModule<BaseLogic>(); }
NPCLogic& NetworkInterface::npcLogic() const { return LogicModule<NPCLogic>(); }
CombatLogic& NetworkInterface::combatLogic() const { return LogicModule<CombatLogic>(); }
TeamLogic& NetworkInterface::teamLogic() const { return LogicModule<TeamLogic>(); }
ItemLogic& NetworkInterface::itemLogic() const { return LogicModule<ItemLogic>(); }
QuestLogic& NetworkInterface::questLogic() const { return LogicModule<QuestLogic>(); }
AchieveLogic& NetworkInterface::achieveLogic() const { return LogicModule<AchieveLogic>(); }
Logic::MallLogic& NetworkInterface::mallLogic() const { return LogicModule<Logic::MallLogic>(); }
Logic::MoveLogic& NetworkInterface::moveLogic() const { return LogicModule<Logic::MoveLogic>(); }
CDLogic& NetworkInterface::cdLogic() const { return LogicModule<CDLogic>(); }
SceneLogic& NetworkInterface::sceneLogic() const { return LogicModule<SceneLogic>(); }
ChatLogic& NetworkInterface::chatLogic() const { return LogicModule<ChatLogic>(); }
// Returns a reference to the shared pointer; a caller that wants to hold on to the config should
// copy the pointer.
const std::shared_ptr<LogicClientConfig>& NetworkInterface::clientConfig() const {
    return LogicClientConfig::Instance();
}

void NetworkInterface::Stop() {
    Debug::Log("C2S=>Stop ");
    // Stops without asking whether there is a connection; `LoginManager::NetStop` makes that check
    // before it calls.
    LogicClient::GetSingleton().Stop();
}

void NetworkInterface::CharLogin_Request(std::uint64_t guid) {
    Debug::Log("C2S=>CharLogin_Request ", guid);
    baseLogic().CharLogin_Request(guid);
}

void NetworkInterface::CreateChar_Request(std::uint8_t role_type, const std::string& name, std::uint8_t sex,
                                          std::uint8_t branch_type) {
    Debug::LogFormat("C2S=>CreateChar_Request role_type:{0},name:{1},sex:{2}", role_type, name, sex);
    baseLogic().CreateChar_Request(role_type, name, sex, branch_type);
}

void NetworkInterface::RequestCharName(std::uint64_t guid, ReqCharNameCallBack callback) {
    baseLogic().RequestCharName(guid, std::move(callback));
}
void NetworkInterface::OnOtherPlayerInfo_OnRequestGUID(std::uint64_t guid, ReqOtherPlayerInfoCallBack callback) {
    // The first argument says what the number is: 1 for a guid, 0 for an object id as in the next
    // method.
    itemLogic().OnOtherPlayerInfo_OnRequest(1, guid, std::move(callback));
}
void NetworkInterface::OnOtherPlayerInfo_OnRequestObjID(std::uint64_t id) {
    // The empty callback means that the caller gets no direct answer for an object id.
    itemLogic().OnOtherPlayerInfo_OnRequest(0, id, {});
}
void NetworkInterface::OnSelectCamp_Request(std::uint8_t type) { baseLogic().OnSelectCamp_Request(type); }

void NetworkInterface::EnterSceneConfirm_Request(std::uint32_t scn_id) {
    Debug::Log("C2S=>EnterSceneConfirm_Request ");
    baseLogic().EnterSceneConfirm_Request(scn_id);
}

void NetworkInterface::Transmission_Request(int transmission_id) {
    const Client::StageWorld* world = Client::StageManager::Instance().GetStageWorld();
    if (!world) return Debug::LogWarningFormat("StageWorld is null transmission_id:{0}", transmission_id);
    // -1 means that no transmission is under way. If 7 is present, a request for 9 is dropped and
    // not queued, so the caller has to ask again later.
    if (const int present = world->GetTransmissionID(); present != -1)
        return Debug::LogWarningFormat("GetTransmissionID is null:{0}", present);
    Debug::LogWarningFormat("Transmission_Request transmission_id:{0}", transmission_id);
    baseLogic().Transmission_Request(transmission_id);
}

void NetworkInterface::ClientScript_Request(int event_id, int arg0, int arg1) {
    // The request takes four arguments; the two that callers can't set are filled with -1.
    baseLogic().ClientScript_Request(event_id, arg0, arg1, -1, -1);
}

void NetworkInterface::SendGossip(int templateid, int data_id) {
    const auto& player = Client::CharacterManager::Instance().GetMainPlayer();
    // There is no place to measure from without a main player, so nothing is sent.
    if (!player) return;
    const base::Vec3 place = player->GetPosition(true);
    for (const NpcInfo& npc : npcLogic().GetNPC(templateid)) {
        // The first NPC in the list within reach is taken, not the nearest: with distances of 25,
        // 18 and 5 it is the one at 18. If all are too far, the method ends without a request.
        if (!npc.Pos.DistIsNear(POS(place.x, place.z), TalkDistance)) continue;
        const std::uint32_t id = npc.ObjID; // the talk may change the list
        const int menu = npcLogic().GetClientNpcServiceMenuList().GetMenuID(data_id);
        npcLogic().Gossip(id, static_cast<std::int16_t>(menu), INVALID_ID, templateid);
        // -1 means that the menu has no entry for `data_id`. The gossip still goes out with -1,
        // which the cast to 16 bits keeps, and the NPC is then locked as well.
        if (menu == -1) baseLogic().LockObj_Request(id);
        // Ends the loop after one talk. Going on would also read a list that the talk may have
        // changed.
        return;
    }
}

void NetworkInterface::AskClickActive(std::uint32_t skill_id) {
    // The values in braces are positional, here and in the requests below, so their order and
    // number are part of each command.
    npcLogic().SendNpcServiceCmd(NPC_SERVICE_COMPOSE_RUNE, 0, {skill_id});
}
void NetworkInterface::AskSkillLevelUp(std::uint32_t skill_id) {
    npcLogic().SendNpcServiceCmd(NPC_SERVICE_SKILL_LEVELUP, 0, {skill_id, 0});
}
void NetworkInterface::AskOneKeySkillLevelUp(int branch) {
    // Shares its command with `AskSkillLevelUp`. There the list is {skill, 0}; here the skill is
    // 0, the second value is 1 and the branch follows, so branch 2 sends {0, 1, 2}.
    npcLogic().SendNpcServiceCmd(NPC_SERVICE_SKILL_LEVELUP, 0, {0, 1, branch});
}
void NetworkInterface::AskRuneLevelUp(std::uint32_t rune_id) {
    npcLogic().SendNpcServiceCmd(NPC_SERVICE_RUNE_LEVELUP, 0, {rune_id});
}
void NetworkInterface::AskRuneUpStar(std::uint32_t rune_id) {
    npcLogic().SendNpcServiceCmd(NPC_SERVICE_RUNE_STARUP, 0, {rune_id});
}
void NetworkInterface::AskRuneQualityUp(std::uint32_t rune_id) {
    npcLogic().SendNpcServiceCmd(NPC_SERVICE_RUNE_STAGEUP, 0, {rune_id});
}
void NetworkInterface::AskRuneCoreLevelUp() { npcLogic().SendNpcServiceCmd(NPC_SERVICE_RUNEMASTER_LEVELUP, 0, {}); }
void NetworkInterface::AskEquipOn(std::uint8_t source_type, int source_pos, std::uint8_t target_type, int target_pos) {
    // The casts wrap negative positions: -1 becomes 4294967295.
    itemLogic().SwapItem(BOX_POS(source_type, static_cast<std::uint32_t>(source_pos)),
                         BOX_POS(target_type, static_cast<std::uint32_t>(target_pos)));
}

void NetworkInterface::OnMultiCopySceneLeave_OnRequest() {
    // Leaves only a first team of type 0; for other types the call does nothing and gives the
    // caller no sign of it.
    if (teamLogic().GetFirstTeamInfo().TeamType == 0) teamLogic().TeamLeave_Request(0);
}
// Unlike leaving, this asks without a look at the team's type.
void NetworkInterface::OnMultiCopySceneStart_OnRequest() { teamLogic().TeamEnterScene_Request(0); }
void NetworkInterface::OnQuitMatch_Request() { teamLogic().TeamMatchQuit_Request(); }
void NetworkInterface::OnJoinMatchCarnival_Request(int carnival_id) {
    teamLogic().TeamMatchJoinCarnival_Request(carnival_id);
}
// This and the title requests below change nothing here themselves; they only hand the id, if
// there is one, to the achievement module.
void NetworkInterface::ApplyTileList() { achieveLogic().AchieveTitleListQuery_OnRequest(); }
void NetworkInterface::AskTitleLevelUp(int title_id) { achieveLogic().UpgradeAchieveTitle_OnRequest(title_id); }
void NetworkInterface::AskAddNewTitle(int title_id) { achieveLogic().AddNewAchieveTitle_OnRequest(title_id); }
void NetworkInterface::SetNowAchieveTitle(int title_id) { achieveLogic().SetNowAchieveTitle_OnRequest(title_id); }
