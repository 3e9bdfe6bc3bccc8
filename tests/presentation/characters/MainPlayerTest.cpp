/*
 * Drives the player's own character through the commands a user gives and the messages a server
 * sends, and checks both what he does and what is sent back. A test usually sets up tables, grid
 * or actions, enters a map, gives an order and advances frames before it looks at position, action
 * and messages. Reading the sent messages also uses them up, so many tests empty the list just
 * before the moment that matters. The cases run from walking and casting through automatic fights
 * to journeys over several maps, doors, and recovery from interruptions.
 */
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/playback/Audio.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundConfig.h"
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/combat/CharacterCombatLogic.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/stages/EventManager.h"
#include "render/effects/ShadowManager.h"
#include "support/game/LocalTables.h"
#include "support/game/TestScene.h"
#include "support/game/TestWorld.h"
#include "world/body/AnimationConfig.h"

using namespace Client;
using namespace ClientLogic;
using base::Vec3;
using Messages = std::vector<int>;

namespace {

// Ids taken from the message types, to be compared with what the server has received.
constexpr int MoveTo = MessageId<PDMoveTo>, MoveEnd = MessageId<PDMoveEnd>, UseSkill = MessageId<PDUseSkill>;
constexpr std::uint32_t Slash = 1001, SecondSlash = 1002, Blast = 1003, Endless = 1004;

class MainPlayerTest : public testing::Test, protected TestWorld {
protected:
    // Only adds tables and doesn't enter a map, because several tests have to set the grid, the
    // actions or more tables first.
    MainPlayerTest() {
        // Both templates reach 3 units and search within 10. Template 1 sits in position 1 and
        // template 2 in position 3.
        Add("SkillTemplate", R"(
            INT INT INT    INT              INT            FLOAT   FLOAT   INT     INT
            ID  Pos Branch TargetSelectType TargetFriendly MaxDist FindDis BusyFPS TotalFPS
            1   1   0      2                -1             3       10      400     900
            2   3   0      2                -1             3       10      400     400)");
        // 1002 requires 1001 before it, which makes the two a combo on the same template. 1004
        // names itself in its option, so its chain has no other skill to lead to.
        Add("Skill", R"(
            INT  INT        SET         SET                  SET
            ID   TemplateID SkillAction PreCheck             Option
            1001 1          1=0(1003)   -                    -
            1002 1          1=0(1003)   CHECK_PRE_SKILL=1001 -
            1003 2          1=0(1003)   -                    -
            1004 2          1=0(1003)   -                    [链式前置技能]=1004)");
    }
    void Learn() { TestWorld::Learn({Slash, SecondSlash, Blast, Endless}); }
    // Plays the server's answer to a cast. This is what starts the cast on the character, and it
    // works without an earlier request, which some tests use to put him straight into a cast.
    std::string Confirm(std::uint32_t skill, std::uint32_t target = INVALID_ID) {
        PDUseSkillResult cast;
        cast.CasterID = PlayerID;
        cast.SkillID = skill;
        cast.TargetID = target;
        return Tell(cast);
    }
    // Plays a correction of the hero's place by the server. Height is dropped, since the message
    // carries only x and z. The tests of doors pass 0xFFFD as the type.
    void Place(Vec3 place, std::uint16_t type = INVALID_ID) {
        PDGotoPos correction;
        correction.ObjID = PlayerID;
        correction.Pos = {place.x, place.z};
        correction.GotoType = type;
        Tell(correction);
    }
    // Uses up the messages it looks through: a second call only tells of what has been sent since
    // the first.
    bool HasSent(int id) { return std::ranges::count(Sent(), id) > 0; }
    static std::uint32_t Target() { return Hero().CombatLogic().GetCurrentTargetID(); }
};

} // namespace

TEST_F(MainPlayerTest, WalksAroundAWallAndTellsTheServerOnce) {
    // Column 5 is a wall up to row 6, which leaves a gap in rows 7 to 9.
    grid = GridTable(10, [](int x, int z) { return x != 5 || z > 6; });
    Enter();
    std::string heard;
    for (const auto event : {GLOBAL_EVENT_TYPE::PLAYER_START_PATH, GLOBAL_EVENT_TYPE::PLAYER_STOP_RUN})
        Client::EventManager::Instance().Register(event,
                                                  [&, event](auto&&...) { heard += std::to_string(int(event)) + " "; });
    Hero().GetEventBox().AddEventHandler(int(CHARACTGER_EVENT::MAIN_PLAYER_ROUTE_END),
                                         [&](auto&&...) { heard += "end "; });

    Hero().MoveLogic().MoveTo({8.5f, 0, 2.5f});
    EXPECT_EQ(Events(), "29(false)");
    std::vector<std::pair<float, float>> points;
    const auto request = Receive<PDMoveTo>();
    for (const POS& point : request.NodeList) points.emplace_back(point.X, point.Z);
    // The corners lie beside the gap, in the centres of cells. From the start at (2.5, 2.5) the
    // legs measure 5.4, 2 and 5.4 units, 12.8 in all.
    EXPECT_EQ(points, (decltype(points){{4.5f, 7.5f}, {6.5f, 7.5f}, {8.5f, 2.5f}}));
    // 120 frames of 0.02 s make 2.4 s, just short of the 2.6 s the way takes; the 20 frames after
    // that carry him past it.
    Step(120, 0.02f);
    EXPECT_EQ(heard, "5 ") << "12.8 units take 2.6 s";
    Step(20, 0.02f);
    // The handler for the route's end runs before the event for the end of the run.
    EXPECT_EQ(heard, "5 end 6 ");
    EXPECT_EQ(Hero().GetActionType(), ACTION_IDLE);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {8.5f, 0, 2.5f}));
    // The one request was read above, and arriving as planned sends nothing more.
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(MainPlayerTest, FollowsTheJoystickUpToAWall) {
    // Column 12 is closed along its whole length, so there is no way around it.
    grid = GridTable(32, [](int x, int) { return x != 12; });
    Enter();
    Command().SetMotionDirection({1, 0, 0});
    Step(10);
    EXPECT_TRUE(HasSent(MoveTo));
    Command().SetMotionDirection({});
    Step(3);
    EXPECT_EQ(Sent(), Messages{MoveEnd});
    EXPECT_EQ(Hero().GetActionType(), ACTION_IDLE);
    EXPECT_NEAR(Hero().GetPosition(true).x, 5, 0.6f);
    Command().SetMotionDirection({1, 0, 0});
    Step(60);
    // He stops in the centre of cell 11, the last open one before the wall.
    EXPECT_NEAR(Hero().GetPosition(true).x, 11.5f, 0.01f);
    Command().SetMotionDirection({-1, 0, 0});
    Step(10);
    // The stick is still held to the left here, so that only his death can be what stops him.
    Hero().CombatLogic().DoDie();
    const Vec3 place = Hero().GetPosition(true);
    Step(10);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), place)) << "the dead don't walk";
}

