/*
 * Drives the client through whole sessions and compares the notifications it gives the graphics
 * side, and the frames it sends, with exact expected strings, so order and repetition count as
 * well as content. The first tests run over a real loopback socket and must beat until something
 * arrives; the others use a server in memory, where one step is enough. Most follow one path:
 * connect, 502, challenge, login, character, scene, and then break it at some point. The number in
 * OnDisconnect tells the ends apart: 16 a refused connect, 22 a peer that does not read, 28 a stop
 * or bad frame, 30 a new connect, 32 a close by the server.
 */
#include "base/Log.h"
#include "logic/modules/activities/OtherLogic.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/social/ChatLogic.h"
#include "logic/modules/social/GuildLogic.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/TunnelMessages.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/FakeGameplay.h"

#include <filesystem>

using namespace ClientLogic;

// Over a socket on the loopback address, with the bytes that travel.

TEST(Session, LogsInAndEndsWithABadFrame) {
    // Frames in these tests have an eight-byte header: 24 24 24 00, the length of the body, then
    // the id times sixteen with flags in the low four bits, low byte first. So 78 1F is 0x1F78, id
    // 503 with flag 8 for a compressed body. In such a body 8B 00 stands for eleven zeros, and 01
    // 8B 00 05 83 00 unpacks to 1 + 11 + 1 + 3 = 16 bytes.
    SocketSession session(FakeGameplay::Use);
    auto& [clock, server, graphics] = session;
    // two bytes of garbage, then 503 {1, 0, 5}, compressed
    const auto challenge = Bytes("24 00 | 24 24 24 00 06 00 78 1F 01 8B 00 05 83 00");
    // The 16 bytes are split at 1 to 15, so that the cut falls into the garbage, the header and
    // the body in turn, and each round uses the same client again.
    for (std::size_t cut = 1; cut < challenge.size(); ++cut) {
        SCOPED_TRACE(cut);
        session.Start();
        ASSERT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnConnect(0)");
        server.Accept();
        EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 60 1F");

        const auto& traffic = session.Client().GetNetHandler().GetSocket().GetTraffic();
        server.Send(std::span(challenge).first(cut));
        // The rest may go out only when the client has read the first part by itself; otherwise
        // both could arrive in one read and the cut would test nothing.
        ASSERT_TRUE(session.BeatUntil([&] { return traffic.LastRecvSize == cut; }));
        server.Send(std::span(challenge).subspan(cut));
        ASSERT_TRUE(session.BeatUntil([&] { return traffic.LastPacketID == 503; }));
        const auto login = server.Receive<PDAccountLogin>();
        EXPECT_EQ(login.RandValid, 446865) << "the answer to the challenge 5";
        EXPECT_EQ(login.Account.GetString(), "account");
        EXPECT_EQ(login.ServerID, 3);

        // 506: the account, result 0, the time 1'700'000'000, no offset, a token
        server.Send("24 24 24 00 13 00 A8 1F | 61 82 63 6F 75 6E 74 9F 00 9B 00 | 00 F1 53 65 | 84 00 | 90 07");
        EXPECT_EQ(session.BeatUntilCall("OnAccountLogin(0)"), "OnAccountLogin(0)");
        EXPECT_EQ(TimeAPI::GetTime(), 1'700'000'000u);
        EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 B0 1F");

        // No message has the id 727. With the bytes behind it, this read is longer than any that the next round awaits.
        server.Send("24 24 24 00 00 00 70 2D | 24 24 24 00 04 00 60 23 07 00 00 00");
        // The read before this was 8 + 12 = 20 bytes long, while the cuts end at 15. A leftover
        // LastRecvSize can therefore not satisfy the wait of the next round too early.
        EXPECT_EQ(session.BeatUntilCall("OnConnect(1)"), "OnDisconnect(28) OnConnect(1)");
        EXPECT_TRUE(server.IsClosedByClient());
    }
    // The client does not connect again by itself after the failure, so more beats must bring no
    // further call.
    session.BeatForAWhile();
    EXPECT_EQ(graphics.Take(), "");
}

TEST(Session, ResumesInBothModesAndLogsNoSecret) {
    // Recording starts before the session exists, so that the search for secrets at the end covers
    // everything logged since.
    base::LogRecorder log;
    SocketSession session(FakeGameplay::Use);
    auto& [clock, server, graphics] = session;
    auto& client = session.Client();
    const auto& traffic = client.GetNetHandler().GetSocket().GetTraffic();
    // Waits for the id of the last packet, so sending the same message twice in a row would return
    // at once, before the second has been read. ASSERT_TRUE leaves only this lambda; the test
    // itself goes on.
    const auto tell = [&]<class M>(const M& message) {
        session.server.Send(message);
        ASSERT_TRUE(session.BeatUntil([&] { return traffic.LastPacketID == MessageId<M>; }));
    };
    // Lets the server cut the connection, resumes in the given mode and takes the 502 off the
    // server's side, so that the next thing to receive is the answer to the challenge.
    const auto dropAndReconnect = [&](RELOGIN_MODE mode) {
        // Forgets earlier calls, since the next comparison expects the disconnect alone.
        session.graphics.Take();
        session.server.Close();
        EXPECT_EQ(session.BeatUntilCall("OnDisconnect(32)"), "OnDisconnect(32)");
        client.Reconect(mode);
        EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnConnect(0)");
        session.server.Accept();
        session.server.Receive<PDClientRegister>();
    };
    PDClientRegisterResult challenge;
    challenge.RandValid = 5;
    PDAccountLoginResult accepted;
    accepted.Result = 0;
    accepted.Account.SetString("account");
    accepted.EncToken.CopyFrom(Bytes("E4 B7 57 02 BF 6B B5 FA 41 D2 A1 DD 15 01 E2 59")); // 0x12345678, enciphered
    PDGetCharListResult list;
    CharModel character;
    character.CharGUID = 1;
    list.Data.Add(character);

    // Without a login before it, mode 2 has nothing to say; the caller starts afresh.
    session.Connect();
    dropAndReconnect(RELOGIN_MODE_TYPE2);
    tell(challenge);
    EXPECT_EQ(server.Received(), "");
    tell(PDPingResult()); // so that the next challenge is not taken for this one
    session.Start();
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnDisconnect(30) OnConnect(0)");
    server.Accept();
    server.Receive<PDClientRegister>();
    tell(challenge);
    // Kept for two uses: mode 1 must later send exactly this login again, and its enciphered
    // password is searched for in the log.
    const auto first = server.Receive<PDAccountLogin>();
    tell(accepted);
    tell(list);
    // The client remembers this choice. After the next reconnect in mode 1 it sends 513 for the
    // same character without being asked.
    session.Get<BaseLogic>().CharLogin_Request(1);
    client.HeartBeat();

    dropAndReconnect(RELOGIN_MODE_TYPE1);
    tell(challenge);
    EXPECT_EQ(Written(server.Receive<PDAccountLogin>()), Written(first));
    tell(accepted);
    server.Receive<PDCharGetList>();
    tell(list);
    // 18 20 is 0x2018, id 513 with the flag for compression; 01 87 00 unpacks to a 1 and seven
    // zeros, the GUID 1 in eight bytes.
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 03 00 18 20 01 87 00") << "513, the last character";
    EXPECT_EQ(graphics.Take(), "OnAccountLogin(0)") << "nobody is asked to choose";

    // Now that a login has been accepted, mode 2 answers the challenge with the token from its
    // result instead of account and password.
    dropAndReconnect(RELOGIN_MODE_TYPE2);
    tell(challenge);
    const auto relogin = server.Receive<PDAccountReLogin>();
    EXPECT_EQ(relogin.Token, 0x12345678u);
    EXPECT_EQ(relogin.RandValid, 446865);

    // What goes wrong around these messages is logged, by the frame's guard or by the socket, without their content.
    graphics.onCall = [](const std::string& call) {
        if (call == "OnAccountLogin(0)") throw base::Error("broken screen");
    };
    server.Send(accepted);
    // The condition is never true, so what is meant to end this beat early is the exception from
    // the callback, which the guard catches and logs.
    base::Guard("frame", [&] { session.BeatUntil([] { return false; }); });
    base::Guard("start", [&] { client.Start("nowhere", 1, "account", "secret", 0, 0, 0, RELOGIN_MODE_NONE); });
    // A socket whose buffers have no room, so that the login cannot be queued and its drop is
    // logged by id alone.
    ClientSocket full(0, 0, 0, 0);
    Request<PDAccountLogin> dropped;
    dropped->CopyFrom(first);
    full.SendPacket(*PacketPtr(std::move(dropped)));
    for (const char* expected : {"broken screen", "nowhere", "message 504 is dropped"})
        EXPECT_TRUE(log.Contains(expected)) << expected;
    // The enciphered password counts as a secret too; the first eight characters of its written
    // form are enough to find it.
    const std::string passwordForm = Written(first.EncPwd).substr(0, 8);
    // The token 0x12345678 is looked for in hexadecimal and in decimal, 305419896, and the byte
    // forms in both cases of letters, because a log line could print any of them.
    for (const char* secret : {"secret", "account", "12345678", "305419896", "E4B757", "e4b757", "ReloginKey",
                               "PasswordKey", "5EBE2294", "5ebe2294", passwordForm.c_str()}) // 5EBE…: MD5 of "secret"
        EXPECT_FALSE(log.Contains(secret)) << secret;
}

TEST(Session, EntersASceneAndMeetsAMonster) {
    SocketSession session(FakeGameplay::Use);
    auto& [clock, server, graphics] = session;
    ConfigTables tables;
    // The first row gives the types of the columns, the second their names, and data follows. The
    // monster below finds its name through its TemplateID 700.
    tables.Add("Monster", "INT STRING\nID Name\n700 Wolf");
    // Returns all calls up to and including the awaited one, so an unexpected call before it makes
    // the comparison fail.
    const auto tell = [&](const std::string& last) { return session.BeatUntilCall(last); };
    auto& base = session.Get<BaseLogic>();
    int announced = 0;
    session.Player().GetEventBox().AddEventHandler(
        MainPlayerEvent::Announced, [&](const base::ObjectRef&, int32_t, uint64_t, Args*) { ++announced; });
    session.Connect();
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 60 1F");

    // 508: Bob, with the GUID 1, at level 5
    server.Send("24 24 24 00 14 00 C8 1F | 01 | 01 87 00 | 42 6F 62 9F 00 96 00 | 8C FF | 01 00 00 05 00 84 00");
    // The server has skipped challenge and login; the client takes the list of characters without
    // them.
    EXPECT_EQ(tell("OnCharGetList()"), "OnCharGetList()");
    base.CharLogin_Request(1);
    // The request only leaves with a beat, and the server cannot receive the frame before that.
    session.Client().HeartBeat();
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 03 00 18 20 01 87 00");

    server.Send("24 24 24 00 04 00 20 20 00 00 00 00");
    // 520: map 9, scene 3, at (10, 20)
    const char* scene =
        "24 24 24 00 28 00 80 20 | FF FF FF FF FF FF FF FF 09 00 FF 01 | 03 00 00 00 | 00 00 00 00 00 00 20 "
        "41 00 00 A0 41 00 00 00 00 | FF FF FF FF | FF FF FF FF";
    // The coordinates are floats with the low byte first: 00 00 20 41 is 10 and 00 00 A0 41 is 20.
    // The body is not compressed and has 40 bytes, hence the length 28 00.
    server.Send(scene);
    EXPECT_EQ(tell("OnEnterScene(false,1)"), "OnCharLogin() OnEnterScene(false,1)");
    EXPECT_EQ(session.Player().GetMapID(), 9);
    EXPECT_EQ(session.Player().GetPos().X, 10);

    // The GUID 1 is that of the character who logged in, which makes this object the main player;
    // 100 is its object id, and it comes back as 64 00 00 00 in the 720 below.
    server.Send(NewPlayer(1, 100));
    EXPECT_EQ(tell("OnNewMainPlayerModel(100)"),
              "OnMainPlayerFirstEnterScene() OnPlayerUpdateHorse(100,false) OnNewMainPlayerModel(100)");
    EXPECT_EQ(announced, 1);
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 04 00 00 2D 64 00 00 00");
    server.Send("24 24 24 00 00 00 A0 20");
    EXPECT_EQ(tell("OnEnterSceneComplete()"), "OnFirstEnterScene() OnEnterSceneComplete()");
    // The server reads frames in the order sent, so these three expectations also fix the order of
    // the client's requests on entering: 668, 838, then the world level.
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
    // Deleting the object that was locked also makes the client send 565 with FF FF FF FF, which
    // is -1 in four bytes.
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 04 00 50 23 FF FF FF FF");
    EXPECT_FALSE(session.Objects().GetClientObj(7));

    // The same scene a second time: the old one is left first, the arguments differ from the first
    // entry, and no object survives the change.
    server.Send(scene);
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
    server.Accept();
    server.Close();
    EXPECT_EQ(session.BeatUntilCall("OnDisconnect(32)"), "OnDisconnect(32)");
    // The end was already told with 32, so stopping afterwards must not tell it again.
    client.Stop();
    EXPECT_EQ(graphics.Take(), "");

    // The temporary server is gone at the end of this statement, which leaves a port where nobody
    // listens and a connect is refused.
    const int closedPort = LoopbackServer().Port();
    client.Start("127.0.0.1", closedPort, "account", "secret", 0, 0, 0, RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.BeatUntilCall("OnConnect(1)"), "OnDisconnect(16) OnConnect(1)");
}

TEST(Session, LeavesNoSocketOpen) {
    // Counts the entries of the process's descriptor directory, which exists on Linux. The
    // iterator holds a descriptor itself, but does so in both counts, so the comparison stays
    // fair.
    const auto openFiles = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); };
    SocketSession session(FakeGameplay::Use);
    const auto before = openFiles();
    // The server accepts none, so the later ones are still connecting when they are given up.
    for (int i = 0; i < 30; ++i) {
        session.Start();
        session.Client().HeartBeat();
    }
    session.Client().Stop();
    // Each of the starts 2 to 30 ends the attempt before it with 30, which makes 29; the last
    // attempt is ended by Stop with 28.
    EXPECT_EQ(std::ranges::count(session.graphics.calls, "OnDisconnect(30)"), 29);
    EXPECT_EQ(session.graphics.calls.back(), "OnDisconnect(28)");
    session.graphics.Take();
    // Closing may take some beats, so the count is awaited and not compared at once.
    EXPECT_TRUE(session.BeatUntil([&] { return openFiles() <= before; }));
    EXPECT_EQ(session.graphics.Take(), "") << "the ends of old attempts mean nothing";
}

