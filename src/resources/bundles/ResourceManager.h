#pragma once

#include "base/OrderedMap.h"
#include "common/objects/Singleton.h"
#include "engine/assets/Bundle.h"
#include "logic/config/ConfigTable.h"
#include "resources/bundles/Requests.h"

#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace Com::Res {

/// How a resource is treated, from the table "Resource".
struct ResData {
    std::uint8_t ResCacheType = 0;
    int LoadPriority = 0;
};

enum class RES_MAX_LOAD_TYPE { NORMAL = 0, UI = 1 };

/// Stand-in: opens the bundles that others ask for by their numbers, and those that they depend on, and keeps them open
/// until nobody needs them.
class ResourceManager : public Common::Singleton<ResourceManager, base::ResetStage::Resources> {
public:
    using CallBack = base::Delegate<void()>;

    /// The listener may be null: then the resource is only loaded. Without a resource (0 or -1) it is answered at once.
    void StartLoad(int resKey, int eventType, base::Ref<IResourceLoadEvent> onLoaded, const base::Variant& markPar = {},
                   int priority = 0);
    /// Those who still wait for it get none. A resource that others depend on stays for them.
    void Unload(int resKey);
    void DeleteObject(int assetId) { Unload(assetId); }
    void RemoveLoadHandle(int resKey, const IResourceLoadEvent* onLoaded);
    /// The resource stays as long as one claimer wants it so.
    void SetResStatic(int clamer, int id, bool isStatic);
    /// Unloads all but the named ones, those in use and the static ones.
    void ClearAllUnUsedAssets(const std::unordered_set<int>& keepLst, const CallBack& OnFinish);

    /// The main object of a loaded resource, or null.
    engine::Object* GetLoadedObject(int id) const;
    engine::Sprite* GetSprite(int id, std::string_view spriteName) const;
    bool IsLoading() const;
    /// How many borrow its objects.
    void AddUseCount(int id, int change);
    int UseCount(int id) const;

    /// Replaces what was known. The table may be null.
    void InitResData(const ClientLogic::TablePtr& table);
    /// Null for an unknown resource.
    const ResData* GetResData(int id) const;

    // How many bundles are opened at a time: so many every so many seconds.
    void SetOnceLoadAmount(int amount) { m_OneOrignFramLoadAmount = amount; }
    void SetLoadFrequency(float frequency) { m_LoadRrequency = frequency; }
    void SetDynamicLoadNum(float speed) { m_DynamicLoadNumSpeed = speed; }
    void SpeedUp() { m_LoadSpeed = 10; }
    void RecoverLoadSpeed() { m_LoadSpeed = 1; }
    void UnLoadFalseNumCleanUp() {}
    void Tick(float delta);

    bool WaitLoadResource = false; // nothing is opened meanwhile
    bool IsLimitLoadSize = true;

private:
    struct Listener {
        int eventType;
        base::Ref<IResourceLoadEvent> handle;
        base::Variant par;
    };
    enum class STATE { WAIT_LOADING, LOADING, OPENED, LOADED };
    struct ResourceInstance {
        STATE state = STATE::WAIT_LOADING;
        int life = 0; // tells answers for an earlier instance of the same resource
        int priority = 0;
        bool isMain = false; // asked for by itself, not only by others that need it
        int useCount = 0;
        std::vector<int> refrence; // what it depends on
        std::unordered_set<int> staticClamer;
        std::vector<Listener> listeners;
        base::Ref<engine::Bundle> bundle;
        std::vector<base::Ref<engine::Object>> assets;
    };

    ResourceInstance& Want(int id, int priority);
    void Open(int id);
    void OnFetched(int id, int life, const std::string& bytes);
    void Finish(int id);
    void Answer(int id, engine::Object* res, std::vector<Listener> listeners);
    bool IsKept(int id, const ResourceInstance& instance) const;
    void Destroy(int id);

    base::OrderedMap<int, ResourceInstance> m_Collection;
    std::vector<int> m_WaitLoadList;
    std::unordered_map<int, ResData> m_ResData;
    int lives_ = 0;
    float m_LoadRrequency = 0.03f, m_LoadTimeCount = 0;
    float m_LoadSpeed = 1, m_DynamicLoadNumSpeed = 1;
    int m_OneOrignFramLoadAmount = 30;
};

} // namespace Com::Res
