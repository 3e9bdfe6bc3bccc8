/*
 * Serves the requests for one kind of panel: loads its template, makes panels from it, answers
 * with them and takes them back. CreatPanel puts each request on a list. Once the template is
 * there, MainHandleRequest shows the main panel, and CloneHandleRequest hands out copies from the
 * pool or through the clone queue and OnPanelCreated. Answers go through HanldeRequest and may
 * change the list, so a request is taken off it before its answer. Closing hides the main panel
 * and pools copies; TryDestroy then may start the wait after which TickFram sets m_Destroyed.
 */
#include "ui/panels/PanelInstance.h"

#include "base/Numbers.h"
#include "engine/assets/Bundle.h"
#include "engine/canvas/Tween.h"
#include "engine/core/Instantiate.h"
#include "engine/core/Layers.h"
#include "logic/config/ConfigTable.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/EngineObjectManager.h"
#include "resources/bundles/ResourceManager.h"
#include "resources/storage/GameConfig.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/BaseUI.h"
#include "ui/panels/PanelManager.h"
#include "ui/widgets/RendererMasks.h"

#include <cmath>

using namespace engine;
using namespace Com::Res;

namespace {
/// The column "CloseType". With any other value the main panel moves away and copies are switched off.
enum CloseType { SwitchOff = 1, MoveAway = 2 };

bool IsForMain(const PanelInstance::PanelRequestInstance& request) { return !request.IsClone; }

/// Gives a used copy the place that a new one has.
void PlaceLike(const Node& orign, Node& node) {
    node.SetLocalRotation(orign.LocalRotation());
    node.SetLocalScale(orign.LocalScale());
    RectTransform* rect = node.GetRect();
    rect&& orign.GetRect() ? rect->SetAnchoredPosition3D(orign.GetRect()->AnchoredPosition3D())
                           : node.SetLocalPosition(orign.LocalPosition());
}

/// One that slides is on its way there, or has left it.
Vec3 PlaceOf(const Node& panel) {
    const auto* slide = panel.Get<TweenPosition>();
    if (!slide || !slide->IsEnabled() || slide->worldSpace) return panel.LocalPosition();
    // Of the two ends the one nearer to the parent's origin counts as the place: a slide from x =
    // -800 to x = 0 gives 0, wherever the panel is at the moment. At equal distances it is the end
    // of the slide.
    return slide->from.SquaredLength() < slide->to.SquaredLength() ? slide->from : slide->to;
}
} // namespace

PanelInstance::PanelInstance(PanelManager& manager, std::string_view path, std::string name)
    : manager_(manager), m_Name(std::move(name)), m_LocalPath(std::string(path) + m_Name), m_IsLocal(true) {}

PanelInstance::PanelInstance(PanelManager& manager, const ClientLogic::RowPtr& row)
    : manager_(manager), m_ID(row->GetInt("SystemID", -1)), m_ResID(row->GetInt("ResId", 0)),
      m_Stage(row->GetByte("Stage", 0)), m_Name(row->GetString("Name").value_or("")),
      m_CacheType(static_cast<UI_CACHE_TYPE>(row->GetByte("SaveType", 2))),
      m_DelayTime(row->GetFloat("AndroidDelayTime", 10)), m_IsMainPanel(row->GetInt("InsAmount", 1) == 1),
      m_IsWait(row->GetBool("IsWait", false)), m_IsBreak(row->GetBool("IsBreak", false)),
      m_PlayAni(row->GetBool("AutoAni", false)), m_OrignMaxCloneNum(row->GetInt("OnceCreatNum", 1)) {
    const int closeType = row->GetByte("CloseType", 255), poolAmount = row->GetInt("PoolAmount", 1);
    m_HidesByActive = closeType == SwitchOff;
    m_Pool.SetMoveDeactive(closeType == MoveAway);
    m_Pool.SetMaxAmount(poolAmount);
    if (poolAmount > 1) m_Pool.PreWarm(poolAmount / 2);
    ScaleMaxCloneNum(1);
}

PanelInstance::~PanelInstance() = default;

