#pragma once

#include "presentation/objects/BodyLoader.h"
#include "presentation/objects/CsLogicObj.h"
#include "world/actions/ActionBase.h"

namespace engine {
class Renderer;
}
namespace Engine {
class ComMotion;
class ComScale;
} // namespace Engine

namespace Engine::Scene::CsObject {

/// An object of the table "MagicObj". From its first tick on it plays its born, idle and die stages one after another,
/// and then deletes itself. A stage that it lacks takes no time; one without an end waits for Die.
class CsMagic final : public CsLogicObj, public Common::ITickObject, public Com::GameAction::IActionEvent {
public:
    enum class STATE { NONE = 0, BORN = 1, IDLE = 2, DIE = 3 };

    base::Life Life() const override { return Tracked::Life(); }

    /// At the tick after its renderers have changed.
    base::Delegate<void()> OnRenderUpdate;

    SCENE_OBJ_TYPE GetObjType() const override { return SCENE_OBJ_MAGIC; }
    void Init() override;
    void Spwan() override;
    void Recycle() override;
    void Release() override;
    void Tick(float delta) override;
    void SetModelID(int id) override { m_ModelID = id; }
    void LoadRow(const ClientLogic::RowPtr& row) override;
    void UpdateAppearance(std::uint32_t unique_id) override;
    void Die() override;

    STATE State() const { return m_CurrentState; }
    /// The stages that play beside the three.
    void DoStartBev();
    void StopStartBev();
    ComMotion& Motion() const { return *m_Motion; }
    ComScale& Scale() const { return *m_Scale; }
    std::vector<engine::Renderer*> GetRendererList() const;

private:
    void OnStartTick() override;
    void OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) override;
    void OnActionEvent(Com::GameAction::ActionBase::EVENT_TYPE type, Com::GameAction::ActionBase* action) override;
    void Enter(STATE state);
    void LeaveState();
    int StageOf(STATE state) const;
    static void ClearTrail(const PrefabInstance& go);

    int m_BornAction = 0, m_IdleAction = 0, m_DieAction = 0;
    std::vector<int> m_StartAction;
    ComMotion* m_Motion = nullptr;
    ComScale* m_Scale = nullptr;
    int m_ModelID = 0;
    STATE m_CurrentState = STATE::NONE;
    bool m_StartBevActive = false;
    BodyLoader m_Loader{{this, &CsMagic::SetBody}};
};

} // namespace Engine::Scene::CsObject
