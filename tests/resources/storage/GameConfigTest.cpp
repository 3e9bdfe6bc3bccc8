/*
 * Checks how the client learns its platform, package kind and region from built-in texts, server
 * settings, stored preferences and a region service. The settings are kept in statics shared by
 * the whole process, so a test that starts the client anew within its body resets them first.
 * Built-in texts have to be in place before GameConfig::Init, and server settings before
 * GetRegionID, which answers through a callback while frames are stepped.
 */
#include "resources/storage/GameConfig.h"

#include "engine/device/Preferences.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ServerConfig.h"
#include "support/game/ClientFolders.h"
#include "support/game/LocalWebServer.h"

namespace {

class GameConfigTest : public testing::Test, protected ClientFolders {
protected:
    // Gives a known start, so that a test without a PackType.txt can tell that the value was left
    // alone.
    GameConfigTest() { GameConfig::packMod = PACK_MOD::FIRST_PACK; }

    /// The configuration is built in; the rest says what else there is.
    void Init(const std::string& config, Texts texts = {{"Config/Platform.txt", " 3 \r\n"}}) {
        // The default platform text has blanks and a line end around the 3, so tests using it also
        // rely on the trimming.
        texts.push_back({"Config/GameConfig.txt", config});
        BuildIn(texts);
        GameConfig::Init();
    }
    /// Whether it called back.
    static bool GetRegion() {
        // False means that StepUntil gave up before the callback came.
        bool done = false;
        GameConfig::GetRegionID([&] { done = true; });
        return StepUntil([&] { return done; });
    }
};

} // namespace

TEST_F(GameConfigTest, ReadsTheTextsOfThePackage) {
    base::LogRecorder log;
    // The platform begins with a byte order mark, KEY has blanks on both sides of its "=", and
    // NOTICE_URL has a second "=" in its value. Mark and blanks are dropped, and a line is split
    // at its first "=" only.
    Init("MAIN_URL=http://update/\nKEY = value \nNOTICE_URL=http://notice/?a=b", {{"Config/Platform.txt", "\xEF\xBB\xBF"
                                                                                                          "40\n"},
                                                                                  {"Config/IsEncrypt.txt", "1\n"},
                                                                                  {"Config/PackType.txt", "2"}});
    EXPECT_EQ(GameConfig::PLATFORM_ID.Get(), "40");
    EXPECT_EQ(GameConfig::PackMod(), PACK_MOD::TOTAL_PACK);
    EXPECT_TRUE(GameConfig::IsEncryptPack);
    EXPECT_EQ(GameConfig::BuildSetting("KEY"), "value");
    EXPECT_EQ(GameConfig::BuildSetting("NOTICE_URL"), "http://notice/?a=b");
    EXPECT_EQ(GameConfig::BuildSetting("NONE"), "");
    EXPECT_EQ(ServerConfig::MAIN_URL.Get(), "http://update/");
    ServerConfig::SetGameConfig("KEY=other");
    EXPECT_EQ(GameConfig::BuildSetting("KEY"), "value") << "downloads don't change what is built in";
    EXPECT_EQ(log.Texts(base::LogType::Log),
              (std::vector<std::string>{"Platform：40", "PackType：TOTAL_PACK", "ResType：MOBILE_PACK",
                                        "EncryptType：True", "BundleIdentifier：com.example.client"}));
}

TEST_F(GameConfigTest, OnlyThePlatformHasToBeThere) {
    Init("");
    EXPECT_EQ(GameConfig::PLATFORM_ID.Get(), "3");
    EXPECT_EQ(GameConfig::PackMod(), PACK_MOD::FIRST_PACK);
    EXPECT_FALSE(GameConfig::IsEncryptPack);
    // Without the reset the platform 3 of the first Init would still be there and could hide that
    // the text is missing.
    base::Statics::Reset();
    EXPECT_THROW(Init("", {}), base::NullReference);
    base::Statics::Reset();
    // PackType.txt may be absent, but if it is there it has to hold a number; "all" is refused
    // instead of being passed over.
    EXPECT_THROW(Init("", {{"Config/Platform.txt", "3"}, {"Config/PackType.txt", "all"}}), base::FormatError);
}

