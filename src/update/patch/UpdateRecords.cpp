/*
 * Compares the server's manifest with the local one and keeps the local one in step with the files
 * as they arrive. GetNeedDownLoadList reads both from disk and leaves them in PerRecord and
 * DownloadRecord, and the methods after it work on that pair under the mutex. SetDownLoaded
 * carries entries from the second to the first, SaveDownLoaded writes the first out, and
 * ReplaceRecordFile ends the run by copying the server's file over the local one. UpdateRecords
 * joins two such manifests with the version files.
 */
#include "update/patch/UpdateRecords.h"

#include "base/Files.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "common/files/JsonIO.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ResPackPath.h"
#include "resources/storage/ServerConfig.h"
#include "update/InstalledFiles.h"
#include "update/patch/UpdateFiles.h"

#include <algorithm>

using ClientLogic::Debug;
using Utility::FileIO;
using Utility::JsonIO;

namespace {

/// More than any honest manifest names. On its way into the queue, each takes near a kilobyte.
constexpr int MostFiles = 150'000;

/// The values of all tables.
constexpr const char* Pools[] = {"ConfigRes/StringData.dat", "ConfigRes/IntData.dat"};

// Turns an exception of the write into a logged false, so that callers can chain their steps by
// plain results.
template<class F>
bool TryWrite(const F& write) try {
    write();
    return true;
} catch (const std::exception& error) {
    Debug::LogErrorFormat("Exception: {0}", error.what());
    return false;
}

// The source is read in full before the target is touched, so a missing source leaves the target
// as it was.
void CopyOver(const std::string& source, const std::string& target) {
    const auto content = base::ReadFile(source);
    if (!content || !base::WriteFile(target, *content)) throw base::InvalidOperation(target + " can't be replaced");
}

// The version in memory changes after the file has been written; when the write throws, both
// callers keep the old value and get false.
bool SaveVersion(const char* fileName, const std::string& version, ServerConfig::Text& local) {
    return version.empty() || TryWrite([&] {
               FileIO::WriteFileWithoutBom(version, AssetsPath::PrivatePath(fileName));
               local = version;
           });
}

} // namespace

std::string ManifestRecord::PerRecordPath() const { return AssetsPath::PrivatePath(AssetsPath::RECORD) + FileName; }

// A missing file gives an empty text, which ReadDownloaded then rejects because it has no opening
// brace.
std::string ManifestRecord::DownloadedText() const { return FileIO::ReadFile(DownloadRecordPath()).value_or(""); }

Manifest ManifestRecord::ReadDownloaded() const {
    const std::string text = DownloadedText();
    if (!base::Trim(text).starts_with('{')) throw base::FormatError(std::string(FileName) + " is no manifest");
    // Braces are counted in the raw text, before parsing spends memory on the entries. The
    // outermost brace counts too, and exactly 150,000 still pass.
    if (std::ranges::count(text, '{') > MostFiles)
        throw base::FormatError(std::string(FileName) + " names too many files");
    return JsonIO::ToObject<Manifest>(text).value_or(Manifest());
}

// A local manifest that can't be parsed is overwritten with the copy kept beside it and read
// again. A FormatError from that second reading goes to the caller.
Manifest ManifestRecord::ReadLocal() const {
    try {
        return JsonIO::ReadJson<Manifest>(PerRecordPath()).value_or(Manifest());
    } catch (const base::FormatError& error) {
        Debug::LogWarning(error.what());
    }
    CopyOver(PerRecordPath() + ResPackPath::strCopied, PerRecordPath());
    return JsonIO::ReadJson<Manifest>(PerRecordPath()).value_or(Manifest());
}

ManifestRecord::Stored ManifestRecord::Find(const std::string& key, const RecordInfo& info) const try {
    const auto path = base::SafeJoin(AssetsPath::PrivatePath(Folder), key);
    if (!path || !std::filesystem::is_regular_file(*path)) return Stored::Missing;
    return UpdateFiles::FindDifference(path->string(), info).empty() ? Stored::Same : Stored::Other;
} catch (const std::exception&) { // it can't be read
    return Stored::Other;
}

