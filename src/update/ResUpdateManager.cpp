#include "update/ResUpdateManager.h"

#include "app/util/FileIO.h"
#include "resources/storage/AssetsPath.h"
#include "update/ServerConfig.h"

namespace {
void SaveVersion(const char* file, ServerConfig::Text& local, const std::string& version) {
    Utility::FileIO::WriteFileWithoutBom(version, AssetsPath::persistentDataPath() + AssetsPath::PlatformPath() + file);
    local = version;
}
} // namespace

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
