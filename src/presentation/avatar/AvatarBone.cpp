/*
 * Points the holders at the nodes of each new body, so that code which keeps a holder follows the
 * avatar from body to body. Listeners hear of the change once all holders are set.
 */
#include "presentation/avatar/AvatarBone.h"

#include "presentation/objects/CsLogicObj.h"
#include "presentation/objects/PrefabInstance.h"
#include "world/body/RoleModelInfo.h"

namespace Engine {

Common::ITransformObject* AvatarBone::GetEffectTrans(CHILD_EFFECT_POINT pointType) {
    const auto index = static_cast<std::size_t>(pointType);
    // A negative type becomes a huge index and fails the range check. A holder without a node
    // counts as no point, so callers get null instead of an empty holder.
    return index < m_EffectTrans.size() && m_EffectTrans[index].GetTrans() ? &m_EffectTrans[index] : nullptr;
}

base::Vec3 AvatarBone::HeadPosition() const {
    constexpr float UsualHeight = 3;
    return m_HeadTrans ? m_HeadTrans->Position() : BaseController().GetPosition() + base::Vec3::Up * UsualHeight;
}

void AvatarBone::OnCatachBody(PrefabInstance& body) {
    const RoleModelInfo* model = body.OldModelInfo();
    m_HeadTrans = model ? model->topTrans : nullptr;
    m_EffectTrans[0].SetTrans(body.Trans());
    for (std::size_t i = 1; i < m_EffectTrans.size(); ++i)
        m_EffectTrans[i].SetTrans(model ? model->effectPoints.Get(static_cast<CHILD_EFFECT_POINT>(i)).Get() : nullptr);
    // Has to stay last: a listener that asks for a point from here must find the new body's nodes.
    m_EventSender.OnBoneChange();
}

void AvatarBone::Clear() {
    m_HeadTrans = nullptr;
    m_EventSender.Clear();
    for (TransContainer& holder : m_EffectTrans) holder.Abandon();
}

Common::ITransformObject* EffectPointOrTop(Common::IHumanBoneObject& bones, CHILD_EFFECT_POINT point) {
    Common::ITransformObject* holder = bones.GetEffectTrans(point);
    if (!holder || !holder->GetTrans()) holder = bones.GetEffectTrans(CHILD_EFFECT_POINT::TOP);
    return holder && holder->GetTrans() ? holder : nullptr;
}

} // namespace Engine
