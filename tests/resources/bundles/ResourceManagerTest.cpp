/*
 * Tests ResourceManager more closely than a plain load and unload: encrypted packs, broken
 * dependencies, new sessions, slow bundles and clears that overlap. Each test supplies its own
 * bundles, either as files in the package folders or through TestAssets, which can hold a bundle
 * back until Deliver is called. Listeners write what they hear into a string, and InstanceCount
 * shows whether anything has stayed loaded. Time passes only in the steps of Pass, so idle times
 * can be checked to within a second or two.
 */
#include "engine/assets/Assets.h"
#include "resources/Register.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResManager.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ServerConfig.h"
#include "support/game/ClientFolders.h"
#include "support/game/PackArchive.h"
#include "support/game/TestAssets.h"
#include "support/logic/ConfigTables.h"

using namespace Com::Res;
using engine::BundleWriter;

namespace {

// Collects its answers as type, parameter, id and name, such as "7p:1001=Hero ". It is tracked, so
// a test can destroy it while a load still waits for it.
struct Listener : base::Tracked, IResourceLoadEvent {
    base::Life Life() const override { return Tracked::Life(); }
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override {
        heard += base::Format("{0}{1}:{2}={3} ", type, par, resID, res ? res->Name() : "none");
    }
    std::string heard;
};

class ResourceManagerTest : public testing::Test, protected ClientFolders {
protected:
    ResourceManagerTest() { RegisterResources(); }

    static std::string Node(const std::string& name) {
        return BundleWriter().Add(*engine::Node::CreateTemplate(name)).Bytes();
    }
    // Dependencies are given as pairs of a bundle and the bundles it needs. The asset must carry
    // this name, the same one that the fixture of ResManagerTest uses.
    static std::string Manifest(const decltype(engine::BundleManifest::dependencies)& dependencies) {
        engine::BundleManifest manifest;
        manifest.dependencies = dependencies;
        return BundleWriter().Add(manifest, "AssetBundleManifest").Bytes();
    }
    // ASSERT_TRUE needs a function that returns void, and on failure it leaves only this function,
    // not the test that called it.
    static void Initialize() {
        bool isReady = false;
        engine::Node::Create("GameManager")->Add<ResManager>()->Initialize([&] { isReady = true; });
        ASSERT_TRUE(StepUntil([&] { return isReady; }));
    }
    // An eighth of a second is exact in binary, so the subtraction gathers no error and Pass(1) is
    // exactly 8 frames.
    static void Pass(float seconds, float frame = 0.125f) {
        for (; seconds > 0; seconds -= frame) engine::Frame::Step(frame);
    }
    static ResourceManager& All() { return ResourceManager::Instance(); }
    // Tells whether a clear ends within a second and leaves nothing loaded. The flag is shared
    // because the callback may still come after this function has returned.
    static bool Clears() {
        const auto isDone = std::make_shared<bool>();
        All().ClearAllUnUsedAssets({}, [=] { *isDone = true; });
        Pass(1);
        return *isDone && All().InstanceCount() == 0;
    }

