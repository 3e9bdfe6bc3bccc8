/*
 * Runs whole resource updates against a local server that can be told to misbehave, and then
 * checks what lies in the client's private folder. A test publishes a version file by file or as
 * patches, calls Launch, which also repairs the storage, and then Update, whose answer is "done"
 * or the reason of the failure. The tests share the fixture's server, folders and log, so request
 * counts add up over all launches of one test. Deleting the private folder takes the client back
 * to the package alone. The later fixtures add the tail packs and updates that are killed in
 * another process.
 */
#include "engine/device/Preferences.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ResPackPath.h"
#include "support/base/FullDisk.h"
#include "support/game/PatchClient.h"
#include "update/InstalledFiles.h"

#include <csignal>
#include <random>
#include <regex>
#include <spawn.h>
#include <sys/wait.h>

using Fault = UpdateServer::Fault;

namespace {

class ResUpdateManagerTest : public testing::Test, protected PatchClient {
protected:
    /// Every file of the package, and a new one, with the version in it.
    static Files FilesOf(const std::string& version) {
        // The last name holds a space and a '#', so that it only works if it is escaped on its way
        // into a URL. Each content ends with the last digit of the version, which the test of
        // killed updates relies on.
        return {{"ConfigRes/A.dat", "a of " + version},
                {"AssetBundles/1", "1 of " + version},
                {"AssetBundles/sub/2 #", "2 of " + version}};
    }
    // The number alone proves little: it could be saved while a file is still old. So the contents
    // are compared too, and each of them names the version it belongs to.
    void ExpectVersion(const std::string& version) {
        EXPECT_EQ(Installed("ResVersion.txt"), version);
        for (const auto& [name, content] : FilesOf(version)) EXPECT_EQ(Installed(name), content);
    }
    void PublishChain() {
        // The part after "1.0.0_" is the version that the patch leads to, so substr(6) turns
        // "1.0.0_1.0.2" into "1.0.2". This holds only while each part of a version has one digit.
        // The first patch is a dead end, since none starts at 1.0.1.
        for (const std::string key : {"1.0.0_1.0.1", "1.0.0_1.0.2", "1.0.2_1.0.3"})
            PublishPatch(key, FilesOf(key.substr(6)));
    }
    // Lets the client run on when nothing is expected to happen. The condition turns true once the
    // counter falls below zero, so Pass(60) sees it fail 60 times first. The result is of no
    // interest.
    static void Pass(int frames) {
        StepUntil([&] { return --frames < 0; });
    }
    // Gathers lines over all launches of a test. One that looks for the same line again has to
    // clear it in between, or the older line would satisfy it.
    base::LogRecorder log;
};

} // namespace

TEST_F(ResUpdateManagerTest, FetchesTheFilesThatDiffer) {
    Files files = FilesOf("1.0.1");
    // This one is the same as in the package, so the update has to leave it out; the server is
    // asked for it 0 times below.
    files[1] = Packaged[1];
    files.push_back({"ConfigRes/Empty.dat", ""});
    files.push_back({"TotalPackList.txt", "AssetBundles/1\nAssetBundles/2"});
    Publish("1.0.1", files);
    Launch("RES_THREAD_NUM=none\nWEB_TIME_OUT=0");
    // A setting that isn't a number is read as 0, and the update has to get through with it all
    // the same.
    EXPECT_EQ(Patch().GetThreadMaxNum(), 0);
    ASSERT_EQ(Update(), "done");
    EXPECT_EQ(Installed("ConfigRes/A.dat"), "a of 1.0.1");
    EXPECT_EQ(Installed("AssetBundles/sub/2 #"), "2 of 1.0.1");
    EXPECT_EQ(Installed("ConfigRes/Empty.dat"), "");
    EXPECT_EQ(server.Asked("Android/AssetBundles/1"), 0);
    EXPECT_EQ(Patch().DownLoadedCount, 4);
    // Four files differ: two with 10 bytes each ("a of 1.0.1" and "2 of 1.0.1"), the empty one,
    // and the list with 14 + 1 + 14 = 29. That makes 49. The empty file adds nothing here, but it
    // counts among the four.
    EXPECT_EQ(Patch().DownLoadedSize, 49);
    EXPECT_EQ(Patch().TotalDownLoadSize, 49);
    EXPECT_EQ(Installed("Record/ResManifest.json"), ManifestOf(files, true));
    EXPECT_EQ(Installed("AppVersion.txt"), "1.0") << "the server has told none";
    const std::string record = AssetsPath::PrivatePath("Record/ResManifest.json");
    // The record must not be written in place, where a crash could leave half of it. The log is
    // the only trace of the step in between, as the .download file is gone afterwards.
    EXPECT_TRUE(log.Contains(" " + record + ".download replace " + record));

    Launch();
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.1") << "the repair of the storage leaves it alone";
    EXPECT_EQ(Update(), "done");
    EXPECT_TRUE(Patch().JumpSaveRecord);
    // Still the one request of the first update: where the version is already there, the second
    // run ends without comparing any lists.
    EXPECT_EQ(server.Asked("Android/Record/ResManifest.json"), 1);
}

TEST_F(ResUpdateManagerTest, AnUpdateIsOverOnceItsVersionIsThere) {
    Publish("1.0.1", FilesOf("1.0.1"));
    // One bundle that doesn't arrive holds the update open, so that the mark of the running update
    // can be seen at all. The mark holds the version that is aimed at.
    server.SetFault("Android/AssetBundles/1", Fault::Stall);
    Launch();
    StartUpdate();
    ASSERT_TRUE(StepUntil([&] { return Installed("Record/Updating.txt") == "1.0.1"; }));
    server.SetFault("Android/AssetBundles/1", Fault::None);
    ASSERT_EQ(Outcome(), "done");
    EXPECT_EQ(Installed("Record/Updating.txt"), "missing");

    Write("private/Android/Record/Updating.txt", "1.0.1"); // as if the program had ended right before that
    Launch();
    // The mark names the version that is already saved, so the start only has to drop it. Taking
    // the files back to the package would throw a complete update away.
    EXPECT_EQ(Installed("Record/Updating.txt"), "missing");
    ExpectVersion("1.0.1");
    // Three bytes stand where the record states ten. Launch alone has to notice that, without any
    // Update.
    Write("private/Android/ConfigRes/A.dat", "cut");
    Launch();
    EXPECT_TRUE(log.Contains("ConfigRes/A.dat is damaged"));
}

TEST_F(ResUpdateManagerTest, AppliesTheShortestChainOfPatches) {
    PublishChain();
    PublishPatch("1.0.2_1.0.3", FilesOf("1.0.3")); // its line stands twice
    Launch();
    ASSERT_EQ(Update(), "done");
    ExpectVersion("1.0.3");
    // Two steps lead from 1.0.0 to 1.0.3, by way of 1.0.2. The patch to 1.0.1 leads nowhere and
    // must not be fetched, and a line that stands twice must not make its pack come twice.
    EXPECT_EQ(server.Asked(PackPath("1.0.2_1.0.3")), 1);
    EXPECT_EQ(server.Asked(PackPath("1.0.0_1.0.1")), 0);
    EXPECT_EQ(server.Asked(PackPath("1.0.0_1.0.2")), 1);
    EXPECT_EQ(Patch().GetThreadMaxNum(), 1);
    // The packs are only needed until they are applied. None may stay in the folder under a
    // finished or a half-finished name, as both contain "PatchPack".
    for (const auto& entry : std::filesystem::directory_iterator(root / "private/Android"))
        EXPECT_EQ(entry.path().filename().string().find("PatchPack"), std::string::npos);
    Launch();
    ExpectVersion("1.0.3");
}

