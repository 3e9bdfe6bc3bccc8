/*
 * Loads player characters from server records and carries the player's own one through scenes,
 * disconnection and reset. For a scene change OnEnterScene stores the place, and
 * OnEnterSceneComplete later raises the events; OnLeaveScene acts only while the entered flag is
 * set. The property box is filled from the detail record before the inherited percentage rules are
 * added. OnDisconnect and CleanUp clear different parts: the first drops the login state and the
 * character list, the second the settings and the inherited state.
 */
#include "logic/objects/ClientPlayer.h"

#include "logic/config/LogicClientConfig.h"

namespace ClientLogic {

void ClientPlayer::LoadData(const PDNewPlayer& data) {
    SetCharGUID(data.CharGUID);
    SetName(data.CharName.GetString());
    SetOrgName(GetName());
    SetPos(data.Pos, true);
    SetModelInfo(data.ModelInfo);
    LoadBaseInfo(data.BaseInfo);
    SetVehicleObjID(data.VehicleObjID);
    m_WorldID = data.WorldID;
    m_LocalWorldID = data.LocalWorldID;
}

bool ClientPlayer::IsCrossServer() const {
    // Both ids must be set and differ: 12 and 15 make a guest, 12 and 12 do not.
    return m_WorldID != INVALID_ID && m_LocalWorldID != INVALID_ID && m_WorldID != m_LocalWorldID;
}

EquipModel ClientPlayer::GetEquipModel(const EquipModelList& model_list, int32_t equip_slot) {
    // The check comes before the array access; a slot of -1 yields an empty model, which
    // GetVisualItemModel then looks up like any other.
    return equip_slot >= 0 && equip_slot < PLAYER_ALL_EQUIP_SLOT_NUM ? model_list.Model[equip_slot] : EquipModel();
}

int32_t ClientPlayer::GetVisualItemModel(const EquipModelList& model_list, int32_t equip_slot, int32_t arm_point) {
    return Config().GetVisualItemModel(GetEquipModel(model_list, equip_slot).GetItemID(), arm_point);
}

int32_t ClientPlayer::GetInitModelID() const {
    const RowPtr row = Config().GetClientRoleTemplateConf(GetRole(), GetSex());
    return row ? row->GetInt("ModelID", -1) : -1;
}

void ClientPlayer::CleanUp() {
    ClientLogicObj::CleanUp();
    m_ModelInfo.CleanUp();
    m_WorldID = m_LocalWorldID = INVALID_ID;
}

std::string ClientPlayer::ToString() const {
    return ClientLogicObj::ToString() + "\r\nworldid:" + std::to_string(m_WorldID) +
           "\r\nlocalworldid:" + std::to_string(m_LocalWorldID) + "\r\n";
}

CharModel* ClientMainPlayer::GetCharModel(uint64_t gd) {
    for (CharModel& model : m_CharList.Used())
        if (model.IsValid() && model.CharGUID == gd) return &model;
    return nullptr;
}

void ClientMainPlayer::UpdateLevel(uint16_t level) {
    if (CharModel* model = GetCharModel(GetCharGUID())) model->Level = level;
}

void ClientMainPlayer::InitPropertyBox() {
    // The box has to exist first, since the next call dereferences it.
    NewPropertyBox();
    InitPropertyUpdateBox();
}

void ClientMainPlayer::InitPropertyUpdateBox() {
    auto& [data, updaters] = base::Deref(m_PropertyBox, "property box");
    data.CopyFrom(m_Detail.Detail.BaseProp);
    // Hit points start full, and this must precede the loop below, which hands the values to the
    // updaters.
    data.SetPropValue(PropertyType::HP, data.GetPropValue(PropertyType::MAX_HP));
    updaters.Create(data);
    for (int32_t pid = 0; pid < PropertyType::BASE_PROP_END; ++pid)
        updaters.UpdateInitProperty(pid, data.GetPropValue(pid));
    // The percentage rules go last, onto updaters already created from the data.
    ClientPlayer::InitPropertyUpdateBox();
}

void ClientMainPlayer::OnEnterScene(uint32_t scn_id, const SCENE_POS& pos, const SCENE_KEY& scn_key) {
    // Has to be read before SetSceneID overwrites it.
    m_LastSceneID = GetSceneID();
    SetSceneID(scn_id);
    SetScenePos(pos);
    SetSceneKey(scn_key);
    // There the ids may be others'.
    SetMainTargetID(INVALID_ID);
    SetControlObjID(INVALID_ID);
    m_IsEnterScene = true;
}

void ClientMainPlayer::OnEnterSceneComplete() {
    m_IsEnterSceneComplete = true;
    // The player may have been sent on while the first scene was loading. Then this is the first one that he enters.
    const bool isNew = !std::exchange(hasArrived_, true);
    // The first arrival raises EnterSceneFirst and then EnterScene; later ones raise EnterScene
    // alone, as long as a previous scene is known.
    if (isNew || m_LastSceneID == INVALID_ID) m_EventBox.DoEvent(MainPlayerEvent::EnterSceneFirst);
    m_EventBox.DoEvent(MainPlayerEvent::EnterScene);
}

void ClientMainPlayer::OnLeaveScene() {
    // A second call without a new entry does nothing, so LeaveScene is not raised twice.
    if (!m_IsEnterScene) return;
    SCENE_KEY noScene;
    noScene.CleanUp();
    SetSceneKey(noScene);
    SetScenePos({});
    SetAlterCampID(-1);
    m_EventBox.DoEvent(MainPlayerEvent::LeaveScene);
    // Cleared after the event, so handlers still find the flag set, though the key and position
    // are already gone. The scene id stays, for OnEnterScene to note as the last one.
    m_IsEnterScene = false;
}

void ClientMainPlayer::OnDisconnect() {
    m_LastSceneID = INVALID_ID;
    SetSceneID(INVALID_ID);
    SetObjID(INVALID_ID);
    // Resetting hasArrived_ makes the next completed entry count as a first one again.
    m_IsConnected = m_AccountIsLogin = m_IsEnterSceneComplete = hasArrived_ = false;
    m_Detail.CleanUp();
    m_CharList.CleanUp();
}

void ClientMainPlayer::CleanUp() {
    // The inherited cleanup also makes the scene id invalid, so the next OnEnterScene notes no
    // previous scene.
    ClientPlayer::CleanUp();
    m_LastSceneID = INVALID_ID;
    m_IsEnterScene = m_IsEnterSceneComplete = hasArrived_ = false;
    m_Detail.CleanUp();
    m_Setting.CleanUp();
}

} // namespace ClientLogic
