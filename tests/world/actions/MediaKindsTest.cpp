/*
 * Checks what can be seen and heard of avatars, the camera and the weather. A typical test hands
 * Open the rows of its actions, each with the action's number, a kind, parameters and often a time
 * in seconds, then plays a number and steps the scene. It reads the result from the effect and
 * media managers, the camera or the body, often once while the row runs and once after its end.
 * Step lengths and row times therefore belong together and have to be changed together.
 */
#include "common/framework/Man.h"
#include "engine/physics/Collider.h"
#include "engine/playback/Animator.h"
#include "engine/playback/Audio.h"
#include "engine/render/Lighting.h"
#include "engine/render/Particles.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectConfig.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "media/sound/SoundConfig.h"
#include "presentation/avatar/AvatarBindEffect.h"
#include "presentation/avatar/AvatarFootStep.h"
#include "presentation/avatar/AvatarLookTarget.h"
#include "presentation/avatar/AvatarRider.h"
#include "presentation/avatar/AvatarShadow.h"
#include "presentation/avatar/AvatarVoice.h"
#include "presentation/objects/ComScale.h"
#include "presentation/scene/CsWeatherObj.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/RigComponents.h"
#include "render/effects/GrassController.h"
#include "support/game/LocalTables.h"
#include "support/game/TestScene.h"
#include "world/actions/ActionController.h"
#include "world/body/AnimationConfig.h"

#include <thread>

using base::Vec3;

namespace {

/// What avatars, their actions and the weather show and sound.
class SceneMediaTest : public testing::Test, protected TestScene {
protected:
    enum Kind {
        Voice = 52,
        Effect = 100,
        Sound = 101,
        Shake = 114,
        Horse = 118,
        Material = 119,
        Freeze = 120,
        NoInput = 121,
        Zoom = 122,
        Sway = 124,
        Reverb = 125,
        Look = 127,
        Grass = 129,
        BindEffect = 130
    };
    // IDs in the tables below: three effects, then two sounds. Halo and Hum loop, so they go on
    // until somebody ends them; the others run out.
    enum { Spark = 800, Halo = 801, Splash = 802, Shout = 70, Hum = 71 };

    // Tables and templates are filled in before StartManagers, so that they are there from the
    // managers' first moment. Both sounds share one clip of 5 s.
    SceneMediaTest() {
        AddToTable<EffectConfig>(R"({"dataList": [{"ID": 800, "lifeTime": 5}, {"ID": 801, "loop": true},
                                                  {"ID": 802, "lifeTime": 5}]})");
        AddToTable<SoundPlayConfig>(R"({"dataList": [{"ID": 70, "soundResID": 900, "volume": 1},
                                                     {"ID": 71, "soundResID": 900, "volume": 1, "loop": true}]})");
        AddToTable<AnimationConfig>(R"({"dataList": [{"id": 2, "rightFootPoint": [0.5]}]})");
        for (const int id : {Spark, Halo, Splash}) assets->Template(id, "effect")->Add<EffectBase>();
        assets->Asset<engine::AudioClip>(900)->length = 5;
        StartManagers();
    }
    static EffectObject* Live(int id) { return Man::Effect()->GetEffectByID(id); }
    static int Sounds() { return Man::Media()->LiveCount(); }
};

} // namespace

TEST_F(SceneMediaTest, AnEffectStaysOnItsPointThroughChangesOfBodyUntilItIsLetGo) {
    Open({{1, Effect, "800;0;(0,0,1000);0;0;1;1;500", 2}});
    CsAvatar& avatar = NewAvatar();
    avatar.PlayCommonAction(1, 0);
    // Held as a Ref because it is tested again at the end, when the effect might have gone.
    const base::Ref<EffectObject> spark = Live(Spark);
    ASSERT_TRUE(spark);
    EXPECT_FLOAT_EQ(spark->GetQuality() / Man::Effect()->Quality(), 0.3f) << "not the player's own";
    avatar.ChangeBodyByPrefabID(TestModels::WolfBody);
    Settle();
    // The effect has to come along with the new body: the avatar's 3 shows up in its x, and the
    // row's 1000 is 1 in its z.
    avatar.SetPosition({3, 0, 0});
    EXPECT_TRUE(IsNear(spark->Trans()->Position(), {3, 2, 1}));
    Step(0.25f, 2);
    // By now the effect has been let go, so this jump must not carry it along. The 2.5 s stepped
    // in all are well within its life of 5 s.
    avatar.SetPosition({9, 0, 0});
    Step(0.25f, 8);
    ASSERT_TRUE(spark) << "it plays out";
    EXPECT_TRUE(IsNear(spark->Trans()->Position(), {3, 2, 1}));
}

