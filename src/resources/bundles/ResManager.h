#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "resources/bundles/ResourceManager.h"

/// The way of the client and its scripts to its resources. Drives those who load and lend them.
class ResManager : public Com::Base::BaseKemoBehaviour {
public:
    using CallBack = base::Delegate<void()>;

    ResManager() { Wants(EachFrame); }
    /// Reads which bundles depend on which, and where the sprites are. Calls back also when that fails.
    void Initialize(CallBack onManifestInit);
    void StartLoad(int resKey, int eventType, base::Ref<Com::Res::IResourceLoadEvent> onLoaded,
                   const base::Variant& markPar = {}, int priority = 0);
    void DeleteObject(int assetId);
    void SetResStatic(int clamer, int id, bool isStatic);
    void SetResStatic(const void* clamer, int id, bool isStatic);
    /// Ends the requests for resources and sprites first.
    void ClearAllUnUsedAssets(const std::unordered_set<int>& keepLst, const CallBack& OnFinish);

private:
    void OnAdded() override;
    void OnFrame() override;
};
