#pragma once

#include "base/OrderedMap.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "script/binding/Reference.h"
#include "ui/panels/PanelRequest.h"

#include <memory>
#include <vector>

class LoadingPanel;
class MSGArgs;
class PanelInstance;
class UpdatePanel;
class WaitingPanel;
namespace Client {
class Character;
}

/// Stand-in: opens, keeps and closes the panels of the client, and hands out copies of them. Panels arrive through
/// callbacks, because what they are made from may have to be loaded first; a callback gets null when that fails. Ids
/// are those of the requests; 0 and -1 are none.
class PanelManager final : public Com::Base::BaseKemoBehaviour {
public:
    using UI_LAYER = ::UI_LAYER;
    using OnPanel = base::Delegate<void(BaseUI* ui)>;

    PanelManager();
    ~PanelManager() override;

    /// Makes the panels that the boot needs.
    void Init();
    /// The rest, once the tables are there.
    void OnInitialize();

    // The fixed panels; null when their templates are missing.
    LoadingPanel* Loading();
    WaitingPanel* Waiting();
    UpdatePanel* UpdateTips();
    /// A panel that is made at once, from a template that is built into the program.
    BaseUI* GetCreateDefaultUI(const PanelKey& key);
    void ShowLoading();
    void CloseLoading(float delay = 1);
    /// Shows the waiting panel or not; with `IsShow` it also comes in or goes out.
    void ShowWaiting(bool IsWait, bool IsShow);
    void ShowControl(bool isShow);

    // Panels for scripts, whose function gets the panel's node.
    int GetCreatePanel(const PanelKey& key, UI_LAYER uiLayer, const script::LuaFunction& func, bool clone,
                       bool resetPos = true, engine::Node* parent = nullptr);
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
    /// Of a panel that was opened before.
    std::string GetUINameByName(int panelType) const;
    void ActivePanel(const PanelKey& key, bool active = true);
    void HidePanel(const PanelKey& key) { ActivePanel(key, false); }

    void ClosePanel(const PanelKey& key);
    /// One copy, or the request for it.
    void ClosePanel(const PanelKey& key, int id);
    void RecyclePanel(int panelType, int id) { ClosePanel(panelType, id); }
    void CloseDefaultPanel(int panelType, int id) { ClosePanel(panelType, id); }
    void DestroyDefaultUI(const PanelKey& key, int id) { ClosePanel(key, id); }
    /// All but the fixed ones.
    void CloseAllPanel();
    void ClearPool() { CloseAllPanel(); }
    /// Drops the panels that belong to a stage which ends.
    void HandleStageExit(int stageType);
    /// Moves the layers of the game's screens out of sight, or back.
    void SetAllPanelActive(bool active);

    /// Null while the canvas is missing.
    engine::Node* GetLayer(UI_LAYER layer) const;
    engine::Node* MiddleParent() const { return GetLayer(UI_LAYER::MIDDLE); }

    // Characters that panels show until the map closes. Their ids are of the client's own making.
    std::uint32_t LinkUIRole(int model_id, engine::Node* parent);
    /// Null for an id that no panel shows.
    Client::Character* FindUIRole(std::uint32_t unique_id) const;
    void DelUIRole(std::uint32_t unique_id);
    void DelUIAllRole();

    // How many copies are made in one frame, over all panels: the rounded-up product, and one at least.
    void SetUICloneNum(int num) { m_OnceCloneNum = num; }
    void SetDynamicUICloneRate(float rate) { m_OnceCloneRate = rate; }

protected:
    void OnFrame() override;

private:
    PanelInstance* FindInstance(const PanelKey& key) const;
    /// Made from its row when it isn't there; null, with a warning, without one.
    PanelInstance* GetPanelInstance(const PanelKey& key);
    int Open(const PanelKey& key, UI_LAYER uiLayer, engine::Node* parent, bool clone, bool resetPos, bool active,
             const OnPanel& call);
    void SetUIActive(BaseUI& ui, PanelInstance& instance, bool active);
    void OnMessageSceneLoad(const base::ObjectRef& sender, MSGArgs& args);
    /// Drops the kinds of panel that it picks.
    template<class F>
    void DropInstances(F&& picks);

    std::vector<std::unique_ptr<PanelInstance>> m_PanelList;
    base::OrderedMap<std::uint32_t, base::Ref<Client::Character>> uiCharacters;
    int m_OnceCloneNum = 1;
    float m_OnceCloneRate = 1;
};
