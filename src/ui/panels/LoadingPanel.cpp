/*
 * Drives the screen that covers a load: a progress value, a tip and a background picture. Loading
 * code gives the value and its next mark through UpdateProgress, and OnFixedStep carries the value
 * on towards that mark by way of SetValue, which writes the text and the bar. CloseWait leads to
 * ClosePanel, at once or through a timer that showing the panel again cancels. ClosePanel also
 * draws the tip and picture for the next load, which needs the table from InitData. Loaded and
 * built-in pictures alike end in SetBackGround.
 */
#include "ui/panels/LoadingPanel.h"

#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "base/Format.h"
#include "base/Random.h"
#include "common/time/Timer.h"
#include "engine/assets/Bundle.h"
#include "engine/canvas/Widgets.h"
#include "engine/core/Instantiate.h"
#include "guide/WizardManager.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/TimeAPI.h"
#include "platform/DeviceSettings.h"
#include "platform/PelwinSdk.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/bundles/ResourceManager.h"
#include "script/host/UIEventManager.h"

using namespace engine;
using Com::Res::ResourceManager;

namespace {

constexpr std::string_view PlainBackground = "UI/Default/Panel/LoadingBg";

const Node* BuiltInBackground(const std::string& suffix = {}) {
    return BuiltIn::Load<Node>(std::string(PlainBackground) + suffix);
}

bool IsPatching() {
    const GameManager* game = AppFacade::Instance().GameMgr();
    return game && game->startUpdate;
}

/// In the character's first week those of its day, where there are any; else those of its level.
ClientLogic::RowList FittingTips(const ClientLogic::RowList& rows) {
    constexpr std::int64_t SecondsOfDay = 86400, Week = 7, AnyDay = -1;
    const std::int64_t created = ClientLogic::LogicModule<ClientLogic::BaseLogic>().GetCreateTime();
    // Both times are cut to whole days before they are subtracted, so the day changes at midnight
    // and not 24 hours after creation: created at second 86399 and seen at 86400, a character is
    // on day 1.
    const std::int64_t day = ClientLogic::TimeAPI::GetTime() / SecondsOfDay - created / SecondsOfDay;
    const int level = ClientLogic::LogicPlayer().GetLevel();
    ClientLogic::RowList ofDay, ofLevel;
    for (const auto& row : rows) {
        if (row->GetInt("Day", AnyDay) != AnyDay) {
            // A creation time of 0 counts as unknown: no row with a day fits then, and those of
            // the level are used.
            if (created != 0 && day < Week && row->GetInt("Day", AnyDay) == day) ofDay.push_back(row);
        } else if (row->GetInt("MinLevel", 0) <= level && level <= row->GetInt("MaxLevel", 0)) {
            ofLevel.push_back(row);
        }
    }
    return ofDay.empty() ? ofLevel : ofDay;
}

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
    SetBackGround(BuiltInBackground());
    SetRender(false);
    ShowProgressBar(false);
}

void LoadingPanel::OnFirstFrame() { SetPosition3D(GetNode(), 0, 0, -500); }

void LoadingPanel::InitData() { m_TipsTable = ClientLogic::Config().GetTable("LoadingTips"); }

void LoadingPanel::SetValue(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == _value) return;
    _value = value;
    if (Text* text = GetText("ProgressText")) text->SetText(base::Format("{0:0.00}%", value * 100));
    if (Image* bar = GetImage("ProgressBar")) bar->SetFillAmount(value);
}

// During a patch both numbers are dropped, while SetValue still works for whoever calls it
// directly.
void LoadingPanel::UpdateProgress(float current, float next) {
    if (IsPatching()) return;
    SetValue(current);
    nextProgress = next;
}

// Each step adds 0.009 and stops at the mark: from 0.5 towards 0.515 the value goes to 0.509 and
// then to 0.515. From 0 to 1 it needs 112 steps.
void LoadingPanel::OnFixedStep() {
    if (isRender && m_Simulation && _value < nextProgress && !IsPatching())
        SetValue(std::min(_value + 0.009f, nextProgress));
}

void LoadingPanel::ShowTips(const std::string& tips, bool simulation) {
    m_Tips = tips;
    if (Text* text = GetText("InfoText")) text->SetText(tips);
    if (std::exchange(m_Simulation, simulation) != simulation) _value = 0;
}

void LoadingPanel::ShowProgressBar(bool active) {
    if (PelwinSdk::Instance().GetDebug()) active = false;
    for (const char* part : {"InfoText", "ProgressText", "ProgressBar", "ProgressBack", "Progress"})
        SetActive(GetGameObject(part), active);
}
void LoadingPanel::ShowProgressRotation(bool active) { SetActive(GetGameObject("ProgressRotation"), active); }

