/*
 * Lets a role stand, run, turn or play a single clip. The running and turning states do little of
 * the work themselves: they set up an action that the role keeps, step it in Update and copy its
 * end into isFinished. Several states use the same action, such as RoleActionPathMove, so each run
 * clears and fills it again on Enter and deactivates it on Exit. States whose clip depends on the
 * role's mode listen for PoseChange between Enter and Exit.
 */
#include "world/behaviour/FreeStates.h"

#include "engine/core/Time.h"
#include "world/behaviour/RoleBehaviour.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/body/RoleRotation.h"
#include "world/motion/Ground.h"
#include "world/motion/RoleActionTurns.h"
#include "world/motion/RoleActionWalks.h"
#include "world/roles/Role.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleDataElement.h"

using base::Vec3;

namespace {

constexpr float Fade = 0.1f;
constexpr float SmoothTurn = 10;  // the share of the remaining angle per second
constexpr float QuickTurn = 1000; // by either kind of turn

// The last argument is false, so an idle clip that plays already goes on instead of starting over.
void PlayIdle(Role& role, float fade = Fade) {
    role.Animation().PlayAnimation(role.Data().ModeData.idleAni, fade, 1, false);
}

} // namespace

void Idle::Enter() {
    FreeState::Enter();
    PlayIdle(*_role);
    _role->AddEvent(EventNotify::PoseChange, {this, &Idle::OnModeChange});
}

void Idle::Exit() {
    FreeState::Exit();
    // Must match the AddEvent in Enter, or a pose change would put the idle clip over whatever
    // state comes next.
    _role->RmvEvent(EventNotify::PoseChange, {this, &Idle::OnModeChange});
}

void Idle::OnModeChange(EventNotify, Role& role, const RoleEventParam*) { PlayIdle(role); }

void IdleWithTarget::Enter() {
    FreeState::Enter();
    _role->Animation().PlayAnimation("idle", Fade, 1, false);
    auto& rotate = _role->GetAction<RoleActionSpeedRotate>();
    // RotateBySpeed uses the same action and may have left a direction in it, which would compete
    // with the target.
    rotate.SetDirection({});
    rotate.targetTrans = target ? target->GetTargetTrans() : nullptr;
    rotate.SetRotateSpeed(QuickTurn);
}

void IdleWithTarget::Update() { _role->GetAction<RoleActionSpeedRotate>().Update(); }

// Has to come first in a running state's Enter: it sets the move pointer that StepRun and Exit use
// without a test. The action's data are cleared before the new values go in, so none of them is
// lost, and the caller activates it last.
template<class Base>
void RunningState<Base>::PrepareRun(RoleActionMoveBase& action, bool restartsClip) {
    Base::Enter();
    Role& role = *this->_role;
    move = &action;
    restartClip = restartsClip;
    move->ClearTempData();
    move->useAnimationMove = role.Data().ModeData.IsAnimationMove();
    move->animationName = role.Data().ModeData.runAni;
    move->speed = role.Attribute().GetMoveSpeed();
    role.AddEvent(EventNotify::PoseChange, {this, &RunningState::OnModeChange});
}

template<class Base>
void RunningState<Base>::StepRun() {
    // Read again in each frame, so that a change of the role's speed takes effect during the run.
    move->speed = this->_role->Attribute().GetMoveSpeed();
    move->Update();
    // This overwrites isFinished. A state with an end of its own has to set it after StepRun, as
    // Run does, or leave StepRun out, as RunToTarget does.
    this->isFinished = move->IsFinished();
}

// Uses the direction in which the motion goes now, so it follows Active or StepRun.
template<class Base>
void RunningState<Base>::TurnAlong() {
    this->_role->Rotate().StartRotate(this->_role->Motion().CurrentMoveDirction(), SmoothTurn);
}

template<class Base>
void RunningState<Base>::Exit() {
    Base::Exit();
    move->DeActive();
    this->_role->RmvEvent(EventNotify::PoseChange, {this, &RunningState::OnModeChange});
}

template<class Base>
void RunningState<Base>::OnModeChange(EventNotify, Role& role, const RoleEventParam*) {
    // The name is changed in the action too, so that it doesn't go back to the clip of the former
    // mode.
    move->animationName = role.Data().ModeData.runAni;
    role.Animation().PlayAnimation(move->animationName, Fade, 1, restartClip);
}

