/*
 * Records which guide has taken the screen, the time, the joystick, the monsters or the quests,
 * and returns them to the game. Take adds an entry to holds_ and Free drops all entries for a
 * thing, while GiveBack drops those due from one guide and calls Free only where no other entry
 * remains. HandOn passes entries to a later guide and has to come before GiveBack, which would
 * otherwise end them. timers_ has one slot for each thing, and Take and Free stop what runs there,
 * so an old timeout can't end a newer hold.
 */
#include "guide/WizardHolds.h"

#include "base/Log.h"
#include "common/framework/TimeController.h"
#include "common/time/Timer.h"
#include "engine/core/Time.h"
#include "guide/Wizard.h"
#include "guide/WizardManager.h"
#include "script/host/UIEventManager.h"
#include "ui/panels/PanelManager.h"
#include "world/ai/AIManager.h"
#include "world/mission/MissionManager.h"

#include <set>

bool WizardHolds::IsHeld(Thing thing) const { return std::ranges::count(holds_, thing, &Hold::thing) > 0; }

bool WizardHolds::IsHolder(const Wizard& guide) const {
    return std::ranges::any_of(holds_, [&](const Hold& hold) { return hold.guide == &guide && !hold.left; });
}

bool WizardHolds::IsHeldSinceBefore(Thing thing, int frame) const {
    return std::ranges::any_of(holds_, [&](const Hold& hold) { return hold.thing == thing && hold.since < frame; });
}

bool WizardHolds::Take(Thing thing, const Wizard* guide) {
    if (guide && !guide->IsOnWizard()) return false;
    StopTimer(thing);
    // Monsters and quests wait for all who hold them. Of the rest the last one decides.
    const bool isShared = thing == Monsters || thing == Quests;
    // Guides A and B may both hold the monsters: that makes two entries, and when A gives its own
    // back IsHeld is still true. For the screen, the time and the joystick the former entry goes.
    // What was taken for none and has no heir gives way in either case.
    std::erase_if(holds_, [&](const Hold& hold) {
        return hold.thing == thing && (!isShared || (!hold.guide && hold.heir == 0) || hold.guide == guide);
    });
    holds_.push_back({thing, guide, engine::Time::FrameCount()});
    if (thing == Monsters && !Man::AI().PauseAllAI) Man::AI().SetAllAIActive(false); // once: they count
    if (MissionManager* missions = thing == Quests ? Man::Mission() : nullptr) missions->SetMissionCanStart(false);
    if (thing == Joystick) {
        constexpr float LongestWithout = 10;
        if (PanelManager* panels = PanelManager::Current()) panels->ShowControl(false);
        // Taking the joystick again starts the ten seconds of game time anew, as After replaces
        // the former timer.
        After(Joystick, LongestWithout, false, [this] { Free(Joystick); });
    }
    return true;
}

bool WizardHolds::TakeUntilTap(const Wizard* guide) {
    const bool isTaken = Take(Screen, guide);
    if (isTaken) holds_.back().isUntilTap = true;
    return isTaken;
}

bool WizardHolds::TakeForEffect(const Wizard* guide) {
    if (!guide) {
        if (std::ranges::count(holds_, true, &Hold::isEnding) > 0) Free(Screen);
        return IsHeld(Screen) || Take(Screen, nullptr);
    }
    if (!guide->IsOnWizard()) return false;
    const auto mask = std::ranges::find(holds_, true, &Hold::isUntilTap);
    if (mask != holds_.end()) {
        // The guide's own mask stays as it is: a plain Take would replace the entry, and with it
        // the mark that it waits for a tap.
        if (mask->guide == guide && !mask->left) return true;
        if (mask->left || !mask->guide) Free(Screen);
    }
    return Take(Screen, guide);
}

void WizardHolds::LeaveToTap(const Wizard& guide, bool isLastStep) {
    for (Hold& hold : holds_) {
        if (hold.thing != Screen || hold.guide != &guide) continue;
        if (hold.isUntilTap && !hold.left) hold.left = engine::Time::FrameCount();
        hold.isEnding = isLastStep;
    }
}

void WizardHolds::OnTap(int landed) {
    const auto left = std::ranges::find_if(holds_, [](const Hold& hold) { return hold.left.has_value(); });
    // If the step left it in frame 100, a finger that went down in frame 101 closes the screen at
    // once. One from frame 100 or before only starts the short wait, as it may be the tap that
    // ended the step.
    if (left != holds_.end()) *left->left < landed ? Free(Screen) : AwaitAnswer();
}

void WizardHolds::OnTapOnLit(int landed) {
    const auto isMask = [=](const Hold& hold) { return hold.isUntilTap && hold.since < landed; };
    if (std::ranges::any_of(holds_, isMask)) AwaitAnswer();
}

