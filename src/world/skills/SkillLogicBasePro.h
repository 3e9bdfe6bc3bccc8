#pragma once

#include "world/roles/Role.h"
#include "world/skills/SKillLogicBase.h"

class RoleActionMoveBase;

/// Base of the scripts that are a chain of actions. It steps the current one, and at its end calls its OnFinish, where
/// the script starts the next; the end of the last one ends the use:
///
///     NextStage(0).AtTarget().Then([this] { LastStage(1).AutoAll().OnFire(&SkillLeap::Hit).Start(); }).Start();
///
/// Meanwhile the role may walk where it is steered, or after the target of its AI.
class SkillLogicBasePro : public SKillLogicBase {
protected:
    void Active() override;
    void OnUpdate() override;
    // Neither stops the current action: the end of the cast does.
    void OnFinish() override;
    void OnBreak() override;
    void OnAnimationSpellEnd() override;

    /// Stops the current action. The new one is cleared, and waits for ActiveAction.
    template<class T>
    T& SetNextAction(bool lastAction) {
        T& action = _role->GetAction<T>();
        SetCurrentAction(action, lastAction);
        return action;
    }
    void ActiveAction();
    void SetCurrentActionAsLast(bool clearFinishHandle);
    /// A cast as the next action, filled with a stage of the row.
    SpellStage NextStage(int index, bool isLast = false);
    SpellStage LastStage(int index) { return NextStage(index, true); }
    /// Stage 0 as the last one, turning as the row says.
    SpellStage OnlyStage() { return LastStage(0).Turning(*_baseLogicData); }

    /// The distance is to the rim of the target.
    void OpenMove(float stopDis, float speed, float rotate);
    void CloseMove() { StopMove(Move_Type::None); }

    RoleAction* currentAction = nullptr;
    bool isLastAction = false;

private:
    enum class Move_Type { None, Stay, Direction, Target };

    void SetCurrentAction(RoleAction& action, bool lastAction);
    void DeactiveAction();
    void EndUse();
    void LeftOver() {}

    void UpdateMove();
    void ChooseMove();
    void StopMove(Move_Type next);
    void StartMove(RoleActionMoveBase& move, Move_Type type);
    void Chase(const ITargetable& target);

    bool isLeftOver_ = false; // the current action is that of a use which has ended
    Move_Type moveType = Move_Type::None;
    RoleAction* moveAction = nullptr;
    float chaseTargetStopDis = 0, moveSpeed = 0, rotateSpeed = 0;
};
