/*
 * Drives timed movers, turners and role actions by hand in an otherwise idle arena and compares
 * where they end, how long they take and which callbacks they call. The actions are updated
 * through Drive, which steps the arena first and the action after it, while the parabola and the
 * mover components advance with the arena's own steps. Role actions are taken through Cleared,
 * then given their settings, then activated, in that order. Callbacks append to a shared string,
 * so one comparison covers their number and their order.
 */
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "support/game/Arena.h"
#include "support/game/RoleChecks.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/motion/MoveFunction.h"
#include "world/motion/MoveLogic.h"
#include "world/motion/Movers.h"
#include "world/motion/RoleActionPushes.h"
#include "world/motion/RoleActionRushes.h"
#include "world/motion/RoleActionSpellAnimation.h"
#include "world/motion/TimeLineEvent.h"
#include "world/motion/Turners.h"

using base::Vec3;
using engine::Node;

namespace {

class MotionTest : public testing::Test, public Arena {
protected:
    // The jump tests count on 0.2 seconds for the first and last jump clips. The clip with a fire
    // time of 0 names no moment of its own, so casts with it depend on the time their owner gives.
    MotionTest()
        : Arena({{"Jump_Start", 0.2f},
                 {"Jump_Up"},
                 {"Jump_Down"},
                 {"Jump_End", 0.2f},
                 {.name = "without_fire", .fire = 0}}) {}

    /// A monster that does only what the test makes it do.
    Role& Dummy(Vec3 position = {}) {
        // With its AI off, nothing but the tested action moves the role, so positions can be
        // compared exactly.
        Role& role = SpawnMonster(position);
        role.AI().ActiveAI(false);
        Step(0.1f);
        return role;
    }
    /// Steps it as its owner would, and answers the seconds that it took: all of them when it doesn't finish.
    float Drive(TimeActionBase& action, float seconds = 5) {
        float taken = 0;
        // Half a frame is taken off the limit because the summed frame times carry rounding, which
        // could otherwise let one more frame in. Successive calls continue the same action, so
        // their times add up.
        for (; !action.IsFinished() && taken < seconds - FrameTime / 2; taken += FrameTime) {
            Step();
            action.Update();
        }
        return taken;
    }
    template<class Action>
    static Action& Cleared(Role& role) {
        Action& action = role.GetAction<Action>();
        // Settings made before this call would be lost, so tests fill in the action only
        // afterwards.
        action.ClearTempData();
        return action;
    }

    // Slightly more than two frames, so that an event noticed up to two frames late still passes
    // despite rounding.
    static constexpr float TwoFrames = 2.1f * FrameTime;
    std::string heard;
};

} // namespace

TEST_F(MotionTest, ATimelineCallsEachEventOnceAndStopsWhenOneResetsIt) {
    TimeLineEvent line;
    line.autoTime = false;
    bool resets = true;
    line.AddEvent([&] { heard += "a"; }, 0.5f);
    // The first call resets the line and later ones write "b". The cast to void gives both arms of
    // the conditional the same type.
    line.AddEvent([&] { std::exchange(resets, false) ? line.Reset() : void(heard += "b"); }, 0.6f);
    line.AddEvent([&] { heard += "c"; }, 0.2f);
    // At 0.2 only "c" is due, and the repeated 0.2 calls nothing. The first jump to 1 calls "a",
    // then the reset ends that round before "b" is heard. The next finds all three due again and
    // calls them in the order they were added, not by time. The last finds nothing left.
    for (const float time : {0.2f, 0.2f, 1.f, 1.f, 1.f}) {
        line.SetTimeProgress(time);
        line.Update();
        heard += "|";
    }
    EXPECT_EQ(heard, "c||a|abc||");
}

