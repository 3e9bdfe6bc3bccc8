#pragma once

#include "engine/core/Component.h"
#include "engine/render/Graphics.h"
#include "render/effects/ImagePasses.h"

/// An effect that a scene puts beside a camera of its own. While it is enabled the camera draws the depths, too; where
/// its shader can't run, the picture passes as it is.
class ScreenEffectBase : public engine::Component, public engine::ImageEffect {
public:
    base::Ref<engine::Shader> effectShader;

    /// The answer is kept, also a no.
    bool CheckSupport();
    void ResetCheckSupport() { isSupported.reset(); }
    void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) final;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("effectShader", effectShader);
    }

protected:
    virtual bool CheckChildSupport() const { return true; }
    virtual void DrawWith(engine::Material& material, engine::RenderTexture& source, engine::RenderTexture* target) = 0;

    base::Ref<engine::Camera> effectCamera;

private:
    void OnEnabled() override;
    void OnDisabled() override;

    std::optional<bool> isSupported;
    Engine::Render::EffectMaterial effectMaterial;
};

/// Tints what lies far from the point of the ground that the camera looks at.
class ScreenDarkBorder final : public ScreenEffectBase {
public:
    ScreenDarkBorder() { Wants(EachFrame); }

    float Range = 20;
    base::Color BorderColor;
    float FadeStrength = 1, MaxStrength = 1, Height = 10;
    float RayDis = 100;

    template<class V>
    void Fields(V& v) {
        ScreenEffectBase::Fields(v);
        v("Range", Range);
        v("BorderColor", BorderColor);
        v("FadeStrength", FadeStrength);
        v("MaxStrength", MaxStrength);
        v("Height", Height);
        v("RayDis", RayDis);
    }

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void DrawWith(engine::Material& material, engine::RenderTexture& source, engine::RenderTexture* target) override;

    base::Vec3 targetPos;
};

class ScreenDepth final : public ScreenEffectBase, public Engine::Render::DepthOfField {
public:
    void SetFocusDis(float dis) { focalDistance = dis; }
    void SetNearScale(float scale) { nearBlurScale = scale; }
    void SetFarScale(float scale) { farBlurScale = scale; }

    template<class V>
    void Fields(V& v) {
        ScreenEffectBase::Fields(v);
        v("focalDistance", focalDistance);
        v("nearBlurScale", nearBlurScale);
        v("farBlurScale", farBlurScale);
        v("downScale", downScale);
        v("samplerScale", samplerScale);
    }

private:
    bool CheckChildSupport() const override { return engine::Graphics::SupportsDepthTextures(); }
    void DrawWith(engine::Material& material, engine::RenderTexture& source, engine::RenderTexture* target) override;
};

/// One pixel of nothing, for shaders that want a picture.
class BlackTexture {
public:
    static engine::Texture& BlackImage();
};