TEST_F(MainPlayerTest, CastsAtTheBestTargetAndGoesOnWithItsCombo) {
    Enter({20, 0, 20});
    Learn();
    // The nearest of the three, but not an enemy, so the choice has to pass over it and take 201
    // at 2 units. 202 is 30 units off.
    Tell(MonsterAt(200, {21, 0, 20})); // no enemy
    AddEnemy(201, {22, 0, 20});
    AddEnemy(202, {50, 0, 20});
    Step(2);
    Sent();
    EXPECT_TRUE(Command().UseAttack(SP_SKILL1, INVALID_ID, true));
    EXPECT_EQ(Receive<PDLockObj>().ObjID, 201u);
    const auto request = Receive<PDUseSkill>();
    EXPECT_EQ(std::tuple(request.SkillID, request.TargetID, request.TargetPos.X), std::tuple(Slash, 201u, 22.0f));
    EXPECT_FALSE(Command().UseAttack(SP_SKILL1, INVALID_ID, true)) << "the shared cool-down";

    Confirm(Slash, 201);
    EXPECT_EQ(Hero().GetActionType(), ACTION_SPELL_CASTING);
    Step(14);
    EXPECT_EQ(Hero().GetActionType(), ACTION_IDLE);
    // The same button now sends the second skill, because the first, which it requires, has just
    // been cast.
    EXPECT_TRUE(Command().UseAttack(SP_SKILL1, INVALID_ID, true));
    EXPECT_EQ(Receive<PDUseSkill>().SkillID, SecondSlash);

    Confirm(SecondSlash, 201);
    // The press returns false because he is still casting, yet it is kept: the request goes out by
    // itself once the cast is over.
    EXPECT_FALSE(Command().UseSkill(Blast, INVALID_ID, true));
    EXPECT_EQ(Sent(), Messages());
    Step(14);
    EXPECT_EQ(Receive<PDUseSkill>().SkillID, Blast) << "the press has waited for the end of the cast";

    Step(10);
    // 202 is far beyond the reach of 3 units, so the order is accepted but he has to walk first
    // and no request goes out yet.
    EXPECT_TRUE(Command().UseSkill(Endless, 202, false));
    EXPECT_EQ(Sent(), Messages()) << "it approaches with itself";
}

TEST_F(MainPlayerTest, CastsFromWhereABlowOrAGripHasLeftIt) {
    Enter({20, 0, 20});
    Learn();
    AddEnemy(201, {22, 0, 20});
    Step(2);
    // Waits for things to settle, empties the list of messages and compares the place on screen
    // with the one in the next request. The target stands at x 22, to the left of each place used
    // here, so the direction is pi, counted from the positive x axis.
    const auto expectCastFrom = [this](POS place, float direction) {
        Step(40);
        server.ReceiveIds();
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), ToVec3(place), 0.01f));
        EXPECT_TRUE(Command().UseSkill(Slash, 201, false));
        const auto request = Receive<PDUseSkill>();
        EXPECT_TRUE(IsNear(ToVec3(request.SrcPos), ToVec3(place), 0.01f));
        EXPECT_NEAR(request.Dir, direction, 0.01f);
    };
    PDHurtBack blow;
    std::tie(blow.SrcID, blow.TargetID, blow.GotoType) = std::tuple(201, PlayerID, 9); // its model has no such motion
    blow.Pos = {24, 20};
    Tell(blow);
    expectCastFrom({24, 20}, base::Pi);

    // Being gripped by 201 at x 22 leaves him at x 23.5, and he has to stay there after the
    // release.
    PDBeControl grip;
    std::tie(grip.SrcID, grip.TargetID, grip.ControlIndex) = std::tuple(201, PlayerID, 0);
    for (const auto step : {PDBeControl::Begins, PDBeControl::Ends}) {
        grip.Status = step;
        Tell(grip);
        Step(4);
    }
    expectCastFrom({23.5f, 20}, base::Pi);

    grip.Status = PDBeControl::Begins;
    Tell(grip);
    Step(4);
    // The throw comes in the middle of the grip. Its place at x 24 has to win, so the end of the
    // grip must not put him back to 23.5.
    Tell(blow); // he is thrown, and let go of after that
    Step(4);
    grip.Status = PDBeControl::Ends;
    Tell(grip);
    expectCastFrom({24, 20}, base::Pi);

    PDLogicObjBaseInfo stunned;
    stunned.ObjID = PlayerID;
    stunned.CombatStatus.Set(4, true);
    for (const int bit : {0, 12}) stunned.UpdateFlag.Set(bit, true);
    Tell(stunned);
    // The halt arrives while he is stunned and names a new place. Losing the stun afterwards must
    // not bring back the old one.
    PDMoveUpdatePos halt;
    std::tie(halt.ObjID, halt.EndFlag, halt.CurPos, halt.DestPos) = std::tuple(PlayerID, 1, POS(25, 20), POS(25, 20));
    Tell(halt);
    stunned.CombatStatus.Set(4, false);
    Tell(stunned);
    expectCastFrom({25, 20}, base::Pi);
}

TEST_F(MainPlayerTest, LandsWhereABlowThrowsItFromItsRunWithoutAMotionForThat) {
    Enter({5.5f, 0, 5.5f});
    Command().SetMotionDirection({1, 0, 0});
    Step(10);
    PDHurtBack blow;
    std::tie(blow.SrcID, blow.TargetID, blow.GotoType, blow.Pos) = std::tuple(201, PlayerID, 9, POS(12, 9));
    // The blow lands in the middle of a run and the stick is let go at once, so neither the run
    // nor its end may overwrite the place the blow has named.
    Tell(blow);
    Command().SetMotionDirection({});
    Step(10);
    EXPECT_EQ(Hero().GetActionType(), ACTION_IDLE);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {12, 0, 9}));
}

TEST_F(MainPlayerTest, GoesWhereTheServerLeadsItAndNotOnAroundItsOwnCorner) {
    constexpr int Fixed = 4, Led = 8;
    Enter({5.5f, 0, 5.5f});
    // A path of his own with a corner at (30.5, 5.5). The server's walk below has to replace it
    // altogether, corner included.
    Hero().MoveLogic().FinishPath({{30.5f, 0, 5.5f}, {30.5f, 0, 30.5f}}, 2, {});
    Step(20);
    PDLogicObjBaseInfo info;
    info.ObjID = PlayerID;
    for (const int bit : {Fixed, Led}) info.CombatStatus.Set(bit, true);
    for (const int bit : {0, 12}) info.UpdateFlag.Set(bit, true);
    Tell(info);
    Tell(WalkOf(PlayerID, {10.5f, 5.5f}, {10.5f, 20.5f}));
    Step(200);
    // The walk was told up to z 20.5. At 5 units a second, one second more brings him to 25.5,
    // where he stops.
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {10.5f, 0, 25.5f}, 0.1f)) << "a second farther than told";
}

