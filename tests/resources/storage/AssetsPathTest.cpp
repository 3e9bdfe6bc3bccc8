/*
 * Tests how AssetsPath names stored files, chooses folders for the platform, compares versions,
 * completes addresses, identifies the device and builds the addresses of the update server. The
 * results depend on shared state such as GameConfig, ServerConfig, Application, Preferences and
 * the clock, so each test sets what it needs before it asks. Tables of cases hold the expected
 * values, several of them fixed literals because stored names and server queries must not change.
 */
#include "resources/storage/AssetsPath.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "base/Text.h"
#include "client/Register.h"
#include "engine/device/Device.h"
#include "engine/device/NativeBridge.h"
#include "engine/device/Preferences.h"
#include "resources/storage/ServerConfig.h"
#include "support/game/ClientFolders.h"

TEST(AssetsPath, NamesWhatAnEncipheredPackageHolds) {
    ClientFolders client;
    GameConfig::PLATFORM_ID = "3";
    // While packs aren't encrypted, names pass through unchanged and no path counts as encrypted.
    EXPECT_EQ(AssetsPath::GetNewPath("ConfigRes/IntData.dat"), "ConfigRes/IntData.dat");
    EXPECT_FALSE(AssetsPath::IsEncryptPath(AssetsPath::streamingAssetsPath() + "Android/1001"));

    GameConfig::IsEncryptPack = true;
    // The hash is taken over the platform id, an underscore and the name, so the same file is
    // stored under another name on another platform.
    const auto hash = [](const char* text) { return std::to_string(base::StringHash(text)); };
    // Only the last part of a path is hashed, without its extension, which is what follows the
    // last dot. The hash replaces that part wherever its text occurs: in "ab/b" the b inside "ab"
    // changes too.
    const struct {
        const char* path;
        std::string stored;
    } cases[] = {
        {"AssetBundles/", "1293323489/"},
        {"1001", "1795932199"},
        {"Android/", hash("3_Android") + "/"},
        {"IntData.dat", hash("3_IntData") + ".dat"},
        {"ab/b", "a" + hash("3_b") + "/" + hash("3_b")},
        {"a.b.dat", hash("3_a.b") + ".dat"},
        {"", ""},
        {"/", "/"},
    };
    base::LogRecorder log;
    for (const auto& [path, stored] : cases) EXPECT_EQ(AssetsPath::GetNewPath(path), stored) << path;
    // The last two cases have no name to hash; they come back unchanged, each with a warning.
    EXPECT_EQ(log.Texts(base::LogType::Warning),
              (std::vector<std::string>{"fileName is empty:", "fileName is empty:/"}));
    // Hashes are signed, so stored names may begin with a minus. This makes sure that the table
    // covers such a name.
    EXPECT_LT(base::StringHash("3_IntData"), 0) << "the table above has a negative name";

    EXPECT_TRUE(AssetsPath::IsEncryptPath("file://" + AssetsPath::streamingAssetsPath() + "Android/1001"));
    EXPECT_FALSE(AssetsPath::IsEncryptPath("ConfigRes/IntData"));
    EXPECT_FALSE(AssetsPath::IsEncryptPath(AssetsPath::persistentDataPath() + "Android/1001"));
}

TEST(AssetsPath, FollowsThePlatform) {
    ClientFolders client;
    using engine::Platform;
    // Each editor shares folder and code with a phone platform: Windows with Android, Mac with
    // iPhone.
    const struct {
        Platform platform;
        const char* folder;
        int code;
    } cases[] = {
        {Platform::Android, "Android/", 11},
        {Platform::WindowsEditor, "Android/", 11},
        {Platform::IPhone, "iOS/", 8},
        {Platform::MacEditor, "iOS/", 8},
        {Platform::WindowsPlayer, "WindowsPlayer/", 2},
    };
    for (const auto& [platform, folder, code] : cases) {
        engine::Application::Get().platform = platform;
        EXPECT_EQ(AssetsPath::PlatformPath(), folder);
        EXPECT_EQ(AssetsPath::RunPlatform(), code);
    }
    EXPECT_EQ(AssetsPath::RootPath(), client.root.Path() + "/");
    EXPECT_EQ(AssetsPath::PackPath(), AssetsPath::streamingAssetsPath());
    // Outside play mode the packs are taken from Pack0 below the root instead of the streaming
    // assets.
    engine::Application::Get().isPlaying = false;
    EXPECT_EQ(AssetsPath::PackPath(), client.root.Path() + "/Pack0/");
}

TEST(AssetsPath, ComparesVersions) {
    // Parts compare as numbers, so 1.10 is newer than 1.9, and outer spaces are ignored. An
    // additional part makes 1.2.0 newer than 1.2, but a fifth part doesn't count. A part that is
    // no number, or a negative one, makes the answer false.
    const struct {
        const char *before, *now;
        bool isNewer;
    } cases[] = {
        {"1.2", "1.2.0", true},  {"1.9", "1.10", true},  {"1.10", "1.9", false},          {" 1.2 ", "1.3", true},
        {"1", "2", false},       {"1.2", "1.2", false},  {"1.2.0", "1.2", false},         {"1.2.3.4", "1.2.3.5", true},
        {"1.2", "1.3.x", false}, {"1.2", "1.-3", false}, {"1.2.3.4", "1.2.3.4.5", false},
    };
    for (const auto& [before, now, isNewer] : cases)
        EXPECT_EQ(AssetsPath::CompareVersion(before, now), isNewer) << before << " " << now;
    base::LogRecorder log;
    // An empty version on either side is never an update, and each such call logs one line.
    EXPECT_FALSE(AssetsPath::CompareVersion("", "1.2"));
    EXPECT_FALSE(AssetsPath::CompareVersion("1.2", ""));
    EXPECT_EQ(log.Texts(), (std::vector<std::string>{"oldVer:1.2 is Null!", "newVer: is Null!"}));
}

