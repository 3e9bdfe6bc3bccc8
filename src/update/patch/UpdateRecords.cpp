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
using UpdateFiles::PrivatePath;
using Utility::FileIO;
using Utility::JsonIO;

namespace {

/// More than any honest manifest names. On its way into the queue, each takes near a kilobyte.
constexpr int MostFiles = 150'000;

template<class F>
bool TryWrite(const F& write) try {
    write();
    return true;
} catch (const std::exception& error) {
    Debug::LogErrorFormat("Exception: {0}", error.what());
    return false;
}

void CopyOver(const std::string& source, const std::string& target) {
    const auto content = base::ReadFile(source);
    if (!content || !base::WriteFile(target, *content)) throw base::InvalidOperation(target + " can't be replaced");
}

bool SaveVersion(const char* fileName, const std::string& version, ServerConfig::Text& local) {
    return version.empty() || TryWrite([&] {
               FileIO::WriteFileWithoutBom(version, PrivatePath(fileName));
               local = version;
           });
}

} // namespace

std::string ManifestRecord::PerRecordPath() const { return PrivatePath(AssetsPath::RECORD) + FileName; }

std::string ManifestRecord::DownloadedText() const { return FileIO::ReadFile(DownloadRecordPath()).value_or(""); }

Manifest ManifestRecord::ReadDownloaded() const {
    const std::string text = DownloadedText();
    if (!base::Trim(text).starts_with('{')) throw base::FormatError(std::string(FileName) + " is no manifest");
    if (std::ranges::count(text, '{') > MostFiles)
        throw base::FormatError(std::string(FileName) + " names too many files");
    return JsonIO::ToObject<Manifest>(text).value_or(Manifest());
}

Manifest ManifestRecord::ReadLocal() const {
    try {
        return JsonIO::ReadJson<Manifest>(PerRecordPath()).value_or(Manifest());
    } catch (const base::FormatError& error) {
        Debug::LogWarning(error.what());
    }
    CopyOver(PerRecordPath() + ResPackPath::strCopied, PerRecordPath());
    return JsonIO::ReadJson<Manifest>(PerRecordPath()).value_or(Manifest());
}

/// An update that was cut off may have brought another version of the file than the record knows.
bool ManifestRecord::IsStale(const std::string& key, const RecordInfo& info) const {
    const auto path = base::SafeJoin(PrivatePath(Folder), key);
    if (!path || !std::filesystem::is_regular_file(*path)) return false;
    const auto digest = UpdateFiles::GetFileMD5(path->string());
    return digest && digest != base::ToLower(info.M);
}

ManifestRecord::Entries ManifestRecord::GetNeedDownLoadList() {
    Manifest local = ReadLocal(), server = ReadDownloaded();
    const bool wasCutOff = InstalledFiles::IsUpdating();
    Entries needed;
    for (const auto& [key, info] : server) {
        const RecordInfo* present = local.Find(key);
        if (key.empty() || (present && present->M == info.M && !(wasCutOff && IsStale(key, info)))) continue;
        if (!present) local.Add(key, {InstalledFiles::MissingDigest, info.S});
        needed.emplace_back(key, info);
    }
    Debug::LogFormat("need download {0} count: {1}", Kind, needed.size());
    const std::lock_guard lock(PerDataLockData);
    PerRecord = std::move(local);
    DownloadRecord = std::move(server);
    return needed;
}

void ManifestRecord::SetDownLoaded(const std::string& key) {
    const std::lock_guard lock(PerDataLockData);
    if (const RecordInfo* info = DownloadRecord.Find(key); info && PerRecord) PerRecord->Set(key, *info);
}

void ManifestRecord::SaveDownLoaded() {
    const std::lock_guard lock(PerDataLockData);
    if (PerRecord && TryWrite([this] { JsonIO::SaveJson(*PerRecord, PerRecordPath(), false); }))
        Debug::LogFormat("save {0} record:{1}", Kind, PerRecordPath());
}

bool ManifestRecord::ReplaceRecordFile() {
    if (FileIO::FileExists(DownloadRecordPath()) &&
        !TryWrite([this] { CopyOver(DownloadRecordPath(), PerRecordPath()); }))
        return false;
    Debug::LogFormat("{0} replace {1}", DownloadRecordPath(), PerRecordPath());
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
