/*
 * Tests characters as the layer above avatars: CsCharacterManager creates them under an id, each
 * gets a CsAvatar from the scene, and heartbeats move it over the ground. Step drives those beats,
 * so expected positions are speed times the stepped seconds. The character objects belong to the
 * tests and are reused after DestroyChar and CleanUp, while avatars and bodies come back from
 * pools.
 */
#include "presentation/avatar/AvatarBehavior.h"
#include "presentation/objects/PrefabInstance.h"
#include "support/game/AvatarEvents.h"
#include "support/game/TestScene.h"

using namespace Engine;
using namespace Engine::Characters;
using base::Vec3;

namespace {

struct Hero final : CsCharacter {
    bool IsMainPlayer() const override { return true; }
};

// Counts its beats and passes them on, since the movement under test depends on the base class's
// HeartBeat.
struct Monster final : CsCharacter {
    void HeartBeat(std::uint32_t tick) override {
        ++beats;
        CsCharacter::HeartBeat(tick);
    }
    int beats = 0;
};

/// A scene with hills, its main player, and a monster.
class CsCharacterTest : public testing::Test, protected TestScene {
protected:
    CsCharacterTest() {
        Open();
        // A slope along x makes the ground easy to read in results: at x = 12 the height is 1.2.
        scene->height = [](Vec3 pos) { return pos.x / 10; };
        mainPlayer = manager.CreateChar(7, TestModels::Hero, &hero, true, false);
        manager.CreateChar(8, TestModels::Wolf, &monster, true, false);
    }

    CsCharacterManager& manager = CsCharacterManager::Instance();
    Hero hero;
    Monster monster;
};

// Starts without a scene or characters, so that the test can observe a very first life before
// anything has been pooled.
class CharacterLifeTest : public testing::Test, protected TestScene {};

} // namespace

TEST_F(CharacterLifeTest, GetsItsBodyWalksAndComesAgainFromThePools) {
    Open();
    scene->height = [](Vec3) { return 3.0f; };
    CsCharacterManager& manager = CsCharacterManager::Instance();
    Hero hero;
    mainPlayer = manager.CreateChar(42, TestModels::Hero, &hero, true, false);
    CsAvatar* avatar = hero.GetAvatar();
    EXPECT_EQ(scene->FindSceneObj(42), avatar);
    // The character has its avatar at once, but no model until loading is done; the head position
    // falls back to a height of 2.5.
    EXPECT_EQ(avatar->GetModelID(), 0);
    EXPECT_TRUE(IsNear(avatar->HeadPosition(), {0, 2.5f, 0}));

    AvatarEvents events(*avatar, {AVATAR_EVENT_TYPE::UPDATE_BODY, AVATAR_EVENT_TYPE::RENDER_UPDATE});
    Settle();
    EXPECT_EQ(avatar->GetModelID(), 501);
    EXPECT_TRUE(IsNear(avatar->GetPosition(), {}));
    EXPECT_EQ(events.heard, (std::vector{AVATAR_EVENT_TYPE::UPDATE_BODY, AVATAR_EVENT_TYPE::RENDER_UPDATE}));
    EXPECT_EQ(RunningStages(*avatar), std::vector{1001});
    EXPECT_FALSE(avatar->IsAnimationEnded()) << "it has only idled";

    hero.SetMoveSpeed(2);
    hero.MoveTo({10, 0, 0}, false, true);
    EXPECT_TRUE(IsNear(hero.GetEulerAngles(), {0, 90, 0}));
    Step(1);
    EXPECT_TRUE(IsNear(hero.GetPosition(false), {2, 3, 0}));
    // The remaining 8 units take 4 seconds at speed 2. The extra 0.1 must not carry the hero past
    // the target.
    Step(4.1f);
    EXPECT_TRUE(IsNear(hero.GetPosition(false), {10, 3, 0}));
    EXPECT_TRUE(hero.IsArrived());

    const base::Ref<engine::Node> body = avatar->GetTrans();
    manager.DestroyChar(42);
    hero.CleanUp();
    manager.CreateChar(43, TestModels::Hero, &hero, true, false);
    EXPECT_EQ(hero.GetAvatar(), avatar);
    EXPECT_TRUE(avatar->IsAnimationEnded()) << "as only a later life begins";
    // A direct heartbeat in place of Step, to show that a pooled body is there immediately.
    scene->HeartBeat(ClientLogic::TimeAPI::GetTick());
    EXPECT_EQ(avatar->GetTrans(), body.Get()) << "without a frame for loading";
    EXPECT_EQ(events.heard.size(), 2u) << "a listener of the life before";
}

