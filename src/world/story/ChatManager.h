#pragma once

#include "world/framework/LogicObject.h"

#include <functional>

/// Scripted dialogues. No line is shown yet: a dialogue ends as soon as it begins.
class ChatManager : public LogicObject {
public:
    /// The dialogue with an NPC that begins with that line.
    void ShowRoleChatStory(int /*msgID*/, float /*delayTime*/, const std::function<void()>& call) {
        call ? call() : void();
    }
};
