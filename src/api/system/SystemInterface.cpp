/*
 * Gives scripts a flat set of static functions over the SDK, the server configuration, the
 * resource update and the game manager. No state is kept here: a call fetches the object it needs,
 * passes its arguments on and converts the result where a script needs a plainer type, such as an
 * enum to a number or a size to a float. Callbacks from scripts are copied into the lambda that is
 * handed on, so they outlive the call that brought them.
 */
#include "api/system/SystemInterface.h"

#include "app/boot/GameManager.h"
#include "app/boot/LuaHelper.h"
#include "base/Random.h"
#include "engine/device/Application.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/session/LogicClient.h"
#include "logic/support/EncryptAPI.h"
#include "platform/Account.h"
#include "platform/PelwinSdk.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/ServerConfig.h"
#include "update/ResUpdateManager.h"

namespace LuaInterfaces {

namespace {
PelwinSdk& Sdk() { return PelwinSdk::Instance(); }
ResUpdateManager& Update() { return ResUpdateManager::Instance(); }
// Looked up at each use and not kept, because the manager may not exist yet; Deref names it in the
// error for that case.
GameManager& Game() { return base::Deref(LuaHelper::GetGameManager(), "game manager"); }
} // namespace

std::string SystemInterface::GetGameConfig(const std::string& key, const std::string& define_str) {
    return ServerConfig::GetGameConfig(key, define_str);
}
int SystemInterface::GetRunPlatform() { return static_cast<int>(engine::Application::Get().platform); }

void SystemInterface::SdkInit() { Sdk().Init(); }
PelwinSdk* SystemInterface::GetPelwinSdk() { return &Sdk(); }
void SystemInterface::SdkLogin() { Sdk().Login(); }
void SystemInterface::HotfixCheck() { Sdk().DoHotfixCheck(); }
void SystemInterface::ReLogin() { Sdk().ReLogin(); }
void SystemInterface::SetDebugServer(bool isDebug) { Sdk().SetDebugServer(isDebug); }
std::optional<std::string> SystemInterface::GetGameChanel() { return Sdk().GetGameChannel(); }
void SystemInterface::SdkPay(const std::string& product, const std::string& amount, const std::string& google_sku,
                             const std::string& cp_order_id, const std::string& ctext) {
    Sdk().Pay(product, amount, google_sku, cp_order_id, ctext);
}
void SystemInterface::GetSmsCode(const std::string& phone_str) { Sdk().GetSmsCode(phone_str); }
void SystemInterface::VeritySmsCode(const std::string& phone_str, const std::string& code_str) {
    // The player's GUID goes first, as decimal text, so the logic player must already carry the
    // GUID that the code is to be checked for.
    Sdk().VeritySmsCode(std::to_string(ClientLogic::LogicPlayer().GetCharGUID()), phone_str, code_str);
}

std::string SystemInterface::MD5Encrypt(const std::string& input) { return ClientLogic::EncryptAPI::MD5Encrypt(input); }
std::string SystemInterface::GetPWD(const std::string& input) { return Account::DerivePassword(input); }
// The mask clears the top four bits and the OR sets them to 4. The number therefore lies between
// 4611686018427387904 and 5764607523034234879, which keeps it positive in a signed 64-bit integer
// and 19 digits long.
std::string SystemInterface::CreateSdkOrderID() {
    // The first 8 bytes of a random GUID; its version stands in the last of them.
    return std::to_string((base::Random::Unique() & 0x0fffffffffffffff) | 0x4000000000000000);
}

void SystemInterface::ChangeMainURL(const std::string& url) { ServerConfig::ChangeMainURL(url); }
void SystemInterface::StartDownLoadResUpdate(const script::LuaFunction& luafunc, bool reLoad) {
    ServerConfig::StartDownLoadResUpdate(
        AssetsPath::MainUrl(), [luafunc] { luafunc.Call(); }, reLoad);
}
// The setting is a text and is compared exactly: "1" opens it, while "true" or "01" counts as
// closed.
bool SystemInterface::IsOpenDj() { return ServerConfig::OPEN_DJ == "1"; }
// A float holds whole numbers exactly up to 16777216. Beyond that the size is rounded, so 16777217
// reads as 16777216; use it for showing progress, not for an exact comparison.
float SystemInterface::GetTailPackDownLoadSize() { return static_cast<float>(Update().DownLoadedSize); }
float SystemInterface::GetTailPackTotalDownLoadSize() { return static_cast<float>(Update().TotalDownLoadSize); }
int SystemInterface::GetTailPackThreadNum() { return Update().GetThreadMaxNum(); }
bool SystemInterface::IsTailPackDownLoadComplete() { return Update().TailDownLoadComplete; }
int SystemInterface::GetPackType() { return static_cast<int>(GameConfig::PackMod()); }
void SystemInterface::StartUpdateTailPack() { Update().StartUpdateTailPack(ServerConfig::GetResUpdateUrl(), false); }
void SystemInterface::StopUpdateTailPack() { Update().StopVesionCheckThreadProc(); }
bool SystemInterface::IsOpenTailUpdate() { return ResUpdateManager::IsTailUpdateOpen(); }
void SystemInterface::ReStartMgr(bool isDestoryMgr, bool isRestartMgr) {
    // Both flags are written on each call, so passing false takes back a request that the game
    // manager has not yet acted on.
    Game().isDestoryStartMgr = isDestoryMgr;
    Game().isReStartMgr = isRestartMgr;
}
void SystemInterface::GameReturnCheckPatchUpdate(bool isShowUpdatePanel, bool isForceRestart) {
    Game().GameReturnCheckUpdate(isShowUpdatePanel, isForceRestart);
}

} // namespace LuaInterfaces
