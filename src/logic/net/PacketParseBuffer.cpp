/*
 * Turns a stream of received bytes into packet bodies within one flat buffer, where ReadLen and
 * TotalLen bound the unread part. New bytes go in at the end, FindHeader decodes a header and
 * leaves it pending, and TakeBody hands out a view of the body and clears the header. While either
 * one waits for more bytes, Fix may move the unread ones to the front to make room.
 */
#include "logic/net/PacketParseBuffer.h"

#include "logic/net/SocketBuffer.h"
#include "logic/support/TimeAPI.h"
#include "logic/support/ValueHelper.h"

#include <cstring>

namespace ClientLogic {

bool PacketParseBuffer::CopyFrom(SocketBufferQueue& queue) {
    if (GetRoom().empty()) return false;
    OnWrite(queue.Read(GetRoom()));
    return true;
}

std::optional<FrameHeader> PacketParseBuffer::FindHeader(bool hasMarker) {
    if (HasPacketID()) return m_Header;
    const std::size_t markerSize = hasMarker ? NetDefine::SPLIT_CHARS_LEN : 0;
    const int start = hasMarker ? ByteHelper::GetIndexOf(GetUnRead(), 0, NetDefine::SplitChars) : 0;
    if (start > 0) OnRead(static_cast<std::size_t>(start));
    if (start >= 0 && GetUnReadSize() >= markerSize + NetDefine::PACKET_HEADER_LEN) {
        // Skips only the marker. The header stays unread, because TakeBody counts it in the frame
        // size.
        OnRead(markerSize);
        DecHeader();
    } else {
        Fix();
    }
    return m_Header;
}

void PacketParseBuffer::DecHeader() {
    const auto word = GetUnRead().subspan(NetDefine::PACKET_MASK_LEN, sizeof(uint32_t));
    m_Header = FrameHeader::UnPackHeader(ValueHelper::ToUInt(word));
}

std::optional<std::span<uint8_t>> PacketParseBuffer::TakeBody() {
    // Throws std::bad_optional_access when no header is pending.
    const std::size_t size = NetDefine::PACKET_HEADER_LEN + std::size_t{m_Header.value().PacketSize};
    if (GetUnReadSize() < size) {
        Fix(size - GetUnReadSize());
        return std::nullopt;
    }
    const auto body = GetUnRead().first(size).subspan(NetDefine::PACKET_HEADER_LEN);
    OnRead(size);
    ResetPacket();
    return body;
}

/// Moves the unread bytes to the front, unless what the frame still lacks is known to fit behind them.
void PacketParseBuffer::Fix(std::size_t cur_pack_unread_size) {
    if (ReadLen == 0 || cur_pack_unread_size < GetRoom().size()) return;
    const auto rest = GetUnRead();
    // The ranges may overlap, hence memmove: with 10 bytes read and 40 unread, bytes 10 to 49 go
    // to 0 to 39.
    std::memmove(m_Buffer.data(), rest.data(), rest.size());
    ReadLen = 0;
    TotalLen = rest.size();
}

void PacketParseBuffer::CleanUp() {
    ReadLen = TotalLen = 0;
    ResetPacket();
}

} // namespace ClientLogic
