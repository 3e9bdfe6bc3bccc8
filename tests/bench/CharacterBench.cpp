/*
 * Times the client in a test world: a frame with 200 moving players, a search across a large grid,
 * the choice of a target among 200 enemies, and a thousand calls from a script. Each benchmark
 * builds its world first and hands the repeated work to Measure, which warms it up, times it and
 * reports allocations per iteration. The first three also check that the work had a real result,
 * and report an error if it had none.
 */
#include "app/boot/AppFacade.h"
#include "base/Random.h"
#include "engine/core/Frame.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "platform/SystemSetting.h"
#include "presentation/combat/CharacterUseSkillLogic.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/InterfaceCenter.h"
#include "render/camera/CameraManager.h"
#include "resources/storage/GameConst.h"
#include "script/host/UIEventManager.h"
#include "support/bench/Allocations.h"
#include "support/game/HeadPlate.h"
#include "support/game/TestWorld.h"
#include "support/game/UiTemplates.h"
#include "ui/panels/PanelManager.h"

#include <benchmark/benchmark.h>

using base::Vec3;
using namespace Client;

namespace {

/// Times the work after it has run often enough to be warm, and counts what it allocates.
template<class F>
void Measure(benchmark::State& state, int warmUp, F&& work) {
    // Runs before the counter is read, so buffers that grow during the first passes don't count.
    for (int i = 0; i < warmUp; ++i) work();
    const std::int64_t before = allocations;
    for (auto _ : state) work();
    const auto made = static_cast<double>(allocations - before);
    // The library divides the total by the iterations: 600 allocations in 300 iterations show as
    // 2.
    state.counters["allocations"] = benchmark::Counter(made, benchmark::Counter::kAvgIterations);
}

Vec3 Anywhere() { return {base::Random::Range(2.0f, 62.0f), 0, base::Random::Range(2.0f, 62.0f)}; }

} // namespace

/// Aim: under 1 ms, without allocating. All have a model and a plate over the head, and get a new way every second.
static void FrameWith200Players(benchmark::State& state) {
    TestWorld world;
    AddUiTemplates();
    world.Add("UIRes", "INT STRING INT INT INT\nSystemID Name ResId InsAmount PoolAmount\n11900 RoleHeadPanel 1 9 9");
    HeadPlate::Fill(world.assets->Template(1, "Panel"));
    AppFacade& facade = AppFacade::Instance();
    facade.AddManager<CameraManager>(ManagerConst::Camera);
    facade.AddManager<PanelManager>(ManagerConst::Panel);
    PanelManager::Current()->Init();
    PanelManager::Current()->SetUICloneNum(10);
    world.Enter({32, 0, 32});
    Com::Manager::UIEventManager::Current()->Clear();
    SystemSetting::Instance().IsOpenCreateAllPlayer = true;
    for (std::uint32_t id = 1000; id < 1200; ++id) world.Tell(TestWorld::PlayerAt(id, Anywhere()));
    std::uint32_t frame = 0;
    // At 0.02 s a frame, the 3,000 warm-up frames are a minute of play, in which each player gets
    // sixty new ways.
    Measure(state, 3000, [&] {
        // Takes each fiftieth id, from a start that moves on by one a frame: frame 1 sends 1001,
        // 1051, 1101 and 1151 off, and frame 50 begins at 1000 again. Four players a frame spread
        // the searches evenly, and each has its turn once in 50 frames, which is one second.
        for (std::uint32_t id = 1000 + ++frame % 50; id < 1200; id += 50) {
            Character& player = *FindChar(id);
            if (player.GetActionType() != ACTION_MOVE) player.ChangeAction(ACTION_MOVE);
            player.MoveTo(Anywhere(), true, true);
        }
        engine::Frame::Step(0.02f);
        StageManager::Instance().HeartBeat(ClientLogic::TimeAPI::GetTick());
        Engine::InterfaceCenter::Instance().Update(0.02f);
    });
    // Without plates the frame would do less work than the aim is about. The last player to enter
    // stands for the others.
    if (!FindChar(1199)->HeadPanel()) state.SkipWithError("no plates");
}
BENCHMARK(FrameWith200Players)->Unit(benchmark::kMicrosecond);