// The member templates are defined in this source file, so a running state with another base needs
// its own line here to link.
template class RunningState<FreeState>;
template class RunningState<RoleBevSate>;

void Run::Enter() {
    auto& walk = _role->GetAction<RoleActionDirectionMove>();
    PrepareRun(walk);
    walk.dirction = _role->Data().CurrentDirection;
    // The action must not turn the role as well, since TurnAlong does it through the role's
    // rotation.
    walk.enableRotation = false;
    walk.Active();
    TurnAlong();
}

void Run::Update() {
    auto& walk = _role->GetAction<RoleActionDirectionMove>();
    const Vec3 wanted = _role->Data().CurrentDirection;
    enable = walk.Enable();
    walk.dirction = wanted;
    StepRun();
    TurnAlong();
    // Comes after StepRun, which would otherwise replace it with the action's own answer.
    if (wanted == Vec3::Zero || !_role->CanMove()) isFinished = true;
}

void RunToPoint::SetData(const BehaviourParam& param) {
    _role->GetAction<RoleActionPathMove>().SetTarget(param.VecParam);
}

void RunToPoint::Enter() {
    auto& walk = _role->GetAction<RoleActionPathMove>();
    PrepareRun(walk);
    _role->Rotate().StopRotate();
    walk.enableRotation = false;
    walk.Active();
    TurnAlong();
    Hold({RoleStateValue::InFinding});
}

void RunToPoint::Update() {
    StepRun();
    TurnAlong();
}

void RunToTarget::SetData(const BehaviourParam& param) {
    target = param.TargetParam;
    // Without a target the action keeps its former goal, but Update then finishes the state before
    // it takes a step.
    if (target) _role->GetAction<RoleActionPathMove>().SetTarget(target->Position(), target->GetTargetTrans());
}

void RunToTarget::Enter() {
    auto& walk = _role->GetAction<RoleActionPathMove>();
    PrepareRun(walk);
    _role->Rotate().StopRotate();
    // Here the action does the turning, so there is no TurnAlong as in RunToPoint.
    walk.SetRotateSpeed(SmoothTurn);
    walk.SmoothRotate = true;
    walk.Active();
}

void RunToTarget::Update() {
    if (!target || target->IsDead())
        isFinished = true;
    else
        StepRun();
}

void FleeFromPoint::SetData(const BehaviourParam& param) {
    _role->GetAction<RoleActionFleeMove>().SetFlee(param.VecParam, param.FloatParam);
}

void FleeFromPoint::Enter() {
    auto& walk = _role->GetAction<RoleActionFleeMove>();
    // With false, a change of pose doesn't restart a run clip that plays already.
    PrepareRun(walk, false);
    walk.SetRotateSpeed(QuickTurn);
    walk.Active();
}

void RunToPointAfterIdle::SetData(const BehaviourParam& param) {
    _role->GetAction<RoleActionPathMove>().SetTarget(param.VecParam);
    // A new goal on the way doesn't pass through Enter, so the patience of IsStuck is renewed
    // here; otherwise time spent before the old goal would count against the new one.
    passed_ = _role->Position();
    onTheSpot_ = 0;
}

void RunToPointAfterIdle::Enter() {
    FreeState::Enter();
    platform_ = nullptr; // it may have moved since the last walk
    auto& walk = _role->GetAction<RoleActionPathMove>();
    _role->Motion().SetEnableAvoid(false);
    walk.ClearTempData();
    walk.speed = _role->Attribute().GetMoveSpeed();
    walk.SetRotateSpeed(QuickTurn);
    walk.animationName = _role->Data().ModeData.runAni;
    walk.Active();
}

void RunToPointAfterIdle::Update() {
    auto& walk = _role->GetAction<RoleActionPathMove>();
    walk.Update();
    // Asked on its own line and not inside the condition: it has to record the platform's place in
    // every frame, and the || would skip it whenever the role is stuck.
    const bool isCarried = IsCarried();
    const bool givesUp = (IsStuck() || isCarried) && _role->IsMainPlayer() && !_role->IsInStoryMod();
    isFinished = walk.IsFinished() || givesUp;
    // Stays the last statement, because it hands the role over to another state.
    if (isFinished) _role->Behavior().Start<Idle>();
}

