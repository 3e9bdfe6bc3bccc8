#include "app/boot/AppFacade.h"
#include "app/boot/GameManager.h"
#include "app/boot/ResCacheManager.h"
#include "base/Random.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "common/framework/Framework.h"
#include "common/time/PerfMonitorManager.h"
#include "common/time/TimerManager.h"
#include "engine/core/Time.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/device/Web.h"
#include "engine/playback/Video.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"
#include "platform/BatteryLevel.h"
#include "platform/DeviceSettings.h"
#include "platform/PelwinSdk.h"
#include "platform/SystemSetting.h"
#include "presentation/bridge/LogicGraphicInterface.h"
#include "presentation/stages/StageManager.h"
#include "resources/bundles/ResManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/DataFiles.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"
#include "resources/storage/LocalConfig.h"
#include "resources/storage/PackResourceManager.h"
#include "resources/storage/ResPackPath.h"
#include "resources/tables/GameTable.h"
#include "script/host/LuaManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "update/InstalledFiles.h"
#include "update/ObbUpdateManager.h"
#include "update/ResCopyManager.h"
#include "update/ResUpdateManager.h"
#include "update/ServerOption.h"
#include "update/UpdatePanel.h"

using namespace ConfigTexts;
using Client::StageManager;
using ClientLogic::Debug;
using ClientLogic::LogicClient;
using Com::Res::PackResourceManager;
using engine::Reachability;
using Utility::FileIO;

namespace {

constexpr const char* FailedDesKey = "failed_des"; // why the last update failed, for the next start

bool IsMobilePack() { return GameConfig::ResMod() == RESOURCE_MOD::MOBILE_PACK; }

/// The logic client keeps calling it to its own end.
base::StaticSlot<std::unique_ptr<Client::LogicGraphicInterface>, base::ResetStage::Engine> bridge;

} // namespace

void GameManager::OnAdded() {
    initialize = false;
    GetNode()->KeepAcrossSceneLoads();
    PelwinSdk::Instance().GetDeviceUniqueID(); // from here on the SDK takes calls
    ReportMessage("deviceWakeup", "");
}

void GameManager::OnFirstFrame() {
    ClientLogic::TimeAPI::Init();
    engine::Screen::Get().sleepTimeout = -1;
    engine::Time::SetTargetFrameRate(DeviceSettings::Instance().GetFrameRate());
    StageManager::Instance().Init();
    Panels().Init();
    Utils::TimerManager::Instance().Init();
    PerfMonitorManager::Instance().Initialize(GetNode());
    PerfMonitorManager::Instance().collect = [] {
        if (LuaManager* scripts = AppFacade::Instance().LuaMgr(); scripts && scripts->IsInited()) scripts->LuaGC();
    };
    LoadPlatformConfig();
}

GameManager::CallBack GameManager::Next(Step step) {
    return CallBack::Guarded(this, [this, step, chain = chain_] {
        if (chain != chain_) return;
        try {
            (this->*step)();
        } catch (const std::exception& error) {
            FailStart(error.what());
        }
    });
}

void GameManager::FailStart(const std::string& text) {
    if (initialize) return ShowProblem(text);
    if (std::exchange(hasRenewedFiles_, true) || !InstalledFiles::Renew()) {
        InstalledFiles::EndRenewal(false);
        return ShowProblem(text);
    }
    base::Log::Warning("the client tries again with fresh files, as it can't start: " + text);
    DestoryMgr();
    Next (&GameManager::StartCopyRes)();
}

void GameManager::BeginChain() {
    ++chain_;
    hasGivenUp_ = false;
    movie_.Stop();
}

void GameManager::LoadPlatformConfig() {
    const std::string path = AssetsPath::PackPath() + AssetsPath::PlatformPath() + AssetsPath::PLATFORM_TXT;
    Com::Res::Loader::Instance()->StartLoad(
        path, Com::Res::Loader::CallBack::Guarded(
                  this, [this](const base::Variant&, engine::WebRequest* www) { OnPlatformLoaded(www); }));
}

