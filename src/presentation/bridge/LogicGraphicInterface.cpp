/*
 * Turns notices of the logic layer about connection, login, characters, scenes, chat and teams
 * into UI events, stage changes and calls to managers. Handlers look up a manager when the notice
 * comes and leave out its part if there is none. Failures of account login and character creation
 * run into OnServerError, which drops some codes, changes the stage for others and raises an event
 * for the rest. Entering a scene first switches to the world stage, then loads the map, and only
 * then records the new scene key.
 */
#include "presentation/bridge/LogicGraphicInterface.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "common/framework/Man.h"
#include "common/geometry/ClientTools.h"
#include "common/time/Timer.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "logic/support/GameError.h"
#include "logic/support/SafeID.h"
#include "platform/PelwinSdk.h"
#include "presentation/bridge/Raise.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/WorldAccess.h"
#include "resources/storage/ServerConfig.h"
#include "resources/storage/StoredValues.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "update/ResUpdateManager.h"
#include "update/UpdatePanel.h"
#include "world/login/LoginManager.h"
#include "world/mission/MissionManager.h"
#include "world/roles/RoleManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/ScenesManager.h"

namespace Client {

using namespace ClientLogic;
using ::Com::Manager::UIEventManager;

namespace {

// Fills both arguments of an error that comes without any, so that a real 0 can be told apart.
constexpr std::uint64_t NoArgument = 0xFFFFFFFFFFFFFFFF;

/// The arguments of a script event: 64-bit values where the message says so.
base::VariantList ScriptArguments(const PDClientScriptEvent& input) {
    base::VariantList args;
    for (int i = 0; i < 8; ++i) {
        const std::int64_t value = input.ArgList[i];
        // The flag of each place decides how its value is read. 4294967295 stays so with the flag,
        // and becomes -1 without it, because only the low 32 bits are kept as a signed number.
        args.push_back(input.ArgInt64[i] ? base::Variant(static_cast<std::uint64_t>(value))
                                         : base::Variant(static_cast<std::int32_t>(value)));
    }
    return args;
}

/// While the player logs in again, the publisher's SDK looks for a fix of the client.
void ReturnToLogin() {
    if (UpdatePanel* update = PanelManager::UpdateTipsIfAny()) update->CheckVersion();
    StageManager::Instance().DoChangeStage(STAGE_LOGIN);
}

/// What the package lacks comes while the player plays. Outside the world the download waits.
void StartTailDownload() {
    // This runs at each successful account login, so a player who already has the whole package is
    // sorted out before anything is reported or loaded.
    if (StoredValues::GetInt("DownloadTailPackComplete", 0, true) != 0) return;
    if (GameManager* game = AppFacade::Instance().GameMgr()) game->ReportMessage("TailUpdateStart", "");
    const bool isWaiting = !World();
    ResUpdateManager::Instance().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), isWaiting);
}

/// At the place where the map's path begins: x, y, z and an angle, as far as they are configured.
void FinishCopyMap() {
    MapCopyManager* copies = Man::Copy();
    if (!copies) return;
    const std::uint32_t scene = LogicPlayer().GetSceneID();
    // The scene id contains the map id, and the configuration of paths goes by the map alone.
    const int map_id = SafeID<std::uint16_t, std::uint32_t>(scene).GetID();
    const RowPtr path = Config().GetPathConf(map_id);
    const DBCList place = path ? path->GetDBCList("PosSet0") : DBCList();
    constexpr std::int32_t Finished = 2;
    base::VariantList message{Finished};
    // The message always has five entries, whatever is configured. A place of 120, 0, 80 without
    // an angle gives 2, 120.0, 0.0, 80.0, 0.0.
    for (std::size_t i = 0; i < 4; ++i)
        message.push_back(i < place.size() ? static_cast<float>(place[i].IntValue) : 0.0f);
    copies->OnCopyMapMsg(EventDefine::MapCopy, message);
}

