#pragma once

#include "guide/WizardUtils.h"

struct WizardContentConfigData;
namespace Utils {
class Timer;
}

/// One step of a guide: it may wait for its trigger, shows its display, and ends by its condition or its time.
class WizardContentOne : public base::Tracked {
public:
    explicit WizardContentOne(const WizardContentConfigData& config);

    /// Whether it is meant for the player's job, weapon and camp.
    bool IsCurrentWizard() const;
    bool IsFinish() const { return isFinish_; }
    void StartWizard();
    /// Whether it takes the event.
    bool DoWizard(WizardConditionType type, WizardArguments param);
    void JumpWizard();
    /// As before its start, and waiting for nothing.
    void ResetFlag();
    void SetCall(const base::Delegate<void()>& call, WizardOperationType targetOperation);

private:
    void DoWizardAction();
    void OnTimeUp(Utils::Timer&);
    void OnFinish();
    void ClearTimer();

    std::optional<WizardConditionBase> trigCondition, finishCondition;
    WizardUtils::Operations preActions, contents, exitActions;
    int jobType, campType, weaponType; // -1 for any
    float delayTime;
    std::shared_ptr<Utils::DelayTimer> delayTimer;
    bool isFinish_ = false;
    bool IsDoneWizard = false; // the display has run
    int since_ = 0;            // the frame in which it began to wait for what it waits for now
};

/// The steps of a guide, in order.
class WizardContent : public base::Tracked {
public:
    /// The callback is for an end that comes by a delay; after an event the guide asks.
    WizardContent(int id, base::Delegate<void()> onFinish);

    bool IsFinish() const { return isFinish_; }
    int Count() const { return static_cast<int>(mWizards.size()); }
    int CurrentStep() const { return nWizardIndex; }

    /// The next step that is meant for this player.
    void StartWizard();
    /// Whether the present step takes the event.
    bool DoWizard(WizardConditionType type, WizardArguments param);
    void DoInterrupt();
    void JumpWizard();

private:
    WizardContentOne* CurrentWizard() const;
    void AutoDoNoConditionWizard();
    void LeaveIfEnded(const WizardContentOne& step);

    std::vector<std::unique_ptr<WizardContentOne>> mWizards;
    base::Delegate<void()> OnFinishCall;
    int nWizardIndex = 0;
    bool isFinish_ = false;
};
