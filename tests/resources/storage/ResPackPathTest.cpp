/*
 * Checks which of two places a resource is taken from: the package as installed or the private
 * folder that updates write to. The choice rests on the pack mode, the list of what the package
 * holds, and a comparison of the package's manifest (the ".copy") with the current one. Init reads
 * these files, so they are written before it and it is called again after a change. The mode and
 * the presence of a bundle in the private folder also count without a new Init.
 */
#include "resources/storage/ResPackPath.h"

#include "base/Text.h"
#include "resources/storage/AssetsPath.h"
#include "support/game/ClientFolders.h"

namespace {

class ResPackPathTest : public testing::Test, protected ClientFolders {
protected:
    ResPackPathTest() { GameConfig::packMod = PACK_MOD::FIRST_PACK; }

    // Expects the callback inside the call, without a frame being stepped.
    void Init() const {
        bool done = false;
        ResPackPath::Instance()->Init([&] { done = true; });
        EXPECT_TRUE(done);
    }
    /// Below the folder of the test.
    std::string Short(const std::string& path) const { return base::Replace(path, root.Path() + "/", ""); }
    std::string Bundle(const std::string& name) const { return Short(AssetsPath::GetResPackPath(name)); }
    std::string Data(const std::string& name) const { return Short(AssetsPath::GetDataPackPath(name)); }
};

} // namespace

TEST_F(ResPackPathTest, PrefersWhatAnUpdateHasReplaced) {
    // Line ends are mixed on purpose, and the blank line is passed over. The line with "#" doesn't
    // count, so 4 is not in the package.
    Write("private/Android/FirstPackList.txt",
          "AssetBundles/1\r\nAssetBundles/2\n\n# AssetBundles/4\nConfigRes/A.dat\n");
    // The package's own record. A bundle counts as replaced if its M differs from this: 1 has "a"
    // in both, 2 goes from "a" to "b", and 3 is missing here.
    Write("private/Android/Record/ResManifest.json.copy", R"({"1":{"M":"a","S":"1"},"2":{"M":"a","S":"1"}})");
    Write("private/Android/Record/ResManifest.json",
          R"({"1":{"M":"a","S":"1"},"2":{"M":"b","S":"1"},"3":{"M":"c","S":"1"}})");
    // There is no ".copy" for the data yet, so nothing can be compared and the list alone decides,
    // in favour of the package.
    Write("private/Android/Record/DataManifest.json", R"({"ConfigRes/A.dat":{"M":"new","S":"1"}})");
    Init();
    const std::pair<const char*, const char*> bundles[] = {
        {"1", "package/Android/AssetBundles/1"}, // the same in both
        {"2", "private/Android/AssetBundles/2"}, // replaced
        {"3", "private/Android/AssetBundles/3"}, // added
        {"4", "private/Android/AssetBundles/4"}, // still to be downloaded
    };
    for (const auto& [name, place] : bundles) EXPECT_EQ(Bundle(name), place);
    EXPECT_EQ(Data("ConfigRes/A.dat"), "package/Android/ConfigRes/A.dat") << "without the package's record";
    // Only S differs from the package's record, M is the same, so the package still serves the
    // bundle.
    Write("private/Android/Record/ResManifest.json", R"({"1":{"M":"a","S":"2"}})");
    Init();
    EXPECT_EQ(Bundle("1"), "package/Android/AssetBundles/1") << "the size may be wrong";
    // Two bytes, as many as S now says. The file is found without another Init, so its presence is
    // looked up when the path is asked for.
    Write("private/Android/AssetBundles/1", "no");
    EXPECT_EQ(Bundle("1"), "private/Android/AssetBundles/1");
    std::filesystem::remove(root / "private/Android/AssetBundles/1");
    Write("private/Android/Record/ResManifest.json", R"({"2":{"M":"b","S":"1"}})");

    Write("private/Android/Record/DataManifest.json.copy", R"({"ConfigRes/A.dat":{"M":"old","S":"1"}})");
    Init();
    EXPECT_EQ(Data("ConfigRes/A.dat"), "private/Android/ConfigRes/A.dat");
    // The full package is taken to hold everything, so 4 comes from it though no list names it;
    // what an update replaced still goes first. With EMPTY_PACK nothing comes from the package,
    // not even 1.
    GameConfig::packMod = PACK_MOD::TOTAL_PACK;
    EXPECT_EQ(Bundle("4"), "package/Android/AssetBundles/4");
    EXPECT_EQ(Bundle("2"), "private/Android/AssetBundles/2");
    GameConfig::packMod = PACK_MOD::EMPTY_PACK;
    EXPECT_EQ(Bundle("1"), "private/Android/AssetBundles/1");
}

