/*
 * Drives the current game camera through an arena that advances time, and checks the transforms,
 * angles, lens values and states that result. The fixture adds flight paths and a target node at
 * height 2. A test gives the camera this target, then a mode, asks for a move and steps the arena,
 * because blends and flights need time to pass. The views share one camera, so what one leaves
 * behind can show in the next. The spline test samples a path without any camera.
 */
#include "render/camera/GameCamera.h"

#include "engine/core/Frame.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/Material.h"
#include "engine/tween/TweenChain.h"
#include "render/camera/CamPointMove.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/RigComponents.h"
#include "render/effects/CamPostEffects.h"
#include "render/effects/GrassController.h"
#include "render/effects/ShadowManager.h"
#include "render/paths/GoPathConfig.h"
#include "support/game/Arena.h"

using base::Vec3;
using namespace Engine::Camera;

// The tolerance is a distance of 0.01, not one per axis. A NaN fails as well, since it is not less
// than anything. On failure the place is evaluated again for the message, so it should have no
// side effects.
#define EXPECT_AT(place, ...)                                                                                          \
    EXPECT_LT(((place)-Vec3(__VA_ARGS__)).Length(), 0.01f) << (place).x << " " << (place).y << " " << (place).z

namespace {

class GameCameraTest : public testing::Test {
protected:
    // Path 5 runs from x 0 to 10 in 2 seconds. The others are degenerate: 6 has no positions, 7
    // has one, and 8 has two equal ones and no duration, so its length and its time are both zero.
    GameCameraTest() {
        AddToTable<GoPathConfig>(R"({"dataList": [
            {"ID": 5, "paths": [{"class": "GoTweenConfigItem", "duration": 2, "Positions": [{}, {"_x": 10}]}]},
            {"ID": 6, "paths": [{"class": "GoTweenConfigItem", "duration": 1}]},
            {"ID": 7, "paths": [{"class": "GoTweenConfigItem", "duration": 1, "Positions": [{"_x": 3}]}]},
            {"ID": 8, "paths": [{"class": "GoTweenConfigItem", "duration": 0, "Positions": [{}, {}]}]}]})");
        node->SetPosition({0, 2, 0});
        target.SetTrans(node.Get());
    }
    void Follow() {
        camera.SetTarget(&target);
        camera.SetCameraMod(CAMERA_MOD::AUTO, true);
        arena.Step();
    }

    // Has to stay the first member: members are built in declaration order, and the camera below
    // is fetched from the manager when the arena already exists.
    Arena arena;
    GameCamera& camera = *CamerasManager::Current();
    base::Ref<engine::Node> node = engine::Node::Create("target");
    TransformObject target;
};

} // namespace

TEST_F(GameCameraTest, FollowsZoomsShakesAndFlies) {
    EXPECT_AT(camera.CameraPivot()->LocalPosition(), 0, 0, -20);
    EXPECT_EQ(camera.GetFov(), 55);
    EXPECT_GE(camera.GetFar(), 300);
    Follow();
    EXPECT_AT(camera.GetRigPosition(), 0, 2, 0);
    EXPECT_AT(camera.CameraPivot()->LocalPosition(), 0, 0, -5);

    camera.SetLookDis({0, 0, -15}, 1);
    arena.Step(1.02f);
    EXPECT_AT(camera.CameraPivot()->LocalPosition(), 0, 0, -15);
    camera.Zoom().StartZoom(3, 0, static_cast<engine::EaseType>(5));
    arena.Step();
    EXPECT_AT(camera.CameraPivot()->LocalPosition(), 0, 0, -12);

    // Ticking by hand fixes the moment that is compared: two ticks of 0.05 put the offset one unit
    // down, and one tick after the stop has it back at zero.
    EXPECT_EQ(camera.Shake().StartShake(1, 0, 0, false), 1);
    camera.Tick(0.05f);
    camera.Tick(0.05f);
    EXPECT_AT(camera.CameraTrans()->LocalPosition(), 0, -1, 0);
    camera.Shake().StopShake(1, 0);
    camera.Tick(0.05f);
    EXPECT_AT(camera.CameraTrans()->LocalPosition(), 0, 0, 0);

    int ends = 0;
    // When the end callback runs, the flown node must already hang under the waggle node again,
    // without an offset. Halfway, after 1 of 2 seconds, it is at x 5.
    camera.StartMoveAnimator(5, {}, [&] {
        ++ends;
        EXPECT_EQ(camera.CameraFatherTrans()->Parent(), camera.CameraWaggle());
        EXPECT_AT(camera.CameraFatherTrans()->LocalPosition(), 0, 0, 0);
    });
    arena.Step(1);
    EXPECT_AT(camera.CameraFatherTrans()->Position(), 5, 0, 0);
    arena.Step(2);
    EXPECT_EQ(ends, 1);
}

