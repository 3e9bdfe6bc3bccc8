// How panels close and go, and the manager's frame.
#include "common/framework/EventManager.h"
#include "common/framework/GlobleMessage.h"
#include "common/framework/Man.h"
#include "engine/core/Time.h"
#include "logic/support/TimeAPI.h"
#include "presentation/stages/EventManager.h"
#include "resources/tables/LangConfig.h"
#include "resources/tables/SysMessageConfig.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelInstance.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UICharacters.h"
#include "ui/panels/UIEmptyObjectCreator.h"

using Com::Manager::UIEventManager;
using engine::Node;
using enum Com::Define::UI_EVENT_TYPE;

// Takes every instance that `picks` accepts out of the table's list, then tells and releases them
// in a second pass. The kinds in `fixedPanels_` are not in that list, so they can't be dropped
// here.
template<class F>
void PanelManager::DropInstances(const F& picks) {
    // All leave the lists first: the scripts that hear of it may open the same panels, which are new ones then.
    std::vector<std::unique_ptr<PanelInstance>> dropped;
    // Going from the back, an erase shifts only entries that were already visited. With A, B, C in
    // the list and A and C picked, C goes at 2, B stays at 1, A goes at 0, and `dropped` holds C,
    // A.
    for (std::size_t i = m_PanelList.size(); i-- > 0;) {
        PanelInstance* instance = m_PanelList[i].get();
        if (!picks(*instance)) continue;
        // The name may already lead to another instance, whose entry has to stay.
        if (FindInstance(instance->Name()) == instance) m_Panels.Remove(instance->Name());
        m_PanelsIntKey.erase(instance->ID());
        // The pointer is moved out before the erase, so the erase removes an empty slot and
        // doesn't destroy the instance.
        dropped.push_back(std::move(m_PanelList[i]));
        m_PanelList.erase(m_PanelList.begin() + static_cast<std::ptrdiff_t>(i));
    }
    for (auto& instance : dropped) {
        instance->SendDestroyMessage();
        instance->Release();
        base::Retire(instance.release()); // it may be giving an answer just now
    }
}

// The loading panel gets its data, the control panel is made ahead of its use and stays inactive,
// and then the manager subscribes to tips, scene loads and stage exits. One handle serves both the
// removal and the registration, so they name the same object and method.
void PanelManager::OnInitialize() {
    if (LoadingPanel* loading = Loading()) loading->InitData();
    CreateDefaultUI("ControlPanel", UI_LAYER::MIDDLE, {}, false);

    // Each is taken off first: after a restart this runs again.
    const ::EventManager::OnEventHandle onTips{this, &PanelManager::OnEventMessage};
    Man::Event().Deregister(EventDefine::Tips, onTips);
    Man::Event().Register(EventDefine::Tips, onTips);
    const GlobleMessage::MessageHandle onSceneLoad{this, &PanelManager::OnMessageSceneLoad};
    Man::Message().Remove(GlobleMSGType::SceneLoad, onSceneLoad);
    Man::Message().Register(GlobleMSGType::SceneLoad, onSceneLoad);
    const Com::Event::EventHandle onStageExit{this, &PanelManager::OnStageExit};
    Client::EventManager::Instance().Deregister(Client::GLOBAL_EVENT_TYPE::GAME_STAGE_EXIT, onStageExit);
    Client::EventManager::Instance().Register(Client::GLOBAL_EVENT_TYPE::GAME_STAGE_EXIT, onStageExit);
}

// Requests are stopped first, so that none is answered while the panel goes. The main panel may be
// null here, when it is still loading. Passing true at the end allows the whole kind to end with
// it, unlike the default of DestroyPanel.
void PanelManager::RecyclePanel(const PanelKey& key) {
    PanelInstance* instance = KnownInstance(key);
    if (!instance) return;
    instance->StopLoading(true);
    BaseUI* panel = instance->MainPanel();
    SetUIActive(panel, *instance, false);
    // Also one that was closed while it loaded has its end, or it would hold its template for ever.
    instance->DestroyMainPanel(true);
}

void PanelManager::RecyclePanel(const PanelKey& key, int id) {
    if (PanelInstance* instance = KnownInstance(key)) instance->DestroyPanel(id);
}

// The kind is looked up by the number that the panel carries, and its instance takes the panel
// back.
void PanelManager::RecyclePanel(BaseUI* ui) {
    if (!ui) return;
    if (PanelInstance* instance = FindInstance(ui->panleType))
        instance->DestroyPanel(*ui, true, false);
    else
        Destroy(ui->GetNode());
}

// A node without a panel on it is destroyed as a plain node.
void PanelManager::RecyclePanel(Node* node) {
    BaseUI* ui = node ? node->Get<BaseUI>() : nullptr;
    ui ? RecyclePanel(ui) : Destroy(node);
}

