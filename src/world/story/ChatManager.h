#pragma once

#include "common/framework/LogicObject.h"

#include <functional>

/// Stand-in: scripted dialogues. No line is shown yet: a dialogue ends as soon as it begins.
class ChatManager : public LogicObject {
public:
    /// The dialogue with an NPC that begins with that line.
    void ShowRoleChatStory(int /*msgID*/, float /*delayTime*/, const std::function<void()>& call) {
        call ? call() : void();
    }
};
