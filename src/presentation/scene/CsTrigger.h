#pragma once

#include "presentation/objects/CsLogicObj.h"
#include "presentation/scene/CsSimpleObj.h"
#include "world/actions/AreaChecker.h"

namespace Engine::Scene::CsObject {

/// An area of the map, made of rectangles, that knows whether one object is inside. Its static id is that of the area.
class CsTrigger final : public CsSimpleObj {
public:
    CsTrigger();

    base::Delegate<void(CsTrigger&, CsLogicObj&)> OnEnter, OnExit;

    SCENE_OBJ_TYPE GetObjType() const override { return SCENE_OBJ_TRIGGER; }
    void LoadRow(const ClientLogic::RowPtr& row) override;
    void LoadSceneRow(const ClientLogic::RowPtr& row) override;
    void Tick(float delta) override { m_Checker.Tick(delta); }
    void DrawGizmos() override { m_Checker.OnGrawGizmos(); }

    /// Where areas overlap, the higher one counts.
    int Priority() const { return m_Priority; }
    /// Routes and transmissions go by it.
    bool IsTransArea() const { return isTransArea; }
    /// Its name shows also when the area before had the same.
    bool ShowTips() const { return m_ShowTips; }
    const std::optional<std::string>& AreaName() const { return m_AreaName; }
    int AreaMask() const { return m_AreaMask; }
    /// How far automatic combat looks for enemies; -1 when it doesn't say.
    int SearchArea() const { return m_SearchArea; }
    int TriggerAction() const { return m_TriggerAction; }
    /// Starts its music.
    void DoTriggerAction() const;

    bool CheckInArea(base::Vec3 pos, float radius) const { return m_Checker.CheckInArea(pos, radius); }
    /// The object that its ticks look for.
    void SetCheckObj(CsLogicObj* obj);
    /// As of its last tick.
    bool IsTriggered() const { return !m_Checker.InAreaObject().empty(); }
    void ClearArea() { m_Checker.ClearArea(); }

private:
    void OnTriggerEnter(CsLogicObj& target) { OnEnter(*this, target); }
    void OnTriggerExit(CsLogicObj& target) { OnExit(*this, target); }
    void ClearRectangles();
    void Clear() override;

    Com::GameAction::CombineAreaChecker<CsLogicObj> m_Checker;
    std::list<Com::GameAction::RectangleAreaChecker<CsLogicObj>> rectangles_;
    std::vector<base::Ref<CsLogicObj>> watched_;
    int m_TriggerMusic = 0, m_TriggerAction = 0, m_Priority = 0;
    bool isTransArea = false, m_ShowTips = false;
    std::optional<std::string> m_AreaName;
    int m_AreaMask = 0, m_SearchArea = -1;
};

} // namespace Engine::Scene::CsObject
