#pragma once

#include "app/foundation/SingletonKemo.h"
#include "base/Delegate.h"

#include <string>
#include <vector>

/// Brings what the package holds of versions, records and lists into the private storage, where updates change it.
/// Nothing is copied yet: the versions are those of the package.
class ResCopyManager : public Com::Base::BaseSingletonKemo<ResCopyManager> {
public:
    using CallBack = base::Delegate<void()>;

    /// Reads the installed versions, and copies first when the package is newer.
    void CheckNeedCopyStream(CallBack callback) { callback(); }
    /// The same once the update server has answered.
    void StartCopyRes(CallBack callback) { callback(); }
    /// The versions of the package.
    void LoadStrVersion(CallBack callback);
    /// When they are still missing.
    void TryLoadVersion();

    bool CopyError = false;
    std::vector<std::string> CopyErrorList; // one text for each file
};
