#pragma once

#include "world/behaviour/RoleBevSate.h"

#include <span>

/// How a role takes a hit. It has no weapon in hand meanwhile, and any new hit may replace it.
class HitState : public BeControledState {
public:
    void Enter() override;
    void Exit() override;
    /// On its feet.
    virtual bool IsStand() const { return isStand; }
    /// Any one of them; 0 for none.
    static int GetRandomID(std::span<const int> values);

protected:
    void Play(std::string_view clip, float crossLength = 0.1f);
    bool ClipHasEnded() const;
    void PlaySound(std::span<const int> sounds) const;
    void LieDown(bool restartsClip = true);
    /// Counts this frame.
    bool HasLainFor(float seconds);
    void GetUp();
    /// Gives control back once the clip has reached its back-swing, where it has one.
    void FreeWhileGettingUp();

    bool isStand = true;

private:
    float lyingTime = 0;
};

/// A hit that pushes: the direction is a horizontal unit vector, away from the attacker.
class PushingHitState : public HitState {
public:
    static BehaviourParam CreatParam(float distance, base::Vec3 direction) {
        return {.VecParam = direction, .FloatParam = distance};
    }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;

protected:
    void FaceAttacker();

    float distance = 0;
    base::Vec3 direction;
};

/// Staggers back.
class HitBack final : public PushingHitState {
public:
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    void HoldPose(bool hold);

    bool setAnimationSpeed = false;
};

/// Is knocked off its feet, slides, and lies.
class KnockDownState : public PushingHitState {
public:
    void Enter() override;
    void Exit() override;

protected:
    enum class State { Fly = 0, LieDown = 1, LieUp = 2 };

    void Slide();

    State state = State::Fly;

private:
    float startSpeed = 0;
};

/// Is knocked down, gets up soon, and is invincible until then.
class HitDown final : public KnockDownState {
public:
    void Enter() override;
    void Update() override;
};

/// The death of the main player, who lies until it is revived: only another death replaces it.
class HitDownDeath final : public KnockDownState {
public:
    int Priority() const override { return 1000; }
    void Enter() override;
    void Update() override;
};

/// Flies, lands, lies, and gets up.
class LaunchedState : public PushingHitState {
public:
    void Enter() override;
    void Update() override;

protected:
    /// FlyUp and FlyStay are up to the kind.
    enum class State { FlyUp, FlyStay, FlyDown, HitGround, LieDown, LieUp };

    State currentState = State::FlyDown;
    float lieDownTime = 1;
    bool freesEarly = false; // it may act before it is quite up
};

/// Is juggled: rises to a height during its clip, or hangs in the air for it, and falls.
class HitFly final : public LaunchedState {
public:
    static BehaviourParam CreatParam(float distance, base::Vec3 direction, float height) {
        return {.VecParam = direction, .FloatParam = distance, .FloatParam2 = height};
    }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    void BeginFall();
    /// In the air he then drops.
    void EndSlide();

    float height = 0, hSpeed = 0;
};

/// Is launched in an arc that lasts as long as its clip.
class HitUp : public LaunchedState {
public:
    void Enter() override;
    /// The clip, the facing and the flight, which a death by launch shares.
    static void Launch(Role& role, float distance, base::Vec3 direction);
};

/// Is launched as a player, who is back in the fight sooner.
class PlayerHitUp final : public HitUp {
public:
    void Enter() override;
};

/// Lies for a second, and gets up.
class LayDownUp final : public HitState {
public:
    void Enter() override;
    void Update() override;
};

/// Only gets up.
class LayUp final : public HitState {
public:
    void Enter() override;
    void Update() override { isFinished = ClipHasEnded(); }
};
