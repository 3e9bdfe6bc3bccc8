#pragma once

#include <array>
#include <cstdint>

namespace ClientLogic {

/// The measures of the wire. A frame is "$$$", a mask byte, a word with id, compression and body size, and the body.
struct NetDefine {
    static constexpr int32_t MAX_PACKET_SIZE = 128000;               // of a frame; a received body has to be smaller
    static constexpr int32_t MAX_PACKET_SIZE_HALF = MAX_PACKET_SIZE; // the byte buffer of messages that scripts define
    static constexpr int32_t SOCKET_BUF_SIZE = 8192;
    static constexpr uint16_t MAX_PACKET_ID = 1024; // every id is below it

    static constexpr std::array<uint8_t, 3> SplitChars{'$', '$', '$'};
    static constexpr int32_t SPLIT_CHARS_LEN = SplitChars.size();
    static constexpr int32_t PACKET_HEADER_LEN = 5; // mask byte and header word
    static constexpr int32_t FRAME_HEADER_LEN = SPLIT_CHARS_LEN + PACKET_HEADER_LEN;
};

} // namespace ClientLogic
