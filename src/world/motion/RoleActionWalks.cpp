/*
 * Steers the role's motion, which does the actual moving, and fits the turn and the clip to it.
 * Active of the base class chooses what moves the role and starts the clip, then each action
 * starts its move: in a direction, along a path or away from a point. DeActive stops it. In
 * between, Update renews the speed, turns the role by the direction that the motion reports, and
 * asks the motion whether the move is over.
 */
#include "world/motion/RoleActionWalks.h"

#include "engine/core/Time.h"
#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/Role.h"

using base::Vec3;

void RoleActionMoveBase::Init(Role& role) {
    RoleAction::Init(role);
    rotate.trans = smoothRotate.trans = role.GetTrans();
}

void RoleActionMoveBase::SetData(std::string_view aniName, float newRotateSpeed, float moveSpeed, bool isAniMove,
                                 bool haveRotation, bool adjustAniSpeed) {
    animationName = aniName;
    rotateSpeed = newRotateSpeed;
    speed = moveSpeed;
    useAnimationMove = isAniMove;
    enableRotation = haveRotation;
    autoAdjustAnimationSpeed = adjustAniSpeed;
}

void RoleActionMoveBase::Active() {
    RoleAction::Active();
    _role->Motion().SetCurrentMotionMod(useAnimationMove ? Motion_Mod::Animator : Motion_Mod::Speed);
    if (!animationName.empty()) _role->Animation().PlayAnimation(animationName, 0.1f, 1, false);
    // Handed on only here, so a speed from SetRotateSpeed during a walk counts from the next
    // Active.
    rotate.rotateSpeed = smoothRotate.rotateSpeed = rotateSpeed;
    rotate.Reset();
}

void RoleActionMoveBase::ClearTempData() {
    RoleAction::ClearTempData();
    animationName.clear();
    useAnimationMove = SmoothRotate = false;
    enableRotation = autoAdjustAnimationSpeed = true;
}

void RoleActionMoveBase::UpdateRotation() {
    if (!enableRotation) return;
    DirectionTurner& turner = SmoothRotate ? static_cast<DirectionTurner&>(smoothRotate) : rotate;
    turner.dirction = _role->Motion().CurrentMoveDirction();
    turner.Update();
    // A turner that has got there ignores new directions until it is reset, and the walk may bend
    // again.
    turner.Reset();
}

// A clip with an orignSpeed of 2 on a body of scale 1.5 has a pace of 3, so at a real speed of 6
// it plays twice as fast. Without a pace above 0 the speed of the clip is left alone.
void RoleActionMoveBase::UpdateAnimatonSpeed() {
    RoleAnimation& animation = _role->Animation();
    const AnimationData* clip = animation.CurrentAnimationData().get();
    const float pace = clip ? clip->orignSpeed * _role->Body().BodyScale() : 0;
    if (autoAdjustAnimationSpeed && pace > 0) animation.SetCurrentSpeed(_role->Motion().RealMoveSpeed() / pace);
}

void RoleActionDirectionMove::Active() {
    RoleActionMoveBase::Active();
    _role->Motion().SetCurrentMoveSpeed(speed);
    _role->Motion().StartDirectionMove(dirction);
}

void RoleActionDirectionMove::Update() {
    RoleMotion& motion = _role->Motion();
    dirction.y = 0;
    motion.SetCurrentMoveDirection(dirction);
    motion.SetCurrentMoveSpeed(speed);
    UpdateRotation();
    UpdateAnimatonSpeed();
    isFinished = motion.DirectionMoveEnd();
}

void RoleActionDirectionMove::DeActive() {
    RoleActionMoveBase::DeActive();
    RoleMotion& motion = _role->Motion();
    motion.StopDirectionMove();
    motion.SetCurrentMoveSpeed(0);
    motion.SetCurrentMoveDirection({});
}

void RoleActionDirectionMove::ClearTempData() {
    RoleActionMoveBase::ClearTempData();
    if (_role && _role->GetTrans()) dirction = _role->Body().Forward();
}

void RoleActionPathMove::SetTarget(Vec3 pos, base::Ref<TransformObject> trans) {
    targetPoint = trans ? trans->Position() : pos;
    targetTrans = trans;
    // A point goes to the motion at once, so Init must have come first; something that moves is
    // looked up in Active and in each update.
    if (!trans) _role->Motion().SetPathTargetPoint(pos);
}

void RoleActionPathMove::Active() {
    RoleActionMoveBase::Active();
    _role->Motion().StartPath(GetTargetPoint());
    _role->Motion().SetPathSpeed(speed);
    heldUpTime = detour = 0;
    closest = std::numeric_limits<float>::max();
}

void RoleActionPathMove::Update() {
    if (isFinished && !targetTrans) return;
    RoleMotion& motion = _role->Motion();
    // Before the new target, which makes the motion forget that it has arrived, and go on.
    isFinished = motion.ReachTarget() || IsHeldUp();
    motion.SetPathSpeed(speed);
    UpdateRotation();
    if (targetTrans) motion.SetPathTargetPoint(targetPoint = targetTrans->Position());
    UpdateAnimatonSpeed();
}

// Gives up on a point in two ways: after half a second of standing blocked close to the end, or
// after walking 10 without getting nearer than before. With a radius of 0.5, close means within
// 1.5, and the walking adds up only within 4.
bool RoleActionPathMove::IsHeldUp() {
    constexpr float Patience = 0.5f, Near = 1;
    constexpr float Around = 3, LongestDetour = 10; // whoever walks around friends might circle there for ever
    if (targetTrans) return false;
    const RoleMotion& motion = _role->Motion();
    // The way may end before a point that nobody can reach.
    const Vec3 end = motion.Path().empty() ? targetPoint : motion.Path().back();
    const float left = Horizontal(end - _role->Position()).Length(), radius = _role->GetTargetRadius();
    const bool mayEnd = endsAnywhere || left < Near + radius;
    const bool stands = mayEnd && motion.IsHeldUp(Vec3::Forward * (speed * engine::Time::Delta()));
    heldUpTime = stands ? heldUpTime + DeltaTime() : 0;
    // Farther out the distance is taken over even when it grows, so a path that first leads away
    // isn't mistaken for circling.
    if (left < closest || left > Around + 2 * radius) {
        closest = left;
        detour = 0;
    }
    detour += Horizontal(motion.CurrentRealVectorSpeed()).Length() * engine::Time::Delta();
    return heldUpTime >= Patience || detour >= LongestDetour;
}

void RoleActionPathMove::DeActive() {
    RoleActionMoveBase::DeActive();
    _role->Motion().EndPath();
}

void RoleActionPathMove::ClearTempData() {
    RoleActionMoveBase::ClearTempData();
    endsAnywhere = false;
}

void RoleActionFleeMove::Active() {
    RoleActionMoveBase::Active();
    // The point and the length are read only here, so a SetFlee during the flight counts from the
    // next Active.
    _role->Motion().StartFleePath(avoidPoint, fleeLength);
    _role->Motion().SetPathSpeed(speed);
}

void RoleActionFleeMove::Update() {
    if (isFinished) return;
    UpdateRotation();
    _role->Motion().SetPathSpeed(speed);
    UpdateAnimatonSpeed();
    isFinished = _role->Motion().ReachTarget();
}

void RoleActionFleeMove::DeActive() {
    RoleActionMoveBase::DeActive();
    _role->Motion().EndPath();
}
