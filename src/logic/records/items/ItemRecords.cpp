/*
 * Gives two item records their readable text and instantiates Record for the six item types.
 */
#include "logic/records/items/ItemRecords.h"

#include "base/Format.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

std::string ItemOtherProp::ToString() const { return base::Format("时装进化:{0}", FashionEvolve); }

std::string EquipSkill::ToString() const { return base::Format("被动技能:{0}{1}", SkillList[0], SkillList[1]); }

// Explicit instantiation emits the members defined by then, so the includes must come first.
template class Record<ItemLocker>;
template class Record<EquipCommonProp>;
template class Record<EquipExtProp>;
template class Record<ItemOtherProp>;
template class Record<EquipSkill>;
template class Record<DItem>;

} // namespace ClientLogic
