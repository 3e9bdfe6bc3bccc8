#pragma once

#include "logic/net/NetDefine.h"

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace ClientLogic {

class Packet;

enum COMPRESS_MODE : uint8_t {
    CM_DISABLE = 0,
    CM_SHORT = 1, // never sent; such a body reads as empty
    CM_MERGE_SAME_CHAR = 2
};

/// What stands in front of a message body.
struct FrameHeader {
    uint16_t PacketID = 0;
    uint8_t CompressMode = CM_DISABLE;
    uint32_t PacketSize = 0; // of the body as it travels

    static FrameHeader FromWord(uint32_t word);
    uint32_t ToWord() const;
};

class PacketPacker {
public:
    /// Writes the message as one frame and returns the frame's size; 0 when the message is too large for a frame.
    /// Small bodies are compressed. `frame` has room for MAX_PACKET_SIZE bytes.
    static int32_t Pack(const Packet& pack, std::span<uint8_t> frame);
};

/// Received bytes on their way to messages. Bytes in front of a frame's marker are dropped.
class PacketParseBuffer {
public:
    /// Where the next received bytes go; empty when the buffer is full of bytes that no frame came out of.
    std::span<uint8_t> GetRoom();
    void OnWrite(std::size_t count) { TotalLen += count; }

    /// The header of the next frame, once it is there.
    std::optional<FrameHeader> FindHeader();
    /// The body behind that header, once all of it is there. It stays valid until the next GetRoom.
    std::optional<std::span<uint8_t>> TakeBody(const FrameHeader& header);
    void CleanUp() { ReadLen = TotalLen = 0; }

private:
    std::span<uint8_t> GetUnRead() { return {m_Buffer.data() + ReadLen, TotalLen - ReadLen}; }

    static constexpr std::size_t MAX_BUFFER_SIZE =
        NetDefine::MAX_PACKET_SIZE + NetDefine::FRAME_HEADER_LEN + NetDefine::SOCKET_BUF_SIZE;
    std::vector<uint8_t> m_Buffer = std::vector<uint8_t>(MAX_BUFFER_SIZE);
    std::size_t ReadLen = 0;
    std::size_t TotalLen = 0;
};

} // namespace ClientLogic