TEST_F(MainPlayerTest, RunsOnAfterTheMotionOfAnEffectAlsoAroundTheNextCorner) {
    Add("Effect", "INT INT INT BYTE INT\nID TableID ActionID EndStop EndActionID\n5 1 30 1 -1");
    constexpr int Hold = 31;
    // The second action lasts 0.9 against 0.5 of the effect's own, so it still holds him when the
    // effect's action is over.
    actions = {{30, 1, "attack;0", 0.5f, 1}, {Hold, 50, "", 0.9f, 3}};
    const std::vector<Vec3> straight{{20.5f, 0, 5.5f}}, bent{{8.5f, 0, 5.5f}, {8.5f, 0, 20.5f}};
    // Four cases: a straight way and one with a corner, each with and without the longer action.
    // The corner matters because he has to pick up the rest of the path and not only the leg he
    // was on.
    for (const auto& [way, isHeld] : {std::pair(straight, false), {bent, false}, {straight, true}, {bent, true}}) {
        SCOPED_TRACE(isHeld ? "something else holds him longer" : "he is free");
        Enter({5.5f, 0, 5.5f});
        Hero().MoveLogic().FinishPath(way, 2, {});
        Step(8);
        Sent();
        PDObjEffect effect;
        std::tie(effect.ObjID, effect.OptType, effect.EffParam.EffectID) = std::tuple(PlayerID, 1, 5);
        Tell(effect);
        EXPECT_EQ(Hero().GetActionType(), ACTION_PLAY_MOTION);
        if (isHeld) Hero().BoundAvatar()->PlayCommonAction(Hold, 0);
        Step(40);
        EXPECT_EQ(Hero().BoundAvatar()->Behavior().CurrenActionType(), Engine::ACTION_TYPE::RUN);
        Step(200);
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), way.back()));
        // The server was told of the whole way and isn't told of a stop, so its walk and his have
        // to end in the same place.
        EXPECT_FALSE(HasSent(MoveEnd)) << "the server has him walk on";
    }
}

TEST_F(MainPlayerTest, AsksForTheOtherWeaponWhereTheServerDecides) {
    Enter();
    Command().ChangeWeapon();
    // The press alone changes nothing that the test could see beyond this one request.
    EXPECT_EQ(Sent(), Messages{MessageId<PDChangeBranch>});
}

TEST_F(MainPlayerTest, KeepsItsTargetWhenTheNextLifeOfAnOldOneDies) {
    Enter();
    AddEnemy(201, {5, 0, 5});
    // Kept only to recognise the same object when the pool hands it out again.
    const Character* pooled = FindChar(201);
    Hero().CombatLogic().SetTargetID(201);
    PDDeleteObj gone;
    gone.ObjID = 201;
    Tell(gone);
    Step();
    EXPECT_EQ(Target(), 0xFFFFFFFF);

    std::uint32_t id = 300;
    // Adds enemies from 301 on until one of them gets the object that 201 had. The limit of 600
    // ends the search if the pool doesn't return it.
    do AddEnemy(++id, {5, 0, 5});
    while (FindChar(id) != pooled && id < 600);
    ASSERT_EQ(FindChar(id), pooled);
    Tell(PlayerAt(101, {6, 0, 6}));
    Hero().CombatLogic().SetTargetID(101);
    // Whatever the hero attached to this object while it was 201 must be gone, or its death would
    // clear his new target 101.
    FindChar(id)->CombatLogic().DoDie();
    EXPECT_EQ(Target(), 101u);
    FindChar(101)->CombatLogic().DoDie();
    EXPECT_EQ(Target(), 0xFFFFFFFF);
}

TEST_F(MainPlayerTest, FightsByItselfAndReturnsToItsPlace) {
    Enter({20.5f, 0, 20.5f});
    Learn();
    AddEnemy(201, {28.5f, 0, 20.5f});
    Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
    Step(10);
    EXPECT_EQ(Target(), 201u);
    // The enemy is 8 units away and the skills reach 3, so he has chosen it but must walk before
    // he can cast.
    EXPECT_FALSE(HasSent(UseSkill)) << "it is out of reach";
    Step(25);
    EXPECT_TRUE(HasSent(UseSkill));
    FindChar(201)->CombatLogic().DoDie();
    Step(80);
    // With the enemy dead he goes back to where the fight was switched on, and the automatic fight
    // stays on.
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {20.5f, 0, 20.5f}, 1.5f));
    EXPECT_TRUE(Command().IsOpenAutoCombat());
}

TEST_F(MainPlayerTest, FightsPlayersByItselfAndWithAllItsSkills) {
    Enter({20.5f, 0, 20.5f});
    Learn();
    PDGetSkillSlotResult slots;
    for (const auto& [pos, skill] : {std::pair{1, Slash}, {3, Blast}})
        std::tie(slots.SkillSlot.SkillSlotList[pos].SkillID, slots.SkillSlot.SkillSlotList[pos].IsActive) =
            std::tuple(skill, 1);
    Tell(slots);
    Tell(PlayerAt(101, {22.5f, 0, 20.5f}));
    // A player isn't attacked merely for being near; this makes 101 an enemy.
    PDCampUpdateResult camp;
    std::tie(camp.ObjID, camp.CampRelation) = std::tuple(101, CAMP_ENEMY);
    Tell(camp);
    Sent();
    CharacterManager::Instance().SetSkillPosList2(SP_SKILL3, 0, 1);
    Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
    Step(10);
    EXPECT_EQ(Target(), 101u);
    EXPECT_EQ(Receive<PDLockObj>().ObjID, 101u);
    EXPECT_EQ(Receive<PDUseSkill>().SkillID, Blast) << "the plain attack comes last";
}

