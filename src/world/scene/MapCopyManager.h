#pragma once

#include "base/Variant.h"
#include "common/framework/EventDefine.h"
#include "common/framework/LogicObject.h"

/// Stand-in: the copy map that the player is in: a dungeon of its own, whose reward the server gives.
class MapCopyManager : public LogicObject {
public:
    enum class CopyState { None = 0, Entering = 1, Entered = 2, Leave = 3, Finsh = 4, Reward = 5 };

    CopyState GetCopyState() const { return copyState; }
    void Clear() { copyState = CopyState::None; }
    /// Asks for the reward.
    void FinshCopyMap();
    /// A kind, then perhaps a place and an angle. The kinds 2 and 4 finish the map.
    void OnCopyMapMsg(EventDefine id, const base::VariantList& param);

private:
    CopyState copyState = CopyState::None;
};
