#include "base/Random.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"

#include <benchmark/benchmark.h>
#include <chrono>

using namespace engine;

namespace {

Vec3 Somewhere() {
    return {base::Random::Range(-100.0f, 100.0f), base::Random::Range(0.0f, 10.0f),
            base::Random::Range(-100.0f, 100.0f)};
}

/// A map's worth of colliders.
std::vector<Node*> Scatter(int count) {
    std::vector<Node*> nodes;
    Node* parent = Node::Create("parent");
    for (int i = 0; i < count; ++i) {
        Node* node = Node::Create("collider", parent);
        node->SetPosition(Somewhere());
        node->SetEulerAngles({0, base::Random::Range(0.0f, 360.0f), 0});
        if (i % 3 == 0) node->Add<BoxCollider>();
        if (i % 3 == 1) node->Add<SphereCollider>();
        if (i % 3 == 2) node->Add<CapsuleCollider>();
        nodes.push_back(node);
    }
    return nodes;
}

} // namespace

/// Aim: under 5 microseconds for 1,000 colliders of which 100 moved since the last cast. Only the cast is timed.
static void RayAfterMoves(benchmark::State& state) {
    const std::vector<Node*> nodes = Scatter(1000);
    const auto moving = static_cast<std::size_t>(state.range(0));
    std::size_t next = 0, hits = 0;
    for (auto _ : state) {
        for (std::size_t i = 0; i < moving; ++i) nodes[next++ % nodes.size()]->SetPosition(Somewhere());
        const Vec3 from = Somewhere() + Vec3::Up * 20, way{0.2f, -1, 0.1f};
        const auto start = std::chrono::steady_clock::now();
        hits += static_cast<bool>(Physics::RayCast(from, way, 100));
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["hits"] = benchmark::Counter(static_cast<double>(hits), benchmark::Counter::kAvgIterations);
    base::Statics::Reset();
}
BENCHMARK(RayAfterMoves)->Arg(0)->Arg(100)->UseManualTime()->Unit(benchmark::kMicrosecond);

/// A fixed step over a map on which some triggers move.
static void StepWithTriggers(benchmark::State& state) {
    const std::vector<Node*> nodes = Scatter(1000);
    for (std::size_t i = 0; i < 100; ++i) nodes[i]->Get<Collider>()->SetTrigger(true);
    for (auto _ : state) {
        for (std::size_t i = 0; i < 100; ++i) nodes[i]->SetPosition(nodes[i]->Position() + Vec3{0.05f, 0, 0});
        Frame::Step(0.02f);
    }
    base::Statics::Reset();
}
BENCHMARK(StepWithTriggers)->Unit(benchmark::kMicrosecond);

/// One walker's move among them.
static void ControllerMove(benchmark::State& state) {
    Scatter(1000);
    Node* ground = Node::Create("ground");
    ground->SetPosition({0, -1, 0});
    ground->Add<BoxCollider>()->SetSize({500, 2, 500});
    auto* walker = Node::Create("walker")->Add<CharacterController>();
    walker->SetCenter({0, 1, 0});
    float x = 0.05f;
    for (auto _ : state) {
        if (std::abs(walker->GetNode()->Position().x) > 90) x = -x;
        walker->Move({x, -0.05f, 0.001f});
    }
    base::Statics::Reset();
}
BENCHMARK(ControllerMove)->Unit(benchmark::kMicrosecond);