TEST_F(ResUpdateManagerTest, APatchCountsOnceItIsQueued) {
    PublishChain();
    const std::string list = "Android/1.0.2_1.0.3PatchResource/DataManifest.json";
    // With the list of the second patch held back, only the first can have been queued. The total
    // therefore grows from 1 to 2 while the update runs, and whoever shows progress can't take it
    // for final at the start.
    server.SetFault(list, Fault::Stall);
    Launch();
    StartUpdate();
    ASSERT_TRUE(StepUntil([&] { return server.Asked(list) == 1; }));
    EXPECT_EQ(Patch().TotalDownloadCount, 1);
    server.SetFault(list, Fault::None);
    ASSERT_EQ(Outcome(), "done");
    EXPECT_EQ(Patch().TotalDownloadCount, 2);
}

TEST_F(ResUpdateManagerTest, PatchesThatArriveOutOfOrderAreAppliedInOrder) {
    PublishChain();
    server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=1\nUSE_BACK_GROUND_THREADNUM=1");
    // The first patch stalls while a second thread fetches the one after it. Thus the packs arrive
    // in the wrong order.
    server.SetFault(PackPath("1.0.0_1.0.2"), Fault::Stall);
    Launch("RES_THREAD_NUM=none");
    StartUpdate();
    EXPECT_EQ(Patch().MaxThreadsNum, 0) << "so it takes the usual two";
    ASSERT_TRUE(StepUntil([&] { return server.Asked(PackPath("1.0.2_1.0.3")) == 1; }));
    // Time for the later pack to arrive and, if the order weren't kept, to be applied. A.dat would
    // then show up in the private folder with the content of 1.0.3.
    Pass(60);
    EXPECT_EQ(Installed("ConfigRes/A.dat"), "missing");
    EXPECT_GT(Patch().DownLoadedSize, 0);
    EXPECT_LT(Patch().DownLoadedSize, Patch().TotalDownLoadSize) << "half of one is still to come";
    server.SetFault(PackPath("1.0.0_1.0.2"), Fault::None);
    ASSERT_EQ(Outcome(), "done");
    ExpectVersion("1.0.3");
}

TEST_F(ResUpdateManagerTest, TheChainEndsAtThePatchThatFails) {
    PublishChain();
    server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=1\nUSE_BACK_GROUND_THREADNUM=1");
    server.SetFault(PackPath("1.0.0_1.0.2"), Fault::WrongBytes);
    Launch();
    EXPECT_EQ(Update(), "Check MD5 Fail");
    // One attempt and three retries, each of which brings bytes that don't match the digest.
    // However many attempts it takes, the pack counts as one failure.
    EXPECT_EQ(server.Asked(PackPath("1.0.0_1.0.2")), 4);
    EXPECT_EQ(Patch().DownLoadFailDataNum, 1);
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.0");
    // The later patch builds on the one that failed, so nothing of it may be unpacked either, even
    // if it has arrived intact.
    EXPECT_EQ(Installed("ConfigRes/A.dat"), "missing");

    server.SetFault(PackPath("1.0.0_1.0.2"), Fault::None);
    server.SetFault(PackPath("1.0.2_1.0.3"), Fault::Cut);
    // Now the first patch gets through and the second doesn't. What has been applied stays: the
    // next start finds a complete 1.0.2, and the following update only has to go on from there.
    EXPECT_NE(Update(), "done");
    Launch();
    ExpectVersion("1.0.2");
    server.SetFault(PackPath("1.0.2_1.0.3"), Fault::None);
    EXPECT_EQ(Update(), "done");
    ExpectVersion("1.0.3");
}

TEST_F(ResUpdateManagerTest, AFileThatDoesNotArriveWholeReplacesNothing) {
    Publish("1.0.1", FilesOf("1.0.1"));
    Launch();
    ASSERT_EQ(Update(), "done");
    Publish("1.0.2", FilesOf("1.0.2"));
    const std::string path = "Android/ConfigRes/A.dat";
    // Ways in which an answer can go wrong: it ends early, is a page instead of the file, has
    // other bytes, doesn't tell its length, or never ends. After each of them the old file and the
    // old version number stand, and no .part file is left.
    for (const Fault fault : {Fault::Cut, Fault::Page, Fault::WrongBytes, Fault::NoLength, Fault::Stall}) {
        SCOPED_TRACE(static_cast<int>(fault));
        server.SetFault(path, fault);
        // An answer that stalls ends only by the time-out, so this case sets one and lowers the
        // number of retries, or it would take long.
        Launch(fault == Fault::Stall ? "WEB_TIME_OUT=300" : "");
        if (fault == Fault::Stall) Patch().MaxRetryCount = 1;
        EXPECT_NE(Update(), "done");
        EXPECT_TRUE(Patch().DownLoadFailed);
        EXPECT_EQ(Installed("ConfigRes/A.dat"), "a of 1.0.1");
        EXPECT_EQ(Installed("ConfigRes/A.dat.part"), "missing");
        EXPECT_EQ(Installed("ResVersion.txt"), "1.0.1");
    }
    // The first three answers are cut off and the fourth is whole, which is just within the
    // attempts that a file gets.
    server.SetFault(path, Fault::Cut, 3); // the fourth attempt counts too
    Launch();
    ASSERT_EQ(Update(), "done");
    ExpectVersion("1.0.2");
    // Once for 1.0.1 and once for 1.0.2, although 1.0.2 has been tried six times. What the failed
    // runs had fetched was found again, even after a new start.
    EXPECT_EQ(server.Asked("Android/AssetBundles/1"), 2) << "what had arrived hasn't come again";
}

