/*
 * Boots a whole client from its first scene and follows it to the login stage, through pauses,
 * messages from the native side, restarts and faults. A test first changes files, the server's
 * answer or engine state, then starts the boot and steps frames until a condition holds. The
 * scripts log the numbers of the events they receive, and reading that log empties it, so a read
 * marks the start of the stretch that is compared next. Faults come in two suites: after the small
 * ones the client still reaches the login stage, after the grave ones it never counts as
 * initialized.
 */
#include "app/boot/BootTest.h"

#include "api/system/AccountInterface.h"
#include "app/boot/MainClient.h"
#include "engine/device/NativeBridge.h"
#include "engine/device/Preferences.h"
#include "engine/playback/Video.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "platform/PelwinSdk.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/stages/EventManager.h"
#include "render/camera/CamStateFree.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "support/logic/LogicSession.h"
#include "ui/panels/PanelManager.h"
#include "ui/widgets/UIAndroidInput.h"
#include "update/ResCopyManager.h"

using Client::StageManager;
using engine::Frame;

TEST_F(BootTest, LeadsFromTheFirstSceneToTheLoginStage) {
    ASSERT_TRUE(Boot()) << Loading().Tips();

    const engine::Node* managers = engine::Node::Find("GameManager");
    ASSERT_TRUE(managers);
    for (const char* name : {"LuaManager", "PanelManager", "CameraManager", "Com.Manager.NetworkManager", "ResManager",
                             "ResCacheManager", "Com.Manager.UIEventManager", "GameManager"})
        EXPECT_TRUE(managers->Get(name)) << name;
    EXPECT_EQ(engine::Video::Played().at(0).path, "Android/LOGO.mp4");
    EXPECT_EQ(engine::NativeBridge::Get().Calls().back().method, "HideSplash");
    EXPECT_EQ(GameConfig::PLATFORM_ID, "1001");
    EXPECT_TRUE(log.Contains("AppVersion:1.0,ResourceVersion:1.2"));
    EXPECT_EQ(ServerConfig::GetServerListUrl(), "http://s/");
    EXPECT_EQ(engine::Time::TargetFrameRate(), 30);
    EXPECT_TRUE(HasReport("deviceWakeup:")) << "with the address that is built in";

    // Drops what the boot itself has logged, so that the comparison below covers exactly one
    // frame.
    Heard();
    Frame::Step(0.01f);
    EXPECT_EQ(StageManager::Instance().GetStageTypeValue(), Client::STAGE_LOGIN);
    EXPECT_EQ(Heard(), "391 392 ");

    // Starting up a second time must find what is there already; a second client or manager would
    // show in the counts.
    AppStartUp::StartUp();
    AppFacade::Instance().StartUp();
    EXPECT_EQ(engine::Node::FindAll<MainClient>().size(), 1u);
    EXPECT_EQ(engine::Node::FindAll<GameManager>().size(), 1u);
}

TEST_F(BootTest, SaysThatItReadsItsSettingsUntilTheServerHasAnswered) {
    Start();
    // The value comes from the GameConfig.txt that the fixture writes into the package, so the
    // wait ends once that file has been read.
    ASSERT_TRUE(StepUntil([] { return ServerConfig::GetGameConfig("GAME_CONFIG_TIPS") == "reading"; }));
    EXPECT_FALSE(log.Contains("server res data"));
    EXPECT_EQ(Loading().Tips(), "正在加载配置");
}

TEST_F(BootTest, AFrameThatFailsCostsOnlyItsRest) {
    ASSERT_TRUE(Boot());
    Frame::Step(0.01f);
    Heard();
    // Throws in its first tick only: the exchange clears the flag before the exception leaves, so
    // the next frame runs to its end.
    struct FailsOnce : base::Tracked, Common::ITickObject {
        base::Life Life() const override { return Tracked::Life(); }
        void Tick(float) override {
            if (std::exchange(fails, false)) throw base::InvalidOperation("broken scene");
        }
        bool fails = true;
    } object;
    Engine::InterfaceCenter::Instance().Register(&object);
    Frame::Step(0.01f);
    // The exception strikes after 391 and before 392, which is why the second number is lost for
    // this frame. The frame after it must bring both again.
    EXPECT_EQ(Heard(), "391 ");
    EXPECT_TRUE(log.Contains("broken scene"));
    Frame::Step(0.01f);
    EXPECT_EQ(Heard(), "391 392 ");
}

