/*
 * Multiplies scale factors into one product and gives the body that product times its own original
 * scale. A factor reports a change through its delegate, which adjusts m_CurrentScale by the ratio
 * of new to old; the private SetScale then applies it, at once when forced or else at the next
 * tick. The factors are owned here and drawn from a pool that all ComScale objects share.
 */
#include "presentation/objects/ComScale.h"

#include "base/Statics.h"
#include "common/pools/GeneralPool.h"
#include "engine/canvas/Tween.h"
#include "logic/config/ConfigTable.h"
#include "presentation/objects/CsLogicObj.h"
#include "presentation/objects/PrefabInstance.h"

namespace Engine {

namespace {
Common::GeneralPool<ScaleInstance>& Pool() {
    static base::StaticSlot<Common::GeneralPool<ScaleInstance>, base::ResetStage::Presentation> pool;
    return pool.Get(10);
}

/// How much of their final size the node and those above it have reached, while their panel still grows.
base::Vec3 GrownShare(const engine::Node* node) {
    base::Vec3 share = base::Vec3::One;
    // An axis that is 0 now or at rest counts as fully grown, which avoids a division by zero. A
    // node at 0.5 of a rest scale of 1 under a parent at 0.8 of 1 gives 0.4.
    const auto grow = [](float& part, float now, float atRest) { part *= now != 0 && atRest != 0 ? now / atRest : 1; };
    for (; node; node = node->Parent()) {
        const base::Vec3 now = node->LocalScale(), atRest = engine::TweenScale::ScaleAtRest(*node);
        grow(share.x, now.x, atRest.x);
        grow(share.y, now.y, atRest.y);
        grow(share.z, now.z, atRest.z);
    }
    return share;
}
} // namespace

bool ScaleInstance::SetScale(float scale) {
    const float old = std::exchange(m_Scale, scale);
    if (old != scale) OnValueChange(old, scale);
    return old != scale;
}

void ComScale::ClearPool() { Pool().Clear(); }

base::Ref<ScaleInstance> ComScale::CreatScaleInstance() {
    ScaleInstance& instance = *m_ScaleInstance.emplace_back(Pool().Create());
    instance.OnValueChange = {this, &ComScale::OnScaleChange};
    instance.ID = m_IdCreater.GeneratIntID();
    return &instance;
}

void ComScale::DestroyScaleInstance(base::Ref<ScaleInstance>& instance) {
    // The instance has to come from this ComScale: it is found by its id, and ids are counted per
    // component.
    if (instance) RecoverScale(instance->ID);
    instance = nullptr;
}

int ComScale::SetScaleOnce(float scale) {
    const auto instance = CreatScaleInstance();
    const int id = instance->ID;
    if (instance->SetScale(scale)) SetScale(m_CurrentScale, true);
    return id;
}

void ComScale::RecoverScale(int id) {
    for (std::size_t i = 0; i < m_ScaleInstance.size(); ++i)
        if (m_ScaleInstance[i]->ID == id) return DestroyScaleInstanceByIndex(i);
}

void ComScale::DestroyScaleInstanceByIndex(std::size_t index) {
    Pool().Release(std::move(m_ScaleInstance[index]));
    m_ScaleInstance.erase(m_ScaleInstance.begin() + static_cast<std::ptrdiff_t>(index));
    // Multiplying the remaining factors anew also works when the removed one was 0, which could
    // not be divided out. The body follows at the next tick.
    m_CurrentScale = EvaluateScale();
}

float ComScale::EvaluateScale() const {
    float product = 1;
    for (const auto& instance : m_ScaleInstance) product *= instance->CurrentScale();
    return product;
}

void ComScale::SetDefaultScale(float scale) {
    if (!m_DefaultScale) m_DefaultScale = CreatScaleInstance();
    if (m_DefaultScale->SetScale(scale)) SetScale(m_CurrentScale, true);
}

void ComScale::SetScale(float scale, bool force) {
    if (!force && m_OrignScale * scale == m_LastScale) return;
    m_LastScale = m_OrignScale * scale;
    // With an original scale of 2, a product of 1.5 and a real scale of 1.2, the body gets 3 and
    // others go by 1.8.
    m_LossyScale = m_CurrentScale * m_OrignRealScale;
    CsLogicObj& owner = BaseController();
    if (engine::Node* body = owner.GetTrans()) {
        // The scale is meant in the world, so it is set where no parent distorts it.
        engine::Node* parent = owner.GetTransParent();
        owner.SetTransParent(nullptr);
        body->SetLocalScale(base::Vec3::One * m_LastScale);
        // Hanging it back keeps the world size by changing the local scale, so the share of growth
        // has to be multiplied in afterwards.
        owner.SetTransParent(parent);
        // In a panel that is still growing it grows along.
        body->SetLocalScale(base::Scale(body->LocalScale(), GrownShare(parent)));
    }
    m_EventSender.OnScaleChange();
}

void ComScale::OnCatachBody(PrefabInstance& body) {
    m_OrignScale = body.OrignScale();
    // Forced, because m_LastScale may already match although this body has not been given it.
    SetScale(m_CurrentScale, true);
}

void ComScale::OnSetLoacalRow(const ClientLogic::RowPtr& row) {
    const float bodyScale = row->GetFloat("BodyScale", 0), realScale = row->GetFloat("RealScale", 1);
    const bool isOtherSize = std::exchange(m_OrignRealScale, realScale) != realScale;
    if (!m_StartScale) m_StartScale = CreatScaleInstance();
    m_StartScale->SetScale(bodyScale == 0 ? 1 : bodyScale);
    // A new real scale changes only the lossy scale, which the unforced check would not notice.
    SetScale(m_CurrentScale, isOtherSize);
}

void ComScale::Clear() {
    Pool().Release(m_ScaleInstance);
    m_EventSender.Clear();
    // Ids start over, so one kept from an earlier life may name another factor.
    m_IdCreater.ResetIntID();
    m_OrignScale = m_CurrentScale = m_LastScale = m_LossyScale = m_OrignRealScale = 1;
}

} // namespace Engine
