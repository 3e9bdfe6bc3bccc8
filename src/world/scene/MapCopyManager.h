#pragma once

#include "world/framework/LogicObject.h"

/// The copy map that the player is in.
class MapCopyManager : public LogicObject {};
