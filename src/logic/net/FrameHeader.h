#pragma once

#include "logic/net/NetDefine.h"

namespace ClientLogic {

/// The fourth value that the header has room for is read as CM_DISABLE.
enum COMPRESS_MODE : uint8_t {
    CM_DISABLE = 0,
    CM_SHORT = 1, // no message is sent so; such a body reads as empty
    CM_MERGE_SAME_CHAR = 2
};

/// The word in front of a message body. The mask byte before it belongs to a cipher that neither side uses: it is sent
/// as 0, and ignored.
struct FrameHeader {
    uint16_t PacketID = 0;
    uint8_t CompressMode = CM_DISABLE;
    uint32_t PacketSize = 0; // of the body as it travels

    static constexpr FrameHeader UnPackHeader(uint32_t head_val) {
        const uint32_t rest = head_val & NetDefine::MAX_PACKET_ID_FLAG;
        return {static_cast<uint16_t>(head_val >> NetDefine::MAX_PACKET_ID_OFFSET),
                static_cast<uint8_t>(rest / NetDefine::PACKET_SIZE_LIMIT), rest % NetDefine::PACKET_SIZE_LIMIT};
    }
    constexpr uint32_t ToWord() const { return PacketHead(PacketID, PacketSize) + PacketCompressMode(CompressMode); }

    static constexpr uint32_t PacketHead(uint32_t pack_id, uint32_t packsize) {
        return (pack_id << NetDefine::MAX_PACKET_ID_OFFSET) + packsize;
    }
    static constexpr uint32_t PacketCompressMode(uint32_t mode) { return mode * NetDefine::PACKET_SIZE_LIMIT; }
};

} // namespace ClientLogic
