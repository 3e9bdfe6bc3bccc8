#pragma once

#include "base/Enums.h"

#define RESOURCE_MODS(X) X(LOCAL_RES, 0) X(LOCAL_PACK, 1) X(SERVER_PACK, 2) X(MOBILE_PACK, 3)
BASE_ENUM(RESOURCE_MOD, int, RESOURCE_MODS)

/// What kind of package the client was built as.
class GameConfig {
public:
    static inline RESOURCE_MOD resMod = RESOURCE_MOD::MOBILE_PACK;
    /// False where resources are read from their sources, in development.
    static bool IsPack() { return resMod != RESOURCE_MOD::LOCAL_RES; }
};
