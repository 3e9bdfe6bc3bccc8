/*
 * Drives rushes whose steps can be cut short by walls and targets. The two rushes work out a
 * wished step, pass it through TryMove of their common base, and give the result to RoleMotion.
 * SetCheck switches the checking on and has to come before Active, which starts the checker;
 * without it TryMove returns the step unchanged and IsMoveMustStop stays false.
 */
#include "world/motion/RoleActionRushes.h"

#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/Role.h"

using base::Vec3;

void RoleActionRayCheck::Init(Role& role) {
    RoleAction::Init(role);
    check.MoveRole = &role;
    check.Check = {this, &RoleActionRayCheck::Compare};
}

void RoleActionRayCheck::SetCheck(CheckTargetType type, float checkRadius, float checkLength, bool hitWallStop,
                                  bool hitTargetStop, bool checkOnce, MoveCheckTarget::TargetsHandle onHit) {
    OpenColliderCheck = true;
    CheckType = type;
    check.CheckRadius = checkRadius;
    check.CheckLength = checkLength;
    // The radius is read here once, so a role that changes its size needs a new SetCheck.
    check.MoveRadius = _role->GetTargetRadius();
    check.CheckOnce = checkOnce;
    check.HitWallStop = hitWallStop;
    check.HitTargetStop = hitTargetStop;
    check.OnHitTarget = std::move(onHit);
    // With None the steps still go through the checker, but its search for targets is off.
    check.CheckTarget = type != CheckTargetType::None;
}

bool RoleActionRayCheck::Compare(ITargetable& target) {
    switch (CheckType) {
    case CheckTargetType::All:
        return true;
    case CheckTargetType::Enemy:
        return !_role->IsFriendly(target);
    case CheckTargetType::Friend:
        return _role->IsFriendly(target);
    default:
        return false;
    }
}

Vec3 RoleActionRayCheck::TryMove(Vec3 delta, float length) {
    if (!OpenColliderCheck) return delta;
    if (enable && !hasMetItsEnd_) _role->Motion().PassOthers();
    const Vec3 step = check.CheckTargetMove(delta, length);
    // The exchange stands last, so it runs only once the checker has stopped at a target, and the
    // role is moved back at most once per activation.
    if (check.HitTargetStop && check.IsStop() && !std::exchange(hasMetItsEnd_, true))
        _role->Motion().LeaveBy(-delta); // a friend may stand right before the target, which it has to face
    return step;
}

void RoleActionRayCheck::Active() {
    RoleAction::Active();
    hasMetItsEnd_ = false;
    if (OpenColliderCheck) check.Start();
}

void RoleActionRayCheck::ClearTempData() {
    RoleAction::ClearTempData();
    check.ClearDelegate();
    OpenColliderCheck = false;
}

void RoleActionRushMove::Init(Role& role) {
    RoleActionRayCheck::Init(role);
    rotate.SetTrans(role.GetTrans());
}

void RoleActionRushMove::SetAnimation(std::string_view name, int effect, int sound) {
    animationName = name;
    effectPlay = effect;
    soundPlay = sound;
}

void RoleActionRushMove::SetRotate(float rotateSpeed, const ITargetable* target, Vec3 targetDirection) {
    TransformObject* feet = target ? target->GetFeetTrans() : nullptr;
    rotate.SetTargetTrans(feet);
    // A target with feet overrides targetDirection, which serves only when there is nothing to
    // follow.
    rotate.Direction = feet ? Horizontal(feet->Position() - _role->Position()) : targetDirection;
    rotate.StartRotateTime = rotate.EndRotateTime = 0;
    rotate.FollowType = ROTATE_FOLLOW_TYPE::FOLLOW_TARGET;
    rotate.RotateType = ROTATE_TYPE::BY_SPEED;
    rotate.RotateSpeed = rotateSpeed;
    rotate.Reset();
}

void RoleActionRushMove::Active() {
    RoleActionRayCheck::Active();
    if (!animationName.empty())
        _role->Animation().PlayAnimation(animationName,
                                         {.crossLength = 0.1f, .effect = effectPlay, .sound = soundPlay});
}

void RoleActionRushMove::Update() {
    if (isFinished) return;
    duration += DeltaTime();
    rotate.Update();
    const Vec3 forward = _role->Body().Forward();
    Vec3 step = forward * (RushSpeed * DeltaTime());
    float length = step.Length();
    // The last step is cut to fit: with RushLength 5, 4.8 covered and a step of 0.5, the role
    // moves 0.2 and is finished.
    if (RushLength > 0 && currentLength + length > RushLength) {
        length = RushLength - currentLength;
        step = step.Normalized() * length;
        isFinished = true;
    }
    // The wished length is counted before TryMove, so a step shortened by the checker still uses
    // up RushLength in full.
    currentLength += length;
    step = TryMove(step, length);
    if (IsMoveMustStop()) isFinished = true;
    _role->Motion().Move(step);
}

void RoleActionRushMove::Reset() {
    RoleActionRayCheck::Reset();
    currentLength = 0;
}

void RoleActionRushMove::ClearTempData() {
    RoleActionRayCheck::ClearTempData();
    rotate.RotateType = ROTATE_TYPE::None;
    SetAnimation({}, 0, 0);
}

void RoleActionRushToTarget::SetTargetTrans(base::Ref<TransformObject> target) {
    targetTrans = target;
    // Called for its side effect: it stores the position in targetPos, which remains the goal if
    // the transform is gone later.
    TargetPos();
}

Vec3 RoleActionRushToTarget::TargetPos() {
    if (targetTrans) targetPos = targetTrans->Position();
    return targetPos;
}

void RoleActionRushToTarget::Active() {
    RoleActionRayCheck::Active();
    currentMoveVec = {};
    startPos = _role->Position();
}

void RoleActionRushToTarget::Update() {
    if (isFinished) return;
    // The aim lies stopDis before the target, seen from the start: from 0 to a target at 10 with
    // stopDis 2 it is 8. Measuring from startPos keeps the direction steady when the role is
    // already close to the target.
    const Vec3 target = TargetPos(), aim = target - Horizontal(target - startPos).Normalized() * stopDis;
    _role->LookAt(target);
    Vec3 step = StepTowards(aim, rushSpeed);
    currentMoveVec += step;
    // currentMoveVec is a sum of vectors, so the limit applies to the distance from the start and
    // not to the length of a curved path.
    isFinished =
        progress >= 1 || (maxRushLength > 0 && currentMoveVec.SquaredLength() >= maxRushLength * maxRushLength);
    if (!OpenColliderCheck) _role->Motion().PassOthers(); // only the target ends it
    step = TryMove(step);
    _role->Motion().Move(step);
    // A stop by the checker short of the aim clears enable, while being held up by the motion
    // counts as finished. Callers can tell the two apart by that.
    if (progress < 1 && IsMoveMustStop())
        enable = false;
    else
        isFinished |= _role->Motion().IsHeldUp(step);
}

void RoleActionRushToTarget::ClearTempData() {
    RoleActionRayCheck::ClearTempData();
    targetTrans = nullptr;
    maxRushLength = 0;
}
