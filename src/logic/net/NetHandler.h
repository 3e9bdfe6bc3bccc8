#pragma once

#include "base/Socket.h"
#include "logic/net/PacketPacker.h"
#include "logic/net/PacketPool.h"

#include <atomic>
#include <memory>

namespace ClientLogic {

/// What the connection reports to its owner, inside the calls that the owner makes. Each operation may connect,
/// disconnect or send.
class INetEvents {
public:
    virtual ~INetEvents() = default;
    /// The end of each attempt to connect; a failed one was reported by OnDisconnect before.
    virtual void OnConnectResult(bool isSuccess) = 0;
    virtual void OnRecvPacket(PacketPtr pack) = 0;
    /// A frame that can't be read. The connection ends afterwards.
    virtual void OnSocketError(uint16_t packId, uint32_t packSize) = 0;
    /// Exactly once for each connection or attempt that ends, also when the owner ends it.
    virtual void OnDisconnect(int reason) = 0;
};

/// The one TCP connection to the game server: messages in, messages out.
///
/// Reasons of its own for a disconnect: 16 the connect failed, 22 the output could not be written, 24 a frame could not
/// be read, 32 the server closed, 150000 + error a failed receive.
class NetHandler {
public:
    explicit NetHandler(INetEvents& events) : m_Events(events) {}

    /// The address of this and all later connects.
    void Start(const base::EndPoint& addr) { m_Addr = addr; }
    /// Ends what there is, with reason 30, and connects anew. The result comes with a later beat.
    void DoConnect();
    void DoDisconnect(int reason);
    bool IsConnected() const { return m_Status == CS_CONNECTED; }

    /// Once per frame: reports a finished connect, receives and dispatches.
    void DoHeartBeat();
    /// Sends what is queued; each frame ends with it.
    void Flush();
    /// Queues the message; a long queue goes out at once. So any call may end the connection.
    void SendPacket(const Packet& pack);

private:
    enum CONNECT_STATUS { CS_CONNECTING = 0, CS_CONNECTED = 1, CS_CLOSED = 3 };

    void CheckConnectResult();
    void ProcInput();
    bool ParseInput();
    void OnBadFrame(uint16_t packId, uint32_t packSize);

    INetEvents& m_Events;
    base::EndPoint m_Addr;
    std::unique_ptr<base::Socket> m_Socket;
    CONNECT_STATUS m_Status = CS_CLOSED;
    uint32_t m_SocketID = 0; // counts the connections, so that work on an old one notices a new one
    /// -1 until the attempt has ended; set on a worker thread. Each attempt has its own.
    std::shared_ptr<std::atomic<int>> m_ConnectResult;

    PacketParseBuffer m_RecvParser;
    std::vector<uint8_t> m_DecompressBuffer = std::vector<uint8_t>(2 * NetDefine::MAX_PACKET_SIZE);

    static constexpr std::size_t FlushSize = 4 * NetDefine::SOCKET_BUF_SIZE;
    std::vector<uint8_t> m_SendBuffer = std::vector<uint8_t>(FlushSize + NetDefine::MAX_PACKET_SIZE);
    std::size_t m_SendSize = 0;
};

} // namespace ClientLogic
