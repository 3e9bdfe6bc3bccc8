/*
 * Stands between the logic client and the socket: it turns a stored address into connections and
 * forwards the socket's events to four replaceable handlers. Init has to bind those events before
 * the first connect. After that, results and messages surface only while a beat runs, whereas a
 * disconnect can be reported from within DoConnect.
 */
#include "logic/net/NetHandler.h"

#include "logic/net/NetEventArgs.h"

namespace ClientLogic {

NetHandler::NetHandler()
    : m_Socket(NetDefine::CLIENT_MAX_SEND_BUF_NUM, NetDefine::CLIENT_MAX_RECV_BUF_NUM,
               NetDefine::CLIENT_RESERVE_SEND_BUF_NUM, NetDefine::CLIENT_RESERVE_RECV_BUF_NUM) {}

void NetHandler::Init() {
    // These limits are static and so hold for all sockets. Low halves from 210 (30 * 7) to 65534
    // get the marker, in both directions.
    NetDefine::SplitRecvData_BeginSocketID = NetDefine::SplitSendData_BeginSocketID = NetDefine::MAX_SERVER_SOCKET_ID;
    NetDefine::SplitRecvData_EndSocketID = NetDefine::SplitSendData_EndSocketID = 0xFFFF;
    m_Socket.Event_ConnectResult = std::bind_front(&NetHandler::OnConnectResult, this);
    m_Socket.Event_RecvPacket = std::bind_front(&NetHandler::OnSocketRecvPacket, this);
    m_Socket.Event_SocketError = std::bind_front(&NetHandler::OnSocketError, this);
    m_Socket.Event_Disconnect = std::bind_front(&NetHandler::OnSocketDisconnect, this);
}

void NetHandler::DoConnect() {
    // Checked before the disconnect, so a missing address leaves the present state alone.
    if (!m_Addr) throw base::InvalidOperation("there is no server to connect to yet");
    DoDisconnect(DisconnectReason::NewConnect);
    if (m_Socket.GetStatus() == CS_CONNECTING) return; // who was told has connected already
    m_Socket.Create(m_Addr->isV6);                     // Connect reports a failure
    // The version counts up with each connect, to tell successive connections apart, and returns
    // to 0 after 65535.
    m_Socket.SetSocketID(ValueHelper::ToMaskUint(NetDefine::MAX_SERVER_SOCKET_ID, m_SocketVersion++));
    m_Socket.Connect(*m_Addr);
}

void NetHandler::DoHeartBeat() {
    // The result goes first, so a connection that has just been made can already receive in this
    // beat.
    m_Socket.CheckConnectResult();
    m_Socket.ProcInput();
}

void NetHandler::SendPacket(const Packet& pack) {
    if (IsConnected()) m_Socket.SendPacket(pack);
}

int NetHandler::OnConnectResult(uint32_t event_id, const Packet* pack, Args* args) {
    const auto* result = dynamic_cast<NetEventArgs*>(args);
    // Null arguments end here too, since the cast of a null pointer gives null.
    if (!result) return RET_FAIL;
    if (result->ConnectResultEvent_GetArgs()) {
        m_Socket.InitRecvBufferQueue(SocketBufferType::SysSocketRecv, 1, NetDefine::CLIENT_RESERVE_RECV_BUF_NUM);
        DoEvent(Event_ConnectSuccess, event_id, pack, args);
    } else {
        // The socket has closed itself. To disconnect here could only end an attempt that a handler has begun.
        DoEvent(Event_ConnectFail, event_id, pack, args);
    }
    return RET_SUCCESS;
}

int NetHandler::OnSocketRecvPacket(uint32_t event_id, const Packet* pack, Args* args) {
    DoEvent(Event_RecvPacket, event_id, pack, args);
    return RET_SUCCESS;
}

int NetHandler::OnSocketError(uint32_t event_id, const Packet* pack, Args* args) {
    // An unreadable frame takes the same way as a failed attempt; the event id, 5 or 8 instead of
    // 3, still tells them apart.
    DoEvent(Event_ConnectFail, event_id, pack, args);
    return RET_SUCCESS;
}

int NetHandler::OnSocketDisconnect(uint32_t event_id, const Packet* pack, Args* args) {
    DoEvent(Event_Disconnect, event_id, pack, args);
    return RET_SUCCESS;
}

} // namespace ClientLogic
