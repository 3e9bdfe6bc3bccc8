#pragma once

#include "logic/modules/LogicModules.h"
#include "logic/net/LogicClient.h"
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
class LogicSession {
public:
    ManualClock clock;
    TestServer server;
    ClientLogic::RecordingGraphicInterface graphics;

    /// `prepare` runs before the client is made: there a test puts in modules, messages or tables of its own.
    explicit LogicSession(const std::function<void()>& prepare = {}) {
        SetTestSecrets();
        if (prepare) prepare();
        Client().Init(graphics);
    }

    static ClientLogic::LogicClient& Client() { return ClientLogic::LogicClient::GetSingleton(); }
    template<class Module>
    static void UseModule(int slot) {
        ClientLogic::LogicModules()[static_cast<std::size_t>(slot)] =
            []() -> std::unique_ptr<ClientLogic::ClientLogicBase> { return std::make_unique<Module>(); };
    }

    void Start(ClientLogic::RELOGIN_MODE mode = ClientLogic::RELOGIN_MODE_NONE) {
        Client().Start("127.0.0.1", server.Port(), "account", "secret", 1, 2, 3, mode);
    }
    /// Starts, and beats until the connection stands.
    void Connect() {
        Start();
        server.Accept();
        BeatUntil([] { return Client().GetMainPlayer().GetIsConnected(); });
        graphics.calls.clear();
    }

    /// The network takes real time: beats until the condition holds, or gives up after some seconds.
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
        BeatUntil(
            [&] { return std::find(graphics.calls.begin(), graphics.calls.end(), call) != graphics.calls.end(); });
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
