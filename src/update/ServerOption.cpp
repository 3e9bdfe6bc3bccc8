#include "update/ServerOption.h"

#include "base/Numbers.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/device/Web.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/Loader.h"
#include "resources/storage/ServerConfig.h"

#include <unordered_map>

namespace {
using Options = std::unordered_map<std::string, std::string>;
base::StaticSlot<Options, base::ResetStage::Resources> m_OptionList;

int ToRequestNum(std::string_view text) {
    const int number = base::ParseInt32(text).value_or(0);
    return number < 1 ? ServerOption::DefaultHttpRequestNum : number;
}
} // namespace

void ServerOption::InitServerOption(CallBack callBack) {
    const std::string url = ServerConfig::GetResUpdateUrl() + AssetsPath::PlatformPath() +
                            "Options.txt?v=" + std::to_string(ClientLogic::TimeAPI::GetTime());
    Com::Res::Loader::Instance()->StartLoad(url, [url, callBack](const base::Variant&, engine::WebRequest* www) {
        const std::string error = www ? www->Error() : "no request";
        const std::string_view text = base::Trim(error.empty() ? www->Bytes() : error);
        if (!error.empty() || text.empty() || text.starts_with('<')) // a page stands for an error
            ClientLogic::Debug::LogWarningFormat("Server lose Options.txt,please check,www url:{0}www error:{1}", url,
                                                 error);
        else
            Parse(text);
        callBack();
    });
}

void ServerOption::Parse(std::string_view text) {
    Options& options = m_OptionList.Get();
    options.clear();
    for (const std::string& line : base::Split(text, "\n")) {
        const std::vector<std::string> parts = base::Split(line, "=");
        if (parts.size() < 2) continue;
        const std::string key(base::Trim(parts[0])), value(base::Trim(parts[1]));
        options.try_emplace(key, value);
        if (key == "SHOW_PATCH_UPDATE_SIZE") m_IsShowPatchUpdateSize = value == "1";
        if (key == "USE_NEW_PATCH_UPDATE") m_IsUseNewPatchUpdate = value == "1";
        if (key == "USE_BACK_GROUND_THREADNUM") m_IsUseBackGroundThreadNum = value == "1";
        if (key == "HTTP_REQUEST_NUM") m_HttpRequestNum = ToRequestNum(value);
    }
}

std::string ServerOption::GetValueByKey(std::string_view key, std::string_view defaultValue) {
    const Options& options = m_OptionList.Get();
    const auto found = options.find(std::string(key));
    return found == options.end() ? std::string(defaultValue) : found->second;
}
