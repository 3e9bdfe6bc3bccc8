#pragma once

#include "common/objects/Switcher.h"
#include "engine/core/Component.h"
#include "engine/render/Graphics.h"
#include "render/camera/CameraComponent.h"
#include "render/effects/ImagePasses.h"
#include "resources/bundles/Requests.h"

namespace Com::Res {
class SingleAssetsLoader;
}

namespace Engine::Camera {

class IPostEffect {
public:
    virtual ~IPostEffect() = default;
    virtual base::Life Life() const = 0;
    virtual bool IsSupport() const = 0;
    virtual void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* destination) = 0;
};

/// Stands beside the engine's camera and draws one effect. It switches itself off when that can't be drawn.
class ScreenEffectCom final : public engine::Component, public engine::ImageEffect {
public:
    void SetEffect(base::Ref<IPostEffect> effect) { m_Effect = effect; }
    void StartEffect() { SetEnabled(true); }
    void StopEffect() { SetEnabled(false); }
    void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* target) override;

private:
    void OnAdded() override { StopEffect(); }

    base::Ref<IPostEffect> m_Effect;
};

/// An effect over the picture of the game camera that fades in, stays and fades out. Its shader is loaded at its first
/// start. It is drawn while it plays, its global switch is on, and the quality allows it.
class CamPostEffectBase : public CameraComponent, public IPostEffect, public Com::Res::IResourceRequestEvent {
public:
    enum class State { NONE = 0, FADE_IN = 1, KEEP = 2, FADE_OUT = 3 };

    ~CamPostEffectBase() override;
    base::Life Life() const override { return Tracked::Life(); }

    /// From the beginning, also when it plays.
    void StartEffect(float fadeInTime);
    /// At once with a time of 0.
    void StopEffect(float fadeOutTime);
    void EnableEffectGloble(bool enable) { m_Switcher.SetControl(m_GlobleSwitcher, enable); }
    void ClearMaterial() { m_Material.ClearMaterial(); }

    State GetState() const { return m_State; }
    bool IsShown() const { return m_EffectCom && m_EffectCom->IsEnabled(); }
    bool IsSupport() const override;
    int GetQualityLevel() const override { return 2; }
    void Init() override;
    void Release() override;

protected:
    CamPostEffectBase(std::uint32_t shaderID, bool usesDepth, bool isOnGlobally);

    void OnTick(float delta) override;
    // Unless an effect does otherwise, they move `currentFade` evenly and it stays until it is stopped.
    virtual void OnFadeIn(float progress) { currentFade = progress; }
    virtual void OnKeepStart() {}
    virtual void OnFadeOut(float progress) { currentFade = base::Lerp(startFade, 0, progress); }
    void OnFadeOutStart();
    /// While the effect is supported.
    engine::Material& Material() const { return base::Deref(m_Material.Get()); }

    float m_FadeOutTime = 0;
    float currentFade = 0, startFade = 0; // now, and when the fade-out began

private:
    void OnCameraCreat() override;
    void OnDeactive() override { OnStop(); }
    void OnComEnable(bool enable) override { m_Switcher.SetControl(m_SettingSwitcher, enable); }
    void OnResourcePrepare(Com::Res::BaseAssetsLoader* loader, int type, int resID, const base::Variant& par) override;
    void OnEffectEnable(bool enable);
    void OnFadeInStart();
    void OnStop();
    void SetPlaying(bool playing);

    int m_ShaderID, m_UseID = 0;
    bool usesDepth_;
    base::Ref<engine::Shader> m_Shader;
    Render::EffectMaterial m_Material;
    std::unique_ptr<Com::Res::SingleAssetsLoader> m_Loader;
    State m_State = State::NONE;
    float m_FadeInTime = 0, m_TimeCount = 0;
    base::Ref<ScreenEffectCom> m_EffectCom;
    Common::SwitcherBool m_Switcher;
    int m_GlobleSwitcher, m_SelfSwitcher, m_SettingSwitcher;
    int m_DepthControl = -1; // on the camera's switch
};

/// Lets bright things glow. Its global switch is the player's.
class CamBloom final : public CamPostEffectBase {
public:
    CamBloom() : CamPostEffectBase(0xc278c98e, false, false) {}

    void SetProperty(float _threshold, float _intensity, float _blurSize, int _blurIterations);
    void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* destination) override;

private:
    float threshold = 0.25f, intensity = 0.75f, blurSize = 1;
    int blurIterations = 1;
};

class CamDOF final : public CamPostEffectBase, public Render::DepthOfField {
public:
    CamDOF() : CamPostEffectBase(0x880819ad, true, true) {}

    void SetEffectValue(float focus, float near, float far) {
        focalDistance = focus, nearBlurScale = near, farBlurScale = far;
    }
    void StartEffectImmediately(float focus, float near, float far);
    bool IsSupport() const override {
        return CamPostEffectBase::IsSupport() && engine::Graphics::SupportsDepthTextures();
    }
    void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* destination) override;
};

/// The fog of a map: tints what is far away or low.
class CamDarkBorder final : public CamPostEffectBase {
public:
    CamDarkBorder() : CamPostEffectBase(0xbafb3e90, true, true) {}

    void SetEffectValue(base::Color color, float range, float fadeStrength, float bold, float height);
    // A factor of its own, beside the fades: crossed out, the border goes on playing unseen.
    void CrossIn(float time) { CrossFade(time, 1); }
    void CrossOut(float time) { CrossFade(time, 0); }
    void CrossFade(float time, float target);

    int GetQualityLevel() const override { return 1; }
    void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* destination) override;

private:
    void OnTick(float delta) override;
    /// The rays through the corners of the picture, as rows.
    engine::Matrix CreatCameraMatrix() const;

    base::Color m_BorderColor;
    float m_Range = 200, m_FadeStrength = 1, m_MaxStrength = 1, m_Height = 10;
    float m_CrossStartFade = 1, m_CrossTargetFade = 1, m_CrossCurrent = 1, m_CrossTimeCount = 0, m_CrossTime = 0;
};

/// A burst that smears the picture away from its middle.
class CamRadialBlur final : public CamPostEffectBase {
public:
    CamRadialBlur() : CamPostEffectBase(0x44ea8c5a, false, true) {}

    int samples = 8;
    float centerX = 0.5f, centerY = 0.5f;

    /// Swells for a fifth of the time and dies down in the rest.
    void StartEffect(float time, float strength);
    void StopImmediately() { StopEffect(0); }

    int GetQualityLevel() const override { return 1; }
    void OnRenderImage(engine::RenderTexture& source, engine::RenderTexture* destination) override;

private:
    void OnFadeIn(float progress) override;
    void OnKeepStart() override { OnFadeOutStart(); }
    void OnFadeOut(float progress) override;

    float blurStrength = 0.1f; // at its height
};

} // namespace Engine::Camera
