/*
 * Begins and ends random acts of the player, the scripts and the server in overlapping chains, and
 * then checks that nothing of them holds the player back. Begin starts a fresh game in the meadow
 * and gives the scripts their short names, on which the script texts in Acts and Troubles rely. A
 * chain ends the acts still open, waits for the rest to run out and asks Troubles, which tries
 * standing, striking, travelling and steering in turn and returns what failed as lines. Two
 * further tests follow a leader through stories and dungeons, where following is interrupted and
 * has to come back.
 */
#include "base/Text.h"
#include "client/SampleTest.h"
#include "common/framework/EventManager.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/MainPlayerCommand.h"
#include "presentation/stages/WorldAccess.h"

namespace {

using sample::Station;

/// Whatever the player and the scripts ask for in the middle of something else: once it is over he stands where the
/// server has him, and fights, travels and steers as ever.
class MovesTest : public SampleTest {
public:
    /// Without an end it ends by itself.
    struct Act {
        const char* name;
        void (*begin)(MovesTest& test);
        void (*end)(MovesTest& test) = nullptr;
    };
    using T = MovesTest;
    static const Act Acts[];

protected:
    MovesTest() : SampleTest(Station::Character) {}

    void Begin() {
        Restart();
        Server().isStill = true;
        world.Player().Habits().fights = false;
        BeginAnew(sample::Meadow);
        Arrive(sample::Meadow);
        ASSERT_TRUE(StepUntil([] { return sample::Hands::See("GuidePanel") != nullptr; }, 60));
        world.Player().Say("@HudPanel/Quest"); // as the guide asks, who would go on to do so
        // Written without local, so that later scripts find them too. Arrived counts its calls, by
        // which Troubles can tell a journey that reports its end twice.
        RunScript(R"(World, Scene = LuaInterfaces.WorldMapInterface, LuaInterfaces.SceneInterface
                     Base, Skill = LuaInterfaces.BaseInterface, LuaInterfaces.SkillInterface
                     Quest, Team = LuaInterfaces.QuestInterface, LuaInterfaces.TeamInterface
                     arrivals = 0
                     function Arrived() arrivals = arrivals + 1 end)");
        Play(8);
    }
    static const Client::CharacterMainPlayer& Self() { return base::Deref(Client::MainCharacter()); }
    static bool IsAt(base::Vec3 place) { return (Self().GetPosition(true) - place).Length() < 1; }

    void Steer() const {
        const auto screen = engine::Screen::Get();
        // The touch starts on the stick and moves 60 to the right one step later, so the game sees
        // a press before the drag. The finger stays down until ReleaseStick lifts the same one.
        const base::Vec2 stick(screen.width * 0.18f, screen.height * 0.3f);
        engine::Input::Get().TouchDown(Finger, stick);
        Step();
        engine::Input::Get().TouchMove(Finger, stick + base::Vec2(60, 0));
    }
    static void ReleaseStick() { engine::Input::Get().TouchUp(Finger, {}); }
    void GoTo(sample::Map map, int line = 1) {
        Server().SendAllTo(map, line);
        Arrive(map);
    }
    static void Follow() {
        constexpr std::uint32_t Elder = 1;
        ClientLogic::PDTeamInfoSC team;
        std::tie(team.Team.TeamID, team.Team.TeamType, team.Team.LeaderPos) = std::tuple(7, 0, 0);
        ClientLogic::MemberInfo leader;
        std::tie(leader.MemberID, leader.ObjID, leader.SceneID) = std::tuple(4711, Elder, sample::Meadow);
        leader.RealInfo.Pos = {24.5f, 7.5f};
        team.Team.MemberList.Add(leader);
        // The client has to know the team before the script runs, since the script asks it for the
        // leader's GUID.
        Hear(team);
        RunScript("Team.Follow(Team.GetOwnerTeamLeaderGUID(0))");
    }
    /// The server lets him pass, and thinks better of it.
    static void PassDoor(bool begins) {
        ClientLogic::PDPlayerToClientSC notice;
        std::tie(notice.Type, notice.PropID, notice.Val, notice.Val2) = std::tuple(begins ? 11 : 15, 0, 1, 500);
        Hear(notice);
    }

