/*
 * Checks what a role's body does over time: pushes, clips with their effects, sounds and shakes,
 * changes of size and model, and the ragdoll. Most tests put a role into the arena, ask its
 * motion, animation or body for something, step the frames and count what is live or measure where
 * things are. Models and effects are reused between roles, so several checks are about what has to
 * be reset or ended before the next use. The last two tests need no arena behaviour: one builds a
 * ragdoll from bare bones, the other reads a table from a temporary folder.
 */
#include "base/Files.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/device/Application.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "media/effects/EffectBodies.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "render/camera/ShakeConfig.h"
#include "support/base/TempFolder.h"
#include "support/game/Arena.h"
#include "support/game/RoleChecks.h"
#include "support/game/TestMedia.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/DieStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/AnimationConfig.h"
#include "world/body/RagdollComponent.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleBodyData.h"
#include "world/body/RoleModelInfo.h"
#include "world/body/RoleMotion.h"
#include "world/motion/EffectPlayRole.h"

using base::Vec3;
using engine::Node;

namespace {

class BodyTest : public testing::Test, public Arena {
protected:
    // The role is a member and so already spawned here; the step gives its model time to be in
    // place before a test touches it.
    BodyTest() { Step(0.1f); }
    Monster& role = SpawnMonster();
};

} // namespace

TEST_F(BodyTest, APushDiesDownWithoutTurningBack) {
    role.Motion().AddForceSpeed({10, 0, 0});
    Step(0.3f);
    const Vec3 end = role.Position();
    // It fits a steady braking from 10 to rest within a quarter of a second: 10 * 0.25 / 2 = 1.25.
    // The push is over before the 0.3 seconds are, and the wait after it would show a drift back.
    EXPECT_NEAR(end.x, 1.25, 0.15);
    Step(0.5f);
    EXPECT_TRUE(IsAt(role, end, 0.001f));
    role.SetStateValue(RoleStateValue::Static, true);
    role.Motion().AddForceSpeed({10, 0, 0});
    Step(0.3f);
    EXPECT_TRUE(IsAt(role, end, 0.001f));
}

TEST_F(BodyTest, AClipEndsOnceByItsRowAndStandsStillInAPause) {
    RoleAnimation& animation = role.Animation();
    int ends = 0;
    animation.PlayAnimation("run", {.OnFinish = [&] { ++ends; }});
    Step(0.5f);
    animation.Pause();
    Step(1);
    animation.Continue();
    // 0.5 + 0.4 = 0.9 seconds have been played, short of the end. If the pause of a second
    // counted, the clip would have ended by now.
    Step(0.4f);
    EXPECT_EQ(ends, 0);
    Step(2);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(animation.GetAnimationLength("unknown"), 0);
    // A clip that doesn't exist has length 0, yet its caller still hears of an end, after about 2
    // seconds, so whoever waits for it isn't left hanging.
    animation.PlayAnimation("unknown", {.OnFinish = [&] { ++ends; }});
    Step(1.9f);
    EXPECT_EQ(ends, 1);
    Step(0.2f);
    EXPECT_EQ(ends, 2);
}

TEST_F(BodyTest, AClipBringsTheEffectAndSoundOfItsRoleAndTheShakeOfItsCaller) {
    AddTestSound(assets, 70, 5);
    AddToTable<EffectPlayConfig>(R"({"dataList": [[{"id": 8, "effectID": 9101, "isBind": true}]]})");
    AddToTable<ShakePlayConfig>(R"({"data": {"3": [{"id": 3, "range": 1, "time": 5}]}})");
    // The two lists run side by side: the hash at a place in keyLst belongs to the entry at the
    // same place in valueLst. The row lists "attack" alone, so "run" brings neither effect nor
    // sound.
    AddToTable<RoleAnimationConfig>(R"({"dataList": [{"id": 5, "keyLst": [)" +
                                    std::to_string(base::StringHash("attack")) +
                                    R"(], "valueLst": [{"Sound": 70, "Effect": 8}]}]})");
    RoleAnimation& animation = SpawnMonster({3, 0, 0}, {.row = R"("AnimatorRule": 5)"}).Animation();
    const auto heard = [&] {
        Step(0.2f);
        return std::tuple(Man::Effect()->LiveCount(), Man::Media()->LiveCount(),
                          CamerasManager::Current()->Shake().Range() > 0);
    };
    animation.PlayAnimation("run", {});
    EXPECT_EQ(heard(), std::tuple(0, 0, false));
    // The shake is given with the call and not by the row, whereas the effect and the sound come
    // from the role's rule without being asked for.
    animation.PlayAnimation("attack", {.shake = 3});
    EXPECT_EQ(heard(), std::tuple(1, 1, true));
}

