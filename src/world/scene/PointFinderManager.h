#pragma once

#include "world/framework/LogicObject.h"

/// The paths of the local world.
class PointFinderManager : public LogicObject {};