TEST_F(GameCameraTest, StaysFiniteWithoutTimeTargetOrPath) {
    Follow();
    camera.Shake().StartShake(1, 0.5f, 0.5f, true);
    camera.SetLookAngle({30, 90, 0}, 0.5f);
    for (const CAMERA_MOD mod : {CAMERA_MOD::AUTO, CAMERA_MOD::FREE, CAMERA_MOD::MULTI}) {
        camera.SetCameraMod(mod, true);
        // Zero-length ticks follow directly on the changes of state, where dividing by the elapsed
        // time would give NaN or infinity.
        camera.Tick(0);
        camera.StartLookAt(&target, {});
        camera.Tick(0);
        camera.StartFolowTwo(&target, &target);
        arena.Step();
        // The node goes in the first round, so AUTO loses its target while framing it, and FREE
        // and MULTI start with one that is already gone.
        engine::DestroyNow(node);
        for (const int path : {6, 7, 8}) {
            camera.StartMoveAnimatorSmooth(path, {}, {}, path == 7);
            engine::Frame::Step(0);
            arena.Step(1.1f);
            // Neither length can be negative, so they cannot cancel out: one NaN or infinity makes
            // the whole sum not finite.
            EXPECT_TRUE(std::isfinite(camera.CameraTrans()->Position().Length() + camera.GetCameraAngle().Length()))
                << path;
        }
    }
    // An ID without a row gives no flight, and its end callback must not run either.
    EXPECT_FALSE(camera.StartMoveAnimator(99, {}, [] { FAIL(); }));
}

TEST_F(GameCameraTest, ComesBackFromAPlaceThatIsNone) {
    const std::function<void()> views[] = {[&] { Follow(); },
                                           [&] {
                                               camera.SetCameraMod(CAMERA_MOD::MULTI, false);
                                               camera.StartFreeSetting();
                                           },
                                           [&] { camera.StartLookAt(&target, {}); },
                                           [&] { camera.StartFolowTwo(&target, &target); }};
    for (const auto& show : views) {
        show();
        arena.Step(1);
        // One NaN can spoil a smoothed value for good, since blending it with a number gives NaN
        // again. It goes into both the followed place and the rig's angle, and the camera has to
        // recover once the node has a real place.
        node->SetPosition({0, std::numeric_limits<float>::quiet_NaN(), 0});
        camera.SetRigAngle(node->Position());
        arena.Step(1);
        node->SetPosition({0, 2, 0});
        arena.Step(1);
        EXPECT_AT(camera.GetRigPosition(), 0, 2, 0);
        EXPECT_TRUE(std::isfinite(camera.CameraTrans()->Position().Length() + camera.GetCameraAngle().Length()));
    }
}

TEST_F(GameCameraTest, AFlightMayBeStoppedOrReplacedByItsOwnCallbacks) {
    engine::TweenChainPtr flight;
    // The callback uses the chain that this call returns, so it relies on running later, during a
    // step. The exchange empties flight before the chain is destroyed, after which the end
    // callback must stay silent.
    flight = camera.StartMoveAnimator(
        5, [&] { std::exchange(flight, nullptr)->Destroy(); }, [] { FAIL(); });
    arena.Step(3);
    EXPECT_FALSE(flight);

    int rounds = 0;
    // Each end destroys its own chain and starts the next from inside the callback. The first call
    // and three ends make four rounds, of which three fly: 3 times 2 seconds is 6, so 7 are
    // enough.
    std::function<void()> again = [&] {
        if (flight) flight->Destroy();
        if (++rounds <= 3) flight = camera.StartMoveAnimator(5, {}, [&] { again(); });
    };
    again();
    arena.Step(7);
    EXPECT_EQ(rounds, 4);
    EXPECT_FALSE(camera.PointMove().IsRunning());
}

