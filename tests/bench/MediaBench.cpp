/*
 * Times a resource request, a frame with effects and sounds, and calls from a script into native
 * functions. World sets up the framework with test assets and empty tables for the first two,
 * while ScriptCall needs only a table and a script state. All three go through Measure, which
 * averages the allocations over the iterations.
 */
#include "api/Register.h"
#include "api/tables/DBCInterface.h"
#include "common/framework/Framework.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "media/effects/EffectManager.h"
#include "media/sound/MediaManager.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "script/binding/State.h"
#include "support/bench/Allocations.h"
#include "support/game/LocalTables.h"
#include "support/game/TestMedia.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/ManualClock.h"
#include "world/Register.h"

#include <benchmark/benchmark.h>

namespace {

struct World : ManualClock {
    // The framework is initialised last, when its registrations, the assets and the tables are in
    // place.
    World() {
        RegisterWorldFramework();
        assets = std::make_unique<TestAssets>();
        InstallEmptyTables();
        Framework::Instance().OnInitialize();
    }
    std::unique_ptr<TestAssets> assets;
};

/// After it has run a while.
template<class F>
void Measure(benchmark::State& state, F&& step) {
    // Lets pools and buffers reach their size first, so that the count covers the steady state.
    for (int i = 0; i < 200; ++i) step();
    const std::int64_t before = allocations;
    for (auto _ : state) step();
    state.counters["allocations"] = {static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations};
}

/// Under 200 ns, without an allocation.
void RequestForALoadedResource(benchmark::State& state) {
    World world;
    world.assets->Template(1, "Thing");
    auto& requests = Com::Res::ResourceRequestManager::Instance();
    const Com::Res::OnGetResource take = [](int, engine::Object* res, const base::Variant&) {
        benchmark::DoNotOptimize(res);
    };
    // Never returned, so one request for the resource stays open while the timed pairs come and
    // go.
    requests.GetRequest(1, take);
    Measure(state, [&] { requests.ReturnRequest(requests.GetRequest(1, take)); });
}
BENCHMARK(RequestForALoadedResource);

/// Under 0.1 ms, without an allocation.
void FrameWith100EffectsAnd20Sounds(benchmark::State& state) {
    World world;
    AddTestEffect(*world.assets, 1);
    AddTestSound(*world.assets, 2, 1e7f);
    for (int i = 0; i < 100; ++i) Man::Effect()->CreatEffect(1);
    for (int i = 0; i < 20; ++i) Man::Media()->PlaySimpleSound(SOUND_TYPE::FX, {}, 2, 1);
    Measure(state, [] { engine::Frame::Step(1 / 60.0f); });
    if (Man::Effect()->LiveCount() != 100 || Man::Media()->LiveCount() != 20) state.SkipWithError("some have ended");
}
BENCHMARK(FrameWith100EffectsAnd20Sounds);

/// A cell may take three times as long as the bare function.
void ScriptCall(benchmark::State& state, const std::string& call) {
    ConfigTables tables;
    tables.Add("Sample", "INT INT\nID Value\n1 7");
    script::State lua;
    LuaInterfaces::DBCInterface::Register(lua);
    // A raw Lua function that adds two numbers, the yardstick for the bound call.
    lua_register(lua.Raw(), "bare", [](lua_State* raw) {
        lua_pushnumber(raw, luaL_checknumber(raw, 1) + luaL_checknumber(raw, 2));
        return 1;
    });
    // Locals become upvalues of loop, so the timed code does no global or table lookups for them;
    // call may use i, bare, cell, row and key.
    lua.RunText("local D, bare = LuaInterfaces.DBCInterface, bare\n"
                "local cell, row, key = D.GetConfigInt, D.GetTableConf('Sample', 1), D.ConvertStringKey('Value')\n"
                "function loop() for i = 1, 1000 do " +
                call + " end end");
    const script::LuaFunction loop = lua.GetFunction("loop");
    Measure(state, [&] { loop.Call(); });
    // Each iteration runs the call 1000 times, so the item rate is per call, while the allocations
    // counter is per 1000 calls.
    state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK_CAPTURE(ScriptCall, BareFunction, "bare(i, key)");
BENCHMARK_CAPTURE(ScriptCall, CellById, "cell(row, key)");

} // namespace