void GameManager::OnPlatformLoaded(engine::WebRequest* www) {
    const std::string id(www && www->Error().empty() ? base::Trim(www->Bytes()) : "");
    if (!id.empty()) {
        Debug::LogFormat("old platfrom_id:{0},new platfrom_id:{1}", GameConfig::PLATFORM_ID.Get(), id);
        GameConfig::PLATFORM_ID = id;
        Debug::SetLogURL(AssetsPath::PostServerLogUrl());
    }
    PlayGame();
}

void GameManager::PlayGame() { movie_ = StartRoutine(PlayMovie()); }

engine::Routine GameManager::PlayMovie() {
    const std::string name = AssetsPath::PlatformPath() + AssetsPath::LOGO_VIDEO;
    const std::string stored = AssetsPath::persistentDataPath() + name;
    engine::Video::PlayFullScreen(FileIO::FileExists(stored) ? "file://" + stored : name, base::Color{0, 0, 0, 1},
                                  engine::VideoControls::Hidden, engine::VideoScaling::AspectFit);
    co_await engine::NextFrame{};
    ShowLoading(GAME_CONFIG_TIPS.Get(), true);
    if (IsMobilePack())
        ResCopyManager::Instance()->CheckNeedCopyStream(Next(&GameManager::OnLocalVersion));
    else
        OnLocalVersion();
    while (!IsVersionLoaded) co_await engine::NextFrame{};
    ShowLoading(GAME_CONFIG_TIPS.Get(), true); // a copy has shown tips of its own
    LoadGameConfig();
}

void GameManager::OnLocalVersion() {
    if (ServerConfig::LocalAppVersion.Get().empty() || ServerConfig::LocalResVersion.Get().empty())
        ResCopyManager::Instance()->LoadStrVersion(Next(&GameManager::OnLoadedVersion));
    else
        OnLoadedVersion();
}

void GameManager::OnLoadedVersion() {
    IsVersionLoaded = true;
    Debug::LogFormat("AppVersion:{0},ResourceVersion:{1}", ServerConfig::LocalAppVersion.Get(),
                     ServerConfig::LocalResVersion.Get());
}

void GameManager::LoadGameConfig() {
    std::string path = AssetsPath::PrivatePath(AssetsPath::GAME_CONFIG);
    if (!FileIO::FileExists(path))
        path = AssetsPath::streamingAssetsPath() + AssetsPath::GetNewPath(AssetsPath::PlatformPath()) +
               AssetsPath::GetNewPath(AssetsPath::GAME_CONFIG);
    Debug::LogFormat("LoadGameConfig:{0}", path);
    ServerConfig::StartLoadGameConfig(path, Next(&GameManager::OnGameConfigLoaded));
}

void GameManager::OnGameConfigLoaded() {
    ServerConfig::StartDownLoadResUpdate(AssetsPath::MainUrl(), Next(&GameManager::GetRegionID), true);
}

void GameManager::GetRegionID() { GameConfig::GetRegionID(Next(&GameManager::OnDownLoadResUpdate)); }

void GameManager::OnDownLoadResUpdate() {
    UseObbPack = ServerConfig::GetGameConfig("OPEN_CHECK_OBB_UPDATE", "0") == "1";
    const bool isAllowed = MatchMask(ServerConfig::GetAppMask(), MASK_CHECK_OBB);
    Debug::Log("SetObbUpdateIsOpen:  1.GameConfig Open? ", UseObbPack, " 2.WebSet Close? ", isAllowed);
    auto& obb = ObbUpdateManager::Instance();
    obb.IsCheckObbUpdate = UseObbPack && isAllowed;
    if (obb.IsCheckObbUpdate && !obb.IsDownLoadComplete()) {
        Debug::Log("Start CheckObb");
        Debug::Log(obb.GetObbUrl());
        CheckObb(); // OnFixedStep goes on when the file is there
        return;
    }
    UpdateProgress(0.2f, 0.3f);
    if (GameConfig::PackMod() == PACK_MOD::FIRST_PACK)
        ResPackPath::Instance()->InitFirstPackList(Next(&GameManager::StartClient));
    else
        StartClient();
}

void GameManager::CheckObb() {
    startObbUpdate = true;
    ObbUpdateManager::Instance().StartCheckObb();
}

