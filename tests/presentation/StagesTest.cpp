/*
 * Runs the client between an in-memory game server and a script state, and reads it from outside:
 * the numbered game events it raises and the messages it sends. A message goes in through Tell,
 * time passes through Beat, and Sent flushes what the client has queued; reading empties the
 * record, so the order of the calls matters. Changing stage, entering a scene and receiving the
 * main player build on one another, and EnterWorld does these steps for tests that begin in the
 * world. Map files are requests that a test answers itself.
 */
#include "api/Register.h"
#include "app/boot/AppFacade.h"
#include "base/Log.h"
#include "common/framework/Framework.h"
#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/render/Material.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "logic/protocol/social/ChatMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/stages/AutoStageController.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageLogin.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "render/camera/CameraManager.h"
#include "resources/storage/DataFiles.h"
#include "resources/storage/GameConst.h"
#include "script/binding/State.h"
#include "script/host/UIEventManager.h"
#include "support/game/HeardEvents.h"
#include "support/game/LocalTables.h"
#include "support/game/TestAssets.h"
#include "support/game/TestWorld.h"
#include "support/game/UiTemplates.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICharacters.h"
#include "world/Register.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleManager.h"
#include "world/scene/MapCopyManager.h"
#include "world/scene/ScenesManager.h"
#include "world/story/ChatManager.h"

#include <map>

using namespace Client;
using namespace ClientLogic;

namespace {

/// The client between its game server and its scripts: messages go in, and what comes out are game events, as
/// "3(2) 4(2)", and what was sent.
class StagesTest : public testing::Test {
protected:
    // Replaces the data files with a queue: a request waits in the list until a test answers it,
    // except the broken file, which throws at once. The Scene table gives map 11 files for walls,
    // light and ground, map 10 none, and marks map 12 as not the server's.
    StagesTest() {
        SetTestSecrets();
        RegisterWorldFramework();
        RegisterEngineScripts(scripts);
        Com::Manager::UIEventManager::RegisterScripts(scripts);
        engine::Node::Create("GameManager")->Add<Com::Manager::UIEventManager>()->InitStart(scripts);
        GatherEvents(scripts);
        tables.Add("Scene", R"(
            INT   BOOL        SET
            MapID IsServerMap ClientFiles
            10    1           -
            11    1           Obstacle=walls;Common=light;Path=ground
            12    0           -)");
        Com::Res::DataFiles::SetReader([this](const std::string& path, Com::Res::DataFiles::Done done) {
            if (path == brokenFile) throw base::FormatError("broken");
            requests.emplace_back(path, std::move(done));
        });
        InstallEmptyTables();
        Framework::Instance().OnInitialize();
        Server().Init(bridge);
        stages.Init();
        stages.EnterGame();
    }
    // The body runs before the members are destroyed, so the clock, server, bridge and scripts
    // still exist while the statics are reset.
    ~StagesTest() override { base::Statics::Reset(); }

    static LogicClient& Server() { return LogicClient::GetSingleton(); }
    /// The game events since the last look.
    std::string Events() { return TakeEvents(scripts); }
    /// Frames of the client without its connection, each as long as a map takes to load; answers the game events.
    std::string Beat(int frames = 1, float seconds = 0.1f) {
        for (int i = 0; i < frames; ++i) {
            engine::Frame::Step(seconds);
            stages.HeartBeat(TimeAPI::GetTick());
            // Loading goes on in short frames, at most 100 of 0.02, so a load that never ends
            // fails a check instead of hanging the test.
            for (int more = 0; more < 100 && Man::Scene()->IsLoading(); ++more) engine::Frame::Step(0.02f);
        }
        return Events();
    }
    template<class M>
    std::string Tell(const M& message) {
        // One heartbeat delivers the message, so the events returned are those it caused, together
        // with any not yet taken.
        server.Send(message);
        Server().HeartBeat();
        return Events();
    }
    std::string Sent() {
        // Without the flush a message would still wait in the client, and server.Received() alone
        // would give nothing.
        Server().GetNetHandler().Flush();
        return server.Received();
    }