/// The server tells of a character only once it plays; until then the local world shows it by what is known.
void ShowNewCharacter(const CharModel& character) {
    RoleManager* roles = Man::Roles();
    if (!roles) return;
    ClientMainPlayer& player = roles->m_TempClientMainPlayer;
    player.SetCharGUID(character.CharGUID);
    // The looks are taken as a whole, changed in two fields and put back, so the other fields keep
    // their values.
    PDPlayerModelInfo looks = player.GetModelInfo();
    looks.Role = character.Role;
    looks.Sex = character.Sex;
    player.SetModelInfo(looks);
    player.SetBranch(character.Branch);
    roles->UpdateMainPlayer(player);
    // The temporary player is shared through RoleManager, so it is emptied once UpdateMainPlayer
    // is through with it.
    player.CleanUp();
}

} // namespace

LogicGraphicInterface::LogicGraphicInterface() = default;
LogicGraphicInterface::~LogicGraphicInterface() = default;

void LogicGraphicInterface::OnConnect(int err) {
    Debug::LogFormat("OnConnect:{0}", err);
    if (LoginManager* login = Man::LoginMgr()) login->OnConnect(err);
}

void LogicGraphicInterface::OnDisconnect(int err) {
    Raise(UI_EVENET_DISCONNECT);
    if (LoginManager* login = Man::LoginMgr()) login->OnDisconnect(err);
    PanelManager::ShowWaitingIfAny(false);
    // The event that OnLoginLineNo raises with a place in the queue and a waiting time; here both
    // are zero.
    Raise(UI_EVNET_QUEUING_SHOW, 0, 0);
    // Moves run on the local clock and wouldn't end by themselves when the connection does.
    CharacterManager::Instance().StopMainPlayer();
}

void LogicGraphicInterface::OnAccountLogin(int err) {
    if (err == 0)
        StartTailDownload();
    else if (PanelManager* panels = PanelManager::Current())
        panels->CloseLoading();
    // Success comes here too, but code 0 returns at once without an event.
    OnServerError(err, "");
}

void LogicGraphicInterface::OnServerError(const PDError& input) { OnServerError(input.Error, input.Arg1, input.Arg2); }
// The text isn't passed on; listeners get the code and two empty arguments.
void LogicGraphicInterface::OnServerError(int err, const std::string& /*notify*/) {
    OnServerError(err, NoArgument, NoArgument);
}

// Codes that return inside the switch raise no error event. Those that break, and all unknown
// ones, end in the event at the bottom with both arguments.
void LogicGraphicInterface::OnServerError(int err, std::uint64_t arg1, std::uint64_t arg2) {
    switch (err) {
    case 0:
    case ERR_SCENE_IN_CHANGE:
    case ERR_SKILL_CDING:
    case ERR_SKILL_BUSY:
    case ERR_TEAM_PLATFORM_ASSEMBLE_SUCCESS:
    case ERR_TEAM_PLATFORM_JOIN_SUCCESS:
    case ERR_TEAM_PLATFORM_LEAVE_SUCCESS:
    case ERR_MATCH_JOIN_SUCCESS:
        return;
    // Joining as a team changes who is shown, so the team is told anew instead of an error.
    case ERR_MATCH_TEAM_JOIN_SUCCESS:
        return UpdateTeamInfo();
    case ERR_MATCH_QUIT_SUCCESS:
        return Raise(UI_EVENT_PVP_MATCH_CANCEL);
    // A closed server leads to the login without an error event, while the three codes below go
    // there and raise it as well.
    case ERR_SERVER_CLOSE:
        return ReturnToLogin();
    case ERR_ACCOUNT_KICKED_BY_OTHER:
    case ERR_BASE_CHAR_NOT_LOGIN:
    case ERR_BASE_CHAR_DEVICE_NOT_LOGIN:
        ReturnToLogin();
        break;
    case ERR_ACCOUNT_PASSWORD:
        if (LoadingPanel* loading = PanelManager::LoadingIfAny()) loading->SetRender(false);
        break;
    default:
        break;
    }
    Raise(UI_EVENT_ERROR_UPDATE, err, arg1, arg2);
}

