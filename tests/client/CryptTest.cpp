/*
 * Plays visits to the crypt from the story through the fight to the quest that is handed in at
 * home, and checks the results that the sample server has recorded. Most tests wait for a line
 * that marks a moment of the visit, disturb it there and then let the player go on until he is
 * home. Comparing the whole list of results, and not just the last, shows that a visit that was
 * broken off left none behind. Lines that were told are kept until a test clears them, so they are
 * cleared before a disturbance whose consequences are to be found. After each test the log must be
 * without errors and the server without refusals.
 */
#include "base/Random.h"
#include "base/Text.h"
#include "client/SampleTest.h"
#include "common/framework/Man.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "logic/notices/GraphicInterface.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/input/InputManager.h"
#include "world/magic/MagicObjectManager.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"
#include "world/story/ChatManager.h"
#include "world/story/StoryManager.h"

#include <random>

namespace {

using sample::Realm;
using sample::Station;
using Lines = std::vector<std::string>;
using Results = std::vector<Realm::Result>;

/// The player begins in the map that the client runs itself.
class CryptTest : public SampleTest {
protected:
    explicit CryptTest(bool startsThere = true) : SampleTest(Station::Home, startsThere) {}
    void TearDown() override {
        EXPECT_EQ(log.Texts(base::LogType::Error), Lines());
        EXPECT_EQ(log.Texts(base::LogType::Exception), Lines());
        if (!isMonkeyHere) EXPECT_EQ(Server().Refusals(), Lines());
    }

