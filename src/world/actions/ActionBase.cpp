/*
 * Runs things that take time: Active starts the clock, TickLocal advances it, and whatever stops a
 * running action goes through DeActive, which raises END. StopAs adds the result afterwards, and
 * FinishMyself raises FINISH last. Hooks and listeners may send the action back to its pool, so a
 * base::Life taken beforehand decides whether its members may still be touched. ActionQueue is
 * such an action itself and passes its own ticks on to one entry at a time.
 */
#include "world/actions/ActionBase.h"

#include "logic/config/ConfigTable.h"

namespace Com::GameAction {

ActionBase::ActionBase() = default;
ActionBase::~ActionBase() = default;

void ActionBase::Active(float time) {
    if (IsRuning()) return;
    finish = false;
    startTime = time;
    runingTime = 0;
    state = State::Runing;
    OnActive();
}

void ActionBase::TickLocal(float localDelta) {
    const float before = runingTime;
    deltaTimeLocal = localDelta;
    runingTime += localDelta;
    if (totalTime > 0 && runingTime >= totalTime) {
        // With a total time of 1, 0.9 already run and a delta of 0.25, OnTick sees a DeltaTime of
        // about 0.1.
        deltaTimeLocal = std::max(totalTime - before, 0.0f);
        runingTime = totalTime;
        finish = true;
    }
    const base::Life life = Life();
    OnTick();
    if (!life.IsCurrent()) return;
    // Reaching the total time takes precedence, so an action without AutoFinish that stands there
    // isn't failed by its protect time.
    if (finish)
        FinishMyself();
    else if (protecTime > 0 && runingTime > protecTime)
        BreakMySelf();
}

void ActionBase::SetPlayTime(float t) {
    if (!IsRuning()) return;
    runingTime = t;
    if (OnSetPlayTime(t)) return;
    float target = std::max(localTimeScale == 0 ? runingTime : t, 0.0f);
    // With t 5 and a total time of 3 the tick gets -2, which puts the running time back to 3 and
    // finishes the action.
    if (totalTime > 0) target = std::min(target, totalTime);
    TickLocal(target - runingTime);
}

void ActionBase::DeActive() {
    if (!IsRuning()) return;
    // Set before the hook and the listeners run, so a DeActive from inside them returns at once.
    state = State::Idle;
    OnDeActive();
    if (eventCenter) eventCenter->OnEvent(EVENT_TYPE::END, this);
}

bool ActionBase::StopAs(State result) {
    const base::Life life = Life();
    DeActive();
    if (life.IsCurrent()) state = result;
    return life.IsCurrent();
}

void ActionBase::FinishMyself() {
    if (IsRuning() && AutoFinish && StopAs(State::Success) && eventCenter)
        eventCenter->OnEvent(EVENT_TYPE::FINISH, this);
}

void ActionBase::BreakMySelf() { StopAs(State::Failure); }

void ActionBase::AddEvent(IActionEvent* listener) {
    if (!eventCenter) eventCenter = std::make_unique<ActionEventSender>();
    eventCenter->AddEvent(listener);
}

void ActionBase::RemoveEvent(IActionEvent* listener) {
    if (eventCenter) eventCenter->RemoveEvent(listener);
}

void ActionBase::ClearCallBack() {
    if (eventCenter) eventCenter->Clear();
}

ActionBase* ActionQueue::Current() const {
    return m_CurrentIndex < m_ActionList.size() ? m_ActionList[m_CurrentIndex].Get() : nullptr;
}

void ActionQueue::OnActive() {
    if (m_ActionList.empty()) return BreakMySelf();
    m_CurrentIndex = 0;
    if (ActionBase* first = Current()) first->Active();
}

void ActionQueue::OnTick() {
    if (ActionBase* current = Current()) {
        current->Tick(DeltaTime());
        if (current->IsRuning() || !IsRuning()) return; // the action may have stopped the queue
    }
    // Moved on first: when the last entry has ended, Current() is null and OnDeActive finds
    // nothing to stop.
    const auto ended = static_cast<int>(m_CurrentIndex++);
    if (m_CurrentIndex >= m_ActionList.size())
        FinishMyself();
    else if (ActionBase* next = Current())
        next->Active();
    HandleStageEnd(ended);
}

void ActionQueue::OnDeActive() {
    if (ActionBase* current = Current()) current->DeActive();
}

void ActionQueue::ClearRefrence() {
    ActionBase::ClearRefrence();
    OnStageEnd.Reset();
    // The list is emptied before the loop, so a call that comes back here finds no entries.
    for (const auto& action : std::exchange(m_ActionList, {}))
        if (action) action->ClearRefrence();
}

void detail::LoadTimes(ActionBase& action, const ClientLogic::RowPtr& row) {
    action.SetTotalTime(row->GetFloat("Length", 0));
    action.SetProtecTime(row->GetFloat("MaxLength", 0));
}

} // namespace Com::GameAction