bool RunToPointAfterIdle::IsStuck() {
    constexpr float Patience = 1, Step = 0.1f; // however slow he may be
    onTheSpot_ += engine::Time::Delta();
    if (Distance(passed_, _role->Position()) > Step) {
        passed_ = _role->Position();
        onTheSpot_ = 0;
    }
    return onTheSpot_ >= Patience || _role->Body().HasMount();
}

// Both exchanges store this frame's value and return the last one. On the first frame with a new
// parent isSame is false, so the gap between two platforms isn't taken for a movement. A platform
// that goes from height 2 to 2.1 carries him if he stands on it; one that only turns in place does
// not.
bool RunToPointAfterIdle::IsCarried() {
    engine::Node* platform = _role->GetTrans() ? _role->GetTrans()->Parent() : nullptr;
    const Vec3 before = std::exchange(platformPlace_, platform ? platform->Position() : Vec3());
    const bool isSame = std::exchange(platform_, platform) == platform;
    return platform && isSame && platformPlace_ != before && StandsOn(*_role, *platform);
}

void RunToPointAfterIdle::Exit() {
    FreeState::Exit();
    _role->GetAction<RoleActionPathMove>().DeActive();
}

template<class Action>
void TurningState<Action>::SetData(const BehaviourParam& param) {
    Action& rotate = _role->GetAction<Action>();
    rotate.SetDirection(param.VecParam);
    // The parameter doesn't carry its type openly, so CreatParam has to wrap the same type that
    // the action names as its TargetType.
    rotate.targetTrans = param.ObjectParam.As<typename Action::TargetType>();
}

template<class Action>
void TurningState<Action>::Enter() {
    FreeState::Enter();
    // Ends a turn of the role's own rotation, which would pull against the action.
    _role->Rotate().StopRotate();
    _role->GetAction<Action>().Active();
    _role->GetAction<Action>().SetRotateSpeed(QuickTurn);
}

template<class Action>
void TurningState<Action>::Update() {
    Action& rotate = _role->GetAction<Action>();
    rotate.Update();
    isFinished = rotate.IsFinished();
}

template<class Action>
void TurningState<Action>::Exit() {
    FreeState::Exit();
    _role->GetAction<Action>().DeActive();
}

template class TurningState<RoleActionSpeedRotate>;
template class TurningState<RoleActionRotate>;

BehaviourParam RotateBySpeed::CreatParam(Vec3 direction, TransformObject* target) {
    return {.ObjectParam = base::ObjectRef(target), .VecParam = direction};
}

void RotateBySpeed::Enter() {
    TurningState::Enter();
    PlayIdle(*_role, 0.2f);
}

BehaviourParam RotateTo::CreatParam(Vec3 direction, engine::Node* target) {
    return {.ObjectParam = base::ObjectRef(target), .VecParam = direction};
}

void PlayAnimation::SetData(const BehaviourParam& param) {
    ClipName = param.StringParam;
    lineEvent = param.IntParam;
    effect = param.IntParam2;
    sound = param.IntParam3;
    clamp = param.BoolParam;
}

void PlayAnimation::Enter() {
    RoleBevSate::Enter();
    Play();
    _role->AddEvent(EventNotify::PoseChange, {this, &PlayAnimation::OnModeChange});
}

void PlayAnimation::Exit() {
    RoleBevSate::Exit();
    _role->RmvEvent(EventNotify::PoseChange, {this, &PlayAnimation::OnModeChange});
}

/// Something has moved the role in another pose. Without its clip the state would never end.
void PlayAnimation::OnModeChange(EventNotify, Role& role, const RoleEventParam*) {
    // A clip that still runs is left alone, since starting it again would put off its end.
    if (!role.Animation().IsPlaying(ClipName)) Play();
}

void PlayAnimation::Play() {
    RoleAnimation& animation = _role->Animation();
    // A looping clip has no end to report and gets an empty callback, so the state lasts until
    // another replaces it. For other clips OnClipEnd finishes the state, unless clamp asks to hold
    // the last pose.
    animation.PlayAnimationEvent(ClipName, lineEvent, effect, sound,
                                 animation.IsLoopState(ClipName) ? CallBack()
                                                                 : CallBack(this, &PlayAnimation::OnClipEnd));
}
