#pragma once

#include "base/Delegate.h"
#include "guide/WizardHolds.h"
#include "guide/WizardTypes.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Canvas;
struct TriggerEntry;
} // namespace engine

/// One thing that a guide or a step does.
class WizardOperationBase : public base::Tracked {
public:
    WizardOperationBase(WizardOperationType type, std::string param) : opeType(type), param(std::move(param)) {}

    WizardOperationType OperationType() const { return opeType; }
    /// What a delay calls when its time is up.
    void SetCall(base::Delegate<void()> onTime) { call = std::move(onTime); }
    /// The guide gives back at its end what this takes of the game; taken for none it stays.
    void DoAction(const Wizard* guide = nullptr);
    /// The operation does nothing from now on; but what the game needs of it, its event or its unlock, it does now.
    void JumpWizard();
    /// The operation waits for nothing more: no time, no element, and no tap.
    void ClearDelayTime();
    /// The operation shows something, or waits, for the sake of its step.
    bool IsOfStep() const;
    /// What the operation gives back to the game, whichever guide holds that.
    std::optional<WizardHolds::Thing> Frees() const;

private:
    void Perform();
    bool Take(WizardHolds::Thing thing) const;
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
    /// Scripts build their lists anew, and players close panels: then it looks for the element again. On another map it
    /// shows itself again, as scripts close the screens of the one before.
    void Watch(bool isOtherMap = false);
    void ShowEffect();
    /// For an element that isn't there yet. False once it has been waited for long enough.
    bool Retry(bool realTime);
    void UnlockUI() const;
    void OnShowAni(const std::vector<std::string>& parts) const;

    WizardOperationType opeType;
    std::string param;
    const Wizard* guide_ = nullptr;
    bool isJump = false;
    int retries_ = 0;
    int since_ = 0; // the frame in which it began
    base::Delegate<void()> call;
    std::shared_ptr<Utils::Timer> delayTimer;
    base::Ref<engine::Canvas> lifted_;         // that of the highlighted element
    base::Delegate<void()> unhook_;            // lets go of it
    std::weak_ptr<engine::TriggerEntry> hook_; // hears of its tap
};
