/*
 * Sets a player who fights by himself into small built scenes and judges him by outcomes: hits
 * landed, where he stands, how high, and how soon. A shared fixture registers his skills and AI
 * and spawns him; a test lays ground, walls and a navigation graph, adds foes, starts him and
 * steps the simulated time. Many scenes make the graph disagree with the colliders on purpose, so
 * the bounds written into the checks follow from the sizes of the boxes. The last part draws whole
 * dungeons from a seed and only asks whether he gets through them without standing idle.
 */
#include "base/Format.h"
#include "base/Random.h"
#include "engine/core/Frame.h"
#include "engine/core/Layers.h"
#include "engine/core/Time.h"
#include "engine/navigation/NavGraph.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "support/base/Seed.h"
#include "support/game/Fight.h"
#include "world/ai/BaseAI.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/ControlledStates.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/magic/MagicObjectConfig.h"
#include "world/roles/RolePartner.h"
#include "world/scene/PathPoints.h"

#include <random>

using base::Ref;
using base::Vec3;
using engine::Layer;
using engine::Node;

namespace {

/// The player fights by himself, with a blade or a bow.
class AutomaticFight : public Fight {
public:
    // The values are the skill IDs under which the constructor registers them, and Begin's row
    // names the rush by its number 4, so a new entry belongs at the end. The underscore keeps
    // Rush_ from hiding the state type Rush, which RushesIn asks for inside this class.
    enum Skill { Blade = 1, Bow, HeavyBlow, Rush_, Claw, Dart };

    // Registers what the scenes share before a role is spawned. The strings are fragments of
    // "key": value pairs without braces. Blade, Claw and Bow differ from HeavyBlow in
    // isNormalAttack, and the bullet is registered under 1 because the shot names "bulletID": 1; a
    // test that wants another bullet has to keep these two in step.
    AutomaticFight() {
        AddScript<AIConfigX>(100, "AIPlayerFight", R"("findTargetDis": 25, "lostTargetDis": 30, "choseTargetDis": 5)");
        const std::string blow = R"("animationName": "attack", "rotateType": 1, "rotateFollowType": 1,
            "attackRange": 2.5, "attackAngle": 120)";
        const std::string shot = R"("animationName": "attack", "rotateType": 1, "rotateFollowType": 1,
            "bulletID": 1, "firePos": [0, 0, 0.6])";
        AddSkill(Blade, "SkillAreaAttack", blow, R"("spellDistance": 2, "isNormalAttack": true)");
        AddSkill(Claw, "SkillAreaAttack", blow, R"("spellDistance": 1.5, "spellAngle": 30, "isNormalAttack": true)");
        AddSkill(HeavyBlow, "SkillAreaAttack", blow, R"("spellDistance": 2.5, "coolDownTime": 4)");
        AddSkill(Bow, "SkillFireBulletOnce", shot, R"("spellDistance": 8, "isNormalAttack": true)");
        AddSkill(Dart, "SkillFireBulletOnce", shot,
                 R"("spellDistance": 8, "spellAngle": 10, "coolDownTime": 3, "isNormalAttack": true)");
        AddSkill(Rush_, "SkillRush", R"("animationName": "run", "rushSpeed": 15)");
        AddScript<MagicObjectConfig>(1, "MagicFlashBullet", R"("bulletID": 9101, "moveSpeed": 14, "maxMoveLength": 12,
            "radiusuCorrect": 0.4, "hitTargetDestroy": true, "hitWallDestroy": true, "lifeTime": 3)");
    }
    // Spawns him last, so the scene has to stand before the call. With 1e7 hit points the foes
    // can't end a test by killing him. The return type must stay void, since ASSERT_TRUE returns
    // from the function it stands in; a failure there leaves only Begin, not the test that called
    // it.
    void Begin(Skill weapon, bool rushes, Vec3 place = {}) {
        hero = &SpawnPlayer(place, {.hp = 1e7f,
                                    .attack = Attack,
                                    .attacks = {weapon},
                                    .skills = {HeavyBlow},
                                    .row = rushes ? R"("RushSkillID": 4)" : ""});
        ASSERT_TRUE(hero->SetAutoGame(true));
    }
    /// The graph doesn't know it.
    static Node* Box(Vec3 centre, Vec3 size, Layer layer = Layer::Wall) {
        // The position is the middle of the box, not its foot: a floor with centre -0.5 and height
        // 1 has its top at 0, and a wall with centre 1 and height 4 reaches from -1 to 3.
        Node* box = Node::Create("box");
        box->SetLayer(static_cast<int>(layer));
        box->SetPosition(centre);
        box->Add<engine::BoxCollider>()->SetSize(size);
        return box;
    }
    /// In place of the level ground: 12 m long, in the origin, between two shores. The graph knows only these.
    static Node* LayRaft() {
        // The level ground has to go first, or it would still carry whoever leaves the raft.
        engine::DestroyNow(Node::Find("ground"));
        Node::Create("shores")->SetPosition({-50, 0, -50});
        auto& shores = *Node::Find("shores")->Add<engine::NavGraph>();
        shores.cellSize = 10;
        std::vector<engine::NavGraph::Cell> cells(100);
        // Cells lie row by row along z, with x running inside a row. Ten to a row and 10 m each,
        // starting at z -50, the indices 40 to 59 are the rows from z -10 to 10. The raft ends at
        // 6 and the shores begin at 10, which leaves 4 m of nothing on either side.
        for (int i = 40; i < 60; ++i) cells[i].isWalkable = false;
        shores.Build(10, cells);
        for (const float z : {-30.f, 30.f}) Box({0, -0.5f, z}, {99, 1, 40}, Layer::Ground);
        return Box({0, -0.5f, 0}, {12, 1, 12}, Layer::Ground);
    }
    /// How often he rushes meanwhile.
    int RushesIn(float seconds) {
        // Counts the beginnings of rushes, not the frames spent in one. A rush that is already
        // under way at the call counts as one, since the state before it is taken as false.
        int rushes = 0;
        for (bool was = false; seconds > 0; seconds -= Step()) {
            const bool is = hero->Behavior().IsState<Rush>();
            rushes += is && !std::exchange(was, is);
            // Needed although the line above also sets it: && skips the exchange when he isn't
            // rushing, so without this the end of a rush would go unnoticed and the next one
            // wouldn't count.
            was = is;
        }
        return rushes;
    }

    // Empty until Begin has run; the tests that spawn their roles by other calls don't use it.
    Ref<MainPlayer> hero;
};

// Tests with several cases make a local AutomaticFight for each round, so that roles, hits and
// hero start anew. There the calls on roles must go through that object, while static ones such as
// Box and LayRaft act on the common scene and need none.
class AutomaticFightTest : public testing::Test, public AutomaticFight {};

// The wall covers x -1.5 to 1.5 right between him and the wolf, so a rush straight at it ends
// there. One vain attempt is allowed, but he must then walk, and the hits prove that he got round.
// The exact count for the second foe shows that the failure hasn't put him off rushing for good.
TEST_F(AutomaticFightTest, WalksRoundWhatHasStoppedHisRush) {
    AddWall({0, 0, 3}, 3, 1);
    Role &wolf = AddMonster({0, 0, 6}), &next = AddMonster({9, 0, 11});
    Begin(Blade, true);
    EXPECT_LE(RushesIn(6), 1);
    EXPECT_GT(HitsOn(&wolf), 4);
    wolf.Destroy();
    EXPECT_EQ(RushesIn(4), 1) << "at the next one";
    EXPECT_GT(HitsOn(&next), 2);
}

