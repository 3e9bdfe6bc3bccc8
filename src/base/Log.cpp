/*
 * Hands log entries to the registered sinks and can record them for later questions. Write drops
 * entries of disabled types, copies the list of sinks under the lock and calls them after letting
 * it go. The sinks and the flags live in one state for the whole process, and a LogRecorder is a
 * sink that adds itself on construction and removes itself on destruction.
 */
#include "base/Log.h"

#include <atomic>
#include <mutex>

namespace base {

namespace {

struct LogState {
    std::mutex mutex;
    std::vector<std::pair<Log::SinkId, std::shared_ptr<Log::Sink>>> sinks;
    Log::SinkId nextId = 1;
    std::atomic<unsigned> disabled{0}; // one bit for each type
};
LogState& State() {
    // Never deleted, so that destructors of static objects can still log while the program ends.
    static auto* state = new LogState;
    return *state;
}

} // namespace

void Log::Write(const LogEntry& entry) {
    if (!IsEnabled(entry.type)) return;
    LogState& state = State();
    // The lock is not held during the calls: a sink may log, add or remove sinks.
    std::vector<std::shared_ptr<Sink>> sinks;
    {
        std::lock_guard lock(state.mutex);
        sinks.reserve(state.sinks.size());
        for (const auto& [id, sink] : state.sinks) sinks.push_back(sink);
    }
    // The copies keep each sink alive through its call. A sink removed by another thread in the
    // meantime can therefore still get this entry after RemoveSink has returned.
    for (const auto& sink : sinks) {
        try {
            (*sink)(entry);
        } catch (...) {
            // Nobody who logs expects an error, and there is no place left to report it.
        }
    }
}

void Log::Write(LogType type, std::string_view text) { Write({type, std::string(text), {}}); }

void Log::Exception(const std::exception& error, std::string_view where) {
    std::string text(where);
    if (!text.empty()) text += ": ";
    Write(LogType::Exception, text + error.what());
}

Log::SinkId Log::AddSink(Sink sink) {
    LogState& state = State();
    std::lock_guard lock(state.mutex);
    state.sinks.emplace_back(state.nextId, std::make_shared<Sink>(std::move(sink)));
    return state.nextId++;
}

void Log::RemoveSink(SinkId id) {
    LogState& state = State();
    std::lock_guard lock(state.mutex);
    std::erase_if(state.sinks, [id](const auto& entry) { return entry.first == id; });
}

void Log::SetEnabled(LogType type, bool enabled) {
    const unsigned bit = 1u << static_cast<int>(type);
    if (enabled)
        State().disabled &= ~bit;
    else
        State().disabled |= bit;
}

bool Log::IsEnabled(LogType type) { return !(State().disabled & (1u << static_cast<int>(type))); }

// To be called inside a catch block: it throws the current exception again to learn its type, and
// without one the bare throw ends the program.
void LogCaughtException(const char* where) noexcept {
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Exception(error, where);
    } catch (...) {
        Log::Write(LogType::Exception, std::string(where) + ": unknown exception");
    }
}

struct LogRecorder::State {
    std::mutex mutex;
    std::vector<LogEntry> entries;
};

LogRecorder::LogRecorder() : state_(std::make_shared<State>()) {
    // The sink holds the shared state and not the recorder, so a call still running when the
    // recorder is destroyed finds its mutex and entries alive.
    sink_ = Log::AddSink([state = state_](const LogEntry& entry) {
        std::lock_guard lock(state->mutex);
        state->entries.push_back(entry);
    });
}

LogRecorder::~LogRecorder() { Log::RemoveSink(sink_); }

std::vector<LogEntry> LogRecorder::Entries() const {
    std::lock_guard lock(state_->mutex);
    return state_->entries;
}

std::vector<std::string> LogRecorder::Texts() const {
    std::vector<std::string> texts;
    // Entries gives a copy made under the lock, so moving texts out of it leaves the recorded ones
    // whole.
    for (auto& entry : Entries()) texts.push_back(std::move(entry.text));
    return texts;
}

std::vector<std::string> LogRecorder::Texts(LogType type) const {
    std::vector<std::string> texts;
    for (auto& entry : Entries())
        if (entry.type == type) texts.push_back(std::move(entry.text));
    return texts;
}

bool LogRecorder::Contains(std::string_view part) const {
    for (const auto& entry : Entries())
        if (entry.text.find(part) != std::string::npos) return true;
    return false;
}

void LogRecorder::Clear() {
    std::lock_guard lock(state_->mutex);
    state_->entries.clear();
}

} // namespace base
