#pragma once

#include "logic/net/ClientSocket.h"

#include <optional>

namespace ClientLogic {

/// Drives the one connection to the game server for the logic client: it keeps the address, gives each connection its
/// id, and passes the socket's events on with their NetEventArgs.
class NetHandler {
public:
    NetHandler();
    /// Binds the socket's events. Before the first connect.
    void Init();

    /// An attempt has failed, or the server has sent a frame that can't be read.
    PacketEventHandler Event_ConnectFail;
    PacketEventHandler Event_ConnectSuccess;
    PacketEventHandler Event_Disconnect;
    PacketEventHandler Event_RecvPacket;

    /// The address of all later connects.
    void Start(const base::EndPoint& addr) { m_Addr = addr; }
    /// Ends what there is and connects anew; the result comes with a later beat. InvalidOperation before any Start.
    void DoConnect();
    void Connect() { DoConnect(); }
    void DoDisconnect(int reason) { m_Socket.Disconnect(reason); }
    bool IsConnected() const { return m_Socket.IsConnected(); }
    ClientSocket& GetSocket() { return m_Socket; }

    /// Once per frame: reports a finished connect, receives and dispatches.
    void DoHeartBeat();
    void HeartBeat(uint32_t /*tick*/) { DoHeartBeat(); }
    /// Sends what is queued; each frame ends with it.
    void Flush() { m_Socket.ProcOutput(); }
    /// Queues the message, or drops it while there is no connection. Any call may end the connection.
    void SendPacket(const Packet& pack);

private:
    int OnConnectResult(uint32_t event_id, const Packet* pack, Args* args);
    int OnSocketRecvPacket(uint32_t event_id, const Packet* pack, Args* args);
    int OnSocketError(uint32_t event_id, const Packet* pack, Args* args);
    int OnSocketDisconnect(uint32_t event_id, const Packet* pack, Args* args);

    ClientSocket m_Socket;
    std::optional<base::EndPoint> m_Addr;
    uint16_t m_SocketVersion = 0;
};

} // namespace ClientLogic
