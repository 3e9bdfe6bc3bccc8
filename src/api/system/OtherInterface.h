#pragma once

#include <string>

namespace LuaInterfaces {

/// Small helpers of the scripts.
struct OtherInterface {
    static std::string GetPlatformID();
    /// -1 for what is no 32-bit number.
    static int StrToInt(const std::string& str);

    static std::string GetAppVersion();
    static std::string GetResVersion();
    static std::string GetMainUrl();
    static std::string GetNoticeUrl();
    static std::string GetServerListUrl();
};

} // namespace LuaInterfaces
