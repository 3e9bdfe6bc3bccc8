#pragma once

#include "resources/storage/RecordInfo.h"
#include "update/patch/UpdateFiles.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

class HttpDownload;
class UpdateState;
namespace engine {
class StopToken;
}

/// One file of an update.
struct DownLoadChildInfo {
    std::string ResPath;      // its address
    std::string LocalResPath; // and its place
    RecordInfo Expected;
    /// Notes in the records that it is there, on the worker's thread. False when that can't be written.
    std::function<bool()> Record;
    std::string Version; // to which a patch pack leads
};

/// The workers of one run, which fetch its files: each takes the next one, and tries it several times. They hold off
/// while the application is paused, the network is away, or the tail packs wait for the player.
class DownloadPool {
public:
    enum class Kind {
        Files,      // a failed one doesn't keep the others from coming
        SplitPacks, // likewise
        PatchPacks  // unpacked in their order, whenever they arrive; none after one that has failed
    };
    enum class Outcome { Done, Failed, NetworkOverTime, Stopped };

    DownloadPool(UpdateState& state, Kind kind, std::vector<DownLoadChildInfo> jobs, UpdateFiles::CacheStamp stamp)
        : state_(state), kind_(kind), jobs_(std::move(jobs)), stamp_(stamp) {}

    /// Returns when all workers have ended. Done only when every file is there and recorded.
    Outcome Run(int workers, const engine::StopToken& stop);

private:
    class Showing;

    void DownloadThreadProc(int threadIdx, const engine::StopToken& stop);
    void RunJob(std::size_t index, int threadIdx, const engine::StopToken& stop);
    /// False when the worker has to end instead.
    bool WaitUntilAllowed(const engine::StopToken& stop);
    bool Attempt(std::size_t index, const engine::StopToken& stop);
    bool Apply(std::size_t index, const HttpDownload& download, const engine::StopToken& stop);
    /// A patch pack before this one has failed.
    bool IsCutOff(std::size_t index) const { return kind_ == Kind::PatchPacks && firstFailed_ < index; }

    UpdateState& state_;
    const Kind kind_;
    const std::vector<DownLoadChildInfo> jobs_;
    const UpdateFiles::CacheStamp stamp_;
    std::atomic<std::size_t> next_ = 0, done_ = 0, firstFailed_ = SIZE_MAX;
    std::atomic<bool> isOverTime_ = false;
    std::mutex shownMutex_;
    int shown_ = 0; // the patch packs that the bar shows
};
