#include "update/ResCopyManager.h"

#include "base/Text.h"
#include "engine/Web.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/Loader.h"
#include "update/ServerConfig.h"

void ResCopyManager::LoadStrVersion(CallBack callback) {
    const auto left = std::make_shared<int>(2);
    const auto load = [&](const char* file, ServerConfig::Text* version) {
        const std::string url =
            AssetsPath::PackPath() + AssetsPath::GetNewPath(AssetsPath::PlatformPath()) + AssetsPath::GetNewPath(file);
        Com::Res::Loader::Instance()->StartLoad(url, [=](const base::Variant&, engine::WebRequest* www) {
            if (www && www->Error().empty()) {
                const std::string text(base::Trim(www->Bytes()));
                *version = AssetsPath::IsEncryptPath(url) ? AssetsPath::DecryptionString(text) : text;
            }
            if (--*left == 0) callback();
        });
    };
    load(AssetsPath::RES_VERSION, &ServerConfig::LocalResVersion);
    load(AssetsPath::APP_VERSION, &ServerConfig::LocalAppVersion);
}

void ResCopyManager::TryLoadVersion() {
    if (ServerConfig::LocalAppVersion.Get().empty()) LoadStrVersion({});
}
