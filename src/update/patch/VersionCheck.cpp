/*
 * Finds out what an update has to fetch, queues it and has a DownloadPool bring it. The
 * constructor settles on tail packs, patch packs or single files, and VesionCheckThreadProc
 * repeats RunOnce as long as that asks for another round. Each round fills ResQueueList by the
 * method for its kind, passes it to Download and turns the outcome into the flags of the shared
 * update state. Patch packs and single files need the server's manifests first, which FetchRecord
 * gets with retries. Each queue entry carries a callback that records its arrival.
 */
#include "update/patch/VersionCheck.h"

#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ServerConfig.h"
#include "update/InstalledFiles.h"
#include "update/ResUpdateManager.h"
#include "update/ServerOption.h"
#include "update/patch/HttpDownload.h"

#include <algorithm>

using namespace UpdateFiles;
using ClientLogic::Debug;
using engine::StopToken;
using Kind = DownloadPool::Kind;
using Outcome = DownloadPool::Outcome;

namespace {

constexpr std::int64_t MaxManifestBytes = 8 << 20; // of 100,000 files; in memory it takes many times that
constexpr const char* RecordFailure = "data list failed";

// The tail update takes precedence; the server's option matters for the others alone.
Kind KindOf(const UpdateState& state) {
    if (state.IsTailUpdate) return Kind::SplitPacks;
    return ServerOption::IsUseNewPatchUpdate() ? Kind::PatchPacks : Kind::Files;
}

} // namespace

VersionCheck::VersionCheck(ResUpdateManager& update)
    : update_(update), kind_(KindOf(update)), packUrl_(update.PackServerUrl + AssetsPath::PlatformPath()),
      resUrl_(ServerConfig::GetResUpdateUrl() + AssetsPath::PlatformPath()), highVersionList_(update.HighVersionList),
      serverStartVersion_(update.ServerStartVersion) {}

// A slower manifest means fewer workers: 800 ms is below all five limits and gives 6, 2500 ms is
// below three and gives 4, and 7000 ms or more gives 1.
int VersionCheck::WorkersFor(std::chrono::milliseconds manifestTime) {
    constexpr int limits[] = {1000, 2000, 3000, 5000, 7000};
    return 1 + static_cast<int>(std::ranges::count_if(limits, [&](int limit) { return manifestTime.count() < limit; }));
}

// Exceptions from any step, such as a manifest that can't be parsed or records that can't be
// written, end here as a failed update instead of leaving the thread.
void VersionCheck::VesionCheckThreadProc(const StopToken& stop) {
    try {
        while (RunOnce(stop)) {
        }
    } catch (const std::exception& error) {
        Debug::LogWarningFormat("Exception:{0}", error.what());
        update_.Fail(error.what());
    }
}

// True asks for another round, which happens when tail packs have failed in the background and
// restarts are left.
bool VersionCheck::RunOnce(const StopToken& stop) {
    const auto start = std::chrono::steady_clock::now();
    Debug::Log("VesionCheckThreadProc started！");
    ResQueueList.clear();
    update_.TotalDownLoadSize = update_.BytesReceived = 0;
    update_.DownLoadFailDataNum = 0;
    Debug::LogFormat("1.ResVersionCompare：{0}", update_.ResVersionCompare.load());
    Debug::LogFormat("IsTailUpdate：{0}", update_.IsTailUpdate.load());
    // Tail packs are looked for in any case, the other kinds when the server has newer resources.
    update_.NeedUpdate = kind_ == Kind::SplitPacks || update_.ResVersionCompare;
    if (!update_.NeedUpdate) {
        update_.JumpSaveRecord = true;
        update_.Complete();
        return false;
    }

    UpdateRecords& records = update_.Records;
    // For single files the second manifest isn't fetched once the first has failed. Both append to
    // the same queue.
    const Filled isFilled = kind_ == Kind::SplitPacks   ? QueueTailPacks()
                            : kind_ == Kind::PatchPacks ? QueuePatchPacks(stop)
                                                        : QueueFiles(records.Data, update_.RecordDataLoaded, stop) &&
                                                              QueueFiles(records.Res, update_.RecordLoaded, stop);
    Debug::LogFormat("RecordDataLoaded：{0},RecordLoaded：{1}", update_.RecordDataLoaded.load(),
                     update_.RecordLoaded.load());
    // Nothing is reported here: FetchRecord has already recorded the failure, or the thread was
    // told to stop.
    if (!isFilled) return false;
    // For single files, both manifests must be whole before the version may be saved. Otherwise an
    // empty answer from the server would look like an update with nothing to fetch.
    if (ResQueueList.empty()) {
        // The last run was cut off right before its end, or the new version has the same files.
        if (kind_ == Kind::Files && records.Data.IsWhole() && records.Res.IsWhole() &&
            (InstalledFiles::IsUpdating() || ServerConfig::LocalResVersion != ServerConfig::ServerResVersion.Get()))
            update_.NeedSaveVersion = true;
        Debug::LogFormat("PatchUpdateComplete2：{0},TailPackUpdateComplete2：{1}", kind_ != Kind::SplitPacks,
                         kind_ == Kind::SplitPacks);
        update_.Complete();
        return false;
    }

    // Includes the retries and the comparison of the records, not just the transfer.
    const auto manifestTime = std::chrono::steady_clock::now() - start;
    switch (Download(std::chrono::duration_cast<std::chrono::milliseconds>(manifestTime), stop)) {
    case Outcome::Done:
        // Set before Complete, whose flag tells the main thread that the outcome can be read.
        update_.NeedSaveVersion = true;
        Debug::LogFormat("PatchUpdateComplete：{0},TailPackUpdateComplete：{1}", kind_ != Kind::SplitPacks,
                         kind_ == Kind::SplitPacks);
        update_.Complete();
        break;
    case Outcome::Failed: {
        Debug::LogFormat("DownLoadFailDataNum：{0}", update_.DownLoadFailDataNum.load());
        // The count rises before the other test. With a maximum of 3, the first two failures in
        // the background start another round and the third ends the run.
        const bool isRepeated =
            ++update_.TailAutoRestartNum < update_.TailAutoRestartMaxNum && update_.IsInBackground();
        update_.Fail(update_.FailedDes());
        return isRepeated;
    }
    case Outcome::NetworkOverTime:
        update_.FailNetwork();
        break;
    // A stop is neither success nor failure, so no outcome is set.
    case Outcome::Stopped:
        break;
    }
    return false;
}

