#pragma once

#include "engine/device/Application.h"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>

namespace engine {
class StopToken;
}

/// What a downloader's threads and the main thread share, whatever is downloaded: the network, and why it has failed.
class DownloadState {
public:
    static constexpr int PollTime = 10; // milliseconds between two looks of a thread that waits

    std::string FailedDes() const;
    void SetFailedDes(std::string text);

    /// The main thread tells how the network is, and counts the seconds for which a thread has waited for it.
    std::atomic<engine::Reachability> NetWorkState = engine::Reachability::None;
    std::atomic<bool> NetWorkDown = false, IsNetWorkDownOverTime = false;
    std::atomic<float> NetWorkDownTime = 0, NetWorkDownMaxTime = 60;

    enum class Wait { Reachable, OverTime, Stopped };
    Wait WaitForNetwork(const engine::StopToken& stop);

protected:
    /// On the main thread, for a new run.
    void ResetNetwork();

private:
    mutable std::mutex mutex_;
    std::string failedDes_;
};

/// How far a patch or tail-pack update is. Its threads write, the main thread shows it and acts on the outcome.
class UpdateState : public DownloadState {
public:
    // Settings. Times are milliseconds.
    std::atomic<int> MaxRetryCount = 3, MaxThreadsNum = 6;
    std::atomic<int> WebTimeOut = 5000;         // without a byte from the server
    std::atomic<int> DownResTimeOut = 3600000;  // for a whole file
    std::atomic<int> NetworkLostTimeOut = 2000; // in the middle of a file
    std::atomic<int> RetryTime = 200;           // between two attempts
    std::atomic<int> TailAutoRestartMaxNum = 3;

    // What the main thread tells the others.
    std::atomic<bool> ResVersionCompare = false; // the server has newer resources
    std::atomic<bool> IsPause = false;           // the application is in the background
    std::atomic<bool> IsStartedByHand = false;   // the player waits for the tail packs
    std::atomic<bool> WaitDownLoad = false;      // the tail packs wait for the player

    // The run.
    std::atomic<bool> IsTailUpdate = false, IsInTailDownLoading = false;
    std::atomic<bool> IsCheckPatchFile = false; // the number of workers stays as it is set
    std::atomic<bool> NeedUpdate = false;       // records are compared or fetched
    std::atomic<int> ThreadNum = 0;
    std::atomic<int> TailAutoRestartNum = 0;

    // How far it is: the manifest under way, the files, and the entries of the pack that is being unpacked.
    std::atomic<bool> RecordDataLoaded = false, RecordLoaded = false;
    std::atomic<std::int64_t> BytesReceived = 0, TotalBytesToReceive = 0;
    std::atomic<std::int64_t> DownLoadedSize = 0, TotalDownLoadSize = 0;
    std::atomic<int> DownLoadSize = 0; // files that have arrived
    std::atomic<int> DownLoadedCount = 0, TotalDownloadCount = 0;
    std::atomic<bool> isCheckMD5 = false, isUnPacking = false;
    std::atomic<int> CheckSize = 0, TotalCheckSize = 0;

    // The outcome. The flags that end a run are set last.
    std::atomic<bool> JumpSaveRecord = false;       // there was nothing to do
    std::atomic<bool> NeedSaveVersion = false;      // files have arrived
    std::atomic<bool> NeedReInitGameConfig = false; // the game configuration among them
    std::atomic<bool> WWWDownloadfail = false;      // one of the server's short lists is what failed
    std::atomic<int> DownLoadFailDataNum = 0;
    std::atomic<bool> PatchUpdateComplete = false, TailPackUpdateComplete = false, DownLoadFailed = false;
    std::atomic<bool> TailDownLoadComplete = false; // all tail packs are there

    bool IsUpdateCompleted() const { return IsTailUpdate ? TailPackUpdateComplete : PatchUpdateComplete; }
    /// Nobody waits in front of the loading panel.
    bool IsInBackground() const { return IsTailUpdate && !IsStartedByHand; }

    void Complete();
    void Fail(std::string description);
    /// Because one of the server's short lists can't be had.
    void FailRequest(std::string description);
    /// The network has stayed away for too long.
    void FailNetwork();

protected:
    /// Forgets the progress and the outcome of the last run, but not that it has brought files.
    void ResetProgress();
};
