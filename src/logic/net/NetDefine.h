#pragma once

#include <array>
#include <cstdint>

namespace ClientLogic {

/// The measures of the wire. A frame is "$$$", a mask byte, a word with id, compression and body size, and the body.
struct NetDefine {
    static constexpr int32_t MAX_PACKET_SIZE = 128000;               // of a frame; a received body has to be smaller
    static constexpr int32_t MAX_PACKET_SIZE_HALF = MAX_PACKET_SIZE; // the byte buffer of messages that scripts define
    static constexpr int32_t MAX_CLIENT_PACKET_SIZE = 4096;          // the client checks neither this nor the next
    static constexpr int32_t MAX_BROADCAST_PACKET_SIZE = 1024;
    static constexpr uint16_t MAX_PACKET_ID = 1024; // every id is below it

    static constexpr std::array<uint8_t, 3> SplitChars{'$', '$', '$'};
    static constexpr int32_t SPLIT_CHARS_LEN = SplitChars.size();
    static constexpr int32_t PACKET_MASK_LEN = 1;
    static constexpr int32_t PACKET_HEADER_LEN = PACKET_MASK_LEN + 4; // and the header word
    static constexpr int32_t FRAME_HEADER_LEN = SPLIT_CHARS_LEN + PACKET_HEADER_LEN;

    // The header word: the id in bits 31 to 20, the compression in 19 and 18, the body's size below.
    static constexpr int32_t MAX_PACKET_ID_OFFSET = 20;
    static constexpr uint32_t MAX_PACKET_ID_FLAG = (1u << MAX_PACKET_ID_OFFSET) - 1;
    static constexpr uint32_t PACKET_SIZE_LIMIT = 1u << 18;

    static constexpr int32_t SOCKET_BUF_SIZE = 8192;
    static constexpr int32_t SYSTEM_SOCKET_RECV_BUF_SIZE = 524288;
    // How many buffers a socket's queues may have, and how many they keep when they run empty.
    static constexpr uint32_t CLIENT_MAX_SEND_BUF_NUM = 32, CLIENT_MAX_RECV_BUF_NUM = 32;
    static constexpr uint32_t CLIENT_RESERVE_SEND_BUF_NUM = 32, CLIENT_RESERVE_RECV_BUF_NUM = 32;

    static constexpr uint16_t MAX_SID_GROUP_NUM = 30;
    static constexpr uint16_t MAX_SERVER_SOCKET_ID = MAX_SID_GROUP_NUM * 7; // the first socket id of a client
    // Frames carry the marker when the low half of the socket's id lies from the begin to before the end.
    static inline uint32_t SplitSendData_BeginSocketID = 0, SplitSendData_EndSocketID = 0;
    static inline uint32_t SplitRecvData_BeginSocketID = 0, SplitRecvData_EndSocketID = 0;

    static inline bool AllowCompress = true; // of what is sent, on any socket
};

} // namespace ClientLogic