TEST_F(GameConfigTest, AClientIsAMobilePackage) {
    // Outside the editor both wishes are overruled: the client counts as a package, and EMPTY_PACK
    // is read back as FIRST_PACK.
    GameConfig::SetResMod(RESOURCE_MOD::LOCAL_RES);
    GameConfig::SetPackMod(PACK_MOD::EMPTY_PACK);
    EXPECT_TRUE(GameConfig::IsPack());
    EXPECT_EQ(GameConfig::PackMod(), PACK_MOD::FIRST_PACK);
    engine::Application::Get().isEditor = true;
    GameConfig::SetResMod(RESOURCE_MOD::LOCAL_RES);
    GameConfig::SetPackMod(PACK_MOD::EMPTY_PACK);
    EXPECT_FALSE(GameConfig::IsPack());
    EXPECT_EQ(GameConfig::PackMod(), PACK_MOD::EMPTY_PACK);
    // IsPack was false before the two modes were asked for and is true afterwards, although
    // nothing was set in between. Asking can change what is kept, so the order of these lines
    // matters.
    EXPECT_EQ(GameConfig::ResMod(), RESOURCE_MOD::MOBILE_PACK);
    EXPECT_TRUE(GameConfig::IsPack());
}

TEST_F(GameConfigTest, FindsTheRegionAndItsUpdateServer) {
    LocalWebServer server;
    // Three sources compete. Without CHECK_REGION_ID the region stays as configured and MAIN_URL
    // isn't touched. With USE_LAST_LOGIN_REGION the last visited region counts, or 0 if there is
    // none. With a service its answer counts, unless the player has been elsewhere but never
    // there: answer 9 with a visit to 7 gives 7, while visits to 9 and 7 leave it at 9. If the
    // service fails, the configured 4 stays.
    const std::string service = "CHECK_REGION_ID=1\nCHECK_REGION_URL=" + server.Address("/region") + "\n";
    const std::string last = "CHECK_REGION_ID=1\nUSE_LAST_LOGIN_REGION=1\n";
    const struct {
        std::string config;
        const char* answer;       // of the region service
        std::vector<int> visited; // regions; the last one is where the player was last
        const char *region, *mainUrl;
    } cases[] = {
        {"REGION_ID=2\n", "7", {}, "2", "before"},
        {last, "7", {}, "0", "http://all/"},
        {last, "7", {5, 7}, "7", "http://seven/"},
        {service, " 7\r\n", {}, "7", "http://seven/"},
        {service, "0", {}, "0", "http://all/"},
        {service, "9", {}, "9", "http://all/"},
        {service, "9", {7}, "7", "http://seven/"},
        {service, "9", {9, 7}, "9", "http://all/"},
        {"CHECK_REGION_ID=1\nCHECK_REGION_URL=" + server.Address("/none") + "\nREGION_ID=4\n", "7", {7}, "4", "before"},
    };
    for (const auto& [config, answer, visited, region, mainUrl] : cases) {
        // Each case starts from nothing, so the region found in one can't leak into the next.
        base::Statics::Reset(); // the client starts anew
        engine::Application::Get().persistentFolder = root / "private";
        server.Set("/region", answer);
        auto& preferences = engine::Preferences::Get();
        preferences.DeleteAll();
        for (const int id : visited) {
            // Overwritten in each round, so {5, 7} ends with 7 as the last region, while the
            // numbered keys remember both.
            preferences.SetInt("PlayerRegionID", id);
            preferences.SetInt("PlayerRegionID" + std::to_string(id), 1);
        }
        preferences.SetText("Account_HasServerID", visited.empty() ? "" : "12");
        // Only region 7 has an address of its own; regions 0 and 9 fall back to the plain
        // MAIN_URL.
        ServerConfig::SetGameConfig("MAIN_URL=http://all/\nMAIN_URL7=http://seven/\n" + config);
        // Set after the configuration, so that "before" still standing at the end proves that no
        // update server was chosen.
        ServerConfig::MAIN_URL = "before";
        EXPECT_TRUE(GetRegion());
        EXPECT_EQ(GameConfig::REGION_ID.Get(), region) << config;
        EXPECT_EQ(ServerConfig::MAIN_URL.Get(), mainUrl) << config;
    }
}
