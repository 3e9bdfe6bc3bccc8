#pragma once

#include "world/motion/RoleAction.h"
#include "world/motion/Turners.h"

/// Lets the role's motion walk it, with a clip whose pace fits the speed. The walk goes on until DeActive.
class RoleActionMoveBase : public RoleAction {
public:
    float speed = 0;
    // Those below are back at these values after ClearTempData.
    std::string animationName;     // empty for none
    bool useAnimationMove = false; // the clip moves the role
    bool enableRotation = true;    // it turns the role where it walks
    bool SmoothRotate = false;
    bool autoAdjustAnimationSpeed = true;

    /// As the kind of turn counts it.
    void SetRotateSpeed(float newSpeed) { rotateSpeed = newSpeed; }
    void SetData(std::string_view aniName, float newRotateSpeed, float moveSpeed, bool isAniMove, bool haveRotation,
                 bool adjustAniSpeed);
    void FrozenRotationY(bool frozen) { rotate.frozenToY = smoothRotate.frozenToY = frozen; }

    void Init(Role& role) override;
    void Active() override;
    void ClearTempData() override;

protected:
    void UpdateRotation();
    void UpdateAnimatonSpeed();

private:
    RotateTowards rotate;
    SmoothRotateToward smoothRotate;
    float rotateSpeed = 0;
};

class RoleActionDirectionMove final : public RoleActionMoveBase {
public:
    base::Vec3 dirction; // the owner may steer by it; ClearTempData makes it the role's forward

    void Active() override;
    void Update() override;
    void DeActive() override;
    void ClearTempData() override;
};

/// Along a path to a point, or after something that moves. A point counts as reached when somebody stands there and
/// holds the role up. Whatever moves is followed on: the action is finished only in the update that finds it reached.
class RoleActionPathMove final : public RoleActionMoveBase {
public:
    bool endsAnywhere = false; // it is over wherever the role is held up; false after ClearTempData

    void SetTarget(base::Vec3 pos, base::Ref<TransformObject> trans = nullptr);
    base::Vec3 GetTargetPoint() const { return targetTrans ? targetTrans->Position() : targetPoint; }

    void Active() override;
    void Update() override;
    void DeActive() override;
    void ClearTempData() override;

private:
    bool IsHeldUp();

    base::Vec3 targetPoint;
    base::Ref<TransformObject> targetTrans;
    float heldUpTime = 0;
    float closest = 0, detour = 0; // how near it has been, and how far it has walked since
};

class RoleActionFleeMove final : public RoleActionMoveBase {
public:
    void SetFlee(base::Vec3 avoidPos, float length) {
        avoidPoint = avoidPos;
        fleeLength = length;
    }

    void Active() override;
    void Update() override;
    void DeActive() override;

private:
    base::Vec3 avoidPoint;
    float fleeLength = 0;
};