// Works from the authored number and not from the last result, so repeated calls don't add up. An
// authored 3 with a scale of 0.5 gives 2.
void PanelInstance::ScaleMaxCloneNum(float scale) {
    // With none, requests would wait for ever beside idle copies.
    m_MaxCloneNum = std::max(1, base::ToInt32(std::ceil(static_cast<float>(m_OrignMaxCloneNum) * scale)));
}

void PanelInstance::SetRecyclePosOffset(Vec3 offset) {
    m_RecyclePosOffset = offset;
    m_Pool.SetRecyclePos(offset);
}

// The answer may come before this returns, when the template is already there, so the code that is
// answered may not know the id yet.
int PanelInstance::CreatPanel(Request request) {
    m_Destroyed = false;
    const int id = request.ID = m_IDCreator.GeneratIntID();
    request.IsClone = !m_IsMainPanel;
    // Remembered apart, for Parent turns null when its node goes, and DropOrphans must tell that
    // from a request that never had one.
    request.HasParent = static_cast<bool>(request.Parent);
    m_RequestList.push_back(std::move(request));
    if (m_IsLocal && !m_Orign) m_Orign = BuiltIn::Load<Node>(m_LocalPath);
    m_Orign || m_IsLocal ? HandleRequest() : LoadTemplate();
    return id;
}

bool PanelInstance::IsRequested(int id) const {
    return std::ranges::find(m_RequestList, id, &Request::ID) != m_RequestList.end();
}

void PanelInstance::LoadTemplate() {
    m_CurrentState = STATE::LOADING;
    if (m_Loader && m_Loader->IsLoading()) return;
    if (!m_Loader) m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
    m_Loader->SetMaxType(RES_MAX_LOAD_TYPE::UI);
    m_Loader->Load(m_ResID, 0, {}, this);
    if (m_Loader && m_Loader->IsLoading()) KeepAcrossMaps(true);
}

void PanelInstance::KeepAcrossMaps(bool keep) const {
    if (m_CacheType != UI_CACHE_TYPE::SCENE_DELETE) ResourceManager::Instance().SetResStatic(this, m_ResID, keep);
}

void PanelInstance::OnResourcePrepare(BaseAssetsLoader*, int, int resID, const base::Variant&) {
    KeepAcrossMaps(true);
    EngineObjectManager& objects = EngineObjectManager::Instance();
    // The use of an earlier template is given back first, so that just one is held for Release to
    // return.
    objects.ReturnEngineObject(m_UseID);
    Node* orign = nullptr;
    m_UseID = objects.GetEngineObject(resID, orign);
    m_Orign = orign;
    const bool hasBundle = m_ResID != 0 && m_ResID != -1;
    // One that was given up on the way, with its map, isn't missing.
    if (!orign && (!hasBundle || ResourceManager::Instance().GetLoadedInstance(m_ResID))) {
        const std::string reason = "its bundle " + std::to_string(m_ResID) + " is missing or damaged";
        ClientLogic::Debug::LogErrorFormat("there is no {0}: {1}", m_Name, reason);
        PanelManager::ReportMissing(m_Name, reason);
    }
    HandleRequest();
}

// Without a template the waiting requests are answered with null. The list is emptied before that,
// so that a request made from within an answer isn't caught up in the same loop.
void PanelInstance::HandleRequest() {
    m_CurrentState = STATE::LOADED;
    if (!m_Orign) {
        for (Request& request : std::exchange(m_RequestList, {})) {
            manager_.Clones().StopCloneRequest(request.CloneRequestID);
            HanldeRequest(std::move(request), nullptr);
        }
    } else if (m_IsLocal || m_MainPanel) { // the boot goes on with its panels at once
        MainHandleRequest();
    }
}

void PanelInstance::TickFram(float delta) {
    DropOrphans();
    if (m_CurrentState == STATE::LOADED && !m_RequestList.empty()) {
        m_Orign ? MainHandleRequest() : HandleRequest();
        CloneHandleRequest();
    }
    // Time counts only in this state. A new request, or showing the main panel, sets another state
    // and so calls the destruction off.
    if (m_CurrentState == STATE::WAIT_DESTROY && (m_WaitTimeCount += delta) >= m_DelayTime) m_Destroyed = true;
}

void PanelInstance::Tick() { m_Pool.HeartBeat(ClientLogic::TimeAPI::GetTick()); }

