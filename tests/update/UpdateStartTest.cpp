/*
 * Starts the client with damaged private folders, incomplete packages and update servers that
 * fail, and checks which version it ends up running. Tests arrange files, mask and server first,
 * then call Boot where a session should come up, or Start where the client should stop at a
 * question or give up. A published script writes its version into Log, and Heard reads that back
 * as proof of what really runs. Later checks come either through GameReturnCheckUpdate, whose
 * question can be held back until the login, or through the two restart flags, which end the
 * session and begin another.
 */
#include "app/boot/BootTest.h"
#include "engine/canvas/Widgets.h"
#include "engine/device/Preferences.h"
#include "platform/PelwinSdk.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "support/game/PackArchive.h"
#include "update/InstalledFiles.h"
#include "update/ResCopyManager.h"
#include "update/ResUpdateManager.h"

#include <array>
#include <functional>
#include <random>

namespace {

/// A start of the client with a private folder or an update server that isn't in order.
class UpdateStartTest : public BootTest {
protected:
    /// A version with other scripts, file by file.
    void Publish(const std::string& version, const std::string& script) {
        // The scripts are the only file in the manifest, so an update consists of this one bundle.
        // Its digest and size are taken from the bytes that the server hands out.
        const std::string scripts = BundleOf({{"Main.lua.bytes", script}});
        Write("published", scripts);
        const std::string digest = UpdateFiles::GetFileMD5(root / "published").value();
        server.SetFile("Android/AssetBundles/Lua/Lua.vexa3d", scripts);
        server.SetFile("Android/Record/DataManifest.json", "{}");
        server.SetFile("Android/Record/ResManifest.json",
                       R"({"Lua/Lua.vexa3d":{"M":")" + digest + R"(","S":")" + std::to_string(scripts.size()) + "\"}}");
        server.SetFile("Android/ResVersion.txt", version);
    }
    /// Version 1.3 has come out while he played.
    bool ReturnsToAnUpdate() {
        SetMask(GameManager::MASK_CHECK_UPDATE);
        // The digest "packaged" can't equal a real one, so the published scripts count as changed.
        Write("package/Android/Record/ResManifest.json", R"({"Lua/Lua.vexa3d":{"M":"packaged","S":"1"}})");
        if (!Boot()) return false;
        // Published only after the start, so the running session still has the packaged scripts.
        // On return the client knows of 1.3, but the question may not be ready yet; callers wait
        // for that themselves.
        Publish("1.3", "function Main() Log = '1.3' end");
        Game().GameReturnCheckUpdate(false, false);
        return StepUntil([] { return ServerConfig::ServerResVersion == "1.3"; });
    }
    /// As when a script asks for a new session.
    static bool StartsAgain() {
        Game().isDestoryStartMgr = Game().isReStartMgr = true;
        // The session must be seen to end first. It is still up when the flags are set, so the
        // second wait alone would succeed at once.
        return StepUntil([] { return !GameManager::initialize; }) && StepUntil([] { return GameManager::initialize; });
    }
};

} // namespace

TEST_F(UpdateStartTest, ADamagedPrivateFolderIsCopiedAgain) {
    Write("package/Android/Record/DataManifest.json", R"({"ConfigRes/TableConfig.dat":{"M":"old","S":"1"}})");
    const std::string zeros(64, '\0');
    Write("private/preferences.json", zeros);
    Write("private/Android/AppVersion.txt", "1.0");
    Write("private/Android/ResVersion.txt", zeros);
    Write("private/Android/GameConfig.txt", zeros);
    Write("private/Android/Record/ResManifest.json", "{\"1\":");
    // It would count more than the package's.
    Write("private/Android/Record/DataManifest.json", R"({"ConfigRes/TableConfig.dat":{"M":"new","S":"99"}})");
    // This agrees with the package's manifest and not with the private one beside it.
    Write("private/Android/Record/DataManifest.json.copy", R"({"ConfigRes/TableConfig.dat":{"M":"old","S":"1"}})");
    // Three bytes, which fits neither the 99 of the private manifest nor the 1 of the package's.
    Write("private/Android/ConfigRes/TableConfig.dat", "cut");

    ASSERT_TRUE(Boot()) << Loading().Tips();
    for (const char* file :
         {"ResVersion.txt", "GameConfig.txt", "Record/ResManifest.json", "ConfigRes/TableConfig.dat"})
        EXPECT_TRUE(log.Contains("The private file " + std::string(file) + " is damaged and dropped")) << file;
    EXPECT_TRUE(log.Contains("the preferences are damaged"));
    // The private version file held only zeros, so this value has to come from the package.
    EXPECT_EQ(ServerConfig::LocalResVersion, "1.2");
    EXPECT_FALSE(log.Contains("configuration file TableConfig")) << "that of the package is whole";
}

