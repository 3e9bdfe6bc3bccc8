#pragma once

#include "common/framework/LogicObject.h"

/// Stand-in: the paths of the local world.
class PointFinderManager : public LogicObject {};
