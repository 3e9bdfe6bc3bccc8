#pragma once

#include "engine/render/Renderer.h"

namespace engine {

class ParticleRenderer : public Renderer {};

/// A source of particles, without those of the nodes below. None ever appears; what was asked for is kept.
class ParticleSystem : public Component {
public:
    int maxParticles = 1000;
    bool loop = true;
    bool emitting = true;
    float simulationSpeed = 1;
    float time = 0; // seconds since it began, as last set
    bool playOnAwake = true;

    /// The one beside it, made when it is missing.
    ParticleRenderer* GetRenderer() const;

    void Play() { playing_ = true; }
    void Pause() { playing_ = false; }
    bool IsPlaying() const { return playing_; }
    void Clear() { ++clearCount_; }
    int ClearCount() const { return clearCount_; }
    int ParticleCount() const { return 0; }
    /// Shows the state after so many seconds, and pauses there.
    void Simulate(float seconds);

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("maxParticles", maxParticles);
        v("loop", loop);
        v("emitting", emitting);
        v("simulationSpeed", simulationSpeed);
        v("playOnAwake", playOnAwake);
    }

protected:
    void OnEnabled() override { playing_ = playing_ || playOnAwake; }

private:
    bool playing_ = false;
    int clearCount_ = 0;
};

} // namespace engine
