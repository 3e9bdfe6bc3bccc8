/*
 * Times a camera tick after a shake has been started, and the building and the idle frames of a
 * generated map. LargeMap puts the checkpoint rows into the tables once, Build then makes the
 * nodes and loads the checkpoints, and TearDown undoes both, so Build may be called again only
 * after TearDown.
 */
#include "common/framework/Man.h"
#include "engine/physics/Collider.h"
#include "render/camera/CamShake.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/tables/OtherConfig.h"
#include "support/bench/Allocations.h"
#include "support/game/Arena.h"
#include "world/level/CheckpointConfig.h"
#include "world/level/CheckpointManager.h"
#include "world/level/LevelTriggers.h"
#include "world/level/MarkSceneObject.h"

#include <benchmark/benchmark.h>

using engine::Node;

namespace {

void TickCamera(benchmark::State& state) {
    Arena arena;
    auto& camera = *CamerasManager::Current();
    camera.SetTarget(&arena.SpawnPlayer());
    camera.SetCameraMod(static_cast<Engine::Camera::CAMERA_MOD>(state.range()), true);
    camera.Shake().StartShake(1, 0, 0.5f, false);
    arena.Step(1);
    const auto before = allocations;
    for (auto _ : state) camera.Tick(Arena::FrameTime);
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(TickCamera)->Arg(1)->Arg(2);

/// 50 checkpoints, 30 triggers and 500 marked objects.
class LargeMap {
public:
    LargeMap() {
        std::string rows;
        // Replace puts the id at each #, so #0 reads as ten times the id: checkpoint 3 has object
        // 3 as its trigger and activates object 30, and checkpoint 50 activates object 500, the
        // last marked one.
        for (int id = 1; id <= 50; ++id)
            rows +=
                base::Replace(R"(,{"class": "CheckpointTriggerActionConfigItem", "cpType": "CheckpointTriggerAction",
                "ID": #, "Name": "gate#", "trigger": #, "doneActive": {"actives": [{"actives": [{"ID": #0}]}]}})",
                              "#", std::to_string(id));
        // Leads from 1, which Build passes to LoadMapCp, to 7, the mapID of the checkpoint data.
        AddToTable<OtherConfig>(R"({"StageMap": {"1": 7}})");
        // Each row begins with a comma; substr drops the first one.
        AddToTable<CheckpointConfig>(R"({"dataList": [{"mapID": 7, "Name": "large", "checkpoints": [)" +
                                     rows.substr(1) + "]}]}");
    }
    void Build() {
        root_ = Node::Create("Map");
        // The tree stays inactive until the components are in place and the marked ones have their
        // ID.
        root_->SetActive(false);
        for (int id = 1; id <= 530; ++id) {
            Node* node = Node::Create("placed", root_);
            // A grid 23 wide with 3 between neighbours: node 50 lands at x 12, z 6.
            node->SetPosition({static_cast<float>(id % 23 * 3), 2, static_cast<float>(id / 23 * 3)});
            if (id <= 50 || id > 500) node->Add<engine::BoxCollider>();
            if (id <= 500)
                node->Add<MarkSceneObject>()->ID = id;
            else
                node->Add<ActiveTrigger>();
        }
        root_->SetActive(true);
        Man::Checkpoint()->LoadMapCp(1);
    }
    void TearDown() {
        Man::Checkpoint()->UnloadMapCp();
        engine::DestroyNow(root_);
    }

    Arena arena;

private:
    Node* root_ = nullptr;
};

void BuildMap(benchmark::State& state) {
    LargeMap map;
    for (auto _ : state) {
        map.Build();
        state.PauseTiming();
        map.TearDown();
        state.ResumeTiming();
    }
}
BENCHMARK(BuildMap)->Unit(benchmark::kMillisecond);

void IdleMap(benchmark::State& state) {
    LargeMap map;
    map.Build();
    map.arena.Step(1);
    for (auto _ : state) map.arena.Step();
}
BENCHMARK(IdleMap)->Unit(benchmark::kMicrosecond);

} // namespace
