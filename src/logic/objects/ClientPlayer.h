#pragma once

#include "logic/objects/ClientObj.h"
#include "logic/records/player/CharModel.h"
#include "logic/records/player/PlayerSetting.h"
#include "logic/support/EventBox.h"

namespace ClientLogic {

/// A player character, with its looks.
class ClientPlayer : public ClientLogicObj {
public:
    OBJ_TYPE GetObjType() const override { return OBJ_PLAYER; }
    float GetShape() const override { return 1; }

    void LoadData(const PDNewPlayer& data);
    const PDPlayerModelInfo& GetModelInfo() const { return m_ModelInfo; }
    void SetModelInfo(const PDPlayerModelInfo& src) { m_ModelInfo.CopyFrom(src); }
    void UpdateModelInfo(const PDPlayerModelInfo& update) { m_ModelInfo.CopyChanged(update); }
    uint8_t GetAccountAuth() const { return m_ModelInfo.AccountAuth; }
    uint8_t GetRole() const { return m_ModelInfo.Role; }
    uint8_t GetSex() const { return m_ModelInfo.Sex; }

    uint16_t GetWorldID() const override { return m_WorldID; }
    void SetWorldID(uint16_t world_id) { m_WorldID = world_id; }
    uint16_t GetLocalWorldID() const { return m_LocalWorldID; }
    void SetLocalWorldID(uint16_t local_world_id) { m_LocalWorldID = local_world_id; }
    /// A guest from another server.
    bool IsCrossServer() const;

    /// The equipment shown in a slot; an empty one outside 0 to 54.
    EquipModel GetEquipModel(int32_t equip_slot) const { return GetEquipModel(m_ModelInfo.ModelList, equip_slot); }
    static EquipModel GetEquipModel(const EquipModelList& model_list, int32_t equip_slot);
    int32_t GetVisualItemModel(int32_t equip_slot, int32_t arm_point) const {
        return GetVisualItemModel(m_ModelInfo.ModelList, equip_slot, arm_point);
    }
    static int32_t GetVisualItemModel(const EquipModelList& model_list, int32_t equip_slot, int32_t arm_point);
    /// The model of the player's role and sex; -1 when there is none.
    int32_t GetInitModelID() const;

    void CleanUp() override;
    std::string ToString() const override;

private:
    PDPlayerModelInfo m_ModelInfo;
    uint16_t m_WorldID = INVALID_ID;
    uint16_t m_LocalWorldID = INVALID_ID;
};

/// The player's own character, and what the session keeps for the account. There is one for the whole run.
class ClientMainPlayer : public ClientPlayer {
public:
    bool IsMainPlayer() const override { return true; }

    bool GetIsConnected() const { return m_IsConnected; }
    void SetIsConnected(bool is_connect) { m_IsConnected = is_connect; }
    bool GetAccountIsLogin() const { return m_AccountIsLogin; }
    void SetAccountIsLogin(bool acc_is_login) { m_AccountIsLogin = acc_is_login; }
    bool GetIsEnterScene() const { return m_IsEnterScene; }
    void SetIsEnterScene(bool is_enter_scn) { m_IsEnterScene = is_enter_scn; }
    bool GetIsEnterSceneComplete() const { return m_IsEnterSceneComplete; }
    void SetIsEnterSceneComplete(bool is_complete) { m_IsEnterSceneComplete = is_complete; }
    uint32_t GetLastSceneID() const { return m_LastSceneID; }
    uint16_t GetMapID() const { return GetSceneKey().MapID; }

    CharModelList& GetCharList() { return m_CharList; }
    void SetCharList(const CharModelList& src) { m_CharList.CopyFrom(src); }
    /// A character of the account, or null.
    CharModel* GetCharModel(uint64_t gd);
    /// Notes the level of the chosen character in the list.
    void UpdateLevel(uint16_t level);

    PDPlayerDetail& GetPlayerDetail() { return m_Detail; }
    DPlayerSetting& GetSetting() { return m_Setting; }
    /// The events of MainPlayerEvent.
    EventBox& GetEventBox() { return m_EventBox; }

    /// Makes the table of computed properties from the detail record.
    void InitPropertyBox();
    void InitPropertyUpdateBox() override;

    void OnEnterScene(uint32_t scn_id, const SCENE_POS& pos, const SCENE_KEY& scn_key);
    void OnEnterSceneComplete();
    void OnLeaveScene();
    void OnDisconnect();
    /// Keeps the connection, the account's characters and the handlers of the events.
    void CleanUp() override;

private:
    uint32_t m_LastSceneID = INVALID_ID; // invalid until a second scene was entered since the login
    bool m_IsEnterScene = false;
    bool m_IsConnected = false;
    bool m_AccountIsLogin = false;
    bool m_IsEnterSceneComplete = false;
    bool hasArrived_ = false; // in any scene since the login
    CharModelList m_CharList;
    PDPlayerDetail m_Detail;
    DPlayerSetting m_Setting;
    EventBox m_EventBox{MainPlayerEvent::Count};
};

} // namespace ClientLogic
