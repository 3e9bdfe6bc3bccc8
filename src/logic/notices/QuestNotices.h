/*
 * Reports quest, scenario and NPC service events to the presentation, and does nothing where a
 * method is not overridden. Accepting, submitting, removing and updating a quest pass the quest_id
 * alone, so a listener gets the quest's details elsewhere.
 */
#pragma once

#include "logic/net/ProtocolMessages.h"

#include <cstdint>
#include <string>

namespace ClientLogic {

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

/// Part of GraphicInterface: NPC services, quests and scenarios.
class QuestNotices {
public:
    virtual void OnServiceResult(const PDNpcServiceResult& input) {}
    virtual void OnInitQuest() {}
    virtual void OnAcceptQuest(uint16_t quest_id) {}
    virtual void OnSubmitQuest(uint16_t quest_id) {}
    virtual void OnRemoveQuest(uint16_t quest_id) {}
    virtual void OnUpdateQuest(uint16_t quest_id) {}
    // Separate from OnAcceptQuest though the parameter is the same, so a listener that should
    // react to both overrides both.
    virtual void OnNotifyAcceptQuest(uint16_t quest_id) {}
    virtual void OnUpdateRepestTimes(int repeat_type) {}
    virtual void OnPlayerScenario(const PDPlayScenario& input) {}
    virtual void OnNotifyClient(const PDNotifyClient& input) {}

protected:
    ~QuestNotices() = default;
};

#pragma GCC diagnostic pop

} // namespace ClientLogic
