#pragma once

#include "base/Math.h"
#include "logic/config/ConfigFwd.h"
#include "presentation/objects/InterfaceController.h"

namespace Engine {

/// Stand-in: the areas of a map, and the one that the main player is in. No map has any yet.
class TriggerController : public InterfaceController<Common::IGrawGizmosObject> {
public:
    int CurrentPlayerAreaID() const { return -1; }
    /// Null outside of all areas.
    ClientLogic::RowPtr CurrentAreaConf() const { return nullptr; }
    /// -1 for an area that names none.
    int GetCurrentAreaSearchRange() const { return -1; }
    /// The scene's id of the transmission area there; 0 for none.
    int GetTransAreaID(base::Vec3 /*pos*/, float /*radius*/) const { return 0; }
};

} // namespace Engine
