/*
 * Runs LuaManager on scripts packed into bundles and steps engine frames by hand, so that beats,
 * coroutines and events happen at known times. The fixture writes the bundles and their list, then
 * adds the event manager and the Lua manager to one node. A test calls Start, which waits until
 * the scripts are cached before InitStart runs Main. Scripts append words to the global log, and
 * the tests compare this text to check what ran and in which order.
 */
#include "script/host/LuaManager.h"

#include "api/Register.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/BundleWriter.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/device/Application.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/LocalConfig.h"
#include "script/binding/Module.h"
#include "script/binding/State.h"
#include "script/host/LuaLoader.h"
#include "script/host/UIEventManager.h"
#include "support/game/ClientFolders.h"

#include <thread>

using engine::Frame;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

constexpr const char* Main = R"(
    require 'UI/Login/LoginPanel'
    function Main()
        assert(LoginPanel)
        log = 'main'
        RegisterEvent(155, function() log = log .. ' event' end)
        UpdateBeat:Add(function(delta) log = log .. ' update' end)
        StartCoroutine(function()
            WaitForSeconds(0.2)
            log = log .. ' later'
        end)
    end
    function Sum(a, b) return a + b, 'sum' end
)";

/// Scripts in three bundles, as the client gets them.
class LuaManagerTest : public testing::Test {
protected:
    LuaManagerTest() {
        Write("Lua", {{"Main.lua.bytes", Main}});
        Write("Lua_UI_Login", {{"LoginPanel.lua.bytes", "LoginPanel = {}"}, {"Unused.lua.bytes", "return 1"}});
        Write("Lua_Config_DBC", {{"Items.lua.bytes", "return {5}"}, {"More.lua.bytes", "return 2"}});
        // The list mixes two kinds of line end and has none after the last entry, so the reader
        // must cope with each.
        base::WriteFile(AssetsPath::GetDataPackPath("ConfigRes/LuaList.dat"),
                        "Lua/Lua.vexa3d\r\nLua/Lua_UI_Login.vexa3d\nLua/Lua_Config_DBC.vexa3d");
        LuaManager::SetApi(RegisterScripts);
        engine::Node* managers = engine::Node::Create("GameManager");
        managers->Add<Com::Manager::UIEventManager>();
        manager = managers->Add<LuaManager>();
    }

