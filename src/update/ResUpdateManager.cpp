/*
 * Chooses the way in which a run brings the private resources up to date, then hands the work to a
 * VersionCheck on a worker thread. A patch run goes through the server's version and options and,
 * where packs are used, its patch lists; a tail run reads lists of its own. While a step waits for
 * an answer it holds a weak pointer to listsLeft_, so dropping that counter cancels it. ResetRun
 * ends the old thread before a new run changes the shared state, and SaveServerVersion makes a
 * finished run count.
 */
#include "update/ResUpdateManager.h"

#include "base/Files.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ServerConfig.h"
#include "update/InstalledFiles.h"
#include "update/ResCopyManager.h"
#include "update/ServerOption.h"
#include "update/patch/VersionCheck.h"

#include <algorithm>

using ClientLogic::Debug;

namespace {

/// Bits of the update server's mask.
constexpr int MASK_CHECK_PATCH_FILE = 0x10, MASK_TAIL_UPDATE = 0x20;
constexpr int MostWorkers = 16;

/// Below 1 nothing could ever arrive, so the default holds then too.
int PositiveSetting(const char* key, int fallback) {
    // Text that isn't a number counts as 0: "abc" and "-5" both give the fallback, "8000" gives
    // 8000.
    const int value = base::ParseInt32(ServerConfig::GetGameConfig(key)).value_or(0);
    return value < 1 ? fallback : value;
}

} // namespace

void ResUpdateManager::Init(const std::string& serverUrl) {
    WebTimeOut = PositiveSetting("WEB_TIME_OUT", 10000);
    DownResTimeOut = PositiveSetting("RES_DOWN_TIMEOUT", 3600000);
    IsCheckPatchFile = (ServerConfig::GetAppMask() & MASK_CHECK_PATCH_FILE) != 0;
    const std::string named = ServerConfig::GetResUpdateUrl();
    // The settings above are read for each run, the rest just once for each named address. The
    // first run gets past this even when both addresses are empty, because IsInit was still false;
    // later ones keep PackServerUrl, whatever serverUrl says.
    if (std::exchange(IsInit, true) && named == namedUrl_) return;
    namedUrl_ = named;
    PackServerUrl = serverUrl;
    std::error_code ignored; // who writes there says so
    for (const char* folder : {AssetsPath::ASSET_BUNDLES, AssetsPath::CONFIG_RES, AssetsPath::RECORD})
        std::filesystem::create_directories(AssetsPath::PrivatePath(folder), ignored);
}

void ResUpdateManager::ResetRun() {
    // The thread works on the records and the progress, so it has to be gone before they are
    // cleared.
    StopVesionCheckThreadProc();
    Records.ClearAllData();
    ResetProgress();
}

void ResUpdateManager::StartPatchUpdate(const std::string& url) {
    Debug::Log("StartUpdate...");
    ResetRun();
    NeedSaveVersion = IsTailUpdate = false;
    HighVersionList.clear();
    Records.ServerRecordList.clear();
    MaxThreadsNum =
        std::min(base::ParseInt32(ServerConfig::GetGameConfig("RES_THREAD_NUM", "2")).value_or(0), MostWorkers);
    Init(url);
    Debug::Log("IsCheckPatchFile------->", IsCheckPatchFile.load());
    // A run that compares no versions and finds no update cut off makes do with the server version
    // read earlier.
    if (!ResVersionCompare && !InstalledFiles::IsUpdating()) return CompareVersions();
    // The server may have withdrawn its version since the player was told of it, or since an update to it has failed.
    // The files of the old one would get the new one's number.
    ResCopyManager::Instance()->LoadServerVersion(UnlessStopped(&ResUpdateManager::CompareVersions));
}

base::Delegate<void()> ResUpdateManager::UnlessStopped(Step next) {
    // The 1 isn't counted down; what matters is that the counter exists. StopVesionCheckThreadProc
    // drops it, and a later call here or to AskForLists replaces it, and in both cases the older
    // step does nothing when its answer comes.
    listsLeft_ = std::make_shared<int>(1);
    return [this, next, left = std::weak_ptr(listsLeft_)] {
        if (!left.expired()) (this->*next)();
    };
}

