/*
 * Plays a client whose package holds only some bundles, while the rest come from a test server in
 * one tail archive. The fixture writes the pack lists and publishes the archive before the client
 * starts; most tests then boot, ask for bundles by number and compare the text that the load
 * callbacks gather in one shared string. That comparison takes in the whole string, so a later
 * round either clears it first or expects the earlier answers again. Downloads are steered by
 * putting a fault on a server file, confirming the question to the player and lifting the fault.
 */
#include "app/boot/BootTest.h"
#include "common/framework/TimeController.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "support/base/FullDisk.h"
#include "support/game/PackArchive.h"
#include "update/InstalledFiles.h"
#include "update/ResUpdateManager.h"

using Com::Res::ResourceManager;

namespace {

/// A client whose package lacks most bundles; they come in archives while the player plays.
class SmallPackageTest : public BootTest {
protected:
    static constexpr const char* Folder = "Android/TailResource/SpiltResource/";

    // Bundle 1 is packaged. Bundles 5 and 6 stand only in the total list, so the client knows that
    // it lacks them, but the archive brings just 5. That leaves 6 as a bundle that is expected and
    // never arrives, and 404 as one that no list names.
    SmallPackageTest() : BootTest("1") {
        std::string packaged = "AssetBundles/1\nAssetBundles/Lua/Lua.vexa3d\nConfigRes/LuaList.dat\n";
        for (const auto& file : WorldFiles().files) packaged += file.first + "\n";
        Write("package/Android/FirstPackList.txt", packaged);
        Write("package/Android/TotalPackList.txt", packaged + "AssetBundles/5\nAssetBundles/6\n");
        Write("package/Android/AssetBundles/1", BundleOfNode("One"));
        SetMask(0x20);
        Publish("s1", {"5"});
    }
    // The node's name comes back in the answer and so tells the source of a bundle: "Tail5" is
    // from the server's archive, "Old5" from one that lay on the disk.
    static std::string BundleOfNode(const std::string& name) {
        return engine::BundleWriter().Add(*engine::Node::CreateTemplate(name)).Bytes();
    }
    /// The only archive that the server has.
    void Publish(const std::string& name, const std::vector<std::string>& ids) {
        Texts entries;
        for (const std::string& id : ids) entries.emplace_back("AssetBundles/" + id, BundleOfNode("Tail" + id));
        const std::string pack = PackArchive(entries);
        // The digest is taken from a file, so the archive has to be on the disk before the next
        // lines can describe it.
        Write("published", pack);
        server.SetFile(Folder + name, pack);
        server.SetFile(Folder + std::string("AssetsBundleMd5.txt"),
                       name + "=" + UpdateFiles::GetFileMD5(root / "published").value() + "+" +
                           std::to_string(pack.size()));
        // For "t" with 5 and 6 this gives "t=5_6".
        server.SetFile(Folder + std::string("SplitTailPackRecord.txt"), name + "=" + base::Join(ids, "_"));
        server.SetFile("Android/TailResource/TailPackList.txt", base::Join(ids, "\n"));
    }
    /// Asks for bundles, in this order.
    void Request(std::initializer_list<int> ids) {
        for (const int id : ids)
            ResourceManager::Instance().StartLoad(id, [this](engine::Object* res, int resID, const base::Variant&) {
                // Answers are added as they arrive, which needn't be the order of the requests. A
                // load that fails calls back too, with a null object, and gives "6=none ". The
                // space at the end separates the answers.
                answers += std::to_string(resID) + (res ? "=" + res->Name() + " " : "=none ");
            });
    }
    // Stops waiting once enough text is there and only then compares, so a wrong answer of the
    // same length fails at once instead of at the time limit. An empty expectation would hold
    // immediately; to show that no answer comes, let some frames pass and look at the string.
    bool Hears(const std::string& expected) {
        return StepUntil([&] { return answers.size() >= expected.size(); }) && answers == expected;
    }
    static void Pass(int frames) {
        while (frames-- > 0) engine::Frame::Step(0.02f);
    }
    static ResUpdateManager& Patch() { return ResUpdateManager::Instance(); }

    std::string answers;
};

} // namespace

