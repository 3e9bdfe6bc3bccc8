/*
 * Runs the boot against a local server and checks how the Android data file is compared, fetched,
 * replaced and reported. The constructor serves a version, a file and a hash that agree; the tests
 * then change the stored file, the served ones or the network and answer the dialogs that come up.
 */
#include "update/ObbUpdateManager.h"

#include "app/boot/BootTest.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/GameConst.h"

namespace {

class ObbUpdateManagerTest : public BootTest {
protected:
    ObbUpdateManagerTest() {
        Write("package/Android/GameConfig.txt", "OPEN_CHECK_OBB_UPDATE=1\nMAIN_URL=" + server.Address());
        SetMask(GameManager::MASK_CHECK_OBB);
        engine::Application::Get().bundleIdentifier = "our.game";
        server.SetFile("Android/obb/ObbVersion.txt", "12\n");
        server.SetFile(Served, "abc");
        // The MD5 of "abc", so a file passes only with that content.
        server.SetFile("getAndroidMD5", "900150983cd24fb0d6963f7d28e17f72\n");
    }
    /// Whether the player is told, and offered another try.
    bool Fails(const std::string& description) {
        return IsAsked() && Panel().GetClickType() == ClickType::Type1 && HasReport("updateFailed:" + description);
    }
    static constexpr const char* Served = "Android/obb/main.12.our.game.obb";
    static constexpr const char* Stored = "private/obb/our.game/main.12.our.game.obb";
};

} // namespace

TEST_F(ObbUpdateManagerTest, TheServersFileLetsTheBootGoOn) {
    Write(Stored, "abc");
    EXPECT_TRUE(Boot());
    EXPECT_EQ(server.Asked(Served), 0);
    // Of this folder only the part before data/ is kept.
    engine::Application::Get().persistentFolder = "/card/Android/data/our.game/files";
    EXPECT_EQ(ObbUpdateManager::GetObbUrl(), "/card/Android/");
}

TEST_F(ObbUpdateManagerTest, AnotherFileIsReplacedHoweverManyTriesItTakes) {
    Write(Stored, "old");
    // The version becomes part of a file name, so one with a path in it is refused as if there
    // were none.
    server.SetFile("Android/obb/ObbVersion.txt", "../12");
    Start();
    ASSERT_TRUE(Fails("Server lose obbVersion"));

    server.SetFile("Android/obb/ObbVersion.txt", "12");
    server.SetFault(Served, UpdateServer::Fault::Cut);
    Confirm();
    ASSERT_TRUE(Fails("Try download more than 3 and still faild"));
    // The first try and three more.
    EXPECT_EQ(server.Asked(Served), 4);

    server.SetFault(Served, UpdateServer::Fault::None);
    server.SetFile(Served, "a");
    Confirm();
    ASSERT_TRUE(
        Fails("Different MD5(Local  0cc175b9c0f1b6a831c399e269772661  Server  900150983cd24fb0d6963f7d28e17f72)"));
    // Only one request more: a whole file with a wrong hash is not fetched again until the player
    // confirms, and the old one stays in place.
    EXPECT_EQ(server.Asked(Served), 5);
    EXPECT_EQ(base::ReadFile(root / Stored), "old");

    server.SetFile(Served, "abc");
    Confirm();
    ASSERT_TRUE(StepUntil([&] { return log.Contains("GameRestart  delay0"); }));
    EXPECT_EQ(base::ReadFile(root / Stored), "abc");
    EXPECT_EQ(base::ReadFile(root / "private/Android/obb/ObbVersion.txt"), "12");
    EXPECT_FALSE(GameManager::initialize);
    for (int frame = 0; frame < 50; ++frame) engine::Frame::Step(0.02f);
    EXPECT_EQ(Loading().Tips(), ConfigTexts::RESTART_GAME.Get()) << "until the application ends";
}

TEST_F(ObbUpdateManagerTest, WaitsAMinuteForTheNetwork) {
    engine::Application::Get().reachability = engine::Reachability::None;
    Start();
    ObbUpdateManager& obb = ObbUpdateManager::Instance();
    ASSERT_TRUE(StepUntil([&] { return obb.NetWorkDownTime > 0; }));
    // Just short of 60, so that a few frames end the wait.
    obb.NetWorkDownTime = 59.9f;
    ASSERT_TRUE(IsAsked());
    EXPECT_EQ(Panel().GetClickType(), ClickType::Type1);
    EXPECT_EQ(obb.FailedDes(), "NetWork Down");
}
