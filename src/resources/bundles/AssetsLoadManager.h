#pragma once

#include "common/objects/IDGenerator.h"
#include "common/objects/Singleton.h"
#include "common/pools/GeneralPool.h"
#include "resources/bundles/ResourceManager.h"

#include <unordered_map>

namespace Com::Res {

class BaseAssetsLoader : public base::Tracked, public Common::IPoolObject {
public:
    bool IsLoading() const { return m_IsLoading; }
    bool IsDone() const { return m_IsDone; }
    virtual void Stop() = 0;

protected:
    bool m_IsLoading = false, m_IsDone = false;
};

/// Loads one resource at a time for its owner.
class SingleAssetsLoader final : public BaseAssetsLoader, public IResourceLoadEvent {
public:
    base::Life Life() const override { return Tracked::Life(); }
    /// Breaks off the load before.
    void Load(int id, int eventType, const base::Variant& par, base::Ref<IResourceRequestEvent> callBack);
    void Stop() override;
    void SetMaxType(RES_MAX_LOAD_TYPE type) { m_MaxType = type; }
    void SetPriority(int priority) { m_Priority = priority; }
    bool IsLoadingRes(int resID) const { return m_IsLoading && m_LoadResID == resID; }

    void Spwan() override;
    void Recycle() override { Stop(); }
    void Release() override { Stop(); }

private:
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override;

    base::Ref<IResourceRequestEvent> m_HandleLoad;
    int m_LoadResID = 0;
    int m_EventType = 0;
    int m_Priority = 0;
    base::Variant m_Par;
    RES_MAX_LOAD_TYPE m_MaxType = RES_MAX_LOAD_TYPE::NORMAL;
};

/// Lends loaders.
class AssetsLoadManager : public Common::Singleton<AssetsLoadManager, base::ResetStage::Resources> {
public:
    std::unique_ptr<SingleAssetsLoader> CreatSingleLoader();
    void Recycle(std::unique_ptr<SingleAssetsLoader>& loader);

    /// The id is written before the load begins, since it may end inside the call.
    void StartLoadRes(int& loader_id, int assetsID, int eventType, const base::Variant& par,
                      base::Ref<IResourceRequestEvent> OnFinish);
    void StopLoad(int loaderID);
    void Tick();

private:
    Common::GeneralPool<SingleAssetsLoader> pool_{30};
    Common::IDGenerator ids_;
    std::unordered_map<int, std::unique_ptr<SingleAssetsLoader>> inUse_;
};

} // namespace Com::Res
