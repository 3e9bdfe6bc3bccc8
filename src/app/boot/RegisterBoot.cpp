/*
 * Makes the boot known to two kinds of callers. RegisterBoot enters the components in the class
 * registry, along with the game manager's operations that can be called by name.
 * RegisterBootScripts calls it first and then shows the game manager and the values of GameConst
 * to scripts. Boot steps go to scripts through the Reenter adapter, while the other functions are
 * bound as methods or small lambdas.
 */
#include "app/boot/GameManager.h"
#include "app/boot/MainClient.h"
#include "app/boot/NetworkManager.h"
#include "app/boot/Register.h"
#include "app/boot/ResCacheManager.h"
#include "common/Register.h"
#include "render/camera/CameraManager.h"
#include "resources/storage/GameConst.h"
#include "script/binding/State.h"
#include "ui/panels/PanelManager.h"
#include "update/UpdatePanel.h"

namespace {
// The step is a template argument, so each use yields a plain function that the binding can take
// like any other. A script that asks for such a step thus goes through GameManager::Reenter and
// never calls the step directly.
template<GameManager::Step step>
void Reenter(GameManager& game) {
    game.Reenter(step);
}

/// It stands on the update panel, whose button heeds it. The game manager's own serves while there is none.
bool& NeedDestoryMgr(GameManager& game) {
    // The result is a reference, so the script variable's getter and setter reach the same flag.
    // The two flags are not copied to each other: a value written while the panel exists stays on
    // the panel and leaves the game manager's own as it was.
    UpdatePanel* panel = PanelManager::UpdateTipsIfAny();
    return panel ? panel->NeedDestoryMgr : game.NeedDestoryMgr;
}
} // namespace

void RegisterBoot() {
    using Classes = base::ClassRegistry;
    using Com::Base::BaseKemoBehaviour;
    // Has to come first: it registers BaseKemoBehaviour, and Base throws InvalidOperation when the
    // base class is not registered yet.
    Common::RegisterFoundation();
    Classes::Register<MainClient>("MainClient").Base<BaseKemoBehaviour>();
    // With a dotted name the class can be found in full or as plain "NetworkManager", the latter
    // as long as no class registered earlier took that plain name.
    Classes::Register<Com::Manager::NetworkManager>("Com.Manager.NetworkManager").Base<BaseKemoBehaviour>();
    Classes::Register<ResCacheManager>("ResCacheManager").Base<BaseKemoBehaviour>();
    Classes::Register<CameraManager>("CameraManager").Base<BaseKemoBehaviour>();
    // The texts are what callers look up, so a method may be renamed but its text may not. An
    // argument the caller leaves out arrives as an empty Variant. On a repeated registration,
    // names already present are skipped, so the list does not grow.
    Classes::Register<GameManager>("GameManager")
        .Base<BaseKemoBehaviour>()
        .Operation("OnLoginResult", &GameManager::OnLoginResult)
        .Operation("OnGetUUID", &GameManager::OnGetUUID)
        .Operation("OnSdkResult", &GameManager::OnSdkResult)
        .Operation("OnSmsResult", &GameManager::OnSmsResult)
        .Operation("OnVeritySmsResult", &GameManager::OnVeritySmsResult)
        .Operation("OnInputResult", &GameManager::OnInputResult)
        .Operation("OnAppQuit", &GameManager::OnAppQuit);
}

