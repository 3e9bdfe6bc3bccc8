#include "logic/config/ConfigIndexes.h"

namespace ClientLogic {

bool LogicClientConfig::Indexes::StarUp::Load(const TablePtr& table) {
    *this = {};
    if (!table) return false;
    for (const RowPtr& row : table->AllData())
        rows[Pair(row->GetByte("Quality", 255), row->GetByte("Star", 255))] = row;
    // The highest star counts up to 5, unless the quality begins above that.
    for (std::uint8_t quality = 0; quality < maxStar.size(); ++quality) {
        std::uint8_t star = 5;
        for (int tries = 0; tries < 256; ++tries, --star) {
            if (!rows.contains(Pair(quality, star))) continue;
            maxStar[quality] = star;
            break;
        }
    }
    return true;
}

bool LogicClientConfig::OnLoadEquipStarup() { return m_Index->m_EquipStarupList.Load(GetTable("EquipStarUp")); }
bool LogicClientConfig::OnLoadHorseEquipStarup() {
    return m_Index->m_HorseEquipStarupList.Load(GetHorseEquipStarupTB());
}

bool LogicClientConfig::OnLoadEquipRandProp() {
    auto& index = m_Index->m_EquipRandPropConfList;
    index.clear();
    const TablePtr table = GetEquipRandPropTB();
    if (!table) return false;
    for (const RowPtr& row : table->AllData()) {
        const std::int32_t id = row->GetInt("ID", -1);
        const std::uint8_t role = row->GetByte("Role", 255);
        if (row->GetInt("SystemID", -1) != -1 && id != -1 && role != 255) index[Indexes::Pair(id, role)] = row;
    }
    return true;
}

bool LogicClientConfig::OnLoadEquipSuit() {
    return Indexes::LoadPairs(GetEquipSuitTB(), "Slot", "Level", m_Index->m_EquipSuitList);
}
bool LogicClientConfig::OnLoadSuitIntensify() {
    return Indexes::LoadPairs(GetSuitIntensifyTB(), "Level", "Num", m_Index->m_SuitIntensifyList);
}

RowPtr LogicClientConfig::GetEquipStarupConf(std::uint8_t quality, std::uint8_t star) {
    TryInitGetFunc(GET_FUNC::GetEquipStarupConf);
    return m_Index->m_EquipStarupList.Find(quality, star);
}
RowPtr LogicClientConfig::GetHorseEquipStarupConf(std::uint8_t quality, std::uint8_t star) {
    TryInitGetFunc(GET_FUNC::GetHorseEquipStarupConf);
    return m_Index->m_HorseEquipStarupList.Find(quality, star);
}
std::uint8_t LogicClientConfig::GetEquipStarupMaxStar(std::uint8_t quality) {
    TryInitGetFunc(GET_FUNC::GetEquipStarupMaxStar);
    return m_Index->m_EquipStarupList.MaxStar(quality);
}
std::uint8_t LogicClientConfig::GetHorseEquipStarupMaxStar(std::uint8_t quality) {
    TryInitGetFunc(GET_FUNC::GetHorseEquipStarupMaxStar);
    return m_Index->m_HorseEquipStarupList.MaxStar(quality);
}

RowPtr LogicClientConfig::GetEquipRandPropConf(std::int32_t id, std::uint8_t role) {
    TryInitGetFunc(GET_FUNC::GetEquipRandPropConf);
    return Indexes::Get(m_Index->m_EquipRandPropConfList, Indexes::Pair(id, role));
}
RowPtr LogicClientConfig::GetEquipStarRandPropConf(std::int32_t starLevel, std::int32_t boxIndex, std::uint8_t role) {
    TryInitGetFunc(GET_FUNC::GetEquipStarRandPropConf);
    const std::int32_t id =
        Indexes::Get(m_Index->levels.m_EquipBoxStarRandPropConfList, Indexes::Pair(starLevel, boxIndex), -1);
    return id == -1 ? nullptr : GetEquipRandPropConf(id, role);
}

RowPtr LogicClientConfig::GetEquipSuitConfig(std::int32_t slot, std::int32_t level) {
    TryInitGetFunc(GET_FUNC::GetEquipSuitConfig);
    return Indexes::Get(m_Index->m_EquipSuitList, Indexes::Pair(slot, level));
}
RowPtr LogicClientConfig::GetSuitIntensifyConfig(std::int32_t level, std::int32_t num) {
    TryInitGetFunc(GET_FUNC::GetSuitIntensifyConfig);
    return Indexes::Get(m_Index->m_SuitIntensifyList, Indexes::Pair(level, num));
}

} // namespace ClientLogic
