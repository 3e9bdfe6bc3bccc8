/*
 * Fills the skill records, either from a live skill instance or from the cells of a table row,
 * which are read strictly in the order of the columns.
 */
#include "world/skills/SkillRecords.h"

#include "resources/tables/TextCells.h"
#include "world/skills/RoleSkillInstance.h"

namespace {

template<class... T>
bool ReadAll(std::span<const std::string> columns, T&... values) {
    // Counted before anything is read, so a short row leaves the record as it was.
    // RoleSkillUpgrade needs 4 cells: 3 give false, and a fifth is ignored.
    if (columns.size() < sizeof...(T)) return false;
    TextCells(columns).Read(values...);
    return true;
}

} // namespace

void SkillUIInfo::SetFromData(const RoleSkillInstance& instance) {
    const SkillBaseData& row = instance.BaseData();
    id = row.id;
    index = instance.Index();
    level = instance.Level();
    energyCost = row.energyCost;
    description = row.description;
    // Att() is asked only if the row has attValue; otherwise both lists are empty.
    values = nextLevelValues = row.attValue.empty() ? std::vector<float>() : instance.Att()->Values();
}

void SkillLevelUpData::Read(std::span<const std::string> columns) {
    TextCells cells(columns);
    cells.Read(id);
    // All cells after the id are values: "7", "1.5", "2" give id 7 and two values. Clearing first
    // lets a record be read again.
    for (values.clear(); !cells.IsAtEnd();) cells.Read(values.emplace_back());
}

bool RoleSkillFightData::ReadLine(std::span<const std::string> columns) {
    return ReadAll(columns, ID, LevelUp, FLevelUp, FStarUp, FqualityUp);
}

bool RoleSkillInfoData::ReadLine(std::span<const std::string> columns) {
    return ReadAll(columns, id, attribute, initiative, index, valueIndex, fuwen, startSkill, requestLevel);
}

bool RoleSkillUpgrade::ReadLine(std::span<const std::string> columns) {
    return ReadAll(columns, level, coin, itemID, num);
}
