/*
 * Puts scene components on nodes as a map would and checks what they do to the camera, to
 * animations, sounds and marked objects, and how paths and point groups are laid out. Place builds
 * a component on a sleeping node and wakes it; an event text such as Trigger(8) or
 * SceneObject(2,Active) then sets it off, Step lets time pass, and the effect is read from the
 * camera, the sound managers or the component itself. Fire does the whole round for triggers.
 * Scripts reach marked objects by the ID under which the checkpoint manager has them registered.
 */
#include "api/player/PlayerFacades.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "media/sound/MediaManager.h"
#include "media/sound/MusicController.h"
#include "media/sound/SoundConfig.h"
#include "media/sound/SoundPlayer.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "script/binding/State.h"
#include "support/game/LevelFight.h"
#include "support/game/TestMedia.h"
#include "support/game/TestScene.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/level/CheckpointManager.h"
#include "world/level/LevelTriggers.h"
#include "world/level/MarkSceneObject.h"
#include "world/scene/PathPoints.h"
#include "world/scene/PointFinderManager.h"
#include "world/scene/ScenePointConfig.h"
#include "world/scene/SceneSounds.h"
#include "world/scene/SceneTriggers.h"
#include "world/scene/SkyCamera.h"
#include "world/scene/TriggerManager.h"

using base::Vec3;
using engine::Node;
using Engine::Camera::CAMERA_MOD;
using Engine::Camera::CAMERA_STATE;
using Engine::Camera::GameCamera;

namespace {

/// What designers place in a map beside its level script.
class SceneComponentsTest : public testing::Test, protected LevelFight {
protected:
    static constexpr int Bird = 17, River = 18; // sounds of 1 s, the second without end

    SceneComponentsTest() {
        AddTestSound(assets, Bird);
        AddTestSound(assets, River, 1, R"("loop": true)");
    }

    /// It is set up before its hooks run.
    template<class T, class SetUp>
    static T& Place(Vec3 position, SetUp setUp) {
        Node* node = Node::Create("placed");
        // This has to come before Add: on an active node the component could start with its
        // default fields, before setUp has filled them.
        node->SetActive(false);
        node->SetPosition(position);
        T& component = *node->Add<T>();
        setUp(component);
        node->SetActive(true);
        return component;
    }
    /// Fires one that does this, by its event.
    template<class T, class SetUp>
    void Fire(SetUp setUp) {
        T& trigger = Place<T>({}, [&](T& made) {
            made.checkType = TriggerCheckType::ScriptTrigger;
            made.TriggerId = 8;
            setUp(made);
        });
        // The event is followed by a step, so some time has already passed when Fire returns; the
        // delays in the tests below are longer than that step.
        Man::Event().Send("Trigger(8)");
        Step();
        // The node stays in the scene after Fire. If it kept the number 8, the next Fire would set
        // off this trigger a second time.
        trigger.TriggerId = -1;
    }
    static GameCamera& Camera() { return *CamerasManager::Current(); }
};

} // namespace

TEST_F(SceneComponentsTest, TriggersTurnTheCameraAtOnceWhileTheMapIsNew) {
    using enum CameraTriggerType;
    Camera().SetTarget(&Caster());
    Camera().SetCameraMod(CAMERA_MOD::AUTO, true);
    const auto turn = [&](Vec3 distance, Vec3 angle) {
        Fire<CameraTrigger>([&](CameraTrigger& trigger) {
            trigger.trigType = 距离和角度;
            trigger.CameraDisVect = distance;
            trigger.CameraRot = angle;
            trigger.isFarClip = true;
            trigger.farClipPlane = 400;
        });
    };
    // This starts the time in which the map counts as new. The first turn comes right after it and
    // has to be complete when Fire returns.
    TriggerManager::Instance().DoMapLoaded();
    turn({0, 1, -9}, {30, 60, 0});
    EXPECT_TRUE(IsNear(Camera().GetLookDis(), {0, 1, -9}, 0.01f));
    EXPECT_TRUE(IsNear(Camera().GetRigAngle(), {30, 60, 0}, 0.1f));
    EXPECT_EQ(Camera().GetFar(), 400);

    // After 3.2 seconds the map is no longer new, so the next turn is gradual: on its way from 60
    // to 90 degrees the camera is between 61 and 89 after another 0.4 seconds, and it has arrived
    // one second later.
    Step(3.2f);
    turn({0, 1, -5}, {30, 90, 0});
    Step(0.4f);
    EXPECT_GT(Camera().GetRigAngle().y, 61);
    EXPECT_LT(Camera().GetRigAngle().y, 89);
    Step(1);
    EXPECT_TRUE(IsNear(Camera().GetLookDis(), {0, 1, -5}, 0.01f));
    EXPECT_TRUE(IsNear(Camera().GetRigAngle(), {30, 90, 0}, 0.1f));
}

