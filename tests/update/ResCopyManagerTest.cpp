/*
 * Plays repeated program starts against a package folder and a private folder on disk, and checks
 * when the packaged texts are copied, when newer private files are kept, and when damage leads to
 * a fresh copy. Start stands for one launch: it forgets the statics of the launch before, while
 * the files stay, and returns the number of copied files. Most expectations are therefore 6 for a
 * full copy and 0 for none, along with the local versions that result.
 */
#include "update/ResCopyManager.h"

#include "base/Clock.h"
#include "base/Text.h"
#include "engine/device/Preferences.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ServerConfig.h"
#include "support/game/ClientFolders.h"
#include "support/game/LocalWebServer.h"

namespace {

// The updated record differs only in its second entry, whose M is checked against the file as an
// MD5 and whose S is the length of "new2".
constexpr const char* ResRecord = R"({"1":{"M":"old","S":"3"},"2":{"M":"old","S":"3"}})";
// With "new2" in place of the second one.
constexpr const char* UpdatedRecord =
    R"({"1":{"M":"old","S":"3"},"2":{"M":"82f2ec5f5ed4dfed2b55c68496d7bac4","S":"4"}})";

class ResCopyManagerTest : public testing::Test, protected ClientFolders {
protected:
    ResCopyManagerTest() {
        GameConfig::packMod = PACK_MOD::FIRST_PACK;
        ServerConfig::MAIN_URL = server.Address("/");
        Write("package/Android/AppVersion.txt", "\uFEFF1.0.3\r\n");
        Write("package/Android/ResVersion.txt", "1.0.7");
        Write("package/Android/Record/DataManifest.json", "{}");
        Write("package/Android/Record/ResManifest.json", ResRecord);
        Write("package/Android/AssetBundles/1", "old");
        Write("package/Android/FirstPackList.txt", "AssetBundles/1");
        Write("package/Android/TotalPackList.txt", "AssetBundles/1\nAssetBundles/2");
    }

    /// The next start of the program, up to its first steps. Tells how many files it has copied.
    std::ptrdiff_t Start() {
        // Forgetting the statics makes the next call act like a new process. What a start knows of
        // earlier ones must then come from disk, and the engine and its folders have to be set up
        // again below.
        if (started_) base::Statics::Reset();
        started_ = true;
        engine::RegisterEngine();
        auto& application = engine::Application::Get();
        application.streamingFolder = root / "package";
        application.persistentFolder = root / "private";
        const base::LogRecorder recorder;
        bool done = false;
        ResCopyManager::Instance()->CheckNeedCopyStream([&] { done = true; });
        EXPECT_TRUE(StepUntil([&] { return done; }));
        const auto texts = recorder.Texts();
        // Kept in a member because the recorder ends with this call, while tests look at the
        // warnings afterwards.
        told = recorder.Texts(base::LogType::Warning);
        return std::ranges::count_if(texts, [](const std::string& text) { return text.starts_with("copy "); });
    }
    std::string Private(const std::string& name) const {
        // The word "none" stands for a file that cannot be read, so it can be told from an empty
        // one.
        return base::ReadFile(root / ("private/Android/" + name)).value_or("none");
    }
    static std::string Versions() {
        return ServerConfig::LocalAppVersion.Get() + " " + ServerConfig::LocalResVersion.Get();
    }

    LocalWebServer server;
    std::vector<std::string> told; // warnings

private:
    bool started_ = false;
};

} // namespace

