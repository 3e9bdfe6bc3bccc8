/*
 * Builds a frame back to front: the body is written behind a gap for the header, compressed if
 * that is allowed, and only then is the header filled in, because it needs the final size and
 * mode. The packer is shared and keeps one compression buffer for all messages.
 */
#include "logic/net/PacketPacker.h"

#include "base/Statics.h"
#include "logic/net/PacketPool.h"

namespace ClientLogic {

PacketPacker& PacketPacker::GetSingleton() {
    static base::StaticSlot<PacketPacker, base::ResetStage::Base> slot;
    return slot.Get();
}

int32_t PacketPacker::Pack_NoCache_MT(std::span<uint8_t> frame, const Packet& pack, FrameSender& sock, uint8_t mask) {
    const bool hasMarker = sock.SendDataHasSplitChar();
    // The body starts at byte 8 with the marker (3 + 1 + 4) and at byte 5 without it.
    const std::size_t bodyStart = hasMarker ? NetDefine::FRAME_HEADER_LEN : NetDefine::PACKET_HEADER_LEN;
    if (bodyStart + pack.GetSize() > frame.size()) return 0;
    const auto room = frame.subspan(bodyStart);
    PacketStream stream;
    stream.Init(room);
    pack.Write(stream);
    const auto written = room.first(static_cast<std::size_t>(stream.GetWriteSize()));

    FrameHeader header{.PacketID = pack.PacketID};
    const auto body = OnPack(sock, header, written, bodyStart + written.size());
    // Checked again, as compression can lengthen a body that fitted before.
    if (body.size() > room.size()) return 0;
    if (header.CompressMode != CM_DISABLE) std::copy(body.begin(), body.end(), room.begin());
    header.PacketSize = static_cast<uint32_t>(body.size());

    stream.Init(frame);
    if (hasMarker) stream.WriteArrayByte(NetDefine::SplitChars);
    stream.Write<uint8_t>(mask);
    // Id 5, mode 2 and a body of 100 bytes give 5 * 1048576 + 2 * 262144 + 100 = 5767268.
    stream.Write<uint32_t>(header.ToWord());
    return static_cast<int32_t>(bodyStart + body.size());
}

/// Chooses the compression, notes it in the header, and answers the body as it is to travel.
std::span<const uint8_t> PacketPacker::OnPack(FrameSender& sock, FrameHeader& header, std::span<const uint8_t> body,
                                              std::size_t pack_size) {
    // Counts uncompressed frames too. With the marker, a body of 2039 bytes makes a frame of 2047
    // and may be compressed; one of 2040 travels as it is.
    sock.IncCompressTotalSize(static_cast<int64_t>(pack_size));
    const PacketPool& pool = PacketPool::GetSingleton();
    if (!NetDefine::AllowCompress || !sock.IsEnableCompress() || pack_size > MaxCompressedFrame ||
        body.size() < MinCompressedBody || pool.IsDisablePacketCompress(header.PacketID))
        return body;

    // The result is sent also when it is longer than the body.
    const bool isShort = pool.IsShortCompressPacket(header.PacketID);
    header.CompressMode = isShort ? CM_SHORT : CM_MERGE_SAME_CHAR;
    const int32_t size = isShort ? QCompress::Compress_Short(body, OnPack_comp_buf, m_CompByteMapBox)
                                 : QCompress::Compress(body, OnPack_comp_buf);
    sock.IncCompressSavedSize(std::ssize(body) - size);
    // Points into the shared buffer, so the caller has to copy it before the next message is
    // packed.
    return std::span(OnPack_comp_buf).first(static_cast<std::size_t>(size));
}

} // namespace ClientLogic
