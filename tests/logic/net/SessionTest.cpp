#include "base/Log.h"
#include "logic/net/EncryptAPI.h"
#include "logic/net/RecordOperations.h"
#include "support/logic/LogicSession.h"

#include <gtest/gtest.h>

// Only what the transport needs to know of a login: messages as short as they may be, and a module that answers them.

namespace ClientLogic {

class TestCommand : public Message<TestCommand> {
public:
    template<class V>
    void Fields(V&) {}
};
class TestRegisterResult : public Message<TestRegisterResult> {
public:
    uint64_t ClientID = 0;
    int32_t Result = 0;
    int32_t RandValid = 0;
    template<class V>
    void Fields(V& v) {
        v("ClientID", ClientID);
        v("Result", Result);
        v("RandValid", RandValid);
    }
};
class TestNumber : public Message<TestNumber> {
public:
    int32_t Value = 0;
    template<class V>
    void Fields(V& v) {
        v("Value", Value);
    }
};
template class Record<TestCommand, IPacket>;
template class Record<TestRegisterResult, IPacket>;
template class Record<TestNumber, IPacket>;

/// Answers the challenge of 503 in 504 and asks for more after 506.
class TestLogin : public ClientLogicBase, public ISessionLogic {
public:
    static inline std::vector<std::string> calls;
    static inline std::function<void(int)> onNumber;

    void RegisterPacketEventList() override {
        RegisterPacketEvent(&TestLogin::OnRegisterResult, 503);
        RegisterPacketEvent(&TestLogin::OnNumber, 506);
    }
    void Start(const std::string& user, const std::string& pwd, uint16_t, uint16_t, int32_t) override {
        if (pwd.empty()) throw base::ArgumentError("no password");
        calls.push_back("start " + user);
    }
    void OnConnect(bool success, RELOGIN_MODE is_re_login) override {
        calls.push_back((success ? "connected " : "failed ") + std::to_string(is_re_login));
        if (success) SendPacket(PacketPool::GetSingleton().NewPacket(502));
    }

private:
    void OnRegisterResult(const TestRegisterResult& result) {
        Request<TestNumber> login(504);
        login->Value = static_cast<int32_t>(EncryptAPI::CRC(ValueHelper::IntsToBytes({{result.RandValid}})));
        SendPacket(std::move(login));
    }
    void OnNumber(const TestNumber& result) {
        GetGraphicInterface().OnAccountLogin(result.Value);
        if (onNumber) onNumber(result.Value);
        SendPacket(PacketPool::GetSingleton().NewPacket(507));
    }
};

} // namespace ClientLogic

using namespace ClientLogic;

namespace {

struct SessionTest : testing::Test {
    SessionTest()
        : session([] {
              TestLogin::calls.clear();
              TestLogin::onNumber = nullptr;
              PacketPool& pool = PacketPool::GetSingleton();
              for (const uint16_t id : {502, 507}) pool.RegisterPacket(id, 7, &CreateBuilder<TestCommand>, 2);
              for (const uint16_t id : {504, 506}) pool.RegisterPacket(id, 7, &CreateBuilder<TestNumber>, 2);
              pool.RegisterPacket(503, 2, &CreateBuilder<TestRegisterResult>, 2);
              LogicSession::UseModule<TestLogin>(0);
          }) {}

    LogicSession session;
    LogicClient& client = LogicSession::Client();
    TestServer& server = session.server;
    RecordingGraphicInterface& graphics = session.graphics;
};

} // namespace

TEST_F(SessionTest, LogsInAndEndsWithABadFrame) {
    session.Start();
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnConnect(0)");
    server.Accept();
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 00 00 60 1F");

    // two bytes of garbage, then 503 {1, 0, 5}, compressed and cut
    server.Send("24 00 | 24 24 24 00 06 00 78");
    session.BeatForAWhile();
    server.Send("1F 01 8B 00 05 83 00");
    session.BeatForAWhile();
    EXPECT_EQ(server.ReceiveFrame(), "24 24 24 00 04 00 80 1F 91 D1 06 00")
        << "the challenge 5 is answered with 446865";

    server.Send("24 24 24 00 04 00 A0 1F 00 00 00 00");
    EXPECT_EQ(session.BeatUntilCall("OnAccountLogin(0)"), "OnAccountLogin(0)");
    EXPECT_EQ(server.ReceiveIds(), std::vector{507});

    server.Send("24 24 24 00 00 00 70 2D"); // no message has the id 727
    EXPECT_EQ(session.BeatUntilCall("OnConnect(1)"), "OnDisconnect(28) OnConnect(1)");
    session.BeatForAWhile();
    EXPECT_EQ(graphics.Take(), "");
    EXPECT_TRUE(server.IsClosedByClient());
}

