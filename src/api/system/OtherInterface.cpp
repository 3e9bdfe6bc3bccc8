/*
 * Gives scripts the platform id, the versions and the addresses from the stored configuration, and
 * turns text into numbers. Nothing is kept here: each call asks the configuration again.
 */
#include "api/system/OtherInterface.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/ServerConfig.h"

namespace LuaInterfaces {

std::string OtherInterface::GetPlatformID() { return GameConfig::PLATFORM_ID.Get(); }
// The text "-1" gives -1 too, so a script can't tell it from a failure.
int OtherInterface::StrToInt(const std::string& str) { return base::ParseInt32(str).value_or(-1); }

std::string OtherInterface::GetAppVersion() { return ServerConfig::LocalAppVersion.Get(); }
std::string OtherInterface::GetResVersion() { return ServerConfig::LocalResVersion.Get(); }
std::string OtherInterface::GetMainUrl() { return ServerConfig::MAIN_URL.Get(); }
std::string OtherInterface::GetNoticeUrl() { return ServerConfig::NOTICE_URL.Get(); }
std::string OtherInterface::GetServerListUrl() { return ServerConfig::GetServerListUrl(); }

} // namespace LuaInterfaces
