#pragma once

#include "world/motion/MoveCheckTarget.h"
#include "world/motion/RoleAction.h"
#include "world/motion/Turners.h"

/// An action whose steps may be checked against walls and targets. ClearTempData switches that off and forgets the
/// callbacks, but leaves the other settings of the checker.
class RoleActionRayCheck : public RoleAction {
public:
    bool OpenColliderCheck = false;
    CheckTargetType CheckType = CheckTargetType::None;

    void SetCheck(CheckTargetType type, float checkRadius, float checkLength, bool hitWallStop, bool hitTargetStop,
                  bool checkOnce, MoveCheckTarget::TargetsHandle onHit);
    RoleMoveCheckTarget& Check() { return check; }
    /// Whether it is of the side that is looked for.
    bool Compare(ITargetable& target);

    /// The step that may be taken. It goes through other characters, up to the target that stops the move.
    base::Vec3 TryMove(base::Vec3 delta, float length);
    base::Vec3 TryMove(base::Vec3 delta) { return TryMove(delta, delta.Length()); }
    bool IsMoveMustStop() const { return OpenColliderCheck && check.IsStop(); }

    void Init(Role& role) override;
    void Active() override;
    void ClearTempData() override;

private:
    RoleMoveCheckTarget check;
    bool hasMetItsEnd_ = false; // the check may count a target only once; the bodies hold the role there
};

/// A rush where the role faces; its duration counts the seconds.
class RoleActionRushMove final : public RoleActionRayCheck {
public:
    float RushLength = 0; // 0 or less sets no limit
    float RushSpeed = 0;

    void SetMove(float rushLength, float rushSpeed) {
        RushLength = rushLength;
        RushSpeed = rushSpeed;
    }
    void SetAnimation(std::string_view name, int effect, int sound);
    /// The role turns after the target on its way, or to the direction for want of one.
    void SetRotate(float rotateSpeed, const ITargetable* target, base::Vec3 targetDirection);
    float CurrentLength() const { return currentLength; }

    void Init(Role& role) override;
    void Active() override;
    void Update() override;
    void Reset() override;
    void ClearTempData() override;

private:
    RotateToTarget rotate;
    float currentLength = 0;
    std::string animationName;
    int effectPlay = 0, soundPlay = 0;
};

/// A rush that ends short of a target. Its progress is the share of the remaining way that this frame has covered. What
/// stops it earlier leaves it unfinished, but no longer effective.
class RoleActionRushToTarget final : public RoleActionRayCheck {
public:
    base::Vec3 targetPos; // where the target was last
    float rushSpeed = 0, stopDis = 0;
    float maxRushLength = 0; // 0 or less sets no limit

    void SetTargetTrans(base::Ref<TransformObject> target);
    base::Vec3 TargetPos();

    void Active() override;
    void Update() override;
    void ClearTempData() override;

private:
    base::Ref<TransformObject> targetTrans;
    base::Vec3 currentMoveVec, startPos;
};