ManifestRecord::Entries ManifestRecord::GetNeedDownLoadList() {
    Manifest local = ReadLocal(), server = ReadDownloaded();
    const bool wasCutOff = InstalledFiles::IsUpdating();
    // The local entry is normally believed without a look at the disk. After a run that was cut
    // off, a stored file that differs overrules it, but a file that is missing from the private
    // storage does not.
    const auto isSame = [&](const std::string& key, const RecordInfo& info) {
        const RecordInfo* present = local.Find(key);
        return present && present->IsSame(info) && !(wasCutOff && Find(key, info) == Stored::Other);
    };
    const auto isPoolNew = [&](const char* pool) {
        const RecordInfo* info = server.Find(pool);
        return info && !isSame(pool, *info);
    };
    const bool areTablesNew = std::ranges::any_of(Pools, isPoolNew) || InstalledFiles::HasHalfPack();
    Entries needed;
    for (const auto& [key, info] : server) {
        if (key.empty()) continue;
        const bool isTable = key.starts_with(AssetsPath::CONFIG_RES);
        // When a pool is new, tables are queued even if their entries are equal, since the values
        // they point to may have moved.
        if (isSame(key, info) && !(isTable && areTablesNew)) continue;
        // It has come in a run that was cut off, or before the records were copied anew. Two tables that look the same
        // may differ, though.
        if (!isTable && !info.M.empty() && Find(key, info) == Stored::Same) {
            local.Set(key, info);
            continue;
        }
        // An equal entry has to be marked as well. Say a pool and a table are queued and the run
        // ends after the pool: next time the pool is the same, and without the mark the table
        // would pass as current. An entry that differs already needs no mark.
        const RecordInfo* present = local.Find(key);
        if (!present || present->IsSame(info)) local.Set(key, {RecordInfo::MissingDigest, info.S});
        needed.emplace_back(key, info);
    }
    Debug::LogFormat("need download {0} count: {1}", Kind, needed.size());
    // The lock covers the handover alone; the slow reading and comparing above work on local
    // copies.
    const std::lock_guard lock(PerDataLockData);
    PerRecord = std::move(local);
    DownloadRecord = std::move(server);
    return needed;
}

// False before a comparison and after Clear. With 5 local entries and none from the server it is
// false, with none on both sides true.
bool ManifestRecord::IsWhole() {
    const std::lock_guard lock(PerDataLockData);
    return PerRecord && (PerRecord->empty() || !DownloadRecord.empty());
}

// Replaces the mark or the old entry in memory; SaveDownLoaded has to follow for the next run to
// know. Unknown keys are ignored.
void ManifestRecord::SetDownLoaded(const std::string& key) {
    const std::lock_guard lock(PerDataLockData);
    if (const RecordInfo* info = DownloadRecord.Find(key); info && PerRecord) PerRecord->Set(key, *info);
}

bool ManifestRecord::SaveDownLoaded() {
    const std::lock_guard lock(PerDataLockData);
    if (!PerRecord) return true;
    if (!TryWrite([this] { JsonIO::SaveJson(*PerRecord, PerRecordPath(), false); })) return false;
    Debug::LogFormat("save {0} record:{1}", Kind, PerRecordPath());
    return true;
}

// Without a downloaded manifest nothing is copied, and the call still succeeds. When the copy
// fails, the records in memory are kept.
bool ManifestRecord::ReplaceRecordFile() {
    if (FileIO::FileExists(DownloadRecordPath()) &&
        !TryWrite([this] { CopyOver(DownloadRecordPath(), PerRecordPath()); }))
        return false;
    // The bundles' line begins with a blank.
    Debug::LogFormat(*Folder ? " {0} replace {1}" : "{0} replace {1}", DownloadRecordPath(), PerRecordPath());
    // Clear takes the mutex itself, and it isn't recursive, so this method must not hold it here.
    Clear();
    return true;
}

void ManifestRecord::Clear() {
    const std::lock_guard lock(PerDataLockData);
    PerRecord.reset();
    DownloadRecord.clear();
}

UpdateRecords::UpdateRecords()
    : Data(AssetsPath::DATA_MANIFEST, "", "data"), Res(AssetsPath::RES_MANIFEST, AssetsPath::ASSET_BUNDLES, "res") {}

void UpdateRecords::ClearAllData() {
    Data.Clear();
    Res.Clear();
}

bool UpdateRecords::SaveRecord(const std::string& version) const {
    const auto found = ServerRecordList.find(version);
    if (found == ServerRecordList.end()) {
        Debug::LogWarningFormat("Save Failed,Thise version:{0} lose record", version);
        return false;
    }
    // False if either write fails, which keeps the caller from recording the patch's version.
    return TryWrite([&] {
        FileIO::WriteFileWithoutBom(found->second.DataManifest, Data.PerRecordPath());
        FileIO::WriteFileWithoutBom(found->second.ResManifest, Res.PerRecordPath());
    });
}

bool UpdateRecords::SaveResVersion(const std::string& version) {
    return SaveVersion(AssetsPath::RES_VERSION, version, ServerConfig::LocalResVersion);
}

bool UpdateRecords::SaveAppVersion(const std::string& version) {
    return SaveVersion(AssetsPath::APP_VERSION, version, ServerConfig::LocalAppVersion);
}
