/*
 * Takes the main player from scene to scene and keeps the object box in step with what appears and
 * disappears. An object that appears is loaded, registered in the box and then announced; one that
 * disappears is announced, unregistered and then deleted. For players, monsters and special
 * objects the base info is requested too, and its answer brings camp and effects. The tables of
 * names and robots are filled as players and monsters appear and are emptied by OnLeaveScene.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/records/items/HorseRecords.h"
#include "logic/session/GameplayModules.h"
#include "logic/session/LogicClient.h"

namespace ClientLogic {

void BaseLogic::OnEnterScene_OnResult(const PDEnterSceneNotify& input) {
    // Read before anything is left or entered. True means there is a scene to leave first, and the
    // flag is then 0; without one the leaving is skipped and the flag is 1.
    const bool isChange = GetMainPlayer().GetIsEnterScene();
    const int flag = isChange ? 0 : 1;
    ForgetOtherCharacter();
    if (isChange) {
        GetGraphicInterface().OnLeaveScene();
        GetLogicClient().OnLeaveScene(flag);
    }
    // The client enters before the graphic interface is told, so the notice reaches its receivers
    // when the scene's data is already set.
    GetLogicClient().OnEnterScene(input.SceneID, input.ScenePos, input.SceneKey, flag);
    GetGraphicInterface().OnEnterScene(input, isChange, flag);
}

void BaseLogic::EnterSceneConfirm_Request(uint32_t scn_id) {
    Request<PDEnterSceneConfirm> request;
    request->SceneID = scn_id;
    SendPacket(std::move(request));
}

void BaseLogic::OnEnterSceneComplete_OnResult() {
    GetMainPlayer().OnEnterSceneComplete();
    GetGraphicInterface().OnEnterSceneComplete();
}

// Asks for the settings and the other box. Their answers are applied in ClientSetting_OnResult and
// OnGetRankBox_OnResult, so what OnFirstEnterScene triggers should not count on them.
void BaseLogic::OnEnterSceneFirst() {
    ClientSetting_Request();
    OnGetRankBox_Request();
    GetGraphicInterface().OnFirstEnterScene();
}

void BaseLogic::OnLeaveScene(int /*flag*/) {
    m_CharNameToCharGUID.clear();
    m_CharGUIDToCharName.clear();
    // OnNewMonster adds to this map with try_emplace, which keeps an entry that exists. Without
    // the clearing, a robot index used again in the next scene would still give the old template.
    m_RobotIndexToTemplateID.clear();
    m_CharInfoReqList.clear();
    m_SceneLineNumList.CleanUp();
}

void BaseLogic::OnNewPlayer(const PDNewPlayer& input) {
    if (!input.BaseInfo.IsValid()) return;
    const uint32_t obj_id = input.BaseInfo.ObjID;
    LogicObjBox& box = GetObjBox();
    ClientMainPlayer& main = GetMainPlayer();
    // The main player is recognised by its GUID and not by its object ID, which can be another one
    // after a change of map.
    const bool isLoggedIn = input.CharGUID == m_LoginCharGUID;
    // Both this and isRegistered describe the state before the message, so they must be worked out
    // before LoadData and RegisterClientObj change it.
    const bool isFirst = isLoggedIn && !main.IsValid();
    const bool isRegistered = isLoggedIn && box.GetClientObj(obj_id);

    // The main player is one lasting object that is loaded again, not created anew. Another player
    // is reused if the box knows the ID, else it is created.
    const auto known = isLoggedIn ? base::Ref<ClientPlayer>(&main) : box.GetClientPlayer(obj_id);
    const auto player =
        std::static_pointer_cast<ClientPlayer>(known ? known->shared_from_this() : box.NewClientObj(OBJ_PLAYER));
    player->LoadData(input);
    const std::string name = input.CharName.GetString();
    player->SetName(GetClientConfig()->ReplaceName(name, std::nullopt));
    // The name as received is kept beside the replaced one. The name table below gets the result
    // of GetName, not this one.
    player->SetOrgName(name);
    player->OnMoveTo(input.BaseInfo.DestPos, input.Pos);
    OnNewCharNameGUID(input.CharGUID, player->GetName());
    // Registered ahead of the notices, so that receivers can find the player by its ID.
    box.RegisterClientObj(player);

    if (!isLoggedIn) { // who may have the id that the main player had before the change of map
        GetGraphicInterface().OnNewPlayerModel(*player);
    } else {
        if (isFirst) GetGraphicInterface().OnMainPlayerFirstEnterScene();
        const bool isOtherHorse = SetUseHorses(input.ModelInfo.HorseList);
        GetGraphicInterface().OnPlayerUpdateHorse(obj_id, isOtherHorse);
        // A main player that was already in the box gets its data refreshed but isn't announced as
        // new, and the Announced event isn't raised a second time.
        if (!isRegistered) {
            GetGraphicInterface().OnNewMainPlayerModel(*player);
            main.GetEventBox().DoEvent(MainPlayerEvent::Announced);
        }
    }
    ReqObjBaseInfo_Request(obj_id);
}

