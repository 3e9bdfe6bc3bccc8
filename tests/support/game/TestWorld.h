#pragma once

#include "logic/protocol/player/MoveMessages.h"
#include "presentation/stages/WorldAccess.h"
#include "script/binding/State.h"
#include "support/game/TestModels.h"
#include "support/logic/ConfigTables.h"
#include "support/logic/LogicSession.h"

#include <map>

namespace Client {
class LogicGraphicInterface;
}

/// The text of a map's table "Path": a flat grid whose cells are open where the function says so.
std::string GridTable(int size, const std::function<bool(int x, int z)>& isOpen);

/// The client between a game server and its scripts, without screens: messages go in, and what comes out are game
/// events, as "29(false) 22(105)", and what was sent. Maps 10 and 11 are the server's, 12 is the client's own; every
/// player is the test hero, and the monsters 31 and 32 (a boss) are wolves. A test adds its tables, then calls Enter.
class TestWorld : public ManualClock, public ConfigTables {
public:
    static constexpr std::uint32_t PlayerID = 100;
    static constexpr std::uint16_t Speed = 500; // five units a second

    TestWorld();
    ~TestWorld();

    /// Up to the choice of a character.
    void Login();
    /// The same after the connection was lost.
    void Reconnect();
    /// Logs in if need be, and puts the main player on a map. What was told and sent on the way is forgotten.
    void Enter(base::Vec3 place = {2.5f, 0, 2.5f}, std::uint16_t map = 10);
    /// Frames in the order of the client; answers the game events since the last look.
    std::string Step(int frames = 1, float seconds = 0.05f);
    /// The same without looking.
    void Frame(float seconds);
    template<class M>
    std::string Tell(const M& message) {
        server.Send(message);
        Logic().HeartBeat();
        return Events();
    }
    std::string Events();
    void StopListening();
    /// The ids of the messages that were sent since the last look, but for pings.
    std::vector<int> Sent();
    /// The next one, which has to be of this class.
    template<class M>
    M Receive() {
        Logic().GetNetHandler().Flush();
        return server.Receive<M>();
    }

    // Living objects, for the server to tell of. A player's GUID is its id, but for the main player's, which is 1.
    static ClientLogic::PDNewPlayer PlayerAt(std::uint32_t id, base::Vec3 place);
    static ClientLogic::PDNewMonster MonsterAt(std::uint32_t id, base::Vec3 place, int template_id = 31, int hp = 100);
    /// The server's word that somebody walks straight from there to there.
    static ClientLogic::PDMoveToResult WalkOf(std::uint32_t id, ClientLogic::POS from, ClientLogic::POS to);
    /// A monster that is hostile to the main player.
    void AddEnemy(std::uint32_t id, base::Vec3 place, int template_id = 31, int hp = 100);

    /// Teaches the main player these skills. The first one lies on the button of common blows.
    void Learn(const std::vector<std::uint32_t>& skills);

    static ClientLogic::LogicClient& Logic() { return ClientLogic::LogicClient::GetSingleton(); }
    static Client::CharacterMainPlayer& Hero() { return *Client::MainCharacter(); }

    MemoryServer server;
    script::State scripts;
    std::unique_ptr<Client::LogicGraphicInterface> bridge;
    std::unique_ptr<TestAssets> assets;
    std::vector<ActionRow> actions;
    std::string grid = GridTable(64, [](int, int) { return true; }); // of every map

private:
    std::vector<std::function<void()>> answers_;
};