TEST_F(BootTest, LeavesTheServerWhenThePlayerStaysAway) {
    ASSERT_TRUE(Boot());
    Heard();
    // Sets the connected state by hand, as no game server takes part here. Whether the client
    // leaves is read from the log, by counting the lines that tell of a stop.
    ClientLogic::LogicPlayer().SetIsConnected(true);
    const auto stops = [&] { return std::ranges::count(log.Texts(), "C2S=>Stop "); };
    // Pauses, lets the given time pass in steps of a quarter second, and resumes. For 9 seconds
    // that is 36 frames, for 11 seconds 44. The pair 391 392 of the ordinary frames is cut out of
    // the result, which leaves just the events of pausing and resuming.
    const auto away = [&](float seconds) {
        Frame::SetPaused(true);
        EXPECT_TRUE(MainClient::Instance()->GetIsPause());
        // Game time moves by a third of a second at most in a frame.
        for (float time = 0; time < seconds; time += 0.25f) Frame::Step(0.25f);
        Frame::SetPaused(false);
        std::string heard = Heard();
        return base::Replace(heard, "391 392 ", "");
    };
    // 9 seconds away cause no stop and 11 seconds cause one, so the limit lies between them.
    EXPECT_EQ(away(9), "416 417 ");
    EXPECT_EQ(stops(), 0);
    // The helper pauses again on top of this one. Both are told to the scripts, as 416 twice, but
    // the server must be left only once.
    Frame::SetPaused(true);
    EXPECT_EQ(away(11), "416 416 417 ") << "a second pause in a row";
    EXPECT_EQ(stops(), 1);
}

TEST_F(BootTest, HearsTheDevicesNativeSide) {
    ASSERT_TRUE(Boot());
    // Writes each event as number, first argument and second argument, for example "305:true:1 ".
    // The arguments are fetched from the shared table at its current index while the event is
    // being handled.
    AppFacade::Instance().LuaMgr()->GetLuaState()->RunText(R"(
        for _, event in ipairs({304, 305, 306}) do
            RegisterEvent(event, function()
                local list = __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index]
                Log = Log .. event .. ':' .. tostring(list[1]) .. ':' .. tostring(list[2]) .. ' '
            end)
        end)");
    auto* field = engine::Node::Create("field");
    field->Add<engine::InputField>();
    UIAndroidInput::instance = field->Add<UIAndroidInput>();
    Frame::Step(0.01f);
    Heard();

    // Both "1" and a text of success must arrive as true, and "0" as false. The second input
    // result follows when the field has already had its answer and must not replace "typed".
    const std::pair<const char*, const char*> messages[] = {{"OnSmsResult", "1"},       {"OnSmsResult", "成功"},
                                                            {"OnVeritySmsResult", "0"}, {"OnInputResult", "typed"},
                                                            {"OnInputResult", "late"},  {"OnLoginResult", "uid1"}};
    for (const auto& [operation, text] : messages)
        engine::NativeBridge::Get().SendMessage("GameManager", operation, text);
    Frame::Step(0.01f);
    const std::string heard = Heard();
    // The events must come in the order of the messages. Only the beginning is compared, so what
    // event 304 carries stays open.
    EXPECT_TRUE(heard.starts_with("305:true:1 305:true:成功 306:false:0 304:")) << heard;
    EXPECT_EQ(field->Get<engine::InputField>()->GetText(), "typed");
    int edits = 0;
    // An edit is opened and its field destroyed before the answer comes. The answer must then
    // neither reach the dead field nor call the callback, so the count stays 0.
    UIAndroidInput::ShowEdit("", [&](const std::string&) { ++edits; });
    engine::PointerEventData tap;
    field->Get<UIAndroidInput>()->OnPointer(engine::PointerKind::Click, tap);
    engine::DestroyNow(field);
    engine::NativeBridge::Get().SendMessage("GameManager", "OnInputResult", "for the field");
    Frame::Step(0.01f);
    EXPECT_EQ(edits, 0);

    // The same component must also work beside the other kind of text field. The instance is set
    // anew because the earlier one was destroyed with its node, and the script checks which of the
    // two fields was found.
    auto* meshField = engine::Node::Create("mesh")->Add<engine::MeshInputField>();
    UIAndroidInput::instance = meshField->GetNode()->Add<UIAndroidInput>();
    AppFacade::Instance().LuaMgr()->GetLuaState()->Globals().Push("input", UIAndroidInput::instance.Get());
    Script("assert(not input.m_Input and input.m_MeshTextInput.name == 'mesh')");
    engine::NativeBridge::Get().SendMessage("GameManager", "OnInputResult", "rich");
    Frame::Step(0.01f);
    EXPECT_EQ(meshField->GetText(), "rich");
    EXPECT_TRUE(PelwinSdk::Instance().IsLoginSuccess());
    EXPECT_EQ(LuaInterfaces::AccountInterface::GetUserName(), "uid1");
    // The user's name has reached the account interface, but it must not appear in the log.
    EXPECT_FALSE(log.Contains("uid1"));

    engine::NativeBridge::Get().SendMessage("GameManager", "OnAppQuit", "");
    Frame::Step(0.01f);
    EXPECT_TRUE(Frame::IsQuitting());
}