// What goes wrong, without a network.

struct HostileSession : testing::Test {
    LogicSession session{FakeGameplay::Use};
    // The references point into the session, which must therefore be declared before them.
    LogicClient& client = session.Client();
    MemoryServer& server = session.server;
    RecordingGraphicInterface& graphics = session.graphics;

    HostileSession() { Connect(); }
    void Connect() {
        session.Start();
        EXPECT_EQ(session.Step(), "OnConnect(0)");
        EXPECT_EQ(session.Sent(), "502");
    }
};

TEST_F(HostileSession, RefusedStartsChangeNothing) {
    // An address must be numeric and a password not empty. Both refusals come before anything is
    // changed: the old connection goes on and still logs in as \"account\", not as \"other\".
    EXPECT_THROW(client.Start("localhost", 1, "other", "secret", 0, 0, 0, RELOGIN_MODE_NONE), base::FormatError);
    EXPECT_THROW(client.Start("127.0.0.1", 1, "other", "", 0, 0, 0, RELOGIN_MODE_NONE), base::ArgumentError);
    EXPECT_EQ(session.Tell(PDClientRegisterResult()), "");
    EXPECT_EQ(server.Receive<PDAccountLogin>().Account.GetString(), "account");
}

TEST_F(HostileSession, FramesMayBeCutAnywhere) {
    const auto bytes =
        Bytes("00 24 01 | 24 24 24 00 04 00 60 23 07 00 00 00 | 24 24 00 | 24 24 24 00 04 00 60 23 08 00 00 00");
    // Cuts 0 and 30 send everything in one piece, with an empty part before or behind it.
    for (std::size_t cut = 0; cut <= bytes.size(); ++cut) {
        server.Send(std::span(bytes).first(cut));
        std::string told = session.Step();
        server.Send(std::span(bytes).subspan(cut));
        told += session.Step();
        // Calls of one step are joined with a space, those of two steps are not. The first frame
        // ends at byte 15, so cuts 15 to 29 let it be told a step before the second.
        EXPECT_TRUE(told == "OnLockObj(7) OnLockObj(8)" || told == "OnLockObj(7)OnLockObj(8)") << cut << ": " << told;
    }
}

