#include "app/boot/GameManager.h"
#include "base/Format.h"
#include "common/framework/Man.h"
#include "common/framework/TimeController.h"
#include "common/time/PerfMonitorManager.h"
#include "engine/core/Time.h"
#include "engine/device/Preferences.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"
#include "media/sound/MediaManager.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/stages/StageManager.h"
#include "presentation/stages/StageWorld.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/PackResourceManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"
#include "update/ObbUpdateManager.h"
#include "update/ResUpdateManager.h"
#include "update/ServerOption.h"
#include "update/UpdatePanel.h"

using namespace ConfigTexts;
using ClientLogic::Debug;
using Com::Manager::UIEventManager;
using Com::Res::PackResourceManager;
using engine::Reachability;
using enum Com::Define::UI_EVENT_TYPE;

namespace {

ObbUpdateManager& Obb() { return ObbUpdateManager::Instance(); }
ResUpdateManager& Patch() { return ResUpdateManager::Instance(); }

bool IsLoadingRecords() { return Patch().NeedUpdate && !(Patch().RecordDataLoaded && Patch().RecordLoaded); }

void CollectGarbage() { PerfMonitorManager::Instance().StartGC({}); }

/// "1.5 MB"; a unit counts from more than one on.
std::string PrintSize(double bytes) {
    constexpr std::pair<double, const char*> units[] = {{1 << 30, "GB"}, {1 << 20, "MB"}, {1 << 10, "KB"}, {0, "B"}};
    for (const auto& [size, name] : units)
        if (bytes > size) return base::Format("{0:##.##} {1}", bytes / std::max(size, 1.0), name);
    return "0 B";
}

} // namespace

void GameManager::OnFrame() {
    CheckInternetReachabillity();
    CheckMgr();
    Beat();
    if (engine::Time::Scale() == 0) Watch(engine::Time::UnscaledDelta());
}

void GameManager::Beat() {
    if (startUpdate || !initialize) return;
    try {
        UIEventManager::Raise(UI_EVENT_UPDATE_BEGIN);
        ClientLogic::LogicClient::GetSingleton().HeartBeat();
        Client::StageManager::Instance().HeartBeat(ClientLogic::TimeAPI::GetTick());
        Engine::InterfaceCenter::Instance().Update(engine::Time::Delta());
        UIEventManager::Raise(UI_EVENT_UPDATE_END);
    } catch (const std::exception& error) {
        Debug::LogException(error);
    }
}

void GameManager::OnDrawGizmos() { Engine::InterfaceCenter::Instance().DrawGizmos(); }

void GameManager::OnLateFrame() {
    if (initialize) Engine::InterfaceCenter::Instance().LateUpdate(engine::Time::Delta());
}

void GameManager::CheckInternetReachabillity() {
    if (Obb().IsCheckObbUpdate) Obb().NetWorkState = m_NetWorkState;
    if (startUpdate || Patch().IsTailUpdate) Patch().NetWorkState = m_NetWorkState;
    Patch().IsStartedByHand = StartTailUpdateByHand;
}

void GameManager::ShowUpdateProgress(bool isShow, const std::string& msg, bool simulation) {
    startUpdate = isShow;
    if (LoadingPanel* loading = Panels().Loading()) {
        loading->SetRender(isShow);
        loading->ShowTips(msg, simulation);
    }
}

void GameManager::ShowUpdateFail() {
    if (UpdatePanel* panel = UpdateTips()) panel->DownLoadFail();
}

void GameManager::WatchDownloads() { Watch(engine::Time::FixedDelta()); }

void GameManager::Watch(float time) {
    m_NetWorkState = engine::Application::Get().reachability;
    unwatched_ += time;
    // Every second frame will do. At some frame rates, though, all steps fall on even ones.
    if (engine::Time::FrameCount() % 2 == 0 && unwatched_ < 10 * engine::Time::FixedDelta()) return;
    const float passed = std::exchange(unwatched_, 0.0f);
    PrepareTailPacks();
    if (!WatchObb(passed)) return;
    if (startUpdate) {
        if (!WatchPatch(passed)) return;
        ShowProgress();
        CheckComplete();
    } else if (Patch().TailPackUpdateComplete.exchange(false)) {
        FinishTailPack();
    }
}