TEST_F(UpdateStartTest, GoesOnWithoutTheServersVersion) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    server.SetFile("Android/ResVersion.txt", "<html>out of order</html>");
    // A full answer has three parts: version, address and text. This one has two, so even a
    // version as high as 9.0 may not send the player to the store.
    server.SetFile("getGroupVersion", "9.0|http://store/"); // too short to count
    EXPECT_TRUE(Boot()) << Loading().Tips();
    EXPECT_FALSE(Panel().isRender);
}

TEST_F(UpdateStartTest, AFailedUpdateCanBeTriedAgain) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    // Patches are switched on, but the server has no patch record yet, which is what makes the
    // update fail.
    server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=1");
    server.SetFile("Android/StartVersion.txt", "1.0");
    server.SetFile("Android/ResVersion.txt", "1.3");
    Start();
    ASSERT_TRUE(IsAsked()) << Loading().Tips();
    // Position 0 means that the question begins with these words, whatever follows them.
    EXPECT_EQ(Question().find("当前网络较差"), 0u);
    EXPECT_TRUE(HasReport("updateFailed:download patch info record fail"));
    EXPECT_FALSE(GameManager::initialize);

    // Without a network the confirmation is turned down and the question stays. With one it closes
    // and the download is tried again, which fails anew because the record is still absent.
    engine::Application::Get().reachability = engine::Reachability::None;
    Confirm();
    EXPECT_TRUE(Panel().isRender) << "there is no use in it yet";
    engine::Application::Get().reachability = engine::Reachability::Carrier;
    Confirm();
    EXPECT_FALSE(Panel().isRender);
    ASSERT_TRUE(IsAsked()) << "it is still away";

    // The record can be read now, but its only step leads from 1.0 to 1.2 and none leads on from
    // 1.2 to 1.3. With no patch to load, the client starts with what it has.
    server.SetFile("Android/PatchRecord.txt", "1.0_1.2=1+a");
    Confirm();
    EXPECT_TRUE(StepUntil([] { return GameManager::initialize; })) << Loading().Tips();
    EXPECT_FALSE(Panel().isRender);
}

TEST_F(UpdateStartTest, NewScriptsRunAfterTheUpdateAndAgainAfterAReturn) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    Write("package/Android/Record/ResManifest.json", R"({"Lua/Lua.vexa3d":{"M":"packaged","S":"1"}})");
    Publish("1.3", "function Main() Log = '1.3' end");
    ASSERT_TRUE(Boot()) << Loading().Tips();
    EXPECT_EQ(Heard(), "1.3");
    EXPECT_TRUE(HasReport("updateStart:") && HasReport("updateSuccess:"));
    EXPECT_FALSE(Panel().isRender);

    Publish("1.4", "function Main() Log = '1.4' end");
    server.SetFile("getVer", "More monsters.");
    Game().GameReturnCheckUpdate(false, false);
    // The question is prepared but held back until the login. Its last line comes from the server,
    // so the wait is for the text as well as for the flag.
    ASSERT_TRUE(StepUntil([] { return Panel().WaitShow && Question().ends_with("monsters."); }));
    // The first version is the one that the update installed, not the 1.2 of the package.
    EXPECT_EQ(Question(), "当前版本 Res v1.3最新版本 Res v1.4\nMore monsters.");
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    // Confirming ends the session within the call, which is why the next line can check it without
    // a step. The new session then loads the scripts of 1.4.
    Confirm();
    EXPECT_FALSE(GameManager::initialize) << "the session has ended";
    ASSERT_TRUE(StepUntil([] { return GameManager::initialize; })) << Loading().Tips();
    EXPECT_EQ(Heard(), "1.4");
}

