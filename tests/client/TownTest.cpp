/*
 * Plays the sample game against a sample server in the same program and reads what the player
 * tells about it. A test mostly lets him reach a station, disturbs him there by a cut connection,
 * a script, a typed line or a tap, and then expects him to go on. Step() moves the game by a
 * frame, and Tells() uses up the line it finds in told, so the order of expected lines matters.
 * TownTest leaves the acting to the player, while HuntTest takes over at FightBySkill with hands
 * of its own.
 */
#include "base/Text.h"
#include "client/SampleTest.h"
#include "common/framework/Man.h"
#include "engine/canvas/Widgets.h"
#include "engine/render/Camera.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/support/GameError.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "render/camera/CamerasManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/ServerConfig.h"
#include "sample/servers/RealmState.h"
#include "support/game/LocalWebServer.h"
#include "ui/panels/PanelManager.h"
#include "update/ResUpdateManager.h"
#include "update/UpdatePanel.h"
#include "update/patch/UpdateFiles.h"
#include "world/scene/SceneTriggers.h"

namespace {

using sample::Station;

/// The player goes the whole road through the server's maps.
class TownTest : public SampleTest {
protected:
    TownTest() : SampleTest(Station::Quarry) {}

    /// Within five minutes of the game.
    bool Reaches(Station station) {
        // Thirty frames make a second, so 300 * 30 = 9000 frames are the five minutes. Stations
        // are compared by their order: whoever is already past the wanted one has reached it, and
        // no frame is run.
        for (int frame = 0; frame < 300 * 30 && world.Player().At() < station; ++frame) Step();
        if (world.Player().At() >= station) return true;
        ADD_FAILURE() << "stuck at station " << static_cast<int>(world.Player().At()) << ":\n"
                      << base::Join(told, "\n") << "\n"
                      << base::Join(log.Texts(base::LogType::Error), "\n")
                      << base::Join(log.Texts(base::LogType::Exception), "\n");
        return false;
    }
    void ExpectNoErrors() {
        EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>());
        EXPECT_EQ(log.Texts(base::LogType::Exception), std::vector<std::string>());
    }
    // For tests in which the server should have had nothing to refuse either; where a refusal is
    // normal, ExpectNoErrors() is enough.
    void ExpectNoTrouble() {
        ExpectNoErrors();
        EXPECT_EQ(world.Game()->World().Refusals(), std::vector<std::string>());
    }
};

// A line that was found is used up: "boar falls" stands here twice and needs two boars, and
// "taken, 1 done" has to come between them.
TEST_F(TownTest, IsPlayedFromThePatchToTheDoor) {
    ASSERT_TRUE(Reaches(Station::Quarry));
    for (const char* line : {"Characters: made",
                             "Entering map 1",
                             "In the bag: 3 x Bread",
                             "The guide points at the button Quest",
                             "by the joystick",
                             "by auto-route",
                             "taken, 0 done",
                             "(head plates: 1, hit numbers: 1",
                             "boar falls",
                             "taken, 1 done",
                             "fights by auto-combat",
                             "sounds: 3)",
                             "boar falls",
                             "ready to hand in",
                             "handed in",
                             "Iron sword",
                             "Worn: Iron sword",
                             "The boars are gone!",
                             "The music is set to 30 %",
                             "Entering map 2"})
        ASSERT_TRUE(Tells(line));
    for (int frame = 0; frame < 3000 && !sample::Hands::See("HudPanel/Bag"); ++frame) Step();
    EXPECT_EQ(world.Game()->PlayersInScene(), 1);
    ExpectNoTrouble();
}

TEST_F(TownTest, IsPlayedWithAServerThatTakesItsTime) {
    world.Game()->SetDelay(50, 500);
    ASSERT_TRUE(Reaches(Station::Quarry));
    EXPECT_TRUE(Tells("Entering map 2"));
    ExpectNoErrors(); // it may refuse a skill that is pressed again before its cool-down is told
}

