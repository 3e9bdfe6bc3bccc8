/*
 * Plays the game's server for clients that connect over loopback TCP: login, character lists and a
 * small meadow. Step accepts connections, serves what has arrived, removes ended sessions, moves
 * the walkers and then writes the output. Packets go from Receive through Serve to Handle, which
 * answers with Send, while Tell sends copies to one session or to those in the scene. Replies
 * gather in the session's output until Flush. A client registers, logs in, chooses a character and
 * confirms the scene; the session's account, scene and objId record how far it has come.
 */
#include "sample/GameServer.h"

#include "base/Clock.h"
#include "logic/net/PacketParseBuffer.h"
#include "logic/net/QCompress.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/MoveMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/support/GameError.h"
#include "logic/support/SafeID.h"

#include <cerrno>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace sample {

using namespace ClientLogic;

namespace {

constexpr std::uint16_t MeadowMap = 1;
constexpr float MeadowSize = 60, WalkSpeed = 2; // units, and units per second
constexpr std::uint64_t WandererGuid = 7;

std::int64_t Now() { return base::Clock::SteadyMilliseconds(); }

std::span<const std::uint8_t> Bytes(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

template<class Flags>
void SetAll(Flags& flags) {
    for (int bit = 0; bit < flags.GetMaxNum(); ++bit) flags.Set(bit, true);
}

/// A healthy object that stands or walks.
void FillBase(PDLogicObjBaseInfo& info, std::uint32_t objId) {
    SetAll(info.UpdateFlag);
    info.ObjID = objId;
    info.MaxHP = info.CurHP = 100;
    info.Level = 1;
    info.Speed = 200;
}

/// The client of the same program has secrets of its own, which are back in place after the server's sums.
class ServerSecrets {
public:
    // SetSecrets hands back the set that was in force, and the destructor restores it. The object
    // has to live as long as the sums that need the server's secrets.
    explicit ServerSecrets(const BuildSecrets& secrets) : clients_(EncryptAPI::SetSecrets(secrets.login)) {}
    ~ServerSecrets() { EncryptAPI::SetSecrets(std::move(clients_)); }
    ServerSecrets(const ServerSecrets&) = delete;
    ServerSecrets& operator=(const ServerSecrets&) = delete;

private:
    EncryptAPI::Secrets clients_;
};

// The id goes into both BaseInfo and ModelInfo. The position is left for the caller to set.
PDNewPlayer NewPlayer(std::uint64_t guid, const std::string& name, std::uint32_t objId) {
    PDNewPlayer player;
    player.CharGUID = guid;
    player.CharName.SetString(name);
    FillBase(player.BaseInfo, objId);
    SetAll(player.ModelInfo.UpdateFlag);
    player.ModelInfo.ObjID = objId;
    player.ModelInfo.CharName.SetString(name);
    return player;
}

} // namespace

/// One connection, from the first byte on.
struct GameServer::Session {
    explicit Session(int connection) : socket(connection) {}
    // Erasing a session from sessions_ closes its connection, so nothing else may close the
    // socket.
    ~Session() { close(socket); }

    const int socket;
    PacketParseBuffer input;
    FrameSender sender;
    std::vector<std::uint8_t> output;
    bool isEnding = false; // once the output is away

    // Handle sends this number on PDClientRegister, and CheckClient compares the client's answer
    // with a checksum of it.
    std::int32_t challenge = 0;
    std::string account;        // that has logged in
    std::string waiting;        // an account in the queue
    int place = 0;              // there
    std::int64_t nextPlace = 0; // when it moves up
    // Points into the account's list in characters_. ChooseCharacter sets it before scene, so it
    // is there when the session enters.
    const CharModel* character = nullptr;
    std::uint32_t scene = 0; // that it was told to enter
    std::uint32_t objId = 0; // in the scene; 0 outside
    POS pos{30, 30};
};

/// Somebody who wanders about the meadow, and is away at times.
struct GameServer::Walker {
    std::uint32_t objId;
    std::int32_t monster; // its row; 0 for a player
    bool isHere = false, isWalking = false;
    POS from{}, to{};
    std::int64_t start = 0, next = 0; // of the walk, and when something new happens

