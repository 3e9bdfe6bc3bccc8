#pragma once

#include "logic/modules/player/BaseLogic.h"
#include "logic/session/LogicClient.h"
#include "logic/session/LogicModules.h"
#include "support/logic/ManualClock.h"
#include "support/logic/RecordingGraphicInterface.h"
#include "support/logic/TestSecrets.h"
#include "support/logic/TestServer.h"

#include <chrono>
#include <functional>
#include <memory>
#include <thread>

/// A fresh logic client that talks to a server of the test, tells a recorder, and knows only the time that the test
/// gives it.
template<class Server>
class SessionWith {
public:
    ManualClock clock;
    Server server;
    ClientLogic::RecordingGraphicInterface graphics;

    /// `prepare` runs before the client is made: there a test puts in modules of its own.
    explicit SessionWith(const std::function<void()>& prepare = {}) {
        SetTestSecrets();
        if (prepare) prepare();
        Client().Init(graphics);
    }

    static ClientLogic::LogicClient& Client() { return ClientLogic::LogicClient::GetSingleton(); }
    template<class Module>
    static Module& Get() {
        return base::Deref(Client().GetLogicBox().GetLogic<Module>());
    }
    static ClientLogic::ClientMainPlayer& Player() { return Client().GetMainPlayer(); }
    static ClientLogic::LogicObjBox& Objects() { return Client().GetObjBox(); }
};

template<class Module>
void UseModule(int slot = Module::GetLogicType()) {
    ClientLogic::LogicModules().at(static_cast<std::size_t>(slot)) =
        []() -> std::unique_ptr<ClientLogic::ClientLogicBase> { return std::make_unique<Module>(); };
}

/// Without a network: messages arrive with the next beat, and what the client sends is there after it.
///
///     LogicSession session;
///     session.EnterScene();
///     PDLockObjResult result;
///     result.ObjID = 7;
///     EXPECT_EQ(session.Tell(result), "OnLockObj(7)");
///     session.Get<BaseLogic>().LockObj_Request(INVALID_ID);
///     EXPECT_EQ(session.Sent(), "565:FFFFFFFF");
class LogicSession : public SessionWith<MemoryServer> {
public:
    using SessionWith::SessionWith;
    static constexpr uint64_t PlayerGUID = 1;
    static constexpr uint32_t PlayerObjID = 100;

    /// Lets time pass, then beats once. Answers the notifications since the last look.
    std::string Step(int milliseconds = 0);
    /// The server sends the message; answers the notifications that it causes.
    template<class M>
    std::string Tell(const M& message) {
        return Tell(ClientLogic::MessageId<M>, message);
    }
    std::string Tell(uint16_t id, const ClientLogic::IPacket& message);
    /// What the client has sent since the last look, as ids and bodies: "565:FFFFFFFF 507".
    std::string Sent();
    /// The next message that the client has sent, which has to be of this class.
    template<class M>
    M Receive() {
        Client().GetNetHandler().Flush();
        return server.Receive<M>();
    }

    void Start(ClientLogic::RELOGIN_MODE mode = ClientLogic::RELOGIN_MODE_NONE) {
        Client().Start("127.0.0.1", 1, "account", "secret", 1, 2, 3, mode);
    }
    /// Logs the account in, which has one character.
    void Login();
    /// Logs in with the character and completes the entry into a scene, where it has the object id 100. What was told
    /// and sent on the way is forgotten.
    void EnterScene();
};

/// Over a socket on the loopback address, in real time.
class SocketSession : public SessionWith<LoopbackServer> {
public:
    using SessionWith::SessionWith;

    void Start(ClientLogic::RELOGIN_MODE mode = ClientLogic::RELOGIN_MODE_NONE) {
        Client().Start("127.0.0.1", server.Port(), "account", "secret", 1, 2, 3, mode);
    }
    /// Starts, and beats until the connection stands.
    void Connect() {
        Start();
        server.Accept();
        BeatUntil([] { return Player().GetIsConnected(); });
        graphics.calls.clear();
    }
    /// Beats until the condition holds, or gives up after some seconds.
    template<class Condition>
    bool BeatUntil(Condition&& condition) {
        for (int i = 0; i < 5000; ++i) {
            Client().HeartBeat();
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    /// Beats until the notification has come, and answers all since the last Take.
    std::string BeatUntilCall(const std::string& call) {
        BeatUntil([&] { return std::ranges::find(graphics.calls, call) != graphics.calls.end(); });
        return graphics.Take();
    }
    /// Enough beats for what is under way on the loopback address.
    void BeatForAWhile() {
        for (int i = 0; i < 30; ++i) {
            Client().HeartBeat();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
};

/// A player as 525 shows it.
ClientLogic::PDNewPlayer NewPlayer(uint64_t char_guid, uint32_t obj_id);
/// A monster as 579 shows it; of the type 2 it is an NPC.
ClientLogic::PDNewMonster NewMonster(int32_t template_id, uint32_t obj_id, uint8_t type = 0);