TEST_F(ResUpdateManagerTest, RecordsWithWrongSizesKeepNobodyOut) {
    Files files = FilesOf("1.0.1");
    files.push_back({"AssetBundles/long", std::string(500, 'x')});
    // Puts the same size on every file in both manifests. Publish has to come first, because it
    // provides the right manifests, which are then replaced.
    const auto publish = [&](const std::string& size) {
        Publish("1.0.1", files);
        for (const bool ofBundles : {false, true})
            server.SetFile(
                "Android/Record/" + std::string(ofBundles ? "Res" : "Data") + "Manifest.json",
                std::regex_replace(ManifestOf(files, ofBundles), std::regex(R"("S":"\d+")"), R"("S":")" + size + '"'));
    };
    // The contents have 10 bytes, apart from the long one with 500. So 7 is too small for all of
    // them and 70000 too large, and "unknown" is no number at all. The digests are still right,
    // and they have to decide.
    for (const char* size : {"0", "unknown", "", "7", "70000"}) {
        SCOPED_TRACE(size);
        std::filesystem::remove_all(root / "private");
        publish(size);
        // The second start matters as much as the first: its repair reads the wrong sizes from the
        // saved record and must not take good files for damaged ones.
        for (int start = 0; start < 2; ++start) {
            Launch();
            ASSERT_EQ(Update(), "done");
            ExpectVersion("1.0.1");
        }
        // An empty file is damaged even where the record states a size of 0, which it would match
        // exactly.
        Write("private/Android/AssetBundles/1", "");
        Launch();
        EXPECT_TRUE(log.Contains("AssetBundles/1 is damaged"));
        // The next size waits for the very same line.
        log.Clear();
    }
    std::filesystem::remove_all(root / "private");
    Publish("1.0.1", files);
    // Without digests the size is the only thing left to check by. Therefore it has to count here,
    // though a wrong size was overlooked above where a digest matched.
    server.SetFile("Android/Record/ResManifest.json",
                   std::regex_replace(ManifestOf(files, true), std::regex(R"("M":"\w+")"), R"("M":"")"));
    server.SetFile("Android/AssetBundles/long", std::string(400, 'x'));
    Launch();
    EXPECT_EQ(Update(), "it has 400 bytes instead of 500") << "no digest shows that it was cut off";
}

TEST_F(ResUpdateManagerTest, WhatItBringsIsReadAlsoWhereSomebodyElseHasInstalledTheFiles) {
    Publish("1.0.1", FilesOf("1.0.1"));
    // With both version files in place the client takes the package for installed already, though
    // it has kept no records of its own. The bundle it brings later must still be found through
    // ResPackPath after the next start, ahead of the package's.
    Write("private/Android/AppVersion.txt", "1.0");
    Write("private/Android/ResVersion.txt", "1.0.0");
    Launch();
    ASSERT_EQ(Update(), "done");
    Launch();
    ExpectVersion("1.0.1");
    ResPackPath::Instance()->Init([] {});
    EXPECT_EQ(base::ReadFile(AssetsPath::GetResPackPath("1")), Installed("AssetBundles/1"));
}

TEST_F(ResUpdateManagerTest, APatchWhoseRecordStatesOtherSizesLeavesThePackagesFiles) {
    const Texts added{{"AssetBundles/new", "new"}};
    PublishPatch("1.0.0_1.0.1", added);
    Files files = Packaged;
    files.push_back(added[0]);
    // The patch carries one new file, but its record lists the package's files too, all with a
    // size of 7. The repair must not check those against it, or the start would find them damaged
    // and undo the version.
    server.SetFile("Android/1.0.0_1.0.1PatchResource/ResManifest.json",
                   std::regex_replace(ManifestOf(files, true), std::regex(R"("S":"\d+")"), R"("S":"7")"));
    server.SetFile("Android/1.0.0_1.0.1PatchResource/DataManifest.json", ManifestOf(files, false));
    Launch();
    ASSERT_EQ(Update(), "done");
    Launch();
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.1");
    EXPECT_EQ(Installed("AssetBundles/new"), "new");
}

TEST_F(ResUpdateManagerTest, AManifestThatCannotBeTrustedFailsTheRun) {
    Publish("1.0.1", FilesOf("1.0.1"));
    const std::string path = "Android/Record/ResManifest.json";
    Launch();
    // A page, nothing, JSON that breaks off, and JSON that is an array instead of an object. None
    // may pass for a list without files, because the update would then be over with nothing
    // fetched.
    for (const char* manifest : {"<html>", "", R"({"1":{"M":"x")", "[1]"}) {
        server.SetFile(path, manifest);
        const int before = server.Asked(path);
        EXPECT_EQ(Update(), "data list failed") << manifest;
        // The counter runs on over the loop, so only the difference tells how often this run has
        // asked: seven times before it gives up.
        EXPECT_EQ(server.Asked(path) - before, 7);
    }
    // Nine MiB of spaces before an empty object are valid JSON, so it is the length alone that is
    // refused.
    server.SetFile(path, std::string(9 << 20, ' ') + "{}");
    EXPECT_EQ(Update(), "data list failed") << "too long for an honest one";
    std::string many = "{";
    // Each entry has 7 characters, about 1.4 MB in all. That is far below the length refused
    // above, so here the number of entries decides, 200,001 with the last one.
    for (int i = 0; i < 200'000; ++i) many += "\"1\":{},";
    server.SetFile(path, many + "\"1\":{}}");
    EXPECT_EQ(Update(), "data list failed") << "too many files";
    // A name with ".." could write outside the private folder. It is refused with a message of its
    // own, before any file is touched.
    server.SetFile(path, R"({"../../../x":{"M":"","S":""}})");
    EXPECT_EQ(Update(), "the name ../../../x leads out of its folder");
    Launch();
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.0");
    EXPECT_FALSE(log.Contains("is damaged")) << "nor are the marks of the files that have yet to come";

    server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=1");
    server.SetFile("Android/StartVersion.txt", "0.9");
    Launch();
    // Only a file-by-file version is published here, while the options now ask for patches. The
    // missing list of patches has to fail the run; it doesn't fall back to the other way.
    EXPECT_EQ(Update(), "download patch info record fail");
    EXPECT_TRUE(Patch().WWWDownloadfail);
}

TEST_F(ResUpdateManagerTest, ADiskThatRefusesKeepsTheOldVersion) {
    Files files = FilesOf("1.0.1");
    files.push_back({"AssetBundles/large", std::string(2000, 'x')});
    // Each small file adds an entry to the record. With a limit of 9000 bytes the large file of
    // 2000 fits, but the record no longer does. With 1000 the large file itself is refused.
    for (int i = 0; i < 200; ++i) files.push_back({"AssetBundles/" + std::to_string(100 + i), "x"});
    for (const bool isPatch : {false, true}) {
        for (const int limit : {1000, 9000}) { // the large file is refused, or the record
            SCOPED_TRACE(std::to_string(limit) + (isPatch ? " of a patch" : ""));
            std::filesystem::remove_all(root / "private");
            isPatch ? PublishPatch("1.0.0_1.0.1", files) : Publish("1.0.1", files);
            Launch();
            // The limit is to hit the writing of the files, not what comes before. So the
            // downloads are held, and a total above 0 tells that the comparison is over and the
            // limit can be set.
            Patch().IsPause = true; // the manifests are compared meanwhile
            StartUpdate();
            ASSERT_TRUE(StepUntil([] { return Patch().TotalDownloadCount > 0; }));
            {
                // Holds until the end of the block. The start and the retry after it have to write
                // again.
                const FullDisk disk(static_cast<rlim_t>(limit));
                Patch().IsPause = false;
                EXPECT_NE(Outcome(), "done");
            }
            EXPECT_EQ(Installed("ResVersion.txt"), "1.0.0");
            Launch();
            EXPECT_EQ(Update(), "done");
            ExpectVersion("1.0.1");
        }
    }
}

TEST_F(ResUpdateManagerTest, MakesRoomForItsFiles) {
    for (const bool isPatch : {false, true}) {
        std::filesystem::remove_all(root / "private");
        isPatch ? PublishPatch("1.0.0_1.0.1", FilesOf("1.0.1")) : Publish("1.0.1", FilesOf("1.0.1"));
        Launch();
        // Both obstacles are put there after Launch, so that the repair doesn't clear them away
        // and the update itself meets them: a folder where a file belongs, and a file where a
        // folder is needed.
        Write("private/Android/AssetBundles/1/in the way", "a folder in place of the file");
        Write("private/Android/AssetBundles/sub", "a file in place of the folder");
        EXPECT_EQ(Update(), "done");
        ExpectVersion("1.0.1");
    }
}

TEST_F(ResUpdateManagerTest, LostOptionsAreNoMissingOnes) {
    PublishChain();
    const std::string options = "Android/Options.txt";
    // A connection that breaks says nothing about whether there are options. Taking it for "none"
    // would send the client to the file-by-file lists, which is why it must not have asked for
    // ResManifest.json.
    for (const Fault fault : {Fault::Broken, Fault::Cut}) {
        std::filesystem::remove_all(root / "private");
        server.SetFault(options, fault);
        Launch();
        EXPECT_EQ(Update(), "download options fail");
        EXPECT_TRUE(Patch().WWWDownloadfail);
        EXPECT_EQ(server.Asked("Android/Record/ResManifest.json"), 0);
        server.SetFault(options, Fault::None);
        EXPECT_EQ(Update(), "done") << "a retry asks again";
        ExpectVersion("1.0.3");
    }

    std::filesystem::remove_all(root / "private");
    server.SetFile(options, "");
    Launch();
    // Without the switch it goes file by file, and PublishChain provides no lists for that. With
    // the switch set again, the same client takes the patches.
    EXPECT_EQ(Update(), "data list failed") << "it hands its updates out in another way";
    server.SetFile(options, "USE_NEW_PATCH_UPDATE=1");
    EXPECT_EQ(Update(), "done");
}

TEST_F(ResUpdateManagerTest, ARefusalOfTheOptionsMeansThatThereAreNone) {
    Publish("1.0.1", FilesOf("1.0.1"));
    for (const Fault fault : {Fault::Refused, Fault::Page}) {
        std::filesystem::remove_all(root / "private");
        // The content asks for patches, which aren't published here. The update can only succeed
        // if the refusal, or the page in place of the file, is taken for a server without options.
        server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=1");
        server.SetFault("Android/Options.txt", fault);
        Launch();
        EXPECT_EQ(Update(), "done");
        ExpectVersion("1.0.1");
    }
}

TEST_F(ResUpdateManagerTest, AReturnToTheLoginAsksHowUpdatesAreHandedOut) {
    Launch();
    // The patches appear only after Launch, so what the client learned at the start is outdated.
    // The new version is set by hand, and Update has to ask for the options again and then take
    // patches instead of the file-by-file lists.
    PublishChain(); // since the program has started
    ServerConfig::ServerResVersion = "1.0.3";
    EXPECT_EQ(Update(), "done");
    ExpectVersion("1.0.3");
    EXPECT_EQ(server.Asked("Android/Record/ResManifest.json"), 0);
}

TEST_F(ResUpdateManagerTest, AVersionInAnotherPlaceComesFromThere) {
    UpdateServer last;
    for (const char* name : {"DataManifest.json", "ResManifest.json"})
        last.SetFile("Android/Record/" + std::string(name), ManifestOf(Packaged, name[0] == 'R'));
    last.SetFile("Android/ResVersion.txt", "1.0.0");
    // The last part of the reply is the address that the files come from. Here it leads to a
    // second server, which has the package's version and nothing to fetch.
    server.SetReply("false|7|" + last.Address());
    Launch();
    ASSERT_EQ(Update(), "done");
    Publish("1.0.1", FilesOf("1.0.1")); // he comes back to the login
    SetMask(0);
    ServerConfig::StartDownLoadResUpdate(AssetsPath::MainUrl(), {}, true);
    // The answer arrives on its own time. An update that started sooner would still go to the
    // other server.
    ASSERT_TRUE(StepUntil([&] { return ServerConfig::GetResUpdateUrl() == server.Address(); }));
    ServerConfig::ServerResVersion = "1.0.1";
    EXPECT_EQ(Update(), "done");
    ExpectVersion("1.0.1");
}

TEST_F(ResUpdateManagerTest, ANewNumberForTheSameFilesIsSaved) {
    Publish("1.0.1", Packaged);
    Launch();
    EXPECT_EQ(Update(), "done");
    // Nothing was fetched, but the number is saved all the same. Otherwise every start would
    // compare the lists again.
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.1");
    EXPECT_EQ(ServerConfig::LocalResVersion, "1.0.1");
    // Lists that name no files don't prove that 1.0.2 is installed. If its number were saved now,
    // its files would never be fetched once their lists are there.
    Publish("1.0.2", {}); // its manifests are still on their way
    Launch();
    EXPECT_EQ(Update(), "done");
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.1");
}

TEST_F(ResUpdateManagerTest, WhatHasArrivedNeedNotComeAgain) {
    Files files = FilesOf("1.0.1");
    Publish("1.0.1", files);
    Launch();
    ASSERT_EQ(Update(), "done");
    const auto asked = [&] {
        // Puts two counters into one number, which works while each stays below ten. The server
        // counts the escaped name: %20 is the space and %23 the '#'.
        return server.Asked("Android/AssetBundles/1") * 10 + server.Asked("Android/AssetBundles/sub/2%20%23");
    };
    const int before = asked();
    // The records are lost, so that the package is copied anew.
    std::filesystem::remove(root / "private/Android/AppVersion.txt");
    Launch();
    // The version falls back to the package's, but the bundles of 1.0.1 still lie there. The
    // update then finds that they match and fetches neither of them again.
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.0");
    ASSERT_EQ(Update(), "done");
    ExpectVersion("1.0.1");
    EXPECT_EQ(asked(), before);

    // A file that the package can't replace has to come from the server again, though the version
    // number was right.
    std::filesystem::remove(root / "private/Android/AssetBundles/sub/2 #"); // the package has none
    Launch();
    ASSERT_EQ(Update(), "done");
    ExpectVersion("1.0.1");
}

TEST_F(ResUpdateManagerTest, ARepairWithoutTheServerCostsNoBundles) {
    GameConfig::packMod = PACK_MOD::FIRST_PACK;
    Publish("1.0.1", FilesOf("1.0.1"));
    Launch();
    ASSERT_EQ(Update(), "done");
    // A lost list makes the next start repair the storage. With the version and the options out of
    // reach, that repair has to end in a playable state at each start, and without throwing away
    // bundles that it couldn't fetch now.
    std::filesystem::remove(root / "private/Android/TotalPackList.txt");
    server.SetFile("Android/Options.txt", "USE_NEW_PATCH_UPDATE=0");
    const char* lost[] = {"Android/ResVersion.txt", "Android/Options.txt"};
    for (const char* name : lost) server.SetFault(name, Fault::Broken);
    for (int start = 0; start < 3; ++start) {
        Launch();
        Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
        EXPECT_EQ(Outcome(), "done") << "he can play meanwhile, as on any other day";
    }
    for (const char* name : lost) server.SetFault(name, Fault::None);
    Launch();
    ASSERT_EQ(Update(), "done");
    ExpectVersion("1.0.1");
    // The single request is that of the first update. The three starts without the server have
    // cost nothing.
    EXPECT_EQ(server.Asked("Android/AssetBundles/1"), 1);
}

TEST_F(ResUpdateManagerTest, ANewerPackageIsNotTakenBackToTheServersVersion) {
    GameConfig::packMod = PACK_MOD::FIRST_PACK;
    Publish("1.0.1", FilesOf("1.0.1"));
    Launch();
    ASSERT_EQ(Update(), "done");
    // The package is now newer than what the server offers. The files that came with 1.0.1 have to
    // go, since a file in the private folder hides the one of the package.
    Write("package/Android/ResVersion.txt", "1.0.5");
    Launch();
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.5");
    Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl()); // the client finds nothing newer
    EXPECT_EQ(Outcome(), "done");
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.5");
    EXPECT_EQ(Installed("AssetBundles/1"), "missing") << "it would count more than the package's";
}

TEST_F(ResUpdateManagerTest, AVersionThatIsWithdrawnBeforeARetryLeavesNothing) {
    for (const bool arePatches : {false, true}) {
        std::filesystem::remove_all(root / "private");
        Publish("1.0.1", FilesOf("1.0.1"));
        if (arePatches) PublishPatch("1.0.0_1.0.1", FilesOf("1.0.1"));
        // The file that fails is not the only one of its version: going file by file, A.dat may
        // already have arrived. When the server then returns to 1.0.0, that file must not stay
        // among the old ones.
        const std::string file = arePatches ? PackPath("1.0.0_1.0.1") : "Android/AssetBundles/1";
        server.SetFault(file, Fault::Broken);
        Launch();
        ASSERT_NE(Update(), "done");
        server.SetFault(file, Fault::None);
        Publish("1.0.0", Packaged);
        Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl()); // he tries it again
        EXPECT_EQ(Outcome(), "done");
        // If 1.0.1 were saved here, a later 1.0.1 would look installed and its files would never
        // be fetched.
        EXPECT_EQ(Installed("ResVersion.txt"), "1.0.0") << "the next 1.0.1 has to come";
        EXPECT_NE(Installed("ConfigRes/A.dat"), "a of 1.0.1");
    }
}

