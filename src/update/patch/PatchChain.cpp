/*
 * Works out which patch packs take the client from its version to the target. ReadPatchRecord
 * turns the server's text into packs, and GetNeedDownLoadVersionList turns those into an ordered
 * download list. In between, VersionGraph ranks the versions and searches breadth first for a
 * chain of them, which is then translated back into packs through their keys. No state outlives a
 * call. Where the search brings no chain with the target in it, the pair of start version and
 * target stands in.
 */
#include "update/patch/PatchChain.h"

#include "base/Text.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "update/ResCopyManager.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_map>

using ClientLogic::Debug;

namespace PatchChain {

namespace {

using Versions = std::vector<std::string>;

/// The versions that the packs name, in ascending order, and which of them a pack connects.
class VersionGraph {
public:
    /// FormatError for a version that has no place in the order.
    explicit VersionGraph(const Packs& packs) {
        for (const PatchRecordInfo& pack : packs)
            for (const std::string& version : {pack.sV, pack.tV})
                if (indexes_.emplace(version, 0).second) versions_.push_back(version);
        // Sorting needs a consistent comparison. A version that is neither above 0.0 nor below 0.1
        // fits nowhere in the order, so it is turned away before the sort sees it.
        for (const std::string& version : versions_)
            if (!AssetsPath::CompareVersion("0.0", version) && !AssetsPath::CompareVersion(version, "0.1"))
                throw base::FormatError(version + " is no version");
        std::ranges::stable_sort(versions_, AssetsPath::CompareVersion);
        for (std::size_t i = 0; i < versions_.size(); ++i) indexes_[versions_[i]] = i;
        targets_.resize(versions_.size());
        // The set merges repeated packs and yields the targets in ascending rank, which makes the
        // search prefer lower versions among chains of one length.
        for (const PatchRecordInfo& pack : packs) targets_[indexes_[pack.sV]].insert(indexes_[pack.tV]);
    }

    bool Knows(const std::string& version) const { return indexes_.contains(version); }

    /// Breadth first, up to the highest version. When that can't be reached, the way to the one that was found last.
    Versions FindVersionListResult(const std::string& start) const {
        // Entries stay in the queue after their turn, because OutputPath walks back through them.
        // It grows during the loop, so they are addressed by place and not by reference.
        std::vector<FindData> queue{{indexes_.at(start), {}}};
        std::vector<bool> isVisited(versions_.size());
        isVisited[queue.front().VersionIndex] = true;
        for (std::size_t place = 0; place < queue.size(); ++place) {
            for (const std::size_t next : targets_[queue[place].VersionIndex]) {
                if (isVisited[next]) continue;
                isVisited[next] = true;
                queue.push_back({next, place});
                // The last rank is the highest version. With packs 1.0_1.1, 1.1_1.2 and 1.0_1.2, a
                // start at 1.0 queues 1.1, then meets 1.2 and returns 1.0, 1.2.
                if (next == versions_.size() - 1) return OutputPath(queue);
            }
        }
        return OutputPath(queue);
    }

private:
    struct FindData {
        std::size_t VersionIndex;
        std::optional<std::size_t> Pre; // the place in the queue from which it was reached
    };

    /// To the last one of the queue.
    Versions OutputPath(const std::vector<FindData>& queue) const {
        Versions path;
        // Place 0 still counts as a set optional, so the start gets into the path; its empty Pre
        // ends the loop.
        for (std::optional place = queue.size() - 1; place; place = queue[*place].Pre)
            path.push_back(versions_[queue[*place].VersionIndex]);
        std::ranges::reverse(path);
        return path;
    }

    Versions versions_;
    std::map<std::string, std::size_t> indexes_;
    std::vector<std::set<std::size_t>> targets_;
};

Versions DoGetNeedDownLoadVersionList(const Packs& packs, const std::string& begin, const std::string& end,
                                      const std::string& current) try {
    if (current == end) return {};
    const VersionGraph graph(packs);
    if (!graph.Knows(current)) {
        Debug::LogWarningFormat("Not find cure version! {0}", current);
        return {begin, end};
    }
    if (!graph.Knows(end)) {
        Debug::LogWarningFormat("Not find end version! {0}", end);
        return {};
    }
    const Versions path = graph.FindVersionListResult(current);
    return path.size() < 2 ? Versions{begin, end} : path;
} catch (const base::FormatError& error) {
    Debug::LogWarningFormat("Error:{0}", error.what());
    return {};
}

} // namespace

Packs ReadPatchRecord(std::string_view text, std::string_view localVer, std::string_view serverVer) {
    Packs packs;
    for (const std::string& line : base::Split(text, "\n")) {
        const auto sides = base::Split(line, "=");
        if (sides.size() < 2) continue;
        const auto versions = base::Split(base::Trim(sides[0]), "_"), file = base::Split(sides[1], "+");
        // The versions become the name of a file.
        if (versions.size() < 2 || file.size() < 2 || !ResCopyManager::IsVersion(versions[0])) continue;
        // The lower bound is exclusive and the upper one inclusive: between 1.1 and 1.3, the
        // targets 1.2 and 1.3 stay and 1.1 goes. The source isn't compared, so 1.0_1.2 stays as
        // well.
        if (AssetsPath::CompareVersion(localVer, versions[1]) && !AssetsPath::CompareVersion(serverVer, versions[1]))
            packs.push_back(
                {versions[0], versions[1], std::string(base::Trim(file[0])), std::string(base::Trim(file[1]))});
    }
    return packs;
}

std::optional<Packs> GetNeedDownLoadVersionList(const std::string& sourceVer, const std::string& targetVer,
                                                const Packs& sourceList, const std::string& serverStartVersion) {
    if (sourceList.empty()) {
        Debug::LogError("Source data list is empty!");
        return {};
    }
    Versions chain = DoGetNeedDownLoadVersionList(sourceList, serverStartVersion, targetVer, sourceVer);
    if (std::ranges::find(chain, targetVer) == chain.end()) {
        Debug::LogWarningFormat("List is not contains end verison:{0}", targetVer);
        chain = {serverStartVersion, targetVer};
    }
    std::unordered_map<std::string, Packs> byKey;
    for (const PatchRecordInfo& pack : sourceList) byKey[pack.Key()].push_back(pack);
    Packs packs;
    for (std::size_t i = 1; i < chain.size(); ++i) {
        // A key without a pack yields an empty list, so a fallback pair that isn't on offer ends
        // in an empty result. An empty optional is kept for an empty source list.
        const Packs& found = byKey[chain[i - 1] + "_" + chain[i]];
        packs.insert(packs.end(), found.begin(), found.end());
    }
    return packs;
}

} // namespace PatchChain
