#pragma once

#include "common/objects/Singleton.h"
#include "engine/core/Worker.h"
#include "update/patch/PatchChain.h"
#include "update/patch/TailPacks.h"
#include "update/patch/UpdateFiles.h"
#include "update/patch/UpdateRecords.h"
#include "update/patch/UpdateState.h"

/// Brings the resources of the private storage up to the server's version, file by file or by a chain of patch packs,
/// and later fetches the tail packs of a small package. A run works on threads of its own and publishes how far it is;
/// the game manager shows that, and goes on when it is over. The operations are for the main thread.
///
/// However a run ends, the saved version never claims a file that isn't there, and the next run goes on from it.
class ResUpdateManager : public Common::Singleton<ResUpdateManager, base::ResetStage::Resources>, public UpdateState {
public:
    /// The address of the first run stays for all later ones, until the update server names another. An update that was
    /// cut off is finished, or taken back when the server has withdrawn its version.
    void StartPatchUpdate(const std::string& url);
    /// Does nothing unless the package is a small one and the server allows it; IsInTailDownLoading tells. One that
    /// runs goes on.
    void StartUpdateTailPack(const std::string& url, bool NeedWaitToContinueDownload);
    /// Whether the server allows it.
    static bool IsTailUpdateOpen();
    /// Also between two rounds.
    bool IsTailUpdateRunning() const {
        return IsInTailDownLoading || (IsTailUpdate && ((listsLeft_ && *listsLeft_ > 0) || MainThread.IsRunning()));
    }
    /// Ends the run without an outcome. Its threads have gone when this returns.
    void StopVesionCheckThreadProc();
    /// Doesn't wait for them.
    void StopAllThread();
    /// Stops, and forgets the outcome of the last run.
    void ResetRun();

    /// After a run that has brought files: the server's manifests and versions become the local ones. False when they
    /// can't be written.
    bool SaveServerVersion();
    /// After one that has failed: the files that have arrived needn't come again.
    void SaveDownLoaded();
    void ClearTailUpdateData();

    void OnDestroy();
    void OnApplicationQuit();

    bool GetIsTailUpdate() const { return IsTailUpdate; }
    /// 0 before the first workers have started.
    int GetThreadMaxNum() const { return ThreadNum; }

    UpdateRecords Records;
    TailPacks Tail;
    bool GameReturnCheckUpdate = false; // the check began when the player came back from the game

private:
    friend class VersionCheck;
    using OnText = std::function<void(const std::string& text)>;
    using Step = void (ResUpdateManager::*)();

    void Init(const std::string& serverUrl);
    void CompareVersions();
    void StartChosenWay();
    /// Half a patch pack can't be taken back otherwise.
    void ReturnToPackage();
    void OnPackageCopied();
    void StartPatchChain();
    void StartVesionCheckThreadProc();
    void GetServerPatchInfo();
    void GetPackList();
    bool CopyFirstPackList();

    /// One of the server's short lists.
    struct ListRequest {
        std::string name;     // below the platform's folder
        const char* errorLog; // with the address and the error
        const char* failure;
        OnText read;
        bool mayBeEmpty = true;
    };
    /// Goes on when all have been read. An answer that comes after the run has been stopped is dropped.
    void AskForLists(std::vector<ListRequest> lists, Step next);
    /// Does nothing when the run has been stopped meanwhile.
    base::Delegate<void()> UnlessStopped(Step next);

    std::string PackServerUrl;
    std::string namedUrl_; // by the update server, at that time
    bool IsInit = false;
    PatchChain::Packs HighVersionList;
    std::string ServerStartVersion;
    std::shared_ptr<int> listsLeft_; // of those under way
    bool hasRun_ = false;
    engine::Worker MainThread;
};