TEST_F(MotionTest, FlightsEndAtTheirLengthAndLeaveTheirMover) {
    Node* bullet = Node::Create("bullet");
    auto* mover = bullet->Add<KemoMove>();
    // Both flights are 10 long at a pace of 20, so each needs half a second. The negative speed
    // turns Right round, which is why the bullet ends at x = -10.
    for (const auto& [direction, speed] : {std::pair{Vec3::Forward, 20.f}, {Vec3::Right, -20.f}}) {
        const auto flight = std::make_shared<MoveForwardMaxLength>();
        flight->SetValue(bullet, direction, speed, 0, 10);
        flight->OnFinish = [&] { heard += "own "; };
        mover->AddMove(flight, [&] { heard += "added "; });
    }
    // After 0.4 seconds a flight has covered at most 8 of its 10, so no callback may have come
    // yet.
    Step(0.4f);
    EXPECT_EQ(heard, "");
    Step(1);
    EXPECT_EQ(heard, "own added own added ");
    EXPECT_LT(Distance(bullet->Position(), {-10, 0, 10}), 1e-3f);
}

TEST_F(MotionTest, AChaseStopsShortOfItsTarget) {
    Role& wolf = Dummy({0, 0, 6});
    Node* orb = Node::Create("orb");
    orb->SetPosition({0, Height / 2, 0});
    FollowTargetMove chase;
    chase.target = &wolf;
    chase.SetValue(orb, 10, 1);
    Drive(chase, 1);
    // Reaching the target doesn't finish a chase by itself; that takes ReachEnd, which is set
    // below.
    EXPECT_TRUE(chase.ReachTarget() && !chase.IsFinished());
    EXPECT_NEAR(orb->Position().z, 5, 0.01f);
    wolf.SetPosition({0, 0, 9});
    chase.ReachEnd = true;
    // The orb is at z = 5 and has to stop 1 short of 9, so 3 remain at a pace of 10, which takes
    // 0.3 seconds.
    EXPECT_NEAR(Drive(chase), 0.3f, TwoFrames);
}

TEST_F(MotionTest, AParabolaRisesAndLandsOnceAtItsEnd) {
    const base::Ref<Node> stone = Node::Create("stone");
    Parabola* arc = Parabola::CreateParabola(stone.Get(), {}, {6, 0, 0});
    arc->SetParams(2, -10);
    Vec3 landed;
    // Adding instead of assigning exposes a second call: the sum would then be near x = 12 and not
    // 6.
    arc->AddHandle([&](Parabola&, const base::VariantList&) { landed += stone->Position(); }, {});
    arc->StartParabola(true);
    Step(1);
    // The arc takes 2 seconds, so its top comes after 1, at half of 10 times 1 squared, which is
    // 5.
    EXPECT_NEAR(stone->Position().y, 5, 0.2f);
    Step(1.5f);
    EXPECT_LT(Distance(landed, {6, 0, 0}), 0.6f);
    // The reference turns false once the node is destroyed, which the arc does to its stone after
    // landing.
    EXPECT_FALSE(stone);
}

TEST_F(MotionTest, AMoverThrowsItsNodeOntoItsPoint) {
    constexpr float Gravity = 20;
    Node* stone = Node::Create("stone");
    stone->SetPosition({0, 5, 0});
    auto* thrown = stone->Add<MoveObject>();
    thrown->AddRigidbodyCastMoveByHeight({0, 5, 0}, {6, 5, 0}, 2, Gravity);
    // Rising 2 against a gravity of 20 takes the root of 4 / 20, about 0.45 seconds, and by then
    // the stone is halfway along x.
    Step(std::sqrt(2 * 2 / Gravity));
    EXPECT_LT(Distance(stone->Position(), {3, 7, 0}), 0.4f) << "its highest point";

    Node* cat = Node::Create("cat");
    cat->SetPosition({0, 1.1f, 8});
    cat->Add<engine::CharacterController>();
    auto* leap = cat->Add<MoveObject>();
    leap->endDestroy = true;
    leap->SetLocalTimeScale(0.5f);
    leap->AddControllerPhyscisMove({0, 0, 8}, {6, 0, 8}, 1, Gravity, 0, [&] { heard = "down"; });
    Step(1.5f);
    EXPECT_EQ(heard, "") << "at half the pace it takes twice as long";
    Step(0.7f);
    EXPECT_EQ(heard, "down");
    EXPECT_NEAR(cat->Position().x, 6, 0.4f);
    // Only the mover is removed from the cat at the end; the node itself remains and can still be
    // asked for its position.
    EXPECT_FALSE(cat->Get<MoveObject>());
}

