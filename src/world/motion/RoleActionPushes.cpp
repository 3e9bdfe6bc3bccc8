/*
 * Moves a role in four ways: a pull to a held point, a slide that slows down, a jump and a glide
 * to a facing. The callers set the values first, then Active prepares the run and Update hands the
 * steps to RoleMotion. The jump differs: it gives its force to the motion once, and afterwards
 * just watches whether the role still flies or falls in order to change state.
 */
#include "world/motion/RoleActionPushes.h"

#include "world/body/RoleAnimation.h"
#include "world/body/RoleMotion.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/Role.h"

using base::Vec3;

void RoleActionDragToTarget::SetFollowTrans(Role& role, Vec3 offset, float addSpeed) {
    // Update does nothing without mTarget, and the overload for a transform leaves it as it is, so
    // a pull has to begin with this one.
    mTarget = &role;
    SetFollowTrans(role.GetFeetTrans(), offset, addSpeed);
}

void RoleActionDragToTarget::SetFollowTrans(base::Ref<TransformObject> trans, Vec3 offset, float addSpeed) {
    mAddSpeed = addSpeed;
    mFollowTrans = trans;
    mOffsetPos = offset;
    if (trans && trans->IsValid()) mLastTargetPos = trans->TransformPoint(offset);
}

void RoleActionDragToTarget::Active() {
    RoleAction::Active();
    hasArrived = false;
}

void RoleActionDragToTarget::Update() {
    if (!mTarget || mTarget->IsDead() || !mFollowTrans || !mFollowTrans->IsValid()) return;
    const Vec3 point = mFollowTrans->TransformPoint(mOffsetPos);
    _role->Motion().PassOthers(true); // several may be dragged to one point
    if (!hasArrived) {
        const float before = std::exchange(mSpeed, mSpeed + mAddSpeed * DeltaTime());
        // The mean of the old and new speed makes the way independent of the frame rate. From
        // rest, with 500 added per second and a frame of 0.02 s, the speed becomes 10 and the step
        // 0.02 * 5 = 0.1.
        const float step = DeltaTime() * (before + mSpeed) / 2;
        // The role heads for where the point was at the previous update, and the present point is
        // stored for the next one. Once it has arrived, it is set on the present point.
        const Vec3 way = std::exchange(mLastTargetPos, point) - _role->Position();
        hasArrived = way.SquaredLength() <= step * step;
        if (!hasArrived) return _role->Motion().Move(way.Normalized() * step);
    }
    _role->Motion().MovePosition(point);
}

void RoleActionDragToTarget::ClearTempData() {
    RoleAction::ClearTempData();
    mTarget = nullptr;
    SetFollowTrans(nullptr, {}, DefaultAddSpeed);
    mSpeed = 0;
}

void RoleActionGragMove::SetValue(Vec3 direction, float distance, float costTime) {
    _direction = Horizontal(direction).Normalized();
    _distance = distance;
    _costTime = costTime;
}

void RoleActionGragMove::SetValueByDamp(Vec3 direction, float distance, float damp) {
    // An even deceleration covers distance = damp * time² / 2, solved here for the time: distance
    // 4 and damp 2 take 2 seconds.
    SetValue(direction, distance, damp == 0 ? 0.5f : std::sqrt(std::abs(2 * distance / damp)));
}

void RoleActionGragMove::Active() {
    RoleAction::Active();
    rest = _direction * _distance;
    // An even slowdown starts at twice the mean speed. For 6 units in 2 seconds it starts at 6 and
    // loses 3 per second, reaching 0 just at the end.
    currentSpeed = _costTime > 0 ? 2 * _distance / _costTime : 0;
}

void RoleActionGragMove::Update() {
    if (isFinished) return;
    Vec3 step = _direction * (DeltaTime() * currentSpeed);
    if (_costTime > 0) currentSpeed -= 2 * _distance / (_costTime * _costTime) * DeltaTime();
    // Frames of uneven length make the sum of the steps inexact, so the last step is whatever rest
    // remains and the total is always _distance. A _costTime of 0 or less covers it all in one
    // step.
    isFinished = _costTime <= 0 || currentSpeed < 0 || step.SquaredLength() >= rest.SquaredLength();
    if (isFinished) step = rest;
    rest -= step;
    _role->Motion().Move(step);
}

void RoleActionJumpToPoint::Init(Role& role) {
    RoleAction::Init(role);
    rotate.trans = role.GetTrans();
    rotate.rotateSpeed = 5;
}

