/*
 * Requests an avatar's body and head plate and hands over what arrives. A config row leads to a
 * template id, and LoadBodyByRes asks the scene's creator for it; the answer comes back in
 * OnCreatPrefabInstance. The request ids are kept so that a pending load can be cancelled.
 */
#include "presentation/avatar/CharAvatarLoader.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsScene.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/PanelInstance.h"
#include "ui/panels/PanelManager.h"

namespace Engine {

void CharAvatarLoader::LoadBodyByConfig(int bodyID) {
    if (!m_Avatar.IsBodyExist()) m_Avatar.SetBody(base::Deref(m_Avatar.GetScene()).DefaultGOCreator().Create());
    const ClientLogic::RowPtr row = ClientLogic::Config().GetRow("CharacterModel", bodyID);
    if (!row) return ClientLogic::Debug::LogWarningFormat("没有角色身体配置，ID{0}", bodyID);
    // The row is applied only when its id differs from the last one, but the template is requested
    // either way, which lets RecoverBody return from another body under the same row.
    if (std::exchange(m_CurrentBodyConfig, bodyID) != bodyID) m_Avatar.LoadRow(row);
    LoadBodyByRes(row->GetInt("PrefabID", -1));
}

void CharAvatarLoader::LoadBodyByRes(int resID) {
    PrefabInstanceCreator& creator = base::Deref(m_Avatar.GetScene()).CharGOCreator();
    // Cancelled before the comparison: if body 5 is worn while 7 is loading, a wish for 5 must
    // still stop 7 from arriving.
    creator.StopCreat(m_RequestID);
    if (m_Avatar.GetModelID() == resID) return;
    m_RequestID =
        creator.StartCreat(resID, this, m_Avatar.IsPOV() ? m_Avatar.OwnViewPriority : m_Avatar.CreatPriority());
}

void CharAvatarLoader::OnCreatPrefabInstance(std::unique_ptr<PrefabInstance> ins) {
    m_RequestID = 0;
    // A failed load leaves the present body in place.
    if (!ins) return;
    ins->FindChildRender();
    m_Avatar.SetBody(std::move(ins));
}

void CharAvatarLoader::LoadHeadUI() {
    PanelManager* panels = PanelManager::Current();
    if (!panels || IsLoadingHeadUI()) return;
    m_LoadHeadPanelID = panels->CloneDefaultUI(RoleHeadPanel::PanelType, UI_LAYER::WORD, this);
    m_HeadPanels = panels->FindInstance(RoleHeadPanel::PanelType);
}

bool CharAvatarLoader::IsLoadingHeadUI() const { return m_HeadPanels && m_HeadPanels->IsRequested(m_LoadHeadPanelID); }

void CharAvatarLoader::OnGetPanel(int /*type*/, BaseUI* ui, const base::Variant& /*par*/) {
    m_Avatar.SetHeadUI(dynamic_cast<RoleHeadPanel*>(ui), m_Avatar.GetUniqueID());
}

void CharAvatarLoader::StopLoad() {
    if (Scene::CsScene* scene = m_Avatar.GetScene()) scene->CharGOCreator().StopCreat(m_RequestID);
    if (IsLoadingHeadUI()) m_HeadPanels->DestroyPanel(m_LoadHeadPanelID);
    m_CurrentBodyConfig = -1;
    EndLife();
}

} // namespace Engine
