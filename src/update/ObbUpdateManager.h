#pragma once

#include "common/objects/Singleton.h"
#include "engine/device/Application.h"

#include <atomic>
#include <mutex>
#include <string>

/// Stand-in: the expansion file of the package, which the client checks and downloads beside the boot. A thread of its
/// own publishes how far that is.
class ObbUpdateManager : public Common::Singleton<ObbUpdateManager, base::ResetStage::Resources> {
public:
    /// There is no download yet: it fails at once, and the player is told.
    void StartCheckObb();
    /// The folder that the file lies below.
    std::string GetObbUrl() const;
    /// Seconds.
    void RestartApplication(int delay);

    std::atomic<bool> IsCheckObbUpdate = false;
    std::atomic<bool> InUpdate = false;
    std::atomic<bool> IsDownLoadComplete = false, CheckingMD5 = false, RestartGame = false;
    std::atomic<bool> DownLoadFailed = false;
    std::string FailedDes() const;
    void SetFailedDes(std::string text);

    std::atomic<engine::Reachability> NetWorkState = engine::Reachability::None;
    std::atomic<bool> NetWorkDown = false, IsNetWorkDownOverTime = false;
    std::atomic<float> NetWorkDownTime = 0, NetWorkDownMaxTime = 60; // seconds

private:
    mutable std::mutex mutex_;
    std::string failedDes_;
};
