/*
 * Reports the stages of a session to the presentation: connection and login, the account's
 * characters, then entering and leaving a scene. The methods return void, so a listener cannot
 * refuse a step by its answer. Results come in as an err code or a message, and an override has to
 * look at them before it moves on to the next screen.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

class PacketStream;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: the connection, the account's characters, the way into a scene.
class SessionNotices {
public:
    // Connection, errors and server notices
    virtual void OnConnect(int err) {}
    virtual void OnDisconnect(int err) {}
    virtual void OnAccountLogin(int err) {}
    // Three overloads share this name, and a class that overrides one hides the other two in its
    // own scope. Adding using SessionNotices::OnServerError there keeps them all callable through
    // that class.
    virtual void OnServerError(const PDError& input) {}
    virtual void OnServerError(int err, const std::string& err_str) {}
    virtual void OnServerError(int err, uint64_t arg1, uint64_t arg2) {}
    virtual void OnLogicClientInfo(int err, const std::string& err_str) {}
    virtual void PacketInfo(const std::string& err_str) {}
    virtual void OperateNotice(int type, int result) {}
    virtual void OnUpdateObstacle(int door_id, bool is_obstacle) {}
    virtual void OnResetDaily() {}
    virtual void OnResetWeek() {}
    virtual void OnResetMonth() {}
    // The stream is not const, so what an override does to it stays visible to the caller after
    // the return.
    virtual void OnCommonServerToClient(int pack_id, PacketStream& input) {}

    // Characters, login line and scene entry
    virtual void OnCharGetList() {}
    virtual void OnLoginLineNo(const PDLoginLineNo& input) {}
    virtual void OnCharCreate(const PDCreateCharResult& input) {}
    virtual void OnCharLogin(const PDCharLoginResult& input) {}
    virtual void OnCharDelete(const PDDeleteCharResult& input) {}
    virtual void OnLeaveScene() {}
    virtual void OnEnterScene(const PDEnterSceneNotify& input, bool is_change_scene, int flag) {}
    virtual void OnEnterSceneComplete() {}
    virtual void OnCharLogout() {}

protected:
    ~SessionNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
