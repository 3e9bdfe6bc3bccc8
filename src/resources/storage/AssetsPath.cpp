/*
 * Builds the strings by which the client finds its folders, files and server pages, and ties the
 * package's cipher to the key of the build. Folders start from the paths that Application holds
 * and are joined by plain concatenation, so each part has to bring its own slash. The platform id
 * from GameConfig runs through the pack folders, the server queries and the hashed names of an
 * enciphered package. The device's id is the one value that is made here and kept, in the
 * preferences.
 */
#include "resources/storage/AssetsPath.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/text/Guid.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/device/Web.h"
#include "logic/support/Debug.h"
#include "logic/support/EncryptAPI.h"
#include "resources/crypto/GameCrypto.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ResourceHost.h"
#include "resources/storage/ServerConfig.h"
#include "resources/storage/StoredValues.h"

#include <array>
#include <optional>

using ClientLogic::Debug;
using engine::Application;
using engine::Platform;

namespace {

// The entry that holds the device's id between runs. Under another name, an installed client would
// no longer find the id it has stored.
constexpr const char* DeviceIdKey = "AssetsPath_DeviceUniqueID";

// The slash at the end also matters to IsEncryptPath: "/x/Streaming/" doesn't match a neighbour
// such as "/x/Streaming2/a".
std::string Folder(const base::Path& path) { return path.string() + "/"; }

std::string Escape(const std::string& value) { return engine::Web::Escape(value); }

std::string PlatformId() { return GameConfig::PLATFORM_ID.Get(); }

// Callers go on with a value of their own after this, so an unlisted platform is reported but not
// refused.
void WarnOfPlatform() {
    Debug::LogWarning("��������ȷ�ķ���ƽ̨��",
                      base::EnumOf<Platform>().Print(static_cast<int>(Application::Get().platform)));
}

/// What tells the statistics and log services who asks.
std::string DeviceTail() {
    // Asking for the id may create and save it, so building one of these addresses can write to
    // the preferences.
    return "&code=" + Escape(AssetsPath::GetDeviceUniqueID()) +
           "&dv=" + std::to_string(static_cast<int>(Application::Get().platform)) +
           "&si=" + Escape(StoredValues::ServerId());
}

using Version = std::array<std::int32_t, 4>; // missing parts are -1

// Takes two to four parts: "1" and "1.2.3.4.5" are refused, and so is a part that isn't a number.
std::optional<Version> ParseVersion(std::string_view text) {
    const std::vector<std::string> parts = base::Split(base::Trim(text), ".");
    Version version{-1, -1, -1, -1};
    if (parts.size() < 2 || parts.size() > version.size()) return std::nullopt;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        const auto part = base::ParseInt32(parts[i]);
        // A negative part would be mistaken for the -1 of a missing one.
        if (!part || *part < 0) return std::nullopt;
        version[i] = *part;
    }
    return version;
}

} // namespace

std::string AssetsPath::dataPath() { return Folder(Application::Get().dataFolder); }
std::string AssetsPath::persistentDataPath() { return Folder(Application::Get().persistentFolder); }
std::string AssetsPath::streamingAssetsPath() { return Folder(Application::Get().streamingFolder); }
std::string AssetsPath::RootPath() { return Folder(Application::Get().dataFolder.parent_path()); }
std::string AssetsPath::PackPath() {
    return Application::Get().isPlaying ? streamingAssetsPath() : RootPath() + PACK();
}
// With the platform id "7" this is "Pack7/", while the two folders below give the id a level of
// its own, as in "Patch/7/".
std::string AssetsPath::PACK() { return "Pack" + PlatformId() + "/"; }
std::string AssetsPath::PACK_RESOURCE() { return "PackResource/" + PlatformId() + "/"; }
std::string AssetsPath::PATCH() { return "Patch/" + PlatformId() + "/"; }
// Names a file, not a folder: "Log/ExportLog.ini" below the root.
std::string AssetsPath::LOG_PATH() { return RootPath() + LOG + EXPORT_lOG; }

