/*
 * Feeds battery readings and a failing one through the native bridge and checks the event that
 * scripts get.
 */
#include "platform/BatteryLevel.h"

#include "engine/device/NativeBridge.h"
#include "support/game/UiTest.h"

namespace {

using BatteryLevelTest = UiTest;

TEST_F(BatteryLevelTest, ScriptsHearOfEachReading) {
    int percent = 50;
    engine::NativeBridge::Get().SetAnswer(BatteryLevel::CLASS_NAME, "BatteryLevel", [&](const base::VariantList&) {
        if (percent < 0) throw std::runtime_error("no battery");
        return base::Variant(percent);
    });
    Hear({20});
    BatteryLevel& battery = *BatteryLevel::Instance();
    EXPECT_EQ(battery.GetCurBattery(), 1);
    Step(3);
    EXPECT_EQ(Said(), "20(0.5)");

    battery.SetUpdate(1);
    percent = -1;
    // 1190 frames of 0.25 are 297.5 seconds, still inside the first wait; 12 more make 300.5 and
    // end it, and the failed reading is told as 0.
    Step(1190, 0.25f);
    EXPECT_EQ(Said(), "") << "the wait that has begun keeps its length";
    Step(12, 0.25f);
    EXPECT_EQ(Said(), "20(0)");
    percent = 25;
    Step(5, 0.25f);
    EXPECT_EQ(Said(), "20(0.25)");
}

} // namespace
