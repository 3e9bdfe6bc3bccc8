#pragma once

#include "base/Variant.h"
#include "logic/notices/GraphicInterface.h"
#include "script/host/UI_EVENT_TYPE.h"

namespace Client {

/// Hears from the logic client what the player should see of the server's messages: changes the stage, keeps the
/// characters in step and tells the scripts. Their handlers run before a notice returns.
class LogicGraphicInterface final : public ClientLogic::GraphicInterface {
public:
    // The connection and what the server says of itself.
    void OnConnect(int err) override;
    void OnDisconnect(int err) override;
    void OnAccountLogin(int err) override;
    void OnServerError(const ClientLogic::PDError& input) override;
    void OnServerError(int err, const std::string& notify) override;
    void OnServerError(int err, std::uint64_t arg1, std::uint64_t arg2) override;
    void OperateNotice(int type, int result) override;
    void OnResetDaily() override;
    void OnResetWeek() override;
    void OnResetMonth() override;
    void OnCommonServerToClient(int pack_id, ClientLogic::PacketStream& input) override;

    // The account's characters.
    void OnCharGetList() override;
    void OnLoginLineNo(const ClientLogic::PDLoginLineNo& input) override;
    void OnCharCreate(const ClientLogic::PDCreateCharResult& input) override;
    void OnCharLogin(const ClientLogic::PDCharLoginResult& input) override;
    void OnCharDelete(const ClientLogic::PDDeleteCharResult& input) override;
    void OnCharLogout() override;

    // The way into a scene.
    void OnLeaveScene() override;
    void OnEnterScene(const ClientLogic::PDEnterSceneNotify& input, bool is_change_scene, int flag) override;
    void OnEnterSceneComplete() override;
    void OnMainPlayerFirstEnterScene() override;
    void OnFirstEnterScene() override;
    void EnterSceneNotifyPos(const ClientLogic::PDWorldClientToClientSC& input) override;
    void OnNpcGossipShow() override;
    void OnSceneLineNumList() override;
    void OnHangUpEnterSceneTime() override;
    void OnHangUpResetSceneTime() override;

    // What happens there.
    void OnUpdateObstacle(int door_id, bool is_obstacle) override;
    void OnTouchObjResult(const ClientLogic::PDTouchObjResult& input) override;
    void OnClientScriptEvent(const ClientLogic::PDClientScriptEvent& input) override;
    void OnClientScriptEventEx(const ClientLogic::PDClientScriptEventEx& input) override;
    void OnWorldLevelUpdate(std::uint8_t new_level_id, std::uint8_t old_level_id,
                            const std::string& char_name) override;
    void OnRecvChatMessage(const ClientLogic::PDChat& input) override;
    void OnChatNofity(const ClientLogic::PDChatNotify& input) override;
    void OnRecruitReqTeleport(const ClientLogic::PDWorldClientToClientSC& input) override;

    // Objects that come, and go.
    void OnNewMainPlayerModel(const ClientLogic::ClientPlayer& player) override;
    void OnNewPlayerModel(const ClientLogic::ClientPlayer& player) override;
    void OnDeleteObj(const ClientLogic::ClientObj& obj) override;

    /// Tells the scripts who is in the team of a match.
    static void UpdateTeamInfo();
    void DoLuaEventEx(Com::Define::UI_EVENT_TYPE event_type, const base::VariantList& args);
};

} // namespace Client
