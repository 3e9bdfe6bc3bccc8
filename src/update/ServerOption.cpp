/*
 * Fetches a text of key=value lines from the update server and keeps it in two forms: a map of the
 * pairs for lookups by name, and a few known keys as typed switches. The answer arrives in a
 * callback, which first notes whether it settles the matter, then parses the text, and calls the
 * caller back last, so that he can read the new values at once.
 */
#include "update/ServerOption.h"

#include "base/Numbers.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/ServerConfig.h"
#include "update/patch/UpdateFiles.h"

#include <unordered_map>

namespace {
using Options = std::unordered_map<std::string, std::string>;
base::StaticSlot<Options, base::ResetStage::Resources> m_OptionList;
} // namespace

void ServerOption::InitServerOption(CallBack callBack) {
    const std::string url = ServerConfig::GetResUpdateUrl() + AssetsPath::PlatformPath() + "Options.txt";
    UpdateFiles::Ask(UpdateFiles::CacheStamp()(url), [callBack](const UpdateFiles::Answer& answer) {
        // A missing file counts as known, since the server then has no options to tell. Any other
        // error sets this back to false, even after an earlier success.
        m_IsKnown = answer.error.empty() || answer.isMissing;
        if (answer.text.empty())
            ClientLogic::Debug::LogWarningFormat("Server lose Options.txt,please check,www url:{0}www error:{1}",
                                                 answer.url, answer.error);
        else
            Parse(answer.text);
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
        // Text that is no number becomes 0, and HttpDownload uses DefaultHttpRequestNum for a
        // value below 1.
        if (key == "HTTP_REQUEST_NUM") m_HttpRequestNum = base::ParseInt32(value).value_or(0);
    }
}

std::string ServerOption::GetValueByKey(std::string_view key, std::string_view defaultValue) {
    const Options& options = m_OptionList.Get();
    const auto found = options.find(std::string(key));
    return found == options.end() ? std::string(defaultValue) : found->second;
}
