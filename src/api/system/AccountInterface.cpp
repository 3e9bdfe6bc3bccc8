/*
 * Stores the chosen server and account, logs in with them, and hands the steps of the role screen
 * to LoginManager. AccountLogin takes its data from storage, so SelectServer and the storing of
 * the account have to come first. It gathers them in a LoginWish and starts the client at once if
 * the host is a numeric address; otherwise HostSearch looks up the name on a thread and starts the
 * client from a later frame. At most one such search is waited for, and a new login, CallOffLogin
 * or NetStop drops it.
 */
#include "api/system/AccountInterface.h"

#include "api/system/OtherInterface.h"
#include "api/system/SystemInterface.h"
#include "base/Numbers.h"
#include "base/Random.h"
#include "base/Socket.h"
#include "base/Statics.h"
#include "base/Text.h"
#include "common/framework/Man.h"
#include "engine/core/Frame.h"
#include "engine/device/Preferences.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/session/LogicClient.h"
#include "logic/support/Debug.h"
#include "logic/support/GameError.h"
#include "platform/Account.h"
#include "platform/PelwinSdk.h"
#include "presentation/stages/StageManager.h"
#include "resources/storage/AssetsPath.h"
#include "resources/storage/GameConfig.h"
#include "resources/storage/StoredValues.h"
#include "ui/panels/PanelManager.h"
#include "world/login/LoginManager.h"
#include "world/login/NetworkInterface.h"

#include <future>
#include <netdb.h>
#include <thread>

namespace LuaInterfaces {

using engine::Preferences;

namespace {

// Values from earlier runs are found by these texts, so changing one loses what was stored under
// it.
constexpr const char* LastLoginIP = "Account_LastLoginIP";
constexpr const char* LastLoginPort = "Account_LastLoginPort";
constexpr const char* LastCharGUID = "Account_LastCharGUID";

std::string ReadText(const char* key) { return Preferences::Get().GetText(key); }
void WriteText(const char* key, const std::string& text) { Preferences::Get().SetText(key, text); }

/// The first address of a host.
std::string Resolve(const std::string& host) {
    addrinfo wanted{};
    // The family stays unspecified, so IPv4 and IPv6 addresses both qualify. Naming the socket
    // type keeps an address from being listed once for each type.
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    const int failure = getaddrinfo(host.c_str(), nullptr, &wanted, &found);
    if (failure != 0 || !found) throw base::InvalidOperation("'" + host + "': " + gai_strerror(failure));
    // Frees the list on each way out from here, including the throw below.
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> addresses(found, freeaddrinfo);
    char address[NI_MAXHOST];
    // NI_NUMERICHOST asks for the address as digits. Without it the call would try to turn the
    // address back into a name.
    if (getnameinfo(found->ai_addr, found->ai_addrlen, address, sizeof address, nullptr, 0, NI_NUMERICHOST) != 0)
        throw base::InvalidOperation("'" + host + "' has no address");
    return address;
}

/// Something like "10.0.0.5", anywhere in the text.
bool HoldsDottedAddress(std::string_view text) {
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto isByte = [](const std::string& part) {
        const auto number = base::ParseUInt32(part);
        // Writing the number back and comparing rejects other spellings: "05" parses as 5, which
        // gives "5" and does not match.
        return number && *number <= 255 && std::to_string(*number) == part;
    };
    const std::vector<std::string> parts = base::Split(text, ".");
    for (std::size_t i = 0; i + 3 < parts.size(); ++i)
        if (!parts[i].empty() && isDigit(parts[i].back()) && isByte(parts[i + 1]) && isByte(parts[i + 2]) &&
            !parts[i + 3].empty() && isDigit(parts[i + 3].front()))
            return true;
    return false;
}

// Asked twice for a login by host name: when it begins and again when the address arrives, as the
// player may have left the login stage in between.
bool MayLogIn() {
    return Client::StageManager::Instance().GetStageTypeValue() == Client::STAGE_LOGIN &&
           PelwinSdk::Instance().IsLoginSuccess();
}

/// What a login says, as it was stored when the player asked for it.
struct LoginWish {
    // The initialisers read the storage when a wish is made. A wish that waits for its address
    // therefore keeps its server and account even if others are stored meanwhile.
    std::string host = ReadText(LastLoginIP);
    int port = Preferences::Get().GetInt(LastLoginPort);
    std::string user = AccountInterface::GetUserName(), password = AccountInterface::GetPassWord();
    std::string server = AccountInterface::GetServerId();

