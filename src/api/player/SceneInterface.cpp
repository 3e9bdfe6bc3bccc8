/*
 * Gives the scripts the present map's ids and loading state, and asks for journeys to other maps
 * through the network, the copy map manager or the base module. BindSceneInterface registers the
 * free functions below in one script module; they hold no state and look the managers up on every
 * call. Both transmission requests first pass CanTravel, which turns a dead player away and raises
 * an event, while the copy map and leave requests go out without that test.
 */
#include "api/player/PlayerFacades.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "presentation/stages/Scene.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/ScenesManager.h"

// The present map, and the ways to another one.

namespace LuaInterfaces::Facade {

namespace {

MapCopyManager& Copies() { return base::Deref(Man::Copy(), "manager of copy maps"); }

bool IsLoadingMap() { return Man::Scene() && Man::Scene()->IsLoading(); }
int32_t GetCurrentMapID() { return StageManager::Instance().GetMapID(); }
int32_t GetParentCurrentMapID() { return Config().GetParentMapID(static_cast<uint16_t>(GetCurrentMapID())); }
// The row is read on a server map alone, since && stops early. Without a PVE_TEAM entry the
// fallback of -1 makes the answer false.
bool IsSingleServerMap() {
    return IsServerMap() && base::Deref(Config().GetRow("Scene", GetCurrentMapID()), "row of the map")
                                    .GetSubDBC_Int("ExtConfig", "PVE_TEAM", -1) == 1;
}
void SetCustomClientViewRadius(int32_t radius) {
    if (auto* scene = StageManager::Instance().GetScene()) scene->SetCustomClientViewRadius(radius);
}
void GetNearPlayerList(LuaTable table) {
    for (const uint32_t id : CharacterManager::Instance().GetNearPlayerList()) Append(table, id);
}

void Transmission_Request(int32_t transmission_id) {
    if (CanTravel()) Net().Transmission_Request(transmission_id);
}
// CanTravel comes first because it also tells the interface about a dead player. A path isn't
// requested while the world is still in a transmission.
void PathTransmission_Request(int32_t path_id) {
    if (CanTravel() && World() && !World()->IsInTransmission())
        LogicModule<BaseLogic>().PathTransmission_Request(path_id);
}
void LeaveScene_Request() { Net().ClientScript_Request(PDClientScript::LeaveScene, 0, 0); }
void LastPublicScene_Request() { Net().ClientScript_Request(PDClientScript::LeaveCopyMap, 0, 0); }
void EnterCopyMap(int32_t mapID) { Copies().EnterCopyMap(mapID); }
void Finsh_CopyMap_Request() {
    constexpr int Won = 2;
    Copies().OnStartFinshRequest(0, 0, 0, 0, Won);
}
void RouteMgrCleanUp() {
    if (World()) World()->GetRouteManager().CleanUp();
}

bool IsOpenToPlayer(const RowData& transmission) {
    if (!LogicClientConfig::TransmissionCheckCamp(transmission.GetDBCList("CampIDSet"), LogicPlayer().GetCampID()))
        return false;
    // A transmission without a TL_LEVEL limit is open to every level. A missing bound falls back
    // to the player's own level and so passes: at level 30 with just a minimum of 20, the tests
    // are 30 >= 20 and 30 <= 30.
    const DBCPtr levels = transmission.GetSubDBC("Limit", "TL_LEVEL");
    const int32_t level = LogicPlayer().GetLevel();
    return !levels || (level >= levels->GetArg(0, level) && level <= levels->GetArg(1, level));
}

/// The first of those that a place of the world map offers which the player may use.
int32_t GetWorldMapTransmission(const RowData* world_conf) {
    if (!world_conf) return -1;
    // The order of the list decides between several usable offers. Ids without a row in the
    // Transmission table are skipped, and -1 means that nothing fits.
    for (const auto& offer : world_conf->GetDBCList("TransmissionList"))
        if (const RowPtr row = Config().GetRow("Transmission", offer.IntValue); row && IsOpenToPlayer(*row))
            return row->GetInt("ID", -1);
    return -1;
}

} // namespace

void BindSceneInterface(script::State& state) {
    state.GetModule("LuaInterfaces.SceneInterface")
        .Function("IsLoadingMap", &IsLoadingMap)
        .Function("Transmission_Request", &Transmission_Request)
        .Function("PathTransmission_Request", &PathTransmission_Request)
        .Function("Finsh_CopyMap_Request", &Finsh_CopyMap_Request)
        .Function("LeaveScene_Request", &LeaveScene_Request)
        .Function("SetCustomClientViewRadius", &SetCustomClientViewRadius)
        .Function("LastPublicScene_Request", &LastPublicScene_Request)
        .Function("IsSingleServerMap", &IsSingleServerMap)
        .Function("GetCurrentMapID", &GetCurrentMapID)
        .Function("GetParentCurrentMapID", &GetParentCurrentMapID)
        .Function("EnterCopyMap", &EnterCopyMap)
        .Function("GetWorldMapTransmission", &GetWorldMapTransmission)
        .Function("GetNearPlayerList", &GetNearPlayerList)
        .Function("RouteMgrCleanUp", &RouteMgrCleanUp);
}

} // namespace LuaInterfaces::Facade
