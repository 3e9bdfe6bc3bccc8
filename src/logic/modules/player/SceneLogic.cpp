/*
 * Asks the server for what follows from the main player's position: nearby drops on the heartbeat,
 * doors when CheckTransmission is called. Doors are configuration rows, which count when the camp
 * fits, the path is usable and the place lies within the radius. The door checks share
 * tmp_trans_dist_pos, which carries a position from one row to the next, and
 * m_SceneTransmissionID, which keeps the level warning from repeating. Script events go straight
 * to the presentation, while the world level is stored first.
 */
#include "logic/modules/player/SceneLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/records/items/ItemBox.h"
#include "logic/session/GameplayModules.h"
#include "logic/session/LogicClient.h"
#include "logic/support/GameError.h"

#include <limits>

namespace ClientLogic {

namespace {

/// The levels at which a door may be used; -1 is no limit.
struct LevelLimit {
    int32_t min = -1, max = -1;

    LevelLimit() = default;
    explicit LevelLimit(const RowData& door) {
        const DBCPtr limit = door.GetSubDBC("Limit", "TL_LEVEL");
        if (!limit) return;
        min = limit->GetArg(0, -1);
        max = limit->GetArg(1, -1);
    }
    // Both ends belong to the range: limits of 20 and 40 admit 20 and 40, while 19 is too low and
    // 41 too high.
    bool IsTooLow(int32_t level) const { return min != -1 && level < min; }
    bool IsTooHigh(int32_t level) const { return max != -1 && level > max; }
};

bool IsForCamp(const RowData& door, int32_t camp_id) {
    return LogicClientConfig::TransmissionCheckCamp(door.GetDBCList("CampIDSet"), camp_id);
}

/// Moves the point to where a path begins; a path without a position leaves it where it is. False for a path that is
/// unknown, or whose position isn't whole.
bool MoveToPathStart(POS& point, const RowPtr& path) {
    if (!path) return false;
    const DBCList start = path->GetDBCList("PosSet0");
    // Three numbers are needed, of which the first and the third are used. An empty list gives
    // true with the point unmoved, one or two numbers give false.
    if (start.size() < 3) return start.empty();
    point.Init(static_cast<float>(start[0].IntValue), static_cast<float>(start[2].IntValue));
    return true;
}

/// Moves the point to the door, if the camp may use it. False when it reaches nobody at that place.
bool Reaches(const RowData& door, POS& point, const POS& place, int32_t camp_id, LogicClientConfig& config) {
    if (!IsForCamp(door, camp_id) || !MoveToPathStart(point, config.GetPathConf(door.GetInt("PathID", -1))))
        return false;
    // The point has been moved by now even if the distance then fails, and a later row without a
    // position of its own is measured from there. A radius of -1 counts as 2, like a missing one.
    const int32_t radius = door.GetInt("Radius", 2);
    return point.IsValid() && point.DistIsNear(place, static_cast<float>(radius == -1 ? 2 : radius));
}

} // namespace

void SceneLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&SceneLogic::OnClientScriptEvent);
    RegisterPacketEvent(&SceneLogic::OnClientScriptEventEx);
}

bool SceneLogic::Init() {
    RegisterEvent(MainPlayerEvent::EnterSceneFirst, &SceneLogic::GetWorldLevel_OnRequest);
    return true;
}

void SceneLogic::HeartBeat(uint32_t tick) {
    if (m_DisplayCheckDisTimer.IsTimeout(tick, 1500, true)) CheckPickDisplayBox(GetMainPlayer().GetPos());
}

void SceneLogic::OnClientScriptEvent(const PDClientScriptEvent& input) {
    GetGraphicInterface().OnClientScriptEvent(input);
}
void SceneLogic::OnClientScriptEventEx(const PDClientScriptEventEx& input) {
    GetGraphicInterface().OnClientScriptEventEx(input);
}

void SceneLogic::CheckPickDisplayBox(const POS& cur_pos) {
    // Sending may end the connection, and with it the objects.
    std::vector<uint32_t> ids;
    for (const auto& [id, box] : GetObjBox().GetDisplayBoxMap()) {
        const RowPtr row = GetClientConfig()->GetItemConfig(box->GetItemID());
        if (!row || box->GetPos().DistIsFar(cur_pos, 25)) continue;
        const DItemBox* bag = GetLogic<IItemLogic>().GetItemBox(row->GetByte("DefaultBox", 255));
        if (bag && bag->GetIdleNum() > 0) ids.push_back(id);
    }
    for (const uint32_t id : ids) {
        if (!GetObjBox().GetDisplayBoxMap().Contains(id)) continue;
        auto& command = PDClientToPlayerCS::GetIns();
        // The command is a shared instance, so what its last use left in it has to go before it is
        // filled.
        command.CleanUp();
        command.CmdID = PDClientToPlayerCS::PickDisplayBox;
        command.SetArg(0, ValueHelper::UINT_TO_INT(id));
        GetLogic<BaseLogic>().ClientToPlayer_Request(command);
    }
}

