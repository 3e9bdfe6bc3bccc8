/*
 * Keeps the state of one bundle: who waits for it, which clamers make it static, and its sprites
 * by name. ClearRes answers the listeners that are left, whereas Recycle drops them unheard, so
 * ClearRes has to come first where somebody still waits.
 */
#include "resources/bundles/ResourceInstance.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Bundle.h"
#include "logic/support/Debug.h"

#include <algorithm>

namespace Com::Res {

void ResourceInstance::ResLoadHandleData::OnResourceLoaded(engine::Object* res, int resID) const {
    if (Handle) Handle->OnResourceLoaded(EventType, res, resID, Par);
    CallBack(res, resID, Par);
}

engine::Sprite* ResourceInstance::GetSprite(const std::string& spriteName) const {
    if (m_AllAssetsMap.empty())
        ClientLogic::Debug::LogWarningFormat("no sprite {0}: the resource {1} is no sheet", spriteName, m_ResID);
    // Only a sheet fills the map, so a lone sprite isn't found here even under its own name.
    const auto found = m_AllAssetsMap.find(spriteName);
    return found == m_AllAssetsMap.end() ? nullptr : found->second.Get();
}

bool ResourceInstance::IsStreamedSceneAssetBundle() const { return m_Bound && m_Bound->IsSceneBundle(); }
bool ResourceInstance::IsAudioClip() const { return dynamic_cast<engine::AudioClip*>(ResObj()); }
bool ResourceInstance::Needs(int id) const { return std::ranges::find(m_Refrence, id) != m_Refrence.end(); }

void ResourceInstance::SetStatic(Clamer clamer, bool isStatic) {
    // Erased first, so a clamer is listed once at most and a single release is enough however
    // often it was set.
    std::erase(m_StaticClamer, clamer);
    if (isStatic) m_StaticClamer.push_back(clamer);
}

// One by one from the live list: a listener may take a later one off it, or unload the resource, which answers the
// rest.
void ResourceInstance::AnswerAll() {
    const base::Ref<ResourceInstance> self = this;
    while (self && !m_OnResourceHandle.empty()) {
        // Taken off the list before the call, so it can't be answered twice if the call leads back
        // here.
        const ResLoadHandleData listener = std::move(m_OnResourceHandle.front());
        m_OnResourceHandle.erase(m_OnResourceHandle.begin());
        base::Guard("resource listener", [&] { listener.OnResourceLoaded(ResObj(), m_ResID); });
    }
}

void ResourceInstance::ClearRes() {
    m_CurrentState = STATE::UNLOADED;
    // Emptied before the answers go out, so those still waiting get null.
    m_ResObject = nullptr;
    AnswerAll();
}

void ResourceInstance::Spwan() {
    m_CurrentState = STATE::IDLE;
    m_Source = Source::Package;
    m_ResID = m_Priority = m_UseCount = lastLoadSceneID = m_CacheType = 0;
    m_IsMainAssets = m_IsWaitUnLoad = m_IsCleared = false;
}

void ResourceInstance::Recycle() {
    if (m_Bound) m_Bound->Unload(true);
    m_ResObject = nullptr;
    m_AllAssets.clear();
    m_AllAssetsMap.clear();
    m_Refrence.clear();
    m_RefrenceCount.clear();
    m_StaticClamer.clear();
    m_OnResourceHandle.clear();
}

} // namespace Com::Res