TEST_F(ResCopyManagerTest, CopiesAtTheFirstStartAndAfterANewPackage) {
    // Both versions, both manifests and both pack lists. The bundle stays in the package.
    EXPECT_EQ(Start(), 6);
    EXPECT_EQ(told, std::vector<std::string>());
    EXPECT_EQ(Versions(), "1.0.3 1.0.7");
    EXPECT_EQ(Private("Record/ResManifest.json"), ResRecord);
    EXPECT_EQ(Private("Record/ResManifest.json.copy"), ResRecord);
    EXPECT_EQ(Start(), 0);
    EXPECT_EQ(Versions(), "1.0.3 1.0.7");

    // An update has brought newer resources since.
    Write("private/Android/ResVersion.txt", "1.0.9");
    Write("private/Android/AssetBundles/2", "new2");
    Write("private/Android/Record/ResManifest.json", UpdatedRecord);
    // The private resources are newer than the package, which is still the one copied before, so
    // nothing may be overwritten.
    EXPECT_EQ(Start(), 0);
    EXPECT_EQ(Versions(), "1.0.3 1.0.9");

    Write("package/Android/AppVersion.txt", "1.0.4");
    Write("package/Android/ResVersion.txt", "1.1.0");
    // The new package makes earlier downloads void: this mark goes back to 0 and bundle 2
    // disappears, while settings of other kinds, such as the name, are kept.
    engine::Preferences::Get().SetInt("DownloadTailPackComplete", 1);
    engine::Preferences::Get().SetText("name", "kept");
    EXPECT_EQ(Start(), 6);
    EXPECT_EQ(Versions(), "1.0.4 1.1.0");
    EXPECT_EQ(Private("AssetBundles/2"), "none");
    EXPECT_EQ(engine::Preferences::Get().GetInt("DownloadTailPackComplete", -1), 0);
    EXPECT_EQ(Start(), 0);
    EXPECT_EQ(engine::Preferences::Get().GetText("name"), "kept");
}

TEST_F(ResCopyManagerTest, NoticesAnotherPackageAlsoWhereNobodyHasNotedTheFirst) {
    ASSERT_EQ(Start(), 6);
    // Takes away the note about the copied package and also its line in the copy record; with the
    // line left in, the record would name a file that is gone.
    const auto forget = [this] { // as older programs did
        std::filesystem::remove(root / "private/Android/Record/CopiedPackage.txt");
        std::string seal;
        for (const std::string& line : base::SplitLines(Private("Record/CopyRecord.txt")))
            if (!line.empty() && !line.starts_with("Record/CopiedPackage.txt")) seal += line + "\n";
        Write("private/Android/Record/CopyRecord.txt", seal);
    };
    forget();
    // A note that is absent is no reason to copy again as long as the package is the same.
    EXPECT_EQ(Start(), 0);
    forget();
    Write("package/Android/ResVersion.txt", "1.0.9");
    Write("package/Android/Record/ResManifest.json", UpdatedRecord);
    // The program's version is unchanged here, so the other package must be noticed by its
    // resource version or manifest.
    EXPECT_EQ(Start(), 6);
    EXPECT_EQ(Versions(), "1.0.3 1.0.9");
}

TEST_F(ResCopyManagerTest, LeavesFilesThatSomebodyElseHasInstalled) {
    Write("private/Android/AppVersion.txt", "1.0.3");
    Write("private/Android/ResVersion.txt", "1.0.9");
    // There is no copy record, yet no copy has begun here either, so the files count as somebody
    // else's and stay.
    EXPECT_EQ(Start(), 0);
    EXPECT_EQ(Versions(), "1.0.3 1.0.9");
    Write("private/Android/Record/ResManifest.json", UpdatedRecord);
    Write("private/Android/AssetBundles/2", "new2");
    EXPECT_EQ(Start(), 0);
    EXPECT_EQ(Versions(), "1.0.3 1.0.9");

    std::filesystem::remove(root / "private/Android/ResVersion.txt");
    EXPECT_EQ(Start(), 6);
    std::filesystem::remove(root / "private/Android/Record/CopyRecord.txt"); // as if that had been cut off
    Write("private/Android/ResVersion.txt", "1.0.9");
    // The record is absent as it was at the beginning, but this time a copy has been made in the
    // folder. The files now count as half copied, and 1.0.9 gives way to the package's 1.0.7.
    EXPECT_EQ(Start(), 6);
    EXPECT_EQ(Versions(), "1.0.3 1.0.7");
}