TEST_F(BodyTest, WhatBelongsToTheEndOfAClipComesHoweverLongTheFramesAre) {
    AddTestSound(assets, 70, 5, R"("soundStartTime": 0.97)");
    AddToTable<EffectPlayConfig>(R"({"dataList": [[{"id": 8, "effectID": 9101, "startTime": 0.97}]]})");
    RoleAnimation& animation = role.Animation();
    // At these rates no frame falls between 0.97 and the end of the clip. With 3 a second they
    // come at 0.33, 0.67 and 1, so the start is due only in the frame that also ends the clip, and
    // it must not be lost there.
    for (const int frames : {3, 7, 11, 13}) {
        animation.PlayAnimation("attack", {.effect = 8, .sound = 70});
        for (int i = 0; i < frames + 3; ++i) engine::Frame::Step(1 / static_cast<float>(frames));
        EXPECT_EQ(Man::Effect()->LiveCount(), 1) << frames;
        EXPECT_EQ(Man::Media()->LiveCount(), 1) << frames;
        animation.PlayAnimation("idle", {});
        // Longer than the sound's 5 seconds, so that the 1 counted in the next round can't be left
        // over from this one.
        Step(6);
    }
}

TEST_F(BodyTest, AnEffectForAPointThatTheModelLacksShowsOnlyWhenItIsBound) {
    AddToTable<EffectPlayConfig>(R"({"dataList": [[{"id": 8, "effectID": 9101, "pointType": 3}],
        [{"id": 9, "effectID": 9101, "pointType": 3, "isBind": true}]]})");
    const auto shown = [&](int id) {
        EffectPlayRole effects;
        effects.SetParent(&role);
        effects.Init(id, 1, false);
        effects.Update();
        const int count = Man::Effect()->LiveCount();
        // Each call clears up after itself, which the pairs below rely on: the order in which
        // their two arguments are evaluated isn't fixed.
        effects.Destroy();
        return count;
    };
    EXPECT_EQ(std::pair(shown(8), shown(9)), std::pair(1, 1));
    engine::DestroyNow(role.Body().GetEffectTrans(CHILD_EFFECT_POINT{3}));
    // With the point gone, the bound effect falls back to the role's own transform, while the
    // unbound one isn't shown at all.
    EXPECT_EQ(std::pair(shown(8), shown(9)), std::pair(0, 1));
    EXPECT_EQ(role.Body().GetEffectTrans(CHILD_EFFECT_POINT{3}), role.GetTrans());
}

TEST_F(BodyTest, AGlowComesInEachPassOfALoopingClip) {
    constexpr int Glow = 9103;
    AddEffectRow(Glow);
    // A glow that stops at 0.7 fades until 1.2, which is 0.2 into the next pass, while the next is
    // due at 0.1. The old one is thus still there when the new one has to start.
    assets.Template(Glow, "glow")->Add<EffectParticle>()->maxParticleTime = 0.5f; // it fades beyond the end of the pass
    AddToTable<EffectPlayConfig>(
        R"({"dataList": [[{"id": 8, "effectID": 9103, "startTime": 0.1, "endTime": 0.7, "isBind": true}]]})");
    EffectPlayRole effects;
    effects.SetParent(&role);
    effects.Init(8, 1, true);
    for (int pass = 0; pass < 4; ++pass)
        for (int frame = 0; frame < 50; ++frame) {
            // The time goes on across the passes, as in 2.5 for the middle of the third, and isn't
            // set back to 0; the effects have to find the place within the pass themselves.
            effects.SetTime(static_cast<float>(pass) + static_cast<float>(frame) * FrameTime);
            effects.Update();
            Step();
            const EffectObject* glow = Man::Effect()->GetEffectByID(Glow);
            // The middle of a pass lies well within 0.1 to 0.7, and it is checked in each pass
            // since the first would work even if the glow couldn't start again.
            if (frame == 25) EXPECT_TRUE(glow && glow->IsLive()) << pass;
        }
}

