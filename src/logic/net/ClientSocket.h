#pragma once

#include "base/Socket.h"
#include "logic/net/IPacketEventContainer.h"
#include "logic/net/PacketPacker.h"
#include "logic/net/PacketParseBuffer.h"
#include "logic/net/SocketBuffer.h"

#include <atomic>
#include <memory>

namespace ClientLogic {

enum CONNECT_STATUS { CS_CONNECTING = 0, CS_CONNECTED = 1, CS_CLOSING = 2, CS_CLOSED = 3, CONNECT_STATUS_NUM = 4 };

/// Why a connection has ended, as the presentation and the scripts hear it.
struct DisconnectReason {
    static constexpr int RecvQueueFull = 15;
    static constexpr int ConnectFailed = 16;
    static constexpr int SendFailed = 22;
    static constexpr int ParseFailed = 24;
    static constexpr int Stopped = 28;
    static constexpr int NewConnect = 30;
    static constexpr int Lost = 32;
    static constexpr int ConnectNotStarted(base::SocketError error) { return 1000 * static_cast<int>(error) + 4; }
    static constexpr int RecvFailed(base::SocketError error) { return 150000 + static_cast<int>(error); }
};

/// One TCP connection at a time: messages in, messages out. It works only inside the calls of its owner, and tells it
/// through the events, which bring NetEventArgs. Their handlers may send, disconnect, connect under a new socket id, or
/// throw.
class ClientSocket : public FrameSender {
public:
    ClientSocket(uint32_t max_send_buf_num, uint32_t max_recv_buf_num, uint32_t resv_send_buf_num,
                 uint32_t resv_recv_buf_num);

    /// The end of each attempt that was started and not given up. A failed one was told as a disconnect before.
    PacketEventHandler Event_ConnectResult;
    /// The packet goes back to its pool when the handler ends.
    PacketEventHandler Event_RecvPacket;
    /// A frame that can't be read. The connection ends afterwards.
    PacketEventHandler Event_SocketError;
    /// Exactly once for each connection or attempt that ends, also when the owner ends it.
    PacketEventHandler Event_Disconnect;
    /// Before a message is queued. Any answer but 0 drops it.
    PacketEventHandler Event_SendPacket;

    /// Tells the connections apart; its low half says whether their frames carry the marker (NetDefine).
    void SetSocketID(uint32_t sock_id) { m_SocketID = sock_id; }
    uint32_t GetSocketID() const { return m_SocketID; }
    bool SendDataHasSplitChar() const override;

    /// Makes the system's socket for the next Connect. Only while there is no connection.
    bool Create(bool isV6);
    /// The result comes with a later CheckConnectResult; there is no time-out.
    void Connect(const base::EndPoint& addr);
    void CheckConnectResult();
    void Disconnect(int reason);
    CONNECT_STATUS GetStatus() const { return CStatus; }
    bool IsConnected() const { return CStatus == CS_CONNECTED; }

    /// Receives what has arrived, as far as the queue takes it, and raises the event of each whole frame. It never
    /// waits. False when it has given the connection up.
    bool ProcInput();
    /// Drops what is queued, and gives the queue buffers of another kind and number.
    void InitRecvBufferQueue(SocketBufferType buffer_type, uint32_t reserve_num, uint32_t max_buf_num);

    /// Queues the message; a long queue goes out at once. So any call may end the connection.
    void SendPacket(const Packet& pack);
    /// Sends what is queued. False when it has given the connection up.
    bool ProcOutput();

    /// Counted over all connections.
    struct Traffic {
        uint64_t TotalSendSize = 0;
        uint64_t LastSendSize = 0;    // of the last flush
        uint32_t LastSendSec = 0;     // the server time of the last write
        uint64_t LastSecSendSize = 0; // within that second
        uint64_t LastRecvSize = 0;    // of the last read
        uint16_t LastPacketID = 0;    // that was received
    };
    const Traffic& GetTraffic() const { return m_Traffic; }

private:
    void OnConnectResult(bool IsSuccess);
    void OnConnected();
    /// Whether the connection still stands that had this id before a handler ran.
    bool IsStill(uint32_t sock_id) const { return m_SocketID == sock_id && IsConnected(); }
    bool GiveUp(int reason);

    bool Recv();
    bool ParseOrGiveUp();
    bool ParseInput();
    std::span<uint8_t> DecBody(uint8_t mode, std::span<uint8_t> body);
    bool OnBadFrame(uint32_t event_id, uint16_t pack_id, std::size_t pack_size);

    bool Send(std::span<const uint8_t> bytes);
    void CountSent(std::size_t size);

    std::unique_ptr<base::Socket> CSocket;
    CONNECT_STATUS CStatus = CS_CLOSED;
    uint32_t m_SocketID = 0;
    /// -1 until the attempt has ended, then 1 or 0; set on a worker thread. Each attempt has its own, as the worker of
    /// an old one may come late.
    std::shared_ptr<std::atomic<int>> is_connect;

    SocketBufferCommon m_RecvBuffer{SocketIOType::Staging};
    SocketBufferQueue m_RecvQueue;
    PacketParseBuffer m_RecvParser;
    std::vector<uint8_t> ParseInput_comp_buf = std::vector<uint8_t>(2 * NetDefine::MAX_PACKET_SIZE);

    std::vector<uint8_t> default_send_data_buf = std::vector<uint8_t>(NetDefine::MAX_PACKET_SIZE);
    SocketBufferQueue m_SendQueue;
    Traffic m_Traffic;
};

} // namespace ClientLogic
