#include "media/visuals/Decorations.h"

#include "media/MediaTest.h"

namespace {

using DecorationsTest = MediaTest;

TEST_F(DecorationsTest, ATweenSwingsBetweenItsEndsOrGoesEverOn) {
    engine::Node *swings = engine::Node::Create("Swings"), *rises = engine::Node::Create("Rises");
    swings->Add<TransformTween>();
    rises->SetActive(false);
    rises->Add<TransformTween>()->isMoveLoop = false;
    rises->SetActive(true);
    float lowest = 0, highest = 0;
    for (int frame = 0; frame < 20 * 16; ++frame) {
        Pass(1 / 16.0f);
        lowest = std::min(lowest, swings->LocalPosition().y);
        highest = std::max(highest, swings->LocalPosition().y);
    }
    EXPECT_NEAR(lowest, -2, 0.1f);
    EXPECT_NEAR(highest, 2, 0.1f);
    EXPECT_NEAR(rises->LocalPosition().y, 10, 0.1f);
}

} // namespace
