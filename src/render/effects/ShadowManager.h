#pragma once

#include "common/objects/Singleton.h"
#include "engine/core/Node.h"

#include <cmath>

namespace Engine::Render {

/// Stand-in: where the shadows of the scene fall.
class ShadowManager : public Common::Singleton<ShadowManager, base::ResetStage::Presentation> {
public:
    void SetFollowTrans(engine::Node* trans) { m_Follow = trans; }
    void SetDefaultStrength() { SetShadowStrength(0.5f); }
    void SetShadowStrength(float strength) { m_Strength = strength; }
    void SetDefaultCastRange() { SetCastRange(5); }
    void SetCastRange(float range) { m_Range = range; }
    void SetDefaultCastAngle() { SetCastAngle(50, 0); }
    void SetCastAngle(float x, float y) { m_Angle = {x, y}; }
    void SetFarTemp(float far) { m_Far = far; }
    void RecoverFar() { m_Far = 0; }

private:
    engine::Ref<engine::Node> m_Follow;
    float m_Strength = 0.5f, m_Range = 5, m_Far = 0;
    base::Vec2 m_Angle{50, 0};
};

} // namespace Engine::Render
