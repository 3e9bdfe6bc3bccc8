/*
 * Sends text events to the level script, such as "2(7,Active)" for stage 7, and drops the message
 * "0".
 */
#include "world/content/skills/LevelEvents.h"

#include "base/Format.h"
#include "common/framework/EventManager.h"
#include "common/framework/Man.h"
#include "world/scene/EventArguments.h"

void SendUnlessZero(const std::string& message) {
    if (message != "0") SendTextEvent(message);
}

void ActivateStage(int stageID) { Man::Event().Send(base::Format("2({0},Active)", stageID)); }
