// The panels that belong to the client itself.
#include "logic/support/Debug.h"
#include "ui/hud/ControlPanel.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelInstance.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICamera.h"
#include "ui/panels/WaitingPanel.h"
#include "update/UpdatePanel.h"

// Only a local kind is created here; for others the result is whatever main panel exists already.
// It is read again after the creation and can still be null, so callers have to check it.
BaseUI* PanelManager::GetCreateDefaultUI(const PanelKey& key) {
    PanelInstance* instance = GetPanelInstance(key);
    if (!instance) {
        ClientLogic::Debug::LogWarningFormat("{0} instance is null!", key.Print());
        return nullptr;
    }
    if (instance->IsLocal() && !instance->MainPanel()) CreateDefaultUI(key, UI_LAYER::LOADING, {}, false);
    return instance->MainPanel();
}

// The cast gives null both for a missing panel and for one of another class.
LoadingPanel* PanelManager::Loading() { return dynamic_cast<LoadingPanel*>(GetCreateDefaultUI("LoadingPanel")); }
WaitingPanel* PanelManager::Waiting() { return dynamic_cast<WaitingPanel*>(GetCreateDefaultUI("WaitingPanel")); }
UpdatePanel* PanelManager::UpdateTips() { return dynamic_cast<UpdatePanel*>(GetCreateDefaultUI("UpdatePanel")); }
ControlPanel* PanelManager::Control() { return dynamic_cast<ControlPanel*>(GetCreateDefaultUI("ControlPanel")); }

// Without a loading panel the camera's screen matching is left as it was.
void PanelManager::ShowLoading() {
    LoadingPanel* loading = Loading();
    if (!loading) return;
    MatchScreen(false);
    loading->SetRender(true);
}

void PanelManager::CloseLoading(float delay) {
    if (LoadingPanel* loading = Loading()) loading->CloseWait(delay);
}

// `IsWait` gives the direction, `IsShow` whether Show or Hide runs too. (true, false) only turns
// rendering on; (false, true) turns it off and then calls Hide.
void PanelManager::ShowWaiting(bool IsWait, bool IsShow) {
    WaitingPanel* waiting = Waiting();
    if (!waiting) return;
    waiting->SetRender(IsWait);
    if (IsShow) IsWait ? waiting->Show() : waiting->Hide();
}

// These three may create the panel, as they go through the getters above.
LoadingPanel* PanelManager::LoadingIfAny() { return Current() ? Current()->Loading() : nullptr; }
UpdatePanel* PanelManager::UpdateTipsIfAny() { return Current() ? Current()->UpdateTips() : nullptr; }
ControlPanel* PanelManager::ControlIfAny() { return Current() ? Current()->Control() : nullptr; }

void PanelManager::ShowProgressIfAny(float current, float next) {
    if (LoadingPanel* loading = LoadingIfAny()) loading->UpdateProgress(current, next);
}

void PanelManager::ShowWaitingIfAny(bool isWaiting) {
    if (Current()) Current()->ShowWaiting(isWaiting, false);
}

// GetPanel is used instead of Loading(), so that asking doesn't create the panel. An inactive
// parent also counts as not shown.
bool PanelManager::IsLoadShown() {
    const BaseUI* loading = Current() ? Current()->GetPanel("LoadingPanel") : nullptr;
    return loading && loading->GetNode()->ActiveInHierarchy();
}

// A kind without an instance is ignored, and none is made to read its row.
void PanelManager::IsShowWait(const PanelKey& key, bool IsWait) {
    const PanelInstance* instance = KnownInstance(key);
    if (instance && instance->IsWait()) ShowWaiting(IsWait, false);
}

void PanelManager::MatchScreen(bool isMatch) {
    if (UICamera* camera = UICamera::Current()) camera->MatchScreen(isMatch);
}

// Unlike MatchScreen, this needs the camera to exist, since there is no factor to fall back on.
float PanelManager::GetScaleFactor() { return base::Deref(UICamera::Current(), "UI camera").GetScaleFactor(); }

// Control() enters the panel if needed, so even a call with false can create it.
void PanelManager::ShowControl(bool isShow) {
    if (ControlPanel* control = Control()) control->InitListener(isShow);
}

void PanelManager::ShowJoystick(bool isShow) {
    if (ControlPanel* control = Control()) control->ShowJoystick(isShow);
}

void PanelManager::InterruptTouch() {
    if (ControlPanel* control = Control()) control->InterruptTouch();
}