    /// To the character stage.
    void Login() {
        stages.ChangeStage(STAGE_LOGIN, true);
        // The first Tell inside drops the stage's own events, so the list of characters is seen to
        // raise none until the next beat.
        Connect(RELOGIN_MODE_NONE);
        EXPECT_EQ(Tell(Characters()), "");
    }
    void Connect(RELOGIN_MODE mode) {
        Server().Start("127.0.0.1", 1, "account", "secret", 1, 2, 3, mode);
        Server().HeartBeat();
        Tell(PDClientRegisterResult());
        PDAccountLoginResult login;
        login.Result = 0;
        login.NowServerTime = 1'700'000'000;
        login.UTCOffset = 0;
        Tell(login);
    }
    static PDGetCharListResult Characters() {
        PDGetCharListResult list;
        CharModel character;
        character.CharGUID = 1;
        list.Data.Add(character);
        return list;
    }
    // The low half of the scene id is the map: 0x0003000A is map 10, 0x00010063 is map 99. The
    // high half tells one visit from the next.
    std::string EnterScene(std::uint32_t scene_id, std::uint8_t line = 1) {
        PDEnterSceneNotify scene;
        scene.SceneID = scene_id;
        scene.SceneKey.MapID = static_cast<std::uint16_t>(scene_id);
        scene.SceneKey.LineID = line;
        return Tell(scene);
    }
    /// Into the map 10, with the main player as object 100.
    void EnterWorld() {
        // The order is fixed: the character must be chosen before the scene, the first beats raise
        // the file requests, the empty answers let loading end, and then the player can appear.
        // The last two calls empty both records for the test that follows.
        Login();
        Beat();
        Server().GetLogicBox().GetLogic<BaseLogic>()->CharLogin_Request(1);
        EnterScene(0x0003000A);
        Beat(3);
        AnswerRequests();
        Beat(3);
        Tell(NewPlayer(1, 100));
        Tell(PDEnterSceneComplete());
        Sent();
        Events();
    }
    void AnswerRequests() {
        // The list is emptied first, so a request made by one of the callbacks lands in the fresh
        // list and not in the one being walked.
        for (auto& [path, done] : std::exchange(requests, {})) done(std::nullopt);
    }

    ManualClock clock;
    MemoryServer server;
    LogicGraphicInterface bridge;
    script::State scripts;
    ConfigTables tables;
    TestAssets assets;
    StageManager& stages = StageManager::Instance();
    std::vector<std::pair<std::string, Com::Res::DataFiles::Done>> requests;
    std::string brokenFile;
};

} // namespace

TEST_F(StagesTest, LeadsFromTheLoginIntoTheWorld) {
    stages.ChangeStage(STAGE_LOGIN, false);
    EXPECT_EQ(Beat(), "3(2)");
    Login();
    EXPECT_EQ(Beat(), "3(4) 4(4)");
    EXPECT_EQ(Tell(Characters()), "4()") << "the characters are on the screen already";
    Server().GetLogicBox().GetLogic<BaseLogic>()->CharLogin_Request(1);
    Sent();

    EXPECT_EQ(EnterScene(0x0003000A), "13(-1) 3(5) 13(-1)");
    EXPECT_EQ(stages.GetStageTypeValue(), STAGE_WORLD);
    EXPECT_EQ(Beat(5), "407() 38() 5(10,false) 37()") << "the table of the map is still missing";
    std::vector<std::string> asked;
    for (const auto& request : requests) asked.push_back(request.first);
    EXPECT_EQ(asked, (std::vector<std::string>{"ConfigRes/WizardConfig.dat", "ConfigRes/10_common.dat"}));
    // The server isn't told of the arrival until the map has loaded, even if its files turn out to
    // be missing.
    EXPECT_EQ(Sent(), "");
    AnswerRequests();
    EXPECT_EQ(Beat(5), "10(10)");
    EXPECT_EQ(server.Received(), "");
    // The scene id 0x0003000A, lowest byte first.
    EXPECT_EQ(Sent(), "521:0A000300");
    EXPECT_EQ(Beat(5) + Sent(), "") << "once is enough";

    // GUID 1 is the character chosen above, so object 100 becomes the main player; GUID 2 below is
    // somebody else and raises 22.
    EXPECT_EQ(Tell(NewPlayer(1, 100)), "6() 21() 411()");
    EXPECT_EQ(Tell(PDEnterSceneComplete()), "7() 12()");
    ASSERT_TRUE(CharacterManager::Instance().GetMainPlayer());
    EXPECT_EQ(CharacterManager::Instance().FindChar(100), CharacterManager::Instance().GetMainPlayer().Get());
    EXPECT_EQ(Tell(NewPlayer(2, 105)), "22(105)");
    PDDeleteObj gone;
    gone.ObjID = 105;
    EXPECT_EQ(Tell(gone), "257(105)");
}

