#pragma once

#include "base/Delegate.h"
#include "base/Files.h"
#include "engine/core/Operation.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace engine {

struct WebTransfer;

/// Name and value, both UTF-8, sent in this order.
using FormFields = std::vector<std::pair<std::string, std::string>>;

/// The process's web client: http, https (the server's certificate is checked) and file addresses. Transfers run on one
/// thread of its own. It never logs a failed transfer, because the log itself posts.
class Web {
public:
    /// Answers that stay in memory fail past this: the longest texts of an honest server are lists of 50,000 lines, and
    /// a text takes many times its size while it is read. Files have no limit.
    static constexpr std::size_t MaxAnswerBytes = 8 << 20;
    /// The time that such an answer has in all, however steadily it comes: a start waits for it.
    static constexpr long MaxAnswerSeconds = 600;
    /// Of the forms whose answer nobody reads.
    static constexpr int MaxPostsUnderWay = 32;

    /// Posts a form whose answer nobody reads. From any thread; nothing happens for an empty address, or while too many
    /// are under way.
    static void PostForm(std::string url, const FormFields& fields);
    /// Further authorities that the client trusts, as a PEM file. Set before the first transfer.
    static void SetCertificateFile(const base::Path& file);

    /// A value for a query or a form.
    static std::string Escape(std::string_view value);
    /// Whether it begins with "http://" or "https://".
    static bool IsWebAddress(std::string_view address);
};

/// A request of the main thread. It ends at the start of a frame; one that nobody holds goes on and calls back.
class WebRequest final : public Operation {
public:
    using Done = base::Delegate<void(WebRequest&)>;

    static std::shared_ptr<WebRequest> Get(std::string url, Done done = {});

    const std::string& Url() const;
    /// 0 while the length is unknown.
    float Progress() const override;
    /// Empty until the request is done, and after an error.
    const std::string& Bytes() const { return bytes_; }
    /// Whether the server has answered that this can't be had there, which other errors leave open.
    bool IsMissing() const { return isMissing_; }
    /// Ends the request at once, with an error and without a call.
    void Cancel();

    WebRequest(std::shared_ptr<WebTransfer> transfer, Done callback);

private:
    friend class WebRequests;
    std::shared_ptr<WebTransfer> transfer_;
    Done callback_;
    std::string bytes_;
    bool isMissing_ = false;
};

/// Fetches a file straight into its place. Its calls arrive on the web client's thread; none comes, or is still
/// running, after Cancel or the end of this object, and the file is closed by then. What a call throws is logged.
/// Usable from any thread.
class FileDownload {
public:
    struct Options {
        int timeoutMilliseconds = 30000; // without a byte from the server
        int perHostLimit = 0;            // downloads from one server at a time; 0 for any number
        bool keepAlive = true;
    };
    /// The total is -1 when the server does not announce it.
    using Progress = std::function<void(std::int64_t received, std::int64_t total)>;
    /// The error is empty for a success. What a failed download has written stays.
    using Done = std::function<void(const std::string& error)>;

    FileDownload(std::string url, base::Path target, const Options& options, Progress progress, Done done);
    ~FileDownload() { Cancel(); }
    FileDownload(const FileDownload&) = delete;
    FileDownload& operator=(const FileDownload&) = delete;
    void Cancel();

private:
    std::shared_ptr<WebTransfer> transfer_;
};

} // namespace engine