void GameManager::PrepareTailPacks() {
    if (engine::Preferences::Get().GetInt("DownloadTailPackComplete") != 0 ||
        GameConfig::PackMod() != PACK_MOD::FIRST_PACK || Patch().TailDownLoadComplete)
        return;
    if (TailPackStartWaitTime > 0) {
        TailPackStartWaitTime = std::max(0.0f, TailPackStartWaitTime - engine::Time::FixedDelta());
        if (TailPackStartWaitTime == 0 && EnterGameWord) Patch().WaitDownLoad = false;
    }
    const std::string folder = AssetsPath::PrivatePath(AssetsPath::ASSET_BUNDLES);
    for (const std::string& name : Patch().Tail.TailPackNeedInitList())
        if (PackResourceManager::ReadPackInfo(folder + name, name, false)) Patch().Tail.SetInited(name);
}

bool GameManager::WatchObb(float passed) {
    ObbUpdateManager& obb = Obb();
    if (!obb.IsCheckObbUpdate) return true;
    const auto fail = [] {
        if (UpdatePanel* panel = UpdateTips()) {
            panel->DownLoadFail();
            panel->SetClickType(ClickType::Type1);
        }
    };
    if (obb.NetWorkDown) obb.NetWorkDownTime += passed;
    if (obb.IsNetWorkDownOverTime.exchange(false)) {
        fail();
        return false;
    }
    using enum ObbUpdateManager::State;
    const ObbUpdateManager::State state = obb.GetState();
    if (state == Failed) {
        if (IsUpdatePanelShown()) return false;
        ShowUpdateProgress(true, DOWNLOAD_FAILD.Get(), true);
        fail();
        ReportMessage("updateFailed", obb.FailedDes());
        CollectGarbage();
        return false;
    }
    // The text that announces the restart has to stay until it comes: false keeps later progress from writing over it.
    if (!startObbUpdate) return state != Installed;
    if (state != CheckingMD5 && state != Installed && state != Complete) return true;
    if (state != Complete) ShowUpdateProgress(true, RESTART_GAME.Get(), true);
    if (state == CheckingMD5) return false;
    startObbUpdate = false;
    if (state == Installed) {
        obb.RestartApplication(0);
        return false;
    }
    LoadGameConfig();
    return true;
}

bool GameManager::WatchPatch(float passed) {
    ResUpdateManager& patch = Patch();
    if (startObbUpdate) return true;
    if (patch.NetWorkDown) {
        patch.NetWorkDownTime += passed;
        if (!patch.IsNetWorkDownOverTime) return true;
        if (IsUpdatePanelShown()) return false;
        patch.StopVesionCheckThreadProc();
        patch.SetFailedDes("network overtime");
        engine::Preferences::Get().SetText("failed_des", patch.FailedDes());
        return FailPatch();
    }
    if (patch.DownLoadFailed) return IsUpdatePanelShown() ? false : FailPatch();
    if (!patch.isCheckMD5) return true;
    std::string text = CHECK_RESOURCE.Get();
    if (patch.TotalDownloadCount >= 2)
        text += base::Format("({0}/{1})", patch.DownLoadedCount.load(), patch.TotalDownloadCount.load());
    ShowUpdateProgress(true, text, false);
    return false;
}

bool GameManager::FailPatch() {
    ResUpdateManager& patch = Patch();
    patch.IsInTailDownLoading = false;
    patch.SaveDownLoaded();
    if (!patch.IsTailUpdate || StartTailUpdateByHand) ShowUpdateFail();
    if (UpdatePanel* panel = patch.IsTailUpdate ? UpdateTips() : nullptr) panel->SetClickType(ClickType::Type2);
    patch.Tail.SaveTailPackList();
    ReportMessage("updateFailed", patch.FailedDes());
    CollectGarbage();
    if (patch.IsTailUpdate) GoOnPlaying();
    return false;
}

void GameManager::ShowProgress() {
    const ResUpdateManager& patch = Patch();
    if (Obb().NetWorkDown && Obb().IsCheckObbUpdate) {
        loaded = Obb().NetWorkDownTime;
        total = Obb().NetWorkDownMaxTime;
    } else if (patch.NetWorkDown) {
        loaded = patch.NetWorkDownTime;
        total = patch.NetWorkDownMaxTime;
    } else if (IsLoadingRecords()) {
        loaded = static_cast<double>(patch.BytesReceived);
        total = static_cast<double>(patch.TotalBytesToReceive);
    } else if (patch.isUnPacking) {
        loaded = patch.CheckSize;
        total = patch.TotalCheckSize;
    } else {
        loaded = static_cast<double>(patch.DownLoadedSize);
        total = static_cast<double>(patch.TotalDownLoadSize);
    }
    if (total <= 0) return;
    loaded = std::min(loaded, total);
    LoadingPanel* loading = Panels().Loading();
    if (!loading || loaded / total < 0.01) return;
    BuildTips();
    loading->ShowTips(tips, false);
    loading->SetValue(static_cast<float>(loaded / total));
}

