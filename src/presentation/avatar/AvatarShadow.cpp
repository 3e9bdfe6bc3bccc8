/*
 * Gives the main player a shadow that suits the render quality, either as a caster at the shadow
 * manager or as a projector that hangs above the body. CreatShadow starts the projector's load,
 * OnResourcePrepare builds it once the resource is there, and a new body or scale fits it again. A
 * change of kind passes through DestroyShadow, which undoes both kinds and a load under way.
 */
#include "presentation/avatar/AvatarShadow.h"

#include "engine/core/Layers.h"
#include "engine/render/Lighting.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/PrefabInstanceCreator.h"
#include "presentation/scene/CsScene.h"
#include "render/materials/RenderController.h"
#include "resources/bundles/AssetsLoadManager.h"

using Com::Res::AssetsLoadManager;

namespace Engine {

AvatarShadow::AvatarShadow() = default;
// Defined here because the unique_ptr needs the complete PrefabInstance to delete it.
AvatarShadow::~AvatarShadow() = default;

void AvatarShadow::OnLifeStart() { Avatar().Scale().EventSender().AddEvent(this); }

void AvatarShadow::OpenShadow(bool is_main_player) {
    m_is_main_player = is_main_player;
    if (!is_main_player) return;
    switch (SystemSetting::Instance().RenderQuality()) {
    case RENDER_QUALITY::HIGHEST:
    case RENDER_QUALITY::HIGH:
        return CreatShadow(SHADOW_TYPE::REAL);
    case RENDER_QUALITY::MEDIUM:
        return CreatShadow(SHADOW_TYPE::CYCLE);
    default:
        return CreatShadow(SHADOW_TYPE::NONE);
    }
}

void AvatarShadow::CreatShadow(SHADOW_TYPE type) {
    // Asking for the present kind again neither loads nor registers a second time.
    if (type == m_CurrentShadowType) return;
    DestroyShadow();
    // Set after DestroyShadow, which puts the kind back to NONE.
    m_CurrentShadowType = type;
    if (type == SHADOW_TYPE::REAL) Render::ShadowManager::Instance()->AddCaster(this);
    if (type == SHADOW_TYPE::CYCLE)
        AssetsLoadManager::Instance().StartLoadRes(m_LoaderID, CYCLE_SHADOW_RES, 0, {}, this);
}

void AvatarShadow::DestroyShadow() {
    if (m_CycleShadow) AvatarScene().OtherGOCreator().Destroy(m_CycleShadow);
    if (m_CurrentShadowType == SHADOW_TYPE::REAL)
        if (const auto shadows = Render::ShadowManager::Instance()) shadows->RemoveCaster(this);
    // A load that went on could deliver a circle after the kind has changed.
    StopLoad();
    m_CurrentShadowType = SHADOW_TYPE::NONE;
}

void AvatarShadow::StopLoad() {
    if (m_LoaderID != 0) AssetsLoadManager::Instance().StopLoad(std::exchange(m_LoaderID, 0));
}

void AvatarShadow::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int, int resID, const base::Variant&) {
    StopLoad();
    m_CycleShadow = AvatarScene().OtherGOCreator().Create(resID);
    // The avatar may have been hidden while the circle was loading, so the new object takes over
    // that state.
    OnRenderEnable(IsRenderEnable());
    ApplyCycleShadow();
}

// Does nothing until both the circle and its node are there. The parent is set before the angles
// and the position, which are local to it: a quarter turn about x points the projector down from 2
// above the body's origin.
void AvatarShadow::ApplyCycleShadow() {
    engine::Node* circle = m_CycleShadow ? m_CycleShadow->Trans() : nullptr;
    if (!circle) return;
    circle->SetParent(Avatar().GetTrans());
    circle->SetLocalEulerAngles({90, 0, 0});
    circle->SetLocalPosition({0, 2, 0});
    ResetCycleShadowValue();
}

void AvatarShadow::ResetCycleShadowValue() {
    auto* projector = m_CycleShadow ? m_CycleShadow->GetComponent<engine::Projector>() : nullptr;
    if (!projector) return;
    projector->orthographicSize = Avatar().GetLossyScale();
    projector->farPlane = 10;
    // The mask names what is left out, so the complement lets the circle fall on the ground layers
    // alone.
    projector->ignoreLayers = ~engine::GroundLayers;
}

void AvatarShadow::OnRenderEnable(bool enable) {
    if (m_CycleShadow && m_CycleShadow->GO()) m_CycleShadow->GO()->SetActive(enable);
}

int AvatarShadow::GetCasterRenderLayer() const { return Avatar().RenderCenter().RenderLayer(); }

void AvatarShadow::Clear() {
    DestroyShadow();
    m_is_main_player = false;
}

} // namespace Engine