TEST_F(AutomaticFightTest, StaysWithFriendAndFoeOnARaftThatTheGraphDoesNotKnow) {
    for (const bool hasCabin : {false, true}) {
        SCOPED_TRACE(hasCabin);
        AutomaticFight fight;
        LayRaft();
        // The cabin is 6 m wide on a deck of 12 m, so 3 m stay free on either side of it.
        if (hasCabin) Box({0, 2, 0}, {6, 4, 1});
        // Its top lies at -0.4, within an easy step down, and it is on the same layer as the deck.
        // Finding ground below is therefore not enough to tell that a place is on board.
        if (hasCabin) Box({0, -0.9f, 0}, {99, 1, 20}, Layer::Ground); // the lava is close below
        Fight::AddScript<AIConfigX>(6, "AINPCFollow", "");
        Role &wolf = fight.AddMonster({0, 0, 4.5f}), &friendly = fight.AddAlly({0, 0, -5}, R"("AIRule": 6)");
        fight.Begin(Blade, false, {0, 0, -3});
        fight.Step(8);
        EXPECT_GT(fight.HitsOn(&wolf), 6);
        EXPECT_GT(friendly.Position().z, -2);
        // The deck reaches 6 m from the origin along both axes, so the larger of the two
        // coordinates tells whether somebody has left it.
        for (const Role* role : {&friendly, static_cast<Role*>(fight.hero.Get())})
            EXPECT_LT(std::max(std::abs(role->Position().x), std::abs(role->Position().z)), 6);

        // A guard jumps to him, where only the shore is behind him.
        wolf.Destroy();
        fight.hero->SetAutoGame(false);
        fight.hero->SetPosition({0, 0, -5});
        fight.hero->LookAt({});
        Fight::AddScript<AIConfigX>(7, "AITargetLowHP", R"("stopDis": 2, "followDistance": 4, "transDis": 5)");
        const Role& guard = fight.AddAlly({4, 0, 5}, R"("AIRule": 7)");
        guard.Partner().SetLeader(fight.hero);
        // From (4, 5) to (0, -5) it is about 10.8 m, more than transDis 5. Nobody walks almost 9 m
        // in 0.3 s, so being within 2 m afterwards means that the guard has jumped.
        fight.Step(0.3f);
        EXPECT_LT(Distance(guard.Position(), fight.hero->Position()), 2);
    }
}

// The wait must start again from zero when the pause ends. He stands 5 s before the pause and 9 s
// after it, 14 s together, and must still be on his spot; only within the next 4 s may he go
// ashore. A wait that merely went on where it was interrupted would have run out before the first
// check.
TEST_F(AutomaticFightTest, WaitsOnARaftAnewAfterEachPause) {
    for (const bool isHeld : {false, true}) { // or he fights by hand
        SCOPED_TRACE(isHeld);
        AutomaticFight fight;
        LayRaft();
        Box({0, -0.5f, 8.4f}, {12, 1, 3.2f}, Layer::Ground); // a landing stage, 0.8 m away
        auto* path = Node::Create("path")->Add<PathPoints>();
        path->ID = 1;
        path->points = {{0, 0, 0}, {0, 0, 20}};
        PathPoints::SetMainPath(1);
        fight.Begin(Blade, false);
        fight.hero->Body().SetParent(Node::Create("raft"));
        const auto pause = [&](bool on) {
            // SetAutoGame takes the opposite sense, hence the negation. Its result is cast away
            // because both branches of the conditional must have the same type, here void.
            isHeld ? fight.hero->SetStateValue(RoleStateValue::Under_Control, on) : void(fight.hero->SetAutoGame(!on));
        };
        fight.Step(5);
        pause(true);
        fight.Step(12);
        pause(false);
        fight.Step(9);
        EXPECT_LT(fight.hero->Position().z, 1);
        EXPECT_TRUE(fight.StepUntil([&] { return fight.hero->Position().z > 6; }, 4));
    }
}

// The guard starts about 10.8 m from his leader, beyond transDis 5, so he has to pick a place near
// him at once. A leader who stands, rides or leaps still counts as being on the deck; one who
// hovers or sits above it doesn't, and then the guard goes to the shore that the graph knows.
TEST_F(AutomaticFightTest, HasAGuardWhoFollowsHimOntoARaftButNotIntoTheAir) {
    struct Case {
        const char* name;
        std::function<void(Role& hero, Role& horse)> go;
        bool isFollowed;
    };
    const auto leap = [](Role& hero, Role&) { hero.Motion().AddFlyForceSpeed({0, 9, 0}, 20, 0); };
    // Thrown towards the shore at positive z, the one opposite to the shore that isAshore watches.
    const auto leapAshore = [](Role& hero, Role&) {
        hero.SetPosition({0, 0, 3});
        hero.Motion().AddFlyForceSpeed({0, 10, 8}, 20, 0);
    };
    const auto sit = [](Role& hero, Role&) { hero.Body().SetParent(Node::Create("seat"), {0, 2, -5}, {}); };
    const auto ride = [](Role& hero, Role& horse) { horse.Body().AttachRole(hero, CHILD_EFFECT_POINT::TOP, {}, {}); };
    // The horse is moved only once he is mounted, so that it takes him along, and it loses its
    // gravity so that it stays 5 m up instead of dropping back to the deck.
    const auto fly = [&](Role& hero, Role& horse) {
        ride(hero, horse);
        horse.Motion().SetUseGravity(false);
        horse.SetPosition({0, 5, -5});
    };
    // Only the first element names its type: the loop deduces the type of the list from it, and
    // the other braces convert to that.
    for (const Case& c : {Case{"stands", [](Role&, Role&) {}, true},
                          {"leaps", leap, true},
                          {"leaps ashore", leapAshore, true},
                          {"rides", ride, true},
                          {"flies", fly, false},
                          {"sits on a raised seat", sit, false}}) {
        SCOPED_TRACE(c.name);
        AutomaticFight fight;
        LayRaft();
        Fight::AddScript<AIConfigX>(7, "AITargetLowHP", R"("stopDis": 2, "followDistance": 4, "transDis": 5)");
        Role &horse = fight.AddAlly({-3, 0, -5}), &guard = fight.AddAlly({4, 0, 5}, R"("AIRule": 7)");
        MainPlayer& hero = fight.SpawnPlayer({0, 0, -5});
        fight.Step(0.1f);
        c.go(hero, horse);
        // Made his leader only after the leap or the mounting, so the guard never decides on the
        // strength of the earlier pose.
        guard.Partner().SetLeader(&hero);
        const auto isAshore = [&] { return guard.Position().z < -6; };
        // The two must differ. Where he is followed, the guard must not pass z -6, the edge of the
        // raft, at any time in these 2 s, so StepUntil has to return false; where he isn't, it has
        // to return true because the guard has gone ashore.
        EXPECT_NE(fight.StepUntil(isAshore, 2), c.isFollowed);
        EXPECT_NEAR(guard.Position().y, 0, 0.1f);
    }
}

// The guard has to land near a leader whose back is 0.55 m from a wall, without ending up in or
// behind that wall. Coarse and fine cells and a thin and a thick wall are combined, since each
// pair places the edge of the walkable cells differently against the wall.
TEST_F(AutomaticFightTest, HasAGuardWhoJumpsToHimBesideAWallOnStairsNotIntoIt) {
    for (const float cell : {0.5f, 1.0f})
        for (const float thickness : {0.2f, 2.0f}) {
            SCOPED_TRACE(testing::Message() << "cells of " << cell << " m, a wall of " << thickness << " m");
            AutomaticFight fight;
            engine::DestroyNow(Node::Find("ground"));
            // Gives the top of the step at x, and the boxes below are laid to match it: x 1.1
            // divided by 0.6 is 1.83, so step 1 with its top at 0.3, and the box for step 1 has
            // its centre at -0.7 and a height of 2.
            const auto height = [](float x) { return 0.3f * std::floor(x / 0.6f); };
            for (int step = -20; step < 20; ++step)
                Box({0.6f * step + 0.3f, 0.3f * step - 1, 0}, {0.6f, 2, 24}, Layer::Ground);
            // Half the thickness is added so that the near face stays at z 0.7 for both walls.
            Box({0, 0, 0.7f + thickness / 2}, {20, 20, thickness}); // he has his back to it
            auto& graph = *Node::Create("stairs")->Add<engine::NavGraph>();
            graph.GetNode()->SetPosition({-12, 0, -12});
            graph.cellSize = cell;
            graph.erosion = 1;
            std::vector<engine::NavGraph::Cell> cells;
            const int width = static_cast<int>(24 / cell);
            for (int i = 0; i < width * width; ++i) {
                const float x = (i % width + 0.5f) * cell - 12, z = (i / width + 0.5f) * cell - 12;
                // A cell counts by its middle alone. With cells of 1 m the row from z 0 to 1 has
                // its middle at 0.5 and is walkable although the wall begins at 0.7 inside it;
                // with cells of 0.5 m the last walkable row ends at 0.5.
                cells.push_back({height(x), z < 0.7f});
            }
            graph.Build(width, std::move(cells));
            Fight::AddScript<AIConfigX>(7, "AITargetLowHP", R"("stopDis": 1.5, "followDistance": 3, "transDis": 5)");
            MainPlayer& hero = fight.SpawnPlayer({1.1f, height(1.1f), 0.15f});
            hero.SetRotationEuler({0, 180, 0});
            const Role& guard = fight.AddAlly({0, 0, -9}, R"("AIRule": 7)");
            guard.Partner().SetLeader(&hero);
            fight.Step(0.3f);
            EXPECT_LT(Distance(guard.Position(), hero.Position()), 4);
            EXPECT_LT(guard.Position().z, 0.3f);
        }
}