// Only a local kind is handled by name. Any other goes through RecyclePanel, which looks it up
// again by number.
void PanelManager::DestroyUIGameObject(BaseUI* obj) {
    if (!obj) return;
    PanelInstance* instance = FindInstance(obj->panelName);
    instance && instance->IsLocal() ? instance->DestroyPanel(*obj, true, false) : RecyclePanel(obj);
}

void PanelManager::DestroyPanel(const PanelKey& key, bool check) {
    if (PanelInstance* instance = KnownInstance(key)) instance->DestroyMainPanel(check);
}

// Instances are released but keep their places in the list and the maps; OnFrame drops those that
// report themselves destroyed. Index and size are read anew on each pass, so the loop holds no
// iterator that a change of the list could break.
void PanelManager::CloseAllPanel() {
    for (std::size_t i = 0; i < m_PanelList.size(); ++i)
        if (m_PanelList[i]->Name() != "ControlPanel") m_PanelList[i]->Release();
}

// Unlike CloseAllPanel this makes no exception for "ControlPanel", and the instances leave the
// lists at once.
void PanelManager::ForgetPanels() {
    DropInstances([](const PanelInstance&) { return true; });
}

// DestroyPanel runs with `check` false here, so the main panels of these two go but their kinds
// may stay.
void PanelManager::ClearPool() {
    m_RequestPool.Clear();
    m_EmptyCreator->Clear();
    for (const char* name : {"LoginPanel", "GMPanel"})
        if (FindInstance(name)) DestroyPanel(name);
}

void PanelManager::DelUIAllRole() { characters_->DelUIAllRole(); }

// The nodes stay active and only their depth changes: BOTTOM goes from 1000 to -10000, and back to
// 1000. The depths in the table are what is restored, not those found before. Layers that aren't
// listed, such as LOADING and DIALOG, stay where they are.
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

// Copies are made first, then the instances tick, and only then are the destroyed ones dropped, so
// that this drop doesn't disturb the loop. TickFram runs in every frame; Tick, the empty objects
// and the characters run in even frames only.
void PanelManager::OnFrame() {
    clones_.UpdateCloneRequest();
    const bool isEven = engine::Time::FrameCount() % 2 == 0;
    for (std::size_t i = m_PanelList.size(); i-- > 0;) {
        // If five instances shrink to two while index 4 ticks, 3 and 2 are skipped and the loop
        // goes on at 1.
        if (i >= m_PanelList.size()) continue; // an answer has ended a stage
        PanelInstance& instance = *m_PanelList[i];
        base::Guard("panel", [&] {
            instance.TickFram(engine::Time::UnscaledDelta());
            if (isEven) instance.Tick();
        });
    }
    DropInstances([](const PanelInstance& instance) { return instance.IsDestroyed(); });
    if (!isEven) return;
    m_EmptyCreator->Tick();
    characters_->HeartBeat(ClientLogic::TimeAPI::GetTick());
}

void PanelManager::OnLateFrame() {
    for (const auto& instance : m_PanelList) instance->StayHidden();
}

void PanelManager::OnWillRender() {
    for (const auto& instance : m_PanelList) instance->BeginAnimation();
}

// Only a load that leaves the map counts. Panels with a cache type other than SCENE_DELETE survive
// it.
void PanelManager::OnMessageSceneLoad(const base::ObjectRef&, MSGArgs& args) {
    const auto* scene = dynamic_cast<const ArgsSceneLoad*>(&args);
    if (!scene || !scene->LeavesMap()) return;
    m_EmptyCreator->Clear();
    DropInstances([](const PanelInstance& panel) { return panel.CacheType() == UI_CACHE_TYPE::SCENE_DELETE; });
}

void PanelManager::OnStageExit(const base::ObjectRef&, Com::Event::EventParam& param) {
    HandleStageExit(param.IntParam);
}

// Only the low eight bits count: 258 ends stage 2, while 256 becomes 0 and drops nothing. Panels
// whose stage is 0 therefore outlive every stage exit.
void PanelManager::HandleStageExit(int stageType) {
    const int stage = static_cast<std::uint8_t>(stageType);
    if (stage != 0) DropInstances([stage](const PanelInstance& panel) { return panel.StageType() == stage; });
}

// The first parameter is the number of a row in SysMessageConfig, whose message is translated and
// raised as a tip. A missing or non-numeric parameter, or an unknown row, shows nothing.
void PanelManager::OnEventMessage(EventDefine, const base::VariantList& pars) {
    if (pars.empty() || !pars[0].IsNumber()) return;
    const auto& rows = SysMessageConfig::Instance().mDatas;
    const auto row = rows.find(pars[0].ToInt32());
    if (row != rows.end() && row->second)
        UIEventManager::Raise(UI_EVENT_SYSTEM_TIPS_UPDATE, Man::Localization().GetString(row->second->messageID));
}
