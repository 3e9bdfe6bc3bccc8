#include "world/actions/ActionBase.h"

namespace Com::GameAction {

void ActionBase::Active() {
    if (IsRuning()) return;
    runingTime = 0;
    state = State::Runing;
    OnActive();
}

void ActionBase::Tick(float deltaTime) {
    if (!IsRuning()) return;
    deltaTimeLocal = deltaTime;
    runingTime += deltaTime;
    OnTick();
}

void ActionBase::DeActive() {
    if (!IsRuning()) return;
    state = State::Idle;
    OnDeActive();
}

void ActionBase::FinishMyself() {
    if (!IsRuning()) return;
    DeActive();
    state = State::Success;
}

void ActionBase::BreakMySelf() {
    DeActive();
    state = State::Failure;
}

void ActionQueue::OnActive() {
    m_CurrentIndex = 0;
    if (m_ActionList.empty()) return BreakMySelf();
    m_ActionList.front()->Active();
}

void ActionQueue::OnTick() {
    ActionBase* current = m_ActionList[m_CurrentIndex];
    current->Tick(DeltaTime());
    if (current->IsRuning()) return;
    if (++m_CurrentIndex == m_ActionList.size()) return FinishMyself();
    m_ActionList[m_CurrentIndex]->Active();
}

void ActionQueue::OnDeActive() {
    if (m_CurrentIndex < m_ActionList.size()) m_ActionList[m_CurrentIndex]->DeActive();
}

} // namespace Com::GameAction
