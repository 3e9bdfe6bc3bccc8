#include "ui/panels/PanelManager.h"

#include "common/framework/GlobleMessage.h"
#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "presentation/stages/EventManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelInstance.h"
#include "ui/panels/WaitingPanel.h"
#include "update/UpdatePanel.h"

#include <cmath>

using ClientLogic::Debug;
using ClientLogic::LogicClientConfig;
using Com::Manager::UIEventManager;
using engine::Node;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

constexpr std::string_view FixedPanels[] = {"WaitingPanel", "LoadingPanel", "UpdatePanel"};
bool IsFixed(std::string_view name) { return std::ranges::find(FixedPanels, name) != std::end(FixedPanels); }

bool Fits(const PanelInstance& instance, const PanelKey& key) {
    return key.Name() ? instance.Name() == *key.Name() : !instance.IsLocal() && instance.ID() == key.Type();
}

ClientLogic::RowPtr FindRow(const PanelKey& key) {
    const auto table = LogicClientConfig::Instance()->GetUIResTB();
    if (!table) return nullptr;
    if (!key.Name()) return table->GetRow(key.Type());
    for (const auto& row : table->AllData())
        if (row->GetString("Name") == *key.Name()) return row;
    return nullptr;
}

} // namespace

PanelManager::PanelManager() { Wants(EachFrame); }
PanelManager::~PanelManager() = default;

void PanelManager::Init() {
    for (const std::string_view name : FixedPanels) CreateDefaultUI(std::string(name), UI_LAYER::LOADING, {}, false);
}

void PanelManager::OnInitialize() {
    if (LoadingPanel* loading = Loading()) loading->InitData();
    const GlobleMessage::MessageHandle onSceneLoad{this, &PanelManager::OnMessageSceneLoad};
    GlobleMessage::Instance().Remove(GlobleMSGType::SceneLoad, onSceneLoad); // of the last session
    GlobleMessage::Instance().Register(GlobleMSGType::SceneLoad, onSceneLoad);
    Client::EventManager::Instance().Register(
        Client::GLOBAL_EVENT_TYPE::GAME_STAGE_EXIT,
        Com::Event::EventHandle::Guarded(
            this, [this](const base::ObjectRef&, Com::Event::EventParam& param) { HandleStageExit(param.IntParam); }));
}

LoadingPanel* PanelManager::Loading() { return dynamic_cast<LoadingPanel*>(GetCreateDefaultUI("LoadingPanel")); }
WaitingPanel* PanelManager::Waiting() { return dynamic_cast<WaitingPanel*>(GetCreateDefaultUI("WaitingPanel")); }

UpdatePanel* PanelManager::UpdateTips() { return dynamic_cast<UpdatePanel*>(GetCreateDefaultUI("UpdatePanel")); }

BaseUI* PanelManager::GetCreateDefaultUI(const PanelKey& key) {
    PanelInstance* instance = GetPanelInstance(key);
    if (!instance) {
        Debug::LogWarningFormat("{0} instance is null!", key.Print());
        return nullptr;
    }
    if (instance->IsLocal() && !instance->MainPanel()) CreateDefaultUI(key, UI_LAYER::LOADING, {}, false);
    return instance->MainPanel();
}

void PanelManager::ShowLoading() {
    if (LoadingPanel* loading = Loading()) loading->SetRender(true);
}
void PanelManager::CloseLoading(float delay) {
    if (LoadingPanel* loading = Loading()) loading->CloseWait(delay);
}
void PanelManager::ShowWaiting(bool IsWait, bool IsShow) {
    WaitingPanel* waiting = Waiting();
    if (!waiting) return;
    waiting->SetRender(IsWait);
    if (IsShow) IsWait ? waiting->Show() : waiting->Hide();
}
void PanelManager::ShowControl(bool isShow) {
    if (BaseUI* control = GetPanel("ControlPanel")) control->SetRender(isShow);
}

PanelInstance* PanelManager::FindInstance(const PanelKey& key) const {
    const auto found = std::ranges::find_if(m_PanelList, [&](const auto& instance) { return Fits(*instance, key); });
    return found == m_PanelList.end() ? nullptr : found->get();
}

