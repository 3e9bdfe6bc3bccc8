/*
 * Turns a panel's name or number into the one PanelInstance of that kind and passes wishes for
 * panels on to it. An opening call finds or makes the instance and, where the manager is to place
 * the panel, packs layer and flags into a pooled request; OnGetPanel later parents, shows and
 * hands over the panel that answers it. Questions and switches go through KnownInstance, which
 * creates nothing. Whether the main panel or a copy is meant is state of the instance, so
 * SetMainPanel has to come right before CreatPanel.
 */
#include "ui/panels/PanelManager.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "common/time/Timer.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/Layers.h"
#include "engine/core/Node.h"
#include "guide/WizardManager.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "ui/hud/HitNum.h"
#include "ui/panels/PanelInstance.h"
#include "ui/panels/UICharacters.h"
#include "ui/panels/UIEmptyObjectCreator.h"
#include "ui/panels/WaitingPanel.h"
#include "world/battle/ClientDamageManager.h"

using ClientLogic::Config;
using ClientLogic::Debug;
using engine::Node;

namespace {

constexpr std::string_view FixedPanels[] = {"WaitingPanel", "LoadingPanel", "UpdatePanel"};
constexpr std::string_view FixedPanelPath = "UI/Default/Panel/";

// A numeric key is never fixed: these panels have no number and are known by name alone.
bool IsFixed(const PanelKey& key) {
    return key.Name() && std::ranges::find(FixedPanels, *key.Name()) != std::end(FixedPanels);
}

// Scans in table order, so the first fitting row wins. Gives null when the table is not there as
// well as when no row fits.
template<class F>
ClientLogic::RowPtr FirstRow(const F& fits) {
    if (const auto table = Config().GetUIResTB())
        for (const auto& row : table->AllData())
            if (fits(*row)) return row;
    return nullptr;
}

// A name costs a scan of the table, a number goes straight to its row. Stays silent when nothing
// is found.
ClientLogic::RowPtr FindRow(const PanelKey& key) {
    if (key.Name()) return FirstRow([&](const auto& row) { return row.GetString("Name") == *key.Name(); });
    const auto table = Config().GetUIResTB();
    return table ? table->GetRow(key.Type()) : nullptr;
}

/// The panel's row, with a warning where there is none.
ClientLogic::RowPtr ExpectRow(const PanelKey& key, const PanelManager& manager) {
    // An empty name counts as no panel at all and gives null without a warning.
    if (key.Name() && key.Name()->empty()) return nullptr;
    const ClientLogic::RowPtr row = FindRow(key);
    if (row) return row;
    if (key.Name())
        Debug::LogWarningFormat("{0} UIResConf is null!", *key.Name());
    else
        Debug::LogWarningFormat("{0} UIResConf {1} is null!", manager.Name(), key.Type());
    return nullptr;
}

// Searches by path while the reference is empty. A failed search is not remembered, so the next
// call tries again.
Node* Remembered(base::Ref<Node>& node, std::string_view path) {
    if (!node) node = Node::Find(path);
    return node.Get();
}

} // namespace

PanelManager::PanelManager()
    : m_EmptyCreator(std::make_unique<UIEmptyObjectCreator>()), characters_(std::make_unique<UICharacters>()) {
    Wants(EachFrame | EachLateFrame | EachRender);
}
// Defined here because unique_ptr needs the complete types of what it deletes.
PanelManager::~PanelManager() = default;

void PanelManager::Init() {
    constexpr int KeptRequests = 20; // of each class
    m_RequestPool.SetDefaultSingleMax(KeptRequests);
    // Opened inactive, so each of them has its instance before anything else asks for it.
    for (const std::string_view name : FixedPanels) CreateDefaultUI(std::string(name), UI_LAYER::LOADING, {}, false);
    WaitingPanel* waiting = Waiting();
    if (!waiting) return;
    waiting->SetRender(false);
    waiting->Show(); // in its place: most of its users only switch it on
}

Node* PanelManager::FirstParent() const { return Remembered(firstParent, "Canvas"); }

// Paths is indexed by the value of UI_LAYER and must have an entry for each slot of layers_.
// Values 0 and 4 lead to the same node.
Node* PanelManager::GetLayer(UI_LAYER layer) const {
    static constexpr std::string_view Paths[] = {"Canvas/MiddleUI", "Canvas/LoadingUI", "Canvas/StoryUI",
                                                 "Canvas/TopUI",    "Canvas/MiddleUI",  "Canvas/BottomUI",
                                                 "3DCanvas",        "Canvas/DialogUI"};
    auto index = static_cast<std::size_t>(layer);
    // A value out of range falls back to Canvas/MiddleUI; a negative one becomes huge in the cast
    // and ends here too.
    if (index >= layers_.size()) index = 0;
    return Remembered(layers_[index], Paths[index]);
}

