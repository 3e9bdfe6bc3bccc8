/*
 * Fills two lookups by map from text cells, one row at a time, and answers from them without ever
 * adding an entry for an unknown map.
 */
#include "resources/tables/OtherConfig.h"

#include "base/Numbers.h"

#include <algorithm>

int OtherConfig::GetStageID(int map_id) const {
    const auto found = StageMap.find(map_id);
    return found == StageMap.end() ? 0 : found->second;
}

const std::vector<int>& OtherConfig::GetOtherList(int mapId) const {
    static const std::vector<int> none;
    const auto found = OtherDict.find(mapId);
    return found == OtherDict.end() ? none : found->second;
}

void OtherConfig::ReadData(std::span<const std::string> dataArray) {
    if (dataArray.empty()) return;
    std::vector<int> ids;
    // Skips the map's own cell and the last one: from the cells 5, 7, 7, 0, 9, note, map 5 gets 7
    // and 9.
    for (std::size_t i = 1; i + 1 < dataArray.size(); ++i) {
        const int id = base::ParseInt32(dataArray[i]).value_or(0);
        if (id != 0 && std::find(ids.begin(), ids.end(), id) == ids.end()) ids.push_back(id);
    }
    OtherDict.try_emplace(base::ParseInt32(dataArray[0]).value_or(0), std::move(ids));
}

void OtherConfig::ReadStage(int map_id, std::string_view stage_str) {
    // A cell that is no number leaves no entry, so a later row can still give the map its stage.
    if (const auto stage = base::ParseInt32(stage_str)) StageMap.try_emplace(map_id, *stage);
}
