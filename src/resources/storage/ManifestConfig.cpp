#include "resources/storage/ManifestConfig.h"

#include "base/Numbers.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/assets/Bundle.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/DataFiles.h"

#include <unordered_map>

using ClientLogic::Debug;

namespace Com::Res {

namespace {

constexpr const char* ManifestName = "AssetBundles"; // the bundle of the manifest

struct State {
    base::Ref<engine::BundleManifest> manifest;
    std::unordered_map<int, SpriteInfo> sprites;
};
base::StaticSlot<State, base::ResetStage::Resources> state;

void TakeManifest(const std::string& location, const DataFiles::Answer& answer) {
    engine::Bundle* bundle = answer.bytes.empty() ? nullptr : DataFiles::OpenBundle(answer.bytes);
    if (!bundle) {
        Debug::LogWarning("AssetBundleManifest load www.assetBundle is null:", location);
        return;
    }
    state.Get().manifest = bundle->Load<engine::BundleManifest>("AssetBundleManifest");
    bundle->Unload(false);
}

/// "1001|5|Sword": sprite, bundle and name there. The first line of a sprite counts.
void TakeSprites(const std::string& list) {
    if (list.empty()) Debug::LogWarning("SpriteManifest load www is null:", AssetsPath::SPRITE_MANIFEST);
    for (const std::string& line : base::Split(list, "\n", false)) {
        std::vector<std::string> fields = base::Split(line, "|");
        fields.resize(3);
        const int id = base::ParseInt32(fields[0]).value_or(0);
        state.Get().sprites.try_emplace(id, SpriteInfo{id, base::ParseInt32(fields[1]).value_or(0), fields[2]});
    }
}

} // namespace

void ManifestConfig::LoadManifest(CallBack call) {
    const std::string location = AssetsPath::GetResPackPath(ManifestName);
    DataFiles::Fetch(location, ManifestName, [=](const DataFiles::Answer& answer) {
        base::Guard("bundle manifest", [&] { TakeManifest(location, answer); });
        DataFiles::FetchText(AssetsPath::SPRITE_MANIFEST, [=](const std::string& list) {
            TakeSprites(list);
            call();
        });
    });
}

std::vector<std::string> ManifestConfig::GetAllDependencies(const std::string& id) {
    const auto& manifest = state.Get().manifest;
    return manifest ? manifest->AllDependencies(id) : std::vector<std::string>();
}

std::vector<std::string> ManifestConfig::GetAllAssets() {
    const auto& manifest = state.Get().manifest;
    return manifest ? manifest->AllNames() : std::vector<std::string>();
}

const SpriteInfo* ManifestConfig::GetSpriteInfo(int key) {
    const auto found = state.Get().sprites.find(key);
    return found == state.Get().sprites.end() ? nullptr : &found->second;
}

} // namespace Com::Res