// Covers two cases in which asking the player would be pointless: a bundle that no list names, and
// a listed one while the server offers no tail packs.
TEST_F(SmallPackageTest, WhatNoDownloadBringsHoldsNothingUp) {
    ASSERT_TRUE(Boot()) << Loading().Tips();
    Request({404, 1}); // in no list
    EXPECT_TRUE(Hears("404=none 1=One ")) << answers;
    EXPECT_TRUE(log.Contains("There is no bundle 404"));
    EXPECT_FALSE(Panel().isRender);

    SetMask(0); // the server hands out no tail packs
    // The client already holds the settings from its start, so the new mask counts only after they
    // have been fetched again. Asking for 5 before that would still bring up the question.
    ServerConfig::StartDownLoadResUpdate(AssetsPath::MainUrl(), {}, true);
    ASSERT_TRUE(StepUntil([] { return ServerConfig::GetAppMask() == 0; }));
    answers.clear();
    Request({5, 1});
    EXPECT_TRUE(Hears("1=One 5=none ")) << answers;
    EXPECT_FALSE(Panel().isRender);
}

TEST_F(SmallPackageTest, ThePlayerIsAskedForTheDownloadThatBringsABundle) {
    ASSERT_TRUE(Boot()) << Loading().Tips();
    PanelManager::Current()->CloseLoading(9);
    // One bundle from the archive, one that no archive has, and a packaged one. Even the packaged
    // one waits, as it was asked for while the question stood.
    Request({5, 6, 1});
    ASSERT_TRUE(IsAsked());
    Pass(20);
    EXPECT_EQ(answers, "") << "all wait for the player";
    // With the list of digests broken, the download fails after the player has agreed. The waiting
    // loads must then be let go with what there is: 1 loads, 5 and 6 answer with nothing.
    server.SetFault(Folder + std::string("AssetsBundleMd5.txt"), UpdateServer::Fault::Broken);
    Confirm();
    EXPECT_TRUE(Game().startUpdate);
    EXPECT_TRUE(Hears("5=none 6=none 1=One ")) << answers;
    EXPECT_TRUE(IsAsked()) << "whether to try again";
    EXPECT_TRUE(StepUntil([&] { return !Game().startUpdate && !Loading().IsShow(); })) << "the game goes on";

    server.SetFault(Folder + std::string("AssetsBundleMd5.txt"), UpdateServer::Fault::None);
    Confirm();
    ASSERT_TRUE(HasReport("TailUpdateComplete:"));
    ResourceManager::Instance().Unload(6);
    answers.clear();
    Request({5, 6});
    // The download is complete now and 6 wasn't in it, so it is reported as lost. Another question
    // could not bring it.
    EXPECT_TRUE(Hears("5=Tail5 6=none ")) << answers;
    EXPECT_TRUE(HasReport("LoseResource:ResourceID:6"));
    EXPECT_FALSE(Panel().isRender);
}

TEST_F(SmallPackageTest, AfterAFailedDownloadHeIsAskedAgain) {
    ASSERT_TRUE(Boot()) << Loading().Tips();
    const std::string digests = Folder + std::string("AssetsBundleMd5.txt");
    server.SetFault(digests, UpdateServer::Fault::Broken);
    Request({5});
    ASSERT_TRUE(IsAsked());
    Confirm();
    ASSERT_TRUE(Hears("5=none "));
    Panel().ShowUpdate(); // as when he comes back to the login
    // Waits for the check to begin before waiting for its end. The second condition alone could
    // hold before anything had started.
    ASSERT_TRUE(StepUntil([] { return Game().startUpdate; }));
    ASSERT_TRUE(StepUntil([] { return !Panel().isRender && !Game().startUpdate; }));

    server.SetFault(digests, UpdateServer::Fault::None);
    ResourceManager::Instance().Unload(5);
    answers.clear();
    Request({5});
    ASSERT_TRUE(IsAsked());
    Confirm();
    EXPECT_TRUE(Hears("5=Tail5 ")) << answers;
}

