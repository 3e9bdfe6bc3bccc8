/*
 * Times whole client frames while 25, 100 or 400 added roles fight in the crypt. The program
 * starts against a sample world and runs until the player has arrived and the story is over; then
 * the hall is filled, the fight gets going, and 600 frames are timed. The clock is set by hand and
 * the frame length is fixed, so a slow machine plays the same game time per frame as a fast one.
 */
#include "base/Clock.h"
#include "base/Statics.h"
#include "client/Program.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "sample/SampleWorld.h"
#include "support/base/TempFolder.h"
#include "support/bench/Allocations.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleManager.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

namespace {

constexpr float FrameLength = 1 / 30.0f;

void Play(float seconds) {
    for (; seconds > 0; seconds -= FrameLength) engine::Frame::Step(FrameLength);
}

// With ten million hit points hardly anyone dies, so the crowd keeps its size while it is timed.
// The maximum is raised first, so the HP doesn't exceed it.
void MakeTough(Role& role) {
    role.Attribute().SetBaseAttr(EnumComAttr_MAX_HP, 1e7f);
    role.Attribute().SetHP(1e7f);
}

} // namespace

/// Aim: with 100 roles 3.3 ms for the whole client's frame, and the slowest in a hundred under 8 ms. Skeletons, archers
/// and a few wardens fight in the crypt's hall, half of them on the side of the player.
static void CrowdInTheCrypt(benchmark::State& state) {
    const TempFolder root;
    base::Clock::SetManual(5000, 1'700'000'000'000);
    sample::SampleWorld world({.firstMap = sample::Crypt}, root / "package");
    StartProgram({.package = root / "package", .storage = root / "storage"});
    // The limit ends a start that hangs: 50,000 sleeps of 300 microseconds are at least 15
    // seconds.
    for (int frame = 0; frame < 50'000 && world.Player().At() != sample::Station::Crypt; ++frame) {
        engine::Frame::Step(FrameLength);
        std::this_thread::sleep_for(std::chrono::microseconds(300)); // sockets take their own time
    }
    if (world.Player().At() != sample::Station::Crypt) return state.SkipWithError("the player doesn't get there");
    Play(7); // the story
    MakeTough(*Man::Roles()->Current());
    constexpr int Skeleton = 11, Archer = 12, Warden = 13;
    for (int i = 0; i < state.range(0); ++i) {
        // Scatters the roles without chance, so that runs can be compared. Role 13 gets x = 2 + 11
        // * 0.2 = 4.2 and z = 9 + 23 * 0.2 = 13.6. The pattern repeats after 240 roles.
        const base::Vec3 place(2 + i * 7 % 80 * 0.2f, 0, 9 + i * 11 % 60 * 0.2f);
        // The warden is tested first, so role 75, which fits both rules, is one. A hundred roles
        // make 4 wardens, 32 archers and 64 skeletons.
        Role* role = Man::Roles()->CreatRole(i % 25 == 0 ? Warden : i % 3 == 0 ? Archer : Skeleton, place, {}, true);
        if (i % 2 == 1) role->SetGroup(GroupType::Player);
    }
    Play(0.5f);
    for (const auto& role : Man::Roles()->Roles()) MakeTough(*role);
    Play(10);

    std::vector<double> times;
    // Room for all the times, or the growth of this list would count among the frame's
    // allocations.
    times.reserve(static_cast<std::size_t>(state.max_iterations));
    const std::int64_t before = allocations;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        engine::Frame::Step(FrameLength);
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
    std::ranges::sort(times);
    // Of 600 sorted times this is index 594, with five slower frames behind it.
    state.counters["slowest_in_100_ms"] = times[times.size() * 99 / 100];
    state.counters["roles"] = static_cast<double>(Man::Roles()->Roles().size());
    base::Statics::Reset();
}
BENCHMARK(CrowdInTheCrypt)->Arg(25)->Arg(100)->Arg(400)->Iterations(600)->Unit(benchmark::kMillisecond);
