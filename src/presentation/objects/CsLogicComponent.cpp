/*
 * Starts and ends a part's lives, and passes a change of the counted switch or of the mask flag on
 * to OnRenderEnable only while the other of the two lets the part show.
 */
#include "presentation/objects/CsLogicComponent.h"

namespace Engine {

void CsLogicComponent::Spwan() {
    m_RenderSwicher.ResetToDefault();
    OnLifeStart();
}

void CsLogicComponent::Recycle() {
    Clear();
    m_ComponentRender = true;
}

void CsLogicComponent::Release() {
    Clear();
    m_BaseController = nullptr;
    m_ComponentRender = true;
}

void CsLogicComponent::SetComponentRender(bool canRender) {
    if (std::exchange(m_ComponentRender, canRender) != canRender && IsRenderSwitchEnable()) OnRenderEnable(canRender);
}

void CsLogicComponent::OnRenderSwitch(bool enable) {
    if (m_ComponentRender) OnRenderEnable(enable);
}

} // namespace Engine
