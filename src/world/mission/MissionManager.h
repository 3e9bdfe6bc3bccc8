#pragma once

#include "world/framework/LogicObject.h"

/// The missions of the local world.
class MissionManager : public LogicObject {};