void WizardHolds::AwaitAnswer() {
    constexpr float AnswerSeconds = 3;
    // A second tap doesn't prolong the three seconds, since a running timer is left alone.
    if (!timers_[Screen]) After(Screen, AnswerSeconds, true, [this] { Free(Screen); });
}

void WizardHolds::After(Thing thing, float seconds, bool realTime, base::Delegate<void()> then) {
    StopTimer(thing);
    const auto fire = Utils::Timer::OnTimer::Guarded(this, [then](Utils::Timer&) { then(); });
    timers_[thing] = Utils::DelayTimer::Create(seconds, fire, true, {}, realTime);
}

std::shared_ptr<Utils::UpdateTimer> WizardHolds::Wait(float seconds, base::Delegate<void()> then,
                                                      base::Delegate<bool()> isHeldUp) {
    using Clock = engine::Time;
    // A frame may last a minute when the player was away. The game's own time takes no more than this of it, either.
    constexpr float LongestFrame = 1.0f / 3;
    // By the clock, as other timers: a sum of frames would come to a hair less, and each wait end a frame late.
    float since = Clock::Now(), stopped = 0;
    const auto wait = [=, this, frame = Clock::FrameCount()](Utils::Timer& timer) mutable {
        if (Clock::FrameCount() == frame) return; // it may begin while the timers are called
        if (isHeldUp())
            since = Clock::Now(), stopped = 0;
        else if (Clock::Scale() == 0 && IsHeld(Time))
            stopped += std::min(Clock::UnscaledDelta(), LongestFrame);
        constexpr float Rounding = 1e-4f; // the clock may be a hair behind, too
        // A wait of 10 seconds begun at 100 ends once the sum reaches 109.9999, for instance with
        // the clock at 106 and 4 seconds gone by while a guide held the time. A stop without such
        // a hold adds nothing to `stopped`.
        if (Clock::Now() + stopped < since + seconds - Rounding) return;
        timer.Cleanup();
        then();
    };
    return Utils::UpdateTimer::Create(Utils::Timer::OnTimer::Guarded(this, wait));
}

void WizardHolds::StopTimer(Thing thing) {
    if (const auto timer = std::exchange(timers_[thing], nullptr)) timer->Cleanup();
}

void WizardHolds::Free(Thing thing) {
    StopTimer(thing);
    std::erase_if(holds_, [thing](const Hold& hold) { return hold.thing == thing; });
    switch (thing) {
    case Screen:
        if (WizardManager* guide = Man::Wizard()) guide->HideHighlight(true);
        return Com::Manager::UIEventManager::Raise(Com::Define::UI_EVENT_TYPE::UI_EVENT_WIZARD_OPEN, false);
    case Time:
        return TimeController::Instance().RecoverTimeScale();
    case Joystick:
        if (PanelManager* panels = PanelManager::Current()) panels->ShowControl(true);
        return;
    case Monsters:
        return Man::AI().SetAllAIActive(true);
    case Quests:
        if (MissionManager* missions = Man::Mission()) missions->SetMissionCanStart(true);
        return;
    }
}

void WizardHolds::HandOn(const Wizard& guide, const base::Delegate<int(Thing)>& heirOf) {
    for (Hold& hold : holds_) {
        const bool isIts = hold.guide ? hold.guide == &guide : hold.heir == 0 || hold.heir == guide.ID();
        const bool lasts = hold.thing == Time || hold.thing == Monsters || hold.thing == Quests;
        // Without an heir an entry of the guide's own stays its own, for GiveBack to end.
        if (const int heir = isIts && lasts ? heirOf(hold.thing) : 0) hold.guide = nullptr, hold.heir = heir;
    }
}

bool WizardHolds::IsDue(const Hold& hold, const Wizard* guide) {
    // An entry with an heir waits until that guide has finished; in any other state the entry
    // isn't yet its to give back.
    if (hold.heir == 0) return hold.guide == guide;
    // An interruption wakes the monsters and the time, but the quests wait on for the guide to begin anew.
    return guide ? hold.heir == guide->ID() && guide->State() == WizardState::Finish : hold.thing != Quests;
}

void WizardHolds::GiveBack(const Wizard* guide) {
    std::set<Thing> things;
    for (const Hold& hold : holds_)
        if (IsDue(hold, guide)) things.insert(hold.thing);
    // Erased before anything is freed, so that IsHeld below speaks only of entries that others
    // still have.
    std::erase_if(holds_, [guide](const Hold& hold) { return IsDue(hold, guide); });
    for (const Thing thing : things) {
        const bool isFree = thing == Monsters && !Man::AI().PauseAllAI; // those of a new map
        if (!isFree && !IsHeld(thing)) base::Guard("what a guide held", [&] { Free(thing); });
    }
}