// One box is both deck, z 0 to 10, and shore behind it. The graph bars z -1 to 10 but still calls
// z -10 to -1 walkable, where there is no ground any more. He starts at z 1, so the nearest
// walkable cells are the wrong ones, and he must go the longer way over the deck.
TEST_F(AutomaticFightTest, GoesAshoreWhereHisRaftHasLandedAndNotBackToWhereItLay) {
    engine::DestroyNow(Node::Find("ground"));
    Box({0, -0.5f, 15}, {12, 1, 30}, Layer::Ground); // a deck of 10 m, and the shore behind it
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-5, 0, -10});
    std::vector<engine::NavGraph::Cell> cells(400);
    for (int i = 90; i < 200; ++i) cells[i].isWalkable = false;
    graph.Build(10, std::move(cells));
    auto* path = Node::Create("path")->Add<PathPoints>();
    path->ID = 1;
    path->points = {{0, 0, 0}, {0, 0, 20}};
    PathPoints::SetMainPath(1);
    Begin(Blade, false, {0, 0, 1});
    Step(6);
    EXPECT_TRUE(OffTheGround().empty());
    EXPECT_GT(hero->Position().z, 18);
}

// The shores end at z 0 and begin again at z 8, and the graph bars just that gap. The foe at z 10
// is well within his findTargetDis of 25, so it is only the gap that may keep him back.
TEST_F(AutomaticFightTest, StaysOnBoardWhileHisEnemyWaitsOnTheOtherShore) {
    engine::DestroyNow(Node::Find("ground"));
    for (const float z : {-10.f, 18.f}) Box({0, -0.5f, z}, {20, 1, 20}, Layer::Ground);
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-5, 0, -20});
    std::vector<engine::NavGraph::Cell> cells(480);
    for (int i = 200; i < 280; ++i) cells[i].isWalkable = false;
    graph.Build(10, std::move(cells));
    AddMonster({0, 0, 10});
    Begin(Blade, false, {0, 0, -2});
    hero->Body().SetParent(Node::Create("raft"));
    Step(3);
    EXPECT_LT(hero->Position().z, 0);
}

// Pins down how far he may step from a raft: 0.8 m across or 0.9 m down will do, 1.3 m across or
// 1.5 m down won't. The last case has lava 0.5 m below, a drop that he could manage, with the
// shore 2 m off; he must not take the lava for a shore.
TEST_F(AutomaticFightTest, LeavesHisRaftOnlyForAShoreThatHeCanReach) {
    struct Case {
        const char* name;
        float gap, drop, lava; // how far off and how much lower the shore is, and how deep the lava
        bool isReached;
    };
    for (const Case& c : {Case{"across a gap", 0.8f, 0, 3, true}, Case{"down a step", 0, 0.9f, 3, true},
                          Case{"too far off", 1.3f, 0, 3, false}, Case{"too far down", 0, 1.5f, 3, false},
                          Case{"over lava close below", 2, 0, 0.5f, false}})
        for (const float frame : {0.02f, 0.1f}) {
            const bool rushes = frame < 0.1f;
            SCOPED_TRACE(testing::Message() << c.name << (rushes ? " with a rush" : " in long frames"));
            AutomaticFight fight;
            engine::DestroyNow(Node::Find("ground"));
            Node* raft = Box({0, -0.5f, 0}, {8, 1, 8}, Layer::Ground);
            const float shore = 4 + c.gap;
            Box({0, -0.5f - c.drop, shore + 10}, {20, 1, 20}, Layer::Ground);
            Box({0, -0.5f - c.lava, 0}, {60, 1, 60}, Layer::Ground);
            auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
            graph.GetNode()->SetPosition({-10, 0, -30});
            std::vector<engine::NavGraph::Cell> cells;
            for (int i = 0; i < 1000; ++i) { // it knows where the raft first lay, but not the edge of the shore
                const float z = i / 20 - 29.5f;
                // The division is one of integers and gives the row, so z is the middle of a cell.
                // With a gap of 0.8 the shore starts at 4.8 but its first walkable row is the one
                // with its middle at 7.5, so he must find the strip before it by its colliders.
                cells.push_back({z > 0 ? -c.drop : 0, z < -5 || z > shore + 2});
            }
            graph.Build(20, std::move(cells));
            fight.AddMonster({0, -c.drop, shore + 6});
            fight.Begin(Blade, rushes);
            fight.hero->Body().SetParent(raft);
            // Steps the engine itself, because the length of the frame is what varies here: about
            // 200 frames at 0.02 s, about 40 at 0.1 s.
            for (float time = 0; time < 4; time += frame) engine::Frame::Step(frame);
            EXPECT_EQ(fight.hero->Position().z > shore, c.isReached);
            EXPECT_NEAR(fight.hero->Position().y, c.isReached ? -c.drop : 0, 0.1f);
        }
}

// The raft now covers z 1 to 13, with 0.5 m of gap before the shore. The graph still has walkable
// cells from z -6 to 6, where it used to lie, so at z 3 he stands on a cell that looks like solid
// land. He has to rush off all the same and reach the wolf just behind the edge.
TEST_F(AutomaticFightTest, RushesAshoreAlsoWhereTheGraphStillKnowsHisRaftBelowHim) {
    engine::DestroyNow(Node::Find("ground"));
    Node* raft = Box({0, -0.5f, 7}, {8, 1, 12}, Layer::Ground); // it first lay in the origin
    Box({0, -0.5f, 23.5f}, {20, 1, 20}, Layer::Ground);
    Box({0, -3.5f, 0}, {60, 1, 60}, Layer::Ground);
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-10, 0, -6});
    std::vector<engine::NavGraph::Cell> cells(700);
    for (int i = 240; i < 400; ++i) cells[i].isWalkable = false;
    graph.Build(20, std::move(cells));
    Role& wolf = AddMonster({0, 0, 13.8f});
    Begin(Blade, true, {0, 0, 3});
    hero->Body().SetParent(raft);
    Step(4);
    EXPECT_GT(HitsOn(&wolf), 2);
}

// The graph calls everything from z -26 to 2 walkable, but the shore ends at -6; from there to the
// raft at z 3 is lava 0.5 m below. The walkable cells come within 1 m of the deck, which alone
// must not tempt him off it.
TEST_F(AutomaticFightTest, StaysOnBoardWhereOnlyTheGraphStillKnowsHisRaftAtTheShore) {
    engine::DestroyNow(Node::Find("ground"));
    Node* raft = Box({0, -0.5f, 7}, {8, 1, 8}, Layer::Ground);
    Box({0, -0.5f, -16}, {40, 1, 20}, Layer::Ground);
    Box({0, -1, 0}, {60, 1, 60}, Layer::Ground); // the lava is close below
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-10, 0, -26});
    graph.Build(20, std::vector<engine::NavGraph::Cell>(560));
    AddMonster({0, 0, -9});
    Begin(Blade, false, {0, 0, 9});
    hero->Body().SetParent(raft);
    Step(4);
    EXPECT_NEAR(hero->Position().y, 0, 0.1f);
}

