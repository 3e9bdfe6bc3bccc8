/*
 * Logs a client in to a server on the loopback address and checks what arrives there, what the
 * screen is told and what the preferences keep. A test chooses an account, calls AccountLogin and
 * lets the server side of the session answer until the login message comes. Refusals show in the
 * log and in the calls that session.graphics records. A replaced getaddrinfo can hold back its
 * answer, so a login can be caught while it still waits for an address.
 */
#include "api/system/AccountInterface.h"

#include "api/Register.h"
#include "api/system/SystemInterface.h"
#include "base/Random.h"
#include "engine/Register.h"
#include "engine/core/Frame.h"
#include "engine/device/Preferences.h"
#include "logic/protocol/player/CommandMessages.h"
#include "logic/protocol/player/LoginMessages.h"
#include "platform/PelwinSdk.h"
#include "presentation/stages/StageManager.h"
#include "script/binding/State.h"
#include "support/game/ClientFolders.h"
#include "support/logic/LogicSession.h"

#include <dlfcn.h>
#include <netdb.h>
#include <set>
#include <unistd.h>

using engine::Preferences;
using namespace LuaInterfaces;

/// Hosts named "….example" have the loopback address, once their name server answers.
struct NameServer {
    static inline std::atomic<bool> isSilent = false;
};
// Has the name and C linkage of the library's function, so the program's lookups land here.
// RTLD_NEXT finds the definition after this one, the real one; calling getaddrinfo by name would
// only come back here.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** found) {
    static const auto resolve = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    // A null host is legal for getaddrinfo but mustn't reach the string_view, which would read
    // through it.
    const bool isOurs = host && std::string_view(host).ends_with(".example");
    // Looks again every millisecond, so the answer follows soon after isSilent is cleared; after
    // 5000 rounds, about five seconds, it comes regardless.
    for (int milliseconds = 0; isOurs && NameServer::isSilent && milliseconds < 5000; ++milliseconds) usleep(1000);
    return resolve(isOurs ? "127.0.0.1" : host, service, hints, found);
}

namespace {

/// The login screen of a client of the platform 3, with a server on the loopback address.
class AccountInterfaceTest : public testing::Test {
protected:
    // The files are written before GameConfig::Init so that it finds them. The parameter is the
    // last line of GameConfig.txt; an empty one makes a client without GUEST_PASSWORD. SHUT has no
    // value on purpose, for ScriptsReachTheFacades.
    explicit AccountInterfaceTest(const char* guests = "GUEST_PASSWORD=guest") {
        engine::RegisterEngine();
        ClientFolders::BuildIn(
            {{"Config/Platform.txt", "3"},
             {"Config/GameConfig.txt", std::string("PASSWORD_SALT=pepper\nOPEN=yes\nSHUT=\n") + guests}});
        GameConfig::Init();
        Client::StageManager::Instance().ChangeStage(Client::STAGE_LOGIN, true);
        PelwinSdk::Instance().SetIsLoginSuccess(true);
        // The port is known only at run time; session is a member and so already exists when this
        // body runs.
        AccountInterface::SelectServer("12", "127.0.0.1", std::to_string(session.server.Port()));
    }

    /// What the server hears of the account.
    ClientLogic::PDAccountLogin Login() {
        // The order is that of the protocol: connection, register message, its answer, login
        // message. The beats in between give the client its turn to read the answer and to send
        // the login.
        session.server.Accept();
        session.BeatUntil([] { return SocketSession::Player().GetIsConnected(); });
        session.server.Receive<ClientLogic::PDClientRegister>();
        session.server.Send(ClientLogic::PDClientRegisterResult());
        session.BeatForAWhile();
        return session.server.Receive<ClientLogic::PDAccountLogin>();
    }
    static std::string Password(const std::string& plain) {
        const auto bytes = ClientLogic::EncryptAPI::EncPassword(plain);
        return {bytes.begin(), bytes.end()};
    }
    static std::string Sent(const ClientLogic::PDAccountLogin& login) {
        const auto bytes = login.EncPwd.GetBuf();
        return {bytes.begin(), bytes.end()};
    }

