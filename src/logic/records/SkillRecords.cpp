/*
 * Instantiates the skill records and looks skills up by id.
 */
#include "logic/records/SkillRecords.h"

#include "logic/net/RecordOperations.h"
#include "logic/records/RecordKey.h"

namespace ClientLogic {

const SkillInfo& PlayerDBSkill::GetSkill(uint32_t skill_id) const {
    // The key is otherwise blank, so the search relies on SkillInfo comparing by SkillID.
    return SkillList.FindItem(KeyOf(&SkillInfo::SkillID, skill_id));
}

template class Record<SkillInfo>;
template class Record<PlayerDBSkill>;
template class Record<SkillSlotInfo>;
template class Record<PlayerDBSkillSlot>;

} // namespace ClientLogic
