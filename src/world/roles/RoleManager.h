#pragma once

#include "world/framework/LogicObject.h"
#include "world/roles/Role.h"

/// The roles of the local world.
class RoleManager : public LogicObject {
public:
    /// The role of the main player, or none.
    const base::Ref<Player>& Current() const { return mCurrentPlayer; }
    void SetCurrent(Player* player) { mCurrentPlayer = player; }

private:
    base::Ref<Player> mCurrentPlayer;
};