TEST_F(UpdateStartTest, AnUpdateThatKeepsItFromStartingComesAgainOnce) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    Write("package/Android/Record/ResManifest.json", R"({"Lua/Lua.vexa3d":{"M":"packaged","S":"1"}})");
    // The download itself is in order; the script fails when it runs, so fetching the same file
    // again can't help.
    Publish("1.3", "function Main() error('broken') end");
    Start();
    ASSERT_TRUE(StepUntil([] { return AppFacade::Instance().GameMgr() && Game().HasGivenUp(); }));
    EXPECT_NE(Loading().Tips().find("broken"), std::string::npos);
    // Once for the update and once for the single renewal. A third request would mean that the
    // client goes round in circles.
    EXPECT_EQ(server.Asked("Android/AssetBundles/Lua/Lua.vexa3d"), 2);
    EXPECT_FALSE(InstalledFiles::Renew()) << "the next start knows that its files aren't to blame";
    // From here the answers hang on the version that the server names, and on what the steps
    // before have left behind. 1.3 has had its renewal, an empty version counts as unknown, and
    // EndRenewal(false) doesn't wipe the memory of 1.3. Only 1.2, a different version, is granted
    // a new attempt.
    ServerConfig::ServerResVersion = "";
    EXPECT_FALSE(InstalledFiles::Renew()) << "nobody knows whether another version can be had";
    InstalledFiles::EndRenewal(false);
    ServerConfig::ServerResVersion = "1.3";
    EXPECT_FALSE(InstalledFiles::Renew()) << "a start without the server has forgotten nothing";
    ServerConfig::ServerResVersion = "1.2";
    EXPECT_TRUE(InstalledFiles::Renew()) << "it was withdrawn, and the one before starts";
}

TEST_F(UpdateStartTest, HalfAnUpdateIsFinishedEvenWithoutTheServersSettings) {
    Write("package/Android/Record/ResManifest.json", R"({"Lua/Lua.vexa3d":{"M":"packaged","S":"1"}})");
    Publish("1.3", "function Main() Log = '1.3' end");
    InstalledFiles::BeginUpdate("1.3", InstalledFiles::Way::FileByFile); // and then the program ends
    // Without settings from the server, nothing but the mark left by BeginUpdate can lead the
    // client to finish the update.
    server.SetReply("");
    ASSERT_TRUE(Boot()) << Loading().Tips();
    EXPECT_EQ(Heard(), "1.3");
}

TEST_F(UpdateStartTest, ASecondReturnLeavesTheSessionAlone) {
    ASSERT_TRUE(ReturnsToAnUpdate()) << Loading().Tips();
    for (int i = 0; i < 2; ++i) Panel().ShowUpdate(); // the two checks overlap
    ASSERT_TRUE(StepUntil([] { return Panel().WaitShow; }));
    // Both clocks have to move: the frames advance the game, and the sleep gives the server's
    // answers real time to arrive. The check stands inside the loop because an update that began
    // and ended in between would escape one made afterwards.
    for (int i = 0; i < 200; ++i) {
        engine::Frame::Step(0.01f);
        ASSERT_FALSE(Game().startUpdate) << "he hasn't been asked";
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

TEST_F(UpdateStartTest, AnotherReturnLeavesARunningUpdateAlone) {
    const std::string scripts = "Android/AssetBundles/Lua/Lua.vexa3d";
    // The fault is set before the scripts are published. It doesn't hinder the start, which runs
    // on the packaged ones.
    server.SetFault(scripts, UpdateServer::Fault::Stall);
    ASSERT_TRUE(ReturnsToAnUpdate()) << Loading().Tips();
    Game().GameReturnCheckUpdate(false, true);
    // The request has reached the server, so the update is under way when the next return comes.
    // That return must neither break it off nor start another.
    ASSERT_TRUE(StepUntil([&] { return server.Asked(scripts) == 1; }));
    Game().GameReturnCheckUpdate(false, false);
    for (int i = 0; i < 100; ++i) engine::Frame::Step(0.01f), usleep(1000);
    server.SetFault(scripts, UpdateServer::Fault::None);
    ASSERT_TRUE(StepUntil([] { return GameManager::initialize; })) << Loading().Tips();
    EXPECT_EQ(Heard(), "1.3");
}

TEST_F(UpdateStartTest, AScriptMayShowTheProgressBeforeItAsks) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    ASSERT_TRUE(Boot()) << Loading().Tips();
    // The progress is already on show when the check begins, and this must not keep the check from
    // coming to an end.
    Game().ShowUpdateProgress(true, "looking", true);
    Game().GameReturnCheckUpdate(false, false);
    EXPECT_TRUE(StepUntil([] { return !Game().startUpdate; }));
}

TEST_F(UpdateStartTest, ThePlayerWhomTheSdkLetsInEarlyHearsOfTheUpdate) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    Write("package/Android/Record/ResManifest.json", R"({"Lua/Lua.vexa3d":{"M":"packaged","S":"1"}})");
    ASSERT_TRUE(Boot()) << Loading().Tips();
    engine::Frame::Step(0.01f);
    Publish("1.3", "function Main() Log = '1.3' end");
    Game().GameReturnCheckUpdate(false, false);
    // The login comes directly after the check was started, with no frame in between. The question
    // then has no later login to wait for and must appear as soon as it is ready.
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    EXPECT_TRUE(IsAsked());
}

