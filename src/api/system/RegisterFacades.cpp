/*
 * Publishes native functions to the scripts under three module names: accounts, system and other.
 * The account functions are bound here directly, while the system and other modules are first
 * filled by their Register functions and then get the rest of their entries here. The resource
 * manager's registration closes the run and takes the state itself. The names in quotes are what
 * scripts call, so changing one breaks the scripts that use it, even though the C++ still
 * compiles.
 */
#include "api/Register.h"
#include "api/system/AccountInterface.h"
#include "api/system/OtherInterface.h"
#include "api/system/SystemGroups.h"
#include "api/system/SystemInterface.h"
#include "platform/PelwinSdk.h"
#include "resources/storage/ServerConfig.h"
#include "script/binding/State.h"

using namespace LuaInterfaces;
using script::Over;

void RegisterFacades(script::State& state) {
    using Login = void(const std::string&, const std::string&);
    // AccountLogin has two overloads, so its address alone would be ambiguous; Over picks one by
    // its signature. Both share one script name: a call without arguments uses the stored account,
    // and one with two strings uses those. CallOffLogin is not in this list and so is for native
    // callers. StatisticsUrlRequest does nothing, but its entry lets scripts call the name without
    // an error.
    state.GetModule("LuaInterfaces.AccountInterface")
        .Function("SelectServer", &AccountInterface::SelectServer)
        .Function("SaveHasServer", &AccountInterface::SaveHasServer)
        .Function("GetHasServerId", &AccountInterface::GetHasServerId)
        .Function("GetServerId", &AccountInterface::GetServerId)
        .Function("GetUserName", &AccountInterface::GetUserName)
        .Function("GetPassWord", &AccountInterface::GetPassWord)
        .Function("SetCharGUID", &AccountInterface::SetCharGUID)
        .Function("GetCharGUID", &AccountInterface::GetCharGUID)
        .Function("RegAccountLogin", &AccountInterface::RegAccountLogin)
        .Function("AccountLogin", Over<void()>(&AccountInterface::AccountLogin),
                  Over<Login>(&AccountInterface::AccountLogin))
        .Function("RandRegAccount", &AccountInterface::RandRegAccount)
        .Function("NetStop", &AccountInterface::NetStop)
        .Function("OnAccountCreate", &AccountInterface::OnAccountCreate)
        .Function("OnAccountEnterGame", &AccountInterface::OnAccountEnterGame)
        .Function("ShowRoleChoose", &AccountInterface::ShowRoleChoose)
        .Function("OnChangeRole", &AccountInterface::OnChangeRole)
        .Function("OnClickRole", &AccountInterface::OnClickRole)
        .Function("OnReturnLogin", &AccountInterface::OnReturnLogin)
        .Function("GetRandomName", &AccountInterface::GetRandomName)
        .Function("ShowFashion", &AccountInterface::ShowFashion)
        .Function("ShowWeapon", &AccountInterface::ShowWeapon)
        .Function("PlayCameraPath", &AccountInterface::PlayCameraPath)
        .Function("EnableOldCreatRoleProcess", &AccountInterface::EnableOldCreatRoleProcess)
        .Function("PlayStory", &AccountInterface::PlayStory)
        .Function("StatisticsUrlRequest", &AccountInterface::StatisticsUrlRequest);

    // One module is filled from four places: the three groups and the chain below them. Look
    // through all of them before adding a name, so that it isn't registered twice.
    script::Module system = state.GetModule("LuaInterfaces.SystemInterface");
    RegisterSystemSettings(system);
    RegisterSystemValues(system);
    RegisterSystemTuning(system);
    // The two lambdas give GetGameConfig one script name with one or two strings, the second being
    // passed on as other. The remaining entries bind the functions of SystemInterface as they are,
    // so a change to one of their signatures changes what scripts have to pass.
    system
        .Function(
            "GetGameConfig", [](const std::string& key) { return SystemInterface::GetGameConfig(key); },
            [](const std::string& key, const std::string& other) { return SystemInterface::GetGameConfig(key, other); })
        .Function("GetRunPlatform", &SystemInterface::GetRunPlatform)
        .Function("SdkInit", &SystemInterface::SdkInit)
        .Function("GetPelwinSdk", &SystemInterface::GetPelwinSdk)
        .Function("SdkLogin", &SystemInterface::SdkLogin)
        .Function("HotfixCheck", &SystemInterface::HotfixCheck)
        .Function("ReLogin", &SystemInterface::ReLogin)
        .Function("SetDebugServer", &SystemInterface::SetDebugServer)
        .Function("GetGameChanel", &SystemInterface::GetGameChanel)
        .Function("SdkPay", &SystemInterface::SdkPay)
        .Function("GetSmsCode", &SystemInterface::GetSmsCode)
        .Function("VeritySmsCode", &SystemInterface::VeritySmsCode)
        .Function("MD5Encrypt", &SystemInterface::MD5Encrypt)
        .Function("GetPWD", &SystemInterface::GetPWD)
        .Function("CreateSdkOrderID", &SystemInterface::CreateSdkOrderID)
        .Function("ChangeMainURL", &SystemInterface::ChangeMainURL)
        .Function("StartDownLoadResUpdate", &SystemInterface::StartDownLoadResUpdate)
        .Function("CheckResource", &SystemInterface::CheckResource)
        .Function("IsOpenDj", &SystemInterface::IsOpenDj)
        .Function("GetTailPackDownLoadSize", &SystemInterface::GetTailPackDownLoadSize)
        .Function("GetTailPackTotalDownLoadSize", &SystemInterface::GetTailPackTotalDownLoadSize)
        .Function("GetTailPackThreadNum", &SystemInterface::GetTailPackThreadNum)
        .Function("IsTailPackDownLoadComplete", &SystemInterface::IsTailPackDownLoadComplete)
        .Function("GetPackType", &SystemInterface::GetPackType)
        .Function("StartUpdateTailPack", &SystemInterface::StartUpdateTailPack)
        .Function("StopUpdateTailPack", &SystemInterface::StopUpdateTailPack)
        .Function("IsOpenTailUpdate", &SystemInterface::IsOpenTailUpdate)
        .Function("ReStartMgr", &SystemInterface::ReStartMgr)
        .Function("GameReturnCheckPatchUpdate", &SystemInterface::GameReturnCheckPatchUpdate);

    // The module needs a name of its own because the groups take it by non-const reference, to
    // which a temporary can't bind. They add the values, the session and the console to it, and
    // the chain after them adds the functions of OtherInterface.
    script::Module other = state.GetModule("LuaInterfaces.OtherInterface");
    RegisterOtherValues(other);
    RegisterOtherSession(other);
    RegisterOtherConsole(other);
    other.Function("GetPlatformID", &OtherInterface::GetPlatformID)
        .Function("StrToInt", &OtherInterface::StrToInt)
        .Function("GetAppVersion", &OtherInterface::GetAppVersion)
        .Function("GetResVersion", &OtherInterface::GetResVersion)
        .Function("GetMainUrl", &OtherInterface::GetMainUrl)
        .Function("GetNoticeUrl", &OtherInterface::GetNoticeUrl)
        .Function("GetServerListUrl", &OtherInterface::GetServerListUrl)
        .Function("GetServerListData", [](const script::LuaFunction& function) {
            // The download may end after the script's call has returned, so the callback holds its
            // own copy of the script function. The text is handed on as it comes, without the
            // trimming that GetUrlInfo does.
            ServerConfig::StartDownLoadServerList([function](const std::string& text) { function.Call(text); });
        });

    // This gets the state and not one of the modules above, so it doesn't depend on the handles
    // made here.
    RegisterResManager(state);
}
