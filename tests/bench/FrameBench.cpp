#include "base/Statics.h"
#include "engine/Frame.h"
#include "engine/Node.h"
#include "support/bench/Allocations.h"

#include <benchmark/benchmark.h>

namespace {

using namespace engine;

struct Idle : Component {};

struct Turning : Component {
    Turning() { Wants(EachFrame); }
    void OnFrame() override { angle += 1; }
    float angle = 0;
};

/// 10,000 nodes with an idle component, 2,000 with one that updates.
void RunFrame(benchmark::State& state) {
    for (int i = 0; i < 12'000; ++i) {
        Node* node = Node::Create("n");
        if (i % 6 == 0)
            node->Add<Turning>();
        else
            node->Add<Idle>();
    }
    Frame::Step(0.016f);
    const std::size_t before = allocations;
    for (auto _ : state) Frame::Step(0.016f);
    state.counters["allocations"] = static_cast<double>(allocations - before);
    base::Statics::Reset();
}
BENCHMARK(RunFrame)->Unit(benchmark::kMicrosecond);

/// A deep tree whose root moves, with every pose read afterwards.
void MoveTree(benchmark::State& state) {
    Node* root = Node::Create("root");
    std::vector<Node*> nodes{root};
    for (std::size_t i = 0; i < 1000; ++i) nodes.push_back(Node::Create("n", nodes[i / 4]));
    float angle = 0;
    for (auto _ : state) {
        root->SetEulerAngles({0, angle += 1, 0});
        Vec3 sum;
        for (const Node* node : nodes) sum += node->Position();
        benchmark::DoNotOptimize(sum);
    }
    base::Statics::Reset();
}
BENCHMARK(MoveTree)->Unit(benchmark::kMicrosecond);

} // namespace