TEST_F(SmallPackageTest, TheGameStandsStillWhileHeWaitsForADownload) {
    ASSERT_TRUE(Boot()) << Loading().Tips();
    // A stalled archive neither arrives nor fails, which leaves time to look at the game in the
    // middle of the download.
    server.SetFault(Folder + std::string("s1"), UpdateServer::Fault::Stall);
    Request({5});
    ASSERT_TRUE(IsAsked());
    Confirm();
    ASSERT_TRUE(StepUntil([this] { return server.Asked(Folder + std::string("s1")) == 1; }));
    EXPECT_EQ(engine::Time::Scale(), 0) << "or he could be beaten behind the bar";
    TimeController::Instance().PauseTime(true); // a guide does so, too
    server.SetFault(Folder + std::string("s1"), UpdateServer::Fault::None);
    EXPECT_TRUE(Hears("5=Tail5 ")) << answers;
    EXPECT_TRUE(StepUntil([] { return !Game().startUpdate; }));
    // The download has let go of the time, but the guide hasn't. The end of one pause must not
    // lift the other, so the scale returns to 1 only after the last has ended.
    EXPECT_EQ(engine::Time::Scale(), 0);
    TimeController::Instance().PauseTime(false);
    EXPECT_EQ(engine::Time::Scale(), 1);
}

TEST_F(SmallPackageTest, AfterAScriptHasStoppedTheDownloadHeIsAskedAgain) {
    ASSERT_TRUE(Boot()) << Loading().Tips();
    const std::string pack = Folder + std::string("s1");
    server.SetFault(pack, UpdateServer::Fault::Stall);
    Request({5});
    ASSERT_TRUE(IsAsked());
    Confirm();
    ASSERT_TRUE(StepUntil([&] { return server.Asked(pack) == 1; }));
    // Stopping doesn't answer the waiting load. The string is never cleared here, so a "5=none "
    // would show up in the last comparison; the same request is served by the second download.
    Script("LuaInterfaces.SystemInterface.StopUpdateTailPack()");
    server.SetFault(pack, UpdateServer::Fault::None);
    ASSERT_TRUE(IsAsked());
    Confirm();
    EXPECT_TRUE(Hears("5=Tail5 ")) << answers;
}

TEST_F(SmallPackageTest, AnUpdateIsNotBrokenOffByTheQuestionForABundle) {
    // Both bits are needed: one for tail packs, the other for the check that the restart has to
    // run into.
    SetMask(0x20 | GameManager::MASK_CHECK_UPDATE);
    ASSERT_TRUE(Boot()) << Loading().Tips();
    Request({5});
    ASSERT_TRUE(IsAsked());
    for (const char* record : {"DataManifest.json", "ResManifest.json"})
        server.SetFile("Android/Record/" + std::string(record), "{}");
    server.SetFile("Android/ResVersion.txt", "1.3");
    ServerConfig::ServerResVersion = "1.3";
    const std::string options = "Android/Options.txt";
    // The count runs on from the first start, so the new request shows only as an increase.
    const int before = server.Asked(options);
    server.SetFile(options, "USE_NEW_PATCH_UPDATE=0");
    server.SetFault(options, UpdateServer::Fault::Stall);
    Game().isDestoryStartMgr = Game().isReStartMgr = true;
    ASSERT_TRUE(StepUntil([&] { return server.Asked(options) > before; }));
    // The update's check is held up here. The load of 5 is still waiting, but its question may not
    // take the panel before the new session is up.
    Pass(20);
    EXPECT_FALSE(Panel().isRender);
    server.SetFault(options, UpdateServer::Fault::None);
    EXPECT_TRUE(StepUntil([] { return GameManager::initialize; }));
    ASSERT_TRUE(IsAsked());
    Confirm();
    // Bundle 5 was asked for once, before the restart, and that request is still answered.
    EXPECT_TRUE(Hears("5=Tail5 ")) << answers;
}

TEST_F(SmallPackageTest, TailPacksThatAreThereAreUsed) {
    // The first one has yet to come, and the server has given the second one another name since.
    Write("private/Android/SplitTailPackRecord.txt", "s0=4\ns1=5\ns2=6");
    Write("private/Android/TailPackList.txt", "AssetBundles/5\nAssetBundles/6");
    // Of the three recorded archives only s1 is usable: s0 is absent and s2 is damaged. Bundle 5
    // therefore loads from s1 without a question.
    Write("private/Android/AssetBundles/s1", PackArchive({{"AssetBundles/5", BundleOfNode("Old5")}}));
    Write("private/Android/AssetBundles/s2", "damaged");
    Publish("t", {"5", "6"});
    ASSERT_TRUE(Boot()) << Loading().Tips();
    Request({5});
    EXPECT_TRUE(Hears("5=Old5 ")) << answers;

    Patch().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), true);
    ASSERT_TRUE(StepUntil([] { return Patch().TotalDownloadCount == 1; }));
    // The new record keeps s1, drops s0 and s2, and adds the server's t, the one archive left to
    // download.
    EXPECT_EQ(base::ReadFile(root / "private/Android/SplitTailPackRecord.txt"), "s1=5\nt=5_6");
    Request({6});
    ASSERT_TRUE(IsAsked());
    Confirm();
    EXPECT_TRUE(Hears("5=Old5 6=Tail6 ")) << answers;
}

