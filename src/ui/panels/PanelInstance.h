#pragma once

#include "base/Delegate.h"
#include "common/objects/IDGenerator.h"
#include "logic/config/ConfigFwd.h"
#include "ui/panels/PanelRequest.h"

#include <vector>

namespace engine {
class Node;
class Object;
} // namespace engine

/// When a panel that nobody uses goes for good.
enum class UI_CACHE_TYPE : std::uint8_t { DONT_DELETE = 1, SCENE_DELETE = 2, CLOSE_DELETE = 3 };

/// One kind of panel. It has the template loaded, makes the main panel or copies from it, and keeps what was closed for
/// the next time.
class PanelInstance final : public base::Tracked {
public:
    using OnPanel = base::Delegate<void(BaseUI* ui)>;
    struct Request {
        bool clone = false; // a copy, not the main panel
        base::Ref<engine::Node> parent;
        OnPanel answer;
        int id = 0;
    };

    /// A panel that is built into the program; it never goes.
    explicit PanelInstance(std::string name);
    /// A row of the table "UIRes".
    explicit PanelInstance(const ClientLogic::RowPtr& row);

    int ID() const { return m_ID; }
    int ResID() const { return m_ResID; }
    const std::string& Name() const { return m_Name; }
    UI_CACHE_TYPE CacheType() const { return m_CacheType; }
    int StageType() const { return m_Stage; }
    bool IsLocal() const { return m_IsLocal; }
    bool IsBreak() const { return m_IsBreak; }
    bool IsShow() const { return m_IsShow; }
    /// Its time is up.
    bool IsDestroyed() const { return m_Destroyed; }

    /// Gives the id of the request. Of several requests for the main panel only the newest is answered; copies come
    /// as the budget of each frame allows.
    int CreatPanel(Request request);
    /// The main panel, also while it is closed; null before it was made.
    BaseUI* MainPanel() const { return m_MainPanel.Get(); }
    bool IsMainPanelExist() const { return m_MainPanel && !m_RecycledMainPanel; }
    BaseUI* Using(int id) const;
    void SetShow(bool show);

    void DestroyPanel(BaseUI& ui);
    void DestroyPanel(int id);
    void DestroyMainPanel();
    /// Answers requests. `budget` says how many copies may still be made in this frame.
    void TickFram(float delta, int& budget);
    /// Destroys all that it made and forgets all requests. The next request begins afresh.
    void Release();

private:
    void LoadTemplate();
    void OnTemplate(int resID, engine::Object* res, const base::Variant& par);
    void AnswerMain();
    void AnswerClones(int& budget);
    BaseUI* Make(const Request& request);
    void TryDestroy();

    int m_ID = -1, m_ResID = 0, m_PoolAmount = 1, m_Stage = 0;
    std::string m_Name;
    UI_CACHE_TYPE m_CacheType = UI_CACHE_TYPE::DONT_DELETE;
    float m_DelayTime = 10;
    bool m_IsLocal = false, m_IsBreak = false, m_PlayAni = false;
    bool m_HidesByActive = false; // else a hidden main panel lies far away

    Common::IDGenerator m_IDCreator;
    std::vector<Request> m_Requests; // oldest first
    int m_LoadID = 0;
    bool m_IsLoading = false, m_IsLoaded = false;
    base::Ref<engine::Node> m_Orign;

    base::Ref<BaseUI> m_MainPanel;
    bool m_RecycledMainPanel = true, m_IsShow = false, m_Destroyed = false;
    base::Vec3 m_LastMainPanelPos;
    std::vector<base::Ref<BaseUI>> m_UsingPanel, m_Pool;
    float m_WaitTimeCount = -1; // seconds unused; below 0 when in use
};
