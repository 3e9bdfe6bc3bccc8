/*
 * Keeps one node for the debug displays, which ShowFPS has made if it is missing, and runs the
 * cleanup as a routine that waits for the engine's unloading before it collects.
 */
#include "common/time/PerfMonitorManager.h"

#include "common/objects/SceneComponents.h"
#include "common/time/FPSBehaviour.h"
#include "engine/assets/Bundle.h"

namespace {

// Both delegates are taken by value, because the routine outlives the StartGC call that passes
// them.
engine::Routine Tidy(base::Delegate<void()> collect, base::Delegate<void()> callback) {
    const auto unloading = engine::UnloadUnusedAssets();
    co_await unloading;
    collect();
    callback();
}

} // namespace

void PerfMonitorManager::Initialize(base::Ref<engine::Node> root) {
    if (!mOperateRoot) mOperateRoot = engine::Node::Create("PerfMonitor");
    // Without a root the node keeps whatever parent it has.
    if (root) mOperateRoot->SetParent(root.Get());
    mOperateRoot->SetPosition({0, 0, 20});
}

void PerfMonitorManager::ShowFPS() {
    if (FPS) return FPS->SetEnabled(!FPS->IsEnabled());
    if (!mOperateRoot) Initialize({});
    FPS = mOperateRoot->GetOrAdd<FPSBehaviour>();
    FPS->SetEnabled(true);
}

void PerfMonitorManager::StartGC(CallBack callback) {
    running_.Stop();
    running_ = Common::CoroutineManager::Instance()->StartRoutine(Tidy(collect, std::move(callback)));
}