void GameManager::BuildTips() {
    const ResUpdateManager& patch = Patch();
    if (m_NetWorkState == Reachability::None) {
        tips = GAME_MANAGER_NOTREACH_TIPS.Get();
        return;
    }
    const struct {
        bool isNow;
        const ConfigText& text;
        bool hasSizes;
    } states[] = {{IsLoadingRecords(), CHECKING_RESOURCE, true},
                  {patch.IsInTailDownLoading, CHECKING_TAIL_RESOURCE, true},
                  {patch.isUnPacking, UNZIP_RES_TIPS, false},
                  {startObbUpdate, CHECK_UPDATE_TIPS_OBB, true},
                  {true, GAME_UPDATE_TIPS, ServerOption::IsShowPatchUpdateSize()}};
    const auto& state = *std::ranges::find_if(states, [](const auto& entry) { return entry.isNow; });
    tips = state.text.Get() + " ";
    if (state.hasSizes) tips += PrintSize(std::floor(loaded)) + "/" + PrintSize(std::floor(total));
    if (patch.TotalDownloadCount > 1 && ServerOption::IsUseNewPatchUpdate())
        tips += base::Format("({0}/{1})", patch.DownLoadedCount.load(), patch.TotalDownloadCount.load());
    tips.append(static_cast<std::size_t>(std::max(0, patch.ThreadNum.load())), '.');
}

void GameManager::CheckComplete() {
    // By a script. Whoever ends by himself has told the outcome before.
    const bool wasStopped = Patch().IsTailUpdate && !Patch().IsTailUpdateRunning() && !Patch().DownLoadFailed;
    if (Obb().InUpdate()) startUpdate = true;
    if (Patch().PatchUpdateComplete.exchange(false)) {
        startUpdate = false;
        if (LoadingPanel* loading = Panels().Loading()) loading->ShowTips(GAME_MANAGER_LOAD_TIPS.Get(), true);
        SaveUpdateInfo();
    } else if (Patch().TailPackUpdateComplete.exchange(false)) {
        FinishTailPack();
    } else if (StartTailUpdateByHand && wasStopped) {
        if (UpdatePanel* panel = UpdateTips()) panel->AlreadyStartTailUpdate = false; // he can be asked again
        GoOnPlaying();
    }
}

void GameManager::FinishTailPack() {
    if (Patch().NeedSaveVersion) {
        LoadingPanel* loading = startUpdate ? Panels().Loading() : nullptr;
        if (loading) loading->ShowTips(TAIL_COMPLETE_LOADING.Get(), true);
        ReportMessage("TailUpdateComplete", Patch().FailedDes());
        Patch().Tail.SaveTailPackList();
        Patch().ClearTailUpdateData();
    }
    PackResourceManager::Init();
    if (UpdatePanel* panel = UpdateTips()) panel->WithdrawTailPack();
    if (startUpdate) GoOnPlaying();
}

void GameManager::GoOnPlaying() {
    startUpdate = false;
    if (const auto& player = Client::CharacterManager::Instance().GetMainPlayer()) player->CanSendMove(true);
    if (Client::StageWorld* world = Client::StageManager::Instance().GetStageWorld())
        world->GetRouteManager().StopFindPath(false);
    if (!std::exchange(StartTailUpdateByHand, false)) return;
    if (std::exchange(AutoCloseLoading, false)) Panels().CloseLoading();
    if (MediaManager* media = Man::Media()) media->Mute(false);
    TimeController::Instance().CoverGame(false);
}

void GameManager::SaveUpdateInfo() {
    ResUpdateManager& patch = Patch();
    if (patch.NeedSaveVersion) {
        if (!patch.SaveServerVersion()) {
            startUpdate = true; // the watch tells the player
            return patch.Fail("the records can't be written");
        }
        ReportMessage("updateSuccess", "");
    }
    if (LoadingPanel* loading = Panels().Loading()) {
        loading->ShowTips(CHECK_NESSARY_RESOURCE.Get(), true);
        loading->UpdateProgress(0, 1);
    }
    patch.StopVesionCheckThreadProc();
    Next(patch.NeedReInitGameConfig ? &GameManager::LoadGameConfig : &GameManager::InitResPack)();
}
