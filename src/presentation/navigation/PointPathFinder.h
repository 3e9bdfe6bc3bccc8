#pragma once

#include <functional>
#include <span>
#include <unordered_map>
#include <vector>

namespace PointPath {

/// Numbered points with one-way links, and the chains that lead from one to another. A chain holds both its ends.
class PointPathFinder {
public:
    /// When set, points that it refuses are only reached by a direct link from the start.
    std::function<bool(int id)> ConditionCheck;

    /// Replaces the links of the point.
    void AddNode(int nodeID, std::span<const int> nodeConnect) {
        nodes[nodeID].assign(nodeConnect.begin(), nodeConnect.end());
    }
    void ClearNode() { nodes.clear(); }

    /// The chain with the fewest points, of equal ones the first in the order of the links; empty when there is none.
    void FindClosetPath(std::vector<int>& closet, int start, int end) const;
    /// The first chain that following the links in their order finds; empty when there is none.
    std::vector<int> FindPath(int start, int end) const;

private:
    std::span<const int> Connects(int id) const;
    bool IsLinked(int from, int to) const;
    bool Admits(int id) const { return !ConditionCheck || ConditionCheck(id); }

    std::unordered_map<int, std::vector<int>> nodes;
};

} // namespace PointPath
