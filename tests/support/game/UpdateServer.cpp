/*
 * Runs an HTTP server on a thread of its own, which answers from tables that the test fills. GET
 * on the root answers queries, GET on a longer path serves files through Serve, and POST collects
 * reports. The test and the server's threads share State, so each access to its tables holds the
 * mutex. Faults are chosen when a request arrives, but a stalled answer goes on looking at the
 * table until its fault is replaced or cleared.
 */
#include "support/game/UpdateServer.h"

#include <condition_variable>
#include <fstream>
#include <httplib.h>
#include <map>
#include <mutex>
#include <thread>

struct UpdateServer::State {
    httplib::Server server;
    int port = 0;
    std::thread thread;
    std::mutex mutex;
    std::string reply;
    std::map<std::string, std::string> files;
    std::map<std::string, std::filesystem::path> filesOnDisk;
    // The fault of a path and how many more requests it applies to.
    std::map<std::string, std::pair<Fault, int>> faults;
    std::map<std::string, int> asked;
    std::vector<std::string> reports;
    // Goes with the mutex; notified whenever faults changes from outside, so that stalled answers
    // look again.
    std::condition_variable faultsChanged;

    void Serve(const std::string& path, httplib::Response& response);
    static void ServeFromDisk(const std::filesystem::path& path, httplib::Response& response);
};

void UpdateServer::State::Serve(const std::string& path, httplib::Response& response) {
    const std::lock_guard lock(mutex);
    // Counted before the lookup, so requests that end in 404 count too.
    ++asked[path];
    // A file on disk wins over one in files with the same path, and faults do not apply to it.
    if (filesOnDisk.contains(path)) return ServeFromDisk(filesOnDisk[path], response);
    if (!files.contains(path)) {
        response.status = 404;
        return;
    }
    std::string content = files[path];
    // The count is tested before it is lowered: with 2 times, the requests see 2, 1 and 0, and the
    // third is served whole. A path without a fault starts at 0 and gets None.
    const Fault fault = faults[path].second-- > 0 ? faults[path].first : Fault::None;
    if (fault == Fault::Broken || fault == Fault::Refused) {
        response.status = fault == Fault::Broken ? 500 : 403;
        return;
    }
    if (fault == Fault::Page) content = "<html>Log in to use this network</html>";
    // The size stays the same and only the last byte differs, so a check of the length does not
    // notice it. The content must not be empty.
    if (fault == Fault::WrongBytes) ++content.back();
    if (fault == Fault::NoLength)
        return response.set_chunked_content_provider("text/plain", [content](std::size_t, httplib::DataSink& sink) {
            sink.write(content.data(), content.size());
            sink.done();
            return true;
        });
    if (fault != Fault::Cut && fault != Fault::Stall) return response.set_content(content, "text/plain");
    // The whole size is announced, though the first call sends only half. The provider runs after
    // Serve has returned and released the mutex, so it can lock it again.
    response.set_content_provider(content.size(), "text/plain",
                                  [=, this](std::size_t offset, std::size_t length, httplib::DataSink& sink) {
                                      // For 10 bytes the first call writes 5, and the next one
                                      // comes with offset 5 and length 5.
                                      if (offset == 0) return sink.write(content.data(), length / 2);
                                      std::unique_lock waiting(mutex);
                                      // Cut passes at once and returns false below, which breaks
                                      // the connection. Stall waits for another fault in the
                                      // table; a used up count does not end it.
                                      faultsChanged.wait(waiting, [&] { return faults[path].first != Fault::Stall; });
                                      return fault == Fault::Stall && sink.write(content.data() + offset, length);
                                  });
}

void UpdateServer::State::ServeFromDisk(const std::filesystem::path& path, httplib::Response& response) {
    // Shared because the provider has to be copyable and a stream is not; the file stays open as
    // long as the provider lives.
    const auto file = std::make_shared<std::ifstream>(path, std::ios::binary);
    response.set_content_provider(
        std::filesystem::file_size(path), "text/plain", [file](std::size_t, std::size_t, httplib::DataSink& sink) {
            // Pieces of up to 65536 bytes are read in sequence, so the offset is not needed.
            // Reading nothing ends the transfer as failed.
            char piece[1 << 16];
            const auto bytes = static_cast<std::size_t>(file->read(piece, sizeof piece).gcount());
            return bytes > 0 && sink.write(piece, bytes);
        });
}

UpdateServer::UpdateServer() : state_(std::make_unique<State>()) {
    State& state = *state_;
    state.server.Get("/", [&](const auto& request, auto& response) {
        const std::lock_guard lock(state.mutex);
        // These queries are not counted in asked, and an unknown one gets an empty answer.
        const std::string query = request.get_param_value("a");
        response.set_content(query == "getGroup" ? state.reply : state.files[query], "text/plain");
    });
    // The pattern needs something after the slash, which is then cut off:
    // "/Android/ResVersion.txt" is looked up as "Android/ResVersion.txt".
    state.server.Get("/.+",
                     [&](const auto& request, auto& response) { state.Serve(request.path.substr(1), response); });
    state.server.Post("/", [&](const auto& request, auto&) {
        const std::lock_guard lock(state.mutex);
        state.reports.push_back(request.get_param_value("updateFlag") + ":" + request.get_param_value("failureDes"));
    });
    state.server.set_keep_alive_max_count(1); // it ends at once
    // Bound before the thread starts, so the port is known as soon as the constructor returns.
    state.port = state.server.bind_to_any_port("127.0.0.1");
    state.thread = std::thread([&] { state.server.listen_after_bind(); });
    while (!state.server.is_running()) std::this_thread::yield(); // it could not be stopped before
}

UpdateServer::~UpdateServer() {
    {
        // Clearing the faults wakes stalled answers, which would otherwise keep the join below
        // from returning. The lock ends before stop, as those answers need the mutex to finish.
        const std::lock_guard lock(state_->mutex);
        state_->faults.clear();
        state_->faultsChanged.notify_all();
    }
    state_->server.stop();
    state_->thread.join();
}

std::string UpdateServer::Address() const { return "http://127.0.0.1:" + std::to_string(state_->port) + "/"; }

void UpdateServer::SetReply(std::string reply) {
    const std::lock_guard lock(state_->mutex);
    state_->reply = std::move(reply);
}

void UpdateServer::SetFile(const std::string& path, std::string content) {
    const std::lock_guard lock(state_->mutex);
    state_->files[path] = std::move(content);
}

std::vector<std::string> UpdateServer::Reports() const {
    const std::lock_guard lock(state_->mutex);
    return state_->reports;
}

void UpdateServer::SetFileOnDisk(const std::string& path, const std::filesystem::path& file) {
    const std::lock_guard lock(state_->mutex);
    state_->filesOnDisk[path] = file;
}

void UpdateServer::SetFault(const std::string& path, Fault fault, int times) {
    const std::lock_guard lock(state_->mutex);
    // Replaces the old fault together with its remaining count. Any fault but Stall lets waiting
    // answers go on.
    state_->faults[path] = {fault, times};
    state_->faultsChanged.notify_all();
}

int UpdateServer::Asked(const std::string& path) const {
    const std::lock_guard lock(state_->mutex);
    return state_->asked[path];
}