TEST_F(UpdateStartTest, AfterAnyEveningTheNextSessionHasTheNewestVersion) {
    using engine::Reachability;
    using enum UpdateServer::Fault;
    SetMask(GameManager::MASK_CHECK_UPDATE);
    Write("package/Android/Record/ResManifest.json", R"({"Lua/Lua.vexa3d":{"M":"packaged","S":"1"}})");
    ASSERT_TRUE(Boot()) << Loading().Tips();

    // A fixed seed gives the same numbers on each run, so a course that failed can be played
    // again. The remainder is used because the standard leaves the results of its distributions to
    // the library.
    std::mt19937 random(1);
    const auto any = [&](unsigned count) { return random() % count; };
    Reachability& network = engine::Application::Get().reachability;
    // The version of the package; it stays the newest until the first "published" event.
    std::string newest = "1.2", course;
    const std::string files[] = {"Android/ResVersion.txt", "Android/Options.txt", "Android/Record/ResManifest.json",
                                 "Android/AssetBundles/Lua/Lua.vexa3d"};
    const std::pair<const char*, std::function<void()>> events[] = {
        {"published",
         [&] {
             // Skips the "1." and counts up the rest: "1.2" gives 2 + 1 and so "1.3", and "1.9"
             // becomes "1.10".
             newest = "1." + std::to_string(std::stoi(newest.substr(2)) + 1);
             Publish(newest, "function Main() Log = '" + newest + "' end");
         }},
        {"returned", [&] { Game().GameReturnCheckUpdate(any(2) == 0, any(2) == 0); }},
        {"confirmed", [] { Panel().isRender ? Confirm() : void(); }},
        {"restarted", [] { Game().isDestoryStartMgr = Game().isReStartMgr = true; }},
        {"a fault",
         [&] {
             // One choice in four is None, which lifts a fault set earlier. Stall isn't among
             // them, so no event leaves a request hanging for good.
             server.SetFault(files[any(4)], std::array{Cut, Broken, Page, None}[any(4)]);
         }},
        {"let in", [&] { PelwinSdk::Instance().SetIsLoginSuccess(any(2) == 0); }},
        {"the network", [&] { network = any(2) == 0 ? Reachability::None : Reachability::LocalNetwork; }},
    };
    const auto isCalm = [] {
        // This changes what it looks at: a question that is up gets confirmed, so waiting for calm
        // also leads the client through whatever it asks.
        if (Panel().isRender) Confirm();
        return GameManager::initialize && !Game().startUpdate;
    };
    // Nothing is reset between evenings, so each one begins with the session, login and files that
    // the last one left. An evening has eight events with 0 to 59 frames after each, so that the
    // next can fall into the middle of a check or a download.
    for (int evening = 0; evening < 4; ++evening) {
        for (int i = 0; i < 8; ++i) {
            const auto& [name, happen] = events[any(std::size(events))];
            course += name + std::string(", ");
            happen();
            for (auto frames = any(60); frames > 0; --frames) engine::Frame::Step(0.01f), usleep(500);
        }
        // A failure below prints all events so far, those of earlier evenings included.
        SCOPED_TRACE(course);
        // The newest version can be demanded only when the server answers properly and the network
        // is there. What was published and who is logged in stay as they are.
        for (const std::string& file : files) server.SetFault(file, None);
        network = Reachability::LocalNetwork;
        // Whatever is still running has to end first, or the check below could meet an update in
        // progress.
        ASSERT_TRUE(StepUntil(isCalm)) << Loading().Tips();
        Game().GameReturnCheckUpdate(false, false);
        // Knowing the version isn't enough, as a question or an update may still be open.
        ASSERT_TRUE(StepUntil([&] { return ServerConfig::ServerResVersion == newest && isCalm(); }));
        ASSERT_TRUE(StartsAgain()) << Loading().Tips();
        // The packaged script leaves no version in Log, so without a publication the text is
        // empty.
        EXPECT_EQ(Heard(), newest == "1.2" ? "" : newest);
    }
}