TEST_F(GameCameraTest, HidesTheWorldAndFadesItsEffects) {
    const float far = camera.GetFar();
    CamerasManager::ShowGameCamera(false);
    EXPECT_EQ(camera.EngineCamera()->farPlane, 1);
    CamerasManager::ShowGameCamera(true);
    EXPECT_EQ(camera.GetFar(), far);

    using enum CamPostEffectBase::State;
    arena.assets.Asset<engine::Shader>(static_cast<int>(0xc278c98e));
    // With a fade of 0.5 seconds, 0.1 lies inside it and 0.7 beyond it. A stop with no fade time
    // has to work within the call, so nothing is stepped before the state is read.
    camera.Bloom().StartEffect(0.5f);
    arena.Step(0.1f);
    EXPECT_EQ(camera.Bloom().GetState(), FADE_IN);
    arena.Step(0.6f);
    EXPECT_EQ(camera.Bloom().GetState(), KEEP);
    camera.Bloom().StopEffect(0);
    EXPECT_EQ(camera.Bloom().GetState(), NONE);
    EXPECT_FALSE(camera.Bloom().IsShown());
}

TEST_F(GameCameraTest, GrassTakesForcesAlsoAtAndBeyondItsEdge) {
    Engine::GrassController grass;
    EXPECT_FALSE(grass.CanAddForce());
    grass.InitGrass(32, 0.5f);
    ASSERT_TRUE(grass.CanAddForce());
    // Nothing is compared in this loop; it passes if the calls return. The centre moves along with
    // each value, up to a million units out, and the second force lies 8 units off it on both
    // axes.
    for (const float at : {0.0f, 8.0f, 16.0f, -1e6f, 1e6f}) {
        grass.SetCenterPos({at, 0, at});
        grass.AddForce({at, 0, at}, 3, 1);
        grass.AddForce({at + 8, 0, at - 8}, 0, 1, {});
        for (const float delta : {0.0f, 0.02f, 5.0f}) grass.Tick(delta);
    }
    grass.Release();
    EXPECT_FALSE(grass.CanAddForce());
}

TEST(GoSpline, IsSampledBySharesOfItsLength) {
    GoTweenConfigItem item;
    // The legs are 3 and 1 long, 4 in all. A share of 0.5 is therefore 2 units along, not the
    // middle node, and 0.875 is 3.5 units, half a unit into the second leg. Shares above 1 stay at
    // the end.
    item.Positions = {{0, 0, 0}, {3, 0, 0}, {3, 0, 1}};
    const auto line = item.MakeSpline();
    line->buildPath();
    EXPECT_AT(line->getPointOnPath(0.5f), 2, 0, 0);
    EXPECT_AT(line->getPointOnPath(0.875f), 3, 0, 0.5f);
    EXPECT_AT(line->getPointOnPath(7), 3, 0, 1);
    line->reverseNodes();
    line->buildPath();
    EXPECT_AT(line->getPointOnPath(0.25f), 3, 0, 0);
}

TEST_F(GameCameraTest, TheFreeCameraIsTurnedByTouchesAndStaysInFrontOfWalls) {
    camera.SetTarget(&target);
    camera.SetCameraMod(CAMERA_MOD::FREE, true);
    camera.SetRigAngle({0, 0, 0});
    arena.Step(1);
    EXPECT_NEAR(camera.CameraTrans()->Position().z, -20, 0.1f);
    const base::Ref<engine::Node> wall = arena.AddWall({0, 0, -8}, 40, 1);
    wall->SetLocalScale({1, 5, 1});
    arena.Step(1);
    // The wall's centre is at z -8, so the camera has to come forward to the rig's side of it.
    EXPECT_GT(camera.CameraTrans()->Position().z, -7.5f);
    engine::DestroyNow(wall);
    arena.Step(3);
    EXPECT_NEAR(camera.CameraTrans()->Position().z, -20, 0.5f);

    engine::Input& input = engine::Input::Get();
    input.TouchDown(0, {600, 400});
    // A frame for each move spreads the drag out instead of delivering one jump. The bounds on the
    // yaw fix the direction of the turn and leave its speed open.
    for (float x = 600; x < 700; x += 10) {
        input.TouchMove(0, {x, 400});
        arena.Step();
    }
    input.TouchUp(0, {700, 400});
    arena.Step(1);
    const float yaw = camera.GetRigAngle().y;
    EXPECT_TRUE(yaw > 1 && yaw < 180) << yaw;
    camera.StartRecover();
    arena.Step(0.5f);
    EXPECT_AT(camera.GetRigAngle(), 20, 0, 0);
}

