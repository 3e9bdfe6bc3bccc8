/*
 * Reads and writes archives that hold many resources in one file, and serves single entries by
 * name. ReadPackInfo takes the head of an archive into one of two indexes, GetResourceInfo looks
 * names up there, and GetAssetBundleFromPack reads the bytes through streams that stay open. These
 * share one slot of state, which is used without a lock. StartPackResource and StartUnPack write
 * and unpack whole archives and don't touch that state.
 */
#include "resources/storage/PackResourceManager.h"

#include "base/Files.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "common/files/FileIO.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"

#include <algorithm>
#include <deque>
#include <filesystem>
#include <fstream>
#include <map>
#include <unordered_map>
#include <unordered_set>

namespace Com::Res {

namespace {

using Index = std::unordered_map<std::string, ResourceInfo>;

// Holds a copy of the entry, so a callback that changes the index can't pull it away from a
// waiting request.
struct Request {
    ResourceInfo entry;
    PackResourceManager::OnBytes callBack;
    base::Variant param1, param2;
};

struct Archives {
    Index assetsBundleList, streamPackList;
    std::unordered_map<std::string, std::filesystem::file_time_type> initList; // archives that were read, with the time
    // By the archive's name, as in initList; ReadEntry opens them at the first read.
    std::unordered_map<std::string, std::ifstream> streamList;
    std::unordered_set<std::string> damaged; // paths
    std::deque<Request> loadQueue;
    // True while GetAssetBundleFromPack works through the queue.
    bool inLoad = false;
};
base::StaticSlot<Archives, base::ResetStage::Resources> archives;

/// Reads the head of an archive and checks all of it against the size of the file.
class HeadReader {
public:
    // An archive starts with two numbers of four bytes: the width of the numbers that follow and
    // the count of entries. Each entry then has the length of its name, the name, its start and
    // its length. The size is taken first, as ReadBytes checks against it.
    explicit HeadReader(const std::string& path)
        : file_(path, std::ios::binary), size_(static_cast<std::int64_t>(std::filesystem::file_size(path))) {
        width_ = ReadInt(4);
        // ReadInt uses four bytes of each number, so a smaller width would make it read past its
        // buffer.
        if (width_ < 4 || width_ > 8) throw base::FormatError("its numbers have no known width");
        count_ = ReadInt(4);
    }

    int Count() const { return count_; }
    std::vector<ResourceInfo> ReadEntries() {
        std::vector<ResourceInfo> entries;
        std::int64_t total = 0; // entries that overlap would let a small file fill the disk
        for (int i = 0; i < count_; ++i) {
            ResourceInfo entry;
            entry.m_ResourceName = ReadBytes(ReadInt(width_));
            // The end marker is stored as an entry of its own and stops the reading even if the
            // count promises more.
            if (entry.m_ResourceName.find(PackResourceManager::HeadDataEnd) != std::string::npos) break;
            entry.m_StartPos = ReadInt(width_);
            entry.m_ResLenth = ReadInt(width_);
            // Numbers above INT32_MAX arrive here as negative ones. The sum is taken in 64 bits,
            // since two large ints would overflow.
            if (entry.m_StartPos < 0 || entry.m_ResLenth < 0 ||
                std::int64_t{entry.m_StartPos} + entry.m_ResLenth > size_)
                throw base::FormatError("an entry lies outside of the file");
            // In a file of 1000 bytes two entries of 600 could each pass the test above, but
            // together they make 1200 and fail here.
            if ((total += entry.m_ResLenth) > size_) throw base::FormatError("its entries overlap");
            entries.push_back(std::move(entry));
        }
        return entries;
    }
    // Moves the place in the file, so ReadEntries has to be finished before the first call.
    std::string ReadData(const ResourceInfo& entry) {
        file_.seekg(entry.m_StartPos);
        return ReadBytes(entry.m_ResLenth);
    }

private:
    std::string ReadBytes(int length) {
        // Tested before the buffer is made, so a damaged length can't ask for more memory than the
        // file is long.
        if (length < 0 || length > size_) throw base::FormatError("a name is longer than the file");
        std::string bytes(static_cast<std::size_t>(length), '\0');
        if (!file_.read(bytes.data(), length)) throw base::FormatError("the file ends early");
        return bytes;
    }
    int ReadInt(int width) {
        const std::string bytes = ReadBytes(width);
        std::uint32_t value = 0;
        // The lowest byte comes first: 2C 01 00 00 gives 300. In wider numbers the bytes after the
        // fourth are ignored.
        for (std::size_t i = 4; i-- > 0;) value = value << 8 | static_cast<unsigned char>(bytes[i]);
        return static_cast<int>(value);
    }

