#pragma once

#include "guide/WizardContent.h"

struct WizardConfigData;

/// One guide: it waits for a trigger, runs its steps, and may be interrupted. The server hears of each of these. What
/// its steps take of the game (WizardHolds.h) goes back when it ends, or with the later guide that gives it back.
class Wizard : public base::Tracked {
public:
    /// Guides are replaced inside their own calls, so each stays until the end of the frame in which it is let go.
    /// Null, with an error in the log, for an unknown id.
    static std::shared_ptr<Wizard> Create(int id);
    /// The bit of a type of condition in `Listened`.
    static constexpr std::uint64_t BitOf(WizardConditionType type) {
        return std::uint64_t{1} << std::min(static_cast<unsigned>(type), 63u);
    }

    const WizardConfigData& Config() const { return *config; }
    int ID() const;
    WizardType wizType() const;
    WizardState State() const { return nState; }
    bool IsOnWizard() const { return nState == WizardState::MeetTrigger || nState == WizardState::OnWizard; }
    WizardContent& Content() { return content; }
    const WizardUtils::Conditions& Trigger() const { return trigger; }
    /// The guide runs, or one that assists it.
    bool IsActive() const;
    /// The types of event that may move it now.
    std::uint64_t Listened() const;

    /// Whether it takes the event.
    bool OnCondition(WizardConditionType type, WizardArguments param);
    void DoInterrupt();
    /// Interrupts the guide if it runs.
    void TryInterrupt();
    const std::vector<std::shared_ptr<Wizard>>& Assistants() const { return mAssistWizards; }
    /// Interrupts all that assist the guide, and those that assist them.
    void EndAssistants();
    /// The assistants that run count as done.
    void SkipAssistants();
    /// The guide counts as done.
    void Close();
    /// Only what the game needs of them.
    void JumpExitActions() { WizardUtils::Jump(exitActions); }

    bool isAgain = false; // though it is done
    base::Delegate<void()> OnBeforeFinishCall;
    base::Delegate<void(const Wizard& wizard)> OnFinishCall;

private:
    /// `above` are the ids of those that it assists.
    static std::shared_ptr<Wizard> Create(int id, std::vector<int> above);
    explicit Wizard(std::shared_ptr<const WizardConfigData> row);
    bool CanBeInterrupted() const { return nState != WizardState::Interrupt && nState != WizardState::Finish; }
    bool TryMeetCondition();
    void OnFinish();
    void GiveBack();
    void Enter(WizardState state);

    std::shared_ptr<const WizardConfigData> config;
    WizardState nState = WizardState::Default;
    std::vector<std::shared_ptr<Wizard>> mAssistWizards; // they may run until it starts
    WizardUtils::Conditions trigger, conditions, interruptConditions;
    WizardUtils::Operations preActions, interruptActions, exitActions;
    WizardContent content;
};
