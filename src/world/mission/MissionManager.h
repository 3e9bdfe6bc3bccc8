#pragma once

#include "common/framework/LogicObject.h"

/// Stand-in: the missions of the local world. None is carried out yet.
class MissionManager : public LogicObject {
public:
    /// Talks with the NPC whose menu has come. The talk about a quest that it gives ends with the player taking it.
    void OpenNpcDialog();
};
