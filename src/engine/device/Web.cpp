/*
 * Runs web transfers and local file reads on one libcurl thread and hands their results back in
 * two ways. Each transfer is shared by its starter and that thread: the starter fills and queues
 * it, the thread begins it, feeds it with bytes and reports its end. A download gets its calls on
 * the web thread under the transfer's mutex, while a main-thread request is looked at once a frame
 * through the finished flag and calls back there. Cancelling sets a flag and wakes the thread,
 * which then lets the handle go.
 */
#include "engine/device/Web.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "engine/core/Frame.h"

#include <atomic>
#include <chrono>
#include <curl/curl.h>
#include <fstream>
#include <mutex>
#include <thread>

namespace engine {

namespace {
using SteadyTime = std::chrono::steady_clock::time_point;
constexpr std::string_view fileScheme = "file://";

/// Escapes what no address may hold; "%" stands as it is, because escapes are already there.
std::string SafeAddress(std::string_view url) {
    // Works byte by byte: "a b%20c" becomes "a%20b%20c", and a UTF-8 letter of two bytes becomes
    // two escapes. The range test comes first, because strchr would find a zero byte at the end of
    // its list.
    std::string safe;
    for (const char c : url) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte > ' ' && byte < 0x7f && !std::strchr("\"<>\\^`{|}", c))
            safe += c;
        else
            (safe += '%') += base::ToHex({&c, 1}, true);
    }
    return safe;
}

std::string EncodeForm(const FormFields& fields) {
    std::string body;
    for (const auto& [name, value] : fields) {
        if (!body.empty()) body += '&';
        body += Web::Escape(name) + '=' + Web::Escape(value);
    }
    return body;
}
} // namespace

/// One transfer, shared by the thread that runs it and whoever started it.
struct WebTransfer {
    std::string url;
    std::string form;
    FileDownload::Options options;
    base::Path target; // empty: the answer stays in memory
    FileDownload::Progress onProgress;
    FileDownload::Done onDone;
    std::shared_ptr<void> place; // among the posts under way; null for what isn't one

    // Held during each callback and each use of the file, so that neither follows a Cancel.
    std::recursive_mutex mutex;
    std::ofstream file;
    std::atomic<bool> cancelled{false};
    std::atomic<bool> finished{false};
    std::atomic<std::int64_t> received{0}, total{-1};
    // Read by others only once the transfer is finished.
    std::string answer, error;
    long status = 0; // of the server's answer

    // the web thread's own
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    std::string host;
    SteadyTime lastByte;
    bool isTooLong = false;
    char errorText[CURL_ERROR_SIZE] = "";

    // Runs on the web thread. A false makes Write refuse the bytes, which ends the transfer. The
    // mutex is recursive, so the progress callback may cancel its own download while it is held
    // here.
    bool Take(const char* data, std::size_t size) {
        std::lock_guard lock(mutex);
        if (cancelled) return false;
        lastByte = std::chrono::steady_clock::now();
        if (target.empty())
            answer.append(data, size);
        else if (!file.write(data, static_cast<std::streamsize>(size)))
            return false;
        received += static_cast<std::int64_t>(size);
        if (onProgress) base::Guard("download progress", [this] { onProgress(received, total); });
        return true;
    }
};

namespace {

using TransferPtr = std::shared_ptr<WebTransfer>;

/// Runs all transfers of the process on one thread, which ends with the engine's statics.
class WebThread {
public:
    static WebThread& Get() {
        static auto* instance = new WebThread; // other threads may still post while the program ends
        return *instance;
    }