void LogicGraphicInterface::OperateNotice(int type, int /*result*/) {
    if (type != 0) return;
    // The callback captures nothing and looks up the module and the manager when it fires, since
    // either may be gone by then.
    Utils::DelayTimer::Create(3, [](Utils::Timer&) {
        // The request goes out before the local message, which follows even when the module is
        // absent.
        if (auto* logic = FindLogicModule<BaseLogic>())
            logic->ClientScript_Request(PDClientScript::CopyMapFinished, 0, 0, -1, -1);
        FinishCopyMap();
    });
}

void LogicGraphicInterface::OnResetDaily() { Raise(UI_EVENT_ON_RESET_DAILY); }
void LogicGraphicInterface::OnResetWeek() { Raise(UI_EVENT_ON_RESET_WEEK); }
void LogicGraphicInterface::OnResetMonth() { Raise(UI_EVENT_ON_RESET_Month); }
void LogicGraphicInterface::OnCommonServerToClient(int pack_id, PacketStream& input) {
    // The packet belongs to the caller and the wrapper ends with this function, so a listener has
    // to read what it needs during the event.
    const script::Lent stream(input);
    Raise(UI_EVENT_RECEIVE_MESSAGE, pack_id, base::ObjectRef(stream));
}

void LogicGraphicInterface::OnCharGetList() {
    StageManager& stages = StageManager::Instance();
    // On the character stage the list only needs a refresh. From any other stage the change to it
    // takes the place of the event.
    if (stages.GetStageTypeValue() == STAGE_CHAR)
        Raise(UI_EVENT_UPDATE_PLAYER_LIST);
    else
        stages.ChangeStage(STAGE_CHAR, false);
}

void LogicGraphicInterface::OnLoginLineNo(const PDLoginLineNo& input) {
    Raise(UI_EVNET_QUEUING_SHOW, input.LineNo, input.WaitTime);
}

void LogicGraphicInterface::OnCharCreate(const PDCreateCharResult& input) {
    // A refused character ends here as an ordinary error, so the role list and the local world
    // stay as they are.
    if (input.Result != 0) return OnServerError(input.Result, "");
    if (LoginManager* login = Man::LoginMgr()) {
        login->UpdateRoleList();
        login->OnCreateRoleResult(input);
    }
    // Comes before the event, so that listeners find the new character already in place.
    ShowNewCharacter(input.NewChar);
    Raise(UI_EVENT_PLAYER_CREATE, true, input.NewChar.CharGUID);
}

void LogicGraphicInterface::OnCharLogin(const PDCharLoginResult& /*input*/) { Raise(UI_EVENT_CHAR_LOGIN); }

void LogicGraphicInterface::OnCharDelete(const PDDeleteCharResult& /*input*/) {
    if (LoginManager* login = Man::LoginMgr()) login->UpdateRoleList();
    Raise(UI_EVENT_UPDATE_CHAR_DELETE);
}

void LogicGraphicInterface::OnCharLogout() {
    Raise(UI_EVENT_CHAR_LOGOUT);
    LogicClient& client = LogicClient::GetSingleton();
    client.OnLeaveScene(1);
    // Read once, before a possible disconnect, so that connection and stage follow the same
    // answer: with a character list the connection stays and the character stage opens, without
    // one the client disconnects and goes to the login.
    const bool hasCharacters = client.GetMainPlayer().GetCharList().IsValid();
    if (!hasCharacters) client.GetNetHandler().DoDisconnect(0);
    StageManager::Instance().ChangeStage(hasCharacters ? STAGE_CHAR : STAGE_LOGIN, false);
}

