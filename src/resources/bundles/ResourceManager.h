#pragma once

#include "base/OrderedMap.h"
#include "common/objects/Singleton.h"
#include "logic/config/ConfigTable.h"
#include "resources/bundles/ResourceInstance.h"

#include <set>
#include <unordered_set>

namespace Com::Res {

/// How a resource is treated, from the table "Resource".
struct ResData {
    enum CacheType : std::uint8_t { None = 0, ForEver = 1, UntilClear = 2 };

    int ResID = 0;
    std::uint8_t ResCacheType = None;
    int LoadPriority = 0;
};

/// The bundles in memory, by their numbers. Opens those that are asked for in batches, by priority and after what they
/// need, and keeps them until nobody needs them.
class ResourceManager : public Common::Singleton<ResourceManager, base::ResetStage::Resources> {
public:
    using CallBack = base::Delegate<void()>;

    /// The listener may be null: then the resource is only loaded. It is answered at once when the resource is there or
    /// there is none (0 or -1), and with null when it can't be had. Higher priorities load first.
    ///
    /// All wait while the next one can only come with the download of the rest of the game.
    void StartLoad(int resKey, int eventType, base::Ref<IResourceLoadEvent> onLoaded, const base::Variant& markPar = {},
                   int priority = 0);
    void StartLoad(int resKey, ResourceLoadTempData onLoaded, const base::Variant& markPar = {}, int priority = 0);
    void RemoveLoadHandle(int resKey, const IResourceLoadEvent* onLoaded);
    /// Whoever borrows it. Those who still wait for it get none; one that is being opened goes when all loads have
    /// ended. A static resource stays, and so does one that others need, for them.
    void Unload(int resKey);
    void DeleteObject(int assetId) { Unload(assetId); }
    /// The resource stays as long as one claimer wants it so. Nothing happens for one that nobody has asked for.
    void SetResStatic(int clamer, int id, bool isStatic) { SetStatic(clamer, id, isStatic); }
    void SetResStatic(const void* clamer, int id, bool isStatic);
    /// Unloads all but the named, the borrowed and the static ones, as soon as nothing is being opened. A call made
    /// until then is dropped with its callback.
    void ClearAllUnUsedAssets(const std::unordered_set<int>& keepLst, CallBack OnFinish);
    /// Calls back as soon as no clear is under way, as another one would be dropped until then.
    void AfterClear(CallBack then);
    /// Whether a clear has thrown that resource out before it was loaded. Its listeners can ask while they hear of it.
    bool IsThrownOut(int id) const;
    /// Frees the room that was kept for listeners.
    void ClearPool();

    // Null when there is none.
    ResourceInstance* GetInstance(int id) const;
    ResourceInstance* GetLoadedInstance(int id) const;
    engine::Object* GetLoadedObject(int id) const;
    int InstanceCount() const { return static_cast<int>(m_Collection.size()); }
    /// What a resource needs, of all levels. Good until the next clear.
    const std::vector<int>& FindRefrenceResID(int resID);
    /// Bundles are being opened; those that still wait don't count.
    bool IsLoading() const { return !m_LoadList.empty(); }

    /// Replaces what was known, and unloads what nobody borrows. The table may be null.
    void InitResData(const ClientLogic::TablePtr& table);
    /// Null for an unknown resource.
    const ResData* GetResData(int id) const;

    // How many bundles are opened at a time: so many every so many seconds. The speed works on both.
    void SetOnceLoadAmount(int amount) { m_OneOrignFramLoadAmount = amount; }
    void SetDynamicLoadNum(float speed) { m_DynamicLoadNumSpeed = speed; }
    void SetLoadFrequency(float frequency) { m_LoadRrequency = frequency; }
    void SetLoadSpeed(float speed) { m_LoadSpeed = speed; }
    void SpeedUp() { SetLoadSpeed(10); }
    void RecoverSpeedUp() { SetLoadSpeed(1); }
    void RecoverLoadSpeed() { SetLoadSpeed(1); }
    void Tick(float delta);

    void UnLoadFalseNumCleanUp() { m_TotalUnLoadFalseNum = 0; }
    void IncUnLoadFalseNum() { m_TotalUnLoadFalseNum = (m_TotalUnLoadFalseNum + 1) % (m_MaxUnloadNum + 1); }

    // For the console. Bundles don't tell their size, so all sizes are 0.
    std::string GetMemoryOutput() const;
    std::string GetMemoryOutputDetail() const;
    std::string GetAllLoadedSize() const;
    /// The bundles that others have read by themselves in this run, by name.
    void AddLoadRecord(const std::string& bundleName) { m_LoadRecord.insert(bundleName); }
    const std::set<std::string>& LoadRecord() const { return m_LoadRecord; }

    /// Takes over the fetching of all bundles, and answers each with ResourceInstance::OnLoaded.
    using Fetcher = base::Delegate<void(ResourceInstance&)>;
    void SetFetcher(Fetcher fetcher) { fetcher_ = std::move(fetcher); }

private:
    using STATE = ResourceInstance::STATE;
    using Instances = std::vector<base::Ref<ResourceInstance>>;

    void Request(int resKey, ResourceInstance::ResLoadHandleData listener, int priority);
    ResourceInstance& FindOrCreatInstance(int id);
    /// Nobody has asked for it yet, or there was none and its pack has been downloaded since.
    static bool IsToLoad(const ResourceInstance& instance);
    void StartWaitLoading(ResourceInstance& instance);
    void AddToWaitLoadQueue(ResourceInstance& instance);
    void MakeMain(ResourceInstance& instance);
    void SetStatic(ResourceInstance::Clamer clamer, int id, bool isStatic);

    void StartBatch(int count);
    /// False for one that a download may still bring.
    bool ChooseSource(ResourceInstance& instance);
    void Open(ResourceInstance& instance);
    void HanldeLoadOver();

    void UnloadMain(ResourceInstance& instance);
    void Retire(ResourceInstance& instance);
    void DestroyRetired();
    void HandleClear();
    void ClearOldSession();

    base::OrderedMap<int, std::unique_ptr<ResourceInstance>> m_Collection;
    std::vector<ResourceInstance*> m_WaitLoadList; // in the order of loading
    Instances m_LoadList, m_WaitUnloadList;
    std::vector<std::unique_ptr<ResourceInstance>> retired_; // out of the collection; their listeners are still to hear
    bool isDestroying_ = false, isClearing_ = false;

    std::unordered_map<int, std::vector<int>> m_RedRefrenceData;
    std::unordered_map<int, std::string> m_ResPath;
    std::unordered_map<int, ResData> m_ResData;
    std::set<std::string> m_LoadRecord;
    Fetcher fetcher_;

    float m_LoadRrequency = 0.03f, m_LoadTimeCount = 0;
    float m_LoadSpeed = 1, m_DynamicLoadNumSpeed = 1;
    int m_OneOrignFramLoadAmount = 30;
    static constexpr int m_MaxUnloadNum = 150;
    int m_TotalUnLoadFalseNum = 0;

    // The clear that waits for the loads.
    bool m_IsReleasing = false;
    std::unordered_set<int> m_KeepRes;
    CallBack m_OnClearFinish;
    std::vector<CallBack> afterClear_;
};

} // namespace Com::Res