TEST_F(MainPlayerTest, TellsTheServerOnceWhomAMovingThingHasTouched) {
    Add("SpecialObj", "INT BYTE SET\nID Type AIActionArg\n44 5 0=AI_ACT_COLLIDE(0,0,0,0,150)");
    Enter({20, 0, 20});
    PDNewSpecialObj shell;
    std::tie(shell.ObjID, shell.TemplatelID, shell.ModelID) = std::tuple(301, 44, TestModels::Wolf);
    shell.Pos = {24, 20};
    Tell(shell);
    Step(5);
    // At 4 units the object doesn't touch him. Placed 1 unit away he is reported once, and staying
    // there for more frames doesn't repeat it.
    EXPECT_FALSE(HasSent(MessageId<PDCollideObj>));
    Place({23, 0, 20});
    Step(5);
    const auto touch = Receive<PDCollideObj>();
    EXPECT_EQ(std::pair(touch.ObjID, touch.SpecialObjID), std::pair(PlayerID, 301u));
    Step(5);
    EXPECT_FALSE(HasSent(MessageId<PDCollideObj>));
}

TEST_F(MainPlayerTest, LeansWithTheSlopeWhereItsModelSaysSo) {
    constexpr int Size = 32, Lean = 116;
    std::string heights, mask;
    for (int cell = 0; cell < Size * Size; ++cell) {
        // Heights are in hundredths of a unit: each cell adds 50, so the ground rises by half a
        // unit per unit of x. That is why the normal expected below is (-0.5, 1, 0), normalised.
        heights += std::to_string(cell % Size * 50) + "|";
        mask += "1|";
    }
    grid = "INT INT ARRAYUINT16 ARRAYBYTE\nID Size PointsY Mask\n1 32 " + heights + " " + mask;
    actions = {{1, Lean, "0;3", 2}};
    Enter({10.5f, 0, 10.5f});
    auto& avatar = *Hero().BoundAvatar();
    avatar.PlayCommonAction(1, 0);
    Step(30);
    const Vec3 up = avatar.GetTrans()->Up();
    EXPECT_TRUE(IsNear(up, Vec3(-0.5f, 1, 0).Normalized(), 0.02f)) << up.x << " " << up.y << " " << up.z;
    // The lean belongs to the action. Once that is over he stands upright again, though the slope
    // is still there.
    Step(30);
    EXPECT_TRUE(IsNear(avatar.GetTrans()->Up(), Vec3::Up, 0.01f));
}

TEST_F(MainPlayerTest, TravelsThroughDoorsAndCallsBackOnTheLastMap) {
    // Map 10 has no direct link to 11, so the way leads over 13.
    Add("MapConnect", "INT ARRAYINT\nID ConnectMap\n10 13\n13 10|11\n11 13");
    // The entries 0, 1 and 2 of a position are x, y and z: the first path begins at (12, 0, 3).
    // The fourth has no places, and a search for it fails at once.
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=12;1=0;2=3\n2 1=13 0=5;1=0;2=5\n3 1=11 0=9;1=0;2=20\n"
                "4 1=11 -");
    Add("Transmission", "INT INT INT INT FLOAT FLOAT\nID Type PathID MapID DestX DestZ\n7 0 1 13 4 20\n8 0 2 11 4 20");
    Enter();
    RouteManager& routes = World()->GetRouteManager();
    int arrivals = 0;
    EXPECT_FALSE(routes.WorldRoute_FindPath(4, nullptr)) << "a path without places";
    ASSERT_TRUE(routes.WorldRoute_FindPath(3, [&] { ++arrivals; }));
    Step(80);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {12, 0, 3}));
    // The blow pushes him 6 units from the door. He has to walk back and wait there, without this
    // counting as an arrival.
    Hero().CombatLogic().OnHurtBack(9, {18, 3});
    Step(80);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {12, 0, 3})) << "back at the door";
    EXPECT_EQ(arrivals, 0);
    EXPECT_FALSE(routes.IsAuto()) << "while he waits";
    // He lands on the last map without passing 13. The journey still goes on from there to (9,
    // 20), calls back once and is then dropped.
    Enter({4, 0, 20}, 11); // at once, as with a scroll
    EXPECT_TRUE(routes.IsAuto());
    EXPECT_NE(Step(40).find("153(false)"), std::string::npos) << "the screen has shown that he was led";
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {9, 0, 20}));
    EXPECT_EQ(arrivals, 1);
    EXPECT_FALSE(routes.WorldRoute_IsValid());

    // The same goal given by coordinates, with the last argument false. The journey doesn't report
    // itself as automatic on the last map, but still ends with its call.
    Enter({2, 0, 3}, 10);
    ASSERT_TRUE(routes.WorldRoute_FindPath(
        11, 9, 20, [&] { ++arrivals; }, false));
    Step(80);
    Enter({4, 0, 20}, 11);
    EXPECT_FALSE(routes.IsAuto());
    Step(40);
    EXPECT_EQ(arrivals, 2) << "without the mark on the screen, too";

    Enter({2, 0, 3}, 10);
    ASSERT_TRUE(routes.WorldRoute_FindPath(3, nullptr));
    Step(80);
    // Taking and releasing the control while he waits at the door is enough to cancel the journey,
    // so nothing resumes on the next map.
    Command().ControlFadeIn();
    Command().ControlFadeOut();
    Enter({4, 0, 20}, 11);
    EXPECT_FALSE(routes.IsAuto()) << "he has given the journey up at the door";
    EXPECT_EQ(Step(40).find("153("), std::string::npos);
}

TEST_F(MainPlayerTest, ARouteOutlastsWhatStopsThePlayerOnTheSameMap) {
    Enter({2.5f, 0, 2.5f});
    int arrivals = 0;
    const auto root = [this](bool isRooted) {
        PDLogicObjBaseInfo info;
        info.ObjID = PlayerID;
        info.CombatStatus.Set(STATUS_ROOTED, isRooted);
        // The same two flags go with each status message in these tests.
        for (const int bit : {0, 12}) info.UpdateFlag.Set(bit, true);
        Tell(info);
    };
    const std::pair<const char*, std::function<void()>> interruptions[]{
        {"rooted",
         [&] {
             root(true);
             Step(20);
             // While he is rooted no attempt to walk may reach the server; the route only waits.
             EXPECT_FALSE(HasSent(MoveTo));
             root(false);
         }},
        {"knocked back",
         [] {
             Hero().CombatLogic().OnHurtBack(9, {6, 6});
         }},
        {"put elsewhere",
         [this] {
             Place({9, 0, 9});
         }},
        {"stopped", [] { CharacterManager::Instance().StopMainPlayer(); }}};
    // Each round starts afresh from the same place. The route has to survive the interruption, so
    // the call comes later, and exactly once.
    for (const auto& [what, interrupt] : interruptions) {
        SCOPED_TRACE(what);
        Hero().SetPosition({2.5f, 0, 2.5f}, true, false);
        arrivals = 0;
        World()->GetRouteManager().WorldRoute_FindPath(
            10, 20.5f, 9.5f, [&] { ++arrivals; }, true);
        Step(10);
        Sent();
        interrupt();
        Step(20);
        EXPECT_EQ(arrivals, 0);
        Step(150);
        EXPECT_EQ(arrivals, 1);
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), {20.5f, 0, 9.5f}));
    }
}

