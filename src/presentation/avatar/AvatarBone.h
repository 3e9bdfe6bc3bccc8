#pragma once

#include "common/nodes/BodyPoints.h"
#include "common/objects/EventHubs.h"
#include "common/objects/ObjectInterfaces.h"
#include "presentation/objects/CsLogicComponent.h"
#include "presentation/objects/TransContainer.h"

namespace Engine {

/// The effect points of the body, in holders that outlast it. TOP is always the body itself.
class AvatarBone final : public CsLogicComponent, public Common::IHumanBoneObject {
public:
    base::Life Life() const override { return Tracked::Life(); }

    Common::ITransformObject* GetEffectTrans(CHILD_EFFECT_POINT pointType) override;
    Common::HunanBoneEventSender& BoneEvent() override { return m_EventSender; }
    engine::Node* HeadBone() const { return m_HeadTrans.Get(); }
    base::Vec3 HeadPosition() const;

    void OnCatachBody(PrefabInstance& body) override;
    void Clear() override;

private:
    std::array<TransContainer, static_cast<std::size_t>(CHILD_EFFECT_POINT::NUM)> m_EffectTrans;
    base::Ref<engine::Node> m_HeadTrans;
    Common::HunanBoneEventSender m_EventSender;
};

/// That point, or the body itself where it has none; null without a body.
Common::ITransformObject* EffectPointOrTop(Common::IHumanBoneObject& bones, CHILD_EFFECT_POINT point);

} // namespace Engine