TEST_F(BootTest, ThePlayerLogsInOnceTheSdkHasToldWhoItIs) {
    using LuaInterfaces::AccountInterface;
    ASSERT_TRUE(Boot());
    Frame::Step(0.01f);
    SetTestSecrets();
    LoopbackServer server;
    // Points the login at a server on this machine, with the port that the loopback server
    // reports.
    AccountInterface::SelectServer("12", "127.0.0.1", std::to_string(server.Port()));
    const auto isConnected = [] { return ClientLogic::LogicPlayer().GetIsConnected(); };
    AccountInterface::AccountLogin();
    // Twenty frames give a connection time to show up. None may, since the SDK has not yet named
    // the player; the same login call succeeds further down, once it has.
    for (int i = 0; i < 20; ++i) Frame::Step(0.01f);
    EXPECT_FALSE(isConnected());

    engine::NativeBridge::Get().SendMessage("GameManager", "OnLoginResult", "u1");
    Frame::Step(0.01f);
    AccountInterface::AccountLogin();
    server.Accept();
    EXPECT_TRUE(StepUntil(isConnected));
}

TEST_F(BootTest, BeginsAnewFromARunningSession) {
    ASSERT_TRUE(Boot());
    Frame::Step(0.01f);
    StageManager::Instance().ChangeStage(Client::STAGE_WORLD, true);
    EXPECT_TRUE(Game().EnterGameWord);
    // As the scripts ask for it, who end with the session.
    AppFacade::Instance().LuaMgr()->GetLuaState()->RunText("Old = true");
    // Asks for the end of the running session and for a new one. The frame after it does the first
    // part, which leaves the client uninitialized and at stage 0; the waiting below covers the
    // second.
    Game().isDestoryStartMgr = Game().isReStartMgr = true;
    Frame::Step(0.01f);
    EXPECT_FALSE(GameManager::initialize);
    EXPECT_EQ(StageManager::Instance().GetStageTypeValue(), 0);

    ASSERT_TRUE(StepUntil([] { return GameManager::initialize; })) << Loading().Tips();
    Frame::Step(0.01f);
    EXPECT_EQ(StageManager::Instance().GetStageTypeValue(), Client::STAGE_LOGIN);
    // The global set before the restart must be unknown now, which proves that the scripts run in
    // a new Lua state.
    EXPECT_EQ(AppFacade::Instance().LuaMgr()->GetLuaState()->RunText("return Old")[0], base::Variant());
    Heard();
    // Handlers left over from the first session would make a number appear twice in this frame.
    Frame::Step(0.01f);
    EXPECT_EQ(Heard(), "391 392 ") << "each once";
    using enum Client::GLOBAL_EVENT_TYPE;
    using enum Engine::Camera::CamStateFree::SLIDE_STATE;
    // The camera must follow the events of the new session too: starting a path switches the slide
    // state to AUTO_FOLLOW, and stopping a run switches it back to NONE.
    for (const auto& [event, slide] : {std::pair(PLAYER_START_PATH, AUTO_FOLLOW), std::pair(PLAYER_STOP_RUN, NONE)}) {
        Client::EventManager::Instance().SendEvent({}, event);
        EXPECT_EQ(CamerasManager::Current()->States().FreeControl().SlideState(), slide);
    }
    EXPECT_TRUE(log.Texts(base::LogType::Exception).empty());
}

