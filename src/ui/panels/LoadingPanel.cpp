#include "ui/panels/LoadingPanel.h"

#include "app/boot/AppFacade.h"
#include "app/boot/DeviceSettings.h"
#include "app/boot/GameManager.h"
#include "base/Format.h"
#include "base/Random.h"
#include "common/time/Timer.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Time.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "script/host/UIEventManager.h"

using namespace engine;

namespace {
float CloseFactor() {
    switch (DeviceSettings::Instance().DeviceLevel()) {
    case DEVICE_LEVEL::Low:
        return 0.7f;
    case DEVICE_LEVEL::Medium:
        return 0.6f;
    case DEVICE_LEVEL::Highest:
        return 0.4f;
    default:
        return 0.5f;
    }
}
} // namespace

void LoadingPanel::Initialize() {
    BaseUI::Initialize();
    ShowProgressRotation(false);
    SetRender(false);
    ShowProgressBar(false);
}

void LoadingPanel::OnFirstFrame() { SetPosition3D(GetNode(), 0, 0, -500); }

void LoadingPanel::InitData() { m_TipsTable = ClientLogic::LogicClientConfig::Instance()->GetTable("LoadingTips"); }

void LoadingPanel::SetValue(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == _value) return;
    _value = value;
    if (Text* text = GetText("ProgressText")) text->SetText(base::Format("{0:0.00}%", value * 100));
    if (Image* bar = GetImage("ProgressBar")) bar->SetFillAmount(value);
}

void LoadingPanel::UpdateProgress(float current, float next) {
    const GameManager* game = AppFacade::Instance().GameMgr();
    if (game && game->startUpdate) return;
    SetValue(current);
    nextProgress = next;
}

void LoadingPanel::OnFixedStep() {
    if (isRender && m_Simulation && _value < nextProgress) SetValue(std::min(_value + 0.009f, nextProgress));
}

void LoadingPanel::ShowTips(const std::string& tips, bool simulation) {
    m_Tips = tips;
    if (Text* text = GetText("InfoText")) text->SetText(tips);
    if (std::exchange(m_Simulation, simulation) != simulation) _value = 0;
}

void LoadingPanel::ShowProgressBar(bool active) {
    for (const char* part : {"InfoText", "ProgressText", "ProgressBar", "ProgressBack", "Progress"})
        SetActive(GetGameObject(part), active);
}
void LoadingPanel::ShowProgressRotation(bool active) { SetActive(GetGameObject("ProgressRotation"), active); }

void LoadingPanel::SetRender(bool isShow) {
    if (isShow) SetValue(0);
    m_isShow = isShow;
    BaseUI::SetRender(isShow);
}

void LoadingPanel::Show() {
    SetRender(true);
    SetPosition3D(GetNode(), 0, 0, -500);
}

void LoadingPanel::CloseWait(float delay) {
    if (m_DelayClose) m_DelayClose->Cleanup();
    UpdateProgress(_value, 1);
    if (delay >= 1) delay *= CloseFactor();
    if (delay == 0) return ClosePanel();
    m_DelayClose =
        Utils::DelayTimer::Create(delay, Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) { ClosePanel(); }));
}

void LoadingPanel::ClosePanel() {
    SetRender(false);
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_CLOSE_LOADING);
    RandomShowTips();
}

void LoadingPanel::RandomShowTips() {
    if (!m_TipsTable) return;
    const int level = ClientLogic::LogicClient::GetSingleton().GetMainPlayer().GetLevel();
    std::vector<std::string_view> tips;
    for (const auto& row : m_TipsTable->AllData())
        if (row->GetInt("Day", -1) == -1 && row->GetInt("MinLevel", 0) <= level && level <= row->GetInt("MaxLevel", 0))
            tips.push_back(row->GetString("Desc").value_or(""));
    ShowTips(tips.empty() ? std::string() : std::string(base::At(tips, base::Random::Range(0, std::ssize(tips)))),
             true);
}
