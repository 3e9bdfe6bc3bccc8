/*
 * Brings the client up in two stages and then watches for pauses. When the component is added,
 * configuration, login secrets and log are set up in that order; the first frame starts the
 * facade, hides the native splash screen and initialises voice messages. A pause starts a delay
 * timer and a resume cancels it; if it runs out while the player is connected, the network
 * interface is stopped. Pause and resume share the timer pointer as their state.
 */
#include "app/boot/MainClient.h"

#include "app/boot/AppFacade.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/framework/Man.h"
#include "common/time/Timer.h"
#include "engine/device/Application.h"
#include "engine/device/NativeBridge.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "logic/support/EncryptAPI.h"
#include "platform/VoiceLiveMessageManager.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/UICamera.h"
#include "update/ResUpdateManager.h"
#include "world/login/NetworkInterface.h"

using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

void AppStartUp::StartUp() {
    Debug::Log("AppStartUp!");
    // A main component that came with the scene has already set instance_ in Init, so no second
    // one is made.
    if (!MainClient::Instance()) engine::Node::Create("Main")->Add<MainClient>();
}

/// What the build shares with its game servers. A mistake in it would only show as a login that is refused.
static void SetLoginSecrets() {
    for (const char* key : {"PASSWORD_KEY", "RELOGIN_KEY", "PASSWORD_SALT", "GUEST_PASSWORD"})
        if (GameConfig::BuildSetting(key).empty())
            base::Log::Error(base::Format("the build setting {0} is missing", key));
    std::vector<std::uint32_t> weights;
    const auto texts = base::Split(base::TrimChars(GameConfig::BuildSetting("CHECKSUM_WEIGHTS"), "\""), ",");
    for (const std::string& text : texts)
        if (const auto weight = base::ParseUInt32(base::Trim(text))) weights.push_back(*weight);
    // Both counts matter because a text that is no number is skipped: "1,x,3,4,5" gives four
    // weights, and only the five texts betray the mistake.
    if (weights.size() != 4 || texts.size() != 4)
        base::Log::Error("the build setting CHECKSUM_WEIGHTS needs four numbers: rising,falling,equal,multiplier");
    // Fills up with zeros or cuts the surplus, so that the four indexes below exist whatever the
    // setting held.
    weights.resize(4);
    ClientLogic::EncryptAPI::SetSecrets({.reloginKey = GameConfig::BuildSetting("RELOGIN_KEY"),
                                         .passwordKey = GameConfig::BuildSetting("PASSWORD_KEY"),
                                         .risingWeight = weights[0],
                                         .fallingWeight = weights[1],
                                         .equalWeight = weights[2],
                                         .multiplier = weights[3]});
}

void MainClient::OnAdded() { Init(); }

void MainClient::Init() {
    instance_ = this;
    GetNode()->KeepAcrossSceneLoads();
    base::Guard("built-in configuration", GameConfig::Init);
    SetLoginSecrets();
    InitDebug();
    Debug::Log("Application Init!");
}

void MainClient::InitDebug() {
    Debug::SetLogName(AssetsPath::GetDeviceUniqueID());
    Debug::SetRunVersion("\n");
    Debug::Init(!engine::Application::Get().isEditor, true, true, AssetsPath::PostServerLogUrl());
}

void MainClient::OnFirstFrame() {
    AppFacade::Instance().StartUp();
    // Comes after StartUp, so the splash screen covers the client until that call has returned.
    OnFinish();
    VoiceLiveMessageManager::Instance().Init();
}

void MainClient::OnFinish() {
    engine::NativeObject("com.example.androidnative.PWSdk").StaticObject("mActivity").Call("HideSplash");
}

void MainClient::OnPaused(bool paused) {
    // Both flags change before the events are raised, so a listener that asks already gets the new
    // state.
    m_IsPause = paused;
    ResUpdateManager::Instance().IsPause = paused;
    paused ? OnPause() : OnResume();
}

void MainClient::OnPause() {
    UIEventManager::Raise(UI_EVENT_GAME_PAUSE);
    // A pause repeated while the timer runs keeps the first deadline; a dead timer is replaced by
    // a new one.
    if (m_FocusInterval && !m_FocusInterval->IsDead()) return;
    if (Client::StageWorld* world = Client::StageManager::Instance().GetStageWorld())
        world->GetRouteManager().WorldRoute_CleanUp();
    Client::CharacterManager::Instance().StopMainPlayer();
    m_FocusInterval = Utils::DelayTimer::Create(FocusIntervalTime, {this, &MainClient::OnDelayLifeEnd});
}

void MainClient::OnResume() {
    UICamera::ResetPowerSavingMode(); // he has just touched the device
    // Without an earlier pause there is no timer, and no play event is raised. A timer that has
    // fired still counts, because OnDelayLifeEnd leaves the pointer set.
    if (!m_FocusInterval) return;
    m_FocusInterval->Cleanup();
    // Cleared so that the next pause gets its full 10 seconds: after a resume at second 4, the
    // remaining 6 are not carried over.
    m_FocusInterval = nullptr;
    UIEventManager::Raise(UI_EVENT_GAME_PLAY);
}

void MainClient::OnDelayLifeEnd(Utils::Timer&) {
    if (ClientLogic::LogicPlayer().GetIsConnected()) Man::Net().NetInterface.Stop();
}
