#pragma once

#include "app/foundation/BaseKemoBehaviour.h"
#include "script/binding/Reference.h"
#include "ui/panels/PanelRequest.h"

class ControlPanel;
class LoadingPanel;
class UpdatePanel;
class WaitingPanel;

/// Opens, keeps and closes the panels of the client, and hands out their copies. Panels arrive through callbacks,
/// because what they are made from may have to be loaded first. Ids are those of the requests.
class PanelManager : public Com::Base::BaseKemoBehaviour {
public:
    using UI_LAYER = ::UI_LAYER;
    using OnPanel = base::Delegate<void(BaseUI* ui)>;

    /// Makes the panels that the boot needs.
    void Init();
    /// The rest, once the tables are there.
    void OnInitialize();

    // The fixed panels; null when their templates are missing.
    LoadingPanel* Loading();
    UpdatePanel* UpdateTips();
    WaitingPanel* Waiting();
    ControlPanel* Control();
    void ShowLoading();
    void CloseLoading(float delay = 1);
    /// Shows the waiting panel or not; with `IsShow` it also comes in or goes out.
    void ShowWaiting(bool IsWait, bool IsShow);
    void ShowControl(bool isShow);
    void ShowJoystick(bool isShow);
    void InterruptTouch();

    // Panels for scripts, whose function gets the panel's node.
    void CreatePanel(const PanelKey& key, UI_LAYER uiLayer, const script::LuaFunction& func, bool resetPos = true,
                     engine::Node* parent = nullptr);
    int ClonePanel(const PanelKey& key, UI_LAYER uiLayer, const script::LuaFunction& func, bool resetPos = true,
                   engine::Node* parent = nullptr);

    // Panels for the client.
    int CreateDefaultUI(const PanelKey& key, UI_LAYER uiLayer, const OnPanel& call, bool active);
    int CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, const OnPanel& call);
    int CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, base::Ref<IPanelRequestObject> requestObj);
    int CloneDefaultPanel(int panelType, base::Ref<IPanelRequestObject> requestObj, int requestType);

    BaseUI* GetPanel(const PanelKey& key) const;
    bool IsCreated(const PanelKey& key) const;
    bool IsActive(const PanelKey& key) const;
    bool IsHide(const PanelKey& key) const { return !IsActive(key); }
    bool IsShowBreakPanel() const;
    std::string GetUINameByName(int panelType) const;
    void ActivePanel(const PanelKey& key, bool active = true);
    void HidePanel(const PanelKey& key) { ActivePanel(key, false); }

    void ClosePanel(const PanelKey& key);
    /// One copy, or the request for it.
    void ClosePanel(const PanelKey& key, int id);
    void RecyclePanel(int panelType, int id) { ClosePanel(panelType, id); }
    void DestroyDefaultUI(const PanelKey& key, int id) { ClosePanel(key, id); }
    void DestroyUI(BaseUI* ui);
    void CloseAllPanel();
    void ClearPool();
    void SetAllPanelActive(bool active);

    engine::Node* GetLayer(UI_LAYER layer);
    engine::Node* MiddleParent() { return GetLayer(UI_LAYER::MIDDLE); }

    // How many copies are made in one frame.
    void SetUICloneNum(int num);
    void SetDynamicUICloneRate(float rate);
    void SetCloneRate(float rate);
};