// The newest request gets the main panel; older ones are dropped without an answer. The first pass
// only makes the panel and a later one fills it, save for a local panel, where both happen in one
// go.
void PanelInstance::MainHandleRequest() {
    const auto newest = std::find_if(m_RequestList.rbegin(), m_RequestList.rend(), IsForMain);
    if (newest == m_RequestList.rend()) return;
    if (!m_MainPanel) {
        // Read now, because making the node may run hooks that change the list, after which newest
        // can't be used any more.
        const bool resetPos = newest->ResetPos;
        Node& node = *Instantiate(*m_Orign, newest->Parent.Get());
        m_MainPanel = GetUI(node);
        m_IsShow = false;
        if (resetPos) {
            node.SetLocalScale(Vec3::One);
            node.SetLocalPosition({});
        }
        m_LastMainPanelPos = node.LocalPosition();
        if (m_IsLocal) return MainHandleRequest();
        // Making it and filling it are both dear: they get a frame each.
        node.SetLocalPosition(m_LastMainPanelPos + Vec3{0, -1000, 0});
        isParked_ = true;
        return;
    }
    // Turns the reverse iterator into an index: with three requests and the newest at the end, the
    // distance is 3 and the index 2.
    Request request = Take(static_cast<std::size_t>(m_RequestList.rend() - newest) - 1);
    // Done before the answer, so that a request made from within it survives.
    DropRequests(IsForMain);
    BaseUI& ui = *m_MainPanel;
    if (request.Parent) ui.GetNode()->SetParent(request.Parent.Get());
    if (std::exchange(isParked_, false)) {
        ui.GetNode()->SetLocalPosition(m_LastMainPanelPos);
        for (UMask* mask : ui.GetNode()->AllBelow<UMask>()) mask->UpdateMask(); // they still clip below the screen
    }
    ui.id = request.ID;
    m_RecycledMainPanel = false;
    SetShow(true);
    HanldeRequest(std::move(request), &ui);
    isOpening_ = m_PlayAni;
}

// The flag is used up here, so each opening is followed once, and not at all if the panel was
// closed again meanwhile.
void PanelInstance::BeginAnimation() {
    if (std::exchange(isOpening_, false) && m_IsShow && m_MainPanel) m_MainPanel->FollowTween();
}

// Serves waiting copies from the pool while that lasts and asks the clone queue for the rest. A
// request that is already queued can still get a pooled copy; Take then withdraws it from the
// queue.
void PanelInstance::CloneHandleRequest() {
    int handedOut = 0;
    for (std::size_t i = 0; i < m_RequestList.size() && m_CurrentState == STATE::LOADED;) {
        Request& request = m_RequestList[i];
        if (request.IsClone && m_Pool.GetPoolNum() > 0) {
            // With a limit of 2 the third request that the pool could serve waits for the next
            // call. Tries that gave no panel count too, which keeps the loop from running on.
            if (handedOut++ == m_MaxCloneNum) return;
            const int id = request.ID;
            const bool resetPos = request.ResetPos;
            BaseUI* ui = m_Pool.GetOne(request.Parent.Get());
            if (ui && m_Orign && !resetPos) PlaceLike(*m_Orign, *ui->GetNode());
            // The panel has run its hooks, and an answer runs anything: the list may be another one after both.
            const auto waiting = std::ranges::find(m_RequestList, id, &Request::ID);
            if (ui && waiting == m_RequestList.end())
                m_Pool.Recycle(*ui);
            else if (ui)
                HandOverClone(Take(static_cast<std::size_t>(waiting - m_RequestList.begin())), ui);
            // Indices may have shifted, so the search starts over. Those already queued have a
            // CloneRequestID and aren't queued twice.
            i = 0;
            continue;
        }
        if (request.IsClone && request.CloneRequestID == 0)
            request.CloneRequestID = manager_.Clones().StartCloneRequest(m_Orign.Get(), this, request.Parent.Get());
        ++i;
    }
}

// A copy whose request was withdrawn, or whose parent has gone, has no taker and is destroyed. A
// null node still answers its request, with null.
void PanelInstance::OnPanelCreated(int cloneRequestID, Node* node) {
    DropOrphans();
    const auto waiting = std::ranges::find(m_RequestList, cloneRequestID, &Request::CloneRequestID);
    if (waiting == m_RequestList.end()) return Destroy(node);
    Request request = Take(static_cast<std::size_t>(waiting - m_RequestList.begin()));
    HandOverClone(std::move(request), node ? GetUI(*node) : nullptr);
}