class TownCutTest : public TownTest, public testing::WithParamInterface<int> {};

TEST_P(TownCutTest, IsFinishedAfterTheConnectionWasCut) {
    ASSERT_TRUE(Reaches(static_cast<Station>(GetParam())));
    for (int frame = 0; frame < 8; ++frame) Step(); // in the middle of it
    world.Game()->DropConnections();
    // Without this, a cut that the client did not notice would pass, since the player would simply
    // play on to the Quarry.
    ASSERT_TRUE(Tells("The connection to the game server has ended"));
    ASSERT_TRUE(Reaches(Station::Quarry));
    ExpectNoTrouble();
}

// Range() leaves out its end: the cuts go from Character up to the station before Quarry, which is
// the goal itself.
INSTANTIATE_TEST_SUITE_P(AtEachStation, TownCutTest,
                         testing::Range(static_cast<int>(Station::Character), static_cast<int>(Station::Quarry)));

TEST_F(TownTest, ComesBackOnceWhenAScriptAsksForIt) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    RunScript("Return(1)"); // the connection still stands
    ASSERT_TRUE(Tells("World: coming back"));
    // Tells() has used up the first report. A second one would turn up in told within these five
    // seconds, and the count of players would show a hero left over from before.
    for (int frame = 0; frame < 5 * 30; ++frame) Step();
    EXPECT_EQ(std::ranges::count(told, "World: coming back"), 0) << testing::PrintToString(told);
    EXPECT_EQ(world.Game()->PlayersInScene(), 1);
}

TEST_F(TownTest, WhoeverChangesHisClothesInAnAreaHasNotLeftIt) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    const auto player = Client::CharacterManager::Instance().GetMainPlayer();
    auto& gate = *engine::Node::Create("gate")->Add<ScriptTrigger>();
    gate.checkType = TriggerCheckType::TriggerEnter;
    gate.CheckBoxCollider();
    gate.GetNode()->SetPosition(player->GetPosition(true));
    for (const int model : {1021, 1001, 1021}) { // the hero in a coat, and without it
        player->GetAvatar()->ChangeBodyByPrefabID(model);
        for (int frame = 0; frame < 30; ++frame) {
            // He is stopped before each frame, or his quest could lead him out of the box within
            // this second and the count would mean nothing.
            player->MoveLogic().MoveEnd();
            Step();
        }
        // Still one entry after the second and third body: had the exchange counted as leaving,
        // the new body would have entered again.
        EXPECT_EQ(gate.nNowSpawn, 1) << player->GetAvatar()->GetTrans()->Name();
    }
}

TEST_F(TownTest, StopsWhenThePlayerFetchesTheRestOfTheGame) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    // The rest of a small package, which the server offers.
    LocalWebServer server;
    server.Set("/", "false|0|" + server.Address("/") + "|||32|1");
    ServerConfig::StartDownLoadResUpdate(server.Address("/"), {}, true);
    for (int frame = 0; frame < 3000 && !ResUpdateManager::IsTailUpdateOpen(); ++frame) Step();
    GameConfig::packMod = PACK_MOD::FIRST_PACK;
    base::WriteFile(AssetsPath::PrivatePath(AssetsPath::FIRST_PACK_LIST), "ConfigRes/UIRes.dat\n");
    UpdatePanel& panel = base::Deref(PanelManager::Current()->UpdateTips());
    panel.SetClickType(ClickType::Type2);
    const auto player = Client::CharacterManager::Instance().GetMainPlayer();
    for (int frame = 0; frame < 300 && player->IsArrived(); ++frame) { // he has been playing on, and may be busy
        player->MoveLogic().MoveTo({12, 0, 8});
        Step();
    }
    // He must be walking at the moment of the tap, or the last check would hold without anything
    // having stopped him.
    ASSERT_FALSE(player->IsArrived());
    // No frame runs between the tap and the checks, so the tap itself has to start the update and
    // stop the player.
    panel.GetButton("/UpdatePanel/Panel/Btn/UpdateBtn")->onClick.Invoke();
    ASSERT_TRUE(ResUpdateManager::Instance().IsTailUpdateRunning());
    EXPECT_TRUE(player->IsArrived()) << "or he would walk on afterwards, while the server has him stand";
}