TEST_F(ResPackPathTest, KnowsTheBundlesOfTheFullGame) {
    // Without a list of the full game nothing can be ruled out, so the answer is yes, before Init
    // as well as after it.
    EXPECT_TRUE(ResPackPath::isHaveAsset("AssetBundles/9"));
    Init();
    EXPECT_TRUE(ResPackPath::isHaveAsset("AssetBundles/9"));
    Write("private/Android/TotalPackList.txt", "AssetBundles/1\r\n");
    base::LogRecorder log;
    // The manifest breaks off in the middle. Init logs this and still calls back instead of
    // letting the error out.
    Write("private/Android/Record/ResManifest.json", "{\"1\":{\"M\"");
    Init();
    EXPECT_TRUE(log.Contains("Exception："));
    std::filesystem::remove(root / "private/Android/Record/ResManifest.json");
    Init();
    EXPECT_TRUE(ResPackPath::isHaveAsset("AssetBundles/1"));
    EXPECT_FALSE(ResPackPath::isHaveAsset("AssetBundles/9"));

    // The package holds 9 but the total list doesn't name it. Without a sign of an update the list
    // counts as damaged, and the answer is yes again.
    Write("private/Android/FirstPackList.txt", "AssetBundles/1\nAssetBundles/9");
    Init();
    EXPECT_TRUE(ResPackPath::isHaveAsset("AssetBundles/9")) << "the package holds it";
    EXPECT_TRUE(log.Contains("TotalPackList.txt is damaged and not heeded: it lacks AssetBundles/9"));

    Write("private/Android/Record/DataManifest.json.copy", R"({"TotalPackList.txt":{"M":"old","S":"30"}})");
    // Now M differs from the package's record, and S is 16, just the size of the list on disk: 14
    // characters and a line end of two. So the list is the updated one, and its lack of 9 is
    // meant.
    Write("private/Android/Record/DataManifest.json", R"({"TotalPackList.txt":{"M":"new","S":"16"}})");
    Init();
    EXPECT_FALSE(ResPackPath::isHaveAsset("AssetBundles/9")) << "an update has taken it out of the game";
}

TEST_F(ResPackPathTest, ReadsTheFirstPackListOfThePackage) {
    // Unlike Init, reading the list from the package may take some frames, hence StepUntil.
    const auto init = [] {
        bool done = false;
        ResPackPath::Instance()->InitFirstPackList([&] { done = true; });
        EXPECT_TRUE(StepUntil([&] { return done; }));
    };
    init();
    EXPECT_EQ(Bundle("1"), "private/Android/AssetBundles/1");
    Write("package/Android/FirstPackList.txt", "AssetBundles/1\r\nAssetBundles/2\r\n");
    init();
    EXPECT_EQ(Bundle("1"), "package/Android/AssetBundles/1");
    // The private list takes the place of the package's list and isn't added to it: 1 was only in
    // the other one and is now sought in the private folder.
    Write("private/Android/FirstPackList.txt", "AssetBundles/2");
    init();
    EXPECT_EQ(Bundle("1"), "private/Android/AssetBundles/1");
    EXPECT_EQ(Bundle("2"), "package/Android/AssetBundles/2");
}

TEST_F(ResPackPathTest, FindsTheNamesOfAnEncipheredPackage) {
    GameConfig::packMod = PACK_MOD::TOTAL_PACK;
    GameConfig::IsEncryptPack = true;
    GameConfig::PLATFORM_ID = "3";
    const auto hash = [](const char* text) { return std::to_string(base::StringHash(text)); };
    const std::string platform = "package/" + hash("3_Android") + "/";
    // The expected hashes are written out here, so a change in StringHash itself is noticed too;
    // the paths computed with it below would change along with it.
    EXPECT_EQ(Bundle("1001"), platform + "1293323489/1795932199");
    // Each part is hashed with the platform and "_" in front. The ending stays outside the hash
    // and readable: "3_IntData" is hashed, then ".dat" is added.
    EXPECT_EQ(Data("ConfigRes/IntData.dat"), platform + hash("3_ConfigRes") + "/" + hash("3_IntData") + ".dat");
    EXPECT_EQ(Short(ResPackPath::GetPackagedPath("AppVersion.txt")), platform + hash("3_AppVersion") + ".txt");
}
