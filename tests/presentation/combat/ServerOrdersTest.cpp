/*
 * Feeds orders from the server into a small test world and checks what the bodies in it then do:
 * which stages they play, where they stand, whom they follow and what they ride. The fixture first
 * fills the action and config tables; a test adds its own tables before it calls Enter. From there
 * on Tell and the bridge bring the orders, Step lets frames pass, and the checks read characters,
 * avatars, reported events and sent messages. A character has a place of its own, and so has the
 * avatar that shows it, and many tests check that the two agree again after a disturbance. Sent
 * hands out what has gathered since its last call, so a bare call to it clears the messages of the
 * preparation.
 */
#include "engine/playback/Animator.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/protocol/social/TeamMessages.h"
#include "presentation/avatar/AvatarAnimation.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterAutoCombatLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterSelectLogic.h"
#include "presentation/scene/CsScene.h"
#include "presentation/stages/Scene.h"
#include "support/game/AvatarEvents.h"
#include "support/game/Fight.h"
#include "support/game/TestMedia.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"
#include "world/magic/MagicObjectConfig.h"

using namespace Client;
using namespace ClientLogic;
using base::Vec3;

namespace {

/// What the server has bodies do beside their walks and casts.
class ServerOrdersTest : public testing::Test, protected TestWorld {
protected:
    // These are ids of stages in the action table and must not collide with one another. Short and
    // Long are bases to which a hundred times the kind is added: kind 50 gives 5040 and 5050, kind
    // 120 gives 12040 and 12050.
    enum Stage {
        Burning = 20,
        Shiver = 21,
        Ashes = 22,
        Dash = 30,
        Run = 31,
        Charge = 32,
        Leap = 33,
        Lunge = 34,
        Rise = 35,
        Stride = 36,
        Thrust = 37,
        Griffin = 38,
        Flight = 39,
        Short = 40,
        Long = 50
    };
    static constexpr std::uint32_t Friend = 101;
    static constexpr std::uint16_t OwnMap = 12; // the client runs it itself

    ServerOrdersTest() {
        // Stride and Thrust have two rows each, so that one stage runs two kinds at once. Thrust
        // joins the carrying kind 106, which Lunge has too, with kind 50. Griffin's parameter "2"
        // names the second row of the Horse table below, which matters where a rider owns that
        // same horse.
        actions = {{Burning, 2, "", 0, 2},      {Shiver, 2, "", 0, 1},
                   {Ashes, 2, "", 0, 3},        {Dash, 102, "0", 2, 1},
                   {Run, 103, "4000", 2, 1},    {Charge, 104, "0;0;250;250", 2, 1},
                   {Leap, 115, "0;3000", 2, 1}, {Lunge, 106, "2000", 1, 1},
                   {Rise, 108, "2000", 1, 1},   {Stride, 109, "0;(0,0,2000)", 1, 1},
                   {Stride, 102, "0", 1, 1},    {Thrust, 106, "2000", 1, 1},
                   {Thrust, 50, "", 1, 1},      {Griffin, 118, "2", 1, 2},
                   {Flight, 123, "0", 9, 2}};
        // For these three kinds there is a shorter and a longer stage (0.3 against 0.9), so that a
        // test can start both together and look at the moment when just one of them is over.
        for (const int kind : {50, 120, 121}) {
            actions.push_back({Short + kind * 100, kind, "", 0.3f, 2});
            actions.push_back({Long + kind * 100, kind, "", 0.9f, 3});
        }
        // Both horses share model 8 and differ in their last binding, so a rider's seat differs
        // between them. Row 1 is the horse the tests mount as his own, row 2 the one that the
        // Griffin stage brings.
        Add("Horse", R"(
            INT INT   SET
            ID  Model BindInfo
            1   8     0=7;1=0(0,250,0);2=0(0,90000,0)
            2   8     0=7;1=0(0,250,0);2=0(30000,0,20000))");
        Add("Monster", R"(
            INT STRING INT     BYTE STRING SET
            ID  Name   ModelID Rank Title  ExtConfig
            31  Wolf   8       0    -      [使用载具参数]=0(10,2))");
        // Effect 5 plays stage 20 (Burning), which stops with the effect, and then stage 22
        // (Ashes). Effect 6 plays stage 21 (Shiver) and has -1 for its end, so nothing follows it.
        Add("Effect", R"(
            INT INT     INT      BYTE    INT         SET
            ID  TableID ActionID EndStop EndActionID ClientEffectSet
            5   1       20       1       22          -
            6   2       21       0       -1          BREAK_MOVE=1)");
    }
    // The character must exist and have an avatar, since neither is checked here. A stage counts
    // as playing however many times it runs at once.
    static bool Plays(std::uint32_t id, int stage) {
        return std::ranges::count(RunningStages(*FindChar(id)->BoundAvatar()), stage) > 0;
    }
    /// With the friend at that place of map 10.
    PDTeamInfoSC TeamUpTo(POS place) {
        // The order of the members matters: the player goes in first and the friend second, and
        // the tests reach the friend as MemberList[1]. The message is returned so that a test can
        // alter that entry and tell it again, as the server does when a member moves or leaves.
        PDTeamInfoSC team;
        std::tie(team.Team.TeamID, team.Team.TeamType) = std::tuple(8, 0);
        MemberInfo self, leader;
        self.MemberID = LogicPlayer().GetCharGUID();
        std::tie(leader.MemberID, leader.ObjID, leader.SceneID) = std::tuple(Friend, Friend, 10);
        leader.RealInfo.Pos = place;
        team.Team.MemberList.Add(self);
        team.Team.MemberList.Add(leader);
        Tell(team);
        return team;
    }
    // The height of the place is dropped, for the order carries x and z alone. Most callers leave
    // the type at INVALID_ID; tests of scrolls pass 0xFFFD right after OnSkillTransmission.
    void PutTo(std::uint32_t id, Vec3 place, std::uint16_t type = INVALID_ID) {
        PDGotoPos order;
        std::tie(order.ObjID, order.GotoType) = std::tuple(id, type);
        order.Pos = {place.x, place.z};
        Tell(order);
    }
};

} // namespace