// An editor shares the folder of the phone it stands in for, Windows that of Android and Mac that
// of iOS. RunPlatform pairs them in the same way, so a change to one switch belongs in the other
// too.
std::string AssetsPath::PlatformPath() {
    switch (Application::Get().platform) {
    case Platform::Android:
    case Platform::WindowsEditor:
        return ANDROID;
    case Platform::IPhone:
    case Platform::MacEditor:
        return IOS;
    default:
        WarnOfPlatform();
        return base::EnumOf<Platform>().Print(static_cast<int>(Application::Get().platform)) + "/";
    }
}
std::string AssetsPath::PrivatePath(std::string_view name) {
    return (persistentDataPath() + PlatformPath()).append(name);
}

// MainUrl sends this number as "v", so the server sees an editor as its phone platform.
int AssetsPath::RunPlatform() {
    switch (Application::Get().platform) {
    case Platform::Android:
    case Platform::WindowsEditor:
        return static_cast<int>(Platform::Android);
    case Platform::IPhone:
    case Platform::MacEditor:
        return static_cast<int>(Platform::IPhone);
    default:
        WarnOfPlatform();
        return static_cast<int>(Application::Get().platform);
    }
}

std::string AssetsPath::GetDataPackPath(const std::string& path) {
    return ResPackPath::Instance()->GetDataUpdatePath(path);
}
std::string AssetsPath::GetResPackPath(const std::string& path) {
    return ResPackPath::Instance()->GetResUpdatePath(path);
}

// Swaps the last name in the path for a hash and keeps the extension. A path that ends in a slash
// has no file name, so the part before that slash is hashed instead.
std::string AssetsPath::GetNewPath(const std::string& filePath) {
    if (!GameConfig::IsEncryptPack) return filePath;
    const std::size_t slash = filePath.rfind('/');
    // Without a slash, npos + 1 wraps to 0 and the whole path is taken.
    std::string stem = filePath.substr(slash + 1);
    // Without a dot, rfind gives npos and the minimum keeps the full length.
    stem.resize(std::min(stem.rfind('.'), stem.size()));
    if (stem.empty() && slash != std::string::npos) stem = filePath.substr(0, slash);
    if (stem.empty()) {
        Debug::LogWarningFormat("fileName is empty:{0}", filePath);
        return filePath;
    }
    // For "ConfigRes/Item.dat" on platform "7" the hashed text is "7_Item", and the number takes
    // the place of "Item". Another prefix or hash would no longer match the names in packages
    // already built.
    return base::Replace(filePath, stem, std::to_string(base::StringHash(PlatformId() + "_" + stem)));
}

// Searches the whole text rather than its beginning, so an address with a scheme in front matches
// too. Files in the private storage count as plain, whatever the build's setting.
bool AssetsPath::IsEncryptPath(std::string_view url) {
    return GameConfig::IsEncryptPack && url.find(streamingAssetsPath()) != std::string_view::npos;
}

std::string AssetsPath::MergeUrl(const std::string& url) {
    for (const char* scheme : {"http://", "https://", "file://"})
        if (url.find(scheme) != std::string::npos) return url;
    return "file://" + url;
}

std::string AssetsPath::MainUrl() {
    return ServerConfig::MAIN_URL.Get() + "?date=" + GetTimePath("yyyymmddhhmmss") +
           "&p=I&c=Server&a=getGroup&gi=" + Escape(PlatformId()) + "&v=" + std::to_string(RunPlatform()) +
           "&app=" + Escape(ServerConfig::LocalAppVersion.Get()) +
           "&res=" + Escape(ServerConfig::LocalResVersion.Get());
}

std::string AssetsPath::StatisticsUrl() {
    return ServerConfig::MAIN_URL.Get() + "?&p=I&c=Device&a=judgeDevice&gi=" + Escape(PlatformId()) + DeviceTail();
}

