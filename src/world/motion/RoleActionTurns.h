#pragma once

#include "world/motion/RoleAction.h"
#include "world/motion/Turners.h"

/// Turns the role on the spot: to a direction, or after a target, and then without an end.
template<class Turner, class Target>
class RoleActionTurn : public RoleAction {
public:
    using TargetType = Target;

    base::Ref<Target> targetTrans;
    base::Vec3 dirction;

    /// In place of a target.
    void SetDirection(base::Vec3 dir) {
        targetTrans = nullptr;
        dirction = dir;
    }
    void SetRotateSpeed(float speed) { rotate.rotateSpeed = speed; }
    base::Vec3 GetTargetDirection() const { return rotate.dirction; }

    bool IsEffective() const override { return enable && (targetTrans || dirction != base::Vec3::Zero); }
    void Reset() override {
        RoleAction::Reset();
        rotate.Reset();
    }
    void SetLocalTimeScale(float scale) override {
        RoleAction::SetLocalTimeScale(scale);
        rotate.SetLocalTimeScale(scale);
    }

protected:
    Turner rotate;
};

/// Smoothly; a speed of 1000 turns at once.
class RoleActionRotate final : public RoleActionTurn<SmoothRotateToward, engine::Node> {
public:
    float GetCurrentAngle() const { return rotate.GetCurrentAngle(); }
    void Init(Role& role) override;
    void Update() override;
};

/// By degrees per second. A zero direction finishes at once.
class RoleActionSpeedRotate final : public RoleActionTurn<RotateTowards, TransformObject> {
public:
    void Init(Role& role) override;
    void Update() override;
};