TEST_F(StagesTest, ChangesStagesOneAtATime) {
    std::string told;
    const auto tell = [&](const char* what) {
        return [&told, what](const base::ObjectRef&, Com::Event::EventParam& param) {
            told += what + std::to_string(param.IntParam) + " ";
        };
    };
    // These listeners hear stage changes in C++, next to the script events that Beat returns; the
    // logo stage below raises 3(1) but neither of these.
    Client::EventManager::Instance().Register(GLOBAL_EVENT_TYPE::GAME_STAGE_ENTER, tell("+"));
    Client::EventManager::Instance().Register(GLOBAL_EVENT_TYPE::GAME_STAGE_EXIT, tell("-"));
    // active is the stage that then runs, last the one asked for last: LOADING leaves 0 running
    // but is remembered as 3. Values outside the range and the running stage itself change
    // nothing.
    const struct {
        STAGE_DEFINE stage;
        bool now;
        const char* events; // in the next beat
        int active, last;
    } steps[] = {
        {STAGE_CHAR, false, "3(4) 4(4)", 4, 4}, // the login stage was only wished for
        {STAGE_LOGIN, false, "13(-1) 3(2)", 2, 2},
        {STAGE_LOGIN, true, "", 2, 2},
        {STAGE_NUM, true, "", 2, 2},
        {static_cast<STAGE_DEFINE>(-1), true, "", 2, 2},
        {STAGE_LOADING, true, "", 0, 3},
        {STAGE_LOGO, true, "3(1)", 1, 1},
        {STAGE_NONE, true, "", 0, 0},
    };
    stages.ChangeStage(STAGE_LOGIN, false);
    for (const auto& step : steps) {
        SCOPED_TRACE(step.stage);
        // Set before each change, so the check below can see the direction cleared when a stage
        // really changed, which is when events came or no stage is left.
        stages.GetMainPlayerCmd()->SetMotionDirection({1, 0, 0});
        stages.ChangeStage(step.stage, step.now);
        EXPECT_EQ(Beat(), step.events);
        EXPECT_EQ(stages.GetStageTypeValue(), step.active);
        EXPECT_EQ(stages.LastStage(), step.last);
        EXPECT_EQ(stages.GetMainPlayerCmd()->GetMotionDirection() == base::Vec3(), *step.events || step.active == 0);
    }
    EXPECT_EQ(told, "+4 -4 +2 -2 ");
    stages.ChangeStage(STAGE_LOGIN, false);
    stages.ChangeStage(STAGE_NONE, false);
    EXPECT_EQ(Beat(), "") << "withdrawn";
}

TEST_F(StagesTest, SurvivesScriptsThatChangeTheStageWhileItChanges) {
    // The handler clears change before calling it, since the nested ChangeStage can raise event 13
    // again and would otherwise call it without end.
    scripts.RunText("RegisterEvent(13, function() if change then local go = change; change = nil; go() end end)");
    scripts.GetModule("_G").Function("change", [] { StageManager::Instance().ChangeStage(STAGE_LOGIN, true); });
    stages.ChangeStage(STAGE_CHAR, true);
    Events();
    stages.ChangeStage(STAGE_WORLD, true);
    EXPECT_EQ(stages.GetStageTypeValue(), STAGE_WORLD);
    EXPECT_TRUE(Events().ends_with("3(5)"));
}

TEST_F(StagesTest, ShowsAMapBehindItsScreensWithoutTellingTheServer) {
    Login();
    Beat();
    Sent();
    dynamic_cast<StageChar&>(*stages.GetActiveStage()).ChangeMap(12);
    Beat(3);
    AnswerRequests();
    EXPECT_EQ(Beat(3), "10(12)");
    EXPECT_EQ(stages.GetMapID(), 12);
    // A map shown locally has 0xFFFF in its high half, 12 is in the low half, and no message 521
    // goes out for it.
    EXPECT_EQ(stages.GetScene()->SendSceneID(), 0xFFFF000C);
    EXPECT_EQ(Sent(), "");
    stages.ChangeStage(STAGE_LOGIN, true);
    EXPECT_EQ(Events(), "13(12) 3(2)");
}

