/*
 * Holds what image effects share: a material that is made once and kept, and a depth of field. The
 * latter blurs a reduced copy of the picture in two passes, then lets a third draw combine it with
 * the sharp source.
 */
#include "render/effects/ImagePasses.h"

#include "base/Numbers.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "logic/support/Debug.h"

using engine::Graphics;
using engine::RenderTexture;

namespace Engine::Render {

// Once a material exists, the shader argument is ignored until ClearMaterial. A failure isn't
// kept, so a missing shader is logged at each call.
engine::Material* EffectMaterial::CreateMaterial(engine::Shader* shader, const std::type_info& effect) {
    if (material_) return Get();
    if (!shader) ClientLogic::Debug::Log("没有shader", base::ClassRegistry::NameOf(effect));
    if (shader && shader->supported) material_ = engine::NewAsset<engine::Material>(shader);
    return Get();
}

void EffectMaterial::ClearMaterial() { engine::Destroy(std::exchange(material_, nullptr)); }

void DepthOfField::Draw(const engine::Camera& camera, engine::Material& material, float fade, RenderTexture& source,
                        RenderTexture* destination) {
    static const engine::NameId offsetsID = "_offsets", blurTexID = "_BlurTex", focalDistanceID = "_focalDistance",
                                nearBlurScaleID = "_nearBlurScale", farBlurScaleID = "_farBlurScale";
    // Keeps the quotient for the shader below within 0 to 1: planes at 1 and 101 with the focus at
    // 26 give 0.25.
    focalDistance = base::Clamp(focalDistance, camera.nearPlane, camera.farPlane);

    const auto scaled = [&](int size) { return base::ToInt32(static_cast<float>(size) * downScale); };
    RenderTexture* blurred = RenderTexture::Temporary(scaled(source.width), scaled(source.height), 0, source.format);
    // A pass can't read the texture it writes, so the vertical blur goes into this one and the
    // horizontal blur comes back.
    RenderTexture* halfway = RenderTexture::Temporary(blurred->width, blurred->height, 0, source.format);
    const auto offset = static_cast<float>(samplerScale);
    Graphics::Draw(&source, blurred);
    material.SetVector(offsetsID, {0, offset, 0, 0});
    Graphics::Draw(blurred, halfway, &material, 0);
    material.SetVector(offsetsID, {offset, 0, 0, 0});
    Graphics::Draw(halfway, blurred, &material, 0);

    material.SetTexture(blurTexID, blurred);
    material.SetFloat(focalDistanceID,
                      base::Clamp01((focalDistance - camera.nearPlane) / (camera.farPlane - camera.nearPlane)));
    material.SetFloat(nearBlurScaleID, fade * nearBlurScale);
    material.SetFloat(farBlurScaleID, fade * farBlurScale);
    Graphics::Draw(&source, destination, &material, 1);
    // Both go back only now, because the last draw still reads the blurred picture.
    RenderTexture::GiveBack(blurred);
    RenderTexture::GiveBack(halfway);
}

} // namespace Engine::Render
