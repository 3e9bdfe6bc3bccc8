/*
 * Downloads a list of files with several threads that share a few atomic counters. Run starts the
 * workers and polls until they have ended or nothing more can come; each worker draws an index
 * from next_, and RunJob repeats Attempt until the file is in place and recorded or the tries are
 * used up. Patch packs may load at the same time but are unpacked in the order of the list: Apply
 * waits until done_ has reached its index, and firstFailed_ cuts off the packs behind a failure.
 */
#include "update/patch/DownloadPool.h"

#include "engine/core/Worker.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "update/InstalledFiles.h"
#include "update/patch/HttpDownload.h"
#include "update/patch/PatchPack.h"
#include "update/patch/UpdateState.h"

#include <algorithm>
#include <deque>

using ClientLogic::Debug;
using engine::StopToken;

namespace {

/// Shows the player what a worker does, for as long as it does.
class Activity {
public:
    explicit Activity(std::atomic<bool>& flag, bool isShown = true) : flag_(flag) { flag_ = isShown; }
    // Runs on an exception as well, so the display doesn't stay on after a failed step.
    ~Activity() { flag_ = false; }

private:
    std::atomic<bool>& flag_;
};

} // namespace

/// Shows a patch pack in the bar: by itself, or together with those that are loaded at the same time.
class DownloadPool::Showing {
public:
    Showing(DownloadPool& pool, const DownLoadChildInfo& job) : pool_(pool) {
        if (pool.kind_ != Kind::PatchPacks) return;
        // The count and the sizes change under one lock. Otherwise a second pack could add its
        // size just before the first one resets the sum.
        const std::scoped_lock lock(pool.shownMutex_);
        UpdateState& state = pool.state_;
        // The first pack of a group starts the sums anew. Packs of 10 and 30 bytes that overlap
        // show a total of 40; a pack of 5 that begins after both have ended shows 5.
        if (pool.shown_++ == 0) state.DownLoadedSize = state.TotalDownLoadSize = 0;
        state.TotalDownLoadSize += job.Expected.Size();
        ++state.DownLoadedCount;
    }
    ~Showing() {
        if (pool_.kind_ != Kind::PatchPacks) return;
        const std::scoped_lock lock(pool_.shownMutex_);
        --pool_.shown_;
    }

private:
    DownloadPool& pool_;
};

DownloadPool::Outcome DownloadPool::Run(int workers, const StopToken& stop) {
    state_.ThreadNum = workers;
    std::deque<engine::Worker> UpdateThreads(static_cast<std::size_t>(workers));
    for (int i = 0; engine::Worker & worker : UpdateThreads) {
        worker.Start("Update Thread " + std::to_string(i),
                     [this, i](const StopToken& own) { DownloadThreadProc(i, own); });
        ++i;
    }
    const auto isWanted = [&] {
        // All packs before the failed one are in, so nothing more can come. If pack 2 fails while
        // done_ is 1, pack 1 is still awaited; at 2 the run is over. Without a failure
        // firstFailed_ is SIZE_MAX, which done_ doesn't reach.
        const bool isChainOver = kind_ == Kind::PatchPacks && done_ == firstFailed_;
        return !isOverTime_ && !isChainOver && std::ranges::any_of(UpdateThreads, &engine::Worker::IsRunning);
    };
    while (isWanted() && stop.Sleep(UpdateState::PollTime)) {
    }
    // All are asked before the first is waited for, so that they wind down at the same time.
    for (engine::Worker& worker : UpdateThreads) worker.AskToStop();
    // The workers have ended after this, so the counters read below are final.
    UpdateThreads.clear();

    if (stop.IsStopped()) return Outcome::Stopped;
    if (done_ == jobs_.size()) return Outcome::Done;
    return isOverTime_ ? Outcome::NetworkOverTime : Outcome::Failed;
}

void DownloadPool::DownloadThreadProc(int threadIdx, const StopToken& stop) {
    Debug::LogFormat("DownloadThreadProc {0} started！", threadIdx);
    while (!stop.IsStopped() && !isOverTime_) {
        // The atomic step gives an index to one worker only. It may run past the end of the list,
        // which the next line catches.
        const std::size_t index = next_++;
        if (index >= jobs_.size() || IsCutOff(index)) return;
        RunJob(index, threadIdx, stop);
    }
}

