/*
 * Plays one table row: a clock for the row itself, and inside it an inner action that starts at
 * m_StartTime of each pass. SetData makes the inner action, SetController and SetActor connect it,
 * and OnTick starts and ticks it. A looping row is stopped and activated again by NextPass, so
 * listeners hear END after each pass. m_Started says that the one start of the pass is used up,
 * whether the action runs, was held back or was skipped.
 */
#include "world/actions/ActionInstance.h"

#include "base/Numbers.h"
#include "logic/config/ConfigTable.h"
#include "logic/support/Debug.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionPool.h"

namespace Com::GameAction {

ActionInstance::ActionInstance() = default;
ActionInstance::~ActionInstance() = default;

void ActionInstance::SetData(const ClientLogic::RowPtr& row) {
    m_ActionID = row->Key();
    m_Lengh = row->GetFloat("Length", 0);
    m_Loop = row->GetBool("Loop", false);
    m_IsMain = row->GetBool("Main", false);
    m_LoopCount = row->GetInt("LoopCount", -1);
    m_StartTime = row->GetFloat("Start", 0);
    m_EndTime = row->GetFloat("End", 0);
    m_AutoEnd = row->GetBool("AutoEnd", false);
    m_ActionType = row->GetInt("ActionType", -1);
    m_Layer = row->GetByte("Layer", 0);
    // A negative mask such as -1 has nearly all bits set, FORCE_ACTIVE among them; it becomes 0,
    // which demands nothing.
    m_Mask = std::max(row->GetInt("Mask", 0), 0);

    m_Action = ActionPool::Instance().CreatAction(m_ActionType);
    // The row then has no action but still runs through its time.
    if (!m_Action) return ClientLogic::Debug::LogWarningFormat("创建action脚本失败，脚本类型{0}", m_ActionType);
    m_Action->Load(m_ActionID, row->GetDBCList("ActionParam"));
}

void ActionInstance::SetController(ActionStage* stage) {
    m_Controller = stage;
    if (m_Action) m_Action->SetController(this);
}

void ActionInstance::SetActor(Common::IInterfaceObject* actor) {
    if (m_Action) m_Action->SetActorInterface(actor);
}

void ActionInstance::EnableVisual(bool enable) {
    if (m_Action) m_Action->EnableVisual(enable);
}

void ActionInstance::ControllerTimeScaleChange(float scale) {
    if (m_Action) m_Action->ControllerTimeScaleChange(scale);
}

void ActionInstance::OnActive() {
    if (m_Lengh < 0 || (m_EndTime > 0 && m_EndTime < m_StartTime)) return BreakMySelf();
    m_CurrentLoopCount = 0;
    m_LacksDetail = false;
    SetTotalTime(m_Lengh);
    if (!m_Action) return;
    // With Length 5 and Start 1 this gives 4, and with End 3 it gives 2. A row without Length and
    // End gets 0 or less, which SetTotalTime makes 0, so the action is endless.
    m_Action->SetTotalTime((m_EndTime == 0 ? m_Lengh : m_EndTime) - m_StartTime);
    const std::optional<float> time = TimeInPass(StartTime());
    const bool isOver = !time || (m_EndTime > 0 && *time >= m_EndTime);
    // A row started too late skips its action, unless that has a lasting effect and must be
    // started all the same.
    m_Started = isOver && !m_Action->StaysInEffect();
    if (m_StartTime == 0) ActiveAction();
    // ActiveAction may have stopped the row by now.
    if (time && IsRuning()) m_Action->Add();
}

std::optional<float> ActionInstance::TimeInPass(float t) const {
    // With Length 2 and LoopCount 3, t 5 gives 1, in the third pass, and t 6 gives nothing.
    // Without a length there is only one pass, and t stays as it is.
    if (m_Lengh == 0 || t < m_Lengh) return t;
    const bool isOver = !m_Loop || (m_LoopCount > 0 && t >= m_Lengh * static_cast<float>(m_LoopCount));
    return isOver ? std::nullopt : std::optional(std::fmod(t, m_Lengh));
}

void ActionInstance::ActiveAction() {
    // Used up before the checks, so an action that is held back isn't tried again on each tick.
    if (std::exchange(m_Started, true)) return;
    const ActionController& player = m_Action->MyActionController();
    m_LacksDetail = !player.EnableDetail() && m_Action->IsDetailAction();
    const bool isHeldBack =
        m_LacksDetail || !player.ContainsMask(m_Mask) || (!player.Visuable() && m_Action->IsVisualAction());
    if (!isHeldBack || (m_Mask & FORCE_ACTIVE)) m_Action->Active();
}

void ActionInstance::MakeUpForDetail() {
    if (!std::exchange(m_LacksDetail, false) || !IsRuning() || m_Action->IsRuning()) return;
    if (m_Lengh > 0 || m_EndTime > 0 || m_Action->IsVisualAction()) return; // so sounds have had their time
    // Gives back the start that ActiveAction used up when it held the action back.
    m_Started = false;
    ActiveAction();
}

void ActionInstance::OnTick() {
    if (ActorAction* action = m_Action.get()) {
        if (RuningTime() >= m_StartTime) ActiveAction();
        action->Tick(DeltaTime());
        // An action that was held back counts as started but doesn't run, so with m_AutoEnd it
        // ends the pass here.
        if (m_Started && m_AutoEnd && !action->IsRuning()) finish = true;
    }
    // Has to happen inside the tick: Active resets finish, so TickLocal doesn't end the row after
    // a pass that is followed by another.
    if (m_Loop && finish && IsRuning()) NextPass();
}

void ActionInstance::NextPass() {
    // With LoopCount 3 the count reaches 1 and 2 for the restarts, and 3 ends the row. A LoopCount
    // of 0 or below loops until stopped.
    if (m_LoopCount > 0 && ++m_CurrentLoopCount >= m_LoopCount) return FinishMyself();
    // OnActive sets the count to 0, so it is carried across the restart.
    const int passes = m_CurrentLoopCount;
    DeActive();
    if (m_Action) m_Action->SetLoopActive();
    Active();
    m_CurrentLoopCount = passes;
}

void ActionInstance::OnDeActive() {
    if (ActorAction* action = m_Action.get()) {
        action->DeActive();
        action->Remove();
    }
}

bool ActionInstance::OnSetPlayTime(float t) {
    if (!m_Action) return false;
    if (m_Loop && m_Lengh > 0) {
        // With Length 2 and LoopCount 3, t 9 is held at count 2 and time 2, so the next tick ends
        // the row.
        if (m_LoopCount > 0) m_CurrentLoopCount = std::min(base::ToInt32(t / m_Lengh), m_LoopCount - 1);
        SetRuningTime(t = TimeInPass(t).value_or(m_Lengh));
    }
    if (t <= m_StartTime) return true;
    // Past the end the start counts as used, so OnTick won't start the action late.
    if (m_EndTime > 0 && t > m_EndTime) return m_Started = true;
    ActorAction& action = *m_Action;
    ActiveAction();
    action.SetPlayTime(t - m_StartTime);
    return true;
}

void ActionInstance::Recycle() {
    // Has to come first, while m_Action is still here to drop its own references.
    ClearRefrence();
    ActionPool::Instance().ReleaseAction(m_Action);
}

void ActionInstance::ClearRefrence() {
    ActionBase::ClearRefrence();
    m_Controller = nullptr;
    if (m_Action) m_Action->ClearRefrence();
}

} // namespace Com::GameAction
