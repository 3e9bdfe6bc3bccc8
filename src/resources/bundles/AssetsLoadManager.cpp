/*
 * Passes load requests to the ResourceManager and tells the owner the result through a listener or
 * a delegate. A pooled loader carries one request at a time; the manager keeps some loaders in a
 * map under an id, until they have answered or StopLoad ends them. The answer can arrive while the
 * load is still being started, so state is written before a load begins and moved out of the
 * loader before its owner is told.
 */
#include "resources/bundles/AssetsLoadManager.h"

#include "base/Log.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/bundles/ResourcePool.h"

namespace Com::Res {

void SingleAssetsLoader::Load(int id, int eventType, const base::Variant& par,
                              base::Ref<IResourceRequestEvent> callBack) {
    // Has to come first: it ends the old load under the old id, then empties the very fields that
    // are set below.
    Stop();
    m_EventType = eventType;
    m_HandleLoad = callBack;
    Start(id, par);
}

void SingleAssetsLoader::Load(int id, const base::Variant& par, ResourceRequestTempData callBack) {
    Stop();
    m_HandleFunc = std::move(callBack);
    Start(id, par);
}

void SingleAssetsLoader::Start(int id, const base::Variant& par) {
    // All of this is set before StartLoad, which may call OnResourceLoaded before it returns; set
    // later, the flags would undo a finished load.
    m_LoadResID = id;
    m_Par = par;
    m_IsLoading = true;
    m_IsDone = false;
    ResourceManager::Instance().StartLoad(id, 0, this, {}, m_Priority);
}

void SingleAssetsLoader::OnResourceLoaded(int /*type*/, engine::Object* res, int resID, const base::Variant&) {
    m_IsLoading = false;
    m_IsDone = true;
    // The owner may load something else with this loader, or give it back.
    const auto owner = std::exchange(m_HandleLoad, nullptr);
    const auto callBack = std::exchange(m_HandleFunc, nullptr);
    const base::Variant par = std::exchange(m_Par, {});
    // Copied now, since the owner may give this loader back during the call; after the callbacks
    // no member is read.
    const int heldID = m_AutoDestroy ? m_UniqueID : 0;
    base::Guard("owner of a loader", [&] {
        if (owner) owner->OnResourcePrepare(this, m_EventType, res ? resID : 0, par);
        callBack(res ? resID : 0, par);
    });
    // Comes after the owner's turn: if the owner borrowed the resource, its loan count keeps the
    // delay from starting.
    EngineObjectManager::Instance().StartDelay(resID);
    if (heldID != 0) AssetsLoadManager::Instance().StopLoad(heldID);
}

void SingleAssetsLoader::BreakLoading() {
    if (!std::exchange(m_IsLoading, false)) return;
    ResourceManager::Instance().RemoveLoadHandle(m_LoadResID, this);
    EngineObjectManager::Instance().StartDelay(m_LoadResID);
}

void SingleAssetsLoader::ClearRefrence() {
    m_HandleLoad = nullptr;
    m_HandleFunc = nullptr;
    m_LoadResID = m_EventType = 0;
    m_Par = {};
}

void SingleAssetsLoader::Stop() {
    BreakLoading();
    ClearRefrence();
}

void SingleAssetsLoader::Spwan() {
    // Resets what Stop leaves alone; the request itself is already cleared.
    m_IsDone = m_AutoDestroy = false;
    m_Priority = m_UniqueID = 0;
    m_MaxType = RES_MAX_LOAD_TYPE::NORMAL;
}

AssetsLoadManager::Loader AssetsLoadManager::CreatSingleLoader() {
    return ResourcePool::Instance().SingleLoaderPool.Create();
}

void AssetsLoadManager::Recycle(Loader& loader) {
    ResourcePool::Instance().SingleLoaderPool.Release(std::move(loader));
}

void AssetsLoadManager::StartLoad(Loader& loader, int assetsID, int eventType, const base::Variant& par,
                                  base::Ref<IResourceRequestEvent> OnFinish) {
    Recycle(loader);
    loader = CreatSingleLoader();
    loader->Load(assetsID, eventType, par, OnFinish);
}

SingleAssetsLoader& AssetsLoadManager::Hold(bool autoDestroy) {
    const int id = m_IDCreator.GeneratIntID();
    SingleAssetsLoader& loader = *(m_UsingLoader[id] = CreatSingleLoader());
    loader.m_UniqueID = id;
    loader.m_AutoDestroy = autoDestroy;
    return loader;
}

void AssetsLoadManager::StartLoad(int assetsID, int eventType, const base::Variant& par,
                                  base::Ref<IResourceRequestEvent> OnFinish) {
    Hold(true).Load(assetsID, eventType, par, OnFinish);
}

void AssetsLoadManager::StartLoad(int assetsID, const base::Variant& par, ResourceRequestTempData OnFinish) {
    Hold(true).Load(assetsID, par, std::move(OnFinish));
}

void AssetsLoadManager::StartLoadRes(int& loader_id, int assetsID, int eventType, const base::Variant& par,
                                     base::Ref<IResourceRequestEvent> OnFinish) {
    SingleAssetsLoader& loader = Hold(false);
    // Written now because the listener may call StopLoad with it inside Load.
    loader_id = loader.m_UniqueID;
    loader.Load(assetsID, eventType, par, OnFinish);
}

void AssetsLoadManager::StopLoad(int loaderID) {
    // Leaves the map before it is recycled. An id that is unknown or already given back does
    // nothing.
    if (auto held = m_UsingLoader.extract(loaderID)) Recycle(held.mapped());
}

} // namespace Com::Res