TEST_F(ServerOrdersTest, EffectsShowOnTheirBodyFromTheirBeginningToTheirEnd) {
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    // The bridge is given the list before and the list after, so successive calls must join up:
    // what was "now" in one call is "before" in the next. From {5, 6} to {6}, for example, effect
    // 5 has ended and effect 6 goes on.
    const auto change = [&](std::initializer_list<std::uint16_t> before, std::initializer_list<std::uint16_t> now) {
        EFFECT_ID_LIST lists[2];
        for (const std::uint16_t id : before) lists[0].Add(id);
        for (const std::uint16_t id : now) lists[1].Add(id);
        bridge->OnEffectListUpdate(201, lists[0], lists[1], false);
        Step();
    };
    change({}, {5});
    EXPECT_TRUE(Plays(201, Burning));
    change({5}, {5, 6});
    EXPECT_TRUE(Plays(201, Burning) && Plays(201, Shiver));
    EXPECT_EQ(FindChar(201)->GetActionType(), ACTION_PLAY_MOTION) << "it takes the whole body";
    // The end of effect 5 has two sides, and both are checked: Burning stops, and Ashes takes its
    // place.
    change({5, 6}, {6});
    EXPECT_FALSE(Plays(201, Burning));
    EXPECT_TRUE(Plays(201, Ashes));
}

TEST_F(ServerOrdersTest, TheMarkUnderAPlayerShowsHowHeStandsToTheOther) {
    using Select = CharacterSelectLogic;
    constexpr std::uint32_t Rival = 101, Passer = 102;
    constexpr int Marks[]{Select::SELECT_NEUTRAL_ACTION, Select::SELECT_FRIEND_ACTION, Select::SELECT_ENEMY_ACTION};
    // The marks need rows of their own in the action table, since Plays can find a mark only as a
    // running stage. Their large last value of 100 sets them apart from the rows of the fixture,
    // which have 1 to 3.
    for (const int mark : Marks) actions.push_back({mark, 2, "", 0, 100});
    Enter();
    for (const std::uint32_t id : {Rival, Passer}) Tell(PlayerAt(id, {4, 0, 4}));
    Step(4);
    // Returns every mark that shows, not just the first. Comparing the result with a list of one
    // thus also proves that the former mark has gone when a new one comes.
    const auto marksOf = [&](std::uint32_t id) {
        std::vector<int> shown;
        std::ranges::copy_if(Marks, std::back_inserter(shown), [&](int mark) { return Plays(id, mark); });
        return shown;
    };
    const auto change = [&](std::uint32_t id, int relation) {
        PDCampUpdateResult camp;
        std::tie(camp.ObjID, camp.CampRelation) = std::tuple(id, relation);
        // Expecting an empty string means that the change of relation reports no event, neither
        // when the message arrives nor in the four frames after it.
        EXPECT_EQ(Tell(camp) + Step(4), "");
        return marksOf(id);
    };
    Hero().CombatLogic().SetTargetID(Rival);
    EXPECT_NE(Events().find("253(101"), std::string::npos);
    EXPECT_EQ(marksOf(Rival), std::vector<int>{Select::SELECT_NEUTRAL_ACTION}) << "nothing is known of him yet";
    // Choosing the target may have sent messages of its own. They are cleared here so that the
    // check after the loop sees just what the changes of relation have sent.
    Sent();
    // The enemy relation comes twice on purpose: told again, it must leave exactly one enemy mark.
    // The passer gets the same relations and shows nothing, because the mark belongs to the chosen
    // target alone.
    for (const auto& [relation, mark] : {std::pair{CAMP_FRIEND, Select::SELECT_FRIEND_ACTION},
                                         {CAMP_ENEMY, Select::SELECT_ENEMY_ACTION},
                                         {CAMP_ENEMY, Select::SELECT_ENEMY_ACTION}}) {
        EXPECT_EQ(change(Rival, relation), std::vector<int>{mark});
        EXPECT_EQ(change(Passer, relation), std::vector<int>());
    }
    EXPECT_EQ(Sent(), std::vector<int>()) << "he isn't chosen anew";
    // With the target given up, a later change of relation must not bring a mark back.
    Hero().CombatLogic().SetTargetID(INVALID_ID);
    EXPECT_EQ(change(Rival, CAMP_FRIEND), std::vector<int>());
}

TEST_F(ServerOrdersTest, TheDeadFallAsTheServerSaysAndBodiesStandWhereItStopsThem) {
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    // The two numbers of DestPos become x and z, so {9, 7} is the place (9, 0, 7). No frame passes
    // before the check: the stop has to put the body there at once instead of letting it walk.
    PDMoveUpdatePos stop;
    stop.EndFlag = 1;
    stop.ObjID = 201;
    stop.DestPos = {9, 7};
    Tell(stop);
    EXPECT_TRUE(IsNear(FindChar(201)->GetPosition(true), {9, 0, 7}));
    PDDieAction fall;
    // A Dir of 0 comes out as a turn of 90 degrees about the y axis, so the angle can't be handed
    // over as it stands. The fall needs one frame before its stage runs.
    std::tie(fall.ObjID, fall.ActionID, fall.Dir) = std::tuple(201, 1, 0.0f);
    Tell(fall);
    Step();
    EXPECT_TRUE(Plays(201, TestModels::Die));
    EXPECT_NEAR(FindChar(201)->GetEulerAngles().y, 90, 0.1f);
}

TEST_F(ServerOrdersTest, WhoIsTransformedGetsItsOwnBodyBack) {
    Enter();
    Tell(PlayerAt(101, {4, 0, 4}));
    Step(4);
    for (const std::uint32_t id : {PlayerID, 101u}) {
        PDLogicObjBaseInfo info = PlayerAt(id, {4, 0, 4}).BaseInfo;
        // The wolf has to come first, for -1 means "back to his own model" and would show nothing
        // on a body that hasn't changed. The same message serves for the player and for another;
        // event 172 is reported for the player alone.
        for (const int model : {int(TestModels::Wolf), -1}) {
            info.ModelID = model;
            const std::string told = Tell(info) + Step(4);
            EXPECT_EQ(FindChar(id)->GetModelID(), model == -1 ? int(TestModels::Hero) : model);
            EXPECT_EQ(told.find("172(") != std::string::npos, id == PlayerID) << told;
        }
    }
}

