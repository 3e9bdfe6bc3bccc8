/*
 * Runs two chains of configuration steps, in which each step is started by the callback of the one
 * before: caching, from StartCache to OnCallBack, and loading, from StartLoadNewConfig to
 * OnAllLoaded.
 */
#include "resources/bundles/ResCacheManager.h"

#include "logic/net/Debug.h"
#include "resources/storage/LocalConfig.h"
#include "world/config/GameTable.h"

void ResCacheManager::StartCache(CallBack callback) {
    cacheCallBack = std::move(callback);
    GameTable::Instance().CacheConfig({this, &ResCacheManager::CacheLocalConfig});
}

void ResCacheManager::CacheLocalConfig() {
    GameTable::Instance().CacheOldConfig({this, &ResCacheManager::CacheLuaConfig});
}

void ResCacheManager::CacheLuaConfig() { LocalConfig::CacheLuaConfig({this, &ResCacheManager::OnCallBack}); }
// Emptied before it is called, so the callback may set a new one for another run.
void ResCacheManager::OnCallBack() { std::exchange(cacheCallBack, {})(); }

void ResCacheManager::StartLoadNewConfig() {
    // The flag is set only at the end of the chain; from then on calls do nothing.
    if (!isCacheTable) GameTable::Instance().LoadNewTableConfig({this, &ResCacheManager::StartLoadLocalConfig});
}

void ResCacheManager::StartLoadLocalConfig() {
    ClientLogic::Debug::Log("==============NewTableConfig loaded!");
    GameTable::Instance().LoadLocalConfig({this, &ResCacheManager::OnAllLoaded});
}

void ResCacheManager::OnAllLoaded() {
    isCacheTable = true;
    ClientLogic::Debug::Log("==============LocalConfig loaded!");
}
