#pragma once

#include "base/Delegate.h"
#include "common/objects/IDGenerator.h"
#include "engine/core/Node.h"
#include "logic/config/ConfigFwd.h"
#include "resources/bundles/Requests.h"
#include "ui/panels/PanelCloneQueue.h"
#include "ui/panels/PanelRequests.h"
#include "ui/panels/UIGameObjectPool.h"

#include <memory>

class PanelManager;
namespace Com::Res {
class SingleAssetsLoader;
}

/// When a panel that nobody uses goes for good.
enum class UI_CACHE_TYPE : std::uint8_t { DONT_DELETE = 1, SCENE_DELETE = 2, CLOSE_DELETE = 3 };

/// One kind of panel. It has the template loaded, makes the main panel or copies from it, and keeps what was closed for
/// the next time. Whoever gets an answer may open or close panels of this very kind in it, or have it released.
class PanelInstance final : public base::Tracked, public Com::Res::IResourceRequestEvent, public IPanelCloneRequester {
public:
    /// One wish for a panel. Each of its three addressees that is set hears of the panel, or of null when the template
    /// can't be had.
    struct PanelRequestInstance {
        base::Delegate<void(BaseUI* ui)> HandleFuc;
        base::Ref<IPanelRequestObject> HandleObj;
        int Type = 0;                     // for that object
        std::unique_ptr<BaseRequest> Par; // for the manager
        base::Ref<engine::Node> Parent;   // when it goes, so does the request
        bool ResetPos = true;

        int ID = 0;
        bool IsClone = false, HasParent = false;
        int CloneRequestID = 0; // while it stands in the manager's queue
    };

    /// A panel that is built into the program; it never goes.
    PanelInstance(PanelManager& manager, std::string_view path, std::string name);
    /// A row of the table "UIRes".
    PanelInstance(PanelManager& manager, const ClientLogic::RowPtr& row);
    ~PanelInstance() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// What idle copies hang under.
    void InitUITopParent(engine::Node* root) { m_UITopParent = root; }
    void ScaleMaxCloneNum(float scale);
    /// Whether the next requests are for the main panel or for copies.
    void SetMainPanel(bool main) { m_IsMainPanel = main || m_IsLocal; }
    void SetRecyclePosOffset(base::Vec3 offset);
    void SetRecycleSetParent(bool setParent) { m_RecycleSetParent = setParent; }

    int ID() const { return m_ID; }
    int ResID() const { return m_ResID; }
    const std::string& Name() const { return m_Name; }
    UI_CACHE_TYPE CacheType() const { return m_CacheType; }
    int StageType() const { return m_Stage; }
    bool IsLocal() const { return m_IsLocal; }
    bool IsWait() const { return m_IsWait; }
    bool IsBreak() const { return m_IsBreak; }
    bool IsShow() const { return m_IsShow; }
    bool IsMainPanel() const { return m_IsMainPanel; }
    /// Its time is up.
    bool IsDestroyed() const { return m_Destroyed; }
    engine::Node* GetResObj() const { return m_Orign.Get(); }

    /// Gives the id of the request. Of several requests for the main panel only the newest is answered, inside this
    /// call where the panel is there; copies come as the budget of each frame allows.
    int CreatPanel(PanelRequestInstance request);
    /// The answer is still to come.
    bool IsRequested(int id) const;
    /// Also while it is closed; null before it was made.
    BaseUI* MainPanel() const { return m_MainPanel.Get(); }
    bool IsMainPanelExist() const { return m_MainPanel && !m_RecycledMainPanel; }
    /// A closed panel that is shown is in use again.
    void SetShow(bool show);
    /// Brings a hidden main panel back out of sight when something still moves it, such as a tween that slides it in.
    void StayHidden();
    /// To be called before the cameras draw. All that fills a panel has measured it in its full size and place by then,
    /// but nobody is to see it there before it has grown or slid in.
    void BeginAnimation();

    // The copies in use, by the ids of their requests.
    bool IsExist(int id) const { return Using(id); }
    bool IsActive(int id) const;
    void SetActive(int id, bool active);
    int IdleCount() const { return m_Pool.GetPoolNum(); }

    /// Takes a panel back; one that is back already is left alone.
    void DestroyPanel(BaseUI& ui, bool checkDestroy, bool resetParent);
    /// A copy, or the request for it.
    void DestroyPanel(int id);
    void DestroyMainPanel(bool check);
    /// Drops all requests without an answer.
    void StopLoading(bool force);

    /// In every frame, and in every second one.
    void TickFram(float delta);
    void Tick();
    void SendDestroyMessage();
    /// Destroys all that it made and forgets all requests. The next request begins afresh.
    void Release();

private:
    enum class STATE { IDLE, LOADING, LOADED, WAIT_DESTROY };
    using Request = PanelRequestInstance;

    void LoadTemplate();
    void KeepAcrossMaps(bool keep) const;
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;
    void OnPanelCreated(int cloneRequestID, engine::Node* node) override;
    void HandleRequest();
    void MainHandleRequest();
    void CloneHandleRequest();
    BaseUI* GetUI(engine::Node& node) const;
    void HandOverClone(Request request, BaseUI* ui);
    void HanldeRequest(Request request, BaseUI* ui);
    Request Take(std::size_t index);
    template<class F>
    void DropRequests(const F& picks);
    void DropOrphans();
    BaseUI* Using(int id) const;
    engine::Node* PoolParent();
    void TryDestroy();

    PanelManager& manager_;
    int m_ID = -1, m_ResID = 0, m_Stage = 0;
    std::string m_Name, m_LocalPath;
    UI_CACHE_TYPE m_CacheType = UI_CACHE_TYPE::DONT_DELETE;
    float m_DelayTime = 10; // seconds from its last use to its end
    bool m_IsLocal = false, m_IsMainPanel = true, m_IsWait = false, m_IsBreak = false, m_PlayAni = false;
    bool m_HidesByActive = false;                  // else a hidden main panel lies far away
    int m_OrignMaxCloneNum = 1, m_MaxCloneNum = 1; // idle copies handed out in one frame
    bool m_RecycleSetParent = true;
    base::Vec3 m_RecyclePosOffset = UIGameObjectPool::HiddenPlace;

    STATE m_CurrentState = STATE::IDLE;
    float m_WaitTimeCount = 0;
    bool m_Destroyed = false;
    std::unique_ptr<Com::Res::SingleAssetsLoader> m_Loader;
    base::Ref<engine::Node> m_Orign;
    int m_UseID = 0; // under which the template is lent

    Common::IDGenerator m_IDCreator;
    std::vector<Request> m_RequestList; // oldest first

    base::Ref<BaseUI> m_MainPanel;
    bool m_RecycledMainPanel = true, m_IsShow = false;
    bool isParked_ = false;  // new, and below the screen until it is handed over
    bool isOpening_ = false; // in this frame, so its animation has yet to begin
    base::Vec3 m_LastMainPanelPos;
    std::vector<base::Ref<BaseUI>> m_UsingPanel;
    UIGameObjectPool m_Pool;
    base::Ref<engine::Node> m_UITopParent, m_Parent;
};
