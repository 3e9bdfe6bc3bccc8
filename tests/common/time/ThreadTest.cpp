/*
 * Exercises a worker thread that reports its changes in the frames of the main thread, and a clock
 * that reads the time from a web page. Work on the other side can't be timed exactly, so the tests
 * poll with WaitFor and compare counters that are atomic. Values set by the worker reach
 * onChangeValue when a frame is stepped, which is why a plain string is enough to collect them.
 */
#include "base/Log.h"
#include "common/Register.h"
#include "common/time/CVexaSyncThread.h"
#include "common/time/Clock.h"
#include "engine/core/Frame.h"
#include "support/base/TempFolder.h"
#include "support/logic/ManualClock.h"

#include <atomic>
#include <thread>

namespace {

using State = CVexaSyncThread::State;

class ThreadTest : public testing::Test {
protected:
    ThreadTest() { Common::RegisterFoundation(); }
    /// False when it takes too long.
    template<class F>
    static bool WaitFor(F&& condition) {
        // Up to 5000 tries with a pause of at least 1 ms after each. The condition is tested
        // before the first pause, so one that already holds costs no time.
        for (int i = 0; i < 5000; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(1)))
            if (condition()) return true;
        return false;
    }
    ManualClock clock;
};

} // namespace

TEST_F(ThreadTest, AnUpdateRunsOnceOnItsOwnThread) {
    std::atomic<int> updates = 0, ends = 0;
    std::string changes;
    CVexaSyncThread thread;
    thread.onChangeValue = [&](const std::string& key, const base::Variant& value) { changes += key + value.Print(); };
    thread.Start(
        5,
        [&](const base::Variant& parameter) {
            thread.SetValue("a", parameter, true);
            // The last argument asks for a notice. "c" is set once with it and then without, and
            // no notice of it arrives, though its value is 2 afterwards.
            thread.SetValue("b", 1, true);
            thread.SetValue("c", 1, true);
            thread.SetValue("c", 2, false);
            // Counted last, so that whoever sees 1 can rely on all the values being set.
            ++updates;
        },
        [&](const base::Variant& parameter) { ends += parameter.ToInt32(); }, false);
    ASSERT_TRUE(WaitFor([&] { return updates == 1; }));
    // The state stays Running after the single update, until Stop() is called.
    EXPECT_EQ(thread.ThreadState(), State::Running);
    for (int i = 0; i < 2; ++i) engine::Frame::Step(0.1f);
    EXPECT_EQ(changes, "b1a5") << "the last key first, each change once";
    EXPECT_EQ(thread.GetValue("c"), base::Variant(2));
    EXPECT_TRUE(thread.GetValue("none").IsNone());
    thread.Stop();
    thread.Stop();
    // The end callback adds the start parameter 5, so a second Stop() that ran it again would make
    // 10.
    EXPECT_EQ(ends, 5);
    // After the stop, a value that is set is no longer announced.
    thread.SetValue("d", 1, true);
    engine::Frame::Step(0.1f);
    EXPECT_EQ(changes, "b1a5");
}

TEST_F(ThreadTest, ALoopCanBeHeldAndEndsEvenThen) {
    std::atomic<int> updates = 0;
    CVexaSyncThread thread;
    thread.Start(
        {}, [&](const base::Variant&) { ++updates; }, nullptr, true);
    ASSERT_TRUE(WaitFor([&] { return updates > 2; }));
    thread.Pause(true);
    // An update may still be under way when Pause() returns, so the count is sampled until two
    // values 5 ms apart agree. The -1 can't match a real count, which forces at least two samples.
    int held = -1;
    ASSERT_TRUE(WaitFor([&] {
        const int before = std::exchange(held, updates);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return before == held;
    }));
    thread.Pause(false);
    ASSERT_TRUE(WaitFor([&] { return updates > held; }));
    thread.Pause(true);
    thread.Stop();
    EXPECT_EQ(thread.ThreadState(), State::Stop);
    // its end doesn't hang on the loop that was held
}

TEST_F(ThreadTest, TheWebClockReadsItsPage) {
    const TempFolder folder;
    const std::string head = "t0=new Date();\r\n", line = "=12;\r\n";
    // The first line of the page is skipped and the next seven give a number each, taken from
    // behind the "=". A short page leaves zeros, a line without "=" ends the reading but keeps
    // what came before it ({1} and "index 1 "), and an eighth value is refused with "index 7 ".
    const struct {
        std::string page;
        std::array<int, 7> times;
        const char* log;
    } cases[] = {
        {head + "y=2024;\r\nm=5;\r\nd=6;\r\nw=1;\r\nh=7;\r\nn=8;\r\ns=9;\r\n",
         {2024, 5, 6, 1, 7, 8, 9},
         "end get web time"},
        {head + "a=1;\r\nb=2;\r\n", {}, "Start get web time"},
        {head + "a=1;\r\nb;\r\nc=3;\r\nd=4;\r\ne=5;\r\nf=6;\r\ng=7;\r\n", {1}, "index 1 "},
        {head + "a=1;\r\na=2;\r\na=3;\r\na=4;\r\na=5;\r\na=6;\r\na=7;\r\na=8;\r\n", {1, 2, 3, 4, 5, 6, 7}, "index 7 "},
    };
    for (const auto& c : cases) {
        base::WriteFile(folder / "time.asp", c.page);
        Assets::Scripts::Utility::Clock time;
        time.timeURL = "file://" + (folder / "time.asp");
        base::LogRecorder log;
        time.Get();
        EXPECT_TRUE(WaitFor([&] {
            // The answer is handled in frames, so waiting without stepping them would never end
            // well.
            engine::Frame::Step(0.1f);
            return log.Texts().back().find(c.log) != std::string::npos && (time.netTime == c.times);
        })) << c.page
            << log.Texts().back();
    }
    // The clock is destroyed while its request is under way. Nothing is compared: the frames below
    // just have to pass without the late answer touching the clock that is gone.
    auto gone = std::make_unique<Assets::Scripts::Utility::Clock>();
    gone->Get();
    gone.reset();
    for (int i = 0; i < 20; ++i, std::this_thread::sleep_for(std::chrono::milliseconds(1))) engine::Frame::Step(0.1f);
}
