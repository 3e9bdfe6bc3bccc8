/*
 * Moves a role in relation to a target, a point or a path: it flees, faces, keeps its distance,
 * follows, or walks up to somebody. Enter fixes the target and starts a behaviour; where a state
 * has an Update, that measures the ground again and finishes the state or switches the behaviour.
 * A target that changes in the controller is not noticed until the state is entered anew. SetPath
 * and SetTargetNPC have to be called before their states are entered.
 */
#include "world/ai/PositionStates.h"

#include "base/Random.h"
#include "engine/core/Time.h"
#include "world/ai/RoleBahaviourController.h"
#include "world/behaviour/FreeStates.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/roles/Role.h"

using base::ClassOf, base::Vec3;

void AIStateFlee::Enter() {
    BaseAiState::Enter();
    target = _controller->CurrentTarget();
    // Asks for twice the distance at which Update ends the state: with a stopDis of 5 the flight
    // is set for 10, so the role is still running when it has got far enough.
    if (target) Behave(ClassOf<FleeFromPoint>(), FleeFromPoint::CreatParam(target->Position(), 2 * stopDis));
}

void AIStateFlee::Update() {
    constexpr float LongestFlight = 3;
    AiMovingState::Update();
    // The test for availability has to stand before GroundGap, which dereferences the target. The
    // |= keeps a finish that was set earlier.
    isFinished |=
        LiveTime() >= LongestFlight || !IsAvailable(target.Get()) || GroundGap(_role->Position(), *target) >= stopDis;
}

void AIStateFleePoint::Enter() {
    BaseAiState::Enter();
    BehaveUntilDone(ClassOf<FleeFromPoint>(), FleeFromPoint::CreatParam(_controller->CurrentFleePos, stopDis));
}

void AiStateFocusTarget::Enter() {
    BaseAiState::Enter();
    currentTarget = _controller->CurrentTarget();
    if (currentTarget) Behave(ClassOf<IdleWithTarget>(), IdleWithTarget::CreatParam(currentTarget));
}

void AiStateFocusTarget::Update() {
    if (!IsAvailable(currentTarget.Get())) GiveUp();
}

bool AiStateFocusKeepDis::ShouldApproach() const {
    return GroundGap(_role->Position(), *currentTarget) > startAproachDis && _controller->IsMoveAvailable();
}

void AiStateFocusKeepDis::SetApproaching(bool approach) {
    isApproaching = approach;
    if (approach)
        Behave(ClassOf<RunToTarget>(), RunToTarget::CreatParam(currentTarget));
    else
        Behave(ClassOf<IdleWithTarget>(), IdleWithTarget::CreatParam(currentTarget));
}

void AiStateFocusKeepDis::Enter() {
    BaseAiState::Enter();
    stopDis = base::Random::Range(stopDisMin, stopDisMax);
    currentTarget = _controller->CurrentTarget();
    if (currentTarget) SetApproaching(ShouldApproach());
}

void AiStateFocusKeepDis::Update() {
    if (!IsAvailable(currentTarget.Get())) return;
    // Two limits keep the role from flickering between running and standing. With a
    // startAproachDis of 8 and a stopDis of 3, it starts beyond 8 and runs until 3; at 5 it goes
    // on with whatever it was doing.
    if (isApproaching ? GroundGap(_role->Position(), *currentTarget) <= stopDis : ShouldApproach())
        SetApproaching(!isApproaching);
}

void AiStateFollowSomone::Enter() {
    BaseAiState::Enter();
    currentTarget = _controller->CurrentMoveTarget;
    isRunning = false;
    if (currentTarget) GroundGap(_role->Position(), *currentTarget) > _followDis ? Run() : Rest(false);
}

void AiStateFollowSomone::Update() {
    if (!CanMove()) return GiveUp();
    if (!currentTarget || currentTarget->IsDead()) return BehaviourFinish();
    const float distance = GroundGap(_role->Position(), *currentTarget);
    // Between _stopDis and _followDis nothing changes, as long as the first is the smaller one.
    if (isRunning && distance < _stopDis) {
        isRunning = false;
        Rest(true);
    }
    if (!isRunning && distance > _followDis && MayRun()) Run();
}

void AiStateFollowSomone::Run() {
    isRunning = true;
    Behave(ClassOf<RunToTarget>(), RunToTarget::CreatParam(currentTarget));
}

void AiStateFollowSomone::Rest(bool) { _role->Behavior().Start<Idle>(); }

void AiStateRandomFollow::Rest(bool arrived) {
    // Picks a random direction around the target and a point one unit beyond _followDis, so 5 away
    // for a _followDis of 4. Only an arrival starts the wait that MayRun checks; the rest on
    // entering leaves it alone.
    const Vec3 side = base::Quat::Euler(0, static_cast<float>(base::Random::Range(0, 360)), 0) * Vec3::Forward;
    Behave(ClassOf<RunToPoint>(), RunToPoint::CreatParam(currentTarget->Position() + side * (_followDis + 1)));
    if (!arrived) return;
    mStartTime = engine::Time::Now();
    mStateTime = base::Random::Range(0.8f, 1.2f);
}

bool AiStateRandomFollow::MayRun() const { return engine::Time::Now() - mStartTime >= mStateTime; }

void AIStateRunAlonePath::SetPath(std::vector<Vec3> path, int startIndex) {
    _path = std::move(path);
    _startIndex = startIndex;
}

void AIStateRunAlonePath::Enter() {
    BaseAiState::Enter();
    currentIndex = _startIndex;
    RunToCurrent();
}

void AIStateRunAlonePath::RunToCurrent() {
    // Ends the state after the last point, and at once for an empty path or a start outside it.
    // With three points and a start of 1 the role runs to 1 and 2, and index 3 finishes.
    if (currentIndex < 0 || currentIndex >= std::ssize(_path)) return BehaviourFinish();
    _role->Behavior().Start({this, &AIStateRunAlonePath::FinishCurrentPath}, ClassOf<RunToPoint>(),
                            RunToPoint::CreatParam(base::At(_path, currentIndex)));
}

void AIStateRunAlonePath::FinishCurrentPath() {
    // The run can report its end after the state was left; without this test it would start the
    // next leg over another state's behaviour.
    if (Exited()) return;
    ++currentIndex;
    RunToCurrent();
}

void AIStateGoTalkToNpc::SetTargetNPC(Role* npc) { taregtNPC = npc; }

void AIStateGoTalkToNpc::Enter() {
    BaseAiState::Enter();
    if (taregtNPC) Behave(ClassOf<RunToTarget>(), RunToTarget::CreatParam(taregtNPC));
}

void AIStateGoTalkToNpc::Update() {
    constexpr float Touching = 0.3f;
    if (!taregtNPC || taregtNPC->IsDead()) return GiveUp();
    // The gap reaches from the role's middle to the target's rim, so the role's own radius comes
    // off. A gap of 0.7 with a radius of 0.5 leaves 0.2, which counts as arrived.
    isFinished |= GroundGap(_role->Position(), *taregtNPC) - _role->GetTargetRadius() <= Touching;
}
