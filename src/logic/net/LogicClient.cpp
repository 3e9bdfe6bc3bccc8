/*
 * Ties the connection, the logic modules, the main player and the object box into one client that
 * a heart beat drives. Connect results and disconnects update the player and the session module
 * before the presentation hears of them, while messages go straight to the modules. Start has to
 * supply the address before Reconect can work. A connect asked for while such an event is being
 * told waits in m_NextConnect, for the Connect under way or for the next beat.
 */
#include "logic/net/LogicClient.h"

#include "base/Statics.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/BaseLogic.h"
#include "logic/modules/LogicModules.h"
#include "logic/net/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"

namespace ClientLogic {

LogicClient& LogicClient::MakeSingleton() {
    static bool isMaking = false;
    if (isMaking) throw base::InvalidOperation("the logic client is asked for while it is being made");
    isMaking = true;
    // Clears the flag on every way out, so a constructor that throws doesn't block the next
    // attempt.
    struct Done {
        ~Done() { isMaking = false; }
    } done;
    TimeAPI::Init();
    m_Instance = new LogicClient();
    base::Statics::OnReset(base::ResetStage::Logic, [] { delete std::exchange(m_Instance, nullptr); });
    return *m_Instance;
}

LogicClient::LogicClient()
    : m_NetHandler(*this), m_LogicBox(*this, LogicModules()), m_Player(std::make_shared<ClientMainPlayer>()),
      m_ClientObjBox(std::make_unique<LogicObjBox>()) {
    // Takes the notices until Init names a real presentation, so callers need no null check.
    static GraphicInterface nobody;
    m_GraphicInterface = &nobody;
    PacketRegister::Register();
}

LogicClient::~LogicClient() = default;

void LogicClient::Init(GraphicInterface& gi) {
    m_GraphicInterface = &gi;
    // A later call only swaps the presentation; the modules are initialised once.
    if (!std::exchange(m_IsInited, true)) m_LogicBox.Init();
}

BaseLogic& LogicClient::GetBaseLogic() const { return base::Deref(m_LogicBox.GetLogic<BaseLogic>(), "session module"); }
const std::shared_ptr<LogicClientConfig>& LogicClient::GetClientConfig() const { return LogicClientConfig::Instance(); }

void LogicClient::Start(const std::string& ip, int port, const std::string& user, const std::string& password,
                        uint16_t platfromid, uint16_t device_type, int32_t server_id, RELOGIN_MODE is_relogin) {
    const auto address = base::EndPoint::Parse(ip, port);
    // Comes before the address is stored and the old connection ended, so a password that is
    // refused leaves both as they were.
    GetBaseLogic().Start(user, password, platfromid, device_type, server_id);
    m_NetHandler.Start(address);
    Connect(is_relogin);
}

void LogicClient::Reconect(RELOGIN_MODE rec) { Connect(rec); }

void LogicClient::Connect(RELOGIN_MODE mode) {
    m_NextConnect = mode;
    // Inside a notice the mode is only noted. Connecting here would start the new session while
    // some listeners still have to hear that the old one ended.
    if (m_IsTelling) return;
    // Who hears of the disconnect may ask for another mode.
    m_NetHandler.DoDisconnect(30);
    m_IsReconnect = *std::exchange(m_NextConnect, std::nullopt);
    m_NetHandler.DoConnect();
}

void LogicClient::Stop() {
    // Without this the next beat would carry out a connect that was noted earlier.
    m_NextConnect.reset();
    EndSession();
}

void LogicClient::EndSession() {
    // Modules leave the scene before the disconnect, because OnDisconnect cleans up the object
    // box.
    if (m_Player->GetIsEnterScene()) OnLeaveScene(1);
    m_NetHandler.DoDisconnect(28);
}

void LogicClient::HeartBeat() {
    const uint32_t tick = TimeAPI::GetTick();
    if (m_NextConnect) Connect(*m_NextConnect);
    m_NetHandler.DoHeartBeat();
    m_LogicBox.HeartBeat(tick);
    m_ClientObjBox->HeartBeat(tick);
    // Comes last, so that what modules and objects queue during this beat still leaves with it.
    m_NetHandler.Flush();
}

void LogicClient::SendPacket(PacketPtr pack) {
    if (m_NetHandler.IsConnected()) m_NetHandler.SendPacket(base::Deref(pack));
}

void LogicClient::OnEnterScene(uint32_t scn_id, const SCENE_POS& pos, const SCENE_KEY& scn_key, int flag) {
    m_LogicBox.OnPreEnterScene(flag);
    m_ClientObjBox->OnEnterScene(flag);
    m_Player->OnEnterScene(scn_id, pos, scn_key);
}

void LogicClient::OnLeaveScene(int flag) {
    m_Player->OnLeaveScene();
    m_LogicBox.OnLeaveScene(flag);
    m_ClientObjBox->OnLeaveScene(flag);
}

// The answer of the dispatch isn't looked at, so a message without a handler passes unnoticed.
void LogicClient::OnRecvPacket(PacketPtr pack) { m_LogicBox.DoEvent(pack->PacketID, *pack); }

/// While it lives, connects are only noted: the end of the old connection has not been told to everybody yet.
class LogicClient::Telling {
public:
    explicit Telling(bool& isTelling) : m_IsTelling(isTelling), m_Before(std::exchange(isTelling, true)) {}
    ~Telling() { m_IsTelling = m_Before; }

private:
    bool& m_IsTelling;
    // Notices nest: a failed connect can raise OnDisconnect through EndSession. The inner guard
    // then restores true, and connects stay deferred until the outer one ends.
    bool m_Before;
};

void LogicClient::OnConnectResult(bool isSuccess) {
    const Telling telling(m_IsTelling);
    if (!isSuccess) return OnConnectFail();
    m_Player->SetIsConnected(true);
    // The mode counts for one attempt; taking it out here keeps it from colouring a later result.
    const RELOGIN_MODE mode = std::exchange(m_IsReconnect, RELOGIN_MODE_NONE);
    GetBaseLogic().OnConnect(true, mode);
    m_GraphicInterface->OnConnect(0);
}

void LogicClient::OnSocketError(uint16_t /*packId*/, uint32_t /*packSize*/) {
    const Telling telling(m_IsTelling);
    OnConnectFail();
}

void LogicClient::OnConnectFail() {
    EndSession();
    m_Player->SetAccountIsLogin(false);
    m_Player->SetIsConnected(false);
    const RELOGIN_MODE mode = std::exchange(m_IsReconnect, RELOGIN_MODE_NONE);
    // A connect that somebody has asked for meanwhile needs the login that is prepared.
    if (!m_NextConnect) GetBaseLogic().OnConnect(false, mode);
    m_GraphicInterface->OnConnect(1);
}

void LogicClient::OnDisconnect(int reason) {
    const Telling telling(m_IsTelling);
    m_Player->OnDisconnect();
    GetBaseLogic().OnDisconnect();
    m_ClientObjBox->CleanUp();
    PacketPool::GetSingleton().GetPacketCountInfo().Disconnect();
    // Told last, when player, session and objects are already reset. A Reconect from here is noted
    // only.
    m_GraphicInterface->OnDisconnect(reason);
}

} // namespace ClientLogic
