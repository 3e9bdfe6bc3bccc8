#pragma once

#include "base/Delegate.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "engine/core/Routine.h"
#include "engine/device/Application.h"
#include "engine/render/GizmoDrawer.h"

#include <string>
#include <vector>

namespace engine {
class WebRequest;
}
class PanelManager;
class UpdatePanel;

/// Brings the client from its first frame to the login stage, then drives it: one beat per frame for the logic client,
/// the stages and the scene's objects. Watches the downloads of an update, and starts the session afresh when the
/// scripts ask for it.
///
/// The boot is a chain of steps. Each one starts something and names the next step, which runs when that has ended, for
/// better or worse. What goes wrong is logged; what stops the boot is also told on the loading panel.
class GameManager final : public Com::Base::BaseKemoBehaviour, public engine::GizmoDrawer {
public:
    using CallBack = base::Delegate<void()>;
    using Step = void (GameManager::*)();

    /// Bits of the update server's mask.
    enum APP_MASK { MASK_CHECK_UPDATE = 0x4, MASK_CHECK_OBB = 0x80, MASK_CLEAN_SANDBOX = 0x100 };

    GameManager() { Wants(EachFrame | EachLateFrame | EachFixedStep); }

    /// The client has finished its boot. Only then it has beats.
    static inline bool initialize = false;
    bool startUpdate = false; // a download runs, and the rest of the client waits

    // Steps of the boot at which others come in.
    void LoadGameConfig();
    void CheckObb();
    void StartCopyRes();
    void StartUpdate();
    void InitResPack();
    void StartCache();
    void OnResourceInited();
    /// A step for a script: at once, or behind the end of the session when the script has just asked for that.
    void Reenter(Step step);
    /// The player has no way into the game, though the boot has ended. That counts as a failure of the boot.
    void FailLogin(std::string reason) { loginFailure_ = std::move(reason); }
    /// The boot can't go on, and has said why.
    bool HasGivenUp() const { return hasGivenUp_; }

    /// The beat of one frame, while the client runs and no download holds it up.
    void Beat();
    /// The look at the downloads of one fixed step. While the game's time stands still, frames take their place.
    void WatchDownloads();

    // What the player sees of it.
    void ShowLoading(const std::string& LoadTips, bool ShowBar);
    void ShowUpdateProgress(bool isShow, const std::string& msg, bool simulation);
    void ShowUpdateFail();

    // Reports to the update server.
    static void PostUpdateInfo(const std::string& updateFlag, const std::string& failureDes);
    /// Nothing happens without a flag.
    void ReportMessage(const std::string& mainMessage, const std::string& error);

    bool IsCheckUpdate() const { return checkUpdate; }
    static bool MatchMask(int a, int b) { return (a & b) != 0; }
    void MatchLoadMask() {}
    static bool IsLoadResourceFromStreamPack(const std::string& path);
    /// See FileIO.
    static void DeleteDir(const std::string& path);
    void CheckInternetReachabillity();
    void SaveUpdateInfo();

    // The session ends, and begins again with the next StartUpdate. The scripts end with it, so they ask for it with
    // isDestoryStartMgr instead.
    void DestoryMgr();
    void ReStart();
    /// Looks for an update when the player comes back from the game.
    void GameReturnCheckUpdate(bool isShowUpdatePanel, bool forceRestart);

    // Messages from the device's native side.
    void OnLoginResult(const std::string& result);
    void OnGetUUID(const std::string& uuid);
    void OnSdkResult(const std::string& result);
    void OnSmsResult(const std::string& result);
    void OnVeritySmsResult(const std::string& result);
    void OnInputResult(const std::string& result);
    void OnAppQuit(const std::string& result);

    bool isDestoryStartMgr = false, isReStartMgr = false; // wishes for the next frame
    bool NeedDestoryMgr = false;
    bool IsVersionLoaded = false;
    bool GameMgr_isShowUpdatePanel = false, GameMgr_isForceRestart = false; // what a return to the update wants
    // The download of the tail packs waits until the player has been in the world for so many seconds.
    float TailPackStartWaitTime = 0;
    bool EnterGameWord = false;
    bool StartTailUpdateByHand = false, AutoCloseLoading = false;

private:
    // The engine's calls.
    void OnAdded() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDrawGizmos() override;
    void OnFixedStep() override { WatchDownloads(); }
    void OnQuitting() override;
    void OnDestroyed() override;

    // The boot, in order.
    void LoadPlatformConfig();
    void OnPlatformLoaded(engine::WebRequest* www);
    void PlayGame();
    engine::Routine PlayMovie();
    void OnLocalVersion();
    void OnLoadedVersion();
    void OnGameConfigLoaded();
    void GetRegionID();
    void OnDownLoadResUpdate();
    void StartClient();
    void OnServerConfigLoaded();
    void OnCleanSandBox(CallBack callBack);
    void InitServerOption();
    void OnCreate();
    void OnInitialize();
    void EnterLogin();

    /// A step of the boot as a callback. It does nothing once the boot has begun anew; when it throws, the boot stops
    /// and says why.
    CallBack Next(Step step);
    void BeginChain();
    /// What the client has doesn't let it start. It tries once more with fresh files.
    void FailStart(const std::string& text);
    /// Tells the player why it doesn't go on, and which files are to blame. A session that runs outlives that.
    void ShowProblem(const std::string& text, std::vector<std::string> files = {});
    void UpdateProgress(float current, float next);
    void TryPostUpdateInfo();

    void CheckMgr();
    void CheckPatchUpdate();
    void CompareResVersion();

    void PrepareTailPacks();
    // The watch over the downloads, with the seconds since the last look. False ends it for this time.
    void Watch(float time);
    bool WatchObb(float passed);
    bool WatchPatch(float passed);
    bool FailPatch();
    void ShowProgress();
    void BuildTips();
    void CheckComplete();
    void FinishTailPack();
    /// Whoever has waited for the tail packs, with them or without.
    void GoOnPlaying();

    static PanelManager& Panels();
    static UpdatePanel* UpdateTips();
    static bool IsUpdatePanelShown();

    bool checkUpdate = false;
    bool startObbUpdate = false;
    bool UseObbPack = false;
    bool NeedReStartMgr = false; // the session has ended, and the next StartCache makes a new one
    int _appMask = 0;
    engine::Reachability m_NetWorkState = engine::Reachability::None;

    int chain_ = 0; // the number of the present boot
    engine::RoutineHandle movie_;
    bool hasGivenUp_ = false;
    std::string loginFailure_; // until the next frame, as panels fail in the middle of their own work
    bool hasCleanedSandBox_ = false, hasRenewedFiles_ = false;
    std::vector<Step> afterDestory_; // what scripts have asked for since they asked for the end of the session

    float unwatched_ = 0; // seconds since the last look at the downloads
    double loaded = 0, total = 0;
    std::string tips;
};
