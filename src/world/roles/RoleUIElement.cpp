/*
 * Puts a plate over the head of a role and keeps it in step with the role's health. Rendering asks
 * PanelManager for a clone, which OnGetPanel takes over on arrival; until then the other methods
 * find no plate to change. HPChange refreshes it while the role is rendered, and OnRelease gives
 * back the plate or the open request.
 */
#include "world/roles/RoleUIElement.h"

#include "presentation/stages/StageManager.h"
#include "ui/hud/RoleHeadPanel.h"
#include "ui/panels/PanelManager.h"
#include "world/battle/Battle.h"
#include "world/roles/Role.h"
#include "world/roles/RoleDataElement.h"

bool RoleUIElement::ShowHeadUI() const { return _Role->Data().LocalDatas()->ShowHP; }

void RoleUIElement::OnRender(bool bIsRender) {
    if (!bIsRender) return _Role->RmvEvent(EventNotify::HPChange, {this, &RoleUIElement::OnHPChange});
    _Role->AddEvent(EventNotify::HPChange, {this, &RoleUIElement::OnHPChange});
    bShowBaseUI = ShowHeadUI();
    if (bShowBaseUI && !m_headPanel && !isLoadingUI) LoadHeadUI();
    SetBlood();
}

void RoleUIElement::LoadHeadUI() {
    PanelManager* panels = PanelManager::Current();
    if (_Role->IsMainPlayer() || !Client::StageManager::Instance().GetStageWorld() || Battle::IsPVPBattle() || !panels)
        return;
    // Set before the request: if the answer came within the call, setting it afterwards would
    // leave it true and block later loads.
    isLoadingUI = true;
    m_headPanelID =
        panels->CloneDefaultUI(RoleHeadPanel::PanelType, UI_LAYER::WORD, base::Ref<IPanelRequestObject>(this));
}

void RoleUIElement::OnGetPanel(int, BaseUI* ui, const base::Variant&) {
    isLoadingUI = false;
    m_headPanel = dynamic_cast<RoleHeadPanel*>(ui);
    if (!m_headPanel) return;
    m_headPanel->SetData(_Role->ID());
    // The role may have gone out of sight during loading, so a plate that comes late is hidden at
    // once.
    if (!RenderEnable() || !bShowBaseUI) HideHeadUIElement();
}

void RoleUIElement::SetBlood() {
    if (m_headPanel) m_headPanel->UpdatData();
}

void RoleUIElement::ShowHeadBaseUI(bool bShow) {
    bShowBaseUI = bShow;
    if (!bShow)
        HideHeadUIElement();
    else if (m_headPanel)
        m_headPanel->UpdateRender();
    SetBlood();
}

void RoleUIElement::HideHeadUIElement() {
    if (m_headPanel) m_headPanel->SetRender(false);
}

void RoleUIElement::ShowMonsterQTE(float totalTime) {
    if (m_headPanel) m_headPanel->ShowMonsterQTE(totalTime);
}

void RoleUIElement::HideMonsterQTE() {
    if (m_headPanel) m_headPanel->HideMonsterQTE();
}

void RoleUIElement::OnRelease() {
    // Both fields are emptied first, so nothing that the calls below set off finds the old plate
    // here.
    RoleHeadPanel* panel = std::exchange(m_headPanel, nullptr).Get();
    const bool wasLoading = std::exchange(isLoadingUI, false);
    PanelManager* panels = PanelManager::Current();
    if (panel && panels) panels->DestroyUI(panel);
    if (wasLoading && panels) panels->RecyclePanel(RoleHeadPanel::PanelType, m_headPanelID);
}