TEST_F(ResCopyManagerTest, DropsDamagedFilesAndCopiesAgain) {
    // Needs the length, as a text made from a literal alone would end at the first zero.
    const std::string zeros(20, '\0');
    const struct {
        const char* name;
        std::optional<std::string> content; // none: the file is gone
        const char* told;
    } damages[] = {
        {"AppVersion.txt", zeros, "it holds no version"},
        {"AppVersion.txt", "1.", "it holds no version"},
        {"AppVersion.txt", {}, "lacks AppVersion.txt"},
        {"ResVersion.txt", "", "it holds no version"},
        {"ResVersion.txt", "<html>", "it holds no version"},
        {"GameConfig.txt", zeros, "it holds no text"},
        {"Record/ResManifest.json", R"({"1":{"M":"old","S":"3"},"2":{"M)", "Record/ResManifest.json is damaged"},
        {"Record/ResManifest.json", "", "it is empty"},
        {"Record/ResManifest.json", R"({"1":{"M":"odd","S":"3"}})", "lacks AssetBundles/1"},
        {"Record/ResManifest.json", "[7]", "Record/ResManifest.json is damaged"},
        {"Record/DataManifest.json.copy", zeros, "Record/DataManifest.json.copy is damaged"},
        {"Record/CopyRecord.txt", {}, "lacks Record/CopyRecord.txt"}, // the copy was cut off
        {"FirstPackList.txt", "AssetBun", "FirstPackList.txt is damaged"},
        {"TotalPackList.txt", {}, "lacks TotalPackList.txt"},
        {"AssetBundles/2", "ne", "Check MD5 Fail"},
        {"AssetBundles/2", "odd2", "Check MD5 Fail"},
        {"AssetBundles/2/", "", "it is a folder"},
    };
    ASSERT_EQ(Start(), 6);
    // Each round first builds an updated state that a start accepts with 0 copies, so the 6 that
    // follow can only come from the one damage. In the table, "odd" makes bundle 1 differ from the
    // package, so it is looked for in the private folder, where it is not; "ne" is too short,
    // while "odd2" has the right length and only its hash betrays it.
    for (const auto& [name, content, reason] : damages) {
        SCOPED_TRACE(std::string(name) + ": " + reason);
        Write("private/Android/ResVersion.txt", "1.0.9");
        Write("private/Android/AssetBundles/2", "new2");
        Write("private/Android/Record/ResManifest.json", UpdatedRecord);
        ASSERT_EQ(Start(), 0);
        // A name that ends in a slash asks for a folder in place of the file. For
        // "AssetBundles/2/" the file is that path without the slash; it must go first, or "inside"
        // could not be written below it.
        const std::string path = "private/Android/" + std::string(name), file = path.substr(0, path.rfind('/'));
        std::filesystem::remove(root / (path.ends_with('/') ? file : path));
        if (content) Write(path.ends_with('/') ? path + "inside" : path, *content);
        EXPECT_EQ(Start(), 6);
        EXPECT_TRUE(std::ranges::any_of(told, [&](const auto& text) { return text.find(reason) != std::string::npos; }))
            << testing::PrintToString(told);
        EXPECT_EQ(Versions(), "1.0.3 1.0.7") << "an update brings the rest again";
        EXPECT_EQ(Private("Record/ResManifest.json"), ResRecord);
        EXPECT_FALSE(ResCopyManager::Instance()->CopyError);
    }
}

TEST_F(ResCopyManagerTest, MakesRoomForItsFiles) {
    // A plain file where a folder is needed, and further down folders where files are needed: the
    // copy has to clear either out of its way.
    Write("private/Android", "no folder");
    EXPECT_EQ(Start(), 6);
    std::filesystem::remove_all(root / "private/Android/Record");
    Write("private/Android/Record", "no folder");
    for (const char* name : {"AppVersion.txt", "TotalPackList.txt"})
        std::filesystem::remove(root / ("private/Android/" + std::string(name)));
    Write("private/Android/AppVersion.txt/file", "no file");
    Write("private/Android/TotalPackList.txt/file", "no file");
    EXPECT_EQ(Start(), 6);
    // Copied byte for byte, with mark and line end, although the version read from it is plain
    // 1.0.3.
    EXPECT_EQ(Private("AppVersion.txt"), "\uFEFF1.0.3\r\n");
    std::filesystem::remove(root / "private/Android/Record/ResManifest.json.copy");
    Write("private/Android/Record/ResManifest.json.copy/file", "no file");
    EXPECT_EQ(Start(), 6);
    EXPECT_EQ(Private("Record/ResManifest.json"), ResRecord);
}

TEST_F(ResCopyManagerTest, TellsWhichFilesThePackageLacks) {
    std::filesystem::remove(root / "package/Android/FirstPackList.txt");
    // One absent file does not stop the others: the remaining five are copied, the total list
    // among them.
    EXPECT_EQ(Start(), 5);
    const auto copier = ResCopyManager::Instance();
    EXPECT_TRUE(copier->CopyError);
    ASSERT_EQ(copier->CopyErrorList.size(), 1u);
    EXPECT_TRUE(copier->CopyErrorList[0].ends_with("  strPath:" + root.Path() + "/package/Android/FirstPackList.txt"));
    EXPECT_EQ(Private("TotalPackList.txt"), "AssetBundles/1\nAssetBundles/2");

    Write("package/Android/FirstPackList.txt", "AssetBundles/1");
    // Six and not one: after a copy with errors the next start copies everything anew.
    EXPECT_EQ(Start(), 6) << "the next start tries again";
    EXPECT_FALSE(ResCopyManager::Instance()->CopyError);
}