TEST_F(SceneComponentsTest, TriggersChooseWhatTheCameraLooksAt) {
    using enum CameraTriggerType;
    Mark(1, {0, 0, 20});
    Camera().SetTarget(&Caster());
    Camera().SetCameraMod(CAMERA_MOD::AUTO, true);
    const auto choose = [&](CameraTriggerType type, int object = 0) {
        Fire<CameraTrigger>([&](CameraTrigger& trigger) {
            trigger.trigType = type;
            trigger.sceneObjId = object;
        });
    };
    // No object is marked 77, so the camera must go on following the player instead of turning to
    // nothing. The next call names the object that does exist.
    choose(朝向目标, 77);
    EXPECT_TRUE(Camera().IsInState(CAMERA_STATE::FOLLOW_ONE)) << "nothing to look at";
    choose(朝向目标, 1);
    EXPECT_TRUE(Camera().IsInState(CAMERA_STATE::LOOK_TARGET));
    choose(恢复所有);
    EXPECT_TRUE(Camera().IsInState(CAMERA_STATE::FOLLOW_ONE));
    choose(自由视角);
    EXPECT_EQ(Camera().GetCameraMod(), CAMERA_MOD::FREE);
    choose(恢复跟随);
    EXPECT_TRUE(Camera().IsInState(CAMERA_STATE::FOLLOW_ONE));
}

TEST_F(SceneComponentsTest, ATriggerAnimatesRolesAndObjects) {
    auto* clip = engine::NewAsset<engine::AnimationClip>();
    clip->SetName("wave");
    auto& flag = *Node::Create("flag")->Add<engine::Animation>();
    flag.clips = {clip};
    auto& marked = *flag.GetNode()->Add<MarkSceneObject>();
    marked.ID = 1;
    Man::Checkpoint()->RegisterObject(marked);
    Role& guard = AddMonster({0, 0, 5});
    Step(1);
    // The guard's ID goes into each entry, also into the first one, which names a scene object as
    // well; there the object's own clip is checked.
    const auto play = [&](AniData data) {
        data.roleId = guard.StaticID();
        Fire<AnimationTrigger>([&](AnimationTrigger& trigger) { trigger.aniList = {data}; });
    };
    // Playing backwards shows as a speed of -1 on the state of the clip.
    play({.aniName = "wave", .sceneObjId = 1, .isBackPlay = true});
    EXPECT_EQ(flag.State("wave")->speed, -1);
    // The delay outlasts the step inside Fire, so the blow is not playing yet; 0.6 seconds more
    // take it past the half second.
    play({.aniName = "attack", .delayTime = 0.5f});
    EXPECT_FALSE(guard.Animation().IsPlaying("attack"));
    Step(0.6f);
    EXPECT_TRUE(guard.Animation().IsPlaying("attack"));
    // With autoIdle the guard goes through a behaviour state of its own, and within 1.5 seconds he
    // must be back in Idle without another order.
    play({.aniName = "attack", .autoIdle = true});
    EXPECT_TRUE(guard.Behavior().IsState<PlayAnimation>());
    Step(1.5f);
    EXPECT_TRUE(guard.Behavior().IsState<Idle>());
}

TEST_F(SceneComponentsTest, ScriptsShowPlayAndColourMarkedObjects) {
    auto* clip = engine::NewAsset<engine::AnimationClip>();
    clip->SetName("open");
    Node& gate = *Node::Create("gate");
    auto& animation = *gate.Add<engine::Animation>();
    animation.clips = {clip};
    // The renderer sits on a child of the marked node, so a colour set by the ID 30 has to reach
    // the nodes below it.
    auto& door = *Node::Create("door", &gate)->Add<engine::MeshRenderer>();
    door.SetSharedMaterial(engine::NewAsset<engine::Material>());
    auto& marked = *gate.Add<MarkSceneObject>();
    marked.ID = 30;
    Man::Checkpoint()->RegisterObject(marked);
    // The gate is hidden before the script runs, so that its being active afterwards is the work
    // of ActiveSceneObj.
    gate.SetActive(false);

    script::State scripts;
    LuaInterfaces::Facade::BindPVPInterface(scripts);
    // The number 30 is the gate's, while 31 belongs to no object made here. The gate is shown
    // before its clip is played.
    scripts.RunText(R"(
        local PVP = LuaInterfaces.PVPInterface
        PVP.ActiveSceneObj(30, true)
        PVP.PlaySceneObj(30, 'open')
        PVP.SetShaderColor(30, Color.New(1, 0, 0.5, 1))
        PVP.ActiveSceneObj(31, true))");
    EXPECT_TRUE(gate.ActiveSelf());
    EXPECT_TRUE(animation.IsPlaying());
    EXPECT_EQ(door.SharedMaterial()->GetColor("_Color"), base::Color(1, 0, 0.5f, 1));
}

