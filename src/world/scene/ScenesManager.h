#pragma once

#include "world/framework/LogicObject.h"
#include "world/scene/MapInfo.h"

/// Changes the maps.
class ScenesManager : public LogicObject {
public:
    MapInfo mapInfo; // of the present map
};
