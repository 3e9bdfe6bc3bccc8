/*
 * Loads the manifest of the bundles and after it the list of sprites, and answers questions from
 * both. LoadManifest gets the bundle straight from a file or through DataFiles; OnManifestBundle
 * then starts TakeManifest, or goes on to the sprites at once when there is no bundle.
 * LoadSpriteConfig comes last and calls the caller back. Both results lie in one shared slot, and
 * the getters give empty lists or null as long as it is empty.
 */
#include "resources/storage/ManifestConfig.h"

#include "base/Numbers.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "common/framework/Man.h"
#include "common/objects/SceneComponents.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Routine.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/DataFiles.h"

#include <unordered_map>

using ClientLogic::Debug;

namespace Com::Res {

namespace {

constexpr const char* ManifestName = "AssetBundles"; // the bundle of the manifest

struct Loaded {
    base::Ref<engine::BundleManifest> manifest;
    std::unordered_map<int, SpriteInfo> sprites;
};
base::StaticSlot<Loaded, base::ResetStage::Resources> loaded;

/// "1001|5|Sword": sprite, bundle and name there. The first line of a sprite counts.
void TakeSprites(const std::string& list) {
    std::unordered_map<int, SpriteInfo> sprites;
    for (const std::string& line : base::Split(list, "\n")) {
        std::vector<std::string> fields = base::Split(line, "|");
        // Pads short lines so that the fields below exist: "1001|5" gets an empty name. Further
        // fields are dropped.
        fields.resize(3);
        // Blank lines and those without a number share the key 0, where only the first of them is
        // kept.
        const int id = base::ParseInt32(fields[0]).value_or(0);
        sprites.try_emplace(id, SpriteInfo{id, base::ParseInt32(fields[1]).value_or(0), fields[2]});
    }
    // The new map is built in full before it replaces the old one, so sprites that are no longer
    // listed disappear.
    loaded.Get().sprites = std::move(sprites); // an update may have moved them
}

void LoadSpriteConfig(const ManifestConfig::CallBack& call) {
    const std::string location =
        AssetsPath::GetDataPackPath(std::string(AssetsPath::CONFIG_RES) + AssetsPath::SPRITE_MANIFEST);
    // When the fetch brings nothing, the sprites of an earlier load stay in place.
    DataFiles::Fetch(location, AssetsPath::SPRITE_MANIFEST, [=](const DataFiles::Answer& answer) {
        if (!answer.error.empty())
            Debug::LogWarning("SpriteManifest load www error:", location);
        else if (!answer.bytes.empty())
            TakeSprites(DataFiles::TextOf(answer, location));
        else if (answer.isFromPack)
            Debug::LogWarning("SpriteManifest load www is null:", location);
        else
            Debug::LogWarning("SpriteManifest load www.assetBundle is null:", location);
        call();
    });
}

engine::Bundle* OpenAnswer(const DataFiles::Answer& answer, const std::string& location) {
    if (!answer.error.empty()) Debug::LogWarning("AssetBundleManifest load www error:", location);
    if (answer.isFromPack && answer.bytes.empty()) Debug::LogErrorFormat("Load mainfest fail,{0}", location);
    // A damaged bundle becomes null, so that OnManifestBundle still goes on to the sprites.
    try {
        return answer.bytes.empty() ? nullptr : DataFiles::OpenBundle(answer.bytes);
    } catch (const std::exception& error) {
        Debug::LogWarning(error.what());
        return nullptr;
    }
}

// Takes its parameters by value, because it runs on over several frames after the caller has
// returned and references would dangle.
engine::Routine TakeManifest(base::Ref<engine::Bundle> bundle, ManifestConfig::CallBack call) {
    const auto request = bundle->LoadLater("AssetBundleManifest", base::ClassOf<engine::BundleManifest>());
    while (!request->IsDone()) co_await engine::NextFrame{};
    // The new manifest is in the slot before the old one is destroyed, so the getters never meet a
    // destroyed one. A result of another class becomes null, and they return empty lists.
    if (const auto old = std::exchange(loaded.Get().manifest, dynamic_cast<engine::BundleManifest*>(request->Result())))
        engine::Destroy(old);
    // The getters use the manifest long after this, so it has to outlive its bundle.
    if (bundle) bundle->Unload(false);
    Debug::Log("AssetBundleManifest loaded: ", ManifestName);
    // Starts only now, so that the callback means that both parts have been dealt with.
    LoadSpriteConfig(call);
}

void OnManifestBundle(engine::Bundle* bundle, const std::string& location, const ManifestConfig::CallBack& call) {
    if (!bundle) {
        Debug::LogWarning("AssetBundleManifest load www.assetBundle is null:", location);
        return LoadSpriteConfig(call);
    }
    Debug::Log("AssetBundleManifest Start Load:", location);
    if (const auto host = Man::Coroutine()) host->StartRoutine(TakeManifest(bundle, call));
}

} // namespace

void ManifestConfig::LoadManifest(CallBack call) {
    const std::string location = AssetsPath::GetResPackPath(ManifestName);
    // Only a plain file can be opened by its path. One that lies inside a stream pack or is
    // encrypted has to come as bytes through DataFiles.
    if (!DataFiles::IsInStreamPack(location) && !AssetsPath::IsEncryptPath(location))
        return OnManifestBundle(engine::Bundle::OpenFile(location), location, call);
    DataFiles::Fetch(location, ManifestName, [=](const DataFiles::Answer& answer) {
        OnManifestBundle(OpenAnswer(answer, location), location, call);
    });
}

std::vector<std::string> ManifestConfig::GetAllDependencies(const std::string& id) {
    const auto& manifest = loaded.Get().manifest;
    return manifest ? manifest->AllDependencies(id) : std::vector<std::string>();
}

std::vector<std::string> ManifestConfig::GetAllAssets() {
    const auto& manifest = loaded.Get().manifest;
    return manifest ? manifest->AllNames() : std::vector<std::string>();
}

// The pointer leads into the map that TakeSprites replaces, so it must not be kept over another
// load.
const SpriteInfo* ManifestConfig::GetSpriteInfo(int key) {
    const auto found = loaded.Get().sprites.find(key);
    return found == loaded.Get().sprites.end() ? nullptr : &found->second;
}

} // namespace Com::Res
