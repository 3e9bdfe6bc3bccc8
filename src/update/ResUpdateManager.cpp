#include "update/ResUpdateManager.h"

#include "common/files/FileIO.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ServerConfig.h"
#include "update/ResCopyManager.h"

namespace {
void SaveVersion(const char* file, ServerConfig::Text& local, const std::string& version) {
    Utility::FileIO::WriteFileWithoutBom(version, AssetsPath::persistentDataPath() + AssetsPath::PlatformPath() + file);
    local = version;
}
} // namespace

void ResUpdateManager::StartPatchUpdate(const std::string& /*url*/) {
    for (std::atomic<bool>* flag : {&NetWorkDown, &IsNetWorkDownOverTime, &PatchUpdateComplete, &TailPackUpdateComplete,
                                    &DownLoadFailed, &NeedSaveVersion, &IsInTailDownLoading, &WaitDownLoad,
                                    &NeedReInitGameConfig, &WWWDownloadfail, &IsTailUpdate})
        *flag = false;
    NetWorkDownTime = 0;
    SetFailedDes({});
    if (!ServerConfig::ServerResVersion.Get().empty()) return CheckVersion();
    ResCopyManager::Instance()->LoadServerVersion([this] { CheckVersion(); });
}

void ResUpdateManager::CheckVersion() {
    const std::string server = ServerConfig::ServerResVersion.Get(), local = ServerConfig::LocalResVersion.Get();
    if (server.empty()) {
        SetFailedDes("the update server does not tell its version");
        ClientLogic::Debug::LogWarning("The update has failed: ", FailedDes());
        WWWDownloadfail = true;
        DownLoadFailed = true;
        return;
    }
    if (AssetsPath::CompareVersion(local, server))
        ClientLogic::Debug::LogWarningFormat("The server has resources {0}; the client keeps {1}", server, local);
    PatchUpdateComplete = true;
}

void ResUpdateManager::SaveAppVersion(const std::string& version) {
    SaveVersion(AssetsPath::APP_VERSION, ServerConfig::LocalAppVersion, version);
}
void ResUpdateManager::SaveResVersion(const std::string& version) {
    SaveVersion(AssetsPath::RES_VERSION, ServerConfig::LocalResVersion, version);
}
void ResUpdateManager::SaveServerVersion() {
    SaveAppVersion(ServerConfig::ServerAppVersion.Get());
    SaveResVersion(ServerConfig::ServerResVersion.Get());
}

void ResUpdateManager::ClearTailUpdateData() {
    const std::lock_guard lock(mutex_);
    tailPackNeedInitList_.clear();
    TailPackInitedList.clear();
}

std::string ResUpdateManager::FailedDes() const {
    const std::lock_guard lock(mutex_);
    return failedDes_;
}
void ResUpdateManager::SetFailedDes(std::string text) {
    const std::lock_guard lock(mutex_);
    failedDes_ = std::move(text);
}

std::vector<std::string> ResUpdateManager::TailPackNeedInitList() const {
    const std::lock_guard lock(mutex_);
    return tailPackNeedInitList_;
}
void ResUpdateManager::AddTailPackNeedInit(std::string name) {
    const std::lock_guard lock(mutex_);
    tailPackNeedInitList_.push_back(std::move(name));
}
