/*
 * Hands resource calls on to the managers behind it and drives three of them once a frame. It
 * keeps no state of its own.
 */
#include "resources/bundles/ResManager.h"

#include "engine/core/Time.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "resources/bundles/SceneNodeManager.h"
#include "resources/storage/ManifestConfig.h"

using namespace Com::Res;

void ResManager::OnAdded() { SceneNodeManager::Instance(); }
void ResManager::Initialize(CallBack onManifestInit) { ManifestConfig::LoadManifest(std::move(onManifestInit)); }

void ResManager::StartLoad(int resKey, int eventType, base::Ref<IResourceLoadEvent> onLoaded,
                           const base::Variant& markPar, int priority) {
    ResourceManager::Instance().StartLoad(resKey, eventType, onLoaded, markPar, priority);
}

void ResManager::DeleteObject(int assetId) { ResourceManager::Instance().Unload(assetId); }

// A resource stays static until its last clamer is taken off, so undo it with the same clamer that
// set it.
void ResManager::SetResStatic(int clamer, int id, bool isStatic) {
    ResourceManager::Instance().SetResStatic(clamer, id, isStatic);
}

void ResManager::SetResStatic(const void* clamer, int id, bool isStatic) {
    ResourceManager::Instance().SetResStatic(clamer, id, isStatic);
}

void ResManager::ClearAllUnUsedAssets(const std::unordered_set<int>& keepLst, const CallBack& OnFinish) {
    // keepLst reaches only the last of these calls; the clears before it take no account of it.
    SceneNodeManager::Instance().ClearNoUse();
    ResourceRequestManager::Instance().ClearAllRequest();
    SpritRequestManager::Instance().ClearAllRequest();
    ResourceManager::Instance().ClearAllUnUsedAssets(keepLst, OnFinish);
}

void ResManager::OnFrame() {
    // Unscaled, so the delays run in real seconds even when game time is slowed or stopped.
    const float delta = engine::Time::UnscaledDelta();
    ResourceManager::Instance().Tick(delta);
    EngineObjectManager::Instance().Tick(delta);
    GORequestManager::Instance().Tick();
}
