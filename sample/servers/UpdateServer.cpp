/*
 * Serves files for updates and the list of servers over HTTP on the local machine, from a thread
 * of its own. The constructor binds the port, so Port and Address hold before Start, which sets up
 * the answers and begins to listen. The destructor stops the server and waits for the thread.
 */
#include "sample/servers/UpdateServer.h"

#include "base/Error.h"

#include <httplib.h>
#include <thread>

namespace sample {

namespace {

void SendSlowly(const std::string& content, httplib::Response& response) {
    constexpr std::size_t pieces = 3;
    // Holds its own copy of the content, since httplib calls it after the handler has returned.
    const auto sendPiece = [content](std::size_t offset, std::size_t left, httplib::DataSink& sink) {
        if (offset > 0) std::this_thread::sleep_for(std::chrono::milliseconds(120));
        // The added byte makes three pieces enough: 10 bytes go as 4, 4 and 2, with two pauses
        // between them.
        return sink.write(content.data() + offset, std::min(left, content.size() / pieces + 1));
    };
    response.set_content_provider(content.size(), "application/octet-stream", sendPiece);
}

} // namespace

struct UpdateServer::State {
    httplib::Server server;
    int port = 0;
    std::thread thread;
};

UpdateServer::UpdateServer(int port) : state_(std::make_unique<State>()) {
    state_->server.new_task_queue = [] { return new httplib::ThreadPool(2); };
    state_->server.set_keep_alive_max_count(1); // else idle connections hold the two threads
    // Port 0 lets the system choose a free one; a failure is -1 either way.
    if (port == 0)
        port = state_->server.bind_to_any_port("127.0.0.1");
    else if (!state_->server.bind_to_port("127.0.0.1", port))
        port = -1;
    state_->port = port;
    if (port < 0) throw base::InvalidOperation("the update server can't listen");
}

UpdateServer::~UpdateServer() {
    state_->server.stop();
    // Without a Start there is no thread to join. With one, stop has to come first, or join would
    // wait for ever.
    if (state_->thread.joinable()) state_->thread.join();
}

int UpdateServer::Port() const { return state_->port; }
std::string UpdateServer::Address() const { return "http://127.0.0.1:" + std::to_string(Port()) + "/"; }

// To be called once, as assigning over a running thread ends the program.
void UpdateServer::Start(const base::Path& folder, int gamePort) {
    const std::string self = Address();
    // Each client looks for an update (4) at its start.
    const std::string places =
        "false|0|" + self + "|" + self + "?p=I&c=Server&a=getServer|" + self + "|4|" + self + "|1";
    const std::string games = "1|Harbour|127.0.0.1|" + std::to_string(gamePort);
    state_->server.Get("/(.+)", [folder](const httplib::Request& request, httplib::Response& response) {
        const auto path = base::SafeJoin(folder, request.matches[1].str());
        // A path that SafeJoin rejects gets the same 404 as a file that can't be read.
        const auto content = path ? base::ReadFile(*path) : std::nullopt;
        if (!content)
            response.status = 404;
        else if (request.path.ends_with("PatchPack"))
            SendSlowly(*content, response);
        else
            response.set_content(*content, "text/plain");
    });
    // The answers are captured by value, because the handler outlives Start. Other questions get
    // an empty one.
    state_->server.Get("/", [=](const httplib::Request& request, httplib::Response& response) {
        const std::string question = request.get_param_value("a");
        response.set_content(question == "getGroup" ? places : question == "getServer" ? games : "", "text/plain");
    });
    state_->server.Post("/", [](const httplib::Request&, httplib::Response&) {});
    // The raw pointer holds as long as the thread runs, since the destructor joins it before State
    // goes.
    state_->thread = std::thread([state = state_.get()] { state->server.listen_after_bind(); });
    while (!state_->server.is_running()) std::this_thread::yield(); // before that, nothing can stop it
}

} // namespace sample
