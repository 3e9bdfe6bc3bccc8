#pragma once

#include "presentation/objects/InterfaceController.h"
#include "presentation/scene/CsTrigger.h"

namespace Engine {

/// The areas of the map, highest priority first, and the one that the main player is in. It announces each change: the
/// new area first, then the end of the old one.
class TriggerController final : public base::Tracked, public InterfaceController<Scene::CsObject::CsTrigger> {
    using CsTrigger = Scene::CsObject::CsTrigger;

public:
    /// Null outside of all areas.
    CsTrigger* GetCurrentArea() const { return m_LastTrigger.Get(); }
    int CurrentPlayerAreaID() const { return m_LastTrigger ? m_LastTrigger->GetStaticID() : -1; }
    ClientLogic::RowPtr CurrentAreaConf() const { return m_LastTrigger ? m_LastTrigger->GetLocalTemplate() : nullptr; }
    /// -1 for an area that names none.
    int GetCurrentAreaSearchRange() const { return m_LastTrigger ? m_LastTrigger->SearchArea() : -1; }
    /// The id of the transmission area there; 0 for none.
    int GetTransAreaID(base::Vec3 pos, float radius) const;

private:
    void OnInit() override;
    void OnUpdate(float delta) override;
    void OnDrawGizmos() override;
    void OnAddObj(CsTrigger& t) override;
    void OnRemoveObj(CsTrigger& t) override;
    void HandleMainPlayerCreat(const base::ObjectRef& sender, Com::Event::EventParam& param);
    void HandleMainPlayerDelete(const base::ObjectRef&, Com::Event::EventParam&) { m_HavePlayer = false; }
    CsTrigger* FindPlayerArea(float delta);
    void AnnounceEnter(const CsTrigger& area, const CsTrigger* old);

    base::Ref<CsTrigger> m_LastTrigger;
    bool m_HavePlayer = false;
};

} // namespace Engine
