#pragma once

#include "base/Delegate.h"
#include "base/OrderedMap.h"
#include "common/framework/EventDefine.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "common/pools/AbstractPool.h"
#include "logic/config/ConfigFwd.h"
#include "ui/panels/PanelCloneQueue.h"
#include "ui/panels/PanelRequest.h"

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

class BaseRequest;
class ControlPanel;
class LoadingPanel;
class MSGArgs;
class PanelInstance;
class UICharacters;
class UIEmptyObjectCreator;
class UpdatePanel;
class WaitingPanel;
namespace Com::Event {
class EventParam;
}

/// Opens, keeps and closes the panels of the client, and hands out copies of them. Panels arrive through callbacks,
/// because what they are made from may have to be loaded first; when that fails, the callbacks of those that are placed
/// here stay silent. Ids are those of the requests; 0 and -1 are none.
class PanelManager final : public Com::Base::BaseKemoBehaviour {
public:
    using UI_LAYER = ::UI_LAYER;
    using OnPanel = base::Delegate<void(BaseUI* ui)>;

    PanelManager();
    ~PanelManager() override;

    /// The application's own; null while there is none.
    static PanelManager* Current() { return current_.Get(); }

    /// Makes the panels that the boot needs.
    void Init();
    /// The rest, once the tables are there.
    void OnInitialize();

    // The panels of the client itself; null when their templates are missing, the joystick also until it has loaded.
    LoadingPanel* Loading();
    WaitingPanel* Waiting();
    UpdatePanel* UpdateTips();
    ControlPanel* Control();
    /// The main panel of a kind, which is entered here if it wasn't.
    BaseUI* GetCreateDefaultUI(const PanelKey& key);
    void ShowLoading();
    void CloseLoading(float delay = 1);
    /// Shows the waiting panel or not; with `IsShow` it also comes in or goes out.
    void ShowWaiting(bool IsWait, bool IsShow);
    /// Shows the waiting panel or not, for a kind whose row asks for it.
    void IsShowWait(const PanelKey& key, bool IsWait);
    void MatchScreen(bool isMatch);
    void ShowControl(bool isShow);
    void ShowJoystick(bool isShow);
    void InterruptTouch();
    // For whoever may run without panels: then there is nothing to show.
    static LoadingPanel* LoadingIfAny();
    static UpdatePanel* UpdateTipsIfAny();
    static ControlPanel* ControlIfAny();
    static void ShowProgressIfAny(float current, float next);
    static void ShowWaitingIfAny(bool isWaiting);
    /// Whether the loading panel covers the screen. Nobody opens it as a panel.
    static bool IsLoadShown();

