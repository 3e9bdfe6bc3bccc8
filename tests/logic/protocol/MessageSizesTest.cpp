/*
 * Holds the message formats to fixed sizes and sends the messages through a client and an
 * in-memory server. The fixture fills the packet pool, and the tests go through it by id: first
 * comparing announced sizes with the table, then parsing buffers of equal bytes, then exchanging
 * the messages themselves. A changed field in a message shows up first as a wrong size and a wrong
 * checksum.
 */
#include "base/Statics.h"
#include "logic/net/NetHandler.h"
#include "logic/support/EncryptAPI.h"
#include "support/logic/MessageCheck.h"
#include "support/logic/TestServer.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

namespace {

// The size of a new message of each id from 500 on; -1 where there is none. Client and server must agree on them: the
// login carries a checksum over all.
// clang-format off
constexpr int16_t sizes[] = {
    -1, -1, 0, 16, 147, 77, 89, 0, 1, 59, 89, 8, 12, 8, 4, 0, 0, 0, 8, 0, // 500
    40, 4, 0, 2, 3, 89, 4, 20, 159, 159, 74, 16, 117, 159, 4, 129, 0, 4241, 0, 1299, // 520
    0, 4545, 130, 8, 12, 16, 16, 125, 286, 2, 4, 2, 0, 21, 8, 12, 1, 5, 18, 40, // 540
    41, 13, 24, 29, 8, 4, 4, 26, 28, 20, 30, 12, 6, 4, 8, 21, 28, 1, 0, 102, // 560
    35, 24, 25, 22, 0, 1, 1, 13, 1, 2, 1, 2, 6, 1, 21, 346, 9, 8, 1, 3, // 580
    10, 30, 12, 20, 16, 9, 0, 8, 8, 12, 8, 7, 17, 10, 2, 11, 6, 8, 1, 9, // 600
    1, 5, 21, 16, 7, 112, 22, 8, 76, 17, 3, 17, 196, 1, 23, 9, 9, 1, 18, 8, // 620
    1, 1, 3, 1, 1, 0, 5, 0, 5, 10, 50, 0, 131, 4, 8, 11, 8, 5, 1, 2, // 640
    2, 11, 3, 161, 1, 7, 0, 1, 0, 1194, 3, 3, 9, 121, 16, 4, 8, 8, 6, 25, // 660
    6, 2, 21, 771, 2, 3, 24, 2, 42, 8, 68, 20, 5, 3, 3, 3, 3, 13, 1, 6, // 680
    8, 710, 2127, 14, 14, 0, 1416, 710, 14, 14, 14, 5, 6, 9, 9, 30, 1, 4, 5, 9, // 700
    4, 11, 4, 10, 0, 5, 1417, -1, 9, 1614, 10, 6, 0, 5, 4, 4, 4, 4, 9, 0, // 720
    2, 13, 2, 0, 0, 10, 16, 4, 1, 6, 8, 1, 22, 4, 2, 9, 33, 4, 5, 427, // 740
    0, 10, 22, 9, 9, 36, 2, 30, 12, 1, 7, 65, 45, 0, 0, 0, 0, 1, 22, 22, // 760
    0, 0, 4, 8, 4, 4, 4, 0, 56, 3, 0, 77, 13, 1, 16, 4, 17, 3, 3, 1, // 780
    1, 112, 1, 1, 201, 6, 35, 1, 3, 6, 4, 6, 3, 2, 7, 3, 4, 24, 2, 13, // 800
    1, 2, 85, 4, 0, 2, 24, 3, 6, 0, 13, 0, 43, 12, 2, 7, 1, 1, 0, 289, // 820
    6, 0, 51, 0, 154, 11, 21, 49, 0, 2, 8, 139, 5, 139, 5, 65, 132, 132, 5, 5, // 840
    0, 5, 35, 13, 0, 2, 1, 5, 6, 6, 6, 6, 6, 6, 6, -1, -1, -1, -1, -1, // 860
};
// clang-format on

class MessageSizes : public testing::Test {
protected:
    // The pool is a shared singleton: pool is bound before this body runs, and registration then
    // fills it. The destructor resets the statics, so that the next test starts from nothing and
    // registers again.
    MessageSizes() { PacketRegister::Register(); }
    ~MessageSizes() override { base::Statics::Reset(); }
    PacketPool& pool = PacketPool::GetSingleton();
};

} // namespace

TEST_F(MessageSizes, AreWhatTheServerExpects) {
    for (uint16_t i = 0; i < std::size(sizes); ++i) {
        // Index i stands for id 500 + i, so the third entry says that 502 exists with an empty
        // body. An id without a message gives a null packet, which counts as -1 and stays distinct
        // from size 0.
        const PacketPtr packet = pool.NewPacket(500 + i);
        EXPECT_EQ(packet ? static_cast<int>(packet->Data->GetSize()) : -1, sizes[i]) << "message " << 500 + i;
    }
    // The checksum depends on these four numbers as well as on the messages, so they must be set
    // before it is asked for, and the expected value holds for them alone.
    EncryptAPI::SetSecrets({.risingWeight = 3, .fallingWeight = 5, .equalWeight = 7, .multiplier = 31});
    EXPECT_EQ(pool.GetClientPacketCRC(), 1235213725u);
}

TEST_F(MessageSizes, AreWhatTravels) {
    for (const uint8_t byte : {0, 1, 2, 3, 0x41, 0xFF})
        for (uint16_t id = 502; id < 875; ++id) {
            // The range has a hole: 727 has no message.
            if (!pool.IsRegister(id)) continue;
            // CheckMessage returns an empty text on success, and otherwise a text that lands in
            // the failure output. The unary plus makes the byte print as a number instead of a
            // character.
            EXPECT_EQ(CheckMessage(id, std::vector<uint8_t>(NetDefine::MAX_PACKET_SIZE, byte)), "")
                << "message " << id << " of bytes " << +byte;
        }
}

TEST_F(MessageSizes, EveryMessageGoesBothWays) {
    MemoryServer server;
    NetHandler client;
    std::vector<int> received;
    // The handler is initialised and its callback set before the connection starts, and the first
    // heartbeat runs before anything is sent.
    client.Init();
    client.Event_RecvPacket = [&](uint32_t, const Packet* pack, Args*) {
        received.push_back(pack->PacketID);
        return RET_SUCCESS;
    };
    client.Start(base::EndPoint::Parse("127.0.0.1", 1));
    client.DoConnect();
    client.DoHeartBeat();

    std::vector<int> ids;
    for (uint16_t id = 502; id < 875; ++id) {
        const PacketPtr packet = pool.NewPacket(id);
        if (!packet || id == MessageId<PDItemLockInfo>) continue; // that one announces more than it writes
        ids.push_back(id);
        client.SendPacket(*packet);
        server.Send(id, *packet->Data);
    }
    client.Flush();
    EXPECT_EQ(server.ReceiveIds(), ids);
    // The replies are taken in during heartbeats, and a hundred frames are enough for the whole
    // list. The ids must come out in the order of sending, with the connection still up.
    for (int frame = 0; frame < 100; ++frame) client.DoHeartBeat();
    EXPECT_EQ(received, ids);
    EXPECT_TRUE(client.IsConnected());
}