// He and the wolf start on different levels, 11 m apart along the raft, once in either order. The
// graph covers only x 8 to 18, beside the raft, so he must find both the stairs and the gap from
// the colliders.
TEST_F(AutomaticFightTest, FightsOnBothDecksOfARaft) {
    for (const bool isAbove : {false, true}) {
        SCOPED_TRACE(isAbove);
        AutomaticFight fight;
        engine::DestroyNow(Node::Find("ground"));
        Node* raft = Box({0, -0.5f, 2}, {6, 1, 12}, Layer::Ground);
        Box({0, -0.5f, -6.4f}, {6, 1, 4}, Layer::Ground)->SetParent(raft); // behind a gap of 0.4 m
        for (int step = 1; step <= 5; ++step)
            Box({0, 0.15f * step, 5 + 0.2f * step}, {6, 0.3f * step, 6 - 0.4f * step}, Layer::Ground)->SetParent(raft);
        Box({0, -3.5f, 0}, {60, 1, 60}, Layer::Ground);
        auto& bank = *Node::Create("bank")->Add<engine::NavGraph>();
        bank.GetNode()->SetPosition({8, 0, -20});
        bank.Build(10, std::vector<engine::NavGraph::Cell>(400));
        const Vec3 above{0, 1.5f, 6}, below{0, 0, -5};
        Role& wolf = fight.AddMonster(isAbove ? below : above);
        fight.Begin(Blade, false, isAbove ? above : below);
        fight.hero->Body().SetParent(raft);
        fight.Step(6);
        EXPECT_GT(fight.HitsOn(&wolf), 2);
    }
}

// The foe ashore is 7 m off and the one on board 9 m, so by distance alone he would choose the one
// he can't reach across the 4 m of gap.
TEST_F(AutomaticFightTest, TurnsFromAnEnemyAshoreToOneOnBoardAlsoWhileTheRaftIsUnderWay) {
    Node* raft = LayRaft();
    AddMonster({0, 0, 11});
    Role& wolf = AddMonster({0, 0, -5});
    Begin(Blade, false, {0, 0, 4});
    // The list needs one element type, hence the cast from MainPlayer to Role. Both must hang on
    // the raft, or it would slide away under them when it moves.
    for (const Role* role : {&wolf, static_cast<Role*>(hero.Get())}) role->Body().SetParent(raft);
    for (float time = 0; time < 8; time += Step()) raft->SetPosition(raft->Position() + Vec3{0.05f, 0, 0});
    EXPECT_GT(HitsOn(&wolf), 2);
}

// Fleeing is his own choice and must end at the edge; an order through MoveToPoint may take him
// over it. The deck is 20 m long in z when he sets out and only 4 m after the quarter turn, so the
// edge comes to z 2 while he is already running towards a farther point.
TEST_F(AutomaticFightTest, IsHeldAtTheEdgeOfARaftOnlyWhereHeGoesByHimself) {
    engine::DestroyNow(Node::Find("ground"));
    Node* raft = Box({0, -0.5f, 0}, {4, 1, 20}, Layer::Ground);
    Box({0, -3.5f, 0}, {60, 1, 60}, Layer::Ground);
    Role& player = AddPlayer();
    player.Body().SetParent(raft);
    player.Behavior().Start<FleeFromPoint>(FleeFromPoint::CreatParam({0, 0, -1}, 8));
    Step(0.1f);
    raft->SetRotation(base::Quat::Euler(0, 90, 0));
    EXPECT_TRUE(StepUntil([&] { return player.Motion().ReachTarget(); }, 1)) << "he can't flee farther";
    EXPECT_LT(player.Position().z, 2);
    // The point lies 6 m beyond the turned deck, and passing z 3 shows that the edge didn't hold
    // him this time.
    player.AI().MoveToPoint({0, 0, 8});
    EXPECT_TRUE(StepUntil([&] { return player.Position().z > 3; }, 2));
}

// He is sent to 0.2 m from the edge, and the point to flee from lies 1 m outside it. Having
// stopped at the edge must not count as being held there: the way back across the deck is open.
TEST_F(AutomaticFightTest, FleesFromTheEdgeOfARaftAlsoWhenHeHasJustRunThere) {
    engine::DestroyNow(Node::Find("ground"));
    Node* raft = Box({0, -0.5f, 0}, {8, 1, 8}, Layer::Ground);
    Role& archer = AddAlly({});
    AddAlly({-3, 0, -3}); // the steering needs two
    archer.Body().SetParent(raft);
    archer.AI().MoveToPoint({0, 0, 3.8f});
    Step(2);
    archer.Behavior().Start<FleeFromPoint>(FleeFromPoint::CreatParam({0, 0, 5}, 6));
    Step(2);
    EXPECT_LT(archer.Position().z, 0);
}

// The friend stands 0.3 m off the middle of a deck 3 m wide, which leaves 1.8 m on one side and
// 1.2 m on the other. The squire has to pass him towards the player without being pushed over the
// edge.
TEST_F(AutomaticFightTest, GetsPastAFriendOnANarrowRaft) {
    engine::DestroyNow(Node::Find("ground"));
    Node* raft = Box({0, -0.5f, 0}, {3, 1, 16}, Layer::Ground);
    Box({0, -3.5f, 0}, {60, 1, 60}, Layer::Ground);
    Fight::AddScript<AIConfigX>(6, "AINPCFollow", "");
    AddAlly({0.3f, 0, 0});
    Role& squire = AddAlly({0, 0, 6}, R"("AIRule": 6)");
    squire.Body().SetParent(raft);
    SpawnPlayer({0, 0, -6});
    Step(6);
    EXPECT_LT(squire.Position().z, -2);
    EXPECT_NEAR(squire.Position().y, 0, 0.1f);
}

// The moat floor lies at -2 from z 0 to 6, and the foe waits on the far side of it. The height is
// that of the tower's top; at 0 the block is the raft, with 0.6 m between it and the shore behind.
// The check on y is the same for all, since both shores lie at 0.
TEST_F(AutomaticFightTest, StaysOutOfTheMoatBelowHisTower) {
    for (const float height : {0.f, 0.6f, 2.f}) { // or he stands on a raft, off his own shore
        SCOPED_TRACE(height);
        AutomaticFight fight;
        engine::DestroyNow(Node::Find("ground"));
        const float gap = height == 0 ? 0.6f : 0;
        Box({0, height - 2.5f, -4}, {8, 5, 8}, Layer::Ground);
        Box({0, -0.5f, -18 - gap}, {40, 1, 20}, Layer::Ground);
        Box({0, -0.5f, 16}, {40, 1, 20}, Layer::Ground);
        Box({0, -2.5f, 0}, {60, 1, 60}, Layer::Ground);
        auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
        graph.GetNode()->SetPosition({-10, 0, -20});
        std::vector<engine::NavGraph::Cell> cells(800);
        for (int i = 220; i < 520; ++i) cells[i].isWalkable = false;
        graph.Build(20, std::move(cells));
        fight.AddMonster({0, 0, 9});
        fight.Begin(Blade, false, {0, height, -2});
        fight.Step(4);
        EXPECT_GT(fight.hero->Position().y, -0.1f);
    }
}

// He starts on a block 1 m high, has to get down to the ground at 0 and then climb again. The
// steps rise 0.12 m every 0.2 m from z 2.2 and reach 1.2 at z 4, while the graph bars everything
// between z -10 and 5, so it shows him neither the way down nor the ramp.
TEST_F(AutomaticFightTest, ClimbsARampFromTheFootOfHisTower) {
    engine::DestroyNow(Node::Find("ground"));
    Box({0, -1.5f, -4}, {8, 5, 8}, Layer::Ground);
    Box({0, -0.5f, 0}, {40, 1, 60}, Layer::Ground);
    for (int step = 1; step <= 10; ++step)
        Box({0, 0.06f * step, 12 + 0.1f * step}, {40, 0.12f * step, 20 - 0.2f * step}, Layer::Ground);
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-10, 0, -20});
    std::vector<engine::NavGraph::Cell> cells;
    for (int i = 0; i < 800; ++i) cells.push_back({i < 400 ? 0 : 1.2f, i < 200 || i >= 500});
    graph.Build(20, std::move(cells));
    Role& wolf = AddMonster({0, 1.2f, 12});
    Begin(Blade, false, {0, 1, -3});
    Step(6);
    EXPECT_GT(HitsOn(&wolf), 2);
}