// Stores the horses in use and tells whether either slot changed. From 3 and 5 to 3 and 8, the
// first slot gives false, the second true, and the result is true.
bool BaseLogic::SetUseHorses(const ClientHorseInfoList& horses) {
    auto& inUse = GetLogic<IHorseLogic>().GetHorseBox().IntensifyList;
    bool isOther = false;
    for (int i = 0; i < 2; ++i) {
        const int32_t horse_id = horses.HorseList[i].HorseID;
        // The exchange runs for both slots even when the first differs; a short-circuiting test
        // would leave the second one unwritten.
        isOther |= std::exchange(inUse[i].UseHorseID, horse_id) != horse_id;
    }
    return isOther;
}

void BaseLogic::OnNewMonster(const PDNewMonster& input) {
    auto monster = std::static_pointer_cast<ClientMonster>(GetObjBox().NewClientObj(OBJ_MONSTER));
    monster->LoadData(input);
    // Not registered yet, so the monster goes straight back to the box, and nobody is told or
    // asked about it.
    if (!monster->IsValid()) return GetObjBox().DeleteClientObj(std::move(monster));
    monster->OnMoveTo(input.BaseInfo.DestPos, input.Pos);
    GetObjBox().RegisterClientObj(monster);
    ReqObjBaseInfo_Request(input.BaseInfo.ObjID);
    GetGraphicInterface().OnNewMonsterModel(*monster);
    monster->SetBaseInfoBak(input.BaseInfo);

    // A robot stands in for a player, and is known by its index as a player by the GUID.
    const int32_t template_id = input.BaseInfo.TemplateID;
    if (input.RobotIndex != INVALID_ID) {
        OnNewCharNameGUID(input.RobotIndex, input.Name.GetString());
        m_RobotIndexToTemplateID.try_emplace(input.RobotIndex, template_id);
    }
    if (input.MonsterType == MONSTER_NPC) {
        // The status is updated first, because the notice passes just the template ID and not the
        // status.
        GetLogic<INPCLogic>().UpdateNpcQuestStatus(template_id);
        GetGraphicInterface().OnUpdateNpcQuestStatus(template_id);
    }
}

int32_t BaseLogic::GetRobotTemplateID(uint16_t robot_index) const {
    const auto robot = m_RobotIndexToTemplateID.find(robot_index);
    // An index that isn't in the table gives -1.
    return robot == m_RobotIndexToTemplateID.end() ? -1 : robot->second;
}

void BaseLogic::OnNewSpecialObj(const PDNewSpecialObj& input) {
    auto obj = std::static_pointer_cast<ClientSpecialObj>(GetObjBox().NewClientObj(OBJ_SPECIAL_OBJ));
    obj->LoadData(input);
    if (!obj->IsValid()) return GetObjBox().DeleteClientObj(std::move(obj));
    obj->OnMoveTo(input.DestPos, input.Pos);
    GetObjBox().RegisterClientObj(obj);
    ReqObjBaseInfo_Request(input.ObjID);
    switch (obj->GetType()) {
    case ClientSpecialObj::Facility:
        return GetGraphicInterface().OnNewFacilityModel(*obj);
    case ClientSpecialObj::ForceField:
        return GetGraphicInterface().OnNewForceField(*obj);
    default:
        return GetGraphicInterface().OnNewSpecialObjModel(*obj);
    }
}

