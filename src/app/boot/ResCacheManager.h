#pragma once

#include "base/Delegate.h"
#include "common/objects/BaseKemoBehaviour.h"

/// Brings the configuration tables and the scripts into memory: the most needed ones while the client starts, the rest
/// while the player logs in.
class ResCacheManager : public Com::Base::BaseKemoBehaviour {
public:
    using CallBack = base::Delegate<void()>;

    void StartCache(CallBack callback);
    /// Once in a run.
    void StartLoadNewConfig();
    /// The next login loads the rest again.
    void CleanUp() { isCacheTable = false; }

private:
    void CacheLocalConfig();
    void CacheLuaConfig();
    void OnCallBack();
    void StartLoadLocalConfig();
    void OnAllLoaded();

    CallBack cacheCallBack;
    bool isCacheTable = false;
};
