/*
 * Checks a queue that keeps bytes in blocks of 8192, and the pool that takes the blocks back. The
 * queue is compared with a plain deque over random writes and reads; its limit and the pool's
 * share are then tested with whole blocks. CleanUp is the step that moves blocks from a queue to
 * the pool.
 */
#include "logic/net/SocketBuffer.h"

#include "support/logic/ManualClock.h"

#include <deque>
#include <gtest/gtest.h>
#include <random>

using namespace ClientLogic;

TEST(SocketBufferQueue, GivesTheBytesBackInTheirOrder) {
    const ManualClock process;
    // The fixed seed repeats the same steps in each run, so a reported step can be reached again.
    std::mt19937 random(1);
    // About one size in three is 0, 8192 or 16384, to hit the block borders; the others lie below
    // 20000.
    const auto anySize = [&] { return random() % 3 ? random() % 20000 : random() % 3 * 8192; };
    for (const uint32_t reserve : {0, 1, 2, 32}) {
        SocketBufferQueue queue(SocketIOType::Send, 6, reserve);
        std::deque<uint8_t> expected;
        const auto expect = [&](std::span<const uint8_t> bytes) {
            ASSERT_LE(bytes.size(), expected.size());
            ASSERT_TRUE(std::equal(bytes.begin(), bytes.end(), expected.begin()));
            expected.erase(expected.begin(), expected.begin() + std::ssize(bytes));
        };
        for (int step = 0; step < 1000; ++step) {
            std::vector<uint8_t> bytes(anySize());
            if (const auto what = random() % 5; what < 2) {
                // Without std::ref a copy of the generator would be used, and its state wouldn't
                // move on.
                std::ranges::generate(bytes, std::ref(random));
                // A write is taken whole or refused with 0, so the model grows by all the bytes or
                // by none.
                if (queue.Write(bytes) > 0) expected.insert(expected.end(), bytes.begin(), bytes.end());
            } else if (what < 4) {
                const std::size_t count = queue.Read(bytes);
                ASSERT_EQ(count, std::min(bytes.size(), expected.size()));
                expect(std::span(bytes).first(count));
            } else if (SocketBuffer* buf = queue.ReadBuffer()) {
                const auto unread = buf->GetUnRead();
                ASSERT_FALSE(unread.empty());
                // Compared before it is marked as read, since unread looks into the buffer itself.
                // Then both must be told: the buffer for its position, the queue for its total.
                expect(unread);
                buf->OnRead(unread.size());
                queue.OnRead(unread.size());
            }
            ASSERT_EQ(queue.GetUnReadSize(), expected.size()) << "reserve " << reserve << ", step " << step;
        }
    }
}

TEST(SocketBufferQueue, RefusesBeyondItsLimitUntilItIsRead) {
    const ManualClock process;
    SocketBufferQueue queue(SocketIOType::Send, 2, 32);
    std::vector<uint8_t> block(8192);
    EXPECT_EQ(queue.Write(block), 8192u);
    EXPECT_TRUE(queue.CanWriteBuffer(8192));
    EXPECT_FALSE(queue.CanWriteBuffer(8193));
    EXPECT_EQ(queue.Write(block), 8192u);
    EXPECT_EQ(queue.Write(block), 8192u) << "writing hadn't left the second buffer yet";
    EXPECT_FALSE(queue.CanWriteBuffer(1));
    // Three blocks, 24576 bytes, went in although the limit is 2. From there on nothing is taken
    // until a block has been read.
    EXPECT_EQ(queue.Write(block), 0u);
    queue.Read(block);
    EXPECT_EQ(queue.Write(block), 8192u);
}

TEST(SocketBufferPool, KeepsTenOfEachDirectionAndHandsOutTheRightKind) {
    const ManualClock process;
    SocketBufferPool& pool = SocketBufferPool::GetSingleton();
    SocketBufferQueue queue(SocketIOType::Recv, 32, 8);
    queue.Write(std::vector<uint8_t>(12 * 8192, 7));
    // Of 12 blocks the reserve of 8 stays and 4 go to the pool. CleanUp(true) gives up the 8 as
    // well, but the pool keeps ten.
    queue.CleanUp(false);
    EXPECT_EQ(pool.GetFreeNum(SocketIOType::Recv), 4u) << "the reserve stays in the queue";
    queue.CleanUp(true);
    EXPECT_EQ(pool.GetFreeNum(SocketIOType::Recv), 10u);
    EXPECT_EQ(pool.GetFreeNum(SocketIOType::Send), 0u);

    // The blocks were full of sevens, so a reused one has to be wiped.
    EXPECT_EQ(std::ranges::count(pool.NewBuffer(SocketIOType::Recv, SocketBufferType::Common)->GetRoom(), 0), 8192);
    EXPECT_EQ(pool.NewBuffer(SocketIOType::Recv, SocketBufferType::SysSocketRecv)->GetRoom().size(), 524288u);
}
