#pragma once

#include "ui/panels/PanelRequest.h"
#include "world/roles/RoleElement.h"
#include "world/roles/RoleEvents.h"

class RoleHeadPanel;

/// The plate over the head of a role, on the maps that the client runs.
class RoleUIElement final : public RoleElement, public IPanelRequestObject {
public:
    base::Life Life() const override { return Tracked::Life(); }

    /// Its row asks for a plate.
    bool ShowHeadUI() const;
    /// Null while there is none.
    RoleHeadPanel* HeadPanel() const { return m_headPanel.Get(); }
    /// The plate reads the role anew.
    void SetBlood();
    void ShowHeadBaseUI(bool bShow);
    void HideHeadUIElement();
    void ShowMonsterQTE(float totalTime);
    void HideMonsterQTE();

    void OnRender(bool bIsRender) override;
    void OnRenderActive(bool active) override { ShowHeadBaseUI(active); }
    void OnDie() override { ActiveRender(false); }
    void OnResurrection() override { ActiveRender(true); }
    void OnRelease() override;

private:
    void LoadHeadUI();
    void OnGetPanel(int type, BaseUI* ui, const base::Variant& par) override;
    void OnHPChange(EventNotify, Role&, const RoleEventParam*) { SetBlood(); }

    base::Ref<RoleHeadPanel> m_headPanel;
    int m_headPanelID = 0; // of the request
    bool bShowBaseUI = true, isLoadingUI = false;
};
