#pragma once

namespace LuaInterfaces {

/// The matches of players against players.
struct PVPInterface {
    /// Tells the match screen who is in the player's team: first that it shall forget the last one, then each member.
    static void UpdateTeamInfo();
};

} // namespace LuaInterfaces
