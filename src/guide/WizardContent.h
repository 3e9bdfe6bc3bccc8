#pragma once

#include "guide/WizardUtils.h"

class WizardContent;
struct WizardContentConfigData;

/// One step of a guide: it may wait for its trigger, shows its display, and ends by its condition or its time.
class WizardContentOne : public base::Tracked {
public:
    WizardContentOne(const WizardContentConfigData& config, WizardContent& content);

    /// Whether it is meant for the player's job, weapon and camp.
    bool IsCurrentWizard() const;
    bool IsFinish() const { return isFinish_; }
    void StartWizard();
    /// Whether it takes the event.
    bool DoWizard(WizardConditionType type, WizardArguments param);
    void JumpWizard(bool isLater);
    /// As before its start, and waiting for nothing.
    void ResetFlag();
    /// The guide has left it.
    void StopWaiting();
    void SetCall(const base::Delegate<void()>& call, WizardOperationType targetOperation);

private:
    void DoWizardAction();
    void OnTimeUp();
    void OnFinish();
    /// Without those that a step that has ended doesn't need.
    void Run(const WizardUtils::Operations& operations);

    WizardContent& content_;
    std::optional<WizardConditionBase> trigCondition, finishCondition;
    WizardUtils::Operations preActions, contents, exitActions;
    int jobType, campType, weaponType; // -1 for any
    float delayTime;
    std::shared_ptr<Utils::UpdateTimer> delayTimer;
    bool isFinish_ = false;
    bool IsDoneWizard = false; // the display has run
    int since_ = 0;            // the frame in which it began to wait for what it waits for now
};

/// The steps of a guide, in order.
class WizardContent : public base::Tracked {
public:
    /// The callback is for an end that comes by a delay; after an event the guide asks.
    WizardContent(int id, const Wizard& guide, base::Delegate<void()> onFinish);

    const Wizard& Guide() const { return guide_; }
    bool IsFinish() const { return isFinish_; }
    int Count() const { return static_cast<int>(mWizards.size()); }
    int CurrentStep() const { return nWizardIndex; }

    /// The next step that is meant for this player.
    void StartWizard();
    /// Whether the present step takes the event.
    bool DoWizard(WizardConditionType type, WizardArguments param);
    void DoInterrupt();
    void JumpWizard();
    /// A time is up that the present step has waited for.
    void AutoDoNoConditionWizard();
    /// Whether the present step is the last one for this player.
    bool IsLast() const;

private:
    WizardContentOne* CurrentWizard() const;
    void LeaveIfEnded(WizardContentOne& step);

    const Wizard& guide_;
    std::vector<std::unique_ptr<WizardContentOne>> mWizards;
    base::Delegate<void()> OnFinishCall;
    int nWizardIndex = 0;
    bool isFinish_ = false;
};