TEST_F(CsCharacterTest, WalksOverTheGroundToItsTarget) {
    monster.SetPosition({10, 1, 20}, true, false);
    monster.SetMoveSpeed(4);
    monster.MoveTo({16, 99, 20}, false, true);
    EXPECT_EQ(monster.GetEulerAngles(), Vec3(0, 90, 0));
    // The target's height of 99 is ignored: the direction is flat and keeps its full length of 6.
    EXPECT_EQ(monster.GetAvatar()->ActionParams().TargetDirection, Vec3(6, 0, 0));
    Step(0.5f);
    EXPECT_EQ(monster.GetPosition(false), Vec3(12, 1.2f, 20));
    // The avatar stands still while forbidden, but the time is owed to it: the last step covers 4
    // * (0.5 + 0.5) = 4 units, from 12 to 16.
    monster.SetAnimationForbidMove(true);
    Step(0.5f);
    EXPECT_EQ(monster.GetPosition(true), Vec3(12, 1.2f, 20));
    monster.SetAnimationForbidMove(false);
    EXPECT_FALSE(monster.IsArrived());
    Step(0.5f); // makes up for the half second
    EXPECT_EQ(monster.GetPosition(false), Vec3(16, 1.6f, 20));
    EXPECT_TRUE(monster.IsArrived());
}

TEST_F(CsCharacterTest, FliesAtItsHeight) {
    monster.SetPosition({10, 30, 20}, true, false);
    // In this mode neither the ground, at height 1 here, nor the target's 0 applies; the monster
    // stays at 30.
    monster.Set3DMove();
    monster.SetMoveSpeed(4);
    monster.MoveTo({10, 0, 22}, false, false);
    Step(0.25f);
    EXPECT_EQ(monster.GetAvatar()->GetPosition(), Vec3(10, 30, 21));
    Step(1);
    EXPECT_EQ(monster.GetPosition(true), Vec3(10, 30, 22));
    EXPECT_TRUE(monster.IsArrived());
}

TEST_F(CsCharacterTest, TurnsAsTheServerSays) {
    // Server angles are radians counted from the x axis, so yaw is 90 minus the angle in degrees:
    // 0 gives 90 and a quarter turn gives 0.
    monster.SetDirection(0.0f, true);
    EXPECT_EQ(monster.GetAvatar()->GetEulerAngle(), Vec3(0, 90, 0));
    EXPECT_EQ(monster.GetForward(), Vec3(1, 0, 0));
    // With false the character takes the new heading while its avatar still faces the old way.
    monster.SetDirection(1.5707963f, false);
    EXPECT_NEAR(monster.GetEulerAngles().y, 0, 1e-3);
    EXPECT_EQ(monster.GetAvatar()->GetEulerAngle(), Vec3(0, 90, 0));
    // The target lies higher, but only the heading may change; the Up check would catch a tilted
    // body.
    monster.FaceTo({-3, 7, 0}, true);
    EXPECT_TRUE(IsNear(monster.GetAvatar()->GetTrans()->Forward(), {-1, 0, 0}));
    EXPECT_TRUE(IsNear(monster.GetAvatar()->GetTrans()->Up(), {0, 1, 0}));
}

TEST_F(CsCharacterTest, OnlyTheLatestCharacterLeavesOutBeats) {
    Monster latest;
    manager.CreateChar(9, TestModels::Wolf, &latest, true, false);
    Step(0.1f, 4);
    // The newest character gets every second beat, 2 in 4 steps, until its top master is the main
    // player's id 7.
    EXPECT_EQ(latest.beats, 2);
    EXPECT_EQ(monster.beats, 4);
    latest.SetTopMasterID(7);
    Step(0.1f, 4);
    EXPECT_EQ(latest.beats, 6) << "it belongs to the main player";
    mainPlayer = nullptr;
    Step(0.1f);
    // The monster had 4 + 4 beats; the ninth step, without a main player, adds none.
    EXPECT_EQ(monster.beats, 8);
}

TEST_F(CsCharacterTest, GivesItsBodyBackUnderWhateverIdItHas) {
    const base::Ref<CsAvatar> avatar = monster.GetAvatar();
    // The scene then knows the avatar as 80 while the manager still files the character under 8,
    // so destruction must work from the old key and release the new one.
    monster.SetUniqueID(80);
    EXPECT_EQ(scene->FindSceneObj(80), avatar.Get());
    EXPECT_EQ(scene->FindSceneObj(8), nullptr);
    EXPECT_EQ(manager.FindCharacter(8), &monster);
    EXPECT_TRUE(manager.DestroyChar(8));
    EXPECT_FALSE(manager.DestroyChar(8));
    monster.CleanUp();
    EXPECT_FALSE(avatar);
    EXPECT_EQ(scene->FindSceneObj(80), nullptr);
    EXPECT_EQ(monster.GetAvatar(), nullptr);
    Step(0.1f);
    // Without a scene there is nowhere to put an avatar, and creation returns null.
    manager.SetScene(nullptr);
    EXPECT_EQ(manager.CreateChar(9, 1, &monster, true, false), nullptr);
}
