/*
 * Asking for the renderer can change the node; simulating only sets the time and stops playing.
 */
#include "engine/render/Particles.h"

#include "engine/core/Node.h"

namespace engine {

ParticleRenderer* ParticleSystem::GetRenderer() const { return GetNode()->GetOrAdd<ParticleRenderer>(); }

void ParticleSystem::Simulate(float seconds) {
    time = seconds;
    playing_ = false;
}

} // namespace engine
