#pragma once

#include <cstdint>
#include <string>

namespace LuaInterfaces {

/// The main player. Without one, every operation answers the invalid id of its type.
struct PropertyInterface {
    static std::uint64_t GetMainPlayerGUID();
    static std::uint16_t GetMainPlayerLevel();
    static std::string GetMainPlayerName();
    static std::uint8_t GetMainPlayerRole();
    static std::uint8_t GetMainPlayerBranch();
};

} // namespace LuaInterfaces