TEST_F(GameCameraTest, ThePinchedDistanceOutlastsOtherStates) {
    camera.SetTarget(&target);
    camera.SetCameraMod(CAMERA_MOD::FREE, true);
    engine::Input& input = engine::Input::Get();
    input.TouchDown(0, {600, 400});
    input.TouchDown(1, {700, 400});
    for (float way = 0; way < 100; way += 10) {
        input.TouchMove(0, {600 - way, 400});
        input.TouchMove(1, {700 + way, 400});
        arena.Step();
    }
    input.TouchUp(0, {500, 400});
    input.TouchUp(1, {800, 400});
    arena.Step(2);
    const float chosen = camera.CameraPivot()->LocalPosition().z;
    EXPECT_TRUE(chosen > -19 && chosen < -6) << chosen;

    camera.SetCameraMod(CAMERA_MOD::AUTO, true);
    arena.Step(1);
    EXPECT_GT(std::abs(camera.CameraPivot()->LocalPosition().z - chosen), 1);
    // One frame has to be enough: the pinched distance is put back at once, not blended in.
    camera.SetCameraMod(CAMERA_MOD::FREE, true);
    arena.Step();
    EXPECT_NEAR(camera.CameraPivot()->LocalPosition().z, chosen, 0.1f);

    // A story's shots come from the usual distance, or from that of the map.
    camera.SetLookDis({0, 0, -12}, 0);
    // The flag tells which distances apply. A free view takes its shot from the usual 20 and then
    // returns to the pinched distance; the others use the map's 12 for both.
    const std::pair<std::function<void()>, bool> views[] = {
        {[&] { camera.SetCameraMod(CAMERA_MOD::FREE, true); }, true},
        {[&] {
             camera.SetCameraMod(CAMERA_MOD::MULTI, false);
             camera.StartFreeSetting();
         },
         true},
        {[&] { camera.StartFollowOneSetting(); }, false},
        {[&] { camera.SetCameraMod(CAMERA_MOD::AUTO, true); }, false}};
    for (const auto& [show, isFree] : views) {
        show();
        arena.Step(1);
        camera.ShowShot({50, 0, 0}, {});
        arena.Step(1);
        EXPECT_AT(camera.CameraTrans()->Position(), 50, 0, isFree ? -20 : -12);
        camera.EndShot();
        arena.Step();
        EXPECT_NEAR(camera.CameraPivot()->LocalPosition().z, isFree ? chosen : -12, 0.1f);
    }
    camera.ShowShot({50, 0, 0}, {}); // and still do after a screen that froze the camera
    camera.FrozenCamera({5, 5, 5}, {});
    // Has to lead back to the shot, not to the following beneath it. The last view of the list was
    // AUTO, hence the 12.
    camera.StartRecover();
    arena.Step(1);
    EXPECT_AT(camera.CameraTrans()->Position(), 50, 0, -12);
}

TEST_F(GameCameraTest, TheLockedCameraTurnsBackToTheAngleThatWasAskedFor) {
    Follow();
    for (const float time : {0.0f, 0.5f}) {
        camera.SetLookAngle({30, 90, 0}, time);
        arena.Step(1);
        // Two disturbances lie between the wish and the check: a look at a shifted point, and
        // another angle given to the rig directly.
        camera.StartLookAt(&target, {0, 0, 9});
        arena.Step(0.2f);
        camera.ResetToDefautMod();
        camera.SetRigAngle({10, 200, 0});
        arena.Step(1);
        EXPECT_AT(camera.GetRigAngle(), 30, 90, 0);
    }
    camera.SetCameraMod(CAMERA_MOD::FREE, true); // where somebody asks for an angle that it has just then
    camera.SetRigAngle({30, 0.5f, 0});
    // This wish is only half a degree from the current yaw, yet it has to be kept: the rig is
    // turned to 170 right after, and the locked mode must still come back to 0.
    camera.SetLookAngle({30, 0, 0}, 1);
    camera.SetRigAngle({30, 170, 0});
    camera.SetCameraMod(CAMERA_MOD::AUTO, true);
    arena.Step(1.1f);
    EXPECT_AT(camera.GetRigAngle(), 30, 0, 0);
}