TEST_F(StagesTest, BuildsAMapFromItsTables) {
    tables.Add("WallObj", "INT\nID\n5");
    tables.Add("Actions", "INT\nID\n1");
    std::map<std::string, std::string> files;
    // Wall 7 stands from the start and wall 8 doesn't. In a grid 64 wide, PointIndex 68 is row 1,
    // column 4 (64 + 4), whose middle is (4.5, 0, 1.5); 69 is the cell beside it.
    files["ConfigRes/walls.dat"] = tables.Pack("walls", R"(
        INT INT        BOOL       FLOAT ARRAYINT
        ID  TemplateID StartCreat PosX  PointIndex
        7   5          1          2.5   68|
        8   5          0          0     69|)");
    files["ConfigRes/ground.dat"] = tables.Pack("ground", GridTable(64, [](int, int) { return true; }));
    files["ConfigRes/light.dat"] = tables.Pack("light", R"(
        INT FLOAT     FLOAT     FLOAT   FLOAT
        ID  LightDirX LightDirY LightCR MapWidth
        1   90        0         0.5     64)");
    const auto global = [](const char* name) { return engine::Shader::Globals().GetVector(name); };
    const auto tell = [&](const std::map<int, bool>& doors) {
        for (const auto& [door, isShut] : doors) {
            PDUpdateObstacle news;
            std::tie(news.DoorID, news.IsObstacle) = std::tie(door, isShut);
            Tell(news);
        }
    };
    // News of doors can come before the beats that load the map, or after the files are delivered
    // but before the next beat; both must be remembered until the walls are built.
    const auto load = [&](std::uint32_t scene_id, const std::map<int, bool>& toldEarly = {},
                          const std::map<int, bool>& toldLate = {}) {
        EnterScene(scene_id);
        tell(toldEarly);
        Beat(2);
        for (auto& [path, done] : std::exchange(requests, {})) done(files[path]);
        tell(toldLate);
        Beat(2);
    };
    Login();
    Beat();
    load(0x0001000B);
    EXPECT_NEAR(global("_SLightDirection").y, -1, 1e-5f) << "straight down";
    EXPECT_EQ(global("_SLightColor").x, 0.5f);
    EXPECT_EQ(global("_HeightBorder").x, 64);
    const auto wall = [&](int id) {
        return stages.GetScene()->FindSceneObjBySceneID(id, Engine::Scene::SCENE_OBJ_OBSTACLE);
    };
    ASSERT_TRUE(wall(7));
    EXPECT_EQ(wall(7)->GetPosition(), base::Vec3(2.5f, 0, 0));
    EXPECT_FALSE(wall(8));
    bridge.OnUpdateObstacle(8, true);
    bridge.OnUpdateObstacle(7, false);
    EXPECT_TRUE(wall(8));
    EXPECT_FALSE(wall(7));

    // Map 10 has no light file, so the values of map 11 must give way to a default slanting
    // direction, minus one over the square root of 3 along x, and full colour.
    load(0x0001000A);
    EXPECT_NEAR(global("_SLightDirection").x, -0.57735f, 1e-5f) << "a map that says nothing of its light";
    EXPECT_EQ(global("_SLightColor").x, 1);
    EXPECT_FALSE(wall(8));

    load(0x0002000B, {{7, false}, {8, true}});
    EXPECT_FALSE(wall(7)) << "the server has opened it before it was there";
    EXPECT_TRUE(wall(8));

    load(0x0003000B, {}, {{8, true}});
    // Wall 7 is there from its table and wall 8 from the late news, so both cells are blocked
    // until the doors open.
    const PathFinder& ground = *stages.GetPathFinder();
    EXPECT_FALSE(ground.GridWalkable({4.5f, 0, 1.5f}));
    EXPECT_FALSE(ground.GridWalkable({5.5f, 0, 1.5f})) << "it was shut before the ground was there";
    tell({{7, false}, {8, false}});
    EXPECT_TRUE(ground.GridWalkable({4.5f, 0, 1.5f}) && ground.GridWalkable({5.5f, 0, 1.5f}));
}

TEST_F(StagesTest, EntersASceneAlsoWhenItsMapIsBroken) {
    Login();
    Beat();
    Sent();
    base::LogRecorder log;
    brokenFile = "ConfigRes/10_common.dat";
    EnterScene(0x0003000A);
    EXPECT_EQ(Beat(5), "407() 38() 5(10,false) 37() 10(10)");
    EXPECT_EQ(Sent(), "521:0A000300");
    EXPECT_TRUE(log.Contains("broken"));
    EnterScene(0x00010063); // a map that no table knows
    EXPECT_EQ(Beat(5), "10(99)");
    EXPECT_EQ(Sent(), "521:63000100");
    EnterScene(0x00020063, 2);
    EXPECT_TRUE(Man::Scene()->IsEnterLineScene);
    EXPECT_EQ(Beat(5), "10(99)");
    EXPECT_EQ(Sent(), "521:63000200");
}

