/*
 * Unpacks a patch archive into a folder. The head of the archive lists the entries, ToFiles
 * settles the target of each before the first write, and WriteEntry copies them one after another
 * through a shared buffer. An entry grows in a file beside its target and is renamed once
 * complete. Failures travel as exceptions up to UnPackPatchResource, which puts them into the
 * state; a stop returns false without a description.
 */
#include "update/patch/PatchPack.h"

#include "base/Files.h"
#include "engine/core/Worker.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/PackResourceManager.h"
#include "update/patch/UpdateFiles.h"
#include "update/patch/UpdateState.h"

#include <algorithm>
#include <fstream>
#include <unordered_set>

namespace fs = std::filesystem;
using Com::Res::PackResourceManager;
using Com::Res::ResourceInfo;

namespace {

constexpr int PieceBytes = 256 << 10;

/// Each name once, with the file that it becomes as its path.
std::vector<ResourceInfo> ToFiles(std::vector<ResourceInfo> entries, const std::string& folder) {
    std::unordered_set<std::string> names;
    std::erase_if(entries, [&](const ResourceInfo& entry) { return !names.insert(entry.m_ResourceName).second; });
    // Joining all the paths up front means that one bad name rejects the pack while the folder is
    // still untouched.
    for (ResourceInfo& entry : entries) {
        const auto target = base::SafeJoin(folder, entry.m_ResourceName);
        if (!target) throw base::FormatError("the entry " + entry.m_ResourceName + " leads out of the folder");
        entry.m_ResourcePath = target->string();
    }
    // A version must not be there before its files are.
    std::ranges::stable_partition(
        entries, [](const ResourceInfo& entry) { return entry.m_ResourceName != AssetsPath::RES_VERSION; });
    return entries;
}

/// False when the thread is stopped meanwhile.
bool WriteEntry(std::ifstream& pack, const ResourceInfo& entry, std::vector<char>& piece,
                const engine::StopToken& stop) {
    const fs::path target = entry.m_ResourcePath, aside = UpdateFiles::PlaceBeside(target);
    std::ofstream file(aside, std::ios::binary | std::ios::trunc);
    // The entries have been reordered, so each one is sought by its own offset. A length of 600
    // KiB is copied as 256, 256 and 88 KiB; a length of 0 skips the loop and gives an empty file.
    pack.seekg(entry.m_StartPos);
    int left = entry.m_ResLenth;
    while (left > 0 && pack && file && !stop.IsStopped()) {
        const int bytes = std::min(left, PieceBytes);
        if (pack.read(piece.data(), bytes) && file.write(piece.data(), bytes)) left -= bytes;
    }
    // Closing flushes the last bytes, and a failure of that shows in the stream. So it has to come
    // before the check below and before the rename.
    file.close();

    const bool isWritten = left == 0 && file;
    std::error_code error;
    if (isWritten) UpdateFiles::MoveIntoPlace(aside, target, error);
    if (isWritten && !error) return true;
    fs::remove(aside, error);
    // A stop leaves the loop with bytes missing, just as a failure does. It is told apart here so
    // that it isn't reported as an error.
    if (stop.IsStopped()) return false;
    throw base::InvalidOperation(entry.m_ResourceName + " can't be written");
}

} // namespace

bool UnPackPatchResource(const std::string& readPath, const std::string& SaveParentFilePath, UpdateState& state,
                         const engine::StopToken& stop) try {
    PackResourceManager::Head head = PackResourceManager::ReadHead(readPath);
    state.CheckSize = 0;
    state.TotalCheckSize = head.count;
    std::ifstream pack(readPath, std::ios::binary);
    std::vector<char> piece(PieceBytes);
    for (const ResourceInfo& entry : ToFiles(std::move(head.entries), SaveParentFilePath)) {
        if (entry.m_ResourceName.find(AssetsPath::GAME_CONFIG) != std::string::npos) state.NeedReInitGameConfig = true;
        if (!WriteEntry(pack, entry, piece, stop)) return false;
        ++state.CheckSize;
    }
    return true;
} catch (const std::exception& error) {
    state.SetFailedDes(std::string("UnPackPatch fail:") + error.what());
    return false;
}
