/*
 * Drives the on-screen frame rate display and the delayed garbage collection of the monitor by
 * stepping frames with chosen lengths. The fixture supplies a manual clock and the shared monitor,
 * and reads the window back through the node tree, as a player would see it. Expected rates follow
 * from the frame lengths, so changing a length means working out the texts again.
 */
#include "common/time/FPSBehaviour.h"
#include "common/time/PerfMonitorManager.h"
#include "engine/core/Frame.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/device/Input.h"
#include "support/logic/ManualClock.h"

namespace {

class MonitorTest : public testing::Test {
protected:
    static engine::Node* Window() { return engine::Node::Find("PerfMonitor/FPS/Window"); }
    // Names the colour by its first channel that is zero, tried in the order red, green, blue.
    static std::string Label() {
        const auto* text = Window()->GetBelow<engine::Text>();
        const base::Color color = text->GetColor();
        return text->GetText() + (color.r == 0 ? " blue" : color.g == 0 ? " red" : color.b == 0 ? " yellow" : " white");
    }
    ManualClock clock;
    PerfMonitorManager& monitor = PerfMonitorManager::Instance();
};

} // namespace

TEST_F(MonitorTest, TheFrameRateIsReadTwiceASecondOfGameTime) {
    const base::Ref<engine::Node> root = engine::Node::Create("root");
    monitor.Initialize(root);
    // A second call, even with null, must neither add a child nor lose the first root.
    monitor.Initialize(nullptr);
    EXPECT_EQ(root->ChildCount(), 1);
    EXPECT_EQ(root->Child(0)->Position(), base::Vec3(0, 0, 20));
    monitor.ShowFPS();
    const auto run = [](float frame, int count) {
        for (int i = 0; i < count; ++i) engine::Frame::Step(frame);
        return Label();
    };
    EXPECT_EQ(run(0.03125f, 1), "0 FPS yellow");
    // 16 frames of 1/32 s make the half second after which the text changes: 16 / 0.5 = 32. The
    // next run has 8 frames of 1/16 s, so 8 / 0.5 = 16.
    EXPECT_EQ(run(0.03125f, 16), "32 FPS blue");
    EXPECT_EQ(run(0.0625f, 8), "16 FPS red");
    engine::Time::SetScale(0.5f);
    // At half speed, 7 frames of 0.125 s are 0.4375 s of game time, too few for a new reading. The
    // eighth completes it, and the rate is taken over real time: 8 frames in 1 s.
    EXPECT_EQ(run(0.125f, 7), "16 FPS red") << "half a second of game time takes a whole one";
    EXPECT_EQ(run(0.125f, 1), "8 FPS yellow");
    engine::Time::SetScale(0);
    // At scale 0 game time never reaches the next reading, so the old text stays.
    EXPECT_EQ(run(0.03125f, 99), "8 FPS yellow");

    monitor.ShowFPS();
    EXPECT_FALSE(Window());
    monitor.ShowFPS();
    EXPECT_TRUE(Window());
}

TEST_F(MonitorTest, TheWindowFollowsAFinger) {
    monitor.ShowFPS();
    engine::Frame::Step(0.1f);
    const auto corner = [] { return Window()->GetRect()->WorldCorners()[1]; };
    EXPECT_EQ(corner(), base::Vec3(1100, 700, 0));
    // A frame follows each touch event so that the window can see it. The finger moves by (-100,
    // -100), and so does the corner.
    engine::Input::Get().TouchDown(1, {1110, 690});
    engine::Frame::Step(0.1f);
    engine::Input::Get().TouchMove(1, {1010, 590});
    engine::Frame::Step(0.1f);
    engine::Input::Get().TouchUp(1, {1010, 590});
    engine::Frame::Step(0.1f);
    EXPECT_EQ(corner(), base::Vec3(1000, 600, 0));
}

TEST_F(MonitorTest, OneTidyingRunsAtATime) {
    std::string calls;
    monitor.collect = [&] { calls += "collect "; };
    monitor.StartGC([&] { calls += "first "; });
    monitor.StartGC([&] { calls += "second "; });
    EXPECT_EQ(calls, "");
    for (int i = 0; i < 3; ++i) engine::Frame::Step(0.1f);
    // The second request came before the collection ran, so its callback took the place of the
    // first, and there was one collection for both.
    EXPECT_EQ(calls, "collect second ");
    monitor.StartGC({});
    for (int i = 0; i < 3; ++i) engine::Frame::Step(0.1f);
    EXPECT_EQ(calls, "collect second collect ");
}
