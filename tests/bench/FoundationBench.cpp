/*
 * Times the services beneath the game: timers, an object pool, events sent as text, tests of
 * areas, and the preferences. Four of the five set the shared allocation counter to zero just
 * before the loop and report what the loop added, as a total. The benchmarks of timers, events and
 * preferences reset the statics at the end, so that what they registered or stored doesn't weigh
 * on the next one.
 */
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "common/geometry/VexaMathExpand.h"
#include "common/nodes/TransformTool.h"
#include "common/pools/GeneralPool.h"
#include "common/time/Timer.h"
#include "engine/core/Frame.h"
#include "engine/device/Application.h"
#include "engine/device/Preferences.h"
#include "support/base/TempFolder.h"
#include "support/bench/Allocations.h"

#include <benchmark/benchmark.h>

namespace {

// Both hooks only set a number, so a round trip costs little beyond the pool's own work.
struct Request : Common::IPoolObject, base::Tracked {
    void Spwan() override { id = 0; }
    void Recycle() override { id = -1; }
    int id = 0;
};

void BeatTimers(benchmark::State& state) {
    int calls = 0;
    // Intervals from 0 to 1.98 s in steps of 0.02, with twenty timers for each: timer 150 gets 50
    // / 50 = 1 s. This spreads the calls over the frames, as in play, where they don't all fall
    // due at once.
    for (int i = 0; i < 2000; ++i)
        Utils::IntervalTimer::Create(static_cast<float>(i % 100) / 50, [&calls](Utils::Timer&) { ++calls; });
    engine::Frame::Step(0.02f);
    allocations = 0;
    for (auto _ : state) engine::Frame::Step(0.02f);
    state.counters["allocations"] = static_cast<double>(allocations);
    // The timers' callbacks refer to the local calls, so they have to go before this function
    // returns.
    base::Statics::Reset();
}

void PoolRoundTrips(benchmark::State& state) {
    ClientLogic::TimeAPI::Init();
    Common::GeneralPool<Request> pool(10);
    // Only one object is out at a time, so ten made in advance are enough for all 10,000 rounds.
    pool.PreWarm(10);
    allocations = 0;
    for (auto _ : state)
        for (int i = 0; i < 10'000; ++i) {
            auto request = pool.Create();
            request->id = i;
            // Moved and not copied, so no handle is left here to an object that the pool may give
            // out again.
            pool.Release(std::move(request));
        }
    state.counters["allocations"] = static_cast<double>(allocations);
}

void SendTextEvents(benchmark::State& state) {
    EventManager& bus = Man::Event();
    int sum = 0;
    bus.Register(EventDefine::RoleUseSkill,
                 [&sum](EventDefine, const base::VariantList& param) { sum += param[0].ToInt32(); });
    const auto frame = [&] {
        // Odd rounds name the event by number and even ones by name, so the time covers both ways
        // of reading a text, 500 of each per frame.
        for (int i = 0; i < 1000; ++i) bus.Send(i % 2 ? "107(17,240116)" : "RoleUseSkill(17,Active)");
        engine::Frame::Step(0.02f);
    };
    // One full frame before the count, so that buffers have reached their size.
    frame();
    allocations = 0;
    for (auto _ : state) frame();
    state.counters["allocations"] = static_cast<double>(allocations);
    base::Statics::Reset();
}

/// A target of a query, tested against each kind of area, and a step along a path.
void TestAreas(benchmark::State& state) {
    using base::Vec3;
    const Vec3 corners[] = {{-2, 0, 0}, {2, 0, 0}, {2, 0, 8}, {-2, 0, 8}};
    int found = 0;
    float step = 0;
    allocations = 0;
    for (auto _ : state) {
        // A step of 0.37 radians doesn't divide the circle evenly, so the targets fall inside and
        // outside the areas in changing order. They stay 7 from the centre, within the radius of
        // 8, so in the sectors the angle decides.
        step += 0.37f;
        const Vec3 target = Vec3{std::sin(step), 0, std::cos(step)} * 7;
        found += TransformTool::CycleInRect(target, 0.5f, corners[0], corners[1], corners[2], corners[3]);
        found += TransformTool::CycleInSectorAreaXZ(target, 0.5f, {}, Vec3::Forward, 8, 60);
        found += TransformTool::CycleInSector(target, 0.5f, {}, Vec3::Forward, 8, 60);
        found += VexaMathExpand::PointOnPath(corners, 0.6f).x > 0;
    }
    benchmark::DoNotOptimize(found);
    state.counters["allocations"] = static_cast<double>(allocations);
}

/// A start that reads the player's store, and a frame that writes it.
void ReadAndWritePreferences(benchmark::State& state) {
    const TempFolder folder;
    engine::Application::Get().persistentFolder = folder.Path();
    for (int i = 0; i < state.range(0); ++i) engine::Preferences::Get().SetInt("mark" + std::to_string(i), i);
    // Lets a frame pass after the marks are set, so that writing them isn't part of the first
    // timed round.
    engine::Frame::Step(0.02f);
    for (auto _ : state) {
        // A new object for each round, so its construction and its end both fall into the timed
        // part.
        engine::Preferences next;
        next.SetInt("starts", next.GetInt("starts") + 1);
    }
    // Gives the library the N of this run. Complexity() fits the growth from the runs between
    // 1,000 and 16,000 marks.
    state.SetComplexityN(state.range(0));
    base::Statics::Reset();
}

} // namespace

BENCHMARK(ReadAndWritePreferences)->Range(1000, 16'000)->Complexity()->Unit(benchmark::kMillisecond); // aim: N lg N
BENCHMARK(SendTextEvents)->Unit(benchmark::kMicrosecond); // aim: under 500, without allocations
BENCHMARK(BeatTimers)->Unit(benchmark::kMicrosecond);     // the same
BENCHMARK(PoolRoundTrips)->Unit(benchmark::kMicrosecond); // the same
BENCHMARK(TestAreas);                                     // without allocations