TEST_F(BootTest, OutlivesAModuleThatFailsToStart) {
    struct Broken : ClientLogic::CDLogic {
        bool Init() override { throw base::InvalidOperation("broken module"); }
    };
    // Has to come before the boot, which is when the module's Init is called and throws.
    UseModule<Broken>();
    ASSERT_TRUE(Boot()) << Loading().Tips();
    EXPECT_TRUE(log.Contains("broken module"));
    Script("RegisterEvent(307, function() Log = Log .. 'lost' end)");
    // Calls the graphic interface directly, so no connection is needed. The interface is looked up
    // at each call, which lets the same lambda reach whichever bridge is current after the
    // restart.
    const auto tell = [] { ClientLogic::LogicClient::GetSingleton().GetGraphicInterface().OnDisconnect(0); };
    Heard();
    tell();
    EXPECT_EQ(Heard(), "lost");
    Game().isDestoryStartMgr = Game().isReStartMgr = true;
    Frame::Step(0.01f);
    ASSERT_TRUE(StepUntil([] { return GameManager::initialize; })) << Loading().Tips();
    tell(); // to the new bridge, as the old one is gone
}

/// Something that is wrong when the client starts.
struct Fault {
    const char* name;
    // Runs before the boot starts, so it can change files, the server's reply or the engine's
    // state. The parameter type is declared right here because the fixture is defined below and
    // itself needs Fault.
    std::function<void(class FaultTest&)> make;
    const char* told; // in the log, or on the loading panel when the boot has to stop
};

// Makes protected members of the fixture public, since the lambdas in the tables of faults stand
// outside the class and reach it only through a reference.
class FaultTest : public BootTest, public testing::WithParamInterface<Fault> {
public:
    // The path is relative to the root of the test's folders. A file that doesn't exist is passed
    // over without an error.
    void Remove(const std::string& path) { std::filesystem::remove(root / path); }
    using BootTest::server;
    using BootTest::SetMask;
    using ClientFolders::BundleOf;
    using ClientFolders::Write;
};
// Adds nothing to the fixture, but gives it a second name, so that each kind of fault has its own
// test body and its own table.
class SmallFaultTest : public FaultTest {};
class GraveFaultTest : public FaultTest {};
std::string NameOfFault(const testing::TestParamInfo<Fault>& fault) { return fault.param.name; }

TEST_P(SmallFaultTest, IsToldAndTheBootGoesOn) {
    GetParam().make(*this);
    ASSERT_TRUE(Boot()) << Loading().Tips();
    Frame::Step(0.01f);
    EXPECT_EQ(StageManager::Instance().GetStageTypeValue(), Client::STAGE_LOGIN);
    EXPECT_TRUE(log.Contains(GetParam().told));
}
// The "Nonsense" reply has eight fields between its bars, as many as the reply built by SetMask,
// so counting them doesn't expose it. Its contents do not fit, though: the sixth field, where the
// mask belongs, is "?".
INSTANTIATE_TEST_SUITE_P(
    Boot, SmallFaultTest,
    testing::Values(
        Fault{"NoPlatformFile", [](FaultTest& t) { t.Remove("package/Android/Platform.txt"); }, "Application Init!"},
        Fault{"NoConfiguration", [](FaultTest& t) { t.Remove("package/Android/GameConfig.txt"); }, "www is error:"},
        Fault{"EmptyAnswer", [](FaultTest& t) { t.server.SetReply(" "); }, "www data is null:"},
        Fault{"Nonsense", [](FaultTest& t) { t.server.SetReply("<html>|7|\x01||-|?|many|x"); },
              "www answers with a page:"},
        Fault{"NoServer",
              [](FaultTest& t) { t.Write("package/Android/GameConfig.txt", "MAIN_URL=http://127.0.0.1:1/"); },
              "www is error:http://127.0.0.1:1/"},
        Fault{"DamagedTable", [](FaultTest& t) { t.Write("package/Android/ConfigRes/LangConfig.dat", "cut"); },
              "Application Init!"},
        Fault{"EmptyPrivateFile",
              [](FaultTest& t) { t.Write("private/Android/GameConfig.txt", std::string(100, '\0')); },
              "GameConfig.txt is damaged"}),
    NameOfFault);

