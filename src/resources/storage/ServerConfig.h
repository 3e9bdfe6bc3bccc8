#pragma once

#include "base/Delegate.h"
#include "base/SharedValue.h"

#include <string>
#include <string_view>

namespace engine {
class WebRequest;
}
/// What the update server says of itself and of the resources. What an answer leaves out keeps its earlier value.
struct ResUpdateInfo {
    bool ignoreVer = false;
    int debug = 0; // see Debug::SetLogTypeEx
    std::string res_url, serverlist_url, standby_res_url, app_url;
    int ThreadNum = 1;
    int app_mask = 0;
};

/// The client's configuration, from "GameConfig.txt" and from the update server. Addresses and versions may be asked
/// for on any thread.
class ServerConfig {
public:
    using CallBack = base::Delegate<void()>;
    using Text = base::SharedValue<std::string>;

    static inline Text MAIN_URL{""}; // of the update server, the start of every query
    static inline Text NOTICE_URL{""};
    static inline Text OPEN_DJ{"0"};
    static inline Text LocalAppVersion{""}, LocalResVersion{""};
    static inline Text ServerAppVersion{""}, ServerResVersion{""};

    // Both always call back; what can't be had is logged, and the values stay as they are.
    static void StartLoadGameConfig(const std::string& url, CallBack callBack);
    /// At once when there was an answer already, unless it has to be asked for again.
    static void StartDownLoadResUpdate(const std::string& url, CallBack callBack, bool reLoad);
    /// Hands the text of the server list over. Nothing is heard when that fails.
    static void StartDownLoadServerList(std::function<void(const std::string& text)> function);

    // The answers to the two. Null for a request that could not be started.
    static void OnDowloadConfig(const std::string& url, engine::WebRequest* www);
    static void OnResInfoUrl(const std::string& url, engine::WebRequest* www);

    /// Lines "KEY=VALUE"; the first value of a key counts, but the last one for the addresses and switches above.
    static void SetGameConfig(std::string_view text);
    /// The fallback for a key that is missing or empty.
    static std::string GetGameConfig(std::string_view key, std::string_view fallback = {});
    static void ChangeMainURL(std::string url) { MAIN_URL = std::move(url); }

    static int GetDebug() { return resUpdateInfo.Get().debug; }
    static bool GetIgnoreVer() { return resUpdateInfo.Get().ignoreVer; }
    static int GetAppMask() { return resUpdateInfo.Get().app_mask; }
    static int GetFirstPackUpdateThredNum() { return resUpdateInfo.Get().ThreadNum; }
    static std::string GetResUpdateUrl();
    static std::string GetServerListUrl();
    static std::string GetAppUpdateUrl();
    /// Whether a new program can be had there. Stores have schemes of their own; those that reach into the device don't
    /// count.
    static bool IsStoreAddress(std::string_view address);

private:
    static inline base::SharedValue<ResUpdateInfo> resUpdateInfo{{}};
};