void LogicGraphicInterface::OnLeaveScene() {
    // Auto combat ends only if the command object allows that for leaving a scene.
    if (Command().CanAutoCombatAction(ACA_LEAVE_SCENE)) Command().SetAutoCombat(AUTO_COMBAT_INVALID);
    // The combat logic and the logic player each hold a target of their own, so one of them alone
    // is reason enough to clear the selection.
    const auto& player = MainCharacter();
    if (player &&
        (player->CombatLogic().GetCurrentTargetID() != INVALID_ID || LogicPlayer().GetMainTargetID() != INVALID_ID))
        player->SelectLogic().PlayerDieCleanSelect(); // on another line the id may be another's
    Raise(UI_EVENT_PLAYER_LEAVE_SCENE);
}

void LogicGraphicInterface::OnEnterScene(const PDEnterSceneNotify& input, bool is_change_scene, int flag) {
    if (MissionManager* missions = is_change_scene ? nullptr : Man::Mission()) {
        missions->OnExitCurrentMission(); // it may be another character's
        missions->SetSelectQuestId(MissionManager::NoSelection);
    }
    StageManager& stages = StageManager::Instance();
    // Has to be asked before DoChangeStage, because afterwards the world stage exists and a first
    // entry can't be told from a later one.
    if (!stages.GetStageWorld()) toldState_.reset();
    stages.DoChangeStage(STAGE_WORLD);
    StageWorld* world = stages.GetStageWorld();
    if (!world) return;
    // A reference into the world stage, not a copy. It shows the old scene only until
    // SetCurSceneKey, so the comparison has to come before that.
    const SCENE_KEY& present = world->GetCurSceneKey();
    const Scene* scene = world->GetScene();
    const bool isOwnMap = scene && scene->GetSceneConf() && !scene->IsServerMap(); // there each entry begins anew
    if (ScenesManager* scenes = Man::Scene())
        scenes->IsEnterLineScene =
            !isOwnMap && input.SceneKey.MapID == present.MapID && input.SceneKey.LineID != present.LineID;
    world->ChangeMap(SafeID<std::uint16_t, std::uint32_t>(input.SceneID).GetID(), is_change_scene, flag);
    world->SetCurSceneKey(input.SceneKey);
}

void LogicGraphicInterface::OnEnterSceneComplete() { Raise(UI_EVENT_SCENE_ENTER_COMPLETE); }

void LogicGraphicInterface::OnMainPlayerFirstEnterScene() {
    PelwinSdk& sdk = PelwinSdk::Instance();
    // The SDK learns the character's id before its service starts, and both are done when
    // listeners hear of the entry.
    sdk.SetCharGUID(std::to_string(LogicPlayer().GetCharGUID()));
    sdk.InitTessuServiceInfo();
    Raise(UI_EVENT_MAIN_PLAYER_FIRST_ENTER_SCENE);
}

void LogicGraphicInterface::OnFirstEnterScene() { Raise(UI_EVENT_FIRST_ENTER_SCENE); }

// The arguments are x, z, an angle in thousandths of a radian and the map id, where -1 means that
// there is no place to keep. So 120, 85, 1570, 7 stands for x 120, z 85, 1.57 radians and map 7;
// the height is left at 0.
void LogicGraphicInterface::EnterSceneNotifyPos(const PDWorldClientToClientSC& input) {
    const int map_id = input.GetArg(3);
    if (map_id == -1) return;
    const float direction = static_cast<float>(input.GetArg(2)) / 1000;
    CharacterManager::Instance().SetNextMapMainPlayerInfo(
        {static_cast<float>(input.GetArg(0)), 0, static_cast<float>(input.GetArg(1))},
        ::Common::ClientTools::ConvertServerEuler(direction), map_id);
}

void LogicGraphicInterface::OnNpcGossipShow() {
    if (MissionManager* missions = Man::Mission()) missions->OpenNpcDialog();
}

void LogicGraphicInterface::OnSceneLineNumList() { Raise(UI_SERVERLINE_LIST); }
void LogicGraphicInterface::OnHangUpEnterSceneTime() { Raise(UI_EVENT_HANG_UP_ENTER_SENCE); }
void LogicGraphicInterface::OnHangUpResetSceneTime() { Raise(UI_EVENT_HANG_UP_RESET_SENCE); }

