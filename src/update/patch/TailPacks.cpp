/*
 * Compares the server's lists of split packs with what the private storage holds, and names the
 * packs that are still to be fetched. The Read methods fill the lists; ReadSplitRecord also stores
 * its lines, and the disk checks behind LoadTailPackList and AreThere start from that stored
 * record. Missing judges each pack, and SetDownLoaded then notes an arrival in memory, on disk and
 * in the queue from which SetInited takes it. One mutex guards the lists and isn't recursive, so a
 * method that holds it mustn't call another that locks.
 */
#include "update/patch/TailPacks.h"

#include "base/Files.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "common/files/JsonIO.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "update/patch/UpdateFiles.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

using Com::Res::ResourceInfo;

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

// The members get the folder's prefix here, so that they compare directly with entry names and
// with the lines of the stored list: "p=1001_1002" becomes AssetBundles/1001 and
// AssetBundles/1002.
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
    return Utility::FileIO::ReadFileByLine(AssetsPath::PrivatePath(AssetsPath::SPLIT_TAIL_PACK_RECORD), true);
}

/// Nothing when the private storage lacks the archive.
std::optional<std::vector<ResourceInfo>> ReadEntries(const std::string& name) {
    // A name that leads out of the folder, an absent archive and one whose head can't be read all
    // give the same empty result, so callers treat a damaged pack like a missing one.
    const auto path = base::SafeJoin(AssetsPath::PrivatePath(AssetsPath::ASSET_BUNDLES), name);
    std::error_code ignored;
    if (!path || !std::filesystem::exists(*path, ignored)) return {};
    try {
        auto entries = Com::Res::PackResourceManager::ReadHead(path->string()).entries;
        // The path is set to the archive itself, because UpdateFiles::FindDifference reads the
        // entry's bytes from there at its offset.
        for (ResourceInfo& entry : entries) entry.m_ResourcePath = path->string();
        return entries;
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogWarning("The pack ", name, " is damaged: ", error.what());
        return {};
    }
}
bool IsThere(const std::string& name) { return ReadEntries(name).has_value(); }

/// Whether the private storage has what the server has under that name.
bool IsSame(const TailPacks::SplitPack& pack) try {
    // Without a digest in the info, the content isn't compared and at most the size can differ.
    // That is why Missing asks for a digest before it takes an archive as already downloaded.
    const auto path = base::SafeJoin(AssetsPath::PrivatePath(AssetsPath::ASSET_BUNDLES), pack.name);
    return path && std::filesystem::exists(*path) && UpdateFiles::FindDifference(path->string(), pack.info).empty();
} catch (const std::exception&) { // it can't be read
    return false;
}

/// The members of all archives that the server has named, and whether the private storage has them.
std::unordered_map<std::string, bool> FindMembers() {
    std::unordered_map<std::string, bool> members;
    for (const std::string& line : ReadLocalRecord()) {
        const auto pack = ReadSplitLine(line);
        if (!pack) continue;
        const bool isPackThere = IsThere(pack->name);
        // A member may be listed by several packs, and one that is there suffices. The subscript
        // also enters members of absent packs, as false, so that the callers learn of them.
        for (const std::string& member : pack->members) members[member] |= isPackThere;
    }
    // A loose file of its own makes a member present even without its archive.
    for (auto& [member, isThere] : members)
        isThere = isThere || Utility::FileIO::FileExists(AssetsPath::PrivatePath(member));
    return members;
}

/// The members that the client would read from an archive, though its records mean others: the package is newer.
std::unordered_set<std::string> FindOldMembers() {
    std::unordered_map<std::string, ResourceInfo> entries; // of those with the same name the last one counts
    for (const std::string& line : ReadLocalRecord())
        if (const auto pack = ReadSplitLine(line))
            for (ResourceInfo& entry : ReadEntries(pack->name).value_or(std::vector<ResourceInfo>()))
                entries.insert_or_assign(std::string(entry.m_ResourceName), std::move(entry));
    std::unordered_set<std::string> old;
    const std::string record = AssetsPath::PrivatePath(AssetsPath::RECORD) + AssetsPath::RES_MANIFEST;
    // The record's keys lack the folder's prefix, which is added for the lookup. An unreadable
    // record counts as empty, and then no member is old. A member with a loose file is passed
    // over, as its archive entry isn't the one in use.
    for (const auto& [key, info] : Utility::JsonIO::ReadJson<RecordList>(record).value_or(RecordList())) {
        const std::string name = AssetsPath::ASSET_BUNDLES + key;
        const auto entry = entries.find(name);
        if (entry != entries.end() && !Utility::FileIO::FileExists(AssetsPath::PrivatePath(name)) &&
            !UpdateFiles::FindDifference(entry->second, info).empty())
            old.insert(name);
    }
    return old;
}

} // namespace

