#pragma once

#include "base/Format.h"
#include "base/Log.h"
#include "logic/support/Device.h"

#include <string>
#include <string_view>

namespace ClientLogic {

/// The logging of the client's own code: the log behind a master switch, and the posting of log entries to a collecting
/// server. Arguments of any kind are joined without separator.
/// Login records, passwords, tokens and keys are never handed to it: what is logged may be posted.
class Debug {
public:
    /// With `post_server`, entries of the kinds that SetLogType allows go to `postLogUrl` from now on.
    static void Init(bool openDebug, bool openTrace, bool post_server, std::string postLogUrl);
    /// Bits 0, 1 and 2 of the number stand for the arguments of SetLogType.
    static void SetLogTypeEx(int debug_val);
    /// Which kinds are posted besides errors and exceptions. With all three off, logging stops altogether.
    static void SetLogType(bool uLog, bool pWarning, bool assert_log);

    // Sent with every posted entry.
    static void SetLogName(std::string logName);
    static void SetRunVersion(std::string runVersion);
    static void SetLogURL(std::string logURL);

    template<class... A>
    static void Log(const A&... message) {
        Write(base::LogType::Log, message...);
    }
    template<class... A>
    static void LogWarning(const A&... message) {
        Write(base::LogType::Warning, message...);
    }
    template<class... A>
    static void LogError(const A&... message) {
        Write(base::LogType::Error, message...);
    }
    template<class... A>
    static void LogFormat(std::string_view format, const A&... arguments) {
        WriteFormat(base::LogType::Log, format, arguments...);
    }
    template<class... A>
    static void LogWarningFormat(std::string_view format, const A&... arguments) {
        WriteFormat(base::LogType::Warning, format, arguments...);
    }
    template<class... A>
    static void LogErrorFormat(std::string_view format, const A&... arguments) {
        WriteFormat(base::LogType::Error, format, arguments...);
    }
    static void LogException(const std::exception& exception);

    // For messages that may repeat every frame: nothing happens when the text equals the last one logged this way.
    static void LogWarningOnce(const std::string& message) { WriteOnce(base::LogType::Warning, message); }
    static void LogErrorOnce(const std::string& message) { WriteOnce(base::LogType::Error, message); }

    // Without effect; they mark what the code takes for granted.
    template<class... A>
    static void Assert(bool /*condition*/, const A&... /*message*/) {}
    template<class... A>
    static void AssertFormat(bool /*condition*/, std::string_view /*format*/, const A&... /*arguments*/) {}

    /// Shown for `duration` seconds, or for one frame.
    static void DrawLine(base::Vec3 start, base::Vec3 end, base::Color colour = White, float duration = 0,
                         bool depthTest = true);
    static void DrawRay(base::Vec3 start, base::Vec3 dir, base::Color colour = White, float duration = 0,
                        bool depthTest = true) {
        DrawLine(start, start + dir, colour, duration, depthTest);
    }
    static void Break();
    static void DebugBreak();
    static void ClearDeveloperConsole();

    // The device's own, whatever the switch says.
    static bool isDebugBuild() { return Device::Get()->isDebugBuild; }
    static bool developerConsoleVisible() { return Device::Get()->developerConsoleVisible; }
    static void SetDeveloperConsoleVisible(bool visible) { Device::Get()->developerConsoleVisible = visible; }

private:
    static constexpr base::Color White{1, 1, 1, 1};

    static bool IsOn();

    template<class T>
    static base::Variant Argument(const T& value) {
        if constexpr (requires { value.ToString(); })
            return value.ToString();
        else if constexpr (base::NamedEnum<T>)
            return base::EnumOf<T>().Print(static_cast<std::int64_t>(value));
        else
            return base::ToVariant(value);
    }
    template<class... A>
    static void Write(base::LogType type, const A&... message) {
        if (IsOn()) Pass(type, (std::string() + ... + Argument(message).Print()));
    }
    template<class... A>
    static void WriteFormat(base::LogType type, std::string_view format, const A&... arguments) {
        if (IsOn()) Pass(type, base::Format(format, Argument(arguments)...));
    }
    /// To the log; to the server only while the switch is on.
    static void Pass(base::LogType type, std::string text);
    static void WriteOnce(base::LogType type, const std::string& message);
    static void OnLogMessageReceived(const base::LogEntry& entry);
    static void PostLogToServer(const std::string& msg, base::LogType type);
};

} // namespace ClientLogic
