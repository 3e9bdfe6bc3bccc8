#pragma once

#include "world/framework/LogicObject.h"

/// Bullets, areas and the other short-lived objects of a fight.
class MagicObjectManager : public LogicObject {};