TEST_F(SceneMediaTest, NoEffectOrSoundOfAnAvatarOutlivesItUnlessItEndsByItself) {
    Open({{1, Effect, "801;1;0;0;0;1;1;0;0"},
          {1, Effect, "800;1;0;0;0;1;1;0"},
          {1, Sound, "71;0;0;0"},
          {1, Voice, "1;0"}});
    CsAvatar& avatar = NewAvatar();
    avatar.Scale().SetScaleOnce(2);
    avatar.PlayCommonAction(1, 0);
    avatar.BindEffect().BindEffect(1, Splash, 1);
    Live(Splash)->Destroy(); // whoever ended it, dressing brings it back
    // Binding the same effect twice must leave one Splash, which makes three live effects with
    // Halo and Spark.
    for (int times = 0; times < 2; ++times) avatar.BindEffect().BindEffect(1, Splash, 1);
    Step(0.1f, 3);
    EXPECT_EQ(Man::Effect()->LiveCount(), 3);
    EXPECT_EQ(Sounds(), 2);
    EXPECT_TRUE(IsNear(Live(Halo)->Trans()->LossyScale(), Vec3::One * 2));
    EXPECT_TRUE(IsNear(Live(Splash)->Trans()->LocalPosition(), {1.5f, 0, -0.5f}));
    EXPECT_TRUE(IsNear(Live(Splash)->Trans()->LocalEulerAngles(), {0, 90, 0}));

    // Fetched before the avatar goes, as it is looked at afterwards to see that no effect still
    // hangs on the body.
    const engine::Node* body = avatar.GetTrans();
    avatar.DestroyMyself();
    Step(0.1f, 3);
    // Spark alone is left. It ends by itself after 5 s, so it may play on, but it must be off the
    // body and still active to be seen.
    EXPECT_EQ(Man::Effect()->LiveCount(), 1);
    EXPECT_TRUE(base::Deref(Live(Spark)).Trans()->ActiveInHierarchy());
    EXPECT_EQ(Sounds(), 0);
    EXPECT_TRUE(body->AllBelow<EffectObject>(true).empty());
}

TEST_F(SceneMediaTest, WithoutDetailAnAvatarMakesNeitherEffectsNorSounds) {
    Open({{1, Effect, "800;0;0;0;0;0;0;0"},
          {1, Effect, "800;0;0;0;0;0;0;0", 9},
          {1, Sound, "70;0;0;0"},
          {1, Voice, "1;0"},
          {2, Effect, "800;0"}});
    CsAvatar& avatar = NewAvatar();
    const base::LogRecorder log;
    // This row has too few parameters. It must be reported in the log and make no effect, or the
    // count of 0 below would fail.
    avatar.PlayCommonAction(2, 0);
    EXPECT_TRUE(log.Contains("action参数错误，action类型ActionPlayEffect,stageID:2"));
    avatar.ActiveDetail(false);
    avatar.PlayCommonAction(1, 0);
    EXPECT_EQ(Man::Effect()->LiveCount() + Sounds(), 0);
    // Switching detail on makes up for the row without a time only. The one with a time of 9 and
    // the sounds were missed for good.
    avatar.ActionPlayer().SetEnableDetail(true);
    EXPECT_EQ(Man::Effect()->LiveCount(), 1) << "the endless one has been missing";
    EXPECT_EQ(Sounds(), 0);
}

