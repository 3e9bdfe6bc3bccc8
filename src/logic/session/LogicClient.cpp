/*
 * Runs the session: it creates the single client, turns connection events into calls on player,
 * modules, object box and presentation, and drives them from one beat. Init must come before
 * Start, since it hooks up the network callbacks. A wish to connect is stored in m_NextConnect and
 * carried out at once, or by the next HeartBeat if listeners are still being told of an earlier
 * event. m_IsReconnect then carries the mode to the callback that reports the outcome.
 */
#include "logic/session/LogicClient.h"

#include "base/Statics.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/net/NetEventArgs.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/session/LogicModules.h"

namespace ClientLogic {

LogicClient& LogicClient::MakeSingleton() {
    // m_Instance is set only after the constructor returns, so a GetSingleton from inside it lands
    // here again; the flag turns that endless recursion into an exception. Done clears it even
    // when construction throws, so that a later call can try again.
    static bool isMaking = false;
    if (isMaking) throw base::InvalidOperation("the logic client is asked for while it is being made");
    isMaking = true;
    struct Done {
        ~Done() { isMaking = false; }
    } done;
    TimeAPI::Init();
    m_Instance = new LogicClient();
    base::Statics::OnReset(base::ResetStage::Logic, [] { delete std::exchange(m_Instance, nullptr); });
    return *m_Instance;
}

// Members are built in the order of the header, so the modules exist before the player and the
// object box do.
LogicClient::LogicClient()
    : m_LogicBox(*this, LogicModules()), m_Player(std::make_shared<ClientMainPlayer>()),
      m_ClientObjBox(std::make_unique<LogicObjBox>()) {
    // Stands in until Init, so that GetGraphicInterface has an object to return.
    static GraphicInterface nobody;
    m_GraphicInterface = &nobody;
    PacketRegister::Register();
}

LogicClient::~LogicClient() = default;

void LogicClient::Init(GraphicInterface& gi) {
    m_GraphicInterface = &gi;
    // A repeated call only swaps the interface; the modules' Init must not run twice.
    if (std::exchange(m_IsInited, true)) return;
    m_NetHandler.Init();
    m_NetHandler.Event_ConnectFail = std::bind_front(&LogicClient::OnConnectFail, this);
    m_NetHandler.Event_ConnectSuccess = std::bind_front(&LogicClient::OnConnectSuccess, this);
    m_NetHandler.Event_Disconnect = std::bind_front(&LogicClient::OnDisconnect, this);
    m_NetHandler.Event_RecvPacket = std::bind_front(&LogicClient::OnRecvPacket, this);
    m_LogicBox.Init();
}

BaseLogic& LogicClient::GetBaseLogic() const { return base::Deref(m_LogicBox.GetLogic<BaseLogic>(), "session module"); }
const std::shared_ptr<LogicClientConfig>& LogicClient::GetClientConfig() const { return LogicClientConfig::Instance(); }

void LogicClient::Start(const std::string& ip, int port, const std::string& user, const std::string& password,
                        uint16_t platfromid, uint16_t device_type, int32_t server_id, RELOGIN_MODE is_relogin) {
    // Parsed first, because a bad address must throw before the login or the running connection is
    // touched.
    const auto address = base::EndPoint::Parse(ip, port);
    GetBaseLogic().Start(user, password, platfromid, device_type, server_id);
    m_NetHandler.Start(address);
    Connect(is_relogin);
}

void LogicClient::Reconect(RELOGIN_MODE rec) { Connect(rec); }

// Example: Connect(RELOGIN_MODE_TYPE2) drops the old connection, and a listener calls
// Reconect(RELOGIN_MODE_NONE). As m_IsTelling is set, the inner call just stores 0 and returns;
// the outer one then connects with 0. An optional holding 0 still counts as a request; only an
// empty one, left by Stop, ends here.
void LogicClient::Connect(RELOGIN_MODE mode) {
    m_NextConnect = mode;
    if (m_IsTelling) return;
    // Who hears of the disconnect may ask for another mode, or stop.
    m_NetHandler.DoDisconnect(DisconnectReason::NewConnect);
    if (!m_NextConnect) return;
    m_IsReconnect = *std::exchange(m_NextConnect, std::nullopt);
    m_NetHandler.DoConnect();
}

void LogicClient::Stop() {
    m_NextConnect.reset();
    EndSession();
}

// The scene is left first, while the object box is still filled: the disconnect empties it through
// OnDisconnect.
void LogicClient::EndSession() {
    if (m_Player->GetIsEnterScene()) OnLeaveScene(1);
    m_NetHandler.DoDisconnect(DisconnectReason::Stopped);
}

void LogicClient::HeartBeat() {
    const uint32_t tick = TimeAPI::GetTick();
    if (m_NextConnect) Connect(*m_NextConnect);
    m_NetHandler.DoHeartBeat();
    m_LogicBox.HeartBeat(tick);
    m_ClientObjBox->HeartBeat(tick);
    // Last, so that what the modules and objects send in this beat leaves with it.
    m_NetHandler.Flush();
}

void LogicClient::SendPacket(PacketPtr pack) { m_NetHandler.SendPacket(base::Deref(pack)); }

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

int LogicClient::OnRecvPacket(uint32_t, const Packet* pack, Args*) {
    m_LogicBox.DoEvent(pack->PacketID, pack, nullptr);
    return RET_SUCCESS;
}

/// While it lives, connects are only noted: the end of the old connection has not been told to everybody yet.
class LogicClient::Telling {
public:
    explicit Telling(bool& isTelling) : m_IsTelling(isTelling), m_Before(std::exchange(isTelling, true)) {}
    // Restores the earlier value rather than false: OnConnectFail can reach OnDisconnect through
    // EndSession, and the inner end must not lift the outer block.
    ~Telling() { m_IsTelling = m_Before; }

private:
    bool& m_IsTelling;
    bool m_Before;
};

int LogicClient::OnConnectSuccess(uint32_t, const Packet*, Args*) {
    const Telling telling(m_IsTelling);
    m_Player->SetIsConnected(true);
    const RELOGIN_MODE mode = std::exchange(m_IsReconnect, RELOGIN_MODE_NONE);
    GetBaseLogic().OnConnect(true, mode);
    m_GraphicInterface->OnConnect(0);
    return RET_SUCCESS;
}

int LogicClient::OnConnectFail(uint32_t, const Packet*, Args*) {
    const Telling telling(m_IsTelling);
    // Read before EndSession, whose disconnect may already reset the player's state.
    const bool hadSession = m_Player->GetIsConnected();
    EndSession();
    m_Player->SetAccountIsLogin(false);
    m_Player->SetIsConnected(false);
    const RELOGIN_MODE mode = std::exchange(m_IsReconnect, RELOGIN_MODE_NONE);
    // The way back into a session needs the login that is prepared, and so does a connect that was asked for meanwhile.
    if (!hadSession && !m_NextConnect) GetBaseLogic().OnConnect(false, mode);
    m_GraphicInterface->OnConnect(1);
    return RET_SUCCESS;
}

int LogicClient::OnDisconnect(uint32_t, const Packet*, Args* args) {
    int32_t reason = 0;
    uint32_t socketId = 0;
    // Without such arguments the cast gives null, and reason stays 0.
    if (const auto* event = dynamic_cast<NetEventArgs*>(args)) event->DisconnectPakcetEvent_GetArgs(reason, socketId);

    const Telling telling(m_IsTelling);
    m_Player->OnDisconnect();
    GetBaseLogic().OnDisconnect();
    m_ClientObjBox->CleanUp();
    m_GraphicInterface->OnDisconnect(reason);
    PacketPool::GetSingleton().GetPacketCountInfo().Disconnect();
    return RET_SUCCESS;
}

} // namespace ClientLogic
