/*
 * Brings the visible parts of an effect in and out, either by playing animations or by moving one
 * number such as an alpha, a light's intensity or a shader value. Animated parts ask IsOver each
 * frame and switch themselves off once a fade has ended. Number parts find their two ends through
 * Prepare when added; FadeIn and FadeOut then start the fade, and OnFrame passes its value to
 * Show. The trail controller and the tile animation add clocks of their own to this, and the
 * scrolling at the end has no fade at all.
 */
#include "media/effects/EffectFadeObjects.h"

#include "engine/core/Node.h"
#include "engine/core/Time.h"
#include "engine/playback/Animator.h"
#include "engine/render/Lighting.h"
#include "engine/render/Renderer.h"
#include "logic/support/Debug.h"

using namespace engine;

namespace {

constexpr float BlendTime = 0.2f; // seconds

Material* OwnMaterial(const Ref<Renderer>& renderer) { return renderer ? renderer->OwnMaterial() : nullptr; }

} // namespace

void EffectFadeClips::Begin(State fade) {
    state = fade;
    // OnFrame switches the component off when it is still, so without this the end of the next
    // fade would go unnoticed.
    SetEnabled(true);
}

void EffectFadeClips::OnFrame() {
    // Either fade leaves the state Still, but only one that came in goes on to Stay. The check
    // below then switches the component off in the same frame.
    if (IsFading() && IsOver(state) && std::exchange(state, State::Still) == State::In) Stay();
    if (!IsFading()) SetEnabled(false);
}

void EffectFadeAnimation::Play(const std::string& name, State fade) {
    AnimationState* clip = Clip(name);
    if (!clip) return;
    // IsOver waits for the time to reach the length, so the clip has to start at 0 and hold its
    // end instead of wrapping round.
    clip->time = 0;
    clip->wrapMode = WrapMode::ClampForever;
    animationCom->CrossFade(name);
    Begin(fade);
}

bool EffectFadeAnimation::IsOver(State fade) const {
    const AnimationState* clip = Clip(fade == State::In ? fadeInAnimationName : fadeOutAnimationName);
    // A missing clip counts as over, so a fade cannot hang on it.
    return !clip || clip->time >= clip->Length();
}

void EffectFadeAnimation::Stay() {
    AnimationState* clip = Clip(stayAnimationName);
    if (!clip) return;
    clip->wrapMode = WrapMode::Loop;
    animationCom->CrossFade(stayAnimationName);
}

void EffectFadeAnimator::OnAdded() {
    // Taken before a state plays, since an animation may move the node; each FadeIn puts it back
    // here.
    startPos = GetNode()->LocalPosition();
    startAngle = GetNode()->LocalRotation();
    if (fadeInHash == 0) fadeInHash = NameId(fadeInAnimationName);
    if (stayHash == 0) stayHash = NameId(stayAnimationName);
    if (fadeOutHash == 0) fadeOutHash = NameId(fadeOutAnimationName);
}

void EffectFadeAnimator::FadeIn() {
    GetNode()->SetLocalPosition(startPos);
    GetNode()->SetLocalRotation(startAngle);
    if (!animator) return;
    animator->Play(fadeInHash);
    startFadeTime = Time::Now();
    Begin(State::In);
}

void EffectFadeAnimator::FadeOut() {
    if (!animator) return;
    // The blend is part of fadeOutTime, because the clock starts together with it.
    animator->CrossFade(fadeOutHash, BlendTime);
    startFadeTime = Time::Now();
    Begin(State::Out);
}

bool EffectFadeAnimator::IsOver(State fade) const {
    // Goes by the times set in the fields, not by the length of the states. A time of 0 is over at
    // the next OnFrame.
    return Time::Now() - startFadeTime >= (fade == State::In ? fadeInTime : fadeOutTime);
}

void EffectFadeAnimator::Stay() {
    if (animator) animator->CrossFade(stayHash, BlendTime);
}

void EffectFadeNumber::OnAdded() {
    // Decided here only: a target that is assigned later does not make FadeIn work.
    isValid = Prepare();
    fade.SetEasingInType(fadeInType);
    fade.SetEasingOutType(fadeOutType);
}

void EffectFadeNumber::FadeIn() {
    if (!isValid) return;
    fade.FadeIn(hidden, shown, fadeInTime);
    // Shown at once, so that the part is not seen in full until the first OnFrame.
    Show(hidden);
}

void EffectFadeNumber::FadeOut() {
    if (isValid) fade.FadeOut(shown, hidden, fadeOutTime);
}

void EffectFadeNumber::OnFrame() {
    if (!fade.IsFading()) return;
    fade.Update();
    Show(fade.currentValue);
}

// None without a colour: a book of tiles may only turn its pages.
Material* EffectFadeColor::Faded() const {
    // The index is checked against the shared materials, so own ones are asked for only when there
    // is one to fade.
    if (!render || colorName.empty() || materialIndex < 0 || materialIndex >= std::ssize(render->SharedMaterials()))
        return nullptr;
    return base::At(render->OwnMaterials(), materialIndex).Get();
}

bool EffectFadeColor::Prepare() {
    const Material* material = Faded();
    if (!material) return false;
    colorId = NameId(colorName);
    startColor = material->Has(colorId) ? material->GetColor(colorId) : base::Color{1, 1, 1, 1};
    // The alpha found is the upper end: a material at 0.5 fades between 0 and 0.5. One without the
    // property counts as white, so shown is 1.
    shown = startColor.a;
    return true;
}

