#include "world/scene/ScenesManager.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/support/SafeID.h"

void ScenesManager::CloseMapByUintID(std::uint32_t scn_id, bool /*changeScene*/) {
    if (IsEnterLineScene) return;
    const int id = ClientLogic::SafeID<std::uint16_t, std::uint32_t>(scn_id).GetID();
    const auto table = ClientLogic::LogicClientConfig::Instance()->GetTable("Scene");
    const ClientLogic::RowPtr row = table ? table->GetRow(id) : nullptr;
    if (!row) return;
    mapInfo = {.ID = id, .BgSound = row->GetInt("BgSound", 0), .IsServerMap = row->GetBool("IsServerMap", false)};
}