TEST_F(UpdateStartTest, ARestartWaitsForItsOwnCheck) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    ASSERT_TRUE(Boot());
    // All three parts are there, so this sends the player to the store. The server says so only
    // after the first session is up, whose finished check must not let the second session in.
    server.SetFile("getGroupVersion", "1.1|http://store/|There is a new one.");
    Game().isDestoryStartMgr = Game().isReStartMgr = true;
    ASSERT_TRUE(IsAsked());
    // Time alone changes nothing: while the question is unanswered, the check counts as running
    // and no session begins.
    for (int i = 0; i < 100; ++i) engine::Frame::Step(0.01f);
    EXPECT_FALSE(GameManager::initialize);
    EXPECT_TRUE(Game().startUpdate);
}

TEST_F(UpdateStartTest, ARestartForgetsTheReturnThatItCutsOff) {
    ASSERT_TRUE(ReturnsToAnUpdate()) << Loading().Tips();
    // The restart makes a check of its own and installs 1.3. The question left from the return
    // would offer what is already running, and the login below would bring it up.
    ASSERT_TRUE(StartsAgain()) << Loading().Tips();
    EXPECT_EQ(Heard(), "1.3");
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    EXPECT_FALSE(Panel().isRender) << "the question about that update is out of date";
}

TEST_F(UpdateStartTest, ThePlayerCanWaitForTheTailPacks) {
    // No test step loads this bundle as an object, so plain text will do for its content.
    const std::string pack = PackArchive({{"AssetBundles/5", "five"}}), folder = "Android/TailResource/SpiltResource/";
    Write("published", pack);
    server.SetFile(folder + "s1", pack);
    server.SetFile(folder + "AssetsBundleMd5.txt",
                   "s1=" + UpdateFiles::GetFileMD5(root / "published").value() + "+" + std::to_string(pack.size()));
    server.SetFile(folder + "SplitTailPackRecord.txt", "s1=5");
    Write("package/Android/FirstPackList.txt", "AssetBundles/1");
    SetMask(0x20);
    ASSERT_TRUE(Boot());
    EXPECT_TRUE(Panel().OfferTailPack());
    Confirm();
    EXPECT_FALSE(Game().startUpdate) << "a whole package has nothing to wait for";

    // Now the client counts as one with a small package. The flag is cleared as well, so that the
    // second offer starts afresh after the one that was confirmed above.
    GameConfig::packMod = PACK_MOD::FIRST_PACK;
    Panel().AlreadyStartTailUpdate = false;
    EXPECT_TRUE(Panel().OfferTailPack());
    Confirm();
    EXPECT_TRUE(Game().startUpdate);
    ASSERT_TRUE(IsAsked());
    // The archive, its digest and its record are on the server, but the list of tail bundles
    // isn't. Adding it is all that the second attempt needs.
    EXPECT_TRUE(HasReport("updateFailed:download server tail pack list fail"));

    server.SetFile("Android/TailResource/TailPackList.txt", "5");
    Confirm();
    EXPECT_TRUE(HasReport("TailUpdateComplete:"));
    EXPECT_FALSE(Game().startUpdate);
    EXPECT_TRUE(Com::Res::PackResourceManager::IsInAssetsBundleList("5"));
}

TEST_F(UpdateStartTest, ANewerPackageWipesADamagedStorageToo) {
    // Older than the program in the package. Together with the empty version file below, the
    // folder is both outdated and damaged, and the wipe must win over a mere repair.
    Write("private/Android/AppVersion.txt", "0.9");
    Write("private/Android/ResVersion.txt", "");
    Write("private/Android/AssetBundles/old", "of the old program");
    // This note has to go along with the files. If it stayed, the client would take the tail packs
    // for complete after they had been wiped.
    engine::Preferences::Get().SetInt("DownloadTailPackComplete", 1);
    ASSERT_TRUE(Boot());
    EXPECT_FALSE(std::filesystem::exists(root / "private/Android/AssetBundles/old"));
    EXPECT_EQ(engine::Preferences::Get().GetInt("DownloadTailPackComplete"), 0);
}

