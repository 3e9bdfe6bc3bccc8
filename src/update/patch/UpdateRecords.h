#pragma once

#include "base/OrderedMap.h"
#include "resources/storage/RecordInfo.h"

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

/// The files of one kind by their keys, in the order of the manifest's text.
using Manifest = base::OrderedMap<std::string, RecordInfo>;

/// One of the two manifests, in an update that goes file by file: what the client holds, what the server has, and how
/// the first becomes the second. Usable from any thread.
class ManifestRecord {
public:
    using Entries = std::vector<std::pair<std::string, RecordInfo>>;

    /// The keys are paths below `folder`; `kind` is for the log.
    ManifestRecord(const char* fileName, const char* folder, const char* kind)
        : FileName(fileName), Folder(folder), Kind(kind) {}

    const char* const FileName;
    const char* const Folder;
    const char* const Kind;

    std::string PerRecordPath() const;
    /// Where the server's manifest is fetched to.
    std::string DownloadRecordPath() const { return PerRecordPath() + ".download"; }
    /// FormatError for a file that is no manifest, an empty one too.
    Manifest ReadDownloaded() const;
    std::string DownloadedText() const;

    /// The server's entries that the client lacks or has in another version. All tables are among them when one of the
    /// pools is, into which they point.
    Entries GetNeedDownLoadList();
    /// The server has told of its files: an empty manifest is on its way when there are local ones.
    bool IsWhole();
    /// An entry of that list has arrived.
    void SetDownLoaded(const std::string& key);
    /// Keeps what has arrived for the next run. Nothing happens unless the two have been compared. False when that
    /// can't be written.
    bool SaveDownLoaded();
    /// All have arrived, so the server's manifest becomes the local one. False when that can't be written.
    bool ReplaceRecordFile();
    void Clear();

private:
    Manifest ReadLocal() const;
    /// Whether the private storage has the file, and it is the one that this means.
    enum class Stored { Missing, Other, Same };
    Stored Find(const std::string& key, const RecordInfo& info) const;

    std::mutex PerDataLockData;
    std::optional<Manifest> PerRecord;
    Manifest DownloadRecord;
};

/// The manifests that a patch pack leaves behind, as the server has sent them: read, those of a long chain would take
/// many times the room.
struct ManifestInfo {
    std::string DataManifest, ResManifest;
};

/// What the private storage says of the resources: the two manifests and the two versions. Each file is written aside
/// and renamed, and the versions come last. What can't be written is logged, and the answer is false.
class UpdateRecords {
public:
    ManifestRecord Data, Res;
    /// By the key of the patch. The check of the versions fills it before the workers start.
    std::map<std::string, ManifestInfo> ServerRecordList;

    UpdateRecords();
    void ClearAllData();

    /// The manifests of a patch become the local ones.
    bool SaveRecord(const std::string& version) const;
    // Nothing happens for an empty version.
    static bool SaveResVersion(const std::string& version);
    static bool SaveAppVersion(const std::string& version);
};
