#pragma once

#include "base/Delegate.h"
#include "base/Enums.h"
#include "base/SharedValue.h"

#include <atomic>
#include <string>

#define PACK_MODS(X) X(EMPTY_PACK, 0) X(FIRST_PACK, 1) X(TOTAL_PACK, 2)
BASE_ENUM(PACK_MOD, int, PACK_MODS)
#define RESOURCE_MODS(X) X(LOCAL_RES, 0) X(LOCAL_PACK, 1) X(SERVER_PACK, 2) X(MOBILE_PACK, 3) X(NUM, 4)
BASE_ENUM(RESOURCE_MOD, int, RESOURCE_MODS)

/// What kind of package the client was built as, and the region that it plays in. Filled at the start, before any
/// resource is loaded.
class GameConfig {
public:
    using CallBack = base::Delegate<void()>;

    /// The channel that the package was built for: part of its stored names and of what the servers are asked.
    static inline base::SharedValue<std::string> PLATFORM_ID{"0"};
    static inline base::SharedValue<std::string> REGION_ID{"0"};
    static inline std::atomic<PACK_MOD> packMod = PACK_MOD::FIRST_PACK;
    static inline std::atomic<RESOURCE_MOD> resMod = RESOURCE_MOD::MOBILE_PACK;
    /// Bundles, tables and their names are enciphered in the package.
    static inline std::atomic<bool> IsEncryptPack = false;

    /// Reads the texts that are built into the package. Throws when the platform's is missing or the pack type is no
    /// number.
    static void Init();
    /// A value of the built-in game configuration, which no download replaces: the keys that the build shares with its
    /// packages and servers. Empty when it isn't set. From any thread; never log one.
    static std::string BuildSetting(std::string_view key);
    /// Finds the region, and with it the update server. Always calls back, maybe later.
    static void GetRegionID(CallBack callBack);
    /// Whole seconds since 1970 in UTC.
    static std::string GetTimeStamp();

    static PACK_MOD PackMod() { return packMod; }
    /// Only in the editor.
    static void SetPackMod(PACK_MOD mod);
    /// A client always runs as mobile package; to ask makes it one.
    static RESOURCE_MOD ResMod();
    static void SetResMod(RESOURCE_MOD mod);
    /// False where resources are read from their sources, in development.
    static bool IsPack() { return resMod != RESOURCE_MOD::LOCAL_RES; }
};
