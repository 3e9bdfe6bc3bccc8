/*
 * Applies received messages about scene objects to the objects kept in the box from GetObjBox,
 * then tells the graphic interface, and sends the requests to lock, touch or collide. The update
 * handlers look the object up by ID and drop the message when the box doesn't have it. Where a
 * receiver needs the former state, it is saved before the object is changed, so the notice can
 * carry both sides.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/records/quests/QuestRecords.h"
#include "logic/session/GameplayModules.h"
#include "logic/session/LogicClient.h"

namespace ClientLogic {

void BaseLogic::OnLogicObjBaseInfo(const PDLogicObjBaseInfo& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    // Has to come before UpdateBaseInfo, which overwrites the source. The member is reused by the
    // next message of this kind, so the old state holds for this notice and no longer.
    m_OldBaseInfo.CopyFrom(*obj->GetBaseInfo());
    obj->UpdateBaseInfo(input);
    GetGraphicInterface().OnUpdateObjBaseInfo(*obj, m_OldBaseInfo);
}

void BaseLogic::OnPlayerModelInfo(const PDPlayerModelInfo& input) {
    const auto player = GetObjBox().GetClientPlayer(input.ObjID);
    if (!player) return;
    m_OldPlayerModel.CopyFrom(player->GetModelInfo());
    player->UpdateModelInfo(input);
    if (input.HasCharName()) player->SetName(GetClientConfig()->ReplaceName(input.CharName.GetString(), std::nullopt));
    // SetUseHorses overwrites both horse slots, so a message that carries no list must not reach
    // it.
    if (player->IsMainPlayer() && input.HasHorseList()) SetUseHorses(input.HorseList);

    // The saved model is invalid when the player had none before this message. Such a player gets
    // two notices: the one for a new model first, then the update below.
    if (!m_OldPlayerModel.IsValid()) {
        if (player->IsMainPlayer())
            GetGraphicInterface().OnNewMainPlayerModel(*player);
        else
            GetGraphicInterface().OnNewPlayerModel(*player);
    }
    GetGraphicInterface().OnUpdatePlayerModel(*player, m_OldPlayerModel);
}

void BaseLogic::OnMonsterModelInfo(const PDMonsterModelInfo& input) {
    const auto monster = GetObjBox().GetClientMonster(input.ObjID);
    if (!monster) return;
    m_OldMonsterModel.CopyFrom(monster->GetModelInfo());
    monster->SetModelInfo(input);
    GetGraphicInterface().OnUpdateMonsterModel(*monster, m_OldMonsterModel);
}

void BaseLogic::OnSpecialObjBaseInfo(const PDSpecialObjBaseInfo& input) {
    const auto obj = GetObjBox().GetClientSpecialObj(input.ObjID);
    if (!obj) return;
    // Worked out before the setters overwrite both values. An object that still has INVALID_ID as
    // its model is announced even if its status equals the one received.
    const bool isKnown = obj->GetModelID() != INVALID_ID && obj->GetStatus() == input.Status;
    obj->SetModelID(input.ModelID);
    obj->SetStatus(input.Status);
    if (isKnown) return;
    if (obj->GetType() == ClientSpecialObj::Facility)
        GetGraphicInterface().OnUpdateFacilityModel(*obj);
    else
        GetGraphicInterface().OnUpdateForceField(*obj);
}

void BaseLogic::OnObjLevelUp(const PDObjLevelUp& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    // Read before SetLevel, since the notice reports the old level next to the new one.
    const uint16_t old_level = obj->GetLevel();
    obj->SetLevel(input.NewLevel);
    if (obj->IsMainPlayer()) GetMainPlayer().UpdateLevel(input.NewLevel);
    GetGraphicInterface().OnPlayerLevelUp(input, old_level);
}

void BaseLogic::LockObj_Request(uint32_t obj_id) {
    // INVALID_ID is let through because it asks to release the lock; OnDeleteObj sends it when the
    // target goes. The main target isn't changed here but in OnLockObj, once the result arrives.
    if (obj_id != INVALID_ID && !GetObjBox().GetClientLogicObj(obj_id)) return;
    Request<PDLockObj> request;
    request->ObjID = obj_id;
    SendPacket(std::move(request));
}

void BaseLogic::LockObj_OnResult(const PDLockObjResult& input) { OnLockObj(input.ObjID); }

void BaseLogic::OnLockObj(uint32_t target_id) {
    GetMainPlayer().SetMainTargetID(target_id);
    GetGraphicInterface().OnLockObj(target_id);
}

void BaseLogic::TouchObj_Request(uint32_t obj_id) {
    if (!GetObjBox().GetClientSpecialObj(obj_id)) return;
    Request<PDTouchObj> request;
    request->ObjID = obj_id;
    SendPacket(std::move(request));
}

void BaseLogic::TouchObj_OnResult(const PDTouchObjResult& input) { GetGraphicInterface().OnTouchObjResult(input); }

void BaseLogic::TouchSpecialObj_Request(uint32_t obj_id, uint32_t special_obj_id) {
    if (!GetObjBox().GetClientLogicObj(obj_id) || !GetObjBox().GetClientSpecialObj(special_obj_id)) return;
    Request<PDCollideObj> request;
    request->ObjID = obj_id;
    request->SpecialObjID = special_obj_id;
    SendPacket(std::move(request));
}

// True for a facility whose configuration shows a UI, or which a quest in progress wants touched.
// Null and other object types give false.
bool BaseLogic::IsActiveSpecialObj(const ClientSpecialObj* special_obj) const {
    if (!special_obj || special_obj->GetType() != ClientSpecialObj::Facility) return false;
    const int32_t template_id = special_obj->GetTemplateID();
    LogicClientConfig& config = *GetClientConfig();
    const RowPtr row = config.GetSpecialObjConf(template_id);
    if (row && row->GetSubDBC_BOOL("ClientOption", "ShowUI", false)) return true;

    // The quests are listed by template, not by object ID, so facilities that share a template get
    // the same answer.
    const auto* wanting = config.GetQuestListBySpecialObjID(template_id);
    const TablePtr quests = config.GetQuestTB();
    if (!wanting || !quests) return false;
    constexpr int32_t touch = 2;
    IQuestLogic& logic = GetLogic<IQuestLogic>();
    return std::ranges::any_of(logic.GetQuestBox().DoingQuest, [&](const DBQuest& quest) {
        // The cheap tests come first: the table row is read and the condition checked just for
        // valid quests that are on the facility's list.
        if (!quest.IsValid() || std::ranges::find(*wanting, quest.QuestID) == wanting->end()) return false;
        const RowPtr conf = quests->GetRow(quest.QuestID);
        return conf && logic.CheckQuestCondition(conf, quest, touch, template_id);
    });
}

void BaseLogic::OnUpdateAllSpecialObj() {
    // Who is told may end the connection, and with it the objects.
    std::vector<uint32_t> ids;
    for (const auto& [id, obj] : GetObjBox().GetObjMap())
        if (obj->IsSpecialObj()) ids.push_back(id);
    for (const uint32_t id : ids) {
        // Looked up afresh for each ID. If the box holds 5 and 9 and the notice for 5 removes 9,
        // the lookup for 9 gives null and it is skipped, where an iterator or pointer kept from
        // the first loop would be stale.
        const auto obj = GetObjBox().GetClientSpecialObj(id);
        if (obj && obj->GetType() == ClientSpecialObj::Facility) GetGraphicInterface().OnUpdateFacilityModel(*obj);
    }
}

} // namespace ClientLogic