TEST_F(TownTest, BearsAMonkey) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    LetMonkeyPlay(600);
    // The server refuses some of it, such as a talk with an elder who is far away.
    ExpectNoErrors();
}

TEST_F(TownTest, WhoeverIsLedAwayFromHisFoesComesBackToThem) {
    ASSERT_TRUE(Reaches(Station::FightByItself));
    // The server moves him without his asking. The conditions joined by && are awaited one after
    // the other: he is in map 2, comes back to map 1, and is then looked for at HandIn.
    Server().SendAllTo(sample::Quarry);
    ASSERT_TRUE(Tells("Entering map 2") && Tells("Entering map 1") && Reaches(Station::HandIn));
    ExpectNoTrouble();
}

class HuntTest : public SampleTest {
protected:
    HuntTest() : SampleTest(Station::FightBySkill) {}

    void LiftFinger() {
        while (hands.IsBusy()) {
            hands.Step();
            Step();
        }
    }
    void Tap(const char* button) {
        // Tries once a frame until the button can be tapped, so a screen may still be opening. A
        // frame also runs after the successful try, before the finger is lifted. There is no
        // limit, so the button has to appear at some time.
        for (bool isTapped = false; !isTapped; Step()) isTapped = hands.Tap(button);
        LiftFinger();
    }
    static base::Ref<Client::CharacterMainPlayer> Hero() {
        return Client::CharacterManager::Instance().GetMainPlayer();
    }

    sample::Hands hands;
};

TEST_F(HuntTest, WhoTapsAWayWhileHeFightsByHimselfGoesThereAndLooksWhereHeRuns) {
    ASSERT_TRUE(Reaches(Station::FightBySkill));
    const auto tap = [&](const char* button) {
        Tap(button);
        Play(0.3f);
    };
    const auto place = [] { return Hero()->GetPosition(true); };
    constexpr base::Vec3 Boars{33, 0, 18}; // of the table "Path"
    tap("HudPanel/Auto");
    Play(2);
    tap("HudPanel/Quest");
    Play(10);
    EXPECT_LT((place() - Boars).Length(), 1);
    tap("HudPanel/Auto");
    Play(2);
    tap("HudPanel/Door");
    Play(1);
    // The way of a single frame gives the direction he runs in. He must be on the move here, since
    // a way of zero has none.
    const base::Vec3 before = place();
    Step();
    const base::Vec3 way = place() - before;
    // The height is left out, as only the level direction counts. A product above 0.99 allows
    // about 8 degrees between view and way.
    EXPECT_GT(Dot(Hero()->BoundAvatar()->GetTrans()->Forward(), base::Vec3(way.x, 0, way.z).Normalized()), 0.99f);
    EXPECT_TRUE(Tells("Entering map 2"));
}

