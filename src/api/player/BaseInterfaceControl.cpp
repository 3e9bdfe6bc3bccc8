/*
 * Gives scripts free functions that hand each call to the part of the client in charge: the
 * command object for automatic combat and quests, the route manager and CharacterManager for
 * movement, CamerasManager for the camera, BaseLogic for requests to the server. No state is held
 * here; the main character, the world and the active stage are looked up anew at each call, and
 * where one of them may be missing the function tests for it first. BindBaseInterfaceControl has
 * to run before scripts can reach these functions.
 */
#include "api/player/PlayerFacades.h"
#include "engine/canvas/Widgets.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/support/GameError.h"
#include "platform/BatteryLevel.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/scene/TriggerController.h"
#include "presentation/stages/StageLogin.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "ui/panels/UICamera.h"
#include "world/scene/ScenesManager.h"

// Steering the main player and the camera, and what the server keeps for the scripts.

namespace LuaInterfaces::Facade {

namespace {

void LoadStageMap(int32_t map_id) { base::Deref(Man::Scene(), "scene manager").LoadMap(map_id); }

/// The map behind the screens of the login.
void ChangeMap(int32_t map_id, bool /*immediately*/) {
    // Each cast gives null unless the active stage is of that class, so the map id is dropped
    // during other stages and when no stage is active.
    Client::StageBase* stage = StageManager::Instance().GetActiveStage();
    if (auto* characters = dynamic_cast<Client::StageChar*>(stage)) characters->ChangeMap(map_id);
    if (auto* login = dynamic_cast<Client::StageLogin*>(stage)) login->ChangeMap(map_id);
}

// Without a world there is no route manager to ask, and the request is dropped.
void WorldFindPath(int32_t path_id) {
    if (World()) World()->GetRouteManager().WorldRoute_FindPath(path_id, {});
}

void SetAutoCobmatType(Client::AUTO_COMBAT_TYPE type) { Command().SetAutoCombat(type); }
void SetAutoQuestID(uint16_t quest_id) { Command().SetAutoQuest(quest_id); }
bool IsAutoCombatType() { return Command().IsOpenAutoCombat(); }
void StopAutoCombat() { Command().StopAutoCombat(); }
bool IsControlFadeIn() { return Command().IsControlFadeIn(); }

// Areas count only on a map of the server; elsewhere the local kind of automatic combat is
// switched on and no notice can follow.
void SetAutoCombatByArea() {
    if (!IsServerMap()) return Command().SetAutoCombat(Client::AUTO_COMBAT_LOCAL);
    const RowPtr area = Engine::InterfaceCenter::Instance().Trigger().CurrentAreaConf();
    // The row goes on even when it is null. Only the test below needs an area.
    Command().SetAutoCombatByArea(area);
    // An option of -1 brings up the notice, but the command above has been given by then. With a
    // null area the player is told nothing.
    if (area && area->GetSubDBC_Int("ClientExtendOption", "C_AUTO_COMBAT", -1) == -1)
        LogicClient::GetSingleton().GetGraphicInterface().OnServerError(CLIENT_GAME_ERROR_NOT_OPEN_AUTO_COMBAT, "");
}

void ReselectTarget() {
    if (MainCharacter()) MainCharacter()->SelectLogic().SelectOtherCharacter();
}
// Without a main character the answer is false, so a script that waits for the arrival does not
// take a missing character for one that has arrived.
bool IsMainPlayerMoveEnd() { return MainCharacter() && MainCharacter()->IsArrived(); }
// Only the route depends on the world, so the player is stopped even when there is none.
void MainPlayerMoveEnd() {
    if (World()) World()->GetRouteManager().WorldRoute_CleanUp(); // which would go on
    CharacterManager::Instance().StopMainPlayer();
}
// Tests the character's present position, not its destination. False as well when there is no main
// character.
bool IsStuck() {
    return MainCharacter() && !Client::CharacterMoveLogic::CanWalkable(MainCharacter()->GetPosition(true));
}
void RequestMainPlayerLockObj(uint32_t unique_id) { LogicModule<BaseLogic>().LockObj_Request(unique_id); }
bool HaveChar(uint32_t obj_id) { return FindChar(obj_id); }
// Comparing squares spares the root, and the border counts as near: points 5 apart with a
// check_dist of 5 compare 25 with 25.
bool DistIsNear(Vec3 src, Vec3 dest, float check_dist) {
    return Client::SqrDistance(src, dest) <= Client::Square(check_dist);
}

void RecoverCamera() {
    const bool hasPlayer = MainCharacter() || Client::CurrentRole(); // on a map of the server, or a dungeon
    if (hasPlayer) CamerasManager::Camera().StartRecover();
}
void FrozenCamera(Vec3 pos, Vec3 angle) { CamerasManager::Camera().FrozenCamera(pos, angle); }
float GetCanvasScale() { return base::Deref(UICamera::Current(), "camera of the panels").CanvasTrans->LocalScale().x; }
float GetBattery() { return BatteryLevel::Instance()->GetCurBattery(); }
void SetImageSprite(engine::Image* /*img*/, std::string_view /*strUrl*/) {}

void ClientDataFlag_Request(uint16_t flag_idx, bool flag) {
    LogicModule<BaseLogic>().ClientDataFlag_Request(flag_idx, flag);
}
bool ClientDataGetFlag(uint16_t flag_idx) { return LogicPlayer().GetSetting().CommonFlag.Get(flag_idx); }
// std::as_const picks the const operator[], so a lookup cannot go through the one meant for
// writing.
int32_t ClientDataGetCustom(uint16_t flag_idx) {
    return std::as_const(LogicPlayer().GetSetting().CustomData)[flag_idx];
}

// Lets scripts leave out trailing arguments; the server's request takes four in any case, and -1
// fills the places not given.
template<class... Given>
void ClientScriptRequest(int32_t event_id, Given... given) {
    // Four fillers follow whatever was given, so args[0] to args[3] exist for each count: 7 and 9
    // go out as 7, 9, -1, -1. With four values the array has eight places and the fillers stay
    // unread.
    const std::array<int32_t, 4 + sizeof...(Given)> args{given..., -1, -1, -1, -1};
    LogicModule<BaseLogic>().ClientScript_Request(event_id, args[0], args[1], args[2], args[3]);
}

} // namespace

// Scripts find the functions by these strings, so a spelling such as SetAutoCobmatType has to stay
// as long as scripts use it. The binders for values and for the world add to the same module,
// which makes the names shared among the three.
void BindBaseInterfaceControl(script::State& state) {
    state.GetModule("LuaInterfaces.BaseInterface")
        .Function("LoadStageMap", &LoadStageMap)
        .Function("ChangeMap", &ChangeMap)
        .Function("IsServerMap", &IsServerMap)
        .Function("WorldFindPath", &WorldFindPath)
        .Function("SetAutoCobmatType", &SetAutoCobmatType)
        .Function("SetAutoQuestID", &SetAutoQuestID)
        .Function("IsAutoCombatType", &IsAutoCombatType)
        .Function("SetAutoCombatByArea", &SetAutoCombatByArea)
        .Function("StopAutoCombat", &StopAutoCombat)
        .Function("ReselectTarget", &ReselectTarget)
        .Function("IsMainPlayerMoveEnd", &IsMainPlayerMoveEnd)
        .Function("MainPlayerMoveEnd", &MainPlayerMoveEnd)
        .Function("IsControlFadeIn", &IsControlFadeIn)
        .Function("IsStuck", &IsStuck)
        .Function("RequestMainPlayerLockObj", &RequestMainPlayerLockObj)
        .Function("HaveChar", &HaveChar)
        .Function("DistIsNear", &DistIsNear)
        .Function("RecoverCamera", &RecoverCamera)
        .Function("FrozenCamera", &FrozenCamera)
        .Function("GetCanvasScale", &GetCanvasScale)
        .Function("GetBattery", &GetBattery)
        .Function("SetImageSprite", &SetImageSprite)
        .Function("ClientDataFlag_Request", &ClientDataFlag_Request)
        .Function("ClientDataGetFlag", &ClientDataGetFlag)
        .Function("ClientDataGetCustom", &ClientDataGetCustom)
        .Function("ClientScriptRequest", &ClientScriptRequest<>, &ClientScriptRequest<int>,
                  &ClientScriptRequest<int, int>, &ClientScriptRequest<int, int, int>,
                  &ClientScriptRequest<int, int, int, int>);
}

} // namespace LuaInterfaces::Facade
