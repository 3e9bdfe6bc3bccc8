/*
 * Turns speeds and curves into steps for a node, each step passing through Move, where HandleDelta
 * may change it before a custom mover or the node takes it. MoveAP runs its path through an inner
 * MoveTP, one point after another, while MoveTPTime works out its place from the elapsed time.
 * ActionValueFade uses the same curves for a plain number.
 */
#include "world/actions/MoveAction.h"

using base::Vec3;

namespace Com::GameAction {

void MoveAction::Move(Vec3 delta, float sDis, float speed) {
    if (HandleDelta.IsLive()) delta = HandleDelta(delta, sDis, speed);
    customMove ? customMove(delta) : DeltaMove(delta);
}

void MoveAction::DeltaMove(Vec3 delta) {
    if (engine::Node* node = MovedNode()) node->SetPosition(node->Position() + delta);
}

void MoveAction::ClearRefrence() {
    ActionBase::ClearRefrence();
    customMove.Reset();
    HandleDelta.Reset();
    moveObject = nullptr;
}

void MoveTP::OnTick() {
    const engine::Node* node = MovedNode();
    if (!node) return BreakMySelf();
    Vec3 rest = targetPoint - node->Position();
    if (FrozenY) rest.y = 0;
    const float length = MoveSpeed() * DeltaTime();
    moveDelta = rest.Normalized() * length;
    // At speed 5 and 0.1 seconds the length is 0.5. With 0.3 left, 0.25 >= 0.09 holds, so the step
    // becomes the 0.3 and doesn't overshoot.
    const bool arrives = length * length >= rest.SquaredLength() || rest == Vec3::Zero;
    const Vec3 step = arrives ? rest : moveDelta;
    Move(step, step.SquaredLength(), MoveSpeed());
    if (arrives) FinishMyself();
}

void MoveAP::OnActive() {
    if (movePath.empty()) return BreakMySelf();
    currentIndex = 0;
    moveTP.SetTransObj(MoveObj());
    moveTP.SetTargetPoint(movePath.front());
    moveTP.SetMoveSpeed(MoveSpeed());
    moveTP.HandleDelta = HandleDelta;
    moveTP.SetCustomMove(CustomMove());
    moveTP.Active();
}

void MoveAP::OnTick() {
    moveTP.Tick(DeltaTime());
    if (moveTP.IsRuning()) return;
    if (!moveTP.Success()) return BreakMySelf();
    if (currentIndex + 1 >= movePath.size()) return FinishMyself();
    moveTP.SetTargetPoint(movePath[++currentIndex]);
    moveTP.Active(RuningTime());
}

void MoveTPTime::OnTick() {
    const engine::Node* node = MovedNode();
    if (!m_Ease || !node) return BreakMySelf();
    const float progress = TotalTime() == 0 ? 1 : RuningTime() / TotalTime();
    // Measured from where the node is now, so whatever else moved it since the last tick is made
    // good.
    Vec3 step = m_StartPos + (m_EndPos - m_StartPos) * engine::Ease(*m_Ease, 0, 1, progress) - node->Position();
    if (m_IgnoreY) step.y = 0;
    Move(step, 0, 0);
}

void ActionValueFade::OnActive() {
    m_CurrentValue = m_FromValue;
    if (!m_EasyFunc || TotalTime() <= 0) BreakMySelf();
}

void ActionValueFade::OnTick() {
    m_CurrentValue = engine::Ease(*m_EasyFunc, m_FromValue, m_ToValue, RuningTime() / TotalTime());
}

} // namespace Com::GameAction
