/*
 * Sends the main player's skill use and takes in what the server reports of fights.
 * UseSkill_Request changes no skill state here; the outcome arrives later as messages, which the
 * handlers pass to the interface. Handlers that also keep something, such as camp, control, hatred
 * or the damage batch, store it before they give notice. Reports that concern an object are mostly
 * dropped when the object box doesn't know it. SkillFighting stands apart and computes a number
 * from the skill record, its rune level and the configuration.
 */
#include "logic/modules/combat/CombatLogic.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/modules/items/HorseLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/LogicObjBox.h"
#include "logic/protocol/combat/CombatMessages.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/protocol/player/SceneObjectMessages.h"
#include "logic/session/LogicBox.h"
#include "logic/support/Debug.h"

namespace ClientLogic {

// A handler runs for its message once it is registered here, so a new one needs its line in this
// list as well as its declaration.
void CombatLogic::RegisterPacketEventList() {
    RegisterPacketEvent(&CombatLogic::UseSkill_OnResult);
    RegisterPacketEvent(&CombatLogic::BreakSkill_OnResult);
    RegisterPacketEvent(&CombatLogic::SkillLoadSuccess_OnResult);
    RegisterPacketEvent(&CombatLogic::OnDamageInfo);
    RegisterPacketEvent(&CombatLogic::CampUpdate_OnResult);
    RegisterPacketEvent(&CombatLogic::HurtBack_OnResult);
    RegisterPacketEvent(&CombatLogic::BeControl_OnResult);
    RegisterPacketEvent(&CombatLogic::OnDieAction);
    RegisterPacketEvent(&CombatLogic::OnHatred);
    RegisterPacketEvent(&CombatLogic::OnCombatDamageList);

    RegisterPacketEvent(&CombatLogic::GetSkills_OnResult);
    RegisterPacketEvent(&CombatLogic::DeleteSkill_OnResult);
    RegisterPacketEvent(&CombatLogic::SkillChange_OnResult);
    RegisterPacketEvent(&CombatLogic::SkillLevelUp_OnResult);
    RegisterPacketEvent(&CombatLogic::SkillSlotChange_OnResult);
    RegisterPacketEvent(&CombatLogic::GetSkillSlot_OnResult);
    RegisterPacketEvent(&CombatLogic::SpreadRune_OnResult);
    RegisterPacketEvent(&CombatLogic::DieRewardSpread_OnResult);
    RegisterPacketEvent(&CombatLogic::RuneEnergyUpdate_OnResult);
    RegisterPacketEvent(&CombatLogic::NotifyRuneBall_OnResult);

    // The client has no use for these.
    RegisterPacketEvent(MessageId<PDForceFieldTrigger>, nullptr);
}

void CombatLogic::OnLeaveScene(int flag) {
    m_PDCombatDamage.CleanUp();
    m_HatredList.clear(); // elsewhere these ids may be others'
    // Skills, slots and rune energy outlive a plain change of scene; they are emptied when the
    // flag is 1.
    if (flag == 1) CleanUp();
}

void CombatLogic::CleanUp() {
    m_SkillData.CleanUp();
    m_SkillSlots.CleanUp();
    m_RuneEnergyPercent.CleanUp(0);
    m_HatredList.clear();
    m_PDCombatDamage.CleanUp();
}

void CombatLogic::UseSkill_Request(uint32_t skill_id, uint32_t target_id, const POS& target_pos, float dir) {
    if (skill_id == INVALID_ID) return;
    // Dismounting comes after the check of the id, so a call without a skill leaves the player
    // mounted.
    GetLogic<HorseLogic>().UnUseHorse();

    const ClientMainPlayer& player = GetMainPlayer();
    // The target may be null, for a skill without one or for an object that isn't known here.
    // TargetID is sent as given in both cases.
    const auto target = GetObjBox().GetClientObj(target_id);
    Request<PDUseSkill> request;
    request->SkillID = skill_id;
    request->ObjID = player.GetObjID();
    request->TargetID = target_id;
    request->SrcPos = player.GetPos();
    // A valid point wins over the target's position. With neither of them TargetPos keeps the
    // value that a new request has.
    if (target_pos.IsValid())
        request->TargetPos = target_pos;
    else if (target)
        request->TargetPos = target->GetPos();
    // The direction from the player to itself would mean nothing, so a skill on oneself uses the
    // caller's dir, as does one without a known target.
    request->Dir = target && !target->IsMainPlayer() ? player.GetPos().GetRadian(target->GetPos()) : dir;
    SendPacket(std::move(request));
}

bool CombatLogic::IsEnemy(uint32_t obj_id) const {
    const auto obj = GetObjBox().GetClientLogicObj(obj_id);
    // A camp relation of -1 marks an enemy. An unknown object counts as none.
    return obj && obj->GetCampRelation() == -1;
}

void CombatLogic::UseSkill_OnResult(const PDUseSkillResult& input) {
    if (GetObjBox().GetClientObj(input.CasterID)) GetGraphicInterface().OnUseSkillResult(input);
}
void CombatLogic::BreakSkill_OnResult(const PDBreakSkill& input) {
    if (GetObjBox().GetClientObj(input.CasterID)) GetGraphicInterface().OnBreakSkill(input);
}
void CombatLogic::SkillLoadSuccess_OnResult(const PDSkillLoadSuccess& input) {
    if (GetObjBox().GetClientObj(input.CasterID)) GetGraphicInterface().OnSkillLoadSuccess(input);
}

void CombatLogic::OnDamageInfo(const PDDamageInfo& input) {
    constexpr int32_t heal = 0;
    // The flag at index 0 decides alone between the two notices; the other flags stay in the
    // message for the receiver.
    if (input.DmgFlag[heal])
        GetGraphicInterface().OnHealInfo(input);
    else
        GetGraphicInterface().OnDamageInfo(input);
}

void CombatLogic::CampUpdate_OnResult(const PDCampUpdateResult& input) {
    const auto obj = GetObjBox().GetClientLogicObj(input.ObjID);
    if (!obj) return;
    obj->SetCampRelation(input.CampRelation);
    obj->SetCampID(input.CampID);
    GetGraphicInterface().OnCampUpdate(input.ObjID);
}

void CombatLogic::HurtBack_OnResult(const PDHurtBack& input) { GetGraphicInterface().OnHurtBack(input); }

void CombatLogic::BeControl_OnResult(const PDBeControl& input) {
    const auto target = GetObjBox().GetClientLogicObj(input.TargetID);
    if (!target) return;
    // A status other than these two leaves the stored controller as it is, yet the interface still
    // hears of it.
    if (input.Status == PDBeControl::Begins) target->SetControlObjID(input.SrcID);
    if (input.Status == PDBeControl::Ends) target->SetControlObjID(INVALID_ID);
    GetGraphicInterface().OnBeControl(input);
}

void CombatLogic::OnDieAction(const PDDieAction& input) {
    if (GetObjBox().GetClientLogicObj(input.ObjID)) GetGraphicInterface().OnDieAction(input);
}

void CombatLogic::OnHatred(const PDHatred& input) {
    if (input.ObjID == INVALID_ID) { // all of them have ended
        // The exchange empties the member before the first notice, so a listener that calls
        // GetHatredList during the loop already finds it empty. Looping over the member itself
        // would break if a listener caused it to change.
        for (const uint32_t obj_id : std::exchange(m_HatredList, {})) GetGraphicInterface().OnHatred(obj_id);
        return;
    }
    // An id is kept once, at the place of its first report; a repeated report changes nothing in
    // the list but is still announced.
    if (std::ranges::find(m_HatredList, input.ObjID) == m_HatredList.end()) m_HatredList.push_back(input.ObjID);
    GetGraphicInterface().OnHatred(input.ObjID);
}

void CombatLogic::OnCombatDamageList(const PDCombatDamage& input) {
    m_PDCombatDamage.CopyFrom(input);
    GetGraphicInterface().OnCombatDamageList();
}

int32_t CombatLogic::SkillFighting(uint32_t skill_id, bool ignoreActive) const {
    // For a skill that isn't learned this is the invalid record of level 1, not null, so its
    // fields can be read below.
    const SkillInfo& skill = GetSkill(skill_id);
    RowPtr conf = skill.GetSkillConfig();
    // The record of an unlearned skill leads to no row, so with ignoreActive the row is looked up
    // by id. Its level of 1 then adds no steps.
    if (!conf && ignoreActive) conf = GetClientConfig()->GetSkillConf(skill_id);
    if (!conf) return 0;

    const uint16_t rune_level = GetRuneLevel(skill_id);
    // Level and rune level start at 1, so the first one adds no step, and max keeps a 0 from
    // becoming a negative step. Stars and quality count in full.
    const std::pair<const char*, int32_t> terms[] = {
        {"FIGHTING_SKILL_LEVEL", std::max(skill.Level - 1, 0)},
        {"FIGHTING_RUNE_LEVEL", std::max(rune_level - 1, 0)},
        {"FIGHTING_STAR_LEVEL", skill.RuneStar},
        {"FIGHTING_RUNE_QUALITY", skill.RuneQuality},
    };
    int32_t fighting = 0;
    // Each term gives a base plus a growth per step. With an IntValue of 100, a first argument of
    // 20 and skill level 4 it adds 100 + 3 * 20 = 160. The base counts even at zero steps, and a
    // term missing from the row adds nothing.
    for (const auto& [key, steps] : terms)
        if (const DBCPtr term = conf->GetSubDBC("RuneOption", key))
            fighting += term->IntValue + steps * term->GetArg(0, 0);
    if (base::Log::IsEnabled(base::LogType::Log))
        Debug::Log("SkillFighting ", skill_id, ": Level=", skill.Level, ",RuneLevel=", rune_level,
                   ",RuneStar=", skill.RuneStar, ",RuneQuality=", skill.RuneQuality);
    return fighting;
}

} // namespace ClientLogic
