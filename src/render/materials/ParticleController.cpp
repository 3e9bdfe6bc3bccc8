/*
 * Wraps the particle systems of bodies, grouped by the id of the body's node, so that emission and
 * amount can be changed and later restored. AddGO records the state found, the setters work on the
 * systems held, and RemoveGO or Clear puts that state back.
 */
#include "render/materials/ParticleController.h"

#include "base/Numbers.h"
#include "presentation/objects/PrefabInstance.h"

namespace Engine {

using Render::ParticleInstance;

ParticleInstance::ParticleInstance(engine::ParticleSystem& par)
    : m_Particle(&par), m_OrignAmount(par.maxParticles), m_StartEmit(par.emitting) {
    // The handle points to this object, so it must not move; the list in ParticleController keeps
    // its elements in place.
    m_AmountControl.SetHandle({this, &ParticleInstance::HandleAmountChnage});
}

void ParticleInstance::Emit(bool emit) {
    if (m_Particle) m_Particle->emitting = emit;
}

void ParticleInstance::HandleAmountChnage(float value) {
    // Scaled from the recorded amount, so changes do not pile up: 200 at 0.25 gives 50, and at 1
    // gives 200 again.
    if (m_Particle) m_Particle->maxParticles = base::ToInt32(static_cast<float>(m_OrignAmount) * value);
}

void ParticleInstance::Release() {
    if (m_Particle) m_Particle->maxParticles = m_OrignAmount;
    Emit(m_StartEmit);
    m_Particle = nullptr;
}

template<class F>
void ParticleController::ForEach(F&& call) {
    for (auto& [id, particles] : m_ParticleCollection)
        for (ParticleInstance& particle : particles) call(particle);
}

void ParticleController::AddGO(const PrefabInstance& instance) {
    if (!instance.GO()) return;
    for (const auto& system : instance.ChildParticle())
        if (system) m_ParticleCollection[instance.GO()->InstanceId()].emplace_back(*system);
}

void ParticleController::RemoveGO(const PrefabInstance& instance) {
    if (!instance.GO()) return;
    if (auto entry = m_ParticleCollection.extract(instance.GO()->InstanceId()))
        for (ParticleInstance& particle : entry.mapped()) particle.Release();
}

void ParticleController::StopEmit() {
    ForEach([](ParticleInstance& particle) { particle.Emit(false); });
}

void ParticleController::SetParticleAmount(float amount) {
    // Not remembered: systems added later start at their own amount.
    ForEach([=](ParticleInstance& particle) { particle.SetDynamicAmount(amount); });
}

void ParticleController::Clear() {
    // The state must be put back here, as destroying a ParticleInstance restores nothing.
    ForEach([](ParticleInstance& particle) { particle.Release(); });
    m_ParticleCollection.clear();
}

} // namespace Engine