TEST_F(GameCameraTest, LockingTheViewKeepsItAsThePlayerHasTurnedIt) {
    camera.ForgetView();
    camera.SetTarget(&target);
    camera.SetCameraMod(CAMERA_MOD::MULTI, false);
    camera.StartFollowOneSetting();
    arena.Step(1);
    EXPECT_AT(camera.GetRigAngle(), 30, 0, 0);
    camera.StartFreeSetting();
    camera.SetRigAngle({15, 120, 0});
    arena.Step(1);
    // The lock takes over the free view's 15 and 120 in place of its usual 30 and 0, and the
    // recovery after a freeze has to return to them as well.
    camera.StartFollowOneSetting();
    arena.Step(1);
    EXPECT_AT(camera.GetRigAngle(), 15, 120, 0);
    camera.FrozenCamera({5, 5, 5}, {});
    arena.Step(1);
    camera.StartRecover();
    arena.Step(1);
    EXPECT_AT(camera.GetRigAngle(), 15, 120, 0);

    // As a screen does that closes and hands over what was chosen on it.
    camera.FrozenCamera({5, 5, 5}, {0, 90, 0});
    camera.StartRecover();
    // No frame passes after the recovery begins, so the free view has to take the angle being
    // recovered to, not the screen's 90.
    camera.StartFreeSetting();
    arena.Step(1);
    EXPECT_AT(camera.GetRigAngle(), 15, 120, 0);
    camera.FrozenCamera({5, 5, 5}, {0, 90, 0});
    // This time the view was free when it froze, and a free view recovers to 20 and 0. The lock
    // that follows at once takes that goal, not the earlier 120.
    camera.StartRecover();
    camera.StartFollowOneSetting();
    arena.Step(1);
    EXPECT_AT(camera.GetRigAngle(), 20, 0, 0);
}

TEST_F(GameCameraTest, NothingOfAMapIsLeftOnTheNext) {
    arena.assets.Asset<engine::Shader>(static_cast<int>(0x880819ad));
    const float far = camera.GetFar();
    for (const CAMERA_MOD mod : {CAMERA_MOD::AUTO, CAMERA_MOD::FREE}) {
        camera.ForgetView();
        camera.SetTarget(&target);
        camera.SetCameraMod(mod, true);
        arena.Step(1);
        // Measured anew for each mode, after a second of settling, because the modes stand at
        // different distances.
        const Vec3 usual = camera.CameraTrans()->Position();

        camera.SetLookAngle({10, 200, 0}, 0);
        camera.SetLookDis({0, 0, -15}, 0);
        camera.SetFar(far + 500);
        camera.SetFov(40);
        camera.Shake().StartShake(1, 0, 0, false);
        camera.DOF().StartEffectImmediately(5, 1, 1);
        // More than the path's 2 seconds pass in a round, so a flight that outlived LeaveMap would
        // reach this callback.
        camera.StartMoveAnimator(5, {}, [] { FAIL(); });
        engine::Node* rig = engine::Node::Create("film");
        engine::Node::Create("Camera001", rig);
        camera.StartAnimation(*rig, {}, {});
        arena.Step(0.5f);
        EXPECT_TRUE(camera.DOF().IsShown());
        camera.LeaveMap();
        camera.ResetToDefautMod(); // as somebody who ends late
        camera.ForgetView();
        camera.SetTarget(&target);
        camera.SetCameraMod(mod, true);
        // One frame shows that nothing is still blending back, and the two seconds after it that
        // nothing left over acts later.
        arena.Step();
        EXPECT_AT(camera.CameraTrans()->Position(), usual.x, usual.y, usual.z);
        arena.Step(2);
        EXPECT_AT(camera.CameraTrans()->Position(), usual.x, usual.y, usual.z);
        EXPECT_EQ(camera.GetFar(), far);
        EXPECT_EQ(camera.GetFov(), 55);
        EXPECT_FALSE(camera.DOF().IsShown());
    }
}