void TailPacks::ReadDownLoadInfo(std::string_view text) {
    const std::lock_guard lock(mutex_);
    TailDownLoadInfoList.clear();
    for (const std::string& line : LinesOf(text)) {
        const auto sides = base::Split(line, "=");
        const auto file = base::Split(sides.size() < 2 ? "" : sides[1], "+");
        // The digest stands before the size here, the other way round than in the patch record. A
        // line without "=" or with fewer than two parts after it is dropped.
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
    // An old line goes when the server names the pack anew or when its archive is no longer
    // usable. With "a=1" and "b=2" stored, a's archive present and "b=3" from the server, "a=1"
    // and "b=3" are written.
    std::erase_if(kept, [this](const std::string& line) {
        const auto split = ReadSplitLine(line);
        return !split || ServerTailSplitRecord.Contains(split->name) || !IsThere(split->name);
    });
    // The server's lines go last because FindOldMembers lets the later entry of the same name win.
    kept.insert(kept.end(), lines.begin(), lines.end());
    if (!UpdateFiles::WritePrivate(AssetsPath::SPLIT_TAIL_PACK_RECORD, base::Join(kept, "\n")))
        throw base::InvalidOperation("the private storage can't be written");
}

void TailPacks::LoadTailPackList() {
    const auto lines = Utility::FileIO::ReadFileByLine(AssetsPath::PrivatePath(AssetsPath::TAIL_PACK_LIST), true);
    const std::lock_guard lock(mutex_);
    TailPackList.clear();
    for (const std::string& line : lines) TailPackList.TryAdd(line, true);
    // The stored list may claim more than the disk holds, so members that are found neither in an
    // archive nor as a file are taken out. FindMembers doesn't lock, so it may run under the
    // mutex.
    for (const auto& [member, isThere] : FindMembers())
        if (!isThere) TailPackList.Remove(member);
}

bool TailPacks::AreThere() {
    const auto members = FindMembers();
    const auto noted = Utility::FileIO::ReadFileByLine(AssetsPath::PrivatePath(AssetsPath::TAIL_PACK_LIST), true);
    // An empty record would satisfy all_of, hence the separate test. A noted member that no stored
    // line mentions also makes the answer false.
    return !members.empty() && std::ranges::all_of(members, [](const auto& member) { return member.second; }) &&
           std::ranges::all_of(noted, [&](const std::string& member) { return members.contains(member); });
}

void TailPacks::SaveTailPackList() {
    const std::lock_guard lock(mutex_);
    std::vector<std::string> lines;
    for (const auto& entry : TailPackList) lines.push_back(entry.first);
    if (!lines.empty()) UpdateFiles::WritePrivate(AssetsPath::TAIL_PACK_LIST, base::Join(lines, "\n"));
}

// The queue of packs to be indexed is left alone, since those archives have arrived and still wait
// for the main thread.
void TailPacks::ClearTailUpdateData() {
    const std::lock_guard lock(mutex_);
    ServerTailPackList.clear();
    TailDownLoadInfoList.clear();
    ServerTailSplitRecord.clear();
    TailPackList.clear();
}

std::vector<TailPacks::SplitPack> TailPacks::Missing() {
    // Reading the heads of all recorded archives is costly, so the old members are looked up at
    // most once per call, and not before a listed pack differs from the server's.
    std::optional<std::unordered_set<std::string>> old;
    const auto isOld = [&](const SplitPack& pack, const std::vector<std::string>& members) {
        if (IsSame(pack)) return false; // the server has nothing newer
        if (!old) old = FindOldMembers();
        return std::ranges::any_of(members, [&](const std::string& member) { return old->contains(member); });
    };
    std::unique_lock lock(mutex_);
    // The loop works on copies. Besides sparing the main thread, the unlock is needed because
    // SetDownLoaded locks the same mutex and would otherwise wait for itself.
    const auto packs = ServerTailSplitRecord;
    const Names present = TailPackList;
    const RecordList infos = TailDownLoadInfoList;
    lock.unlock(); // the main thread mustn't wait for the disk
    std::vector<SplitPack> missing;
    for (const auto& [name, members] : packs) {
        const auto info = infos.find(name);
        SplitPack pack{name, info == infos.end() ? RecordInfo() : info->second};
        // A pack without members counts as listed and can't be old, so it isn't requested.
        const bool isListed =
            std::ranges::all_of(members, [&](const std::string& member) { return present.Contains(member); });
        if (!isListed && !pack.info.M.empty() && IsThere(name) && IsSame(pack))
            SetDownLoaded(name); // only the list was lost
        else if (!isListed || isOld(pack, members))
            missing.push_back(std::move(pack));
    }
    return missing;
}

void TailPacks::SetDownLoaded(const std::string& name) {
    {
        // The inner scope releases the mutex before SaveTailPackList takes it again. A name that
        // the server's record lacks adds no members but is still queued for indexing, once however
        // often it arrives.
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