    bool isMonkeyHere = false; // then the server may refuse some of it
};

class CryptRateTest : public CryptTest, public testing::WithParamInterface<int> {};

// The parameter is the number of frames per second: 30 makes each step a thirtieth of a second. It
// is set before the first wait, so the whole visit runs at this rate.
TEST_P(CryptRateTest, IsWon) {
    frameLength = 1 / static_cast<float>(GetParam());
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
    EXPECT_FALSE(log.Contains("no find skill")) << "burns come from none";
    // The order of the skills depends on the fight, so they are looked for in the whole text. The
    // lines below follow the course of the visit and are asked for one after the other.
    for (const char* skill : {"Searing blow", "Ring of embers", "Lunge", "Grave chill", "Funeral pyre"})
        EXPECT_NE(base::Join(told, "\n").find(skill), std::string::npos) << skill;
    for (const char* line :
         {"A story is told", "Something rattles", "taken, 1 done", "Lay the warden to rest", "2 x archer",
          "No foe is left", "1 x warden", "The warden: Who wakes me?", "x skeleton, 1 x warden", "quick-time event",
          "staggers", "finishes it off", "Victory", "warden\": ready to hand in", "warden\": handed in"})
        ASSERT_TRUE(Tells(line));
}

INSTANTIATE_TEST_SUITE_P(FramesPerSecond, CryptRateTest, testing::Values(15, 30, 60));

// Starts outside the crypt, so the way there is part of the test.
struct WholeRoadTest : CryptTest {
    WholeRoadTest() : CryptTest(false) {}
};

TEST_F(WholeRoadTest, LeadsThroughTheTownIntoTheCryptAndBack) {
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, ASkillHoldsItsCasterUntilItsBlowIsDone) {
    ASSERT_TRUE(Tells("uses \"Searing blow\""));
    Play(0.4f); // the player presses the next button meanwhile
    EXPECT_EQ(base::Join(told, "\n").find("Ring of embers"), std::string::npos);
}

TEST_F(CryptTest, LinesOfTheTerminalComeAtOnceBesideTheFight) {
    ASSERT_TRUE(Tells("uses \"Searing blow\""));
    // Moved far to the side, the chat still exists but can't be tapped. So the last two of the
    // lines below fail for different reasons: one names a node that isn't there, the other a node
    // beyond the edge.
    base::Deref(sample::Hands::See("HudPanel/Chat")).SetLocalPosition({5000, 0, 0});
    for (const char* line :
         {"!!createrole 13 2", "who's there?", "@HudPanel/Settings", "@HudPanel/Nothing", "@HudPanel/Chat"})
        world.Player().Say(line);
    Play(0.5f);
    // The command for two more wardens and the chat line have to take effect within half a second,
    // while the fight goes on.
    ASSERT_TRUE(Tells("2 x warden") && Tells(": who's there?"));
    EXPECT_TRUE(sample::Hands::See("SettingsPanel"));
    Play(8);
    EXPECT_EQ(log.Texts(base::LogType::Error),
              (Lines{"there is no HudPanel/Nothing on the screen", "HudPanel/Chat lies off the screen"}));
    // The two errors were expected; left in the log, they would fail the test when it ends.
    log.Clear();
    ASSERT_TRUE(Reaches(Station::Home));
}

TEST_F(CryptTest, NothingIsToldBehindTheLoadingScreenWhichStaysLongerThanTheLoad) {
    const auto isLoading = [] { return sample::Hands::See("LoadingPanel") != nullptr; };
    const auto isFirstShot = [] { return CamerasManager::Current()->GetRigPosition() == base::Vec3(10, 2, 36); };
    ASSERT_TRUE(StepUntil(&StoryManager::IsTelling, 60));
    Play(1.1f);
    EXPECT_TRUE(isLoading());
    EXPECT_FALSE(StoryManager::IsTelling()) << "the list of characters waits for nothing";
    // The first round lets the story run and the second skips it while the loading screen is still
    // up.
    for (const bool isSkipped : {false, true}) {
        ASSERT_TRUE(Tells("Entering map 3") && StepUntil(&StoryManager::IsTelling, 60));
        RunScript("On(Event.UI_EVENT_STORY_DIALOG_OPEN, function() Say('a line') end)");
        // Asks for a line of the story behind the loading screen, where it must be held back until
        // the screen has gone.
        Man::Chat()->ShowChatStory(4, 0);
        EXPECT_TRUE(isLoading());
        EXPECT_FALSE(Man::Input()->IsInputEnabled()) << "the player and his foes stand still already";
        if (isSkipped) {
            Man::Story()->JumpStory();
            EXPECT_FALSE(StoryManager::IsTelling());
            // Leaves the player in the crypt, where the visit goes on to its end below.
            break;
        }
        told.clear();
        // Looks before each step, so the frame in which the screen goes is the first that may show
        // the shot or tell the line.
        for (; isLoading(); Step()) EXPECT_FALSE(isFirstShot() || std::ranges::count(told, "a line"));
        float seen = 0;
        for (; isFirstShot(); Step()) seen += frameLength;
        // The first shot has to last its full second after the screen has gone; time that ran
        // behind the screen would shorten it.
        EXPECT_NEAR(seen, 1, 0.1f);
        EXPECT_EQ(std::ranges::count(told, "a line"), 1);
        // Out to the meadow and back in, so that the second round begins a visit of its own.
        Server().SendAllTo(sample::Meadow);
        ASSERT_TRUE(Tells("Entering map 1"));
        Play(1);
        Server().SendAllTo(sample::Crypt);
    }
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, AStoryTakesTheOtherPanelsOffTheScreen) {
    ASSERT_TRUE(Tells("The stairs end in the dark"));
    EXPECT_EQ(sample::Hands::Obstacle("HudPanel/Bag"), "there is no HudPanel/Bag on the screen");
    ASSERT_TRUE(Tells("Foes: "));
    Play(1);
    EXPECT_EQ(sample::Hands::Obstacle("HudPanel/Bag"), "");
}

TEST_F(CryptTest, IsLostByAPlayerWhoDoesNothing) {
    world.Player().Habits().fights = false;
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Died});
}

TEST_F(CryptTest, IsWonByWhoeverTapsAuto) {
    world.Player().Habits().fights = false;
    ASSERT_TRUE(Tells("Something rattles"));
    // The habit of fighting stays off, so the victory comes from the button and not from the
    // player.
    world.Player().Say("@HudPanel/Auto");
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, IsFollowedByAHudThatNamesTheQuestToHandIn) {
    const auto read = [] {
        const engine::Node* text = sample::Hands::See("HudPanel/QuestText");
        return text ? text->Get<engine::Text>()->GetText() : "";
    };
    ASSERT_TRUE(Tells("ready to hand in") && Tells("Entering map 1"));
    // The line about the map is told before the arrival, and the text is to be read when the
    // player is there.
    Arrive(sample::Meadow);
    EXPECT_TRUE(read().starts_with("Warden 1 / 1")) << read();
    ASSERT_TRUE(Tells("handed in"));
    Play(1);
    EXPECT_EQ(read(), "The elder has a task");
}

