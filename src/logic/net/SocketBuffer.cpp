/*
 * Carries a byte stream through a list of fixed-size buffers that a shared pool recycles. Write
 * fills the buffer at the write index and moves on when it is full; Read and ReadBuffer follow
 * with the read index. The queue also keeps totals of the bytes written and read, and their
 * difference is the unread size. Drained buffers leave the list through Shrink or CleanUp, and are
 * wiped before the pool keeps them.
 */
#include "logic/net/SocketBuffer.h"

#include "base/Statics.h"

#include <algorithm>

namespace ClientLogic {

std::size_t SocketBuffer::Write(std::span<const uint8_t> input) {
    // Room is only what lies behind the written bytes. Space that has been read is not used again
    // before Reset, so a drained buffer can still be full.
    const auto room = GetRoom();
    const std::size_t count = std::min(input.size(), room.size());
    std::copy_n(input.begin(), count, room.begin());
    OnWrite(count);
    return count;
}

std::size_t SocketBuffer::Read(std::span<uint8_t> output) {
    const std::size_t count = std::min(output.size(), GetUnReadSize());
    std::copy_n(GetUnRead().begin(), count, output.begin());
    OnRead(count);
    return count;
}

void SocketBuffer::CleanUp() {
    Reset();
    std::fill(m_Buffer.begin(), m_Buffer.end(), uint8_t{0});
}

SocketBufferPool& SocketBufferPool::GetSingleton() {
    static base::StaticSlot<SocketBufferPool, base::ResetStage::Base> slot;
    return slot.Get();
}

std::unique_ptr<SocketBuffer> SocketBufferPool::NewBuffer(SocketIOType io_type, SocketBufferType buffer_type) {
    // A queue that was set to another kind may have left buffers of the old one.
    for (auto& free = m_SocketBufferPool[Index(io_type)]; !free.empty();) {
        // A buffer of another type is destroyed at the end of its pass, so the search also clears
        // the list of old kinds.
        std::unique_ptr<SocketBuffer> buf = std::move(free.back());
        free.pop_back();
        if (buf->m_BufferType == buffer_type) return buf;
    }
    if (buffer_type == SocketBufferType::SysSocketRecv) return std::make_unique<SocketBufferSysSocketRecv>(io_type);
    return std::make_unique<SocketBufferCommon>(io_type);
}

void SocketBufferPool::DeleteBuffer(std::unique_ptr<SocketBuffer> buf) {
    constexpr std::size_t maxFree = 10;
    // An eleventh free buffer of the same direction is destroyed instead of kept.
    if (!buf || GetFreeNum(buf->m_IOType) >= maxFree) return;
    buf->CleanUp();
    auto& free = m_SocketBufferPool[Index(buf->m_IOType)];
    free.push_back(std::move(buf));
}

void SocketBufferQueue::Init(uint32_t init_buf_num, SocketBufferType buffer_type, uint32_t reserve_num,
                             uint32_t max_buf_num) {
    // Set before the loop, because AddBuffer asks the pool for this type.
    m_BufferType = buffer_type;
    if (reserve_num != Unchanged) m_ReserveNum = reserve_num;
    if (max_buf_num != Unchanged) m_MaxBufNum = max_buf_num;
    for (uint32_t i = 0; i < init_buf_num; ++i) AddBuffer();
}

void SocketBufferQueue::AddBuffer() {
    m_BufList.push_back(SocketBufferPool::GetSingleton().NewBuffer(m_IOType, m_BufferType));
}

void SocketBufferQueue::DeleteBuffer(std::unique_ptr<SocketBuffer> buf) {
    SocketBufferPool::GetSingleton().DeleteBuffer(std::move(buf));
}

std::size_t SocketBufferQueue::Write(std::span<const uint8_t> input) {
    // Drained buffers still count in the write index, so they are dropped before the limit is
    // judged.
    if (m_ListWriteIndex >= m_MaxBufNum) Shrink();
    if (m_ListWriteIndex >= m_MaxBufNum) return 0;
    for (auto rest = input; !rest.empty();) {
        if (m_ListWriteIndex == m_BufList.size()) AddBuffer();
        rest = rest.subspan(m_BufList[m_ListWriteIndex]->Write(rest));
        // Something is left over only when this buffer is full. If a write fills it exactly, the
        // index stays, and the next write puts nothing into it and then moves on.
        if (!rest.empty()) ++m_ListWriteIndex;
    }
    m_TotalLen += input.size();
    return input.size();
}

std::size_t SocketBufferQueue::Read(std::span<uint8_t> output) {
    const std::size_t count = std::min(output.size(), GetUnReadSize());
    if (count == 0) return 0;
    for (auto rest = output.first(count); !rest.empty();) {
        SocketBuffer& buf = *m_BufList[m_ListReadIndex];
        rest = rest.subspan(buf.Read(rest));
        if (!buf.HasData() && m_ListReadIndex < m_ListWriteIndex) ++m_ListReadIndex;
    }
    OnRead(count);
    // Once all is read, writing starts again at the first buffer. Otherwise the drained buffers
    // are released when the read index reaches the reserve.
    if (GetUnReadSize() == 0)
        CleanUp(false);
    else if (m_ListReadIndex >= m_ReserveNum)
        Shrink();
    return count;
}

SocketBuffer* SocketBufferQueue::ReadBuffer() {
    if (m_ListReadIndex > m_ReserveNum) Shrink();
    // With nothing unread the list may be empty, so it must not be indexed. Past this check, the
    // loop steps over buffers that were drained in place.
    if (GetUnReadSize() == 0) return nullptr;
    while (!m_BufList[m_ListReadIndex]->HasData() && m_ListReadIndex < m_ListWriteIndex) ++m_ListReadIndex;
    return m_BufList[m_ListReadIndex].get();
}

void SocketBufferQueue::CleanUp(bool release_all) {
    m_ListWriteIndex = m_ListReadIndex = m_TotalLen = m_TotalReadIndex = 0;
    // Buffers that stay in the list must be writable from their start again.
    for (const auto& buf : m_BufList) buf->Reset();
    for (const std::size_t kept = release_all ? 0 : m_ReserveNum; m_BufList.size() > kept; m_BufList.pop_back())
        DeleteBuffer(std::move(m_BufList.back()));
}

void SocketBufferQueue::Shrink() {
    // Buffers before the read index are full and drained, so their sizes leave both totals and the
    // unread size stays the same. With buffers of size S, 2S + 100 written and 2S + 40 read become
    // 100 and 40, still 60 unread, and the write index goes from 2 to 0.
    const auto firstKept = m_BufList.begin() + static_cast<std::ptrdiff_t>(m_ListReadIndex);
    for (auto buf = m_BufList.begin(); buf != firstKept; ++buf) {
        // The size comes from the buffer's own type, as Init may have changed the queue's type
        // since.
        const std::size_t size = SocketBuffer::SizeOf((*buf)->m_BufferType); // it was full
        m_TotalLen -= size;
        m_TotalReadIndex -= size;
        DeleteBuffer(std::move(*buf));
    }
    m_BufList.erase(m_BufList.begin(), firstKept);
    m_ListWriteIndex -= m_ListReadIndex;
    m_ListReadIndex = 0;
}

} // namespace ClientLogic