// Raft, island and shore follow each other at z -6 to 4, 4 to 12 and from 18 on. The 6 m of lava
// behind the island bar the way to the foe, yet he must still cross from the raft to the island
// instead of staying at the stern.
TEST_F(AutomaticFightTest, GoesAshoreFromTheSternOfHisRaftAlsoWhereMoreLavaLiesAhead) {
    engine::DestroyNow(Node::Find("ground"));
    Box({0, -0.5f, -1}, {8, 1, 10}, Layer::Ground);
    Box({0, -0.5f, 8}, {20, 1, 8}, Layer::Ground); // an island
    Box({0, -0.5f, 28}, {20, 1, 20}, Layer::Ground);
    Box({0, -3.5f, 0}, {60, 1, 80}, Layer::Ground);
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-10, 0, -20});
    std::vector<engine::NavGraph::Cell> cells;
    for (int z = -20; z < 38; ++z) // it knows where the raft first lay
        cells.resize(cells.size() + 20, {0, z < -8 || (z >= 4 && z < 12) || z >= 18});
    graph.Build(20, std::move(cells));
    AddMonster({0, 0, 19});
    Begin(Blade, false, {0, 0, -5});
    Step(2);
    EXPECT_GT(hero->Position().z, 3);
    EXPECT_NEAR(hero->Position().y, 0, 0.1f);
}

// The stage is 2 m high with a pillar in the middle, and the graph bars it entirely. He and the
// wolf face each other across the pillar, with 3 m free on either side of it, so he has to go
// round without a walkable cell and without leaving the stage.
TEST_F(AutomaticFightTest, RunsRoundAPillarOnAStageThatTheGraphTakesForRock) {
    Box({0, 1, 0}, {8, 2, 8}, Layer::Ground);
    Box({0, 4, 0}, {2, 4, 2});
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-10, 0, -10});
    std::vector<engine::NavGraph::Cell> cells(400);
    // Index and row less 9.5 give the middle of the cell in metres, since the graph starts at -10.
    // A cell with its middle at 3.5 is under the stage and barred, one at 4.5 is beside it and
    // walkable.
    for (int i = 0; i < 400; ++i) cells[i].isWalkable = std::max(std::abs(i % 20 - 9.5f), std::abs(i / 20 - 9.5f)) > 4;
    graph.Build(20, std::move(cells));
    Role& wolf = AddMonster({0, 2, 3.2f});
    Begin(Blade, false, {0, 2, -3.2f});
    Step(4);
    EXPECT_GT(HitsOn(&wolf), 2);
    EXPECT_NEAR(hero->Position().y, 2, 0.1f);
}

// The archer starts 2 m from the player, closer than his keepDis 3, and only 2 m from the rear
// edge. He has to gain more than 5 m without leaving the deck, whose edge is reckoned from the
// raft because it moves 0.05 m a frame.
TEST_F(AutomaticFightTest, IsShunnedByArchersOnlyOnTheDeckOfARaftUnderWay) {
    Node* raft = LayRaft();
    AddScript<AIConfigX>(12, "AIEnemyYCSimple", R"("findTargetDis": 25, "lostTargetDis": 30, "choseTargetDis": 4,
        "keepDis": 3, "fleeStopDis": 5)");
    Role &player = AddPlayer({0, 0, -2}), &archer = AddMonster({0, 0, -4}, R"("AIRule": 12)");
    for (const Role* role : {&player, &archer}) role->Body().SetParent(raft);
    for (float time = 0; time < 3; time += Step()) raft->SetPosition(raft->Position() + Vec3::Forward * 0.05f);
    EXPECT_GT(Distance(archer.Position(), player.Position()), 5);
    EXPECT_GT(archer.Position().z, raft->Position().z - 6);
    EXPECT_GT(archer.Position().y, -0.1f);

    player.Behavior().Start<FleeFromPoint>(FleeFromPoint::CreatParam(archer.Position(), 9));
    Step(0.1f);
    const Vec3 end = player.Motion().Path().back();
    // The player is taken off the raft before it is destroyed, so that he doesn't hang on a node
    // that goes away. The end of his path was found on the raft and must stay the same point
    // without it.
    player.Body().RecoverOrignParent();
    engine::DestroyNow(raft);
    Step();
    EXPECT_EQ(player.Motion().Path().back(), end) << "also when the raft is gone";
}

// The wall runs from x -20 to 12, so the only way round is at its right end. The squire still has
// the raft as parent although he stands 8 m from it, and he must plan by the graph like anyone
// ashore. His leader stands where the graph bars the cells, so the path can't simply end on a
// walkable one beside him.
TEST_F(AutomaticFightTest, FollowsRoundAWallAfterARide) {
    AutomaticFight fight;
    auto& graph = *Node::Create("graph")->Add<engine::NavGraph>();
    graph.GetNode()->SetPosition({-20, 0, -20});
    std::vector<engine::NavGraph::Cell> cells(1600);
    for (int column = 0; column < 32; ++column) cells[20 * 40 + column].isWalkable = false;
    for (int row = 22; row < 30; ++row) // a stage, which the graph doesn't know
        for (int column = 15; column < 26; ++column) cells[row * 40 + column].isWalkable = false;
    graph.Build(40, cells);
    Box({-4, 2, 0.5f}, {32, 4, 0.4f});
    Fight::AddScript<AIConfigX>(6, "AINPCFollow", "");
    Role& squire = fight.AddAlly({0, 0, -5}, R"("AIRule": 6)");
    Node* raft = Node::Create("raft");
    Box({0, -0.5f, -15}, {4, 1, 4}, Layer::Ground)->SetParent(raft);
    squire.Body().SetParent(raft); // he has left it, but nothing has let him off
    fight.Begin(Blade, false, {0, 0, 5});
    fight.hero->SetAutoGame(false);
    fight.Step(12);
    EXPECT_GT(squire.Position().z, 1);
}

TEST_F(AutomaticFightTest, ShootsOnlyWhereNothingStopsHisShots) {
    struct Case {
        const char* name;
        void (*build)(AutomaticFight& fight);
        // Whether he has to leave his place to hit. The wolf is 7 m off and the Bow's
        // spellDistance is 8, so the distance never forces him to move.
        bool walks;
    };
    for (const Case& c : std::initializer_list<Case>{
             {"in the open", [](AutomaticFight&) {}, false},
             {"with models that name no centre",
              [](AutomaticFight& fight) { fight.AddModel(Arena::Model)->Get<RoleModelInfo>()->targetTrans = nullptr; },
              false},
             {"over a railing",
              [](AutomaticFight&) {
                  // The layer is what matters here: this box stops those who walk but must not be
                  // taken for one that stops a shot.
                  Box({0, 1, 3.5f}, {30, 4, 1}, Layer::InvisibleWall);
              },
              false},
             {"over a kerb",
              [](AutomaticFight&) {
                  Box({0, 0, 3.5f}, {30, 1, 1}, Layer::Ground);
              },
              false},
             {"behind a pillar",
              [](AutomaticFight& fight) {
                  fight.AddWall({0, 0, 3.5f}, 1, 1);
              },
              true},
             {"at its edge",
              [](AutomaticFight& fight) {
                  // The pillar begins at x 0.2, so the straight line to the wolf misses it, but by
                  // less than the bullet's radiusuCorrect of 0.4. A thin ray would call this shot
                  // free.
                  fight.AddWall({0.7f, 0, 3.5f}, 1, 1);
              },
              true},
             {"round a corner",
              [](AutomaticFight& fight) {
                  fight.AddWall({-4, 0, 2}, 9, 1);
              },
              true},
         })
        for (const bool rushes : {false, true}) {
            SCOPED_TRACE(testing::Message() << c.name << (rushes ? " with a rush" : ""));
            AutomaticFight fight;
            c.build(fight);
            Role& wolf = fight.AddMonster({0, 0, 7});
            fight.Begin(Bow, rushes);
            // With a bow he must not rush even where the skill is given to him and a wall is in
            // the way.
            EXPECT_EQ(fight.RushesIn(8), 0);
            EXPECT_GT(fight.HitsOn(&wolf), 6);
            EXPECT_EQ(fight.hero->Position().Length() > 0.05f, c.walks);
        }
}

