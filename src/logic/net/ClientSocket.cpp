/*
 * Runs one connection from the attempt to its end. Connect starts it, a worker leaves the result
 * in is_connect, and CheckConnectResult picks it up when the owner calls. ProcInput moves bytes
 * from the socket through the receive queue into the parser, whose frames become packets and
 * events; SendPacket packs into the send queue, and ProcOutput empties that into the socket. A
 * failure of the stream ends in Disconnect. As handlers may end or replace the connection, the
 * input side compares socket id and status again after its events.
 */
#include "logic/net/ClientSocket.h"

#include "logic/net/NetEventArgs.h"
#include "logic/support/Debug.h"
#include "logic/support/TimeAPI.h"

#include <chrono>

namespace ClientLogic {

namespace {

// Above this, SendPacket doesn't leave the queue to the owner's next ProcOutput.
constexpr std::size_t FlushSize = 4 * NetDefine::SOCKET_BUF_SIZE;
// Covers one call of Send as a whole, not each wait in it.
constexpr std::chrono::milliseconds SendTimeout{1000};

bool HasMarker(uint32_t sock_id, uint32_t begin, uint32_t end) {
    // The low 16 bits decide, and the end is exclusive: with a range of 10 to 20, the id
    // 0x0001000A (low half 10) has the marker, and 20 has not.
    const uint32_t low = sock_id & 0xFFFF;
    return begin <= low && low < end;
}

} // namespace

ClientSocket::ClientSocket(uint32_t max_send_buf_num, uint32_t max_recv_buf_num, uint32_t resv_send_buf_num,
                           uint32_t resv_recv_buf_num)
    : m_RecvQueue(SocketIOType::Recv, max_recv_buf_num, resv_recv_buf_num),
      m_SendQueue(SocketIOType::Send, max_send_buf_num, resv_send_buf_num) {}

// Connecting and disconnecting.

bool ClientSocket::Create(bool isV6) {
    // CS_CLOSING passes, so a handler of Event_Disconnect can already make the next socket.
    if (CStatus == CS_CONNECTING || CStatus == CS_CONNECTED) throw base::InvalidOperation("the socket is in use");
    CSocket = base::Socket::Create(isV6);
    return CSocket != nullptr;
}

void ClientSocket::Connect(const base::EndPoint& addr) {
    // Comes first, as Disconnect ignores a failure while the status is still CS_CLOSED.
    CStatus = CS_CONNECTING;
    is_connect = std::make_shared<std::atomic<int>>(-1);
    if (!CSocket) return Disconnect(DisconnectReason::ConnectNotStarted(base::SocketError::Other));
    try {
        // The callback holds its own share of the result and nothing of this object, so it may
        // still run when a new attempt has begun or the object is gone.
        CSocket->BeginConnect(
            addr, [result = is_connect](base::SocketError error) { *result = error == base::SocketError::None; });
    } catch (const base::SocketException& failure) {
        Disconnect(DisconnectReason::ConnectNotStarted(failure.error));
    }
}

void ClientSocket::CheckConnectResult() {
    // The status is tested first, because is_connect is null before the first Connect.
    if (CStatus == CS_CONNECTING && *is_connect != -1) OnConnectResult(*is_connect == 1);
}

void ClientSocket::OnConnectResult(bool IsSuccess) {
    if (IsSuccess)
        OnConnected();
    else
        Disconnect(DisconnectReason::ConnectFailed);
    NetEventArgs args;
    args.ConnectResultEvent_SetArgs(IsSuccess);
    DoEvent(Event_ConnectResult, NET_EVENT_CONNECT_RESULT, nullptr, &args);
}

void ClientSocket::OnConnected() {
    // What an earlier connection left, half a frame included, must not run into the new stream.
    // Messages queued during the attempt go as well.
    m_SendQueue.CleanUp(false);
    m_RecvQueue.CleanUp(false);
    m_RecvParser.CleanUp();
    CStatus = CS_CONNECTED;
}

void ClientSocket::Disconnect(int reason) {
    if (CStatus == CS_CLOSING || CStatus == CS_CLOSED) return;
    // The old socket closes after the event, however that ends; one that the handler has made meanwhile is left alone.
    struct Closing {
        CONNECT_STATUS& status;
        std::unique_ptr<base::Socket> socket;
        // Runs also when the handler throws. If the handler has called Connect successfully, the
        // status is CS_CONNECTING and stays so.
        ~Closing() {
            if (status == CS_CLOSING) status = CS_CLOSED;
        }
    } closing{CStatus, std::move(CSocket)};
    // Before the event: what its handler sends or stops must not raise it again.
    CStatus = CS_CLOSING;
    NetEventArgs args;
    args.DisconnectPakcetEvent_SetArgs(reason, m_SocketID);
    DoEvent(Event_Disconnect, NET_EVENT_DISCONNECT, nullptr, &args);
}

bool ClientSocket::GiveUp(int reason) {
    Disconnect(reason);
    return false;
}

// The way in.

void ClientSocket::InitRecvBufferQueue(SocketBufferType buffer_type, uint32_t reserve_num, uint32_t max_buf_num) {
    m_RecvQueue.CleanUp(true);
    m_RecvQueue.Init(1, buffer_type, reserve_num, max_buf_num);
}

bool ClientSocket::ProcInput() {
    if (!IsConnected()) return true;
    const uint32_t connection = m_SocketID;
    // What a handler that threw has left behind comes first, whether more has arrived or the server has gone.
    if (!ParseOrGiveUp()) return false;
    // A handler that ended or replaced the connection is no failure of this call, hence true.
    if (!IsStill(connection)) return true;
    return Recv() && ParseOrGiveUp();
}

bool ClientSocket::Recv() {
    // A close can also show as 0 bytes in a later round, after a full buffer. That just ends the
    // loop, so what came before is still parsed, and the first read of the next beat reports the
    // loss.
    for (bool isFirst = true;; isFirst = false) {
        m_RecvBuffer.Reset();
        const auto room = m_RecvBuffer.GetRoom();
        const auto [count, error] = CSocket->Receive(reinterpret_cast<char*>(room.data()), room.size());
        if (error == base::SocketError::WouldBlock) return true;
        // Something has happened, and it brought no bytes: the server has closed or reset, or can't be reached.
        if (isFirst && count == 0) return GiveUp(DisconnectReason::Lost);
        if (error != base::SocketError::None) return GiveUp(DisconnectReason::RecvFailed(error));

        m_Traffic.LastRecvSize = count;
        m_RecvBuffer.OnWrite(count);
        // A short write would leave a gap in the stream, and the frames behind it couldn't be told
        // apart.
        if (m_RecvQueue.Write(m_RecvBuffer.GetUnRead()) < count) return GiveUp(DisconnectReason::RecvQueueFull);
        // A server that never stops sending gets one queue full in each beat.
        if (!m_RecvBuffer.IsFull() || !m_RecvQueue.CanWriteBuffer(room.size())) return true;
    }
}

bool ClientSocket::ParseOrGiveUp() {
    const uint32_t connection = m_SocketID;
    if (ParseInput()) return true;
    // The handler of a bad frame may have put a new connection in place, which must not be closed
    // for the old one's fault.
    if (IsStill(connection)) Disconnect(DisconnectReason::ParseFailed);
    return false;
}

/// Raises the event of every whole frame, until a handler ends the connection. False when that has to be given up.
bool ClientSocket::ParseInput() {
    const uint32_t connection = m_SocketID;
    const bool hasMarker =
        HasMarker(m_SocketID, NetDefine::SplitRecvData_BeginSocketID, NetDefine::SplitRecvData_EndSocketID);
    PacketPool& pool = PacketPool::GetSingleton();
    NetEventArgs args;
    while (IsStill(connection)) {
        const auto header = m_RecvParser.FindHeader(hasMarker);
        // Checked before the body is awaited, else a wrong size would keep the parser collecting
        // bytes for a frame that doesn't exist.
        if (header && (!pool.IsRegister(header->PacketID) || header->PacketSize >= NetDefine::MAX_PACKET_SIZE))
            return OnBadFrame(NET_EVENT_BAD_HEADER, header->PacketID, header->PacketSize);
        const auto received = header ? m_RecvParser.TakeBody() : std::nullopt;
        if (!received) {
            // An unfinished frame is no error: its start stays in the parser until more arrives.
            if (m_RecvQueue.GetUnReadSize() == 0) return true;
            if (!m_RecvParser.CopyFrom(m_RecvQueue)) return false;
            continue;
        }

        const auto body = DecBody(header->CompressMode, *received);
        const PacketPtr pack = pool.NewPacket(header->PacketID);
        PacketStream stream;
        stream.Init(body);
        // The packet has to use up the body exactly: if 10 bytes came and it reads 8, the frame is
        // bad.
        if (!pack->Read(stream) || stream.GetReadSize() != std::ssize(body))
            return OnBadFrame(NET_EVENT_BAD_BODY, header->PacketID, body.size());
        m_Traffic.LastPacketID = header->PacketID;
        DoEvent(Event_RecvPacket, NET_EVENT_RECV_PACKET, pack.get(), &args);
    }
    return true;
}

// Bodies of other modes pass unchanged. An unpacked one lies in a buffer that the next compressed
// frame overwrites, so it must be read before that.
std::span<uint8_t> ClientSocket::DecBody(uint8_t mode, std::span<uint8_t> body) {
    if (mode != CM_SHORT && mode != CM_MERGE_SAME_CHAR) return body;
    const std::span output(ParseInput_comp_buf);
    const int32_t size =
        mode == CM_SHORT
            ? QCompress::Decompress_Short(body, output, PacketPacker::GetSingleton().GetDecompressByteMap())
            : QCompress::Decompress(body, output);
    return output.first(static_cast<std::size_t>(size));
}

// The false it returns lets ParseOrGiveUp disconnect. A handler that throws skips that step, so it
// is done here before the exception goes on.
bool ClientSocket::OnBadFrame(uint32_t event_id, uint16_t pack_id, std::size_t pack_size) {
    const uint32_t connection = m_SocketID;
    m_RecvParser.CleanUp();
    NetEventArgs args;
    args.RecvErrorPacketEvent_SetArgs(pack_id, static_cast<uint32_t>(pack_size));
    try {
        DoEvent(Event_SocketError, event_id, nullptr, &args);
    } catch (...) {
        // Else the next beat would go on behind the gap, as if nothing had happened.
        if (IsStill(connection)) Disconnect(DisconnectReason::ParseFailed);
        throw;
    }
    return false;
}

// The way out.

bool ClientSocket::SendDataHasSplitChar() const {
    return HasMarker(m_SocketID, NetDefine::SplitSendData_BeginSocketID, NetDefine::SplitSendData_EndSocketID);
}

void ClientSocket::SendPacket(const Packet& pack) {
    const int32_t size = PacketPacker::GetSingleton().Pack(default_send_data_buf, pack, *this);
    if (size == 0)
        return Debug::LogErrorFormat("message {0} is too large to be sent: {1} bytes", pack.PacketID, pack.GetSize());
    NetEventArgs args;
    args.SendPacketEvent_SetArgs(pack.PacketID);
    // A refused message leaves no log entry, and the pool's OnSendPacket isn't called for it.
    if (DoEvent(Event_SendPacket, pack.PacketID, &pack, &args) != RET_SUCCESS) return;

    if (m_SendQueue.Write(std::span(default_send_data_buf).first(static_cast<std::size_t>(size))) > 0)
        PacketPool::GetSingleton().OnSendPacket(pack, size);
    else
        Debug::LogErrorFormat("message {0} is dropped, the send queue is full: {1} bytes", pack.PacketID, size);
    // The result isn't passed on: a caller that depends on the connection has to ask IsConnected
    // afterwards.
    if (m_SendQueue.GetUnReadSize() > FlushSize) ProcOutput();
}

bool ClientSocket::ProcOutput() {
    if (!IsConnected()) return true;
    // CountSent adds to this for each buffer, so it ends as the sum of the flush.
    m_Traffic.LastSendSize = 0;
    while (SocketBuffer* buf = m_SendQueue.ReadBuffer()) {
        const auto bytes = buf->GetUnRead();
        if (!Send(bytes)) return GiveUp(DisconnectReason::SendFailed);
        buf->OnRead(bytes.size());
        m_SendQueue.OnRead(bytes.size());
        CountSent(bytes.size());
    }
    m_SendQueue.CleanUp(false);
    return true;
}

/// Writes all the bytes. A peer that reads slowly gets some time to make room for them.
bool ClientSocket::Send(std::span<const uint8_t> bytes) {
    using namespace std::chrono;
    // Of 1000 bytes the socket may take 600; the other 400 wait until it is writable again, under
    // the same deadline. The caller is blocked meanwhile, for up to about a second with each
    // buffer.
    for (const auto deadline = steady_clock::now() + SendTimeout;;) {
        const auto [count, error] = CSocket->Send(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        // WouldBlock is no failure here; it leads to the wait below.
        if (error != base::SocketError::None && error != base::SocketError::WouldBlock) return false;
        bytes = bytes.subspan(count);
        if (bytes.empty()) return true;
        const auto left = duration_cast<microseconds>(deadline - steady_clock::now()).count();
        if (left <= 0 || !CSocket->PollWritable(static_cast<int>(left))) return false;
    }
}

void ClientSocket::CountSent(std::size_t size) {
    const uint32_t now = TimeAPI::GetTime();
    // The exchange stores the new second and yields the old one. Writes of 300 and 200 bytes in
    // second 100 give 500; one of 50 in second 101 starts again and gives 50.
    if (std::exchange(m_Traffic.LastSendSec, now) != now) m_Traffic.LastSecSendSize = 0;
    m_Traffic.LastSecSendSize += size;
    m_Traffic.LastSendSize += size;
    m_Traffic.TotalSendSize += size;
}

} // namespace ClientLogic