    // The first start, and the first after a Stop, makes the multi handle and the thread. Later
    // ones only queue the transfer and wake the poll.
    void Start(TransferPtr transfer) {
        std::lock_guard lock(mutex_);
        started_.push_back(std::move(transfer));
        if (multi_) {
            curl_multi_wakeup(multi_);
            return;
        }
        multi_ = curl_multi_init();
        stop_ = false;
        thread_ = std::thread([this] { Run(); });
        base::Statics::OnReset(base::ResetStage::Engine, [this] { Stop(); });
    }
    void WakeUp() {
        std::lock_guard lock(mutex_);
        if (multi_) curl_multi_wakeup(multi_);
    }
    void SetCertificateFile(const base::Path& file) {
        std::lock_guard lock(mutex_);
        certificateFile_ = file;
    }

private:
    WebThread() { curl_global_init(CURL_GLOBAL_ALL); }

    // The thread takes mutex_ in its loop, so the join happens without it. The multi handle goes
    // only after the join, and what was still queued is dropped without a report.
    void Stop() {
        stop_ = true;
        WakeUp();
        thread_.join();
        std::lock_guard lock(mutex_);
        curl_multi_cleanup(std::exchange(multi_, nullptr));
        started_.clear();
    }

    void Run() {
        while (!stop_) {
            int count = 0;
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count)) {
                // Ending cleans up the handle and with it the message, so both values are read out
                // before the call.
                if (message->msg == CURLMSG_DONE) Ended(message->easy_handle, message->data.result);
            }
            EndSilentOnes();
            {
                std::lock_guard lock(mutex_);
                waiting_.insert(waiting_.end(), started_.begin(), started_.end());
                started_.clear();
            }
            std::erase_if(waiting_, [this](const TransferPtr& transfer) { return Begin(transfer); });
            // Start and Cancel wake the poll. The short wait is for what no socket announces: time
            // limits, and a freed place at a server for a waiting transfer.
            curl_multi_poll(multi_, nullptr, 0, running_.empty() && waiting_.empty() ? 60000 : 50, nullptr);
        }
        while (!running_.empty()) Release(running_.back());
        waiting_.clear();
    }

    /// False while the transfer has to wait for a place at its server.
    bool Begin(const TransferPtr& transfer) {
        if (transfer->cancelled) return true;
        if (transfer->url.starts_with(fileScheme)) {
            ReadLocal(*transfer);
            return true;
        }
        WebTransfer& t = *transfer;
        if (t.host.empty()) t.host = HostOf(t.url);
        // Transfers without a target take no place. With a limit of 2 and two downloads from this
        // host running, a third stays in waiting_ and is tried again on the next turn.
        const auto present = std::count_if(running_.begin(), running_.end(), [&](const TransferPtr& other) {
            return !other->target.empty() && other->host == t.host;
        });
        if (t.options.perHostLimit > 0 && present >= t.options.perHostLimit) return false;

        t.handle = curl_easy_init();
        // libcurl copies the address and the certificate path, so temporaries will do. It doesn't
        // copy the form's text or the header list, which therefore stay in the transfer for as
        // long as the handle lives.
        const auto set = [&t](CURLoption option, auto value) { curl_easy_setopt(t.handle, option, value); };
        set(CURLOPT_URL, SafeAddress(t.url).c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 10L);
        set(CURLOPT_FAILONERROR, 1L);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_LOW_SPEED_LIMIT, 100L); // bytes a second: one by one, a server could send them for days
        set(CURLOPT_LOW_SPEED_TIME, 120L);
        if (t.target.empty()) set(CURLOPT_TIMEOUT, Web::MaxAnswerSeconds);
        set(CURLOPT_ERRORBUFFER, t.errorText);
        set(CURLOPT_PRIVATE, &t);
        set(CURLOPT_WRITEDATA, &t);
        set(CURLOPT_WRITEFUNCTION, &WebThread::Write);
        {
            std::lock_guard lock(mutex_);
            if (!certificateFile_.empty()) set(CURLOPT_CAINFO, certificateFile_.c_str());
        }
        if (t.place) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(t.form.size()));
            set(CURLOPT_POSTFIELDS, t.form.c_str());
        }
        if (!t.options.keepAlive) {
            t.headers = curl_slist_append(nullptr, "Connection: close");
            set(CURLOPT_HTTPHEADER, t.headers);
            set(CURLOPT_FORBID_REUSE, 1L);
        }
        // The silence is counted from here, so it covers connecting but not the wait for a place.
        t.lastByte = std::chrono::steady_clock::now();
        // Listed before the file is opened, because Finish goes through Release, which frees the
        // handle and takes the transfer off this list.
        running_.push_back(transfer);
        if (!OpenTarget(t))
            Finish(transfer, "the file can't be written");
        else
            curl_multi_add_handle(multi_, t.handle);
        return true;
    }

    // Opening cuts the file to nothing, so it must not happen after a Cancel, when a later
    // download may own the same path. Check and opening share the lock for that reason.
    static bool OpenTarget(WebTransfer& t) {
        if (t.target.empty()) return true;
        std::lock_guard lock(t.mutex);
        if (t.cancelled) return false;
        t.file.open(t.target, std::ios::binary | std::ios::trunc);
        return t.file.is_open();
    }

    // Scheme and port are part of the result, so another port counts as another server. Addresses
    // without "://" share the empty host.
    static std::string HostOf(const std::string& url) {
        const auto start = url.find("://");
        if (start == std::string::npos) return {};
        return url.substr(0, url.find_first_of("/?#", start + 3));
    }

    /// What follows the scheme is the path as it stands, without escapes.
    static void ReadLocal(WebTransfer& t) {
        std::string error;
        const auto content = base::ReadFile(t.url.substr(fileScheme.size()));
        if (!content)
            error = "the file can't be read";
        else if (!OpenTarget(t))
            error = "the file can't be written";
        else {
            t.total = static_cast<std::int64_t>(content->size());
            if (!t.Take(content->data(), content->size())) error = "the file can't be written";
        }
        Report(t, std::move(error));
    }

    // libcurl passes an element size of 1, so the second number is the count of bytes. Returning
    // less than it makes libcurl end the transfer with an error.
    static std::size_t Write(char* data, std::size_t, std::size_t size, void* transfer) {
        auto& t = *static_cast<WebTransfer*>(transfer);
        // For a post lastByte stays at the start, so EndSilentOnes ends it after the default 30
        // seconds even if bytes keep coming.
        if (t.place) return size; // nobody reads it, and an answer without an end runs out of time
        if (t.received == 0) {
            curl_off_t total = -1;
            curl_easy_getinfo(t.handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
            t.total = total;
        }
        // Tested before the bytes are added: with 8,388,000 held, a piece of 1,000 would go beyond
        // the 8,388,608 allowed and is refused whole.
        t.isTooLong = t.target.empty() && t.answer.size() + size > Web::MaxAnswerBytes;
        return !t.isTooLong && t.Take(data, size) ? size : 0;
    }

    void Ended(CURL* handle, CURLcode result) {
        for (const TransferPtr& transfer : running_) {
            if (transfer->handle != handle) continue;
            // The pointer is copied because Finish removes the entry from running_, and a
            // reference to it would dangle. ErrorOf runs before that, while the handle still
            // exists.
            Finish(TransferPtr(transfer), ErrorOf(*transfer, result));
            return;
        }
    }

    // libcurl sees an answer that is too long only as a failed writing, so isTooLong is asked
    // first. The status is stored even on errors, because Deliver needs it to tell what is
    // missing.
    static std::string ErrorOf(WebTransfer& t, CURLcode result) {
        curl_easy_getinfo(t.handle, CURLINFO_RESPONSE_CODE, &t.status);
        if (t.isTooLong) return "the answer is too long";
        if (result != CURLE_OK) return t.errorText[0] ? t.errorText : curl_easy_strerror(result);
        // the library takes a redirection that leads nowhere for the answer
        return t.status < 300 ? "" : "the server answered with status " + std::to_string(t.status);
    }

    void EndSilentOnes() {
        const auto now = std::chrono::steady_clock::now();
        // Backwards, because Release takes the entry out and moves the later ones down. A
        // cancelled transfer goes without a report.
        for (std::size_t i = running_.size(); i-- > 0;) {
            const TransferPtr transfer = running_[i];
            const auto limit = std::chrono::milliseconds(transfer->options.timeoutMilliseconds);
            if (transfer->cancelled)
                Release(transfer);
            else if (now - transfer->lastByte > limit)
                Finish(transfer, "timed out");
        }
    }

    void Finish(const TransferPtr& transfer, std::string error) {
        Release(transfer);
        Report(*transfer, std::move(error));
    }

    static void Report(WebTransfer& t, std::string error) {
        std::lock_guard lock(t.mutex);
        if (!t.target.empty()) {
            // Closing flushes, so a full disk may show only here.
            t.file.close();
            if (!t.file && error.empty()) error = "the file can't be written";
        }
        t.error = std::move(error);
        // Set after the error is in place: whoever sees it reads the results without the mutex.
        // The notice wakes a stepped frame that waits in Deliver.
        t.finished = true;
        t.finished.notify_all();
        if (t.onDone && !t.cancelled) base::Guard("end of a download", [&] { t.onDone(t.error); });
    }

    // Takes the pointer by value, because a caller may pass an element of running_, which the
    // erase destroys. A handle has to leave the multi handle before its cleanup, and the header
    // list has to outlive its use.
    void Release(TransferPtr transfer) {
        curl_multi_remove_handle(multi_, transfer->handle);
        curl_easy_cleanup(transfer->handle);
        curl_slist_free_all(transfer->headers);
        transfer->handle = nullptr;
        transfer->headers = nullptr;
        std::erase(running_, transfer);
    }

    std::mutex mutex_;
    std::vector<TransferPtr> started_;
    base::Path certificateFile_;
    std::thread thread_;
    std::atomic<bool> stop_{false};
    // Null while no thread runs. The thread reads it without the mutex, because it changes only
    // before the thread starts and after the join.
    CURLM* multi_ = nullptr;

    // the thread's own
    std::vector<TransferPtr> waiting_, running_;
};

