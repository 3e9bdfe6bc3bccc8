#pragma once

#include "base/Delegate.h"
#include "common/objects/SingletonKemo.h"
#include "engine/core/Routine.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class WebRequest;
}

/// Brings what the package holds of versions, records and lists into the private storage, where updates change it: at
/// the first start, after the package was replaced by a newer one, and when the private files are damaged. Reads the
/// versions of the package, the private storage and the update server into ServerConfig.
///
/// One copy runs at a time. Everything calls back, for better or worse; a version that can't be read stays as it was.
class ResCopyManager : public Com::Base::BaseSingletonKemo<ResCopyManager> {
public:
    using CallBack = base::Delegate<void()>;

    ResCopyManager() { Wants(EachFrame); }

    /// Reads the installed versions, and copies first when that is due.
    void CheckNeedCopyStream(CallBack callback);
    /// As CheckNeedCopyStream, once the update server has been asked for its addresses and versions.
    void StartCopyRes(CallBack callback);

    /// Copies, whatever is there.
    void CopyAnew(CallBack callback);

    void LoadStrVersion(CallBack callback);   // of the package
    void LoadLocalVersion(CallBack callback); // of the private storage
    /// Calls back as soon as the version of the resources is there.
    void LoadServerVersion(CallBack callback);
    /// Reads the versions of the package, when there are none yet.
    void TryLoadVersion();
    static bool IsVersion(std::string_view text);

    /// Empties the private storage. The player's preferences stay.
    void CleanSandBox(CallBack callBack);
    void StatisticsUrlRequest() {}

    bool CopyError = false;                 // for the rest of the run
    std::vector<std::string> CopyErrorList; // one text for each file
    bool IsDiskFull = false;                // the package isn't to blame for them

private:
    /// One file, by its name in both places.
    struct CopyInfo {
        std::string name;
        bool isBinaryFile = false;
    };

    void OnFrame() override;
    void CheckAppVersion();
    void OnPackagedVersion(const std::string& url, engine::WebRequest* www);
    void CopyFirstPack();
    void OnCopyFirstPack();
    void OnAllCopied();
    void Finish();
    engine::Routine CopyAndWriteFileFromWWW(std::vector<CopyInfo> files, CallBack done);
    /// Writes what has arrived. Gives the error, if there is one.
    std::string Store(const CopyInfo& file, const std::string& sourcePath);

    std::shared_ptr<engine::WebRequest> copyWWW;
    CallBack copyCallBack;
    std::vector<std::string> copied_; // what no update changes
    bool isAllWritten_ = true;        // of what the present copy could read
    bool isChecked_ = false;          // the private files are known to be whole
};
