/*
 * Derives two look-ups from configuration tables: the carnival of a festival type, and the reward
 * row for a place in a ranking. Their getters call TryInitGetFunc first, so that the loader has
 * filled its index in m_Index before they read it. The other two getters fetch rows directly by
 * key.
 */
#include "logic/config/ConfigIndexes.h"

namespace ClientLogic {

bool LogicClientConfig::OnLoadFestivalCarnival() {
    auto& index = m_Index->m_FestivalIdList;
    index.clear();
    const TablePtr table = GetCarnivalTB();
    if (!table) return false;
    // The first row of a festival wins; a row without FestivalID lands under 255, as -1 is
    // narrowed to a byte.
    for (const RowPtr& row : table->AllData())
        index.try_emplace(static_cast<std::uint8_t>(row->GetInt("FestivalID", -1)), row->GetInt("ID", -1));
    return true;
}

std::int32_t LogicClientConfig::GetFestivalCarnivalId(std::uint8_t festivalType) {
    TryInitGetFunc(GET_FUNC::GetFestivalCarnivalId);
    return Indexes::Get(m_Index->m_FestivalIdList, festivalType, -1);
}
RowPtr LogicClientConfig::GetCarnivalConf(std::int32_t carnivalId) { return GetRow("Carnival", carnivalId); }
RowPtr LogicClientConfig::GetRetrieveConf(std::int32_t retrieveId) { return GetRow("Retrieve", retrieveId); }

// Each row covers the rankings up to the number in the column of the ranking's type.
bool LogicClientConfig::OnLoadRank() {
    auto& index = m_Index->m_RankRewardList = {};
    const TablePtr table = GetTable("Rank"), eternal = GetTable("Rank_2");
    if (!table) return false;
    static constexpr std::pair<std::size_t, const char*> columns[] = {{1, "MaxRanking"},
                                                                      {2, "MaxRanking2"},
                                                                      {4, "MaxCarnival0Ranking"},
                                                                      {5, "Max4V4Ranking"},
                                                                      {6, "MaxCarnival1V1Ranking"}};
    for (const RowPtr& row : table->AllData()) {
        for (const auto& [type, column] : columns)
            if (const std::int32_t last = row->GetInt(column, -1); last != -1) index[type].push_back({last, row});
    }
    // Without Rank_2 only type 7 stays empty; the other types still count as built.
    if (!eternal) return true;
    for (const RowPtr& row : eternal->AllData()) {
        // The first row without a limit ends the reading, whereas the loop above merely skips that
        // column.
        const std::int32_t last = row->GetInt("MaxCarnivalEternalRanking", -1);
        if (last == -1) break;
        index[7].push_back({last, row});
    }
    return true;
}

RowPtr LogicClientConfig::GetRandRewardList(std::int32_t rankType, std::int32_t ranking) {
    TryInitGetFunc(GET_FUNC::GetRandRewardList);
    const auto& types = m_Index->m_RankRewardList;
    if (rankType < 0 || static_cast<std::size_t>(rankType) >= types.size()) return nullptr;
    // Relies on limits ascending in table order: with 1, 3 and 10, ranking 2 gets the row of 3,
    // and 11 gets null.
    for (const auto& [last, row] : types[static_cast<std::size_t>(rankType)])
        if (last >= ranking) return row;
    return nullptr;
}

} // namespace ClientLogic
