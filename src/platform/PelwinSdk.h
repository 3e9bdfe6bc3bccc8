#pragma once

#include "app/foundation/Singleton.h"
#include "engine/NativeBridge.h"
#include "script/binding/Reference.h"

#include <optional>
#include <string>

/// The publisher's SDK, which lives on the device's native side. It answers with messages to the node "GameManager".
/// What fails there is logged; a call with a result then gives an empty one.
class PelwinSdk : public Common::Singleton<PelwinSdk> {
public:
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
    /// Seconds.
    void ReStartGame(int delay) { Call("DoRestartApp", delay); }

    std::string GetSdkUID() { return CallResult<std::string>("GetSdkUID"); }
    std::string GetDeviceUniqueID() { return CallResult<std::string>("GetDeviceUniqueID"); }
    std::string GetGetNetInfo() { return CallResult<std::string>("GetNetInfo"); }
    std::string GetGameChannel() { return CallResult<std::string>("GetGameChannel"); }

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

private:
    template<class... A>
    void Call(const char* method, const A&... arguments) {
        if (activity_) Guarded([&] { activity_->Call(method, arguments...); });
    }
    template<class R>
    R CallResult(const char* method) {
        R result{};
        Guarded([&] { result = Activity().Call<R>(method); });
        return result;
    }
    template<class F>
    void Guarded(F&& call) {
        try {
            call();
        } catch (const std::exception& error) {
            Warn(error);
        }
    }
    static void Warn(const std::exception& error);
    engine::NativeObject& Activity();

    std::optional<engine::NativeObject> activity_;
    script::LuaFunction m_CallBackFunc;
    std::string UUID;
    bool m_IsLoginSuccess = false, IsReviewServer = false, m_IsDebug = false;
};
