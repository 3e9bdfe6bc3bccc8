#pragma once

#include <memory>
#include <string>
#include <vector>

/// An update server on this machine, which keeps the reports that clients send. Without a reply its answer is empty.
class UpdateServer {
public:
    UpdateServer();
    ~UpdateServer();

    std::string Address() const;
    void SetReply(std::string reply);
    /// A file that it offers, "Android/ResVersion.txt", or its answer to another query, "getGroupVersion".
    void SetFile(const std::string& path, std::string content);
    /// "flag:description" of each.
    std::vector<std::string> Reports() const;

private:
    struct State;
    std::unique_ptr<State> state_;
};