TEST_F(SceneMediaTest, AZoomLastsAsLongAsItsRow) {
    // The zoom is given in thousandths: 3000 becomes 3. The row lasts 1 s, so it holds at 0.75 s
    // and is back to 0 at 1.5 s.
    Open({{1, Zoom, "3000;100;0", 1}});
    NewAvatar().PlayCommonAction(1, 0);
    Engine::Camera::GameCamera& camera = *Man::Cameras()->Current();
    Step(0.25f, 3);
    EXPECT_FLOAT_EQ(camera.Zoom().CurrentZoom(), 3);
    Step(0.25f, 3);
    EXPECT_FLOAT_EQ(camera.Zoom().CurrentZoom(), 0);
}

TEST_F(SceneMediaTest, TheCameraShakesSwaysAndEchoesAsLongAsTheRow) {
    Open({{1, Shake, "1000;0;500;0;0;0", 1},
          {2, Reverb, "5", 1},
          {2, Sway, "4000;2000", 1},
          {3, Sway, "4000;2000;2", 1},
          {4, Shake, "1000;9000;500;1;1;1", 1}});
    CsAvatar& avatar = NewAvatar();
    Engine::Camera::GameCamera& camera = *Man::Cameras()->Current();
    // Each shake is looked at after 0.75 s and after 1.75 s, on either side of its row's 1 s. The
    // first has to be still again before the second begins, or its rest would count for both.
    for (const int shake : {1, 4}) {
        avatar.PlayCommonAction(shake, 0);
        Step(0.25f, 3);
        EXPECT_GT(camera.Shake().Range(), 0.5f);
        Step(0.25f, 4);
        EXPECT_EQ(camera.Shake().Range(), 0);
    }

    // The reverb zone is already on the camera before the action plays; the row just switches it
    // on and off and sets its preset.
    const auto* echo = camera.CameraTrans()->Get<engine::ReverbZone>();
    const engine::Node& rig = *camera.CameraEffectTrans();
    // The resting pose, taken before the first sway, is what both sways must come back to. Action
    // 2 turns the rig, while action 3, with a further 2 in its parameters, shifts it.
    const Vec3 place = rig.LocalPosition(), angles = rig.LocalEulerAngles();
    camera.PlayMainAction(2);
    Step(0.25f, 3);
    EXPECT_TRUE(echo->IsEnabled());
    EXPECT_EQ(static_cast<int>(echo->preset), 5);
    EXPECT_FALSE(IsNear(rig.LocalEulerAngles(), angles)) << "as on a boat";
    // The row is over after 1 s, but the check waits until 3.75 s, which leaves the rig time to
    // return.
    Step(0.25f, 12);
    EXPECT_FALSE(echo->IsEnabled());
    EXPECT_TRUE(IsNear(rig.LocalEulerAngles(), angles));
    camera.PlayMainAction(3);
    Step(0.25f, 3);
    EXPECT_FALSE(IsNear(rig.LocalPosition(), place)) << "as in flight";
    Step(0.25f, 12);
    EXPECT_TRUE(IsNear(rig.LocalPosition(), place));
}

TEST_F(SceneMediaTest, WhatARowDoesToTheBodyEndsWithIt) {
    enum { Glass = 601 };
    // Table text has the column types in its first line, the column names in its second and then
    // one row per line.
    Add("Horse", "INT INT SET SET SET SET\nID Model BindInfo CameraPos Scale RiderAction\n1 8 - - - -");
    assets->Asset<engine::Material>(Glass);
    Open({{1, Material, "601", 1},
          {1, Freeze, "", 1},
          {1, NoInput, "", 1},
          {1, Look, "300;900", 1},
          {1, BindEffect, "800;1", 1},
          {2, Horse, "1", 1}});
    CsAvatar& avatar = NewAvatar();
    const auto& skin = *avatar.GetRendererList().at(0);
    const auto& animator = *avatar.GetTrans()->Get<engine::Animator>();
    avatar.PlayActionByType(Engine::ACTION_TYPE::RUN, 0);
    // Looking is begun and stopped before the action plays, so that a weight above 0 later on is
    // the row's doing. Its 300 and 900 are thousandths, for body and head.
    avatar.EyeLook().StartLookAt({0, 2, 5});
    avatar.EyeLook().StopLook();
    Step(0.25f, 2);
    avatar.PlayCommonAction(1, 0);
    Step(0.25f, 3);
    // Glass is put on top of the body's own material instead of replacing it, and has to come off
    // again without taking that along.
    EXPECT_EQ(skin.SharedMaterials().size(), 2u);
    EXPECT_EQ(animator.speed, 0);
    EXPECT_TRUE(avatar.IsAnimationForbidInput());
    EXPECT_GT(animator.lookAt.weight, 0);
    EXPECT_FLOAT_EQ(animator.lookAt.bodyWeight, 0.3f);
    EXPECT_FLOAT_EQ(animator.lookAt.headWeight, 0.9f);
    Step(0.25f, 10);
    EXPECT_EQ(skin.SharedMaterials().size(), 1u);
    EXPECT_EQ(animator.speed, 1);
    EXPECT_FALSE(avatar.IsAnimationForbidInput());
    EXPECT_EQ(animator.lookAt.weight, 0);
    // The bound Spark would live for 5 s, but only 3.25 s have passed: it ended with its row.
    EXPECT_EQ(Man::Effect()->LiveCount(), 0);

    avatar.PlayCommonAction(2, 0);
    Step(0.25f, 2);
    EXPECT_TRUE(avatar.Horse().HaveHorse());
    Step(0.25f, 4);
    EXPECT_FALSE(avatar.Horse().HaveHorse());
}

