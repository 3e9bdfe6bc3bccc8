/*
 * Supplies positions, directions and nearby objects for the maps on the screen, and starts walks
 * along configured paths or to a place. A walk either begins at once through the route manager or
 * is stored by WalkLater, to go on after a change of map. Routes() is null without a world, and
 * the functions here then do nothing or return false. CanTravel is shared with the scene's
 * transmission requests; of the walks here, FindPath by id asks it.
 */
#include "api/player/PlayerFacades.h"
#include "common/geometry/ClientTools.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/scene/TriggerController.h"
#include "world/roles/Player.h"

// What the maps on the screen draw, and journeys that the player makes by itself.

namespace LuaInterfaces::Facade {

namespace {

using Client::RouteManager;
using Arrival = RouteManager::CallBack;

// In seconds.
constexpr int32_t UsualPause = 2; // between entering a map and walking on
// Serves as the least waiting time for walks that follow a transmission.
constexpr int32_t Answer = 2;     // until the server has moved the player, or never will

// Callers must test the result on each use, as there may be no world.
RouteManager* Routes() { return World() ? &World()->GetRouteManager() : nullptr; }

Vec3 GetMainPlayerPos() { return MainCharacter() ? MainCharacter()->GetPosition(true) : Vec3(); }
Vec3 GetCharPos(uint32_t unique_id) { return FindChar(unique_id) ? FindChar(unique_id)->GetPosition(true) : Vec3(); }
int32_t GetPlayerAreaID() { return Engine::InterfaceCenter::Instance().Trigger().CurrentPlayerAreaID(); }

/// The turn of its arrow on the map.
Vec3 GetMainPlayerDirection() {
    if (!MainCharacter()) return {};
    // The turn about the vertical axis becomes a turn about z, since the arrow lies flat on the
    // screen. Dividing by DegToRad turns radians into degrees.
    const float yaw = base::Quat::Look(MainCharacter()->GetForward()).EulerAngles().y;
    return {0, 0, ::Common::ClientTools::ConvertClientAngle(yaw) / base::DegToRad};
}

/// Null for what the map doesn't show.
const char* KindOnMap(const ClientObj& object) {
    if (object.IsMonster()) {
        const auto& monster = static_cast<const ClientMonster&>(object);
        if (monster.GetMonsterType() == MONSTER_NPC) return "NPC";
        // Type 0 is the one drawn as an enemy; other types apart from MONSTER_NPC are hidden. The
        // title in the configuration then tells a boss from the rest, and a monster without
        // configuration is drawn as a plain one.
        if (monster.GetMonsterType() != 0) return nullptr;
        return monster.GetConfig() && monster.GetConfig()->GetString("Title") == "BOSS" ? "Boss" : "Monster";
    }
    if (object.IsPlayer()) {
        const uint64_t guid = static_cast<const ClientPlayer&>(object).GetCharGUID();
        // Other players appear only if the team module counts them as friends. The player's own
        // guid is ruled out first, and nobody is shown without a current role.
        return CurrentRole() && guid != CurrentRole()->GUID() && LogicModule<TeamLogic>().IsFriend(guid) ? "Player"
                                                                                                         : nullptr;
    }
    return object.IsSpecialObj() &&
                   LogicModule<BaseLogic>().IsActiveSpecialObj(static_cast<const ClientSpecialObj*>(&object))
               ? "Collection"
               : nullptr;
}

/// Kinds and places by turns.
void GetMapObjPos(float radius, LuaTable table) {
    constexpr float Rim = 5;
    // Below the rim, radius - Rim would be negative and its square would grow again, letting
    // objects in. With a radius of 30, objects up to 25 away are listed.
    if (!MainCharacter() || radius < Rim) return;
    const Vec3 centre = GetMainPlayerPos();
    int key = 0;
    for (const auto& [id, object] : LogicObjects().GetObjMap()) {
        const Vec3 place{object->GetPos().X, object->GetPos().Y, object->GetPos().Z};
        const char* kind =
            Client::SqrDistance(centre, place) <= Client::Square(radius - Rim) ? KindOnMap(*object) : nullptr;
        if (!kind) continue;
        // Each object takes two keys, its kind at an odd one and its place at the next, so skipped
        // objects leave no gaps.
        table.Push(++key, kind);
        table.Push(++key, place);
    }
}

void GetPathList(LuaTable table) {
    if (MainCharacter()) PushValues(table, MainCharacter()->MoveLogic().GetPathList());
}

bool FindPath(int32_t pathID, Arrival callback) {
    // A dead player gets the event from CanTravel and the script gets false; the callback isn't
    // handed on in that case.
    return CanTravel() && Routes() && Routes()->WorldRoute_FindPath(pathID, std::move(callback));
}
/// A negative map is the present one.
bool FindPathToPlace(int32_t dest_map_id, float x, float z, Arrival callback) {
    const int map = dest_map_id < 0 ? StageManager::Instance().GetMapID() : dest_map_id;
    return Routes() && Routes()->WorldRoute_FindPath(map, x, z, std::move(callback), true);
}

void WalkLater(int32_t pathID, Arrival callback, bool is_call_back, int32_t time, int32_t pre_path_enter_time) {
    // The clean-up has to come before the new path is stored, or it could discard that path as
    // well.
    if (Routes()) Routes()->CleanUp();
    if (Routes()) Routes()->SetPrePathInfo(pathID, time, std::move(callback), is_call_back, pre_path_enter_time);
}
void SetPrePathInfo(int32_t pathID, Arrival callback, int32_t pre_path_enter_time) {
    WalkLater(pathID, std::move(callback), false, 0, pre_path_enter_time);
}
/// By a transmission to the path's map where there is one, else on foot.
void SetAllPath(int32_t pathID, Arrival callback, int32_t pre_path_enter_time) {
    // With a transmission the path is stored, and Answer leaves the server time to move the
    // player. On foot the walk starts at once and the pause after entering a map plays no part.
    if (World() && World()->TransmissionTargetMap(static_cast<uint16_t>(RouteManager::GetPathMapID(pathID))))
        WalkLater(pathID, std::move(callback), false, Answer, pre_path_enter_time);
    else if (Routes())
        Routes()->WorldRoute_FindPath(pathID, std::move(callback));
}
void SetPrePath_Trans(int32_t passId, int32_t tranmissionId, Arrival callback, bool is_call_back, int32_t time,
                      int32_t pre_path_enter_time) {
    // The transmission is requested before the path is stored. The waiting time is at least
    // Answer: 0 becomes 2, while 5 stays 5.
    Net().Transmission_Request(tranmissionId);
    WalkLater(passId, std::move(callback), is_call_back, std::max(time, Answer), pre_path_enter_time);
}

} // namespace

// Not a plain query: for a dead player it also raises the event of death, so call it when a
// journey is really wanted.
bool CanTravel() {
    if (!IsMainPlayerDie()) return true;
    UIEventManager::Raise(UI_EVENT_TYPE::UI_EVENT_PLAYER_ONDIE, 1);
    return false;
}

void BindWorldMapInterface(script::State& state) {
    // Overloads with fewer arguments fill in UsualPause for the time between entering a map and
    // walking on.
    state.GetModule("LuaInterfaces.WorldMapInterface")
        .Function("GetMainPlayerPos", &GetMainPlayerPos)
        .Function("GetMainPlayerDirection", &GetMainPlayerDirection)
        .Function("GetPlayerAreaID", &GetPlayerAreaID)
        .Function("GetMapObjPos", &GetMapObjPos)
        .Function("GetPathList", &GetPathList)
        .Function("GetCharPos", &GetCharPos)
        .Function("FindPath", &FindPath, &FindPathToPlace)
        .Function(
            "SetPrePathInfo", [](int path, Arrival call) { SetPrePathInfo(path, call, UsualPause); }, &SetPrePathInfo)
        .Function(
            "SetAllPath", [](int path, Arrival call) { SetAllPath(path, call, UsualPause); }, &SetAllPath)
        // Scripts rely on the path being walked unless they give all six arguments.
        .Function(
            "SetPrePath_Trans",
            [](int path, int door, Arrival call) { SetPrePath_Trans(path, door, call, false, 0, UsualPause); },
            [](int path, int door, Arrival call, bool) { SetPrePath_Trans(path, door, call, false, 0, UsualPause); },
            [](int path, int door, Arrival call, bool, int time) {
                SetPrePath_Trans(path, door, call, false, time, UsualPause);
            },
            &SetPrePath_Trans);
}

} // namespace LuaInterfaces::Facade
