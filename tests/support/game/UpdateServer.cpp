#include "support/game/UpdateServer.h"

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
    std::vector<std::string> reports;
};

UpdateServer::UpdateServer() : state_(std::make_unique<State>()) {
    State& state = *state_;
    state.server.Get("/", [&](const auto& request, auto& response) {
        const std::lock_guard lock(state.mutex);
        const std::string query = request.get_param_value("a");
        response.set_content(query == "getGroup" ? state.reply : state.files[query], "text/plain");
    });
    state.server.Get("/.+", [&](const auto& request, auto& response) {
        const std::lock_guard lock(state.mutex);
        const auto found = state.files.find(request.path.substr(1));
        if (found == state.files.end())
            response.status = 404;
        else
            response.set_content(found->second, "text/plain");
    });
    state.server.Post("/", [&](const auto& request, auto&) {
        const std::lock_guard lock(state.mutex);
        state.reports.push_back(request.get_param_value("updateFlag") + ":" + request.get_param_value("failureDes"));
    });
    state.server.set_keep_alive_max_count(1); // it ends at once
    state.port = state.server.bind_to_any_port("127.0.0.1");
    state.thread = std::thread([&] { state.server.listen_after_bind(); });
    while (!state.server.is_running()) std::this_thread::yield(); // it could not be stopped before
}

UpdateServer::~UpdateServer() {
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
