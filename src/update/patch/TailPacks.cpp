#include "update/patch/TailPacks.h"

#include "base/Files.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "update/patch/UpdateFiles.h"

#include <algorithm>
#include <unordered_map>

using UpdateFiles::PrivatePath;

namespace {

/// Trimmed, and without the empty ones.
std::vector<std::string> LinesOf(std::string_view text) {
    std::vector<std::string> lines;
    for (const std::string_view line : base::SplitAny(text, "\n"))
        if (!base::Trim(line).empty()) lines.emplace_back(base::Trim(line));
    return lines;
}

struct SplitLine {
    std::string name;
    std::vector<std::string> members; // "AssetBundles/1001"
};

std::optional<SplitLine> ReadSplitLine(const std::string& line) {
    const auto sides = base::Split(line, "=");
    if (sides.size() < 2) return {};
    SplitLine split{sides[0], {}};
    for (const std::string& member : base::Split(sides[1], "_", false))
        split.members.push_back(AssetsPath::ASSET_BUNDLES + member);
    return split;
}

/// The lines of the last update.
std::vector<std::string> ReadLocalRecord() {
    return Utility::FileIO::ReadFileByLine(PrivatePath(AssetsPath::SPLIT_TAIL_PACK_RECORD), true);
}

/// Whether the private storage has the archive.
bool IsThere(const std::string& name) {
    const auto path = base::SafeJoin(PrivatePath(AssetsPath::ASSET_BUNDLES), name);
    if (!path || !std::filesystem::exists(*path)) return false;
    try {
        Com::Res::PackResourceManager::ReadHead(path->string());
        return true;
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogWarning("The pack ", name, " is damaged: ", error.what());
        return false;
    }
}

} // namespace

void TailPacks::ReadDownLoadInfo(std::string_view text) {
    const std::lock_guard lock(mutex_);
    TailDownLoadInfoList.clear();
    for (const std::string& line : LinesOf(text)) {
        const auto sides = base::Split(line, "=");
        const auto file = base::Split(sides.size() < 2 ? "" : sides[1], "+");
        if (file.size() >= 2) TailDownLoadInfoList.try_emplace(sides[0], RecordInfo{file[0], file[1]});
    }
}

void TailPacks::ReadServerTailPackList(std::string_view text) {
    const std::lock_guard lock(mutex_);
    ServerTailPackList = LinesOf(text);
}

void TailPacks::ReadSplitRecord(std::string_view text) {
    const std::lock_guard lock(mutex_);
    ServerTailSplitRecord.clear();
    const std::vector<std::string> lines = LinesOf(text);
    for (const std::string& line : lines)
        if (auto split = ReadSplitLine(line)) ServerTailSplitRecord.TryAdd(split->name, std::move(split->members));

    std::vector<std::string> kept = ReadLocalRecord();
    std::erase_if(kept, [this](const std::string& line) {
        const auto split = ReadSplitLine(line);
        return !split || ServerTailSplitRecord.Contains(split->name) || !IsThere(split->name);
    });
    kept.insert(kept.end(), lines.begin(), lines.end());
    if (!UpdateFiles::WritePrivate(AssetsPath::SPLIT_TAIL_PACK_RECORD, base::Join(kept, "\n")))
        throw base::InvalidOperation("the private storage can't be written");
}

void TailPacks::LoadTailPackList() {
    const auto lines = Utility::FileIO::ReadFileByLine(PrivatePath(AssetsPath::TAIL_PACK_LIST), true);
    const std::lock_guard lock(mutex_);
    TailPackList.clear();
    for (const std::string& line : lines) TailPackList.TryAdd(line, true);
    std::unordered_map<std::string, bool> isThere; // of the members of all archives
    for (const std::string& line : ReadLocalRecord()) {
        const auto pack = ReadSplitLine(line);
        if (!pack) continue;
        const bool isPackThere = IsThere(pack->name);
        for (const std::string& member : pack->members) isThere[member] |= isPackThere;
    }
    for (const auto& [member, isPackThere] : isThere)
        if (!isPackThere && !Utility::FileIO::FileExists(PrivatePath(member))) TailPackList.Remove(member);
}

void TailPacks::SaveTailPackList() {
    const std::lock_guard lock(mutex_);
    std::vector<std::string> lines;
    for (const auto& entry : TailPackList) lines.push_back(entry.first);
    if (!lines.empty()) UpdateFiles::WritePrivate(AssetsPath::TAIL_PACK_LIST, base::Join(lines, "\n"));
}

void TailPacks::ClearTailUpdateData() {
    const std::lock_guard lock(mutex_);
    ServerTailPackList.clear();
    TailDownLoadInfoList.clear();
    ServerTailSplitRecord.clear();
    TailPackList.clear();
}

std::vector<TailPacks::SplitPack> TailPacks::Missing() const {
    const std::lock_guard lock(mutex_);
    std::vector<SplitPack> missing;
    for (const auto& [name, members] : ServerTailSplitRecord) {
        if (std::ranges::all_of(members, [this](const std::string& member) { return TailPackList.Contains(member); }))
            continue;
        const auto info = TailDownLoadInfoList.find(name);
        missing.push_back({name, info == TailDownLoadInfoList.end() ? RecordInfo() : info->second});
    }
    return missing;
}

void TailPacks::SetDownLoaded(const std::string& name) {
    {
        const std::lock_guard lock(mutex_);
        if (const auto* members = ServerTailSplitRecord.Find(name))
            for (const std::string& member : *members) TailPackList.TryAdd(member, true);
        if (std::ranges::find(needInit_, name) == needInit_.end()) needInit_.push_back(name);
    }
    SaveTailPackList();
}

std::vector<std::string> TailPacks::TailPackNeedInitList() const {
    const std::lock_guard lock(mutex_);
    return needInit_;
}

void TailPacks::SetInited(const std::string& name) {
    const std::lock_guard lock(mutex_);
    std::erase(needInit_, name);
}