PanelInstance* PanelManager::GetPanelInstance(const PanelKey& key) {
    if (PanelInstance* instance = FindInstance(key)) return instance;
    if (key.Name() && IsFixed(*key.Name()))
        return m_PanelList.emplace_back(std::make_unique<PanelInstance>(*key.Name())).get();
    if (const auto row = FindRow(key)) return m_PanelList.emplace_back(std::make_unique<PanelInstance>(row)).get();
    Debug::LogWarningFormat("{0} UIResConf is null!", key.Print());
    return nullptr;
}

int PanelManager::Open(const PanelKey& key, UI_LAYER uiLayer, Node* parent, bool clone, bool resetPos, bool active,
                       const OnPanel& call) {
    PanelInstance* instance = GetPanelInstance(key);
    if (!instance) return 0;
    const auto place = [=, this, kind = base::Ref<PanelInstance>(instance)](BaseUI* ui) {
        if (ui && resetPos) {
            ui->GetNode()->SetLocalScale(engine::Vec3::One);
            ui->GetNode()->SetLocalPosition({});
        }
        if (ui) SetUIActive(*ui, *kind, active);
        call(ui);
    };
    if (!parent) parent = GetLayer(uiLayer);
    return instance->CreatPanel({clone, parent, OnPanel::Guarded(this, place)});
}

void PanelManager::SetUIActive(BaseUI& ui, PanelInstance& instance, bool active) {
    if (&ui == instance.MainPanel()) instance.SetShow(active);
    ui.GetNode()->SetSiblingIndex(-1); // above the others of its layer
}

int PanelManager::GetCreatePanel(const PanelKey& key, UI_LAYER uiLayer, const script::LuaFunction& func, bool clone,
                                 bool resetPos, Node* parent) {
    const int id = Open(key, uiLayer, parent, clone, resetPos, true, [func](BaseUI* ui) {
        if (ui) func.Call(ui->GetNode());
    });
    return id == 0 ? -1 : id;
}

int PanelManager::CreateDefaultUI(const PanelKey& key, UI_LAYER uiLayer, const OnPanel& call, bool active) {
    return Open(key, uiLayer, nullptr, false, true, active, call);
}
int PanelManager::CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, const OnPanel& call) {
    return Open(key, uiLayer, nullptr, true, true, true, call);
}
int PanelManager::CloneDefaultUI(const PanelKey& key, UI_LAYER uiLayer, base::Ref<IPanelRequestObject> requestObj) {
    return CloneDefaultUI(key, uiLayer, [requestObj](BaseUI* ui) {
        if (ui && requestObj) requestObj->OnGetPanel(ui->panleType, ui, {});
    });
}
int PanelManager::CloneDefaultPanel(int panelType, base::Ref<IPanelRequestObject> requestObj, int requestType) {
    PanelInstance* instance = GetPanelInstance(panelType);
    if (!instance) return 0;
    return instance->CreatPanel({true, nullptr, [requestObj, requestType](BaseUI* ui) {
                                     if (requestObj) requestObj->OnGetPanel(requestType, ui, {});
                                 }});
}

BaseUI* PanelManager::GetPanel(const PanelKey& key) const {
    const PanelInstance* instance = FindInstance(key);
    return instance ? instance->MainPanel() : nullptr;
}
bool PanelManager::IsCreated(const PanelKey& key) const {
    const PanelInstance* instance = FindInstance(key);
    return instance && instance->IsMainPanelExist();
}
bool PanelManager::IsActive(const PanelKey& key) const {
    const PanelInstance* instance = FindInstance(key);
    return instance && instance->IsMainPanelExist() && instance->IsShow();
}
bool PanelManager::IsShowBreakPanel() const {
    return std::ranges::any_of(m_PanelList, [](const auto& panel) { return panel->IsBreak() && panel->IsShow(); });
}
std::string PanelManager::GetUINameByName(int panelType) const {
    const PanelInstance* instance = FindInstance(panelType);
    return instance ? instance->Name() : std::string();
}