TEST_F(SceneComponentsTest, TriggersChangeTheMusicAndSoundWhereTheCameraLooks) {
    assets.Asset<engine::AudioClip>(21)->length = 10;
    AddToTable<MusicPlayConfig>(R"({"data": {"12": {"ID": 12, "loopMusicRes": 21, "loopVolume": 1}}})");
    // The sound type is left at its default, and it is the background music that changes. It stays
    // 0 through the step inside Fire and is 12 once the half second is over.
    Fire<SoundTrigger>([](SoundTrigger& trigger) {
        trigger.SoundId = 12;
        trigger.DelayTime = 0.5f;
    });
    EXPECT_EQ(MusicController::Instance().CurrentBG(), 0);
    Step(0.6f);
    EXPECT_EQ(MusicController::Instance().CurrentBG(), 12);

    // The music started above may count as a live sound too, so the effect is measured as a
    // difference of one.
    const int before = Man::Media()->LiveCount();
    Fire<SoundTrigger>([](SoundTrigger& trigger) {
        trigger.SoundId = Bird;
        trigger.soundType = SOUND_TYPE::FX;
    });
    Step(0.1f);
    EXPECT_EQ(Man::Media()->LiveCount(), before + 1);
}

TEST_F(SceneComponentsTest, SoundsOfAPlaceGoOnOrComeAgainAfterAPause) {
    const auto sounding = [] { return Man::Media()->LiveCount(); };
    auto& river = Place<SceneLoopSound>({}, [](SceneLoopSound& sound) {
        sound.ID = 1;
        sound.soundID = River;
        sound.StartActive = true;
    });
    // The sound is 1 second long, so finding exactly one after three seconds shows that it goes on
    // and doesn't pile up.
    Step(3);
    EXPECT_EQ(sounding(), 1);
    // The loop has no end of its own; it must go together with the node that carries it.
    engine::DestroyNow(river.GetNode());
    Step(0.1f);
    EXPECT_EQ(sounding(), 0);

    auto& bird = Place<SceneSound>({0, 0, 4}, [](SceneSound& sound) {
        sound.ID = 2;
        sound.soundID = Bird;
        sound.startDelay = 0.3f;
        // Equal ends make the pause exactly one second, without which the course below could not
        // be foretold.
        sound.idleRange = {1, 1};
    });
    // It asks the sources of the whole scene. That is enough because the river is gone by now, so
    // whatever plays is the bird.
    const auto isHeard = [&] {
        int heard = 0;
        for (const auto* source : Node::FindAll<engine::AudioSource>()) heard += source->IsPlaying();
        return heard > 0;
    };
    Step(1);
    EXPECT_FALSE(isHeard()) << "nobody has asked for it";
    Man::Event().Send("SceneObject(2,Active)");
    std::string course; // in steps of half a second
    for (int half = 0; half < 10; ++half) {
        Step(0.5f);
        course += isHeard() ? '!' : '.';
    }
    // The bird starts after 0.3 seconds, sings for 1 and rests for 1, so it is heard from 0.3 to
    // 1.3, from 2.3 to 3.3 and from 4.3 to 5.3. The looks at 0.5 and 1.0 find it, those at 1.5 and
    // 2.0 don't, and so on up to 5.0.
    EXPECT_EQ(course, "!!..!!..!!");
    // This comes at 5.0 seconds, in the middle of the third song.
    bird.Reset();
    Step(3);
    EXPECT_EQ(sounding(), 0);
}

TEST_F(SceneComponentsTest, LevelEventsSwitchObjectsOnAndOff) {
    const auto& stream = Place<SceneSound>({}, [](SceneSound& sound) { sound.ID = 12; });
    // The order matters: TRUE and 1 each follow a false value and so have to change the flag,
    // whatever the case of the letters. The word yes follows False and must not be taken for true.
    for (const auto& [word, canUse] :
         {std::pair{"0", false}, {"TRUE", true}, {"False", false}, {"yes", false}, {"1", true}}) {
        Man::Event().Send(base::Format("SceneObject(12,SetCanUse,{0})", word));
        Step(0.1f);
        EXPECT_EQ(stream.CanUse, canUse) << word;
    }
}

TEST_F(SceneComponentsTest, AMapWithoutASkyCameraGetsOne) {
    // The camera hangs below the node that gets the component, and the component must take this
    // one instead of making another.
    auto& own = *Node::Create("Camera", Node::Create("sky"))->Add<engine::Camera>();
    EXPECT_EQ(own.GetNode()->Parent()->Add<SkyCamera>()->skyCamera, &own);
    const auto& made = Place<SkyCamera>({}, [](SkyCamera&) {});
    // Stops the test here if no camera was made, since the next lines follow the pointer.
    ASSERT_TRUE(made.skyCamera);
    EXPECT_EQ(made.skyCamera->cullingMask, engine::LayerMask({engine::Layer::SkyCamera}));
    EXPECT_EQ(made.skyCamera->GetNode()->Parent(), made.GetNode());
}