TEST_P(GraveFaultTest, StopsTheBootWithAMessage) {
    GetParam().make(*this);
    Start();
    // The panel manager is asked for first because Loading() dereferences it, and it doesn't exist
    // in the earliest frames.
    EXPECT_TRUE(StepUntil([] {
        return PanelManager::Current() && Loading().Tips().find(GetParam().told) != std::string::npos;
    })) << Loading().Tips();
    EXPECT_TRUE(Loading().IsShow());
    // A hundred more frames tell a boot that has stopped from one that is merely slow.
    for (int i = 0; i < 100; ++i) Frame::Step(0.01f);
    EXPECT_FALSE(GameManager::initialize);
}
INSTANTIATE_TEST_SUITE_P(
    Boot, GraveFaultTest,
    testing::Values(
        Fault{"NoNetwork",
              [](FaultTest& t) {
                  // Turns the update check on through the server's reply, then lets the engine
                  // report no network. The test server itself goes on running.
                  t.SetMask(GameManager::MASK_CHECK_UPDATE);
                  engine::Application::Get().reachability = engine::Reachability::None;
              },
              "无法连接到服务器"},
        Fault{"NoScripts", [](FaultTest& t) { t.Remove("package/Android/AssetBundles/Lua/Lua.vexa3d"); }, "Main.lua"},
        Fault{"NoIndexOfTables", [](FaultTest& t) { t.Write("package/Android/ConfigRes/TableConfig.dat", "cut"); },
              "TableConfig: the file is damaged"},
        Fault{"NoMaps", [](FaultTest& t) { t.Remove("package/Android/ConfigRes/Scene.dat"); },
              "Scene: the file is missing"},
        Fault{"BrokenScript",
              [](FaultTest& t) {
                  // The bundle is intact and the script loads; the error is raised only when Main
                  // is called, and its text must reach the loading panel.
                  t.Write("package/Android/AssetBundles/Lua/Lua.vexa3d",
                          FaultTest::BundleOf({{"Main.lua.bytes", "function Main() error('no screens') end"}}));
              },
              "no screens"}),
    NameOfFault);

TEST_F(BootTest, TellsOfFilesThatCouldNotBeCopied) {
    Write("private/Android/old.txt", "old");
    Write("beside.txt", "kept");
    // Puts the failure into the copy manager's state before the start, instead of provoking a real
    // one.
    ResCopyManager::Instance()->CopyError = true;
    ResCopyManager::Instance()->CopyErrorList = {"no space  strPath:a.txt"};
    Start();
    EXPECT_TRUE(HasReport("sopyError:no space  strPath:a.txt"));
    // Position 0 means that the message begins with this text, whatever details follow.
    EXPECT_EQ(Loading().Tips().find("游戏初始化失败"), 0u);
    // The private folder is emptied after the failure, while the file beside it must stay.
    EXPECT_FALSE(std::filesystem::exists(root / "private/Android/old.txt"));
    EXPECT_TRUE(std::filesystem::exists(root / "beside.txt"));
    EXPECT_FALSE(GameManager::initialize);
}

TEST_F(BootTest, ReportsTheLastFailedUpdateOnceAndLooksForANewOne) {
    engine::Preferences::Get().SetText("failed_des", "network overtime");
    // The two options are separate bits of one number, so they can be combined.
    SetMask(GameManager::MASK_CHECK_UPDATE | GameManager::MASK_CLEAN_SANDBOX);
    Write("private/Android/old.txt", "old");
    ASSERT_TRUE(Boot()) << Loading().Tips();
    EXPECT_TRUE(Game().IsCheckUpdate());
    EXPECT_TRUE(HasReport("updateFailed:network overtime"));
    // Once reported, the stored reason is removed; otherwise the next start would report it again.
    EXPECT_FALSE(engine::Preferences::Get().Has("failed_des"));
    EXPECT_FALSE(std::filesystem::exists(root / "private/Android/old.txt"));

    // Coming back from the game, the client looks again, and stays as it is.
    Game().GameReturnCheckUpdate(true, false);
    // Two waits in a row, first for the check to begin and then for it to end. Waiting just for
    // the end would succeed at once, before anything had begun.
    EXPECT_TRUE(StepUntil([] { return Game().startUpdate; }));
    EXPECT_TRUE(StepUntil([] { return !Game().startUpdate; }));
    EXPECT_TRUE(GameManager::initialize);
}