TEST_F(UpdateStartTest, WhatThePackageLacksIsOneErrorAndNoDamage) {
    // This replaces the whole configuration, so the server's address has to be given again.
    Write("package/Android/GameConfig.txt", "OPEN_CHECK_OBB_UPDATE=1\nMAIN_URL=" + server.Address());
    std::filesystem::remove(root / "package/Android/Record/ResManifest.json");
    ASSERT_TRUE(Boot());
    // The absent manifest is noted once, and the copy still counts as complete. Otherwise each
    // start would copy again without ever getting further.
    EXPECT_EQ(ResCopyManager::Instance()->CopyErrorList.size(), 1u);
    EXPECT_TRUE(InstalledFiles::Check());
}

TEST_F(UpdateStartTest, ABootThatCannotGoOnNamesTheFile) {
    // These three bytes are no bundle, so the scripts can't be loaded and the start has to stop
    // with a message that names the file.
    Write("package/Android/AssetBundles/Lua/Lua.vexa3d", "cut");
    server.SetReply("false|0"); // no log
    Start();
    ASSERT_TRUE(StepUntil([] { return AppFacade::Instance().GameMgr() && Game().HasGivenUp(); }));
    EXPECT_NE(Loading().Tips().find("Lua/Lua.vexa3d"), std::string::npos) << Loading().Tips();
    EXPECT_TRUE(log.Contains("the client can't go on"));
    EXPECT_TRUE(log.Contains("the build setting PASSWORD_KEY is missing"));
}

TEST_F(UpdateStartTest, AScriptEndsTheSessionAndBeginsTheNext) {
    ASSERT_TRUE(Boot());
    // In MatchMask, 6 is 4 + 2: it contains 4 but not 1. The function works with a colon and with
    // a dot, while calling OnAppQuit from a script raises an error. One Update by hand runs the
    // packaged script's own update, which writes "391 392 ". DestoryMgr has to come before
    // InitResPack, as the next session can begin only after this one has ended.
    Script(R"(
        game = LuaHelper.GetGameManager()
        assert(game:MatchMask(6, 4) and not GameManager.MatchMask(6, 1))
        assert(not pcall(game.OnAppQuit, game, ''))
        Log = ''
        game:Update()
        assert(Log == '391 392 ', Log)
        game:DestoryMgr()
        game:InitResPack()
    )");
    ASSERT_TRUE(StepUntil([] { return !GameManager::initialize; }));
    ASSERT_TRUE(StepUntil([] { return GameManager::initialize; }));
    // The new session has a fresh script state, so globals of the old one are gone.
    Script("assert(game == nil)");
}

TEST_F(UpdateStartTest, AScriptKeepsTheSessionThroughAnUpdate) {
    ASSERT_TRUE(ReturnsToAnUpdate()) << Loading().Tips();
    ASSERT_TRUE(StepUntil([] { return Panel().WaitShow; }));
    // The flag is set for this update. Clearing it while the question is still held back takes
    // effect on the confirmation, which otherwise ends the session within the call.
    Script("game = LuaHelper.GetGameManager() assert(game.NeedDestoryMgr) game.NeedDestoryMgr = false "
           "assert(not game.NeedDestoryMgr)");
    Confirm();
    EXPECT_TRUE(GameManager::initialize);
}

TEST_F(UpdateStartTest, AProgramThatIsTooOldGoesToTheStore) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    // There are new resources too, but a program that is too old goes first.
    server.SetFile("Android/ResVersion.txt", "1.3");
    server.SetFile("getGroupVersion", "1.1|market://details?id=our.game|There is a new one.");
    Start();
    ASSERT_TRUE(IsAsked()) << Loading().Tips();
    EXPECT_EQ(Question(), "There is a new one.");
    Confirm();
    EXPECT_EQ(engine::Application::Get().openedAddress, "market://details?id=our.game");
    // The question stays after the store was opened, so a player who comes back without the new
    // program gets no further.
    for (int i = 0; i < 100; ++i) engine::Frame::Step(0.01f);
    EXPECT_TRUE(Panel().isRender);
    EXPECT_FALSE(GameManager::initialize);
}