// The kinds.

PanelInstance* PanelManager::FindInstance(const PanelKey& key) const {
    // Names and numbers have separate maps. Fixed panels are entered in the map of names only.
    if (key.Name()) {
        PanelInstance* const* found = m_Panels.Find(*key.Name());
        return found ? *found : nullptr;
    }
    const auto found = m_PanelsIntKey.find(key.Type());
    return found == m_PanelsIntKey.end() ? nullptr : found->second;
}

PanelInstance* PanelManager::KnownInstance(const PanelKey& key) const {
    PanelInstance* instance = FindInstance(key);
    // The row is looked up just for its warning. A kind that is in the table but was never opened
    // gives null silently, and a fixed one is left out because it has no row to find.
    if (!instance && !IsFixed(key)) ExpectRow(key, *this);
    return instance;
}

// The one lookup that makes a missing instance; the opening calls use it. Null means that the
// table has no such row.
PanelInstance* PanelManager::GetPanelInstance(const PanelKey& key) {
    if (PanelInstance* instance = FindInstance(key)) return instance;
    if (IsFixed(key)) {
        // Owned apart from m_PanelList, so loops over that list, such as the one in SetCloneRate,
        // do not reach the fixed panels.
        fixedPanels_.push_back(std::make_unique<PanelInstance>(*this, FixedPanelPath, *key.Name()));
        return m_Panels.Add(*key.Name(), fixedPanels_.back().get());
    }
    const ClientLogic::RowPtr row = ExpectRow(key, *this);
    if (row) return CreatPanelInstance(row);
    ReportMissing(key.Print(), "the table UIRes doesn't name it");
    return nullptr;
}

void PanelManager::ReportMissing(const std::string& panel, const std::string& reason) {
    GameManager* game = AppFacade::Instance().GameMgr();
    // Without this panel the login can't go on, so it is failed with a reason. Other missing
    // panels leave it at the warning.
    if (game && panel == "LoginPanel") game->FailLogin("there is no LoginPanel: " + reason);
}

PanelInstance* PanelManager::CreatPanelInstance(const ClientLogic::RowPtr& row) {
    // A second row of a name is still there by its number when the first has been dropped.
    if (PanelInstance* present = FindInstance(row->GetInt("SystemID", -1))) return present;
    // m_PanelList owns the instance; both maps hold plain pointers to it.
    PanelInstance* instance = m_PanelList.emplace_back(std::make_unique<PanelInstance>(*this, row)).get();
    // SetCloneRate reaches just the instances that exist at that moment, so a new one takes the
    // remembered rate here.
    instance->ScaleMaxCloneNum(m_CloneRate);
    const bool isPlate = instance->Name() == "RoleHeadPanel";
    // These come and go all the time: they wait where they are.
    if (isPlate || instance->Name() == "HitNum") instance->SetRecycleSetParent(false);
    if (isPlate) instance->SetRecyclePosOffset({0, -200, 0});

    // Shared by the kinds made from rows, and created with the first of them.
    if (!poolParent) {
        poolParent = Node::Create("Pool", FirstParent());
        poolParent->SetLayer(static_cast<int>(engine::Layer::UI));
        poolParent->Add<engine::RectTransform>();
        poolParent->Add<engine::Canvas>()->SetEnabled(false);
    }
    instance->InitUITopParent(poolParent.Get());

    // The name stays with whichever instance was made first. If rows 7 and 9 share a name and 9 is
    // opened first, the name leads to 9, and 7 is reached by its number alone.
    if (!m_Panels.TryAdd(instance->Name(), instance)) Debug::LogWarningFormat("Have same name {0} !", instance->Name());
    m_PanelsIntKey[instance->ID()] = instance;
    return instance;
}

void PanelManager::SetCloneRate(float rate) {
    m_CloneRate = rate;
    for (const auto& instance : m_PanelList) instance->ScaleMaxCloneNum(rate);
}

// Opening.

template<class T>
std::unique_ptr<T> PanelManager::CreatRequest(PanelInstance& ins, UI_LAYER uiLayer) {
    // The request holds a plain pointer to its instance, which therefore has to outlive it.
    std::unique_ptr<T> request = m_RequestPool.Create<T>();
    request->PanelIns = &ins;
    request->UILayer = uiLayer;
    return request;
}

void PanelManager::ReleaseRequest(std::unique_ptr<BaseRequest> request) { m_RequestPool.ReleaseT(std::move(request)); }

// Gives the id of the request. SetMainPanel keeps a local kind on its main panel even when clone
// is true.
int PanelManager::Open(std::unique_ptr<BaseRequest> request, bool clone, Node* parent) {
    PanelInstance& instance = *request->PanelIns;
    // Read before the move below, which leaves request empty.
    const bool resetPos = request->ResetPos;
    instance.SetMainPanel(!clone);
    return instance.CreatPanel({.Par = std::move(request), .Parent = parent, .ResetPos = resetPos});
}

