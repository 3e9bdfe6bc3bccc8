#pragma once

#include "logic/net/PacketPacker.h"
#include "logic/net/PacketPool.h"
#include "logic/protocol/player/LoginMessages.h"
#include "logic/support/EncryptAPI.h"
#include "sample/servers/Realm.h"

#include <map>
#include <memory>
#include <random>
#include <string>
#include <unordered_map>
#include <vector>

namespace ClientLogic {
class PDAccountLogin;
class PDAccountReLogin;
} // namespace ClientLogic

namespace sample {

/// What a game server shares with the builds of its clients.
struct BuildSecrets {
    std::string passwordSalt; // makes the game password of an account
    ClientLogic::EncryptAPI::Secrets login;
};

/// A small game server on the loopback address: accounts with characters, who play in its realm. It lives in the frames
/// of its program, by the program's clock.
///
/// It checks what any game server would: the layout of the messages, the answer to its challenge, the password and the
/// token that resumes a session.
class GameServer {
public:
    GameServer(BuildSecrets secrets, const base::Path& world);
    ~GameServer();
    GameServer(const GameServer&) = delete;
    GameServer& operator=(const GameServer&) = delete;

    int Port() const { return port_; }
    /// Answers what has arrived, and moves the realm on. Once per frame.
    void Step();
    Realm& World() { return realm_; }

    // What can go wrong.
    /// So many players stand before the next one who logs in; each second one of them gets in.
    void SetQueue(int players) { queue_ = players; }
    /// Breaks the next connections off in the middle of the login.
    void DropLogins(int count) { dropLogins_ = count; }
    void DropConnections();
    /// From now on its messages take that many milliseconds to arrive, each another time, but in their order.
    void SetDelay(int least, int most);
    /// Clients get through to it, but no answer.
    void SetSilent(bool isSilent) { isSilent_ = isSilent; }
    /// The secrets of the client's build, until they are changed.
    BuildSecrets& Secrets() { return secrets_; }
    int PlayersInScene() const { return realm_.PlayersInScene(); }

private:
    struct Session;

    void Accept();
    void Serve(Session& session);
    bool Receive(Session& session);
    void Handle(Session& session, const ClientLogic::Packet& packet);
    void Flush(Session& session);

    void LogIn(Session& session, const ClientLogic::PDAccountLogin& login);
    void Resume(Session& session, const ClientLogic::PDAccountReLogin& login);
    /// 0, or why the client is not welcome.
    int CheckClient(const Session& session, std::uint32_t layout, std::int32_t answer) const;
    bool IsPassword(const std::string& account, std::span<const std::uint8_t> form) const;
    void AnswerLogin(Session& session, const std::string& account, int result);
    void MoveQueue(Session& session);
    void CreateCharacter(Session& session, const ClientLogic::PDCreateChar& wish);
    void DeleteCharacter(Session& session, std::uint64_t guid);
    void ChooseCharacter(Session& session, std::uint64_t guid);
    void LeaveRealm(Session& session);

    void Send(Session& session, ClientLogic::PacketPtr packet);

    BuildSecrets secrets_;
    int listener_ = -1;
    int port_ = 0;
    std::vector<std::unique_ptr<Session>> sessions_;
    std::unordered_map<std::string, ClientLogic::CharModelList> characters_; // by account
    std::unordered_map<std::string, std::uint32_t> tokens_;
    Realm realm_;
    std::minstd_rand chance_;
    std::uint64_t lastGuid_ = 1000;
    std::vector<std::uint8_t> whole_ = std::vector<std::uint8_t>(ClientLogic::NetDefine::MAX_PACKET_SIZE); // a body
    std::vector<std::uint8_t> frame_ = whole_;
    int queue_ = 0;
    int dropLogins_ = 0;
    int leastDelay_ = 0, mostDelay_ = 0;
    bool isSilent_ = false;
};

} // namespace sample
