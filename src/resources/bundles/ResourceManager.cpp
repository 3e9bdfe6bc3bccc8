#include "resources/bundles/ResourceManager.h"

#include "base/Numbers.h"
#include "engine/assets/Assets.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/DataFiles.h"
#include "resources/storage/ManifestConfig.h"

#include <algorithm>
#include <cmath>

namespace Com::Res {

namespace {

/// A bundle of sprites begins with their texture.
engine::Object* MainObject(const std::vector<base::Ref<engine::Object>>& assets) {
    if (assets.empty()) return nullptr;
    if (assets.size() > 1 && dynamic_cast<engine::Sprite*>(assets[1].Get())) return assets[1].Get();
    return assets[0].Get();
}

} // namespace

void ResourceManager::StartLoad(int resKey, int eventType, base::Ref<IResourceLoadEvent> onLoaded,
                                const base::Variant& markPar, int priority) {
    if (resKey == 0 || resKey == -1) {
        if (onLoaded) onLoaded->OnResourceLoaded(eventType, nullptr, 0, markPar);
        return;
    }
    ResourceInstance& instance = Want(resKey, priority);
    instance.isMain = true;
    if (!onLoaded) return;
    if (instance.state == STATE::LOADED)
        onLoaded->OnResourceLoaded(eventType, MainObject(instance.assets), resKey, markPar);
    else
        instance.listeners.push_back({eventType, onLoaded, markPar});
}

ResourceManager::ResourceInstance& ResourceManager::Want(int id, int priority) {
    if (ResourceInstance* known = m_Collection.Find(id)) return *known;
    ResourceInstance& instance = m_Collection[id];
    instance.life = ++lives_;
    instance.priority = priority;
    for (const std::string& name : ManifestConfig::GetAllDependencies(std::to_string(id)))
        if (const auto needed = base::ParseInt32(name); needed && *needed != id) instance.refrence.push_back(*needed);
    if (const ResData* data = GetResData(id); data && data->ResCacheType != 0) instance.staticClamer.insert(0);
    for (const int needed : instance.refrence) Want(needed, priority);
    // What it needs goes first, then whoever asked first.
    const auto place = std::find_if(m_WaitLoadList.begin(), m_WaitLoadList.end(),
                                    [&](int other) { return m_Collection.At(other).priority < priority; });
    m_WaitLoadList.insert(place, id);
    return instance;
}

void ResourceManager::Tick(float delta) {
    m_LoadTimeCount += delta;
    if (!m_WaitLoadList.empty() && !WaitLoadResource && m_LoadTimeCount * m_LoadSpeed >= m_LoadRrequency) {
        m_LoadTimeCount = 0;
        const float amount = std::ceil(static_cast<float>(m_OneOrignFramLoadAmount) * m_DynamicLoadNumSpeed);
        for (int n = base::ToInt32(std::max(amount, 1.0f) * m_LoadSpeed); n > 0 && !m_WaitLoadList.empty(); --n) {
            const int id = m_WaitLoadList.front();
            m_WaitLoadList.erase(m_WaitLoadList.begin());
            Open(id);
        }
    }
    std::vector<int> ready;
    for (const auto& [id, instance] : m_Collection) {
        if (instance.state != STATE::OPENED) continue;
        if (std::all_of(instance.refrence.begin(), instance.refrence.end(), [&](int needed) {
                const ResourceInstance* other = m_Collection.Find(needed);
                return !other || other->state >= STATE::OPENED;
            }))
            ready.push_back(id);
    }
    for (const int id : ready) Finish(id);
}

void ResourceManager::Open(int id) {
    ResourceInstance& instance = m_Collection.At(id);
    instance.state = STATE::LOADING;
    const std::string name = std::to_string(id);
    DataFiles::Fetch(AssetsPath::GetResPackPath(name), name,
                     [id, life = instance.life](const DataFiles::Answer& answer) {
                         ResourceManager::Instance().OnFetched(id, life, answer.bytes);
                     });
}

void ResourceManager::OnFetched(int id, int life, const std::string& bytes) {
    ResourceInstance* instance = m_Collection.Find(id);
    if (!instance || instance->life != life) return;
    instance->state = STATE::OPENED;
    if (!bytes.empty()) base::Guard("bundle", [&] { instance->bundle = DataFiles::OpenBundle(bytes); });
    if (!instance->bundle) ClientLogic::Debug::LogWarningFormat("1 资源出错，资源id:{0}", id);
}

void ResourceManager::Finish(int id) {
    ResourceInstance* instance = m_Collection.Find(id);
    if (!instance || instance->state != STATE::OPENED) return;
    instance->state = STATE::LOADED;
    if (instance->bundle && !instance->bundle->IsSceneBundle())
        base::Guard("assets", [&] {
            for (engine::Object* asset : instance->bundle->LoadAll()) instance->assets.emplace_back(asset);
        });
    Answer(id, MainObject(instance->assets), std::move(instance->listeners));
}

void ResourceManager::Answer(int id, engine::Object* res, std::vector<Listener> listeners) {
    for (const Listener& listener : listeners)
        if (listener.handle)
            base::Guard("resource",
                        [&] { listener.handle->OnResourceLoaded(listener.eventType, res, id, listener.par); });
}

bool ResourceManager::IsKept(int id, const ResourceInstance& instance) const {
    return instance.isMain || instance.useCount > 0 || !instance.staticClamer.empty() ||
           std::any_of(m_Collection.begin(), m_Collection.end(), [id](const auto& other) {
               const auto& needed = other.second.refrence;
               return std::find(needed.begin(), needed.end(), id) != needed.end();
           });
}

void ResourceManager::Unload(int resKey) {
    ResourceInstance* instance = m_Collection.Find(resKey);
    if (!instance || !instance->staticClamer.empty()) return;
    instance->isMain = false;
    if (!IsKept(resKey, *instance)) Destroy(resKey);
}

void ResourceManager::Destroy(int id) {
    ResourceInstance instance = std::move(m_Collection.At(id));
    m_Collection.Remove(id);
    std::erase(m_WaitLoadList, id);
    if (instance.bundle) instance.bundle->Unload(true);
    for (const int needed : instance.refrence)
        if (const ResourceInstance* other = m_Collection.Find(needed); other && !IsKept(needed, *other))
            Destroy(needed);
    Answer(id, nullptr, std::move(instance.listeners));
}

void ResourceManager::RemoveLoadHandle(int resKey, const IResourceLoadEvent* onLoaded) {
    if (ResourceInstance* instance = m_Collection.Find(resKey))
        std::erase_if(instance->listeners, [=](const Listener& listener) { return listener.handle == onLoaded; });
}

void ResourceManager::SetResStatic(int clamer, int id, bool isStatic) {
    ResourceInstance* instance = m_Collection.Find(id);
    if (!instance) return;
    if (isStatic)
        instance->staticClamer.insert(clamer);
    else
        instance->staticClamer.erase(clamer);
}

void ResourceManager::ClearAllUnUsedAssets(const std::unordered_set<int>& keepLst, const CallBack& OnFinish) {
    std::vector<int> all;
    for (auto& [id, instance] : m_Collection) {
        all.push_back(id);
        instance.isMain = instance.isMain && keepLst.contains(id);
    }
    for (const int id : all)
        if (const ResourceInstance* instance = m_Collection.Find(id); instance && !IsKept(id, *instance)) Destroy(id);
    OnFinish();
}

engine::Object* ResourceManager::GetLoadedObject(int id) const {
    const ResourceInstance* instance = m_Collection.Find(id);
    return instance && instance->state == STATE::LOADED ? MainObject(instance->assets) : nullptr;
}

engine::Sprite* ResourceManager::GetSprite(int id, std::string_view spriteName) const {
    const ResourceInstance* instance = m_Collection.Find(id);
    if (!instance) return nullptr;
    for (const auto& asset : instance->assets)
        if (auto* sprite = dynamic_cast<engine::Sprite*>(asset.Get()); sprite && sprite->Name() == spriteName)
            return sprite;
    return nullptr;
}

bool ResourceManager::IsLoading() const {
    return std::any_of(m_Collection.begin(), m_Collection.end(),
                       [](const auto& entry) { return entry.second.state != STATE::LOADED; });
}

void ResourceManager::AddUseCount(int id, int change) {
    if (ResourceInstance* instance = m_Collection.Find(id))
        instance->useCount = std::max(instance->useCount + change, 0);
}

int ResourceManager::UseCount(int id) const {
    const ResourceInstance* instance = m_Collection.Find(id);
    return instance ? instance->useCount : 0;
}

void ResourceManager::InitResData(const ClientLogic::TablePtr& table) {
    m_ResData.clear();
    if (!table) return;
    for (const ClientLogic::RowPtr& row : table->AllData())
        m_ResData[row->FirstInt()] = {row->GetByte("CacheType", 0), row->GetInt("Priority", 0)};
}

const ResData* ResourceManager::GetResData(int id) const {
    const auto found = m_ResData.find(id);
    return found == m_ResData.end() ? nullptr : &found->second;
}

} // namespace Com::Res
