/*
 * Drives the game camera through flights, shakes, zooms and screen effects and checks where it
 * stands, which cues are heard and which passes are drawn. The fixture fills the path table,
 * listens for one event and gives the camera a target node. Tests then start something on the
 * camera, let time pass in short frames or in a single long one, and compare the pose or the
 * recorded drawings with values worked out by hand. The later tests leave the game camera aside
 * for barriers, path editing, tweens, the grass texture and the splines beneath the flights.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "engine/device/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/tween/TweenChain.h"
#include "media/effects/EffectManager.h"
#include "media/effects/EffectObject.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "render/effects/BlockComponent.h"
#include "render/effects/CamPostEffects.h"
#include "render/effects/GrassSwingTexture.h"
#include "render/effects/ScreenEffects.h"
#include "render/paths/GoDummyPath.h"
#include "render/paths/GoPath.h"
#include "render/paths/GoPathConfig.h"
#include "support/game/Arena.h"
#include "support/game/TestMedia.h"
#include "support/game/TestScene.h"

using base::Quat;
using base::Vec3;
using engine::Graphics;
using engine::Node;
using namespace Engine::Camera;

namespace {

class CameraEffectsTest : public testing::Test {
protected:
    enum Path { Corner = 1, AfterAPause = 2, Long = 3, Relative = 4 };
    // Path messages name an event and its value: "2(1)" raises event 2, which is this cue, with
    // the value 1.
    static constexpr auto Cue = static_cast<EventDefine>(2);

    CameraEffectsTest() {
        // Corner runs three sides of 10 m in 3 s with a cue at each node, AfterAPause waits a
        // second before it moves, Long has a cue at its end alone, and Relative is measured from a
        // base node.
        AddToTable<GoPathConfig>(R"json({"dataList": [
            {"ID": 1, "paths": [{"class": "GoTweenConfigItem", "duration": 3,
                "Positions": [{}, {"_x": 10}, {"_x": 10, "_z": 10}, {"_z": 10}],
                "messages": [["2(1)"], ["2(2)"], ["2(3)"], ["2(4)"]]}]},
            {"ID": 2, "paths": [{"class": "GoDelayConfigItem", "duration": 1},
                {"class": "GoTweenConfigItem", "duration": 1, "Positions": [{"_x": 50}, {"_x": 60}],
                 "messages": [["2(5)"], ["2(6)"]]}]},
            {"ID": 3, "paths": [{"class": "GoTweenConfigItem", "duration": 9, "Positions": [{"_y": 50}, {"_y": 90}],
                "messages": [[], ["2(7)"]]}]},
            {"ID": 4, "relativePosition": true, "paths": [{"class": "GoTweenConfigItem", "duration": 1,
                "Positions": [{"_z": 1}, {"_z": 3}]}]}]})json");
        Man::Event().Register(
            Cue, [this](EventDefine, const base::VariantList& values) { cues += base::Format("{0}", values.at(0)); });
        node->SetPosition({0, 2, 0});
        target.SetTrans(node.Get());
        camera.SetTarget(&target);
    }
    /// All cues that were heard, after one more frame of that length.
    const std::string& CuesAfter(float seconds) {
        // Takes the time in a single frame, where the arena's steps use short ones. Cues travel
        // through the event manager, so Update has to follow before they can be heard.
        engine::Frame::Step(seconds);
        Man::Event().Update();
        return cues;
    }
    /// The passes of the next frame.
    std::vector<Graphics::Drawing> Draw() {
        // Recording is on for this one frame; taking the list out also switches it off again.
        Graphics::Recorder().emplace();
        arena.Step();
        return *std::exchange(Graphics::Recorder(), std::nullopt);
    }

    std::string cues;
    Arena arena;
    GameCamera& camera = *CamerasManager::Current();
    base::Ref<engine::Node> node = engine::Node::Create("target");
    TransformObject target;
};

} // namespace

TEST_F(CameraEffectsTest, AFlightThatCutsACornerInOneFrameLosesNoCue) {
    camera.StartMoveAnimatorSmooth(Corner, {}, {}, false);
    EXPECT_EQ(CuesAfter(0.3f), "1");
    EXPECT_EQ(CuesAfter(0.3f), "1");
    EXPECT_EQ(CuesAfter(0.25f), "1");
    // The frames before add up to 0.85 s or 8.5 m and this one ends at 11.5 m, with the node at 10
    // m in between. A cue must thus be sent for a node that was passed, not just for one that is
    // near.
    EXPECT_EQ(CuesAfter(0.3f), "12") << "from 1.5 m before the corner to 1.5 m behind it";
    arena.Step(2);
    EXPECT_EQ(cues, "1234");
}

TEST_F(CameraEffectsTest, CuesWaitForAPauseAndBelongToTheNewestFlight) {
    camera.StartMoveAnimatorSmooth(AfterAPause, {}, {}, false);
    arena.Step(0.9f);
    EXPECT_EQ(cues, "");
    arena.Step(0.3f);
    EXPECT_EQ(cues, "5");

    camera.StartMoveAnimatorSmooth(Long, {}, {}, true);
    // The older flight had 0.8 s left before its end and cue 6. These two seconds go well beyond
    // that, and the cue must stay away.
    arena.Step(2);
    EXPECT_EQ(cues, "5") << "the end of the older flight is not that of the newer";
    arena.Step(7.2f);
    EXPECT_EQ(cues, "57");
}

TEST_F(CameraEffectsTest, ARelativeFlightRunsInTheAxesOfItsBase) {
    node->SetPosition({10, 0, 0});
    node->SetEulerAngles({0, 90, 0});
    camera.StartMoveAnimatorRelative(Relative, node.Get(), {}, {});
    // A turn of 90 degrees about y lays the base's z axis along x. Halfway the path stands at z =
    // 2, which from x = 10 gives x = 12.
    arena.Step(0.5f);
    EXPECT_TRUE(IsNear(camera.CameraFatherTrans()->Position(), {12, 0, 0}, 0.05f));
}

TEST_F(CameraEffectsTest, AFlightFromTheCameraBeginsAtItsPoseAndInFocusInWhateverAxesItsPathStands) {
    struct End {
        Vec3 place, angle;
    };
    // Both ways of flying begin from the same reset pose, so their ends can be compared. After
    // 0.001 s the camera has hardly moved and must still stand where it was, yet its focus already
    // has the values of the path's first node.
    const auto fly = [&](int path, bool fromCamera) {
        camera.SetCameraMod(CAMERA_MOD::NONE, true);
        camera.StartIdle();
        camera.SetRigPosition({46, 2, 0});
        camera.SetRigAngle({10, 90, 0});
        const Vec3 before = camera.CameraTrans()->Position(), ahead = camera.CameraTrans()->Forward();
        camera.StartMoveAnimatorSmooth(path, {}, {}, fromCamera);
        engine::Frame::Step(0.001f);
        if (fromCamera) {
            EXPECT_TRUE(IsNear(camera.CameraTrans()->Position(), before, 0.1f));
            EXPECT_TRUE(IsNear(camera.CameraTrans()->Forward(), ahead, 0.01f));
            EXPECT_NEAR(camera.DOF().focalDistance, 5, 0.1f);
            EXPECT_EQ(camera.DOF().farBlurScale, 2);
        }
        arena.Step(2.1f);
        EXPECT_NEAR(camera.DOF().focalDistance, 9, 0.1f);
        return End{camera.CameraTrans()->Position(), camera.GetCameraAngle()};
    };
    int path = 10;
    for (const char* axes : {R"("relativePosition": false)", R"("relativePosition": true)",
                             R"("relativeRotation": true)", R"("relativePosition": true, "relativeRotation": true)"}) {
        AddToTable<GoPathConfig>(R"({"dataList": [{"ID": )" + std::to_string(++path) + ", " + axes + R"(, "paths": [
            {"class": "GoTweenConfigItem", "duration": 2, "lookAtType": 1,
             "Positions": [{"_x": 40, "_z": 6}, {"_x": 40, "_z": 9}], "Rotations": [{"_w": 1}, {"_w": 1}],
             "dofs": [{"_x": 5, "_y": 1, "_z": 2}, {"_x": 9, "_y": 1, "_z": 2}]}]}]})");
        const End own = fly(path, false), fromCamera = fly(path, true);
        EXPECT_TRUE(IsNear(fromCamera.place, own.place)) << axes;
        EXPECT_TRUE(IsNear(fromCamera.angle, own.angle)) << axes;
    }
}

TEST_F(CameraEffectsTest, ShakesZoomsAndFlightsThatOverlapLeaveTheRigAsItWas) {
    camera.SetCameraMod(CAMERA_MOD::AUTO, true);
    camera.SetLookDis({0, 0, -15}, 0);
    arena.Step();
    const Vec3 rest = camera.CameraTrans()->Position();

    CamShake& shake = camera.Shake();
    EXPECT_GT(shake.StartShake(2, 1, 0.5f, false), 0);
    EXPECT_EQ(shake.StartShake(2, 1, 0.5f, false), -1) << "no stronger than what shakes";
    EXPECT_GT(shake.StartShake(2.5f, 0.5f, 0.5f, false), 0);
    const int endless = shake.StartShake(0.5f, 0, 0, false);
    // The shake of 2.5 has taken the place of the one of 2, and the endless 0.5 adds to it, which
    // makes 3.
    EXPECT_EQ(shake.Range(), 3);
    camera.Zoom().StartZoom(4, 1, engine::EaseType::linear);
    // This callback is what ends the endless shake. A second flight replaces this one after half a
    // second, so the camera comes to rest below only if the callback still runs.
    camera.StartMoveAnimator(Corner, {}, [&] { shake.StopShake(endless, 0.5f); });
    arena.Step(0.5f);
    EXPECT_NEAR(camera.CameraPivot()->LocalPosition().z, -13, 0.1f);

    camera.Zoom().StartZoom(-4, 1, engine::EaseType::linear);
    camera.StartMoveAnimator(AfterAPause, {}, [&] { camera.Zoom().Recover(); });
    arena.Step(0.5f);
    // A new zoom aims at the resting distance plus its own amount, -15 - 4 = -19, and starts from
    // the present -13; halfway between is -16. Counted from -13 instead, it would stand at -15.
    EXPECT_NEAR(camera.CameraPivot()->LocalPosition().z, -16, 0.1f);
    arena.Step(3);
    EXPECT_TRUE(IsNear(camera.CameraTrans()->Position(), rest));
}

TEST_F(CameraEffectsTest, StaysInFrontOfAWallWhileItsTargetLeansOnAnother) {
    camera.SetCameraMod(CAMERA_MOD::FREE, true);
    camera.SetRigAngle({0, 0, 0});
    arena.AddWall({0, 0, 0.6f}, 40, 1);
    arena.AddWall({0, 0, -8}, 40, 1);
    arena.Step(1);
    // With nothing in the way the camera would be 20 behind its target. It stops in front of the
    // wall at z = -8, and the wall close to the target must not pull it in any further.
    EXPECT_NEAR(camera.CameraTrans()->Position().z, -6.9f, 0.05f);
}

TEST_F(CameraEffectsTest, TwoFingersZoomOnlyWhenTheyPartOrMeet) {
    camera.SetCameraMod(CAMERA_MOD::FREE, true);
    const auto distanceAfter = [&](float leftSlide, float rightSlide) {
        engine::Input& input = engine::Input::Get();
        float left = 500, right = 800;
        input.TouchDown(0, {left, 400});
        input.TouchDown(1, {right, 400});
        arena.Step();
        for (int frame = 0; frame < 5; ++frame) {
            input.TouchMove(0, {left += leftSlide, 400});
            input.TouchMove(1, {right += rightSlide, 400});
            arena.Step();
        }
        input.TouchUp(0, {left, 400});
        input.TouchUp(1, {right, 400});
        arena.Step(2);
        return camera.CameraPivot()->LocalPosition().z;
    };
    // 100 pixels at 320 to the inch are 0.794 cm; that is 200 units a second for each, during frames of 0.02 s.
    EXPECT_NEAR(distanceAfter(-10, 10), -20 + 3.175f, 0.02f);
    // Each call goes on from where the last one left the camera. Here both fingers slide the same
    // way, which zooms nothing although their gap shrinks by 25 pixels; the last pair then meets
    // over 100 pixels and undoes the 3.175 of the first.
    EXPECT_NEAR(distanceAfter(10, 5), -20 + 3.175f, 0.02f);
    EXPECT_NEAR(distanceAfter(10, -10), -20, 0.02f);
}

TEST_F(CameraEffectsTest, BloomDrawsOnlyWhileTheSettingsAllowIt) {
    arena.assets.Asset<engine::Shader>(static_cast<int>(0xc278c98e));
    camera.SetCameraQuality(2);
    camera.Bloom().EnableEffectGloble(false);
    camera.Bloom().SetProperty(0.3f, 2, 4, 2);
    camera.Bloom().StartEffect(0);
    arena.Step(0.1f);
    EXPECT_TRUE(Draw().empty());

    // The effect was started while the setting forbade it. It has to draw now without another
    // start, so the start must be remembered rather than refused.
    camera.Bloom().EnableEffectGloble(true);
    const auto drawn = Draw();
    std::vector<int> passes;
    for (const Graphics::Drawing& drawing : drawn) passes.push_back(drawing.pass);
    ASSERT_EQ(passes, (std::vector{1, 2, 3, 2, 3, 0}));
    const base::Vec4 last = drawn[4].values.GetVector("_Parameter");
    EXPECT_TRUE(IsNear({last.x, last.z, last.w}, {3, 0.3f, 2}));
    // Scratch textures have to be given back within the frame, or they would pile up.
    EXPECT_EQ(engine::RenderTexture::TemporaryCount(), 0);

    camera.SetCameraQuality(1);
    EXPECT_TRUE(Draw().empty());
}

TEST_F(CameraEffectsTest, TheCameraDrawsDepthsWhileTheFogOrTheFocusNeedsThem) {
    arena.assets.Asset<engine::Shader>(static_cast<int>(0xbafb3e90));
    arena.assets.Asset<engine::Shader>(static_cast<int>(0x880819ad));
    camera.SetCameraQuality(2);
    camera.DarkBorder().SetEffectValue({}, 100, 1, 0.8f, 5);
    camera.DarkBorder().StartEffect(0);
    camera.DOF().StartEffectImmediately(0, 0.5f, 1);
    arena.Step(0.1f);
    camera.DarkBorder().CrossOut(4 * Arena::FrameTime);
    const auto drawn = Draw();
    ASSERT_EQ(drawn.size(), 5u);
    // One of the four frames of the fade has passed: 0.8 * 3 / 4 = 0.6.
    EXPECT_NEAR(drawn.front().values.GetVector("_Params").z, 0.6f, 1e-4f);
    EXPECT_EQ(drawn.back().values.GetFloat("_focalDistance"), 0);
    EXPECT_EQ(drawn.back().values.GetFloat("_nearBlurScale"), 0.5f);

    camera.DOF().StopEffect(0);
    // Both effects share the camera's depth texture. The dark border still needs it after the
    // focus stops, so it may be switched off only when the last user is gone.
    EXPECT_TRUE(camera.EngineCamera()->depthTexture);
    camera.DarkBorder().StopEffect(0);
    EXPECT_FALSE(camera.EngineCamera()->depthTexture);
}

TEST_F(CameraEffectsTest, ScenesPutEffectsBesideCamerasOfTheirOwn) {
    Node* eye = Node::Create("eye");
    eye->SetPosition({3, 5, 0});
    eye->SetEulerAngles({90, 0, 0});
    auto* view = eye->Add<engine::Camera>();
    auto* border = eye->Add<ScreenDarkBorder>();
    EXPECT_TRUE(view->depthTexture);
    EXPECT_FALSE(Draw().at(0).material) << "without a shader the picture passes as it is";
    border->effectShader = engine::NewAsset<engine::Shader>();
    EXPECT_FALSE(Draw().at(0).material) << "a no is kept";
    // The answer to whether the effect is supported is kept from an earlier draw, so a shader set
    // later goes unnoticed until this call.
    border->ResetCheckSupport();
    const auto drawn = Draw().at(0);
    EXPECT_TRUE(drawn.material);
    const base::Vec4 params = drawn.values.GetVector("_Params"),
                     center = engine::Shader::Globals().GetVector("_CenterPos");
    EXPECT_EQ((std::array{params.x, params.y, params.z, params.w}), (std::array{20.0f, 1.0f, 1.0f, 10.0f}));
    EXPECT_TRUE(IsNear({center.x, center.y, center.z}, {3, 0, 0})) << "where it looks at the ground";
    border->SetEnabled(false);
    EXPECT_FALSE(view->depthTexture);
    EXPECT_TRUE(Draw().empty());

    auto* depth = eye->Add<ScreenDepth>();
    depth->effectShader = border->effectShader;
    depth->SetFocusDis(0);
    depth->SetNearScale(0.25f);
    const auto passes = Draw();
    ASSERT_FALSE(passes.empty());
    EXPECT_EQ(passes.back().pass, 1);
    EXPECT_EQ(passes.back().values.GetFloat("_nearBlurScale"), 0.25f);
    EXPECT_EQ(passes.back().values.GetFloat("_farBlurScale"), 1);
    EXPECT_EQ(engine::RenderTexture::TemporaryCount(), 0);
}

TEST_F(CameraEffectsTest, ABarrierShowsOneEffectWhileItStandsAndAnotherAfterwards) {
    enum { Flames = 7, Smoke = 8 };
    for (const int id : {Flames, Smoke}) AddTestEffect(arena.assets, id);
    Node* gate = Node::Create("gate");
    // Switching the node on is what shows an effect, so it stays off until both IDs and the place
    // are set.
    gate->SetActive(false);
    auto* barrier = gate->Add<BlockComponent>();
    barrier->OpenEffectId = Flames;
    barrier->CloseEffectId = Smoke;
    barrier->BlockPos = {4, 0, 2};
    // The third round shows that the closing effect goes when the barrier returns. One live effect
    // in each round means that a swap also removes the old one.
    for (const bool stands : {true, false, true}) {
        gate->SetActive(stands);
        arena.Step(0.1f);
        EXPECT_EQ(Man::Effect()->LiveCount(), 1);
        const EffectObject* shown = Man::Effect()->GetEffectByID(stands ? Flames : Smoke);
        ASSERT_TRUE(shown);
        EXPECT_TRUE(IsNear(shown->Trans()->Position(), {4, 0, 2}));
    }
}

TEST_F(CameraEffectsTest, DesignersPlacePathsInAScene) {
    const GoPathConfigItem& row = *GoPathConfig::Instance()[AfterAPause];
    auto* path = Node::Create("")->Add<GoDummyPath>();
    // Reading a row and writing it back must lose nothing: the delay, the positions and the
    // messages are compared with those of the table.
    path->FromConfig(row);
    const auto copy = path->ToConfig();
    ASSERT_EQ(copy->paths.size(), 2u);
    EXPECT_TRUE(dynamic_cast<const GoDelayConfigItem*>(copy->paths[0].get()));
    const auto& way = dynamic_cast<const GoTweenConfigItem&>(*copy->paths[1]);
    EXPECT_EQ(ConvertAll<Vec3>(way.Positions), (std::vector<Vec3>{{50, 0, 0}, {60, 0, 0}}));
    EXPECT_EQ(way.messages, (std::vector<std::vector<std::string>>{{"2(5)"}, {"2(6)"}}));

    path->datas = {std::make_shared<GoDummyPathTweenData>(path->tweens.at(0))};
    path->splines[0] = way.MakeSpline();
    const auto lines = [&] {
        engine::Gizmos::Recorder().emplace();
        path->OnDrawGizmos();
        return std::exchange(engine::Gizmos::Recorder(), std::nullopt)->size();
    };
    EXPECT_EQ(lines(), 0u) << "it is folded";
    path->datas[0]->fold = false;
    const std::size_t plain = lines();
    path->showDetail = true;
    EXPECT_EQ(lines(), plain + 100) << "and where it looks, 50 times for each node";
}

TEST_F(CameraEffectsTest, TweensLeadSizesAndColours) {
    const auto run = [&](engine::Object* target, std::unique_ptr<engine::TweenProperty> property) {
        const auto tween = std::make_shared<engine::PropertyTween>(target, 1.0f);
        // Add tells whether the property suits the target; a material without _Glow makes it
        // refuse. The other checks look at the middle of the one-second tween, so 1 to 3 gives 2.
        const bool fits = tween->Add(std::move(property));
        tween->Play();
        arena.Step(0.5f);
        return fits;
    };
    EXPECT_TRUE(run(node.Get(), std::make_unique<ScaleFromToTweenProperty>(1.0f, 3.0f)));
    EXPECT_TRUE(IsNear(node->LocalScale(), Vec3::One * 2, 0.05f));

    auto* material = engine::NewAsset<engine::Material>();
    material->SetColor("_Color", {1, 0, 0, 1});
    EXPECT_TRUE(run(material, std::make_unique<AlphaFromToTweenProperty>("color", 0.0f, 1.0f)));
    EXPECT_EQ(material->GetColor("_Color").r, 1);
    EXPECT_NEAR(material->GetColor("_Color").a, 0.5f, 0.05f);
    EXPECT_FALSE(run(material, std::make_unique<AlphaFromToTweenProperty>("_Glow", 0.0f, 1.0f)));
}

TEST_F(CameraEffectsTest, GrassBendsAwayFromAPushAndRisesAgain) {
    Engine::GrassSwingTexture grass;
    grass.Init(64, 1);
    // With the thread released, the test calls ThreadTick and Tick by hand and in that order, so
    // the results do not depend on timing.
    grass.ReleaseThread();
    const auto step = [&](float seconds) {
        grass.ThreadTick(seconds);
        grass.Tick();
    };
    const auto cell = [&](int x, int z) { return grass.GetTexture()->GetPixel(x + 22, z + 35); };
    grass.SetCenterPos({10.3f, 0, -2.7f});
    step(0);
    const base::Vec4 border = grass.GetBorder();
    // The centre is rounded down to its cell, (10, -3), and the 64 cells lie around it: 10 - 32 =
    // -22 and -3 + 32 = 29. The cell lambda takes off the two lower edges to find a pixel.
    EXPECT_EQ((std::array{border.x, border.y, border.z, border.w}), (std::array{-22.0f, 42.0f, -35.0f, 29.0f}));

    grass.AddForce({{10.5f, 0, -2.5f}, 0.5f, 5});
    for (int i = 0; i < 25; ++i) step(0.03f);
    // A push of 5 is cut to 2, and after 25 * 0.03 = 0.75 s half of that is left. Red holds the
    // push along x and blue the one along z, while alpha is 0 where the grass is bent and 1 where
    // it stands.
    EXPECT_NEAR(cell(11, -3).r, 1, 0.01f) << "the strongest push is 2, and half its time is over";
    EXPECT_NEAR(cell(10, -4).b, -1, 0.01f);
    EXPECT_EQ(cell(11, -3).a, 0);
    EXPECT_EQ(cell(11, -2).a, 1) << "a corner";
    // Together that is 1.65 s, past the 1.5 s that the push lasts.
    step(0.9f);
    EXPECT_EQ(cell(11, -3).a, 1);
    grass.Clear();
}

TEST(SmoothSpline, RunsThroughItsNodesAndTurnsWithoutAJerk) {
    GoTweenConfigItem item;
    item.SplineType = GoSplineType::CatmullRom;
    item.Positions = {{0, 0, 0}, {4, 0, 4}, {8, 0, 0}};
    item.Rotations =
        ConvertAll<Float4>(std::vector{Quat::Euler(0, 0, 0), Quat::Euler(0, 40, 0), Quat::Euler(0, 80, 0)});
    const auto arch = item.MakeSpline();
    arch->buildPath();
    // Halfway between two nodes the curve is 9/16 of each, less 1/16 of each of their neighbours.
    const auto& curve = dynamic_cast<GoSplineCatmullRomSolver&>(arch->Solver());
    // The first node stands in for the neighbour it lacks: x is 9/16 * (0 + 4) - (0 + 8) / 16 =
    // 1.75, and z is 9/16 * 4 = 2.25.
    EXPECT_TRUE(IsNear(curve.getPoint(0.25f), {1.75f, 0, 2.25f}));
    EXPECT_TRUE(IsNear(curve.getPoint(0.75f), {6.25f, 0, 2.25f}));
    EXPECT_TRUE(IsNear(arch->getPointOnPath(0.5f), {4, 0, 4}));
    EXPECT_TRUE(IsNear(arch->getPointOnPath(1), {8, 0, 0}));
    // The tangents stand at -10 and 40 degrees: the mean of their 15 and the plain 20.
    EXPECT_NEAR(arch->getRotationOnPath(0.25f).EulerAngles().y, 17.5f, 0.05f);
    EXPECT_NEAR(arch->getRotationOnPath(0.5f).EulerAngles().y, 40, 0.05f);
}

TEST(SmoothSpline, TurnsThroughAllItsNodesWhereItStandsStill) {
    for (const auto type : {GoSplineType::CatmullRom, GoSplineType::StraightLine}) {
        GoTweenConfigItem item;
        item.SplineType = type;
        // Four equal positions make a path of no length, so time cannot be shared out by distance.
        // It must go by nodes, a third for each leg: t = 0.5 is then halfway from 30 to 60
        // degrees.
        item.Positions.assign(4, {123.4f, 5.6f, -789.1f});
        item.dofs = {{0, 0, 0}, {3, 0, 0}, {6, 0, 0}, {9, 0, 0}};
        for (const float yaw : {0.0f, 30.0f, 60.0f, 90.0f})
            item.Rotations.push_back(ConvertAll<Float4>(std::vector{Quat::Euler(0, yaw, 0)})[0]);
        const auto spot = item.MakeSpline();
        spot->buildPath();
        for (const float t : {0.0f, 1 / 3.0f, 0.5f, 1.0f}) {
            EXPECT_NEAR(spot->getRotationOnPath(t).EulerAngles().y, 90 * t, 0.5f) << t;
            EXPECT_TRUE(IsNear(spot->getPointOnPath(t), {123.4f, 5.6f, -789.1f}, 0.001f));
            EXPECT_NEAR(spot->getDOFOnPath(t).x, 9 * t, 0.01f) << t;
        }
    }
}
