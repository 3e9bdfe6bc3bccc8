#pragma once

#include "world/framework/LogicObject.h"

/// The sounds of the local world.
class MediaManager : public LogicObject {};
