#pragma once

#include "common/framework/LogicObject.h"
#include "logic/objects/ClientPlayer.h"
#include "world/roles/Role.h"

#include <memory>

/// Stand-in: the roles of the local world. So far there is only the main player's.
class RoleManager : public LogicObject {
public:
    /// The role of the main player, or none.
    const base::Ref<Player>& Current() const { return mCurrentPlayer; }
    void SetCurrent(Player* player) { mCurrentPlayer = player; }
    /// Makes the main player's role anew, unless it is the same character with the same job.
    void UpdateMainPlayer(const ClientLogic::ClientMainPlayer& mainPlayer);

    /// For a main player of whom the server has not told yet, as one who was just created.
    ClientLogic::ClientMainPlayer m_TempClientMainPlayer;

private:
    void CreatMainPlayer(const ClientLogic::ClientMainPlayer& playerInfo);

    std::unique_ptr<MainPlayer> mainPlayer_;
    base::Ref<Player> mCurrentPlayer;
};
