/*
 * Times casts, fixed steps, character moves and path finding in generated scenes. Scatter and
 * MakeGroundMesh fill the scene for the physics benchmarks, and each benchmark ends with
 * Statics::Reset so that its nodes do not weigh on the next one. Node pointers must not be used
 * after that reset.
 */
#include "base/Random.h"
#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/navigation/NavGraph.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "support/bench/Allocations.h"
#include "support/engine/GroundMesh.h"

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
        // next runs on from round to round, so with 100 moves a node's turn comes again after ten
        // rounds.
        for (std::size_t i = 0; i < moving; ++i) nodes[next++ % nodes.size()]->SetPosition(Somewhere());
        const Vec3 from = Somewhere() + Vec3::Up * 20, way{0.2f, -1, 0.1f};
        const auto start = std::chrono::steady_clock::now();
        hits += static_cast<bool>(Physics::RayCast(from, way, 100));
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    // The share of rays that hit; using the result also keeps the casts from being optimised away.
    state.counters["hits"] = benchmark::Counter(static_cast<double>(hits), benchmark::Counter::kAvgIterations);
    base::Statics::Reset();
}
// With 0 nothing moves between casts, so the difference from 100 is what the moves cost the next
// cast.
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
    // The box is 2 high, so a centre at -1 puts its top at 0.
    ground->SetPosition({0, -1, 0});
    ground->Add<BoxCollider>()->SetSize({500, 2, 500});
    auto* walker = Node::Create("walker")->Add<CharacterController>();
    walker->SetCenter({0, 1, 0});
    float x = 0.05f;
    for (auto _ : state) {
        // Turns round past 90, well inside the ground's half width of 250 and still among the
        // scattered colliders.
        if (std::abs(walker->GetNode()->Position().x) > 90) x = -x;
        // The push of 0.05 down keeps it in touch with the ground, and the drift in z keeps it
        // from walking the same line again.
        walker->Move({x, -0.05f, 0.001f});
    }
    base::Statics::Reset();
}
BENCHMARK(ControllerMove)->Unit(benchmark::kMicrosecond);

/// Aim: under 1 ms a frame for 100 walkers and 30 resting triggers over a ground of 20,000 triangles.
static void CrowdOnAMesh(benchmark::State& state) {
    MakeGroundMesh(100, 1);
    std::vector<CharacterController*> walkers;
    for (int i = 0; i < 130; ++i) {
        Node* node = Node::Create("node");
        node->SetPosition({base::Random::Range(-35.f, 35.f), 1.1f, base::Random::Range(-35.f, 35.f)});
        node->SetLayer(static_cast<int>(i < 100 ? Layer::Monster : Layer::Trigger));
        if (i < 100) {
            walkers.emplace_back(node->Add<CharacterController>())->SetCenter({0, 1, 0});
        } else {
            node->Add<BoxCollider>()->SetSize({10, 6, 10});
            node->Get<Collider>()->SetTrigger(true);
        }
    }
    float heading = 0;
    for (auto _ : state) {
        heading += 0.04f;
        // Each walker walks a circle, a radian out of step with its neighbour in the list: 4 / 30
        // a frame while the heading turns by 0.04 gives a radius of about 3.3, so it stays near
        // its start. The -9 presses it onto the ground.
        for (std::size_t i = 0; i < walkers.size(); ++i)
            walkers[i]->Move(Vec3{4 * std::sin(heading + i), -9, 4 * std::cos(heading + i)} / 30);
        Frame::Step(1 / 30.f);
    }
    base::Statics::Reset();
}
BENCHMARK(CrowdOnAMesh)->Unit(benchmark::kMicrosecond);

/// Aim: a cast that hits after 5 m costs the same however long it was meant to be.
static void SphereCastOverAMesh(benchmark::State& state) {
    MakeGroundMesh(100, 1);
    for (auto _ : state)
        benchmark::DoNotOptimize(Physics::SphereCast({-40, 2, -40}, 0.5f, {1, -0.4f, 1}, state.range(0)));
    base::Statics::Reset();
}
BENCHMARK(SphereCastOverAMesh)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);

/// Aim: under 2 ms from corner to corner of 256 x 256 cells, through walls with a door every 64 cells.
static void PathAcrossAGraph(benchmark::State& state) {
    std::vector<NavGraph::Cell> cells(256 * 256);
    // Eight walls, at z = 16, 48 and so on up to 240, each with doors three cells wide. The wall
    // at z = 16 opens at x = 48 to 50, the one at z = 48 at x = 16 to 18, so the doors of
    // neighbouring walls are 32 apart and the path has to zigzag.
    for (int z = 16; z < 256; z += 32)
        for (int x = 0; x < 256; ++x) cells[z * 256 + x].isWalkable = (x + z) % 64 < 3;
    auto* graph = Node::Create("graph")->Add<NavGraph>();
    graph->Build(256, cells);
    std::vector<Vec3> points;
    const auto find = [&] { graph->FindPath({1, 0, 1}, {254, 0, 254}, NavGraph::End::SnapToCell, false, points); };
    // The first search fills the buffers; points lives outside the lambda so that its memory is
    // used again.
    find();
    const auto before = allocations;
    for (auto _ : state) find();
    state.counters["allocations"] = static_cast<double>(allocations - before);
    base::Statics::Reset();
}
BENCHMARK(PathAcrossAGraph)->Unit(benchmark::kMicrosecond);
