/*
 * Runs full-screen effects through a shared cycle of loading, fading in, staying and fading out,
 * and draws them with their own materials. StartEffect loads the shader if need be, OnTick moves
 * currentFade and the state, and the concrete effects scale their strength by currentFade when
 * they draw. Whether an effect is drawn is decided by m_Switcher, which combines the global, the
 * playing and the settings control and turns the ScreenEffectCom on the camera on or off.
 */
#include "render/effects/CamPostEffects.h"

#include "engine/core/Easing.h"
#include "engine/render/Camera.h"
#include "render/camera/GameCamera.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/EngineObjectManager.h"

using base::Vec3;
using Com::Res::AssetsLoadManager;
using Com::Res::EngineObjectManager;
using engine::EaseType;
using engine::Graphics;
using engine::NameId;
using engine::RenderTexture;

namespace Engine::Camera {

namespace {

// A duration of 0 gives 1 at once and is never divided by; 0.5 s of 2 s gives 0.25.
float Progress(float elapsed, float duration) { return elapsed < duration ? elapsed / duration : 1; }

} // namespace

void ScreenEffectCom::OnRenderImage(RenderTexture& source, RenderTexture* target) {
    if (m_Effect && m_Effect->IsSupport()) return m_Effect->OnRenderImage(source, target);
    // The picture is passed on unchanged, so the target is still filled in the frame in which the
    // component turns itself off.
    Graphics::Draw(&source, target);
    StopEffect();
}

// Members are built in the order of their declaration, so m_Switcher has to stay declared ahead of
// the three controls that are taken from it here.
CamPostEffectBase::CamPostEffectBase(std::uint32_t shaderID, bool usesDepth, bool isOnGlobally)
    : m_ShaderID(static_cast<int>(shaderID)), usesDepth_(usesDepth),
      m_GlobleSwitcher(m_Switcher.AddControl(isOnGlobally)), m_SelfSwitcher(m_Switcher.AddControl(false)),
      m_SettingSwitcher(m_Switcher.AddControl(true)) {}

// Defined here because the header only declares SingleAssetsLoader, and unique_ptr needs the whole
// type to destroy it.
CamPostEffectBase::~CamPostEffectBase() = default;

void CamPostEffectBase::Init() {
    m_Switcher.SetHandle({this, &CamPostEffectBase::OnEffectEnable});
    if (usesDepth_) m_DepthControl = m_Controller->GetDepthSwicher().AddControl(false);
}

void CamPostEffectBase::Release() {
    // Stopping comes first, so the effect is switched off before its material and shader go.
    OnStop();
    ClearMaterial();
    m_Shader = nullptr;
    EngineObjectManager::Instance().ReturnEngineObject(m_UseID);
}

void CamPostEffectBase::OnCameraCreat() {
    m_EffectCom = m_Controller->CameraTrans()->Add<ScreenEffectCom>();
    m_EffectCom->SetEffect(this);
}

void CamPostEffectBase::OnEffectEnable(bool enable) {
    // The switch can change before the camera exists, when there is no component yet.
    if (m_EffectCom) m_EffectCom->SetEnabled(enable);
}

bool CamPostEffectBase::IsSupport() const {
    return m_State != State::NONE && m_Material.Get() && m_Shader && m_Shader->supported;
}

// With the shader at hand the fade-in begins now. Otherwise only the load begins, and
// OnResourcePrepare starts the fade later with the time kept in m_FadeInTime.
void CamPostEffectBase::StartEffect(float fadeInTime) {
    m_FadeInTime = fadeInTime;
    if (m_Shader) return OnFadeInStart();
    if (!m_Loader) m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
    m_State = State::NONE; // the end of a fade-out would break off the load
    m_Loader->Load(m_ShaderID, 0, {}, this);
}

void CamPostEffectBase::OnResourcePrepare(Com::Res::BaseAssetsLoader* /*loader*/, int /*type*/, int /*resID*/,
                                          const base::Variant& /*par*/) {
    EngineObjectManager& objects = EngineObjectManager::Instance();
    // Gives back the use from an earlier load before taking a new one, so that one use at most is
    // held for Release to return.
    objects.ReturnEngineObject(m_UseID);
    m_UseID = objects.GetEngineObject(m_ShaderID, m_Shader);
    OnFadeInStart();
}

void CamPostEffectBase::StopEffect(float fadeOutTime) {
    m_FadeOutTime = fadeOutTime;
    fadeOutTime > 0 ? OnFadeOutStart() : OnStop();
}

void CamPostEffectBase::OnFadeInStart() {
    // typeid of the object yields the concrete effect's class, not this base. Without a material
    // the effect goes back to NONE instead of playing with nothing to draw.
    if (!m_Material.CreateMaterial(m_Shader.Get(), typeid(*this))) return OnStop();
    m_State = State::FADE_IN;
    m_TimeCount = currentFade = 0;
    SetPlaying(true);
}

void CamPostEffectBase::OnFadeOutStart() {
    m_State = State::FADE_OUT;
    m_TimeCount = 0;
    // Fading out starts from the strength reached so far, so a broken-off fade-in doesn't jump:
    // stopped at 0.4 with a time of 2 s, it is at 0.2 after 1 s.
    startFade = currentFade;
    if (m_Loader) AssetsLoadManager::Instance().Recycle(m_Loader);
}

void CamPostEffectBase::OnStop() {
    // A load still under way is dropped as well, or its arrival would start the effect again after
    // the stop.
    if (m_Loader) AssetsLoadManager::Instance().Recycle(m_Loader);
    m_State = State::NONE;
    SetPlaying(false);
}

void CamPostEffectBase::SetPlaying(bool playing) {
    m_Switcher.SetControl(m_SelfSwitcher, playing);
    m_Controller->GetDepthSwicher().SetControl(m_DepthControl, playing);
}

void CamPostEffectBase::OnTick(float delta) {
    if (m_State == State::FADE_IN) {
        const float progress = Progress(m_TimeCount += delta, m_FadeInTime);
        OnFadeIn(progress);
        if (progress < 1) return;
        // Set before OnKeepStart, because an override may move on to FADE_OUT, which KEEP would
        // then overwrite.
        m_State = State::KEEP;
        OnKeepStart();
    }
    // Not an else: an effect that leaves OnKeepStart in FADE_OUT takes its first step down in the
    // same tick.
    if (m_State == State::FADE_OUT) {
        const float progress = Progress(m_TimeCount += delta, m_FadeOutTime);
        OnFadeOut(progress);
        if (progress >= 1) OnStop();
    }
}

void CamBloom::SetProperty(float _threshold, float _intensity, float _blurSize, int _blurIterations) {
    threshold = _threshold;
    intensity = _intensity;
    blurSize = _blurSize;
    blurIterations = _blurIterations;
}

// Shrinks the picture to a quarter of each side, blurs it in rounds of two passes, and combines
// the result with the source. With 0 iterations the shrunken picture is used as it is.
void CamBloom::OnRenderImage(RenderTexture& source, RenderTexture* destination) {
    enum Pass { Combine = 0, Shrink = 1, FirstBlur = 2, SecondBlur = 3 };
    static const NameId parameterID = "_Parameter", bloomID = "_Bloom";
    engine::Material& material = Material();
    const auto setOffset = [&](int step) {
        // The offset grows with each round: a blurSize of 1 gives 0.5, 1.5, 2.5. The glow's
        // intensity follows the fade.
        material.SetVector(parameterID,
                           {blurSize / 2 + static_cast<float>(step), 0, threshold, intensity * currentFade});
    };
    const auto drawSmall = [&](RenderTexture* from, Pass pass) {
        RenderTexture* to = RenderTexture::Temporary(source.width / 4, source.height / 4, 0, source.format);
        Graphics::Draw(from, to, &material, pass);
        // Each temporary goes back once it has been drawn from, so the chain doesn't pile them up.
        // The source belongs to the caller and is left alone.
        if (from != &source) RenderTexture::GiveBack(from);
        return to;
    };

    setOffset(0);
    RenderTexture* glow = drawSmall(&source, Shrink);
    for (int i = 0; i < blurIterations; ++i) {
        setOffset(i);
        glow = drawSmall(drawSmall(glow, FirstBlur), SecondBlur);
    }
    material.SetTexture(bloomID, glow);
    Graphics::Draw(&source, destination, &material, Combine);
    // Only now, since the Combine pass still reads the glow through its texture property.
    RenderTexture::GiveBack(glow);
}

void CamDOF::StartEffectImmediately(float focus, float near, float far) {
    SetEffectValue(focus, near, far);
    // A time of 0 brings the fade to full strength at the next tick.
    StartEffect(0);
}

void CamDOF::OnRenderImage(RenderTexture& source, RenderTexture* destination) {
    Draw(base::Deref(m_Controller->EngineCamera()), Material(), currentFade, source, destination);
}

void CamDarkBorder::SetEffectValue(base::Color color, float range, float fadeStrength, float bold, float height) {
    m_BorderColor = color;
    m_Range = range;
    m_FadeStrength = fadeStrength;
    m_MaxStrength = bold;
    m_Height = height;
}

void CamDarkBorder::CrossFade(float time, float target) {
    // Starts from the present value, so a cross-fade can be turned round midway: CrossOut(2)
    // followed by CrossIn(1) after 1 s rises from 0.5.
    m_CrossStartFade = m_CrossCurrent;
    m_CrossTargetFade = target;
    m_CrossTime = time;
    m_CrossTimeCount = 0;
}

void CamDarkBorder::OnTick(float delta) {
    CamPostEffectBase::OnTick(delta);
    // Moves on in every state, even while the effect isn't playing.
    m_CrossCurrent = base::Lerp(m_CrossStartFade, m_CrossTargetFade, Progress(m_CrossTimeCount += delta, m_CrossTime));
}

engine::Matrix CamDarkBorder::CreatCameraMatrix() const {
    const engine::Camera& camera = base::Deref(m_Controller->EngineCamera());
    const engine::Node& node = *camera.GetNode();
    // Half the picture's height at a distance of 1; with a field of view of 90 degrees it is tan
    // 45 = 1. The aspect ratio turns it into half the width.
    const float height = std::tan(camera.fieldOfView / 2 * base::DegToRad);
    const Vec3 forward = node.Forward(), up = node.Up() * height, right = node.Right() * (height * camera.Aspect());

    engine::Matrix rays;
    // The rows run bottom left, bottom right, top left, top right. The rays aren't normalized:
    // each reaches exactly 1 along the view direction, so scaling one by a view depth gives the
    // offset from the camera.
    for (int row = 0;
         const Vec3 ray : {forward - up - right, forward - up + right, forward + up - right, forward + up + right})
        std::ranges::copy(std::array{ray.x, ray.y, ray.z, 0.0f}, rays.m[row++]);
    return rays;
}

void CamDarkBorder::OnRenderImage(RenderTexture& source, RenderTexture* destination) {
    static const NameId colorID = "_BorderColor", paramID = "_Params", matrixID = "_ClipToWorld";
    engine::Material& material = Material();
    material.SetColor(colorID, m_BorderColor);
    material.SetVector(paramID, {m_Range, m_FadeStrength, m_MaxStrength * currentFade * m_CrossCurrent, m_Height});
    material.SetMatrix(matrixID, CreatCameraMatrix());
    Graphics::Draw(&source, destination, &material, 0);
}

void CamRadialBlur::StartEffect(float time, float strength) {
    // Stored ahead because the fade-out follows from OnKeepStart, without a call to StopEffect
    // that would set it. A time of 1 s gives 0.2 s in and 0.8 s out.
    m_FadeOutTime = 0.8f * time;
    blurStrength = strength * 10;
    CamPostEffectBase::StartEffect(0.2f * time);
}

// Rises fast and then levels off: halfway through the time it is already at 0.875.
void CamRadialBlur::OnFadeIn(float progress) { currentFade = engine::Ease(EaseType::easeOutCubic, 0, 1, progress); }
void CamRadialBlur::OnFadeOut(float progress) {
    currentFade = engine::Ease(EaseType::easeInOutCubic, startFade, 0, progress);
}

void CamRadialBlur::OnRenderImage(RenderTexture& source, RenderTexture* destination) {
    constexpr int AllPasses = -1;
    static const NameId blurStrengthID = "blurStrength", samplesID = "samples", blurCenterXID = "blurCenterX",
                        blurCenterYID = "blurCenterY";
    engine::Material& material = Material();
    material.SetFloat(blurStrengthID, blurStrength * currentFade);
    material.SetInt(samplesID, samples);
    material.SetFloat(blurCenterXID, centerX);
    material.SetFloat(blurCenterYID, centerY);
    Graphics::Draw(&source, destination, &material, AllPasses);
}

} // namespace Engine::Camera