TEST_F(SceneComponentsTest, AVolumeSendsItsEventsOnceUntilItIsReset) {
    auto& volume = Place<SceneSimpleOnceTrigger>({5, 1, 0}, [](SceneSimpleOnceTrigger& trigger) {
        trigger.ID = 3;
        trigger.checkTag = {"MAIN"}; // a part of the player's tag
        trigger.TriggerMessage = {Signal};
        trigger.GetNode()->SetLayer(static_cast<int>(engine::Layer::Trigger));
        trigger.GetNode()->Add<engine::BoxCollider>()->SetTrigger(true);
    });
    // He is put outside and a step is made before he goes in, because a second entry can't be
    // noticed while he still stands in the volume. The answer covers the signals since the last
    // time it was asked.
    const auto enter = [&] {
        Caster().SetPosition({});
        Step(0.1f);
        Caster().SetPosition({5, 0, 0});
        Step(0.1f);
        return Signalled();
    };
    EXPECT_TRUE(enter());
    EXPECT_FALSE(enter());
    volume.Reset();
    EXPECT_TRUE(enter());
}

TEST_F(SceneComponentsTest, DesignersLayPathsAndPoints) {
    // The three points added first lie one apart, at x = 0, 1 and 2. Inserting at -1 puts one
    // before them at x = -1. Inserting at 2 then comes between 0 and 1, halfway at 0.5, so the
    // order is -1, 0, 0.5, 1, 2.
    auto& path = Place<PathPoints>({0, 3, 0}, [](PathPoints& made) { made.isMainPath = true; });
    for (int point = 0; point < 3; ++point) path.AddNewTrans();
    path.InsertTrans(-1);
    path.InsertTrans(2);
    const std::vector<Vec3> places = path.GetPathPoints();
    ASSERT_EQ(places.size(), 5u);
    for (const auto& [index, x] : {std::pair{0, -1.0f}, {1, 0.0f}, {2, 0.5f}, {3, 1.0f}, {4, 2.0f}}) {
        // The path lies at a height of 3, yet its points are expected just above 0, on the ground.
        EXPECT_TRUE(IsNear(places[static_cast<std::size_t>(index)], {x, 0.05f, 0}, 0.01f)) << index;
        // Inserting shifts the later points, so the names of the children have to be numbered anew
        // to match their order.
        EXPECT_EQ(path.GetNode()->Child(index)->Name(), std::to_string(index));
    }
    EXPECT_EQ(PathPoints::MainPath(), &path);

    // Two legs of 10 each. A length of 15 uses up the first and goes 5 along the second, to (10,
    // 0, 5); 25 is longer than the whole way and stays at its last corner.
    const Vec3 corner[] = {{0, 0, 0}, {10, 0, 0}, {10, 0, 10}};
    for (const auto& [length, place] : {std::pair{0.0f, corner[0]}, {15.0f, Vec3(10, 0, 5)}, {25.0f, corner[2]}})
        EXPECT_EQ(PointFinderManager::GetPointAtLength(corner, length), place);
    // One point makes no leg to walk along, and the answer is the zero vector, not that point.
    EXPECT_EQ(PointFinderManager::GetPointAtLength({corner + 1, 1}, 3), Vec3());

    auto& group = Place<ScenePointInspector>({0, 3, 20}, [](ScenePointInspector&) {});
    // A group that has no points yet gives no config.
    EXPECT_FALSE(group.ToConfig());
    group.Points.ZoneSize = {4, 0, 4};
    group.Count = 3;
    // The points are scattered first and set on the ground afterwards. A zone of 4 by 4 around the
    // node means at most 2 to each side of x = 0 and z = 20, and a height below 1 shows that they
    // came down from 3.
    group.RandPos();
    group.AutoSetMap();
    group.Points.ID = 7;
    const ScenePoints stored = base::Deref(group.ToConfig());
    ASSERT_EQ(stored.Points.size(), 3u);
    // Reading the stored points back must put the children where the config says.
    group.FromConfig(stored);
    for (int i = 0; i < 3; ++i) {
        const Vec3 place = group.GetNode()->Child(i)->Position();
        EXPECT_TRUE(std::abs(place.x) <= 2 && std::abs(place.z - 20) <= 2 && place.y < 1) << place.y;
        EXPECT_TRUE(IsNear(place, Vec3(stored.Points[static_cast<std::size_t>(i)].Position)));
    }
}
