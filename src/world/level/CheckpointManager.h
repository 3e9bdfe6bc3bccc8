#pragma once

#include "common/framework/LogicObject.h"

/// Stand-in: the level scripts of the present map.
class CheckpointManager : public LogicObject {};
