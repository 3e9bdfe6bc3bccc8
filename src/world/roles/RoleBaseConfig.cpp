/*
 * Finds the folder of the player map tables and the row that fits a map's controller type and a
 * job.
 */
#include "world/roles/RoleBaseConfig.h"

#include "engine/device/Application.h"

// Joined as plain strings, so the result ends in a slash and a file name can follow directly.
std::string PlayerMapConfig::GetPath() {
    return engine::Application::Get().dataFolder.string() + "/_SRC/Config/ResPlayer/";
}

base::Shared<PlayerMapInfo> PlayerMapConfig::GetData(int controllerType, int playerType) const {
    // Null rows are passed over, and the first row of the job wins if there are several.
    for (const auto& row : FindRow(data, controllerType))
        if (row && row->playerType == playerType) return row;
    return nullptr;
}