// The corner at (-0.5, 0.3) is about 0.08 m from the line between him and the wolf, less than the
// bullet's 0.1. The wolf is only 1.25 m away, so he must look for another place although his foe
// is close and in plain sight. The wall is tried on both layers, as either of them stops shots.
TEST_F(AutomaticFightTest, ShootsNoCornerBeforeOneWhoIsNear) {
    for (const Layer layer : {Layer::Wall, Layer::Ground}) {
        SCOPED_TRACE(static_cast<int>(layer));
        AutomaticFight fight;
        fight.AddScript<MagicObjectConfig>(1, "MagicFlashBullet", R"("bulletID": 9101, "moveSpeed": 14,
            "maxMoveLength": 12, "radiusuCorrect": 0.1, "hitTargetDestroy": true, "hitWallDestroy": true,
            "lifeTime": 3)");
        fight.AddWall({-2.5f, 0, -0.2f}, 4, 1)->SetLayer(static_cast<int>(layer));
        Role& wolf = fight.AddMonster({-0.98f, 0, 0.78f});
        fight.Begin(Bow, false);
        fight.Step(8);
        EXPECT_GT(fight.HitsOn(&wolf), 6);
    }
}

// From each place the line to the wolf passes the corner (0.5, 0.5) at less than the bullet's 0.2:
// about 0.18, 0.18 and almost 0 m. He must step away from the corner to hit someone within arm's
// reach round it.
TEST_F(AutomaticFightTest, LeavesTheCornerRoundWhichSomebodyStandsNextToHim) {
    const std::pair<Vec3, Vec3> places[] = {
        {{0.9f, 0, 0.1f}, {0.4f, 0, 1.1f}}, {{0.95f, 0, 0.3f}, {0.3f, 0, 0.95f}}, {{0.95f, 0, 0}, {0.1f, 0, 0.95f}}};
    for (const auto& [place, wolfPlace] : places) {
        SCOPED_TRACE(wolfPlace.ToString());
        AutomaticFight fight;
        // Registered under Bow again, now with bullet 2 and a shot from 1 m up, so that Begin can
        // go on giving him the same weapon.
        Fight::AddSkill(AutomaticFight::Bow, "SkillFireBulletOnce", R"("animationName": "attack", "rotateType": 1,
            "rotateFollowType": 1, "bulletID": 2, "firePos": [0, 1, 0.5])",
                        R"("spellDistance": 8, "isNormalAttack": true)");
        Fight::AddScript<MagicObjectConfig>(2, "MagicFlashBullet", R"("bulletID": 9101, "moveSpeed": 14,
            "maxMoveLength": 12, "radiusuCorrect": 0.2, "hitTargetDestroy": true, "hitWallDestroy": true)");
        fight.AddWall({}, 1, 1);
        Role& wolf = fight.AddMonster(wolfPlace);
        fight.Begin(Bow, false, place);
        fight.Step(8);
        EXPECT_GT(fight.HitsOn(&wolf), 6);
    }
}

// They stand 7 m apart, within the Bow's 8, so only the check of the line of fire can bring him
// nearer to the edge.
TEST_F(AutomaticFightTest, ComesCloserWhereALedgeStopsHisShots) {
    LayGround(3, 12);
    Role& wolf = AddMonster({10.5f, 0, 0}); // 1 m below him, and 1 m behind the edge
    Begin(Bow, false, {3.5f, 0, 0});
    Step(8);
    EXPECT_GT(HitsOn(&wolf), 6);
}

// All the distances are within the Bow's 8 m, so he must notice that the ground itself is in the
// way. Place and distance vary in half metres because the brow cuts the line at another point each
// time.
TEST_F(AutomaticFightTest, ComesCloserWhereTheBrowOfAHillStopsHisShots) {
    for (const float below : {7.0f, 7.5f, 8.0f, 8.5f})
        for (const float distance : {6.0f, 6.5f, 7.0f}) {
            SCOPED_TRACE(testing::Message() << distance << " m from " << below);
            AutomaticFight fight;
            fight.LayGround(2, 20); // it rises up to 12 m behind him
            Role& wolf = fight.AddMonster({0, 0, -below - distance});
            fight.Begin(Bow, false, {0, 0, -below});
            fight.Step(8);
            EXPECT_GT(fight.HitsOn(&wolf), 6);
        }
}

// The wall is 90 m wide, so there is no way round it worth taking. The three behind it are about
// 5.7 m away at most and the wolf 12 m, so he must give up the nearer ones. Whether the graph
// knows the wall decides if he can tell by the path or only by getting nowhere.
TEST_F(AutomaticFightTest, TurnsFromThoseBehindAClosedDoorToWhomHeCanReach) {
    for (const bool isOnGraph : {false, true})
        for (const Skill weapon : {Blade, Bow})
            for (const bool rushes : {false, true}) {
                SCOPED_TRACE(testing::Message() << isOnGraph << weapon << rushes);
                AutomaticFight fight;
                isOnGraph ? fight.AddWall({0, 0, 3}, 90, 1) : Box({0, 1, 3}, {90, 4, 1});
                for (const float x : {-1.5f, 0.f, 1.5f}) fight.AddMonster({x, 0, 5.5f});
                Role& wolf = fight.AddMonster({0, 0, -12});
                fight.Begin(weapon, rushes);
                EXPECT_TRUE(fight.StepUntil([&] { return fight.HitsOn(&wolf) > 0; }, 8));
                // The first hit could be followed by a relapse to those at the door; more than 12
                // hits in the further 12 s rule that out.
                fight.Step(12);
                EXPECT_GT(fight.HitsOn(&wolf), 12) << "he stays at it";
            }
}

TEST_F(AutomaticFightTest, TurnsAlsoFromOneWhoLuresHimUpAndDownBehindIt) {
    for (const bool isInSight : {true, false}) { // the wolf, to whom he turns
        SCOPED_TRACE(isInSight);
        AutomaticFight fight;
        Box({0, 1, 3}, {90, 4, 1});
        if (!isInSight) fight.AddWall({0, 0, -8}, 12, 1);
        Role &lure = fight.AddMonster({0, 0, 5}), &wolf = fight.AddMonster({0, 0, -12});
        fight.Begin(Blade, false);
        float time = 0;
        // StepUntil asks this once a frame, and it doubles as the lure's movement: 1 s at x 1.5,
        // then 1 s at -1.5. He keeps moving along the wall after it, so his own movement must not
        // pass for progress.
        const auto strikesWolf = [&] {
            lure.SetPosition({std::fmod(time, 2.0f) < 1 ? 1.5f : -1.5f, 0, 5});
            time += FrameTime;
            return fight.HitsOn(&wolf) > 0;
        };
        EXPECT_TRUE(fight.StepUntil(strikesWolf, isInSight ? 12 : 9));
    }
}

TEST_F(AutomaticFightTest, RemembersBehindTheDoorWhomItHasHidden) {
    Node* door = Box({0, 1, 3}, {90, 4, 1});
    Box({0, 1, 14}, {90, 4, 1});
    AddWall({6.25f, 0, 6}, 6.5f, 1);
    Role &near = AddMonster({0, 0, 6}), &hidden = AddMonster({7, 0, 8});
    Begin(Blade, false);
    // He must have got a target first; without this second the wait below could be over at once,
    // before he has chosen anyone.
    Step(1);
    ASSERT_TRUE(StepUntil([&] { return !hero->AI().CurrentTarget(); }, 4)) << "he has given up both";
    engine::Destroy(door);
    AddMonster({0, 0, 16}); // behind the next one
    // Once the door is gone he must first go back to the near one, and then to the hidden one,
    // whom a wall conceals, rather than to the newcomer, whom the second wall shuts off.
    ASSERT_TRUE(StepUntil([&] { return HitsOn(&near) > 0; }, 2));
    near.Destroy();
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&hidden) > 0; }, 3));
}

// Four walls form a closed ring from z 2.5 to 7.5, with the wolf beyond it. On the way round he
// comes close to those inside again and again, and turning to them each time would keep him from
// ever arriving.
TEST_F(AutomaticFightTest, GoesRoundAShutRoomWithoutTurningBackToThoseInIt) {
    for (const float side : {3.5f, 5.0f})
        for (const Skill weapon : {Blade, Bow}) {
            SCOPED_TRACE(testing::Message() << side << " " << weapon);
            AutomaticFight fight;
            for (const float x : {-side, side}) fight.AddWall({x, 0, 5}, 1, 5);
            for (const float z : {7.f, 3.f}) fight.AddWall({0, 0, z}, 2 * side + 1, 1);
            fight.AddMonster({0, 0, 5});
            fight.AddMonster({1, 0, 4.8f});
            Role& wolf = fight.AddMonster({0, 0, 11});
            fight.Begin(weapon, false);
            EXPECT_TRUE(fight.StepUntil([&] { return fight.HitsOn(&wolf) > 0; }, 12));
        }
}