void PanelManager::ActivePanel(const PanelKey& key, bool active) {
    PanelInstance* instance = FindInstance(key);
    if (instance && instance->MainPanel()) SetUIActive(*instance->MainPanel(), *instance, active);
}

void PanelManager::ClosePanel(const PanelKey& key) {
    if (PanelInstance* instance = FindInstance(key)) instance->DestroyMainPanel();
}
void PanelManager::ClosePanel(const PanelKey& key, int id) {
    if (PanelInstance* instance = FindInstance(key)) instance->DestroyPanel(id);
}

void PanelManager::CloseAllPanel() {
    for (const auto& instance : m_PanelList)
        if (!instance->IsLocal() && instance->Name() != "ControlPanel") instance->Release();
}

void PanelManager::SetAllPanelActive(bool active) {
    UIEventManager::Raise(UI_EVENT_ALL_PANEL_ACTIVE, active);
    const std::pair<UI_LAYER, float> layers[] = {
        {UI_LAYER::BOTTOM, 1000}, {UI_LAYER::MIDDLE, 0}, {UI_LAYER::TOP, -500}, {UI_LAYER::WORD, 0}};
    for (const auto& [layer, depth] : layers) {
        Node* root = GetLayer(layer);
        if (!root) continue;
        const engine::Vec3 place = root->LocalPosition();
        root->SetLocalPosition({place.x, place.y, active ? depth : -10000});
    }
}

Node* PanelManager::GetLayer(UI_LAYER layer) const {
    switch (layer) {
    case UI_LAYER::LOADING:
        return Node::Find("Canvas/LoadingUI");
    case UI_LAYER::STORY:
        return Node::Find("Canvas/StoryUI");
    case UI_LAYER::TOP:
        return Node::Find("Canvas/TopUI");
    case UI_LAYER::BOTTOM:
        return Node::Find("Canvas/BottomUI");
    case UI_LAYER::WORD:
        return Node::Find("3DCanvas");
    case UI_LAYER::DIALOG:
        return Node::Find("Canvas/DialogUI");
    default:
        return Node::Find("Canvas/MiddleUI");
    }
}

void PanelManager::OnFrame() {
    int budget = std::max(1, static_cast<int>(std::ceil(m_OnceCloneRate * static_cast<float>(m_OnceCloneNum))));
    // Answers may open other panels, and so add to the list.
    for (std::size_t i = 0; i < m_PanelList.size(); ++i)
        base::Guard("panel", [&] { m_PanelList[i]->TickFram(engine::Time::UnscaledDelta(), budget); });
    DropInstances([](const PanelInstance& instance) { return instance.IsDestroyed(); });
}

void PanelManager::OnMessageSceneLoad(const base::ObjectRef&, MSGArgs& args) {
    const auto* scene = dynamic_cast<const ArgsSceneLoad*>(&args);
    if (scene && scene->State() == SCENE_LOAD_STATE::EXIT)
        DropInstances([](const PanelInstance& panel) { return panel.CacheType() == UI_CACHE_TYPE::SCENE_DELETE; });
}

void PanelManager::HandleStageExit(int stageType) {
    DropInstances(
        [stageType](const PanelInstance& panel) { return panel.StageType() != 0 && panel.StageType() == stageType; });
}

template<class F>
void PanelManager::DropInstances(F&& picks) {
    std::vector<std::unique_ptr<PanelInstance>> dropped;
    for (std::size_t i = m_PanelList.size(); i-- > 0;) {
        if (m_PanelList[i]->IsLocal() || !picks(*m_PanelList[i])) continue;
        dropped.push_back(std::move(m_PanelList[i]));
        m_PanelList.erase(m_PanelList.begin() + static_cast<std::ptrdiff_t>(i));
    }
    // The scripts may open the same panels again: they are new ones then.
    for (auto& instance : dropped) {
        instance->Release();
        UIEventManager::Raise(UI_EVENT_CLEAR_PANEL, instance->Name());
        base::Retire(instance.release()); // it may be giving an answer just now
    }
}
