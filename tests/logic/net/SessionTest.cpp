/*
 * Drives the client's session from connecting to its end and compares the bytes it sends and the
 * notifications it raises. The Session tests exchange frames with a real socket, the
 * HostileSession tests step through the same logic without one. A frame is the marker 24 24 24 00,
 * a two-byte body length and two bytes that hold the id times 16 plus flags, all little-endian.
 * Notifications are recorded as text and taken in order, so a missing, doubled or misplaced one
 * fails the comparison.
 */
#include "base/Log.h"
#include "logic/protocol/TunnelMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/FakeGameplay.h"

using namespace ClientLogic;

// Over a socket on the loopback address, with the bytes that travel.

TEST(Session, LogsInAndEndsWithABadFrame) {
    SocketSession session(FakeGameplay::Use);
    auto& [clock, server, graphics] = session;
    session.Start();
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnConnect(0)");
    server.Accept();
    // 60 1F is 0x1F60: the upper twelve bits are 0x1F6 = 502, the lower four are flags, here none.
    // The body is empty.
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 60 1F");

    // two bytes of garbage, then 503 {1, 0, 5}, compressed and cut
    server.Send("24 00 | 24 24 24 00 06 00 78");
    // The cut falls inside the id field, after 78 and before 1F. The 8 in it marks a packed body,
    // where 8B 00 stands for eleven zeros and 83 00 for three: six bytes unpack to 16.
    session.BeatForAWhile();
    server.Send("1F 01 8B 00 05 83 00");
    session.BeatForAWhile();
    const auto login = server.Receive<PDAccountLogin>();
    EXPECT_EQ(login.RandValid, 446865) << "the answer to the challenge 5";
    EXPECT_EQ(login.Account.GetString(), "account");
    EXPECT_EQ(login.ServerID, 3);

    // 506: the account, result 0, the time 1'700'000'000, no offset, a token
    server.Send("24 24 24 00 13 00 A8 1F | 61 82 63 6F 75 6E 74 9F 00 9B 00 | 00 F1 53 65 | 84 00 | 90 07");
    // In this packed body 82 63 is "cc", and 9F 00 9B 00 are 31 + 27 zeros. F1 is a plain byte: 00
    // F1 53 65 is 0x6553F100, the time expected below.
    EXPECT_EQ(session.BeatUntilCall("OnAccountLogin(0)"), "OnAccountLogin(0)");
    EXPECT_EQ(TimeAPI::GetTime(), 1'700'000'000u);
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 B0 1F");

    server.Send("24 24 24 00 00 00 70 2D"); // no message has the id 727
    EXPECT_EQ(session.BeatUntilCall("OnConnect(1)"), "OnDisconnect(28) OnConnect(1)");
    session.BeatForAWhile();
    EXPECT_EQ(graphics.Take(), "");
    EXPECT_TRUE(server.IsClosedByClient());
}

TEST(Session, EntersASceneAndMeetsAMonster) {
    SocketSession session(FakeGameplay::Use);
    auto& [clock, server, graphics] = session;
    ConfigTables tables;
    tables.Add("Monster", "INT STRING\nID Name\n700 Wolf");
    // Returns all calls up to the awaited one, so an unexpected notification before it fails the
    // comparison as well.
    const auto tell = [&](const std::string& last) { return session.BeatUntilCall(last); };
    auto& base = session.Get<BaseLogic>();
    int announced = 0;
    session.Player().GetEventBox().AddEventHandler(
        MainPlayerEvent::Announced, [&](const base::ObjectRef&, int32_t, uint64_t, Args*) { ++announced; });
    session.Connect();
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 60 1F");

    // 508: Bob, with the GUID 1, at level 5
    server.Send("24 24 24 00 14 00 C8 1F | 01 | 01 87 00 | 42 6F 62 9F 00 96 00 | 8C FF | 01 00 00 05 00 84 00");
    EXPECT_EQ(tell("OnCharGetList()"), "OnCharGetList()");
    base.CharLogin_Request(1);
    session.Client().HeartBeat();
    // Id 513 with the flag for a packed body: 01 87 00 is a one and seven zeros, the GUID 1 in
    // eight bytes.
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 03 00 18 20 01 87 00");

    server.Send("24 24 24 00 04 00 20 20 00 00 00 00");
    // 520: map 9, scene 3, at (10, 20)
    const char* scene =
        "24 24 24 00 28 00 80 20 | FF FF FF FF FF FF FF FF 09 00 FF 01 | 03 00 00 00 | 00 00 00 00 00 00 20 "
        "41 00 00 A0 41 00 00 00 00 | FF FF FF FF | FF FF FF FF";
    // The message 514 with result 0 went out just before, so one wait covers the answers to both.
    // 00 00 20 41 and 00 00 A0 41 are the floats 10 and 20.
    server.Send(scene);
    EXPECT_EQ(tell("OnEnterScene(false,1)"), "OnCharLogin() OnEnterScene(false,1)");
    EXPECT_EQ(session.Player().GetMapID(), 9);
    EXPECT_EQ(session.Player().GetPos().X, 10);

    // GUID 1 is that of the character logged in above, which makes object 100 the player's own
    // model and not another player.
    server.Send(NewPlayer(1, 100));
    EXPECT_EQ(tell("OnNewMainPlayerModel(100)"),
              "OnMainPlayerFirstEnterScene() OnPlayerUpdateHorse(100,false) OnNewMainPlayerModel(100)");
    EXPECT_EQ(announced, 1);
    // 720 carries the id of the object just announced, 0x64 for 100. The monster further down is
    // answered in the same way.
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 04 00 00 2D 64 00 00 00");
    server.Send("24 24 24 00 00 00 A0 20");
    EXPECT_EQ(tell("OnEnterSceneComplete()"), "OnFirstEnterScene() OnEnterSceneComplete()");
    // Once the scene is complete the client sends these on its own, in this order: 668, 838 and
    // the question for the world level.
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 C0 29");
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 60 34");
    EXPECT_EQ(server.Receive<PDClientToWorldClientCS>().Cmd, PDClientToWorldClientCS::GetWorldLevel);

    PDNewMonster monster;
    monster.BaseInfo.UpdateFlag.Set(0, true);
    monster.BaseInfo.UpdateFlag.Set(9, true);
    monster.BaseInfo.ObjID = 7;
    monster.BaseInfo.TemplateID = 700;
    server.Send(monster);
    EXPECT_EQ(tell("OnNewMonsterModel(7)"), "OnNewMonsterModel(7)");
    EXPECT_EQ(session.Objects().GetClientObj(7)->GetName(), "Wolf");
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 04 00 00 2D 07 00 00 00");
    server.Send("24 24 24 00 04 00 60 23 07 00 00 00");
    EXPECT_EQ(tell("OnLockObj(7)"), "OnLockObj(7)");
    server.Send("24 24 24 00 04 00 E0 20 07 00 00 00");
    EXPECT_EQ(tell("OnDeleteObj(7)"), "OnDeleteObj(7)");
    // The deleted monster was the locked one, so the client gives up its lock too: 565 with FF FF
    // FF FF for no object.
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 04 00 50 23 FF FF FF FF");
    EXPECT_FALSE(session.Objects().GetClientObj(7));

    server.Send(scene);
    // The same frame sent again means leaving the old scene first, and the objects go with it, the
    // player's own included.
    EXPECT_EQ(tell("OnEnterScene(true,0)"), "OnLeaveScene() OnEnterScene(true,0)");
    EXPECT_TRUE(session.Objects().GetObjMap().empty());
}

TEST(Session, TellsEachEndOnce) {
    SocketSession session(FakeGameplay::Use);
    auto& [clock, server, graphics] = session;
    auto& client = session.Client();
    client.Stop();
    EXPECT_EQ(graphics.Take(), "") << "there was nothing to end";
    session.Connect();
    client.Reconect(RELOGIN_MODE_TYPE2);
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnDisconnect(30) OnConnect(0)");
    // Reconect made a new connection, which the server has to accept before it can close it.
    server.Accept();
    server.Close();
    EXPECT_EQ(session.BeatUntilCall("OnDisconnect(32)"), "OnDisconnect(32)");
    // The end by the server has been told already, so this stop has nothing left to end.
    client.Stop();
    EXPECT_EQ(graphics.Take(), "");

    // The temporary server dies at the end of this statement and frees its port, so nobody listens
    // there when the client tries it.
    const int closedPort = LoopbackServer().Port();
    client.Start("127.0.0.1", closedPort, "account", "secret", 0, 0, 0, RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.BeatUntilCall("OnConnect(1)"), "OnDisconnect(16) OnConnect(1)");
}

// What goes wrong, without a network.

struct HostileSession : testing::Test {
    // The references below bind to parts of session, so it must be declared, and thus built,
    // before them.
    LogicSession session{FakeGameplay::Use};
    LogicClient& client = session.Client();
    MemoryServer& server = session.server;
    RecordingGraphicInterface& graphics = session.graphics;

    HostileSession() { Connect(); }
    // Leaves a live connection on which 502 has been sent and taken. The login is still due: it
    // follows when PDClientRegisterResult arrives.
    void Connect() {
        session.Start();
        EXPECT_EQ(session.Step(), "OnConnect(0)");
        EXPECT_EQ(session.Sent(), "502");
    }
};

// Both calls throw because of their arguments, a host name instead of a numeric address and an
// empty fourth argument. The running connection goes on, and its login still names "account", not
// "other".
TEST_F(HostileSession, RefusedStartsChangeNothing) {
    EXPECT_THROW(client.Start("localhost", 1, "other", "secret", 0, 0, 0, RELOGIN_MODE_NONE), base::FormatError);
    EXPECT_THROW(client.Start("127.0.0.1", 1, "other", "", 0, 0, 0, RELOGIN_MODE_NONE), base::ArgumentError);
    EXPECT_EQ(session.Tell(PDClientRegisterResult()), "");
    EXPECT_EQ(server.Receive<PDAccountLogin>().Account.GetString(), "account");
}

TEST_F(HostileSession, FramesMayBeCutAnywhere) {
    const auto bytes =
        Bytes("00 24 01 | 24 24 24 00 04 00 60 23 07 00 00 00 | 24 24 00 | 24 24 24 00 04 00 60 23 08 00 00 00");
    for (std::size_t cut = 0; cut <= bytes.size(); ++cut) {
        server.Send(std::span(bytes).first(cut));
        std::string told = session.Step();
        server.Send(std::span(bytes).subspan(cut));
        told += session.Step();
        // A frame is told in the step that completes it. The first ends at byte 15 of 30, so the
        // cuts 15 to 29 spread the calls over both steps and join them without a space; with the
        // other cuts one step tells both.
        EXPECT_TRUE(told == "OnLockObj(7) OnLockObj(8)" || told == "OnLockObj(7)OnLockObj(8)") << cut << ": " << told;
    }
}

TEST_F(HostileSession, ABadFrameEndsTheConnection) {
    const std::string zeros = [] {
        std::string text;
        for (int i = 0; i < 60; ++i) text += " 00";
        return text;
    }();
    // 566 takes a body of four bytes, which the lengths 3 and 5 miss and the 31 zeros unpacked
    // from 9F 00 exceed. The last body is 61 bytes long (3D): a count of 60 (3C) and the zeros.
    const std::pair<const char*, std::string> cases[] = {
        {"an id without a message", "24 24 24 00 00 00 70 2D"},
        {"an id beyond all", "24 24 24 00 00 00 F0 FF"},
        {"a body that is too short", "24 24 24 00 03 00 60 23 07 00 00"},
        {"a body that is too long", "24 24 24 00 05 00 60 23 07 00 00 00 00"},
        {"a body that no buffer holds", "24 24 24 00 00 F4 61 23"},
        {"compressed to nothing", "24 24 24 00 04 00 64 23 07 00 00 00"},
        {"unpacked beyond the message", "24 24 24 00 02 00 68 23 9F 00"},
        {"more elements than the list takes", "24 24 24 00 3D 00 50 34 3C" + zeros},
    };
    for (const auto& [what, bytes] : cases) {
        server.Send(bytes);
        // what follows the bad frame is dropped with the connection
        server.Send("24 24 24 00 04 00 60 23 07 00 00 00");
        EXPECT_EQ(session.Step(), "OnDisconnect(28) OnConnect(1)") << what;
        EXPECT_EQ(session.Step(), "") << what;
        EXPECT_FALSE(server.IsConnected()) << what;
        // The bad frame took the connection with it, so the next case needs a fresh one.
        Connect();
    }
}

TEST_F(HostileSession, FloodsEndOrWait) {
    const std::vector<uint8_t> garbage(200'000, 'x');
    server.Send(garbage);
    // Bytes without any marker end the connection with 24, not 28, and no OnConnect(1) follows.
    EXPECT_EQ(session.Step(), "OnDisconnect(24)");
    Connect();

    std::vector<uint8_t> flood;
    // At 12 bytes a frame, 3'000'000 bytes hold exactly 250'000 of them, the sum checked at the
    // end.
    const auto frame = Bytes("24 24 24 00 04 00 60 23 07 00 00 00");
    while (flood.size() < 3'000'000) flood.insert(flood.end(), frame.begin(), frame.end());
    server.Send(flood);
    // HeartBeat is called directly, because Step would take the recorded calls away and spoil the
    // sum.
    client.HeartBeat();
    EXPECT_GT(graphics.calls.size(), 50'000u);
    EXPECT_LT(graphics.calls.size(), 150'000u) << "one beat doesn't take all: the frame goes on";
    for (int i = 0; i < 3; ++i) client.HeartBeat();
    EXPECT_EQ(graphics.calls.size(), 250'000u);
}

TEST_F(HostileSession, APeerThatDoesNotReadIsLeft) {
    server.StopReading();
    // Any request will do here: what matters is that it can't leave while the server doesn't read.
    session.Get<BaseLogic>().LockObj_Request(INVALID_ID);
    EXPECT_EQ(session.Step(), "OnDisconnect(22)");
}

TEST_F(HostileSession, ConnectsAgainFromInsideANotification) {
    const std::pair<const char*, const char*> cases[] = {
        {"OnDisconnect(28)", "OnDisconnect(28) OnConnect(1)"},
        {"OnConnect(1)", "OnDisconnect(28) OnConnect(1)"},
    };
    for (const auto& [when, told] : cases) {
        // Start is called while the client is still telling of the old connection's end. The rest
        // of that end is told first, and the new connection comes up in the next step.
        graphics.onCall = [&, when = when](const std::string& call) {
            if (call == when) session.Start(RELOGIN_MODE_TYPE1);
        };
        server.Send("24 24 24 00 00 00 70 2D");
        EXPECT_EQ(session.Step(), told);
        EXPECT_EQ(session.Step(), "OnConnect(0)");
        EXPECT_EQ(session.Sent(), "502");
        session.Tell(PDClientRegisterResult());
        EXPECT_EQ(server.Receive<PDAccountLogin>().Account.GetString(), "account")
            << "the failure of the old connection must not discard the new login";
    }
    // Of several wishes the latest counts.
    graphics.onCall = [&](const std::string& call) {
        // This runs inside the end caused by the Reconect below and asks for another mode. In mode
        // 1 the register result would bring a PDAccountLogin, as in the loop above; the lone 502
        // shows that mode 2 won.
        if (call == "OnDisconnect(30)") client.Reconect(RELOGIN_MODE_TYPE2);
    };
    client.Reconect(RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.Step(), "OnDisconnect(30) OnConnect(0)");
    EXPECT_EQ(session.Tell(PDClientRegisterResult()), "");
    EXPECT_EQ(session.Sent(), "502") << "there is no login yet that mode 2 could resume";
}

TEST_F(HostileSession, NothingArrivesAfterTheEnd) {
    for (const bool byServer : {false, true}) {
        graphics.onCall = [&](const std::string& call) {
            // Both frames have arrived when the first is told. A close by the server still lets
            // the second through before the end is told, while a Stop by the client drops it.
            if (call != "OnLockObj(1)") return;
            if (byServer)
                server.Close();
            else
                client.Stop();
        };
        server.Send("24 24 24 00 04 00 60 23 01 00 00 00 | 24 24 24 00 04 00 60 23 02 00 00 00");
        const std::string told = session.Step();
        EXPECT_EQ(told, byServer ? "OnLockObj(1) OnLockObj(2) OnDisconnect(32)" : "OnLockObj(1) OnDisconnect(28)");
        EXPECT_EQ(session.Step(), "");
        Connect();
    }
}

TEST_F(HostileSession, GoesOnAfterAHandlerThatThrows) {
    graphics.onCall = [&](const std::string& call) {
        if (call == "OnLockObj(1)") throw base::Error("broken handler");
    };
    server.Send("24 24 24 00 04 00 60 23 01 00 00 00 | 24 24 24 00 04 00 60 23 02 00 00 00");
    // The exception passes through HeartBeat to its caller. The first frame must count as handled
    // by then, or the next step would tell it again.
    EXPECT_THROW(client.HeartBeat(), base::Error);
    EXPECT_EQ(graphics.Take(), "OnLockObj(1)");
    EXPECT_EQ(session.Step(), "OnLockObj(2)") << "nothing new has arrived, but a frame was left";
}
