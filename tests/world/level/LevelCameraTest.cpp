/*
 * Lets stories, doors, triggers, finishers and films claim the one game camera and checks who gets
 * it and what it returns to. The fixture registers the film, fills the tables of the story and the
 * finisher and points the camera at the player; its helpers start one claimant each. A test
 * measures the distance of the camera from a known place while frames pass, waits with WaitForAll
 * until nobody claims it, and compares the view with that of before. The last test mixes the
 * claimants at random and expects the same final view after each chain.
 */
#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "render/camera/CameraStates.h"
#include "render/camera/CamerasManager.h"
#include "render/paths/GoPathConfig.h"
#include "support/base/Seed.h"
#include "support/game/LevelFight.h"
#include "support/game/TestScene.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueConfig.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/level/ActiveLine.h"
#include "world/level/LevelTriggers.h"
#include "world/qte/QTEBase.h"
#include "world/qte/RoleQTE.h"
#include "world/scene/TriggerManager.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

#include <random>

using base::Vec3;
using engine::Node;
using Engine::Camera::CAMERA_MOD;
using Engine::Camera::CAMERA_STATE;
using Engine::Camera::GameCamera;
using enum CameraTriggerType;

namespace {

// The places lie 30 apart and the player starts at the origin, so a camera within 25 of Shot can
// be neither on the set nor close behind him.
constexpr Vec3 Shot{40, 0, 0}, Set{70, 0, 0};

GameCamera& Camera() { return *CamerasManager::Current(); }
float DistanceFrom(Vec3 place) { return Distance(Camera().CameraTrans()->Position(), place); }

/// A quick-time event that shows its set for a second.
class Film : public QTEBaseT<QTEConfigItem> {
    void Play() override {
        QTEBase::Play();
        rig_ = Node::Create("film");
        Node::Create("Camera001", rig_.Get());
        Camera().StartAnimation(*rig_, Set, {});
        // The last test expects 55 after everything is over, so a field of view that the film left
        // behind would be noticed.
        Camera().SetFov(33);
        // The film ends itself after a second through ForceStop.
        After(1, Bind(&Film::ForceStop));
    }
    void Stop() override {
        Camera().ResetToDefautMod();
        // The camera is released before its rig goes. The exchange empties the member first, so a
        // second Stop would not hand over the same node again.
        engine::Destroy(std::exchange(rig_, nullptr));
        QTEBase::Stop();
    }
    bool Finished() const override { return IsStopped(); }

    base::Ref<Node> rig_;
};

/// Triggers, doors, stories, finishers and films that want the camera at the same time.
class LevelCameraTest : public testing::Test, protected LevelFight {
protected:
    LevelCameraTest() {
        RegisterQTE<Film>("Test.Film", "");
        // Row 1 names the class under which the film has just been registered; StartFilm plays it
        // by this ID.
        AddToTable<QTEConfig>(R"({"data": {"1": {"ID": 1, "scriptType": "Test.Film"}}})");
        // The steps follow each other by nextStoryID: 501 holds the camera at x 40 for 4 s, 502
        // lets it go within 0.5 s, and 503 ends the story.
        AddToTable<StoryConfig>(R"json({"StoryIdList": [
            {"id": 500, "storyType": 1, "storyTime": 0, "nextStoryID": 501, "isJump": true},
            {"id": 501, "storyType": 3, "storyTime": 4, "nextStoryID": 502, "cameraType": 1, "vPos": {"_x": 40},
             "vRot": {"_x": 10, "_y": 180, "_z": 5}},
            {"id": 502, "storyType": 3, "storyTime": 0.5, "nextStoryID": 503, "cameraType": 0, "int_0": 7},
            {"id": 503, "storyType": 12}]})json");
        AddToTable<ChuJueConfig>(R"({"data": {"1": {"id": 1, "scriptType": "ChuJueWaitNormal", "lowBloodRate": 0.3,
            "triggerRate": 1, "clipName": "xuanyun", "playerChuJueBev": {"0": 5}, "stayTime": 9}}})");
        AddScript<BehaviourConfig>(5, "ChuJueBevExplodeTarget",
                                   R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack", "explodeTime": 0.5)");
        // This is the object that Fire gives its triggers as sceneObjId.
        Mark(1, {0, 0, 20});
        Camera().SetTarget(&Caster());
        Camera().ForgetView();
        Camera().SetCameraMod(CAMERA_MOD::AUTO, true);
        TriggerManager::Instance().DoMapLoaded();
        // The camera needs time to settle, since tests compare later views with the one they find
        // at their start.
        Step(3.5f);
    }
    // The trigger runs as soon as its node starts, so the node stays inactive until the fields are
    // filled.
    static void Fire(CameraTriggerType type, Vec3 distance = {}, Vec3 angle = {}) {
        Node* node = Node::Create("trigger");
        node->SetActive(false);
        auto& trigger = *node->Add<CameraTrigger>();
        trigger.checkType = TriggerCheckType::RunInStart;
        trigger.trigType = type;
        trigger.CameraDisVect = distance;
        trigger.CameraRot = angle;
        trigger.sceneObjId = 1;
        node->SetActive(true);
    }
    /// The camera flies for 2 s, and all is over after 3 s.
    void OpenDoor() {
        CheckpointActiveLineConfigItem steps;
        steps.actives.resize(2);
        steps.actives[0].camera = Way;
        steps.actives[1].delay = 1.5f;
        // The line goes on working after this call, so it is stored before it is activated.
        doors_.emplace_back(std::make_unique<CheckpointActiveLineConfigItemFunc>(steps))->Active();
    }
    void StartFinisher() {
        Role& monster = AddMonster(Caster().Position() + Vec3(0, 0, 4), R"("ChuJueID": 1)");
        // The deadly blow and the short wait bring the monster into the state in which it waits
        // for its finisher.
        Strike(nullptr, monster, HP);
        Step(0.1f);
        Caster().AI().StartChuJue(&monster);
    }
    void StartFilm() {
        Role& monster = AddMonster(Caster().Position() + Vec3(0, 0, 3));
        Step(0.1f);
        Caster().QTE()->PlayQte(1, &monster);
    }
    static bool IsFilming() { return Camera().States().AnimationState().IsShown(); }
    // Waits for the story, the film and the finisher, and then 3 s more for the camera to travel
    // back. The assertion leaves only this helper, so after a timeout the calling test goes on. A
    // frozen camera is not waited for.
    void WaitForAll() {
        const auto isOver = [&] {
            return !Man::Story()->IsRuning() && !Caster().QTE()->IsQting() && !Caster().Behavior().IsState<ChuJue>();
        };
        ASSERT_TRUE(StepUntil(isOver, 20));
        Step(3);
    }