void LogicGraphicInterface::OnUpdateObstacle(int door_id, bool is_obstacle) {
    Scene* scene = StageManager::Instance().GetScene();
    if (!scene) return;
    // The old obstacle goes in both cases, so a repeated notice for a door doesn't put a second
    // one there.
    scene->DeleteSceneObj(door_id, Engine::Scene::SCENE_OBJ_OBSTACLE, !is_obstacle);
    if (is_obstacle) scene->CreatObstacle(door_id);
}

void LogicGraphicInterface::OnTouchObjResult(const PDTouchObjResult& input) {
    Raise(UI_EVENT_GATHERSUCCES, input.ObjID);
}

// This one goes to the script of the current scene and is dropped without a scene;
// OnClientScriptEventEx takes the same arguments to the listeners of the UI instead.
void LogicGraphicInterface::OnClientScriptEvent(const PDClientScriptEvent& input) {
    if (Scene* scene = StageManager::Instance().GetScene()) scene->DoLuaEvent(ScriptArguments(input));
}
void LogicGraphicInterface::OnClientScriptEventEx(const PDClientScriptEventEx& input) {
    DoLuaEventEx(UI_EVENT_CLIENT_SCRIPT_EVENT_EX, ScriptArguments(input));
}
// The list is passed on whole, so its entries arrive as the separate arguments of the event.
void LogicGraphicInterface::DoLuaEventEx(UI_EVENT_TYPE event_type, const base::VariantList& args) {
    UIEventManager::Raise(event_type, args);
}

void LogicGraphicInterface::OnWorldLevelUpdate(std::uint8_t new_level_id, std::uint8_t old_level_id,
                                               const std::string& char_name) {
    Raise(UI_EVENT_WORLD_EXP_UPDATE, new_level_id, old_level_id, char_name);
}
void LogicGraphicInterface::OnRecvChatMessage(const PDChat& input) { Raise(UI_EVENT_CHAT_UPDATE, input); }
void LogicGraphicInterface::OnChatNofity(const PDChatNotify& input) { Raise(UI_EVENT_CHAT_NOTIFY, input); }
void LogicGraphicInterface::OnRecruitReqTeleport(const PDWorldClientToClientSC& /*input*/) {
    Raise(UI_EVENT_TEAM_MEMBER_APPLY_START);
}

void LogicGraphicInterface::UpdateTeamInfo() {
    // Listeners get these as the numbers 0, 1 and 2, so their order is part of the message.
    enum Change { Reset, Alone, Member };
    const auto tell = [](Change change, int index, int role) {
        Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_PVP_TEAM_UPDATE,
                                            static_cast<int>(change), index, role);
    };
    // Sent first and in every case, so that listeners empty all places before any are filled.
    // Without a team module it stays at that.
    tell(Reset, 0, 0);
    const auto* teams = FindLogicModule<TeamLogic>();
    if (!teams) return;
    const auto& members = teams->GetFirstTeamInfo().GetMemberList();
    if (members.IsEmpty()) {
        const ClientMainPlayer& player = LogicPlayer();
        // Without a team the player stands alone in place 0, provided that there is a valid one.
        if (player.IsValid()) tell(Alone, 0, player.GetRole());
        return;
    }
    constexpr int Places = 4;
    // At most four places are told, and an invalid member leaves its place open instead of moving
    // the others up. Five members with an invalid one at index 1 give the places 0, 2 and 3.
    for (int i = 0; i < std::min(members.GetSize(), Places); ++i) {
        const ClientLogic::MemberInfo& member = members[i];
        if (!member.IsValid()) continue;
        ClientLogic::Debug::Log("队员[", i, "]：", member.CharName.GetString());
        tell(Member, i, member.CharRole);
    }
}

} // namespace Client
