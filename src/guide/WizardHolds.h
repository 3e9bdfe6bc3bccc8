#pragma once

#include "base/Delegate.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

class Wizard;
namespace Utils {
class DelayTimer;
class Timer;
class UpdateTimer;
} // namespace Utils

/// What the guides have taken of the game. Each of them gives its own back when it ends, however it ends; but what a
/// later guide of its chain gives back lasts until then.
class WizardHolds : public base::Tracked {
public:
    enum Thing { Screen, Time, Joystick, Monsters, Quests };

    /// Stops the monsters, the quests or the joystick; the screen and the time are the caller's to change. False for a
    /// guide that has ended: it gets nothing more. What is taken for none stays until somebody frees it.
    bool Take(Thing thing, const Wizard* guide);
    /// The screen, for something that the player is to tap. It outlives its step until he does.
    bool TakeUntilTap(const Wizard* guide);
    /// The screen, for something that needs no tap. It joins what its own step shows, and ends what an earlier one has
    /// left there; for no guide it joins whatever is there, but for what a guide shows that is ending.
    bool TakeForEffect(const Wizard* guide);
    /// The step of that guide has ended that has shown it.
    void LeaveToTap(const Wizard& guide, bool isLastStep);
    /// He has tapped, with a finger that went down in that frame.
    void OnTap(int landed);
    /// The player has tapped what a guide has lit for him, with a finger that went down in that frame.
    void OnTapOnLit(int landed);
    /// The screen is free soon, unless his tap brings something new.
    void AwaitAnswer();
    /// What then becomes of it, unless it is taken anew or given back before.
    void After(Thing thing, float seconds, bool realTime, base::Delegate<void()> then);
    /// Calls back after so many seconds of game time, which go on where a guide has stopped that: or it would wait for
    /// ever. They begin anew as long as `isHeldUp`.
    std::shared_ptr<Utils::UpdateTimer> Wait(float seconds, base::Delegate<void()> then,
                                             base::Delegate<bool()> isHeldUp = {});
    bool HasAny() const { return !holds_.empty(); }
    /// Whether the guide holds anything, but for a screen that its last step has left to a tap.
    bool IsHolder(const Wizard& guide) const;
    bool IsHeld(Thing thing) const;
    /// Since before that frame.
    bool IsHeldSinceBefore(Thing thing, int frame) const;
    /// The game gets it back from whoever holds it.
    void Free(Thing thing);
    /// What that guide holds, which is done, lasts until a later one gives it back: `heirOf` tells its id, or 0.
    void HandOn(const Wizard& guide, const base::Delegate<int(Thing)>& heirOf);
    /// The game gets back what only that guide holds; for null, what was taken for none.
    void GiveBack(const Wizard* guide);

private:
    struct Hold {
        Thing thing;
        const Wizard* guide;
        int since;    // the frame
        int heir = 0; // the later guide that gives it back
        bool isUntilTap = false;
        std::optional<int> left; // by its step, in that frame
        bool isEnding = false;   // with its guide, whose last actions follow
    };
    void StopTimer(Thing thing);
    static bool IsDue(const Hold& hold, const Wizard* guide);

    std::vector<Hold> holds_;
    std::map<Thing, std::shared_ptr<Utils::DelayTimer>> timers_;
};
