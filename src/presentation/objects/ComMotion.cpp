/*
 * Steps and turns the body through the node held in the TransContainer, which OnCatachBody points
 * at each new body, while positions and angles go through the owner. With no node, steps and turns
 * are dropped.
 */
#include "presentation/objects/ComMotion.h"

#include "presentation/objects/CsLogicObj.h"
#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/CsScene.h"

using base::Quat;
using base::Vec3;

namespace Engine {

void ComMotion::Move(Vec3 delta) {
    if (m_HandleMove.IsLive()) delta = m_HandleMove(delta);
    if (engine::Node* body = GetMoveTrans().GetTrans()) body->SetPosition(body->Position() + delta);
}

void ComMotion::EndRedirection() {
    if (!isRedirected_) return;
    SetPos(m_TargetPos);
    // This also clears the flag, so a second call does nothing.
    SetTargetPos({});
}

float ComMotion::GetGroundHeight(Vec3 pos) const {
    if (const engine::Node* body = GetMoveTrans().GetTrans(); body && pos.y == 0) pos.y = body->Position().y;
    base::Deref(BaseController().GetScene(), "scene").GetTerrainHeight(pos);
    return pos.y;
}

void ComMotion::AdjustToGroud() {
    const Vec3 pos = GetPos();
    SetPos({pos.x, GetGroundHeight(pos), pos.z});
}

Vec3 ComMotion::GetPos() const { return BaseController().GetPosition(); }
void ComMotion::SetPos(Vec3 pos) { BaseController().SetPosition(pos); }
void ComMotion::SetAngle(Vec3 angle) { BaseController().SetEulerAngles(angle); }

Quat ComMotion::GetNormalRotation(Vec3 direction) const {
    const engine::Node* body = GetMoveTrans().GetTrans();
    if (!body) return Quat::Identity;
    // Looking along the up axis keeps that one exact; the two turns then bring it back from forward to up.
    static const Quat upright = Quat::Euler(0, 0, 180) * Quat::Euler(90, 0, 0);
    // Look gets the body's up as its forward and the direction as its hint for up, so after the
    // turns the body's own forward lies as near the direction as its fixed up allows.
    return Quat::Look(body->Up(), direction) * upright;
}

void ComMotion::SetDirectionKeepNormal(Vec3 direction) {
    if (engine::Node* body = GetMoveTrans().GetTrans()) body->SetRotation(GetNormalRotation(direction));
}

void ComMotion::OnCatachBody(PrefabInstance& body) { GetMoveTrans().SetTrans(body.Trans()); }

void ComMotion::Clear() {
    if (m_TransObj) m_TransObj->Abandon();
    SetTargetPos({});
    m_HandleMove.Reset();
    m_targetTrans = nullptr;
}

void ComMotion::Release() {
    CsLogicComponent::Release();
    // The base Release has run Clear, which still uses the container, so it can be handed over
    // only now.
    TransContainer::Recycle(m_TransObj);
}

} // namespace Engine