    void Start(const std::string& address) const {
        PelwinSdk& sdk = PelwinSdk::Instance();
        sdk.SetServerID(server);
        sdk.SetSdkUID(user);
        const std::uint32_t platform = base::ParseUInt32(OtherInterface::GetPlatformID()).value_or(0);
        ClientLogic::LogicModule<ClientLogic::BaseLogic>().SetClientVersion(AssetsPath::GetNetInfo());
        // A platform number that does not fit 16 bits becomes 0 and is not cut down: 65537 would
        // otherwise arrive as 1. A server id that is no number becomes 0 too.
        ClientLogic::LogicClient::GetSingleton().Start(
            address, port, user, password, platform <= 0xffff ? static_cast<std::uint16_t>(platform) : std::uint16_t(0),
            static_cast<std::uint16_t>(SystemInterface::GetRunPlatform()), base::ParseInt32(server).value_or(0),
            ClientLogic::RELOGIN_MODE_NONE);
    }
};

/// Does a part of the login. When that fails, nobody waits for the rest.
template<class Part>
void Try(Part&& part) {
    // The exception ends here, so the caller carries on as if the part had returned. It is logged,
    // and the waiting panel is closed so that it does not stay up for a login that has failed.
    try {
        part();
    } catch (const std::exception& error) {
        ClientLogic::Debug::LogException(error);
        PanelManager::ShowWaitingIfAny(false);
    }
}

/// The login that waits for the address of its host. Name servers can take long to answer, so a thread asks them; it is
/// no worker, as nobody should wait for its end either.
class HostSearch {
public:
    // The frame calls Deliver on this very object, so it must stay at its address.
    HostSearch() { engine::Frame::Join(engine::FrameStage::Deliver, {this, &HostSearch::Deliver}); }

