#pragma once

#include "base/Tracked.h"
#include "sample/player/Hands.h"

class Role;

namespace sample {

/// The scripted player in the crypt: he goes to where the enemies are, strikes with whatever is ready, answers the
/// prompts, and leaves when it is over. He counts in game time, so that the same seed gives the same fight.
class Fighter {
public:
    struct Habits {
        bool skipsStories = false;
        bool fights = true; // else he stands where he is put
    };
    Habits habits;

    /// Once per frame, while the hands are free.
    void Step(Hands& hands);

private:
    void Answer(Hands& hands, const std::string& prompt);
    void Fight(Hands& hands, const Role& self);
    bool Tap(Hands& hands, std::string_view widget);

    float nextAct_ = 0;
    base::Life runeFor_; // the role that has drawn its rune
};

} // namespace sample