// The three waits catch him at different stages in front of the shut door, and the 1.5 s allowed
// afterwards are too short for a long pause before he tries that foe again.
TEST_F(AutomaticFightTest, GoesOnAsSoonAsTheDoorOpens) {
    for (const Skill weapon : {Blade, Bow})
        for (const float wait : {2.f, 4.f, 6.f}) {
            SCOPED_TRACE(testing::Message() << weapon << " after " << wait);
            AutomaticFight fight;
            Node* door = Box({0, 1, 3}, {90, 4, 1});
            Role& wolf = fight.AddMonster({0, 0, 7});
            fight.Begin(weapon, false);
            fight.Step(wait);
            EXPECT_EQ(fight.HitsOn(&wolf), 0);
            engine::Destroy(door);
            EXPECT_TRUE(fight.StepUntil([&] { return fight.HitsOn(&wolf) > 0; }, 1.5f));
        }
}

TEST_F(AutomaticFightTest, FollowsThePathWhenADoorOpensThatTheGraphKnows) {
    for (const float wait : {0.4f, 0.5f, 0.6f, 0.7f, 4.0f}) { // he comes to the door after half a second
        SCOPED_TRACE(wait);
        AutomaticFight fight;
        auto* path = Node::Create("path")->Add<PathPoints>();
        path->ID = 1;
        path->points = {{0, 0, 1}, {0, 0, 12}};
        PathPoints::SetMainPath(1);
        Node* door = Box({0, 1, 5}, {90, 4, 1});
        // The graph hangs on the door's node, so it goes away together with the door.
        Ground().Draw(*Node::Create("graph", door)->Add<engine::NavGraph>(), {{{0, 0, 5}, 90, 1}}, Radius);
        fight.Begin(Blade, false);
        fight.Step(wait);
        EXPECT_LT(fight.hero->Position().z, 4);
        // After 4 s he must have come to rest instead of running on the spot; the shorter waits
        // may find him still on his way.
        if (wait > 1) EXPECT_TRUE(fight.hero->Behavior().IsState<Idle>());
        engine::Destroy(door);
        EXPECT_TRUE(fight.StepUntil([&] { return fight.hero->Position().z > 11.5f; }, 4));
    }
}

// The boss has the higher targetPriority and in one place also stands between him and the guard,
// yet as long as he can't be hurt the guard must come first. With no one else left he stays the
// target, so that the fight goes on as soon as he can be hurt.
TEST_F(AutomaticFightTest, LeavesAnInvincibleBossForHisGuards) {
    for (const Skill weapon : {Blade, Bow})
        for (const Vec3 place : {Vec3{0, 0, 9}, Vec3{8, 0, 4}}) {
            SCOPED_TRACE(testing::Message() << weapon << " at " << place.ToString());
            AutomaticFight fight;
            Role& boss = fight.AddMonster({0, 0, 4}, R"("targetPriority": 5)");
            const Ref<Role> guard = &fight.AddMonster(place);
            boss.SetStateValue(RoleStateValue::Invincible, true);
            fight.Begin(weapon, false);
            EXPECT_TRUE(fight.StepUntil([&] { return fight.HitsOn(guard) > 3; }, 10));
            guard->Destroy();
            fight.Step(5);
            EXPECT_EQ(fight.hero->AI().CurrentTarget(), &boss) << "there is nobody else";
            boss.SetStateValue(RoleStateValue::Invincible, false);
            EXPECT_TRUE(fight.StepUntil([&] { return fight.HitsOn(&boss) > 0; }, 1.5f));
        }
}

// Three foes compete: the boss at 9.8 m with priority but invincible, another at 11.5 m behind the
// same wall, and the wolf at 9.85 m on his own side. Having turned from the boss, he must not get
// stuck on the second.
TEST_F(AutomaticFightTest, LeavesHimAlsoPastThoseBehindHisDoor) {
    Box({0, 1, 3}, {90, 4, 1});
    Role& boss = AddMonster({0, 0, 4.8f}, R"("targetPriority": 5)");
    AddMonster({6, 0, 4.8f});
    Role& wolf = AddMonster({9, 0, -1});
    boss.SetStateValue(RoleStateValue::Invincible, true);
    Begin(Blade, false, {0, 0, -5});
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&wolf) > 0; }, 5));
}

// The walls leave an opening of 2 m, from x -1 to 1, and the corpse lies in the middle of it. He
// dies only after Begin, so he is a living obstacle at first and must stop being one.
TEST_F(AutomaticFightTest, StepsOverACorpseInADoor) {
    for (const float side : {-1.f, 1.f}) AddWall({side * 5.5f, 0, 2}, 9, 1);
    Role &corpse = AddMonster({0, 0, 2}, R"("IsStatic": true)"), &wolf = AddMonster({4.5f, 0, 6});
    Begin(Blade, false);
    corpse.Die();
    EXPECT_TRUE(StepUntil([&] { return HitsOn(&wolf) > 0; }, 4));
}

/// Three rooms in a row, on the level or up or down a hill, with doors that open when the wave before them is dead,
/// inner walls, and somebody everywhere.
class Dungeon : public AutomaticFight {
public:
    // Every choice comes from the seed, in the order of the draws, so an additional draw changes
    // all that follows. The steps depend on each other too: the ground comes before the walls
    // placed on it, the doors before AnyPlace, which starts from the first of them, and the doors
    // enter the graph last, since otherwise no way would lead to the other rooms.
    explicit Dungeon(int seed) : chance_(static_cast<unsigned>(seed) * 7919 + 13) {
        chance_.discard(9);
        base::Random::Seed(static_cast<std::uint64_t>(seed) + 1);
        AddScript<AIConfigX>(11, "AIEnemyJZ", R"("findTargetDis": 25, "lostTargetDis": 30, "choseTargetDis": 4,
            "followDis": 2, "remoteFollowDis": 5, "randomAttackTimeMin": 1, "randomAttackTimeMax": 2)");
        AddScript<AIConfigX>(12, "AIEnemyYCSimple", R"("findTargetDis": 25, "lostTargetDis": 30, "choseTargetDis": 4,
            "keepDis": 2, "fleeStopDis": 4)");
        AddScript<AIConfigX>(13, "AINPCFollow", "");
        if (Draw(2) == 0) MakeFramesUneven(seed);
        // Odd seeds get a hill, even ones level ground. Of its two parts the first counts blocks
        // of eight seeds, the second runs from 0 to 3: seed 7 gives 0 + 3 = 3, seed 9 gives 8 + 0
        // = 8, seed 11 gives 8 + 1 = 9.
        if (seed % 2 != 0) {
            // The hill leads up or down through the three rooms.
            const int slopeOrStairs = seed / 2 % 4, hill = seed / 8 * 8 + slopeOrStairs;
            // Both calls need the same arguments, because DrawDoors later draws graphs from hill_
            // that must fit the ground laid here.
            hill_ = Ground(hill, NoWalls);
            LayGround(hill, NoWalls);
        }
        Build();
        Begin(Draw(2) == 0 ? Blade : Bow, Draw(2) == 0, AnyPlace(0));
        if (Draw(2) == 0) AddAlly(AnyPlace(0), R"("AIRule": 13)");
        const int throne = Draw(Rooms);
        for (int room = 0; room < Rooms; ++room) Inhabit(room, room == throne);
        if (Draw(2) == 0) DrawDoors(); // else the graph doesn't know them
    }

    /// What is wrong, or nothing.
    std::string Play() {
        constexpr float LongestFight = 150, LongestPause = 20, LongestStand = 10;
        float time = 0, struck = 0, moved = 0;
        Vec3 stood;
        for (int room = 0; time < LongestFight; time += Step()) {
            if (IsOver(room)) {
                if (++room == Rooms) return {};
                struck = time;
            }
            // Takes the blows since the last frame and resets the count in one go.
            const bool strikes = std::exchange(blows_, 0) > 0;
            if (strikes) struck = time;
            if (strikes || (hero->Position() - stood).Length() > 0.5f) {
                moved = time;
                stood = hero->Position();
            }
            if (time - struck > LongestPause || time - moved > LongestStand)
                return base::Format("after {0} s he does nothing in room {1} at {2}", time, room, stood.ToString());
        }
        return "it doesn't end";
    }

private:
    static constexpr int Rooms = 3;
    static constexpr float Width = 18, Depth = 13, DoorWidth = 3, NoWalls = 99;

