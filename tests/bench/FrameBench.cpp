#include "base/Statics.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/DefaultControls.h"
#include "engine/core/Frame.h"
#include "engine/core/Routine.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/playback/Animator.h"
#include "engine/render/Camera.h"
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

/// Times frames, and fails when one of them allocates.
void MeasureFrames(benchmark::State& state) {
    for (int i = 0; i < 10; ++i) Frame::Step(0.016f); // the lists find their sizes
    const std::int64_t before = allocations;
    for (auto _ : state) Frame::Step(0.016f);
    const std::int64_t made = allocations - before;
    state.counters["allocations"] = static_cast<double>(made);
    if (made != 0) state.SkipWithError("a frame allocates");
    base::Statics::Reset();
}

/// Aim: under 0.1 ms for 10,000 nodes with an idle component and 2,000 with one that updates.
void RunFrame(benchmark::State& state) {
    for (int i = 0; i < 12'000; ++i) {
        Node* node = Node::Create("n");
        if (i % 6 == 0)
            node->Add<Turning>();
        else
            node->Add<Idle>();
    }
    MeasureFrames(state);
}
BENCHMARK(RunFrame)->Unit(benchmark::kMicrosecond);

Routine WaitForEver() {
    while (true) co_await NextFrame{};
}

/// A little of everything that joins the frame: cameras, a canvas, bodies in touch, clips, routines.
void RunFrameOfAllStages(benchmark::State& state) {
    for (int i = 0; i < 2; ++i) Node::Create("camera")->Add<Camera>();
    Node* canvas = Node::Create("canvas");
    canvas->Add<Canvas>();
    DefaultControls::Button("button")->SetParent(canvas);
    Node::Create("ground")->Add<BoxCollider>()->SetSize({100, 1, 100});
    auto* controller = NewAsset<AnimatorController>();
    controller->states = {{"idle", NewAsset<AnimationClip>()}};
    for (int i = 0; i < 20; ++i) {
        Node* role = Node::Create("role");
        role->SetPosition({2.0f * static_cast<float>(i), 1, 0});
        role->Add<SphereCollider>();
        role->Add<Rigidbody>();
        role->Add<Animator>()->SetController(controller);
        role->Add<Turning>()->StartRoutine(WaitForEver());
    }
    MeasureFrames(state);
}
BENCHMARK(RunFrameOfAllStages)->Unit(benchmark::kMicrosecond);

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