Outcome VersionCheck::Download(std::chrono::milliseconds manifestTime, const StopToken& stop) {
    // BytesReceived still holds the manifest's bytes, which would otherwise count towards the
    // files.
    update_.DownLoadedSize = update_.BytesReceived = 0;
    update_.TotalDownloadCount = static_cast<int>(ResQueueList.size());
    Debug::LogFormat("need download res total count：{0}", ResQueueList.size());
    if (kind_ == Kind::PatchPacks && !ServerOption::IsUseBackGroundThreadNum()) update_.MaxThreadsNum = 1;
    if (kind_ == Kind::Files && !update_.IsCheckPatchFile) update_.MaxThreadsNum = WorkersFor(manifestTime);
    if (kind_ == Kind::Files) {
        // The record first: by itself it tells which tables have yet to come.
        if (!update_.Records.Data.SaveDownLoaded()) throw base::InvalidOperation("the records can't be written");
        InstalledFiles::BeginUpdate(ServerConfig::ServerResVersion.Get(), InstalledFiles::Way::FileByFile);
    }
    constexpr int UsualWorkers = 2; // where a setting leaves none, and nothing would ever arrive
    const int workers = update_.MaxThreadsNum < 1 ? UsualWorkers : update_.MaxThreadsNum.load();
    // The queue is moved away, which is why its size is taken above and RunOnce clears it before
    // filling it again.
    return DownloadPool(update_, kind_, std::move(ResQueueList), stamp_).Run(workers, stop);
}

// Needs no manifest from the server, as the list of missing packs is at hand already. An empty
// queue makes RunOnce complete at once.
VersionCheck::Filled VersionCheck::QueueTailPacks() {
    const std::string folderUrl = resUrl_ + AssetsPath::TAIL_RESOURCE + AssetsPath::SPLIT_RESOURCE;
    for (const TailPacks::SplitPack& pack : update_.Tail.Missing()) {
        // The callback runs after this loop has ended, so it holds the name by value and refers to
        // the list that belongs to the update.
        ResQueueList.push_back({folderUrl + EscapePath(pack.name),
                                SafePrivatePath(AssetsPath::ASSET_BUNDLES, pack.name), pack.info,
                                [&tail = update_.Tail, name = pack.name] {
                                    tail.SetDownLoaded(name);
                                    return true;
                                }});
        update_.TotalDownLoadSize += pack.info.Size();
    }
    if (!ResQueueList.empty()) update_.TailDownLoadComplete = false; // there are new ones since the last run
    // There is no manifest to wait for, so both count as loaded.
    update_.RecordDataLoaded = update_.RecordLoaded = true;
    return true;
}

