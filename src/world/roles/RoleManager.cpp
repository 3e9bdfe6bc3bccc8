#include "world/roles/RoleManager.h"

#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"

using ClientLogic::ClientMainPlayer;
using ClientLogic::Debug;

void RoleManager::UpdateMainPlayer(const ClientMainPlayer& mainPlayer) {
    if (mainPlayer_ && mainPlayer_->GetGUID() == mainPlayer.GetCharGUID() &&
        mainPlayer_->GetJobType() == mainPlayer.GetRole())
        return;
    mainPlayer_.reset();
    CreatMainPlayer(mainPlayer);
}

void RoleManager::CreatMainPlayer(const ClientMainPlayer& playerInfo) {
    const int job = playerInfo.GetRole();
    const int branch = playerInfo.GetBranch() == ClientLogic::INVALID_ID ? 0 : playerInfo.GetBranch();
    const auto row = ClientLogic::LogicClientConfig::Instance()->GetPlayerConfig(job, branch);
    if (!row) return Debug::LogWarning("player jop config is empty,cant creat player:", job, "branchType", branch);
    if (row->GetInt("Model", 0) == 0)
        return Debug::LogWarning("player local render info is empty,cant creat player:", job, "branchType", branch);
    mainPlayer_ = std::make_unique<MainPlayer>(playerInfo.GetCharGUID(), playerInfo.GetRole());
    SetCurrent(mainPlayer_.get());
}