TEST_F(MainPlayerTest, WalksWhereABrokenTransferWouldHaveLed) {
    constexpr int Path = 1;
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=12;1=0;2=3");
    Enter();
    int arrivals = 0;
    const auto arrive = [&] {
        ++arrivals;
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), {12, 0, 3}));
    };
    // Returns how often the journey arrived and resets the count for the next round. The stick is
    // let go before the last 40 frames, so a journey that was only held up by it would still show
    // in the result.
    const auto breakOff = [&](const std::function<void()>& incident) {
        Hero().SetPosition({2.5f, 0, 2.5f}, true, false);
        World()->GetRouteManager().SetPrePathInfo(Path, 2, arrive, true, 0);
        bridge->OnSkillTransmission(Path, 3, 1);
        Step(10);
        incident();
        bridge->OnSkillTransmissionBreak(Path, 1);
        Step(100);
        Command().SetMotionDirection({});
        Command().ControlFadeOut();
        Step(40);
        return std::exchange(arrivals, 0);
    };
    EXPECT_EQ(breakOff([] {}), 1) << "by a blow";
    EXPECT_EQ(breakOff([] { Command().ControlFadeIn(); }), 0) << "by the stick";
    EXPECT_EQ(breakOff([] { Command().SetMotionDirection({0, 0, 1}); }), 0);
    EXPECT_EQ(breakOff([] { Command().ControlFadeIn(), Command().ControlFadeOut(); }), 0);
    // Repeats the first case to show that the cancelled rounds have left nothing behind that would
    // stop a later journey.
    EXPECT_EQ(breakOff([] {}), 1);
}

TEST_F(MainPlayerTest, AWaitingJourneyYieldsToWhatThePlayerChoosesMeanwhile) {
    constexpr int Path = 1;
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=30;1=0;2=3");
    Enter();
    RouteManager& routes = World()->GetRouteManager();
    // The order matters: the first choice leads him to (4.5, 9.5), and the second only cancels, so
    // he is expected to be still standing there.
    const std::pair<const char*, std::function<void()>> choices[]{
        {"another place", [&] { routes.WorldRoute_FindPath(10, 4.5f, 9.5f, nullptr, true); }},
        {"the stick", [] {
             Command().ControlFadeIn();
             Command().ControlFadeOut();
         }}};
    for (const auto& [what, choose] : choices) {
        int arrivals = 0;
        routes.SetPrePathInfo(
            Path, 1, [&] { ++arrivals; }, false, 0);
        choose();
        Step(200);
        EXPECT_EQ(arrivals, 0) << what;
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), {4.5f, 0, 9.5f})) << what;
    }
}

TEST_F(MainPlayerTest, AJourneyThatBeginsAfterADungeonOutlastsTheStickThere) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=9;1=0;2=3");
    Enter({}, 12);
    // The journey is prepared on map 12 for a path on map 10. Using the stick before he gets there
    // must not cancel it.
    World()->GetRouteManager().SetPrePathInfo(1, 0, {}, false, 0);
    Command().ControlFadeIn();
    Command().ControlFadeOut();
    Enter();
    Step(60);
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {9, 0, 3}));
}

TEST_F(MainPlayerTest, TellsItsMovesOnTheNextMapThoughSomethingHasForbiddenIt) {
    Enter();
    Hero().CanSendMove(false); // as while the rest of the game is fetched
    // Entering a map lifts the ban set above; otherwise he would walk there without the server
    // knowing.
    Enter({2.5f, 0, 2.5f}, 11);
    Hero().MoveLogic().MoveTo({9, 0, 9});
    Step(2);
    EXPECT_TRUE(HasSent(MoveTo));
}

TEST_F(MainPlayerTest, AJourneyWhoseEndPlansAnotherGoesOn) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=12;1=0;2=3\n2 1=10 0=12;1=0;2=9");
    Enter();
    RouteManager& routes = World()->GetRouteManager();
    for (const bool isCallOnly : {true, false}) {
        // The call at the end of the first journey plans the second one. Whatever clears the first
        // must not clear this new plan with it, so he has to end at z 9 and not at z 3.
        routes.SetPrePathInfo(
            1, 0, [&] { routes.SetPrePathInfo(2, 1, nullptr, false, 0); }, isCallOnly, 0);
        Step(200);
        EXPECT_TRUE(IsNear(Hero().GetPosition(true), {12, 0, 9})) << isCallOnly;
        Hero().SetPosition({2.5f, 0, 2.5f}, true, false);
    }
}

TEST_F(MainPlayerTest, FightsWhomItCanReachBeforeThoseBehindAWall) {
    // Column 24 is closed from end to end: 201 and 202 at x 26.5 are 6 units off but out of reach,
    // while 203 is 10 units off on his own side.
    grid = GridTable(64, [](int x, int) { return x != 24; });
    Enter({20.5f, 0, 20.5f});
    Learn();
    AddEnemy(201, {26.5f, 0, 20.5f});
    AddEnemy(202, {26.5f, 0, 22.5f});
    AddEnemy(203, {10.5f, 0, 20.5f});
    Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
    Step(60);
    EXPECT_EQ(Target(), 203u);
    EXPECT_TRUE(HasSent(UseSkill));

    AddEnemy(204, {10.5f, 0, 40.5f});
    // Reachability is judged anew as enemies move: 202 now stands beside him and is preferred to
    // 204, which is about 20 units from where he began.
    FindChar(202)->SetPosition(Hero().GetPosition(true) + Vec3(1, 0, 0), true, false);
    FindChar(203)->CombatLogic().DoDie();
    Step(10);
    EXPECT_EQ(Target(), 202u) << "it has come round the wall";
    FindChar(202)->SetPosition({26.5f, 0, 22.5f}, true, false);
    FindChar(204)->CombatLogic().DoDie();
    Step(10);
    // With only unreachable enemies left he still takes one of them, and the test doesn't care
    // which.
    EXPECT_TRUE(Target() == 201 || Target() == 202) << "nobody else is left";
}

