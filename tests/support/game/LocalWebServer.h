#pragma once

#include <httplib.h>
#include <map>
#include <mutex>
#include <string>
#include <thread>

/// A web server on this machine that answers paths with texts, whatever the query.
class LocalWebServer {
public:
    LocalWebServer() {
        server_.Get("/.*", [this](const httplib::Request& request, httplib::Response& response) {
            const std::lock_guard lock(mutex_);
            asked_.push_back(request.target);
            const auto found = pages_.find(request.path);
            if (found == pages_.end())
                response.status = 404;
            else
                response.set_content(found->second, "text/plain");
        });
        server_.set_keep_alive_max_count(1); // it ends at once
        port_ = server_.bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield(); // it could not be stopped before
    }
    ~LocalWebServer() {
        server_.stop();
        thread_.join();
    }

    std::string Address(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port_) + path; }
    void Set(const std::string& path, std::string page) {
        const std::lock_guard lock(mutex_);
        pages_[path] = std::move(page);
    }
    /// Paths and queries since the last time.
    std::vector<std::string> TakeAsked() {
        const std::lock_guard lock(mutex_);
        return std::exchange(asked_, {});
    }

private:
    std::mutex mutex_;
    std::map<std::string, std::string> pages_;
    std::vector<std::string> asked_;
    httplib::Server server_;
    int port_ = 0;
    std::thread thread_;
};