TEST_F(HostileSession, ABadFrameEndsTheConnection) {
    const std::string zeros = [] {
        std::string text;
        for (int i = 0; i < 60; ++i) text += " 00";
        return text;
    }();
    // The lengths are chosen so that each case fails for its own reason. Message 566 has a body of
    // four bytes, so 3 and 5 are wrong, and 9F 00 would unpack to 31. In the last case 3D 00 is
    // 61: the count 3C, which is 60, and sixty zeros.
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
        Connect();
    }
}

TEST_F(HostileSession, TheWayBackKeepsTheLoginHoweverTheSessionHasEnded) {
    PDAccountLoginResult accepted;
    accepted.Result = 0;
    accepted.Account.SetString("account");
    session.Tell(PDClientRegisterResult());
    session.Tell(accepted);
    // Discards the 502 and the login sent so far, so that what is received later must come from
    // the new connection.
    session.Sent();
    server.Send("24 24 24 00 00 00 70 2D"); // which nobody can read
    EXPECT_EQ(session.Step(), "OnDisconnect(28) OnConnect(1)");
    client.Reconect(RELOGIN_MODE_TYPE1);
    session.Step();
    session.Tell(PDClientRegisterResult());
    // Messages are received in the order sent, so the 502 has to be taken before the login behind
    // it.
    session.Receive<PDClientRegister>();
    EXPECT_EQ(session.Receive<PDAccountLogin>().Account.GetString(), "account");

    // The first attempt is refused and the second succeeds; the refusal must not cost the client
    // its login either.
    for (const bool isRefused : {true, false}) {
        server.Refuse(isRefused);
        client.Reconect(RELOGIN_MODE_TYPE2);
        session.Step();
    }
    session.Tell(PDClientRegisterResult());
    session.Receive<PDClientRegister>();
    const auto relogin = session.Receive<PDAccountReLogin>();
    // Reconect takes nothing but the mode, so platform and device must come from what the client
    // has kept.
    EXPECT_EQ(relogin.PlatfromID, 1);
    EXPECT_EQ(relogin.DeviceType, 2);
}

