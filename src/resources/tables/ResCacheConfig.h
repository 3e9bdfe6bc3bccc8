#pragma once

#include "base/OrderedMap.h"
#include "resources/tables/LocalTable.h"

namespace ResDisposal {

/// Which resources to load before a map needs them. The keys are the ids of maps; "0" stands for all of them, "1" for
/// what devices with much memory load besides.
class ResCacheConfig : public CLocalConfig<ResCacheConfig> {
public:
    /// Empty for a map without a list.
    const std::vector<int>& GetCacheList(std::string_view mapId) const;

    // For the tools that edit the lists. They are kept in a text file.
    void AddCache(const std::string& mapId, int id);
    void DelCache(std::string_view mapId, int id);
    static std::string GetPath();
    void Save() const;
    void Load() override;

    template<class V>
    void Fields(V& v) {
        ILocalConfig::Fields(v);
        v("CacheList", CacheList);
    }

private:
    base::OrderedMap<std::string, std::vector<int>> CacheList;
};

} // namespace ResDisposal
