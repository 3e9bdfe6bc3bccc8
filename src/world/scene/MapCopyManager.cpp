#include "world/scene/MapCopyManager.h"

#include "world/login/NetworkInterface.h"

void MapCopyManager::FinshCopyMap() {
    constexpr int GiveReward = 100002;
    copyState = CopyState::Finsh;
    NetworkManager::Instance().NetInterface.ClientScript_Request(GiveReward, 0, 0);
}

void MapCopyManager::OnCopyMapMsg(EventDefine /*id*/, const base::VariantList& param) {
    if (param.empty()) return;
    const std::int32_t kind = param[0].IsInteger() ? param[0].ToInt32() : 0;
    if (kind == 2 || kind == 4) FinshCopyMap();
}
