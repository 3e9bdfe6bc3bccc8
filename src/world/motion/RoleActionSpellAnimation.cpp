/*
 * Plays the clip of a spell and hangs the shot, the release, the wait and an optional move on its
 * progress. The setters come first; Active then starts the clip, fills in times from its data and
 * prepares the turn. Update reads progress back from the animation and goes through the shot, the
 * release and the move in that order. Fire, back, wait and move times are shares of the clip,
 * whereas the turn runs on clip time. ResetDeltaMove filters the motion that the clip itself
 * brings.
 */
#include "world/motion/RoleActionSpellAnimation.h"

#include "world/body/RoleAnimation.h"
#include "world/body/RoleBody.h"
#include "world/body/RoleMotion.h"
#include "world/motion/MoveFunction.h"
#include "world/roles/Role.h"

using base::Vec3;

void RoleActionSpellAnimation::SetFireHandle(CallBack onFire, float time, bool useAnimationFirePoint) {
    OnFire = std::move(onFire);
    FireTime = time;
    autoFire = useAnimationFirePoint;
}

void RoleActionSpellAnimation::SetRotate(ROTATE_FOLLOW_TYPE followtype, ROTATE_TYPE rotatetype, float startrotatetime,
                                         float endrotatetime, float rotatespeed) {
    rotateFollowType = followtype;
    rotateType = rotatetype;
    startRotateTime = startrotatetime;
    endRotateTime = endrotatetime;
    rotateSpeed = rotatespeed;
}

void RoleActionSpellAnimation::SetEffect(int effectplay, int soundplay, int shakeplay, int eventplay) {
    effectPlayID = effectplay;
    soundPlayID = soundplay;
    shakePlayID = shakeplay;
    lineAction = eventplay;
}

void RoleActionSpellAnimation::SetITargetable(base::Ref<ITargetable> target, Vec3 targetDirection, float stopDis) {
    _target = target;
    _stopDis = stopDis;
    targetTrans = target ? target->GetTargetTrans() : nullptr;
    spellDirection = targetDirection;
}

void RoleActionSpellAnimation::SetMove(float length, float starttime, float endtime) {
    moveLength = length;
    startMoveTime = starttime;
    endMoveTime = endtime;
}

float RoleActionSpellAnimation::Length() const { return _role->Animation().CurrentLength(); }

void RoleActionSpellAnimation::Init(Role& role) {
    RoleActionRayCheck::Init(role);
    rotate.SetTrans(role.GetTrans());
    // Update hands the clip time to the turner, so the turn keeps pace with the animation.
    rotate.autoTime = false;
}

void RoleActionSpellAnimation::ClearTempData() {
    RoleActionRayCheck::ClearTempData();
    SetEffect(0, 0, 0, 0);
    // _stopDis is passed back in, so it outlives the clearing.
    SetITargetable(nullptr, {}, _stopDis);
    animationSpeed = aniMotionScale = 1;
    rotateType = ROTATE_TYPE::None;
    startRotateTime = endRotateTime = FireTime = backTime = waitTime = moveLength = 0;
    fireAfterRotate = autoFire = autoBack = autoWait = false;
    OnFire = OnFree = OnMoveEnd = nullptr;
    frozenXMove = HitContinueMove = true;
}

void RoleActionSpellAnimation::Reset() {
    RoleActionRayCheck::Reset();
    rotate.Reset();
    fired = moveEnd = false;
    lastMoveLength = {};
    // A callback may restart this action from within Update, which notices it by this number.
    ++run_;
}

void RoleActionSpellAnimation::SetLocalTimeScale(float scale) {
    RoleActionRayCheck::SetLocalTimeScale(scale);
    rotate.SetLocalTimeScale(scale);
}

void RoleActionSpellAnimation::Active() {
    RoleActionRayCheck::Active();
    _role->Animation().PlayAnimation(animationName, {.crossLength = 0.1f,
                                                     .speed = animationSpeed,
                                                     .motionScale = aniMotionScale,
                                                     .effect = effectPlayID,
                                                     .sound = soundPlayID,
                                                     .shake = shakePlayID,
                                                     .lineAction = lineAction});
    // After the clip, whose start drops the filter.
    _role->Motion().OnBeforeDeltaMove = {this, &RoleActionSpellAnimation::ResetDeltaMove};
    // This needs the new clip to be playing already, and has to precede the turn times below,
    // which may use FireTime.
    TakeClipTimes();

    rotate.SetTargetTrans(targetTrans);
    rotate.Direction = spellDirection;
    // Shares become clip time here: 0.25 of a clip of length 2 starts the turn at 0.5. If the shot
    // waits for the turn, the turn has to end by FireTime.
    rotate.StartRotateTime = Length() * startRotateTime;
    rotate.EndRotateTime = Length() * (FiresAfterTurn() ? FireTime : endRotateTime);
    rotate.FollowType = rotateFollowType;
    rotate.RotateType = rotateType;
    rotate.RotateSpeed = rotateSpeed;
}