TEST_F(StagesTest, KeepsTheMainPlayerOnTheWayToAnotherLine) {
    constexpr int Model = 1, Hero = 1001;
    tables.Add("CharacterModel", "INT INT\nID PrefabID\n1 1001");
    assets.Template(Hero, "Hero", TestAssets::Late);
    EnterWorld();
    // A copy of the Ref, which goes on watching this very player and tells whether it survives;
    // next further down is a reference to the manager's own and follows whoever comes.
    const auto player = CharacterManager::Instance().GetMainPlayer();
    player->BoundAvatar()->ChangeBody(Model);
    Beat();
    // Both are local avatars, but cast gets object 105 as its master, and the change of line
    // removes it for that reason.
    const base::Ref shown = stages.GetScene()->CreateLocalAvatar(Model),
                    cast = stages.GetScene()->CreateLocalAvatar(Model);
    cast->SetMasterID(105);
    CharacterManager::Instance().SetAllCharacterVisible(false);
    EXPECT_EQ(EnterScene(0x0004000A, 2), "8() 13(10)");
    EXPECT_TRUE(shown) << "by a panel, which doesn't hear of another map";
    EXPECT_FALSE(cast) << "by somebody who has stayed behind";
    EXPECT_TRUE(Man::Scene()->IsEnterLineScene);
    CharacterManager::Instance().SetAllCharacterVisible(true);
    // The same GUID under a new object id: the kept player is bound to 200 and no second one is
    // made.
    Tell(NewPlayer(1, 200));
    EXPECT_TRUE(player);
    EXPECT_EQ(CharacterManager::Instance().FindChar(200), player.Get());
    EXPECT_TRUE(player->IsVisible()) << "the story that hid it has ended on the way";
    assets.Deliver(Hero);
    Beat(2);
    EXPECT_EQ(player->BoundAvatar()->GetModelID(), Hero) << "its body was still on the way";

    EnterScene(0x0005000A, 3);
    EnterScene(0x0006000A, 4); // before it was announced on the line before
    EXPECT_TRUE(player);
    EnterScene(0x0007000B);
    EXPECT_FALSE(Man::Scene()->IsEnterLineScene);
    EXPECT_FALSE(player) << "another map";

    const auto& next = CharacterManager::Instance().GetMainPlayer();
    Tell(NewPlayer(1, 300));
    EXPECT_TRUE(next);
    EnterScene(0x0008000B, 2);
    stages.ChangeStage(STAGE_CHAR, true);
    EXPECT_FALSE(next) << "it leaves the world with everybody else";
}

TEST_F(StagesTest, TellsWhatTheServerRefuses) {
    // The text of a 64-bit -1 read without sign, which fills the arguments that a bare code lacks.
    const std::string none = "18446744073709551615";
    const struct {
        int code;
        std::string events;
        int stage;
    } cases[] = {
        {0, "", STAGE_CHAR},
        {707, "", STAGE_CHAR},
        {1706, "87()", STAGE_CHAR},
        {305, "133(305," + none + "," + none + ")", STAGE_CHAR},
        {7, "133(7," + none + "," + none + ")", STAGE_CHAR},
        {21, "13(-1) 3(2)", STAGE_LOGIN},
        {306, "13(-1) 3(2) 133(306," + none + "," + none + ")", STAGE_LOGIN},
        {5011, "13(-1) 3(2) 133(5011," + none + "," + none + ")", STAGE_LOGIN},
    };
    for (const auto& [code, told, stage] : cases) {
        stages.ChangeStage(STAGE_CHAR, true);
        Events();
        bridge.OnAccountLogin(code);
        EXPECT_EQ(Events(), told);
        EXPECT_EQ(stages.GetStageTypeValue(), stage) << code;
    }
    PDError error;
    error.Error = 9;
    error.Arg1 = 1;
    error.Arg2 = 2;
    bridge.OnServerError(error);
    EXPECT_EQ(Events(), "133(9,1,2)");
}