void RoleActionJumpToPoint::SetStartEffect(int effect, int sound, int eventID) {
    startEffectPlay = effect;
    startSoundPlay = sound;
    startEventPlay = eventID;
}

void RoleActionJumpToPoint::SetAnimation(std::string_view start, std::string_view up, std::string_view down,
                                         std::string_view end) {
    startAni = start;
    upAni = up;
    downAni = down;
    endAni = end;
}

void RoleActionJumpToPoint::SetTargetPoint(Vec3 pos, float height) {
    targetPoint = pos;
    SetJumpValueByHeight(height);
}

void RoleActionJumpToPoint::SetJumpValueByHeight(float height) {
    // The force depends on gravity, airDamp, targetPoint and the present position, so a later
    // change to one of them needs a new call.
    force = MoveFunction::CalculateJumpFoceBetweenPoints(height, gravity, airDamp, _role->Position(), targetPoint);
}

void RoleActionJumpToPoint::SetJumpValueByTime(float time) {
    force = MoveFunction::CalculateJumpFoceBetweenPointsByTime(time, gravity, airDamp, _role->Position(), targetPoint);
}

void RoleActionJumpToPoint::Reset() {
    RoleAction::Reset();
    rotate.Reset();
    currentState = State::Start;
}

void RoleActionJumpToPoint::ClearTempData() {
    RoleAction::ClearTempData();
    OnTouchGround = nullptr;
    SetStartEffect(0, 0, 0);
    SetAnimation({}, {}, {}, {});
}

void RoleActionJumpToPoint::Begin(State state, const std::string& clip, std::string_view usual, float fade) {
    currentState = state;
    AnimationOptions options{.crossLength = fade};
    // Only the start clip carries the effect, sound and shake; otherwise the later clips would set
    // them off again.
    if (state == State::Start)
        options = {.crossLength = fade, .effect = startEffectPlay, .sound = startSoundPlay, .shake = startEventPlay};
    _role->Animation().PlayAnimation(clip.empty() ? usual : clip, options);
}

void RoleActionJumpToPoint::Update() {
    if (isFinished) return;
    RoleMotion& motion = _role->Motion();
    if (!std::exchange(isStarted, true)) {
        Begin(State::Start, startAni, "Jump_Start", 0.2f);
        // The direction is taken once, at the first update, and does not follow later changes of
        // targetPoint.
        rotate.dirction = targetPoint - _role->Position();
    }
    if (rotateToTarget && (currentState == State::Up || currentState == State::Down)) rotate.Update();
    switch (currentState) {
    case State::Start:
        if (!_role->Animation().HasEnded()) break;
        Begin(State::Up, upAni, "Jump_Up", 0.1f);
        motion.AddFlyForceSpeed(force, gravity, airDamp, targetPoint.y);
        break;
    case State::Up:
        // Having left the air also leads to Down, so a jump that lands without being seen to fall
        // does not hang in Up.
        if (motion.IsFalling() || !motion.IsFly()) Begin(State::Down, downAni, "Jump_Down", 0.2f);
        break;
    case State::Down:
        if (motion.IsFly()) break;
        OnTouchGround();
        // The callback may release the role, and then no landing clip is started.
        if (!_role->IsRelease()) Begin(State::Touch_Ground, endAni, "Jump_End", 0.1f);
        break;
    case State::Touch_Ground:
        isFinished = _role->Animation().HasEnded();
        break;
    }
    if (motion.IsFly()) motion.PassOthers(); // also in the first frame of its leap
}

void RoleActionSmoothMatch::Active() {
    RoleAction::Active();
    // Without its height the direction turns the role about the vertical and does not tilt it.
    targetDirection.y = 0;
    if (rotateType == MatchRotateType::EndRotate) _role->LookAt(targetPos);
    targetRotation = base::Quat::Look(targetDirection);
    startRotation = _role->GetFeetTrans()->Rotation();
}

void RoleActionSmoothMatch::Update() {
    if (isFinished) return;
    RoleMotion& motion = _role->Motion();
    const Vec3 step = StepTowards(targetPos, rushSpeed);
    motion.PassOthers();
    motion.Move(step);
    isFinished = progress >= 1 || motion.IsHeldUp(step);
    // The turn is measured from startRotation and not from the present one, so a progress of 1
    // gives exactly the target facing. With EndRotate the facing is set at the finish, even if the
    // role was held up short of the point.
    if (rotateType == MatchRotateType::MoveRotate)
        _role->SetRotationEuler(Lerp(startRotation, targetRotation, progress).EulerAngles());
    else if (isFinished)
        _role->LookAt(_role->Position() + targetDirection);
}
