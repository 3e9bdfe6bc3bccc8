/*
 * Keeps an object's identity and its tie to the scene: ids are wiped when a life begins, scene and
 * row are dropped when it ends. Local positions and angles are turned into world ones before the
 * virtual setters see them.
 */
#include "presentation/objects/CsObj.h"

#include "engine/core/Node.h"
#include "presentation/scene/CsScene.h"

namespace Engine::Scene::CsObject {

void CsObj::Reset() {
    m_UniqueID = m_TopMasterID = m_MasterID = NoID;
    m_StaticID = 0;
    m_IsLocal = m_IsMainPlayerObj = false;
}

void CsObj::Init() {
    Reset();
    m_Inited = true;
}

void CsObj::Spwan() {
    Reset();
    m_IsValid = true;
    m_Name.clear();
}

void CsObj::LeaveScene() {
    m_Scene = nullptr;
    m_Tempalate = nullptr;
    m_IsValid = m_IsMainPlayerObj = false;
}

void CsObj::InitScene(CsScene* scn) { m_Scene = scn; }
void CsObj::LoadSceneRow(const ClientLogic::RowPtr& row) { m_SceneID = row->FirstInt(); }

void CsObj::DestroyMyself() {
    // After LeaveScene there is no scene, and the call does nothing.
    if (m_Scene) m_Scene->DeleteSceneObj(this);
}

void CsObj::SetLocalPosition(base::Vec3 pos) {
    const engine::Node* parent = GetTransParent();
    SetPosition(parent ? parent->TransformPoint(pos) : pos);
}

void CsObj::SetLocalEulerAngles(base::Vec3 angle) {
    const engine::Node* parent = GetTransParent();
    // The turns are joined as rotations, because Euler angles of parent and child cannot simply be
    // added.
    SetEulerAngles(parent ? (parent->Rotation() * base::Quat::Euler(angle)).EulerAngles() : angle);
}

} // namespace Engine::Scene::CsObject
