/*
 * Holds the main player's learned skills, slots and runes as the server last told them, and
 * answers lookups across them. The rune requests change nothing here; slots and skills change when
 * a message arrives, whose handler updates the copy and tells the interface. Cool-downs are not
 * stored with skills or slots: a skill id is turned into a cool-down id by the configuration, and
 * CDLogic is asked for that. Positions from messages are checked against the size of the skill or
 * slot list before they index it.
 */
#include "logic/config/LogicClientConfig.h"
#include "logic/modules/combat/CDLogic.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/notices/GraphicInterface.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/protocol/combat/SkillMessages.h"
#include "logic/records/RecordKey.h"
#include "logic/session/LogicBox.h"

namespace ClientLogic {

bool CombatLogic::IsActiveSkill(uint32_t skill_id) const {
    // The skill must both have a template in the configuration and be active in the player's data.
    return GetClientConfig()->GetSkillTemplateConfBySkillID(skill_id) && m_SkillData.IsActiveSkill(skill_id);
}

const SkillSlotInfo* CombatLogic::GetSkillSlotBySkillPos(SKILL_POS skill_pos) const {
    // The range is checked before the cast, since in a uint8_t a -1 would become 255 and 256 would
    // become 0, a valid position.
    if (skill_pos < 0 || skill_pos >= SP_END) return nullptr;
    const auto pos = static_cast<uint8_t>(skill_pos);
    if (pos == 0) return GetSkillSlot(0);
    // Positions 1 to 6 depend on the branch: position 3 is slot 3 in branch 0 and slot 9 in branch
    // 1. Later ones are shared and lie behind both sets, so 7 is slot 13 and 10 is slot 16.
    return GetSkillSlot(pos <= BranchSlotNum ? GetMainPlayer_SKILL_NORMAL_SLOT_2_POS(pos) : pos + BranchSlotNum);
}

uint8_t CombatLogic::GetMainPlayer_SKILL_NORMAL_SLOT_2_POS(uint8_t skill_pos) const {
    return Get_SKILL_NORMAL_SLOT_2_POS(GetMainPlayer().GetBranch(), skill_pos);
}

// The result points into the list of CDLogic, which is emptied for another character, so it
// shouldn't be kept. CDLogic also compares this address with its own entry to find the slots to
// announce.
const CD* CombatLogic::FindCDItem(uint8_t slot_pos) const {
    const SkillSlotInfo* slot = GetSkillSlot(slot_pos);
    if (!slot || slot->SkillID == INVALID_ID) return nullptr;
    return GetLogic<CDLogic>().FindCD(GetClientConfig()->GetCDIDBySkillID(slot->SkillID));
}
bool CombatLogic::IsCD(uint32_t skill_id) const {
    return skill_id != INVALID_ID && GetLogic<CDLogic>().IsCD(GetClientConfig()->GetCDIDBySkillID(skill_id));
}
// The argument's type picks the overload: a uint8_t is a slot, a uint32_t a skill id. A literal or
// an int needs a cast. An empty slot ends in the other overload with an invalid id and so isn't
// cooling down.
bool CombatLogic::IsCD(uint8_t slot_pos) const {
    const SkillSlotInfo* slot = GetSkillSlot(slot_pos);
    return slot && IsCD(slot->SkillID);
}

uint16_t CombatLogic::GetRuneLevel(uint32_t skill_id) const {
    // The slot comes from the configuration and not from a search for the skill in the slots, so
    // the level is that of the slot assigned to the skill, whatever lies in it now.
    const SkillSlotPosConf* conf = GetClientConfig()->GetSkillSlotPosConf(skill_id);
    const SkillSlotInfo* slot = conf ? GetSkillSlot(conf->SlotPos) : nullptr;
    return slot ? slot->RuneLevel : 1;
}

void CombatLogic::EquipRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos, uint32_t rune_id) {
    Request<PDEquipRune> request;
    request->SlotPos = slot_pos;
    request->SpreadPos = spread_pos;
    request->RuneID = rune_id;
    SendPacket(std::move(request));
}
void CombatLogic::UnequipRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos) {
    // Taking a rune out is the same message as putting one in, with the invalid id as the rune.
    EquipRune_OnRequest(slot_pos, spread_pos, INVALID_ID);
}
void CombatLogic::ResetRune_OnRequest(uint8_t slot_pos) {
    Request<PDResetRune> request;
    request->SlotPos = slot_pos;
    SendPacket(std::move(request));
}
void CombatLogic::MountRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos) {
    Request<PDMountRune> request;
    request->SlotPos = slot_pos;
    request->SpreadPos = spread_pos;
    SendPacket(std::move(request));
}