TEST(AssetsPath, CompletesAddresses) {
    for (const char* url : {"http://host/a", "https://host/a", "file:///a", "/a?to=http://host"})
        EXPECT_EQ(AssetsPath::MergeUrl(url), url);
    EXPECT_EQ(AssetsPath::MergeUrl("/data/a"), "file:///data/a");
}

TEST(AssetsPath, KeepsTheIdOfTheDevice) {
    ClientFolders client;
    RegisterClient();
    auto& preferences = engine::Preferences::Get();
    engine::Device::Get().name = "abc";
    const std::string id = AssetsPath::GetDeviceUniqueID();
    // Five digits of the name's hash are followed by a random identifier of 36 characters. Its
    // dashes at 8, 13, 18 and 23 therefore stand at 13, 18, 23 and 28, and its version digit moves
    // from 14 to 19.
    ASSERT_EQ(id.size(), 5u + 36u) << id;
    EXPECT_EQ(id.substr(0, 5), "73029") << "the hash of the device's name";
    for (const std::size_t place : {13u, 18u, 23u, 28u}) EXPECT_EQ(id[place], '-') << id;
    EXPECT_EQ(id[19], '4') << "a random one: " << id;
    EXPECT_EQ(AssetsPath::GetDeviceUniqueID(), id);
    // A stored id is trimmed when it is read, but the stored text isn't rewritten.
    preferences.SetText("AssetsPath_DeviceUniqueID", " known ");
    EXPECT_EQ(AssetsPath::GetDeviceUniqueID(), "known");
    EXPECT_EQ(preferences.GetText("AssetsPath_DeviceUniqueID"), " known ");
    // A blank entry counts as none, so each round makes a new id. The seed is the same every time,
    // so the ids may not rest on base::Random alone.
    for (std::set<std::string> ids{id}; ids.size() < 4;) {
        base::Random::Seed(1); // as two devices may happen to begin
        preferences.SetText("AssetsPath_DeviceUniqueID", "  ");
        ASSERT_TRUE(ids.insert(AssetsPath::GetDeviceUniqueID()).second);
    }
    // With nothing stored, the answer of the native side is preferred to a made-up id, and it is
    // stored for later calls.
    preferences.DeleteAll();
    engine::NativeBridge::Get().SetAnswer("com.example.androidnative.Player.currentActivity", "GetDeviceUniqueID",
                                          [](const auto&) { return "of the SDK"; });
    EXPECT_EQ(AssetsPath::GetDeviceUniqueID(), "of the SDK");
    EXPECT_EQ(preferences.GetText("AssetsPath_DeviceUniqueID"), "of the SDK");
}

TEST(AssetsPath, AsksTheUpdateServer) {
    ClientFolders client;
    // A stopped clock makes the date in the main address predictable. It has to be set, like the
    // settings below, before the table is built, because the addresses are made right there.
    base::Clock::SetManual(0, base::DateTime{2024, 3, 3, 14, 5, 9}.ToUnixMilliseconds());
    GameConfig::PLATFORM_ID = "3";
    ServerConfig::MAIN_URL = "http://update/";
    ServerConfig::LocalAppVersion = "1.2";
    ServerConfig::LocalResVersion = "3.4";
    engine::Preferences::Get().SetText("AssetsPath_DeviceUniqueID", "me");
    engine::Preferences::Get().SetText("Account_LastServerID", "12");
    // gi carries the platform id, code the stored device id, si the last server, and v or dv the
    // code of the running platform, 11.
    const std::pair<std::string, const char*> cases[] = {
        {AssetsPath::MainUrl(), "?date=20240503020509&p=I&c=Server&a=getGroup&gi=3&v=11&app=1.2&res=3.4"},
        {AssetsPath::StatisticsUrl(), "?&p=I&c=Device&a=judgeDevice&gi=3&code=me&dv=11&si=12"},
        {AssetsPath::StatisticsDailyUrl(), "?&p=I&c=Device&a=everyday&gi=3&code=me&dv=11&si=12"},
        {AssetsPath::PostServerLogUrl(), "?&p=I&c=Login&a=getServerLog&gi=3&code=me&dv=11&si=12"},
        {AssetsPath::UpdateResUrl(), "?p=I&c=Resource&a=judgeResource&gi=3"},
        {AssetsPath::UpdateVerInfoUrl(), "?p=I&c=Gamever&a=getVer&gi=3&ver="},
    };
    for (const auto& [url, query] : cases) EXPECT_EQ(url, std::string("http://update/") + query);
    // The clock is shared, so it is set going again for the tests that follow.
    base::Clock::SetAutomatic();
}