TEST_F(SceneMediaTest, WhoWalksBendsTheGrass) {
    // Action 1 bends the grass even under somebody who stands, action 2 only once he has moved.
    Open({{1, Grass, "1;0;2000;5000", 1}, {2, Grass, "0;1;2000;5000;1", 1}});
    auto& grass = scene->GetGrassController();
    grass.InitGrass(16, 1);
    grass.SetCenterPos({});
    CsAvatar& avatar = NewAvatar();
    /// Whether any grass is bent before long, as a thread of its own works that out.
    const auto isBent = [&](int tries = 1000) {
        // Waits in real time, because stepping the scene doesn't hurry the other thread: 1000
        // tries allow it at least 10 s, 10 tries 0.1 s. Tick(0) lets the controller go on without
        // game time passing.
        while (tries-- > 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            grass.Tick(0);
            for (int cell = 0; cell < 16 * 16; ++cell)
                if (grass.GetTexture()->GetPixel(cell % 16, cell / 16) != base::Color()) return true;
        }
        return false;
    };
    avatar.PlayCommonAction(2, 0);
    Step(0.1f);
    EXPECT_FALSE(isBent(10)) << "it stands";
    avatar.SetPosition({1, 0, 0});
    Step(0.1f);
    EXPECT_TRUE(isBent());
    // Starts again with unbent grass, or the bend left by action 2 would pass for one of action 1.
    grass.InitGrass(16, 1);
    EXPECT_FALSE(isBent(1));
    avatar.PlayCommonAction(1, 0);
    EXPECT_TRUE(isBent());
}

TEST_F(SceneMediaTest, EachStepShowsTheEffectOfItsGround) {
    // The row maps a kind of ground to an effect: 2 is water and gives Splash, 1 is what carpet
    // falls under and gives Spark.
    Add("FootStep", "INT SET\nID Effect\n1 1=0(800,0,0);2=0(802,0,0)");
    Open();
    engine::Node* ground = engine::Node::Create("ground");
    ground->SetLayer(10);
    // The box reaches 0.5 above its middle, so the ground's surface is at -0.9 + 0.5 = -0.4, which
    // is the height expected of the splash.
    ground->SetPosition({0, -0.9f, 0});
    ground->Add<engine::BoxCollider>();
    ground->SetTag("WATER");
    CsAvatar& avatar = NewAvatar();
    avatar.AddComponent<Engine::AvatarFootStep>(true);
    avatar.PlayActionByType(Engine::ACTION_TYPE::RUN, 0);
    Step(0.25f);
    EXPECT_EQ(Man::Effect()->LiveCount(), 0);
    Step(0.25f, 4);
    EXPECT_EQ(Man::Effect()->LiveCount(), 1);
    EXPECT_TRUE(IsNear(base::Deref(Live(Splash)).Trans()->Position(), {0.25f, -0.4f, 0}));
    ground->SetTag("CARPET");
    Step(0.25f, 4);
    EXPECT_TRUE(Live(Spark));
    // The gap to the ground grows from 0.4 to 0.6, too much for another step effect. The count
    // stays at 2, as both earlier effects are still within their 5 s.
    avatar.SetPosition({0, 0.2f, 0});
    Step(0.25f, 5);
    EXPECT_EQ(Man::Effect()->LiveCount(), 2) << "too high above the ground";
}

