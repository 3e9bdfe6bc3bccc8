#include "logic/config/ConfigIndexes.h"

namespace ClientLogic {

bool LogicClientConfig::OnLoadGuildBuild() {
    auto& index = m_Index->m_GuildBuildList;
    index.clear();
    const TablePtr table = GetTable("GuildBuild");
    for (const RowPtr& row : CountedRows(table)) {
        const auto type = static_cast<std::uint8_t>(row->GetInt("BuildType", -1));
        const auto level = static_cast<std::uint8_t>(row->GetInt("BuildLevel", -1));
        index[Indexes::Pair(type, level)] = row;
    }
    return table != nullptr;
}

RowPtr LogicClientConfig::GetGuildBuild(std::uint16_t buildType, std::uint16_t level) {
    TryInitGetFunc(GET_FUNC::GetGuildBuild);
    return Indexes::Get(m_Index->m_GuildBuildList, Indexes::Pair(buildType, level));
}

bool LogicClientConfig::OnLoadGuildProp() {
    auto& index = m_Index->m_GuildPropConfList;
    const TablePtr table = GetGuildPropTB();
    if (!table) return false;
    for (const RowPtr& row : table->AllData()) {
        const std::uint8_t group = row->GetByte("GroupID", 255);
        const std::int32_t level = row->GetInt("Level", -1);
        if (group != 255 && level != -1) index[group].try_emplace(level, row);
    }
    return true;
}

RowPtr LogicClientConfig::GetGuildPropConfig(std::int32_t group, std::int32_t level) {
    TryInitGetFunc(GET_FUNC::GetGuildPropConfig);
    const auto* levels = m_Index->m_GuildPropConfList.Find(group);
    return levels ? Indexes::Get(*levels, level) : nullptr;
}

LogicClientConfig::IntList LogicClientConfig::GetGuildPropIDList() {
    TryInitGetFunc(GET_FUNC::GetGuildPropIDList);
    IntList groups;
    for (const auto& [group, levels] : m_Index->m_GuildPropConfList) groups.push_back(group);
    return groups;
}

bool LogicClientConfig::OnLoadLevel() {
    Indexes::Levels& index = m_Index->levels = {};
    const TablePtr table = GetLevelTB();
    if (!table) return false;
    std::int32_t position = -1;
    for (const RowPtr& row : table->AllData()) {
        ++position;
        const std::int32_t level = row->GetInt("Level", -1);
        if (level == -1) continue;
        for (const DBCKeyValue& title : row->GetDBCList("RewardTitleSet"))
            if (title.IntValue != -1) index.m_CampTitleList[title.IntValue] = row->GetInt("HonorPoint", -1);
        for (const DBCKeyValue& box : row->GetDBCList("EquipBoxRandPropID"))
            index.m_EquipBoxStarRandPropConfList[Indexes::Pair(level, box.KeyInt)] = box.IntValue;
        if (row->GetDBCList("ExchangeAccCost")) index.m_MaxExchangeAccCostIndex = position;
        if (row->GetDBCList("ExchangeGoldCost")) index.m_MaxExchangeGoldCostIndex = position;
    }
    return true;
}

RowPtr LogicClientConfig::GetLevelConfig(std::uint32_t level) {
    return level == 0xFFFFFFFF ? nullptr : GetRow("Level", static_cast<std::int32_t>(level));
}
std::int32_t LogicClientConfig::GetCampTitleUpLimit(std::int32_t titleId) {
    TryInitGetFunc(GET_FUNC::GetCampTitleUpLimit);
    return Indexes::Get(m_Index->levels.m_CampTitleList, titleId, -1);
}
std::int32_t LogicClientConfig::GetMaxExchangeAccCostCount() {
    TryInitGetFunc(GET_FUNC::GetMaxExchangeAccCostCount);
    return m_Index->levels.m_MaxExchangeAccCostIndex;
}
std::int32_t LogicClientConfig::GetMaxExchangeGoldCostCount() {
    TryInitGetFunc(GET_FUNC::GetMaxExchangeGoldCostCount);
    return m_Index->levels.m_MaxExchangeGoldCostIndex;
}

bool LogicClientConfig::OnLoadPlayer() {
    return Indexes::LoadPairs(GetPlayerTB(), "Role", "Branch", m_Index->m_PlayerList);
}
RowPtr LogicClientConfig::GetPlayerConfig(std::int32_t role, std::int32_t branch) {
    TryInitGetFunc(GET_FUNC::GetPlayerConfig);
    return Indexes::Get(m_Index->m_PlayerList, Indexes::Pair(role, branch));
}

RowPtr LogicClientConfig::GetVipDataByVipLevel(std::int32_t vipLevel) { return GetRow("Vip", vipLevel); }

bool LogicClientConfig::OnLoadDailyGrow() {
    auto& days = m_Index->m_DailyQuestList = {};
    const TablePtr table = GetDailyGrowTB();
    if (!table) return false;
    for (const RowPtr& row : table->AllData()) {
        const std::int32_t day = row->GetInt("Day", -1);
        if (day >= 0 && day < 7) days[static_cast<std::size_t>(day)].push_back(row);
    }
    return true;
}

const RowList* LogicClientConfig::GetDailyQuestList(std::int32_t day) {
    TryInitGetFunc(GET_FUNC::GetDailyQuestList);
    return day >= 0 && day < 7 ? &m_Index->m_DailyQuestList[static_cast<std::size_t>(day)] : nullptr;
}

} // namespace ClientLogic
