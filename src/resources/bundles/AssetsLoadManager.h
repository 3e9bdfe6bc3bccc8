#pragma once

#include "common/objects/IDGenerator.h"
#include "common/objects/Singleton.h"
#include "common/pools/IPoolObject.h"
#include "resources/bundles/Requests.h"

#include <unordered_map>

namespace Com::Res {

enum class RESOURCE_LOAD_PROORITY { COMMON = 0, ANIMATION = 500, SPRIT = 800, SOUND = 1000 };

/// A routine waits for one with `while (!loader->IsDone()) co_await NextFrame{};`.
class BaseAssetsLoader : public base::Tracked, public Common::IPoolObject, public IResourceLoadEvent {
public:
    base::Life Life() const final { return Tracked::Life(); }
    bool IsLoading() const { return m_IsLoading; }
    bool IsDone() const { return m_IsDone; }
    virtual void Stop() = 0;

protected:
    bool m_IsLoading = false, m_IsDone = false;
};

/// Loads one resource at a time and tells its owner, who then borrows it. What nobody borrows is unloaded after a
/// while.
class SingleAssetsLoader final : public BaseAssetsLoader {
public:
    /// Breaks off the load before. The owner may be told, and may give the loader back, inside the call.
    void Load(int id, int eventType, const base::Variant& par, base::Ref<IResourceRequestEvent> callBack);
    void Load(int id, const base::Variant& par, ResourceRequestTempData callBack);
    void BreakLoading();
    void ClearRefrence();
    void Stop() override;
    bool IsLoadingRes(int resID) const { return m_IsLoading && m_LoadResID == resID; }

    void SetPriority(int priority) { m_Priority = priority; }
    void SetPriority(RESOURCE_LOAD_PROORITY priority) { SetPriority(static_cast<int>(priority)); }
    /// Only kept.
    void SetMaxType(RES_MAX_LOAD_TYPE type) { m_MaxType = type; }

    void Spwan() override;
    void Recycle() override { Stop(); }
    void Release() override { Stop(); }

private:
    friend class AssetsLoadManager;
    void Start(int id, const base::Variant& par);
    void OnResourceLoaded(int type, engine::Object* res, int resID, const base::Variant& par) override;

    base::Ref<IResourceRequestEvent> m_HandleLoad;
    ResourceRequestTempData m_HandleFunc;
    int m_LoadResID = 0;
    int m_EventType = 0;
    int m_Priority = 0;
    base::Variant m_Par;
    RES_MAX_LOAD_TYPE m_MaxType = RES_MAX_LOAD_TYPE::NORMAL;
    int m_UniqueID = 0; // of one that the manager holds
    bool m_AutoDestroy = false;
};

/// Lends loaders. Any of its loads may end inside the call that starts it.
class AssetsLoadManager : public Common::Singleton<AssetsLoadManager, base::ResetStage::Resources> {
public:
    using Loader = std::unique_ptr<SingleAssetsLoader>;

    // The caller holds the loader and gives it back.
    Loader CreatSingleLoader();
    void StartLoad(Loader& loader, int assetsID, int eventType, const base::Variant& par,
                   base::Ref<IResourceRequestEvent> OnFinish);
    /// Breaks off its load. Nothing happens for null.
    void Recycle(Loader& loader);

    // The loader goes back by itself.
    void StartLoad(int assetsID, int eventType, const base::Variant& par, base::Ref<IResourceRequestEvent> OnFinish);
    void StartLoad(int assetsID, const base::Variant& par, ResourceRequestTempData OnFinish);

    // The caller holds an id, which is written before the load begins, and ends with StopLoad.
    void StartLoadRes(int& loader_id, int assetsID, int eventType, const base::Variant& par,
                      base::Ref<IResourceRequestEvent> OnFinish);
    void StopLoad(int loaderID);

private:
    SingleAssetsLoader& Hold(bool autoDestroy);

    Common::IDGenerator m_IDCreator;
    std::unordered_map<int, Loader> m_UsingLoader;
};

} // namespace Com::Res