    POS Position() const {
        // A walk is a straight line between two times. From X 10 to X 30 with start 0 and next
        // 10001, the share at 5000 is about 0.5 and X about 20. The share stops at 1 because
        // MoveWalker may come a little after next, and this check keeps the divisor above zero.
        if (!isWalking || next <= start) return to;
        const float share = std::min(1.0f, static_cast<float>(Now() - start) / static_cast<float>(next - start));
        return {from.X + (to.X - from.X) * share, from.Z + (to.Z - from.Z) * share};
    }
};

GameServer::GameServer(BuildSecrets secrets)
    : secrets_(std::move(secrets)), listener_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    PacketRegister::Register();
    // The port stays 0, so the system picks a free one, and getsockname reads it back for port_.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* place = reinterpret_cast<sockaddr*>(&address);
    if (listener_ < 0 || bind(listener_, place, size) != 0 || listen(listener_, 16) != 0 ||
        getsockname(listener_, place, &size) != 0)
        throw base::InvalidOperation("the game server can't listen");
    port_ = ntohs(address.sin_port);

    std::uint32_t objId = 1;
    for (const std::int32_t monster : {1, 1, 2, 3, 0}) {
        // The initializers run in order, so next and the place below use the id already raised.
        // The first walker has objId 1, waits 3000 ms and stands at X 20; the fifth has 5, waits
        // 9000 ms and stands at X 60.
        Walker walker{.objId = objId++, .monster = monster, .next = Now() + 1500 * objId};
        walker.to = {10.0f * static_cast<float>(objId), 20};
        walker.isHere = monster == 1;
        walkers_.push_back(walker);
    }
}

GameServer::~GameServer() { close(listener_); }

// Only marks the sessions. The next Step tells the scene that they left and closes them.
void GameServer::DropConnections() {
    for (const auto& session : sessions_) session->isEnding = true;
}

int GameServer::PlayersInScene() const {
    return static_cast<int>(std::ranges::count_if(sessions_, [](const auto& session) { return session->objId != 0; }));
}

void GameServer::Step() {
    Accept();
    // Nothing that Serve calls adds or removes a session; AnswerLogin only marks others as ending.
    // That keeps this loop valid.
    for (const auto& session : sessions_) Serve(*session);
    // Departures are told while sessions_ is still whole. Erasing then destroys the sessions and
    // closes their sockets.
    for (const auto& session : sessions_)
        if (session->isEnding) LeaveScene(*session);
    std::erase_if(sessions_, [](const auto& session) { return session->isEnding; });
    // Walkers move before the flush, so what they tell goes out in the same step.
    for (Walker& walker : walkers_)
        if (Now() >= walker.next) MoveWalker(walker);
    for (const auto& session : sessions_) Flush(*session);
}

void GameServer::Accept() {
    // The listener doesn't block, so accept4 fails once nobody is waiting, and that ends the loop.
    for (int connection; (connection = accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) {
        const int atOnce = 1;
        setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &atOnce, sizeof atOnce);
        sessions_.push_back(std::make_unique<Session>(connection));
    }
}

void GameServer::Serve(Session& session) {
    if (!Receive(session)) session.isEnding = true;
    while (!session.isEnding) {
        const auto header = session.input.FindHeader();
        if (!header) break;
        PacketPtr packet = PacketPool::GetSingleton().NewPacket(header->PacketID);
        if (!packet || header->PacketSize >= NetDefine::MAX_PACKET_SIZE) {
            session.isEnding = true;
            break;
        }
        auto body = session.input.TakeBody();
        // Without a body the loop stops, and a later Step looks for the header again.
        if (!body) break;
        // The unpacked body lies in whole_, which the sessions share. It has to be read before the
        // next packet is unpacked into the same place.
        if (header->CompressMode == CM_MERGE_SAME_CHAR)
            body = std::span(whole_).first(static_cast<std::size_t>(QCompress::Decompress(*body, whole_)));
        PacketStream stream;
        stream.Init(*body);
        packet->Data->Read(stream);
        if (stream.IsFail())
            session.isEnding = true;
        else
            Handle(session, *packet);
    }
    // Runs on time, not on packets, so a waiting client moves up without sending anything.
    if (session.place > 0) MoveQueue(session);
}

