#pragma once

#include "common/objects/Singleton.h"
#include "platform/NativeCall.h"
#include "script/binding/Reference.h"

#include <cstdint>
#include <optional>
#include <string>

/// The publisher's SDK, which lives on the device's native side. It answers with messages to the node "GameManager".
/// What fails there is logged; a call with a result then gives 0, false or no text.
class PelwinSdk : public Common::Singleton<PelwinSdk>, public base::Tracked {
public:
    using Text = std::optional<std::string>;

    /// Until here, or the first call with a result, calls without one are dropped.
    void Init();

    void Login() { Call("Login"); }
    void ReLogin() { Call("SetAutoLoginStauts"); }
    void DoHotfixCheck() { Call("HotfixCheck"); }
    void Pay(const std::string& product, const std::string& amount, const std::string& google_sku,
             const std::string& cp_order_id, const std::string& ctext) {
        Call("SdkPay", product, amount, google_sku, cp_order_id, ctext);
    }
    void GetSmsCode(const std::string& phone_str) { Call("GetSmsCode", phone_str); }
    void VeritySmsCode(const std::string& roleid, const std::string& phone_str, const std::string& code_str) {
        Call("VeritySmsCode", roleid, phone_str, code_str);
    }
    void SetCharGUID(const std::string& char_guid) { Call("SetCharGUID", char_guid); }
    void SetServerID(const std::string& server_id) { Call("SetWroldID", server_id); }
    void SetSdkUID(const std::string& uid) { Call("SetSdkUID", uid); }
    void InitTessuServiceInfo() { Call("InitTessuServiceInfo"); }
    /// The time in seconds.
    void InitUserTrack(const std::string& user_name, const std::string& user_level, std::int64_t server_time) {
        Call("InitUserTrack", user_name, user_level, server_time);
    }
    void QuestTrackBegin(const std::string& mission_id) { Call("QuestTrackBegin", mission_id); }
    void QuestTrackEnd(const std::string& mission_id) { Call("QuestTrackEnd", mission_id); }
    void QuestTrackFail(const std::string& mission_id, const std::string& cause) {
        Call("QuestTrackFail", mission_id, cause);
    }
    /// Seconds.
    void ReStartGame(int delay) { Call("DoRestartApp", delay); }

    Text GetSdkUID() { return CallResult<Text>("GetSdkUID"); }
    Text GetCurrentChanelID() { return CallResult<Text>("GetCurrentChanelID"); }
    Text GetDeviceUniqueID() { return CallResult<Text>("GetDeviceUniqueID"); }
    Text GetGetNetInfo() { return CallResult<Text>("GetNetInfo"); }
    Text GetGameID() { return CallResult<Text>("getGameID"); }
    Text GetGameChannel() { return CallResult<Text>("GetGameChannel"); }

    // Methods that only scripts know. Those with a result get no argument for an empty text.
    void CallSDKFunc(const std::string& methodName, const std::string& data) { Call(methodName, data); }
    bool CallBoolFunc(const std::string& methodName, const std::string& data) {
        return CallFunc<bool>(methodName, data);
    }
    int CallIntFunc(const std::string& methodName, const std::string& data) { return CallFunc<int>(methodName, data); }
    float CallFloatFunc(const std::string& methodName, const std::string& data) {
        return CallFunc<float>(methodName, data);
    }
    Text CallStringFunc(const std::string& methodName, const std::string& data) {
        return CallFunc<Text>(methodName, data);
    }

    bool IsLoginSuccess() const { return m_IsLoginSuccess; }
    /// A success shows the update panel, when that waits for it.
    void SetIsLoginSuccess(bool is_res);
    void SetUUID(std::string uid) { UUID = std::move(uid); }
    const std::string& GetUUID() const { return UUID; }

    /// Gets the results of the SDK that only scripts understand.
    void RegisterCallbackFunc(script::LuaFunction func) { m_CallBackFunc = std::move(func); }
    void CallGameFunc(const std::string& func_data);

    bool GetDebugServer() const { return IsReviewServer; }
    void SetDebugServer(bool isDebug) { IsReviewServer = isDebug; }
    bool GetDebug() const { return m_IsDebug; }
    void SetDebug(bool isDebug) { m_IsDebug = isDebug; }

    // The package is never split by the publisher.
    bool IsSplitPackage() const { return false; }
    bool IsDownloadFinished() const { return false; }
    int GetTotalSize() const { return 0; }
    int GetCurrentDlSize() const { return 0; }

private:
    template<class... A>
    void Call(const std::string& method, const A&... arguments) {
        if (jo) GuardNative([&] { jo->Call(method, arguments...); });
    }
    template<class R, class... A>
    R CallResult(const std::string& method, const A&... arguments) {
        R result{};
        GuardNative([&] { result = Activity().Call<R>(method, arguments...); });
        return result;
    }
    template<class R>
    R CallFunc(const std::string& method, const std::string& data) {
        return data.empty() ? CallResult<R>(method) : CallResult<R>(method, data);
    }
    engine::NativeObject& Activity();

    std::optional<engine::NativeObject> jo; // the program's activity
    script::LuaFunction m_CallBackFunc;
    std::string UUID;
    bool m_IsLoginSuccess = false, IsReviewServer = false, m_IsDebug = false;
};
