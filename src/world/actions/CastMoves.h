#pragma once

#include "world/motion/MoveCheckTarget.h"
#include "world/motion/MoveLogic.h"

class TransformObject;
namespace Common {
class ITransformObject;
}

// How projectiles and thrown bodies fly. Their owners update them once in each frame.

/// A throw that the air slows down and gravity bends. It never ends by itself, and moves only through CustomMove.
class CastMove final : public MoveLogic {
    using Vec3 = base::Vec3;

public:
    // Units per second squared.
    float Gravity = 50;
    float AirDamp = 5;
    float GroundDamp = 40; // for its owner

    bool UseGravity = false;
    Vec3 OrignForce, Force; // the velocity at the start, and now

    CastMove() = default;
    CastMove(base::Delegate<void(Vec3)> move, Vec3 force, bool useGravity) {
        SetValue(std::move(move), force, useGravity);
    }
    void SetValue(base::Delegate<void(Vec3)> move, Vec3 force, bool useGravity);
    void SetForce(Vec3 force) { Force = OrignForce = force; }
    Vec3 CurrentMoveDirection() const { return Force; }
    bool IsFallDown() const { return !(Force.y >= 0); }

    /// In place of Update.
    void FixedUpdate() override;
    void Reset() override;

private:
    void OnMove() override { Step(DeltaTime()); }
    void Step(float seconds);
};

/// Flies along its forward axis and turns towards a goal, the tighter the closer it comes. It reports the hit in the
/// frame after it has arrived.
class CastMoveToTarget final : public MoveLogic {
    using Vec3 = base::Vec3;

public:
    /// Null for a flight to a point.
    base::Delegate<void(ITargetable*)> OnHitTarget;
    base::Delegate<void()> OnMaxPath;
    /// Its last step goes to the centre of the target instead of its edge.
    bool IgnoretargetRadius = false;

    /// Flies after a living target, else to the point. A turning factor of 1000 or more turns it at once; a
    /// longest path of 0 is none.
    void SetValue(base::Ref<engine::Node> moveTrans, base::Ref<ITargetable> target, Vec3 targetPos, float speed,
                  float addSpeed, float rotateScale, float maxPathLength);
    void SetTargetTrans(base::Ref<Common::ITransformObject> trans) { targetTrans = trans; }
    void SetIgnoreY(bool ignore) { _IgnoreY = ignore; }
    void SetTargetRadius(float radius) { targetRadius = radius; }
    Vec3 GetTargetPos() const;
    /// As of its last step.
    Vec3 CurrentTargetPos() const { return _targetPos; }

    void Reset() override;

private:
    static constexpr float InstantTurn = 1000;

    void OnMove() override;
    void DeltaMove(Vec3 delta) override;
    void Fly(engine::Node& node);

    base::Ref<engine::Node> _moveTrans;
    base::Ref<ITargetable> _target;
    base::Ref<Common::ITransformObject> targetTrans;
    Vec3 _targetPos;
    float _speed = 0, _addSpeed = 0, _rotateScale = 1;
    float targetRadius = 0;
    float rotateProgress = 0; // the share of the turn that the next frame makes
    bool _IgnoreY = true, moveEnd = false;
    float mMaxPathLength = 0, mPathLength = 0;
};

/// The arc that lands on a point. With no way to go over the ground, or no speed, it is there at its first update.
class CastGravityMove final : public MoveLogic {
    using Vec3 = base::Vec3;

public:
    /// Puts the node at the start.
    CastGravityMove(base::Ref<engine::Node> trans, Vec3 startPos, Vec3 endPos, float horizontalSpeed, float gravity);

    Vec3 StartPos() const { return mStartPos; }
    Vec3 EndPos() const { return mEndPos; }
    float TotalTime() const { return mTotalTime; }
    float CountTime() const { return mCountTime; }

private:
    void OnMove() override;
    void DeltaMove(Vec3 delta) override;

    base::Ref<engine::Node> mTransform;
    Vec3 mStartPos, mEndPos;
    float mGravity, mTotalTime = 0, mCountTime = 0;
    Vec3 velocity_;
};

/// Along the smooth curve through three points.
class Bezier3Move final : public TimeActionBase {
public:
    base::Ref<engine::Node> trans;

    void SetValue(base::Vec3 start, base::Vec3 middle, base::Vec3 end, float speed);
    void Update() override;
    void Reset() override;

private:
    std::array<base::Vec3, 3> points_;
    float costTime = 0, timeCount = 0;
};

/// Goes along an arch to a goal that may move. It moves no node: its owner reads where it is.
class BezierCastMoveToTarget final : public TimeActionBase {
    using Vec3 = base::Vec3;

public:
    /// The top of the arch lies at `middleProgress` of the way, `heighScale` times its length above it.
    void SetValue(Vec3 startPoint, Vec3 targetPoint, base::Ref<ITargetable> target, float heighScale,
                  float middleProgress, float speed, float addSpeed);
    Vec3 CurrentPos() const { return currentPos_; }
    void Update() override;
    void Reset() override;

private:
    Vec3 _startPoint, _targetPoint, currentPos_;
    float _heighScale = 0, _middleProgress = 0, _speed = 0, _addSpeed = 0;
    base::Ref<TransformObject> targetTrans;
    float currentMoveLength = 0, currentSpeed = 0;
};

/// Looks ahead of a bullet with a sphere.
class BulletMoveCheckTarget final : public MoveCheckTarget {
public:
    void SetData(base::Ref<engine::Node> bulletTrans, float bulletRadius, float bulletHalfLength);

private:
    void SetLayer() override;
    std::vector<engine::RayHit> RayCheckTarget(base::Vec3 moveDelta, float deltaLength) override;

    base::Ref<engine::Node> trans;
};

/// Turns a node to a direction. It has finished in the frame after it got there.
class SimpRotateToward final : public TransActionBase {
public:
    base::Vec3 dirction;
    float rotateSpeed = 0; // degrees per second
    bool frozenToY = true; // about the vertical axis only

    bool IsEffective() const override { return TransActionBase::IsEffective() && dirction != base::Vec3::Zero; }
    void Update() override;
};
