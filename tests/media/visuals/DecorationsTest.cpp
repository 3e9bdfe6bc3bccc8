/*
 * Lets decorative components run on bare nodes and checks the movement, facing and clip time they
 * produce. Where a component is configured, its node is inactive meanwhile, so the settings are in
 * place when the node is activated. The fixture's clock is then moved on before the checks.
 */
#include "media/visuals/Decorations.h"

#include "engine/playback/Animation.h"
#include "engine/render/Camera.h"
#include "media/MediaTest.h"

#include <set>

namespace {

using DecorationsTest = MediaTest;

TEST_F(DecorationsTest, ATweenSwingsBetweenItsEndsOrGoesEverOn) {
    engine::Node *swings = engine::Node::Create("Swings"), *rises = engine::Node::Create("Rises");
    swings->Add<TransformTween>();
    rises->SetActive(false);
    rises->Add<TransformTween>()->isMoveLoop = false;
    rises->SetActive(true);
    float lowest = 0, highest = 0;
    // 320 frames of a sixteenth of a second are 20 seconds, in which the swing reaches both of its
    // ends.
    for (int frame = 0; frame < 20 * 16; ++frame) {
        Pass(1 / 16.0f);
        lowest = std::min(lowest, swings->LocalPosition().y);
        highest = std::max(highest, swings->LocalPosition().y);
    }
    EXPECT_NEAR(lowest, -2, 0.1f);
    EXPECT_NEAR(highest, 2, 0.1f);
    EXPECT_NEAR(rises->LocalPosition().y, 10, 0.1f);
}

TEST_F(DecorationsTest, SignsFaceTheCameraAndOneKindStaysUpright) {
    engine::Node *sign = engine::Node::Create("Sign"), *upright = engine::Node::Create("Upright");
    sign->Add<LookAtCamera>();
    upright->Add<LookAtCameraY>();
    engine::Camera::Main()->GetNode()->SetPosition({3, 4, 0});
    Pass(0.1f);
    // The camera is 5 away, so its direction (3, 4, 0) / 5 is (0.6, 0.8, 0); the upright sign
    // drops the height and keeps (1, 0, 0).
    EXPECT_NEAR(Distance(sign->Rotation() * base::Vec3::Forward, {0.6f, 0.8f, 0}), 0, 1e-4f);
    EXPECT_NEAR(Distance(upright->Rotation() * base::Vec3::Forward, {1, 0, 0}), 0, 1e-4f);
}

TEST_F(DecorationsTest, CopiesOfATemplateDoNotMoveInStep) {
    auto* clip = engine::NewAsset<engine::AnimationClip>();
    clip->SetName("Wave");
    clip->length = 10;
    std::set<float> places;
    for (int copy = 0; copy < 5; ++copy) {
        engine::Node* node = engine::Node::Create("Flag");
        node->SetActive(false);
        auto* animation = node->Add<engine::Animation>();
        animation->clips = {clip};
        auto* start = node->Add<AnimationRandomStartTime>();
        start->animationCom = animation;
        start->animationName = "Wave";
        node->SetActive(true);
        Pass(0.1f);
        const engine::AnimationState& state = *animation->State("Wave");
        EXPECT_EQ(state.wrapMode, engine::WrapMode::Loop);
        EXPECT_LT(state.time, clip->length + 0.2f);
        places.insert(state.time);
    }
    // Equal times fall together in the set, so more than 3 means at least four different starts
    // among five copies.
    EXPECT_GT(places.size(), 3u);
}

} // namespace
