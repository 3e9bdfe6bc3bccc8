#pragma once

#include "app/foundation/Singleton.h"
#include "logic/config/ConfigTable.h"

#include <unordered_map>

namespace Com::Res {

/// How a resource is treated, from the table "Resource".
struct ResData {
    std::uint8_t ResCacheType = 0;
    int LoadPriority = 0;
};

class ResourceManager : public Common::Singleton<ResourceManager> {
public:
    /// Replaces what was known. The table may be null.
    void InitResData(const ClientLogic::TablePtr& table);
    /// Null for an unknown resource.
    const ResData* GetResData(int id) const;

private:
    std::unordered_map<int, ResData> m_ResData;
};

} // namespace Com::Res
