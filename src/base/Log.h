#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace base {

enum class LogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

struct LogEntry {
    LogType type;
    std::string text;
    std::string stack;        // may be empty, but is the same for the same place
    bool isOnlyShown = false; // and never sent on
};

/// The one way for a line to leave the program. Sinks run on the thread that logged; a sink may log itself.
/// Passwords, tokens, keys and the records that hold them are never logged.
class Log {
public:
    using Sink = std::function<void(const LogEntry&)>;
    using SinkId = int;

    static void Write(const LogEntry& entry);
    static void Write(LogType type, std::string_view text);
    static void Info(std::string_view text) { Write(LogType::Log, text); }
    static void Warning(std::string_view text) { Write(LogType::Warning, text); }
    static void Error(std::string_view text) { Write(LogType::Error, text); }
    static void Exception(const std::exception& error, std::string_view where = {});

    static SinkId AddSink(Sink sink);
    static void RemoveSink(SinkId id);
    /// Entries of a disabled type reach no sink. Ask first where building the text costs something.
    static void SetEnabled(LogType type, bool enabled);
    static bool IsEnabled(LogType type);
};

/// Logs the exception that is being handled. For the last catch of a guard.
void LogCaughtException(const char* where) noexcept;

/// Runs a call from outside into the client: an exception is logged and ends this call only.
template<class F>
bool Guard(const char* where, F&& call) noexcept {
    try {
        call();
        return true;
    } catch (...) {
        LogCaughtException(where);
        return false;
    }
}

/// Keeps the lines that were logged while it lives, for tests that compare them.
class LogRecorder {
public:
    LogRecorder();
    ~LogRecorder();
    LogRecorder(const LogRecorder&) = delete;
    LogRecorder& operator=(const LogRecorder&) = delete;

    std::vector<LogEntry> Entries() const;
    std::vector<std::string> Texts() const;
    /// Lines of one type.
    std::vector<std::string> Texts(LogType type) const;
    bool Contains(std::string_view part) const;
    void Clear();

private:
    struct State;
    std::shared_ptr<State> state_;
    Log::SinkId sink_;
};

} // namespace base