TEST_F(SceneMediaTest, ACircleShadowFollowsTheBodyAndItsSize) {
    assets->Template(Engine::AvatarShadow::CYCLE_SHADOW_RES, "circle", TestAssets::Soon)->Add<engine::Projector>();
    Open();
    CsAvatar& avatar = NewAvatar();
    avatar.Shadow().CreatShadow(Engine::SHADOW_TYPE::CYCLE);
    Step(0.1f, 2);
    avatar.Shadow().OpenShadow(false);
    // The circle hangs on the body, so a change of body has to bring it over. It must then still
    // follow the scale, although the shadow was switched by OpenShadow(false).
    avatar.ChangeBodyByPrefabID(TestModels::WolfBody);
    Settle();
    avatar.Scale().SetScaleOnce(1.5f);
    EXPECT_EQ(base::Deref(avatar.GetTrans()->GetBelow<engine::Projector>()).orthographicSize, 1.5f);
    // Opening the shadow changes to the real one and has to take the circle away, or the avatar
    // would have both.
    avatar.Shadow().OpenShadow(true);
    EXPECT_EQ(avatar.Shadow().GetCurrentShadowType(), Engine::SHADOW_TYPE::REAL);
    EXPECT_EQ(avatar.GetTrans()->GetBelow<engine::Projector>(true), nullptr);
}

TEST_F(SceneMediaTest, RainFallsBeforeTheCameraForItsTimeOrUntilTheMapCloses) {
    assets->Template(700, "rain")->Add<engine::ParticleSystem>();
    // Weather 1 fades in for 1 s, stays for 2 and fades out for 1. It names four effects but
    // yields one object; effect 4 has no row at all.
    Add("Weather",
        "INT FLOAT FLOAT FLOAT SET\nID FadeIn Stay FadeOut Effect\n1 1 2 1 Effect=0(1,2,3,4)\n2 0 0 0 Effect=0(1)");
    Add("WeatherEft", "INT INT SET\nID EffectType Param\n1 1 0=700;1=71;2=500;3=0(0,4000,2000)\n2 1 0=700\n3 2 -");
    Open();
    const auto& objects = *scene->GetObjList(Engine::Scene::SCENE_OBJ_LOGIC_OBJ);
    scene->StartWeather(1);
    ASSERT_EQ(objects.size(), 1u);
    // The object lives only as long as it is in the list, so rain must not be used once that is
    // empty. The particle system is read again later, since its node is used again.
    const auto& rain = static_cast<Engine::Scene::CsObject::CsRain&>(*objects.begin()->second);
    const auto* drops = rain.GetTrans()->Get<engine::ParticleSystem>();
    Step(0.5f, 5);
    EXPECT_TRUE(IsNear(rain.GetPosition(), Man::Cameras()->Current()->GetTrans()->Position() + Vec3{0, 4, 2}));
    EXPECT_EQ(drops->maxParticles, 500);
    EXPECT_TRUE(drops->emitting);
    EXPECT_EQ(Sounds(), 1);
    // At 3 s, fade-in plus stay, the drops stop; at 4 s the fade-out is done and the object goes.
    Step(0.5f);
    EXPECT_FALSE(drops->emitting);
    Step(0.5f, 2);
    EXPECT_TRUE(objects.empty());

    scene->CrossFadeWeather(2);
    // With all its times 0 this weather has no end of its own: it still rains after 10 s, until
    // the scene closes.
    Step(0.5f, 20);
    EXPECT_TRUE(drops->emitting && drops->GetNode()->ActiveInHierarchy());
    scene->Close();
    Step(0.1f, 2);
    EXPECT_TRUE(objects.empty());
    EXPECT_EQ(Sounds(), 0);
}