TEST_F(StagesTest, LeadsBackToTheLoginWhenTheConnectionBreaks) {
    Login();
    Beat();
    server.Close();
    Server().HeartBeat();
    EXPECT_EQ(Events(), "307() 13(-1) 3(2) 297(0,0)");
    EXPECT_EQ(stages.GetStageTypeValue(), STAGE_LOGIN);

    // In the world a break stops the automatic fight, 186(0), but leaves the stage and the player,
    // unlike on the character stage above.
    EnterWorld();
    stages.GetMainPlayerCmd()->SetAutoCombat(AUTO_COMBAT_MOVE);
    EXPECT_EQ(Events(), "186(3)");
    server.Close();
    Server().HeartBeat();
    EXPECT_EQ(Events(), "307() 186(0) 137(true) 297(0,0)") << "the player waits in the world";

    Connect(RELOGIN_MODE_TYPE1);
    EXPECT_EQ(Tell(Characters()), "");
    // Message 513 carries the GUID 1 in eight bytes, lowest first; the test doesn't ask for it,
    // the client repeats its own choice.
    EXPECT_TRUE(Sent().ends_with("513:0100000000000000")) << "the same character again";
    EXPECT_EQ(EnterScene(0x0005000A), "8() 13(10)");
    Beat(3);
    AnswerRequests();
    EXPECT_EQ(Beat(3), "10(10)");
    EXPECT_EQ(Sent(), "521:0A000500");
}

TEST_F(StagesTest, LeadAnAutomaticPlayerOnlyWhereItIsSent) {
    struct Player : AutoStageController {
        Player() {
            AddState(std::make_unique<AutoStageLogin>(this));
            AddState(std::make_unique<AutoStageSelect>(this));
            auto game = std::make_unique<AutoStageGame>(this);
            // Init has to come before the state is handed over, because game is empty after the
            // move.
            game->Init();
            AddState(std::move(game));
            SetDefaultState(static_cast<int>(AUTO_STAGE::LOGIN));
        }
    } player;
    player.Tick(0.1f);
    stages.ChangeStage(STAGE_CHAR, true);
    player.Tick(0.1f);
    for (const AUTO_STAGE stage : {AUTO_STAGE::LOGIN, AUTO_STAGE::SELECT, AUTO_STAGE::GAME}) {
        // Each stage is forced in while the client is on the character stage, and two ticks must
        // not lead the player out of it.
        player.ChangeStateImmediately(static_cast<int>(stage), false);
        for (int tick = 0; tick < 2; ++tick) player.Tick(0.1f);
        EXPECT_EQ(player.GetCurrentStateType(), static_cast<int>(stage));
    }
    player.Release();
    EXPECT_EQ(player.GetCurrentStateType(), Com::State::INVALID_STATE);
}

TEST_F(StagesTest, WatchesTheFrameRateAndTheIdlePlayer) {
    SystemSetting::Instance().Init();
    EnterWorld();
    const auto windows = [&](std::initializer_list<int> rates) {
        std::string told;
        // 5 * rate + 1 frames of 1/rate last just over five seconds, at 14 frames 71/14 = 5.07, so
        // each number fills one window of the measurement.
        for (const int rate : rates) told += Beat(5 * rate + 1, 1.0f / static_cast<float>(rate));
        return told;
    };
    EXPECT_EQ(windows({5, 14, 14}), "") << "the first window doesn't count";
    EXPECT_EQ(windows({14}), "408()");
    EXPECT_EQ(windows({14, 20, 14, 14}), "");
    EXPECT_FALSE(SystemSetting::Instance().IsSavePower());
    Beat(1000);
    EXPECT_TRUE(SystemSetting::Instance().IsSavePower());

    auto* battery = dynamic_cast<JobsBattery*>(stages.GetStageWorld()->GetJobsManager().GetJob(JOBS_BATTERY));
    ASSERT_TRUE(battery);
    SystemSetting::Instance().StartPowerSavingMode(false);
    // 1100 beats are 110 seconds, less than the idle wait; both runs together would exceed it if
    // Reset didn't start the wait anew.
    for (int touch = 0; touch < 2; ++touch) {
        battery->Reset();
        Beat(1100);
    }
    EXPECT_FALSE(SystemSetting::Instance().IsSavePower());
}

