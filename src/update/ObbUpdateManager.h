#pragma once

#include "common/objects/Singleton.h"
#include "engine/core/Worker.h"
#include "update/patch/UpdateFiles.h"
#include "update/patch/UpdateState.h"

/// Sees to it that the expansion file of the package is the one that the update server has. A thread of its own fetches
/// it when it is missing or different; the game manager watches that, and has the application begin anew with the new
/// file. The operations are for the main thread.
class ObbUpdateManager : public Common::Singleton<ObbUpdateManager, base::ResetStage::Resources>, public DownloadState {
public:
    /// One value, so that nobody takes a file for good before it has been checked.
    enum class State { Idle, Asking, Downloading, CheckingMD5, Complete, Installed, Failed };

    void StartCheckObb();
    /// Ends the check from outside.
    void DownLoadComplete();
    /// The device's shared folder, above the private one.
    static std::string GetObbUrl();
    /// Seconds.
    static void RestartApplication(int delay);

    bool InUpdate() const { return state_ == State::Downloading || state_ == State::CheckingMD5; }
    State GetState() const { return state_; }
    bool IsDownLoadComplete() const { return state_ == State::Complete || state_ == State::Installed; }

    bool IsCheckObbUpdate = false;
    std::atomic<int> RetryMaxNum = 3;
    std::atomic<int> WebTimeOut = 5000; // milliseconds without a byte

private:
    /// What the thread has to fetch.
    struct Wanted {
        std::string url, path, ServerFileMD5;
        std::string version, versionPath;
        UpdateFiles::CacheStamp stamp;
    };
    enum class Attempt { Done, Failed, WrongFile };

    /// The answer is dropped when the check has ended or begun anew meanwhile.
    void Ask(const std::string& url, std::function<void(const UpdateFiles::Answer&)> onAnswer);
    void ObbVersionCompare(const std::string& bundleVersionCode_Server);
    void OnServerDigest(Wanted wanted, const UpdateFiles::Answer& answer);
    void ObbUpdateThreadProc(const Wanted& wanted, UpdateState& progress, const engine::StopToken& stop);
    Attempt Download(const Wanted& wanted, UpdateState& progress, const engine::StopToken& stop);
    void Fail(std::string description);

    std::atomic<State> state_ = State::Idle;
    std::shared_ptr<void> check_; // the present one
    engine::Worker UpdateThread;
};
