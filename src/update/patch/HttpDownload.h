#pragma once

#include "engine/device/Web.h"
#include "resources/storage/RecordInfo.h"

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

class DownloadState;
namespace engine {
class StopToken;
}

/// One attempt at one file, on a thread that may wait for it. The file arrives beside its place, and takes that only
/// once it is whole and is the one that was expected; otherwise nothing of it stays.
///
/// Each step says whether it has succeeded. Why not is in the state's FailedDes, unless the thread was stopped.
class HttpDownload {
public:
    struct Request {
        std::string url;
        std::string localPath;
        std::string_view asideSuffix = ".part";
        int timeout = 5000;         // milliseconds without a byte
        int totalTimeout = 3600000; // for all of it, while there is a network
        int networkLostTimeout = std::numeric_limits<int>::max();
        std::int64_t maxBytes = std::numeric_limits<std::int64_t>::max();
        bool needsLength = true; // the server has to announce it, or a cut file would pass for a whole one
        engine::FileDownload::Progress progress; // on the web client's thread
    };

    HttpDownload(DownloadState& state, Request request);
    ~HttpDownload();
    HttpDownload(const HttpDownload&) = delete;
    HttpDownload& operator=(const HttpDownload&) = delete;

    bool HTTPDownloadFile2(const engine::StopToken& stop);
    /// Whether the file that has arrived is the one that the record means, as far as that tells.
    bool Matches(const RecordInfo& record);
    bool MoveIntoPlace();

    /// Where the file is until then.
    const std::string& AsidePath() const { return aside_; }

private:
    struct RequestState;
    bool Wait(const RequestState& transfer, const engine::StopToken& stop);
    bool Fail(std::string description);

    DownloadState& state_;
    const Request request_;
    const std::string aside_;
};