TEST_F(UpdateStartTest, AServerWithoutAPatchLetsItsVersionIn) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    // The byte order mark at the beginning must not become part of the first key, or the option
    // wouldn't be found.
    server.SetFile("Android/Options.txt", "\uFEFFUSE_NEW_PATCH_UPDATE=1");
    server.SetFile("Android/PatchRecord.txt", ""); // and no version from which patches start
    ASSERT_TRUE(Boot()) << Loading().Tips();
    EXPECT_EQ(server.Asked("Android/PatchRecord.txt"), 0) << "nothing is due, so nothing can hold the player up";
    EXPECT_FALSE(Panel().isRender);

    server.SetReply("true|7"); // it wants every client to update
    // The start has read the old settings, so they are fetched again, and the restart waits until
    // the demand has arrived. Even then the empty patch record must not keep the client out.
    ServerConfig::StartDownLoadResUpdate(AssetsPath::MainUrl(), {}, true);
    ASSERT_TRUE(StepUntil([] { return ServerConfig::GetIgnoreVer(); }));
    EXPECT_TRUE(StartsAgain()) << Loading().Tips();
}

TEST_F(UpdateStartTest, TheStorageIsWipedOnceForAPatchWithAConfiguration) {
    SetMask(GameManager::MASK_CHECK_UPDATE | GameManager::MASK_CLEAN_SANDBOX);
    // The patch brings a whole configuration that takes the place of the packaged one, so it has
    // to repeat the server's address.
    const std::string pack =
        PackArchive({{"GameConfig.txt", "MAIN_URL=" + server.Address() + "\nGAME_CONFIG_TIPS=patched"}});
    const std::string folder = "Android/1.2_1.3PatchResource/";
    server.SetFile(folder + "1.2_1.3PatchPack", pack);
    for (const char* manifest : {"DataManifest.json", "ResManifest.json"})
        server.SetFile(folder + manifest, R"({"GameConfig.txt":{"M":"","S":""}})");
    server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=1");
    server.SetFile("Android/PatchRecord.txt", "1.2_1.3=" + std::to_string(pack.size()) + "+");
    server.SetFile("Android/StartVersion.txt", "1.2");
    server.SetFile("Android/ResVersion.txt", "1.3");
    Write("private/Android/old.txt", "old");
    ASSERT_TRUE(Boot()) << Loading().Tips();
    EXPECT_FALSE(std::filesystem::exists(root / "private/Android/old.txt"));
    EXPECT_EQ(ServerConfig::GetGameConfig("GAME_CONFIG_TIPS"), "patched");
    // The wipe comes before the patch. A second one, after the new configuration was read, would
    // throw the patch away and show here as another request.
    EXPECT_EQ(server.Asked(folder + "1.2_1.3PatchPack"), 1);
}

TEST_F(UpdateStartTest, ASessionOutlivesAReturnThatFails) {
    SetMask(GameManager::MASK_CHECK_UPDATE);
    ASSERT_TRUE(Boot());
    // Takes away an object that the check works with, so that the return fails on its way. At a
    // start such a failure ends in giving up; a running session must go on and only close its
    // loading screen.
    engine::DestroyNow(ResCopyManager::Instance().Get());
    Game().GameReturnCheckUpdate(true, false);
    ASSERT_TRUE(StepUntil([&] { return log.Contains("the client can't go on"); }));
    EXPECT_FALSE(Game().HasGivenUp());
    EXPECT_TRUE(StepUntil([] { return !Loading().IsShow(); }));
    // Empties Log, so that the comparison below sees what a single frame writes and nothing older.
    Heard();
    engine::Frame::Step(0.01f);
    EXPECT_EQ(Heard(), "391 392 ");
}

TEST_F(UpdateStartTest, TheQuestionCanWaitForTheLogin) {
    ASSERT_TRUE(Boot());
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    EXPECT_FALSE(Panel().isRender);
    // The flag stands for a question that is ready and held back. A login without it shows
    // nothing, and neither does a logout with it; only both together bring up the panel, and that
    // uses up the flag so the question doesn't come twice.
    Panel().WaitShow = true;
    PelwinSdk::Instance().SetIsLoginSuccess(false);
    EXPECT_FALSE(Panel().isRender);
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    EXPECT_TRUE(Panel().isRender);
    EXPECT_FALSE(Panel().WaitShow);
}
