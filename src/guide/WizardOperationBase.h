#pragma once

#include "base/Delegate.h"
#include "guide/WizardTypes.h"

#include <memory>
#include <string>
#include <vector>

namespace Utils {
class DelayTimer;
}

/// One thing that a guide or a step does.
class WizardOperationBase : public base::Tracked {
public:
    WizardOperationBase(WizardOperationType type, std::string param) : opeType(type), param(std::move(param)) {}

    WizardOperationType OperationType() const { return opeType; }
    /// What a delay calls when its time is up.
    void SetCall(base::Delegate<void()> onTime) { call = std::move(onTime); }
    void DoAction();
    /// It does nothing from now on; but what the game needs of it, its event or its unlock, it does now.
    void JumpWizard();
    /// Stops whatever it waits for.
    void ClearDelayTime();

private:
    void Perform();
    std::vector<std::string> Parts() const;
    void Wait(float seconds, bool realTime, base::Delegate<void()> then);
    void DelayTime();
    void RollBack() const;
    void ControlTime() const;
    void SetControl() const;
    void ControlMissions() const;
    void ActiveUIObject() const;

    // What the player sees.
    void ShowWizard();
    void ShowEffect();
    /// For an element that isn't there yet.
    void Retry(bool realTime);
    void UnlockUI() const;
    void OnShowAni(const std::vector<std::string>& parts) const;

    WizardOperationType opeType;
    std::string param;
    bool isJump = false;
    int retries_ = 0;
    base::Delegate<void()> call;
    std::shared_ptr<Utils::DelayTimer> delayTimer;
    base::Delegate<void()> unhook_; // takes its handler off the highlighted element
};