void LoadingPanel::SetRender(bool isShow) {
    if (isShow) {
        ClearDelay(); // whoever asked for the close had an earlier load in mind
        SetValue(0);
    }
    if (auto* camera = CamerasManager::Current()) isShow ? camera->SetFarTemp(1) : camera->RecoverFar();
    m_isShow = isShow;
    BaseUI::SetRender(isShow);
}

void LoadingPanel::Show() {
    SetRender(true);
    SetPosition3D(GetNode(), 0, 0, -500);
}

void LoadingPanel::ClearDelay() {
    if (m_DelayClose) m_DelayClose->Cleanup();
}

bool LoadingPanel::IsClosing() const { return m_DelayClose && m_DelayClose->IsRunning(); }

void LoadingPanel::CloseWait(float delay) {
    ClearDelay();
    // Only the mark jumps to 1. The value creeps there while the timer runs, so a short delay may
    // close the panel before the bar is full.
    UpdateProgress(_value, 1);
    // A delay of 2 seconds becomes 1.4 on a Low device and 0.8 on the Highest. One below a second
    // stays as it is, so 0.9 lasts longer than 1.
    if (delay >= 1) delay *= CloseFactor();
    if (delay == 0) return ClosePanel();
    const auto close = Utils::Timer::OnTimer::Guarded(this, [this](Utils::Timer&) { ClosePanel(); });
    m_DelayClose = Utils::DelayTimer::Create(delay, close, true, {}, true); // a guide may have stopped the game's time
}

// Hides the panel before the guide and the listeners of the event hear of it, so that they find
// IsShow false.
void LoadingPanel::ClosePanel() {
    SetRender(false);
    WizardManager::Report(WizardConditionType::OnCloseUI, "LoadingPanel");
    Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_CLOSE_LOADING);
    RandomShowTips();
    if (Client::StageManager::Instance().GetStageWorld()) ShowProgressBar(true);
}

void LoadingPanel::RandomShowTips() {
    if (!m_TipsTable) return;
    const ClientLogic::RowList rows = FittingTips(m_TipsTable->AllData());
    // Picture and text are drawn separately, so they may come from different rows. Without a
    // fitting row the text is empty and the picture chosen last stays chosen.
    const auto draw = [&] { return base::At(rows, base::Random::Range(0, static_cast<int>(rows.size()))); };
    if (!rows.empty()) m_ranResId = draw()->GetInt("ResID", -1);
    ShowTips(std::string(rows.empty() ? "" : draw()->GetString("Desc").value_or("")), true);
    if (!PelwinSdk::Instance().GetDebug()) RandomBackGround();
}

void LoadingPanel::ClearBgRes() {
    const int held = std::exchange(m_bgResId, -1);
    if (held == -1) return;
    ResourceManager& resources = ResourceManager::Instance();
    resources.RemoveLoadHandle(held, this);
    resources.SetResStatic(this, held, false);
    resources.DeleteObject(held);
}

// While a resource loads the old picture stays on show, for only SetBackGround replaces it.
// Drawing the one already held starts no new load.
void LoadingPanel::RandomBackGround() {
    if (m_ranResId != -1 && m_ranResId == m_bgResId) return;
    ClearBgRes();
    if (m_ranResId == -1) return SetBackGround(BuiltInBackground());
    m_bgResId = m_ranResId;
    ResourceManager::Instance().StartLoad(m_bgResId, 0, this);
    ResourceManager::Instance().SetResStatic(this, m_bgResId, true);
}

// A null, or an object that is no Node, reaches SetBackGround as null and is ignored there, so the
// old picture stays.
void LoadingPanel::OnResourceLoaded(int, Object* res, int, const base::Variant&) {
    SetBackGround(dynamic_cast<Node*>(res));
}

// With built-in pictures _1 to _3 the calls show _1, _2, _3, the plain one and then _2 again: from
// the second round on the plain one stands in the place of _1.
void LoadingPanel::ChangeBackGround() {
    const Node* next = BuiltInBackground("_" + std::to_string(++m_bgIndex));
    if (!next) m_bgIndex = 1;
    SetBackGround(next ? next : BuiltInBackground());
}

void LoadingPanel::SetBackGround(const Node* background) {
    Node* holder = GetGameObject("LoadingBack");
    if (!background || !holder) return;
    RemoveAllChild(holder);
    Node* picture = Instantiate(*background, holder);
    picture->SetLocalPosition({});
    picture->SetLocalScale(Vec3::One);
}
