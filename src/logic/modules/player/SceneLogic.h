#pragma once

#include "logic/records/player/Positions.h"
#include "logic/session/ClientLogicBase.h"

#include <string>

namespace ClientLogic {

/// What the main player does by walking: picks up the items that lie around, and passes through the doors between maps.
/// It also keeps the world level of the player's server.
class SceneLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 9; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void HeartBeat(uint32_t tick) override;

    /// Asks for every item within 25, as long as there is room for it in its bag.
    void CheckPickDisplayBox(const POS& cur_pos);

    /// Sends the player through the door that it stands in; false when there is none. Where its level is too low it is
    /// told so, once for each stay. A player who is led along a way passes other doors on it: only the one at `way_end`
    /// takes it, and none when that is no valid place.
    bool CheckTransmission(const POS& cur_pos, const POS* way_end = nullptr);
    bool DoTransmission(int32_t trans_id);
    /// The first door to a map that the player may use; -1 when there is none.
    int32_t GetNewMapTransmission(uint16_t new_map_id) const;

    void GetWorldLevel_OnRequest();
    void OnGetWorldLevel(uint8_t world_level);
    void OnWorldLevelUpdate(uint8_t world_level_id, const std::string& char_name);
    uint8_t GetWorldLevel() const { return m_WorldLevelID; }

private:
    void OnClientScriptEvent(const PDClientScriptEvent& input);
    void OnClientScriptEventEx(const PDClientScriptEventEx& input);

    TickTimer m_DisplayCheckDisTimer;
    uint8_t m_WorldLevelID = 0;
    POS tmp_trans_dist_pos;             // of the door that was looked at last
    int32_t m_SceneTransmissionID = -1; // the door whose level warning was shown while the player stays around
};

} // namespace ClientLogic