// Returns whether the connection can go on. A read that doesn't fill the room means that the
// socket is empty for now; EAGAIN and EINTR leave the rest to the next Step. A count of 0 means
// that the peer has closed.
bool GameServer::Receive(Session& session) {
    for (;;) {
        const auto room = session.input.GetRoom();
        if (room.empty()) return false;
        const ssize_t count = recv(session.socket, room.data(), room.size(), 0);
        if (count < 0) return errno == EAGAIN || errno == EINTR;
        if (count == 0) return false;
        session.input.OnWrite(static_cast<std::size_t>(count));
        if (static_cast<std::size_t>(count) < room.size()) return true;
    }
}

// The first switch answers anybody. The cases of the second need an account, and some look up
// characters_ by it, where an empty name would create an entry. Packets without a case are
// ignored.
void GameServer::Handle(Session& session, const Packet& packet) {
    switch (packet.PacketID) {
    case MessageId<PDClientRegister>: {
        Request<PDClientRegisterResult> welcome;
        // A descriptor is unique only among open connections, so a later client may get the same
        // ClientID.
        welcome->ClientID = static_cast<std::uint64_t>(session.socket);
        welcome->RandValid = session.challenge = static_cast<std::int32_t>(chance_());
        return Send(session, std::move(welcome));
    }
    case MessageId<PDAccountLogin>:
        return LogIn(session, packet.As<PDAccountLogin>());
    case MessageId<PDAccountReLogin>:
        return Resume(session, packet.As<PDAccountReLogin>());
    case MessageId<PDPing>:
        return Send(session, Request<PDPingResult>());
    default:
        break;
    }
    if (session.account.empty()) return;
    switch (packet.PacketID) {
    case MessageId<PDCharGetList>: {
        Request<PDGetCharListResult> list;
        list->Data.CopyFrom(characters_[session.account]);
        return Send(session, std::move(list));
    }
    case MessageId<PDCreateChar>:
        return CreateCharacter(session, packet.As<PDCreateChar>());
    case 511: // has the layout of the next
        return DeleteCharacter(session, packet.As<PDCharLogin>().CharGUID);
    case MessageId<PDCharLogin>:
        return ChooseCharacter(session, packet.As<PDCharLogin>().CharGUID);
    case MessageId<PDEnterSceneConfirm>:
        // The confirmation has to name the scene from the last ChooseCharacter. A repeated one
        // finds objId set and is ignored, or else the player would appear twice.
        if (session.objId == 0 && session.scene != 0 && packet.As<PDEnterSceneConfirm>().SceneID == session.scene)
            EnterScene(session);
        return;
    case MessageId<PDCharLogout>:
        LeaveScene(session);
        return Send(session, Request<PDCharLogoutResult>());
    case MessageId<PDClientSetting>:
        return Send(session, Request<PDClientSettingResult>());
    case MessageId<PDReqObjBaseInfo>: {
        Request<PDReqObjBaseInfoResult> info;
        info->ObjID = packet.As<PDReqObjBaseInfo>().ObjID;
        return Send(session, std::move(info));
    }
    case MessageId<PDMoveTo>: {
        const auto& wish = packet.As<PDMoveTo>();
        if (session.objId == 0 || wish.NodeList.IsEmpty()) return;
        PDMoveToResult walk;
        walk.ObjID = session.objId;
        walk.OwnerPos = wish.SrcPos;
        // The last node becomes the player's place at once, so somebody who enters during the walk
        // sees the player at its end. back() needs an element, hence the check for an empty list
        // above.
        walk.TargetPos = session.pos = std::span<const POS>(wish.NodeList).back();
        return Tell(nullptr, walk);
    }
    default:
        return; // the meadow has no bags, quests or guilds
    }
}