TEST_F(ResUpdateManagerTest, AServerThatNamesAnOlderProgramCostsNoFiles) {
    Write("package/Android/AppVersion.txt", "1.1");
    Publish("1.0.1", FilesOf("1.0.1"));
    server.SetFile("Android/AppVersion.txt", "1.0");
    for (int start = 0; start < 2; ++start) {
        // Both starts together may fetch the bundle once. Even if the package is installed anew at
        // the second one, the bundle is still there and matches.
        Launch();
        ASSERT_EQ(Update(), "done");
        EXPECT_EQ(server.Asked("Android/AssetBundles/1"), 1) << "the package is taken for a newer one";
    }
}

TEST_F(ResUpdateManagerTest, SettingsOfAVersionInBetweenGoWithACopy) {
    const auto with = [](const char* settings) {
        Files files = Packaged;
        files.push_back({"GameConfig.txt", settings});
        return files;
    };
    Write("package/Android/Record/DataManifest.json", ManifestOf(with("A=1"), false));
    Publish("1.0.1", with("A=2"));
    Launch();
    ASSERT_EQ(Update(), "done");
    EXPECT_EQ(Installed("GameConfig.txt"), "A=2");
    // These settings equal the package's again, so nothing needs to be fetched. But the A=2 in the
    // private folder would hide them, so the copy has to remove it.
    Publish("1.0.2", with("A=1"));
    std::filesystem::remove(root / "private/Android/TotalPackList.txt"); // the package is copied anew
    Launch();
    ASSERT_EQ(Update(), "done");
    EXPECT_EQ(Installed("GameConfig.txt"), "missing") << "it would count more than the package's";

    // Without a new copy of the package a change back is an ordinary update: the file is fetched
    // and stays, even with the package's own content.
    for (const char* settings : {"A=3", "A=1"}) { // and back to the package's
        Publish(settings[2] == '3' ? "1.0.3" : "1.0.4", with(settings));
        Launch();
        ASSERT_EQ(Update(), "done");
        EXPECT_EQ(Installed("GameConfig.txt"), settings);
    }
    Write("private/Android/GameConfig.txt", "A");
    Launch();
    EXPECT_NE(Installed("GameConfig.txt"), "A") << "it is damaged";
}

