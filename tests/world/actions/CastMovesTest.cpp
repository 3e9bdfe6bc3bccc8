/*
 * Checks the moves that carry thrown bodies and bullets, without a game scene. A test sets up a
 * move, lets Run pass the frames, then reads the node's position, the finish flag or what the
 * callbacks wrote down. Expected places follow from speed times frame length, so they change with
 * the seconds given to Run.
 */
#include "world/actions/CastMoves.h"

#include "engine/physics/Collider.h"
#include "support/engine/EngineTest.h"
#include "support/game/TestScene.h"

using base::Vec3;

namespace {

class CastMovesTest : public engine::EngineTest {
protected:
    // The clock steps before each Update, since the move isn't handed the time. The default of
    // 0.125 s is exact in binary, so 16 frames make exactly 2 s.
    static void Run(TimeActionBase& move, int frames, float seconds = 0.125f) {
        for (int i = 0; i < frames; ++i) {
            engine::Frame::Step(seconds);
            move.Update();
        }
    }
    engine::Node* node = engine::Node::Create("bullet");
};

} // namespace

TEST_F(CastMovesTest, AThrowSlowsDownButNeverTurnsBack) {
    Vec3 moved;
    CastMove move([&](Vec3 delta) { moved += delta; }, {10, 5, 0}, true);
    Run(move, 1, 0.1f);
    EXPECT_TRUE(IsNear(move.Force, {9.5f, 0, 0}));
    EXPECT_TRUE(IsNear(moved, {0.95f, 0, 0}));
    Run(move, 29, 0.1f);
    // After 3 s the sideways force, losing 5 a second, would be 10 - 15 and is held at 0. The
    // upward one loses 50 a second without such a stop: 5 - 150 = -145.
    EXPECT_TRUE(IsNear(move.Force, {0, -145, 0}));
    EXPECT_TRUE(move.IsFallDown());
}

TEST_F(CastMovesTest, AnArcLandsOnItsPoint) {
    // Flight time is the level distance over the speed: 10 / 5 = 2 s or 16 frames, even from a
    // start 10 higher. Halfway, gravity 50 has lifted the arc 50 * 1 / 2 = 25 above the mean
    // height. Without speed or level distance a single frame ends it.
    const struct {
        Vec3 start, end;
        float speed;
        int frames;
        Vec3 halfway;
    } cases[] = {{{0, 0, 0}, {10, 0, 0}, 5, 16, {5, 25, 0}},
                 {{0, 10, 0}, {10, 0, 0}, 5, 16, {5, 30, 0}},
                 {{0, 0, 0}, {10, 0, 0}, 0, 1, {}},
                 {{1, 9, 1}, {1, 0, 1}, 5, 1, {1, 9, 1}}};
    for (const auto& [start, end, speed, frames, halfway] : cases) {
        CastGravityMove move(node, start, end, speed, 50);
        Run(move, frames / 2);
        EXPECT_TRUE(IsNear(node->Position(), halfway));
        EXPECT_FALSE(move.IsFinished());
        Run(move, frames - frames / 2);
        EXPECT_EQ(node->Position(), end);
        EXPECT_TRUE(move.IsFinished());
    }
}

TEST_F(CastMovesTest, AHomingFlightHitsInTheFrameAfterItArrivesOrRunsOutOfPath) {
    std::string heard;
    CastMoveToTarget move;
    move.OnHitTarget = [&](ITargetable*) { heard += "hit"; };
    move.OnMaxPath = [&] { heard += "spent"; };
    // A frame covers 8 * 0.125 = 1, so the third one stops at 2.5, short of the goal by the
    // radius. The final 0 sets no limit to the path.
    move.SetValue(node, nullptr, {3, 0, 0}, 8, 0, 1000, 0);
    move.SetTargetRadius(0.5f);
    Run(move, 3);
    EXPECT_TRUE(IsNear(node->Position(), {2.5f, 0, 0}));
    EXPECT_EQ(heard, "");
    Run(move, 2);
    EXPECT_EQ(std::exchange(heard, {}), "hit");

    // From 2.5 a path of 5 is used up at 7.5, after five frames.
    move.SetValue(node, nullptr, {100, 0, 0}, 8, 0, 1, 5);
    Run(move, 5);
    EXPECT_FALSE(move.IsFinished());
    Run(move, 2);
    EXPECT_TRUE(IsNear(node->Position(), {7.5f, 0, 0}));
    EXPECT_EQ(heard, "spent");
}

TEST_F(CastMovesTest, ASlowTurnStillFindsItsGoal) {
    CastMoveToTarget move;
    move.SetValue(node, nullptr, {10, 0, 0}, 8, 0, 3, 0);
    Run(move, 1);
    EXPECT_TRUE(IsNear(node->Position(), {0, 0, 1})) << "straight ahead at first";
    Run(move, 20);
    EXPECT_TRUE(move.IsFinished());
    EXPECT_TRUE(IsNear(node->Position(), {10, 0, 0}));
}

TEST_F(CastMovesTest, ACurveEndsAtItsLastPoint) {
    // Speed 0 must reach the end as well instead of hanging at the start.
    for (const float speed : {4.0f, 0.0f}) {
        Bezier3Move move;
        move.trans = node;
        move.SetValue({}, {2, 1, 0}, {4, 0, 0}, speed);
        Run(move, 20);
        EXPECT_TRUE(move.IsFinished());
        EXPECT_TRUE(IsNear(node->Position(), {4, 0, 0}));
    }
}

TEST_F(CastMovesTest, ABulletIsStoppedByWallsOnlyOnRequest) {
    engine::Node* wall = engine::Node::Create("wall");
    wall->SetLayer(static_cast<int>(engine::Layer::Wall));
    wall->SetPosition({0, 0, 3});
    wall->Add<engine::BoxCollider>();
    for (const bool stops : {false, true}) {
        BulletMoveCheckTarget check;
        check.SetData(node, 0.1f, 0.5f);
        check.HitWallStop = stops;
        check.Start();
        check.CheckTargetMove({0, 0, 2}, 2);
        EXPECT_EQ(check.IsStop(), stops);
    }
}
