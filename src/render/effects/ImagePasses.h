#pragma once

#include "base/Math.h"
#include "base/Tracked.h"

namespace engine {
class Camera;
class Material;
class RenderTexture;
class Shader;
} // namespace engine

// What the camera's own effects and those that scenes bring along have in common.

namespace Engine::Render {

/// The material of an effect, made on demand.
class EffectMaterial {
public:
    /// Null for a shader that is missing, which is logged with the name of the effect, or that the device can't run.
    engine::Material* CreateMaterial(engine::Shader* shader, const std::type_info& effect);
    engine::Material* Get() const { return material_.Get(); }
    void ClearMaterial();

private:
    base::Ref<engine::Material> material_;
};

/// Blurs what is nearer or farther than the focus.
struct DepthOfField {
    float focalDistance = 10;
    float nearBlurScale = 0, farBlurScale = 1;
    float downScale = 0.6f; // of the blurred picture
    int samplerScale = 1;

    /// Holds the focus between the camera's planes from then on.
    void Draw(const engine::Camera& camera, engine::Material& material, float fade, engine::RenderTexture& source,
              engine::RenderTexture* destination);
};

} // namespace Engine::Render