TEST_F(SessionTest, TellsEachEndOnce) {
    client.Stop();
    EXPECT_EQ(graphics.Take(), "") << "there was nothing to end";
    session.Connect();
    client.Reconect(RELOGIN_MODE_TYPE2);
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnDisconnect(30) OnConnect(0)");
    EXPECT_EQ(TestLogin::calls.back(), "connected 2");
    server.Accept();
    server.Close();
    EXPECT_EQ(session.BeatUntilCall("OnDisconnect(32)"), "OnDisconnect(32)");
    client.Stop();
    EXPECT_EQ(graphics.Take(), "");

    int closedPort = 0;
    {
        TestServer gone;
        closedPort = gone.Port();
    }
    client.Start("127.0.0.1", closedPort, "account", "secret", 0, 0, 0, RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.BeatUntilCall("OnConnect(1)"), "OnDisconnect(16) OnConnect(1)");
    EXPECT_EQ(TestLogin::calls.back(), "failed 1");
}

TEST_F(SessionTest, RefusesAStartWithoutChangingAnything) {
    session.Connect();
    EXPECT_THROW(client.Start("localhost", 1, "other", "secret", 0, 0, 0, RELOGIN_MODE_NONE), base::FormatError);
    EXPECT_THROW(client.Start("127.0.0.1", 1, "other", "", 0, 0, 0, RELOGIN_MODE_NONE), base::ArgumentError);
    session.BeatForAWhile();
    EXPECT_EQ(graphics.Take(), "");
    EXPECT_TRUE(client.GetMainPlayer().GetIsConnected());
}

TEST_F(SessionTest, ConnectsAgainFromInsideANotification) {
    session.Connect();
    TestLogin::calls.clear();
    graphics.onCall = [&](const std::string& call) {
        if (call == "OnDisconnect(28)") session.Start(RELOGIN_MODE_TYPE1);
    };
    server.Send("24 24 24 00 00 00 70 2D");
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnDisconnect(28) OnConnect(1) OnConnect(0)");
    EXPECT_EQ(TestLogin::calls, (std::vector<std::string>{"start account", "connected 1"}))
        << "the failure of the old connection must not discard the new login";

    graphics.onCall = [&](const std::string& call) {
        if (call == "OnDisconnect(30)") client.Reconect(RELOGIN_MODE_TYPE2);
    };
    client.Reconect(RELOGIN_MODE_TYPE1);
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnDisconnect(30) OnConnect(0)");
    EXPECT_EQ(TestLogin::calls.back(), "connected 2") << "the latest wish counts";

    graphics.onCall = [&](const std::string& call) {
        if (call == "OnConnect(1)") session.Start();
    };
    server.Accept();
    server.Accept();
    server.Send("24 24 24 00 00 00 70 2D");
    EXPECT_EQ(session.BeatUntilCall("OnConnect(0)"), "OnDisconnect(28) OnConnect(1) OnConnect(0)");
}

TEST_F(SessionTest, DropsWhatComesAfterAHandlerHasStopped) {
    session.Connect();
    TestLogin::onNumber = [&](int) { client.Stop(); };
    server.Send("24 24 24 00 04 00 A0 1F 01 00 00 00 | 24 24 24 00 04 00 A0 1F 02 00 00 00");
    EXPECT_EQ(session.BeatUntilCall("OnDisconnect(28)"), "OnAccountLogin(1) OnDisconnect(28)");
    session.BeatForAWhile();
    EXPECT_EQ(graphics.Take(), "");
}

TEST_F(SessionTest, GoesOnAfterAHandlerThatThrows) {
    session.Connect();
    TestLogin::onNumber = [&](int value) {
        if (value == 1) throw base::Error("broken handler");
    };
    server.Send("24 24 24 00 04 00 A0 1F 01 00 00 00 | 24 24 24 00 04 00 A0 1F 02 00 00 00");
    EXPECT_THROW(session.BeatForAWhile(), base::Error);
    EXPECT_EQ(graphics.Take(), "OnAccountLogin(1)");
    client.HeartBeat();
    EXPECT_EQ(graphics.Take(), "OnAccountLogin(2)") << "nothing new has arrived, but a frame was left";
}