TEST_F(MotionTest, ATurnByTimeKeepsToItsWindow) {
    Node* head = Node::Create("head");
    RotateToTarget turn;
    turn.SetTrans(head);
    // The height in the direction must not tilt the head: it ends facing exactly Right, a yaw of
    // 90 degrees.
    turn.Direction = {1, 3, 0};
    turn.RotateType = ROTATE_TYPE::BY_TIME;
    turn.StartRotateTime = 0.2f;
    turn.EndRotateTime = 0.6f;
    Drive(turn, 0.18f);
    EXPECT_EQ(head->Forward(), Vec3::Forward);
    // Together with the 0.18 seconds before, this reaches 0.4, the middle of the window from 0.2
    // to 0.6, so half of the 90 degrees is done.
    Drive(turn, 0.22f);
    EXPECT_NEAR(head->EulerAngles().y, 45, 5);
    EXPECT_NEAR(Drive(turn), 0.2f, TwoFrames);
    EXPECT_LT(Distance(head->Forward(), Vec3::Right), 1e-3f);
}

TEST_F(MotionTest, ARushEndsAtItsLengthOrAWallAndMeetsEachEnemyOnce) {
    Role& wolf = Dummy();
    SpawnPlayer({1.2f, 0, 3});
    auto& rush = Cleared<RoleActionRushMove>(wolf);
    rush.SetMove(5, 10);
    rush.SetCheck(CheckTargetType::Enemy, 1, 0, true, false, true,
                  [&](const TargetList& met) { heard += std::to_string(met.size()); });
    AddWall({0, 0, 9}, 10, 1);
    rush.Active();
    // A length of 5 at a pace of 10 takes half a second. The player stays within reach for several
    // frames, yet the handler may report him just once.
    EXPECT_NEAR(Drive(rush), 0.5f, TwoFrames);
    EXPECT_TRUE(IsAt(wolf, {0, 0, 5}));
    EXPECT_EQ(heard, "1");
    rush.Active();
    // A second full rush would lead from z = 5 to 10 and again take 0.5 seconds. The wall at 9
    // must cut it short.
    EXPECT_LT(Drive(rush), 0.4f);
    EXPECT_TRUE(rush.IsMoveMustStop());
    EXPECT_LT(wolf.Position().z, 8);
}

TEST_F(MotionTest, AJumpLandsOnItsPointBeforeItsLastClip) {
    Role& wolf = Dummy();
    auto& jump = Cleared<RoleActionJumpToPoint>(wolf);
    jump.gravity = 20;
    jump.SetTargetPoint({6, 0, 0}, 3);
    jump.OnTouchGround = [&] { heard += wolf.Animation().CurrentAnimationName(); };
    jump.Active();
    Drive(jump, 0.16f);
    EXPECT_TRUE(IsAt(wolf, {})) << "it gathers itself";
    // The first clip lasts 0.2 seconds and rising 3 against a gravity of 20 takes about 0.55. The
    // 0.76 seconds driven so far therefore end close to the top.
    Drive(jump, 0.6f);
    EXPECT_NEAR(wolf.Position().y, 3, 0.3f);
    EXPECT_LT(Drive(jump), 1);
    EXPECT_TRUE(IsAt(wolf, {6, 0, 0}, 0.4f));
    EXPECT_EQ(heard, "Jump_Down");
}

TEST_F(MotionTest, AJumpLandsOnAHigherPoint) {
    Node* ledge = Node::Create("ledge");
    ledge->SetLayer(static_cast<int>(engine::Layer::Ground));
    ledge->SetPosition({10.5f, 2, 0});
    // The box spans x from 7 to 14 and its top lies at 4, so the goal at x = 8 is 1 behind the
    // edge.
    ledge->Add<engine::BoxCollider>()->SetSize({7, 4, 7});
    Role& wolf = Dummy();
    const auto landsAt = [&](float height) {
        wolf.SetPosition({});
        auto& jump = Cleared<RoleActionJumpToPoint>(wolf);
        jump.gravity = 15;
        jump.SetTargetPoint({8, 4, 0}, height);
        jump.Active();
        Drive(jump);
        return wolf.Position();
    };
    for (const float height : {5.f, 9.f}) EXPECT_LT(Distance(landsAt(height), {8, 4, 0}), 0.3f) << height;
    // A jump of height 2 can't get over an edge at 4, so the role comes down in front of the wall
    // at x = 7.
    EXPECT_LT(Distance(landsAt(2), {6.5f, 0, 0}), 0.3f) << "too high: at its foot";
    // Its apex is the goal, but for rounding.
    const Vec3 force = MoveFunction::CalculateJumpFoceBetweenPointsByTime(0.835507f, 27.0487f, 0, {}, {8, 9.44089f, 0});
    // Half of 27.0487 times the time squared is about 9.441, almost exactly the goal's height.
    // Should rounding put a negative number under a root, the result would not be a number, and
    // this comparison would fail.
    EXPECT_NEAR(force.x * 0.835507f, 8, 0.01f);
}