    /// A panel for a script: shown under the parent, or else on its layer. -1 for an unknown one.
    int GetCreatePanel(const PanelKey& key, UI_LAYER uiLayer, OnPanel func, bool clone, bool resetPos = true,
                       engine::Node* parent = nullptr);
    // Panels for the client, in the middle of their layer. 0 for an unknown one.
    int LoadCreateDefaultUI(const PanelKey& key, UI_LAYER uiLayer, OnPanel call,
                            base::Ref<IPanelRequestObject> requestObj, bool clone, bool active);
    int CreateDefaultUI(const PanelKey& key, UI_LAYER uiLayer, OnPanel call, bool active);
    int CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, OnPanel call);
    int CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, base::Ref<IPanelRequestObject> requestObj);
    // Panels that their requester places. These hear of a failure too, as null.
    /// -1 for an unknown one.
    int GetCreatePanel(const PanelKey& key, OnPanel callback, bool clone);
    int CloneDefaultPanel(int panelType, OnPanel callback) { return GetCreatePanel(panelType, callback, true); }
    /// 0 for an unknown one.
    int CloneDefaultPanel(int panelType, base::Ref<IPanelRequestObject> requestObj, int requestType);

    // Floating numbers: over a character or role, and at a point of the world. 0 when there is no panel for them.
    int CloneHealNum(std::string_view text, base::Color bottom, base::Color top, std::uint32_t target, bool follow);
    int CloneHurtNum(std::string_view text, base::Color bottom, base::Color top, base::Vec3 offset, base::Vec3 pos,
                     bool crit);

    /// The main panel, also a closed one.
    BaseUI* GetPanel(const PanelKey& key) const;
    bool IsCreated(const PanelKey& key) const;
    bool IsCreated(const PanelKey& key, int instance_id) const;
    using BaseKemoBehaviour::IsActive;
    bool IsActive(const PanelKey& key) const;
    bool IsHide(const PanelKey& key) const { return !IsActive(key); }
    bool IsCloneActive(int panelType, int cloneID) const;
    void SetCloneActive(int panelType, int cloneID, bool active);
    /// One of those that interrupt the guide.
    bool IsShowBreakPanel() const;
    /// Of a panel that was opened before.
    std::string GetUINameByName(int panelType) const;
    // By the table "UIRes"; 0 and empty without a row.
    static int GetResIdByName(const PanelKey& key);
    static int GetResIdByType(int id) { return GetResIdByName(id); }
    static std::string GetResNameByID(int id);

    void ActivePanel(const PanelKey& key, bool active = true);
    void HidePanel(const PanelKey& key) { ActivePanel(key, false); }
    /// The guide doesn't hear of the next opening of "MainPanel".
    void StopOpenMainUI() { m_OpenMain = false; }
    /// Tells the guide after so many seconds that a panel has opened or closed.
    void SendActiveUI(const std::string& name, bool active, float delay);

    /// The main panel; no request for the kind is answered any more.
    void RecyclePanel(const PanelKey& key);
    /// One copy, or the request for it.
    void RecyclePanel(const PanelKey& key, int id);
    /// A panel whose kind is gone is destroyed.
    void RecyclePanel(BaseUI* ui);
    void RecyclePanel(engine::Node* node);
    void ClosePanel(const PanelKey& key) { RecyclePanel(key); }
    void ClosePanel(const PanelKey& key, int id) { RecyclePanel(key, id); }
    void CloseDefaultPanel(int panelType, int id) { RecyclePanel(panelType, id); }
    void DestroyDefaultUI(const PanelKey& key, int id) { RecyclePanel(key, id); }
    void DestroyUI(BaseUI* ui) { RecyclePanel(ui); }
    /// Finds the kind by the panel's name, and so the fixed ones too.
    void DestroyUIGameObject(BaseUI* obj);
    /// The main panel, without a word to the guide. Only with `check` may that be the end of its kind.
    void DestroyPanel(const PanelKey& key, bool check = false);
    /// All but the client's own.
    void CloseAllPanel();
    /// The next session may have another table of them.
    void ForgetPanels();
    void ClearPool();
    /// Drops the panels that belong to a stage which ends.
    void HandleStageExit(int stageType);
    /// Moves the layers of the game's screens out of sight, or back.
    void SetAllPanelActive(bool active);

    // Null while the canvas is missing.
    engine::Node* GetLayer(UI_LAYER layer) const;
    engine::Node* FirstParent() const;
    engine::Node* MiddleParent() const { return GetLayer(UI_LAYER::MIDDLE); }

    // How many copies are made in one frame, over all kinds; and a factor on how many idle ones each kind hands out.
    void SetUICloneNum(int num) { clones_.SetUICloneNum(num); }
    void SetDynamicUICloneRate(float rate) { clones_.SetDynamicUICloneRate(rate); }
    void SetCloneRate(float rate);

    /// The characters that panels show until the map closes.
    UICharacters& Characters() { return *characters_; }
    void DelUIAllRole();
    /// From sizes on the canvas to those of things of the world that are shown on it.
    static float GetScaleFactor();
    UIEmptyObjectCreator& EmptyCreator() { return *m_EmptyCreator; }

    /// Null for a kind that wasn't opened, or has been dropped.
    PanelInstance* FindInstance(const PanelKey& key) const;

protected:
    void OnAdded() override { current_ = this; }
    void OnFrame() override;
    void OnLateFrame() override;
    void OnWillRender() override;

private:
    friend class PanelInstance;
    PanelCloneQueue& Clones() { return clones_; }
    void OnGetPanel(BaseUI& ui, BaseRequest& request);
    void ReleaseRequest(std::unique_ptr<BaseRequest> request);

    /// Made from its row when it isn't there; null, with a warning, without one.
    PanelInstance* GetPanelInstance(const PanelKey& key);
    /// One that somebody wants to see can't be had. Without that of the login nobody comes into the game.
    static void ReportMissing(const std::string& panel, const std::string& reason);
    /// Null where there is no instance yet.
    PanelInstance* KnownInstance(const PanelKey& key) const;
    PanelInstance* CreatPanelInstance(const ClientLogic::RowPtr& row);
    template<class T>
    std::unique_ptr<T> CreatRequest(PanelInstance& ins, UI_LAYER uiLayer);
    template<class T>
    std::unique_ptr<T> CreatNumRequest(base::Color bottom, base::Color top);
    static int Open(std::unique_ptr<BaseRequest> request, bool clone, engine::Node* parent = nullptr);
    void SetUIActive(BaseUI* ui, PanelInstance& instance, bool active);

    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);
    void OnStageExit(const base::ObjectRef& sender, Com::Event::EventParam& param);
    void OnEventMessage(EventDefine messageID, const base::VariantList& pars);
    template<class F>
    void DropInstances(const F& picks);

    static inline base::Ref<PanelManager> current_;

    std::vector<std::unique_ptr<PanelInstance>> m_PanelList; // those of the table, oldest first
    std::vector<std::unique_ptr<PanelInstance>> fixedPanels_;
    base::OrderedMap<std::string, PanelInstance*> m_Panels;
    std::unordered_map<int, PanelInstance*> m_PanelsIntKey;
    Common::AbstractPool m_RequestPool;
    PanelCloneQueue clones_;
    float m_CloneRate = 1;
    bool m_OpenMain = true;

    mutable std::array<base::Ref<engine::Node>, static_cast<std::size_t>(UI_LAYER::INVALID)> layers_;
    mutable base::Ref<engine::Node> firstParent;
    base::Ref<engine::Node> poolParent;
    std::unique_ptr<UIEmptyObjectCreator> m_EmptyCreator;
    std::unique_ptr<UICharacters> characters_;
};
