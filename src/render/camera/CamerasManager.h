#pragma once

#include "world/framework/LogicObject.h"

/// The cameras of the game.
class CamerasManager : public LogicObject {};
