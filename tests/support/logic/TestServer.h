#pragma once

#include "base/Socket.h"
#include "logic/net/ProtocolMessages.h"
#include "logic/wire/IPacket.h"
#include "support/logic/WireBytes.h"

#include <concepts>

/// The game server's end of the connection. It does what the test tells it, when the test tells it.
class TestServer {
public:
    virtual ~TestServer() = default;

    void Send(std::span<const uint8_t> bytes) { Write(bytes); }
    /// Bytes as hex: "24 24 24 00".
    void Send(std::string_view hex) { Write(Bytes(hex)); }
    /// One message as a frame, uncompressed.
    void Send(uint16_t id, const ClientLogic::IPacket& message);
    template<std::derived_from<ClientLogic::IPacket> M>
    void Send(const M& message) {
        static_assert(ClientLogic::MessageId<M> != 0, "name the id");
        Send(ClientLogic::MessageId<M>, message);
    }

    /// The next frame as it came: "24 24 24 00 00 00 60 1F". Throws when none comes.
    std::string ReceiveFrame();
    /// All frames that have arrived by now, each as its id and its body: "565:FFFFFFFF 507".
    std::string Received();
    std::vector<int> ReceiveIds();
    /// The next message, which has to be of this class.
    template<class M>
    M Receive() {
        M message;
        Receive(ClientLogic::MessageId<M>, message);
        return message;
    }
    void Receive(uint16_t id, ClientLogic::IPacket& message);

    virtual void Close() = 0;

protected:
    virtual void Write(std::span<const uint8_t> bytes) = 0;
    /// Appends what has arrived to `received`; waits for it when it may. False when nothing has.
    virtual bool Read(std::vector<uint8_t>& received, bool mayWait) = 0;
    std::vector<uint8_t> received_;

private:
    struct Frame {
        std::vector<uint8_t> bytes;
        uint16_t Id() const;
        std::vector<uint8_t> Body() const;
    };
    /// Empty when there is none.
    Frame TakeFrame(bool mayWait);
};

/// A server without a network: what one side sends is there for the other at once.
class MemoryServer : public TestServer {
public:
    MemoryServer();
    ~MemoryServer() override;

    bool IsConnected() const { return isConnected_; }
    void Close() override;
    void Refuse(bool isRefusing = true) { isRefusing_ = isRefusing; }
    /// This connection has no room for further bytes of the client.
    void StopReading() { isReading_ = false; }

private:
    class ClientEnd;
    void Write(std::span<const uint8_t> bytes) override;
    bool Read(std::vector<uint8_t>& received, bool mayWait) override;

    std::vector<uint8_t> toClient_, toServer_;
    ClientEnd* client_ = nullptr;
    bool isConnected_ = false;
    bool isRefusing_ = false;
    bool isReading_ = true;
};

/// A server on the loopback address.
class LoopbackServer : public TestServer {
public:
    LoopbackServer();
    ~LoopbackServer() override;

    int Port() const { return port_; }
    /// Takes the next connection of the client, in place of the one before. Throws when none comes.
    void Accept();
    void Close() override;
    /// Whether the client has closed; waits for it a little.
    bool IsClosedByClient();

private:
    void Write(std::span<const uint8_t> bytes) override;
    bool Read(std::vector<uint8_t>& received, bool mayWait) override;

    int listener_ = -1;
    int connection_ = -1;
    int port_ = 0;
};
