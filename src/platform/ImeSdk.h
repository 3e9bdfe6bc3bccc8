#pragma once

#include "common/objects/Singleton.h"
#include "platform/NativeCall.h"

#include <string>

/// The device's own popup for typing. What the player has typed arrives as the message "OnInputResult" at the node
/// "GameManager".
class ImeSdk : public Common::Singleton<ImeSdk> {
public:
    static constexpr const char* CLASS_NAME = "com.example.androidnative.androidnativepopup";

    void Init() { Call("InitSdk"); }
    void ShowIme(const std::string& cur_str) { Call("OnShow", cur_str); }

    /// Each call goes to a popup of its own.
    template<class... A>
    void Call(const std::string& methodName, const A&... args) {
        GuardNative([&] { engine::NativeObject(CLASS_NAME).New().Call(methodName, args...); });
    }
    template<class R, class... A>
    R CallResult(const std::string& methodName, const A&... args) {
        R result{};
        GuardNative([&] { result = engine::NativeObject(CLASS_NAME).New().Call<R>(methodName, args...); });
        return result;
    }
};