TEST_F(ServerOrdersTest, RuneEnergyFliesFromTheDeadToThePlayer) {
    constexpr int Ball = 9101;
    AddTestEffect(*assets, Ball);
    // The three ids get the same script, so that the test doesn't depend on which of them a ball
    // uses.
    for (const int size : {6200, 6201, 6202})
        Fight::AddScript<MagicObjectConfig>(size, "MagicRuneEnergy",
                                            R"("ballEffect": 9101, "moveSpeed": 10, "rotateScale": 5, "lifeTime": 20)");
    Enter();
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(4);
    PDNotifyRuneBall energy;
    std::tie(energy.KillerID, energy.DierID) = std::tuple(PlayerID, 201);
    // An energy of 26 reaches the player in parts: one event brings 20 and another 6, both with
    // type 2. The 200 frames give the balls time to fly, and the events of all these frames are
    // searched together.
    std::tie(energy.RuneEnergyType, energy.RuneEnergyPercent) = std::tuple(2, 26);
    Tell(energy);
    const std::string told = Step(200);
    EXPECT_NE(told.find("141(2,20)"), std::string::npos) << told;
    EXPECT_NE(told.find("141(2,6)"), std::string::npos) << told;
}

TEST_F(ServerOrdersTest, ThePlayerFollowsAMemberOfTheTeamWhereverThatGoes) {
    Enter({4.5f, 0, 4.5f});
    PDTeamInfoSC team = TeamUpTo({50.5f, 50.5f});
    Hero().AutoCombatLogic().Follow(LogicPlayer().GetCharGUID());
    EXPECT_FALSE(Command().IsOpenFollow()) << "nobody follows himself";
    int arrivals = 0;
    // This leaves a callback waiting for the end of an earlier way. Following must discard it: if
    // it stayed, reaching the friend would run it and arrivals would become 1.
    World()->GetRouteManager().SetPrePathInfo(
        1, 1, [&] { ++arrivals; }, true, 0);
    Hero().AutoCombatLogic().Follow(Friend);
    EXPECT_TRUE(Command().IsOpenFollow());
    Step(300);
    EXPECT_EQ(arrivals, 0) << "he has chosen another way before this one began";
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {50.5f, 0, 50.5f}, 1));

    // The friend changes to map 11, and no door to it has been set up here. The follower has to
    // report this within a few frames rather than wait in silence.
    team.Team.MemberList[1].SceneID = 11;
    Tell(team);
    EXPECT_NE(Step(10).find("133(50312064)"), std::string::npos) << "no way leads there";
    // CleanUp empties the entry but leaves it in the list, so the friend can no longer be found by
    // his id. Following ends as soon as the message arrives, without a frame in between.
    team.Team.MemberList[1].CleanUp();
    Tell(team);
    EXPECT_FALSE(Command().IsOpenFollow());
}

TEST_F(ServerOrdersTest, AFollowerGoesThroughTheDoorToAnotherAreaOfTheMap) {
    // Trigger 1 stands for area 101 and trigger 2 for area 102, and MapConnect joins the two both
    // ways on map 10. Door 7 lies on path 1 at x 28, z 5 in area 101 and leads to 102 on the same
    // map. The follower starts at x 4.5, while his friend waits at 50.5 beyond the door.
    Add("AreaTrigger", "INT INT BOOL\nID AreaID IsAreaFindPath\n1 101 1\n2 102 1");
    Add("Areas", R"(
        INT INT        SET
        ID  TemplateID ChildArea
        1   1          1=1(1500,0,3200,0,0,0,3000,1000,6400)
        2   2          1=1(4900,0,3200,0,0,0,3000,1000,6400))");
    Add("MapConnect", "INT SET\nID ConnectArea\n10 101=0(102);102=0(101)");
    Add("Path", "INT SET SET INT\nPathID MapID PosSet0 AreaID\n1 1=10 0=28;1=0;2=5 101");
    Add("Transmission", R"(
        INT INT  INT    INT    INT   BOOL      INT
        ID  Type PathID Radius MapID IsSameMap TargetAreaID
        7   0    1      2      10    1         102)");
    Enter({4.5f, 0, 4.5f});
    // The triggers go into the scene, so this has to come after Enter. They and the links of map
    // 10 must be ready before Follow looks for a way.
    for (const auto& row : LogicClientConfig::Instance()->GetTable("Areas")->AllData())
        Engine::Characters::CsCharacterManager::Instance().GetScene()->CrearTrigger(row);
    Paths().InitAreaConnect(10);
    TeamUpTo({50.5f, 50.5f});
    Hero().AutoCombatLogic().Follow(Friend);
    Step(150);
    // The check ends with the request for the door. No server answers here, so he isn't carried
    // into the other area.
    EXPECT_GT(std::ranges::count(Sent(), MessageId<PDTransmission>), 0);
}

TEST_F(ServerOrdersTest, AFollowerGoesOnAfterWhateverHasKeptHim) {
    constexpr Vec3 Goal{50.5f, 0, 50.5f};
    Enter({4.5f, 0, 4.5f});
    TeamUpTo({Goal.x, Goal.z});
    Hero().AutoCombatLogic().Follow(Friend);
    Step(20);
    Hero().MoveLogic().MoveTo({20.5f, 0, 4.5f}); // where the player sends him meanwhile
    float farthest = 0;
    for (int frame = 0; frame < 80; ++frame) {
        Step();
        // The difference of x and z tells the two ways apart. On the straight way from (4.5, 4.5)
        // to the friend it stays near 0, while at the place he is sent to it is 20.5 - 4.5 = 16. A
        // largest value near 16 thus proves that he went there first and no farther that way.
        farthest = std::max(farthest, Hero().GetPosition(true).x - Hero().GetPosition(true).z);
    }
    EXPECT_NEAR(farthest, 16, 1);
    // Each entry ends his walk by other means, and none of them calls Follow again. What brings
    // him to the goal afterwards can therefore only be the following that was begun before the
    // loop.
    const std::pair<const char*, std::function<void()>> interruptions[]{
        {"the stick", [] { Command().ControlFadeIn(), Hero().MoveLogic().MoveEnd(), Command().ControlFadeOut(); }},
        {"a cast",
         [] {
             World()->GetRouteManager().WorldRoute_CleanUp();
             Hero().MoveLogic().MoveEnd();
         }},
        {"a revival elsewhere", [this] {
             Hero().CombatLogic().DoDie();
             Step(10);
             PutTo(PlayerID, {4.5f, 0, 20.5f});
             Hero().CombatLogic().DoRelive();
         }}};
    for (const auto& [what, interrupt] : interruptions)
        for (const int before : {60, 300}) {
            SCOPED_TRACE(std::string(what) + (before == 60 ? " on the way" : " after his arrival"));
            Step(before);
            interrupt();
            // After 300 frames he already stands beside his friend, and the check below would hold
            // even if he never moved again. Setting him back to the start makes him walk the whole
            // way anew.
            if (before == 300) Hero().SetPosition({4.5f, 0, 4.5f}, true, false);
            Step(350);
            EXPECT_TRUE(IsNear(Hero().GetPosition(true), Goal, 1));
            Hero().SetPosition({4.5f, 0, 4.5f}, true, false);
        }

    Step(20);
    // Guards the check that follows: if he had already arrived, standing still would prove nothing
    // about the end of following.
    ASSERT_FALSE(Hero().IsArrived());
    Hero().AutoCombatLogic().Follow(INVALID_ID);
    const Vec3 place = Hero().GetPosition(true);
    Step(20);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), place, 0.5f)) << "he needn't follow any more";
}