void EffectFadeColor::Show(float value) {
    if (Material* material = Faded()) material->SetColor(colorId, {startColor.r, startColor.g, startColor.b, value});
}

void EffectFadeColor::SetColor(base::Color color) {
    startColor = color;
    shown = color.a;
    // Named by class to pass by the override in UVAnimation, which would go back to the first
    // tile.
    if (fade.State() == FADE_STATE::FADE_IN) EffectFadeNumber::FadeIn(); // not a new life
    if (fade.State() == FADE_STATE::FADE_OUT) FadeOut();
}

bool EffectFadeLight::Prepare() {
    if (lightCom) shown = lightCom->intensity;
    return static_cast<bool>(lightCom);
}

void EffectFadeLight::Show(float value) {
    if (lightCom) lightCom->intensity = value;
}

bool EffectFadeMaterialProperty::Prepare() {
    const Material* material = OwnMaterial(render);
    hidden = minValue;
    shown = material ? material->GetFloat(propertyName) : 0;
    // A missing property is only logged and does not stop the fade; the result depends on the
    // material alone.
    if (!material || !material->Has(propertyName))
        ClientLogic::Debug::LogWarningFormat("EffectFadeMaterialProperty :  No find Property[ {0} ], at Object [ {1} ]",
                                             propertyName, Name());
    return material;
}

void EffectFadeMaterialProperty::Show(float value) {
    if (Material* material = OwnMaterial(render)) material->SetFloat(propertyName, value);
}

bool EffectFadeTrails::Prepare() {
    // Keeps the trail unseen until its first FadeIn. The upper end stays at the default of 1.
    Show(0);
    return static_cast<bool>(trail);
}

void EffectFadeTrails::Show(float value) {
    if (trail) trail->alpha = value;
}

void EffectFadeTrails::FadeOut() {
    // Starts from the present alpha: a trail that has only come in to 0.4 goes from 0.4 to 0
    // without a jump.
    if (trail && fade.State() != FADE_STATE::FADE_OUT) fade.FadeOut(trail->alpha, 0, fadeOutTime);
}

void EffectTrailsController::FadeIn() {
    if (!trail) return;
    trail->emit = startEmitTime <= 0;
    emitState = trail->emit ? EmitState::Emitting : EmitState::Waiting;
    fadeOut = false;
    timeCount = 0;
    EffectFadeTrails::FadeIn();
}

void EffectTrailsController::FadeOut() {
    // OnFrame asks again every frame once the time has come. The flag outlasts the fade itself,
    // and only FadeIn clears it.
    if (!std::exchange(fadeOut, true)) EffectFadeTrails::FadeOut();
}

void EffectTrailsController::OnFrame() {
    if (!trail) return;
    timeCount += Time::Delta();
    // Emission goes on through the fade: a start at 2 and a fade of 1 second stop it at 3. An end
    // that is not after startEmitTime is ignored below.
    const float endEmitTime = startFadeOutTime + fadeOutTime;
    if (emitState == EmitState::Waiting && timeCount >= startEmitTime) {
        trail->emit = true;
        emitState = EmitState::Emitting;
    }
    if (emitState == EmitState::Emitting && endEmitTime > startEmitTime && timeCount >= endEmitTime) {
        trail->emit = false;
        emitState = EmitState::Done;
    }
    // Before the base OnFrame, so that a fade begun here already moves in this frame.
    if (startFadeOutTime > 0 && timeCount >= startFadeOutTime) FadeOut();
    EffectFadeTrails::OnFrame();
}

void UVAnimation::OnFirstFrame() {
    // ShowNext moves the index on, so after an earlier FadeIn the first tile is not cut short
    // here.
    if (currentIndex == 0) ShowNext();
}

void UVAnimation::FadeIn() {
    currentIndex = 0;
    timeCount = 0;
    ShowNext();
    EffectFadeColor::FadeIn();
}

void UVAnimation::OnFrame() {
    EffectFadeColor::OnFrame();
    // With a cycleTime of 1 and 4 by 4 tiles each one stays 1/8 second, so all 16 take 2 seconds.
    if ((timeCount += Time::Delta()) < cycleTime / static_cast<float>(xNum + yNum)) return;
    timeCount = 0;
    ShowNext();
}

void UVAnimation::ShowNext() {
    Material* material = OwnMaterial(render);
    if (!material || xNum < 1 || yNum < 1) return;
    const Vec2 tile{1.0f / static_cast<float>(xNum), 1.0f / static_cast<float>(yNum)};
    material->SetTextureScale(textureName, tile);
    // The offset counts from the bottom, hence the 1 minus. In 4 by 2 tiles, index 5 is column 1
    // of row 1, which gives 0.25 and 0.
    material->SetTextureOffset(textureName, {tile.x * static_cast<float>(currentIndex % xNum),
                                             1 - tile.y * static_cast<float>(currentIndex / xNum + 1)});
    if (++currentIndex < xNum * yNum) return;
    // Once steps back to the last tile and goes on showing it.
    if (wrapMod == WrapMode::Once) currentIndex = xNum * yNum - 1;
    if (wrapMod == WrapMode::Loop) currentIndex = 0;
}

void UVScrollAnimation::OnFirstFrame() { mRenderers = GetNode()->Get<Renderer>(); }

void UVScrollAnimation::OnFrame() {
    // Worked out from the clock and not added up, so several components with equal speeds on one
    // shared material agree instead of scrolling it faster.
    if (Material* material = mRenderers ? mRenderers->SharedMaterial() : nullptr)
        material->SetTextureOffset("_MainTex", Vec2{scrollXSpeed, scrollYSpeed} * Time::Now());
}
