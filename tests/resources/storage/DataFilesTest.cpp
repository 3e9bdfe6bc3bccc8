/*
 * Checks how tables, object graphs and script bundles are found below a test folder and read, and
 * what a caller learns when that fails. A test writes its files, starts a load, steps frames until
 * the callback has come and compares the outcome as a line of text. Failures show in what the
 * callback or the bundle list holds and in the log, so a LogRecorder has to exist before the load
 * it watches. Editor mode, built-in texts and server settings decide where files are sought and
 * under which names, so they are set before the load.
 */
#include "resources/storage/DataFiles.h"

#include "engine/assets/Assets.h"
#include "logic/config/LogicClientConfig.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/LocalConfig.h"
#include "resources/storage/ObjectSerializer.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/ServerConfig.h"
#include "resources/storage/TableLoader.h"
#include "support/game/ClientFolders.h"
#include "support/game/PackArchive.h"
#include "support/game/WorldFiles.h"
#include "support/logic/ConfigTables.h"

using Com::Res::ObjectSerializer;
using Com::Res::TableLoader;

namespace {

class DataFilesTest : public testing::Test, protected ClientFolders {
protected:
    DataFilesTest() { ClientLogic::RegisterLogic(); }

    // Gives back the text passed along as par, then the row count or "none" for a null table. The
    // callback appends, so a second call before the return would show as doubled text; an empty
    // result means that it never came.
    std::string LoadTable(const std::string& name) {
        std::string answer;
        TableLoader::Instance().StartLoadTable(
            name,
            [&](const ClientLogic::TablePtr& table, const base::Variant& par) {
                answer += par.ToText() + (table ? std::to_string(table->Count()) + " rows" : "none");
            },
            "answer: ");
        StepUntil([&] { return !answer.empty(); });
        return answer;
    }
    // Gives how often the callback came. Three more frames are stepped after the first call, so
    // that a repeated one is counted as well; the tests expect exactly 1.
    int CacheLua() {
        int finished = 0;
        LocalConfig::CacheLuaConfig([&] { ++finished; });
        StepUntil([&] { return finished > 0; });
        for (int i = 0; i < 3; ++i) engine::Frame::Step(0.01f);
        return finished;
    }
    // The set sorts the names, so the text doesn't depend on the order of the list. An entry whose
    // bundle is no longer there is marked "(gone)" instead of being left out.
    static std::string LuaBundles() {
        std::set<std::string> names;
        for (const auto& [path, bundle] : LocalConfig::luaBundleList()) names.insert(path + (bundle ? "" : "(gone)"));
        return base::Join({names.begin(), names.end()}, " ");
    }
};

} // namespace

TEST_F(DataFilesTest, TablesComeByTheirName) {
    const WorldFiles world;
    const std::string& whole = world.files.at("ConfigRes/TableConfig.dat");
    Write("package/Android/ConfigRes/Road.dat", whole);
    // Half of the bytes: reading starts well and then runs out of data, unlike Empty.dat, which
    // has nothing to read at all.
    Write("package/Android/ConfigRes/Cut.dat", whole.substr(0, whole.size() / 2));
    Write("package/Android/ConfigRes/Empty.dat", "");
    // A sound object graph that holds the number 7 and not a table. It gives "none" without a
    // warning, since nothing is wrong with the data itself.
    Write("package/Android/ConfigRes/Other.dat", base::WriteObjectGraph(base::Variant(7)));
    Write("package/Android/ConfigRes/Maps/Old/Road.dat", whole);
    // Lies one folder above ConfigRes, just where "../secret" and "Maps/../../secret" would lead.
    // As it is a sound table, following such a name would answer "7 rows" and be noticed.
    Write("package/Android/secret.dat", whole);
    base::LogRecorder log;
    EXPECT_EQ(LoadTable("Road"), "answer: 7 rows");
    EXPECT_EQ(LoadTable("Maps/Old/Road"), "answer: 7 rows");
    EXPECT_EQ(LoadTable("Other"), "answer: none");
    EXPECT_EQ(log.Texts(base::LogType::Warning), std::vector<std::string>{});
    EXPECT_EQ(LoadTable("Cut"), "answer: none");
    // The recorder keeps what came before, so this also shows that the cut file warns just once.
    EXPECT_EQ(log.Texts(base::LogType::Warning),
              std::vector<std::string>{"反序列化数据错误，文件名：ConfigRes/Cut.dat"});
    for (const char* name : {"Empty", "None", "../secret", "Maps/../../secret", ""})
        EXPECT_EQ(LoadTable(name), "answer: none") << name;
}