void ResUpdateManager::CompareVersions() {
    const std::string server = ServerConfig::ServerResVersion.Get();
    // The arguments are the other way round than in StartChosenWay: this holds when the local
    // version is the newer one, as with 1.5 here and 1.4 on the server.
    if (AssetsPath::CompareVersion(server, ServerConfig::LocalResVersion.Get())) InstalledFiles::DropOldBundles();
    // Where versions are ignored, the server needn't have one.
    if (server.empty() && InstalledFiles::IsCutOff() && !ServerConfig::GetIgnoreVer())
        return FailRequest("download server version fail");
    if (InstalledFiles::IsUpdating() && !server.empty()) ResVersionCompare = true; // else a repair can wait for it
    if (!ResVersionCompare) return StartVesionCheckThreadProc();
    // The server may have gone another way since the program has started. The wrong one would fail each time, or
    // install the files of an old version under the number of the new one.
    ServerOption::InitServerOption(UnlessStopped(&ResUpdateManager::StartChosenWay));
}

void ResUpdateManager::StartChosenWay() {
    if (!ServerOption::IsKnown()) return FailRequest("download options fail");
    const bool isNewer =
        AssetsPath::CompareVersion(ServerConfig::LocalResVersion.Get(), ServerConfig::ServerResVersion.Get());
    // Packs lead only upwards, from local 1.2 to server 1.3 for example. Without a newer version
    // on the server, an update that was cut off has no pack to finish it, and the next line goes
    // back to the package. What remains is checked file by file.
    if (ServerOption::IsUseNewPatchUpdate() && isNewer) return GetServerPatchInfo();
    if (ServerOption::IsUseNewPatchUpdate() && InstalledFiles::IsUpdating()) return ReturnToPackage();
    StartVesionCheckThreadProc();
}

void ResUpdateManager::ReturnToPackage() {
    Debug::LogWarning("An update was cut off and can't be finished, so the package is copied anew");
    InstalledFiles::DropUpdates();
    ResCopyManager::Instance()->CopyAnew(UnlessStopped(&ResUpdateManager::OnPackageCopied));
}

void ResUpdateManager::OnPackageCopied() {
    // CopyAnew calls back after a failure too, so the file itself has to show whether the copy
    // worked. The local versions have been read again by now, so the way is chosen from the
    // package's version.
    if (Utility::FileIO::FileExists(AssetsPath::PrivatePath(AssetsPath::RES_VERSION))) return StartChosenWay();
    listsLeft_.reset();
    Fail("the package can't be copied");
}

void ResUpdateManager::GetServerPatchInfo() {
    // Runs when the answer arrives and takes both versions as they are then.
    const auto readRecords = [this](const std::string& text) {
        HighVersionList = PatchChain::ReadPatchRecord(text, ServerConfig::LocalResVersion.Get(),
                                                      ServerConfig::ServerResVersion.Get());
    };
    // Neither list may be empty, unlike those of a tail run, because the chain of packs is worked
    // out from both. They may arrive in either order.
    AskForLists(
        {{AssetsPath::PATCH_RECORD, "Server lose PatchRecord.txt,please check,www url:{0}www error:{1}",
          "download patch info record fail", readRecords, false},
         {"StartVersion.txt", "Server lose StartVersion.txt,please check,www url:{0}www error:{1}",
          "download start version record fail", [this](const std::string& text) { ServerStartVersion = text; }, false}},
        &ResUpdateManager::StartPatchChain);
}

void ResUpdateManager::StartPatchChain() {
    if (InstalledFiles::IsUpdating()) {
        // Only the same pack replaces all that its first half has.
        const auto packs = PatchChain::GetNeedDownLoadVersionList(ServerConfig::LocalResVersion.Get(),
                                                                  ServerConfig::ServerResVersion.Get(), HighVersionList,
                                                                  ServerStartVersion);
        // Three cases lead back to the package: no chain, an empty one, and one that begins with
        // another pack than the one cut off. Without a cut-off update the chain isn't worked out
        // here.
        if (!packs || packs->empty() || !InstalledFiles::IsUpdatingTo(packs->front().tV)) return ReturnToPackage();
    }
    StartVesionCheckThreadProc();
}

bool ResUpdateManager::IsTailUpdateOpen() { return (ServerConfig::GetAppMask() & MASK_TAIL_UPDATE) != 0; }