private:
    // Pointers keep the lines at their addresses when a further door makes the vector grow.
    std::vector<std::unique_ptr<CheckpointActiveLineConfigItemFunc>> doors_;
};

} // namespace

TEST_F(LevelCameraTest, AStoryShowsItsShotAndGivesBackTheViewOfBefore) {
    for (const CAMERA_MOD mode : {CAMERA_MOD::AUTO, CAMERA_MOD::FREE, CAMERA_MOD::NONE}) {
        Camera().SetCameraMod(mode, true);
        // Without a mode nothing follows the player, so the camera is told to idle and the view of
        // before is one of rest.
        if (mode == CAMERA_MOD::NONE) Camera().StartIdle();
        Step(2);
        const Vec3 before = Camera().CameraTrans()->Position(), angle = Camera().GetCameraAngle();
        for (const bool opensDoor : {false, true}) {
            // The door's flight takes 2 s and the story cuts in after 0.5 s, so the flight is
            // still under way when the shot is shown.
            if (opensDoor) OpenDoor();
            Step(0.5f);
            Man::Story()->StartStory(500);
            Step(0.1f);
            Camera().ResetToDefautMod(); // as a boss whose corpse goes
            // 38 steps of 0.1 s and the one before make 3.9 s, just within the 4 s that the shot
            // lasts.
            for (int time = 0; time < 38; ++time, Step(0.1f))
                ASSERT_LT(DistanceFrom(Shot), 25) << static_cast<int>(mode) << opensDoor;
            WaitForAll();
            EXPECT_LT(DistanceFrom(before), 0.1f) << static_cast<int>(mode) << opensDoor;
            EXPECT_TRUE(IsNear(Camera().GetCameraAngle(), angle, 0.1f)) << Camera().GetCameraAngle().ToString();
        }
    }
}

TEST_F(LevelCameraTest, AStoryFliesOnFromItsShot) {
    AddToTable<StoryConfig>(R"json({"StoryIdList": [
        {"id": 510, "storyType": 1, "storyTime": 0, "nextStoryID": 511},
        {"id": 511, "storyType": 3, "storyTime": 0.5, "nextStoryID": 512, "cameraType": 1, "vPos": {"_x": 40}},
        {"id": 512, "storyType": 3, "storyTime": 0.5, "nextStoryID": 513, "cameraType": 3},
        {"id": 513, "storyType": 2, "storyTime": 0.5, "nextStoryID": 514},
        {"id": 514, "storyType": 3, "storyTime": 3, "nextStoryID": 515, "cameraType": 0, "int_0": 7,
         "bool_value": false},
        {"id": 515, "storyType": 12}]})json");
    const Vec3 before = Camera().CameraTrans()->Position();
    Man::Story()->StartStory(510);
    // Steps 511 to 513 last 0.5 s each, 1.5 s together, so at 1.4 s the pause is still on.
    Step(1.4f);
    EXPECT_LT(DistanceFrom(Shot), 25) << "the shake and the pause leave it on";
    // Now 2.4 s have passed, 0.9 s of them in step 514, which flies on.
    Step(1);
    EXPECT_LT(DistanceFrom({5, 0, 0}), 5) << "on its way";
    WaitForAll();
    EXPECT_LT(DistanceFrom(before), 0.1f);
}