TEST_F(MainPlayerTest, OnlyJourneysGoOnWhenTheFightIsBrokenOff) {
    constexpr int Silenced = 2;
    Enter({20.5f, 0, 20.5f});
    Learn();
    AddEnemy(201, {50.5f, 0, 20.5f});
    const auto silence = [this](bool isSilenced) {
        PDLogicObjBaseInfo info;
        info.ObjID = PlayerID;
        info.CombatStatus.Set(Silenced, isSilenced);
        for (const int bit : {0, 12}) info.UpdateFlag.Set(bit, true);
        Tell(info);
    };
    // Tells whether he gets anywhere within 30 frames. It advances the game itself, so each call
    // also uses up that time.
    const auto walks = [this] {
        const Vec3 place = Hero().GetPosition(true);
        Step(30);
        return !IsNear(Hero().GetPosition(true), place, 0.1f);
    };
    Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
    Step(10);
    silence(true);
    // The status takes away only his skills. Without the second check, standing still could be
    // blamed on being unable to move.
    ASSERT_FALSE(LogicPlayer().GetBaseInfo()->CanUseSkill());
    ASSERT_TRUE(LogicPlayer().GetBaseInfo()->CanMove());
    Step(5);
    // Walking to an enemy makes no sense while he can't fight, so the approach stops; it resumes
    // as soon as the status ends.
    EXPECT_FALSE(walks());
    silence(false);
    EXPECT_TRUE(walks());
    Command().SetAutoCombat(AUTO_COMBAT_INVALID);
    Step(2);
    EXPECT_FALSE(walks()) << "the player has switched the fight off";

    // In this mode he is on a route and not approaching an enemy. He halts with a single message
    // while silenced and then goes on along the route.
    Command().SetAutoCombat(AUTO_COMBAT_QUEST);
    ASSERT_TRUE(World()->GetRouteManager().WorldRoute_FindPath(10, 20.5f, 60.5f, nullptr, true));
    Step(10);
    Sent();
    silence(true);
    Step(60);
    EXPECT_EQ(Sent(), Messages{MoveEnd}) << "he stands until he can fight";
    silence(false);
    EXPECT_TRUE(walks());
}

TEST_F(MainPlayerTest, APressThatWasRefusedDoesntWaitForAnotherCast) {
    Enter({20, 0, 20});
    Learn();
    AddEnemy(201, {22, 0, 20});
    Confirm(Slash, 201);
    // Returns false during the cast but is remembered and sent when the cast ends. Having been
    // sent once, it has to be forgotten even though no answer comes, or the next cast would send
    // it again.
    EXPECT_FALSE(Command().UseSkill(Blast, 201, true));
    Step(14);
    EXPECT_TRUE(HasSent(UseSkill));
    Step(20); // no answer
    Confirm(Slash, 201);
    Step(14);
    EXPECT_FALSE(HasSent(UseSkill));
}

TEST_F(MainPlayerTest, TellsTheServerWhenADoorFallsShutBeforeIt) {
    grid = GridTable(10, [](int x, int z) { return x != 5 || z > 6; });
    Enter();
    Hero().MoveLogic().MoveTo({8.5f, 0, 2.5f});
    Step(10);
    Sent();
    std::vector<int> door;
    // Cells are counted row by row, so 5, 15, 25 and so on close the whole column, gap included.
    for (int z = 0; z < 10; ++z) door.push_back(z * 10 + 5);
    Paths().UpdateWalkable(door, false);
    Step(60);
    EXPECT_EQ(Sent(), Messages{MoveEnd});
    EXPECT_EQ(Hero().GetActionType(), ACTION_IDLE);
    // He still walks to the corner before the gap, the last place he can reach, and reports his
    // stop there.
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {4.5f, 0, 7.5f}));
}

TEST_F(MainPlayerTest, SlidesOutOfADoorThatHasShutOnHim) {
    constexpr int Size = 12;
    // Columns 4 to 6 are open only in rows 4 to 6, a short passage between two open halves.
    grid = GridTable(Size, [](int x, int z) { return x < 4 || x > 6 || (z >= 4 && z <= 6); });
    constexpr Vec3 Inside{5.5f, 0, 5.5f};
    Enter(Inside);
    std::vector<int> door;
    for (const int z : {4, 5, 6})
        for (const int x : {4, 5, 6}) door.push_back(z * Size + x);
    // The passage closes with him in its middle, so the cell he stands in can't be walked on any
    // more.
    Paths().UpdateWalkable(door, false);
    for (const float aside : {-1.f, 0.f, 1.f}) {
        Hero().SetPosition(Inside, true, false);
        Command().SetMotionDirection(Vec3(1, 0, aside).Normalized());
        Step(30);
        // Column 7 is the first open one to the right. Pushing straight or at a slant has to bring
        // him there.
        EXPECT_GT(Hero().GetPosition(true).x, 7) << aside;
        Command().SetMotionDirection({});
        Step(1);
    }
}

TEST_F(MainPlayerTest, IsTakenOnlyByTheDoorThatHeIsLedTo) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=20;1=0;2=5\n2 1=10 0=35;1=0;2=5");
    // The doors lie at x 20 with a radius of 2 and at x 35 with a radius of 4.
    Add("Transmission", "INT INT INT INT INT\nID Type PathID Radius MapID\n7 0 1 2 11\n8 0 2 4 11");
    constexpr Vec3 Start{4.5f, 0, 5.5f};
    Enter(Start);
    RouteManager& routes = World()->GetRouteManager();
    const auto goTo = [&](float x, int frames, int pause = 0) {
        Hero().SetPosition(Start, true, false);
        Step(30 + pause); // the doors are looked for each 1.5 s
        Sent();
        routes.WorldRoute_FindPath(10, x, 5.5f, nullptr, true);
        Step(frames);
        return HasSent(MessageId<PDTransmission>);
    };
    // The varying pause shifts the moment at which doors are looked for, so that a search falls at
    // different points of his way past them.
    for (int pause = 0; pause < 30; pause += 3) EXPECT_FALSE(goTo(50.5f, 200, pause)) << "past both";
    EXPECT_TRUE(IsNear(Hero().GetPosition(true), {50.5f, 0, 5.5f}));
    EXPECT_TRUE(goTo(20.5f, 100));

    // After 62 frames he is inside a door on his way past it. Ending the walk there makes him
    // someone who stands in a door, and it takes him.
    EXPECT_FALSE(goTo(50.5f, 62));
    Command().ControlFadeIn();
    Hero().MoveLogic().MoveEnd();
    Command().ControlFadeOut();
    Step(30);
    EXPECT_TRUE(HasSent(MessageId<PDTransmission>)) << "he gives up his way in a door";

    Hero().SetPosition({20, 0, 5}, true, false);
    Command().ControlFadeIn();
    Command().SetMotionDirection({0, 0, 0.1f});
    // He stands in the first door with the stick slightly moved. A route ordered at that time
    // doesn't count as being led past, so the door still takes him.
    routes.WorldRoute_FindPath(10, 50.5f, 5.5f, nullptr, true);
    Step(32);
    EXPECT_TRUE(HasSent(MessageId<PDTransmission>)) << "he is still steered by hand";
}

