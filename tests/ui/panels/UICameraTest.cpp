/*
 * Checks the way from a point in the world to the canvas, and how UICamera lowers the resolution
 * of the screen. Shares are taken of the first size, here 1536 high, and not of the current one,
 * so repeated calls do not shrink the screen further.
 */
#include "ui/panels/UICamera.h"

#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/device/Device.h"
#include "render/camera/CameraManager.h"
#include "support/game/UiTemplates.h"

using engine::Screen;

namespace {

TEST(UICameraTest, PointsOfTheWorldFindTheirPlaceOnTheCanvas) {
    AddUiTemplates();
    const auto* cameras = engine::Node::Create("GameManager")->Add<CameraManager>();
    engine::Frame::Step(0);
    engine::Camera& world = *cameras->gameCamera->camera;
    EXPECT_EQ(engine::Camera::Main(), &world);
    // Straight ahead is the middle of the canvas; up to the edge of the view it is half its height.
    EXPECT_EQ(cameras->WorldToUIPoint({0, 0, 10}), base::Vec2());
    const float height = cameras->uiCamera->CanvasTrans->GetRect()->Size().y;
    // At depth 10 the point lies 10 x tan 30°, about 5.77, above the axis, which is the upper edge
    // of a view of 60°.
    EXPECT_NEAR(cameras->WorldToUIPoint({0, 10 * std::tan(base::Pi / 6), 10}).y, height / 2, 0.1f);
    base::Statics::Reset();
}

TEST(UICameraTest, TheScreenKeepsAShareOfItsFirstSize) {
    AddUiTemplates();
    Screen::Get().SetResolution(2048, 1536, true);
    EXPECT_NEAR(UICamera::GetFOVScale(), 4 / 3.0f, 1e-6f);
    UICamera camera;
    camera.Init();
    const auto height = [&](float aspect, bool force) {
        camera.SetScreenReslution(aspect, force);
        return Screen::Get().height;
    };
    // 1075 is about 0.7 of 1536, more than the 0.6 asked for. With force, 0.55 is taken as it is:
    // 0.55 x 1536 = 844.8, rounded to 845.
    EXPECT_EQ(height(0.6f, false), 1075);
    EXPECT_EQ(height(0.6f, true), 1075) << "the same share as before changes nothing";
    EXPECT_EQ(height(0.55f, true), 845);
    camera.ResetReslution();
    EXPECT_EQ(Screen::Get().height, 1536);
    EXPECT_EQ(height(0.55f, true), 845) << "the share from before";
    base::Statics::Reset();
}

} // namespace
