/*
 * Finds the source text of script modules, in folders or in asset bundles as IsBundle says. For
 * bundles, PlaceOf turns a module name into a bundle name and an asset name, and ReadBundle copies
 * the text out and notes the asset as read. A bundle is unloaded once as many different assets
 * were read as it holds; ClearBundles deals with those left over.
 */
#include "script/host/LuaLoader.h"

#include "base/Text.h"
#include "engine/assets/Assets.h"
#include "logic/support/Debug.h"
#include "resources/bundles/ResourceManager.h"

using ClientLogic::Debug;

LuaFileUtils* LuaFileUtils::instance_ = nullptr;

LuaFileUtils::LuaFileUtils() { instance_ = this; }

LuaFileUtils::~LuaFileUtils() {
    // Without this the configuration bundle would stay loaded, as ClearBundles otherwise spares
    // it.
    ClearAll = true;
    ClearBundles();
    // A newer loader may have taken this place and must keep it.
    if (instance_ == this) instance_ = nullptr;
}

void LuaFileUtils::AddSearchBundle(const std::string& name, engine::Bundle* bundle) {
    bundles_[name] = {&base::Deref(bundle), {}};
}

std::optional<std::string> LuaFileUtils::ReadFile(const std::string& fileName) {
    return IsBundle ? ReadBundle(fileName) : ReadFolder(fileName);
}

void LuaFileUtils::ClearBundles() {
    std::erase_if(bundles_, [this](const auto& entry) {
        if (!ClearAll && entry.first == "lua_config_dbc") return false;
        if (entry.second.bundle) entry.second.bundle->Unload(true);
        return true;
    });
    ClearAll = false;
}

// "UI/Login/LoginPanel" gives the bundle "lua_ui_login" and the asset "LoginPanel.lua.bytes";
// "Main.lua" has no folder and gives "lua" and "Main.lua.bytes". The asset name keeps its case.
LuaFileUtils::Place LuaFileUtils::PlaceOf(std::string_view fileName) {
    Place place{"lua", {}};
    const std::size_t slash = fileName.rfind('/');
    if (slash != std::string_view::npos) {
        place.bundle += "_" + base::ToLower(fileName.substr(0, slash));
        std::replace(place.bundle.begin(), place.bundle.end(), '/', '_');
        fileName.remove_prefix(slash + 1);
    }
    place.asset = std::string(fileName) + (fileName.ends_with(".lua") ? ".bytes" : ".lua.bytes");
    return place;
}

std::optional<std::string> LuaFileUtils::ReadFolder(const std::string& fileName) const {
    const std::string file = fileName.ends_with(".lua") ? fileName : fileName + ".lua";
    // The first folder that has the file wins, so the order of AddSearchPath counts.
    for (const base::Path& folder : searchPaths_) {
        const auto path = base::SafeJoin(folder, file);
        if (auto text = path ? base::ReadFile(*path) : std::nullopt) return text;
    }
    Debug::LogWarning("lua file is missing:", fileName);
    return {};
}

std::optional<std::string> LuaFileUtils::ReadBundle(const std::string& fileName) {
    const Place place = PlaceOf(fileName);
    Com::Res::ResourceManager::Instance().AddLoadRecord(place.bundle);
    const auto source = bundles_.find(place.bundle);
    engine::Bundle* bundle = source == bundles_.end() ? nullptr : source->second.bundle.Get();
    auto* asset = bundle ? bundle->Load<engine::TextAsset>(place.asset) : nullptr;
    if (!asset) {
        Debug::LogWarningFormat("lua buffer is null:{0}", place.bundle);
        return {};
    }
    std::string text(asset->Text());
    engine::DestroyNow(asset);
    // Scripts keep their modules. One that is read again, as after a mistake in it, takes no other's place.
    source->second.read.insert(place.asset);
    // Of three assets, reading A, B and A again leaves the count at two and the bundle open; C
    // then closes it.
    if (std::ssize(source->second.read) == bundle->AssetCount()) {
        bundle->Unload(true);
        bundles_.erase(source);
    }
    return text;
}

namespace Com::Res {

void LuaLoader::AddBundle(std::string_view bundleName, engine::Bundle* bundle) {
    AddSearchBundle(base::ToLower(bundleName), bundle);
}

} // namespace Com::Res