// Unlike the handlers for players, monsters and special objects, this one doesn't move the object
// to a position and asks for no base info.
void BaseLogic::OnNewDisplayBox(const PDNewDisplayBox& input) {
    auto obj = std::static_pointer_cast<ClientDisplayBox>(GetObjBox().NewClientObj(OBJ_DISPLAY_BOX));
    obj->LoadData(input);
    if (!obj->IsValid()) return GetObjBox().DeleteClientObj(std::move(obj));
    GetObjBox().RegisterClientObj(obj);
    GetGraphicInterface().OnNewDisplayBoxModel(*obj);
}

void BaseLogic::OnDeleteObj(const PDDeleteObj& input) {
    const auto found = GetObjBox().GetClientObj(input.ObjID);
    if (!found) return;
    // Holds a share of the object, so that it outlives its removal from the box and can be handed
    // to DeleteClientObj.
    auto obj = found->shared_from_this();
    // The target is cleared here at once, and the request tells the other side to release the
    // lock.
    if (GetMainPlayer().GetMainTargetID() == input.ObjID) {
        GetMainPlayer().SetMainTargetID(INVALID_ID);
        LockObj_Request(INVALID_ID);
    }
    if (GetMainPlayer().GetControlObjID() == input.ObjID) GetMainPlayer().SetControlObjID(INVALID_ID);
    // The main player's object stays for OnNewPlayer to load again. The test comes after the
    // target and control IDs are cleared, so those are dropped for it too.
    if (obj->IsMainPlayer()) return;
    // Told before the object is unregistered, while a receiver can still look it up.
    GetGraphicInterface().OnDeleteObj(*obj);
    GetObjBox().UnRegisterClientObj(*obj);
    GetObjBox().DeleteClientObj(std::move(obj));
}

void BaseLogic::ReqObjBaseInfo_Request(uint32_t obj_id) {
    if (obj_id == INVALID_ID) return;
    Request<PDReqObjBaseInfo> request;
    request->ObjID = obj_id;
    SendPacket(std::move(request));
}

void BaseLogic::ReqObjBaseInfo_OnResult(const PDReqObjBaseInfoResult& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    obj->SetCampRelation(input.CampRelation);
    obj->SetCampID(input.CampID);
    // An empty list leaves the stored effects as they are and sends no effect notice; the camp is
    // updated and announced either way.
    if (input.EffectIDList.GetSize() > 0) {
        old_effect_list.CopyFrom(obj->GetEffectIDList());
        obj->GetEffectIDList().CopyFrom(input.EffectIDList);
        GetGraphicInterface().OnEffectListUpdate(input.ObjID, old_effect_list, input.EffectIDList, true);
    }
    GetGraphicInterface().OnCampUpdate(input.ObjID);
}

void BaseLogic::OnLineNumList(const PDSceneLineNumList& input) {
    m_SceneLineNumList.CopyFrom(input);
    GetGraphicInterface().OnSceneLineNumList();
}

// The command says how the ID is read: as a path with AlongPath, as a line with ToLine. The two
// wrappers below set it.
void BaseLogic::Transmission_Request(int32_t transmission_id, uint8_t cmd_id) {
    Request<PDTransmission> request;
    request->CmdID = cmd_id;
    request->TransmisionID = transmission_id;
    SendPacket(std::move(request));
}
void BaseLogic::PathTransmission_Request(int32_t path_id) { Transmission_Request(path_id, PDTransmission::AlongPath); }
void BaseLogic::LineTransmission_Request(int32_t line_id) { Transmission_Request(line_id, PDTransmission::ToLine); }

} // namespace ClientLogic