void RegisterBootScripts(script::State& state) {
    // Lets this function be called on its own, before or after the boot has registered its
    // classes.
    RegisterBoot();
    // Script names need not match the methods behind them: Update runs Beat, FixedUpdate runs
    // WatchDownloads, and both ReportMessage and PostUpdateInfo lead to ReportMessage. MatchMask
    // and DeleteDir have a second form that takes a game manager and ignores it.
    state.GetClass<GameManager>("GameManager")
        .Function("LoadGameConfig", &Reenter<&GameManager::LoadGameConfig>)
        .Function("CheckObb", &Reenter<&GameManager::CheckObb>)
        .Function("ShowLoading", &GameManager::ShowLoading)
        .Function("GameReturnCheckUpdate", &GameManager::GameReturnCheckUpdate)
        // The scripts end with the session, so it has to wait until they have returned.
        .Function("DestoryMgr", [](GameManager& game) { game.isDestoryStartMgr = true; })
        .Function("ReStart", &Reenter<&GameManager::ReStart>)
        .Function("MatchMask", &GameManager::MatchMask,
                  [](GameManager&, int a, int b) { return GameManager::MatchMask(a, b); })
        .Function("MatchLoadMask", &GameManager::MatchLoadMask)
        .Function("DeleteDir", &GameManager::DeleteDir,
                  [](GameManager&, const std::string& path) { GameManager::DeleteDir(path); })
        .Function("Update", &GameManager::Beat)
        .Function("FixedUpdate", &GameManager::WatchDownloads)
        // Scripts would find it among the messages of the native side.
        .Function("OnAppQuit",
                  [](GameManager&, const std::string&) {
                      // The entry exists to refuse: the script gets an exception and
                      // GameManager::OnAppQuit is not run.
                      throw base::InvalidOperation("only the device ends the application");
                  })
        .Function("StartCopyRes", &Reenter<&GameManager::StartCopyRes>)
        .Function("InitResPack", &Reenter<&GameManager::InitResPack>)
        .Function("StartCache", &Reenter<&GameManager::StartCache>)
        .Function("OnResourceInited", &Reenter<&GameManager::OnResourceInited>)
        .Function("ShowUpdateProgress", &GameManager::ShowUpdateProgress)
        .Function("ShowUpdateFail", &GameManager::ShowUpdateFail)
        .Function("IsCheckUpdate", &GameManager::IsCheckUpdate)
        .Function("SaveUpdateInfo", &Reenter<&GameManager::SaveUpdateInfo>)
        .Function("ReportMessage", &GameManager::ReportMessage)
        .Function("PostUpdateInfo", &GameManager::ReportMessage)
        .Function("CheckInternetReachabillity", &GameManager::CheckInternetReachabillity)
        .Variable("startUpdate", &GameManager::startUpdate)
        .Variable(
            "NeedDestoryMgr", [](GameManager& game) { return NeedDestoryMgr(game); },
            [](GameManager& game, bool isNeeded) { NeedDestoryMgr(game) = isNeeded; })
        .Variable("IsVersionLoaded", &GameManager::IsVersionLoaded)
        .Variable("TailPackStartWaitTime", &GameManager::TailPackStartWaitTime)
        .Variable("StartTailUpdateByHand", &GameManager::StartTailUpdateByHand)
        .Variable("AutoCloseLoading", &GameManager::AutoCloseLoading)
        .Variable("EnterGameWord", &GameManager::EnterGameWord)
        .Variable("isDestoryStartMgr", &GameManager::isDestoryStartMgr)
        .Variable("isReStartMgr", &GameManager::isReStartMgr)
        .Variable("GameMgr_isShowUpdatePanel", &GameManager::GameMgr_isShowUpdatePanel)
        .Variable("GameMgr_isForceRestart", &GameManager::GameMgr_isForceRestart);
    // The names bound with a lambda are read through Get() when a script asks for them, so they
    // follow later changes. The constants are handed over once, here.
    state.GetModule("GameConst")
        .Variable("CompanyName", [] { return GameConst::CompanyName.Get(); })
        .Variable("ProductName", [] { return GameConst::ProductName.Get(); })
        .Constant("BundleName", GameConst::BundleName)
        .Variable("BundleIdentifier", [] { return GameConst::BundleIdentifier.Get(); })
        .Constant("BundleVersionCode", GameConst::BundleVersionCode)
        .Constant("UpdateMode", GameConst::UpdateMode)
        .Constant("GameFrameRate", GameConst::GameFrameRate)
        .Constant("LowerFrameRate", GameConst::LowerFrameRate)
        .Constant("DefaultWidth", GameConst::DefaultWidth)
        .Constant("DefaultHeight", GameConst::DefaultHeight)
        .Constant("frameCount", GameConst::frameCount);
}