void RoleActionSpellAnimation::TakeClipTimes() {
    const AnimationData* clip = _role->Animation().CurrentAnimationData().get();
    if (!clip) return;
    // The clip's own fire point wins. Without one, FireTime is capped at 1, as a clip that plays
    // once would not get past that: 3 becomes 1.
    if (autoFire) FireTime = clip->firePoint > 0 ? clip->firePoint : std::min(FireTime, 1.0f);
    if (autoBack) backTime = clip->attackWait > 0 ? clip->attackWait : 1;
    if (autoWait) waitTime = clip->attackEffective > 0 ? clip->attackEffective : 1;
    if (moveLength <= 0) return;
    // A 0 means that no time was given, and each end of the window is filled in separately.
    if (startMoveTime == 0) startMoveTime = clip->startMoveTime;
    if (endMoveTime == 0) endMoveTime = clip->endMoveTime;
}

void RoleActionSpellAnimation::Update() {
    if (isFinished) return;
    const RoleAnimation& animation = _role->Animation();
    const unsigned run = run_;
    progress = animation.GetCurrentAnimationProgress();
    duration = animation.GetCurrentAnimationTime();
    rotate.SetTime(duration);
    rotate.Update();

    // With FireTime 0 the shot does not wait for the turn.
    const bool isTurning = FireTime > 0 && FiresAfterTurn() && !rotate.IsFinished();
    if (!fired && progress >= FireTime && !isTurning) {
        // Set before the call, so that the callback cannot cause a second shot in the same run.
        fired = true;
        OnFire();
        // After a restart, the values read above belong to the old run and must not be applied to
        // the new one.
        if (run != run_) return;
    }
    // isBack is set along with the finish, so OnFree is not called once the clip has run out.
    if (progress >= 1 && !animation.CurrentLoop()) isFinished = isBack = true;

    // With autoFire, a shot delayed by the turn also holds back the release and the wait, even if
    // progress has passed their times.
    const bool mayGoOn = fired || !autoFire;
    if (backTime > 0 && !isBack && progress >= backTime && mayGoOn) {
        isBack = true;
        OnFree();
        if (run != run_) return;
    }
    if (waitTime > 0) isWait = mayGoOn && progress >= waitTime && progress <= backTime;
    if (moveLength > 0) UpdateMove();
}

void RoleActionSpellAnimation::UpdateMove() {
    const float window = endMoveTime - startMoveTime;
    // For a window from 0.2 to 0.6 and moveLength 4, progress 0.3 gives a share of 0.25, so 1 unit
    // is due. Past the end, or with an empty window, the share is 1 and the whole rest is due at
    // once.
    const float share = window > 0 && progress < endMoveTime ? (progress - startMoveTime) / window : 1;
    if (share < 0) return;
    // The exchange yields the old value, so the update that reaches the end still takes its last
    // step.
    if (!std::exchange(moveEnd, moveEnd || share >= 1)) {
        const Vec3 due = _role->Body().Forward() * (share * moveLength);
        // Only the difference to what was due before is moved, so a long frame loses nothing.
        _role->Motion().Move(CheckedStep(due - std::exchange(lastMoveLength, due)));
    }
    // This can run again on later updates, so the handler has to bear repeated calls.
    if (moveEnd) OnMoveEnd();
}

Vec3 RoleActionSpellAnimation::CheckedStep(Vec3 step) {
    step = TryMove(step);
    if (IsMoveMustStop() && !HitContinueMove) isFinished = true;
    return step;
}

Vec3 RoleActionSpellAnimation::ResetDeltaMove(Vec3 delta) {
    constexpr float Closeness = 0.6f; // of the squared distance at which the two would touch
    if (_target && _target->IsTargetAvailable() && _stopDis > 0 && _role->Motion().IsAnimatorMoveEnable()) {
        const TransformObject* centre = _target->GetTargetTrans();
        if (!centre) return delta;
        if (frozenXMove) delta = ProjectOnPlane(delta, _role->GetFeetTrans()->Right());
        const Vec3 away = Horizontal(_role->Position() - centre->Position());
        const float reach = _target->GetTargetRadius() + _stopDis;
        // Only steps towards the target are dropped. With a target radius of 0.5 and _stopDis 1.5
        // the reach is 2, and the limit 4 * 0.6 = 2.4 squared, or about 1.55 units.
        if (Dot(delta, away) < 0 && away.SquaredLength() <= reach * reach * Closeness) delta = {};
    }
    // With a moveLength, UpdateMove sends its own steps through the checker, and the clip's motion
    // passes without it.
    return moveLength == 0 ? CheckedStep(delta) : delta;
}
