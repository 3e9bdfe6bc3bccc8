/*
 * Reads the small texts that are built into the package, derives platform, encryption, pack type
 * and region from them, and chooses the update server that fits the region. Init goes through the
 * texts in turn and ends with GetRegionID, which needs the configuration that Init has just handed
 * to ServerConfig. The region comes from that configuration, from the player's stored last region
 * or from a web service. In the latter two cases ChooseMainUrl sets the server's address and
 * starts the download of its update information.
 */
#include "resources/storage/GameConfig.h"

#include "base/Clock.h"
#include "base/Error.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "engine/device/Application.h"
#include "engine/device/Preferences.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConst.h"
#include "resources/storage/Loader.h"
#include "resources/storage/ServerConfig.h"
#include "resources/storage/StoredValues.h"

#include <optional>

using ClientLogic::Debug;
using Com::Res::Loader;

namespace {

// Init fills it only from a text that isn't empty; until then BuildSetting finds no key.
base::SharedValue<std::string> builtInConfig{""};

/// A text that is built into the package.
std::optional<std::string> ReadBuiltIn(const char* path) {
    // Nullopt means that there is no such asset, while a blank one gives an empty string. The text
    // is copied out before the asset is destroyed, so the result doesn't depend on it.
    auto* text = engine::BuiltIn::Load<engine::TextAsset>(path);
    if (!text) return std::nullopt;
    std::string content(base::Trim(text->Text()));
    engine::DestroyNow(text);
    return content;
}

// The regions in which the player has been: the last one, and a record of each.

constexpr const char* RegionKey = "PlayerRegionID";

int LastRegion() { return engine::Preferences::Get().GetInt(RegionKey, -1); }

/// -1 when there is none.
int RegionRecord(const std::string& region) {
    // Region "3" has its record under "PlayerRegionID3", next to the plain key that holds the last
    // region.
    const std::string key = RegionKey + region;
    const int record = engine::Preferences::Get().GetInt(key, -1);
    Debug::LogWarning("Prefskey = ", key, " RegionIDNew = ", record);
    return record;
}

/// Goes over to the update server of the region.
void ChooseMainUrl(const std::string& fallback) {
    const std::string region = GameConfig::REGION_ID.Get();
    // REGION_ID has to be set before this runs, because the key is built from it: region "0" reads
    // "MAIN_URL", region "3" reads "MAIN_URL3".
    ServerConfig::MAIN_URL = ServerConfig::GetGameConfig(region == "0" ? "MAIN_URL" : "MAIN_URL" + region, fallback);
    ServerConfig::StartDownLoadResUpdate(AssetsPath::MainUrl(), {}, true);
    Debug::SetLogURL(AssetsPath::PostServerLogUrl());
}

/// The region that the service names, unless the player has a home in another one and none there.
void TakeRegion(const std::string& answer, const std::string& mainUrl) {
    Debug::LogWarning("CHECK_REGION_URL_Str = ", answer);
    const int last = LastRegion();
    Debug::LogWarning("PlayerRegionID = ", last);
    // With last = 2 and the answer "5" the player stays in 2 if a server id is stored,
    // "PlayerRegionID5" has no record and "PlayerRegionID2" has one. An answer that is no number
    // counts as -1 and so as another region, since last isn't -1 at this point.
    const bool staysHome = !StoredValues::HasServerId().empty() && last != -1 &&
                           base::ParseInt32(answer).value_or(-1) != last && RegionRecord(answer) == -1 &&
                           RegionRecord(std::to_string(last)) != -1;
    GameConfig::REGION_ID = staysHome ? std::to_string(last) : answer;
    Debug::LogWarning("GameConfig.REGION_ID = ", GameConfig::REGION_ID.Get());
    ChooseMainUrl(mainUrl);
}

} // namespace