// The login.

int GameServer::CheckClient(const Session& session, std::uint32_t layout, std::int32_t answer) const {
    const ServerSecrets inUse(secrets_);
    if (layout != PacketPool::GetSingleton().GetClientPacketCRC()) return ERR_BASE_INVALID_CLIENT_VERSION;
    const auto challenge = ValueHelper::IntsToBytes({{session.challenge}});
    return ValueHelper::UINT_TO_INT(EncryptAPI::CRC(challenge)) == answer ? 0 : ERR_ACCOUNT_NOT_LOGON;
}

// There is no list of accounts: the password is worked out from the name and the salt. An empty
// name is refused, as an empty Session::account means that nobody has logged in.
bool GameServer::IsPassword(const std::string& account, std::span<const std::uint8_t> form) const {
    const ServerSecrets inUse(secrets_);
    const std::string password = EncryptAPI::MD5Encrypt(account + secrets_.passwordSalt);
    return !account.empty() && std::ranges::equal(form, EncryptAPI::EncPassword(password));
}

void GameServer::LogIn(Session& session, const PDAccountLogin& login) {
    // While the count lasts, a login ends the connection without an answer.
    if (dropLogins_ > 0) {
        --dropLogins_;
        session.isEnding = true;
        return;
    }
    const std::string account = login.Account.GetString();
    int result = CheckClient(session, login.PacketCRC, login.RandValid);
    if (result == 0 && !IsPassword(account, login.EncPwd.GetBuf())) result = ERR_ACCOUNT_PASSWORD;
    if (result != 0 || queue_ == 0) return AnswerLogin(session, account, result);
    session.waiting = account;
    // The exchange makes the queue hold for this login only. With queue_ at 2, place starts at 3;
    // Serve then calls MoveQueue, which reports 2, a second later 1, and after another second
    // answers the login.
    session.place = std::exchange(queue_, 0) + 1;
    session.nextPlace = Now();
}

void GameServer::MoveQueue(Session& session) {
    if (Now() < session.nextPlace) return;
    // Counts from the planned time, not from now, so late steps don't stretch the wait.
    session.nextPlace += 1000;
    if (--session.place == 0) return AnswerLogin(session, std::exchange(session.waiting, {}), 0);
    Request<PDLoginLineNo> place;
    place->LineNo = static_cast<std::uint16_t>(session.place);
    place->WaitTime = static_cast<std::uint32_t>(session.place);
    Send(session, std::move(place));
}

// The token from the last login stands in for the password, and the queue is skipped. Success
// draws a new token, which replaces the old one.
void GameServer::Resume(Session& session, const PDAccountReLogin& login) {
    const std::string account = login.Account.GetString();
    int result = CheckClient(session, login.PacketCRC, login.RandValid);
    const auto token = tokens_.find(account);
    if (result == 0 && (token == tokens_.end() || token->second != login.Token)) result = ERR_ACCOUNT_PASSWORD;
    AnswerLogin(session, account, result);
}

void GameServer::AnswerLogin(Session& session, const std::string& account, int result) {
    Request<PDAccountLoginResult> answer;
    answer->Account.SetString(account);
    answer->Result = result;
    answer->NowServerTime = static_cast<std::uint32_t>(base::Clock::UtcMilliseconds() / 1000);
    answer->UTCOffset = 0;
    if (result == 0) {
        // The older session is only marked, because Step is walking through sessions_ during this
        // call.
        for (const auto& other : sessions_)
            if (other.get() != &session && other->account == account)
                other->isEnding = true; // a connection that nobody uses any more
        session.account = account;
        const std::uint32_t token = tokens_[account] = static_cast<std::uint32_t>(chance_());
        std::array<std::uint8_t, 4> plain{};
        ValueHelper::UIntToByte(plain, token);
        answer->EncToken.CopyFrom(EncryptAPI::AESEncrypt_ECB16(plain, Bytes(secrets_.login.reloginKey)));
    }
    Send(session, std::move(answer));
}

