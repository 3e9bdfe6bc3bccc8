/*
 * Tells the presentation when scene objects appear, change, move or go. New and changed models
 * come as const references, so an override can read the object but not alter it by this path;
 * other calls give just an id. Updates of players, monsters and base info add the old info, so a
 * listener can redo only what differs. OnDeleteObj is where a listener lets go of what it keeps
 * for an object.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

class ClientDisplayBox;
class ClientLogicObj;
class ClientMonster;
class ClientObj;
class ClientPlayer;
class ClientSpecialObj;
class POS;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: the objects of the scene and how they move.
class ObjectNotices {
public:
    // World objects, players and NPCs
    virtual void OnNewMainPlayerModel(const ClientPlayer& player) {}
    // Takes the same type as OnNewMainPlayerModel, but that method does not call this one: a
    // listener that builds a model for the main player and for others overrides both.
    virtual void OnNewPlayerModel(const ClientPlayer& player) {}
    virtual void OnUpdatePlayerModel(const ClientPlayer& player, const PDPlayerModelInfo& old_info) {}
    virtual void OnMainPlayerFirstEnterScene() {}
    virtual void OnFirstEnterScene() {}
    // Takes a ClientObj, which ClientDisplayBox derives from, so a listener that sorts its models
    // by kind has to find out the kind first.
    virtual void OnDeleteObj(const ClientObj& obj) {}
    virtual void OnUpdateObjBaseInfo(const ClientLogicObj& logic_obj, const PDLogicObjBaseInfo& old_info) {}
    // Both details have one type, so only their order, new and then old, tells them apart.
    virtual void OnUpdatePlayerDetail(const PDPlayerDetail& new_detail, const PDPlayerDetail& old_detail,
                                      bool is_ushort_msg) {}
    virtual void OnUpdatePropertyNotice(uint8_t type, uint16_t pid, int value, int value2) {}
    virtual void OnExpUp(bool is_add, int add_exp, int world_add, int prop_add) {}
    virtual void OnLockObj(uint32_t obj_id) {}
    virtual void OnMainPlayerDataChanged() {}
    virtual void OnUpdateMainPlayerCharName() {}
    virtual void OnShowMainPlayerCharName() {}
    virtual void OnUpdatePlayerCharName(uint64_t char_guid) {}
    virtual void EnterSceneNotifyPos(const PDWorldClientToClientSC& input) {}
    virtual void OnPlayerDie(const PDPlayerDie& input) {}
    virtual void OnPlayerDieResult() {}
    virtual void OnPlayerKill(uint32_t obj_id) {}
    virtual void OnNewMonsterModel(const ClientMonster& mon) {}
    virtual void OnUpdateMonsterModel(const ClientMonster& mon, const PDMonsterModelInfo& old_info) {}
    virtual void OnUpdateFacilityModel(const ClientSpecialObj& spec_obj) {}
    virtual void OnNewFacilityModel(const ClientSpecialObj& obj) {}
    virtual void OnUpdateForceField(const ClientSpecialObj& spec_obj) {}
    virtual void OnNewForceField(const ClientSpecialObj& obj) {}
    virtual void OnNewSpecialObjModel(const ClientSpecialObj& obj) {}
    virtual void OnNewDisplayBoxModel(const ClientDisplayBox& obj) {}
    // The id is an int here, while OnLockObj and OnPlayerKill take uint32_t. An override must
    // repeat int, and a listener with one table of ids should convert it to the table's key type.
    virtual void OnDisplayBoxPick(int obj_id) {}
    virtual void OnPlayerLevelUp(const PDObjLevelUp& obj, uint16_t old_level) {}
    virtual void OnCampUpdate(uint32_t obj_id) {}
    virtual void OnSelectCampResult(const PDSelectCampResult& input) {}
    virtual void CampSettlement(const PDCampSettlement& input) {}
    virtual void OtherPlayerInfo(const PDOtherPlayerInfoResult& input) {}
    virtual void OnUpdateNpcQuestStatus(int npc_template_id) {}
    virtual void OnNpcGossipShow() {}
    virtual void OnTouchObjResult(const PDTouchObjResult& input) {}
    virtual void OnNpcListUpdated() {}
    virtual void OnPlayerCustomDataUpdate(uint16_t propID) {}
    virtual void OnPlayerUpdateHorse(uint32_t obj_id, bool is_udpate) {}
    virtual void OnSceneLineNumList() {}
    virtual void OnGetCreateTime(uint32_t create_time) {}

    // Movement and transmission
    virtual void OnObjMoveTo(const ClientObj& obj) {}
    virtual void OnMoveFail(const PDMoveToError& input) {}
    // dest_pos is passed beside obj, so an override that needs the destination should take it from
    // there and not assume that obj already stands on it.
    virtual void OnObjMoveEnd(const ClientObj& obj, const POS& dest_pos, uint8_t end_type) {}
    virtual void OnUpdateObjSpeed(const ClientLogicObj& obj) {}
    virtual void OnUpdateObjDir(const ClientLogicObj& obj) {}
    virtual void OnFindPath(const PDFindPathResult& input) {}
    virtual void OnObjGotoPos(const PDGotoPos& input) {}
    virtual void OnSkillTransmission(int transmission_id, int time_out, uint16_t opt_type) {}
    // Repeats the transmission_id and opt_type of OnSkillTransmission but not its time_out, so a
    // listener that shows progress finds its entry by those two and keeps the limit itself.
    virtual void OnSkillTransmissionBreak(int transmission_id, uint16_t opt_type) {}

protected:
    // A pointer to this class can be used to call the methods but not to delete the listener.
    ~ObjectNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