void ResUpdateManager::StartUpdateTailPack(const std::string& url, bool NeedWaitToContinueDownload) {
    Debug::Log("StartTailPackUpdate...");
    if (GameConfig::PackMod() != PACK_MOD::FIRST_PACK || GameConfig::ResMod() != RESOURCE_MOD::MOBILE_PACK)
        return Debug::Log("StopUpdateTrailPack, wrong pack mod or wrong resource mod");
    if (!IsTailUpdateOpen()) return Debug::Log("StopUpdateTrailPack...  IsTailUpdate is ", false);

    // A second call can let a waiting run go on, but can't make a running one wait, and it leaves
    // threads, lists and progress as they are.
    if (IsTailUpdateRunning()) {
        if (!NeedWaitToContinueDownload) WaitDownLoad = false;
        return;
    }
    ResetRun();
    IsTailUpdate = true;
    WaitDownLoad = NeedWaitToContinueDownload;
    // Here the number has a lower limit as well: 0 gives 1, and 40 gives 16.
    MaxThreadsNum = std::clamp(ServerConfig::GetFirstPackUpdateThredNum(), 1, MostWorkers);
    Init(url);
    Debug::LogFormat("IsCheckPatchFile:{0},MaxThreadsNum:{1}", IsCheckPatchFile.load(), MaxThreadsNum.load());
    if (!CopyFirstPackList()) return;
    // Set only once the first-pack list is there, because callers see from this flag whether the
    // run has begun.
    IsInTailDownLoading = true;
    AskForLists({{std::string(AssetsPath::TAIL_RESOURCE) + AssetsPath::SPLIT_RESOURCE + AssetsPath::ASSETS_BUNDLE_MD5,
                  "Get server md5 record fail,please check:{0}", "download md5 record fail",
                  [this](const std::string& text) { Tail.ReadDownLoadInfo(text); }}},
                &ResUpdateManager::GetPackList);
}

bool ResUpdateManager::CopyFirstPackList() {
    const std::string target = AssetsPath::PrivatePath(AssetsPath::FIRST_PACK_LIST);
    // A list that is already there is kept, even if the package's differs.
    if (Utility::FileIO::FileExists(target)) return true;
    const std::string source = ResPackPath::GetPackagedPath(AssetsPath::FIRST_PACK_LIST);
    bool isCopied = false;
    // isCopied is set by the last step, so a failed read and a failed write both end in the log
    // line below.
    base::Guard("first-pack list", [&] {
        auto text = base::ReadFile(source);
        if (text && AssetsPath::IsEncryptPath(source)) text = AssetsPath::DecryptionString(base::Trim(*text));
        isCopied = text && UpdateFiles::WritePrivate(AssetsPath::FIRST_PACK_LIST, *text);
    });
    if (!isCopied) Debug::LogErrorFormat("Lose first pack list,please check,path:{0}", target);
    return isCopied;
}

void ResUpdateManager::GetPackList() {
    // The saved list is loaded before the server is asked, so that it is in place when the answers
    // are read into the same object.
    Tail.LoadTailPackList();
    const std::string folder = AssetsPath::TAIL_RESOURCE;
    AskForLists({{folder + AssetsPath::TAIL_PACK_LIST, "Get server tail pack list fail,please check:{0}",
                  "download server tail pack list fail",
                  [this](const std::string& text) { Tail.ReadServerTailPackList(text); }},
                 {folder + AssetsPath::SPLIT_RESOURCE + AssetsPath::SPLIT_TAIL_PACK_RECORD,
                  "Get server split pack info fail,please check:{0}", "download server split pack info fail",
                  [this](const std::string& text) { Tail.ReadSplitRecord(text); }}},
                &ResUpdateManager::StartVesionCheckThreadProc);
}

void ResUpdateManager::AskForLists(std::vector<ListRequest> lists, Step next) {
    // The full number is set before the first request, so an early answer can't start the next
    // step: with two lists it goes 2, 1, 0.
    listsLeft_ = std::make_shared<int>(static_cast<int>(lists.size()));
    for (ListRequest& list : lists) {
        // Has to be built before the list is moved into the callback.
        const std::string url = ServerConfig::GetResUpdateUrl() + AssetsPath::PlatformPath() + list.name;
        const auto onAnswer = [this, next, list = std::move(list),
                               left = std::weak_ptr(listsLeft_)](const UpdateFiles::Answer& answer) {
            // listsLeft_ is the counter's one owner, so as long as left hasn't expired, listsLeft_
            // is still the counter of this round.
            if (left.expired()) return;
            try {
                if (!answer.error.empty() || (answer.text.empty() && !list.mayBeEmpty)) {
                    Debug::LogErrorFormat(list.errorLog, answer.url, answer.error);
                    // Makes the other answers of the round expire, so that one failure is reported
                    // and not one for each list.
                    listsLeft_.reset();
                    return FailRequest(list.failure);
                }
                list.read(answer.text);
                // Counted after reading, so the next step finds all lists read. That step may put
                // a new counter in place, as GetPackList does.
                if (--*listsLeft_ == 0) (this->*next)();
            } catch (const std::exception& error) {
                // Reached when a list can't be read, and also when the next step throws, since
                // that is called inside the try.
                listsLeft_.reset();
                Fail(error.what());
            }
        };
        UpdateFiles::Ask(UpdateFiles::CacheStamp()(url), onAnswer);
    }
}

