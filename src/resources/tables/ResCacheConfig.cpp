/*
 * Keeps lists of ids by map, in memory and in a JSON file. AddCache and DelCache change only the
 * memory; Save writes it out, and Load replaces it, so unsaved changes are lost.
 */
#include "resources/tables/ResCacheConfig.h"

#include "common/files/JsonIO.h"
#include "engine/device/Application.h"

namespace ResDisposal {

const std::vector<int>& ResCacheConfig::GetCacheList(std::string_view mapId) const {
    static const std::vector<int> none;
    const auto* list = CacheList.Find(mapId);
    return list ? *list : none;
}

void ResCacheConfig::AddCache(const std::string& mapId, int id) {
    std::vector<int>& list = CacheList[mapId];
    if (std::find(list.begin(), list.end(), id) == list.end()) list.push_back(id);
}

void ResCacheConfig::DelCache(std::string_view mapId, int id) {
    // A list that loses its last id stays as an empty entry of its map.
    if (auto* list = CacheList.Find(mapId)) std::erase(*list, id);
}

std::string ResCacheConfig::GetPath() {
    return (engine::Application::Get().dataFolder / "_SRC/Config/Assets/ResCacheList.json").string();
}

void ResCacheConfig::Save() const { Utility::JsonIO::SaveJson(CacheList, GetPath(), false); }
void ResCacheConfig::Load() {
    // If nothing can be read, the lists end up empty instead of keeping their former content.
    CacheList = Utility::JsonIO::ReadJson<decltype(CacheList)>(GetPath()).value_or(decltype(CacheList)());
}

} // namespace ResDisposal
