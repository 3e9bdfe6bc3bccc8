/*
 * Drives an object through born, idle and die by playing one action for each. Enter plays the
 * stage's action, and either the END event or a stage that plays nothing leads to LeaveState,
 * which enters the next stage or destroys the object. Calls on this path can end the object, so
 * the code takes its Life beforehand and checks it before it touches a member again. The body
 * arrives separately, from the loader through SetBody.
 */
#include "presentation/scene/CsMagic.h"

#include "engine/render/Renderer.h"
#include "presentation/avatar/AvatarBone.h"
#include "presentation/objects/ComMotion.h"
#include "presentation/objects/ComScale.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/CsScene.h"
#include "render/materials/RenderController.h"
#include "world/actions/ActionController.h"
#include "world/actions/ActionStage.h"

using Com::GameAction::ActionBase;

namespace Engine::Scene::CsObject {

void CsMagic::Init() {
    CsLogicObj::Init();
    m_Scale = AddComponent<ComScale>(false);
    AddComponent<AvatarBone>(false);
    m_Motion = AddComponent<ComMotion>(false);
}

void CsMagic::Spwan() {
    CsLogicObj::Spwan();
    m_StartBevActive = false;
    m_CurrentState = STATE::NONE;
    m_BornAction = m_IdleAction = m_DieAction = 0;
    m_StartAction.clear();
}

void CsMagic::Recycle() {
    // The loader answers into SetBody, so it is stopped before the base class takes the object
    // down.
    m_Loader.Stop();
    OnRenderUpdate.Reset();
    CsLogicObj::Recycle();
}

void CsMagic::Release() {
    m_Loader.Stop();
    OnRenderUpdate.Reset();
    CsLogicObj::Release();
}

void CsMagic::LoadRow(const ClientLogic::RowPtr& row) {
    CsLogicObj::LoadRow(row);
    if (const auto start = row->GetSubFirstDBC("StartAction")) m_StartAction = start->IntArray;
    m_BornAction = row->GetInt("BornAction", -1);
    m_IdleAction = row->GetInt("IdleAction", -1);
    m_DieAction = row->GetInt("DieAction", -1);
    m_ModelID = row->GetInt("PrefabID", -1);
}

void CsMagic::UpdateAppearance(std::uint32_t unique_id) {
    SetUniqueID(unique_id);
    CsScene& scene = base::Deref(GetScene());
    m_Loader.Load(scene, scene.OtherGOCreator(), m_ModelID);
}

void CsMagic::OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) {
    // The renderers are collected first, because ClearTrail walks that list at the end.
    newGO.FindChildRender();
    CsLogicObj::OnChangeBody(old, newGO);
    // A body with id 0 is an empty one and brings no renderers worth telling of.
    if (newGO.ID() != 0) SetRenderUpdateDirty();
    ClearTrail(newGO);
}

/// Else a body from the pool draws a line from where it was last.
void CsMagic::ClearTrail(const PrefabInstance& go) {
    for (const auto& renderer : go.ChildRender())
        if (const auto trail = base::DynamicCast<engine::TrailRenderer>(renderer)) trail->Clear();
}

std::vector<engine::Renderer*> CsMagic::GetRendererList() const { return RenderCenter().MainMeshes(); }

void CsMagic::Tick(float delta) {
    const base::Life life = Life();
    CsLogicObj::Tick(delta);
    // Several changes before a tick lead to one call. The flag is cleared before the delegate
    // runs, so a change made inside it is told at the next tick.
    if (life.IsCurrent() && std::exchange(m_RenderDirty, false)) OnRenderUpdate();
}

void CsMagic::OnStartTick() {
    const base::Life life = Life();
    CsLogicObj::OnStartTick();
    if (m_CurrentState != STATE::NONE) return; // it was told to die before it was born
    Enter(STATE::BORN);
    if (life.IsCurrent()) DoStartBev();
}

void CsMagic::Die() {
    if (m_CurrentState != STATE::DIE) Enter(STATE::DIE);
}

int CsMagic::StageOf(STATE state) const {
    return state == STATE::BORN ? m_BornAction : state == STATE::IDLE ? m_IdleAction : m_DieAction;
}

void CsMagic::Enter(STATE state) {
    const base::Life life = Life();
    // The state is set before the action plays, since OnActionEvent may run inside the call and
    // compares with it. If none of the three stages plays, Enter(BORN) runs on through IDLE and
    // DIE to DestroyMyself in one nested call.
    m_CurrentState = state;
    // A stage without rows ends inside the call, and the object may be gone by its end.
    if (!ActionPlayer().PlayAction(StageOf(state), 0, this) && life.IsCurrent()) LeaveState();
}

void CsMagic::LeaveState() {
    if (m_CurrentState == STATE::DIE)
        DestroyMyself();
    else
        Enter(m_CurrentState == STATE::BORN ? STATE::IDLE : STATE::DIE);
}

// Say born is 11 and die is 13: Die during born sets DIE first, so the END of 11 doesn't match 13
// and is passed over.
void CsMagic::OnActionEvent(ActionBase::EVENT_TYPE type, ActionBase* action) {
    // The end of an earlier stage, which the die stage pushes out of its layer, is not the end of dying.
    if (type == ActionBase::EVENT_TYPE::END &&
        static_cast<Com::GameAction::ActionStage*>(action)->ID() == StageOf(m_CurrentState))
        LeaveState();
}

void CsMagic::DoStartBev() {
    // The flag makes a second start do nothing until StopStartBev has run.
    if (std::exchange(m_StartBevActive, true)) return;
    // The size is read anew at each step, so the loop ends early if a call empties the list.
    for (std::size_t i = 0; i < m_StartAction.size(); ++i) ActionPlayer().PlayAction(m_StartAction[i]);
}

void CsMagic::StopStartBev() {
    if (!std::exchange(m_StartBevActive, false)) return;
    for (std::size_t i = 0; i < m_StartAction.size(); ++i) ActionPlayer().StopAction(m_StartAction[i]);
}

} // namespace Engine::Scene::CsObject