TEST_F(DataFilesTest, InDevelopmentTablesComeFromTheirSources) {
    engine::Application::Get().isEditor = true;
    GameConfig::resMod = RESOURCE_MOD::LOCAL_RES;
    // The first line gives the types, the second the column names and the rest are rows, hence 2.
    // The table is asked for as "10_Path" although it lies in the folder Map, so the caller
    // needn't name the folder.
    Write("Assets/Config/Resource/Client/Map/10_Path.txt", TableText("INT INT\nID Size\n1 3\n2 4"));
    EXPECT_EQ(LoadTable("10_Path"), "answer: 2 rows");
    EXPECT_EQ(LoadTable("11_Path"), "answer: none");
}

TEST_F(DataFilesTest, ObjectGraphsAreFiles) {
    const std::string path = root / "list.dat";
    ObjectSerializer::SerializeObject(path, base::VariantList{1, "two"});
    const base::Variant read = ObjectSerializer::Deserialize(path, *base::ReadFile(path));
    EXPECT_EQ(read.ToList()[1].ToText(), "two");

    base::LogRecorder log;
    engine::TextAsset* asset = engine::NewAsset<engine::TextAsset>();
    // Neither an empty variant nor an asset can be written. Both calls return normally, leave a
    // message and create no file.
    ObjectSerializer::SerializeObject(root / "none.dat", {});
    ObjectSerializer::SerializeObject(root / "none.dat", base::Variant(base::ObjectRef(asset)));
    EXPECT_FALSE(std::filesystem::exists(root / "none.dat"));
    // The bytes come from the second argument; no damaged.dat exists on disk. The first argument
    // serves the message.
    EXPECT_TRUE(ObjectSerializer::Deserialize("damaged.dat", "no graph").IsNone());
    // Texts without a type takes in messages of all types in their order, so each of the three
    // refusals logs exactly once.
    EXPECT_EQ(log.Texts(), (std::vector<std::string>{"试图序列化的对象是空的,目标路径" + (root / "none.dat"),
                                                     "试图序列化的对象没有添加可序列化属性,对象类型engine.TextAsset",
                                                     "反序列化数据错误，文件名：damaged.dat"}));
}

TEST_F(DataFilesTest, TheListNamesTheBundlesOfScripts) {
    const std::string bundle = BundleOf({{"Main.lua", "x = 1"}});
    Write("package/Android/AssetBundles/lua/main", bundle);
    Write("package/Android/AssetBundles/lua/ui", bundle);
    // Named in the list below but only half there, so it can't be opened as an archive.
    Write("package/Android/AssetBundles/lua/cut", bundle.substr(0, bundle.size() / 2));
    base::LogRecorder log;
    // The callback comes even without a LuaList.dat, so whoever waits for the scripts isn't left
    // hanging.
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_EQ(log.Texts(base::LogType::Warning),
              std::vector<std::string>{"There are no scripts: LuaList.dat is missing or can't be read"});
    EXPECT_EQ(LuaBundles(), "");
    // Blank lines, trailing blanks, tabs and carriage returns are dropped from the names. The
    // missing lua/none and the damaged lua/cut are passed over, and lua/ui behind them is still
    // opened.
    Write("package/Android/ConfigRes/LuaList.dat", "\n\nlua/main \t\r\n \nlua/none\nlua/cut\nlua/ui\r\n");
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_EQ(LuaBundles(), "lua/main lua/ui");
    // The bare pointer is kept only to compare identity: caching again must leave an open bundle
    // as the same object, not open a second one.
    const engine::Bundle* first = LocalConfig::luaBundleList().At("lua/main").Get();
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_EQ(LocalConfig::luaBundleList().At("lua/main").Get(), first) << "what is open stays";
    // Closes the bundle behind the list's back. The next caching has to notice this, otherwise the
    // name would come out with "(gone)".
    LocalConfig::luaBundleList().At("lua/main")->Unload(true);
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_EQ(LuaBundles(), "lua/main lua/ui") << "what was closed is opened again";
}