void CombatLogic::GetSkills_OnResult(const PDGetSkillsResult& input) {
    m_SkillData.CopyFrom(input.Skills);
    GetGraphicInterface().OnGetSkills();
}

void CombatLogic::DeleteSkill_OnResult(const PDDeleteSkill& input) {
    auto& skills = m_SkillData.SkillList;
    if (input.Pos >= skills.GetMaxNum()) return;
    // The id is read before the record is emptied, because both the search and the notice need it.
    const uint32_t skill_id = std::as_const(skills)[input.Pos].SkillID;
    const int32_t index = skills.Find(KeyOf(&SkillInfo::SkillID, skill_id));
    if (index >= 0) skills[index].CleanUp();
    GetGraphicInterface().OnSkillDelete(input.Pos, skill_id);
}

void CombatLogic::SkillChange_OnResult(const PDSkillChange& input) {
    if (input.Pos >= m_SkillData.SkillList.GetMaxNum()) return;
    m_SkillData.SkillList[input.Pos].CopyFrom(input.Skill);
    GetGraphicInterface().OnSkillChange(input.Pos, input.Skill.SkillID);
}

void CombatLogic::SkillLevelUp_OnResult(const PDSkillLevelUp& input) {
    for (const SkillLevelUp_Info& info : input.LevelUpList) {
        // A skill that the player doesn't have is skipped. The single notice after the loop goes
        // out even if none matched.
        const int32_t index = m_SkillData.SkillList.Find(KeyOf(&SkillInfo::SkillID, info.SkillID));
        if (index >= 0) m_SkillData.SkillList[index].Level = info.Level;
    }
    GetGraphicInterface().OnSkillChange(INVALID_ID, INVALID_ID); // several, maybe
}

void CombatLogic::SkillSlotChange_OnResult(const PDSkillSlotChange& input) {
    if (input.Slot >= SlotNum) return;
    SkillSlotInfo& slot = m_SkillSlots[input.Slot];
    if (slot.SkillID != input.Skill.SkillID) GetGraphicInterface().OnSkillSlotCDChange(input.Slot);
    // This must be a copy: a reference would show the new contents by the time the notice passes
    // on the old ones.
    const SkillSlotInfo old = slot;
    slot.CopyFrom(input.Skill);
    GetGraphicInterface().OnSkillSlotChange(input, old);
}

void CombatLogic::GetSkillSlot_OnResult(const PDGetSkillSlotResult& input) {
    // Replaces all slots at once, unlike SkillSlotChange_OnResult, so no former contents go along
    // with the notices.
    m_SkillSlots.CopyFrom(input.SkillSlot.SkillSlotList);
    GetGraphicInterface().OnSkillSlotCDChange(INVALID_ID); // all slots
    GetGraphicInterface().OnGetSkillSlots();
}

void CombatLogic::SpreadRune_OnResult(const PDSpreadRune& input) {
    if (input.SlotPos >= SlotNum) return;
    m_SkillSlots[input.SlotPos].IsSpread = 1;
    GetGraphicInterface().OnSpreadRune(input);
}

void CombatLogic::DieRewardSpread_OnResult(const PDDieRewardSpread& input) {
    GetGraphicInterface().OnDieRewardSpread(input);
}

void CombatLogic::RuneEnergyUpdate_OnResult(const PDUpdateRuneEnergy& input) {
    // The new percentage is stored before the notice, so the former one has to travel as an
    // argument for whoever wants to compare.
    const auto old = std::exchange(m_RuneEnergyPercent[input.RuneEnergyType], input.RuneEnergyPercent);
    GetGraphicInterface().OnRuneEnergyUpdate(old, input);
}

void CombatLogic::NotifyRuneBall_OnResult(const PDNotifyRuneBall& input) {
    GetGraphicInterface().OnNotifyRuneBall(input);
}

} // namespace ClientLogic
