#pragma once

#include "common/objects/Singleton.h"
#include "engine/device/Application.h"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <vector>

/// Stand-in: the update of the resources by patches, and the download of the tail packs. Its threads publish how far
/// they are; the game manager shows it, and goes on when they are done. None runs yet: an update only asks the server
/// for its version, and the client goes on with the resources that it has.
class ResUpdateManager : public Common::Singleton<ResUpdateManager, base::ResetStage::Resources> {
public:
    /// Fails when the server doesn't tell its version. It can be started again then.
    void StartPatchUpdate(const std::string& url);
    /// Ends the check of the versions, and with it all downloads.
    void StopVesionCheckThreadProc() {}
    void StopAllThread() {}
    void StartUpdateTailPack(const std::string& /*url*/, bool /*wait*/) {}

    // What the threads have changed, into the private storage.
    void SaveDataDownLoaded() {}
    void SaveDownLoaded() {}
    void SaveTailPackList() {}
    void ClearTailUpdateData();
    void SaveAppVersion(const std::string& version);
    void SaveResVersion(const std::string& version);
    void SaveServerVersion();
    void ReplaceResRecordFile() {}
    void ReplaceDataRecordFile() {}

    // The run.
    std::atomic<bool> GameReturnCheckUpdate = false; // began when the player came back from the game
    std::atomic<bool> NeedUpdate = false, NeedSaveVersion = false, NeedReInitGameConfig = false;
    std::atomic<bool> IsTailUpdate = false, IsInTailDownLoading = false, WaitDownLoad = false;
    std::atomic<bool> TailDownLoadComplete = false;
    std::atomic<bool> PatchUpdateComplete = false, TailPackUpdateComplete = false;
    std::atomic<int> ThreadNum = 0;

    // How far it is, in bytes, files and entries.
    std::atomic<bool> RecordDataLoaded = false, RecordLoaded = false;
    std::atomic<std::int64_t> BytesReceived = 0, TotalBytesToReceive = 0;
    std::atomic<std::int64_t> DownLoadedSize = 0, TotalDownLoadSize = 0;
    std::atomic<int> DownLoadedCount = 0, TotalDownloadCount = 0;
    std::atomic<bool> isCheckMD5 = false, isUnPacking = false;
    std::atomic<float> CheckSize = 0, TotalCheckSize = 0;

    // What went wrong.
    std::atomic<bool> DownLoadFailed = false, WWWDownloadfail = false;
    std::string FailedDes() const;
    void SetFailedDes(std::string text);
    std::atomic<engine::Reachability> NetWorkState = engine::Reachability::None;
    std::atomic<bool> NetWorkDown = false, IsNetWorkDownOverTime = false;
    std::atomic<float> NetWorkDownTime = 0, NetWorkDownMaxTime = 60; // seconds

    /// Archives that have arrived and are to be indexed, by file name.
    std::vector<std::string> TailPackNeedInitList() const;
    void AddTailPackNeedInit(std::string name);
    std::vector<std::string> TailPackInitedList; // whole paths; for the main thread

private:
    void CheckVersion();

    mutable std::mutex mutex_;
    std::string failedDes_;
    std::vector<std::string> tailPackNeedInitList_;
};