void GameManager::StartClient() {
    if (GameConfig::IsPack())
        UpdateProgress(0.3f, 0.4f);
    else
        UpdateProgress(base::Random::Range(0.8f, 1.0f), 1);
    ClientLogic::LogicModule<ClientLogic::BaseLogic>().SetDeviceUniqueID(AssetsPath::GetDeviceUniqueID());
    OnServerConfigLoaded();
}

void GameManager::OnServerConfigLoaded() {
    UpdateProgress(0.4f, 0.5f);
    _appMask = ServerConfig::GetAppMask();
    ShowLoading("", true);
    OnCleanSandBox(Next(&GameManager::StartCopyRes));
}

void GameManager::OnCleanSandBox(CallBack callBack) {
    // Once: the chain may begin anew because of what an update has just brought.
    if (!MatchMask(_appMask, MASK_CLEAN_SANDBOX) || !IsMobilePack() || std::exchange(hasCleanedSandBox_, true))
        return callBack();
    ResCopyManager::Instance()->CleanSandBox(callBack);
}

void GameManager::StartCopyRes() {
    // Half an update is no version at all, so it is finished also when the server's settings were lost on their way.
    if ((MatchMask(_appMask, MASK_CHECK_UPDATE) || InstalledFiles::IsCutOff()) && IsMobilePack()) checkUpdate = true;
    if (checkUpdate) {
        const Reachability network = engine::Application::Get().reachability;
        if (network == Reachability::None) return ShowProblem(GAME_MANAGER_NOTREACH_TIPS.Get());
        ShowLoading((network == Reachability::LocalNetwork ? REACH_AREANETWORK_TIPS : REACH_DATANETWORK_TIPS).Get(),
                    true);
    }
    ResCopyManager::Instance()->StartCopyRes(Next(&GameManager::InitServerOption));
}

void GameManager::InitServerOption() {
    const auto copy = ResCopyManager::Instance();
    if (copy->CopyError && !UseObbPack) {
        ShowProblem(COPY_ERROR_TIP.Get(), copy->CopyErrorList);
        for (const std::string& file : copy->CopyErrorList)
            if (!file.empty()) ReportMessage("sopyError", file);
        if (copy->IsDiskFull && InstalledFiles::KeepDownloads()) return;
        return copy->CleanSandBox({});
    }
    if (IsMobilePack()) PackResourceManager::ReadStreamPack();
    ServerOption::InitServerOption(Next(&GameManager::StartUpdate));
}

void GameManager::StartUpdate() {
    TryPostUpdateInfo();
    UpdatePanel* panel = checkUpdate ? UpdateTips() : nullptr;
    if (checkUpdate && !panel) Debug::LogError("there is no update panel, so no update is looked for");
    startUpdate = panel;
    if (!panel) return InitResPack();
    ResUpdateManager::Instance().ResetRun(); // or the watch would take the last outcome for this one's
    ResUpdateManager::Instance().GameReturnCheckUpdate = false; // a check that the restart has cut off
    ShowLoading(CHECK_UPDATE_TIPS.Get(), true);
    panel->ShowUpdate(); // OnFixedStep goes on when the update is done
    if (panel->ResVersionCompare) ReportMessage("updateStart", "");
}

void GameManager::InitResPack() { ResPackPath::Instance()->Init(Next(&GameManager::StartCache)); }

void GameManager::StartCache() {
    if (NeedReStartMgr) ReStart();
    if (initialize) return Panels().CloseLoading();
    ResCopyManager::Instance()->TryLoadVersion();
    base::Deref(AppFacade::Instance().CacheMgr()).StartCache(Next(&GameManager::OnCreate));
}

void GameManager::OnCreate() {
    GameTable::Instance().RequireBasics();
    // Init may use the old one until it takes the new one, and it keeps that even when it fails.
    const auto old = std::exchange(bridge.Get(), std::make_unique<Client::LogicGraphicInterface>());
    try {
        LogicClient::GetSingleton().Init(*bridge.Get());
    } catch (const std::exception& error) {
        Debug::LogWarning(error.what());
    }
    OnResourceInited();
}

void GameManager::OnResourceInited() {
    base::Deref(AppFacade::Instance().ResMgr()).Initialize(Next(&GameManager::OnInitialize));
}