TEST_F(MainPlayerTest, IsTakenByTheDoorThatHeWasLedToThoughAFightCallsHimAway) {
    Add("MapConnect", "INT ARRAYINT\nID ConnectMap\n10 11\n11 10");
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=22;1=0;2=8");
    Add("Transmission", "INT INT INT INT INT\nID Type PathID Radius MapID\n7 0 1 4 11");
    Enter({12, 0, 8});
    // The enemy stands on the far side from the door at x 22, so the automatic fight pulls him
    // away from where the journey leads.
    AddEnemy(201, {8, 0, 12});
    for (int pause = 0; pause < 60; pause += 5) {
        Command().StopAutoCombat();
        Hero().SetPosition({12, 0, 8}, true, false);
        Step(30 + pause); // the doors are looked for each 1.5 s
        Sent();
        Command().SetAutoCombat(AUTO_COMBAT_LOCAL);
        // The first half of the rounds names a goal on the map behind the door, the second half
        // the path of the door itself.
        if (pause < 30)
            World()->GetRouteManager().WorldRoute_FindPath(11, 24, 20, nullptr, true);
        else
            World()->GetRouteManager().WorldRoute_FindPath(1, nullptr);
        Step(70);
        EXPECT_TRUE(HasSent(MessageId<PDTransmission>)) << pause;
    }
    Command().StopAutoCombat();
    for (int pause = 0; pause < 30; pause += 5) {
        Hero().SetPosition({36, 0, 8}, true, false);
        Step(30 + pause);
        Sent();
        // From x 36 to x 10 he crosses the door at x 22. The earlier journey to it must no longer
        // count, since a newer order leads elsewhere.
        World()->GetRouteManager().WorldRoute_FindPath(10, 10, 8, nullptr, false, true);
        Step(110);
        EXPECT_FALSE(HasSent(MessageId<PDTransmission>)) << "he has gone elsewhere since, and passes it: " << pause;
    }
    // The first walk either crosses the door on its way to x 16 or stops before it at x 36. In
    // both cases the next journey, which needs the door, has to be let through.
    for (const float place : {16.0f, 36.0f}) {
        Hero().SetPosition({40, 0, 8}, true, false);
        World()->GetRouteManager().WorldRoute_FindPath(10, place, 8, nullptr, true);
        Step(130);
        Sent();
        World()->GetRouteManager().WorldRoute_FindPath(11, 24, 20, nullptr, false, true);
        Step(130);
        EXPECT_TRUE(HasSent(MessageId<PDTransmission>)) << "this way leads through it itself: " << place;
    }
    for (int pause = 0; pause < 30; pause += 5) {
        World()->GetRouteManager().WorldRoute_FindPath(1, nullptr);
        Step(130);
        // Having gone through the door and come back settles that journey, so passing the door
        // later must not take him again.
        Enter({22, 0, 8}, 11);
        Enter({14, 0, 8});
        Step(pause);
        World()->GetRouteManager().WorldRoute_FindPath(10, 40, 8, nullptr, false, true);
        Step(110);
        EXPECT_FALSE(HasSent(MessageId<PDTransmission>)) << "he has come back through it: " << pause;
    }
}

TEST_F(MainPlayerTest, ConfirmsOnlyTheMapThatHasLoaded) {
    Enter();
    PDEnterSceneNotify scene;
    // The second map is announced one frame after the first, before the first has been confirmed.
    // Only the last one, map 10, may be confirmed, and only once.
    for (const std::uint16_t map : {11, 10}) {
        std::tie(scene.SceneID, scene.SceneKey.MapID) = std::tuple(0x30000u + map, map);
        Tell(scene);
        Step();
    }
    Step(20);
    EXPECT_EQ(Receive<PDEnterSceneConfirm>().SceneID, scene.SceneID);
    EXPECT_FALSE(HasSent(MessageId<PDEnterSceneConfirm>));

    Tell(scene);
    Step();
    // The connection is renewed while a map is loading. That map must not be confirmed over the
    // new connection.
    Logic().Reconect(RELOGIN_MODE_TYPE1);
    Step(20);
    EXPECT_FALSE(HasSent(MessageId<PDEnterSceneConfirm>)) << "he has yet to log in";
}

TEST_F(MainPlayerTest, MeasuresHowFarAPathBeginsAlsoUpwards) {
    Add("Path", "INT SET SET\nPathID MapID PosSet0\n1 1=10 0=12;1=0;2=3\n3 1=11 -");
    grid = "INT INT ARRAYUINT16 ARRAYBYTE\nID Size PointsY Mask\n1 16 ";
    // Columns 0 to 7 are at height 10 and the rest at 410, a step of 4 units.
    for (int cell = 0; cell < 256; ++cell) grid += cell % 16 < 8 ? "10|" : "410|";
    grid += " ";
    for (int cell = 0; cell < 256; ++cell) grid += "1|";
    Enter({2, 0, 3});
    // The result is the squared distance, with height included: 10 units along x and 4 upwards
    // give 116. A path without places gives -1.
    EXPECT_NEAR(RouteManager::GetDistToFirstPoint(1), 10 * 10 + 4 * 4, 0.1f);
    EXPECT_EQ(RouteManager::GetDistToFirstPoint(3), -1);
}

TEST_F(MainPlayerTest, StandsWhileADoorIsAboutToTakeItAndLiesWhenItIsDead) {
    actions.push_back({.id = 900, .type = 1, .params = "attack;0", .length = 0.5f});
    // The second door names action 900 to be played on leaving. A dead hero must stay lying
    // instead of playing it.
    Add("Transmission", "INT INT SET\nID Type ClientOption\n7 0 -\n8 0 P=0(900,0)");
    Enter();
    Hero().MoveLogic().MoveTo({30, 0, 3});
    Step(4);
    ASSERT_EQ(Hero().GetActionType(), ACTION_MOVE);
    bridge->OnSkillTransmission(7, 0, 0);
    EXPECT_EQ(Hero().GetActionType(), ACTION_IDLE);
    Hero().CombatLogic().DoDie();
    bridge->OnSkillTransmission(8, 0, 0);
    EXPECT_EQ(Hero().GetActionType(), ACTION_DEATH);
}

TEST_F(MainPlayerTest, WaitsBehindADoorUntilItHasAppeared) {
    actions.push_back({.id = 900, .type = 1, .params = "attack;0", .length = 0.5f});
    // The second number in the option is the action played on arrival. Door 8 names one that
    // doesn't exist, and he still has to be freed to move after a while.
    Add("Transmission", "INT INT SET\nID Type ClientOption\n7 0 P=0(0,900)\n8 0 P=0(0,901)");
    Enter();
    for (const int door : {7, 8}) { // the action of the second is missing
        bridge->OnSkillTransmission(door, 0, 0);
        Place({9, 0, 9}, 0xFFFD);
        EXPECT_TRUE(Hero().IsAnimationForbidMove()) << door;
        Step(20);
        EXPECT_FALSE(Hero().IsAnimationForbidMove()) << door;
    }
}

