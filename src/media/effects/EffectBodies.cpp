/*
 * Gives each kind of effect its own way to age and to end, on top of the clock and states of the
 * base. A body that is Live and no loop dies when its lifeTime is over, except for a combined one,
 * which only watches its parts. OnDie sets up what must still finish, such as particles, parts or
 * fades, and Step calls Destroy once that is done. Each Reborn runs that of its base class first,
 * which resets clock and state, before it adds its own changes.
 */
#include "media/effects/EffectBodies.h"

#include "base/Numbers.h"
#include "engine/render/Particles.h"
#include "media/effects/EffectFadeObjects.h"

using engine::ParticleSystem;

void EffectSimple::Reborn() {
    EffectBase::Reborn();
    // The base leaves Born, and only a Live body ages.
    state = State::Live;
}

void EffectSimple::Step() {
    if (Ages() && time > lifeTime) Die();
}

void EffectParticle::Step() {
    if (Ages() && time > lifeTime)
        Die();
    else if (state == State::Die && (timeCount += DeltaTime()) >= leftTime)
        Destroy();
}

void EffectParticle::OnDie() {
    // maxParticleTime counts from the start of the effect: with 5, a death at 3 leaves 2 seconds.
    // A loop gets it in full, and a result below 0 ends it at the next Step.
    leftTime = loop ? maxParticleTime : maxParticleTime - time;
    timeCount = 0;
    Each(particles, [](ParticleSystem& system) { system.emitting = false; });
}

void EffectParticle::Reborn() {
    EffectBase::Reborn();
    timeCount = 0;
    Each(particles, [](ParticleSystem& system) {
        system.time = 0;
        system.emitting = true;
        system.Play();
    });
    Each(trailRenderers, [](engine::TrailRenderer& trail) { trail.Clear(); });
    state = State::Live;
}

void EffectParticle::OnRelease() {
    EffectBase::OnRelease();
    Each(particles, [](ParticleSystem& system) {
        system.emitting = false;
        system.Clear();
    });
}

void EffectParticle::Stop() {
    EffectBase::Stop();
    Each(particles, [](ParticleSystem& system) { system.Pause(); });
}

void EffectParticle::Sample(float t) {
    EffectBase::Sample(t);
    Each(particles, [=](ParticleSystem& system) { system.Simulate(t); });
}

void EffectParticle::SetLocalTimeScale(float scale) {
    EffectBase::SetLocalTimeScale(scale);
    Each(particles, [=](ParticleSystem& system) { system.simulationSpeed = scale; });
}

void EffectParticle::SetQuality(float factor) {
    for (std::size_t i = 0; i < particles.size(); ++i) {
        ParticleSystem* system = particles[i].Get();
        // The first limit is noted once, so each call scales that and not an earlier result: 100
        // at 0.5 gives 50, and at 1 gives 100 again.
        if (i == particleMaxAmount.size()) particleMaxAmount.push_back(system ? system->maxParticles : 0);
        if (!system) continue;
        system->maxParticles =
            std::max(base::ToInt32(std::ceil(static_cast<float>(particleMaxAmount[i]) * factor)), minParticle);
        if (system->maxParticles == 0) system->Clear();
    }
}

void EffectParticle::SetColor(base::Color color) {
    EffectBase::SetColor(color);
    Each(particles, [=](ParticleSystem& system) { SetRenderColor(*system.GetRenderer(), color); });
}

void EffectCombine::Step() {
    const bool lasts = loop && state != State::Die;
    // Empty places count as ended, so without parts it ends at its first Step. A loop with dead
    // parts stays until Die.
    if (std::ranges::all_of(child, [=](const auto& part) { return !part || (part->IsDead() && !lasts); })) Destroy();
}

void EffectCombine::OnDie() {
    Each(child, [](EffectBase& part) { part.Die(); });
}

void EffectCombine::Reborn() {
    EffectBase::Reborn();
    // Parts that ended have switched themselves off; this switches them on again.
    Each(child, [](EffectBase& part) { part.Reborn(); });
}

void EffectCombine::OnRelease() {
    EffectBase::OnRelease();
    Each(child, [](EffectBase& part) { part.OnRelease(); });
}

void EffectCombine::Sample(float t) {
    EffectBase::Sample(t);
    Each(child, [=](EffectBase& part) { part.Sample(t); });
}

void EffectCombine::SetLocalTimeScale(float scale) {
    EffectBase::SetLocalTimeScale(scale);
    Each(child, [=](EffectBase& part) { part.SetLocalTimeScale(scale); });
}

void EffectCombine::SetColor(base::Color color) {
    EffectBase::SetColor(color);
    Each(child, [=](EffectBase& part) { part.SetColor(color); });
}

// One that was told to end before its first frame must not begin anew.
void EffectFadeCombine::OnFirstFrame() {
    if (state < State::Die) FadeIn();
}

void EffectFadeCombine::Reborn() {
    EffectParticle::Reborn();
    FadeIn();
}

void EffectFadeCombine::FadeIn() {
    Each(fadeObject, [](EffectFadeObject& part) { part.FadeIn(); });
    // Back from the Live that EffectParticle::Reborn set, so that it does not age during the fade.
    state = State::Born;
}

void EffectFadeCombine::Step() {
    const auto isFading = [](const base::Ref<EffectFadeObject>& part) { return part && part->IsFading(); };
    // The clock runs during the fade too: with a lifeTime of 3 and a fade of 1 second, 2 seconds
    // remain.
    if (state == State::Born && !isFading(maxFadeInObject)) state = State::Live;
    if (Ages() && time >= lifeTime)
        Die();
    else if (state == State::Die && (timeCount += DeltaTime()) > leftTime && !isFading(maxFadeOutObject))
        Destroy();
}

void EffectFadeCombine::OnDie() {
    EffectParticle::OnDie();
    Each(fadeObject, [](EffectFadeObject& part) { part.FadeOut(); });
}

void EffectFadeCombine::SetColor(base::Color color) {
    EffectParticle::SetColor(color);
    Each(fadeObject, [=](EffectFadeObject& part) { part.SetColor(color); });
}