/// Aim: under 30 ms, without allocating. Seven walls, open at alternate ends, make the search visit nearly every cell.
static void PathAcrossTheLargestGrid(benchmark::State& state) {
    ManualClock clock;
    ConfigTables tables;
    // True is an open cell. The walls are the columns x = 63, 127 and so on to 447, with a gap at
    // z > 500 in the first, at z < 10 in the second, and so on in turn. Column 511 fits the
    // pattern too, but it is the grid's edge, beyond the goal.
    tables.Add("Grid",
               GridTable(512, [](int x, int z) { return x % 64 != 63 || (x / 64 % 2 == 0 ? z > 500 : z < 10); }));
    PathFinder finder;
    finder.LoadPath(Config().GetRow("Grid", 1));
    // Seven gaps at alternate ends force a turn at each wall, so a way of fewer than eight points
    // can't be the full one.
    const HanleFinishSearch check = [&](const std::vector<Vec3>& way, float, const base::Variant&) {
        if (way.size() < 8) state.SkipWithError("there is no way");
    };
    Measure(state, 1, [&] { finder.Seek(0, {2.5f, 0, 2.5f}, {500.5f, 0, 2.5f}, check); });
}
BENCHMARK(PathAcrossTheLargestGrid)->Unit(benchmark::kMillisecond);

/// Aim: under 5 microseconds, without allocating.
static void TargetAmong200(benchmark::State& state) {
    TestWorld world;
    world.Enter({32, 0, 32});
    for (std::uint32_t id = 1000; id < 1200; ++id) world.AddEnemy(id, Anywhere());
    // The enemies stand at random places, so a search that finds nobody ends in an error and not
    // in a misleading time.
    Measure(state, 1, [&] {
        if (!CharacterUseSkillLogic::FindTarget(TestWorld::Hero(), {1, 0, 0}, 12, 360, -1))
            state.SkipWithError("nobody");
    });
}
BENCHMARK(TargetAmong200)->Unit(benchmark::kMicrosecond);

/// A thousand calls from a script. Aim: the hit points within three times the bare function.
static void FromScripts(benchmark::State& state, const std::string& function, const std::string& argument) {
    TestWorld world;
    world.Enter();
    // The same id that CoolDown passes to GetCD, so that call asks about an entry the client has
    // been told of.
    ClientLogic::PDCDInfo cooling;
    cooling.ID = 5;
    world.Tell(cooling);
    // The yardstick for the others: it reads one number and gives it back, so its time is little
    // more than the crossing from Lua to C++.
    lua_register(world.scripts.Raw(), "Bare", [](lua_State* lua) {
        lua_pushnumber(lua, lua_tonumber(lua, 1));
        return 1;
    });
    // The function is looked up once and kept in a local, so the loop doesn't pay for the walk
    // through the tables in a name with dots. For Bare the loop's body becomes get(100).
    world.scripts.RunText("local get = " + function + " function Thousand() for i = 1, 1000 do get(" + argument +
                          ") end end");
    const script::LuaFunction thousand = world.scripts.GetFunction("Thousand");
    // One iteration is a thousand calls, so a result in microseconds reads as nanoseconds per
    // call.
    Measure(state, 10, [&] { thousand.Call(); });
}
BENCHMARK_CAPTURE(FromScripts, Bare, "Bare", "100")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FromScripts, HitPoints, "LuaInterfaces.BaseInterface.GetObjCurHP", "100")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FromScripts, Position, "LuaInterfaces.WorldMapInterface.GetMainPlayerPos", "")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FromScripts, CoolDown, "LuaInterfaces.SkillInterface.GetCD", "5")->Unit(benchmark::kMicrosecond);