TEST_F(MainPlayerTest, CanActAgainWhateverInterruptsIt) {
    using Deed = std::pair<const char*, std::function<void()>>;
    const Deed deeds[]{
        {"walking",
         [] {
             Hero().MoveLogic().MoveTo({40, 0, 40});
         }},
        {"on a route",
         [] { World()->GetRouteManager().WorldRoute_FindPath(World()->GetMapID(), 40, 9, nullptr, true); }},
        {"steered",
         [] {
             Command().SetMotionDirection({1, 0, 0});
         }},
        {"asking for a skill", [] { Command().UseSkill(Blast, INVALID_ID, true); }},
        {"casting, with another press waiting",
         [this] { Confirm(Slash), Command().UseSkill(Blast, INVALID_ID, true); }}};
    const Deed interruptions[]{
        {"corrected",
         [this] {
             Place({9, 0, 9});
         }},
        {"killed", [this] { Tell(PDPlayerDie()), Step(4), bridge->OnPlayerDieResult(); }},
        {"sent along a path that has no row",
         [this] {
             bridge->OnSkillTransmission(77, 0, 1), Step(4), Place({9, 0, 9}, 0xFFFD);
         }},
        {"kept from a transmission",
         [this] { bridge->OnSkillTransmission(7, 0, 0), Step(4), bridge->OnSkillTransmissionBreak(7, 0); }},
        {"sent to another map",
         [this] {
             // Switches between maps 10 and 11, so that each round really changes the map.
             bridge->OnSkillTransmission(7, 0, 0), Enter({9, 0, 9}, World()->GetMapID() == 10 ? 11 : 10);
         }},
        {"disconnected", [this] {
             server.Close(), Step(4), Reconnect(), Enter({9, 0, 9}), Learn();
         }}};
    Enter();
    Learn();
    // Five deeds and six interruptions give 30 pairs, run one after the other in the same world.
    // Anything that a pair leaves behind therefore also shows in the pairs after it.
    for (const auto& [doing, begin] : deeds)
        for (const auto& [what, interrupt] : interruptions) {
            SCOPED_TRACE(std::string(doing) + ", " + what);
            begin();
            Step(3);
            interrupt();
            Command().SetMotionDirection({});
            Step(30);
            Sent();
            // Two units to the right while x is below 30, for example from 9 to 11, and back to 28
            // otherwise, so that the many rounds don't drive him off to one side.
            const Vec3 goal{Hero().GetPosition(true).x < 30 ? Hero().GetPosition(true).x + 2 : 28, 0, 9.5f};
            Hero().MoveLogic().MoveTo(goal);
            EXPECT_EQ(Sent(), Messages{MoveTo});
            // Ends on arrival or after 200 frames of 0.1 s, so a walk that gets stuck fails the
            // check instead of hanging.
            for (int frames = 0; frames < 200 && Hero().GetActionType() == ACTION_MOVE; ++frames) Frame(0.1f);
            EXPECT_TRUE(IsNear(Hero().GetPosition(true), goal));
            EXPECT_TRUE(Command().UseSkill(Blast, INVALID_ID, false));
            EXPECT_TRUE(HasSent(UseSkill));
            Step(8);
        }
}

TEST_F(MainPlayerTest, TellsOnceWhereACorrectionHasStoppedIt) {
    Enter({2.5f, 0, 2.5f});
    // The second round has the avatar waiting with its movement when the correction arrives; the
    // server has to be told of the stop in that case too.
    for (const bool isLeaping : {false, true}) {
        Hero().MoveLogic().MoveTo({20.5f, 0, 9.5f});
        Step(10);
        Sent();
        Hero().BoundAvatar()->SetWaitMove(isLeaping);
        Place({9, 0, 9});
        EXPECT_EQ(Sent(), Messages{MoveEnd});
        Hero().BoundAvatar()->SetWaitMove(false);
        Place({9, 0, 9});
        EXPECT_EQ(Sent(), Messages()) << "he stands";
    }
}

TEST_F(MainPlayerTest, HisStepsSplashAndSound) {
    // Entry 2 is the one used on water: it leads to effect 802, while sound 70 is the same in both
    // entries.
    Add("FootStep", "INT SET\nID Effect\n1 1=0(800,70,0);2=0(802,70,0)");
    Enter();
    AddToTable<AnimationConfig>(R"({"dataList": [{"id": 2, "rightFootPoint": [0.5]}]})");
    AddToTable<EffectConfig>(R"({"dataList": [{"ID": 802, "lifeTime": 0.1}]})");
    AddToTable<SoundPlayConfig>(R"({"dataList": [{"ID": 70, "soundResID": 900, "volume": 1}]})");
    assets->Template(802, "splash")->Add<EffectBase>();
    assets->Asset<engine::AudioClip>(900)->length = 0.1f;
    engine::Node* ground = engine::Node::Create("ground");
    ground->SetLayer(static_cast<int>(engine::Layer::Ground));
    ground->SetTag("WATER");
    auto* box = ground->Add<engine::BoxCollider>();
    box->SetSize({200, 1, 200});
    // The box is 1 high and centred half a unit below zero, so its top lies exactly at height 0
    // under his feet.
    box->SetCenter(Vec3::Up * -0.5f);
    Command().SetMotionDirection({1, 0, 0});
    bool splashes = false, sounds = false;
    // Effect and sound last only 0.1 s, so both are looked for after each frame and remembered
    // once seen.
    for (int frames = 0; frames < 40; ++frames) {
        Step();
        splashes |= Man::Effect()->GetEffectByID(802) != nullptr;
        sounds |= Man::Media()->LiveCount() > 0;
    }
    EXPECT_TRUE(splashes);
    EXPECT_TRUE(sounds);
}

TEST_F(MainPlayerTest, CastsHisShadowAlsoWhereTheProjectorIsLoadedAlready) {
    // Registered before he enters, so the projector is at hand at once when the shadows are set
    // up.
    assets->Template(Engine::Render::ShadowManager::PROJECTOR_RES_ID, "shadows");
    Enter();
    const auto projectors = engine::Node::FindAll<engine::Projector>();
    // There has to be exactly one projector, and its camera may see only the layer of the player.
    ASSERT_EQ(projectors.size(), 1u);
    EXPECT_EQ(base::Deref(projectors[0]->GetNode()->Get<engine::Camera>()).cullingMask,
              engine::LayerMask({engine::Layer::Player}));
}