void DownloadPool::RunJob(std::size_t index, int threadIdx, const StopToken& stop) {
    const DownLoadChildInfo& job = jobs_[index];
    const Showing showing(*this, job);
    for (int attempt = 0; WaitUntilAllowed(stop); ++attempt) {
        try {
            if (Attempt(index, stop)) {
                const int count = ++state_.DownLoadSize;
                state_.DownLoadedCount = count;
                Debug::LogFormat("downloaded {0} count：{1} ThreadIndex {2},{3}", count, job.LocalResPath, threadIdx,
                                 job.ResPath);
                // Raised only after the file has been recorded, because Apply takes it as the sign
                // that the next pack may be unpacked.
                ++done_;
                return;
            }
        } catch (const std::exception& error) {
            Debug::LogWarningFormat("Exception:{0},ThreadIndex:{1}", error.what(), threadIdx);
            state_.SetFailedDes(error.what());
        }
        // A stop or an earlier pack's failure isn't counted as a failure of this file.
        if (stop.IsStopped() || IsCutOff(index)) return;
        Debug::LogFormat(
            "DownLoadedCount fail {0} perPath：{1} thread_idx {2},failedRetryCount{3},MaxRetryCount{4},serverPath{5}",
            state_.DownLoadedCount.load(), job.LocalResPath, threadIdx, attempt, state_.MaxRetryCount.load(),
            job.ResPath);
        // The first try has number 0, so a MaxRetryCount of 3 allows four tries.
        if (attempt >= state_.MaxRetryCount) {
            ++state_.DownLoadFailDataNum;
            // Keeps the smallest failed index. If 5 fails and then 3, it becomes 3, and a later 4
            // changes nothing. A failed exchange loads the current value into first, and the
            // comparison is made again.
            for (std::size_t first = firstFailed_;
                 index < first && !firstFailed_.compare_exchange_weak(first, index);) {
            }
            return;
        }
        stop.Sleep(state_.RetryTime);
    }
}

bool DownloadPool::WaitUntilAllowed(const StopToken& stop) {
    while (state_.IsPause || (state_.WaitDownLoad && state_.IsInBackground()))
        if (!stop.Sleep(UpdateState::PollTime)) return false;
    const UpdateState::Wait wait = state_.WaitForNetwork(stop);
    // The flag is shared: it keeps the other workers from taking new files and ends the wait in
    // Run.
    if (wait == UpdateState::Wait::OverTime) isOverTime_ = true;
    return wait == UpdateState::Wait::Reachable;
}

bool DownloadPool::Attempt(std::size_t index, const StopToken& stop) {
    const DownLoadChildInfo& job = jobs_[index];
    if (kind_ == Kind::SplitPacks && job.Expected.M.empty()) {
        state_.SetFailedDes("Check MD5 Fail"); // whatever would arrive
        return false;
    }
    // The download reports the sum so far, while the bar needs the increase: reports of 100 and
    // 250 add 100 and 150. A failed try takes the 250 off again. Declared before download, whose
    // callback writes to it.
    std::int64_t counted = 0;
    HttpDownload download(state_, {.url = stamp_(job.ResPath),
                                   .localPath = job.LocalResPath,
                                   .asideSuffix = kind_ == Kind::SplitPacks ? ".tail" : UpdateFiles::PartSuffix,
                                   .timeout = state_.WebTimeOut,
                                   .totalTimeout = state_.DownResTimeOut,
                                   .networkLostTimeout = state_.NetworkLostTimeOut,
                                   .progress = [&](std::int64_t received, std::int64_t) {
                                       state_.DownLoadedSize += received - std::exchange(counted, received);
                                   }});
    const auto matches = [&] {
        const Activity checking(state_.isCheckMD5, kind_ == Kind::PatchPacks);
        return download.Matches(job.Expected);
    };
    // The order matters: a file is unpacked or moved only after it has passed the check.
    const bool isThere = download.HTTPDownloadFile2(stop) && matches() &&
                         (kind_ == Kind::PatchPacks ? Apply(index, download, stop) : download.MoveIntoPlace());
    if (isThere && job.Record()) return true;
    if (isThere) state_.SetFailedDes("the records can't be written");
    state_.DownLoadedSize -= counted;
    return false;
}

bool DownloadPool::Apply(std::size_t index, const HttpDownload& download, const StopToken& stop) {
    while (done_ < index)
        if (IsCutOff(index) || !stop.Sleep(UpdateState::PollTime)) return false;
    InstalledFiles::BeginUpdate(jobs_[index].Version, InstalledFiles::Way::PatchPack);
    // Only the pack whose turn it is gets here, so these sizes belong to it alone.
    state_.CheckSize = state_.TotalCheckSize = 0;
    const Activity unpacking(state_.isUnPacking);
    return UnPackPatchResource(download.AsidePath(), AssetsPath::PrivatePath(), state_, stop);
}