TransferPtr MakeTransfer(std::string url) {
    auto transfer = std::make_shared<WebTransfer>();
    transfer->url = std::move(url);
    return transfer;
}

} // namespace

/// The requests under way, for the main thread.
class WebRequests {
public:
    static WebRequests& Get() {
        static base::StaticSlot<WebRequests, base::ResetStage::Engine> slot;
        return slot.Get();
    }
    WebRequests() { Frame::Join(FrameStage::Deliver, {this, &WebRequests::Deliver}); }

    std::shared_ptr<WebRequest> Start(TransferPtr transfer, WebRequest::Done done) {
        requests_.push_back(std::make_shared<WebRequest>(transfer, std::move(done)));
        WebThread::Get().Start(std::move(transfer));
        return requests_.back();
    }
    void Forget(WebRequest* request) {
        std::erase_if(requests_, [=](const auto& present) { return present.get() == request; });
    }

private:
    void Deliver() {
        // In stepped frames a file is there in the frame after the question, or the scheduler would have a say in what
        // happens when. A player's frame never waits for the disk.
        if (base::Clock::IsManual())
            for (const auto& request : requests_)
                if (request->Url().starts_with(fileScheme)) request->transfer_->finished.wait(false);
        // Finished requests leave requests_ first and call back afterwards, because a callback may
        // start or cancel requests and so change the list during the walk. This second list keeps
        // them alive until their calls are over.
        std::vector<std::shared_ptr<WebRequest>> finished;
        std::erase_if(requests_, [&](std::shared_ptr<WebRequest>& request) {
            WebTransfer& transfer = *request->transfer_;
            if (!transfer.finished) return false;
            if (transfer.error.empty()) request->bytes_ = std::move(transfer.answer);
            // True for 400 to 499, as 404 / 100 = 4. A 503, or no status at all, leaves it false.
            request->isMissing_ = transfer.status / 100 == 4;
            request->Finish(transfer.error);
            finished.push_back(std::move(request));
            return true;
        });
        for (const auto& request : finished) {
            const WebRequest::Done callback = std::exchange(request->callback_, {});
            base::Guard("web request", [&] { callback(*request); });
        }
    }

