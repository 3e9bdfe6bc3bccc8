/*
 * Builds an area from the rectangles of a scene row and reports when the watched object enters or
 * leaves it. LoadRow takes the area's settings, LoadSceneRow its shape, and SetCheckObj starts the
 * watch. Ticks then drive the checker, whose events pass through OnEnter and OnExit.
 */
#include "presentation/scene/CsTrigger.h"

#include "media/sound/MusicController.h"
#include "world/actions/ActionTool.h"

namespace Engine::Scene::CsObject {

CsTrigger::CsTrigger() { ClearRectangles(); }

void CsTrigger::LoadRow(const ClientLogic::RowPtr& row) {
    CsSimpleObj::LoadRow(row);
    SetStaticID(row->GetInt("AreaID", -1));
    isTransArea = row->GetBool("IsAreaFindPath", false);
    m_TriggerAction = row->GetInt("TriggerAction", 0);
    m_TriggerMusic = row->GetInt("BackMusicID", 0);
    m_Priority = row->GetInt("Priority", -1);
    m_ShowTips = row->GetBool("ShowTips", false);
    m_AreaName = row->GetString("Name");
    m_SearchArea = row->GetSubInt("ClientExtendOption", "[索敌范围]", -1);
    const ClientLogic::DBCPtr option = row->GetSubFirstDBC("AreaOption");
    m_AreaMask = option ? option->IntValue : 0;
}

void CsTrigger::LoadSceneRow(const ClientLogic::RowPtr& row) {
    CsSimpleObj::LoadSceneRow(row);
    ClearRectangles();
    const ClientLogic::DBCPtr area = row->GetSubFirstDBC("ChildArea");
    if (!area) return;
    // For each rectangle its centre, its angles and its size, in hundredths.
    constexpr std::size_t Numbers = 9;
    std::span<const int> rest = area->IntArray;
    // Ends at the stated count or when fewer than nine numbers remain: a count of 3 with 20
    // numbers gives 2 rectangles. Of the angles only y is used.
    for (int i = 0; i < area->IntValue && rest.size() >= Numbers; ++i, rest = rest.subspan(Numbers)) {
        const auto vector = [&](std::size_t at) {
            return Com::GameAction::ActionTool::ConvertVector3(rest.subspan(at), 0.01f);
        };
        auto& rectangle = rectangles_.emplace_back();
        rectangle.SetArea(vector(0), vector(3).y, vector(6));
        m_Checker.AddChecker(rectangle);
    }
}

void CsTrigger::ClearRectangles() {
    // The checker lets go of the rectangles before they are destroyed.
    m_Checker.ClearRefrence();
    m_Checker.DeActive();
    rectangles_.clear();
    m_Checker.OnObjectEnter = {this, &CsTrigger::OnTriggerEnter};
    m_Checker.OnObjectExit = {this, &CsTrigger::OnTriggerExit};
}

void CsTrigger::SetCheckObj(CsLogicObj* obj) {
    m_Checker.DeActive();
    // Replaces the former object, so one at most is watched.
    watched_.assign(1, obj);
    m_Checker.SetCheckList(watched_);
    m_Checker.Active();
}

void CsTrigger::DoTriggerAction() const {
    if (m_TriggerMusic > 0) MusicController::Instance().PlayBG(m_TriggerMusic);
}

void CsTrigger::Clear() {
    ClearRectangles();
    // A reused trigger must not call the listeners of its former life.
    OnEnter = OnExit = nullptr;
    CsSimpleObj::Clear();
}

} // namespace Engine::Scene::CsObject
