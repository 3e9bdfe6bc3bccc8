#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "engine/core/Node.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "support/game/LevelFight.h"
#include "support/game/TestScene.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/battle/ChuJueConfig.h"
#include "world/battle/ChuJueStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/level/ActiveLine.h"
#include "world/story/StoryInfo.h"
#include "world/story/StoryManager.h"

using base::Vec3;
using Engine::Camera::CAMERA_MOD;
using Engine::Camera::GameCamera;

namespace {

constexpr Vec3 Shot{40, 0, 0};

/// Doors, stories, finishers and films that want the camera at the same time.
class LevelCameraTest : public testing::Test, protected LevelFight {
protected:
    LevelCameraTest() {
        AddToTable<StoryConfig>(R"json({"StoryIdList": [
            {"id": 500, "storyType": 1, "storyTime": 0, "nextStoryID": 501, "isJump": true},
            {"id": 501, "storyType": 3, "storyTime": 4, "nextStoryID": 502, "cameraType": 1, "vPos": {"_x": 40},
             "vRot": {"_x": 10, "_y": 180, "_z": 5}},
            {"id": 502, "storyType": 12}]})json");
        Camera().SetTarget(&Caster());
        Camera().ForgetView();
        Camera().SetCameraMod(CAMERA_MOD::AUTO, true);
        Step(0.1f);
    }
    static GameCamera& Camera() { return *CamerasManager::Current(); }
    static float DistanceFrom(Vec3 place) { return Distance(Camera().CameraTrans()->Position(), place); }
    /// The camera flies for 2 s, and all is over after 3 s.
    void OpenDoor() {
        CheckpointActiveLineConfigItem steps;
        steps.actives.resize(2);
        steps.actives[0].camera = Way;
        steps.actives[1].delay = 1.5f;
        door_ = std::make_unique<CheckpointActiveLineConfigItemFunc>(steps);
        door_->Active();
        Step(0.5f);
    }

private:
    std::unique_ptr<CheckpointActiveLineConfigItemFunc> door_;
};

} // namespace

TEST_F(LevelCameraTest, AStoryShowsItsShotAndGivesBackTheViewOfBefore) {
    for (const CAMERA_MOD mode : {CAMERA_MOD::AUTO, CAMERA_MOD::FREE, CAMERA_MOD::NONE}) {
        Camera().SetCameraMod(mode, true);
        if (mode == CAMERA_MOD::NONE) Camera().StartIdle();
        Step(2);
        const Vec3 before = Camera().CameraTrans()->Position(), angle = Camera().GetCameraAngle();
        for (const bool opensDoor : {false, true}) {
            if (opensDoor) OpenDoor();
            Man::Story()->StartStory(500);
            Step(0.1f);
            Camera().ResetToDefautMod(); // as a boss whose corpse goes
            while (Man::Story()->IsRuning()) {
                Step(0.1f);
                if (Man::Story()->IsRuning()) ASSERT_LT(DistanceFrom(Shot), 25) << static_cast<int>(mode) << opensDoor;
            }
            Step(2);
            EXPECT_LT(DistanceFrom(before), 0.1f) << static_cast<int>(mode) << opensDoor;
            EXPECT_TRUE(IsNear(Camera().GetCameraAngle(), angle, 0.1f)) << Camera().GetCameraAngle().ToString();
        }
    }
}

TEST_F(LevelCameraTest, AFilmGoesOnOverTheEndOfADoorsFlight) {
    OpenDoor();
    engine::Node* rig = engine::Node::Create("film");
    engine::Node::Create("Camera001", rig);
    Camera().StartAnimation(*rig, Shot, {});
    for (int time = 0; time < 40; ++time) {
        Step(0.1f);
        ASSERT_LT(DistanceFrom(Shot), 0.1f) << time;
    }
    Camera().ResetToDefautMod();
    Step(0.5f);
    EXPECT_LT(DistanceFrom(Caster().Position()), 9);
}

TEST_F(LevelCameraTest, AFinisherGivesBackTheDistanceUnlessTheLevelHasAskedForAnother) {
    AddToTable<ChuJueConfig>(R"({"data": {"1": {"id": 1, "scriptType": "ChuJueWaitNormal", "lowBloodRate": 0.3,
        "triggerRate": 1, "clipName": "xuanyun", "playerChuJueBev": {"0": 5}, "stayTime": 9}}})");
    AddScript<BehaviourConfig>(5, "ChuJueBevExplodeTarget",
                               R"("rushSpeed": 10, "stopDis": 2, "playerAni": "attack", "explodeTime": 0.5)");
    Camera().SetLookDis({0, 3, -9}, 0);
    for (const Vec3 asked : {Vec3(0, 3, -9), Vec3(0, 2, -15)}) {
        Role& monster = AddMonster(Caster().Position() + Vec3(0, 0, 4), R"("ChuJueID": 1)");
        Strike(nullptr, monster, HP);
        Step(0.1f);
        ASSERT_TRUE(Caster().AI().StartChuJue(&monster));
        Step(0.3f);
        EXPECT_EQ(Camera().GetLookDis(), Vec3(0, 1, -9));
        if (asked.z != -9) Camera().SetLookDis(asked, 1);
        ASSERT_TRUE(StepUntil([&] { return !Caster().Behavior().IsState<ChuJue>(); }));
        EXPECT_EQ(Camera().GetLookDis(), asked);
    }
}
