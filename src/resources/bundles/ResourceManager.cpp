#include "resources/bundles/ResourceManager.h"

namespace Com::Res {

void ResourceManager::InitResData(const ClientLogic::TablePtr& table) {
    m_ResData.clear();
    if (!table) return;
    for (const ClientLogic::RowPtr& row : table->AllData())
        m_ResData[row->FirstInt()] = {row->GetByte("CacheType", 0), row->GetInt("Priority", 0)};
}

const ResData* ResourceManager::GetResData(int id) const {
    const auto found = m_ResData.find(id);
    return found == m_ResData.end() ? nullptr : &found->second;
}

} // namespace Com::Res