    void Write(const std::string& name, const std::map<std::string, std::string>& files) {
        engine::BundleWriter writer;
        for (const auto& [file, text] : files) writer.File(file, text);
        base::WriteFile(AssetsPath::GetResPackPath("Lua/" + name + ".vexa3d"), writer.Bytes());
    }
    void Start() {
        bool isCached = false;
        LocalConfig::CacheLuaConfig([&] { isCached = true; });
        // Gives up after 2000 frames, so that a load that never finishes fails the test instead of
        // hanging it.
        for (int frame = 0; frame < 2000 && !isCached; ++frame) {
            Frame::Step(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(isCached);
        manager->InitStart();
    }
    std::string Log() { return manager->GetLuaState()->Globals().GetString("log"); }
    /// The log without the beats.
    std::string Threads() { return base::Replace(Log(), " update", ""); }

    ClientFolders folders;
    base::Ref<LuaManager> manager;
};

TEST_F(LuaManagerTest, RunsTheScriptsOfTheBundles) {
    Start();
    EXPECT_EQ(Log(), "main");
    Com::Manager::UIEventManager::Raise(UI_EVENT_TEST);
    Frame::Step(0.1f);
    // Now 0.25 seconds have passed, more than the 0.2 of the coroutine, which wakes after the beat
    // of the same frame.
    Frame::Step(0.15f);
    EXPECT_EQ(Log(), "main event update update later");
    const auto sum = manager->CallFunction("Sum", {2, 3});
    ASSERT_TRUE(sum);
    EXPECT_EQ(*sum, (base::VariantList{5.0, std::string("sum")}));
    EXPECT_FALSE(manager->CallFunction("Difference", {}));

    // After the start only the configuration can still be read, and each part of it, also after another was read again.
    for (int time = 0; time < 2; ++time) manager->DoFile("Config/DBC/More");
    EXPECT_EQ(manager->GetLuaState()->RunText("return require('Config.DBC.Items')[1]").at(0).ToDouble(), 5);
    base::LogRecorder log;
    // The path gives both bundle and script: UI/Login/Unused is looked for in lua_ui_login. The
    // script was packed there, but after the start that bundle can't be read any more.
    EXPECT_THROW(manager->DoFile("UI/Login/Unused"), script::ScriptError);
    EXPECT_TRUE(log.Contains("lua buffer is null:lua_ui_login"));
}

TEST_F(LuaManagerTest, BeginsAfreshAfterItWasClosed) {
    Start();
    const script::LuaFunction held = manager->GetLuaState()->GetFunction("Sum");
    manager->GetLuaState()->RunText("log = 'old'");
    Com::Manager::UIEventManager::Current()->Clear();
    manager->Close();
    // A second Close must do no harm. After it the held function returns 0, and neither the event
    // nor the frame may reach the old scripts.
    manager->Close();
    EXPECT_FALSE(manager->IsInited());
    EXPECT_EQ(held.Call<int>(1, 2), 0);
    Com::Manager::UIEventManager::Raise(UI_EVENT_TEST);
    Frame::Step(0.1f);

    Start();
    Frame::Step(0.1f);
    EXPECT_EQ(Log(), "main update");
}

TEST_F(LuaManagerTest, AThreadMayStopItselfOrAnother) {
    Start();
    // Thread a stops itself after its second count, b is stopped from outside before its first,
    // and c stops itself when nothing is left to count.
    manager->GetLuaState()->RunText(R"(
        log = ''
        local function Count(name, last)
            return StartCoroutine(function()
                for left = 3, 1, -1 do
                    WaitForFrame()
                    log = log .. name .. left .. ' '
                    if left == last then StopCoroutine(coroutine.running()) end
                end
            end)
        end
        Count('a', 2)
        StopCoroutine(Count('b', 0))
        Count('c', 1)
    )");
    for (int frame = 0; frame < 6; ++frame) Frame::Step(0);
    const std::string counts = Log();
    // The beat of Main writes between the counts, so the test looks for single pieces and not for
    // the whole text.
    for (const char* heard : {"a3", "a2", "c3", "c2", "c1"}) EXPECT_NE(counts.find(heard), std::string::npos) << heard;
    for (const char* stopped : {"a1", "b"}) EXPECT_EQ(counts.find(stopped), std::string::npos) << stopped;
}

TEST_F(LuaManagerTest, AThreadMayWaitForOthersInBetween) {
    Start();
    Frame::Step(0.3f); // until the thread of Main is over
    // Through calls its argument from native code. A wait can't yield across that call, so pcall
    // returns false and the log gets an empty string.
    manager->GetLuaState()->GetModule("_G").Function("Through", [](const script::LuaFunction& call) { call.Call(); });
    manager->GetLuaState()->RunText(R"(
        log = ''
        local asking
        StartCoroutine(function()
            WaitForFrame()
            asking = coroutine.running()
            log = log .. (pcall(Through, WaitForFrame) and 'waits in a call ' or '')
            log = log .. coroutine.yield()
            WaitForSeconds(1)
            log = log .. ' waited'
        end)
        -- One that somebody wakes too early doesn't wake again when its time comes.
        local sleeper = StartCoroutine(function()
            WaitForSeconds(0.5)
            log = log .. ' woken'
            coroutine.yield()
            log = log .. ' twice'
        end)
        function Answer()
            coroutine.resume(asking, 'answer')
            coroutine.resume(sleeper)
            StopCoroutine(nil) -- as of one that was never started
        end
    )");
    for (int frame = 0; frame < 3; ++frame) Frame::Step(0);
    manager->CallFunction("Answer", {});
    EXPECT_EQ(Threads(), "answer woken");
    // The four frames add up to 1.2 seconds. At 0.6 the sleeper's old time has passed, yet it
    // stays in its bare yield; at 1.2 the other thread's second is over.
    for (int frame = 0; frame < 4; ++frame) Frame::Step(0.3f);
    EXPECT_EQ(Threads(), "answer woken waited");
}

// In the second round each thread fails right after its digit, and the error handler fails as
// well, but the next thread still gets its turn in the order of starting.
TEST_F(LuaManagerTest, ThreadsWakeInTurnWhateverFails) {
    Start();
    manager->GetLuaState()->RunText(R"(
        log = ''
        function __G__TRACKBACK__() error('the handler fails, too') end
        for i = 1, 9 do
            StartCoroutine(function()
                for _ = 1, 2 do
                    WaitForFrame()
                    log = log .. i
                end
                error('broken')
            end)
        end
    )");
    for (int frame = 0; frame < 3; ++frame) Frame::Step(0);
    EXPECT_EQ(Threads(), "123456789123456789");
}

TEST_F(LuaManagerTest, AFailureInMainReachesTheCaller) {
    Write("Lua", {{"Main.lua.bytes", "function Main() error('no screens') end"}});
    EXPECT_THROW(Start(), script::ScriptError);
    // Main has to be a function of exactly that name; here there is only a number called main.
    Write("Lua", {{"Main.lua.bytes", "main = 1"}});
    manager->Close();
    EXPECT_THROW(Start(), base::Error);
    Frame::Step(0.1f);
}

TEST_F(LuaManagerTest, OneFailingBeatCostsTheOthersNothing) {
    Start();
    manager->GetLuaState()->RunText(R"(
        log = ''
        function __G__TRACKBACK__(text) log = log .. 'error ' end
        local owner = {}
        local function never() log = log .. 'never ' end
        LateUpdateBeat:Add(function() error('broken') end)
        LateUpdateBeat:Add(function(self)
            log = log .. (self == owner and 'mine ' or 'whose ')
            LateUpdateBeat:Remove(never)
        end, owner)
        LateUpdateBeat:Add(never)
    )");
    Frame::Step(0);
    // The update beat of Main comes first. Then the broken one reaches the error handler, the next
    // gets its owner as self, and never is removed before its turn in the same beat.
    EXPECT_EQ(Log(), " updateerror mine ");
}

} // namespace
