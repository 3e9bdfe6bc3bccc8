#include "logic/config/ConfigIndexes.h"

namespace ClientLogic {

namespace {

std::uint8_t QualityOf(const RowPtr& row) { return static_cast<std::uint8_t>(row->GetInt("Quality", -1)); }

} // namespace

void LogicClientConfig::Indexes::StarLists::Load(const TablePtr& table) {
    if (!table) return;
    for (const RowPtr& row : table->AllData()) {
        const std::uint8_t quality = row->GetByte("Quality", 255);
        if (quality != 255 && row->GetByte("Star", 255) != 255)
            groups[row->GetInt("GroupID", -1)][quality].push_back(row);
    }
}

const RowList* LogicClientConfig::Indexes::StarLists::Find(std::int32_t group, std::uint8_t quality) const {
    const auto* qualities = Indexes::Find(groups, group);
    return qualities ? Indexes::Find(*qualities, quality) : nullptr;
}

// Qualities count from 0 without gaps: one that is not below their number is not reached yet.
RowPtr LogicClientConfig::Indexes::StarLists::Find(std::int32_t group, std::uint8_t quality, std::uint8_t star) const {
    const RowList* stars = Find(group, quality);
    return stars && quality < groups.at(group).size() && star < stars->size() ? (*stars)[star] : nullptr;
}

bool LogicClientConfig::OnLoadHorse() {
    Indexes::Horses& index = m_Index->horses = {};
    const TablePtr horses = GetItemHorseTB();
    if (!horses) return false;
    for (const RowPtr& row : horses->AllData()) {
        const std::int32_t group = row->GetInt("StarUpGroupID", -1), type = row->GetInt("Type", -1);
        const std::uint8_t quality = QualityOf(row);
        if (group == -1 || type < 0 || type >= 5 || quality == 255) continue;
        const auto slot = static_cast<std::size_t>(type);
        if (!index.m_HorseSkillList[slot] && row->GetSubFirstDBC("PassiveSkillList"))
            index.m_HorseSkillList[slot] = row;
        index.m_HorseQualityList[slot][Indexes::Pair(group, quality)].push_back(row);
    }
    index.m_HorseStarUpList.Load(GetItemFashionStarUpTB());
    for (int i = 0; i < 50; ++i) index.m_HorseStarUpList.Load(GetItemHorseStarUpTB(std::to_string(i)));
    return true;
}

bool LogicClientConfig::OnLoadWishStarUp() {
    m_Index->m_WishStarUpList = {};
    const TablePtr table = GetWishStarUpTB();
    m_Index->m_WishStarUpList.Load(table);
    return table != nullptr;
}

TablePtr LogicClientConfig::GetItemHorseStarUpTB(ConfigText key) {
    return key ? GetTable("ItemHorseStarUp" + std::string(*key)) : nullptr;
}

RowPtr LogicClientConfig::GetHorseStarUpConf(std::int32_t group, std::uint8_t quality, std::uint8_t star) {
    TryInitGetFunc(GET_FUNC::GetHorseStarUpConf);
    return m_Index->horses.m_HorseStarUpList.Find(group, quality, star);
}
RowPtr LogicClientConfig::GetHorseStarUpConf(std::int32_t horseId, std::uint8_t star) {
    const RowPtr horse = GetRow("ItemHorse", horseId);
    return horse ? GetHorseStarUpConf(horse->GetInt("StarUpGroupID", -1), QualityOf(horse), star) : nullptr;
}

std::int32_t LogicClientConfig::GetHorseMaxStar(std::int32_t group, std::uint8_t quality) {
    TryInitGetFunc(GET_FUNC::GetHorseMaxStar);
    const RowList* stars = m_Index->horses.m_HorseStarUpList.Find(group, quality);
    return stars ? static_cast<std::int32_t>(stars->size()) - 1 : 0;
}
std::int32_t LogicClientConfig::GetHorseMaxStar(std::int32_t horseId) {
    const RowPtr horse = GetRow("ItemHorse", horseId);
    return horse ? GetHorseMaxStar(horse->GetInt("StarUpGroupID", -1), QualityOf(horse)) : 0;
}

std::int32_t LogicClientConfig::GetHorseMaxQuality(std::int32_t horseId) {
    TryInitGetFunc(GET_FUNC::GetHorseMaxQuality);
    const auto* qualities = Indexes::Find(m_Index->horses.m_HorseStarUpList.groups, GetItemHorseGroupID(horseId));
    return qualities ? static_cast<std::int32_t>(qualities->size()) - 1 : 0;
}

const RowList* LogicClientConfig::GetItemHorseQualityConfList(std::int32_t group, std::uint8_t horseType,
                                                              std::uint8_t quality) {
    TryInitGetFunc(GET_FUNC::GetItemHorseQualityConfList);
    const auto& types = m_Index->horses.m_HorseQualityList;
    return horseType < types.size() ? Indexes::Find(types[horseType], Indexes::Pair(group, quality)) : nullptr;
}

RowPtr LogicClientConfig::GetItemHorseBaseConfig(std::uint8_t horseType) {
    TryInitGetFunc(GET_FUNC::GetItemHorseBaseConfig);
    const auto& types = m_Index->horses.m_HorseSkillList;
    return horseType < types.size() ? types[horseType] : nullptr;
}

std::int32_t LogicClientConfig::GetItemHorseGroupID(std::int32_t horseId) {
    const RowPtr horse = GetRow("ItemHorse", horseId);
    return horse ? horse->GetInt("StarUpGroupID", -1) : -1;
}
std::uint8_t LogicClientConfig::GetItemHorseQuality(std::int32_t horseId) {
    const RowPtr horse = GetRow("ItemHorse", horseId);
    return horse ? QualityOf(horse) : 255;
}

RowPtr LogicClientConfig::GetWishStarUpConf(std::int32_t group, std::uint8_t quality, std::uint8_t star) {
    TryInitGetFunc(GET_FUNC::GetWishStarUpConf);
    return m_Index->m_WishStarUpList.Find(group, quality, star);
}
RowPtr LogicClientConfig::GetWishStarUpConf(std::int32_t wishId, std::uint8_t star) {
    const RowPtr wish = GetRow("Wish", wishId);
    return wish ? GetWishStarUpConf(wish->GetInt("StarUpGroupID", -1), QualityOf(wish), star) : nullptr;
}

} // namespace ClientLogic