TEST_F(GameCameraTest, AFrozenCameraGoesBackToItsMode) {
    camera.SetTarget(&target);
    for (const CAMERA_MOD mod : {CAMERA_MOD::AUTO, CAMERA_MOD::FREE}) {
        camera.SetCameraMod(mod, true);
        // The second freeze meets a camera that is already frozen, and must not note that state as
        // the one to return to.
        for (int time = 0; time < 2; ++time) camera.FrozenCamera({5, 5, 5}, {});
        arena.Step(0.5f);
        EXPECT_AT(camera.GetRigPosition(), 5, 5, 5);
        camera.StartRecover();
        arena.Step(1);
        EXPECT_EQ(camera.GetCameraMod(), mod);
        EXPECT_AT(camera.GetRigPosition(), 0, 2, 0);
    }
    camera.SetCameraMod(CAMERA_MOD::MULTI, false);
    camera.StartFreeSetting();
    camera.FrozenCamera({5, 5, 5}, {});
    camera.StartFollowOneSetting(); // the player chooses on the screen that hides the world
    // The choice counts at once, while the frozen place has to stay until StartRecover.
    EXPECT_TRUE(camera.IsViewLocked());
    camera.SetLookDis({0, 0, -15}, 1); // as the map has it
    arena.Step(1);
    EXPECT_AT(camera.GetTrans()->Position(), 5, 5, 5);
    camera.StartRecover();
    EXPECT_TRUE(camera.IsFollowState());
    arena.Step(1.1f);
    EXPECT_AT(camera.CameraPivot()->LocalPosition(), 0, 0, -15);
    camera.ShowShot({50, 0, 0}, {});
    camera.FrozenCamera({5, 5, 5}, {});
    camera.EndShot();
    EXPECT_AT(camera.GetRigPosition(), 5, 5, 5);
    camera.StartRecover();
    int ends = 0;
    camera.StartMoveAnimator(5, {}, [&] { ++ends; }); // of a door, as the screen opens
    arena.Step(1);
    camera.FrozenCamera({5, 5, 5}, {});
    // The flight's second half runs out during these frames: its callback has to come once, and
    // the camera must not move with it.
    for (int frame = 0; frame < 100; ++frame) {
        arena.Step();
        EXPECT_AT(camera.GetTrans()->Position(), 5, 5, 5);
    }
    EXPECT_EQ(ends, 1);
    camera.SetCameraMod(CAMERA_MOD::NONE, true); // of a new map
    // The mode set under the freeze replaces the one noted before it, so nothing older may come
    // back here.
    camera.StartRecover();
    EXPECT_EQ(camera.GetCameraMod(), CAMERA_MOD::NONE);
}

TEST_F(GameCameraTest, AfterAFrostItDoesWhatALevelHadItDo) {
    const base::Ref<engine::Node> boss = engine::Node::Create("boss");
    boss->SetPosition({0, 2, 12});
    TransformObject other;
    other.SetTrans(boss.Get());
    Follow();
    // The tasks differ in what holds the view: a place and angle set by hand, two targets, or a
    // look target with a distance. The names label failures and pick the task for the story round.
    const std::pair<const char*, std::function<void()>> tasks[] = {
        {"stands",
         [&] {
             camera.SetCameraMod(CAMERA_MOD::NONE, false);
             camera.StartIdle();
             camera.SetRigPosition({20, 3, 0});
             camera.SetRigAngle({10, 270, 0});
             camera.SetDistance({0, 0, -7});
         }},
        {"frames two", [&] { camera.StartFolowTwo(&target, &other); }},
        {"faces somebody", [&] {
             camera.SetCameraMod(CAMERA_MOD::AUTO, true);
             camera.SetLookDis({0, 2, -9}, 0);
             camera.StartLookAt(&other, {0, 1, 0});
         }}};
    for (const bool inStory : {false, true}) {
        for (const auto& [name, start] : tasks) {
            start();
            arena.Step(2);
            const Vec3 place = camera.GetTrans()->Position(), angle = camera.GetCameraAngle();
            if (inStory && std::string_view(name) != "stands") continue; // a shot ends the others
            if (inStory) camera.ShowShot({50, 0, 0}, {});
            for (int time = 0; time < 2; ++time) {
                camera.FrozenCamera({5, 5, 5}, {0, 90, 0});
                arena.Step(1);
                EXPECT_AT(camera.GetTrans()->Position(), 5, 5, 5);
            }
            // The recovery leads back to the shot, and only the shot's end leads to the task
            // beneath it.
            camera.StartRecover();
            if (inStory) camera.EndShot();
            arena.Step(2);
            EXPECT_AT(camera.GetTrans()->Position(), place.x, place.y, place.z) << name;
            EXPECT_AT(camera.GetCameraAngle(), angle.x, angle.y, angle.z) << name;
        }
    }

    // What has ended under the screen doesn't come back.
    camera.StartLookAt(&other, {0, 1, 0});
    camera.FrozenCamera({5, 5, 5}, {0, 90, 0});
    // This reset leaves the look target waiting under the freeze, whereas ResetToDefautMod below
    // ends it, so that recovery then leads to following.
    camera.ResetToCurrentMod(); // of a story, which leaves such a view
    camera.StartRecover();
    EXPECT_TRUE(camera.IsInState(CAMERA_STATE::LOOK_TARGET));
    camera.FrozenCamera({5, 5, 5}, {0, 90, 0});
    camera.ResetToDefautMod(); // of the boss, who has died
    arena.Step(1);
    EXPECT_AT(camera.GetTrans()->Position(), 5, 5, 5);
    camera.StartRecover();
    EXPECT_TRUE(camera.IsInState(CAMERA_STATE::FOLLOW_ONE));

    // Nor is a film cut off that has begun under it.
    camera.FrozenCamera({5, 5, 5}, {0, 90, 0});
    engine::Node::Create("Camera001", boss.Get());
    camera.StartAnimation(*boss, {0, 2, 12}, {});
    arena.Step();
    camera.StartRecover();
    arena.Step();
    EXPECT_AT(camera.GetTrans()->Position(), 0, 2, 12);
    camera.ResetToDefautMod();
    EXPECT_TRUE(camera.IsInState(CAMERA_STATE::FOLLOW_ONE));
}