TEST_F(ResCopyManagerTest, DeciphersTextsAndCopiesPacksAsTheyAre) {
    BuildIn({{"Config/Platform.txt", "3"}, {"Config/GameConfig.txt", "RES_PACK_KEY=7c3e9b54"}});
    GameConfig::Init();
    ServerConfig::SetGameConfig("READ_STREAM_PACK=1");
    GameConfig::packMod = PACK_MOD::TOTAL_PACK;
    GameConfig::IsEncryptPack = true;
    const auto pack = [&](const std::string& name, const std::string& content) {
        ASSERT_TRUE(base::WriteFile(ResPackPath::GetPackagedPath(name), content));
    };
    pack("AppVersion.txt", AssetsPath::EncryptionString("2.0"));
    // The line end stands behind the enciphered text and must not disturb the deciphering.
    pack("ResVersion.txt", AssetsPath::EncryptionString("2.1") + "\n");
    pack("Record/DataManifest.json", AssetsPath::EncryptionString("{}"));
    pack("Record/ResManifest.json", AssetsPath::EncryptionString(ResRecord));
    pack("TotalPackList.txt", AssetsPath::EncryptionString("AssetBundles/1"));
    pack("StreamPackInfo.txt", AssetsPath::EncryptionString("# packs\r\nStream/one\r\n../outside\r\n"));
    // Three bytes with a zero among them, given with their length. The pack has to arrive with the
    // same bytes, neither deciphered nor cut at the zero.
    pack("Stream/one", std::string("\x01\0\x02", 3));
    // The file does exist in the package, so its absence later shows that a name leading out of
    // the folder is refused.
    pack("../outside", "x");
    bool done = false;
    ResCopyManager::Instance()->CheckNeedCopyStream([&] { done = true; });
    EXPECT_TRUE(StepUntil([&] { return done; }));
    EXPECT_EQ(Versions(), "2.0 2.1");
    EXPECT_EQ(Private("Record/ResManifest.json"), ResRecord);
    EXPECT_EQ(Private("Record/ResManifest.json.copy"), ResRecord);
    EXPECT_EQ(Private("Stream/one"), std::string("\x01\0\x02", 3));
    EXPECT_EQ(Private("../outside"), "none");
    EXPECT_EQ(ResCopyManager::Instance()->CopyErrorList.size(), 1u);
}

TEST_F(ResCopyManagerTest, ReadsTheVersionsOfTheServer) {
    // The third field is the address below which the resource version is looked for.
    server.Set("/", "false|7|" + server.Address("/res/"));
    // The mark, the space and the line end have to be stripped before the text counts as a
    // version.
    server.Set("/res/Android/ResVersion.txt", "\uFEFF 1.1.0\n");
    const auto copy = [] {
        bool done = false;
        ResCopyManager::Instance()->StartCopyRes([&] { done = true; });
        EXPECT_TRUE(StepUntil([&] { return done; }));
    };
    copy();
    EXPECT_EQ(ServerConfig::ServerResVersion, "1.1.0");
    EXPECT_EQ(ServerConfig::ServerAppVersion, "");
    const std::string version = "/res/Android/ResVersion.txt?v=";
    for (const std::string& asked : server.TakeAsked())
        if (asked.starts_with(version))
            EXPECT_NEAR(std::stod(asked.substr(version.size())) * 1000, base::Clock::UtcMilliseconds(), 60'000)
                << "a cache on the way could answer";
    EXPECT_EQ(Versions(), "1.0.3 1.0.7");
    server.Set("/res/Android/ResVersion.txt", "<html>out of order</html>");
    base::LogRecorder log;
    copy();
    // An answer that holds no version leaves the last good one in place and is only logged.
    EXPECT_EQ(ServerConfig::ServerResVersion, "1.1.0");
    EXPECT_TRUE(log.Contains("There is no version in http://127.0.0.1"));
}
