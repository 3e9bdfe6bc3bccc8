#pragma once

#include "world/framework/LogicObject.h"

/// The visual effects of the local world.
class EffectManager : public LogicObject {};
