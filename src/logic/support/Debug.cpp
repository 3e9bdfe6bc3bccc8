/*
 * Puts the client's log behind a switch and can copy entries to a server. Text that passes IsOn is
 * written to base::Log by Pass; once Init has added the sink, OnLogMessageReceived gets the
 * entries, filters them, and PostLogToServer sends them through the Device. One mutex, not
 * recursive, guards the shared settings, and the hook locks it too, so nothing may log while
 * holding it.
 */
#include "logic/support/Debug.h"

#include "base/Statics.h"
#include "logic/support/WholeLog.h"

#include <atomic>
#include <mutex>
#include <optional>

namespace ClientLogic {

namespace {

// Atomic, so that the test before each log call needs no lock.
std::atomic<bool> useDebug{true}, isWholeLogKept{false};

// Everything that the posting hook reads, on whatever thread logged.
struct PostState {
    std::string logName, RunVersion, logURL;
    std::array<bool, 5> post{true, false, false, false, true}; // by LogType: errors and exceptions
    bool openStacktrace = true;
    std::optional<base::LogEntry> last;
    std::optional<std::string> logMsg; // the last text logged through the Once forms
    base::Log::SinkId sink = 0;
};
std::mutex mutex;
PostState posts;
bool isChanged = false;

/// Locks the settings for a change. They return to their defaults with the other statics.
std::unique_lock<std::mutex> Change() {
    // The reset is registered with the first change; it clears isChanged, so that the next change
    // after it registers again.
    if (!isChanged) {
        isChanged = true;
        base::Statics::OnReset(base::ResetStage::Base, [] {
            // Comes before posts is cleared, which wipes the sink's id.
            base::Log::RemoveSink(posts.sink);
            std::lock_guard lock(mutex);
            posts = {};
            useDebug = true;
            isWholeLogKept = false;
            isChanged = false;
        });
    }
    return std::unique_lock(mutex);
}

std::shared_ptr<Device>& DeviceSlot() {
    static std::shared_ptr<Device> device = std::make_shared<Device>();
    return device;
}

} // namespace

const std::shared_ptr<Device>& Device::Get() { return DeviceSlot(); }

void Device::Set(std::shared_ptr<Device> device) {
    base::Statics::OnReset(base::ResetStage::Base, [] { DeviceSlot() = std::make_shared<Device>(); });
    DeviceSlot() = std::move(device);
}

void Debug::Init(bool openDebug, bool openTrace, bool post_server, std::string postLogUrl) {
    const auto lock = Change();
    useDebug = openDebug;
    posts.openStacktrace = openTrace;
    posts.logURL = std::move(postLogUrl);
    // A second sink would run the hook twice for each entry, so a non-zero id keeps the first.
    if (post_server && !posts.sink) posts.sink = base::Log::AddSink(OnLogMessageReceived);
}

// For example, 5 has bits 0 and 2 set: logs and asserts are posted, warnings are not, and post
// becomes {true, true, false, true, true}.
void Debug::SetLogTypeEx(int debug_val) { SetLogType(debug_val & 1, debug_val & 2, debug_val & 4); }

void Debug::SetLogType(bool uLog, bool pWarning, bool assert_log) {
    const auto lock = Change();
    useDebug = uLog || pWarning || assert_log;
    posts.post = {true, assert_log, pWarning, uLog, true};
}

bool Debug::IsOn() { return useDebug || isWholeLogKept; }

// Keeps IsOn true even with the switch off; entries are then written, but marked so that the hook
// does not post them.
void KeepWholeLog() {
    const auto lock = Change();
    isWholeLogKept = true;
}

void Debug::SetLogName(std::string logName) {
    const auto lock = Change();
    posts.logName = std::move(logName);
}
void Debug::SetRunVersion(std::string runVersion) {
    const auto lock = Change();
    posts.RunVersion = std::move(runVersion);
}
void Debug::SetLogURL(std::string logURL) {
    const auto lock = Change();
    posts.logURL = std::move(logURL);
}

void Debug::LogException(const std::exception& exception) {
    if (IsOn()) Pass(base::LogType::Exception, exception.what());
}

void Debug::Pass(base::LogType type, std::string text) { base::Log::Write({type, std::move(text), {}, !useDebug}); }

// Compares with the last text only, whatever its type: A, B, A is written three times, while a
// warning and then an error with the same text give one entry.
void Debug::WriteOnce(base::LogType type, const std::string& message) {
    if (!IsOn()) return;
    {
        // Released before Pass, since the hook locks the same mutex on the way.
        const auto lock = Change();
        if (posts.logMsg == message) return;
        posts.logMsg = message;
    }
    Pass(type, message);
}

void Debug::DrawLine(base::Vec3 start, base::Vec3 end, base::Color colour, float duration, bool depthTest) {
    if (IsOn()) Device::Get()->DrawLine({start, end, colour, duration, depthTest});
}
void Debug::Break() {
    if (IsOn()) Device::Get()->Break();
}
void Debug::DebugBreak() {
    if (IsOn()) Device::Get()->DebugBreak();
}
void Debug::ClearDeveloperConsole() {
    if (IsOn()) Device::Get()->ClearDeveloperConsole();
}

void Debug::OnLogMessageReceived(const base::LogEntry& entry) {
    if (entry.isOnlyShown) return;
    static constexpr std::array<std::string_view, 5> kinds{"Error", "Assert", "Warning", "Log", "Exception"};
    const auto type = static_cast<std::size_t>(entry.type);
    std::string stack;
    {
        // Not held while posting: what is logged on that way comes back here.
        std::lock_guard lock(mutex);
        // An entry is remembered even if its kind is not posted: with logs off, error A, log B,
        // error A posts A twice, while A directly after A posts it once.
        const auto& last = posts.last;
        if (last && entry.type == last->type && entry.text == last->text && entry.stack == last->stack) return;
        posts.last = entry;
        // A type beyond the five kinds is dropped before it can index post.
        if (type >= kinds.size() || !posts.post[type]) return;
        if (posts.openStacktrace) stack = entry.stack;
    }
    PostLogToServer(std::string(kinds[type]) + ": " + entry.text + " stacktrace: " + stack, entry.type);
}

void Debug::PostLogToServer(const std::string& msg, base::LogType type) {
    try {
        std::unique_lock lock(mutex);
        // Copied, so that the lock is free before the device is called, which may log.
        const std::string url = posts.logURL, name = posts.logName, version = posts.RunVersion;
        lock.unlock();
        if (url.empty()) return;

        // This reference keeps the device alive through the post, even if Set replaces it
        // meanwhile.
        const std::shared_ptr<Device> device = Device::Get();
        Device::Form form{{"fn", name}, {"deviceName", device->DeviceName()}, {"ver", version}};
        if (type == base::LogType::Error || type == base::LogType::Exception) {
            form.emplace_back("deviceModel", device->DeviceModel());
            form.emplace_back("operatingSystem", device->OperatingSystem());
            form.emplace_back("graphicsDeviceName", device->GraphicsDeviceName());
        }
        form.emplace_back("logMsg", msg);
        for (auto& field : form) field.second += "\n";
        device->PostForm(url, form);
    } catch (...) {
        // The entry is lost; logging it would come back here.
    }
}

} // namespace ClientLogic
