#include "world/roles/RoleBaseConfig.h"

base::Shared<PlayerMapInfo> PlayerMapConfig::GetData(int controllerType, int playerType) const {
    for (const auto& row : FindRow(data, controllerType))
        if (row && row->playerType == playerType) return row;
    return nullptr;
}
