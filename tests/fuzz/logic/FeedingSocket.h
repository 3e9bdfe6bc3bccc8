#pragma once

#include "base/Socket.h"

#include <algorithm>
#include <span>

/// What a server has sent, and how much of it arrives at a time.
struct Feed {
    std::span<const std::uint8_t> rest;
    std::size_t piece = 1000;
    bool isHeld = false; // nothing arrives for now
};

/// Connects at once, takes all that is sent, and is closed by the server at the end of the feed.
class FeedingSocket : public base::Socket {
public:
    /// All sockets from now on.
    static void Use(Feed& feed) {
        SetMaker([&feed] { return std::make_unique<FeedingSocket>(feed); });
    }
    explicit FeedingSocket(Feed& feed) : feed_(feed) {}

    void BeginConnect(const base::EndPoint&, ConnectDone done) override { done(base::SocketError::None); }
    Result Receive(char* buffer, std::size_t size) override {
        if (feed_.isHeld) return {0, base::SocketError::WouldBlock};
        const std::size_t count = std::min({size, feed_.rest.size(), feed_.piece});
        std::copy_n(feed_.rest.begin(), count, buffer);
        feed_.rest = feed_.rest.subspan(count);
        return {count, base::SocketError::None};
    }
    Result Send(const char*, std::size_t size) override { return {size, base::SocketError::None}; }
    bool PollWritable(int) override { return true; }

private:
    Feed& feed_;
};
