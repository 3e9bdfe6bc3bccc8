#pragma once

#include "update/patch/DownloadPool.h"
#include "update/patch/PatchChain.h"

#include <chrono>

class ManifestRecord;
class ResUpdateManager;

/// One run of an update, on a thread of its own: finds out which files are needed, has the workers fetch them, and
/// publishes the outcome. It is made on the main thread, and keeps what it needs of that.
class VersionCheck {
public:
    explicit VersionCheck(ResUpdateManager& update);

    void VesionCheckThreadProc(const engine::StopToken& stop);

    /// The faster the manifests have come, the more workers the line will bear.
    static int WorkersFor(std::chrono::milliseconds manifestTime);

private:
    /// False when the run has ended meanwhile.
    using Filled = bool;

    /// Whether it is worth another round.
    bool RunOnce(const engine::StopToken& stop);
    Filled QueueTailPacks();
    Filled QueuePatchPacks(const engine::StopToken& stop);
    Filled QueueFiles(ManifestRecord& record, std::atomic<bool>& isLoaded, const engine::StopToken& stop);
    /// Leaves a manifest that can be read in the record's download file.
    bool FetchRecord(const ManifestRecord& record, const std::string& folderUrl, int& retries,
                     const engine::StopToken& stop);
    DownloadPool::Outcome Download(std::chrono::milliseconds manifestTime, const engine::StopToken& stop);

    ResUpdateManager& update_;
    DownloadPool::Kind kind_;
    std::string packUrl_, resUrl_; // the platform's folder at the first run's server, and at the present one
    PatchChain::Packs highVersionList_;
    std::string serverStartVersion_;
    UpdateFiles::CacheStamp stamp_;
    std::vector<DownLoadChildInfo> ResQueueList;
};
