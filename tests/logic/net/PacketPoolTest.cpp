/*
 * Pins down how packets are registered by id, lent out, cleaned and counted. The protocol's own
 * registrations are read through the singleton, while tests that need a known set of packets build
 * a PacketPool of their own. A registration names the id, the sender, the receiver, a builder and
 * a size; later calls look the packet up by that id.
 */
#include "logic/net/PacketPool.h"

#include "logic/protocol/player/SceneObjectMessages.h"
#include "support/logic/ManualClock.h"
#include "support/logic/TestSecrets.h"

#include <gtest/gtest.h>

using namespace ClientLogic;

TEST(PacketPool, KnowsTheProtocol) {
    const ManualClock process;
    PacketRegister::Register();
    PacketPool& pool = PacketPool::GetSingleton();
    pool.RegisterPacket(565, 9, 9, CreateBuilder<PDDeleteObj>, 99); // too late
    const std::array<int, 4> rows[] = {{565, 0, 9, 2}, {566, 2, 1, 10}, {503, 1, 2, 10}, {568, 2, 1, 500}};
    for (const auto& [id, sender, receiver, size] : rows) {
        const PacketPtr packet = pool.NewPacket(static_cast<uint16_t>(id));
        EXPECT_EQ(packet->SenderType, sender) << id;
        EXPECT_EQ(packet->ReceiverType, receiver) << id;
        EXPECT_EQ(pool.GetRegisterInfo(packet->PacketID)->PackPoolSize, size) << id;
    }
    // 1024 is the first id outside the table, as 1023 is accepted further down. Asking for an
    // unknown id gives nothing, but registering one beyond the table throws.
    for (const uint16_t id : {0, 727, 1024, 65535}) {
        EXPECT_FALSE(pool.NewPacket(id)) << id;
        EXPECT_FALSE(pool.IsDisablePacketCompress(id)) << id;
    }
    EXPECT_THROW(pool.RegisterPacket(1024, 0, 9, CreateBuilder<PDDeleteObj>, 2), base::IndexOutOfRange);
}

TEST(PacketPool, KeepsAsManyAsItMayAndCleansThem) {
    const ManualClock process;
    static int made;
    made = 0;
    PacketPool::GetSingleton().RegisterPacket(
        526, 3, 2, [] { return ++made, CreateBuilder<PDDeleteObj>(); }, 2);
    // The first round builds 12 packets. Ten are kept when the vector dies, in spite of the
    // registered size 2, so the second round builds 2 more: 14.
    for (const int expected : {12, 14}) {
        std::vector<Request<PDDeleteObj>> taken(12);
        // Each packet goes back with ObjID 7, so a reused one that still showed 7 wouldn't have
        // been cleaned.
        for (const auto& request : taken) EXPECT_NE(std::exchange(request->ObjID, 7), 7u);
        EXPECT_EQ(made, expected);
    }
}

TEST(PacketPool, TheChecksumCoversWhatTheClientSendsAndReceives) {
    const ManualClock process;
    SetTestSecrets();
    PacketPool pool;
    pool.RegisterPacket(1022, 2, 9, CreateBuilder<PDDeleteObj>, 2);
    EXPECT_EQ(pool.ParseClientPacketCRC(), 0u) << "from one server to another";
    pool.RegisterPacket(1023, 0, 9, CreateBuilder<PDDeleteObj>, 2);
    EXPECT_EQ(pool.ParseClientPacketCRC(), 4u * 3 * 31 * 31 * 31);
}

TEST(PacketPool, CountsSendsInWindowsOfTwoSeconds) {
    const ManualClock process;
    PacketPool pool;
    const Packet packet{.PacketID = 600};
    const auto& item = pool.GetPacketCountInfo().GetItem(600);
    pool.Init(false);
    pool.OnSendPacket(packet, 10);
    EXPECT_EQ(item.SendTimes, 0);

    pool.Init(true);
    for (const uint32_t second : {100, 100, 101, 102}) {
        TimeAPI::Reset(second, 0);
        pool.OnSendPacket(packet, 10);
    }
    // The sends at 100, 100 and 101 share a window and 102 opens the next, hence the 1 in
    // LastSecSendTimes. Disconnect moves the 4 * 10 bytes from SendSize to LastSendSize and leaves
    // SendTimes alone.
    pool.GetPacketCountInfo().Disconnect();
    EXPECT_EQ(item.LastSecSendTimes, 1);
    EXPECT_EQ(item.LastSecSendCount, 1);
    EXPECT_EQ(item.SendTimes, 4);
    EXPECT_EQ(item.SendSize, 0);
    EXPECT_EQ(item.LastSendSize, 40);
}