TEST_F(ResUpdateManagerTest, WhereVersionsAreIgnoredAnUpdateThatWasCutOffNeedsNone) {
    Publish("1.0.1", FilesOf("1.0.1"));
    server.SetFault("Android/ResVersion.txt", Fault::Refused);
    server.SetReply("true|7|" + server.Address());
    for (const auto way : {InstalledFiles::Way::FileByFile, InstalledFiles::Way::PatchPack}) {
        std::filesystem::remove_all(root / "private");
        Launch();
        // Leaves only the mark of an update that has begun, as if the program had ended at once.
        // No version is known to finish it by, so the files have to be compared, and the mark must
        // be gone afterwards.
        InstalledFiles::BeginUpdate("", way); // and then the program ends
        Launch();
        ASSERT_EQ(Update(), "done");
        for (const auto& [name, content] : FilesOf("1.0.1")) EXPECT_EQ(Installed(name), content);
        EXPECT_FALSE(InstalledFiles::IsUpdating());
    }
}

TEST_F(ResUpdateManagerTest, AVersionThatNobodyTellsTakesNothingBack) {
    PublishChain();
    Launch();
    ASSERT_EQ(Update(), "done");
    ExpectVersion("1.0.3");
    // A patch update that broke off may have left files of two versions. As long as the server
    // doesn't tell its version, "done" would be a guess, so the run fails. It leaves the files of
    // 1.0.3 alone, and the retry confirms them.
    InstalledFiles::BeginUpdate("1.0.4", InstalledFiles::Way::PatchPack); // and then the program ends
    server.SetFault("Android/ResVersion.txt", Fault::Broken);
    Launch();
    Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
    EXPECT_NE(Outcome(), "done");
    ExpectVersion("1.0.3");
    server.SetFault("Android/ResVersion.txt", Fault::None);
    Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl()); // he tries it again
    EXPECT_EQ(Outcome(), "done");
    ExpectVersion("1.0.3");

    server.SetFault("Android/ResVersion.txt", Fault::Broken);
    // This time only a list is lost and no update was under way. The package can be installed
    // again without the server, so the same silence is no failure here.
    std::filesystem::remove(root / "private/Android/TotalPackList.txt");
    Launch();
    Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
    EXPECT_EQ(Outcome(), "done") << "a repair mixes no versions, and the package is enough to start with";
}

TEST_F(ResUpdateManagerTest, OnlyAFileThatHasArrivedTakesItsPlace) {
    Publish("1.0.1", FilesOf("1.0.1"));
    Launch();
    // Placed after Launch, so that the update meets them. As long as the downloads fail, what lies
    // in their place has to stay, for clearing it early would lose it for nothing. Once they
    // arrive, it gives way.
    Write("private/Android/AssetBundles/1/inside", "kept");
    Write("private/Android/AssetBundles/sub", "kept");
    for (const char* name : {"1", "sub/2 #"})
        server.SetFault("Android/AssetBundles/" + std::string(name), Fault::Broken);
    EXPECT_NE(Update(), "done");
    EXPECT_EQ(Installed("AssetBundles/1/inside"), "kept");
    EXPECT_EQ(Installed("AssetBundles/sub"), "kept");
    for (const char* name : {"1", "sub/2 #"}) server.SetFault("Android/AssetBundles/" + std::string(name), Fault::None);
    EXPECT_EQ(Update(), "done");
    ExpectVersion("1.0.1");

    // Leftovers of a pack, of a bundle in a subfolder and of a tail pack. The start has to clear
    // them away itself, since the version they were meant for may no longer be offered.
    const char* halves[] = {"1.0.1_1.0.2PatchPack.part", "AssetBundles/sub/3.part", "AssetBundles/s7.tail"};
    for (const char* name : halves) Write("private/Android/" + std::string(name), "the program has ended meanwhile");
    Launch();
    for (const char* name : halves) EXPECT_EQ(Installed(name), "missing") << "nobody may ask for it again";
}

