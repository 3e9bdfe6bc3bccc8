#pragma once

#include "logic/net/FrameHeader.h"
#include "logic/net/QCompress.h"

#include <span>

namespace ClientLogic {

class Packet;

/// A connection as the packer sees it: how it wants its frames, and what compression has done for it.
class FrameSender {
public:
    virtual ~FrameSender() = default;
    virtual bool SendDataHasSplitChar() const { return true; }

    void SetEnableCompress(bool is_enable) { m_EnableCompress = is_enable; }
    bool IsEnableCompress() const { return m_EnableCompress; }
    /// The bytes of all frames before compression.
    int64_t GetCompressTotalSize() const { return m_CompressTotalSize; }
    void IncCompressTotalSize(int64_t size) { m_CompressTotalSize += size; }
    /// Negative while compression has made more than it saved.
    int64_t GetCompressSavedSize() const { return m_CompressSavedSize; }
    void IncCompressSavedSize(int64_t size) { m_CompressSavedSize += size; }

private:
    bool m_EnableCompress = true;
    int64_t m_CompressTotalSize = 0;
    int64_t m_CompressSavedSize = 0;
};

/// Turns messages into frames.
class PacketPacker {
public:
    static PacketPacker& GetSingleton();
    PacketPacker() { ResetCompressByteMap(); }

    /// Writes the message as one frame, small bodies compressed, and returns the frame's size; 0 when the message is
    /// too large for a frame. `frame` has room for MAX_PACKET_SIZE bytes.
    int32_t Pack(std::span<uint8_t> frame, const Packet& pack, FrameSender& sock) {
        return Pack_NoCache_MT(frame.first(NetDefine::MAX_PACKET_SIZE), pack, sock, 0);
    }
    /// Packs into a buffer of any size, and with any mask byte.
    int32_t Pack_NoCache_MT(std::span<uint8_t> frame, const Packet& pack, FrameSender& sock, uint8_t mask);

    void ResetCompressByteMap() { QCompress::Compress_Short_CreateByteMap(m_CompByteMapBox, m_DecompByteMapBox); }
    const QCompress::ByteMap& GetCompressByteMap() const { return m_CompByteMapBox; }
    const QCompress::ByteMap& GetDecompressByteMap() const { return m_DecompByteMapBox; }

private:
    // Larger frames and smaller bodies travel as they are.
    static constexpr std::size_t MaxCompressedFrame = 2047, MinCompressedBody = 5;

    std::span<const uint8_t> OnPack(FrameSender& sock, FrameHeader& header, std::span<const uint8_t> body,
                                    std::size_t pack_size);

    QCompress::ByteMap m_CompByteMapBox, m_DecompByteMapBox;
    std::array<uint8_t, 2 * MaxCompressedFrame> OnPack_comp_buf;
};

} // namespace ClientLogic
