#pragma once

#include <string>

namespace LuaInterfaces {

/// What scripts do with the stage of the game and the way to the server.
struct StageInterface {
    /// Now with `isBool`, else at the next beat of the stages.
    static void ChangeStage(int stage_type, bool isBool);
    static void CharLogout();
    /// Leaves the scene and disconnects.
    static void Stop();
    static void InReconnect(int rec_type);
    /// Of the main player's character, as it is shown.
    static std::string GetName();
};

} // namespace LuaInterfaces
