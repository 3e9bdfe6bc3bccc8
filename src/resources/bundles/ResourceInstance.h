#pragma once

#include "common/pools/IPoolObject.h"
#include "resources/bundles/Requests.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace engine {
class Bundle;
class Routine;
class WebRequest;
} // namespace engine

namespace Com::Res {

class ResourceManager;

/// One bundle on its way into memory, or there: its objects, who waits for them and who keeps it from going. It belongs
/// to the resource manager, which uses it again for other bundles: keep a Ref or the id.
class ResourceInstance final : public base::Tracked, public Common::IPoolObject {
public:
    /// A bundle that can't be had ends LOADED, too, without objects.
    enum class STATE { IDLE = 0, WAIT_LOADING = 1, LOADING = 2, LOADED = 3, UNLOADED = 4 };
    using Objects = std::vector<base::Ref<engine::Object>>;

    int ResID() const { return m_ResID; }
    STATE CurrentState() const { return m_CurrentState; }
    bool IsLoadFinish() const { return m_CurrentState == STATE::LOADED; }
    bool IsUnloaded() const { return m_CurrentState == STATE::UNLOADED; }
    /// The resource was asked for by itself, not only by others that need it.
    bool IsMainAssets() const { return m_IsMainAssets; }
    bool IsStatic() const { return !m_StaticClamer.empty(); }
    /// How many main resources need it; a main one needs itself.
    int BeUsedCount() const { return static_cast<int>(m_RefrenceCount.size()); }

    /// How many borrow its object.
    int UseCount() const { return m_UseCount; }
    void AddUseCount() { ++m_UseCount; }
    void RemoveUseCount() { m_UseCount -= m_UseCount > 0; }

    /// The main object: the first one, or the first sprite of a sheet. Null for a scene.
    engine::Object* ResObj() const { return m_ResObject.Get(); }
    engine::Sprite* GetSprite(const std::string& spriteName) const;
    bool IsStreamedSceneAssetBundle() const;
    bool IsAudioClip() const;

    // For whoever fetches it while it is LOADING. It is complete once all that it needs is.
    /// Null when it can't be had.
    void OnLoaded(engine::Bundle* bundle);
    /// Objects that stay with their owner when the resource goes.
    void OnLoaded(Objects objects);

    void Spwan() override;
    void Recycle() override;
    void Release() override { Recycle(); }

private:
    friend class ResourceManager;
    enum class Source { Package, SandBox, StreamPack, ResourcePack, Nowhere };
    using Clamer = std::int64_t;

    /// One who waits.
    struct ResLoadHandleData {
        int EventType = 0;
        base::Ref<IResourceLoadEvent> Handle;
        ResourceLoadTempData CallBack;
        base::Variant Par;

        void OnResourceLoaded(engine::Object* res, int resID) const;
    };

    void SetStatic(Clamer clamer, bool isStatic);
    bool Needs(int id) const;
    void AnswerAll();
    void ClearRes();

    // The way in, see ResourceInstanceOpen.cpp.
    void StartLoad(const std::string& packagePath);
    std::string SandBoxPath() const;
    void OpenFromPack();
    engine::Bundle* OpenAnswer(const engine::WebRequest* www) const;
    void StartWaitLoadOver();
    static engine::Routine WaitLoadOver(base::Ref<ResourceInstance> self);
    bool WaitsForRefrence() const;
    void TakeObjects();
    void ReportDamage() const;
    void LoadedHandle();

    ResourceManager* m_Controller = nullptr;
    STATE m_CurrentState = STATE::IDLE;
    int m_ResID = 0;
    int m_Priority = 0;
    int m_UseCount = 0;
    int lastLoadSceneID = 0;
    std::uint8_t m_CacheType = 0;
    Source m_Source = Source::Package;
    bool m_IsMainAssets = false;
    bool m_IsWaitUnLoad = false;
    bool m_IsCleared = false; // thrown out by a clear

    std::vector<int> m_Refrence;      // what it needs, of all levels
    std::vector<int> m_RefrenceCount; // the main resources that need it
    std::vector<Clamer> m_StaticClamer;
    std::vector<ResLoadHandleData> m_OnResourceHandle;

    base::Ref<engine::Bundle> m_Bound;
    Objects m_AllAssets;
    base::Ref<engine::Object> m_ResObject;
    std::unordered_map<std::string, base::Ref<engine::Sprite>> m_AllAssetsMap; // of a sheet of sprites
};

} // namespace Com::Res
