#pragma once

#include "media/effects/EffectBase.h"

namespace engine {
class ParticleSystem;
class TrailRenderer;
} // namespace engine
class EffectFadeObject;

/// Ends at once when its time is up.
class EffectSimple : public EffectBase {
public:
    EffectSimple() { state = State::Live; }
    void Reborn() override;

private:
    void Step() override;
    void OnDie() override { Destroy(); }
};

/// A simple effect with a list of its own of what takes a colour.
class EffectSimpleColorSet final : public EffectSimple {
public:
    List<engine::Renderer> allRenderers;

    template<class V>
    void Fields(V& v) {
        EffectBase::Fields(v);
        v("allRenderers", allRenderers);
    }

private:
    const List<engine::Renderer>& ColoredRenderers() const override { return allRenderers; }
};

/// Ends when its last particles have gone.
class EffectParticle : public EffectBase {
public:
    EffectParticle() { state = State::Live; }
    void Reborn() override;
    void OnRelease() override;
    void Stop() override;
    void Sample(float t) override;
    void SetLocalTimeScale(float scale) override;
    /// A share of the particles that the template allows.
    void SetQuality(float factor) override;
    void SetColor(base::Color color) override;

    List<engine::ParticleSystem> particles;
    List<engine::TrailRenderer> trailRenderers;
    float maxParticleTime = 0; // seconds

    template<class V>
    void Fields(V& v) {
        EffectBase::Fields(v);
        v("particles", particles);
        v("trailRenderers", trailRenderers);
        v("maxParticleTime", maxParticleTime);
    }

protected:
    void Step() override;
    void OnDie() override;

    float timeCount = 0, leftTime = 0; // of the ending

private:
    std::vector<int> particleMaxAmount; // of the template
};

/// Several bodies as one, which ends with the last of them; a loop only when it is told to.
class EffectCombine final : public EffectBase {
public:
    void Reborn() override;
    void OnRelease() override;
    void Sample(float t) override;
    void SetLocalTimeScale(float scale) override;
    void SetColor(base::Color color) override;

    List<EffectBase> child;

    template<class V>
    void Fields(V& v) {
        EffectBase::Fields(v);
        v("child", child);
    }

private:
    void Step() override;
    void OnDie() override;
};

/// Fades its parts in and out. It ages only once they are in, and ends when they are out.
class EffectFadeCombine : public EffectParticle {
public:
    EffectFadeCombine() { state = State::Born; }
    void Reborn() override;
    void SetColor(base::Color color) override;

    List<EffectFadeObject> fadeObject;
    base::Ref<EffectFadeObject> maxFadeInObject, maxFadeOutObject; // the slowest ones

    template<class V>
    void Fields(V& v) {
        EffectParticle::Fields(v);
        v("fadeObject", fadeObject);
        v("maxFadeInObject", maxFadeInObject);
        v("maxFadeOutObject", maxFadeOutObject);
    }

protected:
    void OnFirstFrame() override;
    void Step() override;

private:
    void OnDie() override;
    bool SortsWithUI() const override { return false; }
    void FadeIn();
};

class EffectWarningAreaRect final : public EffectFadeCombine {
public:
    /// Its size comes from the scale of its effect.
    void SetRange(float /*width*/, float /*height*/) {}
};
