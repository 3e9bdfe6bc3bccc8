#pragma once

#include "common/framework/LogicObject.h"
#include "world/scene/MapInfo.h"

#include <cstdint>

/// Stand-in: changes the maps. What a map shows isn't loaded yet, so that each one is there at once.
class ScenesManager : public LogicObject {
public:
    /// Leaves the present map for that of a scene of the game server. On the way to another line of the map nothing has
    /// to be loaded; nor is anything for a map that the table "Scene" doesn't know.
    void CloseMapByUintID(std::uint32_t scn_id, bool changeScene);
    /// Of the load, 0 to 1.
    float Progress() const { return 1; }
    bool IsLoading() const { return Progress() < 1; }
    /// The next entry into the world counts as the first one again.
    void ReSetInitDotEvent() { IsInitDotEvent = false; }

    MapInfo mapInfo; // of the present map
    bool IsEnterLineScene = false;
    bool IsInitDotEvent = false; // the scripts have heard of the first entry into the world
};