TEST_F(ResUpdateManagerTest, OddRecordsAndUnreadableFilesCostNoDownloads) {
    Publish("1.0.1", FilesOf("1.0.1"));
    Launch();
    ASSERT_EQ(Update(), "done");
    const std::string record = Installed("Record/ResManifest.json");
    for (const std::string key : {"", ".", "sub/..", "sub/"}) {
        // Adds an entry to the front of the saved record, whose own "{" is cut off by substr(1).
        // The names stand for a folder or for nothing, so a repair that deleted them as damaged
        // files could take whole folders along.
        Write("private/Android/Record/ResManifest.json", R"({")" + key + R"(":{"M":"x","S":"1"},)" + record.substr(1));
        Launch();
        ExpectVersion("1.0.1");
    }
    for (const char* name : {"AssetBundles/1", "GameConfig.txt", "TailPackList.txt", "SplitTailPackRecord.txt",
                             "Record/ResManifest.json", "ResVersion.txt", "AssetBundles/sub", "Record"}) {
        const base::Path file = base::Path(root / "private/Android") / name;
        std::filesystem::remove_all(file);
        // A link to itself exists, but each attempt to open it fails, even for root. Files,
        // records and folders all have to be replaced, not only be reported as unreadable.
        std::filesystem::create_symlink(file, file); // nobody can open it
        Launch();
        ASSERT_EQ(Update(), "done") << name;
        ExpectVersion("1.0.1");
        EXPECT_FALSE(std::filesystem::is_symlink(file)) << name;
    }
}

TEST_F(ResUpdateManagerTest, WaitsForTheNetworkAndNeverTakesItsLossForSuccess) {
    Publish("1.0.1", FilesOf("1.0.1"));
    server.SetFault("Android/AssetBundles/1", Fault::Stall);
    Launch();
    Patch().NetworkLostTimeOut = 20;
    StartUpdate();
    ASSERT_TRUE(StepUntil([] { return Patch().DownLoadedCount == 2; }));
    // Two files are there and the third hangs. A lost network alone is no failure at first: the
    // run waits until the time without it passes NetworkLostTimeOut.
    Patch().NetWorkState = engine::Reachability::None;
    ASSERT_TRUE(StepUntil([] { return Patch().NetWorkDown.load(); }));
    EXPECT_FALSE(Patch().DownLoadFailed);
    // Setting 60 against a limit of 20 saves the test the wait. The run then has to end with its
    // own reason, and the version stays the old one.
    Patch().NetWorkDownTime = 60;
    EXPECT_EQ(Outcome(), "network overtime");
    EXPECT_TRUE(Patch().IsNetWorkDownOverTime);
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.0");
}

TEST_F(ResUpdateManagerTest, AStoppedRunLeavesNothingBehindForTheNext) {
    PublishChain();
    server.SetFault(PackPath("1.0.0_1.0.2"), Fault::Stall);
    Launch();
    StartUpdate();
    // Stopped before there is anything to fetch. The frames that follow give late answers the
    // chance to arrive, and they must not turn the stopped run back on.
    Patch().StopVesionCheckThreadProc(); // its lists are still on their way
    Pass(60);
    EXPECT_FALSE(Patch().NeedUpdate);

    StartUpdate();
    ASSERT_TRUE(StepUntil([] { return Patch().DownLoadedSize > 0; }));
    // Stopped again, now in the middle of a pack. A stop is neither a failure nor a success, and
    // the next run in the same program starts from a clean state.
    Patch().StopVesionCheckThreadProc();
    EXPECT_FALSE(Patch().DownLoadFailed || Patch().PatchUpdateComplete);
    server.SetFault(PackPath("1.0.0_1.0.2"), Fault::None);
    EXPECT_EQ(Update(), "done");
    ExpectVersion("1.0.3");
}

namespace {

// Prepares a server with two tail packs, s1 and s2. They are fetched apart from the update of the
// version and stay in AssetBundles as whole packs.
class TailPackTest : public ResUpdateManagerTest {
protected:
    static constexpr const char* Folder = "Android/TailResource/SpiltResource/";
    TailPackTest() {
        GameConfig::packMod = PACK_MOD::FIRST_PACK;
        // This bit lets the tail packs be fetched; with a mask of 0 the run stops at once, as the
        // last test of this fixture shows.
        SetMask(0x20);
        ServePacks(
            {{"s1", PackArchive({{"AssetBundles/s1a", "s1"}})}, {"s2", PackArchive({{"AssetBundles/s2a", "s2"}})}});
        // A member that stands twice, a blank line and a second line for s1 must all do no harm.
        // The first line for a pack counts: s1 has a and b, and d never shows up in the saved
        // list.
        server.SetFile(Folder + std::string("SplitTailPackRecord.txt"), "s1=a_b_a\n\ns2=c\ns1=d");
        server.SetFile("Android/TailResource/TailPackList.txt", "");
    }
    void ServePacks(const Files& packs) {
        std::string digests;
        for (const auto& [name, pack] : packs) {
            server.SetFile(Folder + name, pack);
            digests += name + "=" + DigestOf(pack) + "+" + std::to_string(pack.size()) + "\r\n";
        }
        // A second line for s1 with a wrong digest. The first one has to count, or s1 could never
        // be accepted.
        server.SetFile(Folder + std::string("AssetsBundleMd5.txt"), digests + "s1=wrong+1");
    }
    static void StartTail(bool wait) { Patch().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), wait); }
};

} // namespace

TEST_F(TailPackTest, FetchesTheSplitPacksThatLackAMemberOnceItMay) {
    Launch();
    // Says that a and c are there already. So s1 lacks b and has to come, while s2 lacks nothing.
    Write("private/Android/TailPackList.txt", "AssetBundles/a\nAssetBundles/c");
    StartTail(true);
    ASSERT_TRUE(StepUntil([] { return Patch().GetThreadMaxNum() == 2; }));
    Pass(40);
    // With waiting asked for, the run gets ready but fetches nothing until it is allowed to. Two
    // ways allow it: IsStartedByHand, used next, and clearing WaitDownLoad, used further down.
    EXPECT_EQ(server.Asked(Folder + std::string("s1")), 0);
    EXPECT_TRUE(Patch().IsInTailDownLoading);

    Patch().IsStartedByHand = true;
    ASSERT_EQ(Outcome(), "done");
    EXPECT_TRUE(Patch().TailDownLoadComplete);
    // Only b is added, once, and the names that stood there stay in front.
    EXPECT_EQ(Installed("TailPackList.txt"), "AssetBundles/a\nAssetBundles/c\nAssetBundles/b");
    EXPECT_EQ(Patch().Tail.TailPackNeedInitList(), std::vector<std::string>{"s1"});
    EXPECT_EQ(Installed("AssetBundles/s2"), "missing");

    Patch().IsStartedByHand = false;
    StartTail(true); // the other one is listed, but gone
    ASSERT_TRUE(StepUntil([] { return Patch().TotalDownloadCount == 1; }));
    EXPECT_FALSE(Patch().TailDownLoadComplete) << "or it would never be allowed to begin";
    Patch().WaitDownLoad = false;
    ASSERT_EQ(Outcome(), "done");
    // Now s2 has come as well, because its file was missing although the list names its member. s1
    // is there and isn't fetched a second time.
    EXPECT_EQ(server.Asked(Folder + std::string("s1")), 1);
    EXPECT_EQ(server.Asked(Folder + std::string("s2")), 1);

    Launch();
    StartTail(true);
    EXPECT_EQ(Outcome(), "done");
    EXPECT_FALSE(Patch().NeedSaveVersion);
}

