#pragma once

#include "resources/tables/LocalTable.h"

#include <span>

/// What a map brings along: further maps whose resources it needs, and its level script.
class OtherConfig : public CLocalConfig<OtherConfig> {
public:
    /// 0 for a map without one.
    int GetStageID(int map_id) const;
    const std::vector<int>& GetOtherList(int mapId) const;

    // From the cells of text rows. The first row of a map counts.
    /// The map, then the ids; the last cell is a remark.
    void ReadData(std::span<const std::string> dataArray);
    void ReadStage(int map_id, std::string_view stage_str);
    void Load() override {}

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("OtherDict", OtherDict);
        v("StageMap", StageMap);
    }

private:
    std::unordered_map<int, std::vector<int>> OtherDict;
    std::unordered_map<int, int> StageMap;
};
