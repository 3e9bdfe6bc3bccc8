#pragma once

#include "logic/net/NetHandler.h"
#include "logic/session/IClientLogic.h"
#include "logic/session/LogicBox.h"

#include <memory>
#include <optional>
#include <string>

namespace ClientLogic {

class BaseLogic;
class ClientMainPlayer;
class GraphicInterface;
class LogicClientConfig;
class LogicObjBox;
class SCENE_KEY;
class SCENE_POS;

/// The session with the game server and all that the client knows through it. The shell initialises it once and beats
/// it in every frame; everybody reaches it through GetSingleton.
class LogicClient {
public:
    /// There is one client, whatever the index. It is made on first use.
    static LogicClient& GetSingleton(int /*idx*/ = -1) { return m_Instance ? *m_Instance : MakeSingleton(); }
    ~LogicClient();

    /// Before the first beat. The presentation owns its interface, and may put another in its place when it starts
    /// afresh; the last one outlives the client.
    void Init(GraphicInterface& gi);

    /// Connects to a numeric address and prepares the login. A wrong address and an empty password are refused with an
    /// exception, and change nothing.
    void Start(const std::string& ip, int port, const std::string& user, const std::string& password,
               uint16_t platfromid, uint16_t device_type, int32_t server_id, RELOGIN_MODE is_relogin);
    /// Connects again to the address of the last Start; InvalidOperation when there was none.
    void Reconect(RELOGIN_MODE rec);
    /// Also drops a connect that was asked for and has not begun.
    void Stop();

    /// Receives and dispatches, beats the modules and the world objects, sends. An exception ends this beat only.
    void HeartBeat();
    /// Without a connection the message is dropped.
    void SendPacket(PacketPtr pack);
    /// A setting of the scripts that is only kept: each beat dispatches all that has arrived.
    void SetPacketDealFps(int fps) { m_PacketMsgDealFps = fps; }
    int GetPacketDealFps() const { return m_PacketMsgDealFps; }

    void OnEnterScene(uint32_t scn_id, const SCENE_POS& pos, const SCENE_KEY& scn_key, int flag);
    void OnLeaveScene(int flag);

    ClientMainPlayer& GetMainPlayer() const { return *m_Player; }
    LogicObjBox& GetObjBox() const { return *m_ClientObjBox; }
    LogicBox& GetLogicBox() { return m_LogicBox; }
    const std::shared_ptr<LogicClientConfig>& GetClientConfig() const;
    GraphicInterface& GetGraphicInterface() const { return *m_GraphicInterface; }
    NetHandler& GetNetHandler() { return m_NetHandler; }

private:
    static LogicClient& MakeSingleton();
    LogicClient();

    int OnConnectSuccess(uint32_t event_id, const Packet* pack, Args* args);
    int OnConnectFail(uint32_t event_id, const Packet* pack, Args* args);
    int OnDisconnect(uint32_t event_id, const Packet* pack, Args* args);
    int OnRecvPacket(uint32_t event_id, const Packet* pack, Args* args);

    BaseLogic& GetBaseLogic() const;
    class Telling;
    void Connect(RELOGIN_MODE mode);
    void EndSession();

    static inline LogicClient* m_Instance = nullptr;

    NetHandler m_NetHandler;
    LogicBox m_LogicBox;
    std::shared_ptr<ClientMainPlayer> m_Player;
    std::unique_ptr<LogicObjBox> m_ClientObjBox;
    GraphicInterface* m_GraphicInterface;
    RELOGIN_MODE m_IsReconnect = RELOGIN_MODE_NONE;
    int m_PacketMsgDealFps = 200;

    /// A connect that was asked for while the end of the last one was being told. It is made with the next beat.
    std::optional<RELOGIN_MODE> m_NextConnect;
    bool m_IsTelling = false;
    bool m_IsInited = false;
};

/// A module of the client. NullReference where the slot holds another class.
template<class Module>
Module& LogicModule() {
    return base::Deref(LogicClient::GetSingleton().GetLogicBox().GetLogic<Module>(), "logic module");
}
/// The same, but null there, for whoever can do without.
template<class Module>
Module* FindLogicModule() {
    return LogicClient::GetSingleton().GetLogicBox().GetLogic<Module>();
}
inline ClientMainPlayer& LogicPlayer() { return LogicClient::GetSingleton().GetMainPlayer(); }
inline LogicObjBox& LogicObjects() { return LogicClient::GetSingleton().GetObjBox(); }

} // namespace ClientLogic