int PanelManager::GetCreatePanel(const PanelKey& key, UI_LAYER uiLayer, OnPanel func, bool clone, bool resetPos,
                                 Node* parent) {
    PanelInstance* instance = GetPanelInstance(key);
    // Scripts get -1 for an unknown kind, while LoadCreateDefaultUI gives 0.
    if (!instance) return -1;
    auto request = CreatRequest<LuaRequest>(*instance, uiLayer);
    request->ResetPos = resetPos;
    request->LuaFunc = std::move(func);
    // The parent also bounds the life of the request: when that node goes, the request goes with
    // it.
    return Open(std::move(request), clone, parent ? parent : GetLayer(uiLayer));
}

int PanelManager::LoadCreateDefaultUI(const PanelKey& key, UI_LAYER uiLayer, OnPanel call,
                                      base::Ref<IPanelRequestObject> requestObj, bool clone, bool active) {
    PanelInstance* instance = GetPanelInstance(key);
    if (!instance) return 0;
    auto request = CreatRequest<CSRequest>(*instance, uiLayer);
    request->Handle = std::move(call);
    request->RequestObj = requestObj;
    request->Active = active;
    return Open(std::move(request), clone);
}

int PanelManager::CreateDefaultUI(const PanelKey& key, UI_LAYER uiLayer, OnPanel call, bool active) {
    return LoadCreateDefaultUI(key, uiLayer, std::move(call), nullptr, false, active);
}
int PanelManager::CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, OnPanel call) {
    return LoadCreateDefaultUI(key, uiLayer, std::move(call), nullptr, true, true);
}
int PanelManager::CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, base::Ref<IPanelRequestObject> requestObj) {
    return LoadCreateDefaultUI(key, uiLayer, {}, requestObj, true, true);
}

// Sends no request for the manager, so OnGetPanel plays no part: the callback itself has to
// parent, place and show the panel.
int PanelManager::GetCreatePanel(const PanelKey& key, OnPanel callback, bool clone) {
    PanelInstance* instance = GetPanelInstance(key);
    if (!instance) return -1;
    instance->SetMainPanel(!clone);
    return instance->CreatPanel({.HandleFuc = std::move(callback)});
}

// Like the callback form, this bypasses OnGetPanel. The object gets requestType back, by which it
// can tell its requests apart.
int PanelManager::CloneDefaultPanel(int panelType, base::Ref<IPanelRequestObject> requestObj, int requestType) {
    PanelInstance* instance = GetPanelInstance(panelType);
    if (!instance) return 0;
    instance->SetMainPanel(false);
    return instance->CreatPanel({.HandleObj = requestObj, .Type = requestType});
}

// Fills in what healing and hurt numbers have in common. Null when the kind is unknown, which the
// callers turn into the id 0.
template<class T>
std::unique_ptr<T> PanelManager::CreatNumRequest(base::Color bottom, base::Color top) {
    PanelInstance* instance = GetPanelInstance(HitNum::PanelType);
    if (!instance) return nullptr;
    auto request = CreatRequest<T>(*instance, UI_LAYER::BOTTOM);
    request->BottomColor = bottom;
    request->TopColor = top;
    return request;
}

int PanelManager::CloneHealNum(std::string_view text, base::Color bottom, base::Color top, std::uint32_t target,
                               bool follow) {
    auto request = CreatNumRequest<HealNumRequest>(bottom, top);
    if (!request) return 0;
    request->Text = ClientDamageManager::Instance().HealTitle + std::string(text);
    request->TargetID = target;
    request->Follow = follow;
    return Open(std::move(request), true);
}

int PanelManager::CloneHurtNum(std::string_view text, base::Color bottom, base::Color top, base::Vec3 offset,
                               base::Vec3 pos, bool crit) {
    auto request = CreatNumRequest<HurtNumRequest>(bottom, top);
    if (!request) return 0;
    request->Text = text;
    request->PosOffset = offset;
    request->WorldPos = pos;
    request->IsCrit = crit;
    return Open(std::move(request), true);
}

void PanelManager::OnGetPanel(BaseUI& ui, BaseRequest& request) {
    Node& node = *ui.GetNode();
    const bool ofScript = request.GetRequestType() == PANEL_REQUEST_TYPE::LUA;
    // A script's panel keeps the parent it already has and gets the layer only when it has none.
    // Others are always moved to their layer.
    if (!ofScript || !node.Parent()) node.SetParent(GetLayer(request.UILayer));
    // Has to follow SetParent, since local scale and position are relative to the parent.
    if (request.ResetPos) {
        node.SetLocalScale(base::Vec3::One);
        node.SetLocalPosition({});
    }
    // Whatever is not of type LUA is cast unchecked to CSRequest, so a new request class must
    // derive from it or report LUA. Script panels are always shown.
    SetUIActive(&ui, *request.PanelIns, ofScript || static_cast<CSRequest&>(request).Active);
    // Comes last, so the handler finds the panel parented, placed and switched.
    request.HandleRequest(ui);
}