bool SceneLogic::CheckTransmission(const POS& cur_pos, const POS* way_end) {
    LogicClientConfig& config = *GetClientConfig();
    const ClientMainPlayer& player = GetMainPlayer();
    const RowList* doors = config.GetTransmissionByMapID(config.GetParentMapID(player.GetMapID()));
    if (!doors) return false;
    // Of the doors that the end of the way lies in, it leads to the nearest.
    float goal = std::numeric_limits<float>::max();
    if (way_end && way_end->IsValid()) {
        // The copy starts where the member will start in the second pass. Both passes then give a
        // row the same point, which the exact comparison with goal relies on.
        POS point = tmp_trans_dist_pos;
        for (const RowPtr& door : *doors)
            if (Reaches(*door, point, *way_end, player.GetCampID(), config))
                goal = std::min(goal, point.GetDist_Sqr(*way_end));
    }
    bool isNear = false, isPassing = false;
    // A door can have a row for each band of levels: only all of them together refuse the player.
    struct {
        int32_t id = -1;
        LevelLimit limit;
    } refusal;
    for (const RowPtr& door : *doors) {
        const int32_t id = door->GetInt("ID", -1);
        POS& point = tmp_trans_dist_pos;
        if (!Reaches(*door, point, cur_pos, player.GetCampID(), config)) continue;
        const LevelLimit limit(*door);
        const bool isTooLow = limit.IsTooLow(player.GetLevel());
        if (!isTooLow && !limit.IsTooHigh(player.GetLevel())) {
            // Without a way the first usable row wins. With one, a door at squared distance 4 from
            // its end is passed by when another lies at 1. An invalid end leaves goal at the
            // largest float, so the player just passes.
            if (!way_end || point.GetDist_Sqr(*way_end) == goal) return DoTransmission(id);
            isPassing = true;
        }
        isNear = true;
        // With rows for 10 to 30 and 31 to 60, a player of level 5 is told of the 10, the lowest
        // entry. Level 35 fails the first row but goes through by the second. Being too high gives
        // no warning.
        if (isTooLow && (refusal.id == -1 || limit.min < refusal.limit.min)) refusal = {id, limit};
    }
    // A usable door that isn't the goal ends the check before the warning and leaves the
    // remembered id as it was.
    if (isPassing) return false;
    if (!isNear) m_SceneTransmissionID = -1;
    // The exchange remembers the refused door and compares it with the previous one in a single
    // step. As the id is forgotten once no door is in reach, coming back warns again.
    if (refusal.id != -1 && std::exchange(m_SceneTransmissionID, refusal.id) != refusal.id)
        GetGraphicInterface().OnServerError(ERR_BASE_LEVEL_TOO_LOW, ValueHelper::INT64_TO_UINT64(refusal.limit.min),
                                            ValueHelper::INT64_TO_UINT64(refusal.limit.max));
    return false;
}

bool SceneLogic::DoTransmission(int32_t trans_id) {
    // The result true means that the request was made, not that the server has agreed.
    GetLogic<BaseLogic>().Transmission_Request(trans_id);
    return true;
}

int32_t SceneLogic::GetNewMapTransmission(uint16_t new_map_id) const {
    LogicClientConfig& config = *GetClientConfig();
    const ClientMainPlayer& player = GetMainPlayer();
    const RowList* doors = config.GetTransmissionDoorTargetMapByMapID(config.GetParentMapID(new_map_id));
    if (!doors) return -1;
    for (const RowPtr& door : *doors) {
        const LevelLimit limit(*door);
        if (IsForCamp(*door, player.GetCampID()) && !limit.IsTooLow(player.GetLevel()) &&
            !limit.IsTooHigh(player.GetLevel()))
            return door->GetInt("ID", -1);
    }
    return -1;
}

void SceneLogic::GetWorldLevel_OnRequest() {
    GetLogic<BaseLogic>().SendWorldCommand(PDClientToWorldClientCS::GetWorldLevel, {});
}

void SceneLogic::OnGetWorldLevel(uint8_t world_level) {
    m_WorldLevelID = world_level;
    GetGraphicInterface().OnGetWorldLevel(world_level);
}

void SceneLogic::OnWorldLevelUpdate(uint8_t world_level_id, const std::string& char_name) {
    const uint8_t old_level_id = std::exchange(m_WorldLevelID, world_level_id);
    GetGraphicInterface().OnWorldLevelUpdate(world_level_id, old_level_id, char_name);
}

} // namespace ClientLogic
