#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "engine/playback/Animation.h"
#include "media/visuals/FadeValue.h"

namespace engine {
class Animator;
class Light;
class Material;
class Renderer;
class SmoothTrail;
} // namespace engine

/// A part of an effect that its body brings in and out smoothly.
class EffectFadeObject : public Com::Base::BaseKemoBehaviour {
public:
    EffectFadeObject() { Wants(EachFrame); }

    virtual void FadeIn() {}
    virtual void FadeOut() {}
    virtual float FadeInTime() const { return 0; }
    virtual float FadeOutTime() const { return 0; }
    virtual bool IsFading() const { return false; }
    virtual void SetColor(base::Color /*color*/) {}
};

/// Plays one clip to come, one to stay and one to go. While still it is switched off.
class EffectFadeClips : public EffectFadeObject {
public:
    bool IsFading() const final { return state != State::Still; }

    std::string fadeInAnimationName = "born", stayAnimationName = "idle", fadeOutAnimationName = "die";

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("fadeInAnimationName", fadeInAnimationName);
        v("stayAnimationName", stayAnimationName);
        v("fadeOutAnimationName", fadeOutAnimationName);
    }

protected:
    enum class State { Still, In, Out };
    void Begin(State fade);
    virtual bool IsOver(State fade) const = 0;
    virtual void Stay() = 0;

private:
    void OnFrame() final;
    State state = State::Still;
};

class EffectFadeAnimation final : public EffectFadeClips {
public:
    void FadeIn() override { Play(fadeInAnimationName, State::In); }
    void FadeOut() override { Play(fadeOutAnimationName, State::Out); }
    float FadeInTime() const override { return Length(fadeInAnimationName); }
    float FadeOutTime() const override { return Length(fadeOutAnimationName); }

    base::Ref<engine::Animation> animationCom;

    template<class V>
    void Fields(V& v) {
        EffectFadeClips::Fields(v);
        v("animationCom", animationCom);
    }

private:
    engine::AnimationState* Clip(const std::string& name) const {
        return animationCom ? animationCom->State(name) : nullptr;
    }
    float Length(const std::string& name) const { return Clip(name) ? Clip(name)->Length() : 0; }
    void Play(const std::string& name, State fade);
    bool IsOver(State fade) const override;
    void Stay() override;
};

class EffectFadeAnimator final : public EffectFadeClips {
public:
    void FadeIn() override;
    void FadeOut() override;
    float FadeInTime() const override { return fadeInTime; }
    float FadeOutTime() const override { return fadeOutTime; }

    float fadeInTime = 0, fadeOutTime = 0;
    base::Ref<engine::Animator> animator;
    int fadeInHash = 0, stayHash = 0, fadeOutHash = 0; // of the states; 0 takes that of the name

    template<class V>
    void Fields(V& v) {
        EffectFadeClips::Fields(v);
        v("fadeInTime", fadeInTime);
        v("fadeOutTime", fadeOutTime);
        v("animator", animator);
        v("fadeInHash", fadeInHash);
        v("stayHash", stayHash);
        v("fadeOutHash", fadeOutHash);
    }

private:
    void OnAdded() override;
    bool IsOver(State fade) const override;
    void Stay() override;

    base::Vec3 startPos;
    base::Quat startAngle;
    float startFadeTime = 0;
};

/// Moves one number between hidden and shown.
class EffectFadeNumber : public EffectFadeObject {
public:
    void FadeIn() override;
    void FadeOut() override;
    float FadeInTime() const final { return fadeInTime; }
    float FadeOutTime() const final { return fadeOutTime; }
    bool IsFading() const final { return fade.IsFading(); }

    float fadeInTime = 1, fadeOutTime = 1;
    engine::EaseType fadeInType = engine::EaseType::linear, fadeOutType = engine::EaseType::linear;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("fadeInTime", fadeInTime);
        v("fadeOutTime", fadeOutTime);
        v("fadeInType", fadeInType);
        v("fadeOutType", fadeOutType);
    }