    // Yields 0 to range - 1. The overload below takes two bounds, so Draw(3) is a choice of three
    // and Draw(3, 8) a length in metres.
    int Draw(int range) { return static_cast<int>(chance_() / 7 % static_cast<unsigned>(range)); }
    // The standard fixes the numbers of minstd_rand but not how this distribution uses them, so a
    // seed may give another dungeon with another standard library.
    float Draw(float from, float to) { return std::uniform_real_distribution<float>(from, to)(chance_); }
    // The rooms lie around the origin: their fronts are at z -19.5, -6.5 and 6.5, and Front(Rooms)
    // is the back of the last one at 19.5.
    static float Front(int room) { return Depth * (static_cast<float>(room) - Rooms / 2.0f); }

    // Remembered as well as built, since the graph of a door has to contain all the walls and not
    // just the door.
    void Wall(Vec3 centre, float width, float depth) {
        walls_.push_back({centre, width, depth});
        AddWall(centre, width, depth);
    }
    void Build() {
        auto* path = Node::Create("path")->Add<PathPoints>();
        path->ID = 1;
        path->points = {{0, 0, Front(0) + 2}};
        for (const float side : {-0.5f, 0.5f}) {
            Wall({side * (Width + 1), 0, 0}, 1, Depth * Rooms);
            Wall({0, 0, side * Depth * Rooms}, Width, 0.6f);
        }
        for (int room = 0; room < Rooms; ++room) {
            for (int walls = 1 + Draw(3); walls > 0; --walls) { // none of them closes a door
                const int kind = Draw(3);
                // The middle lies 5 to 7.5 m behind the room's front and the depth is at most 5,
                // so at least 2.5 m stay free in front and 3 m at the back of the 13 m.
                Wall({Draw(-6, 6), 0, Front(room) + Draw(5, 7.5f)}, kind == 1 ? Draw(3, 8) : 1,
                     kind == 2 ? Draw(2, 5) : 1);
            }
            if (room == 0) continue;
            const Vec3 door{Draw(-6, 6), 0, Front(room)};
            // The two parts of the wall share what the door leaves of the width. For a door at x
            // 2, left is 7.5 + 2 = 9.5 and right 5.5; the parts then cover -9 to 0.5 and 3.5 to 9,
            // with the 3 m of the door between them.
            const float left = (Width - DoorWidth) / 2 + door.x, right = Width - DoorWidth - left;
            Wall({(left - Width) / 2, 0, door.z}, left, 1);
            Wall({(Width - right) / 2, 0, door.z}, right, 1);
            // Raised by 2 with a height of 6, it reaches from 1 m below the ground to 5 m above
            // it, so a slope leaves no slit under it. AnyPlace takes the same 2 m off again.
            doors_.push_back(Box(OnGround(door) + Vec3::Up * 2, {DoorWidth, 6, 1}));
            path->points.insert(path->points.end(), {door - Vec3::Forward * 2, door + Vec3::Forward * 2});
        }
        path->points.push_back({0, 0, Front(Rooms) - 2});
        for (Vec3& point : path->points) point = OnGround(point);
        PathPoints::SetMainPath(1);
    }
    /// The one that was drawn last counts, until its door is gone.
    void DrawDoors() {
        // From the last door to the first, because the walls pile up: the last door's graph holds
        // that door alone, the first one's holds both. The first one's is drawn last and counts at
        // the start; when its door is gone, the other takes over with only the second door shut.
        for (auto door = doors_.rbegin(); door != doors_.rend(); ++door) {
            walls_.push_back({(*door)->Position(), DoorWidth, 1});
            hill_.Draw(*Node::Create("graph", door->Get())->Add<engine::NavGraph>(), walls_, Radius);
        }
    }
    /// One to which a way leads from the first door; before that door where the room has none.
    Vec3 AnyPlace(int room) {
        constexpr float Margin = 1.5f;
        engine::NavGraph& graph = *engine::NavGraph::Active();
        const Vec3 door = doors_[0]->Position() - Vec3::Up * 2;
        for (int tries = 0; tries < 200; ++tries) {
            const Vec3 place{Draw(Margin - Width / 2, Width / 2 - Margin), 0,
                             Front(room) + Draw(Margin, Depth - Margin)};
            std::vector<Vec3> way;
            // The path may end at the closest spot that can be reached, so finding one proves
            // nothing; the check below compares its end with the place that was wanted. The last
            // condition rejects places where a collider already stands.
            graph.FindPath(door, OnGround(place), engine::NavGraph::End::ClosestOnCell, false, way);
            if (graph.IsWalkable(OnGround(place)) && Horizontal(way.back() - place).Length() < 0.1f &&
                engine::Physics::OverlapSphere(OnGround(place) + Vec3::Up, Radius).empty())
                return place;
        }
        return door - Vec3::Forward * 2;
    }
    Role& Add(int room, const ArenaRole& like) {
        Role& foe = SpawnMonster(AnyPlace(room), like);
        foe.Behavior().Stop(false);
        // Harm counts whoever has dealt it, so the blows of an ally also keep Play from giving up.
        foe.AddEvent(EventNotify::GetHarm, [this](EventNotify, Role&, const RoleEventParam*) { ++blows_; });
        return foe;
    }
    // Puts 2 to 5 guards into the room's wave. A will of 10 becomes AIRule 0, and 11 and 12 are
    // the configurations from the constructor; 12 is the one that keeps its distance and therefore
    // gets the Dart. The boss stays out of the wave, since he can't be hurt until it is dead.
    void Inhabit(int room, bool hasThrone) {
        for (int guards = 2 + Draw(4); guards > 0; --guards) {
            const int will = 10 + Draw(3); // the first kind has none
            waves_[room].emplace_back(&Add(room, {.hp = 2500,
                                                  .attack = 10,
                                                  .attacks = {will == 12 ? Dart : Claw},
                                                  .row = base::Format(R"("AIRule": {0})", will == 10 ? 0 : will)}));
        }
        if (!hasThrone) return;
        boss_ =
            &Add(room, {.hp = 5000, .attack = 10, .attacks = {Claw}, .row = R"("AIRule": 11, "targetPriority": 5)"});
        boss_->SetStateValue(RoleStateValue::Invincible, true);
        throne_ = room;
    }
    // A reference that has become empty counts as dead, so destroyed roles don't hold up a wave.
    static bool IsAlive(const Ref<Role>& role) { return role && !role->IsDead(); }
    // Does more than answer: it also moves the room on. While the wave lives nothing changes; then
    // the boss loses his invincibility, in the room that has him; when he is dead too, the door to
    // the next room is destroyed. The room must be below Rooms, which Play ensures by returning
    // before it asks again.
    bool IsOver(int room) {
        if (std::ranges::any_of(waves_[room], IsAlive)) return false;
        if (room == throne_ && IsAlive(boss_)) {
            if (boss_->GetStateValue(RoleStateValue::Invincible))
                boss_->SetStateValue(RoleStateValue::Invincible, false);
            return false;
        }
        if (room + 1 < Rooms) engine::Destroy(doors_[room].Get());
        return true;
    }

    std::minstd_rand chance_;
    Ground hill_; // level ground, unless the dungeon lies on a hill
    std::vector<Ground::Wall> walls_;
    // The door at index i leads from room i to room i + 1, so there is one fewer than there are
    // rooms.
    std::vector<Ref<Node>> doors_;
    std::array<std::vector<Ref<Role>>, Rooms> waves_;
    Ref<Role> boss_;
    int throne_ = 0;
    // Blows since Play last looked; it sets this back to 0 in each frame.
    int blows_ = 0;
};

/// Others with --gtest_filter=*Dungeons --gtest_shuffle, and --gtest_repeat=100 beside it.
TEST(AutomaticFightTrial, WinsInRandomDungeons) {
    constexpr int Count = 12;
    // Neighbouring values of Seed() give ranges that don't overlap: 0 plays the dungeons 0 to 11,
    // 2 plays 24 to 35. The number printed on failure is the dungeon's own seed and is enough to
    // build it again.
    for (int seed = Seed() * Count; seed < (Seed() + 1) * Count; ++seed) EXPECT_EQ(Dungeon(seed).Play(), "") << seed;
}

} // namespace