void GameServer::CreateCharacter(Session& session, const PDCreateChar& wish) {
    Request<PDCreateCharResult> answer;
    CharModelList& list = characters_[session.account];
    // An empty name and a full list get the same error, and neither uses up a guid.
    const bool isPossible = !wish.CharName.GetString().empty() && list.Used().size() < CharModelList::MaxChars;
    answer->Result = isPossible ? 0 : ERR_CHAR_NAME_INVALID2;
    if (isPossible) {
        CharModel& character = answer->NewChar;
        character.CharGUID = ++lastGuid_;
        character.Name = wish.CharName;
        character.Role = wish.Role;
        character.Sex = wish.Sex;
        character.Branch = wish.Branch;
        character.SceneKey.MapID = MeadowMap;
        // The list gets its entry before Send takes the answer away, since character is part of
        // that answer.
        list.Add(character);
    }
    Send(session, std::move(answer));
}

void GameServer::DeleteCharacter(Session& session, std::uint64_t guid) {
    Request<PDDeleteCharResult> answer;
    // While a scene is set Remove isn't even called, so this session can't delete the character it
    // plays.
    const bool isPossible = session.scene == 0 && characters_[session.account].Remove(guid);
    answer->Result = isPossible ? 0 : ERR_INVALID_CHAR_GUID;
    answer->CharGUID = guid;
    Send(session, std::move(answer));
}

// The meadow.

void GameServer::ChooseCharacter(Session& session, std::uint64_t guid) {
    CharModelList& list = characters_[session.account];
    Request<PDCharLoginResult> answer;
    answer->Result = list.HasGuid(guid) ? 0 : ERR_INVALID_CHAR_GUID;
    // Read now, because Send takes the answer away.
    const bool isWelcome = answer->Result == 0;
    Send(session, std::move(answer));
    if (!isWelcome) return;
    session.character = &list.GetCharByIndex(list.GetCharIndex(guid));
    Request<PDEnterSceneNotify> scene;
    // The running number gives a new choice another SceneID, so a confirmation of an earlier one
    // doesn't match.
    scene->SceneID = session.scene = SafeID<std::uint16_t, std::uint32_t>(MeadowMap, ++lastScene_).GetFinalValue();
    scene->SceneKey.MapID = MeadowMap;
    scene->SceneKey.LineID = 1;
    scene->ScenePos.SetPos(session.pos);
    Send(session, std::move(scene));
}

PDNewPlayer GameServer::Show(const Session& session) const {
    PDNewPlayer player = NewPlayer(session.character->CharGUID, session.character->Name.GetString(), session.objId);
    player.Pos = player.BaseInfo.DestPos = session.pos;
    player.ModelInfo.Role = session.character->Role;
    player.ModelInfo.Sex = session.character->Sex;
    return player;
}

void GameServer::EnterScene(Session& session) {
    // Set before the first Tell: Show puts the id into the packet, and Tell reaches only sessions
    // that have one. So the newcomer is shown to itself too.
    session.objId = ++lastObjId_;
    Tell(nullptr, Show(session));
    for (const auto& other : sessions_)
        if (other->objId != 0 && other.get() != &session) Tell(&session, Show(*other));
    for (const Walker& walker : walkers_)
        if (walker.isHere) ShowWalker(walker, &session);
    Send(session, Request<PDEnterSceneComplete>());
}

void GameServer::LeaveScene(Session& session) {
    PDDeleteObj gone;
    // The id is cleared first, so the leaver isn't told of its own departure. Outside the scene
    // nothing is told, but a scene not yet confirmed is forgotten.
    gone.ObjID = std::exchange(session.objId, 0);
    session.scene = 0;
    if (gone.ObjID != 0) Tell(nullptr, gone);
}

