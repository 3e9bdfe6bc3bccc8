#pragma once

#include "world/behaviour/RoleBevSate.h"
#include "world/roles/RoleEvents.h"

class RoleActionMoveBase;
class RoleActionRotate;
class RoleActionSpeedRotate;
class TransformObject;
namespace engine {
class Node;
}

/// Stands, in the pose of the role's mode.
class Idle final : public FreeState {
public:
    bool EnterSelf() const override { return false; }
    bool Loop() const override { return true; }
    void Enter() override;
    void Exit() override;

private:
    void OnModeChange(EventNotify type, Role& role, const RoleEventParam* params);
};

/// Stands, and keeps facing a target.
class IdleWithTarget final : public FreeState {
public:
    static BehaviourParam CreatParam(base::Ref<ITargetable> target) { return {.TargetParam = target}; }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override { target = param.TargetParam; }
    bool Loop() const override { return true; }
    void Enter() override;
    void Update() override;

private:
    base::Ref<ITargetable> target;
};

/// What the states share in which a role runs, at its own speed and in the way of its mode.
template<class Base>
class RunningState : public Base {
public:
    bool IsFree() const override { return true; }
    void Exit() override;

protected:
    /// Makes the action ready; the caller then says how it turns, and starts it.
    void PrepareRun(RoleActionMoveBase& action, bool restartsClip = true);
    void StepRun();
    /// Through the role's rotation, to where it runs.
    void TurnAlong();

private:
    void OnModeChange(EventNotify type, Role& role, const RoleEventParam* params);

    RoleActionMoveBase* move = nullptr;
    bool restartClip = true;
};

/// Runs in the direction that the role's data ask for, as long as there is one and it can move.
class Run final : public RunningState<FreeState> {
public:
    bool EnterSelf() const override { return false; }
    void Enter() override;
    void Update() override;
};

class RunToPoint final : public RunningState<FreeState> {
public:
    static BehaviourParam CreatParam(base::Vec3 targetPos) { return {.VecParam = targetPos}; }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override;
};

/// Finishes too when the target is dead or gone.
class RunToTarget final : public RunningState<FreeState> {
public:
    static BehaviourParam CreatParam(base::Ref<ITargetable> target) { return {.TargetParam = target}; }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override;

private:
    base::Ref<ITargetable> target;
};

class FleeFromPoint final : public RunningState<RoleBevSate> {
public:
    static BehaviourParam CreatParam(base::Vec3 pos, float length) { return {.VecParam = pos, .FloatParam = length}; }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override { StepRun(); }
};

/// The walk of a story, which avoids nobody and ends in Idle. Another start on the way only moves its goal. The player
/// goes on after the story, but gives up where he gets no further, and stays on a platform that takes him elsewhere.
class RunToPointAfterIdle final : public FreeState {
public:
    static BehaviourParam CreatParam(base::Vec3 targetPos) { return {.VecParam = targetPos}; }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    bool EnterSelf() const override { return false; }
    void Enter() override;
    void Update() override;
    void Exit() override;

private:
    bool IsStuck();
    /// It stands on something that has moved since the last frame.
    bool IsCarried();

    base::Vec3 passed_;   // where the role has been last
    float onTheSpot_ = 0; // seconds since then
    base::Ref<engine::Node> platform_;
    base::Vec3 platformPlace_;
};

/// Turns on the spot: to a direction, or after a target until it is replaced.
template<class Action>
class TurningState : public FreeState {
public:
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Update() override;
    void Exit() override;
};

/// Quickly, in the idle pose.
class RotateBySpeed final : public TurningState<RoleActionSpeedRotate> {
public:
    static BehaviourParam CreatParam(base::Vec3 direction, TransformObject* target);
    void Enter() override;
};

/// At once, with whatever clip plays.
class RotateTo final : public TurningState<RoleActionRotate> {
public:
    static BehaviourParam CreatParam(base::Vec3 direction, engine::Node* target);
};

/// Plays one clip and finishes with it, unless it loops or its end is to be held.
class PlayAnimation final : public RoleBevSate {
public:
    static BehaviourParam CreatParam(std::string clipName, int lineEvent, int effect, int sound, bool clamp) {
        return {.StringParam = std::move(clipName),
                .IntParam = lineEvent,
                .IntParam2 = effect,
                .IntParam3 = sound,
                .BoolParam = clamp};
    }
    bool NeedsData() const override { return true; }
    void SetData(const BehaviourParam& param) override;
    void Enter() override;
    void Exit() override;

private:
    void Play();
    void OnModeChange(EventNotify, Role& role, const RoleEventParam*);
    void OnClipEnd() { isFinished = !clamp; }

    std::string ClipName;
    int lineEvent = 0, effect = 0, sound = 0;
    bool clamp = false;
};
