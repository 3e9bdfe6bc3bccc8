/*
 * Downloads one file to a place beside its target, so that the target stays untouched until the
 * content has been checked. The caller runs HTTPDownloadFile2, then Matches, and then calls
 * MoveIntoPlace or uses the file where it lies; the destructor removes what is left there. The web
 * client reports through RequestState, while the calling thread polls it in Wait and watches the
 * limits.
 */
#include "update/patch/HttpDownload.h"

#include "engine/core/Worker.h"
#include "logic/support/Debug.h"
#include "update/ServerOption.h"
#include "update/patch/UpdateFiles.h"
#include "update/patch/UpdateState.h"

namespace fs = std::filesystem;

namespace {

/// Counts down the real time that it is told of.
class WaitOneTimer {
public:
    explicit WaitOneTimer(int milliseconds) : TimeoutTime(std::chrono::milliseconds(milliseconds)) {}
    /// The time since the last step counts or doesn't. False once all is used up.
    bool Step(bool counts) {
        const auto now = std::chrono::steady_clock::now();
        if (counts) TimeoutTime -= now - LastTime;
        // Moved on even when the time doesn't count, or the next counted step would be charged for
        // it. With 10 seconds to spend, 4 counted, 5 uncounted and 4 counted ones leave 2.
        LastTime = now;
        return TimeoutTime.count() > 0;
    }

private:
    std::chrono::steady_clock::duration TimeoutTime;
    std::chrono::steady_clock::time_point LastTime = std::chrono::steady_clock::now();
};

} // namespace

/// What the web client's thread reports.
struct HttpDownload::RequestState {
    std::atomic<std::int64_t> ResponseLength = 0, CurResponseLength = 0;
    std::string error; // set before IsResponse
    std::atomic<bool> IsResponse = false;
};

HttpDownload::HttpDownload(DownloadState& state, Request request)
    : state_(state), request_(std::move(request)),
      aside_(UpdateFiles::PlaceBeside(request_.localPath, request_.asideSuffix).string()) {}

HttpDownload::~HttpDownload() {
    std::error_code ignored;
    // After a move there is nothing left to remove, which is no error here.
    fs::remove(aside_, ignored);
}

bool HttpDownload::HTTPDownloadFile2(const engine::StopToken& stop) {
    // Declared before download and so destroyed after it, since the callbacks write to it.
    RequestState transfer;
    const auto ProgressChanged = [&](std::int64_t received, std::int64_t total) {
        transfer.ResponseLength = total;
        transfer.CurResponseLength = received;
        if (request_.progress) request_.progress(received, total);
    };
    const auto DownloadFileCompleted = [&](const std::string& error) {
        transfer.error = error;
        // Has to come last: Wait ends on it, and the caller then reads error, which is a plain
        // string without a lock.
        transfer.IsResponse = true;
    };
    const int asked = ServerOption::HttpRequestNum(), limit = asked < 1 ? ServerOption::DefaultHttpRequestNum : asked;
    const engine::FileDownload download(request_.url, aside_, {request_.timeout, limit, false}, ProgressChanged,
                                        DownloadFileCompleted);
    if (!Wait(transfer, stop)) return false;
    if (!transfer.error.empty()) return Fail(transfer.error);
    if (request_.needsLength && transfer.ResponseLength != transfer.CurResponseLength)
        return Fail("Not down load all complete");
    return true;
}

bool HttpDownload::Wait(const RequestState& transfer, const engine::StopToken& stop) {
    WaitOneTimer timer(request_.totalTimeout), networkLost(request_.networkLostTimeout);
    while (!transfer.IsResponse) {
        if (!stop.Sleep(DownloadState::PollTime)) return false;
        const bool isReachable = state_.NetWorkState != engine::Reachability::None;
        // Each moment with a network starts this limit afresh, so only an unbroken gap uses it up.
        // With a limit of 30 seconds, two separate gaps of 20 pass.
        if (isReachable) networkLost = WaitOneTimer(request_.networkLostTimeout);
        if (!timer.Step(isReachable)) return Fail("the download takes too long");
        if (!networkLost.Step(!isReachable)) return Fail("the network has gone");
        // Without an announced length the file would be refused in the end, and it might have no end.
        if (request_.needsLength && transfer.ResponseLength < 0) return Fail("Not down load all complete");
        if (transfer.CurResponseLength > request_.maxBytes) return Fail("the file is longer than it should be");
    }
    return true;
}

bool HttpDownload::Matches(const RecordInfo& record) {
    std::string damage = UpdateFiles::FindDamage(aside_, record);
    return damage.empty() || Fail(std::move(damage));
}

bool HttpDownload::MoveIntoPlace() {
    std::error_code error;
    UpdateFiles::MoveIntoPlace(aside_, request_.localPath, error);
    return !error || Fail("the file can't be written: " + error.message());
}

bool HttpDownload::Fail(std::string description) {
    // The stamp against caches is left out of the log: "a.zip?v=17" appears as "a.zip". Without a
    // stamp rfind gives npos, and substr keeps the whole address.
    ClientLogic::Debug::LogWarningFormat("httpUrl:{0} error:{1}", request_.url.substr(0, request_.url.rfind("?v=")),
                                         description);
    // Moved away only after the log has used it.
    state_.SetFailedDes(std::move(description));
    return false;
}
