/*
 * Keeps the cells listed in its scene row blocked or free, and takes itself away after its die
 * action. ApplyWalkable changes m_Walkable and UpdateGround writes that flag to the path finder.
 * Die, Recycle and Release all free the cells, so they are given back whichever way the object
 * goes.
 */
#include "presentation/scene/CsObstacle.h"

#include "presentation/avatar/AvatarBone.h"
#include "presentation/navigation/PathFinder.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsScene.h"
#include "presentation/stages/StageManager.h"
#include "world/actions/ActionController.h"

using Com::GameAction::ActionBase;

namespace Engine::Scene::CsObject {

void CsObstacle::Init() {
    CsLogicObj::Init();
    AddComponent<AvatarBone>(false);
}

void CsObstacle::Spwan() {
    CsLogicObj::Spwan();
    m_IdleAction = m_DieAction = 0;
    m_ChangeIndex = {};
    m_CurrentSate = STATE::NONE;
}

void CsObstacle::Recycle() {
    // Frees the cells of an object that goes without Die. After Die the flag is already true and
    // the call returns at once, and the next life starts with it true, which is why Spwan leaves
    // it alone.
    ApplyWalkable(true);
    CsLogicObj::Recycle();
}

void CsObstacle::Release() {
    ApplyWalkable(true);
    CsLogicObj::Release();
}

void CsObstacle::LoadRow(const ClientLogic::RowPtr& row) {
    CsLogicObj::LoadRow(row);
    m_IdleAction = row->GetInt("IdleAction", -1);
    m_DieAction = row->GetInt("DieAction", -1);
}

void CsObstacle::LoadSceneRow(const ClientLogic::RowPtr& sceneRow) {
    CsLogicObj::LoadSceneRow(sceneRow);
    m_ChangeIndex = sceneRow->GetObject<int>("PointIndex");
}

void CsObstacle::UpdateAppearance(std::uint32_t unique_id) {
    SetUniqueID(unique_id);
    SetBody(base::Deref(GetScene()).DefaultGOCreator().Create());
}

void CsObstacle::PlayIdle() {
    m_CurrentSate = STATE::IDLE;
    ActionPlayer().PlayAction(m_IdleAction);
}

void CsObstacle::ApplyWalkable(bool walkable) {
    // Without cells the flag is not even changed. With them, a call that asks for the present
    // state ends here.
    if (m_ChangeIndex.empty() || std::exchange(m_Walkable, walkable) == walkable) return;
    UpdateGround();
    const CsScene* scene = walkable ? GetScene() : nullptr;
    if (!scene) return;
    // If two obstacles block cell 7 and one dies, UpdateGround has just opened the cell, so the
    // other has to block it again. The dying one is passed over, as its own flag is already true.
    for (const auto& [id, other] : *scene->GetObjList(SCENE_OBJ_OBSTACLE)) { // some may stand in the same place
        const auto& obstacle = static_cast<const CsObstacle&>(*other);
        if (!obstacle.m_Walkable) obstacle.UpdateGround();
    }
}

void CsObstacle::UpdateGround() const {
    if (auto* finder = Client::StageManager::Instance().GetPathFinder())
        finder->UpdateWalkable({m_ChangeIndex.begin(), m_ChangeIndex.end()}, m_Walkable);
}

void CsObstacle::Die() {
    // A second Die finds DIE already set and returns, so the stage isn't started again.
    if (std::exchange(m_CurrentSate, STATE::DIE) == STATE::DIE) return;
    ApplyWalkable(true);
    const base::Life life = Life();
    // Without an action there will be no END to wait for, so the object goes now, unless the call
    // itself has ended its life.
    if (!ActionPlayer().PlayAction(m_DieAction, 0, this) && life.IsCurrent()) DestroyMyself();
}

void CsObstacle::OnActionEvent(ActionBase::EVENT_TYPE type, ActionBase* /*action*/) {
    if (type == ActionBase::EVENT_TYPE::END && IsDying()) DestroyMyself();
}

} // namespace Engine::Scene::CsObject
