#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "app/boot/ResCacheManager.h"
#include "common/framework/Man.h"
#include "common/time/PerfMonitorManager.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/voice/VoiceMessaging.h"
#include "guide/WizardManager.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "media/sound/MediaManager.h"
#include "platform/Account.h"
#include "platform/DeviceSettings.h"
#include "platform/PelwinSdk.h"
#include "platform/VoiceMessageSdk.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/CamerasManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/RelationTexts.h"
#include "resources/storage/ServerConfig.h"
#include "resources/tables/GameTable.h"
#include "script/host/LuaLoader.h"
#include "script/host/LuaManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/PanelManager.h"
#include "ui/widgets/UIAndroidInput.h"
#include "update/ResCopyManager.h"
#include "update/ResUpdateManager.h"
#include "update/UpdatePanel.h"
#include "world/scene/ScenesManager.h"

using Client::StageManager;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

void GameManager::CheckMgr() {
    if (const std::string reason = std::exchange(loginFailure_, {}); !reason.empty()) {
        initialize = false;
        FailStart(reason);
    }
    if (std::exchange(isDestoryStartMgr, false)) DestoryMgr();
    for (const Step step : std::exchange(afterDestory_, {})) Next(step)();
    if (std::exchange(isReStartMgr, false)) {
        BeginChain();
        Next (&GameManager::StartUpdate)();
    }
}

void GameManager::Reenter(Step step) {
    if (isDestoryStartMgr)
        afterDestory_.push_back(step);
    else
        (this->*step)();
}

void GameManager::DestoryMgr() {
    BeginChain();
    if (StartTailUpdateByHand) base::Guard("download by hand", [this] { GoOnPlaying(); });
    AppFacade& facade = AppFacade::Instance();
    // One that fails leaves nothing half torn down: the others follow, and the next start begins from the same state.
    const std::pair<const char*, CallBack> steps[] = {
        {"stages", [] { StageManager::Instance().CleanUp(); }},
        {"panels", [] { Panels().CloseAllPanel(); }},
        {"script events", [&] { base::Deref(facade.UIEventMgr()).Clear(); }},
        {"scripts",
         [&] {
             if (LuaFileUtils* files = LuaFileUtils::Instance()) files->ClearAll = true;
             base::Deref(facade.LuaMgr()).Close();
             RelationTexts::Clear();
             Client::CharacterManager::Instance().ClearHeadFatiguePanels();
         }},
        {"sound", // which a recording or a download has muted
         [] {
             if (engine::VoiceRecordings::Get().settings.isMicrophoneOpen) VoiceMessageSdk::Instance()->StopRecord();
             engine::VoiceMessaging::Get().CancelAudioMessage();
             if (MediaManager* media = Man::Media()) media->Mute(false);
         }},
        {"connection", // or the server would take the player back into the world from the login
         [] {
             auto& client = ClientLogic::LogicClient::GetSingleton();
             client.GetNetHandler().DoDisconnect(0); // unlike a lost one, it opens no stage
             client.Stop();
         }},
        {"presentation events", [] { Client::EventManager::Instance().Clear(); }},
        {"scenes",
         [] {
             // A fight mustn't go on while the player waits for an update.
             if (ScenesManager* scenes = Man::Scene()) scenes->Abandon();
         }},
        {"guide",
         [] {
             if (WizardManager* guide = Man::Wizard()) guide->InitAllWizard();
         }},
        {"tables", // nobody is left who was made from them
         [] {
             ClientLogic::LogicClientConfig::CleanUp();
             GameTable::Instance().ClearTable();
         }},
        {"resource cache", [&] { base::Deref(facade.CacheMgr()).CleanUp(); }},
        {"scene objects", [] { Engine::InterfaceCenter::Destroy(); }},
        {"collection", [] { PerfMonitorManager::Instance().StartGC({}); }},
    };
    for (const auto& [name, step] : steps) base::Guard(name, step);
    NeedReStartMgr = true;
    initialize = false;
}

void GameManager::ReStart() {
    NeedReStartMgr = false;
    engine::Screen::Get().sleepTimeout = -1;
    engine::Time::SetTargetFrameRate(DeviceSettings::Instance().GetFrameRate());
    Panels().ForgetPanels();
    WizardManager* guide = Man::Wizard();
    if (guide) guide->CleanUp();
    if (guide) guide->Create();
    if (CamerasManager* cameras = Man::Cameras()) cameras->ListenToMoves();
    StageManager::Instance().Init();
}

void GameManager::GameReturnCheckUpdate(bool isShowUpdatePanel, bool forceRestart) {
    if (GameConfig::ResMod() != RESOURCE_MOD::MOBILE_PACK || !MatchMask(_appMask, MASK_CHECK_UPDATE)) return;
    if (startUpdate && !initialize) return; // or the update that runs would be broken off
    GameMgr_isShowUpdatePanel = isShowUpdatePanel;
    GameMgr_isForceRestart = forceRestart;
    ResUpdateManager& patch = ResUpdateManager::Instance();
    if (!patch.IsTailUpdateRunning()) patch.StopVesionCheckThreadProc();
    patch.GameReturnCheckUpdate = true;
    ServerConfig::StartDownLoadResUpdate(AssetsPath::MainUrl(), Next(&GameManager::CheckPatchUpdate), true);
    ClientLogic::Debug::Log(" Check Update patch.... ");
}

void GameManager::CheckPatchUpdate() {
    ResCopyManager::Instance()->StartCopyRes(Next(&GameManager::CompareResVersion));
}

void GameManager::CompareResVersion() {
    if (UpdatePanel* panel = UpdateTips()) panel->ShowUpdate();
}

void GameManager::OnQuitting() { UpdatePanel::OnApplicationQuit(); }

void GameManager::OnDestroyed() {
    initialize = false;
    if (LuaManager* scripts = AppFacade::Instance().LuaMgr()) scripts->Close();
    Com::Res::PackResourceManager::CloseStream();
}

void GameManager::OnLoginResult(const std::string& result) {
    PelwinSdk::Instance().SetIsLoginSuccess(true);
    PelwinSdk::Instance().SetSdkUID(result);
    Account::Store(result, Account::DerivePassword(result));
    UIEventManager::Raise(UI_EVENT_SDK_LOGIN);
}

void GameManager::OnGetUUID(const std::string& uuid) { PelwinSdk::Instance().SetUUID(uuid); }
void GameManager::OnSdkResult(const std::string& result) { PelwinSdk::Instance().CallGameFunc(result); }

static bool IsSmsSuccess(const std::string& result) { return result == "1" || result == "成功"; }
void GameManager::OnSmsResult(const std::string& result) {
    UIEventManager::Raise(UI_EVENT_SDK_SMS_RESULT, IsSmsSuccess(result), result);
}
void GameManager::OnVeritySmsResult(const std::string& result) {
    UIEventManager::Raise(UI_EVENT_SDK_SMS_VERITY_RESULT, IsSmsSuccess(result), result);
}

void GameManager::OnInputResult(const std::string& result) {
    const auto input = std::exchange(UIAndroidInput::instance, nullptr);
    input ? input->OnInputResult(result) : UIAndroidInput::ShowEdit_End(result);
}
void GameManager::OnAppQuit(const std::string&) { engine::Frame::RequestQuit(); }
