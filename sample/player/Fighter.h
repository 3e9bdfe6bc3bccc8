#pragma once

#include "base/Tracked.h"
#include "sample/player/Hands.h"

#include <vector>

class Role;

namespace sample {

/// The scripted player in the crypt and wherever else the client simulates the map: he looks for enemies, strikes with
/// whatever is ready, answers the prompts, and leaves when it is over. He counts in game time, so that the same seed
/// gives the same fight.
class Fighter {
public:
    struct Habits {
        bool skipsStories = false;
        bool fights = true; // else he stands where he is put
        bool leaves = true; // once it is won or lost
    };
    Habits habits;

    /// Once per frame, while the hands are free.
    void Step(Hands& hands);

private:
    void Answer(Hands& hands, const std::string& prompt);
    void Fight(Hands& hands, const Role& self);
    bool Tap(Hands& hands, std::string_view widget);
    /// Where he looks for enemies next.
    base::Vec3 Explore(const Role& self);

    float nextAct_ = 0;
    base::Life explorer_;            // the role that the next ones belong to
    std::vector<base::Vec3> unseen_; // places all over the map, the next one last
    float gap_ = 0, givesUpAt_ = 0;  // how close he has come to it, and when that is all
    base::Life runeFor_;             // the role that has drawn its rune
};

} // namespace sample