void ResUpdateManager::StartVesionCheckThreadProc() {
    // Tells StopVesionCheckThreadProc that there is a thread to wait for.
    hasRun_ = true;
    // The function shares ownership of the check, which so lives as long as the worker keeps the
    // function. The check works on this manager, which is why OnDestroy waits for the thread.
    MainThread.Start("Version check", [check = std::make_shared<VersionCheck>(*this)](const engine::StopToken& stop) {
        check->VesionCheckThreadProc(stop);
    });
}

void ResUpdateManager::StopAllThread() {
    MainThread.AskToStop();
    Debug::Log("stop all thread！");
}

void ResUpdateManager::StopVesionCheckThreadProc() {
    // Dropped first, so that an answer still on its way can't start a new thread after the old one
    // has been stopped.
    listsLeft_.reset();
    // False for a run that is still waiting for its lists, and on a second call in a row; then
    // there is no thread to stop.
    if (std::exchange(hasRun_, false)) {
        Debug::LogFormat(" StopVesionCheckThreadPro,{0}", MainThread.IsRunning());
        StopAllThread();
        MainThread.Stop();
    }
    IsInTailDownLoading = false;
}

bool ResUpdateManager::SaveServerVersion() {
    const std::string resVersion = ServerConfig::ServerResVersion.Get();
    if (!ServerOption::IsUseNewPatchUpdate()) {
        if (JumpSaveRecord) return true;
        // If the first manifest can't be replaced, the second isn't touched, and the versions keep
        // their old values.
        if (!Records.Res.ReplaceRecordFile() || !Records.Data.ReplaceRecordFile()) return false;
        // Without a server version or a comparison, the manifests are new but the version files
        // stay as they are.
        if (resVersion.empty() || !ResVersionCompare) return InstalledFiles::EndUpdate();
    }
    // With an older version than its package's, the client would take that for a new one at each start, and wipe all.
    std::string appVersion = ServerConfig::ServerAppVersion.Get();
    const std::string packaged = InstalledFiles::PackagedVersion();
    // With 1.2.0 from the server and 1.3.0 in the package, 1.3.0 is saved; 1.4.0 from the server
    // would stay. An empty version is passed on empty.
    if (!appVersion.empty() && AssetsPath::CompareVersion(appVersion, packaged)) appVersion = packaged;
    if (!UpdateRecords::SaveAppVersion(appVersion)) return false;
    Debug::LogFormat("save server app version path : {0}", AssetsPath::PrivatePath(AssetsPath::APP_VERSION));
    // Written after the app version, because the next run compares this one with the server's: if
    // an earlier step fails, the old number stays and the update is still due. EndUpdate comes
    // last, so a failed write leaves the update open.
    if (!UpdateRecords::SaveResVersion(resVersion)) return false;
    Debug::LogFormat("save server res version path : {0}", AssetsPath::PrivatePath(AssetsPath::RES_VERSION));
    return InstalledFiles::EndUpdate();
}

void ResUpdateManager::SaveDownLoaded() {
    Records.Data.SaveDownLoaded();
    Records.Res.SaveDownLoaded();
}

void ResUpdateManager::ClearTailUpdateData() {
    Tail.ClearTailUpdateData();
    Debug::Log("Clear cache data!");
}

void ResUpdateManager::OnDestroy() {
    // Waits for the thread, so that it no longer changes the tail packs while their list is saved.
    StopVesionCheckThreadProc();
    if (IsTailUpdate) Tail.SaveTailPackList();
}

void ResUpdateManager::OnApplicationQuit() {
    OnDestroy();
    // Comes after OnDestroy for the same reason: the records must be at rest. What has arrived is
    // kept for the next run.
    if (NeedUpdate) SaveDownLoaded();
}
