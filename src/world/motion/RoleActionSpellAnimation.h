#pragma once

#include "world/motion/RoleActionRushes.h"

/// Plays the clip of a cast and goes by its clock: fires, turns the role, moves it, and frees it in the back-swing. All
/// times are shares of the clip, as is its progress; its duration is the seconds of the clip.
class RoleActionSpellAnimation final : public RoleActionRayCheck {
public:
    // These outlast ClearTempData, as do the stop distance and the window of the move.
    std::string animationName;
    ROTATE_FOLLOW_TYPE rotateFollowType{};
    float rotateSpeed = 0;

    int effectPlayID = 0, soundPlayID = 0, shakePlayID = 0, lineAction = 0;
    float animationSpeed = 1, aniMotionScale = 1;

    base::Ref<TransformObject> targetTrans;
    base::Vec3 spellDirection; // to turn to, for want of a target
    ROTATE_TYPE rotateType = ROTATE_TYPE::None;
    float startRotateTime = 0, endRotateTime = 0;
    bool fireAfterRotate = false; // a turn by time ends at the fire, which waits for it

    float FireTime = 0;                                        // with autoFire, for clips whose row has none
    float backTime = 0, waitTime = 0;                          // 0 for none
    bool autoFire = false, autoBack = false, autoWait = false; // the row of the clip gives these times
    CallBack OnFire;
    CallBack OnFree;    // the back-swing begins before the clip has ended
    CallBack OnMoveEnd; // in each update from the end of the move on

    bool frozenXMove = true;      // with a target, the clip doesn't move the role sideways
    bool HitContinueMove = false; // what stops the role doesn't end the cast; true after ClearTempData

    void SetFireHandle(CallBack onFire, float time, bool useAnimationFirePoint);
    void SetRotate(ROTATE_FOLLOW_TYPE followtype, ROTATE_TYPE rotatetype, float startrotatetime, float endrotatetime,
                   float rotatespeed);
    void SetEffect(int effectplay, int soundplay, int shakeplay, int eventplay);
    /// The clip won't carry the role into the target, where the stop distance is above 0.
    void SetITargetable(base::Ref<ITargetable> target, base::Vec3 targetDirection, float stopDis);
    /// Forward, on top of what the clip does. Times of 0 are taken from the row of the clip.
    void SetMove(float length, float starttime, float endtime);

    /// The action has fired.
    bool Success() const { return fired; }
    bool AnimationOver() const { return isFinished; }
    /// Of the clip, in seconds.
    float Length() const;

    void Init(Role& role) override;
    void Active() override;
    void Update() override;
    void Reset() override;
    void ClearTempData() override;
    void SetLocalTimeScale(float scale) override;
    /// The filter of the role's root motion, until its next clip.
    base::Vec3 ResetDeltaMove(base::Vec3 delta);

private:
    bool FiresAfterTurn() const { return fireAfterRotate && rotateType == ROTATE_TYPE::BY_TIME; }
    void TakeClipTimes();
    void UpdateMove();
    base::Vec3 CheckedStep(base::Vec3 step);

    RotateToTarget rotate;
    base::Ref<ITargetable> _target;
    float _stopDis = 0;
    float moveLength = 0, startMoveTime = 0, endMoveTime = 0;
    base::Vec3 lastMoveLength;
    bool fired = false, moveEnd = false;
    unsigned run_ = 0; // callbacks may begin the next cast with this very object
};
