#pragma once

#include "script/binding/Reference.h"

#include <cstdint>
#include <string>

namespace LuaInterfaces {

/// Time, the account's characters and preferences, for scripts and for the client itself.
struct BaseInterface {
    /// Seconds of the server's time.
    static int GetTime();
    static std::uint32_t GetTick();
    /// Whole days since 1970.
    static int GetDaily();
    static int GetDaily(int time, int offset);

    // The characters of the account.
    static int GetCharModelNum();
    /// GUID, name, level, role, branch and sex, at 1 to 6; an empty place leaves the table as it is.
    static void GetCharModelIndex(std::uint8_t index, script::LuaTable& table);
    static void CharDelete_Request(std::uint64_t guid);

    static void StopAutoCombat();
    static void ChangeMap(int map_id, bool immediately);

    // Numbers in the preferences, for everybody or for the main player's character alone.
    static int GetPlayerPrefsInt(const std::string& key, int default_value, bool isPublic);
    static void SetPlayerPrefsInt(const std::string& key, int value, bool isPublic);
};

} // namespace LuaInterfaces
