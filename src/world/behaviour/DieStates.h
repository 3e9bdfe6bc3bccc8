#pragma once

#include "world/behaviour/RoleBevSate.h"

struct DieRule;

/// A death, which only another death replaces. At its end the role goes back to its pool and the body sinks.
class DieState : public BeControledState {
public:
    int Priority() const override { return 1000; }
    void Enter() override;
    void Update() override { Age(); }
    /// The body stays so long for somebody who is to raise it, unless he dies first.
    void KeepFor(Role& raiser, float seconds);

protected:
    /// Counts this frame. False when the rule's time is up and the role is gone.
    bool Age();
    /// Hands the body over after it has lain for a while at the end of its clip.
    void KeepBodyFor(float seconds);
    virtual void EndTrigger();
    void PlayDeathClip();
    void PlayThrownSound() const;

    base::Shared<DieRule> dieData; // null without a rule
    float timeCount = 0;

private:
    struct Raiser {
        base::Ref<Role> role;
        float until;
    };
    bool IsAwaited() const;

    std::vector<Raiser> raisers_;
    float bodyKeepTimeCount = 0;
    bool endTriggered = false;
};

class AnimationDie final : public DieState {
public:
    void Enter() override;
    void Update() override;
    void Exit() override;
};

/// The clip that plays already is the death.
class WaitAnimationOverDie final : public DieState {
public:
    void Enter() override;
    void Update() override { KeepBodyFor(2); }
    void Exit() override;
};

class LayDownDie final : public DieState {
public:
    void Enter() override;
    void Update() override;
    void Exit() override;
};

class RagdollDie final : public DieState {
public:
    static BehaviourParam CreatParam(base::Vec3 force) { return {.VecParam = force}; }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override { force = param.VecParam; }
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    base::Vec3 force;
};

/// Is launched, and stays where it lands.
class HitUpDie final : public DieState {
public:
    static BehaviourParam CreatParam(float distance, base::Vec3 direction) {
        return {.VecParam = direction, .FloatParam = distance};
    }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override;

private:
    base::Vec3 direction;
    float distance = 0;
    bool hasLanded = false;
};

/// The death of a player, whose body stays until it is revived.
class PVPPlayerDie final : public DieState {
public:
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    bool isAtRest = false; // and no longer kept on the ground
};
