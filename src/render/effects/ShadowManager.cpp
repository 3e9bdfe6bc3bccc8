/*
 * Draws the shadows of all casters with one camera and one projector on a shared node. The first
 * caster starts the load of that node, OnResourcePrepare sets it up, and removing the last caster
 * takes it down. Most setters store their value and apply it only if the parts exist, so they may
 * be called before the node arrives, which then receives the stored values. ShadowCaster is a
 * component that registers its own node here.
 */
#include "render/effects/ShadowManager.h"

#include "base/Numbers.h"
#include "engine/core/Layers.h"
#include "engine/device/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Lighting.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/SceneNodeManager.h"

using engine::RenderTexture;

namespace Engine::Render {

ShadowManager::ShadowManager() { Wants(EachFrame); }
ShadowManager::~ShadowManager() = default;

void ShadowManager::AddCaster(IRealShadowCaster* caster) {
    if (!caster || std::ranges::count(m_CasterList, caster, &base::Ref<IRealShadowCaster>::Get) > 0) return;
    m_CasterList.push_back(caster);
    // Only the step from none to one loads; later casters just add their layer.
    if (m_CasterList.size() == 1) {
        if (!m_Loader) m_Loader = Com::Res::AssetsLoadManager::Instance().CreatSingleLoader();
        m_Loader->Load(PROJECTOR_RES_ID, 0, {}, this);
    }
    CalculateCameraLayer();
}

void ShadowManager::RemoveCaster(const IRealShadowCaster* caster) {
    // Casters that have died without signing off go as well, so they can't keep the camera alive.
    std::erase_if(m_CasterList, [&](const auto& present) { return !present || present == caster; });
    m_CasterList.empty() ? DestroyCamera() : CalculateCameraLayer();
}

void ShadowManager::SetFollowTrans(base::Ref<Common::ITransformObject> trans) {
    m_FollowTarget = trans;
    UpdateCamreTrans();
}

// The range sets both the area seen and the size of the picture, so both are renewed.
void ShadowManager::SetCastRange(float range) {
    m_CastRange = range;
    UpdateCameraProperty();
    UpdateRenderTexture();
}

void ShadowManager::SetCastAngle(float x, float y) {
    m_CanstAngle = {x, y, 0};
    if (m_FatherGO) m_FatherGO->SetEulerAngles(m_CanstAngle);
}

// Only pitch and yaw are kept; SetCastAngle sets the roll to 0.
void ShadowManager::SetCastDirection(base::Vec3 direction) {
    const base::Vec3 angle = base::Quat::Look(direction).EulerAngles();
    SetCastAngle(angle.x, angle.y);
}

void ShadowManager::SetShadowQuality(float quality) {
    m_Resolution = quality;
    UpdateRenderTexture();
}

void ShadowManager::SetShadowStrength(float strength) {
    m_Strength = strength;
    if (m_LightProjector && m_LightProjector->material) m_LightProjector->material->SetFloat("_shadowfactor", strength);
}

// Not stored: the next SetCastRange or a new node brings back Far. The projector keeps its own far
// plane.
void ShadowManager::SetFarTemp(float far) {
    if (m_LightCamera) m_LightCamera->farPlane = far;
}

void ShadowManager::OnResourcePrepare(Com::Res::BaseAssetsLoader* /*loader*/, int /*type*/, int resID,
                                      const base::Variant& /*par*/) {
    // If a node is already there, a further arrival makes no second one.
    engine::Node* node = m_FatherGO ? nullptr : Com::Res::SceneNodeManager::Instance().Creat(resID);
    if (!node) return;
    // Must come first: the steps below need the camera and projector that it finds.
    SetCamera(*node);
    CalculateCameraLayer();
    // With a node of its own below the father, the camera sits 20 units back and swings around the
    // followed target as the father turns. Far is 10 + 20 = 30, so it sees 10 units past the
    // target.
    m_LightCamera->GetNode()->SetLocalPosition(m_CastPossOffset);
    UpdateCamreTrans();
    SetCastRange(m_CastRange);
    SetShadowStrength(m_Strength);
    SetCastAngle(m_CanstAngle.x, m_CanstAngle.y);
}

void ShadowManager::SetCamera(engine::Node& node) {
    m_FatherGO = &node;
    const ShadowObj& parts = *node.GetOrAdd<ShadowObj>();
    m_LightCamera = parts.lightCamera ? parts.lightCamera.Get() : node.Add<engine::Camera>();
    m_LightCamera->orthographic = true;
    m_LightCamera->clear = engine::CameraClear::Color;
    m_LightCamera->backgroundColor = {0, 0, 0, 0};
    m_LightProjector = parts.projector ? parts.projector.Get() : node.Add<engine::Projector>();
    // All layers but the ground are ignored, so the shadow doesn't fall on the casters themselves.
    m_LightProjector->ignoreLayers = ~engine::GroundLayers;
    if (!parts.shadowReplaceShader) return;
    m_LightCamera->replacementShader = parts.shadowReplaceShader;
    m_LightCamera->replacementTag = "RenderType";
}

void ShadowManager::DestroyCamera() {
    // The last caster may go before the node has arrived, so the load has to end too.
    if (m_Loader) m_Loader->Stop();
    if (m_FatherGO) Com::Res::SceneNodeManager::Instance().Destroy(m_FatherGO, -1);
    // Emptying the reference keeps a later UpdateRenderTexture from giving the same texture back
    // twice.
    RenderTexture::GiveBack(std::exchange(m_RenderTexture, nullptr));
    m_FatherGO = nullptr;
    m_LightCamera = nullptr;
    m_LightProjector = nullptr;
}

void ShadowManager::CalculateCameraLayer() {
    if (!m_LightCamera) return;
    // Built anew from zero so that the layer of a removed caster disappears. Layers 8 and 10 give
    // 256 | 1024 = 1280; the & 31 keeps the shift within an int.
    m_LightCamera->cullingMask = 0;
    for (const auto& caster : m_CasterList)
        if (caster) m_LightCamera->cullingMask |= 1 << (caster->GetCasterRenderLayer() & 31);
}

// Takes over the position only, so the angle of the light stays. Without a target the node remains
// where it is.
void ShadowManager::UpdateCamreTrans() {
    const engine::Node* target = m_FatherGO && m_FollowTarget ? m_FollowTarget->GetTrans() : nullptr;
    if (target) m_FatherGO->SetPosition(target->Position());
}

// Camera and projector need the same size, planes and aspect, or the shadow would land away from
// its caster.
void ShadowManager::UpdateCameraProperty() {
    if (!m_LightCamera || !m_LightProjector) return;
    m_LightProjector->orthographicSize = m_LightCamera->orthographicSize = m_CastRange;
    m_LightProjector->nearPlane = m_LightCamera->nearPlane = 0.2f;
    m_LightProjector->farPlane = m_LightCamera->farPlane = Far;
    m_LightProjector->aspect = m_LightCamera->Aspect();
}

void ShadowManager::UpdateRenderTexture() {
    if (!m_LightCamera || !m_LightProjector) return;
    RenderTexture::GiveBack(m_RenderTexture);
    const auto scaled = [&](int pixels) {
        // Growing with the range keeps the detail per unit of ground: quality 0.35 and range 5
        // give 0.4375, so a screen 1920 wide makes a picture about 840 wide.
        return base::ToInt32(static_cast<float>(pixels) * (m_Resolution * m_CastRange / 4));
    };
    m_RenderTexture =
        RenderTexture::Temporary(scaled(engine::Screen::Get().width), scaled(engine::Screen::Get().height));
    m_RenderTexture->clamp = true;
    // Camera and material must both get the new texture, as the old one has been given back.
    m_LightCamera->target = m_RenderTexture;
    if (m_LightProjector->material) m_LightProjector->material->SetTexture("_ShadowTex", m_RenderTexture.Get());
}

} // namespace Engine::Render

int ShadowCaster::GetCasterRenderLayer() const { return static_cast<int>(engine::Layer::Player); }

void ShadowCaster::OnEnabled() {
    shadows_ = Engine::Render::ShadowManager::Instance();
    shadows_->SetFollowTrans(this);
}

// The manager is shared, so these calls replace the range, strength and angle set before.
// Following is set again here, so the caster whose first frame comes last is the one followed.
void ShadowCaster::OnFirstFrame() {
    shadows_->SetDefaultCastRange();
    shadows_->SetDefaultStrength();
    shadows_->SetCastAngle(shadowAngle.x, shadowAngle.y);
    shadows_->AddCaster(this);
    shadows_->SetFollowTrans(this);
}

// Disabling alone leaves the caster registered. The reference is empty if it was never enabled.
void ShadowCaster::OnDestroyed() {
    if (shadows_) shadows_->RemoveCaster(this);
}