TEST_F(StagesTest, HandsScriptEventsOnWithTheirWidths) {
    PDClientScriptEventEx event;
    // Argument 3 is -4 and marked as 64 bits wide, so it shows as 2^64 - 4, while its neighbours
    // keep their sign.
    for (int i = 0; i < 8; ++i) event.ArgList[i] = -1 - i;
    event.ArgInt64.Set(3, true);
    bridge.OnClientScriptEvent(event);
    bridge.OnClientScriptEventEx(event);
    const std::string arguments = "(-1,-2,-3,18446744073709551612,-5,-6,-7,-8)";
    EXPECT_EQ(Events(), "11" + arguments + " 383" + arguments);

    Login();
    Sent();
    bridge.OperateNotice(1, 0);
    bridge.OperateNotice(0, 0);
    // 28 beats are 2.8 seconds, too few for the wait of three; four more make 3.2.
    Beat(28);
    EXPECT_EQ(Sent(), "");
    Beat(4);
    const std::string finished = "691:A28601000000000000000000FFFFFFFFFFFFFFFF";
    EXPECT_EQ(Sent(), finished + " " + finished) << "three seconds later; then the local world asks for the reward";
    EXPECT_EQ(Man::Copy()->GetCopyState(), MapCopyManager::CopyState::Finsh);

    PDWorldClientToClientSC place;
    for (const int argument : {30, 40, 1571, 11}) place.Args.Add(argument);
    bridge.EnterSceneNotifyPos(place);
    const CharacterManager& characters = CharacterManager::Instance();
    EXPECT_EQ(characters.GetNextMainPlayerPos(), base::Vec3(30, 0, 40));
    EXPECT_NEAR(characters.GetNextMainPlayerAngle(), 0, 0.1f);
    EXPECT_EQ(characters.GetNextMapID(), 11);
}

TEST_F(StagesTest, LendsScriptsTheStreamOfTheirMessagesAndCopiesOthers) {
    RegisterLogicScripts(scripts);
    EnterWorld();
    scripts.RunText(R"(
        local function arguments() return __UI_EVENTS_ARG_TABLE[__UI_EVENTS_ARG_TABLE.arg_list_index] end
        RegisterEvent(1, function() stream = arguments()[2] value = stream:ReadUShort() end)
        RegisterEvent(32, function() chat = arguments()[1] end))");
    // The bytes 1 and 2 read as an unsigned short give 1 + 2 * 256 = 513. After the event the kept
    // stream refuses to be read, since it was lent for the handler's time.
    PDCommonServerToClientSC message;
    message.PacketID = 5000;
    message.CommonBuff.Add(1);
    message.CommonBuff.Add(2);
    EXPECT_EQ(Tell(message), "1(5000,ClientLogic.PacketStream)");
    EXPECT_EQ(scripts.RunText("return value, (pcall(stream.ReadByte, stream))"), (base::VariantList{513.0, false}));

    PDChat line;
    line.SetMsg("hello");
    // In size one past 2^53, so a double couldn't hold it; the text shows that the script got the
    // whole integer. The clean-up below shows that it got a copy.
    line.Args.Add(-9007199254740993);
    bridge.OnRecvChatMessage(line);
    line.CleanUp();
    EXPECT_EQ(scripts.RunText("return chat.Msg:GetString() .. chat.Args[0]").at(0).Print(), "hello-9007199254740993");
}

TEST_F(StagesTest, TellsTheMatchScreenWhoIsInTheTeam) {
    constexpr int Joined = 1642;
    base::ClassRegistry::Register<TEAM_KEY>("TEAM_KEY");
    bridge.OnServerError(Joined, "");
    EXPECT_EQ(Events(), "84(0,0,0)") << "nobody plays";
    EnterWorld();
    bridge.OnServerError(Joined, "");
    EXPECT_EQ(Events(), "84(0,0,0) 84(1,0,0)");

    PDTeamInfoSC team;
    team.Team.TeamID = 8;
    team.Team.TeamType = 0;
    for (const int id : {1, 2, 3, 4, 5}) {
        MemberInfo member;
        member.MemberID = static_cast<std::uint64_t>(id);
        member.CharRole = static_cast<std::uint8_t>(10 + id);
        team.Team.MemberList.Add(member);
    }
    // Member 2 is emptied, so slot 1 is left out; slots 0, 2 and 3 are told with the roles 11, 13
    // and 14, and the fifth member isn't.
    team.Team.MemberList[1].CleanUp();
    Tell(team);
    bridge.OnServerError(Joined, "");
    EXPECT_EQ(Events(), "84(0,0,0) 84(2,0,11) 84(2,2,13) 84(2,3,14)");
}