TEST_F(ServerOrdersTest, WhoeverNeedNotFollowDuringAStoryOrOnTheWayDoesNotAfterwards) {
    Enter({4.5f, 0, 4.5f});
    PDTeamInfoSC team = TeamUpTo({50.5f, 50.5f});
    // Two ways to end it: the player turns it off, or the friend drops out of the team. The second
    // has to come last, because it takes the friend out of the message and out of the team, and
    // Follow would no longer find him in another round.
    const std::function<void()> ends[]{[this] { Hero().AutoCombatLogic().Follow(INVALID_ID); },
                                       [&] {
                                           team.Team.MemberList[1].CleanUp();
                                           Tell(team);
                                       }};
    for (const auto& end : ends) {
        Hero().AutoCombatLogic().Follow(Friend);
        // While automatic action is held, following is merely suspended and would be taken up
        // again on release. An end that comes in between has to cancel that resumption too, which
        // is what the check after ReleaseAutoCombat looks for.
        Command().HoldAutoCombat();
        EXPECT_FALSE(Command().CanAutoCombatAction(ACA_LEAVE_SCENE)) << "the other may go elsewhere meanwhile";
        end();
        Command().ReleaseAutoCombat();
        EXPECT_FALSE(Command().IsOpenFollow());
    }

    TeamUpTo({50.5f, 50.5f});
    Hero().AutoCombatLogic().Follow(Friend);
    Step(10);
    LogicModule<TeamLogic>().OnLeaveScene(1); // while no character is there to hear of it
    Enter({4.5f, 0, 4.5f}, 11);
    Step(10);
    EXPECT_FALSE(Command().IsOpenFollow());

    TeamUpTo({50.5f, 50.5f});
    Hero().AutoCombatLogic().Follow(Friend);
    Enter({}, OwnMap);
    PDTeamNoticeSC farewell;
    // The notice carries the player's own id: it is he who has left the team, not the friend. On
    // the map that the client runs itself this changes nothing yet; following ends when he enters
    // map 11.
    std::tie(farewell.TeamType, farewell.CharGUID, farewell.Result) =
        std::tuple(0, LogicPlayer().GetCharGUID(), PDTeamNoticeSC::Left);
    Tell(farewell);
    EXPECT_TRUE(Command().IsOpenFollow()) << "he still fights there";
    Enter({4.5f, 0, 4.5f}, 11);
    EXPECT_FALSE(Command().IsOpenFollow());
}

TEST_F(ServerOrdersTest, AFollowerFollowsOnAfterALongDungeon) {
    Enter({4.5f, 0, 4.5f});
    Step(700); // spare characters that nobody has used since the start have gone
    TeamUpTo({10.5f, 10.5f});
    Hero().AutoCombatLogic().Follow(Friend);
    // Follow isn't called again in either round, so the choice made before the first dungeon must
    // outlast both stays of 700 frames. The goals differ, so that the second round can't succeed
    // with a place remembered from the first.
    for (const Vec3 goal : {Vec3(50.5f, 0, 50.5f), {50.5f, 0, 20.5f}}) {
        Enter({}, OwnMap);
        Step(700);
        Enter({4.5f, 0, 4.5f});
        TeamUpTo({goal.x, goal.z});
        Step(350);
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), goal, 1));
    }
}

TEST_F(ServerOrdersTest, AFollowerAsksForADoorUntilItTakesHimButLeavesWithAScroll) {
    // Door 7 leads from (12, 3) on map 10 to (4, 20) on map 11, and door 8 from (5, 5) on map 11
    // to (4, 20) on map 10. With a door each way, a follower could be drawn straight back after he
    // has left.
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=12;1=0;2=3\n2 1=11 0=5;1=0;2=5");
    Add("Transmission", "INT INT INT INT FLOAT FLOAT\nID Type PathID MapID DestX DestZ\n7 0 1 11 4 20\n8 0 2 10 4 20");
    Enter({4.5f, 0, 4.5f});
    PDTeamInfoSC team = TeamUpTo({10.5f, 10.5f});
    Hero().AutoCombatLogic().Follow(Friend);
    // Counts the requests since the last look, because Sent empties as it is read. Each check
    // below therefore covers just the frames since the one before it.
    const auto asks = [this] {
        const auto sent = Sent();
        return std::ranges::count(sent, MessageId<PDTransmission>);
    };
    team.Team.MemberList[1].SceneID = 11;
    Tell(team);
    Step(10);
    EXPECT_EQ(asks(), 1);
    // The first number matches door 7. While this passage is under way he mustn't ask a second
    // time; once it is broken off he asks again, and he repeats the request if nothing comes of
    // it.
    bridge->OnSkillTransmission(7, 3, 0);
    Step(40);
    EXPECT_EQ(asks(), 0);
    bridge->OnSkillTransmissionBreak(7, 0);
    Step(100);
    EXPECT_EQ(asks(), 1) << "a blow has broken it off";
    Step(200);
    EXPECT_GT(asks(), 0) << "the server hasn't answered";
    Enter({4, 0, 20}, 11);
    Step(20);
    EXPECT_EQ(asks(), 0);

    Command().ControlFadeIn(); // so that nothing happens unseen
    // He is back on map 10 without having asked for a door, while the friend is still on map 11.
    // Asking for door 7 now would undo what the player has just done, so he waits there.
    Enter({4, 0, 20}, 10);     // by a scroll
    Command().ControlFadeOut();
    Step(200);
    EXPECT_EQ(asks(), 0) << "the player wanted to leave";
    team.Team.MemberList[1].SceneID = 10;
    team.Team.MemberList[1].RealInfo.Pos = {50.5f, 50.5f};
    // Following was only waiting and hasn't ended: word that the friend is on the same map again
    // sets him walking without another call to Follow.
    Tell(team);
    Step(300);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {50.5f, 0, 50.5f}, 1)) << "the other has come after him";

    team.Team.MemberList[1].RealInfo.Pos = {50.5f, 10.5f};
    Tell(team);
    // The scroll comes once when he has been walking for 20 frames and once before he has taken a
    // step. In both rounds it puts him about 46 from the friend, and he must stay there. Follow is
    // called anew in each round, since the scroll has ended it.
    for (const int before : {20, 0}) {
        Hero().AutoCombatLogic().Follow(Friend);
        Step(before);
        bridge->OnSkillTransmission(2, 1, 1);
        PutTo(PlayerID, {4.5f, 0, 4.5f}, 0xFFFD);
        Step(100);
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), {4.5f, 0, 4.5f})) << before;
    }
}

