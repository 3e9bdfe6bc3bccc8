#pragma once

#include <cstdint>

/// Rows of the tables under sample/world that the stand-in servers and the scripted player speak of.
namespace sample {

enum Map : std::uint16_t { Meadow = 1, Quarry = 2, Crypt = 3, Ridge = 5 }; // "Scene"

enum Quest : std::uint16_t { BoarQuest = 1, WardenQuest = 2 };

enum Item : std::uint32_t { Bread = 1001, Sword = 2001, Wings = 2003, Mule = 2004, Coat = 1002002 };

enum BoundEffect : std::int32_t { Halo = 1, Footprints = 2 }; // "BindEffect"

/// "Monster"; a wanderer is a player without a client.
enum class Kind : std::int32_t { Wanderer = 0, Hare = 1, Boar = 2, Elder = 10 };

} // namespace sample
