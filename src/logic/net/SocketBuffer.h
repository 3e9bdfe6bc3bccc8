#pragma once

#include "logic/net/NetDefine.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace ClientLogic {

enum class SocketIOType : uint8_t { Send = 0, Recv = 1, Staging = 2 };
enum class SocketBufferType : uint8_t { Common = 0, SysSocketRecv = 1 };

/// A block of bytes that is filled once from its start and read once from its start.
class SocketBuffer {
public:
    virtual ~SocketBuffer() = default;
    static constexpr std::size_t SizeOf(SocketBufferType type) {
        return type == SocketBufferType::Common ? NetDefine::SOCKET_BUF_SIZE : NetDefine::SYSTEM_SOCKET_RECV_BUF_SIZE;
    }

    // Both copy as much as they can and answer the count.
    std::size_t Write(std::span<const uint8_t> input);
    std::size_t Read(std::span<uint8_t> output);

    // For those who work in place, and then say how much they did.
    std::span<uint8_t> GetRoom() { return std::span(m_Buffer).subspan(m_DataLen); }
    void OnWrite(std::size_t count) { m_DataLen += count; }
    std::span<const uint8_t> GetUnRead() const { return std::span(m_Buffer).subspan(m_ReadIdx, GetUnReadSize()); }
    void OnRead(std::size_t count) { m_ReadIdx += count; }

    std::size_t GetUnReadSize() const { return m_DataLen - m_ReadIdx; }
    bool HasData() const { return m_ReadIdx < m_DataLen; }
    bool IsFull() const { return m_DataLen == m_Buffer.size(); }
    void Reset() { m_DataLen = m_ReadIdx = 0; }
    /// Also wipes the bytes.
    void CleanUp();

    const SocketBufferType m_BufferType;
    const SocketIOType m_IOType;

protected:
    SocketBuffer(SocketBufferType buffer_type, SocketIOType io_type)
        : m_BufferType(buffer_type), m_IOType(io_type), m_Buffer(SizeOf(buffer_type)) {}

private:
    std::vector<uint8_t> m_Buffer;
    std::size_t m_DataLen = 0;
    std::size_t m_ReadIdx = 0;
};

class SocketBufferCommon final : public SocketBuffer {
public:
    explicit SocketBufferCommon(SocketIOType io_type) : SocketBuffer(SocketBufferType::Common, io_type) {}
};

class SocketBufferSysSocketRecv final : public SocketBuffer {
public:
    explicit SocketBufferSysSocketRecv(SocketIOType io_type) : SocketBuffer(SocketBufferType::SysSocketRecv, io_type) {}
};

/// Keeps up to ten free buffers for each direction.
class SocketBufferPool {
public:
    static SocketBufferPool& GetSingleton();
    std::unique_ptr<SocketBuffer> NewBuffer(SocketIOType io_type, SocketBufferType buffer_type);
    void DeleteBuffer(std::unique_ptr<SocketBuffer> buf);
    std::size_t GetFreeNum(SocketIOType io_type) const { return m_SocketBufferPool[Index(io_type)].size(); }

private:
    static std::size_t Index(SocketIOType io_type) { return static_cast<std::size_t>(io_type); }
    std::array<std::vector<std::unique_ptr<SocketBuffer>>, 3> m_SocketBufferPool;
};

/// A stream of bytes, first in, first out, in buffers of the pool. It starts without any, and takes common ones.
class SocketBufferQueue {
public:
    /// For Init: the number stays as it is.
    static constexpr uint32_t Unchanged = 0xFFFFFFFF;

    SocketBufferQueue(SocketIOType io_type, uint32_t max_buf_num, uint32_t reserve_num)
        : m_IOType(io_type), m_MaxBufNum(max_buf_num), m_ReserveNum(reserve_num) {}
    ~SocketBufferQueue() { CleanUp(true); }
    /// Sets an empty queue to another kind and number of buffers, and takes the first ones at once.
    void Init(uint32_t init_buf_num, SocketBufferType buffer_type, uint32_t reserve_num, uint32_t max_buf_num);

    /// Takes all, and answers its size; or nothing, once writing has gone past the last buffer allowed. So the last
    /// write that is taken may go beyond the limit.
    std::size_t Write(std::span<const uint8_t> input);
    /// Copies as much as there is and fits.
    std::size_t Read(std::span<uint8_t> output);
    /// The first buffer with unread bytes, or null. Who reads them in place tells both the buffer and the queue.
    SocketBuffer* ReadBuffer();
    void OnRead(std::size_t count) { m_TotalReadIndex += count; }

    std::size_t GetUnReadSize() const { return m_TotalLen - m_TotalReadIndex; }
    /// Whether so many more bytes stay within the limit.
    bool CanWriteBuffer(std::size_t count) const {
        return m_TotalLen + count <= m_MaxBufNum * SocketBuffer::SizeOf(m_BufferType);
    }

    /// Drops all bytes. The buffers go back to the pool: all, or those beyond the reserve.
    void CleanUp(bool release_all);
    /// Hands the buffers that have been read back to the pool.
    void Shrink();

private:
    void AddBuffer();
    static void DeleteBuffer(std::unique_ptr<SocketBuffer> buf);

    const SocketIOType m_IOType;
    SocketBufferType m_BufferType = SocketBufferType::Common;
    std::size_t m_MaxBufNum;
    std::size_t m_ReserveNum;

    std::vector<std::unique_ptr<SocketBuffer>> m_BufList;
    std::size_t m_ListWriteIndex = 0; // the buffers before it are full
    std::size_t m_ListReadIndex = 0;  // never past the write index
    std::size_t m_TotalLen = 0;       // what was written into the listed buffers
    std::size_t m_TotalReadIndex = 0; // and read of that
};

} // namespace ClientLogic