TEST_F(ServerOrdersTest, ADoorTakesAFollowerOnlyWhereHisMateStaysInIt) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=20;1=0;2=5");
    Add("Transmission", "INT INT INT INT\nID Type PathID MapID\n7 0 1 11");
    Enter({14.5f, 0, 5.5f});
    PDTeamInfoSC team = TeamUpTo({16.5f, 5.5f});
    Hero().AutoCombatLogic().Follow(Friend);
    // Tells a new place for the friend, lets the frames pass and reports whether a door was asked
    // for in that time. The three calls build on each other, as the follower keeps his place
    // between them.
    const auto isAskedFor = [&](float x, int frames) {
        team.Team.MemberList[1].RealInfo.Pos = {x, 5.5f};
        Tell(team);
        Step(frames);
        return std::ranges::count(Sent(), MessageId<PDTransmission>) > 0;
    };
    // The door is at (20, 5), so a friend at (20.5, 5.5) stands in it. After 60 frames that may
    // just be a place he is passing. Next he is told of at 50.5, and the follower has to run past
    // the door without asking. Only when the friend stays there for 240 frames is the door wanted.
    EXPECT_FALSE(isAskedFor(20.5f, 60)) << "the server tells of the other's way now and then";
    EXPECT_FALSE(isAskedFor(50.5f, 160));
    EXPECT_TRUE(isAskedFor(20.5f, 240));
}

TEST_F(ServerOrdersTest, AFollowerWhomAScrollTakesToTheOtherFollowsOn) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n2 1=11 0=5;1=0;2=5");
    Enter({4.5f, 0, 4.5f});
    PDTeamInfoSC team = TeamUpTo({50.5f, 4.5f});
    Hero().AutoCombatLogic().Follow(Friend);
    Step(10);
    bridge->OnSkillTransmission(2, 1, 1);
    // Unlike the scroll that takes him far away, this one lands him about 8 from the friend: 5 in
    // x and 6 in z. So near, he is taken to have come to the friend and keeps following.
    PutTo(PlayerID, {45.5f, 0, 10.5f}, 0xFFFD);
    Step(100);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {50.5f, 0, 4.5f}, 1));

    team.Team.MemberList[1].SceneID = 11;
    Tell(team);
    Step(10);
    bridge->OnSkillTransmission(2, 1, 1);
    // Here the scroll leads to the map where the friend is. He lands more than 50 away and still
    // follows on, so on a change of map the distance doesn't decide.
    Enter({4.5f, 0, 30.5f}, 11);
    Step(300);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {50.5f, 0, 4.5f}, 1));
}

TEST_F(ServerOrdersTest, WhoIsPutElsewhereInTheMiddleOfAMoveStandsThereInTheEnd) {
    Enter();
    Tell(PlayerAt(Friend, {4, 0, 4}));
    Step(4);
    Character& character = *FindChar(Friend);
    // The blow throws him towards (8, 4), and two frames later the server puts him at (6, 8). When
    // the throw ends, it must not set him down at its own goal.
    character.CombatLogic().OnHurtBack(int(Engine::ACTION_TYPE::RUN), {8, 4});
    Step(2);
    PutTo(Friend, {6, 0, 8});
    character.ChangeAction(ACTION_IDLE);
    EXPECT_TRUE(IsNear(character.GetPosition(true), {6, 0, 8}, 0.2f)) << "thrown by a blow";
    // Run is tried early and late, after 8 and after 30 frames. The goal (8, 4) lies more than 4
    // from the ordered place (6, 8), so a stage that still finishes its own way is sure to miss
    // the tolerance of 0.2.
    for (const auto& [stage, frames] : {std::pair(Dash, 8), {Run, 8}, {Run, 30}, {Charge, 8}, {Leap, 8}}) {
        SCOPED_TRACE(testing::Message() << stage << " after " << frames << " frames");
        character.SetPosition({4, 0, 4}, true, false);
        character.BoundAvatar()->ActionParams().TargetPos = {8, 0, 4};
        // Charge gets its goal through the action parameters alone; the other stages have it set
        // on the avatar as well.
        if (stage != Charge) character.BoundAvatar()->SetTargetPos({8, 0, 4});
        character.SetMotion_TestAction(stage, 0);
        Step(frames);
        PutTo(Friend, {6, 0, 8});
        Step(60);
        EXPECT_TRUE(IsNear(character.GetPosition(true), {6, 0, 8}, 0.2f));
        // The stage moves the avatar while the order moves the character, so both are compared.
        // One of them alone could be right while the other is left behind.
        EXPECT_TRUE(IsNear(character.BoundAvatar()->GetPosition(), {6, 0, 8}, 0.2f));
    }
}

