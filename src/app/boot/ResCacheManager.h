#pragma once

#include "base/Delegate.h"
#include "common/objects/BaseKemoBehaviour.h"

/// Brings the configuration tables and the scripts into memory: the most needed ones while the client starts, the rest
/// while the player logs in.
class ResCacheManager : public Com::Base::BaseKemoBehaviour {
public:
    using CallBack = base::Delegate<void()>;

    void StartCache(CallBack callback);
    /// Begins with the rest, once in a session. True when all of it is there.
    bool StartLoadNewConfig();
    bool HasAll() const { return isCacheTable; }
    /// The next login loads the rest again.
    void CleanUp();

private:
    void CacheLocalConfig();
    void CacheLuaConfig();
    void OnCallBack();
    void StartLoadLocalConfig();
    void OnAllLoaded();
    /// A step that only counts within the present session.
    CallBack Next(void (ResCacheManager::*step)());

    CallBack cacheCallBack;
    int session_ = 0;
    bool isLoading_ = false;
    bool isCacheTable = false;
};