    std::vector<std::string> Troubles() {
        std::vector<std::string> lines;
        // Collects lines instead of failing at once, so one chain shows all its troubles together.
        const auto expect = [&](bool isSo, const std::string& line) {
            if (!isSo) lines.push_back(line + " at " + Self().GetPosition(true).ToString());
        };
        expect(Self().IsArrived() && Self().GetActionType() == Client::ACTION_IDLE, "he doesn't stand still");
        expect((Self().BoundAvatar()->GetPosition() - Self().GetPosition(true)).Length() < 0.3f,
               "he is seen elsewhere");
        expect(!Client::Command().IsOpenAutoCombat(), "he fights or follows by himself");
        RunScript("Skill.UseAttack(1)");
        expect(StepUntil([] { return Self().GetActionType() == Client::ACTION_SPELL_CASTING; }, 1), "he can't strike");
        Play(1.5f);
        // The acts may have left counts of their own. A callback left over from one of them would
        // bring the count below to 2.
        RunScript("arrivals = 0 World.FindPath(2, Arrived)");
        Play(12);
        expect(IsAt({33, 0, 18}), "he doesn't arrive");
        RunScript("assert(arrivals == 1, 'he arrived ' .. arrivals .. ' times')");
        Steer();
        Play(1);
        ReleaseStick();
        Play(0.5f);
        // Relies on the journey before, which should have brought him to this very place: a second
        // of steering has to take him at least 1 away from it.
        expect(!IsAt({33, 0, 18}), "he doesn't obey the stick");
        for (const auto& refusal : Server().Refusals())
            if (refusal.find("a door") == std::string::npos) lines.push_back(refusal); // a follower asks from anywhere
        return lines;
    }

private:
    static constexpr int Finger = 3;
};

// A lambda without captures turns into the plain function pointer that Act holds.
#define SCRIPT(text) [](T&) { RunScript(text); }
const MovesTest::Act MovesTest::Acts[] = {
    {"Travels", SCRIPT("World.FindPath(2, Arrived)")},
    {"TravelsToAPoint", SCRIPT("World.FindPath(-1, 10, 20, Arrived)")},
    {"TravelsAnyWay", SCRIPT("World.SetAllPath(1, Arrived)")},
    {"TravelsLater", SCRIPT("World.SetPrePathInfo(2, Arrived)")},
    {"GivesUp", SCRIPT("Scene.RouteMgrCleanUp()")},
    {"Stops", SCRIPT("Base.MainPlayerMoveEnd()")},
    {"Strikes", SCRIPT("Skill.UseAttack(1)")},
    {"Whirls", SCRIPT("Skill.UseSkill(104) Skill.ClearDelayRecordSkillInfo()")},
    {"ChoosesATarget", SCRIPT("Base.RequestMainPlayerLockObj(2) Base.ReselectTarget()")},
    {"FightsThere", SCRIPT("Base.SetAutoCobmatType(2)"), SCRIPT("Base.StopAutoCombat()")},
    {"FightsOnTheWay", SCRIPT("Base.SetAutoCobmatType(3)"), SCRIPT("Base.SetAutoCobmatType(0)")},
    {"Follows", [](T&) { Follow(); }, SCRIPT("Team.Follow(-1)")},
    {"Steers", [](T& t) { t.Steer(); }, [](T&) { ReleaseStick(); }},
    {"PassesADoor", [](T&) { PassDoor(true); }, [](T&) { PassDoor(false); }},
    {"HearsAStory", [](T&) { EventManager::Instance().Send("Story(1)"); }, SCRIPT("Quest.JumpStory()")},
    {"ChangesLine", [](T& t) { t.GoTo(sample::Meadow, 2); }},
    {"GoesAwayAndBack", [](T& t) { t.GoTo(sample::Quarry), t.GoTo(sample::Meadow); }},
};
#undef SCRIPT

/// Other chains each time with --gtest_filter=Moves* --gtest_shuffle --gtest_repeat=100.
TEST_F(MovesTest, AnyChainOfThemLeavesThePlayerFree) {
    // The discard passes over the first numbers, which lie close together for neighbouring seeds:
    // the very first is 48271 for seed 1 and 96542 for seed 2.
    std::minstd_rand chance(static_cast<unsigned>(1 + testing::UnitTest::GetInstance()->random_seed()));
    chance.discard(9);
    for (int chain = 0; chain < 8; ++chain) {
        Begin();
        std::string acts;
        std::vector<const Act*> open;
        for (int link = 0; link < 7; ++link) {
            Play(0.1f * static_cast<float>(chance() % 15));
            // One time in three the oldest open act ends. With nothing open no number is drawn, as
            // the first condition decides alone.
            if (!open.empty() && chance() % 3 == 0) {
                acts += std::string(", ends ") + open.front()->name;
                open.front()->end(*this);
                open.erase(open.begin());
                continue;
            }
            const Act& act = Acts[chance() % std::size(Acts)];
            // An act that is still open isn't begun again; the link passes without an act.
            if (std::ranges::count(open, &act)) continue;
            acts += std::string(", ") + act.name;
            act.begin(*this);
            if (act.end) open.push_back(&act);
        }
        for (const Act* act : open) act->end(*this);
        Play(14);
        // Has to come before the log is read, as its own scripts may leave errors there, such as a
        // wrong count of arrivals.
        EXPECT_EQ(Troubles(), std::vector<std::string>()) << acts;
        EXPECT_EQ(log.Texts(base::LogType::Error), std::vector<std::string>()) << acts;
        EXPECT_EQ(log.Texts(base::LogType::Exception), std::vector<std::string>()) << acts;
    }
}

TEST_F(MovesTest, AStoryThatEndsWithItsMapLeavesAFollowerFollowing) {
    Begin();
    Follow();
    Play(1);
    EventManager::Instance().Send("Story(1)");
    Play(0.3f);
    // The story has to have taken over from the follower by now, or the change of map below
    // wouldn't test his return to following.
    ASSERT_FALSE(Client::Command().IsOpenFollow());
    GoTo(sample::Quarry);
    EXPECT_TRUE(Client::Command().IsOpenFollow());
    GoTo(sample::Crypt); // which begins with a story
    ASSERT_FALSE(Client::Command().IsOpenFollow());
    GoTo(sample::Quarry);
    EXPECT_TRUE(Client::Command().IsOpenFollow());
}

TEST_F(MovesTest, AFollowerFightsInDungeonsFromHisArrivalAndAfterEachStory) {
    for (const sample::Map dungeon : {sample::Ridge, sample::Crypt}) {
        Begin();
        Follow();
        // Begin has switched off the player's own fighting, so a new result comes from the fight
        // of the follower. The results are counted because earlier ones may be in the list.
        const std::size_t fights = Server().CryptResults().size();
        Server().SendAllTo(dungeon);
        ASSERT_TRUE(StepUntil([&] { return Server().CryptResults().size() > fights; }, 150));
        EXPECT_EQ(Server().CryptResults().back(), sample::Realm::Won);
        Arrive(sample::Meadow);
        EXPECT_TRUE(Client::Command().IsOpenFollow());
    }
}

} // namespace