TEST_F(ServerOrdersTest, WhatBefallsAWalkerLeavesHimWhereTheServerHasHim) {
    Enter({4.5f, 0, 4.5f});
    Tell(MonsterAt(201, {5, 0, 5}));
    Tell(PlayerAt(Friend, {4, 0, 4}));
    Step(40);
    // Puts him on a straight walk along x and clears the messages of setting out, so that stops
    // counts just the ends caused by what befalls him next.
    const auto setOut = [this] {
        Hero().SetPosition({4.5f, 0, 4.5f}, true, false);
        Hero().MoveLogic().MoveTo({20.5f, 0, 4.5f});
        Step(10);
        Sent();
    };
    const auto stops = [this] {
        const auto sent = Sent();
        return std::ranges::count(sent, MessageId<PDMoveEnd>);
    };
    setOut();
    ASSERT_FALSE(Hero().IsArrived());
    PDBeControl release;
    std::tie(release.SrcID, release.TargetID, release.Status) = std::tuple(201, PlayerID, PDBeControl::Ends);
    Tell(release);
    EXPECT_EQ(Hero().GetActionType(), ACTION_MOVE) << "he had come free before";
    Hero().CombatLogic().DoRelive();
    EXPECT_EQ(Hero().GetActionType(), ACTION_MOVE) << "he had revived before";

    // A throw with a goal and one without have opposite results. With {8, 8} a stop would report a
    // place he is leaving, so nothing is sent. With an empty goal he stays where he is, and one
    // PDMoveEnd has to tell the server so.
    Hero().CombatLogic().OnHurtBack(int(Engine::ACTION_TYPE::RUN), {8, 8});
    CharacterManager::Instance().StopMainPlayer();
    EXPECT_EQ(stops(), 0) << "he is thrown, and not where he was";

    setOut();
    Hero().CombatLogic().OnHurtBack(int(Engine::ACTION_TYPE::RUN), {});
    EXPECT_EQ(stops(), 1) << "he is thrown nowhere, and the server has him walk on";

    setOut();
    PutTo(PlayerID, {6.5f, 0, 6.5f});
    EXPECT_EQ(stops(), 1) << "the server may have heard his last wish after that";

    // Stage 5050 is of kind 50, the kind that forbids animation, and it is running when he sets
    // out and boards. After 40 frames he must still be at his start: the walk may not take him
    // along while he rides.
    Hero().BoundAvatar()->PlayCommonAction(Long + 5000, 0);
    setOut();
    bridge->OnVehicleRide(PlayerID, 201);
    Step(40);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {4.5f, 0, 4.5f}, 0.1f)) << "he rides";
    // The path has a corner at (8.5, 4.5). On leaving the vehicle he has to drop it and report the
    // place where he gets off, or he would head for the last point directly.
    Hero().MoveLogic().FinishPath({{8.5f, 0, 4.5f}, {8.5f, 0, 12.5f}}, 2, {});
    Step(4);
    Sent();
    bridge->OnVehicleLeave(PlayerID, 201);
    EXPECT_TRUE(IsNear(ToVec3(Receive<PDMoveEnd>().LocalPos), Hero().GetPosition(true))) << "where he has got off";
    Step(10);
    EXPECT_TRUE(Hero().IsArrived()) << "he would cut the corner on foot";

    Hero().SetPosition({4.5f, 0, 4.5f}, true, false);
    Hero().MoveLogic().FinishPath({{8.5f, 0, 4.5f}, {8.5f, 0, 12.5f}}, 2, {});
    Step(4);
    PDLogicObjBaseInfo stunned;
    stunned.ObjID = PlayerID;
    stunned.CombatStatus.Set(3, true);
    for (const int bit : {0, 12}) stunned.UpdateFlag.Set(bit, true);
    Tell(stunned);
    PDMoveUpdatePos stop;
    std::tie(stop.ObjID, stop.EndFlag) = std::tuple(PlayerID, 1);
    // The stop lies on the first leg of the path, 1 from its beginning. If he went on he would
    // pass x 5.5 and turn at 8.5, so standing there after 40 frames shows that both legs are
    // forgotten.
    stop.CurPos = stop.DestPos = {5.5f, 4.5f};
    Tell(stop);
    Step(40);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {5.5f, 0, 4.5f}, 0.1f)) << "he can't go round the corner";
    Hero().ChangeAction(ACTION_SPELL_CASTING, Run, -1, 0, {12, 0, 4.5f});
    Step(4);
    Tell(stop);
    // Compares the place that the logic holds with the one that is shown. A stop in the middle of
    // a casting stage has to set both, or later moves would start from different points.
    EXPECT_TRUE(IsNear(ToVec3(LogicPlayer().GetPos()), Hero().GetPosition(true))) << "stopped in a leap";

    Character& caster = *FindChar(Friend);
    Tell(WalkOf(Friend, {4, 4}, {20, 4}));
    caster.CombatLogic().OnHurtBack(int(Engine::ACTION_TYPE::BORN), {});
    Step(2);
    EXPECT_EQ(caster.GetActionType(), ACTION_MOVE) << "struck, he runs on";
    caster.SetPosition({4, 0, 4}, true, false);
    caster.ChangeAction(ACTION_SPELL_CASTING, Run, -1, 0, {8, 0, 4});
    Step(8);
    // After 8 frames the stage is broken off by idling. The body has to stand at the goal of the
    // run, (8, 4), and not where the break caught it.
    caster.ChangeAction(ACTION_IDLE);
    EXPECT_TRUE(IsNear(caster.BoundAvatar()->GetPosition(), {8, 0, 4}, 0.2f)) << "his run was cut short";
}

TEST_F(ServerOrdersTest, ACasterWhoseStageCarriesHimAlongIsBackAtHisPlaceAfterwards) {
    constexpr Vec3 Place{20.5f, 0, 20.5f};
    Enter(Place);
    // All four ends find the stage 16 frames old, with the body away from its place. The walk and
    // the stick move him for a single frame, enough to break off the stage but hardly enough to go
    // anywhere.
    const std::pair<const char*, std::function<void()>> ends[]{{"by itself", [this] { Step(30); }},
                                                               {"by another cast",
                                                                [this] {
                                                                    Step(16);
                                                                    Hero().ChangeAction(ACTION_SPELL_CASTING, Lunge);
                                                                    Step(30);
                                                                }},
                                                               {"by a walk that is given up",
                                                                [this] {
                                                                    Hero().MoveLogic().MoveTo({30, 0, 30});
                                                                    Step(1);
                                                                    CharacterManager::Instance().StopMainPlayer();
                                                                    Step(30);
                                                                }},
                                                               {"by the stick", [this] {
                                                                    Step(16);
                                                                    Command().SetMotionDirection({0, 0, 1});
                                                                    Step(1);
                                                                    Command().SetMotionDirection({});
                                                                    Step(30);
                                                                }}};
    for (const int stage : {Lunge, Rise, Stride, Thrust})
        for (const auto& [what, end] : ends) {
            SCOPED_TRACE(testing::Message() << stage << " ends " << what);
            Hero().SetPosition(Place, true, false);
            Hero().ChangeAction(ACTION_SPELL_CASTING, stage);
            Step(16);
            const Vec3 body = Hero().BoundAvatar()->GetPosition();
            // Makes sure that the stage really has carried the body off, by more than 1; otherwise
            // the return below would prove nothing.
            EXPECT_GT(Distance(body, Place), 1);
            end();
            // The tolerances differ on purpose. Body and character must agree within 0.2, while
            // the character may be up to 1 from where he began, which leaves room for the one
            // frame of walking.
            EXPECT_TRUE(IsNear(Hero().BoundAvatar()->GetPosition(), Hero().GetPosition(true), 0.2f));
            EXPECT_TRUE(IsNear(Hero().GetPosition(true), Place, 1));
        }
}

