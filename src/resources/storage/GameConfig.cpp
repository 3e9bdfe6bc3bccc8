#include "resources/storage/GameConfig.h"

#include "base/Clock.h"
#include "base/Error.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/Application.h"
#include "engine/Assets.h"
#include "engine/Bundle.h"
#include "logic/net/Debug.h"
#include "resources/storage/AssetsPath.h"

#include <optional>

using ClientLogic::Debug;

namespace {

base::SharedValue<std::string> builtInConfig{""};

/// A text that is built into the package.
std::optional<std::string> ReadBuiltIn(const char* path) {
    auto* text = engine::BuiltIn::Load<engine::TextAsset>(path);
    if (!text) return std::nullopt;
    std::string content(base::Trim(text->Text()));
    engine::DestroyNow(text);
    return content;
}

} // namespace

void GameConfig::Init() {
    const auto platform = ReadBuiltIn(AssetsPath::PLATFORM_PATH);
    if (!platform) throw base::NullReference("the package names no platform");
    PLATFORM_ID = *platform;
    if (const auto encrypt = ReadBuiltIn(AssetsPath::PACK_ENCRYPT_PATH)) IsEncryptPack = *encrypt == "1";
    if (const auto config = ReadBuiltIn(AssetsPath::PACK_GAME_CONFIG)) builtInConfig = *config;
    resMod = RESOURCE_MOD::MOBILE_PACK;
    if (const auto type = ReadBuiltIn(AssetsPath::PACK_TYPE_PATH)) {
        const auto mod = base::ParseInt32(*type);
        if (!mod) throw base::FormatError("the pack type of the package is no number");
        packMod = static_cast<PACK_MOD>(*mod);
    }
    GetRegionID({});
}

std::string GameConfig::BuildSetting(std::string_view key) {
    const std::string config = builtInConfig.Get();
    for (const std::string_view line : base::SplitAny(config, "\r\n")) {
        const std::size_t sign = line.find('=');
        if (sign != std::string_view::npos && base::Trim(line.substr(0, sign)) == key)
            return std::string(base::Trim(line.substr(sign + 1)));
    }
    return {};
}

void GameConfig::GetRegionID(CallBack callBack) { callBack(); }

std::string GameConfig::GetTimeStamp() { return std::to_string((base::Clock::UtcMilliseconds() + 500) / 1000); }

void GameConfig::SetPackMod(PACK_MOD mod) {
    if (engine::Application::Get().isEditor) packMod = mod;
}

RESOURCE_MOD GameConfig::ResMod() {
    resMod = RESOURCE_MOD::MOBILE_PACK;
    return resMod;
}

void GameConfig::SetResMod(RESOURCE_MOD mod) {
    if (engine::Application::Get().isEditor) resMod = mod;
}
