#pragma once

#include "base/Delegate.h"

#include <string>
#include <vector>

namespace Com::Res {

/// Where a sprite lies: the bundle that it shares with others, and its name there.
struct SpriteInfo {
    int resID = 0;
    int packID = 0;
    std::string spriteName;
};

/// Which bundles need which others, and where the sprites are.
class ManifestConfig {
public:
    using CallBack = base::Delegate<void()>;

    /// Calls back also when a list is missing or damaged; then it stays empty.
    static void LoadManifest(CallBack call);
    /// Of all levels, nearer ones first.
    static std::vector<std::string> GetAllDependencies(const std::string& id);
    static std::vector<std::string> GetAllDependencies(int id) { return GetAllDependencies(std::to_string(id)); }
    static std::vector<std::string> GetAllAssets();
    /// Null for a sprite with a bundle of its own.
    static const SpriteInfo* GetSpriteInfo(int key);
};

} // namespace Com::Res
