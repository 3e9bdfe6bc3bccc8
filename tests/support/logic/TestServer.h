#pragma once

#include "logic/net/IPacket.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// A game server on the loopback address. It does what the test tells it, when the test tells it.
class TestServer {
public:
    TestServer();
    ~TestServer();
    TestServer(const TestServer&) = delete;
    TestServer& operator=(const TestServer&) = delete;

    int Port() const { return port_; }
    /// Takes the next connection of the client, in place of the one before. Throws when none comes.
    void Accept();
    void Close();

    void Send(std::span<const uint8_t> bytes);
    /// Bytes as hex: "24 24 24 00".
    void Send(std::string_view hex);
    /// One message as a frame, uncompressed.
    void Send(uint16_t id, const ClientLogic::IPacket& message);

    /// The next frame as hex: "24 24 24 00 00 00 60 1F". Throws when none comes.
    std::string ReceiveFrame();
    /// The ids of the frames that have arrived by now.
    std::vector<int> ReceiveIds();
    /// Whether the client has closed; waits for it a little.
    bool IsClosedByClient();

private:
    bool Fill(int milliseconds);
    std::vector<uint8_t> TakeFrame();

    int listener_ = -1;
    int connection_ = -1;
    int port_ = 0;
    std::vector<uint8_t> received_;
};