    /// Frames of the client until the condition holds; some seconds at most.
    template<class Condition>
    bool FramesUntil(Condition&& condition) {
        // 200 steps of 0.03 make six seconds of game time, but the sleeps only ensure 0.2 seconds
        // of real time for other threads. A condition that stays false turns this into a plain run
        // of 200 frames.
        for (int i = 0; i < 200; ++i) {
            engine::Frame::Step(0.03f);
            session.Client().HeartBeat();
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }

    SocketSession session;
};

TEST_F(AccountInterfaceTest, LogsInWithTheStoredAccount) {
    const std::string password = SystemInterface::GetPWD("uid1");
    // The password made for an id is the MD5 of the id followed by PASSWORD_SALT, here uid1 and
    // pepper.
    EXPECT_EQ(password, ClientLogic::EncryptAPI::MD5Encrypt("uid1pepper"));
    AccountInterface::RegAccountLogin("uid1", password, false);
    EXPECT_EQ(Preferences::Get().GetText("Account_UserName"), "uid1");
    EXPECT_EQ(Preferences::Get().GetText("Account_UserPassword").find(password), std::string::npos);

    AccountInterface::AccountLogin();
    const ClientLogic::PDAccountLogin login = Login();
    EXPECT_EQ(login.Account.GetString(), "uid1");
    EXPECT_EQ(Sent(login), Password(password));
    EXPECT_EQ(login.PlatfromID, 3);
    EXPECT_EQ(login.DeviceType, 11);
    EXPECT_EQ(login.ServerID, 12);
}

TEST_F(AccountInterfaceTest, WithoutAnAccountThePlayerIsAGuest) {
    AccountInterface::AccountLogin();
    const ClientLogic::PDAccountLogin login = Login();
    const std::string name = login.Account.GetString();
    EXPECT_EQ(name, AccountInterface::GetUserName());
    // Only digits may stand before the first underscore: for 123_45 both sides are 3, for 1a3_45
    // the left one is 1.
    EXPECT_EQ(name.find_first_not_of("0123456789"), name.find('_'));
    EXPECT_EQ(Sent(login), Password("guest"));
}

struct NoGuestsTest : AccountInterfaceTest {
    NoGuestsTest() : AccountInterfaceTest("") {}
};
// Three tries on one client: no account at all, a name alone, then a name and a password. The last
// gets through, so a refusal leaves nothing behind that blocks the next login.
TEST_F(NoGuestsTest, WhoeverHasNoPasswordIsRefusedAndToldSo) {
    base::LogRecorder log;
    AccountInterface::AccountLogin();
    EXPECT_TRUE(log.Contains("GUEST_PASSWORD is missing"));
    EXPECT_EQ(session.graphics.Take(), "OnServerError(305,)") << "the player sees that";
    EXPECT_EQ(AccountInterface::GetUserName(), "");

    AccountInterface::AccountLogin("somebody", "");
    EXPECT_TRUE(log.Contains("no password"));
    EXPECT_EQ(session.graphics.Take(), "OnServerError(305,)");
    session.BeatForAWhile();
    EXPECT_FALSE(SocketSession::Player().GetIsConnected());

    AccountInterface::AccountLogin("somebody", "secret");
    EXPECT_EQ(Sent(Login()), Password("secret"));
}

TEST_F(AccountInterfaceTest, WhoIsRefusedDoesNotEnterAsWhoeverHasLoggedInBefore) {
    AccountInterface::AccountLogin("first", "secret");
    EXPECT_EQ(Login().Account.GetString(), "first");
    session.graphics.Take();
    // The empty password is refused, but the old connection is closed before that; left open, it
    // would let the player go on as the first account.
    AccountInterface::AccountLogin("second", "");
    EXPECT_FALSE(SocketSession::Player().GetIsConnected());
    EXPECT_EQ(session.graphics.Take(), "OnDisconnect(30) OnServerError(305,)");
}

TEST_F(AccountInterfaceTest, OnlyStartsFromTheLoginWithAnAddress) {
    AccountInterface::RegAccountLogin("uid1", "secret", false);
    for (const char* address : {"x10.0.0.5", "no host", "", "999.1.1.1.1"}) {
        AccountInterface::SelectServer("12", address, "port");
        base::LogRecorder log;
        AccountInterface::AccountLogin();
        EXPECT_TRUE(FramesUntil([&] { return log.Texts(base::LogType::Exception).size() == 1; })) << address;
    }
    // The text port isn't a number and is stored as 0; had nothing been stored, the default 5
    // would come back.
    EXPECT_EQ(Preferences::Get().GetInt("Account_LastLoginPort", 5), 0);

    AccountInterface::SelectServer("12", "127.0.0.1", std::to_string(session.server.Port()));
    PelwinSdk::Instance().SetIsLoginSuccess(false);
    AccountInterface::AccountLogin();
    session.BeatForAWhile();
    EXPECT_FALSE(SocketSession::Player().GetIsConnected());
}

TEST_F(AccountInterfaceTest, PlaysOnWhileTheNameServerThinks) {
    AccountInterface::RegAccountLogin("uid1", "secret", false);
    AccountInterface::SelectServer("12", "slow.example", std::to_string(session.server.Port()));
    NameServer::isSilent = true;
    AccountInterface::AccountLogin();
    AccountInterface::AccountLogin(); // the player taps again
    FramesUntil([] { return false; });
    EXPECT_EQ(session.graphics.Take(), "");
    AccountInterface::SelectServer("13", "other.example", "1"); // which is for the next login
    NameServer::isSilent = false;
    EXPECT_TRUE(FramesUntil([&] { return SocketSession::Player().GetIsConnected(); }));
    // One OnConnect for two taps: the second tap during the lookup opens no connection of its own.
    EXPECT_EQ(session.graphics.Take(), "OnConnect(0)");
    // A login keeps the server that was selected when it began, so the 13 chosen during the wait
    // isn't sent.
    EXPECT_EQ(Login().ServerID, 12);

    // Who has thought better of it or gone elsewhere meanwhile doesn't log in.
    script::State scripts;
    RegisterScripts(scripts);
    // Pairs a way to leave with what AccountLogin itself tells before it. The first round still
    // has the connection from above, which is closed with OnDisconnect(30); the second has none
    // left, so nothing is told.
    const std::pair<std::function<void()>, const char*> ends[]{
        {[&] { scripts.RunText("LuaInterfaces.StageInterface.Stop()"); }, "OnDisconnect(30)"},
        {[] { Client::StageManager::Instance().ChangeStage(Client::STAGE_CHAR, true); }, ""}};
    for (const auto& [end, told] : ends) {
        NameServer::isSilent = true;
        AccountInterface::AccountLogin();
        EXPECT_EQ(session.graphics.Take(), told);
        // Has to come while the lookup still waits, so that the answer arrives for a login that no
        // longer counts.
        end();
        NameServer::isSilent = false;
        FramesUntil([] { return false; });
        EXPECT_EQ(session.graphics.Take(), "");
    }
}

TEST_F(AccountInterfaceTest, APasswordStaysSecretAndReadable) {
    AccountInterface::RegAccountLogin("uid1", "secret", false);
    const std::string first = Preferences::Get().GetText("Account_UserPassword");
    AccountInterface::RegAccountLogin("uid1", "secret", false);
    EXPECT_NE(Preferences::Get().GetText("Account_UserPassword"), first) << "equal passwords can't be told";
    EXPECT_EQ(AccountInterface::GetPassWord(), "secret");

    std::string changed = first;
    // One changed bit in the middle makes the whole stored text unreadable, which gives an empty
    // password and not a garbled one.
    changed[changed.size() / 2] ^= 1;
    Preferences::Get().SetText("Account_UserPassword", changed);
    EXPECT_EQ(AccountInterface::GetPassWord(), "");

    // One from before is taken over.
    Preferences::Get().SetText("Account_UserPassword", "plain");
    // Reading also writes: a plain text is returned and at once stored in the new form, from which
    // the next read gets the same password.
    EXPECT_EQ(AccountInterface::GetPassWord(), "plain");
    EXPECT_NE(Preferences::Get().GetText("Account_UserPassword"), "plain");
    EXPECT_EQ(AccountInterface::GetPassWord(), "plain");
}

TEST_F(AccountInterfaceTest, NoTwoDevicesOrderUnderOneNumber) {
    std::set<std::string> orders;
    for (int device = 0; device < 3; ++device) {
        // Equal seeds give equal random numbers, so the order ids must differ by something besides
        // base::Random.
        base::Random::Seed(1); // as they may happen to begin
        orders.insert(SystemInterface::CreateSdkOrderID());
    }
    EXPECT_EQ(orders.size(), 3u);
}

// With a default given, an empty value counts like a missing one: SHUT is '' alone but 'no' with
// the default. StrToInt answers -1 for what it can't take, such as 99999999999, which exceeds 32
// bits. RandRegAccount leaves a guest's name, digits on both sides of an underscore, and
// GUEST_PASSWORD as the password.
TEST_F(AccountInterfaceTest, ScriptsReachTheFacades) {
    script::State state;
    RegisterFacades(state);
    state.RunText(R"(
        local account, system, other = LuaInterfaces.AccountInterface, LuaInterfaces.SystemInterface,
                                       LuaInterfaces.OtherInterface
        assert(account.GetCharGUID() == 'null')
        account.SetCharGUID('77')
        assert(account.GetCharGUID() == '77' and account.GetServerId() == '12')
        assert(not pcall(account.AccountLogin, 'only a name'))
        assert(system.GetGameConfig('OPEN') == 'yes' and system.GetGameConfig('SHUT') == '')
        assert(system.GetGameConfig('SHUT', 'no') == 'no' and system.GetGameConfig('NONE', 'no') == 'no')
        assert(system.GetRunPlatform() == 11 and system.MD5Encrypt('') == '')
        assert(system.GetGameChanel() == nil)
        local id = system.CreateSdkOrderID()
        assert(#id == 19 and id ~= system.CreateSdkOrderID())
        assert(not system.IsOpenTailUpdate() and system.GetPackType() == 1)
        assert(other.GetPlatformID() == '3' and other.StrToInt('12') == 12)
        for _, text in ipairs{'', 'letters', '-1', '99999999999'} do assert(other.StrToInt(text) == -1) end

        account.SaveHasServer('5')
        account.RandRegAccount()
        assert(account.GetHasServerId() == '5' and account.GetUserName():match('^%d+_%d+$'))
        assert(account.GetPassWord() == 'guest')
        account.EnableOldCreatRoleProcess(true)
        account.StatisticsUrlRequest()

        assert(not system.IsOpenDj() and not system.IsTailPackDownLoadComplete() and system.GetTailPackThreadNum() == 0)
        assert(system.GetTailPackDownLoadSize() == 0 and system.GetTailPackTotalDownLoadSize() == 0)
        system.CheckResource()
        system.StopUpdateTailPack()
        system.ChangeMainURL('http://elsewhere/')
        assert(other.GetMainUrl():find('http://elsewhere/', 1, true) == 1)
    )");
}

} // namespace
