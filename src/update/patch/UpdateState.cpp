/*
 * Moves the shared state of a download from one phase to the next: waiting for the network,
 * success, failure and the reset before a new run. Worker threads report through Complete and the
 * Fail methods, which set the flag that ends the run after the details that explain it. The
 * description of a failure is a string and so needs the mutex, while the flags and counts are
 * atomics.
 */
#include "update/patch/UpdateState.h"

#include "engine/core/Worker.h"
#include "logic/support/Debug.h"

std::string DownloadState::FailedDes() const {
    const std::lock_guard lock(mutex_);
    return failedDes_;
}

void DownloadState::SetFailedDes(std::string text) {
    const std::lock_guard lock(mutex_);
    failedDes_ = std::move(text);
}

// Looks every 10 milliseconds, while the main thread adds up NetWorkDownTime; at the default limit
// of 60 the answer is OverTime. A stop wins even when the network is back.
DownloadState::Wait DownloadState::WaitForNetwork(const engine::StopToken& stop) {
    while (NetWorkState == engine::Reachability::None) {
        NetWorkDown = true;
        if (NetWorkDownTime >= NetWorkDownMaxTime) return Wait::OverTime;
        if (!stop.Sleep(PollTime)) return Wait::Stopped;
    }
    NetWorkDown = false;
    NetWorkDownTime = 0;
    return stop.IsStopped() ? Wait::Stopped : Wait::Reachable;
}

void DownloadState::ResetNetwork() {
    NetWorkState = engine::Application::Get().reachability;
    NetWorkDown = IsNetWorkDownOverTime = false;
    NetWorkDownTime = 0;
    SetFailedDes({});
}

void UpdateState::Complete() {
    SetFailedDes({});
    DownLoadFailed = false; // of an earlier round of the tail packs
    if (IsTailUpdate) {
        TailDownLoadComplete = true;
        // TailPackUpdateComplete comes last, so whoever sees it finds the other flags settled.
        IsInTailDownLoading = false;
        TailPackUpdateComplete = true;
    } else {
        PatchUpdateComplete = true;
    }
}

void UpdateState::Fail(std::string description) {
    ClientLogic::Debug::LogWarning("The update has failed: ", description);
    SetFailedDes(std::move(description));
    if (IsTailUpdate) TailDownLoadComplete = false;
    IsInTailDownLoading = false;
    DownLoadFailed = true;
}

void UpdateState::FailRequest(std::string description) {
    WWWDownloadfail = true;
    Fail(std::move(description));
}

// In the background the overtime flag stays unset, but the run fails all the same.
void UpdateState::FailNetwork() {
    if (!IsInBackground()) IsNetWorkDownOverTime = true;
    Fail("network overtime");
}

// TailDownLoadComplete and NeedSaveVersion are left out on purpose of this list, so they outlive
// the run.
void UpdateState::ResetProgress() {
    ResetNetwork();
    for (std::atomic<bool>* flag : {&PatchUpdateComplete, &TailPackUpdateComplete, &DownLoadFailed, &NeedUpdate,
                                    &IsInTailDownLoading, &JumpSaveRecord, &WaitDownLoad, &NeedReInitGameConfig,
                                    &WWWDownloadfail, &RecordDataLoaded, &RecordLoaded, &isCheckMD5, &isUnPacking})
        *flag = false;
    for (std::atomic<int>* count :
         {&DownLoadFailDataNum, &DownLoadSize, &DownLoadedCount, &TotalDownloadCount, &TailAutoRestartNum})
        *count = 0;
    for (auto* bytes : {&DownLoadedSize, &TotalDownLoadSize, &BytesReceived, &TotalBytesToReceive}) *bytes = 0;
}
