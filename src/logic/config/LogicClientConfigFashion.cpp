#include "logic/config/ConfigIndexes.h"
#include "logic/records/items/FashionRecords.h"

namespace ClientLogic {

bool LogicClientConfig::OnLoadFashion() {
    Indexes::Fashions& index = m_Index->fashions = {};
    const TablePtr fashions = GetItemFashionTB(), intensifies = GetItemFashionIntensifyTB();
    if (!fashions || !intensifies) return false;

    std::unordered_map<std::int32_t, Map<std::int32_t, RowPtr>> levels; // by group; the first row of a level stays
    for (const RowPtr& row : intensifies->AllData())
        levels[row->GetInt("IntensifyID", -1)].TryAdd(row->GetInt("Level", -1), row);

    for (const RowPtr& row : fashions->AllData()) {
        const std::int32_t id = row->GetInt("FashionID", -1);
        const std::uint8_t job = row->GetByte("Role", 255);
        if (id == -1) continue;
        if (job != 255) index.m_FashionItemList[job].TryAdd(id, std::make_shared<FashionInfo>(row));
        auto& own = index.m_FashionLevelList[id];
        for (const auto& [level, levelRow] : levels[row->GetInt("IntensifyID", -1)]) own.TryAdd(level, levelRow);
    }
    return true;
}

const LogicClientConfig::Map<std::int32_t, std::shared_ptr<FashionInfo>>*
LogicClientConfig::GetFashionItemByJob(std::uint8_t job) {
    TryInitGetFunc(GET_FUNC::GetFashionItemByJob);
    return Indexes::Find(m_Index->fashions.m_FashionItemList, job);
}

const LogicClientConfig::Map<std::int32_t, RowPtr>* LogicClientConfig::GetFashionLevelList(std::int32_t fashionId) {
    TryInitGetFunc(GET_FUNC::GetFashionLevelList);
    return Indexes::Find(m_Index->fashions.m_FashionLevelList, fashionId);
}

} // namespace ClientLogic
