/*
 * Fills the rune records from the cells of text rows, and joins a rune of the game server to its
 * row in SkillConfig. The cells are read one after the other, so the order of the arguments has to
 * be the order of the columns.
 */
#include "world/skills/FuWenData.h"

#include "resources/tables/ConfigFunction.h"
#include "resources/tables/TextCells.h"
#include "world/skills/SkillConfig.h"

void FuWenData::ReadData(std::span<const std::string> lines) {
    TextCells cells(lines);
    cells.Read(id, index, effectType, useType, icon, name, des, cost, jopType, weaponType, skillIndex, skillID,
               valueIndex, valueBase, valueLevel, valueStage, basePower);
    // The last column may be lacking; NewSkillID then keeps its value, 0 in a new row.
    if (!cells.IsAtEnd()) cells.Read(NewSkillID);
}

void ClientFuWenData::SetInfo(const ClientSkillRuneInfo& info) {
    id = static_cast<int>(info.uiSkillRuneID);
    level = info.uiSkillRuneLevel;
    starLevel = info.uiSkillRuneStar;
    quality = info.uiSkillRuneQuality;
    data = SkillConfig::Instance().GetFuWenData2(id);
}

void SkillFuWenData::ReadData(std::span<const std::string> columns) {
    TextCells cells(columns);
    cells.Read(ID, index, orignSkillID, name, icon);
    // The costs are appended below, so a second read would otherwise keep the old ones too.
    costData.clear();
    // Two pieces with a # between them give two costs, each of three numbers in the order of the
    // fields of FuWenCostData.
    if (const auto pieces = ConfigFunction::GetStringFromCombineStr(cells.Next(), "#"))
        for (const std::string& piece : *pieces) {
            const base::Shared<std::vector<int>> cost = ConfigFunction::GetIntFromCombineStr(piece);
            costData.push_back({base::At(*cost, 0), base::At(*cost, 1), base::At(*cost, 2)});
        }
    cells.Read(levelUpData);
    for (FuWenStageData& stage : stageData)
        cells.Read(stage.description, stage.changeAttType, stage.changeAttBaseValue, stage.changeAttLevelValue,
                   stage.skillID);
}
