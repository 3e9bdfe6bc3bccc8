#include "logic/net/NetHandler.h"

#include "logic/net/Debug.h"
#include "logic/net/QCompress.h"

namespace ClientLogic {

namespace {
// A server that never stops sending must not hold up the frame: the rest waits for the next one.
constexpr std::size_t MaxInputPerFrame = 1 << 20;
constexpr int SendTimeoutMs = 1000, SendWaitMs = 10;
} // namespace

void NetHandler::DoConnect() {
    DoDisconnect(30);
    ++m_SocketID;
    m_Status = CS_CONNECTING;
    m_ConnectResult = std::make_shared<std::atomic<int>>(-1);
    m_Socket = base::Socket::Create(m_Addr.isV6);
    if (!m_Socket) {
        *m_ConnectResult = 0;
        return;
    }
    m_Socket->BeginConnect(
        m_Addr, [result = m_ConnectResult](base::SocketError error) { *result = error == base::SocketError::None; });
}

void NetHandler::DoDisconnect(int reason) {
    if (m_Status == CS_CLOSED) return;
    // All is done before anybody hears of it: who is told may disconnect, send or connect again.
    m_Status = CS_CLOSED;
    m_Socket.reset();
    m_Events.OnDisconnect(reason);
}

void NetHandler::DoHeartBeat() {
    CheckConnectResult();
    ProcInput();
}

void NetHandler::CheckConnectResult() {
    if (m_Status != CS_CONNECTING || *m_ConnectResult == -1) return;
    const bool isSuccess = *m_ConnectResult == 1;
    if (isSuccess) {
        m_Status = CS_CONNECTED;
        m_RecvParser.CleanUp();
        m_SendSize = 0;
    } else {
        DoDisconnect(16);
    }
    m_Events.OnConnectResult(isSuccess);
}

void NetHandler::ProcInput() {
    // What a handler that threw has left behind is read first, whether or not something new has arrived.
    for (std::size_t received = 0; ParseInput() && received < MaxInputPerFrame;) {
        const auto room = m_RecvParser.GetRoom();
        if (room.empty()) return DoDisconnect(24);
        const auto [count, error] = m_Socket->Receive(reinterpret_cast<char*>(room.data()), room.size());
        if (error == base::SocketError::WouldBlock) return;
        if (error != base::SocketError::None) return DoDisconnect(150000 + static_cast<int>(error));
        if (count == 0) return DoDisconnect(32);
        m_RecvParser.OnWrite(count);
        received += count;
    }
}

/// Dispatches every whole frame. False once the connection has ended or made place for another.
bool NetHandler::ParseInput() {
    const uint32_t connection = m_SocketID;
    const auto isCurrent = [&] { return m_SocketID == connection && m_Status == CS_CONNECTED; };
    while (isCurrent()) {
        const auto header = m_RecvParser.FindHeader();
        if (!header) return true;
        if (!PacketPool::GetSingleton().IsRegister(header->PacketID) ||
            header->PacketSize >= NetDefine::MAX_PACKET_SIZE) {
            OnBadFrame(header->PacketID, header->PacketSize);
            return false;
        }
        auto body = m_RecvParser.TakeBody(*header);
        if (!body) return true;
        if (header->CompressMode == CM_SHORT) body = body->first(0);
        if (header->CompressMode == CM_MERGE_SAME_CHAR)
            body = std::span(m_DecompressBuffer).first(QCompress::Decompress(*body, m_DecompressBuffer));

        PacketPtr pack = PacketPool::GetSingleton().NewPacket(header->PacketID);
        PacketStream stream;
        stream.Init(*body);
        pack->Data->Read(stream);
        if (stream.IsFail() || stream.GetReadSize() != std::ssize(*body)) {
            OnBadFrame(header->PacketID, static_cast<uint32_t>(body->size()));
            return false;
        }
        m_Events.OnRecvPacket(std::move(pack));
    }
    return false;
}

void NetHandler::OnBadFrame(uint16_t packId, uint32_t packSize) {
    const uint32_t connection = m_SocketID;
    m_Events.OnSocketError(packId, packSize);
    if (m_SocketID == connection) DoDisconnect(24);
}

void NetHandler::SendPacket(const Packet& pack) {
    const int32_t size = PacketPacker::Pack(pack, std::span(m_SendBuffer).subspan(m_SendSize));
    if (size == 0) {
        Debug::LogErrorFormat("message {0} is too large to be sent: {1} bytes", pack.PacketID, pack.Data->GetSize());
        return;
    }
    m_SendSize += static_cast<std::size_t>(size);
    PacketPool::GetSingleton().GetPacketCountInfo().OnSend(pack.PacketID, size);
    if (m_SendSize > FlushSize) Flush();
}

void NetHandler::Flush() {
    if (!IsConnected()) return;
    auto rest = std::span(m_SendBuffer).first(std::exchange(m_SendSize, 0));
    for (int waited = 0; !rest.empty();) {
        const auto [count, error] = m_Socket->Send(reinterpret_cast<const char*>(rest.data()), rest.size());
        rest = rest.subspan(count);
        if (rest.empty()) return;
        // The peer reads slowly. It gets some time to make room.
        if (error != base::SocketError::None && error != base::SocketError::WouldBlock) return DoDisconnect(22);
        if (!m_Socket->PollWritable(SendWaitMs * 1000) && (waited += SendWaitMs) >= SendTimeoutMs)
            return DoDisconnect(22);
    }
}

} // namespace ClientLogic
