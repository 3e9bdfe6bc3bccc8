/*
 * Links skills to their templates, combos, slots, runes, cooldown ids and effects. OnLoadSkill
 * passes the rows of both skill tables to LoadParseSkill, which joins each row to its template and
 * files the skill in m_Index->skills. Cooldown queries join two indexes, templates by cooldown id
 * and skills by template, and keep the joined lists, so the loaders of both sides must drop them.
 * Combos are stored as links between neighbours, from which LoadUseSkillID picks the skill to use
 * next. Effects are found in two steps, from table id to effect id and from there to the row.
 */
#include "logic/config/ConfigIndexes.h"
#include "logic/records/combat/SkillRecords.h"

namespace ClientLogic {

namespace {

// Packs the job above 16 bits of branch and position: job 2, branch 1, position 3 give 131072 +
// 256 + 3 = 131331. The job passes through uint32 first, so that a negative one does not spread
// its sign over the upper bits.
std::uint64_t PosKey(std::int32_t job, std::uint8_t branch, std::uint8_t pos) {
    return std::uint64_t{static_cast<std::uint32_t>(job)} << 16 | static_cast<std::uint64_t>(branch << 8 | pos);
}

// The search is linear, and it keeps the order in which ids were first seen.
void AddOnce(LogicClientConfig::IDList& list, std::uint32_t id) {
    if (std::find(list.begin(), list.end(), id) == list.end()) list.push_back(id);
}

// Gives no slot for positions from 11 up, which also covers a missing position, as -1 has become
// 255 in the byte. Common skills are tested before the branch because they belong to none: theirs
// is stored as 255 and would fail the branch test.
std::optional<SkillSlotPosConf> SlotOf(std::uint8_t branch, std::uint8_t pos) {
    if (pos >= 11) return {};
    if (IsSkillPosCommonSkill(pos))
        return SkillSlotPosConf{0, LogicClientConfig::SKILL_POS_TO_SLOT_POS(-1, pos), 255, pos};
    if (branch > 1) return {};
    return SkillSlotPosConf{0, LogicClientConfig::SKILL_POS_TO_SLOT_POS(branch, pos), branch, pos};
}

} // namespace

// Lays the positions of both branches out in one row of slots. Position 0 stays 0, positions 1 to
// 6 take slots 1 to 6 for branch 0 and 7 to 12 for branch 1, and later positions follow from 13.
// So position 3 of branch 1 is slot 9, and position 7 is slot 13 whatever the branch.
std::uint8_t LogicClientConfig::SKILL_POS_TO_SLOT_POS(std::int32_t branch, std::int32_t pos) {
    if (pos == 0) return 0;
    return static_cast<std::uint8_t>(pos >= 1 && pos < 7 ? pos + 6 * branch : pos + 6);
}

bool LogicClientConfig::OnLoadSkill() {
    // Every skill row needs its template, so without that table the load stops before it drops the
    // old index.
    if (!GetTable("SkillTemplate")) return false;
    m_Index->skills = {};
    // The cached lists of skills by cooldown id were joined from the index that has just been
    // emptied.
    m_Index->m_CDIDBySkillIDList.clear();
    const TablePtr skills = GetSkillTB(), more = GetSkillTB2();
    // The order matters: where LoadParseSkill lets the first entry win, rows of the first table
    // come before those of the second.
    for (const TablePtr& table : {skills, more})
        for (const RowPtr& row : CountedRows(table)) LoadParseSkill(row);
    return skills || more;
}

// Files one skill row under all its keys. A row without a usable id or template is left out of
// every index. Position, branch and job come from the template, rune and combo data from the row
// itself.
void LogicClientConfig::LoadParseSkill(const RowPtr& row) {
    Indexes::Skills& index = m_Index->skills;
    const auto skill = static_cast<std::uint32_t>(row->GetInt("ID", -1));
    const std::int32_t templateId = row->GetInt("TemplateID", -1);
    const RowPtr skillTemplate = skill == invalidId || templateId == -1 ? nullptr : GetSkillTemplateConf(templateId);
    if (!skillTemplate) return;
    index.m_SkillTemplateConfListBySkillID[skill] = skillTemplate;
    index.m_SkillTemplateSkillList[templateId].push_back(skill);

    const std::int32_t runeQuality = row->GetInt("RuneQuality", 0), runeId = row->GetInt("RuneID", 0);
    const auto pos = static_cast<std::uint8_t>(skillTemplate->GetInt("Pos", -1));
    const auto branch = static_cast<std::uint8_t>(skillTemplate->GetInt("Branch", -1));
    const std::int32_t job = skillTemplate->GetInt("Role", 0);

    // Maps the item in the first compose cost entry to the rune. Only rows of rune quality 0
    // count, and a later row with the same item replaces the earlier one.
    if (const DBCPtr cost = row->GetSubFirstDBC("ComposeCost"); cost && runeQuality == 0 && runeId != 0)
        index.m_RuneItemID2SkillID[cost->GetArg(0, 0)] = runeId;

    // A skill has one successor: the first that names it. A skill that stands in the tables twice keeps its first
    // predecessor.
    const std::uint32_t pre = row->GetSubUINT("PreCheck", "CHECK_PRE_SKILL", invalidId);
    // The order of the tests keeps both directions in step: the predecessor is noted only if pre
    // has no successor yet, and the successor only if the predecessor was really added.
    if (pre != invalidId && !index.m_NextSkillCollection.contains(pre) &&
        index.m_PreSkillCollection.try_emplace(skill, pre).second) {
        index.m_NextSkillCollection.emplace(pre, skill);
        // Walks the links filed so far. With 10 before 11 before 12 in table order, skill 11 gets
        // 10 as its first, and so does 12. If the row of 12 comes before that of 11, it gets 11.
        const std::uint32_t first = FirstPreSkill(pre);
        index.m_FirstSkillCollection.emplace(skill, first == invalidId ? pre : first);
    }

    if (const auto slot = SlotOf(branch, pos)) index.m_SkillSlotPosConfList[skill] = *slot;

    if (runeQuality == 0 && skillTemplate->GetSubInt("Option", "[初始技能]", 0) != 0) {
        index.m_AllSkillInit.insert(skill);
        // Positions 3 to 6 of the two branches also go into a list by job and branch. The list by
        // exact position below takes any position.
        if (pos >= 3 && pos < 7 && branch <= 1) AddOnce(index.m_InitUsualSkillByJob[job][branch], skill);
        AddOnce(index.m_InitSkillByJobBranchPos[PosKey(job, branch, pos)], skill);
    }
    if (skillTemplate->GetInt("SubType", -1) == SkillInfo::RuneType) {
        const auto rune = static_cast<std::uint32_t>(runeId);
        // The common list holds rune ids, not skill ids, and rows that share a RuneID add it once.
        if (IsSkillPosCommonSkill(pos)) AddOnce(index.m_CommonSkillList, rune);
        AddOnce(index.m_RuneSkillIDByJobBranchPos[PosKey(job, branch, pos)], skill);
        AddOnce(index.m_RuneIDByJobBranchPos[PosKey(job, branch, pos)], rune);
    }
    if (const DBCPtr actions = row->GetSubFirstDBC("SkillAction")) {
        // The last action that is not -1 wins: 5, -1, 7 gives 7.
        for (const std::int32_t action : actions->IntArray)
            if (action != -1) index.m_SkillActionList[skill] = action;
    }
}

RowPtr LogicClientConfig::GetSkillConf(std::uint32_t skillId) {
    const auto key = static_cast<std::int32_t>(skillId);
    const RowPtr row = GetRow("Skill", key);
    // The second table is asked only if the first has no such row, so an id in both resolves to
    // the first.
    return row ? row : GetRow("Skill2", key);
}
RowPtr LogicClientConfig::GetSkillTemplateConf(std::int32_t templateId) { return GetRow("SkillTemplate", templateId); }

RowPtr LogicClientConfig::GetSkillTemplateConfBySkillID(std::uint32_t skillId) {
    TryInitGetFunc(GET_FUNC::GetSkillTemplateConfBySkillID);
    return Indexes::Get(m_Index->skills.m_SkillTemplateConfListBySkillID, skillId);
}
const LogicClientConfig::IDList* LogicClientConfig::GetSkillTemplateSkillList(std::int32_t templateId) {
    TryInitGetFunc(GET_FUNC::GetSkillTemplateSkillList);
    return Indexes::Find(m_Index->skills.m_SkillTemplateSkillList, templateId);
}

std::uint32_t LogicClientConfig::GetPreSkill(std::uint32_t skillId, std::uint32_t defaultId) {
    TryInitGetFunc(GET_FUNC::GetPreSkill);
    return Indexes::Get(m_Index->skills.m_PreSkillCollection, skillId, defaultId);
}
std::uint32_t LogicClientConfig::GetNextSkill(std::uint32_t skillId, std::uint32_t defaultId) {
    TryInitGetFunc(GET_FUNC::GetNextSkill);
    return Indexes::Get(m_Index->skills.m_NextSkillCollection, skillId, defaultId);
}
std::uint32_t LogicClientConfig::FirstPreSkillID(std::uint32_t skillId) {
    TryInitGetFunc(GET_FUNC::FirstPreSkillID);
    return Indexes::Get(m_Index->skills.m_FirstSkillCollection, skillId, invalidId);
}
// Follows the predecessors to the start of the chain, and gives invalidId if the skill has none.
// In a ring, or a chain of more than 50 links, it returns the skill reached after 50 steps.
std::uint32_t LogicClientConfig::FirstPreSkill(std::uint32_t skillId) {
    std::uint32_t first = invalidId;
    for (int steps = 0; steps < 50; ++steps) { // a chain may be a ring
        skillId = GetPreSkill(skillId, invalidId);
        if (skillId == invalidId) break;
        first = skillId;
    }
    return first;
}
// Picks the skill to use when skillId is asked for and lastSkillId was used before. If the last
// skill has a successor whose chain starts at skillId, that successor is returned, else skillId.
// With the chain 10, 11, 12, asking for 10 after 10 gives 11, after 11 gives 12, and after 12
// gives 10 again. A last skill from another chain also gives 10.
std::uint32_t LogicClientConfig::LoadUseSkillID(std::uint32_t skillId, std::uint32_t lastSkillId) {
    if (skillId == invalidId) return skillId;
    const std::uint32_t next = GetNextSkill(lastSkillId, invalidId);
    if (next == invalidId) return skillId;
    // A later row may have put others before the first skill that was noted.
    return FirstPreSkillID(next) == skillId || FirstPreSkill(next) == skillId ? next : skillId;
}

const SkillSlotPosConf* LogicClientConfig::GetSkillSlotPosConf(std::uint32_t skillId) {
    TryInitGetFunc(GET_FUNC::GetSkillSlotPosConf);
    return Indexes::Find(m_Index->skills.m_SkillSlotPosConfList, skillId);
}
std::int32_t LogicClientConfig::GetSkillActionBySkillID(std::uint32_t skillId) {
    TryInitGetFunc(GET_FUNC::GetRuneSkillIDByJobBranchPos);
    return Indexes::Get(m_Index->skills.m_SkillActionList, skillId, -1);
}
const LogicClientConfig::IDList& LogicClientConfig::GetCommonSkills() {
    TryInitGetFunc(GET_FUNC::GetCommonSkills);
    return m_Index->skills.m_CommonSkillList;
}
bool LogicClientConfig::HaveInitSkill(std::uint32_t skillId) {
    TryInitGetFunc(GET_FUNC::HaveInitSkill);
    return m_Index->skills.m_AllSkillInit.contains(skillId);
}
// The inner map is keyed by branch, and only 0 and 1 occur in it.
const LogicClientConfig::Map<std::int32_t, LogicClientConfig::IDList>*
LogicClientConfig::GetInitUsualSkillByJob(std::int32_t job) {
    TryInitGetFunc(GET_FUNC::GetInitUsualSkillByJob);
    return Indexes::Find(m_Index->skills.m_InitUsualSkillByJob, job);
}
const LogicClientConfig::IDList* LogicClientConfig::GetInitSkillByJobBranchPos(std::int32_t job, std::uint8_t branch,
                                                                               std::uint8_t pos) {
    TryInitGetFunc(GET_FUNC::GetInitSkillByJobBranchPos);
    return Indexes::Find(m_Index->skills.m_InitSkillByJobBranchPos, PosKey(job, branch, pos));
}
const LogicClientConfig::IDList* LogicClientConfig::GetRuneSkillIDByJobBranchPos(std::int32_t job, std::uint8_t branch,
                                                                                 std::uint8_t pos) {
    TryInitGetFunc(GET_FUNC::GetRuneSkillIDByJobBranchPos);
    return Indexes::Find(m_Index->skills.m_RuneSkillIDByJobBranchPos, PosKey(job, branch, pos));
}
const LogicClientConfig::IDList* LogicClientConfig::GetRuneIDByJobBranchPos(std::int32_t job, std::uint8_t branch,
                                                                            std::uint8_t pos) {
    TryInitGetFunc(GET_FUNC::GetRuneIDByJobBranchPos);
    return Indexes::Find(m_Index->skills.m_RuneIDByJobBranchPos, PosKey(job, branch, pos));
}

bool LogicClientConfig::OnLoadSkillTemplate() {
    const TablePtr table = GetTable("SkillTemplate");
    if (!table) return false;
    auto& index = m_Index->m_CDIDSkillTemplateList;
    index.clear();
    // The joined lists depend on the templates as well as on the skills, so they are dropped here
    // too.
    m_Index->m_CDIDBySkillIDList.clear();
    for (const RowPtr& row : table->AllData()) {
        const std::int32_t id = row->GetInt("ID", -1), cd = row->GetInt("CDID1", -1);
        if (id != -1 && cd != -1) index[cd].push_back(id);
    }
    return true;
}
const LogicClientConfig::IntList* LogicClientConfig::GetCDIDSkillTemplateList(std::int32_t cdId) {
    TryInitGetFunc(GET_FUNC::GetCDIDSkillTemplateList);
    return Indexes::Find(m_Index->m_CDIDSkillTemplateList, cdId);
}
// Collects the skills of all templates that share a cooldown id and keeps the joined list for the
// next call. Null means that no template has this id; templates without skills give an empty list,
// which is cached as well.
const LogicClientConfig::IDList* LogicClientConfig::GetCDIDSkillList(std::int32_t cdId) {
    const IntList* templates = GetCDIDSkillTemplateList(cdId);
    if (!templates) return nullptr;
    // OnLoadSkill empties the cached answers, so the skill index has to be ready before one is
    // looked up or stored.
    TryInitGetFunc(GET_FUNC::GetSkillTemplateSkillList);
    auto& answers = m_Index->m_CDIDBySkillIDList;
    if (const IDList* known = Indexes::Find(answers, cdId)) return known;
    IDList skills;
    for (const std::int32_t id : *templates)
        if (const IDList* list = GetSkillTemplateSkillList(id)) skills.insert(skills.end(), list->begin(), list->end());
    return &(answers[cdId] = std::move(skills));
}
std::int32_t LogicClientConfig::GetCDIDBySkillID(std::uint32_t skillId) {
    const RowPtr skillTemplate = GetSkillTemplateConfBySkillID(skillId);
    return skillTemplate ? skillTemplate->GetInt("CDID1", -1) : -1;
}

bool LogicClientConfig::OnLoadEffect() {
    Indexes::Effects& index = m_Index->effects = {};
    const TablePtr effects = GetEffectTB(), more = GetEffectTB2();
    // Both maps are plain assignments, so for a repeated id the second table replaces the first,
    // unlike the lookup in GetSkillConf.
    for (const TablePtr& table : {effects, more}) {
        if (!table) continue;
        for (const RowPtr& row : table->AllData()) {
            const auto id = static_cast<std::uint16_t>(row->GetInt("ID", 65535));
            const std::int32_t tableId = row->GetInt("TableID", -1);
            // 65535 marks a missing effect id and is also what GetEffectID returns for an unknown
            // table id, so no row may be filed under it.
            if (tableId == -1 || id == 65535) continue;
            index.m_EffectIDList[tableId] = id;
            index.m_EffectConfList[id] = row;
        }
    }
    return effects || more;
}
std::uint16_t LogicClientConfig::GetEffectID(std::int32_t effectTableId) {
    TryInitGetFunc(GET_FUNC::GetEffectID);
    return Indexes::Get(m_Index->effects.m_EffectIDList, effectTableId, 65535);
}
RowPtr LogicClientConfig::GetEffectConf(std::uint16_t effectId) {
    TryInitGetFunc(GET_FUNC::GetEffectConf);
    return Indexes::Get(m_Index->effects.m_EffectConfList, effectId);
}

} // namespace ClientLogic