std::string AssetsPath::StatisticsDailyUrl() {
    return ServerConfig::MAIN_URL.Get() + "?&p=I&c=Device&a=everyday&gi=" + Escape(PlatformId()) + DeviceTail();
}

std::string AssetsPath::PostServerLogUrl() {
    return ServerConfig::MAIN_URL.Get() + "?&p=I&c=Login&a=getServerLog&gi=" + Escape(PlatformId()) + DeviceTail();
}

std::string AssetsPath::UpdateResUrl() {
    return ServerConfig::MAIN_URL.Get() + "?p=I&c=Resource&a=judgeResource&gi=" + Escape(PlatformId());
}
std::string AssetsPath::UpdateVerInfoUrl() {
    return ServerConfig::MAIN_URL.Get() + "?p=I&c=Gamever&a=getVer&gi=" + Escape(PlatformId()) + "&ver=";
}
std::string AssetsPath::GetTimePath(std::string_view format) { return base::DateTime::LocalNow().Format(format); }

bool AssetsPath::CompareVersion(std::string_view oldVer, std::string_view newVer) {
    if (oldVer.empty() || newVer.empty()) {
        Debug::LogFormat(oldVer.empty() ? "oldVer:{0} is Null!" : "newVer:{0} is Null!", newVer);
        return false;
    }
    const auto before = ParseVersion(oldVer), now = ParseVersion(newVer);
    // Arrays compare part by part from the left, and -1 ranks a missing part below 0: {1,10,-1,-1}
    // is less than {1,10,0,-1}. Equal versions give false.
    return before && now && *now > *before;
}

// Tries the stored id, then the one of the host, and last makes one from a checksum of the
// device's name and a new GUID.
std::string AssetsPath::GetDeviceUniqueID() {
    auto& preferences = engine::Preferences::Get();
    if (const std::string known(base::Trim(preferences.GetText(DeviceIdKey))); !known.empty()) return known;
    std::string id = ResourceHost::Get().DeviceUniqueID();
    if (id.empty())
        id = std::to_string(ClientLogic::EncryptAPI::CRC(engine::Device::Get().name)) +
             Utility::NewGuid(&base::Random::Unique);
    // Saving is what keeps a generated id stable, since the GUID would differ at the next call.
    preferences.SetText(DeviceIdKey, id);
    return id;
}

std::string AssetsPath::GetNetInfo() { return ResourceHost::Get().NetInfo(); }

// An empty setting ends in an exception here, before any of the four cipher methods below touches
// its data.
std::string AssetsPath::ENCRYPT_KEY() {
    std::string key = GameConfig::BuildSetting("RES_PACK_KEY");
    if (key.empty())
        throw base::InvalidOperation("the build names no RES_PACK_KEY, so its package can't be deciphered");
    return key;
}

// Gives raw bytes with the filler of AESEncryptBytes, so they must go back through
// DecryptionAssetBundle and not through DecryptionString, which expects Base64.
std::string AssetsPath::EncryptionAssetBundle(std::string_view data) {
    return Utility::GameCrypto::AESEncryptBytes(data, ENCRYPT_KEY(), ENCRYPT_KEY());
}

std::string AssetsPath::DecryptionAssetBundle(std::string_view data) {
    return Utility::GameCrypto::AESDecryptBytes(data, ENCRYPT_KEY(), ENCRYPT_KEY());
}

std::string AssetsPath::EncryptionString(std::string_view _input) {
    return Utility::GameCrypto::AESEncrypt(_input, ENCRYPT_KEY(), ENCRYPT_KEY());
}

std::string AssetsPath::DecryptionString(std::string_view _valueDense) {
    return Utility::GameCrypto::AESDecrypt(_valueDense, ENCRYPT_KEY(), ENCRYPT_KEY());
}
