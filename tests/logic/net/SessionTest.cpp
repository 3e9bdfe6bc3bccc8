#include "base/Log.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

using namespace ClientLogic;

// Over a socket on the loopback address, with the bytes that travel.

TEST(Session, LogsInAndEndsWithABadFrame) {
    SocketSession session(UseSessionOnly);
    auto& [clock, server, graphics] = session;
    session.Start();
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnConnect(0)");
    server.Accept();
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 60 1F");

    // two bytes of garbage, then 503 {1, 0, 5}, compressed and cut
    server.Send("24 00 | 24 24 24 00 06 00 78");
    session.BeatForAWhile();
    server.Send("1F 01 8B 00 05 83 00");
    session.BeatForAWhile();
    const auto login = server.Receive<PDAccountLogin>();
    EXPECT_EQ(login.RandValid, 446865) << "the answer to the challenge 5";
    EXPECT_EQ(login.Account.GetString(), "account");
    EXPECT_EQ(login.ServerID, 3);

    // 506: the account, result 0, the time 1'700'000'000, no offset, a token
    server.Send("24 24 24 00 13 00 A8 1F | 61 82 63 6F 75 6E 74 9F 00 9B 00 | 00 F1 53 65 | 84 00 | 90 07");
    EXPECT_EQ(session.BeatUntilCall("OnAccountLogin(0)"), "OnAccountLogin(0)");
    EXPECT_EQ(TimeAPI::GetTime(), 1'700'000'000u);
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 B0 1F");

    server.Send("24 24 24 00 00 00 70 2D"); // no message has the id 727
    EXPECT_EQ(session.BeatUntilCall("OnConnect(1)"), "OnDisconnect(28) OnConnect(1)");
    session.BeatForAWhile();
    EXPECT_EQ(graphics.Take(), "");
    EXPECT_TRUE(server.IsClosedByClient());
}
