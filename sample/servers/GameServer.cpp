/*
 * Runs a game server inside the program, for clients on the same machine, without threads or
 * blocking calls: it all happens in Step. That takes in new connections, reads and answers their
 * messages, removes the ended sessions, lets the realm move on and writes what is due. Handle
 * answers the login messages itself and passes what concerns the played world to the realm, under
 * the session's character. Answers and the realm's packets alike go through Send, which only
 * queues them with a delay, and Flush brings them to the socket.
 */
#include "sample/servers/GameServer.h"

#include "base/Clock.h"
#include "logic/net/PacketParseBuffer.h"
#include "logic/net/QCompress.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/support/GameError.h"

#include <cerrno>
#include <deque>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

namespace sample {

using namespace ClientLogic;

namespace {

// A view without a copy: the text has to outlive it.
std::span<const std::uint8_t> Bytes(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

/// The client of the same program has secrets of its own, which are back in place after the server's sums.
class ServerSecrets {
public:
    // SetSecrets hands back the ones it replaces. As a local variable, this restores them on each
    // way out of a function.
    explicit ServerSecrets(const BuildSecrets& secrets) : clients_(EncryptAPI::SetSecrets(secrets.login)) {}
    ~ServerSecrets() { EncryptAPI::SetSecrets(std::move(clients_)); }
    // A copy would put the client's secrets back a second time, after they have been moved away.
    ServerSecrets(const ServerSecrets&) = delete;
    ServerSecrets& operator=(const ServerSecrets&) = delete;

private:
    EncryptAPI::Secrets clients_;
};

} // namespace

/// One connection, from the first byte on.
struct GameServer::Session {
    explicit Session(int connection) : socket(connection) {}
    // The session owns its socket, so erasing it from the list is what closes the connection.
    ~Session() { close(socket); }

    const int socket;
    PacketParseBuffer input;
    FrameSender sender;
    struct Message {
        // In milliseconds of the steady clock. The queue below is in the order of these times.
        std::int64_t arrival;
        std::vector<std::uint8_t> frame;
    };
    std::deque<Message> onTheWay;
    // Bytes that are due but that the socket hasn't taken yet.
    std::vector<std::uint8_t> output;
    bool isEnding = false; // once the output is away

