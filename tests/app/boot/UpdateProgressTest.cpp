/*
 * Shows what the player sees during an update and what is left when it ends. No download runs:
 * after a complete boot the tests write progress and results straight into the shared update
 * manager, step two frames so that the client looks at them, and read the loading panel, the
 * reports and the files. Values stay in the manager from one step to the next, so a test has to
 * clear a state before it shows another.
 */
#include "app/boot/BootTest.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "engine/device/Preferences.h"
#include "media/sound/MediaManager.h"
#include "support/game/PackArchive.h"
#include "ui/panels/PanelManager.h"
#include "update/ResUpdateManager.h"
#include "update/ServerOption.h"

namespace {

/// A client that has started, with an update under way. The test publishes what the download threads would.
class UpdateProgressTest : public BootTest {
protected:
    void Begin() {
        ASSERT_TRUE(Boot());
        Game().startUpdate = true;
    }
    /// The download is looked at in every second frame.
    static void Watch() {
        for (int i = 0; i < 2; ++i) engine::Frame::Step(engine::Time::FixedDelta());
    }
    static ResUpdateManager& Patch() { return ResUpdateManager::Instance(); }
};

} // namespace

TEST_F(UpdateProgressTest, ShowsHowFarTheDownloadIs) {
    Begin();
    Patch().ThreadNum = 3;
    // 1536 * 1024 bytes are 1.5 MB and 3 << 20 bytes are 3 MB, which puts the bar at one half. A
    // whole number is shown without decimals.
    Patch().DownLoadedSize = 1536 * 1024;
    Patch().TotalDownLoadSize = 3 << 20;
    Watch();
    EXPECT_EQ(Loading().Tips(), "正在更新补丁包 1.5 MB/3 MB...");
    EXPECT_FLOAT_EQ(Loading().Value(), 0.5f);

    // The download sizes are still set, but unpacking goes before them: the bar now shows 3 of 4
    // checked, which is 0.75.
    Patch().isUnPacking = true;
    Patch().CheckSize = 3;
    Patch().TotalCheckSize = 4;
    Watch();
    EXPECT_EQ(Loading().Tips(), "正在解压资源，请稍候 ...");
    EXPECT_FLOAT_EQ(Loading().Value(), 0.75f);

    Patch().isUnPacking = false;
    Patch().NeedUpdate = true;
    // Exactly 1024 bytes are still shown in bytes, while 2048 become 2 KB.
    Patch().BytesReceived = 1024;
    Patch().TotalBytesToReceive = 2048;
    Watch();
    EXPECT_EQ(Loading().Tips(), "正在下载必要资源 1024 B/2 KB...") << "a unit counts from more than one on";

    // Without a network the tip changes but the bar stays about where it was, at 1024 of 2048.
    engine::Application::Get().reachability = engine::Reachability::None;
    Patch().NetWorkDown = true;
    Patch().NetWorkDownTime = 30;
    Watch();
    EXPECT_EQ(Loading().Tips(), "无法连接到服务器，请检查您的网络连接。");
    EXPECT_NEAR(Loading().Value(), 0.5f, 0.01f);
    EXPECT_EQ(Patch().NetWorkState, engine::Reachability::None);

    // A finished download is seen even when there was nothing to show.
    Patch().NetWorkDown = false;
    Patch().BytesReceived = 0;
    Patch().PatchUpdateComplete = true;
    Watch();
    EXPECT_FALSE(Game().startUpdate);
}

TEST_F(UpdateProgressTest, TellsOfALostNetworkOnce) {
    Begin();
    Patch().NetWorkDown = Patch().IsNetWorkDownOverTime = true;
    Watch();
    EXPECT_TRUE(PanelManager::Current()->UpdateTips()->isRender);
    EXPECT_EQ(engine::Preferences::Get().GetText("failed_des"), "network overtime");
    EXPECT_TRUE(HasReport("updateFailed:network overtime"));
    // The flags stay set for all these looks, so a report made at each of them would raise the
    // count above 1.
    for (int i = 0; i < 20; ++i) Watch();
    EXPECT_EQ(std::ranges::count(server.Reports(), "updateFailed:network overtime"), 1);
}

TEST_F(UpdateProgressTest, SavesTheNewVersions) {
    Begin();
    ServerConfig::ServerAppVersion = "1.1";
    ServerConfig::ServerResVersion = "1.3";
    Patch().ResVersionCompare = Patch().NeedSaveVersion = Patch().PatchUpdateComplete = true;
    Watch();
    EXPECT_EQ(base::ReadFile(root / "private/Android/ResVersion.txt"), "1.3");
    EXPECT_EQ(ServerConfig::LocalAppVersion, "1.1");
    EXPECT_TRUE(HasReport("updateSuccess:"));
}

TEST_F(UpdateProgressTest, LetsThePlayerGoOnWithTheTailPacks) {
    Begin();
    GameConfig::packMod = PACK_MOD::FIRST_PACK;
    // Three letters are no readable pack, so the first look has to complain. The four looks after
    // it find the same file and must stay silent.
    Write("private/Android/AssetBundles/tail1", "cut");
    Patch().Tail.SetDownLoaded("tail1");
    Patch().Tail.SetDownLoaded("tail2"); // hasn't arrived
    for (int i = 0; i < 5; ++i) Watch();
    EXPECT_EQ(std::ranges::count_if(log.Texts(), [](const auto& line) { return line.starts_with("The pack tail"); }),
              1);
    Write("private/Android/AssetBundles/tail1", PackArchive({{"AssetBundles/5", "five"}}));
    const base::Path whole = root / "private/Android/AssetBundles/tail1";
    // Moves the file's time on by a second, so that it differs from the damaged one even when both
    // were written within the same tick of the file system's clock.
    std::filesystem::last_write_time(whole, std::filesystem::last_write_time(whole) + std::chrono::seconds(1));
    Watch();
    // The whole pack has been taken in and leaves the list, while the one that never arrived goes
    // on waiting.
    EXPECT_EQ(Patch().Tail.TailPackNeedInitList(), std::vector<std::string>{"tail2"});

    // The player waits for them in front of the loading panel, in silence.
    Man::Media()->Mute(true);
    Game().StartTailUpdateByHand = Game().AutoCloseLoading = true;
    Game().ShowUpdateProgress(true, "waiting", true);
    Patch().TailPackUpdateComplete = Patch().NeedSaveVersion = true;
    Watch();
    EXPECT_EQ(Man::Media()->GetVolumeSetting(SOUND_TYPE::FX), 1);
    EXPECT_TRUE(HasReport("TailUpdateComplete:"));
    EXPECT_TRUE(StepUntil([] { return !Loading().IsShow(); }));
}