    std::vector<std::shared_ptr<WebRequest>> requests_;
};

void Web::PostForm(std::string url, const FormFields& fields) {
    static std::atomic<int> underWay{0};
    if (url.empty()) return;
    // Counts itself first: with 32 under way the next one gets 33 and isn't started. Its place
    // takes the count back when the last owner drops the transfer, started or not.
    const bool hasPlace = ++underWay <= MaxPostsUnderWay;
    const TransferPtr transfer = MakeTransfer(std::move(url));
    transfer->form = EncodeForm(fields);
    transfer->place = std::shared_ptr<void>(&underWay, [](void*) { --underWay; });
    if (hasPlace) WebThread::Get().Start(transfer);
}

std::string Web::Escape(std::string_view value) {
    std::string escaped;
    for (const char c : value) {
        // Setting bit 32 turns capital letters into small ones, so one range test does for both. A
        // zero byte is looked up as a space, because strchr would find it at the end of the list.
        const bool plain = (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z');
        if (plain || std::strchr("-._~", c ? c : ' '))
            escaped += c;
        else
            (escaped += '%') += base::ToHex({&c, 1}, true);
    }
    return escaped;
}

bool Web::IsWebAddress(std::string_view address) {
    const std::string start = base::ToLower(address.substr(0, 8));
    return start.starts_with("http://") || start.starts_with("https://");
}

void Web::SetCertificateFile(const base::Path& file) { WebThread::Get().SetCertificateFile(file); }

WebRequest::WebRequest(std::shared_ptr<WebTransfer> transfer, Done callback)
    : transfer_(std::move(transfer)), callback_(std::move(callback)) {}

std::shared_ptr<WebRequest> WebRequest::Get(std::string url, Done done) {
    return WebRequests::Get().Start(MakeTransfer(std::move(url)), std::move(done));
}

const std::string& WebRequest::Url() const { return transfer_->url; }

float WebRequest::Progress() const {
    if (IsDone()) return 1;
    const std::int64_t total = transfer_->total;
    return total > 0 ? static_cast<float>(transfer_->received) / static_cast<float>(total) : 0;
}

void WebRequest::Cancel() {
    // The callback goes first, so that none is left for Deliver, even if it has already taken this
    // request off its list. Nothing may touch the object after Forget.
    callback_.Reset();
    if (!IsDone()) Finish("cancelled");
    transfer_->cancelled = true;
    WebThread::Get().WakeUp();
    WebRequests::Get().Forget(this); // perhaps its last owner
}

FileDownload::FileDownload(std::string url, base::Path target, const Options& options, Progress progress, Done done)
    : transfer_(MakeTransfer(std::move(url))) {
    // All of this is filled in before Start, because the web thread reads it without a lock. Calls
    // may arrive before this constructor has returned.
    transfer_->target = std::move(target);
    transfer_->options = options;
    transfer_->onProgress = std::move(progress);
    transfer_->onDone = std::move(done);
    WebThread::Get().Start(transfer_);
}

void FileDownload::Cancel() {
    // Waits for a callback that is running on the web thread, so the caller must hold no lock that
    // the callback takes. From inside a callback the recursive mutex lets it through.
    std::lock_guard lock(transfer_->mutex);
    transfer_->cancelled = true;
    transfer_->file.close(); // what it still holds back must not land in the file of a later download
    WebThread::Get().WakeUp();
}

} // namespace engine