    Listener listener;
    base::LogRecorder log;
};

TEST_F(ResourceManagerTest, LoadsFromAnEncipheredStreamPackAndUnloadsAfterTheLastLoan) {
    BuildIn({{"Config/Platform.txt", "3"},
             {"Config/IsEncrypt.txt", "1"},
             {"Config/PackType.txt", "2"},
             {"Config/GameConfig.txt", "READ_STREAM_PACK=1\nRES_PACK_KEY=7c3e9b54"}});
    // The settings must be read before entry is used, since stored names and bytes depend on them.
    GameConfig::Init();
    // Folder and name are converted separately and then joined, as 1293323489/ and 1795932199 for
    // bundle 1001.
    const auto entry = [](const std::string& name, const std::string& bundle) {
        return std::pair(AssetsPath::GetNewPath("AssetBundles/") + AssetsPath::GetNewPath(name),
                         AssetsPath::EncryptionAssetBundle(bundle));
    };
    const auto hero = entry("1001", Node("Hero"));
    EXPECT_EQ(hero.first, "1293323489/1795932199");
    Write("private/Android/StreamPackInfo.txt", "0.pack");
    Write("private/Android/0.pack", PackArchive({hero, entry("AssetBundles", Manifest({{"1001", {"1002"}}}))}));
    // The dependency lies outside the pack, under its plain name and with plain content, so one
    // load draws on both kinds of storage.
    Write("private/Android/AssetBundles/1002", Node("Sword"));
    // The manifest itself lies in the pack, so the pack must be read before Initialize looks for
    // it.
    PackResourceManager::ReadStreamPack();
    Initialize();

    All().StartLoad(1001, 7, &listener, "p", 5);
    // Two frames of 0.02 seconds must be enough for the bundle and its dependency.
    Pass(0.04f, 0.02f);
    EXPECT_EQ(listener.heard, "7p:1001=Hero ");
    EXPECT_TRUE(All().GetLoadedObject(1002));
    base::Ref<engine::Node> object;
    int ticket = EngineObjectManager::Instance().GetEngineObject(1001, object);
    EXPECT_EQ(ticket, 1001);
    // The loan holds the object for a full minute. Once returned, it is still there after 29.5
    // seconds and gone after 31, so the idle time lies between the two.
    Pass(60);
    EngineObjectManager::Instance().ReturnEngineObject(ticket, -1);
    Pass(29.5f);
    EXPECT_TRUE(object);
    Pass(1.5f);
    EXPECT_FALSE(object);
    EXPECT_EQ(All().InstanceCount(), 0);
    // A listener that has had its answer hears nothing about the later unloading.
    EXPECT_EQ(listener.heard, "7p:1001=Hero ");
}

TEST_F(ResourceManagerTest, NoDependencyHoldsABundleUpForEver) {
    // 1 needs a missing bundle, 2 a damaged one, and 3 and 4 need each other. All three loads must
    // still succeed, and the clear must be able to take the ring of 3 and 4 apart.
    Write("package/Android/AssetBundles/AssetBundles",
          Manifest({{"1", {"404"}}, {"2", {"9"}}, {"3", {"4"}}, {"4", {"3"}}}));
    for (const char* name : {"1", "2", "3", "4"})
        Write(std::string("package/Android/AssetBundles/") + name, Node(name));
    Write("package/Android/AssetBundles/9", "damaged");
    Initialize();
    for (const int id : {1, 2, 3}) All().StartLoad(id, 0, &listener);
    Pass(1);
    EXPECT_EQ(listener.heard, "0:1=1 0:2=2 0:3=3 ");
    EXPECT_TRUE(Clears());
}

TEST_F(ResourceManagerTest, WhatStaysForEverIsLoadedAnewWithTheTables) {
    ConfigTables tables;
    tables.Add("Resource", "INT BYTE INT\nID CacheType Priority\n1 1 0");
    const auto records = ClientLogic::LogicClientConfig::Instance()->GetTable("Resource");
    TestAssets assets;
    assets.Template(1, "Banner", TestAssets::Soon);
    All().InitResData(records);
    All().StartLoad(1, 0, &listener);
    Pass(1);
    // The record with CacheType 1 keeps the banner through a clear. Reading the tables again lifts
    // that hold, and the next clear leaves nothing.
    EXPECT_FALSE(Clears());
    All().InitResData(records);
    EXPECT_TRUE(Clears());
}

TEST_F(ResourceManagerTest, ANewSessionFindsTheBundlesThatAnUpdateHasBrought) {
    Initialize();
    Write("package/Android/AssetBundles/1", Node("Old"));
    Write("package/Android/AssetBundles/2", Node("Borrowed"));
    for (const int id : {1, 2}) All().StartLoad(id, 0, &listener);
    Pass(1);
    base::Ref<engine::Node> object;
    // The ticket is never returned, so 2 stays on loan until the end of the test.
    EngineObjectManager::Instance().GetEngineObject(2, object);
    Write("package/Android/AssetBundles/1", Node("New"));
    // A new session lets go of 1, which is then read from the changed file, while 2 stays because
    // it is lent out.
    All().InitResData({});
    All().StartLoad(1, 0, &listener);
    Pass(1);
    EXPECT_EQ(listener.heard, "0:1=Old 0:2=Borrowed 0:1=New ");
    EXPECT_TRUE(All().GetLoadedObject(2));
}

TEST_F(ResourceManagerTest, ASlowBundleReachesOnlyThoseWhoStillWait) {
    TestAssets assets;
    assets.Template(1, "Slow", TestAssets::Late);
    Listener cancelled;
    auto gone = std::make_unique<Listener>();
    for (Listener* each : {&cancelled, gone.get(), &listener}) All().StartLoad(1, 0, each);
    // A callback that throws must not keep those behind it from their answer: the listener added
    // on the next line still hears "2:1=Slow".
    All().StartLoad(1, [](engine::Object*, int, const base::Variant&) { throw base::Error("fails"); });
    All().StartLoad(1, 2, &listener);
    int answers = 0;
    ResourceRequestManager::Instance().GetRequest(1, [&](int, engine::Object*, const base::Variant&) { ++answers; });
    Pass(1);
    // One waiter withdraws, the other is simply destroyed without a word. Neither may be called
    // when the bundle arrives.
    All().RemoveLoadHandle(1, &cancelled);
    gone.reset();

    bool isCleared = false; // the map changes
    ResourceRequestManager::Instance().ClearAllRequest();
    // The clear has to wait for the bundle that is still on its way, and the listeners that wait
    // for it get their answer first.
    All().ClearAllUnUsedAssets({}, [&] { isCleared = true; });
    Pass(1);
    EXPECT_FALSE(isCleared);
    assets.Deliver(1);
    Pass(1);
    EXPECT_EQ(listener.heard, "0:1=Slow 2:1=Slow ");
    EXPECT_EQ(cancelled.heard, "");
    // ClearAllRequest dropped the loan, so its callback stays silent although the bundle did
    // arrive.
    EXPECT_EQ(answers, 0);
    EXPECT_TRUE(isCleared);
    EXPECT_EQ(All().InstanceCount(), 0);
}

TEST_F(ResourceManagerTest, WhoeverWaitsForAClearHasTheNextOne) {
    TestAssets assets;
    assets.Template(1, "Slow", TestAssets::Late);
    All().StartLoad(1, 0, &listener);
    Pass(1);
    std::string order;
    All().ClearAllUnUsedAssets({}, [&] {
        order += "script ";
        All().ClearAllUnUsedAssets({}, [&] { order += "again "; });
    });
    // Whoever waits through AfterClear runs before the callback of the clear that has just ended.
    // So "map" is complete before "script" is called, and the clear ordered by "script" comes
    // last.
    All().AfterClear([&] { All().ClearAllUnUsedAssets({}, [&] { order += "map "; }); });
    EXPECT_EQ(order, "");
    assets.Deliver(1);
    Pass(1);
    EXPECT_EQ(order, "map script again ");
    // With no clear under way, the callback runs inside the call.
    All().AfterClear([&] { order += "at once"; });
    EXPECT_TRUE(order.ends_with("at once"));

    // Also behind another who waits, and whose own clear takes its time.
    order.clear();
    assets.Template(2, "Slow", TestAssets::Late);
    assets.Template(3, "Slow", TestAssets::Late);
    // The tick lets the load begin before the clear is ordered, so the clear has to wait until
    // that bundle is delivered.
    const auto clear = [&](int loading, const char* name) {
        All().StartLoad(loading, 0, &listener);
        All().Tick(1);
        All().ClearAllUnUsedAssets({}, [&order, name] { order += name; });
    };
    clear(2, "script ");
    All().AfterClear([&] { clear(3, "first "); });
    // The first waiter starts a clear of its own that hangs on bundle 3, so the second must go on
    // waiting. Once 3 is there, "second" is served before "first" is told, just as "map" came
    // before "script" above.
    All().AfterClear([&] { All().ClearAllUnUsedAssets({}, [&] { order += "second "; }); });
    // The load of 3 begins only after the clear behind 2 has ended, so the deliveries must come in
    // this order.
    for (const int loaded : {2, 3}) {
        assets.Deliver(loaded);
        Pass(1);
    }
    EXPECT_EQ(order, "script second first ");
}

TEST_F(ResourceManagerTest, AListenerThatHearsOfTheUnloadingMayAskAgain) {
    TestAssets assets;
    assets.Template(1, "Hero", TestAssets::Soon);
    // Unload answers this callback while the load is still open, and the callback asks for the
    // same id at once. The new request must survive the unloading that caused it.
    All().StartLoad(1, [&](engine::Object*, int, const base::Variant&) { All().StartLoad(1, 0, &listener); });
    All().Unload(1);
    Pass(1);
    EXPECT_EQ(listener.heard, "0:1=Hero ");
}

TEST_F(ResourceManagerTest, TenThousandLoansLeaveNothingBehind) {
    TestAssets assets;
    for (int id = 1; id <= 7; ++id) assets.Template(id, "Thing", TestAssets::Soon);
    auto& requests = ResourceRequestManager::Instance();
    std::vector<int> held(13);
    int answers = 0;
    for (std::size_t i = 0; i < 10'000; ++i) {
        // 5 and 13 share no factor, so the first 13 rounds fill every slot once (0, 5, 10, 2 and
        // so on). Round 13 returns to slot 0, gives back the loan of id 1 and borrows id 7.
        int& request = held[i * 5 % held.size()];
        requests.ReturnRequest(request);
        request = requests.GetRequest(static_cast<int>(i % 7) + 1, [&](int, engine::Object* res, const base::Variant&) {
            answers += res != nullptr;
        });
        // The first rounds step frames so that all seven bundles are loaded and answered. After
        // that, frames run only every 100 rounds while a slot is reused after 13, so each answer
        // must come without waiting for a frame.
        if (i < held.size() || i % 100 == 0) Pass(0.25f);
    }
    Pass(0.25f);
    EXPECT_EQ(answers, 10'000);
    for (int& request : held) requests.ReturnRequest(request);
    Pass(60);
    EXPECT_EQ(All().InstanceCount(), 0);
}

} // namespace
