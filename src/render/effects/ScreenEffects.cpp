/*
 * Runs full-screen effects beside a camera. The base class finds the camera, checks support once
 * and makes the material; each picture then goes either through the subclass's DrawWith or
 * straight to the target. DrawWith can therefore rely on a camera and a material.
 */
#include "render/effects/ScreenEffects.h"

#include "base/Statics.h"
#include "engine/core/Node.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"

using engine::RenderTexture;

void ScreenEffectBase::OnEnabled() {
    effectCamera = GetNode()->Get<engine::Camera>();
    if (effectCamera) effectCamera->depthTexture = true;
}

void ScreenEffectBase::OnDisabled() {
    if (effectCamera) effectCamera->depthTexture = false;
    effectMaterial.ClearMaterial();
}

bool ScreenEffectBase::CheckSupport() {
    // A shader or camera that is set after the first check counts only after ResetCheckSupport.
    if (!isSupported) isSupported = effectShader && effectCamera && effectShader->supported && CheckChildSupport();
    return *isSupported;
}

void ScreenEffectBase::OnRenderImage(RenderTexture& source, RenderTexture* target) {
    engine::Material* material =
        CheckSupport() ? effectMaterial.CreateMaterial(effectShader.Get(), typeid(*this)) : nullptr;
    // The plain copy is needed, as otherwise nothing would reach the target.
    material ? DrawWith(*material, source, target) : engine::Graphics::Draw(&source, target);
}

// A point ahead serves until the first ray hits; after a miss, the last hit stays.
void ScreenDarkBorder::OnFirstFrame() { targetPos = GetNode()->Position() + GetNode()->Forward() * 10; }

void ScreenDarkBorder::OnFrame() {
    static const engine::NameId centerID = "_CenterPos";
    if (const auto hit =
            engine::Physics::RayCast(GetNode()->Position(), GetNode()->Forward(), RayDis, engine::GroundLayers))
        targetPos = hit.point;
    engine::Shader::Globals().SetVector(centerID, {targetPos.x, targetPos.y, targetPos.z, 0});
}

void ScreenDarkBorder::DrawWith(engine::Material& material, RenderTexture& source, RenderTexture* target) {
    engine::Matrix projection = effectCamera->ProjectionMatrix();
    // Without these terms w stays 1, so the inverse needs no perspective divide. The shift by
    // -projection(2, 2) then puts a clip point (x, y, 0) at a view depth of -1, from where a ray
    // through the pixel can be built.
    projection(3, 2) = projection(2, 3) = 0;
    projection(3, 3) = 1;
    material.SetColor("_BorderColor", BorderColor);
    material.SetVector("_Params", {Range, FadeStrength, MaxStrength, Height});
    material.SetMatrix("_ClipToWorld", (projection * effectCamera->ViewMatrix()).Inverse() *
                                           engine::Matrix::Pose({0, 0, -projection(2, 2)}, {}));
    engine::Graphics::Draw(&source, target, &material, 0);
}

void ScreenDepth::DrawWith(engine::Material& material, RenderTexture& source, RenderTexture* target) {
    Draw(*effectCamera, material, 1, source, target);
}

// One image serves all callers, so a change to it would show for each of them.
engine::Texture& BlackTexture::BlackImage() {
    static base::StaticSlot<base::Ref<engine::Texture>, base::ResetStage::Presentation> slot;
    base::Ref<engine::Texture>& blackImage = slot.Get();
    if (!blackImage) {
        blackImage = engine::NewAsset<engine::Texture>();
        blackImage->clamp = true;
        blackImage->SetPixel(0, 0, {0, 0, 0, 0});
    }
    return *blackImage;
}