TEST_F(StagesTest, TakesTheQuestThatAnNpcTalksAbout) {
    tables.Add("Monster", "INT INT\nID NPCFuncGroupID\n30 -\n31 -");
    // Quests 1 to 3 all start at NPC 30, but closing the talk accepts just quest 2, the 0200 in
    // the message. Quest 4 at NPC 31 has type 0 and sends nothing.
    tables.Add("Quest", R"(
        INT INT      INT         INT  INT
        ID  DesignID AcceptNpcID Type AcceptPreEvent
        1   1        30          1    100
        2   2        30          6    101
        3   3        30          5    102
        4   4        31          0    103)");
    EnterWorld();
    auto* npcs = Server().GetLogicBox().GetLogic<NPCLogic>();
    npcs->Gossip(5, -1, INVALID_ID, 30);
    Beat();
    EXPECT_EQ(Sent(), "") << "the talk goes on";
    Man::Chat()->CloseChatPanel();
    EXPECT_EQ(Sent(), "678:FFFFFFFF0200") << "the last talk takes the place of the one before";
    npcs->Gossip(5, -1, INVALID_ID, 31);
    Man::Chat()->CloseChatPanel();
    EXPECT_EQ(Sent(), "") << "a main quest begins with its mission";
}

TEST_F(StagesTest, ShowsANewCharacterBeforeItPlays) {
    // Role 2 with branch 1 leads to model 7, and that id finds the role's base data; role 3 below
    // has no row and leaves no current role.
    tables.Add("Player", "INT INT INT INT\nID Role Branch Model\n1 2 1 7");
    AddToTable<RoleBaseConfig>(R"({"dataList": [{"mStaticID": 7, "mRoleType": 5}]})");
    PDCreateCharResult made;
    made.Result = 0;
    made.NewChar.CharGUID = 77;
    made.NewChar.Role = 2;
    made.NewChar.Branch = 1;
    bridge.OnCharCreate(made);
    EXPECT_TRUE(Events().ends_with("111(true,77)"));
    const auto* player = Man::Roles()->Current();
    ASSERT_TRUE(player);
    EXPECT_EQ(player->GUID(), 77u);
    EXPECT_EQ(player->JopType(), 2);
    EXPECT_NE(Man::Roles()->m_TempClientMainPlayer.GetCharGUID(), 77u);

    made.NewChar.CharGUID = 78;
    made.NewChar.Role = 3; // no table knows it
    bridge.OnCharCreate(made);
    EXPECT_FALSE(Man::Roles()->Current());
}

TEST_F(StagesTest, DressesOtherPlayersAnew) {
    struct Dressed : Character {
        void UpdateModelList() override { ++times; }
        int times = 0;
    };
    EnterWorld();
    // Makes 105 known to the game logic; its shown character is then removed so the test's own can
    // take the id.
    Tell(NewPlayer(2, 105));
    CharacterManager::Instance().DestroyChar(105, false);
    Dressed other, monster, gone;
    auto& characters = Engine::Characters::CsCharacterManager::Instance();
    characters.CreateChar(105, 7, &other, true, false);
    characters.CreateChar(106, 7, &gone, true, false);
    characters.CreateChar(107, 7, &monster, true, false);
    // 106 is near but unknown to the server, and 107 exists but isn't listed as near, so 105 alone
    // is dressed.
    for (const std::uint32_t id : {105, 106}) CharacterManager::Instance().AddNearPlayer(id);
    stages.GetStageWorld()->RefeshOthersModel();
    EXPECT_EQ(other.times, 1);
    EXPECT_EQ(monster.times, 0);
    EXPECT_EQ(gone.times, 0) << "the server doesn't know it";
}

TEST_F(StagesTest, TakesCharactersOutOfThePanelsWhenTheMapCloses) {
    AddUiTemplates();
    AppFacade::Instance().AddManager<CameraManager>(ManagerConst::Camera);
    AppFacade::Instance().AddManager<PanelManager>(ManagerConst::Panel);
    PanelManager& panels = *PanelManager::Current();
    EnterWorld();
    engine::Node* screen = engine::Node::Create("screen");
    const std::uint32_t first = panels.Characters().LinkUIRole(7, UICharacters::NoID, screen),
                        second = panels.Characters().LinkUIRole(7, UICharacters::NoID, screen);
    const base::Ref<Character> one = panels.Characters().FindUIRole(first),
                               other = panels.Characters().FindUIRole(second);
    ASSERT_TRUE(one && other);
    EXPECT_FALSE(CharacterManager::Instance().FindChar(first)) << "it isn't one of the world";
    EXPECT_EQ(screen->ChildCount(), 2);
    panels.Characters().DelUIRole(first);
    panels.Characters().DelUIRole(first);
    EXPECT_FALSE(one);
    EXPECT_TRUE(other);
    stages.GetStageWorld()->CloseMap(true);
    EXPECT_FALSE(other);
    EXPECT_FALSE(panels.Characters().FindUIRole(second));
    // The node's children may go in a later frame than the characters, hence the two beats.
    Beat(2);
    EXPECT_EQ(screen->ChildCount(), 0);
}