TEST_F(LevelCameraTest, AFlightThatWasCutShortLeavesItsMessagesToNoOther) {
    // The second node of the path carries the signal, so it is told at the end of the 2 s and not
    // at the start.
    AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 8, "paths": [{"class": "GoTweenConfigItem", "duration": 2,
        "Positions": [[0, 0, 0], [10, 0, 0]], "messages": [[], [")" +
                             std::string(Signal) + R"("]]}]}]})");
    // The first flight is left to reach its end, which proves that the signal works before its
    // absence is tested.
    Camera().StartMoveAnimatorSmooth(8, {}, {}, false);
    Step(3);
    EXPECT_TRUE(Signalled());
    auto flight = Camera().StartMoveAnimatorSmooth(8, {}, {}, false);
    Step(0.5f);
    for (int later = 0; later < 4; ++later) { // they come to lie where it lay
        // Each round cuts the flight of the round before and starts one on another path, which
        // must not tell the signal of path 8.
        std::exchange(flight, nullptr)->Destroy();
        Step(0.1f);
        flight = Camera().StartMoveAnimator(Way, {}, {});
        Step(2.5f);
        EXPECT_FALSE(Signalled());
    }
}

TEST_F(LevelCameraTest, AFlightTellsOfItsLastNodeThoughItsStepEndsOrAnotherFollows) {
    AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 8, "paths": [{"class": "GoTweenConfigItem", "duration": 2,
        "Positions": [[0, 0, 0], [10, 0, 0]], "messages": [[], [")" +
                             std::string(Signal) + R"("]]}]}]})");
    // The line is a local object, so the 8 s have to pass in here. Signalled has to forget what it
    // has told, for the last case expects false after two true ones.
    const auto isTold = [&](std::initializer_list<std::pair<int, float>> flights) { // paths, each after a delay
        CheckpointActiveLineConfigItem steps;
        for (const auto& [path, delay] : flights) {
            steps.actives.emplace_back().camera = path;
            steps.actives.back().delay = delay;
        }
        CheckpointActiveLineConfigItemFunc line(steps);
        line.Active();
        Step(8);
        return Signalled();
    };
    EXPECT_TRUE(isTold({{8, 0}}));
    // The second flight starts after 2 s, exactly when the first one ends; in the case below it
    // starts halfway.
    EXPECT_TRUE(isTold({{8, 0}, {Way, 2}}));
    EXPECT_FALSE(isTold({{8, 0}, {Way, 1}})) << "it was cut short";
}

TEST(LevelFlightTest, TheFirstOfAllHasTwoFramesLeftWhenTheNextOneFollows) {
    // It does without the fixture above and its 3.5 s of settling, so that the flight falls into
    // the first frames of the level.
    LevelFight level;
    AddToTable<GoPathConfig>(R"({"dataList": [{"ID": 8, "paths": [{"class": "GoTweenConfigItem", "duration": 2,
        "Positions": [[0, 0, 0], [10, 0, 0]], "messages": [[], [")" +
                             std::string(LevelFight::Signal) + R"("]]}]}]})");
    CheckpointActiveLineConfigItem steps;
    steps.actives.resize(2);
    steps.actives[0].camera = 8;
    steps.actives[1].camera = LevelFight::Way;
    steps.actives[1].delay = 2;
    CheckpointActiveLineConfigItemFunc line(steps);
    line.Active();
    level.Step(2.5f);
    EXPECT_TRUE(LevelFight::Signalled());
}

TEST_F(LevelCameraTest, ATriggerWaitsForTheEndOfAFilm) {
    StartFilm();
    Fire(朝向目标);
    // Halfway through the film of 1 s the trigger has fired but must not have moved the camera.
    Step(0.5f);
    EXPECT_LT(DistanceFrom(Set), 0.1f);
    WaitForAll();
    EXPECT_TRUE(Camera().IsInState(CAMERA_STATE::LOOK_TARGET));
}

TEST_F(LevelCameraTest, OfTriggersThatWaitForAFilmTheLastOneCounts) {
    // The gap varies by hundredths of a second, so that the outcome cannot depend on the frame in
    // which the second trigger falls.
    for (const float gap : {0.02f, 0.04f, 0.06f, 0.08f}) {
        StartFilm();
        Fire(朝向目标);
        Step(gap);
        Fire(恢复跟随);
        WaitForAll();
        EXPECT_FALSE(Camera().IsInState(CAMERA_STATE::LOOK_TARGET)) << gap;
    }
}

