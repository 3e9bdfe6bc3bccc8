#include "ui/panels/PanelInstance.h"

#include "engine/assets/Bundle.h"
#include "engine/core/Instantiate.h"
#include "logic/config/ConfigTable.h"
#include "resources/bundles/ResourceRequestManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/BaseUI.h"

using namespace engine;
using Com::Res::ResourceRequestManager;

namespace {
constexpr Vec3 HiddenPlace{0, 0, -30000};
}

PanelInstance::PanelInstance(std::string name) : m_Name(std::move(name)), m_IsLocal(true) {}

PanelInstance::PanelInstance(const ClientLogic::RowPtr& row)
    : m_ID(row->GetInt("SystemID", -1)), m_ResID(row->GetInt("ResId", 0)), m_PoolAmount(row->GetInt("PoolAmount", 1)),
      m_Stage(row->GetByte("Stage", 0)), m_Name(row->GetString("Name").value_or("")),
      m_CacheType(static_cast<UI_CACHE_TYPE>(row->GetByte("SaveType", 2))),
      m_DelayTime(row->GetFloat("AndroidDelayTime", 10)), m_IsBreak(row->GetBool("IsBreak", false)),
      m_PlayAni(row->GetBool("AutoAni", false)), m_HidesByActive(row->GetByte("CloseType", 255) == 1) {}

int PanelInstance::CreatPanel(Request request) {
    m_Destroyed = false;
    m_WaitTimeCount = -1;
    const int id = request.id = m_IDCreator.GeneratIntID();
    m_Requests.push_back(std::move(request));
    if (!m_Orign && !m_IsLoading) LoadTemplate();
    if (m_IsLocal) AnswerMain(); // the boot goes on with these panels at once
    return id;
}

void PanelInstance::LoadTemplate() {
    m_IsLoaded = m_IsLocal;
    if (m_IsLocal) {
        m_Orign = BuiltIn::Load<Node>("UI/Default/Panel/" + m_Name);
        return;
    }
    m_IsLoading = true;
    ResourceRequestManager::Instance().ReturnRequest(m_LoadID);
    const int id = ResourceRequestManager::Instance().GetRequest(
        m_ResID, Com::Res::OnGetResource(this, &PanelInstance::OnTemplate));
    m_LoadID = id;
}

void PanelInstance::OnTemplate(int, Object* res, const base::Variant&) {
    m_Orign = dynamic_cast<Node*>(res);
    m_IsLoading = false;
    m_IsLoaded = true;
}

void PanelInstance::TickFram(float delta, int& budget) {
    if (m_IsLoaded && !m_Requests.empty()) {
        AnswerMain();
        AnswerClones(budget);
    }
    if (m_WaitTimeCount >= 0 && (m_WaitTimeCount += delta) >= m_DelayTime) m_Destroyed = true;
}

// An answer may open or close panels of this very kind, or release it.

void PanelInstance::AnswerMain() {
    Request newest;
    std::erase_if(m_Requests, [&](Request& request) {
        if (request.clone) return false;
        newest = std::move(request);
        return true;
    });
    if (newest.id == 0) return;
    if (!m_MainPanel)
        m_MainPanel = Make(newest);
    else if (newest.parent)
        m_MainPanel->GetNode()->SetParent(newest.parent.Get());
    if (m_MainPanel) {
        m_MainPanel->id = newest.id;
        SetShow(true);
        m_RecycledMainPanel = false;
    }
    newest.answer(m_MainPanel.Get());
}

void PanelInstance::AnswerClones(int& budget) {
    while (!m_Requests.empty() && (budget > 0 || !m_Pool.empty() || !m_Orign)) {
        const Request request = std::move(m_Requests.front());
        m_Requests.erase(m_Requests.begin());
        BaseUI* ui = nullptr;
        while (!ui && !m_Pool.empty()) {
            ui = m_Pool.back().Get(); // null when others destroyed it
            m_Pool.pop_back();
        }
        if (ui) {
            if (request.parent) ui->GetNode()->SetParent(request.parent.Get());
            ui->GetNode()->SetActive(true);
            ui->Spwan();
        } else {
            ui = Make(request);
            --budget;
        }
        if (ui) {
            ui->id = request.id;
            m_UsingPanel.push_back(ui);
        }
        request.answer(ui);
    }
}

BaseUI* PanelInstance::Make(const Request& request) {
    if (!m_Orign) return nullptr;
    Node* node = Instantiate(*m_Orign, request.parent.Get());
    BaseUI* ui = node->GetOrAdd<BaseUI>();
    ui->panelName = m_Name;
    ui->panleType = m_ID;
    ui->kind_ = this;
    m_LastMainPanelPos = node->LocalPosition();
    return ui;
}

BaseUI* PanelInstance::Using(int id) const {
    for (const auto& ui : m_UsingPanel)
        if (ui && ui->id == id) return ui.Get();
    return nullptr;
}

void PanelInstance::SetShow(bool show) {
    if (show == m_IsShow) return;
    m_IsShow = show;
    if (!m_MainPanel) return;
    Node& node = *m_MainPanel->GetNode();
    if (m_HidesByActive) return node.SetActive(show);
    if (!show) m_LastMainPanelPos = node.LocalPosition();
    node.SetLocalPosition(show ? m_LastMainPanelPos : HiddenPlace);
    if (show && m_PlayAni) m_MainPanel->PlayTween();
}

void PanelInstance::DestroyPanel(BaseUI& ui) {
    if (&ui == m_MainPanel.Get()) return DestroyMainPanel();
    if (std::erase(m_UsingPanel, base::Ref<BaseUI>(&ui)) == 0) return;
    if (std::ssize(m_Pool) < m_PoolAmount) {
        ui.GetNode()->SetActive(false);
        ui.Recycle();
        m_Pool.push_back(&ui);
    } else {
        ui.Release();
        Destroy(ui.GetNode());
    }
    TryDestroy();
}

void PanelInstance::DestroyPanel(int id) {
    if (BaseUI* ui = Using(id)) return DestroyPanel(*ui);
    std::erase_if(m_Requests, [id](const Request& request) { return request.id == id; });
    TryDestroy();
}

void PanelInstance::DestroyMainPanel() {
    std::erase_if(m_Requests, [](const Request& request) { return !request.clone; });
    m_RecycledMainPanel = true;
    SetShow(false);
    TryDestroy();
}

void PanelInstance::TryDestroy() {
    std::erase_if(m_UsingPanel, [](const auto& ui) { return !ui; });
    if (m_CacheType == UI_CACHE_TYPE::CLOSE_DELETE && m_Requests.empty() && m_UsingPanel.empty() && !m_IsShow)
        m_WaitTimeCount = 0;
}

void PanelInstance::Release() {
    m_Requests.clear();
    m_RecycledMainPanel = true;
    m_IsShow = false;
    m_Destroyed = false;
    m_WaitTimeCount = -1;
    std::vector<base::Ref<BaseUI>> panels = std::move(m_UsingPanel);
    panels.insert(panels.end(), m_Pool.begin(), m_Pool.end());
    panels.push_back(std::exchange(m_MainPanel, nullptr));
    m_UsingPanel.clear();
    m_Pool.clear();
    for (const auto& ui : panels) {
        if (!ui) continue;
        ui->Release();
        Destroy(ui->GetNode());
    }
    m_Orign = nullptr;
    m_IsLoading = m_IsLoaded = false;
    if (!m_IsLocal) ResourceRequestManager::Instance().ReturnRequest(m_LoadID);
}
