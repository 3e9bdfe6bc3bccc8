#pragma once

#include "common/nodes/TransformObject.h"
#include "engine/core/Easing.h"
#include "world/actions/ActionBase.h"

namespace Com::GameAction {

/// Moves a node step by step, itself or through somebody else.
class MoveAction : public ActionBase {
public:
    using Vec3 = base::Vec3;
    using HandleVectorMove = base::Delegate<Vec3(Vec3 delta, float sDis, float speed)>;
    using Mover = base::Delegate<void(Vec3 delta)>;

    /// May change each step first. It also gets the square of the step's length and the speed, where there is one.
    HandleVectorMove HandleDelta;

    Common::ITransformObject* MoveObj() const { return moveObject.Get(); }
    void SetTransObj(Common::ITransformObject* moveTrans) { moveObject = moveTrans; }
    /// Takes the steps, which then leave the node alone.
    const Mover& CustomMove() const { return customMove; }
    void SetCustomMove(Mover move) { customMove = std::move(move); }
    float MoveSpeed() const { return moveSpeed; }
    void SetMoveSpeed(float speed) { moveSpeed = speed; }
    virtual Vec3 CurrentDirection() const { return {}; }

    void ClearRefrence() override;

protected:
    void Move(Vec3 delta, float sDis, float speed);
    virtual void DeltaMove(Vec3 delta);
    engine::Node* MovedNode() const { return moveObject ? moveObject->GetTrans() : nullptr; }

private:
    Mover customMove;
    base::Ref<Common::ITransformObject> moveObject;
    float moveSpeed = 0;
};

/// To a point, at its speed.
class MoveTP final : public MoveAction {
public:
    bool FrozenY = true; // it keeps its height

    Vec3 GetTargetPoint() const { return targetPoint; }
    void SetTargetPoint(Vec3 pos) { targetPoint = pos; }
    Vec3 CurrentDirection() const override { return moveDelta; }

private:
    void OnTick() override;

    Vec3 targetPoint, moveDelta;
};

/// From point to point, at its own height. It fails without any.
class MoveAP final : public MoveAction {
public:
    void SetPath(std::vector<Vec3> path) { movePath = std::move(path); }
    Vec3 CurrentDirection() const override { return moveTP.CurrentDirection(); }

private:
    void OnActive() override;
    void OnTick() override;
    void OnDeActive() override { moveTP.DeActive(); }

    MoveTP moveTP;
    std::vector<Vec3> movePath;
    std::size_t currentIndex = 0;
};

/// In one direction, until its time is up or it is stopped.
class MoveDL final : public MoveAction {
public:
    void SetMoveDirection(Vec3 direction, bool normalized) {
        moveDirection = normalized ? direction : direction.Normalized();
    }

private:
    void OnTick() override { Move(moveDirection * (MoveSpeed() * DeltaTime()), 0, MoveSpeed()); }

    Vec3 moveDirection;
};

/// Keeps a goal, a point or an object, but takes no step towards it.
class MoveFP final : public MoveAction {
public:
    void SetTargetPos(Vec3 target) {
        targetObj = nullptr;
        targetPos = target;
    }
    void SetTargetObj(TransformObject* target) { targetObj = target; }
    Vec3 CurrentTargetPos() const { return targetObj ? targetObj->Position() : targetPos; }
    void ClearRefrence() override {
        MoveAction::ClearRefrence();
        targetObj = nullptr;
    }

private:
    base::Ref<TransformObject> targetObj;
    Vec3 targetPos;
};

/// Puts the node on its way between two points, along a curve over its total time. It fails without a curve or a node.
class MoveTPTime final : public MoveAction {
public:
    /// Linear for a curve that doesn't end at its goal, and for a number without one.
    void SetEasyType(engine::EaseType type) {
        m_Ease = type == engine::EaseType::punch ? engine::EaseType::linear : type;
    }
    void SetStartEndPos(Vec3 start, Vec3 end) {
        m_StartPos = start;
        m_EndPos = end;
    }
    /// Leaves the height to others.
    void SetIgnoreY(bool ignore) { m_IgnoreY = ignore; }

private:
    void OnTick() override;

    std::optional<engine::EaseType> m_Ease;
    Vec3 m_StartPos, m_EndPos;
    bool m_IgnoreY = false;
};

/// A number that goes from one value to another along a curve. It fails without a curve or a total time.
class ActionValueFade final : public ActionBase {
public:
    void SetValue(float from, float to) {
        m_FromValue = from;
        m_ToValue = to;
    }
    void SetEasy(int type) {
        m_EasyFunc =
            type == static_cast<int>(engine::EaseType::punch) ? engine::EaseType::linear : engine::EaseType{type};
    }
    float CurrentValue() const { return m_CurrentValue; }

private:
    void OnActive() override;
    void OnTick() override;

    float m_FromValue = 0, m_ToValue = 0, m_CurrentValue = 0;
    std::optional<engine::EaseType> m_EasyFunc;
};

} // namespace Com::GameAction