TEST_F(LevelCameraTest, AFinisherGivesBackTheDistanceUnlessTheLevelHasAskedForAnother) {
    Camera().SetLookDis({0, 3, -9}, 0);
    for (const Vec3 asked : {Vec3(0, 3, -9), Vec3(0, 2, -15)}) {
        StartFinisher();
        Step(0.3f);
        // The finisher uses a distance of its own, which differs from both that are expected after
        // it.
        EXPECT_EQ(Camera().GetLookDis(), Vec3(0, 1, -9));
        // The first round asks for nothing and gets back what was set before. The second asks for
        // -15 in the middle of the finisher, and that has to win.
        if (asked.z != -9) Fire(距离, asked);
        WaitForAll();
        EXPECT_EQ(Camera().GetLookDis(), asked);
    }
}

/// Others each time with --gtest_filter=LevelCamera* --gtest_shuffle --gtest_repeat=100.
TEST_F(LevelCameraTest, WhateverCutsIntoWhatItShowsWhatIsOnAndThenThePlayer) {
    struct Act {
        const char* name;
        std::function<void()> run;
    };
    // The same seed gives the same chains, and a failed check tells the acts with their times, so
    // a failure can be repeated.
    std::minstd_rand chance(static_cast<unsigned>(5 + Seed()));
    const auto draw = [&](int range) { return static_cast<int>(chance() % static_cast<unsigned>(range)); };
    const auto angle = [&] { return Vec3(20, static_cast<float>(draw(360)), 0); };
    const Act acts[] = {
        {"angle", [&] { Fire(角度, {}, angle()); }},
        {"distance",
         [&] {
             // The draw gives 0 to 9, so the camera goes 6 to 15 behind.
             Fire(距离和角度, {0, 1, -6.0f - static_cast<float>(draw(10))}, angle());
         }},
        {"target", [] { Fire(朝向目标); }},
        {"free view", [] { Fire(自由视角); }},
        {"follow", [] { Fire(恢复跟随); }},
        {"story", [] { Man::Story()->StartStory(500); }},
        {"skip", [] { Man::Story()->JumpStory(); }},
        {"door", [&] { OpenDoor(); }},
        {"finisher", [&] { Man::Story()->IsRuning() || Caster().QTE()->IsQting() ? void() : StartFinisher(); }},
        {"film", [&] { Man::Story()->IsRuning() ? void() : StartFilm(); }},
        {"freeze",
         [] {
             Camera().IsTaken() ? void() : Camera().FrozenCamera({5, 5, 5}, {});
         }},
        {"recover", [] { Camera().StartRecover(); }}};
    const float far = Camera().GetFar();
    for (int chain = 0; chain < 100; ++chain) {
        std::string told = std::to_string(chain);
        // A chain has 2 to 7 acts, with up to 99 frames after each, so most acts cut into one that
        // is still going.
        for (int link = 2 + draw(6); link > 0; --link) {
            const Act& act = acts[draw(std::size(acts))];
            told += base::Format(", {0:0.0} {1}", engine::Time::Now(), act.name);
            act.run();
            for (int frame = draw(100); frame > 0; --frame) {
                Step();
                // The film is asked first because it goes before a story: both can be on, and then
                // the set has to be seen.
                if (IsFilming())
                    ASSERT_LT(DistanceFrom(Set), 0.1f) << told;
                else if (Camera().IsTaken())
                    ASSERT_LT(DistanceFrom(Shot), 25) << told;
            }
        }
        // This also ends a freeze, which would not end by itself and for which WaitForAll does not
        // look.
        Camera().StartRecover();
        WaitForAll();
        Fire(恢复跟随);
        Fire(距离和角度, {0, 1, -9}, {30, 45, 0});
        Step(3);
        const Vec3 seen = Camera().CameraTrans()->Position() - Caster().Position();
        // {0, 1, -9} tilted by 30 degrees gives a height of 0.87 + 4.5 = 5.37 and a depth of 0.5 -
        // 7.79 = -7.29. Turned by 45 degrees, the depth becomes -5.16 on both x and z.
        ASSERT_TRUE(IsNear(seen, {-5.16f, 5.37f, -5.16f}, 0.1f)) << told;
        ASSERT_TRUE(IsNear(Camera().GetCameraAngle(), {30, 45, 0}, 0.1f)) << told;
        ASSERT_EQ(Camera().GetFov(), 55) << told;
        ASSERT_EQ(Camera().GetFar(), far) << told;
        // The monsters of this chain must not disturb the next. The loop runs over a copy, as
        // deaths may change the list of the manager.
        for (const auto& role : RoleManager::RoleList(Man::Roles()->Roles()))
            if (role && !role->IsMainPlayer() && !role->IsDead()) role->Die();
        Caster().SetPosition({});
    }
}