    std::ifstream file_;
    std::int64_t size_;
    int width_ = 4, count_ = 0;
};

/// The head for files of these names and lengths, whose starts it fills in.
std::string WriteHead(std::vector<ResourceInfo>& entries) {
    constexpr std::size_t Width = 4;
    std::string head;
    const auto number = [&](std::size_t value) {
        for (std::size_t i = 0; i < Width; ++i) head += static_cast<char>(value >> 8 * i);
    };
    const auto line = [&](const std::string& name, std::size_t start, std::size_t length) {
        number(name.size());
        head += name;
        number(start);
        number(length);
    };
    const std::string end = PackResourceManager::HeadDataEnd;
    std::size_t start = 2 * Width + 3 * Width + end.size();
    for (const ResourceInfo& entry : entries) start += 3 * Width + entry.m_ResourceName.size();
    number(Width);
    // One more for the end line, which the reader counts as an entry.
    number(entries.size() + 1);
    for (ResourceInfo& entry : entries) {
        const std::size_t length = std::filesystem::file_size(entry.m_ResourcePath);
        // HeadReader reads starts and lengths as signed 32-bit numbers, so the archive must not
        // reach beyond them.
        if (start + length > INT32_MAX) throw base::InvalidOperation("it would be too long");
        entry.m_StartPos = static_cast<int>(start);
        entry.m_ResLenth = static_cast<int>(length);
        line(entry.m_ResourceName, start, length);
        // The files follow each other without gaps in the order of the list, and StartPackResource
        // has to write them in just that order.
        start += length;
    }
    line(end, 0, 0);
    return head;
}

/// An entry is known by its name without the folder of its kind.
std::string KeyOf(const std::string& name, bool isStream) {
    // Stream packs store the folder in the form that GetNewPath gives, so that form is searched
    // and removed. A name with neither folder gives an empty key.
    for (const char* folder : {AssetsPath::ASSET_BUNDLES, AssetsPath::CONFIG_RES}) {
        const std::string stored = isStream ? AssetsPath::GetNewPath(folder) : folder;
        if (name.find(stored) != std::string::npos) return base::Replace(name, stored, "");
    }
    return {};
}

std::string ReadEntry(const ResourceInfo& entry) {
    std::ifstream& stream = archives.Get().streamList[entry.m_ParentFile];
    if (!stream.is_open()) stream.open(entry.m_ResourcePath, std::ios::binary);
    // A stream that has failed ignores seeks and reads until its flags are cleared.
    stream.clear();
    stream.seekg(entry.m_StartPos);
    std::string bytes(static_cast<std::size_t>(entry.m_ResLenth), '\0');
    if (!stream.read(bytes.data(), entry.m_ResLenth)) {
        ClientLogic::Debug::LogWarningFormat("resID:{0},e:{1}", entry.m_ResourceName, "the pack can't be read");
        // Forgets the stream, so the next read opens the file anew. The caller sees the failure as
        // empty bytes.
        archives.Get().streamList.erase(entry.m_ParentFile);
        return {};
    }
    return bytes;
}

/// "pack file=1001_1002" for each split pack.
std::vector<std::string> SplitPackNames() {
    std::vector<std::string> names;
    std::unordered_set<std::string> known;
    for (const std::string& line :
         Utility::FileIO::ReadFileByLine(AssetsPath::PrivatePath(AssetsPath::SPLIT_TAIL_PACK_RECORD), true)) {
        // A line without the sign is taken whole, as substr then runs to its end.
        std::string name = line.substr(0, line.find('='));
        // The set only drops repeats; the vector keeps the order of the record.
        if (known.insert(name).second) names.push_back(std::move(name));
    }
    return names;
}

} // namespace

PackResourceManager::Head PackResourceManager::ReadHead(const std::string& path) {
    HeadReader reader(path);
    // The count is the number in the head, which in archives from WriteHead is one more than the
    // entries, because of the end line.
    return {reader.Count(), reader.ReadEntries()};
}

void PackResourceManager::ReadStreamPack(const CallBack& callBack) {
    for (const std::string& line :
         Utility::FileIO::ReadFileByLine(AssetsPath::PrivatePath(AssetsPath::STREAM_PACK_INFO), true))
        if (const auto path = base::SafeJoin(AssetsPath::PrivatePath(), line)) ReadPackInfo(path->string(), line, true);
    callBack();
}

void PackResourceManager::ReadSplitPack(const CallBack& callBack) {
    const std::string folder = AssetsPath::PrivatePath(AssetsPath::ASSET_BUNDLES);
    for (const std::string& name : SplitPackNames())
        if (const auto path = base::SafeJoin(folder, name)) ReadPackInfo(path->string(), name, false);
    callBack();
}

// True only when the archive has been read just now: a missing, unchanged or damaged one gives
// false.
bool PackResourceManager::ReadPackInfo(const std::string& readPath, const std::string& FileName, bool isStream) {
    Archives& packs = archives.Get();
    std::error_code error; // of a file that nobody can read
    if (!std::filesystem::is_regular_file(readPath, error)) return false;
    const auto time = std::filesystem::last_write_time(readPath, error);
    // The time is noted before the reading, so a damaged archive isn't tried again until its file
    // changes.
    const auto [known, isNew] = packs.initList.try_emplace(FileName, time);
    if (!isNew && std::exchange(known->second, time) == time) return false;
    Index& index = isStream ? packs.streamPackList : packs.assetsBundleList;
    if (!isNew) { // it has come again, and its entries lie elsewhere
        std::erase_if(index, [&](const auto& entry) { return entry.second.m_ParentFile == FileName; });
        // The open stream may still belong to the replaced file, while the new starts hold for the
        // new one.
        packs.streamList.erase(FileName);
    }
    try {
        // ReadEntries checks the whole head before the first entry goes into the index, so a
        // damaged archive adds none.
        for (ResourceInfo& entry : HeadReader(readPath).ReadEntries()) {
            entry.m_ResourceName = KeyOf(entry.m_ResourceName, isStream);
            entry.m_ResourcePath = readPath;
            entry.m_ParentFile = FileName;
            std::string key = entry.m_ResourceName;
            // When two archives hold the same name, the one that was read later wins.
            index.insert_or_assign(std::move(key), std::move(entry));
        }
    } catch (const std::exception& damage) {
        ClientLogic::Debug::LogWarning("The pack ", FileName, " is damaged: ", damage.what());
        return false;
    }
    return true;
}

bool PackResourceManager::IsInAssetsBundleList(const std::string& resName) {
    return archives.Get().assetsBundleList.contains(resName);
}

bool PackResourceManager::IsInStreamPackList(const std::string& resName) {
    return archives.Get().streamPackList.contains(resName);
}

const ResourceInfo* PackResourceManager::GetResourceInfo(const std::string& resName, bool isStream) {
    const Index& index = isStream ? archives.Get().streamPackList : archives.Get().assetsBundleList;
    // A miss may mean that a split pack has arrived since, so the record is read again.
    // ReadPackInfo passes over archives whose time is unchanged. Stream packs get no such second
    // look.
    if (!isStream && !index.contains(resName)) ReadSplitPack();
    const auto found = index.find(resName);
    return found == index.end() ? nullptr : &found->second;
}

void PackResourceManager::GetAssetBundleFromPack(const std::string& resName, OnBytes callBack, bool isStream,
                                                 base::Variant param1, base::Variant param2) {
    const ResourceInfo* entry = GetResourceInfo(resName, isStream);
    // An unknown name is answered at once with empty bytes, ahead of the queue.
    if (!entry) return callBack({}, param1, param2);

    Archives& packs = archives.Get();
    Request request{*entry, std::move(callBack), std::move(param1), std::move(param2)};
    const auto waiting = std::find_if(packs.loadQueue.begin(), packs.loadQueue.end(), [&](const Request& other) {
        return other.entry.m_ResourceName == resName && other.entry.m_ParentFile == request.entry.m_ParentFile;
    });
    if (waiting != packs.loadQueue.end()) {
        *waiting = std::move(request);
        return;
    }
    packs.loadQueue.push_back(std::move(request));
    // A callback below may ask for another entry. It then only joins the queue and the outer call
    // serves it, so such chains don't nest.
    if (std::exchange(packs.inLoad, true)) return;
    while (!packs.loadQueue.empty()) {
        // Taken out before its callback runs, because the callback may add to the queue.
        const Request next = std::move(packs.loadQueue.front());
        packs.loadQueue.pop_front();
        // An exception that got through would leave inLoad set, and later requests would wait
        // forever.
        base::Guard("pack entry", [&] { next.callBack(ReadEntry(next.entry), next.param1, next.param2); });
    }
    packs.inLoad = false;
}

// Only notes the archive's path; the file stays in use until DropDamaged. Names that aren't in the
// bundle index are ignored.
void PackResourceManager::ReportDamage(const std::string& resName) {
    const Index& index = archives.Get().assetsBundleList;
    if (const auto entry = index.find(resName); entry != index.end())
        archives.Get().damaged.insert(entry->second.m_ResourcePath);
}

void PackResourceManager::DropDamaged() {
    const auto damaged = std::exchange(archives.Get().damaged, {});
    if (damaged.empty()) return;
    // Closes the streams before the files are removed, since Windows refuses to delete a file that
    // is open.
    CleanUp();
    std::error_code ignored;
    for (const std::string& path : damaged) std::filesystem::remove(path, ignored);
}

void PackResourceManager::CloseStream() { archives.Get().streamList.clear(); }

void PackResourceManager::CleanUp() {
    archives.Get().assetsBundleList.clear();
    // Has to go together with the index: otherwise ReadPackInfo would take the archives as known
    // and the index would stay empty. The entries of stream packs remain.
    archives.Get().initList.clear();
    CloseStream();
}

PackState PackResourceManager::StartPackResource(std::vector<ResourceInfo>& PackResourceList,
                                                 const std::string& FloderPath, const std::string& CreateFileName,
                                                 const CallBack& callBack) {
    if (PackResourceList.empty()) return PackState::Fail;
    try {
        // Fills in starts and lengths, and throws for a missing file before the archive is
        // created.
        const std::string head = WriteHead(PackResourceList);
        std::filesystem::create_directories(FloderPath);
        // The two are joined without a separator, so the folder has to end in one.
        std::ofstream pack(FloderPath + CreateFileName, std::ios::binary | std::ios::trunc);
        pack << head;
        for (const ResourceInfo& entry : PackResourceList) {
            const auto data = base::ReadFile(entry.m_ResourcePath);
            // A file whose size has changed since the head was made would shift the data of those
            // behind it.
            if (!data || std::ssize(*data) != entry.m_ResLenth)
                throw base::InvalidOperation(entry.m_ResourcePath + " can't be read");
            pack << *data;
        }
        // Writes may wait in the buffer, so a full disk can show up only here.
        if (!pack.flush()) throw base::InvalidOperation("the disk refuses it");
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogWarning("The pack ", CreateFileName, " can't be written: ", error.what());
        return PackState::Fail;
    }
    callBack();
    return PackState::Complete;
}

bool PackResourceManager::StartUnPack(const std::string& readPath, const std::string& FileName,
                                      const std::string& SaveParentFilePath) {
    try {
        if (SaveParentFilePath.empty()) throw base::InvalidOperation("no folder is named");
        HeadReader pack(readPath);
        // By target path; of two entries that lead to the same file the first is kept.
        std::map<base::Path, ResourceInfo> files;
        for (const ResourceInfo& entry : pack.ReadEntries()) {
            const auto path = base::SafeJoin(SaveParentFilePath, entry.m_ResourceName);
            if (!path) throw base::FormatError("the entry " + entry.m_ResourceName + " leaves its folder");
            files.try_emplace(*path, entry);
        }
        // The old folder goes only after the head and each target path have passed their checks,
        // so an archive that fails them leaves it untouched.
        std::filesystem::remove_all(SaveParentFilePath);
        std::filesystem::create_directories(SaveParentFilePath);
        // Stops at the first file that can't be written and returns false. An archive without
        // entries leaves an empty folder and returns true.
        return std::ranges::all_of(
            files, [&](const auto& file) { return base::WriteFile(file.first, pack.ReadData(file.second)); });
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogWarning("The pack ", FileName, " can't be unpacked: ", error.what());
        return false;
    }
}

} // namespace Com::Res
