#pragma once

#include "logic/config/ConfigFwd.h"
#include "logic/support/EventBox.h"

namespace Client {

/// Unique ids; the invalid one for no target.
struct TargetChangeArgs : ClientLogic::Args {
    std::uint32_t old = 0xFFFFFFFF;
    std::uint32_t current = 0xFFFFFFFF;
};

struct EnterAreaArgs : ClientLogic::Args {
    int exitArea = 0; // 0 for none
    int enterArea = 0;
    ClientLogic::RowPtr enterAreaConfig;
    bool isFirstEnter = false; // the player was in no area before
};

} // namespace Client
