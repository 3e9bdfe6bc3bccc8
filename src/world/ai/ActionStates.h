#pragma once

#include "base/Math.h"
#include "world/ai/AiStateMachine.h"

class ITargetable;

// AI states that stand for one behaviour state each. What they aim at comes from the controller or the role's data.

/// A state that gives up when its role may not move.
class AiMovingState : public BaseAiState {
public:
    bool StateAvailable() override { return CanMove(); }
    void Update() override {
        if (!CanMove()) GiveUp();
    }

protected:
    bool CanMove() const;
};

class AiStateIdle : public BaseAiState {
public:
    void Enter() override;
};

/// Along a path to the point in the role's data.
class AiStateRunToPoint : public AiMovingState {
public:
    explicit AiStateRunToPoint(float stopDis) : _stopDis(stopDis * stopDis) {}
    void Enter() override;

private:
    float _stopDis; // squared
};

/// Straight to the controller's point, and exactly onto it.
class AiStateToPoint : public BaseAiState {
public:
    void Enter() override;
    void Update() override;

private:
    base::Vec3 Steer();

    base::Vec3 startVec;
};

/// To the controller's move target, up to a distance that chance chooses.
class AiStateRunToTarget : public AiMovingState {
public:
    AiStateRunToTarget(float minStop, float maxStop) : stopDisMin(minStop * minStop), stopDisMax(maxStop * maxStop) {}
    void Enter() override;
    void Update() override;

private:
    float stopDisMin, stopDisMax, stopDis = 0; // squared
    base::Ref<ITargetable> currentTarget;
};

/// Wherever the direction in the role's data points.
class AiStateDirectionMove : public AiMovingState {
public:
    void Enter() override;
};

/// To the direction in the role's data.
class AiStateRotate : public BaseAiState {
public:
    void Enter() override;
    /// Changes nothing: the state turns at a speed of its own.
    void SetRotateSpeed(float /*speed*/) {}
};

class AiStatePlayAnimation : public BaseAiState {
public:
    void SetData(std::string animationName, int eventID, int effect, int sound, bool dontEnd);
    void Enter() override;

private:
    BehaviourParam clip;
};

/// Casts the controller's skill where the role stands.
class AiStateUseSkill : public BaseAiState {
public:
    bool StateAvailable() override;
    void Enter() override;
};

/// Rushes at the controller's target, then attacks it.
class AiStateRushAttack : public BaseAiState {
public:
    bool StateAvailable() override;
    void Enter() override;

private:
    void FinishRush();
};

class AIStateRoll : public BaseAiState {
public:
    bool StateAvailable() override;
    void Enter() override;
};

/// Finishes a monster off.
class AiStateChuJue : public BaseAiState {
public:
    bool StateAvailable() override;
    void Enter() override;

    base::Ref<Role> TargetRole;
};

class AIStateRobotGoAttack : public BaseAiState {};
