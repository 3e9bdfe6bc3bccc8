/*
 * Searches chains through one-way links, breadth first for the shortest and depth first for the
 * first that turns up. Both settle equal ends and a direct link before they ask ConditionCheck;
 * beyond that the start, the end and each point between have to be admitted.
 */
#include "presentation/navigation/PointPathFinder.h"

#include <algorithm>
#include <unordered_set>

namespace PointPath {

// The span looks into nodes, so links mustn't change while a search runs, not even from
// ConditionCheck.
std::span<const int> PointPathFinder::Connects(int id) const {
    const auto found = nodes.find(id);
    return found == nodes.end() ? std::span<const int>() : found->second;
}

bool PointPathFinder::IsLinked(int from, int to) const { return std::ranges::count(Connects(from), to) != 0; }

void PointPathFinder::FindClosetPath(std::vector<int>& closet, int start, int end) const {
    closet.clear();
    if (start == end) return closet.assign({start});
    if (IsLinked(start, end)) return closet.assign({start, end});
    if (!Admits(start)) return;

    std::unordered_map<int, int> cameFrom{{start, start}};
    std::vector<int> reached{start}; // the nearest first
    // cameFrom marks what has been seen and leads back. With links from 1 to 2 and 3, and from
    // both to 4, point 4 is entered from 2; walking back gives 4, 2, 1, which is then reversed.
    for (std::size_t i = 0; i < reached.size() && !cameFrom.contains(end); ++i)
        for (const int next : Connects(reached[i]))
            if (Admits(next) && cameFrom.try_emplace(next, reached[i]).second) reached.push_back(next);
    if (!cameFrom.contains(end)) return;
    for (int id = end; id != start; id = cameFrom[id]) closet.push_back(id);
    closet.push_back(start);
    std::ranges::reverse(closet);
}

std::vector<int> PointPathFinder::FindPath(int start, int end) const {
    if (!nodes.contains(start) && std::ranges::none_of(nodes, [&](auto& node) { return IsLinked(node.first, start); }))
        return {};
    if (start == end) return {start};
    if (IsLinked(start, end)) return {start, end};
    if (!Admits(start)) return {};

    std::unordered_set<int> searched{start};
    std::vector<int> chain{start};
    while (!chain.empty() && chain.back() != end) {
        const auto links = Connects(chain.back());
        // The test marks a point as it picks it, so none is entered twice and a dead end that was
        // popped isn't tried again.
        const auto next = std::ranges::find_if(links, [&](int id) { return Admits(id) && searched.insert(id).second; });
        if (next == links.end())
            chain.pop_back();
        else
            chain.push_back(*next);
    }
    return chain;
}

} // namespace PointPath