BaseUI* PanelInstance::GetUI(Node& node) const {
    BaseUI* ui = node.GetOrAdd<BaseUI>();
    ui->panelName = m_Name;
    ui->panleType = m_ID;
    return ui;
}

void PanelInstance::HandOverClone(Request request, BaseUI* ui) {
    if (ui) {
        // Id and list are set before the answer, so that Using finds the copy from within it.
        ui->id = request.ID;
        std::erase(m_UsingPanel, nullptr);
        m_UsingPanel.push_back(ui);
    }
    HanldeRequest(std::move(request), ui);
}

void PanelInstance::HanldeRequest(Request request, BaseUI* ui) {
    base::Guard("answer with a panel", [&] {
        request.HandleFuc(ui);
        if (request.HandleObj) request.HandleObj->OnGetPanel(request.Type, ui, {});
        if (request.Par && ui) manager_.OnGetPanel(*ui, *request.Par);
    });
    // Given back only after the answer, where manager_ still reads it, and also when there is no
    // panel.
    manager_.ReleaseRequest(std::move(request.Par));
}

// Also withdraws the wish for a copy, which would otherwise be made for nobody. Later requests
// move down by one index.
PanelInstance::Request PanelInstance::Take(std::size_t index) {
    Request request = std::move(m_RequestList[index]);
    m_RequestList.erase(m_RequestList.begin() + static_cast<std::ptrdiff_t>(index));
    manager_.Clones().StopCloneRequest(request.CloneRequestID);
    return request;
}

// Goes from the back, so that taking one doesn't move those still to be looked at. The dropped
// ones get no answer.
template<class F>
void PanelInstance::DropRequests(const F& picks) {
    for (std::size_t i = m_RequestList.size(); i-- > 0;)
        if (picks(m_RequestList[i])) manager_.ReleaseRequest(Take(i).Par);
}

void PanelInstance::DropOrphans() {
    const std::size_t before = m_RequestList.size();
    DropRequests([](const Request& request) { return request.HasParent && !request.Parent; });
    if (m_RequestList.size() < before) TryDestroy();
}

// Looks among the copies only. The main panel's id isn't found here, so IsActive, SetActive and
// DestroyPanel by id don't reach that panel.
BaseUI* PanelInstance::Using(int id) const {
    for (const auto& ui : m_UsingPanel)
        if (ui && ui->id == id) return ui.Get();
    return nullptr;
}

bool PanelInstance::IsActive(int id) const {
    const BaseUI* ui = Using(id);
    return ui && ui->GetNode()->ActiveInHierarchy();
}

void PanelInstance::SetActive(int id, bool active) {
    if (BaseUI* ui = Using(id)) ui->GetNode()->SetActive(active);
}

void PanelInstance::SetShow(bool show) {
    if (show && m_MainPanel) {
        m_RecycledMainPanel = m_Destroyed = false;
        if (m_CurrentState == STATE::WAIT_DESTROY) m_CurrentState = STATE::LOADED;
    }
    // One that is closed before it was filled is still parked, where it would stay switched on.
    if ((std::exchange(m_IsShow, show) == show && !isParked_) || !m_MainPanel) return;
    BaseUI& ui = *m_MainPanel;
    Node& node = *ui.GetNode();
    if (m_HidesByActive) {
        node.SetActive(show);
        if (node.ActiveSelf()) ui.RecoverSprit();
        return;
    }
    // A parked panel stands 1000 below its own place, which must not be remembered;
    // m_LastMainPanelPos then stays as it was.
    if (!show && !std::exchange(isParked_, false)) m_LastMainPanelPos = PlaceOf(node);
    node.SetLocalPosition(show ? m_LastMainPanelPos : m_RecyclePosOffset);
    if (show && m_PlayAni) ui.PlayTween();
}

