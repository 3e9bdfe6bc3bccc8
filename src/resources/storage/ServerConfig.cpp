#include "resources/storage/ServerConfig.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/device/Web.h"
#include "logic/support/Debug.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/Loader.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

using ClientLogic::Debug;
using Com::Res::Loader;

namespace {

struct Answers {
    std::unordered_map<std::string, std::string> m_GameConfigMap;
    bool IsLoaded = false; // the update server has answered since it was last to be asked again
};
base::StaticSlot<Answers, base::ResetStage::Resources> answers;

/// The trimmed answer; nothing, with a warning in the log, for a request that failed.
std::optional<std::string> ReadAnswer(const std::string& url, const engine::WebRequest* www) {
    if (!www) {
        Debug::LogWarningFormat("www is null url:{0}", url);
        return {};
    }
    if (!www->Error().empty()) {
        Debug::LogWarningFormat("www is error:{0},{1}", url, www->Error());
        return {};
    }
    std::string text(base::Trim(www->Bytes()));
    if (text.empty()) Debug::LogWarningFormat("www data is null:{0}", url);
    return text;
}

/// A server that is out of order, or a network that wants a login first, answers with a page.
bool IsPage(std::string_view text) { return text.find('<') != std::string_view::npos; }

constexpr int MaxThreadNum = 16;

std::string FirstOf(std::string preferred, std::string other) { return preferred.empty() ? other : preferred; }

} // namespace

void ServerConfig::StartLoadGameConfig(const std::string& url, CallBack callBack) {
    Loader::Instance()->StartLoad(url, [url, callBack](const base::Variant&, engine::WebRequest* www) {
        OnDowloadConfig(url, www);
        callBack();
    });
}

void ServerConfig::OnDowloadConfig(const std::string& url, engine::WebRequest* www) {
    const auto text = ReadAnswer(url, www);
    if (text && !text->empty()) SetGameConfig(*text);
}

void ServerConfig::SetGameConfig(std::string_view text) {
    auto& values = answers.Get().m_GameConfigMap;
    values.clear();
    const std::string region = GameConfig::REGION_ID.Get();
    const std::pair<std::string, Text*> settings[] = {{region == "0" ? "MAIN_URL" : "MAIN_URL" + region, &MAIN_URL},
                                                      {"NOTICE_URL", &NOTICE_URL},
                                                      {"OPEN_DJ", &OPEN_DJ}};
    for (const std::string& line : base::Split(text, "\n")) {
        const std::vector<std::string> parts = base::Split(line, "=");
        if (parts.size() < 2) continue;
        const std::string key(base::Trim(parts[0])), value(base::Trim(parts[1]));
        if (!key.empty() && !value.empty()) values.try_emplace(key, value);
        for (const auto& [name, setting] : settings)
            if (key == name) *setting = value;
    }
}

std::string ServerConfig::GetGameConfig(std::string_view key, std::string_view fallback) {
    const auto& values = answers.Get().m_GameConfigMap;
    const auto found = values.find(std::string(key));
    return found == values.end() ? std::string(fallback) : found->second;
}

void ServerConfig::StartDownLoadResUpdate(const std::string& url, CallBack callBack, bool reLoad) {
    if (reLoad) answers.Get().IsLoaded = false;
    if (answers.Get().IsLoaded && callBack) return callBack();
    Loader::Instance()->StartLoad(url, [url, callBack](const base::Variant&, engine::WebRequest* www) {
        OnResInfoUrl(url, www);
        callBack();
    });
}

void ServerConfig::OnResInfoUrl(const std::string& url, engine::WebRequest* www) {
    const auto text = ReadAnswer(url, www);
    if (!text) return;
    if (IsPage(*text)) return Debug::LogWarningFormat("www answers with a page:{0}", url);
    ResUpdateInfo info = resUpdateInfo.Get();
    if (text->empty()) {
        info.serverlist_url =
            MAIN_URL.Get() + "?p=I&c=Server&a=getServer&gi=" + engine::Web::Escape(GameConfig::PLATFORM_ID.Get());
        resUpdateInfo = info;
        return;
    }
    const std::vector<std::string> fields = base::Split(*text, "|");
    const auto take = [&](std::size_t place, std::string& target) {
        if (place >= fields.size()) return;
        const std::string_view address = base::Trim(fields[place]);
        const bool isAllowed = &target == &info.app_url ? IsStoreAddress(address) : engine::Web::IsWebAddress(address);
        if (address.empty() || isAllowed)
            target = address;
        else
            Debug::LogWarningFormat("field {0} of the answer is no web address:{1}", place + 1, url);
    };
    const auto takeNumber = [&](std::size_t place, int& target, int fallback) {
        if (place < fields.size()) target = base::ParseInt32(fields[place]).value_or(fallback);
    };
    info.ignoreVer = base::ToLower(base::Trim(fields[0])) == "true";
    takeNumber(1, info.debug, 0);
    take(2, info.res_url);
    take(2, info.standby_res_url);
    take(3, info.serverlist_url);
    take(4, info.app_url);
    takeNumber(5, info.app_mask, 0);
    take(6, info.standby_res_url);
    takeNumber(7, info.ThreadNum, 1);
    info.ThreadNum = std::clamp(info.ThreadNum, 1, MaxThreadNum);
    resUpdateInfo = info;
    Debug::LogFormat("server res data:{0} ", *text);
    Debug::SetLogTypeEx(info.debug);
    answers.Get().IsLoaded = true;
}

void ServerConfig::StartDownLoadServerList(std::function<void(const std::string& text)> function) {
    const std::string url = GetServerListUrl() + "&" + AssetsPath::GetTimePath("yyyymmddhhmmss");
    Loader::Instance()->StartLoad(url, [url, function](const base::Variant&, engine::WebRequest* www) {
        if (!www) return Debug::LogWarning("www is null!", url);
        if (!www->Error().empty()) return Debug::LogWarning("www is error!", www->Error(), url);
        const std::string text(base::Trim(www->Bytes()));
        if (text.empty()) return Debug::LogWarning("www data is null!", url);
        function(text);
    });
}

std::string ServerConfig::GetResUpdateUrl() {
    std::string url = FirstOf(resUpdateInfo.Get().res_url, MAIN_URL.Get());
    Debug::Log("Use ResUrl ", url);
    return url;
}
std::string ServerConfig::GetServerListUrl() { return FirstOf(resUpdateInfo.Get().serverlist_url, MAIN_URL.Get()); }
std::string ServerConfig::GetAppUpdateUrl() { return FirstOf(resUpdateInfo.Get().app_url, MAIN_URL.Get()); }

bool ServerConfig::IsStoreAddress(std::string_view address) {
    const std::string scheme = base::ToLower(address.substr(0, address.find(':')));
    const auto isPlain = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-' || c == '.' || c == '+';
    };
    constexpr std::string_view intoTheDevice[] = {"file", "content", "javascript", "data", "intent"};
    return scheme.size() < address.size() && !scheme.empty() && scheme.front() >= 'a' &&
           std::ranges::all_of(scheme, isPlain) && std::ranges::find(intoTheDevice, scheme) == std::end(intoTheDevice);
}