TEST_F(ServerOrdersTest, AFlyingObjectFliesOnAfterACastAndARiderSitsInHisSaddle) {
    Add("SpecialObj", "INT STRING INT BYTE\nID Name ModelID Type\n42 Ball 8 1");
    Enter();
    PDNewSpecialObj ball;
    std::tie(ball.ObjID, ball.TemplatelID, ball.ModelID) = std::tuple(301, 42, TestModels::Wolf);
    ball.Pos = {3, 3};
    Tell(ball);
    Step(10);
    Character& flying = *FindChar(301);
    // He starts at x 3 with speed 5. To be beyond 15 at the end he must have flown more than 12,
    // which takes 2.4 seconds, so the flight has to go on after the cast has interrupted it.
    flying.SetMoveSpeed(5);
    flying.SetMotion_CommonAction(Flight, 0);
    flying.BoundAvatar()->SetTargetPos({60, 0, 3});
    Step(10);
    flying.ChangeAction(ACTION_SPELL_CASTING, Lunge);
    Step(50);
    EXPECT_EQ(flying.GetActionType(), ACTION_IDLE);
    EXPECT_GT(flying.BoundAvatar()->GetPosition().x, 15);

    Tell(MonsterAt(201, {5, 0, 5}));
    Step(10);
    const auto& rider = *Hero().BoundAvatar();
    for (const bool isOnCart : {false, true}) {
        isOnCart ? bridge->OnVehicleRide(PlayerID, 201) : rider.Horse().CreatHorse(1, 0);
        Step(4);
        // The seat is measured relative to what he sits on. Lunge carries a body that stands on
        // the ground, and here it must leave this offset as it was. The cart is boarded while he
        // still has the horse.
        const Vec3 saddle = rider.GetTrans()->LocalPosition();
        Hero().ChangeAction(ACTION_SPELL_CASTING, Lunge);
        Step(30);
        EXPECT_TRUE(IsNear(rider.GetTrans()->LocalPosition(), saddle)) << (isOnCart ? "on a cart" : "on a horse");
    }
}

TEST_F(ServerOrdersTest, WhoIsCarriedForAWhileRidesOnWhatIsHisAfterwards) {
    Enter({4, 0, 4});
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(40);
    auto& rider = *Hero().BoundAvatar();
    // Plays the carrying stage, makes sure after 8 frames that he sits on a horse, lets something
    // happen in the middle and waits until the stage is over. What he rides afterwards is left for
    // the caller to check.
    const auto carry = [&](const std::function<void()>& meanwhile) {
        rider.PlayCommonAction(Griffin, 0);
        Step(8);
        EXPECT_TRUE(rider.Horse().HaveHorse() && rider.GetTrans()->IsBelow(rider.Horse().Horse()->GetTrans()));
        meanwhile();
        Step(30);
    };
    const auto mount = [&] { rider.Horse().CreatHorse(1, 0); };
    const auto dismount = [&] { rider.Horse().DestroyHorse(); };
    const auto sitsOnHorse = [&] {
        return rider.Horse().HaveHorse() && rider.GetTrans()->IsBelow(rider.Horse().Horse()->GetTrans());
    };
    // From here on each case starts with what the one before has left him: no horse, then one
    // mounted on the way, then the same horse kept through two more rides, and none again after
    // dismounting. The order can't be changed without changing what is expected.
    carry([] {});
    EXPECT_FALSE(rider.Horse().HaveHorse());
    carry(mount);
    EXPECT_TRUE(sitsOnHorse()) << "mounted on the way";
    carry([] {});
    EXPECT_TRUE(sitsOnHorse());
    // The second start finds him on the borrowed horse. It must not take that one for his own, or
    // he would keep it when both are over.
    carry([&] { rider.PlayCommonAction(Griffin, 0); });
    EXPECT_TRUE(sitsOnHorse()) << "carried twice";
    carry(dismount);
    EXPECT_FALSE(rider.Horse().HaveHorse()) << "dismounted on the way";

    const auto sitsOnCart = [&] { return rider.GetTrans()->IsBelow(FindChar(201)->BoundAvatar()->GetTrans()); };
    // He owns a horse and sits on a cart. The cart comes first, so after being carried he has no
    // horse under him, yet the horse isn't forgotten: it returns once he leaves the cart, even in
    // the middle of the carrying stage.
    mount();
    bridge->OnVehicleRide(PlayerID, 201);
    Step(4);
    ASSERT_TRUE(sitsOnCart());
    carry([] {});
    EXPECT_TRUE(sitsOnCart());
    EXPECT_FALSE(rider.Horse().HaveHorse());
    carry([this] { bridge->OnVehicleLeave(PlayerID, 201); });
    EXPECT_TRUE(sitsOnHorse()) << "he has left the cart on the way";
    carry([this] { bridge->OnVehicleRide(PlayerID, 201); });
    EXPECT_TRUE(sitsOnCart()) << "he has boarded it on the way";
    bridge->OnVehicleLeave(PlayerID, 201);
    EXPECT_TRUE(sitsOnHorse());

    // His own horse is now row 2, the very one the stage brings. Telling the two apart by their id
    // alone would fail here.
    rider.Horse().CreatHorse(2, 0);
    bridge->OnVehicleRide(PlayerID, 201);
    carry([] {});
    EXPECT_TRUE(sitsOnCart()) << "though he has such a horse, too";
}

