/*
 * Runs the rows of one id as a single action. Init builds them from the table, SetController binds
 * them to a player's actor, and starts, ticks and seeks are passed on to them. Such a call may end
 * or recycle the stage, so it goes through WhileRunning. Recycle unbinds the rows but keeps them
 * for the next play; Release gives them away, and Init must then run again.
 */
#include "world/actions/ActionStage.h"

#include "logic/config/LogicClientConfig.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionPool.h"

namespace Com::GameAction {

ActionStage::ActionStage() = default;
ActionStage::~ActionStage() = default;

void ActionStage::Init(int id) {
    m_ID = id;
    m_Layer = 0;
    m_Loop = false;
    m_MaxTime = 0;
    const auto* rows = ClientLogic::Config().GetTable("Actions")->GetRows(id);
    if (!rows || rows->empty()) return;

    bool isEndless = false;
    for (const ClientLogic::RowPtr& row : *rows) {
        ActionInstance& instance = *m_Actions.emplace_back(ActionPool::Instance().CreatInstance());
        instance.SetData(row);
        m_Loop = m_Loop || instance.Loop();
        isEndless = isEndless || instance.Length() == 0;
        m_MaxTime = std::max(m_MaxTime, instance.Length());
    }
    m_Layer = m_Actions.front()->Layer();
    // Length 0 marks an endless row. Lengths 2 and 5 give a limit of 5, but a third row of length
    // 0, or one that loops, lifts the limit.
    if (m_Loop || isEndless) m_MaxTime = 0;
}

void ActionStage::SetController(ActionController* controller) {
    m_Controller = controller;
    for (const auto& row : m_Actions) {
        row->SetController(this);
        row->SetActor(controller->Actor());
    }
}

/// A row may stop the stage, or recycle its player and so send it to the pool.
template<class F>
void ActionStage::WhileRunning(F&& call) {
    // Taken before the first call, as a row can send the stage to the pool. The size is read anew
    // each time because Release empties m_Actions.
    const base::Life life = Life();
    for (std::size_t i = 0; life.IsCurrent() && IsRuning() && i < m_Actions.size(); ++i) call(*m_Actions[i]);
}

void ActionStage::OnActive() {
    // An id without rows ends as soon as it starts.
    if (m_Actions.empty()) return BreakMySelf();
    SetTotalTime(m_MaxTime);
    WhileRunning([this](ActionInstance& row) { row.Active(StartTime()); });
}

void ActionStage::OnTick() {
    const base::Life life = Life();
    bool anyRuns = false, mainEnded = false;
    WhileRunning([&](ActionInstance& row) {
        row.Tick(DeltaTime());
        anyRuns = anyRuns || row.IsRuning();
        mainEnded = mainEnded || (row.IsMain() && !row.IsRuning());
    });
    // Without the life check a stage recycled by its row would be marked as finished for its next
    // play.
    if (life.IsCurrent() && (mainEnded || !anyRuns)) finish = true;
}

void ActionStage::OnDeActive() {
    for (std::size_t i = 0; i < m_Actions.size(); ++i) m_Actions[i]->DeActive();
}

bool ActionStage::OnSetPlayTime(float t) {
    WhileRunning([=](ActionInstance& row) { row.SetPlayTime(t); });
    return true;
}

void ActionStage::EnableVisual(bool enable) {
    for (const auto& row : m_Actions) row->EnableVisual(enable);
}

void ActionStage::MakeUpForDetail() {
    WhileRunning([](ActionInstance& row) { row.MakeUpForDetail(); });
}

void ActionStage::ControllerTimeScaleChange(float scale) {
    m_GlobleScale = scale;
    ApplyTimeScale();
}

void ActionStage::ControllerTimeScaleChangeLocal(float scale) {
    m_LocalScale = scale;
    ApplyTimeScale();
}

void ActionStage::ApplyTimeScale() {
    const float scale = m_LocalScale * m_GlobleScale;
    if (scale == BaseLocalScale()) return;
    SetLocalTimeScale(scale);
    for (const auto& row : m_Actions) row->ControllerTimeScaleChange(scale);
}

void ActionStage::Spwan() {
    SetLocalTimeScale(1);
    m_LocalScale = m_GlobleScale = 1;
    m_IsImportant = false;
}

void ActionStage::Recycle() {
    // Must come before the references are cleared: the actions need their actor to undo what they
    // did.
    DeActive();
    ClearRefrence();
    for (const auto& row : m_Actions) row->ClearRefrence();
}

void ActionStage::Release() {
    ClearRefrence();
    DeActive();
    for (auto& row : m_Actions) ActionPool::Instance().ReleaseInstance(row);
    m_Actions.clear();
}

void ActionStage::ClearRefrence() {
    ActionBase::ClearRefrence();
    m_Controller = nullptr;
}

} // namespace Com::GameAction
