#pragma once

#include "common/time/Timer.h"
#include "world/motion/RoleAction.h"

class EffectPlayRoleEx;
class SoundPlayEx;

/// The appearance of a role, as its rule says. Timers carry it: it needs no updates.
class RoleActionBorn final : public RoleAction {
public:
    RoleActionBorn();
    ~RoleActionBorn() override;

    int bornType = 0; // without a rule of that id it finishes at once

    void Active() override;
    void DeActive() override;

private:
    void End();
    void After(float delay, CallBack step);
    void EnableBody(bool show);

    std::unique_ptr<EffectPlayRoleEx> effectPlay;
    std::unique_ptr<SoundPlayEx> animationSoundPlay;
    Utils::TimerCollection _timers;
    bool bodyShow = true;
};
