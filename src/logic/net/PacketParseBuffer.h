#pragma once

#include "logic/net/FrameHeader.h"

#include <optional>
#include <span>
#include <vector>

namespace ClientLogic {

class SocketBufferQueue;

/// Cuts received bytes into frames. Bytes in front of a marker are dropped; bytes without any marker are held, until
/// the buffer is full.
class PacketParseBuffer {
public:
    static constexpr std::size_t MAX_BUFFER_SIZE =
        NetDefine::MAX_PACKET_SIZE + NetDefine::FRAME_HEADER_LEN + NetDefine::SOCKET_BUF_SIZE;

    /// Takes as many bytes as fit. False when the buffer is full of bytes that no frame came out of.
    bool CopyFrom(SocketBufferQueue& queue);
    // For those who receive in place.
    std::span<uint8_t> GetRoom() { return std::span(m_Buffer).subspan(TotalLen); }
    void OnWrite(std::size_t count) { TotalLen += count; }

    /// The header of the next frame, once it is there. It stays pending until its body is taken.
    std::optional<FrameHeader> FindHeader(bool hasMarker = true);
    /// The body of the pending header, once all of it is there. It is valid until the next FindHeader.
    std::optional<std::span<uint8_t>> TakeBody();

    bool HasPacketID() const { return m_Header.has_value(); }
    std::size_t GetUnReadSize() const { return TotalLen - ReadLen; }
    void CleanUp();

private:
    std::span<uint8_t> GetUnRead() { return std::span(m_Buffer).subspan(ReadLen, GetUnReadSize()); }
    void OnRead(std::size_t count) { ReadLen += count; }
    void ResetPacket() { m_Header.reset(); }
    void DecHeader();
    void Fix(std::size_t cur_pack_unread_size = MAX_BUFFER_SIZE);

    std::vector<uint8_t> m_Buffer = std::vector<uint8_t>(MAX_BUFFER_SIZE);
    std::size_t ReadLen = 0;
    std::size_t TotalLen = 0;
    std::optional<FrameHeader> m_Header; // the pending one, whose mask byte is at ReadLen
};

} // namespace ClientLogic
