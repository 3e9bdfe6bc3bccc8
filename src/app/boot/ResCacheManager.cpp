/*
 * Runs two chains of loads in which each step is the callback of the one before. StartCache goes
 * through tables, old configuration and scripts, moves the progress display and ends with the
 * caller's callback. StartLoadNewConfig loads the remaining tables and then the local
 * configuration, tied to the session number.
 */
#include "app/boot/ResCacheManager.h"

#include "base/Random.h"
#include "logic/support/Debug.h"
#include "platform/SystemSetting.h"
#include "resources/storage/ConfigTexts.h"
#include "resources/storage/LocalConfig.h"
#include "resources/tables/GameTable.h"
#include "ui/panels/LoadingPanel.h"
#include "ui/panels/PanelManager.h"

void ResCacheManager::StartCache(CallBack callback) {
    PanelManager::ShowProgressIfAny(base::Random::Range(0.5f, 0.6f), 0.6f);
    if (LoadingPanel* loading = PanelManager::LoadingIfAny())
        loading->ShowTips(ConfigTexts::GAME_CONFIG_TIPS.Get(), true);
    cacheCallBack = std::move(callback);
    GameTable::Instance().CacheConfig({this, &ResCacheManager::CacheLocalConfig});
}

void ResCacheManager::CacheLocalConfig() {
    PanelManager::ShowProgressIfAny(base::Random::Range(0.6f, 0.8f), 0.8f);
    GameTable::Instance().CacheOldConfig({this, &ResCacheManager::CacheLuaConfig});
}

void ResCacheManager::CacheLuaConfig() {
    PanelManager::ShowProgressIfAny(1, 1);
    LocalConfig::CacheLuaConfig({this, &ResCacheManager::OnCallBack});
}

// The member is emptied before the call, so a callback that starts the caching again does not lose
// the new one it stores.
void ResCacheManager::OnCallBack() { std::exchange(cacheCallBack, {})(); }

ResCacheManager::CallBack ResCacheManager::Next(void (ResCacheManager::*step)()) {
    // The number is captured when the step is handed out: one made in session 3 does nothing once
    // CleanUp has moved on to 4.
    return CallBack::Guarded(this, [this, step, session = session_] {
        if (session == session_) (this->*step)();
    });
}

bool ResCacheManager::StartLoadNewConfig() {
    if (!std::exchange(isLoading_, true))
        GameTable::Instance().LoadNewTableConfig(Next(&ResCacheManager::StartLoadLocalConfig));
    return isCacheTable;
}

void ResCacheManager::CleanUp() {
    // Without this, a load still under way could mark the next session as complete.
    ++session_;
    isLoading_ = isCacheTable = false;
}

void ResCacheManager::StartLoadLocalConfig() {
    ClientLogic::Debug::Log("==============NewTableConfig loaded!");
    GameTable::Instance().LoadLocalConfig(Next(&ResCacheManager::OnAllLoaded));
}

void ResCacheManager::OnAllLoaded() {
    isCacheTable = true;
    ClientLogic::Debug::Log("==============LocalConfig loaded!");
    SystemSetting::Instance().OnTablesLoaded();
}