TEST_F(HostileSession, FloodsEndOrAreDelivered) {
    // No byte of this can begin a frame, so there is nothing to deliver and the connection ends.
    const std::vector<uint8_t> garbage(200'000, 'x');
    server.Send(garbage);
    EXPECT_EQ(session.Step(), "OnDisconnect(24)");
    Connect();

    std::vector<uint8_t> flood;
    const auto frame = Bytes("24 24 24 00 04 00 60 23 07 00 00 00");
    while (flood.size() < 3'000'000) flood.insert(flood.end(), frame.begin(), frame.end());
    server.Send(flood);
    client.HeartBeat();
    // 3'000'000 bytes at 12 per frame are 250'000 frames, and a single beat must deliver them all.
    EXPECT_EQ(graphics.calls.size(), 250'000u);
}

TEST_F(HostileSession, APeerThatDoesNotReadIsLeft) {
    server.StopReading();
    session.Get<BaseLogic>().LockObj_Request(INVALID_ID);
    EXPECT_EQ(session.Step(), "OnDisconnect(22)");
}

TEST_F(HostileSession, ConnectsAgainFromInsideANotification) {
    const std::pair<const char*, const char*> cases[] = {
        {"OnDisconnect(28)", "OnDisconnect(28) OnConnect(1)"},
        {"OnConnect(1)", "OnDisconnect(28) OnConnect(1)"},
    };
    for (const auto& [when, told] : cases) {
        // Starts the new connection from inside the very call that tells the end of the old one.
        // What is told stays the same in both cases, and the new connect shows in the next step.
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
        // The reconnect in mode 1 causes this call, which asks for mode 2. Had mode 1 won, the
        // challenge below would be answered with a login.
        if (call == "OnDisconnect(30)") client.Reconect(RELOGIN_MODE_TYPE2);
    };
    client.Reconect(RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.Step(), "OnDisconnect(30) OnConnect(0)");
    EXPECT_EQ(session.Tell(PDClientRegisterResult()), "");
    EXPECT_EQ(session.Sent(), "502") << "there is no login yet that mode 2 could resume";
}

TEST_F(HostileSession, WhoHearsOfTheEndMaySendAndStop) {
    // Reacts to every call, so a second notification would run through sending, flushing and
    // stopping again.
    graphics.onCall = [&](const std::string&) {
        session.Get<BaseLogic>().LockObj_Request(INVALID_ID);
        client.GetNetHandler().Flush();
        client.Stop();
    };
    client.Reconect(RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.Step(), "OnDisconnect(30)") << "told once, and the stop has called the new connect off";
    EXPECT_FALSE(server.IsConnected());
    EXPECT_EQ(session.Sent(), "");
    const auto& sent = PacketPool::GetSingleton().GetPacketCountInfo().GetItem(502);
    EXPECT_EQ(sent.SendSize, 0);
    // A 502 is a bare header of eight bytes. With the end of the connection its count has passed
    // from SendSize to LastSendSize.
    EXPECT_EQ(sent.LastSendSize, 8);
}

TEST_F(HostileSession, ConnectsAgainFromInsideAHandlerOrAfterARefusal) {
    graphics.onCall = [&](const std::string& call) {
        // The refusal has to be set before Reconect is called, and is lifted again in OnConnect(1)
        // before the second try.
        if (call == "OnLockObj(1)") server.Refuse();
        if (call == "OnConnect(1)") server.Refuse(false);
        if (call == "OnLockObj(1)" || call == "OnConnect(1)") client.Reconect(RELOGIN_MODE_TYPE1);
    };
    server.Send("24 24 24 00 04 00 60 23 01 00 00 00 | 24 24 24 00 04 00 60 23 02 00 00 00");
    EXPECT_EQ(session.Step(), "OnLockObj(1) OnDisconnect(30)");
    EXPECT_EQ(session.Step(), "OnDisconnect(16) OnConnect(1)");
    EXPECT_EQ(session.Step(), "OnConnect(0)") << "the second frame went with its connection";
    session.Tell(PDClientRegisterResult());
    session.Receive<PDClientRegister>();
    EXPECT_EQ(session.Receive<PDAccountLogin>().Account.GetString(), "account") << "mode 1 keeps the login";
}

TEST_F(HostileSession, ASendInsideAHandlerMayEndTheConnection) {
    server.StopReading();
    graphics.onCall = [&](const std::string& call) {
        if (call != "OnLockObj(1)") return;
        // At 12 bytes a frame these are 36'000 bytes that nobody reads. The connection ends while
        // the first frame is still being handled, and the second is no longer told.
        for (int i = 0; i < 3000; ++i) session.Get<BaseLogic>().LockObj_Request(INVALID_ID);
    };
    server.Send("24 24 24 00 04 00 60 23 01 00 00 00 | 24 24 24 00 04 00 60 23 02 00 00 00");
    EXPECT_EQ(session.Step(), "OnLockObj(1) OnDisconnect(22)");
    Connect(); // which brings nothing of the old one, in either direction
}

TEST_F(HostileSession, NothingArrivesAfterTheEnd) {
    // When the server closes, frames that have already arrived are still delivered and the end
    // follows a step later. When the client stops, the rest is dropped and the end is told at
    // once.
    for (const bool byServer : {false, true}) {
        graphics.onCall = [&](const std::string& call) {
            if (call != "OnLockObj(1)") return;
            if (byServer)
                server.Close();
            else
                client.Stop();
        };
        server.Send("24 24 24 00 04 00 60 23 01 00 00 00 | 24 24 24 00 04 00 60 23 02 00 00 00");
        EXPECT_EQ(session.Step(), byServer ? "OnLockObj(1) OnLockObj(2)" : "OnLockObj(1) OnDisconnect(28)");
        EXPECT_EQ(session.Step(), byServer ? "OnDisconnect(32)" : "");
        EXPECT_EQ(session.Step(), "");
        Connect();
    }
}

TEST_F(HostileSession, GoesOnAfterAHandlerThatThrows) {
    graphics.onCall = [&](const std::string& call) {
        if (call == "OnLockObj(1)") throw base::Error("broken handler");
    };
    server.Send("24 24 24 00 04 00 60 23 01 00 00 00 | 24 24 24 00 04 00 60 23 02 00 00 00");
    auto packet = PacketPool::GetSingleton().NewPacket(566);
    // Takes a packet and gives it back to learn the address of the one the pool hands out next.
    // Getting the same one after the exception shows that it was returned.
    const Packet* idle = packet.get();
    packet.reset();
    EXPECT_THROW(client.HeartBeat(), base::Error);
    EXPECT_EQ(graphics.Take(), "OnLockObj(1)");
    EXPECT_EQ(PacketPool::GetSingleton().NewPacket(566).get(), idle) << "the packet is back in its pool";
    EXPECT_EQ(session.Step(), "OnLockObj(2)") << "nothing new has arrived, but a frame was left";
}

TEST(Session, LetsThePlayerChooseWhenHisCharacterMayNotReturn) {
    LogicSession session;
    session.EnterScene();
    session.server.Close();
    session.Step();
    session.Client().Reconect(RELOGIN_MODE_TYPE1);
    session.Step();
    session.Tell(PDClientRegisterResult());
    PDAccountLoginResult login;
    login.Result = 0;
    login.Account.SetString("account");
    session.Tell(login);
    PDGetCharListResult list;
    CharModel character;
    character.CharGUID = LogicSession::PlayerGUID;
    list.Data.Add(character);
    // Mode 1 asks for the last character by itself, so the list is kept back. It is told only when
    // the server refuses that character.
    EXPECT_EQ(session.Tell(list), "");
    PDCharLoginResult refusal;
    refusal.Result = 313;
    EXPECT_EQ(session.Tell(refusal), "OnCharGetList() OnServerError(313,)");
    session.Get<BaseLogic>().CharLogin_Request(LogicSession::PlayerGUID);
    EXPECT_EQ(session.Tell(refusal), "") << "he sees that he is still there";
}

TEST(Session, OnlyTheSameCharacterFindsItsDataAgain) {
    LogicSession session;
    const auto& chat = session.Get<ChatLogic>();
    // From here each of four logics is given one piece of data, so that it can later be seen
    // whether it was kept or cleared.
    session.EnterScene();
    PDChatToClient line;
    line.ChatType = 1;
    line.SetMsg("hello");
    session.Tell(line);
    PDCDInfo coolDown;
    std::tie(coolDown.ID, coolDown.TotalTime) = std::tuple(5, 1'000'000);
    session.Tell(coolDown);
    PDGuildList guilds;
    std::tie(guilds.NoticeType, guilds.LastGetTick) = std::tuple(PDGuildList::Last, 7);
    session.Tell(guilds);
    PDPlayerToClientSC bagSlot;
    std::tie(bagSlot.Type, bagSlot.PropID) = std::tuple(17, 105);
    session.Tell(bagSlot);
    // The references are taken once and read again after each login, so they rely on the logics
    // being emptied and not replaced.
    const auto& coolDowns = session.Get<CDLogic>();
    const auto& guildList = session.Get<GuildLogic>().GetGuildList();
    const auto& progress = session.Get<OtherLogic>().GetBagStartInfo();

    constexpr uint64_t Other = 2;
    PDGetCharListResult characters;
    for (const uint64_t guid : {LogicSession::PlayerGUID, Other}) {
        CharModel character;
        character.CharGUID = guid;
        characters.Data.Add(character);
    }
    // Cut off in the world; the next login lets the player choose.
    const auto comeBackAs = [&](uint64_t guid) {
        session.server.Close();
        session.Step();
        session.Login();
        session.Tell(characters);
        session.Get<BaseLogic>().CharLogin_Request(guid);
        // The step has to come before the scene is announced: the two parts of the result show
        // whether the old scene is left on the request or only on entering the new one.
        const std::string left = session.Step(), entered = session.Tell(PDEnterSceneNotify());
        session.Tell(NewPlayer(guid, 101));
        session.Tell(PDEnterSceneComplete());
        return left + "|" + entered;
    };
    EXPECT_EQ(comeBackAs(LogicSession::PlayerGUID), "|OnLeaveScene() OnEnterScene(true,0)");
    EXPECT_EQ(chat.GetChatList().size(), 1u);
    EXPECT_TRUE(coolDowns.IsCD(5));
    EXPECT_EQ(guildList.LastGetTick, 7u);
    EXPECT_EQ(progress.BagSlotIndex, 105);
    // Another character leaves the old scene as soon as he is requested, and the data of the first
    // is cleared.
    EXPECT_EQ(comeBackAs(Other), "OnLeaveScene()|OnEnterScene(false,1)");
    EXPECT_EQ(chat.GetChatList().size(), 0u);
    EXPECT_FALSE(coolDowns.IsCD(5));
    EXPECT_EQ(guildList.LastGetTick, 0u);
    // An empty slot index is 65535, the largest value of 16 bits, and not 0.
    EXPECT_EQ(progress.BagSlotIndex, 65535);

    session.Tell(line);
    // Unlike in comeBackAs, no connection was lost before this request, so asking for another
    // character must clear nothing.
    session.Get<BaseLogic>().CharLogin_Request(LogicSession::PlayerGUID); // which the server refuses
    EXPECT_EQ(session.Step(), "");
    EXPECT_EQ(chat.GetChatList().size(), 1u) << "he plays on";
}
