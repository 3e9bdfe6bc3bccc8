/*
 * Finds the skills a player has learned and answers questions about a skill from its configuration
 * rows. The getters of SkillInfo go through FindRows, which keeps the skill row and the template
 * row until the id or the tables change. They must call GetSkillConfig or GetSkillTmpConfig before
 * touching the kept rows, since those may be stale or null until then.
 */
#include "logic/records/combat/SkillRecords.h"

#include "base/Format.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/records/RecordKey.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

const SkillInfo& PlayerDBSkill::GetSkill(uint32_t skill_id) const {
    return SkillList.FindItem(KeyOf(&SkillInfo::SkillID, skill_id));
}

std::vector<const SkillInfo*> PlayerDBSkill::GetLearned() const {
    std::vector<const SkillInfo*> learned;
    // An entry counts only if GetSkill leads back to that very entry, so an id held twice is
    // listed once. The pointers lead into SkillList and are good only while its entries stay in
    // place.
    for (int32_t place = 0; place < SkillList.GetMaxNum(); ++place)
        if (const SkillInfo& skill = SkillList[place]; skill.IsValid() && &GetSkill(skill.SkillID) == &skill)
            learned.push_back(&skill);
    return learned;
}

void SkillInfo::FindRows() const {
    const bool isStale = m_tables.HaveChanged() || m_configID != SkillID;
    // Without a template the search runs again on each call, even for an unchanged id.
    if (!isStale && m_template) return;
    m_configID = SkillID;
    m_skillConfig = IsValid() ? Config().GetSkillConf(SkillID) : RowPtr();
    // Looked up only when there is a skill row, so a template in hand means that m_skillConfig is
    // set too. The getters below rely on this.
    m_template = m_skillConfig ? Config().GetSkillTemplateConfBySkillID(SkillID) : RowPtr();
}

const RowPtr& SkillInfo::GetSkillConfig() const {
    FindRows();
    return m_skillConfig;
}

const RowPtr& SkillInfo::GetSkillTmpConfig() const {
    FindRows();
    return m_template;
}

DBCList SkillInfo::GetComposeCost() const {
    return GetSkillTmpConfig() ? m_skillConfig->GetDBCList("ComposeCost") : DBCList();
}

DBCPtr SkillInfo::GetSubDBC(std::string_view subKey) const {
    return GetSkillTmpConfig() ? m_skillConfig->GetSubDBC("RuneOption", subKey) : DBCPtr();
}

int32_t SkillInfo::GetRuneOption(std::string_view subKey) const {
    const DBCPtr option = GetSubDBC(subKey);
    // An option that is missing and one worth 0 look the same to the caller.
    return option ? option->IntValue : 0;
}

int32_t SkillInfo::GetCost() const {
    // Asks for the skill row alone, so a skill without a template can still have a cost.
    return GetSkillConfig() ? m_skillConfig->GetSubDBC_Int("RuneOption", "RUNE_CONSUME", 0) : 0;
}

int32_t SkillInfo::GetRuneQuality() const { return GetSkillConfig() ? m_skillConfig->GetInt("RuneQuality", -1) : 0; }

int32_t SkillInfo::GetTemplateInt(const char* column, int32_t withoutRow) const {
    // withoutRow is the answer when the template is missing; -1 is the default for the column.
    return GetSkillTmpConfig() ? m_template->GetInt(column, -1) : withoutRow;
}

int32_t SkillInfo::GetTemplateID() const { return GetSkillTmpConfig() ? m_skillConfig->GetInt("TemplateID", -1) : -1; }

std::string_view SkillInfo::GetName() const {
    return GetSkillTmpConfig() ? m_template->GetString("Name").value_or("") : "";
}

std::string_view SkillInfo::GetDescInfo() const {
    return GetSkillTmpConfig() ? m_skillConfig->GetString("Info").value_or("") : "";
}

std::string_view SkillInfo::GetTemplateDesc() const {
    return GetSkillTmpConfig() ? m_template->GetString("Info").value_or("") : "";
}

bool SkillInfo::IsCommonRune() const {
    return GetSkillTmpConfig() && IsSkillPosCommonSkill(m_template->GetInt("Pos", -1));
}

std::string SkillInfo::ToString() const {
    LogicClientConfig& config = Config();
    std::string text = base::Format("{0},Level={1},RuneLevel={2},RuneStar={3},RuneStage={4},InitSkill={5}", SkillID,
                                    Level, RuneLevel, RuneStar, RuneQuality, config.HaveInitSkill(SkillID));
    // The position is added only for a skill that has a slot configured.
    if (const SkillSlotPosConf* slot = config.GetSkillSlotPosConf(SkillID))
        text += base::Format(",SkillPos={0}", slot->SkillPos);
    return text;
}

template class Record<SkillInfo>;
template class Record<PlayerDBSkill>;
template class Record<SkillSlotInfo>;
template class Record<PlayerDBSkillSlot>;

} // namespace ClientLogic