void GameManager::OnInitialize() {
    Panels().OnInitialize();
    base::Deref(AppFacade::Instance().LuaMgr()).InitStart();
    Framework::Instance().OnInitialize();
    SystemSetting::Instance().Init();
    UpdateProgress(1, 1);
    initialize = true;
    try {
        EnterLogin();
    } catch (const std::exception&) {
        initialize = false; // there is no session yet that could go on
        throw;
    }
    InstalledFiles::EndRenewal(true);
}

void GameManager::EnterLogin() {
    ShowLoading(GAME_MANAGER_LOAD_TIPS.Get(), true);
    UpdateProgress(base::Random::Range(0.2f, 0.3f), 0.3f);
    StageManager::Instance().EnterGame();
    StageManager::Instance().ChangeStage(Client::STAGE_LOGIN, false);
    BatteryLevel::Instance()->Initialized();
    if (GameConfig::PackMod() == PACK_MOD::FIRST_PACK && IsMobilePack()) PackResourceManager::Init();
}

void GameManager::ShowLoading(const std::string& LoadTips, bool ShowBar) {
    LoadingPanel* loading = Panels().Loading();
    if (!loading) return;
    loading->ShowProgressBar(ShowBar);
    loading->ShowTips(LoadTips.empty() ? GAME_MANAGER_LOAD_TIPS.Get() : LoadTips, true);
    Panels().ShowLoading();
}

void GameManager::ShowProblem(const std::string& text, std::vector<std::string> files) {
    for (const auto* problems : {&LocalConfig::Problems(), &GameTable::Instance().Problems()})
        files.insert(files.end(), problems->begin(), problems->end());
    files.insert(files.begin(), text);
    const std::string lines = base::Join(files, "\n");
    base::Log::Error("the client can't go on: " + lines); // whatever the server thinks of the log
    if (initialize) {
        startUpdate = false;
        return Panels().CloseLoading();
    }
    hasGivenUp_ = true;
    ShowLoading(lines, true);
}

void GameManager::UpdateProgress(float current, float next) {
    if (LoadingPanel* loading = Panels().Loading()) loading->UpdateProgress(current, next);
}

void GameManager::PostUpdateInfo(const std::string& updateFlag, const std::string& failureDes) {
    const engine::Device& device = engine::Device::Get();
    const engine::FormFields fields{
        {"platformID", GameConfig::PLATFORM_ID.Get()},
        {"deviceID", AssetsPath::GetDeviceUniqueID()},
        {"deviceName", device.name},
        {"deviceModel", device.model},
        {"operatingSystem", device.operatingSystem},
        {"graphicsDeviceName", device.graphicsName},
        {"systemMemorySize", std::to_string(device.memoryMegabytes)},
        {"updateFlag", updateFlag},
        {"curVersion", ServerConfig::LocalResVersion.Get()},
        {"failureDes", failureDes},
        {"runPlatform", std::to_string(static_cast<int>(engine::Application::Get().platform))},
    };
    engine::Web::PostForm(ServerConfig::MAIN_URL.Get() + "?p=I&c=Device&a=collectDeviceInfo", fields);
}

void GameManager::ReportMessage(const std::string& mainMessage, const std::string& error) {
    if (!mainMessage.empty()) PostUpdateInfo(mainMessage, error);
}

void GameManager::TryPostUpdateInfo() {
    auto& preferences = engine::Preferences::Get();
    if (!preferences.Has(FailedDesKey)) return;
    ReportMessage("updateFailed", preferences.GetText(FailedDesKey));
    preferences.Delete(FailedDesKey);
}

bool GameManager::IsLoadResourceFromStreamPack(const std::string& path) {
    return Com::Res::DataFiles::IsInStreamPack(path);
}

void GameManager::DeleteDir(const std::string& path) { FileIO::DeleteDir(path); }

PanelManager& GameManager::Panels() { return base::Deref(PanelManager::Current(), "panel manager"); }
UpdatePanel* GameManager::UpdateTips() { return Panels().UpdateTips(); }
bool GameManager::IsUpdatePanelShown() {
    const UpdatePanel* panel = UpdateTips();
    return panel && panel->isRender;
}