// A slide that still runs can carry a hidden panel out of its hiding place; this puts it back.
// Only z tells whether it has left, and a difference below 1 counts as hidden.
void PanelInstance::StayHidden() {
    if (!m_MainPanel || m_IsShow || isParked_ || m_HidesByActive) return;
    Node& node = *m_MainPanel->GetNode();
    const Vec3 place = node.LocalPosition();
    if (std::abs(place.z - m_RecyclePosOffset.z) < 1) return;
    // Sliding in it comes nearer to its place, and sliding out it leaves that.
    if (place.SquaredLength() < m_LastMainPanelPos.SquaredLength()) m_LastMainPanelPos = place;
    node.SetLocalPosition(m_RecyclePosOffset);
}

Node* PanelInstance::PoolParent() {
    if (m_Parent || !m_UITopParent) return m_Parent.Get();
    if (GameConfig::IsPack()) return m_UITopParent.Get(); // a node for each kind only helps developers
    m_Parent = Node::Create(m_Name, m_UITopParent.Get());
    m_Parent->SetLayer(static_cast<int>(Layer::UI));
    m_Parent->Add<RectTransform>();
    return m_Parent.Get();
}

// The main panel is just hidden, and a copy goes back to the pool. A panel that is neither is left
// alone, though TryDestroy can still run.
void PanelInstance::DestroyPanel(BaseUI& ui, bool checkDestroy, bool resetParent) {
    if (m_MainPanel == &ui) {
        m_RecycledMainPanel = true;
        SetShow(false);
        if (resetParent) ui.GetNode()->SetParent(m_UITopParent.Get());
    } else if (std::erase(m_UsingPanel, &ui) > 0) {
        if (Node* parent = m_RecycleSetParent ? PoolParent() : nullptr) ui.GetNode()->SetParent(parent);
        m_Pool.Recycle(ui);
    }
    if (checkDestroy) TryDestroy();
}

void PanelInstance::DestroyPanel(int id) {
    if (BaseUI* ui = Using(id)) return DestroyPanel(*ui, true, false);
    DropRequests([id](const Request& request) { return request.ID == id; });
    TryDestroy();
}

void PanelInstance::DestroyMainPanel(bool check) {
    // Dropped first, or the next TickFram would open the panel again.
    DropRequests(IsForMain);
    if (m_MainPanel) return DestroyPanel(*m_MainPanel, check, false);
    // With no request left a running load has no taker, while copies that still wait keep it
    // going.
    if (m_RequestList.empty()) StopLoading(false);
    TryDestroy();
}

// Goes on only for CLOSE_DELETE, and only when no request, copy or main panel is in use. Each call
// that gets through starts the wait from zero.
void PanelInstance::TryDestroy() {
    std::erase(m_UsingPanel, nullptr);
    const bool isUsed = !m_RequestList.empty() || !m_UsingPanel.empty() || IsMainPanelExist();
    if (m_CacheType != UI_CACHE_TYPE::CLOSE_DELETE || isUsed) return;
    StopLoading(false);
    m_CurrentState = STATE::WAIT_DESTROY;
    m_WaitTimeCount = 0;
}

// Without force it acts only during a load. Requests still on the list are dropped unanswered.
void PanelInstance::StopLoading(bool force) {
    if (!force && m_CurrentState != STATE::LOADING) return;
    if (m_Loader) AssetsLoadManager::Instance().Recycle(m_Loader);
    DropRequests([](const Request&) { return true; });
    m_CurrentState = STATE::IDLE;
}

void PanelInstance::SendDestroyMessage() {
    m_RecycledMainPanel = true;
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_CLEAR_PANEL, m_Name);
}

void PanelInstance::Release() {
    StopLoading(true);
    m_RecycledMainPanel = true;
    m_IsShow = isParked_ = m_Destroyed = false;
    m_UsingPanel.push_back(std::exchange(m_MainPanel, nullptr));
    // The list is emptied first, so that nothing run by the destruction finds a panel in use. The
    // main panel has joined the copies and goes the same way.
    for (const auto& ui : std::exchange(m_UsingPanel, {}))
        if (ui) UIGameObjectPool::DestroyUI(*ui);
    m_Pool.Clear();
    Destroy(std::exchange(m_Parent, nullptr));
    m_Orign = nullptr;
    if (m_IsLocal) return;
    KeepAcrossMaps(false);
    EngineObjectManager::Instance().ReturnEngineObject(m_UseID);
}
