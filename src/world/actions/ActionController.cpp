/*
 * Keeps the stages that play on one actor, from PlayStage, which takes them from the pool, to
 * Tick, which returns ended ones to it. Stopping a stage only deactivates it; its place in the
 * list and its share in the main stage count last until Tick removes it. Rows and listeners can
 * call back into the controller at nearly any step, so loops go by index, and methods compare
 * clearings_ with an earlier copy before they touch a stage again.
 */
#include "world/actions/ActionController.h"

#include "base/Statics.h"
#include "logic/support/Debug.h"
#include "world/actions/ActionPool.h"

namespace Com::GameAction {

namespace {

/// Counts the starts that are under way inside each other: rows can name their own stage.
class NestedStart {
public:
    NestedStart() { ++depth_; }
    ~NestedStart() { --depth_; }
    // Shared by all controllers, so a chain that runs across several actors is bounded too: 16
    // starts may be nested, and the next is refused.
    static bool IsTooDeep() { return depth_ >= 16; }

private:
    static inline int depth_ = 0;
};

} // namespace

ActionController::ActionController() { m_OutLst.SetList(m_Stages); }
ActionController::~ActionController() = default;

void ActionController::Init() { m_StaticParam = ActionParam::Creat(); }

void ActionController::Spwan() {
    m_Mask = 0;
    m_MainStageLayer = 1;
    m_MainStageCount = 0;
    m_Visuable = m_EnableDetail = m_EnableDetailGloble = true;
    m_IsReleased = false;
    m_ResKeepTime = -1;
    Param().Reset();
}

void ActionController::Clear() {
    // Marked first, so PlayStage refuses whatever the stages try to start while they are being
    // cleared.
    if (std::exchange(m_IsReleased, true)) return;
    OnActionEnd.Reset();
    ClearAction();
}

void ActionController::Release() {
    Clear();
    ActionParam::Recycle(m_StaticParam);
}

void ActionController::SetGlobleMask(int mask) {
    // A mask other than 0 was set through here, so its reset is registered already.
    if (GlobleMask == 0) base::Statics::OnReset(base::ResetStage::Presentation, [] { GlobleMask = 0; });
    GlobleMask = mask;
}

/// The latest first. Listeners may change the list.
template<class P>
void ActionController::StopWhere(P&& fits) {
    // The second size test is for a DeActive whose listener has cleared the list.
    for (std::size_t i = m_Stages.size(); i-- > 0;)
        if (i < m_Stages.size() && fits(*m_Stages[i])) m_Stages[i]->DeActive();
}

ActionStage* ActionController::PlayStage(int id, float time, float speed, IActionEvent* actionEvent, bool isImportant) {
    if (id == 0 || m_IsReleased) return nullptr;
    if (NestedStart::IsTooDeep()) {
        ClientLogic::Debug::LogWarningFormat("Action stage {0} is started by too long a chain of other stages", id);
        return nullptr;
    }
    const NestedStart nested;
    // A flag would not do: the controller may be cleared and taken into use again before this call
    // returns, but the counter differs even then.
    const unsigned clearings = clearings_;

    auto stage = ActionPool::Instance().CreatActionStage(id);
    stage->SetIsImportant(isImportant);
    stage->SetController(this);
    if (actionEvent) stage->AddEvent(actionEvent);
    const int layer = stage->Layer();
    if (layer > 0) StopWhere([=](const ActionStage& other) { return other.Layer() == layer; });

    // The stage is in no list yet: what a row throws must not take it along while other rows run.
    base::Guard("action stage", [&] {
        // A listener of a stage stopped just above may have cleared the controller.
        if (clearings != clearings_) return;
        stage->ControllerTimeScaleChange(speed);
        stage->Active(time);
        if (time > 0 && clearings == clearings_) stage->SetPlayTime(time);
    });
    if (clearings != clearings_) {
        // The caller gets null, so its listener must hear nothing more of this stage.
        stage->ClearCallBack();
        ActionPool::Instance().ReleaseStage(stage);
        return nullptr;
    }
    if (layer == m_MainStageLayer) ++m_MainStageCount;
    return m_Stages.emplace_back(std::move(stage)).get();
}

void ActionController::StopAction(int id) {
    StopWhere([=](const ActionStage& stage) { return stage.ID() == id; });
}

void ActionController::StopStage(ActionStage* stage) {
    if (stage) stage->DeActive();
}

void ActionController::ClearAction() {
    // Raised even when the list is empty, since a stage that is just being started is not in it
    // yet.
    ++clearings_;
    while (!m_Stages.empty()) {
        // Taken out of the list before DeActive, so a nested ClearAction can't release it a second
        // time.
        auto stage = std::move(m_Stages.back());
        m_Stages.pop_back();
        stage->ClearCallBack();
        stage->DeActive();
        ActionPool::Instance().ReleaseStage(stage);
    }
    m_RemoveStage.clear();
    m_MainStageCount = 0;
}

void ActionController::Tick(float delta) {
    const unsigned clearings = clearings_;
    m_RemoveStage.clear();
    // The size is read anew each time, so stages played during this tick are ticked in it as well.
    // The reference is to the stage, not to its slot, and survives growth of the list.
    for (std::size_t i = 0; i < m_Stages.size(); ++i) {
        ActionStage& stage = *m_Stages[i];
        stage.Tick(delta);
        // After a clearing the stage is back in its pool and must not be read.
        if (clearings != clearings_) return;
        if (stage.IsRuning()) continue;
        OnActionEnd(stage.ID());
        if (clearings != clearings_) return;
        m_RemoveStage.push_back(i);
    }
    // From the back, so the remaining indices stay right: with 1 and 3 noted, erasing 3 leaves 1
    // in place.
    while (!m_RemoveStage.empty()) {
        const auto place = m_Stages.begin() + static_cast<std::ptrdiff_t>(m_RemoveStage.back());
        m_RemoveStage.pop_back();
        auto stage = std::move(*place);
        m_Stages.erase(place);
        if (stage->Layer() == m_MainStageLayer) --m_MainStageCount;
        ActionPool::Instance().ReleaseStage(stage);
    }
}

void ActionController::SetVisuable(bool visuable) {
    m_Visuable = visuable;
    for (std::size_t i = 0; i < m_Stages.size(); ++i) m_Stages[i]->EnableVisual(visuable);
}

void ActionController::SwitchDetail(bool& which, bool enable) {
    // Goes on only when this switch has changed and both are now on.
    if (std::exchange(which, enable) == enable || !EnableDetail()) return;
    const unsigned clearings = clearings_;
    for (std::size_t i = 0; i < m_Stages.size() && clearings == clearings_; ++i) m_Stages[i]->MakeUpForDetail();
}

void ActionController::SetParam(std::uint32_t targetID, base::Vec3 targetPos, base::Vec3 targetMovePos) {
    Param().TargetID = targetID;
    Param().TargetPos = targetPos;
    Param().TargetMovePos = targetMovePos;
}

} // namespace Com::GameAction