    std::int32_t challenge = 0;
    std::string account;         // that has logged in
    std::string waiting;         // an account in the queue
    // Zero when the session isn't queueing.
    int place = 0;               // there
    std::int64_t nextPlace = 0;  // when it moves up
    // Zero when there is none.
    std::uint64_t character = 0; // that is in the realm
};

GameServer::GameServer(BuildSecrets secrets, const base::Path& world)
    : secrets_(std::move(secrets)), listener_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      realm_(world) {
    PacketRegister::Register();
    sockaddr_in address{};
    address.sin_family = AF_INET;
    // Loopback only, so no other machine can connect. The port stays zero, which lets the system
    // choose a free one; getsockname then tells which.
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* place = reinterpret_cast<sockaddr*>(&address);
    if (listener_ < 0 || bind(listener_, place, size) != 0 || listen(listener_, 16) != 0 ||
        getsockname(listener_, place, &size) != 0)
        throw base::InvalidOperation("the game server can't listen");
    port_ = ntohs(address.sin_port);
}

GameServer::~GameServer() { close(listener_); }

void GameServer::DropConnections() {
    // Only marked here: the next working Step takes them out of the realm and erases them.
    for (const auto& session : sessions_) session->isEnding = true;
}

void GameServer::SetDelay(int least, int most) {
    // In milliseconds, while the realm takes seconds: 250 becomes 0.25. The least mustn't exceed
    // the most, since Send divides by their difference plus one.
    leastDelay_ = least;
    mostDelay_ = most;
    realm_.SetDelay(static_cast<float>(most) / 1000);
}

void GameServer::Step() {
    // A silent server keeps its connections open but neither reads nor writes.
    if (isSilent_) return;
    Accept();
    for (const auto& session : sessions_) Serve(*session);
    // Before the erasing, because the realm holds a callback that refers to the session.
    for (const auto& session : sessions_)
        if (session->isEnding) LeaveRealm(*session);
    std::erase_if(sessions_, [](const auto& session) { return session->isEnding; });
    // After the erasing, so that it speaks to remaining sessions only, and before Flush, so that
    // packets without delay leave in the same Step.
    realm_.Step();
    for (const auto& session : sessions_) Flush(*session);
}

void GameServer::Accept() {
    // Takes whoever is waiting, until accept4 has no more. The new sockets don't block either, so
    // one slow client can't hold up the others.
    for (int connection; (connection = accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) {
        const int atOnce = 1;
        // Without Nagle's algorithm, small packets go out at once instead of being gathered.
        setsockopt(connection, IPPROTO_TCP, TCP_NODELAY, &atOnce, sizeof atOnce);
        sessions_.push_back(std::make_unique<Session>(connection));
    }
}

void GameServer::Serve(Session& session) {
    // When the other side has closed, messages that came just before aren't handled any more.
    if (!Receive(session)) session.isEnding = true;
    while (!session.isEnding) {
        const auto header = session.input.FindHeader();
        if (!header) break;
        PacketPtr packet = PacketPool::GetSingleton().NewPacket(header->PacketID);
        // An unknown id or a size at the limit ends the connection before its body is even looked
        // for.
        if (!packet || header->PacketSize >= NetDefine::MAX_PACKET_SIZE) {
            session.isEnding = true;
            break;
        }
        auto body = session.input.TakeBody();
        if (!body) break;
        // The body now lies in a buffer that the sessions share, so it has to be read before the
        // next one is unpacked.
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
    // Asked in each Step, as the queue moves with time and not with messages.
    if (session.place > 0) MoveQueue(session);
}

bool GameServer::Receive(Session& session) {
    for (;;) {
        const auto room = session.input.GetRoom();
        // No room left in the buffer ends the session.
        if (room.empty()) return false;
        const ssize_t count = recv(session.socket, room.data(), room.size(), 0);
        // Nothing more to read for now, or a signal came between; other errors end the session.
        if (count < 0) return errno == EAGAIN || errno == EINTR;
        if (count == 0) return false;
        session.input.OnWrite(static_cast<std::size_t>(count));
        // Less than there was room for means that the socket is empty for now, which saves another
        // call.
        if (static_cast<std::size_t>(count) < room.size()) return true;
    }
}

void GameServer::Handle(Session& session, const Packet& packet) {
    switch (packet.PacketID) {
    case MessageId<PDClientRegister>: {
        Request<PDClientRegisterResult> welcome;
        welcome->ClientID = static_cast<std::uint64_t>(session.socket);
        // Each registration draws a new challenge, which CheckClient later uses to judge the
        // client's answer.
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
    // What follows needs an account; without one the message is dropped unanswered.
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
    case MessageId<PDCharLogout>:
        LeaveRealm(session);
        return Send(session, Request<PDCharLogoutResult>());
    default:
        return realm_.Handle(session.character, packet);
    }
}

// The login.

int GameServer::CheckClient(const Session& session, std::uint32_t layout, std::int32_t answer) const {
    const ServerSecrets inUse(secrets_);
    // The layout comes first, so a client with other packets hears of its version rather than of a
    // failed login.
    if (layout != PacketPool::GetSingleton().GetClientPacketCRC()) return ERR_BASE_INVALID_CLIENT_VERSION;
    const auto challenge = ValueHelper::IntsToBytes({{session.challenge}});
    // The client has to send back the checksum of the challenge's bytes, made with the same
    // secrets.
    return ValueHelper::UINT_TO_INT(EncryptAPI::CRC(challenge)) == answer ? 0 : ERR_ACCOUNT_NOT_LOGON;
}

bool GameServer::IsPassword(const std::string& account, std::span<const std::uint8_t> form) const {
    const ServerSecrets inUse(secrets_);
    // No passwords are stored: the expected one follows from the account's name and the salt. It
    // is brought into the form that the client sends, and the forms are compared.
    const std::string password = EncryptAPI::MD5Encrypt(account + secrets_.passwordSalt);
    return !account.empty() && std::ranges::equal(form, EncryptAPI::EncPassword(password));
}

void GameServer::LogIn(Session& session, const PDAccountLogin& login) {
    // Drops that many logins without an answer, counting down with each.
    if (dropLogins_ > 0) {
        --dropLogins_;
        session.isEnding = true;
        return;
    }
    const std::string account = login.Account.GetString();
    int result = CheckClient(session, login.PacketCRC, login.RandValid);
    if (result == 0 && !IsPassword(account, login.EncPwd.GetBuf())) result = ERR_ACCOUNT_PASSWORD;
    // Errors are answered at once; only a login that would succeed has to queue.
    if (result != 0 || queue_ == 0) return AnswerLogin(session, account, result);
    session.waiting = account;
    // The exchange makes only this one login wait. With a queue of 3 the place starts at 4, and as
    // it may move at once, the client hears 3 right away, 2 and 1 after a second each, and is let
    // in after three seconds.
    session.place = std::exchange(queue_, 0) + 1;
    session.nextPlace = base::Clock::SteadyMilliseconds();
}

void GameServer::MoveQueue(Session& session) {
    if (base::Clock::SteadyMilliseconds() < session.nextPlace) return;
    // Counted from the planned time and not from now, so that late Steps don't lengthen the wait.
    session.nextPlace += 1000;
    if (--session.place == 0) return AnswerLogin(session, std::exchange(session.waiting, {}), 0);
    Request<PDLoginLineNo> place;
    place->LineNo = static_cast<std::uint16_t>(session.place);
    place->WaitTime = static_cast<std::uint32_t>(session.place);
    Send(session, std::move(place));
}

void GameServer::Resume(Session& session, const PDAccountReLogin& login) {
    const std::string account = login.Account.GetString();
    int result = CheckClient(session, login.PacketCRC, login.RandValid);
    const auto token = tokens_.find(account);
    // The token must be the one from the account's latest successful login or resumption, as each
    // of them replaces it. The queue doesn't apply here.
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
        for (const auto& other : sessions_)
            if (other.get() != &session && other->account == account) {
                // Only marked, not erased, because Step is going through the list at this moment.
                // It leaves the realm now, so that the character is free before this connection
                // chooses one.
                other->isEnding = true; // a connection that nobody uses any more
                LeaveRealm(*other);
            }
        session.account = account;
        const std::uint32_t token = tokens_[account] = static_cast<std::uint32_t>(chance_());
        std::array<std::uint8_t, 4> plain{};
        ValueHelper::UIntToByte(plain, token);
        // The token travels encrypted with the relogin key, while the plain one stays in the table
        // for Resume to compare.
        answer->EncToken.CopyFrom(EncryptAPI::AESEncrypt_ECB16(plain, Bytes(secrets_.login.reloginKey)));
    }
    Send(session, std::move(answer));
}

void GameServer::CreateCharacter(Session& session, const PDCreateChar& wish) {
    Request<PDCreateCharResult> answer;
    CharModelList& list = characters_[session.account];
    // An empty name and a full list get the same error.
    const bool isPossible = !wish.CharName.GetString().empty() && list.Used().size() < CharModelList::MaxChars;
    answer->Result = isPossible ? 0 : ERR_CHAR_NAME_INVALID2;
    if (isPossible) {
        // Filled in inside the answer and then added to the list, before Send takes the answer
        // away.
        CharModel& character = answer->NewChar;
        character.CharGUID = ++lastGuid_;
        character.Name = wish.CharName;
        character.Role = wish.Role;
        character.Sex = wish.Sex;
        character.Branch = wish.Branch;
        character.SceneKey.MapID = realm_.firstMap;
        list.Add(character);
    }
    Send(session, std::move(answer));
}

void GameServer::DeleteCharacter(Session& session, std::uint64_t guid) {
    Request<PDDeleteCharResult> answer;
    // Nothing is removed while this session has a character in the realm; the list isn't even
    // asked then.
    const bool isPossible = session.character == 0 && characters_[session.account].Remove(guid);
    answer->Result = isPossible ? 0 : ERR_INVALID_CHAR_GUID;
    answer->CharGUID = guid;
    Send(session, std::move(answer));
}

void GameServer::ChooseCharacter(Session& session, std::uint64_t guid) {
    CharModelList& list = characters_[session.account];
    Request<PDCharLoginResult> answer;
    answer->Result = list.HasGuid(guid) ? 0 : ERR_INVALID_CHAR_GUID;
    const bool isWelcome = answer->Result == 0;
    // Ahead of Join, so that the client gets this answer before the first packets of the realm.
    Send(session, std::move(answer));
    if (!isWelcome) return;
    // A character chosen earlier on this connection leaves first.
    LeaveRealm(session);
    session.character = guid;
    // The reference stays good when the list of sessions grows, as each lies behind its own
    // pointer. It ends with the session, so LeaveRealm has to come before that.
    realm_.Join(list.GetCharByIndex(list.GetCharIndex(guid)),
                [this, &session](PacketPtr packet) { Send(session, std::move(packet)); });
}

// Sets the character back to zero in the same move, so a repeated call doesn't take it out twice.
void GameServer::LeaveRealm(Session& session) { realm_.Leave(std::exchange(session.character, 0)); }

// The way out.

void GameServer::Send(Session& session, PacketPtr packet) {
    // Packed into a buffer that the sessions share, hence the copy into the queue below.
    const int size = PacketPacker::GetSingleton().Pack(frame_, *packet, session.sender);
    // From 50 to 100 the remainder by 51 gives 0 to 50, so both ends can occur.
    const int delay = leastDelay_ + static_cast<int>(chance_() % static_cast<unsigned>(mostDelay_ - leastDelay_ + 1));
    std::int64_t arrival = base::Clock::SteadyMilliseconds() + delay;
    // No packet overtakes the one before, as on a real connection: if the last is due at 1080 and
    // this one at 1060, it waits until 1080 too.
    if (!session.onTheWay.empty()) arrival = std::max(arrival, session.onTheWay.back().arrival);
    session.onTheWay.push_back({arrival, {frame_.begin(), frame_.begin() + size}});
}

void GameServer::Flush(Session& session) {
    constexpr std::size_t Patience = 1 << 20; // bytes that a client may leave unread
    for (auto& way = session.onTheWay; !way.empty() && way.front().arrival <= base::Clock::SteadyMilliseconds();
         way.pop_front())
        session.output.insert(session.output.end(), way.front().frame.begin(), way.front().frame.end());
    std::size_t sent = 0;
    while (sent < session.output.size()) {
        const ssize_t count =
            send(session.socket, session.output.data() + sent, session.output.size() - sent, MSG_NOSIGNAL);
        // The socket takes no more for now; the rest stays in the output for the next Step.
        if (count <= 0) break;
        sent += static_cast<std::size_t>(count);
    }
    session.output.erase(session.output.begin(), session.output.begin() + static_cast<std::ptrdiff_t>(sent));
    // More than 1048576 bytes left over mark the session, and the next Step removes it, so a
    // client that doesn't read can't fill the memory.
    if (session.output.size() > Patience) session.isEnding = true;
}

} // namespace sample
