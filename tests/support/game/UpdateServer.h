#pragma once

#include <climits>
#include <filesystem>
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
    /// One that is read from the disk as it goes out.
    void SetFileOnDisk(const std::string& path, const std::filesystem::path& file);

    enum class Fault {
        None,
        Cut,        // half of the file, then the end of the connection
        Stall,      // half of it, and the rest when the fault is taken away
        Page,       // HTML in its place
        Broken,     // status 500
        Refused,    // status 403
        WrongBytes, // as many, but others
        NoLength    // whole, but not announced
    };
    /// For the next requests for a file.
    void SetFault(const std::string& path, Fault fault, int times = INT_MAX);
    /// How often a file has been asked for.
    int Asked(const std::string& path) const;
    /// "flag:description" of each.
    std::vector<std::string> Reports() const;

private:
    struct State;
    std::unique_ptr<State> state_;
};