TEST_F(BodyTest, ASizeCountsWhenItIsReachedAndEffectsEndWithTheModel) {
    const int effect = role.Body().BindEffect(LoopingEffect, CHILD_EFFECT_POINT::HEAD);
    // The growth takes 0.5 seconds. At 0.3 the radius is still the old one, with no value in
    // between, and at 0.6 it has doubled.
    role.Body().ScaleBody(2, 0.5f);
    Step(0.3f);
    EXPECT_TRUE(FindEffect(effect));
    EXPECT_FLOAT_EQ(role.GetTargetRadius(), Radius);
    Step(0.3f);
    EXPECT_FLOAT_EQ(role.GetTargetRadius(), 2 * Radius);
    // The effect hangs on the head of the old model, so it has to end with it and isn't carried
    // over.
    role.ChangeBody(OtherModel);
    Step(0.1f);
    EXPECT_FALSE(FindEffect(effect));
}

TEST_F(BodyTest, AModelWithoutItsDataIsRefused) {
    const Node* before = role.GetTrans();
    // The template has no RoleModelInfo, without which a body can't find its points; the role then
    // keeps the model it has.
    assets.Template(77, "bare");
    role.ChangeBody(77);
    Step(0.1f);
    EXPECT_EQ(role.GetTrans(), before);
}

TEST_F(BodyTest, AModelStandsAgainAfterItHasFallenWithItsBones) {
    Role& first = SpawnMonster({0, 0, 5});
    RoleModelInfo& model = *first.Body().BodyInfo();
    engine::Node& chest = *model.targetTrans;
    const Vec3 place = chest.LocalPosition();
    model.ragdollRigibodys = {chest.Add<engine::Rigidbody>()};
    first.Body().EnableRagdoll(true);
    chest.SetLocalPosition({3, -1, 0});
    first.Body().EnableRagdoll(false);
    // Switching the physics off keeps the pose, or a fallen role would spring upright while it
    // still lies there.
    EXPECT_EQ(chest.LocalPosition(), Vec3(3, -1, 0)) << "he lies there";
    first.Destroy();
    Step(0.1f);
    Role& next = SpawnMonster({0, 0, 5});
    // The rest proves something only if the second role has received the very same model, so this
    // is asserted first.
    ASSERT_EQ(next.Body().BodyInfo(), &model);
    EXPECT_EQ(chest.LocalPosition(), place);
    next.Die(DieInfo(DieType::Ragdoll, 0, {}, false));
    ASSERT_TRUE(next.Behavior().IsState<RagdollDie>());
    chest.SetLocalPosition({3, -1, 0});
    // Rising again puts the bones back as well, though here the model hasn't been through the
    // pool.
    next.Resurrection();
    EXPECT_EQ(chest.LocalPosition(), place) << "he is raised";
}