void GameConfig::Init() {
    const engine::Application& application = engine::Application::Get();
    GameConst::BundleIdentifier = application.bundleIdentifier;
    GameConst::CompanyName = application.company;
    GameConst::ProductName = application.product;
    const auto platform = ReadBuiltIn(AssetsPath::PLATFORM_PATH);
    // The platform is the one text that must exist; without the others the defaults of the fields
    // stay.
    if (!platform) throw base::NullReference("the package names no platform");
    PLATFORM_ID = *platform;
    if (const auto encrypt = ReadBuiltIn(AssetsPath::PACK_ENCRYPT_PATH)) IsEncryptPack = *encrypt == "1";
    if (const auto config = ReadBuiltIn(AssetsPath::PACK_GAME_CONFIG); config && !config->empty()) {
        builtInConfig = *config;
        ServerConfig::SetGameConfig(*config);
    }
    resMod = RESOURCE_MOD::MOBILE_PACK;
    if (const auto type = ReadBuiltIn(AssetsPath::PACK_TYPE_PATH)) {
        const auto mod = base::ParseInt32(*type);
        if (!mod) throw base::FormatError("the pack type of the package is no number");
        packMod = static_cast<PACK_MOD>(*mod);
    }
    // Comes after SetGameConfig because it reads its keys from there. When the service is asked,
    // the answer arrives in a later frame, so the region may still change after Init has returned.
    GetRegionID({});
    Debug::LogFormat("Platform：{0}", PLATFORM_ID.Get());
    Debug::LogFormat("PackType：{0}", PackMod());
    Debug::LogFormat("ResType：{0}", ResMod());
    Debug::LogFormat("EncryptType：{0}", IsEncryptPack.load());
    Debug::LogFormat("BundleIdentifier：{0}", application.bundleIdentifier);
}

std::string GameConfig::BuildSetting(std::string_view key) {
    // The lines below are views into this local copy, which therefore has to live as long as the
    // loop.
    const std::string config = builtInConfig.Get();
    for (const std::string_view line : base::SplitAny(config, "\r\n")) {
        // Only the first sign divides: "KEY=a=b" gives "a=b". Lines without one are skipped, and
        // of two lines with the same key the first wins.
        const std::size_t sign = line.find('=');
        if (sign != std::string_view::npos && base::Trim(line.substr(0, sign)) == key)
            return std::string(base::Trim(line.substr(sign + 1)));
    }
    return {};
}

void GameConfig::GetRegionID(CallBack callBack) {
    REGION_ID = ServerConfig::GetGameConfig("REGION_ID", "0");
    // Read before ChooseMainUrl sets another address, to serve as its fallback.
    const std::string mainUrl = ServerConfig::GetGameConfig("MAIN_URL");
    const std::string check = ServerConfig::GetGameConfig("CHECK_REGION_ID", "0");
    Debug::LogWarning("CHECK_REGION_ID = ", check);
    if (check != "1") return callBack();
    if (ServerConfig::GetGameConfig("USE_LAST_LOGIN_REGION", "0") == "1") {
        const int last = LastRegion();
        // Without a record of the last region, the one from the configuration stays.
        if (RegionRecord(std::to_string(last)) != -1) REGION_ID = std::to_string(last);
        ChooseMainUrl(mainUrl);
        return callBack();
    }
    // The time stamp makes the address differ from second to second, so Loader doesn't join this
    // to an older request that is still running.
    const std::string url = ServerConfig::GetGameConfig("CHECK_REGION_URL") + "?data=" + GetTimeStamp();
    Loader::Instance()->StartLoad(url, [=](const base::Variant&, engine::WebRequest* www) {
        // After a failure REGION_ID keeps the configured value and ChooseMainUrl isn't called; the
        // callback runs all the same.
        if (!www)
            Debug::LogWarning("www is null!", url);
        else if (!www->Error().empty())
            Debug::LogWarning("www is error!", www->Error(), url);
        else
            TakeRegion(std::string(base::Trim(www->Bytes())), mainUrl);
        callBack();
    });
}

// Adding 500 rounds to the nearest second: 1499 ms give 1, 1500 ms give 2.
std::string GameConfig::GetTimeStamp() { return std::to_string((base::Clock::UtcMilliseconds() + 500) / 1000); }

void GameConfig::SetPackMod(PACK_MOD mod) {
    if (engine::Application::Get().isEditor) packMod = mod;
}

RESOURCE_MOD GameConfig::ResMod() {
    resMod = RESOURCE_MOD::MOBILE_PACK;
    return resMod;
}

// What is set here lasts until the next call of ResMod, which puts MOBILE_PACK back. IsPack reads
// the field itself and leaves it alone.
void GameConfig::SetResMod(RESOURCE_MOD mod) {
    if (engine::Application::Get().isEditor) resMod = mod;
}
