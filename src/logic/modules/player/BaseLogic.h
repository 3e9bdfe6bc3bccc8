#pragma once

#include "base/Log.h"
#include "logic/protocol/player/LoginMessages.h"
#include "logic/protocol/player/ObjectMessages.h"
#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/records/player/PlayerOtherBox.h"
#include "logic/session/ClientLogicBase.h"

#include <deque>
#include <functional>
#include <string>
#include <unordered_map>

namespace ClientLogic {

class ClientSpecialObj;

using ReqCharNameCallBack = std::function<void(uint64_t char_guid, const std::string& char_name)>;
using PlayerBaseInfoCallBack = std::function<void(const PDWorldClientToClientSC& input)>;

/// The conversation with the game server, from the login to the scene: the account's characters, what comes into view
/// there, and the notices about the main player.
class BaseLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 0; }
    void RegisterPacketEventList() override;
    bool Init() override;
    void HeartBeat(uint32_t tick) override;
    void OnLeaveScene(int flag) override;

    // Login. What Start prepares serves every login until the next Start.
    /// ArgumentError, and nothing changes, for an empty password.
    void Start(const std::string& user, const std::string& pwd, uint16_t platfromid, uint16_t device_type,
               int32_t server_id);
    // Both stay for the whole run.
    void SetDeviceUniqueID(const std::string& dev_str) { m_TempAccountLogin.DeviceUniqueID.SetString(dev_str); }
    void SetClientVersion(const std::string& client_version) {
        m_TempAccountLogin.ClientVersion.SetString(client_version);
    }
    /// Begins the conversation, or drops the prepared login unless the mode still needs it.
    void OnConnect(bool isSuccess, RELOGIN_MODE is_re_login);
    void OnDisconnect();
    void CleanUpTempAccountLogin();
    void RegisterToSrever_Request();
    void AccountLogin_Request(const PDAccountLogin& login);
    void AccountReLogin_Request();

    // The account's characters.
    void GetCharList_Request();
    void CreateChar_Request(uint8_t role_type, const std::string& name, uint8_t sex, uint8_t branch_type);
    void CharDelete_Request(uint64_t guid);
    void CharLogin_Request(uint64_t guid);
    void CharLogout_Request();
    /// The character that plays, also while its first map loads and the server has yet to announce it.
    uint64_t GetPlayingCharGUID() const;
    void ReCharName_Request(const std::string& new_char_name, bool consume_item);

    // Names of characters that are known by their GUID only, kept for one stay in a scene.
    void OnNewCharNameGUID(uint64_t char_guid, const std::string& char_name);
    void RemoveCharNameToCharGUID(uint64_t char_guid, const std::string& char_name);
    void RemoveCharNameByCharGUID(uint64_t char_guid);
    /// "" for an unknown one.
    std::string GetCharNameByGUID(uint64_t char_guid) const;
    /// The character that had the name first; the invalid id for an unknown name.
    uint64_t GetCharGUIDByName(const std::string& char_name) const;
    /// Calls back at once, or when the server has answered. All who ask meanwhile hear of the one answer.
    void RequestCharName(uint64_t char_guid, ReqCharNameCallBack callback_func);
    void GetCharInfo_Request(uint64_t char_guid);

    // Scenes.
    void EnterSceneConfirm_Request(uint32_t scn_id);
    void Transmission_Request(int32_t transmission_id, uint8_t cmd_id = 0);
    void PathTransmission_Request(int32_t path_id);
    void LineTransmission_Request(int32_t line_id);
    void QueryLineInfo_Request();
    const PDSceneLineNumList& GetSceneLineList() const { return m_SceneLineNumList; }

    // Objects.
    /// The template with which a robot was first shown in this scene; -1 for an unknown one.
    int32_t GetRobotTemplateID(uint16_t robot_index) const;
    void ReqObjBaseInfo_Request(uint32_t obj_id);
    /// The invalid id releases the target.
    void LockObj_Request(uint32_t obj_id);
    void TouchObj_Request(uint32_t obj_id);
    void TouchSpecialObj_Request(uint32_t obj_id, uint32_t special_obj_id);
    void OnLockObj(uint32_t target_id);
    /// Whether a facility is of interest to the player now: always shown, or wanted by a quest in progress.
    bool IsActiveSpecialObj(const ClientSpecialObj* special_obj) const;
    /// Tells of every facility again, after the quests have changed.
    void OnUpdateAllSpecialObj();

    // Commands to the server, for the world and for the player alone. What goes out is a copy of the record, and
    // nothing of the command before it.
    void ClientToWorld_OnRequest(const PDClientToWorldClientCS& input);
    void ClientToPlayer_Request(const PDClientToPlayerCS& input);
    // These hold nothing but their arguments.
    void SendWorldCommand(uint8_t cmd, std::initializer_list<int64_t> args);
    void SendPlayerCommand(uint8_t cmd_id, std::initializer_list<int64_t> args);
    void ClientScript_Request(int32_t event_id, int32_t arg0, int32_t arg1, int32_t arg2, int32_t arg3);
    /// Each answer goes to the callback that has waited longest for it. Callbacks that came while another one waited
    /// share theirs with the presentation.
    void FindTargetBaseInfo_Request(uint64_t char_guid, PlayerBaseInfoCallBack call_back, int64_t param1);
    void WizardData_Request(int32_t data_id, int32_t arg1, int32_t arg2);
    void BindPhone_Request(int64_t phone);
    void GetRankReward_Request(uint8_t rank_type);
    void DieGuildHelp_Request(uint64_t attacker, uint8_t role_type, uint8_t param);

    // Settings, camp, branch and death.
    void ClientSetting_Request();
    void OnGetRankBox_Request();
    void ClientDataFlag_Request(uint16_t flag_idx, bool flag);
    void ClientDataUserGuide_Request(int32_t key, int32_t val, bool is_compare_data);
    void SetStarLevel(uint16_t map_id, uint8_t star_level);
    void OnSelectCamp_Request(uint8_t select_camp_type);
    void ChangeBranch_OnRequest();
    void Relive_Request(uint8_t type);

    /// The last measured round trip, in milliseconds.
    uint32_t GetLastPingResult() const { return m_LastPingResult; }
    uint32_t GetLoginTime() const { return m_LoginTime; }
    uint32_t GetCreateTime() const { return m_CreateTime; }
    DPlayerOtherBox& GetOtherBox() { return m_OtherBox; }
    const CustomBitArray<>& GetDailyFightRewardList() const { return m_OtherBox.DailyFightRewarded; }