TEST_F(SmallPackageTest, ACopyThatAFullDiskRefusesCostsNoDownloads) {
    const std::string pack = PackArchive({{"AssetBundles/5", BundleOfNode("Tail5")}});
    Write("private/Android/AssetBundles/s1", pack);
    Write("private/Android/AssetBundles/1", BundleOfNode("New1"));
    Write("private/Android/AppVersion.txt", "1.0");
    Write("private/Android/Record/CopyRecord.txt", "\n"); // of the copy before
    {
        // The disk is full only within this block, so the checks below run with room again.
        const FullDisk disk(10);
        Start();
        ASSERT_TRUE(StepUntil([] { return AppFacade::Instance().GameMgr() && Game().HasGivenUp(); }));
    }
    EXPECT_FALSE(InstalledFiles::Check()) << "the next start copies again";
    EXPECT_EQ(base::ReadFile(root / "private/Android/AssetBundles/s1"), pack);
    EXPECT_EQ(base::ReadFile(root / "private/Android/AssetBundles/1"), BundleOfNode("New1"));
    EXPECT_FALSE(InstalledFiles::KeepDownloads()) << "at the next refusal they have to make room, or it never starts";
}

TEST_F(SmallPackageTest, FoldersInPlaceOfItsListsCostNothing) {
    for (const std::string name :
         {"SplitTailPackRecord.txt", "TailPackList.txt", "FirstPackList.txt", "AssetBundles/s1"})
        Write("private/Android/" + name + "/in", "the way");
    ASSERT_TRUE(Boot()) << Loading().Tips();
    Patch().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), false);
    ASSERT_TRUE(StepUntil([] { return !Patch().IsInTailDownLoading; }));
    Request({5});
    EXPECT_TRUE(Hears("5=Tail5 ")) << answers;
    EXPECT_EQ(base::ReadFile(root / "private/Android/TailPackList.txt"), "AssetBundles/5");
}

TEST_F(SmallPackageTest, WhatNoDigestShowsComesAgainWhenTheClientCannotStart) {
    // Copies a packaged file into the private folder, if wanted with one text replaced, and
    // returns the size of the packaged content, not of what was written.
    const auto install = [this](const std::string& name, const std::string& from = {}, const std::string& to = {}) {
        const std::string content = base::ReadFile(root / ("package/Android/" + name)).value();
        Write("private/Android/" + name, from.empty() ? content : base::Replace(content, from, to));
        return content.size();
    };
    for (const std::string record : {"DataManifest.json", "ResManifest.json"}) {
        install("Record/" + record);
        Write("private/Android/Record/" + record + ".copy", "{}");
    }
    for (const char* name : {"AppVersion.txt", "ResVersion.txt", "TotalPackList.txt"}) install(name);
    // The two names are equally long, so the altered list has just the size that the copy record
    // states, and a comparison of sizes finds nothing.
    const std::size_t size = install("FirstPackList.txt", "ConfigRes/StringData", "ConfigRes/StringDate");
    Write("private/Android/Record/CopyRecord.txt", "FirstPackList.txt=" + std::to_string(size));
    ASSERT_TRUE(Boot()) << Loading().Tips();

    Patch().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), false);
    ASSERT_TRUE(HasReport("TailUpdateComplete:"));
    std::string pack = base::ReadFile(root / "private/Android/AssetBundles/s1").value();
    // Flips bits of one byte in the middle. The archive keeps its name and length, and the damage
    // shows only when its content is read.
    pack[pack.size() / 2] ^= 0x55;
    Write("private/Android/AssetBundles/s1", pack);
    Request({5});
    EXPECT_TRUE(Hears("5=none ")) << answers;
    // After this the next tail update brings the archive again, although a file of that name and
    // size is there.
    InstalledFiles::Renew();
    Patch().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), false);
    ASSERT_TRUE(StepUntil([] { return !Patch().IsInTailDownLoading; }));
    ResourceManager::Instance().Unload(5);
    answers.clear();
    Request({5});
    EXPECT_TRUE(Hears("5=Tail5 ")) << answers;
}