TEST_F(DataFilesTest, StreamPacksTakeThePlaceOfThePackage) {
    const std::string bundle = BundleOf({{"Main.lua", "x = 1"}});
    Write("private/Android/StreamPackInfo.txt", "0.pack");
    Write("private/Android/0.pack",
          PackArchive({{"ConfigRes/LuaList.dat", "main\nnone"}, {"AssetBundles/main", bundle}}));
    // The pack is indexed here already, yet the next CacheLua finds nothing: having read the packs
    // isn't enough without READ_STREAM_PACK=1.
    Com::Res::PackResourceManager::ReadStreamPack();
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_EQ(LuaBundles(), "") << "not without being told";
    ServerConfig::SetGameConfig("READ_STREAM_PACK=1");
    base::LogRecorder log;
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_EQ(LuaBundles(), "main");
    // "none" is in the list of the pack but has no entry there. It costs one error and doesn't
    // keep "main" from opening.
    EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>{"Load ab fail:none"});
}

TEST_F(DataFilesTest, EncipheredPackagesOpenAsPlainOnesDo) {
    BuildIn({{"Config/Platform.txt", "3"},
             {"Config/IsEncrypt.txt", "1"},
             {"Config/GameConfig.txt", "RES_PACK_KEY=7c3e9b54"}});
    // Has to come before the GetNewPath and Encryption calls below, as the enciphered names and
    // contents depend on the platform and key it reads.
    GameConfig::Init();
    // Each folder and the file name are enciphered on their own and then joined, so the depth of
    // the path stays the same.
    const std::string folder = "package/" + AssetsPath::GetNewPath("Android/");
    Write(folder + AssetsPath::GetNewPath("ConfigRes/") + AssetsPath::GetNewPath("LuaList.dat"),
          AssetsPath::EncryptionString("main\nplain"));
    const std::string bundle = BundleOf({{"Main.lua", "x = 1"}});
    Write(folder + AssetsPath::GetNewPath("AssetBundles/") + AssetsPath::GetNewPath("main"),
          AssetsPath::EncryptionAssetBundle(bundle));
    // Only the name is enciphered here, the content is plain. Both kinds may stand side by side in
    // one package.
    Write(folder + AssetsPath::GetNewPath("AssetBundles/") + AssetsPath::GetNewPath("plain"), bundle);
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_EQ(LuaBundles(), "main plain");
}

TEST_F(DataFilesTest, AnEncipheredBundleMayBeginLikeAPlainOne) {
    BuildIn({{"Config/Platform.txt", "3"},
             {"Config/IsEncrypt.txt", "1"},
             {"Config/GameConfig.txt", "RES_PACK_KEY=7c3e9b54"}});
    GameConfig::Init();
    // The first block of an archive holds the time of its first entry, which may be any.
    std::string bundle = BundleOf({{"Main.lua", "x = 1"}});
    // Tries one time after another until the enciphered start happens to be "PK", the mark with
    // which a plain archive begins. Two given bytes turn up about once in 65536 tries, so only the
    // first 16 bytes are enciphered in each round. The four bytes at offset 10 are the time and
    // date of the first entry, which can change without damaging the archive.
    for (std::uint32_t time = 0; !AssetsPath::EncryptionAssetBundle(bundle.substr(0, 16)).starts_with("PK"); ++time)
        std::memcpy(&bundle[10], &time, sizeof time);
    const std::string enciphered = AssetsPath::EncryptionAssetBundle(bundle);
    // Confirms that the first bytes come out the same when the whole bundle is enciphered, which
    // the search above relies on.
    ASSERT_TRUE(enciphered.starts_with("PK"));
    // Looking at "PK" alone would take the bundle for a plain one and fail to open it.
    EXPECT_TRUE(Com::Res::DataFiles::OpenBundle(enciphered));
}

TEST_F(DataFilesTest, SaysWhyAnEncipheredPackageStaysShut) {
    // Says that the package is enciphered but brings no GameConfig.txt, and so no key.
    BuildIn({{"Config/Platform.txt", "3"}, {"Config/IsEncrypt.txt", "1"}});
    GameConfig::Init();
    Write("package/" + AssetsPath::GetNewPath("Android/") + AssetsPath::GetNewPath("ConfigRes/") +
              AssetsPath::GetNewPath("LuaList.dat"),
          "eK6OmLOFo4E8DXSakP2Jrw==");
    base::LogRecorder log;
    // The list lies under its right name and still can't be read. The callback comes all the same,
    // and the log gives both the cause and the consequence.
    EXPECT_EQ(CacheLua(), 1);
    EXPECT_TRUE(log.Contains("the build names no RES_PACK_KEY"));
    EXPECT_TRUE(log.Contains("There are no scripts"));
}