TEST_F(BodyTest, ARagdollIsBuiltFromElevenBones) {
    const auto bone = [](Node* parent, Vec3 place) {
        Node* node = Node::Create("bone", parent);
        node->SetPosition(place);
        return node;
    };
    Node* root = bone(nullptr, {0, 1, 0});
    RagdollComponent& doll = *root->Add<RagdollComponent>();
    doll.root = root;
    doll.RefreshSetup();
    // The setup names the first bone it misses and stops there, although the others are unset too.
    EXPECT_EQ(doll.errorString, "Left Hips 没有被分配！\n");
    // One node in two places is an error of its own, which is found before the bones still missing
    // are.
    doll.leftHips = doll.rightHips = bone(root, {-0.1f, 0.9f, 0});
    EXPECT_EQ(doll.CheckConsistency(), "Right Hips and Left Hips 分配了相同的骨骼！");
    doll.rightHips = bone(root, {0.1f, 0.9f, 0});
    doll.leftKnee = bone(doll.leftHips.Get(), {-0.1f, 0.5f, 0});
    doll.rightKnee = bone(doll.rightHips.Get(), {0.1f, 0.5f, 0});
    Node* spine = (doll.middleSpine = bone(root, {0, 1.3f, 0})).Get();
    doll.head = bone(spine, {0, 1.7f, 0});
    doll.leftArm = bone(spine, {-0.2f, 1.5f, 0});
    doll.rightArm = bone(spine, {0.2f, 1.5f, 0});
    doll.leftElbow = bone(doll.leftArm.Get(), {-0.5f, 1.5f, 0});
    doll.rightElbow = bone(doll.rightArm.Get(), {0.5f, 1.5f, 0});
    doll.RefreshSetup();
    ASSERT_EQ(doll.errorString, "");
    doll.BuildRagdoll();
    // Built twice on purpose: the second time has to replace the first, or there would be 22
    // colliders.
    doll.BuildRagdoll();

    EXPECT_EQ(root->AllBelow<engine::Collider>().size(), 11u);
    // One fewer than the bones, since the root has nothing to be joined to.
    EXPECT_EQ(root->AllBelow<engine::CharacterJoint>().size(), 10u);
    EXPECT_FLOAT_EQ(root->Get<engine::Rigidbody>()->Mass(), 2.5f * 1.25f);
    const auto& forearm = *doll.leftElbow->Get<engine::CapsuleCollider>();
    // The forearm has no bone at its far end, so its length is taken from the upper arm: 0.5 - 0.2
    // = 0.3, carried on beyond the elbow. The centre lies half of that outward, at -0.15.
    EXPECT_NEAR(forearm.Height(), 0.3f, 1e-5);
    EXPECT_EQ(forearm.Center(), (Vec3{-0.15f, 0, 0}));
    EXPECT_EQ(doll.head->Get<engine::SphereCollider>()->Center(), (Vec3{0, 0.1f, 0}));
    EXPECT_EQ(doll.leftKnee->Get<engine::CharacterJoint>()->connectedBody, doll.leftHips->Get<engine::Rigidbody>());
}

TEST(RoleBodyData, ReadsThePointsOfEachModel) {
    TempFolder folder;
    // The path of the table depends on this folder, so it is swapped before anything is written
    // and put back at the end for the tests that follow.
    const base::Path before = std::exchange(engine::Application::Get().dataFolder, folder.Path());
    RoleBodyData table;
    EXPECT_FALSE(table.GetBodyInfo(7));
    // After the ID and the name comes a count with that many pairs of point and bone, twice over.
    // Row 7 has 2 effect points, 1 skull and 5 ribs, then 1 arm point, 6 tail; row 0 has none of
    // either.
    base::WriteFile(RoleBodyData::GetPath(), "0\tnames\t0\t0\n7\twolf\t2\t1\tskull\t5\tribs\t1\t6\ttail\n");
    table.ReadData();
    EXPECT_EQ(table.GetName().Name(), "names");
    EXPECT_EQ(table.GetBodyInfo(7)->EffectPoint().at(CHILD_EFFECT_POINT::CHEST), "ribs");
    EXPECT_EQ(table.GetBodyInfo(7)->ArmPoint().at(CHILD_ARM_POINT::TAIL), "tail");
    // The row promises 2 points but breaks off after the number of the first, and reading has to
    // throw and not accept half a row.
    base::WriteFile(RoleBodyData::GetPath(), "0\tnames\t0\t0\n7\twolf\t2\t1");
    EXPECT_ANY_THROW(table.ReadData());
    engine::Application::Get().dataFolder = before;
}