// Queues the packs that lead from the local version to the server's, in the order of the chain.
// The manifests of each are fetched now, because SaveRecord needs them when the pack arrives.
VersionCheck::Filled VersionCheck::QueuePatchPacks(const StopToken& stop) {
    const auto packs = PatchChain::GetNeedDownLoadVersionList(ServerConfig::LocalResVersion.Get(),
                                                              ServerConfig::ServerResVersion.Get(), highVersionList_,
                                                              serverStartVersion_);
    if (!packs || packs->empty()) {
        update_.NeedUpdate = false;
        return true;
    }
    UpdateRecords& records = update_.Records;
    std::string last;
    for (const PatchRecordInfo& pack : *packs) {
        const std::string key = pack.Key(), folder = EscapePath(key) + AssetsPath::PATCH_RESOURCE;
        // Compares with the line just before and remembers this one in the same step: keys A, A, B
        // queue A and B.
        if (std::exchange(last, key) == key) continue; // lines of the same versions name the same file
        update_.RecordDataLoaded = update_.RecordLoaded = false;
        int retries = 0; // for both
        if (!(update_.RecordDataLoaded = FetchRecord(records.Data, resUrl_ + folder, retries, stop)) ||
            !(update_.RecordLoaded = FetchRecord(records.Res, resUrl_ + folder, retries, stop)))
            return false;
        if (records.Data.ReadDownloaded().empty() || records.Res.ReadDownloaded().empty()) continue;
        // The texts are kept in memory because the next pack's manifests are downloaded to the
        // same two paths.
        records.ServerRecordList[key] = {records.Data.DownloadedText(), records.Res.DownloadedText()};
        const std::string name = key + "PatchPack";
        ResQueueList.push_back({packUrl_ + folder + EscapePath(name),
                                SafePrivatePath("", name),
                                {pack.M, pack.S},
                                [&records, key, version = pack.tV] {
                                    // The order matters: each step runs if the one before has
                                    // succeeded, so the version isn't advanced when the manifests
                                    // couldn't be written, nor the update ended when the version
                                    // couldn't.
                                    return records.SaveRecord(key) && UpdateRecords::SaveResVersion(version) &&
                                           InstalledFiles::EndUpdate();
                                },
                                pack.tV});
        update_.TotalDownloadCount = static_cast<int>(ResQueueList.size());
    }
    return true;
}

// Fetches one manifest, compares it with the local one and appends what is needed. Called for the
// data and then the resources, each with retries of its own.
VersionCheck::Filled VersionCheck::QueueFiles(ManifestRecord& record, std::atomic<bool>& isLoaded,
                                              const StopToken& stop) {
    const std::string folderUrl = packUrl_ + AssetsPath::RECORD;
    Debug::LogFormat(&record == &update_.Records.Data ? "2.GetNeedDataDownLoadList：{0}"
                                                      : "3.GetNeedResDownLoadList：{0}",
                     folderUrl + record.FileName);
    update_.BytesReceived = 0;
    int retries = 0;
    if (!FetchRecord(record, folderUrl, retries, stop)) return false;
    for (const auto& [key, info] : record.GetNeedDownLoadList()) {
        // A version must not be there before its files are.
        if (record.Folder + key == AssetsPath::RES_VERSION) continue;
        ResQueueList.push_back(
            {packUrl_ + record.Folder + EscapePath(key), SafePrivatePath(record.Folder, key), info, [&record, key] {
                 // Changes the record in memory; it reaches the disk with SaveDownLoaded.
                 record.SetDownLoaded(key);
                 return true;
             }});
        update_.TotalDownLoadSize += info.Size();
    }
    // Set once all entries are queued, so the flag covers the comparison too.
    isLoaded = true;
    return true;
}

// True means that the manifest has arrived, stands at its download path and can be parsed. On
// false, either Fail has been called or the thread was stopped.
bool VersionCheck::FetchRecord(const ManifestRecord& record, const std::string& folderUrl, int& retries,
                               const StopToken& stop) {
    // Parses the whole manifest as a test and drops the result. A page of HTML sent in its place
    // thus counts as a failed attempt and is tried again.
    const auto isReadable = [&] {
        try {
            record.ReadDownloaded();
            return true;
        } catch (const std::exception& error) {
            Debug::LogWarningFormat("Exception:{0}", error.what());
            return false;
        }
    };
    // The count belongs to the caller and goes on from there. With MaxRetryCount at 3, a count
    // from 0 allows seven attempts; if the first manifest of a patch used up two, the second has
    // five left.
    for (;; ++retries) {
        // Waiting for the network uses up no retry.
        const UpdateState::Wait wait = update_.WaitForNetwork(stop);
        if (wait == UpdateState::Wait::OverTime) update_.FailNetwork();
        if (wait != UpdateState::Wait::Reachable) return false;

        HttpDownload download(update_, {.url = stamp_(folderUrl + record.FileName),
                                        .localPath = record.DownloadRecordPath(),
                                        .timeout = update_.WebTimeOut,
                                        .totalTimeout = update_.DownResTimeOut,
                                        .networkLostTimeout = update_.NetworkLostTimeOut,
                                        .maxBytes = MaxManifestBytes,
                                        .progress = [this](std::int64_t received, std::int64_t total) {
                                            update_.BytesReceived = received;
                                            update_.TotalBytesToReceive = total;
                                        }});
        if (download.HTTPDownloadFile2(stop) && download.MoveIntoPlace() && isReadable()) return true;
        // Checked before the retries, so that a stopped download isn't reported as a failure.
        if (stop.IsStopped()) return false;
        if (retries >= 2 * update_.MaxRetryCount) break;
        // The result can be ignored, since WaitForNetwork notices a stop at the start of the next
        // attempt.
        stop.Sleep(update_.RetryTime);
    }
    update_.Fail(RecordFailure);
    return false;
}