TEST_F(MotionTest, ADraggedRoleSticksToItsHolderUntilThatDies) {
    Role &wolf = Dummy(), &holder = Dummy({0, 0, 10});
    auto& drag = Cleared<RoleActionDragToTarget>(wolf);
    drag.SetFollowTrans(holder, {0, 0, -2}, 100);
    drag.Active();
    // The 100 works as an acceleration: half of 100 times 0.2 squared is 2. The 8 to the place
    // behind the holder are covered after 0.4 seconds, so the next drive ends with the role stuck
    // to it.
    Drive(drag, 0.2f);
    EXPECT_TRUE(IsAt(wolf, {0, 0, 2}));
    Drive(drag, 0.3f);
    holder.SetPosition({3, 0, 10});
    // Once attached, the role follows a sudden shift of 3 within a single frame instead of
    // speeding up again.
    Drive(drag, FrameTime);
    EXPECT_TRUE(IsAt(wolf, {3, 0, 8}));
    holder.Die();
    holder.SetPosition({9, 0, 10});
    Drive(drag, 0.1f);
    EXPECT_TRUE(IsAt(wolf, {3, 0, 8}));
}

TEST_F(MotionTest, ACastFiresMovesAndFreesItsRoleByTheRowOfItsClip) {
    Role& wolf = Dummy();
    auto& cast = Cleared<RoleActionSpellAnimation>(wolf);
    cast.animationName = "attack";
    cast.autoBack = cast.autoWait = true;
    cast.SetFireHandle([&] { heard += "fire "; }, 0, true);
    cast.OnFree = [&] { heard += "free "; };
    cast.SetMove(3, 0.2f, 0.6f);
    cast.Active();
    Drive(cast, 0.4f);
    // At 0.4 seconds half of the move's window from 0.2 to 0.6 has passed, and with it half of the
    // length of 3.
    EXPECT_TRUE(IsAt(wolf, {0, 0, 1.5f}));
    EXPECT_EQ(heard, "fire ");
    EXPECT_FALSE(cast.IsWait());
    Drive(cast, 0.24f);
    EXPECT_TRUE(cast.IsWait() && !cast.IsBack());
    // 0.64 seconds have been driven, so another 0.36 bring the cast to the full second that its
    // clip lasts.
    EXPECT_NEAR(Drive(cast), 0.36f, TwoFrames);
    EXPECT_TRUE(IsAt(wolf, {0, 0, 3}));
    EXPECT_EQ(heard, "fire free ");
}

TEST_F(MotionTest, ACastFiresWhenItsClipSaysOrElseWhenItsOwnerDoes) {
    Role& wolf = Dummy();
    // The clip's own fire time wins over the 0.6 asked for. Without one the asked time counts, but
    // 1.5 is cut down to the clip's end at 1, and 0 fires at the start.
    for (const auto& [clip, time, fires] : {std::tuple{"attack", 0.6f, 0.3f},
                                            {"without_fire", 0.6f, 0.6f},
                                            {"without_fire", 1.5f, 1.f},
                                            {"without_fire", 0.f, 0.f}}) {
        auto& cast = Cleared<RoleActionSpellAnimation>(wolf);
        cast.animationName = clip;
        // A time that no cast can report, so a handler that is never called fails the comparison.
        float fired = -1;
        cast.SetFireHandle([&] { fired = cast.Progress(); }, time, true);
        cast.Active();
        Drive(cast);
        EXPECT_NEAR(fired, fires, TwoFrames) << clip;
    }
}
