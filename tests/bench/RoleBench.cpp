/*
 * Times a frame with a hundred monsters that run, stand or watch, and a search for the closest
 * enemy. Crowd builds the arena and spawns everyone, and Measure runs the step 50 times before it
 * averages the allocations over the timed ones.
 */
#include "base/Statics.h"
#include "support/bench/Allocations.h"
#include "support/game/Arena.h"
#include "world/ai/BaseAI.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/RoleDataElement.h"
#include "world/targeting/TargetCollector.h"

#include <benchmark/benchmark.h>

using base::Vec3;

namespace {

/// A hundred monsters, three metres apart, and the player beside them.
struct Crowd {
    // row goes to each monster as it is spawned; prepare runs after the arena exists and before
    // anyone is spawned, so it can add the table data that row refers to.
    explicit Crowd(const std::string& row = {}, const std::function<void()>& prepare = {}) {
        base::Statics::Reset();
        arena.emplace();
        if (prepare) prepare();
        player = &arena->SpawnPlayer({1.5f, 0, 1.5f});
        // Ten by ten, from -15 to 12 in x and z: monster 57 stands at (6, 0). The player at (1.5,
        // 1.5) is in the middle of four of them, about 2.1 from each.
        for (int i = 0; i < 100; ++i)
            monsters.push_back(&arena->SpawnMonster(
                {static_cast<float>(i % 10) * 3 - 15, 0, static_cast<float>(i / 10) * 3 - 15}, {.row = row}));
        arena->Step(1);
    }
    // Optional, so that the arena is made after the reset and not before it.
    std::optional<Arena> arena;
    Role* player = nullptr;
    std::vector<Role*> monsters;
};

template<class F>
void Measure(benchmark::State& state, F&& step) {
    for (int i = 0; i < 50; ++i) step();
    const std::int64_t before = allocations;
    for (auto _ : state) step();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}

void FrameOfWalkingRoles(benchmark::State& state) {
    Crowd crowd;
    Vec3 way = Vec3::Right;
    for (Role* role : crowd.monsters) {
        role->Data().CurrentDirection = way;
        role->Behavior().Start<Run>();
    }
    Measure(state, [&] {
        // Two degrees a frame make a full circle in 180 frames, so the crowd keeps near its place
        // however long the run is.
        way = base::Quat::Euler({0, 2, 0}) * way;
        for (Role* role : crowd.monsters) role->Data().CurrentDirection = way;
        crowd.arena->Step();
    });
}

void FrameOfStandingRoles(benchmark::State& state) {
    Crowd crowd;
    Measure(state, [&] { crowd.arena->Step(); });
}

void FrameOfWatchingMonsters(benchmark::State& state) {
    // AIRule 5 names the entry added here. The player is near some monsters and far from others:
    // the one in the corner at (-15, -15) is about 23 away.
    Crowd crowd(R"("AIRule": 5)", [] {
        AddToTable<AIConfigX>(
            R"({"data": {"5": {"class": "AIEnemyJZData", "id": 5, "scriptType": "AIEnemyJZ", "findTargetDis": 10, "lostTargetDis": 15, "remoteFollowDis": 15}}})");
    });
    Measure(state, [&] { crowd.arena->Step(); });
}

void ClosestEnemy(benchmark::State& state) {
    Crowd crowd;
    const TargetCollector& targets = TargetCollector::Instance();
    Measure(state, [&] {
        benchmark::DoNotOptimize(targets.FindClosestTargetableEnemy(*crowd.player, 8, Vec3::Forward, 90, 0));
    });
}

} // namespace

BENCHMARK(FrameOfWalkingRoles)->Unit(benchmark::kMillisecond); // aim: under 1 ms, no allocations
BENCHMARK(FrameOfStandingRoles)->Unit(benchmark::kMillisecond);
BENCHMARK(FrameOfWatchingMonsters)->Unit(benchmark::kMillisecond); // aim: under 0.2 ms more, no allocations
BENCHMARK(ClosestEnemy);                                           // aim: under 2 µs, no allocations
