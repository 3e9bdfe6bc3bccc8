// What fashions answer from the configuration.

#include "logic/config/LogicClientConfig.h"
#include "logic/records/FashionRecords.h"

namespace ClientLogic {

// Answers -1 without a configuration row, and hands the same -1 to the row as its fallback.
int32_t FashionInfo::GetInt(const char* column) const { return m_config ? m_config->GetInt(column, -1) : -1; }

std::string_view FashionInfo::GetDescription() const {
    return m_config ? m_config->GetString("Description").value_or("") : "";
}

// 255 stands for no role given, both without a row and as the row's fallback.
uint8_t FashionInfo::GetRoleType() const { return m_config ? m_config->GetByte("Role", 255) : 255; }

DBCList FashionInfo::GetPropSet() const { return m_config ? m_config->GetDBCList("PropSet") : DBCList(); }

DBCList FashionInfo::GetLcokConditionSet() const { return m_config ? m_config->GetDBCList("ConditionSet") : DBCList(); }

int32_t FashionInfo::GetMaxLevel() const {
    // Looks the levels up by FashionID and not through m_config, so the count doesn't depend on
    // that pointer; no list means 0.
    const auto* levels = LogicClientConfig::Instance()->GetFashionLevelList(FashionID);
    return levels ? static_cast<int32_t>(levels->size()) : 0;
}

} // namespace ClientLogic
