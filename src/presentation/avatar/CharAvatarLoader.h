#pragma once

#include "presentation/objects/PrefabInstance.h"
#include "ui/panels/PanelRequest.h"

namespace Engine::Scene::CsObject {
class CsAvatar;
}
class PanelInstance;

namespace Engine {

/// Fetches an avatar's body and its head plate. A later wish for a body replaces the one before.
class CharAvatarLoader final : public base::Tracked, public IPrefabInstanceReqEvent, public IPanelRequestObject {
public:
    explicit CharAvatarLoader(Scene::CsObject::CsAvatar& avatar) : m_Avatar(avatar) {}
    base::Life Life() const override { return Tracked::Life(); }

    /// By a row of "CharacterModel". An avatar without a body gets an empty one at once.
    void LoadBodyByConfig(int bodyID);
    void LoadBodyByRes(int resID);
    void LoadHeadUI();
    /// Nothing arrives after this, and the next row is applied whatever it is.
    void StopLoad();

private:
    void OnCreatPrefabInstance(std::unique_ptr<PrefabInstance> ins) override;
    void OnGetPanel(int type, BaseUI* ui, const base::Variant& par) override;
    bool IsLoadingHeadUI() const;

    Scene::CsObject::CsAvatar& m_Avatar;
    int m_RequestID = 0;
    int m_CurrentBodyConfig = -1;
    base::Ref<PanelInstance> m_HeadPanels; // the kind that was asked, which may be dropped before it answers
    int m_LoadHeadPanelID = 0;
};

} // namespace Engine