TEST_F(CryptTest, IsWonWithTheStorySkipped) {
    world.Player().Habits().skipsStories = true;
    ASSERT_TRUE(Tells("A story is told"));
    Play(1);
    EXPECT_FALSE(Man::Story()->IsRuning());
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

// The input is off for a second while the hero is on his way to the next foes. If the stick stayed
// lost after that, he would stay where he is and the visit couldn't be won.
TEST_F(CryptTest, IsWonAfterTheStickWasTakenFromTheThumb) {
    ASSERT_TRUE(Tells("No foe is left"));
    Play(2);
    Man::Input()->EnableInput(false); // as a level does while its camera flies
    Play(1);
    Man::Input()->EnableInput(true);
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, WhoeverTapsTwiceToSkipAStoryOpensNothingElse) {
    constexpr int Finger = 5;
    ASSERT_TRUE(Tells("The stairs end in the dark"));
    const engine::Node& skip = base::Deref(sample::Hands::See("StoryPanel/Skip"));
    // Corners 0 and 2 lie across from each other, so the point halfway between them is the middle
    // of the button.
    const auto corners = skip.Get<engine::RectTransform>()->WorldCorners();
    const base::Vec3 middle =
        skip.Get<engine::Image>()->GetCanvas()->GetCamera()->WorldToScreen(Lerp(corners[0], corners[2], 0.5f));
    // The place was worked out before the first tap, because the button may be gone after it. The
    // second tap then lands on whatever lies beneath, which must not react.
    for (int tap = 0; tap < 2; ++tap) {
        engine::Input::Get().TouchDown(Finger, {middle.x, middle.y});
        Play(0.1f);
        engine::Input::Get().TouchUp(Finger, {middle.x, middle.y});
        Play(0.1f);
    }
    Play(1);
    EXPECT_FALSE(Man::Story()->IsRuning());
    EXPECT_FALSE(sample::Hands::See("SettingsPanel"));
}

TEST_F(CryptTest, IsWonAfterTheConnectionWasCutAtRandomMoments) {
    // A fixed seed gives the same moments in each run, so a failure can be repeated.
    std::minstd_rand chance(7);
    for (int visit = 0; visit < 4; ++visit) {
        ASSERT_TRUE(Tells("is in the world"));
        Play(std::uniform_real_distribution<float>(0, 25)(chance));
        // Cleared before the cut, so that the next wait needs a new arrival and isn't met by an
        // old line.
        told.clear();
        world.Game()->DropConnections();
    }
    ASSERT_TRUE(Reaches(Station::Home));
    // Four visits were cut off and the last was left in peace: just one result may have reached
    // the server.
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, IsWonAfterTheScriptsHaveBegunAnewAtRandomMoments) {
    std::minstd_rand chance(5);
    for (int visit = 0; visit < 4; ++visit) {
        ASSERT_TRUE(Tells("is in the world"));
        Play(std::uniform_real_distribution<float>(0, 25)(chance));
        told.clear();
        // Here the connection isn't cut by the server; the client begins anew by itself, and that
        // too must leave no result of a broken visit.
        RunScript("LuaInterfaces.SystemInterface.ReStartMgr(true, true)");
    }
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, IsWonWhateverScriptsAskForMeanwhile) {
    ASSERT_TRUE(Tells("Something rattles"));
    for (int round = 0; round < 8; ++round) {
        // The calls ask for places of the town, mounts, skills and targets that may not fit the
        // moment. Whoever is led to a place of the town raises an error, which the check of the
        // log finds after the test. With 2.7 seconds between them, the eight rounds spread over
        // about 21 seconds of the visit.
        RunScript(R"(
            local World, Base = LuaInterfaces.WorldMapInterface, LuaInterfaces.BaseInterface
            local Horse, Skill = LuaInterfaces.HorseInterface, LuaInterfaces.SkillInterface
            local function Arrived() error('that is a place of the town') end
            World.FindPath(2, Arrived) World.FindPath(-1, 8, 8, Arrived) World.FindPath(1, 23, 9, Arrived)
            World.SetAllPath(6, Arrived) Base.WorldFindPath(1) Base.MainPlayerMoveEnd()
            Horse.InstallHorse(1) Horse.UninstallHorse(1) Horse.VehicleRide_Request(3) Horse.VehicleLeave_Request()
            for slot = 7, 0, -1 do Skill.UseAttack(slot) end
            Skill.UseSkill(103) Skill.UseTempSkill() Skill.ClearDelayRecordSkillInfo() Skill.ChangeWeapon()
            Base.ReselectTarget() Base.RequestMainPlayerLockObj(2) Base.SetAutoCombatByArea() Base.StopAutoCombat())");
        Play(2.7f);
    }
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, IsWonAfterItWasLeftAtRandomMoments) {
    std::minstd_rand chance(3);
    for (int visit = 0; visit < 6; ++visit) {
        ASSERT_TRUE(Reaches(Station::Crypt));
        // Up to 45 seconds can reach from the story far into the fight, so each departure may meet
        // something else that has to be cleared away.
        Play(std::uniform_real_distribution<float>(0, 45)(chance));
        Server().SendAllTo(sample::Meadow);
        ASSERT_TRUE(Reaches(Station::Home));
        // The hero alone is left; foes of the crypt would still be among the roles.
        EXPECT_EQ(Man::Roles()->Roles().size(), 1u);
        EXPECT_EQ(Man::Magic()->Count(), 0);
        EXPECT_FALSE(Man::Story()->IsRuning());
        Play(2);
        // A visit may be left while time runs slower, and two seconds later it has to run at its
        // usual pace.
        EXPECT_EQ(engine::Time::Scale(), 1);
        Server().SendAllTo(sample::Crypt);
    }
    // Some visits may have ended before they were left, so the results are counted from here. The
    // last visit has to add exactly one.
    const std::size_t before = Server().CryptResults().size();
    ASSERT_TRUE(Reaches(Station::Crypt) && Reaches(Station::Home));
    ASSERT_EQ(Server().CryptResults().size(), before + 1);
    EXPECT_EQ(Server().CryptResults().back(), Realm::Won);
}

TEST_F(CryptTest, EachVisitIsToldFromItsBeginning) {
    // One moment lies in the story and the other in the fight, so each way out is tried from both.
    for (const char* moment : {"A story is told", "x archer"}) {
        for (const char* wayBack : {"LogOut()", "Return(1)", ""}) {
            ASSERT_TRUE(Tells(moment));
            told.clear();
            if (*wayBack) {
                // Where there is a script it leads out by itself and the player comes back as he
                // would otherwise; without one, the server sends him out and in again.
                RunScript(wayBack);
            } else {
                Server().SendAllTo(sample::Meadow);
                ASSERT_TRUE(Tells("Entering map 1"));
                Play(1);
                Server().SendAllTo(sample::Crypt);
            }
            ASSERT_TRUE(
                StepUntil([&] { return base::Join(told, "\n").find("Something rattles") != std::string::npos; }, 60));
            EXPECT_NE(base::Join(told, "\n").find("A story is told"), std::string::npos) << moment << wayBack;
            // If foes of the broken visit had carried over, their end could be told before the new
            // fight has begun.
            EXPECT_EQ(base::Join(told, "\n").find("No foe is left"), std::string::npos) << moment << wayBack;
        }
    }
}

TEST_F(CryptTest, ThePlayerIsSeenInWhatTheServerSaysThatHeWears) {
    using namespace ClientLogic;
    ASSERT_TRUE(Tells("Something rattles"));
    const auto model = [] { return Man::Roles()->Current()->GetTrans()->Name(); };
    EXPECT_EQ(model(), "HeroInCoat");
    LogicClient& client = LogicClient::GetSingleton();
    PDPlayerModelInfo before, now;
    // Both are copies, so the change below touches neither the player's own data nor the state
    // from before, with which the new one is compared.
    for (PDPlayerModelInfo* info : {&before, &now}) info->CopyFrom(client.GetMainPlayer().GetModelInfo());
    now.ModelList.Model[PLAYER_EQUIP_FASHION_BODY] = {};
    // The new looks are stored before the screens are told, so that whoever asks the player in
    // answer finds them already.
    client.GetMainPlayer().SetModelInfo(now);
    client.GetGraphicInterface().OnUpdatePlayerModel(client.GetMainPlayer(), before);
    Play(1);
    EXPECT_EQ(model(), "Hero");
}

TEST_F(CryptTest, ScreensHearOfEachNewValueButOnlyAnotherMaximumOfHealthFillsItAndNeverThatOfTheDead) {
    using namespace ClientLogic;
    ASSERT_TRUE(Tells("Something rattles"));
    RunScript("On(Event.UI_EVENT_PLAYER_UPDATE, function() Say('a new value') end)");
    MainPlayer& role = base::Deref(Man::Roles()->Current());
    LogicClient& client = LogicClient::GetSingleton();
    PDPlayerDetail& detail = client.GetMainPlayer().GetPlayerDetail();
    // Raises one value by 10, announces it together with a copy of the details from before, and
    // gives the share of health that the hero has afterwards. The exact comparison also fails if a
    // change is announced twice.
    const auto change = [&](int& value) {
        const PDPlayerDetail before = detail;
        value += 10;
        told.clear();
        client.GetGraphicInterface().OnUpdatePlayerDetail(detail, before, false);
        EXPECT_EQ(told, Lines{"a new value"});
        return role.HP() / role.Attribute().GetMaxHP();
    };
    int& maximum = detail.Detail.BaseProp[PropertyType::MAX_HP];
    change(maximum);
    role.Attribute().SetHP(10);
    // Another amount of currency must leave the low health alone; the maximum that is raised next
    // fills it.
    EXPECT_LT(change(detail.Detail.CurrencyBox.Amount[2]), 1);
    EXPECT_EQ(change(maximum), 1);
    role.Attribute().SetHP(0);
    role.Die();
    // The same change that filled the health of the living hero leaves that of the dead one at 0.
    EXPECT_EQ(change(maximum), 0);
}

TEST_F(CryptTest, BeginsAnewInAnotherLine) {
    ASSERT_TRUE(Tells("Something rattles"));
    // The map stays the same and only the line differs, yet the story and the fight have to begin
    // from the start. The broken visit leaves no result.
    Server().SendAllTo(sample::Crypt, 2);
    ASSERT_TRUE(Tells("Something rattles"));
    ASSERT_TRUE(Reaches(Station::Home));
    EXPECT_EQ(Server().CryptResults(), Results{Realm::Won});
}

TEST_F(CryptTest, TheSameSeedGivesTheSameFight) {
    // So that it makes no difference at which time a visit begins.
    engine::Time::SetFixedDelta(frameLength = 1 / 32.0f);
    // Frame by frame, where everybody stands and how he is.
    const auto fight = [&](std::uint64_t seed) {
        Server().SendAllTo(sample::Crypt);
        told.clear();
        EXPECT_TRUE(Tells("Something rattles"));
        // The seed is set at the same point of each visit, after the load, so random numbers that
        // were drawn before don't count.
        base::Random::Seed(seed);
        // At 32 frames per second these are 25 seconds of the fight.
        std::vector<std::vector<float>> frames(800); // short enough that the next one finds its panels still loaded
        for (std::vector<float>& frame : frames) {
            for (const auto& role : Man::Roles()->Roles())
                frame.insert(frame.end(), {role->Position().x, role->Position().z, static_cast<float>(role->HP())});
            Step();
        }
        return frames;
    };
    fight(0); // comes in from the login, and loads what the later ones find
    // Before the clock reaches 128 s: from there on it rounds more coarsely.
    const auto first = fight(1), again = fight(1);
    // Another seed has to give another fight; otherwise the comparison below would prove nothing.
    EXPECT_FALSE(fight(2) == first);
    // Both lists have 800 frames, so neither ends before the other. The first pair that differs
    // names the frame in which the fights part, which says more than that the lists are unequal.
    const auto [found, wanted] = std::ranges::mismatch(again, first);
    if (wanted == first.end()) return;
    EXPECT_EQ(*found, *wanted) << "in frame " << wanted - first.begin();
}

TEST_F(CryptTest, BearsAMonkey) {
    // Set before the play begins, so that the end of the test lets the server's refusals pass;
    // errors in the log still fail it.
    isMonkeyHere = true;
    ASSERT_TRUE(Reaches(Station::Crypt));
    LetMonkeyPlay(600);
}

} // namespace
