#pragma once

#include "common/time/TimeActionBase.h"
#include "engine/core/Node.h"
#include "world/motion/MoveFunction.h"

namespace engine {
class CharacterController;
class Rigidbody;
} // namespace engine

/// A velocity that gravity and the air wear down. Reset brings back that of the launch.
class BallisticAction : public TimeActionBase {
public:
    float Gravity = PhysicsValue::ROLE_GRAVITY, AirDamp = PhysicsValue::AIR_DAMP,
          GroundDamp = PhysicsValue::GROUND_DAMP;
    bool UseGravity = false;
    base::Vec3 OrignForce, Force; // at the launch, and now

    void SetForce(base::Vec3 force) { OrignForce = Force = force; }
    void Reset() override {
        TimeActionBase::Reset();
        Force = OrignForce;
    }

protected:
    void Brake(float damp);
};

/// Throws a character controller; finishes when it stands on the ground.
class ControllerMovePhysics final : public BallisticAction {
public:
    ControllerMovePhysics(base::Ref<engine::CharacterController> controller, base::Vec3 force, bool useGravity) {
        SetValue(controller, force, useGravity);
    }
    void SetValue(base::Ref<engine::CharacterController> controller, base::Vec3 force, bool useGravity);

    base::Ref<engine::CharacterController> Controller;

    bool IsEffective() const override { return enable && Controller; }
    bool IsGrounded() const;
    bool IsFallDown() const { return Controller && Force.y < 0; }
    void Update() override;
};

/// Throws a node by its rigid body, so that it finds what it meets. Its owner ends it.
class RigidbodyCastMove final : public BallisticAction {
public:
    /// A node without a body gets one.
    explicit RigidbodyCastMove(engine::Node& trans);
    void SetValue(base::Vec3 force, bool useGravity);

    bool IsFallDown() const { return Force.y < 0; }
    void Update() override;

private:
    base::Ref<engine::Rigidbody> rigidBody;
    base::Vec3 pending; // the way since the last step of the physics
    float pendingSince = -1;
};

/// Slides a node to a point.
class TransMoveTarget final : public TransActionBase {
public:
    void SetValue(base::Ref<engine::Node> transform, base::Vec3 targetPos, float speed);
    /// From where it is now.
    void SetPosAndSpeed(base::Vec3 targetPos, float speed);

    base::Vec3 TargetPos;
    float Speed = 0;

    void Reset() override;
    void Update() override;

private:
    base::Vec3 orignPos;
    float costTime = 0, timeCount = 0;
};

/// Watches a node that others move, and puts it back once when it stalls or leaves its direction.
class DirectionMoveCheck final : public TimeActionBase {
public:
    base::Ref<engine::Node> trans;
    bool EnableDirectionCheck = true;

    void SetMoveDirction(base::Vec3 dir) { moveDirection = Horizontal(dir); }
    bool MoveEnd() const { return moveEnd; }
    void Reset() override;
    void Update() override;

private:
    base::Vec3 moveDirection, lastPosition;
    bool moveEnd = false;
};
