/*
 * Checks when routines resume, and that they end with their component, by letting them append to
 * one shared string at each stage. Each test clears that string first and then steps frames by
 * hand.
 */
#include "engine/core/Routine.h"

#include "support/engine/EngineTest.h"

namespace engine {
namespace {

struct Host : Component {};
std::string steps;

Routine WaitForEverything(std::shared_ptr<Operation> operation) {
    steps += 'a';
    co_await NextFrame{};
    steps += 'b';
    co_await GameSeconds{0.025f};
    steps += 'c';
    co_await operation;
    steps += 'd';
    throw base::Error("the end");
}

// Lets a test decide when the operation is done.
struct Manual : Operation {
    using Operation::Finish;
};

class RoutineTest : public EngineTest {};

TEST_F(RoutineTest, WaitsAndEndsWithItsComponent) {
    base::LogRecorder log;
    steps.clear();
    Host* host = Node::Create("n")->Add<Host>();
    const auto operation = std::make_shared<Manual>();
    const RoutineHandle whole = host->StartRoutine(WaitForEverything(operation));
    EXPECT_EQ(steps, "a") << "up to its first wait inside the call";
    // The game time is 0.01 when the wait of 0.025 begins, so it is over at 0.035. The frames at
    // 0.02 and 0.03 are too early and the one at 0.04 adds the c.
    const char* const expected[] = {"ab", "ab", "ab", "abc", "abc"};
    for (const char* now : expected) {
        Frame::Step(0.01f);
        EXPECT_EQ(steps, now);
    }
    RoutineHandle stopped = host->StartRoutine(WaitForEverything(operation));
    stopped.Stop();
    host->StartRoutine(WaitForEverything(operation));
    operation->Finish();
    Frame::Step(0.01f);
    // The two new routines add an a each inside their start calls. In the frame, the finished
    // operation lets the first go on to d before the third reaches b, and the stopped one adds
    // nothing.
    EXPECT_EQ(steps, "abcaadb");
    EXPECT_FALSE(whole.IsRunning());
    EXPECT_TRUE(log.Contains("the end"));
    DestroyNow(host);
    // A full second would end the third routine's wait for game time, but that routine has ended
    // with its host.
    Frame::Step(1);
    EXPECT_EQ(steps, "abcaadb");
}

Routine CountFrames() {
    while (true) {
        steps += std::to_string(Time::FrameCount());
        co_await NextFrame{};
    }
}

TEST_F(RoutineTest, OneStartedInsideAFrameWaitsForTheNext) {
    struct Starter : Component {
        void OnFirstFrame() override { StartRoutine(CountFrames()); }
    };
    steps.clear();
    Node::Create("n")->Add<Starter>();
    for (int i = 0; i < 3; ++i) Frame::Step(0.01f);
    // If NextFrame could resume in the frame that started the routine, the 1 would appear twice.
    EXPECT_EQ(steps, "123");
}

Routine Await(std::shared_ptr<Operation> operation) {
    co_await operation;
    steps += "ready ";
    co_await NextFrame{};
    steps += "next frame ";
}

TEST_F(RoutineTest, PreparesWhatAnOperationBroughtBeforeItsFirstHooks) {
    struct Arrival : Component {
        Arrival() { Wants(EachFrame); }
        void OnFirstFrame() override { steps += "start "; }
        void OnFrame() override { steps += "frame "; }
    };
    steps.clear();
    const auto operation = std::make_shared<Manual>();
    Node::Create("n")->Add<Host>()->StartRoutine(Await(operation));
    Node::Create("n")->Add<Arrival>();
    operation->Finish();
    Frame::Step(0.01f);
    // The finished operation resumes its routine ahead of the first-frame hooks, so what the
    // routine sets up is there for them. NextFrame resumes after the updates, hence the order in
    // the second frame.
    EXPECT_EQ(steps, "ready start frame ");
    Frame::Step(0.01f);
    EXPECT_EQ(steps, "ready start frame frame next frame ");
}

} // namespace
} // namespace engine