void GameServer::ShowWalker(const Walker& walker, Session* only) {
    if (walker.monster == 0) {
        PDNewPlayer player = NewPlayer(WandererGuid, "Mira", walker.objId);
        player.Pos = walker.Position();
        player.BaseInfo.DestPos = walker.to;
        return Tell(only, player);
    }
    PDNewMonster monster;
    FillBase(monster.BaseInfo, walker.objId);
    monster.BaseInfo.TemplateID = walker.monster;
    monster.Pos = walker.Position();
    monster.BaseInfo.DestPos = walker.to;
    Tell(only, monster);
}

// A call makes one change and sets next: a walk ends, an absent walker appears, or one that stands
// leaves or starts to walk.
void GameServer::MoveWalker(Walker& walker) {
    // Draws from low up to high - 1, so high has to be greater. draw(0, 3) gives 0, 1 or 2, so a
    // walker that may leave does so about one time in three.
    const auto draw = [this](int low, int high) {
        return low + static_cast<int>(chance_() % static_cast<unsigned>(high - low));
    };
    const auto wait = [&](int low, int high) { walker.next = Now() + draw(low, high); };
    if (walker.isWalking) {
        walker.isWalking = false;
        PDMoveUpdatePos stop;
        stop.ObjID = walker.objId;
        stop.CurPos = stop.DestPos = walker.to;
        stop.EndFlag = 1;
        Tell(nullptr, stop);
        return wait(4000, 12000);
    }
    if (!walker.isHere) {
        walker.isHere = true;
        ShowWalker(walker, nullptr);
        return wait(2000, 6000);
    }
    if (walker.monster != 1 && draw(0, 3) == 0) {
        walker.isHere = false;
        PDDeleteObj gone;
        gone.ObjID = walker.objId;
        Tell(nullptr, gone);
        return wait(5000, 15000);
    }
    walker.isWalking = true;
    walker.from = walker.to;
    walker.to = {static_cast<float>(draw(1, MeadowSize)), static_cast<float>(draw(1, MeadowSize))};
    walker.start = Now();
    // From (10, 20) to (40, 60) is 50 units, at 2 a second 25 seconds, so next is 25001 ms after
    // start. The extra millisecond keeps next above start when the drawn place is the old one.
    walker.next = walker.start + 1 + static_cast<std::int64_t>(walker.from.GetDist_Sqrt(walker.to) / WalkSpeed * 1000);
    PDMoveToResult walk;
    walk.ObjID = walker.objId;
    walk.OwnerPos = walker.from;
    walk.TargetPos = walker.to;
    Tell(nullptr, walk);
}

// The way out.

void GameServer::Send(Session& session, PacketPtr packet) {
    // The sessions share frame_, so its bytes are copied before the next Pack overwrites them.
    const int size = PacketPacker::GetSingleton().Pack(frame_, *packet, session.sender);
    session.output.insert(session.output.end(), frame_.begin(), frame_.begin() + size);
}

// With only set, that session gets the message even outside the scene; otherwise those with an
// objId do. Send uses up its packet, so a receiver needs a copy of its own.
template<class M>
void GameServer::Tell(Session* only, const M& message) {
    for (const auto& session : sessions_) {
        if (only ? session.get() != only : session->objId == 0) continue;
        Request<M> copy;
        copy->CopyFrom(message);
        Send(*session, std::move(copy));
    }
}

void GameServer::Flush(Session& session) {
    constexpr std::size_t Patience = 1 << 20; // bytes that a client may leave unread
    std::size_t sent = 0;
    while (sent < session.output.size()) {
        // MSG_NOSIGNAL turns a closed peer into an error here instead of a SIGPIPE, which would
        // end the program. What the socket doesn't take stays in output for the next Step.
        const ssize_t count =
            send(session.socket, session.output.data() + sent, session.output.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) break;
        sent += static_cast<std::size_t>(count);
    }
    session.output.erase(session.output.begin(), session.output.begin() + static_cast<std::ptrdiff_t>(sent));
    if (session.output.size() > Patience) session.isEnding = true;
}

} // namespace sample