TEST_F(HuntTest, WhoTapsAnEnemyStrikesThatOneAlsoWithASlowServer) {
    ASSERT_TRUE(Reaches(Station::FightBySkill));
    RunScript("LuaInterfaces.WorldMapInterface.FindPath(-1, 36.5, 21, function() end)"); // between the two
    Play(8);
    Tap("HudPanel/Attack");
    Play(1);
    RunScript("LuaInterfaces.BaseInterface.RecoverCamera()"); // behind him
    Play(1);
    const auto boar = [&](bool isStruck) -> const sample::Realm::Creature& {
        return *std::ranges::find_if(Server().Creatures(), [&](const auto& creature) {
            return creature.kind == sample::Kind::Boar && (creature.hp < sample::BoarHP) == isStruck;
        });
    };
    // The first attack has marked one boar by its lost health. The IDs are kept now, since later
    // strokes hurt the other one too and health no longer tells them apart.
    const std::uint32_t ahead = boar(true).objId, behind = boar(false).objId;
    const auto tap = [&](std::uint32_t id) {
        const auto& body = *Client::CharacterManager::Instance().FindChar(id)->BoundAvatar()->GetTrans();
        const base::Vec3 point = Man::Cameras()->ManCam()->WorldToScreen(body.Position() + base::Vec3{0, 0.5f, 0});
        hands.TapAt({point.x, point.y});
        LiftFinger();
        return Hero()->CombatLogic().GetCurrentTargetID();
    };
    EXPECT_EQ(tap(behind), behind);
    Play(0.5f);
    EXPECT_EQ(tap(ahead), ahead) << "he stands before it";

    // From here on the answers come late. The attack goes to the boar ahead and the tap on the
    // other follows right after it, so a late answer about the first must not take the target
    // back.
    world.Game()->SetDelay(150, 150);
    Play(0.5f);
    Tap("HudPanel/Attack");
    EXPECT_EQ(tap(behind), behind);
    Tap("HudPanel/Skill3");
    Play(2);
    // The boar ahead has been attacked twice and the other one hit by Skill3, so they end with
    // different numbers. A stroke at the wrong boar would change both.
    for (const auto& creature : Server().Creatures())
        if (creature.kind == sample::Kind::Boar) EXPECT_EQ(creature.hp, creature.objId == ahead ? 60 : 55);
}

TEST_F(TownTest, LinesOfTheTerminalComeBesideWhatThePlayerDoes) {
    // A plain line goes to the chat, one with @ taps the button of that path, and one with !! is a
    // command. Said this early, lines have to be kept until there is a world to use them in.
    for (const char* line : {"anybody there?", "@HudPanel/Bag"}) world.Player().Say(line); // before he is in the world
    ASSERT_TRUE(Tells(": anybody there?"));
    for (int frame = 0; frame < 100 && !sample::Hands::See("BagPanel"); ++frame) Step();
    EXPECT_TRUE(sample::Hands::See("BagPanel"));
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    world.Player().Say("!!getplayernearnum");
    EXPECT_TRUE(Tells("Players nearby: "));
    ClientLogic::LogicClient::GetSingleton().GetGraphicInterface().OnServerError(ClientLogic::ERR_BASE_LEVEL_TOO_LOW,
                                                                                 30, 40);
    EXPECT_TRUE(Tells("open from level 30 on")) << "the console uses that number, too";
}

TEST_F(TownTest, AWayThatIsTypedLeadsThroughDoors) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    world.Game()->SetDelay(500, 500); // he stands at the door for a while, and still has to be shown as led behind it
    world.Player().Say("!!testroute 2 20 3");
    EXPECT_TRUE(Tells("Entering map 2"));
    EXPECT_TRUE(Tells("has walked to (20, 3) by auto-route"));
    EXPECT_TRUE(Reaches(Station::FightBySkill)) << "then he goes on";
}

TEST_F(TownTest, ALineOfTheChatHoldsNobodyUp) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    Play(1); // he is on his way to the elder
    world.Player().Say("Good morning!");
    // The bound is tight, so that a chat line which made him wait or start over would be noticed.
    EXPECT_TRUE(StepUntil([&] { return world.Player().At() == Station::FightBySkill; }, 6));
}

TEST_F(TownTest, WhoeverIsSentToADoorWaitsThereUntilItOpens) {
    ASSERT_TRUE(Reaches(Station::TakeQuest));
    world.Player().Say("@HudPanel/Door");
    Play(3);
    world.Player().Say("I'm on my way!");
    // Counts whole lines in told and uses none of them up, unlike Tells().
    EXPECT_TRUE(StepUntil([&] { return std::ranges::count(told, "Entering map 2") > 0; }, 15));
    EXPECT_TRUE(Reaches(Station::FightBySkill)) << "then he goes on";
}

} // namespace
