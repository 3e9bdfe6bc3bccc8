/*
 * Tells the presentation about skills, effects, cooldowns and damage by virtual calls with empty
 * default bodies. Where a method names an object in its own arguments it gives an id, not a
 * reference, so the listener finds its own model from that id. An effect can be followed through
 * OnEffectBegin, OnEffectRefresh and OnEffectEnd, while OnEffectListUpdate hands over an old and a
 * new list.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

class CD;
class EFFECT_ID_LIST;
class SkillSlotInfo;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: skills, effects and fights.
class CombatNotices {
public:
    virtual void OnUseSkillResult(const PDUseSkillResult& input) {}
    virtual void OnBreakSkill(const PDBreakSkill& input) {}
    virtual void OnSkillLoadSuccess(const PDSkillLoadSuccess& input) {}
    virtual void OnSkillChange(uint8_t pos, uint32_t skill_id) {}
    virtual void OnGetSkills() {}
    virtual void OnSkillDelete(uint8_t pos, uint32_t skill_id) {}
    virtual void OnSpreadRune(const PDSpreadRune& input) {}
    virtual void OnDieRewardSpread(const PDDieRewardSpread& input) {}
    virtual void OnSkillSlotChange(const PDSkillSlotChange& input, const SkillSlotInfo& old_slot_info) {}
    virtual void OnGetSkillSlots() {}
    // The old list comes first here and the new one second, the reverse of OnWishInfoUpdate and
    // OnDailyQuestUpdate in ActivityNotices. Both have one type, so a swap compiles unnoticed.
    virtual void OnEffectListUpdate(uint32_t obj_id, const EFFECT_ID_LIST& old_effect_list,
                                    const EFFECT_ID_LIST& new_effect_list, bool is_skip_start_motion) {}
    // OnEffectRefresh and OnEffectEnd take the same three values in the same order. A listener
    // that uses ins_id as a key must keep all 64 bits, since narrowing could make two values
    // equal.
    virtual void OnEffectBegin(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {}
    virtual void OnEffectRefresh(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {}
    virtual void OnEffectEnd(uint32_t obj_id, uint64_t ins_id, uint16_t effect_id) {}
    virtual void OnEffectTip(uint16_t eff_id) {}
    virtual void OnSkillTip(uint32_t skill_id) {}
    virtual void OnHealInfo(const PDDamageInfo& input) {}
    virtual void OnDamageInfo(const PDDamageInfo& input) {}
    virtual void OnSkillSlotCDChange(uint8_t skill_slot) {}
    virtual void OnUpdateCD(const CD& cd_info) {}
    virtual void OnInitCD(const CD& cd_info) {}
    virtual void OnChangeBranch(uint8_t breanch) {}
    virtual void OnItemCDChange(const CD& cd_info) {}
    virtual void OnRuneEnergyUpdate(uint8_t old_rune_energy, const PDUpdateRuneEnergy& rune_energy) {}
    virtual void OnNotifyRuneBall(const PDNotifyRuneBall& input) {}
    virtual void OnHurtBack(const PDHurtBack& input) {}
    virtual void OnBeControl(const PDBeControl& input) {}
    virtual void OnDieAction(const PDDieAction& input) {}
    virtual void OnHatred(uint32_t obj_id) {}
    virtual void OnDispelEffect(uint32_t tar_obj_id) {}
    virtual void OnImmuneEffect(uint32_t obj_id, uint16_t eff_id) {}
    virtual void OnCombatDamageList() {}

protected:
    // Lets a derived class destroy this part, but stops outside code from deleting through it.
    ~CombatNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
