#include "resources/bundles/AssetsLoadManager.h"

#include "resources/bundles/EngineObjectManager.h"

namespace Com::Res {

void SingleAssetsLoader::Load(int id, int eventType, const base::Variant& par,
                              base::Ref<IResourceRequestEvent> callBack) {
    Stop();
    m_LoadResID = id;
    m_EventType = eventType;
    m_Par = par;
    m_HandleLoad = callBack;
    m_IsLoading = true;
    m_IsDone = false;
    ResourceManager::Instance().StartLoad(id, 0, this, {}, m_Priority);
}

void SingleAssetsLoader::OnResourceLoaded(int /*type*/, engine::Object* res, int resID, const base::Variant&) {
    m_IsLoading = false;
    m_IsDone = true;
    EngineObjectManager::Instance().StartDelay(resID);
    const auto listener = std::exchange(m_HandleLoad, nullptr);
    const base::Variant par = std::exchange(m_Par, {});
    if (listener) listener->OnResourcePrepare(this, m_EventType, res ? resID : 0, par);
}

void SingleAssetsLoader::Stop() {
    if (std::exchange(m_IsLoading, false)) {
        ResourceManager::Instance().RemoveLoadHandle(m_LoadResID, this);
        EngineObjectManager::Instance().StartDelay(m_LoadResID);
    }
    m_HandleLoad = nullptr;
    m_LoadResID = 0;
    m_Par = {};
}

void SingleAssetsLoader::Spwan() {
    m_IsDone = false;
    m_Priority = 0;
    m_EventType = 0;
    m_MaxType = RES_MAX_LOAD_TYPE::NORMAL;
}

std::unique_ptr<SingleAssetsLoader> AssetsLoadManager::CreatSingleLoader() { return pool_.Create(); }
void AssetsLoadManager::Recycle(std::unique_ptr<SingleAssetsLoader>& loader) { pool_.Release(std::move(loader)); }

void AssetsLoadManager::StartLoadRes(int& loader_id, int assetsID, int eventType, const base::Variant& par,
                                     base::Ref<IResourceRequestEvent> OnFinish) {
    loader_id = ids_.GeneratIntID();
    const auto& loader = inUse_[loader_id] = CreatSingleLoader();
    loader->Load(assetsID, eventType, par, OnFinish);
}

void AssetsLoadManager::StopLoad(int loaderID) {
    const auto found = inUse_.find(loaderID);
    if (found == inUse_.end()) return;
    auto loader = std::move(found->second);
    inUse_.erase(found);
    Recycle(loader);
}

void AssetsLoadManager::Tick() {
    std::vector<int> done;
    for (const auto& [id, loader] : inUse_)
        if (loader->IsDone()) done.push_back(id);
    for (const int id : done) StopLoad(id);
}

} // namespace Com::Res