// Showing.

void PanelManager::SetUIActive(BaseUI* ui, PanelInstance& instance, bool active) {
    if (ui) ui->GetNode()->SetSiblingIndex(-1); // above the others of its layer
    // Both are null while the main panel is not made yet. They then count as equal, so SetShow
    // still hears the wish, but nothing is reported to the guide.
    if (ui != instance.MainPanel()) return;     // a copy leaves the main panel as it is
    instance.SetShow(active);
    WizardManager* guide = Man::Wizard();
    if (!ui || !guide) return;
    constexpr float ReportDelay = 0.2f;
    SendActiveUI(instance.Name(), active, ReportDelay);
    // Happens at once, whereas the report above arrives 0.2 seconds later.
    if (instance.IsBreak() && active) guide->Interrupt();
}

void PanelManager::SendActiveUI(const std::string& name, bool active, float delay) {
    // The name is captured by value because the timer runs after the caller's string may be gone.
    const auto report = [this, name, active](Utils::Timer&) {
        // While m_OpenMain is false, the first MainPanel report to run sets it, and is swallowed
        // if it is an opening; a closing still goes out. For other names the exchange is skipped
        // and the flag stays untouched.
        const bool isSilent = name == "MainPanel" && !std::exchange(m_OpenMain, true);
        if (active && isSilent) return;
        WizardManager::Report(active ? WizardConditionType::OnOpenUI : WizardConditionType::OnCloseUI, name);
    };
    // In real time: a guide may have stopped the game until the player opens it.
    Utils::DelayTimer::Create(delay, Utils::Timer::OnTimer::Guarded(this, report), true, {}, true);
}

void PanelManager::ActivePanel(const PanelKey& key, bool active) {
    if (PanelInstance* instance = KnownInstance(key)) SetUIActive(instance->MainPanel(), *instance, active);
}

// Questions.

BaseUI* PanelManager::GetPanel(const PanelKey& key) const {
    const PanelInstance* instance = KnownInstance(key);
    // Gives a closed main panel too, for which IsCreated already answers false.
    return instance ? instance->MainPanel() : nullptr;
}
bool PanelManager::IsCreated(const PanelKey& key) const {
    const PanelInstance* instance = KnownInstance(key);
    return instance && instance->IsMainPanelExist();
}
bool PanelManager::IsCreated(const PanelKey& key, int instance_id) const {
    const PanelInstance* instance = KnownInstance(key);
    // The id is the one the opening call returned; it counts while that copy is in use.
    return instance && instance->IsExist(instance_id);
}
bool PanelManager::IsActive(const PanelKey& key) const {
    const PanelInstance* instance = KnownInstance(key);
    return instance && instance->IsMainPanelExist() && instance->IsShow();
}
bool PanelManager::IsCloneActive(int panelType, int cloneID) const {
    const PanelInstance* instance = KnownInstance(panelType);
    return instance && instance->IsActive(cloneID);
}
void PanelManager::SetCloneActive(int panelType, int cloneID, bool active) {
    if (PanelInstance* instance = KnownInstance(panelType)) instance->SetActive(cloneID, active);
}
// Looks at main panels alone; copies do not count.
bool PanelManager::IsShowBreakPanel() const {
    // One that hangs under another goes with it, without being closed.
    return std::ranges::any_of(m_PanelList, [](const auto& panel) {
        const BaseUI* ui = panel->IsBreak() && panel->IsShow() ? panel->MainPanel() : nullptr;
        return ui && UIGameObjectPool::IsShown(*ui->GetNode());
    });
}

// Takes a number and knows only kinds that have an instance; for others the text is empty, even if
// the table has their row.
std::string PanelManager::GetUINameByName(int panelType) const {
    const PanelInstance* instance = KnownInstance(panelType);
    return instance ? instance->Name() : std::string();
}

// Reads the table directly, so the kind need not have been opened. Gives 0 without a row and -1
// for a row without a ResId.
int PanelManager::GetResIdByName(const PanelKey& key) {
    const ClientLogic::RowPtr row = FindRow(key);
    return row ? row->GetInt("ResId", -1) : 0;
}

std::string PanelManager::GetResNameByID(int id) {
    // Where several rows share a resource, the first one gives the name. A row without a ResId
    // reads as -1 and so matches the id -1.
    const ClientLogic::RowPtr row = FirstRow([id](const auto& each) { return each.GetInt("ResId", -1) == id; });
    return std::string(row ? row->GetString("Name").value_or("") : "");
}