    /// In place of the one before.
    void Begin(LoginWish wish) {
        // Each search has its own promise. A thread from an earlier search can still finish, but
        // its answer goes to a future that has been replaced. Unlike one from std::async, this
        // future does not wait for the thread when it is dropped.
        std::promise<std::string> answer;
        address_ = answer.get_future();
        wish_ = std::move(wish);
        // The thread owns a copy of the host and the promise itself, and touches nothing of this
        // object, which may be gone before the name server answers.
        std::thread([host = wish_->host, answer = std::move(answer)]() mutable {
            try {
                answer.set_value(Resolve(host));
            } catch (...) {
                // An exception that left the thread would end the program. Stored here, it is
                // thrown again by get() in Deliver, where Try logs it.
                answer.set_exception(std::current_exception());
            }
        }).detach();
    }
    /// False when there is none.
    bool End() { return std::exchange(wish_, std::nullopt).has_value(); }

private:
    void Deliver() {
        // Waiting for zero seconds only asks whether the answer is there, so the frame is never
        // held up.
        if (!wish_ || address_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        // The wish is taken out before it is used, so an answer is delivered once. The next frame
        // finds no wish and does not touch the future, whose get() allows a single call.
        const auto wish = std::exchange(wish_, std::nullopt);
        // If the player may no longer log in, the address is dropped unread and only the waiting
        // panel is closed.
        MayLogIn() ? Try([&] { wish->Start(address_.get()); }) : PanelManager::ShowWaitingIfAny(false);
    }

    std::optional<LoginWish> wish_;
    std::future<std::string> address_;
};
HostSearch& Search() {
    static base::StaticSlot<HostSearch, base::ResetStage::Scripts> search;
    return search.Get();
}

LoginManager& Login() { return base::Deref(Man::LoginMgr(), "login manager"); }

} // namespace

void AccountInterface::SelectServer(const std::string& id, const std::string& ip, const std::string& port) {
    WriteText(StoredValues::LastServerID, id);
    WriteText(LastLoginIP, ip);
    // A port that is no number is stored as 0.
    Preferences::Get().SetInt(LastLoginPort, base::ParseInt32(port).value_or(0));
    PelwinSdk::Instance().SetServerID(id);
}
void AccountInterface::SaveHasServer(const std::string& id) { WriteText(StoredValues::HasServerID, id); }
std::string AccountInterface::GetHasServerId() { return StoredValues::HasServerId(); }
std::string AccountInterface::GetServerId() { return StoredValues::ServerId(); }
std::string AccountInterface::GetUserName() { return Account::UserName(); }
void AccountInterface::SetCharGUID(const std::string& mCharGUID) { WriteText(LastCharGUID, mCharGUID); }
// Without a stored character this is the text "null", so callers must compare with that and not
// with an empty string.
std::string AccountInterface::GetCharGUID() { return Preferences::Get().GetText(LastCharGUID, "null"); }

std::string AccountInterface::GetPassWord() { return Account::Password(); }

void AccountInterface::RegAccountLogin(const std::string& userName, const std::string& passWord, bool auto_login) {
    // Stored before the login starts, because AccountLogin reads the account back from storage.
    Account::Store(userName, passWord);
    if (auto_login) AccountLogin();
}

void AccountInterface::RandRegAccount() {
    const std::string password = GameConfig::BuildSetting("GUEST_PASSWORD");
    if (password.empty())
        throw base::InvalidOperation("there are no guests, as the build setting GUEST_PASSWORD is missing");
    const int first = base::Random::Range(0, 65535), second = base::Random::Range(0, 9999);
    // Gives a name like "40312_77". The false matters: AccountLogin calls this function and goes
    // on with the login itself, so true would start a second one inside the first.
    RegAccountLogin(std::to_string(first) + "_" + std::to_string(second), password, false);
}

void AccountInterface::AccountLogin(const std::string& userName, const std::string& passWord) {
    RegAccountLogin(userName, passWord, true);
}

void AccountInterface::AccountLogin() {
    // Outside the login stage, or before the SDK has logged in, the call has no effect, and a
    // search that is under way goes on.
    if (!MayLogIn()) return;
    // Drops an older search, whose answer could otherwise start the previous login over this one.
    // The waiting panel is left alone, as the next line shows it anyway.
    Search().End();
    PanelManager::ShowWaitingIfAny(true);
    Try([] {
        auto& client = ClientLogic::LogicClient::GetSingleton();
        const bool isGuest = GetUserName().empty();
        // Nothing can be sent without one, so the client answers in place of the server.
        if ((isGuest ? GameConfig::BuildSetting("GUEST_PASSWORD") : GetPassWord()).empty()) {
            // First, or the player would enter as whoever is still logging in.
            client.GetNetHandler().DoDisconnect(ClientLogic::DisconnectReason::NewConnect);
            // The code does not return here. With no password, RandRegAccount throws for a guest
            // and the check on the wish throws for an account, and Try then closes the waiting
            // panel.
            client.GetGraphicInterface().OnServerError(ClientLogic::ERR_ACCOUNT_PASSWORD, "");
        }
        if (isGuest) RandRegAccount();
        // Made only after RandRegAccount, so that it reads the guest's new name and password from
        // storage.
        const LoginWish wish;
        if (wish.password.empty()) throw base::InvalidOperation("there is no password for the account");
        // A text that looks like a numeric address has to be one; anything else is the name of a host.
        if (HoldsDottedAddress(wish.host)) return wish.Start(base::EndPoint::Parse(wish.host, 0).address);
        // Who logs in expects the end of an old connection before this returns.
        client.GetNetHandler().DoDisconnect(ClientLogic::DisconnectReason::NewConnect);
        // Returns at once with the waiting panel still up. Deliver takes over from there.
        Search().Begin(wish);
    });
}

void AccountInterface::CallOffLogin() {
    // The panel is closed only if a search was really waiting, so one that is shown for another
    // reason stays.
    if (Search().End()) PanelManager::ShowWaitingIfAny(false);
}

void AccountInterface::NetStop() {
    // Comes first, or an address found later could start a new connection after the stop.
    CallOffLogin();
    Login().NetStop();
}
void AccountInterface::OnAccountCreate(std::uint8_t role_type, const std::string& name, std::uint8_t sex,
                                       std::uint8_t branch_type) {
    // Creating a character goes straight to the network interface, whereas the calls below go
    // through LoginManager.
    Man::Net().NetInterface.CreateChar_Request(role_type, name, sex, branch_type);
}
void AccountInterface::OnAccountEnterGame(std::uint64_t guid) { Login().OnAccountEnterGame(guid); }
void AccountInterface::ShowRoleChoose() { Login().ShowRoleChoose(); }
void AccountInterface::OnChangeRole() { Login().OnChangeRole(); }
void AccountInterface::OnClickRole(int role_type) { Login().ShowSelectRole(role_type, 0); }
void AccountInterface::OnReturnLogin() { Login().BackToLoginScene(); }
std::string AccountInterface::GetRandomName() { return Login().GetRadomName(); }
void AccountInterface::ShowFashion(int roleType, int fashionIndex) { Login().ShowFashion(roleType, fashionIndex); }
void AccountInterface::ShowWeapon(int roleType, int weaponIndex) { Login().ShowWeapon(roleType, weaponIndex, true); }
void AccountInterface::PlayCameraPath(int id, const script::LuaFunction& func) {
    // The function is captured by value, because the end of the path may come after this call has
    // returned and its reference is gone. PlayStory does the same.
    Login().PlayCameraPath(id, [func] { func.Call(); });
}
void AccountInterface::EnableOldCreatRoleProcess(bool enable) {
    // Does nothing when there is no login manager, so this switch can be set before one exists.
    if (LoginManager* login = Man::LoginMgr()) login->EnableOldProcess(enable);
}
void AccountInterface::PlayStory(int id, const script::LuaFunction& func) {
    Login().PlayStory(id, [func] { func.Call(); });
}

} // namespace LuaInterfaces
