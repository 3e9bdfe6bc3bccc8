/*
 * Watches the main player's surroundings: asks for display boxes lying near, sends the player
 * through doors it comes up to, and keeps the world level. The heartbeat drives the boxes, while
 * CheckTransmission works on the position its caller hands it. Both read the player and the
 * configuration and end in a request through BaseLogic; neither moves the player or fills a bag
 * here. m_SceneTransmissionID carries the last door refused for a low level from one check to the
 * next. Script events go straight on to the interface.
 */
#include "logic/modules/SceneLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/BaseLogic.h"
#include "logic/modules/GameplayModules.h"
#include "logic/net/GameError.h"
#include "logic/net/GraphicInterface.h"
#include "logic/net/LogicClient.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/TunnelMessages.h"
#include "logic/records/ItemBox.h"

namespace ClientLogic {

namespace {

/// The levels at which a door may be used; -1 is no limit.
struct LevelLimit {
    int32_t min = -1, max = -1;

    explicit LevelLimit(const RowData& door) {
        // A door without a TL_LEVEL limit keeps -1 at both ends, so no level is refused.
        const DBCPtr limit = door.GetSubDBC("Limit", "TL_LEVEL");
        if (!limit) return;
        min = limit->GetArg(0, -1);
        max = limit->GetArg(1, -1);
    }
    // Both ends are themselves allowed: with min 30 and max 40, level 29 is too low, 30 and 40
    // pass, and 41 is too high.
    bool IsTooLow(int32_t level) const { return min != -1 && level < min; }
    bool IsTooHigh(int32_t level) const { return max != -1 && level > max; }
};

bool IsForCamp(const RowData& door, int32_t camp_id) {
    return LogicClientConfig::TransmissionCheckCamp(door.GetDBCList("CampIDSet"), camp_id);
}

/// Where a path begins. Not valid when the configuration doesn't say.
POS GetPathStart(LogicClientConfig& config, int32_t path_id) {
    const RowPtr path = config.GetPathConf(path_id);
    const DBCList point = path ? path->GetDBCList("PosSet0") : DBCList();
    // Elements 0 and 2 become the two coordinates and element 1 is passed over, so a set of 120,
    // 5, 340 gives 120 and 340. A shorter set has no element 2 to read.
    if (point.size() < 3) return {};
    return {static_cast<float>(point[0].IntValue), static_cast<float>(point[2].IntValue)};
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
        // The command object is reached by reference and used again for each box, so it is emptied
        // before it is filled.
        auto& command = PDClientToPlayerCS::GetIns();
        command.CleanUp();
        command.CmdID = PDClientToPlayerCS::PickDisplayBox;
        command.SetArg_INT64(0, id);
        GetLogic<BaseLogic>().ClientToPlayer_Request(command);
    }
}

// True means that a request went out for the first door that is in reach and open to the player's
// camp and level; later doors are then not looked at.
bool SceneLogic::CheckTransmission(const POS& cur_pos) {
    LogicClientConfig& config = *GetClientConfig();
    const ClientMainPlayer& player = GetMainPlayer();
    const RowList* doors = config.GetTransmissionByMapID(config.GetParentMapID(player.GetMapID()));
    if (!doors) return false;
    bool isNear = false;
    for (const RowPtr& door : *doors) {
        const int32_t id = door->GetInt("ID", -1);
        const int32_t radius = door->GetInt("Radius", 2);
        const POS point = GetPathStart(config, door->GetInt("PathID", -1));
        // A Radius of -1 counts as 2, the same as a row without one.
        if (!IsForCamp(*door, player.GetCampID()) || !point.IsValid() ||
            point.DistIsFar(cur_pos, static_cast<float>(radius == -1 ? 2 : radius)))
            continue;
        const LevelLimit limit(*door);
        const bool isTooLow = limit.IsTooLow(player.GetLevel());
        if (!isTooLow && !limit.IsTooHigh(player.GetLevel())) return DoTransmission(id);
        isNear = true;
        // A door with min 40 met at level 35 is reported once: the first check stores its id, and
        // the next ones find the same id and stay silent. A level that is too high is refused
        // without a message.
        if (isTooLow && std::exchange(m_SceneTransmissionID, id) != id)
            GetGraphicInterface().OnServerError(ERR_BASE_LEVEL_TOO_LOW, ValueHelper::INT64_TO_UINT64(limit.min),
                                                ValueHelper::INT64_TO_UINT64(limit.max));
    }
    // Once no refusing door is in reach the id is forgotten, so coming back to the same door
    // reports it again.
    if (!isNear) m_SceneTransmissionID = -1;
    return false;
}

bool SceneLogic::DoTransmission(int32_t trans_id) {
    GetLogic<BaseLogic>().Transmission_Request(trans_id);
    return true;
}

// Picks the first door leading to the map that admits the player's camp and level, wherever the
// player stands. The result is -1 when there is none.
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