TEST_F(TailPackTest, ANewLoginLeavesTheOneThatRunsAlone) {
    // A list of 50,000 bundles is honest.
    std::string names;
    for (int i = 0; i < 50'000; ++i) names += "AssetBundles/some_bundle_" + std::to_string(i) + "\n";
    server.SetFile("Android/TailResource/TailPackList.txt", names);
    server.SetFault(Folder + std::string("s1"), Fault::Stall);
    Launch();
    StartTail(false);
    ASSERT_TRUE(StepUntil([&] { return server.Asked(Folder + std::string("s1")) == 1; })) << Patch().FailedDes();
    // Asks to wait while a run is already fetching. It must neither start a second one nor hold up
    // the first, so WaitDownLoad stays false and s1 is asked for only once.
    StartTail(true);
    Pass(20);
    EXPECT_FALSE(Patch().WaitDownLoad);
    server.SetFault(Folder + std::string("s1"), Fault::None);
    EXPECT_EQ(Outcome(), "done");
    EXPECT_EQ(server.Asked(Folder + std::string("s1")), 1);
}

TEST_F(TailPackTest, AnotherPackageLeavesThemEvenWithoutTheirList) {
    Publish("1.0.0", Packaged);
    Launch();
    StartTail(false);
    ASSERT_EQ(Outcome(), "done");
    // Without this list the client can't tell which packs are its own. A newer package clears out
    // old bundles, and s1 must not go with them.
    std::filesystem::remove(root / "private/Android/SplitTailPackRecord.txt");
    Write("package/Android/ResVersion.txt", "1.0.5");
    Launch();
    Patch().StartPatchUpdate(ServerConfig::GetResUpdateUrl());
    ASSERT_EQ(Outcome(), "done");
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.5");
    EXPECT_NE(Installed("AssetBundles/s1"), "missing");
}

TEST_F(TailPackTest, OnesThatAreLostComeAgainWhateverScriptsHaveNoted) {
    const auto isNoted = [] { return engine::Preferences::Get().GetInt("DownloadTailPackComplete") != 0; };
    for (const char* lost : {"AssetBundles/s1", "SplitTailPackRecord.txt"}) {
        Launch();
        StartTail(false);
        ASSERT_EQ(Outcome(), "done");
        // Scripts set this to tell that nothing more is to come. Launch leaves it alone while the
        // packs are complete, and resets it when a pack or the list of their members is gone, or
        // the loss would never be made good.
        engine::Preferences::Get().SetInt("DownloadTailPackComplete", 1);
        Launch();
        EXPECT_TRUE(isNoted());
        std::filesystem::remove(root / (std::string("private/Android/") + lost));
        Launch();
        EXPECT_FALSE(isNoted()) << lost;
    }
}

TEST_F(TailPackTest, ALostListCostsNoPacks) {
    for (const char* lost : {"TailPackList.txt", "SplitTailPackRecord.txt"}) {
        Launch();
        StartTail(false);
        ASSERT_EQ(Outcome(), "done");
        std::filesystem::remove(root / (std::string("private/Android/") + lost));
        Launch();
        StartTail(false);
        ASSERT_EQ(Outcome(), "done");
        // The count covers both rounds, so neither lost list makes the pack come again. The lists
        // are only written anew.
        EXPECT_EQ(server.Asked(Folder + std::string("s1")), 1) << lost;
        EXPECT_NE(Installed(lost), "missing");
    }
}

TEST_F(TailPackTest, OneThatNobodyCanReadComesAgain) {
    Launch();
    StartTail(false);
    ASSERT_EQ(Outcome(), "done");
    const base::Path pack = root / "private/Android/AssetBundles/s1";
    std::filesystem::remove(pack);
    // The link makes the pack exist without being readable. If existence were enough, the run
    // would end without fetching it.
    std::filesystem::create_symlink(pack, pack);
    Launch();
    Com::Res::PackResourceManager::Init(); // as each start does
    StartTail(false);
    EXPECT_EQ(Outcome(), "done");
    EXPECT_EQ(Installed("AssetBundles/s1"), PackArchive({{"AssetBundles/s1a", "s1"}}));
}

TEST_F(TailPackTest, ThoseThatAnotherPackageHasMadeOldComeAgain) {
    Files bundles{{"AssetBundles/a", "a"}, {"AssetBundles/c", "c"}};
    // Makes the package's manifest and the server's packs agree on the current contents. It reads
    // bundles by reference, so a test changes an entry and builds again.
    const auto build = [&](const std::string& version) {
        Write("package/Android/ResVersion.txt", version);
        Write("package/Android/Record/ResManifest.json", ManifestOf(bundles, true));
        ServePacks({{"s1", PackArchive({bundles[0]})}, {"s2", PackArchive({bundles[1]})}});
    };
    const auto fetch = [&] {
        Launch();
        EXPECT_EQ(engine::Preferences::Get().GetInt("DownloadTailPackComplete"), 0);
        StartTail(false);
        EXPECT_EQ(Outcome(), "done");
        return server.Asked(Folder + std::string("s1")) * 10 + server.Asked(Folder + std::string("s2"));
    };
    build("1.0.0");
    // Tens count s1 and ones count s2, so 11 means that each has come once. After a changes, s1
    // alone comes again, which makes 21.
    ASSERT_EQ(fetch(), 11);
    engine::Preferences::Get().SetInt("DownloadTailPackComplete", 1);
    bundles[0].second = "newer";
    build("1.0.5");
    EXPECT_EQ(fetch(), 21);
    EXPECT_EQ(Installed("AssetBundles/s1"), PackArchive({bundles[0]}));
    EXPECT_EQ(fetch(), 21);
    bundles[0].second = "newest"; // which the server's packs don't have yet
    // Only the package is newer; the server still offers the same s1. Fetching it again would
    // bring nothing new, and would happen at every start, so the count has to stay at 21.
    Write("package/Android/ResVersion.txt", "1.0.6");
    Write("package/Android/Record/ResManifest.json", ManifestOf(bundles, true));
    EXPECT_EQ(fetch(), 21);
}

TEST_F(TailPackTest, AnOlderOneIsNoSubstituteForALostBundle) {
    const Files files{Packaged[0], {"AssetBundles/a", "newer"}};
    Launch();
    // This s1 holds the old content of a. The update to 1.0.5 then brings the newer a as a file of
    // its own, which is used instead of the one in the pack.
    ServePacks({{"s1", PackArchive({{"AssetBundles/a", "a"}})}, {"s2", PackArchive({{"AssetBundles/c", "c"}})}});
    StartTail(false);
    ASSERT_EQ(Outcome(), "done");
    Publish("1.0.5", files);
    ASSERT_EQ(Update(), "done");
    Write("package/Android/ResVersion.txt", "1.0.5"); // a small one, which names it, too
    Write("package/Android/Record/ResManifest.json", ManifestOf(files, true));
    ServePacks({{"s1", PackArchive({files[1]})}, {"s2", PackArchive({{"AssetBundles/c", "c"}})}});
    Launch();
    ASSERT_EQ(Update(), "done");
    engine::Preferences::Get().SetInt("DownloadTailPackComplete", 1);
    // With the newer file gone, the a in the old pack looks like a replacement but has the wrong
    // content. The start has to see that, reset the mark and let the new s1 be fetched.
    std::filesystem::remove(root / "private/Android/AssetBundles/a");
    Launch();
    EXPECT_EQ(engine::Preferences::Get().GetInt("DownloadTailPackComplete"), 0);
    StartTail(false);
    ASSERT_EQ(Outcome(), "done");
    EXPECT_EQ(Installed("AssetBundles/s1"), PackArchive({files[1]}));
    engine::Preferences::Get().SetInt("DownloadTailPackComplete", 1);
    Launch();
    EXPECT_EQ(engine::Preferences::Get().GetInt("DownloadTailPackComplete"), 1) << "it needn't look for them each time";
}

TEST_F(TailPackTest, InTheBackgroundItTriesThreeRounds) {
    server.SetFault(Folder + std::string("s2"), Fault::WrongBytes);
    Launch();
    StartTail(false);
    ASSERT_TRUE(StepUntil([] { return Patch().TailAutoRestartNum == 3; }));
    EXPECT_EQ(Outcome(), "Check MD5 Fail");
    EXPECT_EQ(server.Asked(Folder + std::string("s1")), 1);
    // Three rounds of four attempts each. s1 arrived in the first round and isn't asked for again
    // in the others.
    EXPECT_EQ(server.Asked(Folder + std::string("s2")), 12);
    EXPECT_EQ(Installed("AssetBundles/s2"), "missing");
    EXPECT_FALSE(Patch().TailDownLoadComplete);

    // A page in place of the digests leaves nothing to check the packs by, so the run ends before
    // it fetches any, with a reason of its own.
    server.SetFault(Folder + std::string("AssetsBundleMd5.txt"), Fault::Page);
    StartTail(false);
    EXPECT_EQ(Outcome(), "download md5 record fail");

    SetMask(0);
    Launch();
    StartTail(false);
    EXPECT_FALSE(Patch().IsInTailDownLoading);
    EXPECT_TRUE(log.Contains("StopUpdateTrailPack...  IsTailUpdate is "));
}

namespace {

/// The update runs in another process, which is this test with the place of the first in its environment.
class KilledUpdateTest : public ResUpdateManagerTest, public testing::WithParamInterface<bool> {
protected:
    // The size and the last character both depend on the version: for version 2 a file has 20,002
    // times 'x' and then a "2". The 24 large files make the update last long enough to be killed
    // in its midst.
    static Files ManyFilesOf(int version) {
        Files files = FilesOf("1.0." + std::to_string(version));
        for (int i = 0; i < 24; ++i)
            files.push_back({"AssetBundles/many" + std::to_string(i),
                             std::string(20'000u + static_cast<unsigned>(version), 'x') + std::to_string(version)});
        return files;
    }
    pid_t Spawn() {
        const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
        std::string program = "/proc/self/exe", quiet = "--gtest_brief=1";
        // The full name includes the parameter, so the child runs just this test in the same mode.
        std::string filter = std::string("--gtest_filter=") + test.test_suite_name() + "." + test.name();
        std::string place = "KILLED_UPDATE=" + server.Address() + "|" + root / "";
        // The child sees these two variables and nothing else of the environment. Its temporary
        // files end up below this test's folder.
        std::string temporary = "TMPDIR=" + root / "";
        char* words[] = {program.data(), filter.data(), quiet.data(), nullptr};
        char* environment[] = {place.data(), temporary.data(), nullptr};
        pid_t child = 0;
        EXPECT_EQ(posix_spawn(&child, program.c_str(), nullptr, nullptr, words, environment), 0);
        return child;
    }
};

} // namespace

TEST_P(KilledUpdateTest, TheNextStartFinishesIt) {
    // Only the child has this variable. It takes over the folder and the server of the test that
    // started it, and must not publish anything or start children itself.
    if (const char* place = std::getenv("KILLED_UPDATE")) {
        const auto parts = base::Split(place, "|");
        Launch(parts[1], parts[0], "");
        Update();
        // Keeps the child alive after a quick update, so that it ends by the kill and not by an
        // orderly exit. The limit lets it end by itself if nobody kills it.
        for (int i = 0; i < 30; ++i) sleep(1); // it is killed long before
        return;
    }
    const bool isPatch = GetParam();
    // A fixed seed gives the same delays in each run, though what the child has reached by then
    // still varies.
    std::mt19937 random(7);
    const auto publish = [&](int version) {
        const std::string name = "1.0." + std::to_string(version);
        isPatch ? PublishPatch("1.0." + std::to_string(version - 1) + "_" + name, ManyFilesOf(version))
                : Publish(name, ManyFilesOf(version));
    };
    const auto check = [&] {
        // Read before Launch, since the repair at the start is what is being tested: it must not
        // lower the version that the killed update had saved.
        const std::string saved = Installed("ResVersion.txt");
        Launch();
        EXPECT_EQ(Installed("ResVersion.txt"), saved) << "the repair has undone the update";
        // Compares the last characters, which are the versions. After a kill on the way from 2 to
        // 3, files may end in '2' or '3' while 2 is saved, but a '1' would be a lost update. This
        // holds for versions of one digit.
        for (const auto& [name, content] : ManyFilesOf(saved.back() - '0'))
            EXPECT_GE(Installed(name).back(), content.back()) << name << " is older than " << saved;
    };
    publish(1);
    Launch();
    ASSERT_EQ(Update(), "done");
    // Nothing completes the update between the rounds, so what one kill leaves behind is what the
    // next child has to cope with.
    for (int version = 2; version < 7; ++version) {
        publish(version);
        const std::string first =
            isPatch ? PackPath("1.0." + std::to_string(version - 1) + "_1.0." + std::to_string(version))
                    : "Android/AssetBundles/many0";
        const int before = server.Asked(first);
        const pid_t child = Spawn();
        ASSERT_GT(child, 0);
        // Waits until the child asks for the first file of the new version, for at least 20
        // seconds before it gives up. Otherwise the kill could hit a program that is still
        // starting.
        for (int i = 0; i < 20'000 && server.Asked(first) == before; ++i) usleep(1000);
        // Between 8 and 18 ms for a patch and up to 58 ms for single files, so that the kills are
        // spread over fetching, writing and saving.
        usleep(static_cast<useconds_t>(8000 + random() % (isPatch ? 10'000 : 50'000)));
        kill(child, SIGKILL);
        // Only after this is the child surely gone. Before, it might still change files while they
        // are checked.
        waitpid(child, nullptr, 0);
        ASSERT_GT(server.Asked(first), before);
        check();
    }
    ASSERT_EQ(Update(), "done");
    // Compared inside EXPECT_TRUE, so that a failure prints the name and not two texts of 20,000
    // characters.
    for (const auto& [name, content] : ManyFilesOf(6)) EXPECT_TRUE(Installed(name) == content) << name;
    EXPECT_EQ(Installed("ResVersion.txt"), "1.0.6");
}
// False stands for an update file by file, true for one by patches.
INSTANTIATE_TEST_SUITE_P(BothModes, KilledUpdateTest, testing::Bool());
