#pragma once

#include "logic/protocol/player/SceneEventMessages.h"
#include "logic/records/combat/SkillPos.h"
#include "logic/records/combat/SkillRecords.h"
#include "logic/session/ClientLogicBase.h"

#include <vector>

namespace ClientLogic {

class CD;
class POS;

/// The main player's skills, its skill slots with their runes, and what the server tells of fights.
///
/// The skill bar has the positions 0 to 10, and there are 17 slots: each of the two branches has its own for the
/// positions 1 to 6. "NORMAL_SLOT_2_POS" gives the slot of such a position, and "POS_2_SLOT" the position of a slot.
class CombatLogic : public ClientLogicBase {
public:
    static constexpr int GetLogicType() { return 3; }
    static constexpr uint8_t SlotNum = 17;
    CombatLogic() { m_SkillSlots.CleanUp(); }
    void RegisterPacketEventList() override;
    void OnLeaveScene(int flag) override;
    void CleanUp();

    // Fights.
    /// Dismounts first. An invalid target point stands for where the target is; a target that is somebody else also
    /// decides the direction.
    void UseSkill_Request(uint32_t skill_id, uint32_t target_id, const POS& target_pos, float dir);
    bool IsEnemy(uint32_t obj_id) const;
    /// Who holds hatred towards the main player, in the order in which they began to.
    const std::vector<uint32_t>& GetHatredList() const { return m_HatredList; }
    /// The last batch of damage.
    const PDCombatDamage& GetCombatDamage() const { return m_PDCombatDamage; }

    // Skills.
    const PlayerDBSkill& GetSkills() const { return m_SkillData; }
    /// An invalid one, of level 1, when the player hasn't learned it.
    const SkillInfo& GetSkill(uint32_t skill_id) const { return m_SkillData.GetSkill(skill_id); }
    bool IsActiveSkill(uint32_t skill_id) const;
    /// The fighting power that a skill gives. One that isn't learned gives none, unless ignoreActive is set.
    int32_t SkillFighting(uint32_t skill_id, bool ignoreActive) const;

    // Slots. Null for others than 0 to 16.
    const SkillSlotInfo* GetSkillSlot(uint8_t slot_pos) const {
        return slot_pos < SlotNum ? &m_SkillSlots[slot_pos] : nullptr;
    }
    /// The slot of a position in the main player's branch.
    const SkillSlotInfo* GetSkillSlotBySkillPos(SKILL_POS skill_pos) const;
    static constexpr uint8_t Get_SKILL_NORMAL_SLOT_2_POS(uint8_t branch, uint8_t pos) {
        return static_cast<uint8_t>(pos + branch * BranchSlotNum);
    }
    uint8_t GetMainPlayer_SKILL_NORMAL_SLOT_2_POS(uint8_t skill_pos) const;
    static constexpr uint8_t Get_SKILL_POS_2_SLOT(uint8_t branch, uint8_t slot_pos) {
        if (slot_pos == 0) return 0;
        return static_cast<uint8_t>(slot_pos - (slot_pos <= 2 * BranchSlotNum ? branch : 1) * BranchSlotNum);
    }
    static constexpr uint8_t GetMainPlayer_SKILL_POS_2_SLOT(uint8_t branch, uint8_t slot_pos) {
        return Get_SKILL_POS_2_SLOT(branch, slot_pos);
    }

    // Cool-downs.
    /// That of the skill in a slot, running or over; null when there is none.
    const CD* FindCDItem(uint8_t slot_pos) const;
    bool IsCD(uint32_t skill_id) const;
    bool IsCD(uint8_t slot_pos) const;

    // Runes. Each slot has two places for them.
    void EquipRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos, uint32_t rune_id);
    void UnequipRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos);
    void ResetRune_OnRequest(uint8_t slot_pos);
    void MountRune_OnRequest(uint8_t slot_pos, uint8_t spread_pos);
    /// 0 for other types than 0 to 2.
    int32_t GetRuneEnergyPercent(uint8_t rune_energy_type) const { return m_RuneEnergyPercent[rune_energy_type]; }
    bool IsRuneEnergyPercentFull(uint8_t rune_eneryg_type) const { return GetRuneEnergyPercent(rune_eneryg_type) > 99; }
    /// 1 for a skill without a slot.
    uint16_t GetRuneLevel(uint32_t skill_id) const;

private:
    static constexpr uint8_t BranchSlotNum = 6;

    void UseSkill_OnResult(const PDUseSkillResult& input);
    void BreakSkill_OnResult(const PDBreakSkill& input);
    void SkillLoadSuccess_OnResult(const PDSkillLoadSuccess& input);
    void OnDamageInfo(const PDDamageInfo& input);
    void CampUpdate_OnResult(const PDCampUpdateResult& input);
    void HurtBack_OnResult(const PDHurtBack& input);
    void BeControl_OnResult(const PDBeControl& input);
    void OnDieAction(const PDDieAction& input);
    void OnHatred(const PDHatred& input);
    void OnCombatDamageList(const PDCombatDamage& input);

    void GetSkills_OnResult(const PDGetSkillsResult& input);
    void DeleteSkill_OnResult(const PDDeleteSkill& input);
    void SkillChange_OnResult(const PDSkillChange& input);
    void SkillLevelUp_OnResult(const PDSkillLevelUp& input);
    void SkillSlotChange_OnResult(const PDSkillSlotChange& input);
    void GetSkillSlot_OnResult(const PDGetSkillSlotResult& input);
    void SpreadRune_OnResult(const PDSpreadRune& input);
    void DieRewardSpread_OnResult(const PDDieRewardSpread& input);
    void RuneEnergyUpdate_OnResult(const PDUpdateRuneEnergy& input);
    void NotifyRuneBall_OnResult(const PDNotifyRuneBall& input);

    PlayerDBSkill m_SkillData;
    CArrayEx<SkillSlotInfo, SlotNum> m_SkillSlots;
    CArray<uint8_t, 3> m_RuneEnergyPercent;
    std::vector<uint32_t> m_HatredList;
    PDCombatDamage m_PDCombatDamage;
};

} // namespace ClientLogic