protected:
    /// Finds the two ends; false when there is nothing to fade.
    virtual bool Prepare() = 0;
    virtual void Show(float value) = 0;
    void OnFrame() override;

    FadeValue fade;
    float hidden = 0, shown = 1;

private:
    void OnAdded() final;
    bool isValid = false;
};

/// The alpha of a material's colour.
class EffectFadeColor : public EffectFadeNumber {
public:
    /// Shows with the next fade; a running one begins anew.
    void SetColor(base::Color color) override;

    std::string colorName;
    base::Ref<engine::Renderer> render;
    int materialIndex = 0;

    template<class V>
    void Fields(V& v) {
        EffectFadeNumber::Fields(v);
        v("colorName", colorName);
        v("render", render);
        v("materialIndex", materialIndex);
    }

private:
    engine::Material* Faded() const;
    bool Prepare() override;
    void Show(float value) override;

    base::Color startColor;
    int colorId = 0;
};

class EffectFadeLight final : public EffectFadeNumber {
public:
    base::Ref<engine::Light> lightCom;

    template<class V>
    void Fields(V& v) {
        EffectFadeNumber::Fields(v);
        v("lightCom", lightCom);
    }

private:
    bool Prepare() override;
    void Show(float value) override;
};

class EffectFadeMaterialProperty final : public EffectFadeNumber {
public:
    std::string propertyName;
    float minValue = 0;
    base::Ref<engine::Renderer> render;

    template<class V>
    void Fields(V& v) {
        EffectFadeNumber::Fields(v);
        v("propertyName", propertyName);
        v("minValue", minValue);
        v("render", render);
    }

private:
    bool Prepare() override;
    void Show(float value) override;
};

class EffectFadeTrails : public EffectFadeNumber {
public:
    /// From where it stands, unless it is fading out already.
    void FadeOut() override;

    base::Ref<engine::SmoothTrail> trail;

    template<class V>
    void Fields(V& v) {
        EffectFadeNumber::Fields(v);
        v("trail", trail);
    }

private:
    bool Prepare() override;
    void Show(float value) override;
};

/// A trail that also begins and fades out at times of its own; 0 stands for at once, and for with its effect.
class EffectTrailsController final : public EffectFadeTrails {
public:
    void FadeIn() override;
    void FadeOut() override;

    float startEmitTime = 0, startFadeOutTime = 0;

    template<class V>
    void Fields(V& v) {
        EffectFadeTrails::Fields(v);
        v("startEmitTime", startEmitTime);
        v("startFadeOutTime", startFadeOutTime);
    }

private:
    enum class EmitState { Still, Waiting, Emitting, Done };
    void OnFrame() override;

    EmitState emitState = EmitState::Still;
    float timeCount = 0;
    bool fadeOut = false;
};

/// Shows the tiles of a texture one after the other, row by row from the top. Each life of its effect begins with the
/// first one.
class UVAnimation final : public EffectFadeColor {
public:
    void FadeIn() override;

    int xNum = 1, yNum = 1;
    engine::WrapMode wrapMod = engine::WrapMode::Loop;
    float cycleTime = 1; // for as many tiles as a row and a column have together
    std::string textureName = "_MainTex";

    template<class V>
    void Fields(V& v) {
        EffectFadeColor::Fields(v);
        v("xNum", xNum);
        v("yNum", yNum);
        v("wrapMod", wrapMod);
        v("cycleTime", cycleTime);
        v("textureName", textureName);
    }

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void ShowNext();

    int currentIndex = 0;
    float timeCount = 0;
};

/// Moves the texture of the material beside it, for all who share that.
class UVScrollAnimation final : public Com::Base::BaseKemoBehaviour {
public:
    UVScrollAnimation() { Wants(EachFrame); }

    float scrollXSpeed = 0, scrollYSpeed = 0;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("scrollXSpeed", scrollXSpeed);
        v("scrollYSpeed", scrollYSpeed);
    }

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    base::Ref<engine::Renderer> mRenderers;
};
