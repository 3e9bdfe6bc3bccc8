#pragma once

#include "common/objects/CallBack.h"
#include "common/time/TimeActionBase.h"
#include "engine/core/NodeMoves.h"

class ITargetable;

/// Moves a node of the scene rather than a role: a bullet, an effect, a camera.
class MoveLogic : public TimeActionBase {
public:
    base::Delegate<void(base::Vec3)> CustomMove;        // takes each step in place of DeltaMove
    base::Delegate<base::Vec3(base::Vec3)> HandleDelta; // may change each step first
    CallBack OnFinish;

    void Update() override;
    /// Forgets the callbacks.
    virtual void ClearTempData();

protected:
    void Move(base::Vec3 delta);
    virtual void OnMove() {}
    virtual void DeltaMove(base::Vec3 /*delta*/) {}
};

/// A straight flight with acceleration, up to a length. Reset it before SetValue.
class MoveForwardMaxLength final : public MoveLogic {
public:
    void SetValue(base::Ref<engine::Node> moveTrans, float startSpeed, float addSpeed, float maxMoveLength) {
        SetValue(moveTrans, {}, startSpeed, addSpeed, maxMoveLength);
    }
    /// A zero direction stands for the node's forward.
    void SetValue(base::Ref<engine::Node> moveTrans, base::Vec3 direction, float startSpeed, float addSpeed,
                  float maxMoveLength);
    void ScaleSpeed(float scale) { currentSpeedScale = scale; }
    base::Vec3 Direction() const { return mDirection; }
    float CurrentSpeed() const { return currentSpeed; }
    void Reset() override;

private:
    void OnMove() override;
    void DeltaMove(base::Vec3 delta) override { engine::Translate(*_moveTrans, delta); }

    base::Ref<engine::Node> _moveTrans;
    base::Vec3 mDirection, maxMoveVec, currentMoveVec;
    float _addSpeed = 0, currentSpeed = 0, currentSpeedScale = 1;
};

/// A chase that stops short of its target.
class FollowTargetMove final : public MoveLogic {
public:
    base::Ref<ITargetable> target;
    float moveSpeed = 0, stopDis = 0;
    bool ReachEnd = false; // it finishes once it is there

    void SetValue(base::Ref<engine::Node> trans, float speed, float stopDistance);
    bool ReachTarget() const { return reachTarget; }
    void Reset() override;

private:
    void OnMove() override;
    void DeltaMove(base::Vec3 delta) override { engine::Translate(*moveTrans, delta); }

    base::Ref<engine::Node> moveTrans;
    bool reachTarget = false;
};

/// Circles a node round another one, at the distance that it has. It never finishes.
class RotateMoveRoundTrans final : public MoveLogic {
public:
    /// The speed is in degrees per second.
    void SetValue(base::Ref<engine::Node> move, base::Ref<engine::Node> target, base::Vec3 rotateAxis, float rotate);

private:
    void OnMove() override;

    base::Ref<engine::Node> moveTrans, roundTrans;
    base::Vec3 axis;
    float rotateSpeed = 0;
};

/// Moves a node along its own forward axis, so that a target stays as deep in front of it. It never finishes.
class SkyBattleCameraFollow final : public MoveLogic {
public:
    void SetValue(base::Ref<engine::Node> moveTrans, base::Ref<engine::Node> targetTrans);

private:
    void OnMove() override;
    float Depth() const { return move->InverseTransformPoint(followTarget->Position()).z; }

    base::Ref<engine::Node> move, followTarget;
    float startZ = 0;
};

/// Keeps a node at its place in the space of a target. It never finishes.
class KeepFollow final : public MoveLogic {
public:
    void SetValue(base::Ref<engine::Node> moveTrans, base::Ref<engine::Node> targetTrans);

private:
    void OnMove() override;

    base::Ref<engine::Node> move, followTarget;
    base::Vec3 relativePos;
};

/// Runs move logics in each frame, in the order in which they were added, until they finish.
class KemoMove : public engine::Component {
public:
    KemoMove() { Wants(EachFrame); }

    /// The callback comes after the logic's own.
    void AddMove(std::shared_ptr<MoveLogic> move, CallBack onFinish = {});
    void ClearMove() { moveLst.clear(); }

private:
    void OnFrame() override;

    std::vector<std::shared_ptr<MoveLogic>> moveLst;
};