private:
    void RegisterToServer_OnResult(const PDClientRegisterResult& input);
    void OnAccountLogin_OnResult(const PDAccountLoginResult& input);
    void OnLoginLineNo(const PDLoginLineNo& input);

    void OnGetCharList_OnResult(const PDGetCharListResult& input);
    void OnCreateChar_OnResult(const PDCreateCharResult& input);
    void OnDeleteChar_OnResult(const PDDeleteCharResult& input);
    void OnLoginChar_OnResult(const PDCharLoginResult& input);
    void CharLogout_OnResult();
    /// What is kept from one stay in the world to the next goes when another character plays.
    void ForgetOtherCharacter();
    /// The character plays no longer: all that is known of it goes.
    void LeaveWorld();
    void OnGetCharInfo_Result(const PDGetCharInfoResult& input);

    void OnEnterScene_OnResult(const PDEnterSceneNotify& input);
    void OnEnterSceneComplete_OnResult();
    void OnEnterSceneFirst();
    void OnNewPlayer(const PDNewPlayer& input);
    void OnNewMonster(const PDNewMonster& input);
    void OnNewSpecialObj(const PDNewSpecialObj& input);
    void OnNewDisplayBox(const PDNewDisplayBox& input);
    void OnDeleteObj(const PDDeleteObj& input);
    void ReqObjBaseInfo_OnResult(const PDReqObjBaseInfoResult& input);
    void OnLineNumList(const PDSceneLineNumList& input);
    /// Takes over the horses in use of an announcement. Whether they were others before.
    bool SetUseHorses(const ClientHorseInfoList& horses);

    // in the order in which a notice's number is looked for
    void OnPropertyUpdate(const PDPlayerToClientSC& input);
    void OnModuleNotice(const PDPlayerToClientSC& input);
    void OnOtherBoxNotice(const PDPlayerToClientSC& input);
    bool IsMainPlayer(uint32_t obj_id) const;
    void PlayerShortDetail_OnResult(const PDPlayerShortDetail& input);
    void PlayerDetail_OnResult(const PDPlayerDetail& input);
    void OnAddExp_OnResult(const PDAddExp& input);

    void Ping_OnRequest();
    void OnPing_OnResult();
    void OnUpdateServerTime(const PDServerTime& input);
    void OnResetDaily();
    void OnResetWeek();
    void OnResetMonth();
    void OnServerError(const PDError& input);
    void OnBoard(const PDBoard& input);
    void OperateNotice_OnResult(const PDOperateNotice& input);

    void PlayerBaseInfo_OnResult(const PDWorldClientToClientSC& input);
    void WorldClientToClient_OnResult(const PDWorldClientToClientSC& input);
    void OnMainPlayerName(const PDWorldClientToClientSC& input);
    void OnCommonServerToClient(PDCommonServerToClientSC& input);
    void OnCommonWorldToClient(PDCommonWorldToClientSC& input);

    void ClientSetting_OnResult(const PDClientSettingResult& input);
    void ClientDataFlag_OnResult(const PDClientDataFlagResult& input);
    void ClientDataUserGuide_OnResult(const PDClientDataUserGuideResult& input);
    void OnMapStarLevel_OnResult(const PDMapStarLevelResult& input);
    void OnStarReward_OnResult(const PDStarRewardResult& input);
    void OnGetRankBox_OnResult(const PDGetOtherBoxResult& input);
    void SelectCamp_OnResult(const PDSelectCampResult& input);
    void OnCampSettlement(const PDCampSettlement& input);
    void ChangeBranch_OnResult(const PDChangeBranchResult& input);
    void OnPlayerDie(const PDPlayerDie& input);
    void PlayerDie_OnResult();

    void OnLogicObjBaseInfo(const PDLogicObjBaseInfo& input);
    void OnPlayerModelInfo(const PDPlayerModelInfo& input);
    void OnMonsterModelInfo(const PDMonsterModelInfo& input);
    void OnSpecialObjBaseInfo(const PDSpecialObjBaseInfo& input);
    void OnObjLevelUp(const PDObjLevelUp& input);
    void LockObj_OnResult(const PDLockObjResult& input);
    void TouchObj_OnResult(const PDTouchObjResult& input);

    /// Calls back who has asked about a character. False when nobody has.
    template<class Pending, class... A>
    static bool Answer(Pending& pending, uint64_t char_guid, const A&... answer);

    PDAccountLogin m_TempAccountLogin;
    // of the last successful login, to resume it
    CustomArrayByte<61> m_Account;
    CustomArrayByte<16> m_EncToken;
    RELOGIN_MODE m_IsReloginMode = RELOGIN_MODE_NONE;
    uint64_t m_LoginCharGUID = INVALID_ID; // the character that was chosen last
    bool m_IsComingBack = false;           // it was not the player who has just logged it in
    uint64_t m_LastCharGUID = INVALID_ID;  // the character that has played last

    std::unordered_map<std::string, uint64_t> m_CharNameToCharGUID;
    std::unordered_map<uint64_t, std::string> m_CharGUIDToCharName;
    std::unordered_map<uint16_t, int32_t> m_RobotIndexToTemplateID;
    std::unordered_map<uint64_t, std::vector<ReqCharNameCallBack>> m_CharInfoReqList;
    struct PlayerBaseInfoQuery {
        PlayerBaseInfoCallBack callback;
        bool isFirst;
    };
    std::unordered_map<uint64_t, std::deque<PlayerBaseInfoQuery>> m_PlayerBaseInfoList;
    PDSceneLineNumList m_SceneLineNumList;
    PacketStream CommonMsgStream;

    uint32_t m_LastPingResult = 50;
    uint32_t m_SendPingTick = 0;
    bool m_IsSendPing = false;
    TickTimer m_SendPingTimer;

    uint32_t m_LoginTime = 0;
    uint32_t m_CreateTime = 0;
    DPlayerOtherBox m_OtherBox;

    // what a notification shows as the state before
    PDPlayerDetail m_OldDetail;
    PDLogicObjBaseInfo m_OldBaseInfo;
    PDPlayerModelInfo m_OldPlayerModel;
    PDMonsterModelInfo m_OldMonsterModel;
    EFFECT_ID_LIST old_effect_list;
};

template<class Pending, class... A>
bool BaseLogic::Answer(Pending& pending, uint64_t char_guid, const A&... answer) {
    const auto found = pending.find(char_guid);
    if (found == pending.end()) return false;
    // The callbacks may ask again, or leave the scene and so drop all queries. This one counts as pending until they
    // have returned: else an answer without content would be asked for without end.
    const auto callbacks = found->second;
    for (const auto& callback : callbacks)
        if (callback && pending.contains(char_guid))
            base::Guard("answer about a character", [&] { callback(answer...); });
    pending.erase(char_guid);
    return true;
}

} // namespace ClientLogic
