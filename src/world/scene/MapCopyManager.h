#pragma once

#include "base/Variant.h"
#include "common/framework/EventDefine.h"
#include "common/framework/LogicObject.h"

/// The copy map that the player is in: a dungeon of its own. The client runs the fight; the server lets the player in
/// and out, and gives the reward.
class MapCopyManager : public LogicObject {
public:
    enum class CopyState { None = 0, Entering = 1, Entered = 2, Leave = 3, Finsh = 4, Reward = 5 };

    MapCopyManager();

    CopyState GetCopyState() const { return copyState; }
    /// The reward has come, and the player is still there.
    bool IsRewarded() const { return isRewarded_; }
    void Clear() { copyState = CopyState::None; }

    /// Asks for the transmission that leads there.
    void EnterCopyMap(int id);
    /// The server has sent the player there.
    void OnEnterCopyMap(int id);
    /// Any map has been loaded.
    void OnCopyMapLoaded(bool is_change_status);

    // These ask for the reward, each time that they are called.
    void FinshCopyMap();
    void OnFinshCopyMap() { FinshCopyMap(); }
    void OnStartFinshRequest(float /*pos_x*/, float /*pos_y*/, float /*pos_z*/, float /*angle*/, int /*type*/) {
        FinshCopyMap();
    }
    /// A kind, then perhaps a place and an angle. The kinds 2 and 4 finish the map.
    void OnCopyMapMsg(EventDefine id, const base::VariantList& param);

    /// The reward has come: nothing moves any more.
    void FinshReward();
    void LeaveCopyMap();

private:
    void OnShowReward();

    CopyState copyState = CopyState::None;
    bool isRewarded_ = false;
};
