#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/scene/CsScene.h"
#include "support/logic/ManualClock.h"

using namespace Engine::Characters;
using base::Vec3;

namespace {

struct Hero final : CsCharacter {
    bool IsMainPlayer() const override { return true; }
};

/// A scene with hills, its main player, and a monster.
class CsCharacterTest : public testing::Test, protected ManualClock {
protected:
    struct Hills final : Engine::Scene::CsScene {
        void GetTerrainHeight(Vec3& pos) override { pos.y = pos.x / 10; }
    };

    CsCharacterTest() {
        manager.SetScene(&scene);
        manager.CreateChar(7, 100, &hero, true, false);
        manager.CreateChar(8, 200, &monster, true, false);
    }
    void Beat(int milliseconds) {
        Advance(milliseconds);
        manager.HeartBeat(ClientLogic::TimeAPI::GetTick(), &hero);
    }

    CsCharacterManager& manager = CsCharacterManager::Instance();
    Hills scene;
    Hero hero;
    CsCharacter monster;
};

} // namespace

TEST_F(CsCharacterTest, WalksOverTheGroundToItsTarget) {
    monster.SetPosition({10, 1, 20}, true, false);
    monster.SetMoveSpeed(4);
    monster.MoveTo({16, 99, 20}, false, true);
    EXPECT_EQ(monster.GetEulerAngles(), Vec3(0, 90, 0));
    Beat(500);
    EXPECT_EQ(monster.GetPosition(false), Vec3(12, 1.2f, 20));
    monster.SetAnimationForbidMove(true);
    Beat(500);
    EXPECT_EQ(monster.GetPosition(true), Vec3(12, 1.2f, 20));
    monster.SetAnimationForbidMove(false);
    EXPECT_FALSE(monster.IsArrived());
    Beat(500); // makes up for the half second
    EXPECT_EQ(monster.GetPosition(false), Vec3(16, 1.6f, 20));
    EXPECT_TRUE(monster.IsArrived());
}

TEST_F(CsCharacterTest, FliesAtItsHeight) {
    monster.SetPosition({10, 30, 20}, true, false);
    monster.Set3DMove();
    monster.SetMoveSpeed(4);
    monster.MoveTo({10, 0, 22}, false, false);
    Beat(250);
    EXPECT_EQ(monster.GetAvatar()->GetPosition(), Vec3(10, 30, 21));
    Beat(1000);
    EXPECT_EQ(monster.GetPosition(true), Vec3(10, 30, 22));
    EXPECT_TRUE(monster.IsArrived());
}

TEST_F(CsCharacterTest, TurnsAsTheServerSays) {
    monster.SetDirection(0.0f, true);
    EXPECT_EQ(monster.GetAvatar()->GetEulerAngles(), Vec3(0, 90, 0));
    EXPECT_EQ(monster.GetForward(), Vec3(1, 0, 0));
    monster.SetDirection(1.5707963f, false);
    EXPECT_NEAR(monster.GetEulerAngles().y, 0, 1e-3);
    EXPECT_EQ(monster.GetAvatar()->GetEulerAngles(), Vec3(0, 90, 0));
}

TEST_F(CsCharacterTest, GivesItsBodyBack) {
    EXPECT_EQ(scene.FindSceneObj(8), monster.GetAvatar());
    EXPECT_EQ(manager.FindCharacter(8), &monster);
    EXPECT_TRUE(manager.DestroyChar(8));
    EXPECT_FALSE(manager.DestroyChar(8));
    monster.CleanUp();
    EXPECT_EQ(scene.FindSceneObj(8), nullptr);
    EXPECT_EQ(monster.GetAvatar(), nullptr);
    Beat(100);
    manager.SetScene(nullptr);
    EXPECT_EQ(manager.CreateChar(9, 1, &monster, true, false), nullptr);
}