TEST_F(GameCameraTest, FilmsAndSkiesLeaveTheLensAsItWas) {
    Follow();
    camera.SetFarQuality(0.6f);
    camera.SetFar(1000);
    // Quality is a factor: 1000 times 0.6 is 600. The 500 set during the film must go with it, and
    // the repeated AUTO would reveal a restored value that was scaled again, to 360.
    for (const CAMERA_MOD mod : {CAMERA_MOD::AUTO, CAMERA_MOD::AUTO, CAMERA_MOD::NONE}) { // none while a level has it
        camera.SetCameraMod(mod, false);
        camera.StartAnimation(*node, {}, {});
        arena.Step();
        camera.SetFar(500);
        camera.ResetToDefautMod();
        EXPECT_FLOAT_EQ(camera.GetFar(), 600);
    }
    const engine::CameraClear before = camera.EngineCamera()->clear;
    // Only a second map shows whether the clear mode was noted while Depth was still in force. The
    // sky is destroyed without telling the camera, which has to notice by the next frame.
    for (int map = 0; map < 2; ++map) {
        const base::Ref<engine::Node> sky = engine::Node::Create("sky");
        camera.SetSkyCamera(sky->Add<engine::Camera>());
        arena.Step();
        EXPECT_EQ(camera.EngineCamera()->clear, engine::CameraClear::Depth);
        engine::DestroyNow(sky);
        arena.Step();
        EXPECT_EQ(camera.EngineCamera()->clear, before);
    }
}

TEST_F(GameCameraTest, NoOtherFingerTakesTheCameraForOneThatHasLifted) {
    camera.SetTarget(&target);
    camera.SetCameraMod(CAMERA_MOD::FREE, true);
    engine::Input& input = engine::Input::Get();
    const auto slide = [&](float y) {
        input.TouchDown(0, {100, y});
        arena.Step();
        for (float x = 100; x < 200; x += 10) {
            input.TouchMove(0, {x, y});
            arena.Step();
        }
    };
    input.TouchDown(0, {600, 400});
    arena.Step();
    // The finger lifts while control is off. When the same finger number comes down on the stick,
    // the camera must not take it for the one it held, even though control returns during that
    // touch.
    camera.EnabledFreeControl(false);
    input.TouchUp(0, {600, 400});
    arena.Step();
    const Vec3 angle = camera.GetRigAngle();
    input.TouchDown(0, {100, 50}); // on the stick
    arena.Step();
    camera.EnabledFreeControl(true);
    slide(50);
    EXPECT_AT(camera.GetRigAngle(), angle.x, angle.y, angle.z);
}

TEST_F(GameCameraTest, TheShadowsProjectorIsThereWhileThereAreCasters) {
    using Engine::Render::ShadowManager;
    arena.assets.Template(ShadowManager::PROJECTOR_RES_ID, "shadows", TestAssets::Soon);
    // The manager is not told of the caster, which comes and goes with its node; 0.2 seconds must
    // be enough for the projector to follow.
    node->Add<ShadowCaster>();
    arena.Step(0.2f);
    EXPECT_EQ(engine::Node::FindAll<engine::Projector>().size(), 1u);
    engine::DestroyNow(node);
    arena.Step(0.2f);
    EXPECT_TRUE(engine::Node::FindAll<engine::Projector>().empty());
}
