/*
 * Steps the script's current action on every update and, once that has finished, lets go of it and
 * calls its OnFinish, where the next action is usually set. Movement runs beside it as a small
 * state machine in moveType and moveAction, which OpenMove starts and CloseMove ends. A use that
 * ends while an action is current leaves it playing but marked; DeactiveAction later stops it only
 * if the mark is still there.
 */
#include "world/skills/SkillLogicBasePro.h"

#include "world/ai/RoleBahaviourController.h"
#include "world/motion/RoleActionWalks.h"
#include "world/roles/RoleDataElement.h"

using base::Vec3;

void SkillLogicBasePro::Active() {
    Skill::Active();
    isLastAction = false;
}

void SkillLogicBasePro::OnUpdate() {
    if (isLeftOver_) DeactiveAction();
    if (currentAction) UpdateAction(*currentAction, isLastAction);
    // Stepping the action may have ended the use, and then neither its OnFinish nor the movement
    // may follow.
    if (!enable) return;
    if (currentAction && currentAction->IsFinished()) {
        // Copied first, because the role has one action of each type: the handler may set up the
        // same object again and replace OnFinish while it runs.
        const CallBack next = currentAction->OnFinish;
        DeactiveAction();
        next();
    }
    // Asked again, since the handler may have ended the use.
    if (enable) UpdateMove();
}

void SkillLogicBasePro::OnFinish() {
    Skill::OnFinish();
    EndUse();
}

void SkillLogicBasePro::OnBreak() {
    Skill::OnBreak();
    EndUse();
}

void SkillLogicBasePro::EndUse() {
    CloseMove();
    // Other skills of the role share the action. Whoever takes it over clears this mark with its other callbacks.
    isLeftOver_ = currentAction != nullptr;
    // LeftOver does nothing, so the chain of the ended use can't go on; it serves only to be
    // recognised in DeactiveAction.
    if (isLeftOver_) currentAction->OnFinish = {this, &SkillLogicBasePro::LeftOver};
}

void SkillLogicBasePro::OnAnimationSpellEnd() {
    Skill::OnAnimationSpellEnd();
    DeactiveAction();
}

void SkillLogicBasePro::DeactiveAction() {
    RoleAction* action = std::exchange(currentAction, nullptr);
    // An action of the running use counts as its own without a look at the handler. A left-over
    // one is compared: if another skill has set its OnFinish since, it's no longer this script's
    // to stop. The action is dereferenced only under the mark, which EndUse sets only for a
    // non-null one.
    const bool isOwn =
        !std::exchange(isLeftOver_, false) || action->OnFinish == CallBack(this, &SkillLogicBasePro::LeftOver);
    if (action && isOwn && action->Enable()) action->DeActive();
}

void SkillLogicBasePro::SetCurrentAction(RoleAction& action, bool lastAction) {
    // The old action goes first, as the new one may be the same object and would otherwise be
    // stopped after it was cleared.
    DeactiveAction();
    currentAction = &action;
    isLastAction = lastAction;
    action.ClearTempData();
}

void SkillLogicBasePro::ActiveAction() {
    if (currentAction) currentAction->Active();
}

void SkillLogicBasePro::SetCurrentActionAsLast(bool clearFinishHandle) {
    isLastAction = true;
    // The handler of a left-over action is the mark itself and must stay.
    if (!currentAction || isLeftOver_) return;
    if (clearFinishHandle) currentAction->OnFinish = nullptr;
    TakePhasesOf(*currentAction);
}

SpellStage SkillLogicBasePro::NextStage(int index, bool isLast) {
    SetNextAction<RoleActionSpellAnimation>(isLast);
    return Stage(index);
}

// The settings are stored before ChooseMove, which hands them on through StartMove and Chase. A
// move already under way is stopped, so that the new speeds apply to it too.
void SkillLogicBasePro::OpenMove(float stopDis, float speed, float rotate) {
    chaseTargetStopDis = stopDis;
    moveSpeed = speed;
    rotateSpeed = rotate;
    StopMove(Move_Type::Stay);
    ChooseMove();
}

// A move that has lost its reason falls back to Stay, and Stay chooses again in the same update,
// so going from chasing to steering costs no update.
void SkillLogicBasePro::UpdateMove() {
    if (moveType == Move_Type::None) return;
    const Vec3 steering = _role->Data().CurrentDirection;
    if (moveType == Move_Type::Direction) {
        _role->GetAction<RoleActionDirectionMove>().dirction = steering;
        if (steering == Vec3::Zero) StopMove(Move_Type::Stay);
    } else if (moveType == Move_Type::Target) {
        const ITargetable* target = _role->AI().CurrentTarget();
        target&& steering == Vec3::Zero ? Chase(*target) : StopMove(Move_Type::Stay);
    }
    if (moveType == Move_Type::Stay) ChooseMove();
    if (moveAction) moveAction->Update();
}

// Steering goes before the target. With neither, the state stays Stay and the next update asks
// again.
void SkillLogicBasePro::ChooseMove() {
    if (_role->Data().CurrentDirection != Vec3::Zero) {
        StartMove(_role->GetAction<RoleActionDirectionMove>(), Move_Type::Direction);
        moveAction->Active();
    } else if (const ITargetable* target = _role->AI().CurrentTarget()) {
        auto& path = _role->GetAction<RoleActionPathMove>();
        StartMove(path, Move_Type::Target);
        path.SetTarget(target->Position(), target->GetFeetTrans());
        path.Active();
        Chase(*target);
    }
}

void SkillLogicBasePro::StopMove(Move_Type next) {
    if (RoleAction* move = std::exchange(moveAction, nullptr)) move->DeActive();
    moveType = next;
}

// Leaves the activation to the caller, since a path needs its target before it.
void SkillLogicBasePro::StartMove(RoleActionMoveBase& move, Move_Type type) {
    moveType = type;
    moveAction = &move;
    move.ClearTempData();
    move.SetData("", rotateSpeed, moveSpeed, false, true, false);
}

void SkillLogicBasePro::Chase(const ITargetable& target) {
    auto& path = _role->GetAction<RoleActionPathMove>();
    path.SetTarget(target.Position(), target.GetFeetTrans());
    // Between the two distances it goes on as it is, so that it doesn't stop and start all the time.
    const float squared = Horizontal(target.Position() - Position()).SquaredLength();
    // With a stop distance of 2 and a radius of 0.5 the reach is 2.5, or 6.25 squared. The role
    // halts at 5 squared, about 2.24 away, and sets off again only beyond 2.5.
    const float reach = chaseTargetStopDis + target.GetTargetRadius();
    if (squared <= 0.8f * reach * reach) path.speed = 0;
    if (squared > reach * reach) path.speed = moveSpeed;
}
