/*
 * Times one frame of a fight while 200 slow bullets are in flight and reports the average number
 * of allocations per frame. The bullets are created and stepped before the count starts, so their
 * set-up is in neither figure.
 */
#include "common/framework/Man.h"
#include "support/bench/Allocations.h"
#include "support/game/Fight.h"
#include "world/magic/MagicObject.h"
#include "world/magic/MagicObjectManager.h"

#include <benchmark/benchmark.h>

namespace {

/// Under 0.5 ms, without an allocation. They creep, so that they stay over the arena.
void FrameWith200Bullets(benchmark::State& state) {
    Fight fight;
    Fight::AddScript<MagicObjectConfig>(
        1, "MagicFlashBullet",
        R"("bulletID": 9101, "radiusuCorrect": 0.5, "moveSpeed": 0.01, "maxMoveLength": 1000, "hitWallDestroy": true)");
    fight.LineUp(false, {{0, 0, 2}, {0, 0, -2}, {4, 0, 0}});
    // The float index spaces them 0.2 apart: x runs from -20 to 19.8.
    for (float i = 0; i < 200; ++i)
        Man::Magic()
            ->CreatMagicObject(&fight.Caster(), 1, {i / 5 - 20, 1, 5}, {})
            ->SetCheckValue(fight.Caster().Group(), CheckTargetType::Enemy);
    fight.Step(5);
    const std::int64_t before = allocations;
    for (auto _ : state) fight.Step();
    state.counters["allocations"] = {static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations};
    if (Man::Magic()->Count() != 200) state.SkipWithError("some have ended");
}
BENCHMARK(FrameWith200Bullets);

} // namespace