TEST_F(ServerOrdersTest, WhatTwoStagesForbidStaysForbiddenUntilBothHaveEnded) {
    Enter();
    auto& avatar = *Hero().BoundAvatar();
    const auto speed = [&] { return avatar.GetTrans()->Get<engine::Animator>()->speed; };
    const std::pair<int, std::function<bool()>> holds[]{{50, [&] { return avatar.IsAnimationForbid(); }},
                                                        {120, [&] { return speed() == 0; }},
                                                        {121, [&] { return avatar.IsAnimationForbidInput(); }}};
    for (const auto& [kind, isHeld] : holds) {
        SCOPED_TRACE(kind);
        // Both stages start together. After 3 frames both hold, after 11 just the longer one,
        // after 21 neither. The hold therefore has to be counted, for a plain flag would be
        // cleared by the end of the shorter stage.
        avatar.PlayCommonAction(Short + kind * 100, 0);
        avatar.PlayCommonAction(Long + kind * 100, 0);
        Step(3);
        EXPECT_TRUE(isHeld());
        Step(8);
        EXPECT_TRUE(isHeld()) << "the longer stage still runs";
        Step(10);
        EXPECT_FALSE(isHeld());
    }
    // Set directly, the same holds behave otherwise: on, on and off leaves them off, where a count
    // would still stand at 1.
    for (const bool isOn : {true, true, false}) {
        avatar.SetAnimationForbidInput(isOn);
        avatar.SetWaitMove(isOn);
        avatar.Animation().PauseAnimation(isOn);
    }
    EXPECT_FALSE(avatar.IsAnimationForbidInput() || avatar.IsWaitMove()) << "a set isn't counted";
    EXPECT_NE(speed(), 0);
}

TEST_F(ServerOrdersTest, WhoGetsOffAVehicleStandsBesideItAndHasHisHorse) {
    Enter({4, 0, 4});
    Tell(MonsterAt(201, {5, 0, 5}));
    Step(40);
    auto& rider = *Hero().BoundAvatar();
    const std::function<void()> ends[]{[this] { bridge->OnVehicleLeave(PlayerID, 201); },
                                       [this] {
                                           PDDeleteObj gone;
                                           gone.ObjID = 201;
                                           Tell(gone);
                                       }};
    // The four rounds pair two ends with two states: in rounds 0 and 1 he gets off, in 2 and 3 the
    // vehicle is deleted, and in the odd ones he has a horse.
    for (const int round : {0, 1, 2, 3}) {
        const bool hasHorse = round % 2 != 0;
        SCOPED_TRACE(round);
        // Round 2 deletes the vehicle, so round 3 needs a new one and time for its body to load
        // before anyone can sit on it.
        if (!FindChar(201)) Tell(MonsterAt(201, {5, 0, 5})), Step(40);
        Hero().SetPosition({4, 0, 4}, true, false);
        PutTo(201, {5, 0, 5});
        hasHorse ? rider.Horse().CreatHorse(1, 0) : rider.Horse().DestroyHorse();
        Step(10);
        bridge->OnVehicleRide(PlayerID, 201);
        Step(4);
        ASSERT_TRUE(rider.GetTrans()->IsBelow(FindChar(201)->BoundAvatar()->GetTrans()));
        PutTo(201, {20, 0, 20});
        Step(4);
        EXPECT_TRUE(IsNear(rider.GetPosition(), {20, 1, 20}, 1.5f)) << "for the camera";
        ends[round / 2]();
        Step(10);
        const Vec3 place = Hero().GetPosition(true);
        // The height is compared with itself and so left open here; the next line checks it
        // against the ground.
        EXPECT_TRUE(IsNear(place, {20, place.y, 20}, 1));
        EXPECT_NEAR(rider.GetPosition().y, World()->GetClientPosition(place.x, place.z).y, 0.01f);
        EXPECT_EQ(rider.Horse().HaveHorse(), hasHorse);
        if (hasHorse)
            EXPECT_TRUE(rider.GetTrans()->IsBelow(rider.Horse().Horse()->GetTrans()));
        else
            EXPECT_TRUE(IsNear(rider.GetTrans()->Up(), Vec3::Up, 0.01f));
        // Walking off afterwards shows that his body is free of the vehicle and follows his own
        // place again.
        Hero().MoveLogic().MoveTo({24, 0, 20});
        Step(60);
        EXPECT_TRUE(IsNear(rider.GetBasePosition(), {24, rider.GetBasePosition().y, 20}, 0.5f));
    }

    Tell(MonsterAt(201, {5, 0, 5}));
    Tell(MonsterAt(202, {58, 0, 5}));
    StageManager::Instance().GetScene()->SetCustomClientViewRadius(2);
    Step(40);
    // Guards the check below: with the small view radius, the monster at x 58 has no model as long
    // as he is far from it.
    ASSERT_EQ(FindChar(202)->GetModelID(), 0);
    PDPlayerToClientSC ride;
    std::tie(ride.Type, ride.Val, ride.Val2) = std::tuple(32, static_cast<int>(PlayerID), 201);
    Tell(ride);
    PutTo(201, {55, 0, 5});
    Step(10);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {55, 0, 5}));
    EXPECT_NE(FindChar(202)->GetModelID(), 0) << "he has come near it";
    const Vec3 seat = rider.GetPosition();
    // The order names the place where the vehicle already stands. It may move the character but
    // must not pull the body out of its seat down to the ground.
    PutTo(PlayerID, {55, 0, 5});
    Step(4);
    EXPECT_TRUE(IsNear(rider.GetPosition(), seat));

    bridge->OnVehicleLeave(PlayerID, 201);
    // He leaps towards (50, 9) and is put back on the vehicle after 4 frames. If the stage went on
    // moving him, he would end beside the seat measured before.
    Hero().ChangeAction(ACTION_SPELL_CASTING, Run, -1, 0, {50, 0, 9});
    Step(4);
    Tell(ride);
    Step(40);
    EXPECT_TRUE(IsNear(rider.GetPosition(), seat)) << "he has boarded it in the middle of a leap";
    // He changes the map while he still rides. The vehicle stays behind, so the seat has to be
    // given up and the body set down where he enters.
    Enter({30, 0, 30}, 11);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {30, 0, 30}));
    EXPECT_FALSE(Hero().BoundAvatar()->IsUseVehicle());
    EXPECT_TRUE(IsNear(Hero().BoundAvatar()->GetBasePosition(), {30, 0, 30}, 0.2f));
}
