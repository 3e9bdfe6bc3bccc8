#include "resources/bundles/EngineObjectManager.h"

#include "engine/core/Instantiate.h"
#include "resources/bundles/ResourceManager.h"

namespace Com::Res {

int EngineObjectManager::Borrow(int resID, engine::Object*& object) {
    ResourceManager& resources = ResourceManager::Instance();
    object = resources.GetLoadedObject(resID);
    if (!object) return 0;
    resources.AddUseCount(resID, 1);
    const int useID = ids_.GeneratIntID();
    borrowed_[useID] = resID;
    return useID;
}

void EngineObjectManager::ReturnEngineObject(int& useID, float delay) {
    const auto found = borrowed_.find(std::exchange(useID, 0));
    if (found == borrowed_.end()) return;
    const int resID = found->second;
    borrowed_.erase(found);
    ResourceManager::Instance().AddUseCount(resID, -1);
    StartDelay(resID, delay);
}

void EngineObjectManager::StartDelay(int resID, float delay) { delays_[resID] = delay < 0 ? minDelay_ : delay; }

void EngineObjectManager::Tick(float delta) {
    std::vector<int> unused;
    for (auto& [resID, left] : delays_)
        if ((left -= delta) <= 0) unused.push_back(resID);
    ResourceManager& resources = ResourceManager::Instance();
    for (const int resID : unused) {
        delays_.erase(resID);
        if (resources.UseCount(resID) == 0) resources.Unload(resID);
    }
}

GameObjectManager::GameObjectManager() { GameObjectSource::Set(this); }
GameObjectManager::~GameObjectManager() { GameObjectSource::Set(nullptr); }

engine::Node* GameObjectManager::Creat(int id) {
    engine::Node* source = nullptr;
    int useID = EngineObjectManager::Instance().GetEngineObject(id, source);
    if (!source) {
        EngineObjectManager::Instance().ReturnEngineObject(useID);
        return nullptr;
    }
    engine::Node* node = engine::Instantiate(*source);
    node->KeepAcrossSceneLoads();
    uses_[node->InstanceId()] = useID;
    return node;
}

void GameObjectManager::Destroy(base::Ref<engine::Node>& go, float resTime) {
    if (!go) return;
    if (const auto use = uses_.find(go->InstanceId()); use != uses_.end()) {
        EngineObjectManager::Instance().ReturnEngineObject(use->second, resTime);
        uses_.erase(use);
    }
    engine::Destroy(go);
    go = nullptr;
}

} // namespace Com::Res
