#include "logic/net/PacketPacker.h"

#include "logic/net/PacketPool.h"
#include "logic/net/QCompress.h"

namespace ClientLogic {

namespace {
constexpr int IdShift = 20, ModeShift = 18;
// Larger and smaller bodies travel as they are.
constexpr uint32_t MinCompressedBody = 5;
constexpr uint32_t MaxCompressedBody = 2047 - NetDefine::FRAME_HEADER_LEN;
} // namespace

FrameHeader FrameHeader::FromWord(uint32_t word) {
    return {static_cast<uint16_t>(word >> IdShift), static_cast<uint8_t>(word >> ModeShift & 3),
            word & ((1u << ModeShift) - 1)};
}

uint32_t FrameHeader::ToWord() const {
    return uint32_t{PacketID} << IdShift | uint32_t{CompressMode} << ModeShift | PacketSize;
}

int32_t PacketPacker::Pack(const Packet& pack, std::span<uint8_t> frame) {
    const auto body = frame.subspan(NetDefine::FRAME_HEADER_LEN);
    constexpr uint32_t maxBody = NetDefine::MAX_PACKET_SIZE - NetDefine::FRAME_HEADER_LEN;
    if (pack.Data->GetSize() > maxBody) return 0;
    PacketStream stream;
    stream.Init(body, maxBody);
    pack.Data->Write(stream);
    FrameHeader header{.PacketID = pack.PacketID, .PacketSize = static_cast<uint32_t>(stream.GetWriteSize())};

    if (header.PacketSize >= MinCompressedBody && header.PacketSize <= MaxCompressedBody) {
        std::array<uint8_t, 2 * MaxCompressedBody> compressed;
        header.CompressMode = CM_MERGE_SAME_CHAR;
        // The result is sent also when it is longer than the body.
        header.PacketSize = QCompress::Compress(body.first(header.PacketSize), compressed);
        std::copy_n(compressed.begin(), header.PacketSize, body.begin());
    }

    stream.Init(frame);
    stream.WriteArrayByte(NetDefine::SplitChars);
    stream.Write<uint8_t>(0); // mask
    stream.Write<uint32_t>(header.ToWord());
    return static_cast<int32_t>(NetDefine::FRAME_HEADER_LEN + header.PacketSize);
}

std::span<uint8_t> PacketParseBuffer::GetRoom() {
    if (ReadLen == TotalLen) {
        CleanUp();
    } else if (ReadLen > 0 && m_Buffer.size() - TotalLen < NetDefine::SOCKET_BUF_SIZE) {
        const auto rest = GetUnRead();
        std::memmove(m_Buffer.data(), rest.data(), rest.size());
        ReadLen = 0;
        TotalLen = rest.size();
    }
    return std::span(m_Buffer).subspan(TotalLen);
}

std::optional<FrameHeader> PacketParseBuffer::FindHeader() {
    const int marker = ByteHelper::GetIndexOf(GetUnRead(), 0, NetDefine::SplitChars);
    if (marker < 0) return std::nullopt;
    ReadLen += static_cast<std::size_t>(marker);
    if (GetUnRead().size() < NetDefine::FRAME_HEADER_LEN) return std::nullopt;
    const auto word = GetUnRead().subspan(NetDefine::SPLIT_CHARS_LEN + 1, sizeof(uint32_t));
    return FrameHeader::FromWord(ValueHelper::ToUInt(word));
}

std::optional<std::span<uint8_t>> PacketParseBuffer::TakeBody(const FrameHeader& header) {
    const auto rest = GetUnRead();
    if (rest.size() < NetDefine::FRAME_HEADER_LEN + std::size_t{header.PacketSize}) return std::nullopt;
    ReadLen += NetDefine::FRAME_HEADER_LEN + header.PacketSize;
    return rest.subspan(NetDefine::FRAME_HEADER_LEN, header.PacketSize);
}

} // namespace ClientLogic
