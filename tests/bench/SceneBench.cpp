#include "base/Random.h"
#include "presentation/scene/SceneCuller.h"
#include "support/bench/Allocations.h"
#include "support/game/TestScene.h"
#include "world/actions/ActionController.h"

#include <benchmark/benchmark.h>

using base::Vec3;
using namespace Engine::Characters;

namespace {

struct Hero final : CsCharacter {
    bool IsMainPlayer() const override { return true; }
};

/// Times the work after it has run often enough to be warm, and counts what it allocates.
template<class F>
void Measure(benchmark::State& state, int warmUp, F&& work) {
    for (int i = 0; i < warmUp; ++i) work();
    const std::int64_t before = allocations;
    for (auto _ : state) work();
    const auto made = static_cast<double>(allocations - before);
    state.counters["allocations"] = benchmark::Counter(made, benchmark::Counter::kAvgIterations);
}

} // namespace

/// Aim: under 0.5 ms a frame, without allocating. Each avatar runs, and attacks every two seconds.
static void WalkingAvatars(benchmark::State& state) {
    TestScene world;
    world.Open();
    std::vector<Hero> heroes(200); // so that every one of them ticks in every frame
    std::uint32_t id = 0;
    for (Hero& hero : heroes) {
        world.mainPlayer = CsCharacterManager::Instance().CreateChar(++id, TestModels::Hero, &hero, true, false);
        hero.SetMoveSpeed(4);
    }
    world.Step(0.02f, 400);
    std::size_t frame = 0;
    Measure(state, 300, [&] {
        for (std::size_t i = ++frame % 50; i < heroes.size(); i += 50) {
            if ((frame + i) / 50 % 2 == 0) {
                heroes[i].SetMotion(PLAYER_MOTION_TEST_ACTION, TestModels::Attack, 0);
            } else {
                heroes[i].MoveTo({base::Random::Range(-50.0f, 50.0f), 0, base::Random::Range(-50.0f, 50.0f)}, false,
                                 true);
                heroes[i].SetMotion(PLAYER_MOTION_TEMPLATE, static_cast<int>(Engine::ACTION_TYPE::RUN), 0);
            }
        }
        world.Step(0.02f);
    });
}
BENCHMARK(WalkingAvatars)->Unit(benchmark::kMicrosecond);

/// Aim: under 100 ns for an idling avatar, without allocating.
static void ActionControllerTick(benchmark::State& state) {
    TestScene world;
    world.Open();
    Com::GameAction::ActionController& player = world.NewAvatar().ActionPlayer();
    Measure(state, 1, [&] { player.Tick(0.02f); });
}
BENCHMARK(ActionControllerTick);

/// Aim: under 0.1 ms for 5,000 rows while the camera circles, without allocating.
static void CullPass(benchmark::State& state) {
    TestScene world;
    std::string rows = "INT FLOAT FLOAT FLOAT FLOAT\nID BoundMinX BoundMaxX BoundMinZ BoundMaxZ\n";
    for (int i = 1; i <= 5000; ++i) {
        const int x = base::Random::Range(-250, 250), z = base::Random::Range(-250, 250);
        rows += base::Format("{0} {1} {2} {3} {4}\n", i, x, x + 4, z, z + 4);
    }
    world.Add("Static", rows);
    world.Open();
    world.scene->AddSceneTable("Static", ClientLogic::LogicClientConfig::Instance()->GetTable("Static"));
    Engine::Scene::SceneCuller& culler = *world.scene->GetCuller();
    culler.AddSceneTableObj();
    culler.Start();
    float angle = 0;
    Measure(state, 720, [&] { culler.UpdateCull(base::Quat::Euler(0, angle += 0.5f, 0) * Vec3{150, 0, 0}); });
}
BENCHMARK(CullPass)->Unit(benchmark::kMicrosecond);
