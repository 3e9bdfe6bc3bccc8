#include "update/ObbUpdateManager.h"

#include "platform/PelwinSdk.h"
#include "resources/storage/AssetsPath.h"

void ObbUpdateManager::StartCheckObb() {
    SetFailedDes("the expansion file can't be downloaded");
    DownLoadFailed = true;
}

std::string ObbUpdateManager::GetObbUrl() const {
    const std::string path = AssetsPath::persistentDataPath();
    const std::size_t folder = path.find(AssetsPath::ANDROID);
    return folder == std::string::npos ? path : path.substr(0, folder + std::string_view(AssetsPath::ANDROID).size());
}

void ObbUpdateManager::RestartApplication(int delay) { PelwinSdk::Instance().ReStartGame(delay); }

std::string ObbUpdateManager::FailedDes() const {
    const std::lock_guard lock(mutex_);
    return failedDes_;
}

void ObbUpdateManager::SetFailedDes(std::string text) {
    const std::lock_guard lock(mutex_);
    failedDes_ = std::move(text);
}
