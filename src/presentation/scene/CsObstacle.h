#pragma once

#include "logic/config/ConfigTable.h"
#include "presentation/objects/CsLogicObj.h"
#include "world/actions/ActionBase.h"

namespace Engine::Scene::CsObject {

/// Blocks cells of the walk grid until it dies. It has an empty body: its stages show it.
class CsObstacle final : public CsLogicObj, public Com::GameAction::IActionEvent {
public:
    enum class STATE { NONE = 0, IDLE = 1, DIE = 2 };

    base::Life Life() const override { return Tracked::Life(); }

    SCENE_OBJ_TYPE GetObjType() const override { return SCENE_OBJ_OBSTACLE; }
    void Init() override;
    void Spwan() override;
    void Recycle() override;
    void Release() override;
    void LoadRow(const ClientLogic::RowPtr& row) override;
    void LoadSceneRow(const ClientLogic::RowPtr& sceneRow) override;
    void UpdateAppearance(std::uint32_t unique_id) override;
    /// Frees its cells at once, and leaves when its die stage has ended.
    void Die() override;
    bool IsDying() const { return m_CurrentSate == STATE::DIE; }

    void PlayIdle();
    void ApplyWalkable(bool walkable);

private:
    void OnActionEvent(Com::GameAction::ActionBase::EVENT_TYPE type, Com::GameAction::ActionBase* action) override;
    void UpdateGround() const;

    int m_IdleAction = 0, m_DieAction = 0;
    ClientLogic::Common::ConfigBase::ConfigArray<int> m_ChangeIndex;
    bool m_Walkable = true;
    STATE m_CurrentSate = STATE::NONE;
};

} // namespace Engine::Scene::CsObject
