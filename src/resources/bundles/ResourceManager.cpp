/*
 * Turns requests for bundles by number into instances, opens these in batches and lets them go
 * when nothing holds them. A request finds or creates its instance in m_Collection, queues what it
 * needs and then itself in m_WaitLoadList, and leaves its listener with the instance. Tick moves
 * instances from the queue to m_LoadList and drops them there once finished. When that list runs
 * empty, the unloads and the clear that had to wait are carried out. Listeners may call back into
 * the manager, so its lists are put in order before they are called.
 */
#include "resources/bundles/ResourceManager.h"

#include "base/Numbers.h"
#include "common/files/FileIO.h"
#include "logic/support/Debug.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourcePool.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/DataFiles.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/ManifestConfig.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ResourceHost.h"

#include <algorithm>
#include <cmath>

namespace Com::Res {

void ResourceManager::StartLoad(int resKey, int eventType, base::Ref<IResourceLoadEvent> onLoaded,
                                const base::Variant& markPar, int priority) {
    Request(resKey, {eventType, onLoaded, {}, markPar}, priority);
}

void ResourceManager::StartLoad(int resKey, ResourceLoadTempData onLoaded, const base::Variant& markPar, int priority) {
    Request(resKey, {0, {}, std::move(onLoaded), markPar}, priority);
}

void ResourceManager::Request(int resKey, ResourceInstance::ResLoadHandleData listener, int priority) {
    if (resKey == 0 || resKey == -1) return listener.OnResourceLoaded(nullptr, 0);
    ResourceInstance& instance = FindOrCreatInstance(resKey);
    instance.m_Priority = priority;
    // A new request calls off an unload that was waiting for the end of the loads.
    if (std::exchange(instance.m_IsWaitUnLoad, false)) std::erase(m_WaitUnloadList, &instance);
    // Has to come before MakeMain, which enters the id just in those needed instances that exist
    // already; StartWaitLoading creates them.
    if (IsToLoad(instance)) StartWaitLoading(instance);
    MakeMain(instance);
    // Finished doesn't mean that there is an object: ResObj() may be null, and the listener then
    // hears null at once.
    if (instance.IsLoadFinish())
        listener.OnResourceLoaded(instance.ResObj(), resKey);
    else if (listener.Handle || listener.CallBack)
        instance.m_OnResourceHandle.push_back(std::move(listener));
}

ResourceInstance& ResourceManager::FindOrCreatInstance(int id) {
    if (ResourceInstance* known = GetInstance(id)) return *known;
    ResourceInstance& instance = *m_Collection.Add(id, ResourcePool::Instance().ResourceInstancePool.Create());
    instance.m_Controller = this;
    instance.m_ResID = id;
    instance.m_Refrence = FindRefrenceResID(id);
    if (const ResData* data = GetResData(id)) {
        instance.m_CacheType = data->ResCacheType;
        instance.m_Priority = data->LoadPriority;
        // The manager itself is the claimer here, so HandleClear and InitResData can end this
        // claim without touching those of others.
        SetResStatic(this, id, data->ResCacheType == ResData::ForEver || data->ResCacheType == ResData::UntilClear);
    }
    return instance;
}

// Worked out once per resource and kept until the map is cleared. Names that aren't numbers are
// skipped, and so is the resource itself: for 7, the names "7", "12" and "common" give {12}. The
// returned reference survives later insertions, as an unordered_map doesn't move its elements.
const std::vector<int>& ResourceManager::FindRefrenceResID(int resID) {
    const auto [entry, isNew] = m_RedRefrenceData.try_emplace(resID);
    if (isNew)
        for (const std::string& name : ManifestConfig::GetAllDependencies(resID))
            if (const auto needed = base::ParseInt32(name); needed && *needed != resID)
                entry->second.push_back(*needed);
    return entry->second;
}

bool ResourceManager::IsToLoad(const ResourceInstance& instance) {
    if (instance.m_CurrentState == STATE::IDLE) return true;
    // A load that ended with no source counts as finished, so without this case the resource would
    // stay missing after its pack has come.
    return instance.IsLoadFinish() && instance.m_Source == ResourceInstance::Source::Nowhere &&
           PackResourceManager::IsInAssetsBundleList(std::to_string(instance.m_ResID));
}

void ResourceManager::StartWaitLoading(ResourceInstance& instance) {
    instance.m_CurrentState = STATE::WAIT_LOADING; // first, since bundles may need each other
    for (const int id : instance.m_Refrence) {
        ResourceInstance& needed = FindOrCreatInstance(id);
        // The needed one takes over the priority, or it would be queued behind bundles that are
        // less urgent than the one waiting for it.
        needed.m_Priority = instance.m_Priority;
        if (IsToLoad(needed)) StartWaitLoading(needed);
    }
    // Queued after the loop, so that the needed ones stand in front: when 5 needs 6 and 7, an
    // empty queue becomes 6, 7, 5.
    AddToWaitLoadQueue(instance);
}

void ResourceManager::AddToWaitLoadQueue(ResourceInstance& instance) {
    auto place = m_WaitLoadList.end();
    // Priorities below 1 go to the end. Others go in front of the first lower one, thus behind
    // their equals: a new 2 in a queue of 5, 2, 0 lands before the 0.
    if (instance.m_Priority >= 1)
        place =
            std::ranges::find_if(m_WaitLoadList, [&](auto* other) { return other->m_Priority < instance.m_Priority; });
    // What it needs may have been queued further back by others. Left there, it could find all places taken by bundles
    // that wait for it.
    place =
        std::stable_partition(place, m_WaitLoadList.end(), [&](auto* other) { return instance.Needs(other->m_ResID); });
    m_WaitLoadList.insert(place, &instance);
}

// Marks an instance as asked for by itself, not just needed by others, and enters its id in its
// own m_RefrenceCount and in those of what it needs. When 5 and 9 both need 7, the list of 7 is
// {5, 9}. Further requests add nothing, so a single Unload undoes any number of them.
void ResourceManager::MakeMain(ResourceInstance& instance) {
    if (std::exchange(instance.m_IsMainAssets, true)) return;
    const auto enter = [id = instance.m_ResID](ResourceInstance& used) {
        if (std::ranges::find(used.m_RefrenceCount, id) == used.m_RefrenceCount.end())
            used.m_RefrenceCount.push_back(id);
    };
    enter(instance);
    for (const int id : instance.m_Refrence)
        if (ResourceInstance* needed = GetInstance(id)) enter(*needed);
}

void ResourceManager::RemoveLoadHandle(int resKey, const IResourceLoadEvent* onLoaded) {
    if (!onLoaded) return;
    const auto remove = [=](ResourceInstance& instance) {
        std::erase_if(instance.m_OnResourceHandle, [=](const auto& listener) { return listener.Handle == onLoaded; });
    };
    if (ResourceInstance* instance = GetInstance(resKey)) remove(*instance);
    // Retired instances are out of m_Collection but may still have listeners to answer. Slots that
    // DestroyRetired has already emptied are null.
    for (const auto& instance : retired_)
        if (instance && instance->m_ResID == resKey) remove(*instance);
}

// The address serves as the claimer's number, so the same pointer has to be passed to end the
// claim.
void ResourceManager::SetResStatic(const void* clamer, int id, bool isStatic) {
    SetStatic(reinterpret_cast<ResourceInstance::Clamer>(clamer), id, isStatic);
}

void ResourceManager::SetStatic(ResourceInstance::Clamer clamer, int id, bool isStatic) {
    if (ResourceInstance* instance = GetInstance(id)) instance->SetStatic(clamer, isStatic);
}

void ResourceManager::Tick(float delta) {
    m_LoadTimeCount += delta;
    const float amount =
        std::max(std::ceil(static_cast<float>(m_OneOrignFramLoadAmount) * m_DynamicLoadNumSpeed), 1.0f);
    const int room = base::ToInt32(m_LoadSpeed * amount) - static_cast<int>(m_LoadList.size());
    if (!m_WaitLoadList.empty() && room > 0 && m_LoadTimeCount >= m_LoadRrequency / m_LoadSpeed) {
        m_LoadTimeCount = 0;
        StartBatch(std::min(room, static_cast<int>(m_WaitLoadList.size())));
    }
    // Without this return, HanldeLoadOver would run on each idle tick instead of once when the
    // last load ends.
    if (m_LoadList.empty()) return;
    std::erase_if(m_LoadList, [](const auto& instance) { return !instance || instance->IsLoadFinish(); });
    if (m_LoadList.empty()) HanldeLoadOver();
}

// Takes the front anew each time, because listeners called during Open may add to the queue or
// remove from it.
void ResourceManager::StartBatch(int count) {
    for (; count > 0 && !m_WaitLoadList.empty(); --count) {
        ResourceInstance& instance = *m_WaitLoadList.front();
        // The instance stays at the front, so those behind it wait too, and the next batch asks
        // again. With a fetcher no source is chosen.
        if (!fetcher_ && !ChooseSource(instance)) return;
        // Taken out before Open, whose listeners may change the queue.
        std::erase(m_WaitLoadList, &instance);
        Open(instance);
    }
}

bool ResourceManager::ChooseSource(ResourceInstance& instance) {
    using enum ResourceInstance::Source;
    const auto choose = [&](ResourceInstance::Source source) {
        instance.m_Source = source;
        return true;
    };
    // Outside of the pack modes handled below, m_Source keeps its value and loading goes ahead.
    if (GameConfig::ResMod() != RESOURCE_MOD::MOBILE_PACK) return true;
    const bool hasStreamPack = DataFiles::IsInStreamPack(AssetsPath::streamingAssetsPath());
    const auto isDownloaded = [&] { return Utility::FileIO::FileExists(instance.SandBoxPath()); };
    // A downloaded copy goes before the one in the stream pack.
    if (GameConfig::PackMod() == PACK_MOD::TOTAL_PACK && hasStreamPack)
        return choose(isDownloaded() ? SandBox : StreamPack);
    if (GameConfig::PackMod() != PACK_MOD::FIRST_PACK) return true;

    const std::string name = std::to_string(instance.m_ResID), key = AssetsPath::ASSET_BUNDLES + name;
    // From here on the order matters: unknown to the pack list, downloaded, shipped with the first
    // pack, in a downloaded pack, and at last the offer to download the rest.
    if (!ResPackPath::isHaveAsset(key)) return choose(Nowhere);
    if (isDownloaded()) return choose(SandBox);
    if (ResPackPath::Instance()->IsInFirstPack(key)) return choose(hasStreamPack ? StreamPack : Package);
    if (PackResourceManager::IsInAssetsBundleList(name)) return choose(ResourcePack);
    ResourceHost& host = ResourceHost::Get();
    if (host.OfferTailPack()) return false;
    if (PackResourceManager::GetResourceInfo(name, false)) return choose(ResourcePack); // it has arrived just now
    // Reported just when the tail pack is complete, since until then a missing bundle is to be
    // expected.
    if (host.IsTailPackComplete()) host.ReportMessage("LoseResource", "ResourceID:" + name);
    return choose(Nowhere);
}

void ResourceManager::Open(ResourceInstance& instance) {
    // A listener may end the instance while it is being opened, which this reference shows
    // afterwards.
    const base::Ref<ResourceInstance> opened = &instance;
    instance.m_CurrentState = STATE::LOADING;
    m_LoadList.push_back(opened); // first, so that a clear that its listeners ask for waits
    const bool isStarted = base::Guard("bundle", [&] {
        if (fetcher_) return fetcher_(instance);
        const auto [path, isNew] = m_ResPath.try_emplace(instance.m_ResID);
        if (isNew) path->second = AssetsPath::GetResPackPath(std::to_string(instance.m_ResID));
        instance.StartLoad(path->second);
    });
    // A start that failed has to be finished here. An entry that stays in LOADING would keep
    // m_LoadList from running empty, and the waiting unloads and clears depend on that.
    if (!isStarted && opened && !opened->IsLoadFinish()) opened->LoadedHandle();
}

void ResourceManager::HanldeLoadOver() {
    // The list is taken out first, as UnloadMain may call listeners that add to it. A request made
    // in the meantime has reset m_IsWaitUnLoad.
    for (const auto& instance : std::exchange(m_WaitUnloadList, {}))
        if (instance && instance->m_IsWaitUnLoad && instance->m_IsMainAssets) UnloadMain(*instance);
    if (m_IsReleasing) HandleClear();
}

// Does nothing for a resource that is there just because others need it; it goes with the last of
// them.
void ResourceManager::Unload(int resKey) {
    ResourceInstance* instance = GetInstance(resKey);
    if (instance && instance->m_IsMainAssets) UnloadMain(*instance);
}

// Takes the id out of the lists that MakeMain entered it in, and retires those whose list is then
// empty and that nobody claims as static. With 7 needed by 5 and 9, unloading 5 leaves {9} and 7
// stays; unloading 9 retires it.
void ResourceManager::UnloadMain(ResourceInstance& instance) {
    if (instance.m_CurrentState == STATE::LOADING) {
        if (!std::exchange(instance.m_IsWaitUnLoad, true)) m_WaitUnloadList.emplace_back(&instance);
        return;
    }
    const auto release = [this, id = instance.m_ResID](ResourceInstance* used) {
        if (!used || (used->m_CurrentState != STATE::WAIT_LOADING && !used->IsLoadFinish())) return;
        std::erase(used->m_RefrenceCount, id);
        if (used->m_RefrenceCount.empty() && !used->IsStatic()) Retire(*used);
    };
    // Returns before m_IsMainAssets is reset, so that a later Unload still works once the claims
    // have ended.
    if (instance.IsStatic()) return;
    instance.m_IsMainAssets = false;
    for (const int id : instance.m_Refrence) release(GetInstance(id));
    release(&instance);
    DestroyRetired();
}

// Nobody is called until the books are right again: a listener that asks for the same resource gets a new instance.
void ResourceManager::Retire(ResourceInstance& instance) {
    // The queue holds plain pointers, so the instance has to leave it before it goes back to the
    // pool.
    std::erase(m_WaitLoadList, &instance);
    instance.m_IsCleared = isClearing_;
    // The object itself doesn't move; retired_ owns it now, so the reference stays good for the
    // next line.
    retired_.push_back(std::move(m_Collection.At(instance.m_ResID)));
    m_Collection.Remove(instance.m_ResID);
}

// Answers the listeners of retired instances and gives these back to the pool. A listener may
// unload more, which leads here again: the inner call returns at once, and the outer loop reaches
// the new entries because it works by index and reads the size anew.
void ResourceManager::DestroyRetired() {
    if (std::exchange(isDestroying_, true)) return;
    for (std::size_t i = 0; i < retired_.size(); ++i) {
        const bool isClearing = std::exchange(isClearing_, false); // what a listener unloads is no part of the clear
        retired_[i]->ClearRes();
        isClearing_ = isClearing;
        // Leaves a null slot until the loop has ended, which is why others who walk through
        // retired_ test for null.
        ResourcePool::Instance().ResourceInstancePool.Release(std::move(retired_[i]));
    }
    retired_.clear();
    isDestroying_ = false;
}

void ResourceManager::ClearAllUnUsedAssets(const std::unordered_set<int>& keepLst, CallBack OnFinish) {
    ClientLogic::Debug::LogFormat("ClearAllUnUsedAssets:{0}", m_IsReleasing);
    if (std::exchange(m_IsReleasing, true)) return;
    m_KeepRes = keepLst;
    m_OnClearFinish = std::move(OnFinish);
    if (!IsLoading()) HandleClear();
}

void ResourceManager::AfterClear(CallBack then) { m_IsReleasing ? afterClear_.push_back(std::move(then)) : then(); }

bool ResourceManager::IsThrownOut(int id) const {
    return std::ranges::any_of(
        retired_, [id](const auto& instance) { return instance && instance->m_ResID == id && instance->m_IsCleared; });
}

// Runs while no bundle is being opened. The first pass gathers what stays, the second retires the
// rest, and the books are then rebuilt from the kept main instances. If 5 is borrowed and 9 isn't,
// and both need 7, then 5 and 7 stay, 9 goes, and the list of 7 shrinks from {5, 9} to {5}.
void ResourceManager::HandleClear() {
    // The state of this clear is moved to locals first, so that a callback can ask for the next
    // one.
    std::unordered_set<int> keep = std::exchange(m_KeepRes, {});
    const CallBack onFinish = std::exchange(m_OnClearFinish, {});
    m_IsReleasing = false;
    isClearing_ = true;
    EngineObjectManager::Instance().ClearNoUse();
    m_ResPath.clear();
    m_RedRefrenceData.clear();
    m_WaitUnloadList.clear();

    // Two passes are needed: an instance may be needed by one that comes later, and Retire removes
    // from m_Collection, which mustn't happen while walking through it.
    std::vector<ResourceInstance*> all, mains;
    for (const auto& [id, instance] : m_Collection) {
        all.push_back(instance.get());
        if (instance->m_CacheType == ResData::UntilClear) SetResStatic(this, id, false);
        if (!instance->IsStatic() && instance->m_UseCount == 0) continue;
        keep.insert(id);
        keep.insert(instance->m_Refrence.begin(), instance->m_Refrence.end());
        if (instance->m_IsMainAssets) mains.push_back(instance.get());
    }
    for (ResourceInstance* instance : all) {
        instance->m_RefrenceCount.clear();
        // Has to be reset, or MakeMain below would return without entering the ids.
        instance->m_IsMainAssets = false;
        if (!keep.contains(instance->m_ResID)) Retire(*instance);
    }
    isClearing_ = false;
    // Comes before DestroyRetired, so that listeners already find the new reference lists.
    for (ResourceInstance* instance : mains) MakeMain(*instance);
    DestroyRetired();
    while (!m_IsReleasing && !afterClear_.empty()) { // one of them, or a listener, may have begun another clear
        // Moved out and erased before the call, which may add to afterClear_.
        const CallBack then = std::move(afterClear_.front());
        afterClear_.erase(afterClear_.begin());
        base::Guard("after a clear", then);
    }
    onFinish();
}

void ResourceManager::ClearPool() {
    for (const auto& [id, instance] : m_Collection) instance->m_OnResourceHandle.shrink_to_fit();
}

ResourceInstance* ResourceManager::GetInstance(int id) const {
    const auto* found = m_Collection.Find(id);
    return found ? found->get() : nullptr;
}

ResourceInstance* ResourceManager::GetLoadedInstance(int id) const {
    ResourceInstance* instance = GetInstance(id);
    return instance && instance->IsLoadFinish() ? instance : nullptr;
}

// Null while the resource is loading and also when loading ended without an object.
engine::Object* ResourceManager::GetLoadedObject(int id) const {
    const ResourceInstance* instance = GetLoadedInstance(id);
    return instance ? instance->ResObj() : nullptr;
}

void ResourceManager::InitResData(const ClientLogic::TablePtr& table) {
    // Tables come anew after an update, which may have brought new bundles, too.
    for (const auto& [id, instance] : m_Collection) SetResStatic(this, id, false);
    m_ResPath.clear();
    m_RedRefrenceData.clear();
    m_ResData.clear();
    // Comes after the manager's own static claims have ended, or instances held by these alone
    // would survive.
    ClearOldSession();
    if (!table) return;
    // If an id comes twice, the later row counts. Missing columns give no caching and priority 0.
    for (const ClientLogic::RowPtr& row : table->AllData())
        m_ResData[row->FirstInt()] = {row->FirstInt(), row->GetByte("CacheType", 0), row->GetInt("Priority", 0)};
}

void ResourceManager::ClearOldSession() {
    EngineObjectManager::Instance().ClearNoUse();
    // The ids are gathered first because Unload removes from m_Collection. One that has gone with
    // an earlier one is simply not found.
    std::vector<int> old;
    for (const auto& [id, instance] : m_Collection)
        if (instance->IsLoadFinish() && instance->m_UseCount == 0) old.push_back(id);
    for (const int id : old) Unload(id);
}

// The pointer is good until InitResData replaces the table.
const ResData* ResourceManager::GetResData(int id) const {
    const auto found = m_ResData.find(id);
    return found == m_ResData.end() ? nullptr : &found->second;
}

} // namespace Com::Res
