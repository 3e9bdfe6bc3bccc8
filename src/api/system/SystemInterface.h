#pragma once

#include "script/binding/Reference.h"

#include <cstdint>
#include <optional>
#include <string>

class PelwinSdk;

namespace LuaInterfaces {

/// The system as scripts see it: its configuration, the publisher's SDK, and the update of the resources.
struct SystemInterface {
    /// A value of "GameConfig.txt"; the default for one that is missing or empty.
    static std::string GetGameConfig(const std::string& key, const std::string& define_str = {});
    /// The engine's number of the platform: 11 is Android.
    static int GetRunPlatform();

    // The publisher's SDK.
    static void SdkInit();
    static PelwinSdk* GetPelwinSdk();
    static void SdkLogin();
    static void HotfixCheck();
    static void ReLogin();
    static void SetDebugServer(bool isDebug);
    static std::optional<std::string> GetGameChanel();
    static void SdkPay(const std::string& product, const std::string& amount, const std::string& google_sku,
                       const std::string& cp_order_id, const std::string& ctext);
    static void GetSmsCode(const std::string& phone_str);
    static void VeritySmsCode(const std::string& phone_str, const std::string& code_str);

    /// 32 upper-case digits; nothing for an empty text.
    static std::string MD5Encrypt(const std::string& input);
    /// The game password that belongs to an account of the publisher.
    static std::string GetPWD(const std::string& input);
    /// 19 digits, never the same ones.
    static std::string CreateSdkOrderID();

    // The update of the resources.
    static void ChangeMainURL(const std::string& url);
    static void StartDownLoadResUpdate(const script::LuaFunction& luafunc, bool reLoad);
    static void CheckResource() {}
    static bool IsOpenDj();
    static float GetTailPackDownLoadSize();
    static float GetTailPackTotalDownLoadSize();
    static int GetTailPackThreadNum();
    static bool IsTailPackDownLoadComplete();
    static int GetPackType();
    static void StartUpdateTailPack();
    static void StopUpdateTailPack();
    static bool IsOpenTailUpdate();
    /// Ends the managers of the boot, or starts the update check again, at the game manager's next look.
    static void ReStartMgr(bool isDestoryMgr, bool isRestartMgr);
    static void GameReturnCheckPatchUpdate(bool isShowUpdatePanel, bool isForceRestart);
};

} // namespace LuaInterfaces
