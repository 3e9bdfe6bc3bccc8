/*
 * Runs the framework, its managers and the loading of tables frame by frame. Recording classes,
 * handed out through Framework::FindClass, append their calls to one shared string, which the
 * tests read and empty to check the order. FindClass has to be set before OnInitialize, which
 * looks the managers up. Events and table loads take effect in Frame::Step, while a message acts
 * within Send.
 */
#include "base/Files.h"
#include "base/Log.h"
#include "common/framework/EventManager.h"
#include "common/framework/Framework.h"
#include "common/framework/GameObjManeger.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "common/time/KemoUpdate.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "logic/Register.h"
#include "logic/config/ConfigTable.h"
#include "resources/storage/GameConfig.h"
#include "resources/tables/GameTable.h"
#include "resources/tables/LangConfig.h"
#include "resources/tables/Register.h"
#include "support/base/TempFolder.h"
#include "support/game/WorldFiles.h"
#include "support/logic/ManualClock.h"
#include "world/Register.h"
#include "world/behaviour/BornRuleConfig.h"

#include <thread>

using base::Ref;
using engine::Frame;
using engine::Node;

namespace {

std::string calls;

/// Stands in for a manager and notes its calls.
template<ManagerType Type>
struct Recorder : LogicObject {
    // Writes the number of the manager and a letter, so an update of manager 3 reads "3u ".
    int Note(const char* call) {
        calls += std::to_string(static_cast<int>(Type)) + call;
        return 1;
    }
    int OnInitialize() override { return Note("i "); }
    int OnCreate() override { return Note("c "); }
    int OnUpdate() override { return Note("u "); }
};

// Answers with a recorder for the managers in LOCAL_MANAGERS, with two exceptions: GameObjManeger
// stays the real class, as its pools are under test, and ChatManager gets null to play a class
// that cannot be found. The recorders are registered first, because Find knows them by the name
// the macro builds.
const base::ClassInfo* FindRecorder(std::string_view name) {
    using Classes = base::ClassRegistry;
#define REGISTER(Manager, ...)                                                                                         \
    Classes::Register<Recorder<ManagerType::Manager>>("Test.Recorder." #Manager).Base<LogicObject>();
    LOCAL_MANAGERS(REGISTER)
#undef REGISTER
    if (name == "GameObjManeger") return Classes::Find(name);
    return name == "ChatManager" ? nullptr : Classes::Find("Test.Recorder." + std::string(name));
}

class LocalWorldTest : public testing::Test, public GameObjectSource {
protected:
    LocalWorldTest() {
        ClientLogic::RegisterLogic();
        RegisterWorldConfig();
        RegisterWorldFramework();
        calls.clear();
        Set(this);
    }
    // Set was given this fixture, so it is taken back before the fixture is gone.
    ~LocalWorldTest() override { Set(nullptr); }

    Node* Creat(int) override { return Node::Create("weapon"); }
    // The caller's reference is emptied first, so it no longer names the node while that is being
    // destroyed.
    void Destroy(Ref<Node>& go, float) override { engine::DestroyNow(std::exchange(go, nullptr)); }

    ManualClock clock;
};

} // namespace

TEST_F(LocalWorldTest, FetchesItsConfigurationOverSeveralFrames) {
    TempFolder package;
    GameConfig::packMod = PACK_MOD::TOTAL_PACK;
    auto& folder = engine::Application::Get().streamingFolder;
    const base::Path before = std::exchange(folder, package.Path());
    const PACK_MOD packMod = GameConfig::packMod.exchange(PACK_MOD::TOTAL_PACK);
    for (const auto& [path, content] : WorldFiles().files) base::WriteFile(package / "Android/" + path, content);

    GameTable& tables = GameTable::Instance();
    int finished = 0;
    const GameTable::CallBack finish = [&] { ++finished; };
    // Expects that the load has not reported back yet, then runs frames until it does. The pause
    // gives work on other threads time; the limit of 5000 rounds, at least five seconds, keeps a
    // load that hangs from blocking the run.
    const auto stepUntil = [&](int count) {
        EXPECT_EQ(finished, count - 1) << "never inside the call";
        for (int i = 0; i < 5000 && finished < count; ++i) {
            Frame::Step(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(finished, count);
    };
    tables.CacheConfig(finish);
    stepUntil(1);
    // CacheConfig brings A but not yet B, which comes with LoadNewTableConfig. A missing file is
    // listed as a problem and does not stop the load.
    EXPECT_TRUE(tables.GetTable("A"));
    EXPECT_FALSE(tables.GetTable("B"));
    EXPECT_EQ(tables.Problems(), std::vector<std::string>{"D: the file is missing"});
    tables.LoadNewTableConfig(finish);
    stepUntil(2);
    EXPECT_EQ(tables.GetRow("B", 1)->GetString("Type"), "A");
    tables.LoadLocalConfig(finish);
    stepUntil(3);
    // The folder is global and has to be put back. The checks below rest on what the three loads
    // have left in memory.
    folder = before;
    GameConfig::packMod = packMod;

    const base::Shared<BornRule>& rule = BornRuleConfig::Instance().GetData(7);
    EXPECT_EQ(rule->AnimName, "rise");
    EXPECT_EQ(rule->TotalTime, 1.5f);
    EXPECT_FALSE(BornRuleConfig::Instance().GetData(8));
    EXPECT_EQ(Man::Localization().GetString(5), "hello");
    EXPECT_EQ(Man::Localization().GetString(6), "");
}

TEST_F(LocalWorldTest, RunsItsManagersEventsAndNodePools) {
    EXPECT_FALSE(Man::GameObj()) << "nothing is there before the framework starts";
    Framework& framework = Framework::Instance();
    framework.FindClass = &FindRecorder;
    base::LogRecorder log;
    framework.OnInitialize();
    // A second start must change nothing: the log has one failure, and each recorder one i and one
    // c.
    framework.OnInitialize();
    EXPECT_EQ(log.Texts(), std::vector<std::string>{"Framework OnInitialize failed : ChatManager is failed!"});
    // The whole row is initialized before the first manager is created. GameObjManeger leaves no
    // note, being the real class.
    EXPECT_EQ(std::exchange(calls, {}), "1i 2i 3i 4i 5i 6i 7i 8i 9i 10i 11i 13i 14i 15i 17i "
                                        "1c 2c 3c 4c 5c 6c 7c 8c 9c 10c 11c 13c 14c 15c 17c ");
    EXPECT_FALSE(Man::Use(ManagerType::ChatManager));
    Frame::Step(0.01f);
    EXPECT_EQ(std::exchange(calls, {}), "1u 2u 3u 4u 5u 6u 7u 8u 9u 10u 11u 13u 14u 15u 17u ");

    // Event 35 slows time to 0.3, not inside Send but in the next frame, and a frame of 2 brings
    // it back to 1.
    Man::Event().Send("35(2,0.3)");
    EXPECT_EQ(engine::Time::Scale(), 1);
    Frame::Step(0.01f);
    EXPECT_FLOAT_EQ(engine::Time::Scale(), 0.3f);
    Frame::Step(2);
    EXPECT_EQ(engine::Time::Scale(), 1);

    Man::Event().Register(EventDefine::Stage, [](EventDefine, const base::VariantList& parameters) {
        EXPECT_EQ(parameters, (base::VariantList{17, "Active"}));
        calls += "stage";
    });
    calls.clear();
    // The full-width comma splits parameters like the plain one, and 17 arrives as a number.
    Man::Event().Send("2(17，Active)");
    Frame::Step(0.01f);
    EXPECT_TRUE(calls.starts_with("stage1u ")) << "events come before the managers";

    std::vector<Ref<Node>> weapons;
    for (int i = 0; i < 5; ++i) weapons.push_back(Man::GameObj()->CreatGO(GameObjectType::RoleWeapon, 1));
    const auto alive = [&] { return std::count_if(weapons.begin(), weapons.end(), [](const auto& w) { return !!w; }); };
    for (int i = 0; i < 4; ++i) {
        // A copy goes back to the pool, so that the entry in weapons can still tell whether the
        // node lives.
        Ref<Node> back = weapons[static_cast<std::size_t>(i)];
        Man::GameObj()->DestroyGO(GameObjectType::RoleWeapon, back);
    }
    EXPECT_FALSE(weapons[0]) << "the oldest made room";
    // The pool keeps three of the four returned nodes; with the fifth, which is still out, four
    // are alive.
    EXPECT_EQ(alive(), 4);
    auto args = Man::Message().argsCreator.CreatArgs<ArgsSceneLoad>(GlobleMSGType::SceneLoad);
    args->SetData(SCENE_LOAD_STATE::EXIT);
    // Leaving the scene destroys the pooled nodes and also the one that was not returned.
    Man::Message().Send({}, std::move(args));
    EXPECT_EQ(alive(), 0);
}

namespace {

// Asks for the fixed and late calls in OnCreate. Failing does not ask, and its OnLateUpdate is
// expected to stay silent.
struct Steady : LogicObject {
    int OnCreate() override {
        SetFixedUpdate(true);
        SetLateUpdate(true);
        return 1;
    }
    int OnUpdate() override { return Note("update "); }
    void OnFixedUpdate() override { Note("fixed "); }
    void OnLateUpdate() override { Note("late "); }
    void OnRelease() override { Note("release "); }
    static int Note(const char* call) {
        calls += call;
        return 1;
    }
};
struct Failing : LogicObject {
    int OnInitialize() override { throw base::Error("no resources"); }
    int OnUpdate() override { throw base::Error("broken"); }
    void OnLateUpdate() override { calls += "never asked for"; }
};

} // namespace

TEST_F(LocalWorldTest, AFailingManagerKeepsNoOtherFromItsCalls) {
    base::ClassRegistry::Register<Steady>("Test.Steady").Base<LogicObject>();
    base::ClassRegistry::Register<Failing>("Test.Failing").Base<LogicObject>();
    Framework& framework = Framework::Instance();
    framework.FindClass = [](std::string_view name) -> const base::ClassInfo* {
        if (name == "LoginManager") return base::ClassRegistry::Find("Test.Failing");
        return name == "WizardManager" ? base::ClassRegistry::Find("Test.Steady") : nullptr;
    };
    base::LogRecorder log;
    framework.OnInitialize();
    EXPECT_TRUE(log.Contains("no resources"));
    Frame::Step(0.02f);
    EXPECT_EQ(std::exchange(calls, {}), "fixed update late ");
    // The manager that threw in OnInitialize is kept and still updated; it throws again without
    // costing Steady its turn.
    EXPECT_TRUE(log.Contains("broken"));
    Frame::Shutdown();
    EXPECT_EQ(std::exchange(calls, {}), "release ");
    EXPECT_TRUE(framework.IsReleased());
}
