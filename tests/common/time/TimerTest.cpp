/*
 * Runs the timers on frames of chosen lengths and compares the game times at which they call back.
 * Run() steps the frames and returns the noted times, and Note() makes the callback that writes
 * them into the same string. Calls made while a timer is being started have to be saved before
 * Run(), since it clears the string. A started timer lives on without its creator's pointer, so
 * tests that repeat clean up after each case.
 */
#include "common/time/Timer.h"

#include "base/Log.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "support/logic/ManualClock.h"

#include <cmath>

using namespace Utils;

namespace {

class TimerTest : public testing::Test {
protected:
    /// Frames of the given lengths; notes the game time of each call as "1.5 ".
    std::string Run(std::initializer_list<float> frames) {
        calls.clear();
        for (const float seconds : frames) engine::Frame::Step(seconds);
        return calls;
    }
    // Rounds to hundredths so that float noise doesn't reach the expected texts. The callback
    // keeps a pointer to the fixture.
    Timer::OnTimer Note() {
        return [this](Timer&) { calls += base::Variant(std::round(engine::Time::Now() * 100) / 100).Print() + " "; };
    }

    ManualClock clock;
    std::string calls;
};

} // namespace

TEST_F(TimerTest, EachKindKeepsItsTimes) {
    // The end callback is set before Active(), because an immediate timer already calls back in
    // there, as the "0 " in the table shows.
    const auto safe = [this](float interval, float life, bool isImmediate) {
        auto timer = IntervalSafeTimer::Create(interval, life, isImmediate, Note());
        timer->OnLifeEnd = [this](Timer&) { calls += "end "; };
        timer->Active();
        return timer;
    };
    // The 9s are placeholders that SetTimeByCount() replaces. The count includes the call at the
    // start: 0.5 s and 4 give 0, 0.5, 1 and 1.5.
    const auto counted = [this](float interval, int count) {
        auto timer = IntervalSafeTimer::Create(9, 9, false, Note());
        timer->SetTimeByCount(interval, count);
        timer->OnLifeEnd = [this](Timer&) { calls += "end "; };
        timer->Active();
        return timer;
    };
    // The late frames end at 0.5, 3.5, 4, 4.5 and 5. A plain interval makes one call a frame until
    // it has caught up, while the safe one makes the calls due at 1, 2 and 3 together at 3.5 and
    // then keeps to 4 and 5. With a life of 2, just two calls are made up for before the end.
    const std::initializer_list<float> even = {0.5f, 0.5f, 0.5f, 0.5f, 0.5f}, late = {0.5f, 3, 0.5f, 0.5f, 0.5f};
    const struct {
        const char* what;
        std::function<std::shared_ptr<Timer>()> start;
        std::initializer_list<float> frames;
        std::string calls;
    } cases[] = {
        {"delay", [&] { return DelayTimer::Create(1, Note()); }, even, "1 "},
        {"interval", [&] { return IntervalTimer::Create(1, Note()); }, even, "1 2 "},
        {"interval after a long frame", [&] { return IntervalTimer::Create(1, Note()); }, late, "3.5 4 4.5 5 "},
        {"every frame", [&] { return UpdateTimer::Create(Note()); }, even, "0.5 1 1.5 2 2.5 "},
        {"safe interval after a long frame", [&] { return safe(1, 0, true); }, late, "0 3.5 3.5 3.5 4 5 "},
        {"a life", [&] { return safe(1, 2, false); }, even, "1 2 end "},
        {"a life that ends in a long frame", [&] { return safe(1, 2, false); }, late, "3.5 3.5 end "},
        {"by count", [&] { return counted(0.5f, 4); }, even, "0 0.5 1 1.5 end "},
        {"by a count that single precision misses", [&] { return counted(0.45f, 4); }, even, "0 0.5 1 1.5 end "},
        {"no interval", [&] { return safe(0, 1, false); }, even, "end "},
    };
    for (const auto& [what, start, frames, expected] : cases) {
        // Each case starts from time 0, otherwise the expected times would depend on the cases
        // before it.
        engine::Time::SetNow(0);
        calls.clear();
        const auto timer = start();
        const std::string atStart = calls;
        EXPECT_EQ(atStart + Run(frames), expected) << what;
        // Without this a timer that has no end would go on calling in the next case.
        timer->Cleanup();
    }
}

TEST_F(TimerTest, ItsCallbackMayStartItAgainOrLetItGo) {
    int count = 0;
    auto timer = DelayTimer::Create(1, [&](Timer& sender) {
        // The timer is already dead when it calls back, which is what lets Active() start it
        // afresh from inside. The calls come after 1 s, 0.5 + 0.5 s and 1 s.
        EXPECT_TRUE(sender.IsDead());
        if (++count < 3) sender.Active();
    });
    const std::weak_ptr<Timer> watch = timer;
    // From here on the running timer is kept by its manager alone. The callback gets it as an
    // argument and doesn't capture the pointer, so it can expire once it isn't started again.
    timer.reset();
    Run({1, 0.5f, 0.5f, 1});
    EXPECT_EQ(count, 3);
    Run({1, 1});
    EXPECT_EQ(count, 3);
    EXPECT_TRUE(watch.expired());
}

TEST_F(TimerTest, PausesDontCount) {
    const auto timer = DelayTimer::Create(2, Note());
    Run({1});
    timer->Pause();
    EXPECT_EQ(Run({5}), "");
    timer->Continue();
    EXPECT_FLOAT_EQ(timer->Elapse(), 1);
    // One second ran before the pause and one is left, so with 5 s paused the call comes at 1 + 5
    // + 1 = 7.
    EXPECT_EQ(Run({0.5f, 0.5f}), "7 ");
}

TEST_F(TimerTest, GameTimeStandsStillAtScaleZero) {
    DelayTimer::Create(1, Note());
    bool isCalled = false;
    // With these further arguments the timer runs on although game time stands still.
    DelayTimer::Create(
        1, [&](Timer&) { isCalled = true; }, true, {}, true);
    engine::Time::SetScale(0);
    EXPECT_EQ(Run({1, 1}), "");
    EXPECT_TRUE(isCalled);
}

TEST_F(TimerTest, OneThatFailsStopsNobodyElse) {
    base::LogRecorder log;
    UpdateTimer::Create([](Timer&) { throw base::Error("broken timer"); });
    // One that is started in a pass belongs to it.
    DelayTimer::Create(0, [this](Timer&) { UpdateTimer::Create(Note()); });
    // The exception is caught for each timer and logged, so the pass goes on to the timers behind
    // it.
    EXPECT_EQ(Run({1}), "1 ");
    EXPECT_TRUE(log.Contains("broken timer"));
}

TEST_F(TimerTest, ACollectionPausesAndStopsItsOwn) {
    auto collection = std::make_unique<TimerCollection>();
    const auto running = collection->GetTimer<IntervalTimer>(1, Note());
    const auto stopped = collection->GetTimer<DelayTimer>(1, Note());
    collection->GetTimer<IntervalSafeTimer>(1, Note());
    // Timers from a collection wait for Active(), unlike those made with Create(). That is why
    // just one of the three calls back below, though all three are counted.
    running->Active();
    collection->Pause(true);
    EXPECT_TRUE(running->IsPause());
    EXPECT_TRUE(stopped->IsDead());
    collection->Pause(false);
    EXPECT_EQ(Run({1}), "1 ");
    EXPECT_EQ(collection->TimerCount(), 3);
    // The collection stops its timers when it goes, even if someone still holds a pointer to one,
    // as the test does with running.
    collection.reset();
    EXPECT_EQ(Run({1}), "");
}
