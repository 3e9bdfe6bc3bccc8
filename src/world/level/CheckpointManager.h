#pragma once

#include "world/framework/LogicObject.h"

/// The level scripts of the present map.
class CheckpointManager : public LogicObject {};
