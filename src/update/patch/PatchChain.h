#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A patch pack of the server, which takes the resources from one version to a later one.
struct PatchRecordInfo {
    std::string sV, tV; // source and target version
    std::string S, M;   // size and digest

    std::string Key() const { return sV + "_" + tV; }
};

/// Chooses the packs that lead from the client's version to the server's.
namespace PatchChain {

using Packs = std::vector<PatchRecordInfo>;

/// Of the lines "1.0_1.1=size+digest", those whose target lies beyond the local version and not beyond the server's.
/// Lines of another form are passed over.
Packs ReadPatchRecord(std::string_view text, std::string_view localVer, std::string_view serverVer);

/// The fewest packs, in their order, and twice where the list has them twice; of chains of one length the one through
/// the lower versions. Without a chain, the full pack from the version at which the server starts, if there is one.
/// Nothing for an empty list.
std::optional<Packs> GetNeedDownLoadVersionList(const std::string& sourceVer, const std::string& targetVer,
                                                const Packs& sourceList, const std::string& serverStartVersion);

} // namespace PatchChain
