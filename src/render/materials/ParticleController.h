#pragma once

#include "common/objects/Switcher.h"
#include "engine/render/Particles.h"

#include <unordered_map>

namespace Engine {

class PrefabInstance;

namespace Render {

/// Scales the amount of one particle system by two factors, and gives it back as it was.
class ParticleInstance {
public:
    explicit ParticleInstance(engine::ParticleSystem& par);
    ParticleInstance(const ParticleInstance&) = delete;
    ParticleInstance& operator=(const ParticleInstance&) = delete;

    engine::ParticleSystem* GetParticle() const { return m_Particle.Get(); }
    int GetParticleCount() const { return m_Particle ? m_Particle->ParticleCount() : 0; }
    void Emit(bool emit);
    void SetDynamicAmount(float control) { m_AmountControl.SetFloat(m_DynamicControl, control); }
    void SettingAmount(float control) { m_AmountControl.SetFloat(m_SettingControl, control); }
    void Release();

private:
    void HandleAmountChnage(float value);

    base::Ref<engine::ParticleSystem> m_Particle;
    int m_OrignAmount;
    bool m_StartEmit;
    Common::MultiplyFloat m_AmountControl;
    int m_DynamicControl = m_AmountControl.AddControl(1, false);
    int m_SettingControl = m_AmountControl.AddControl(1, false);
};

} // namespace Render

/// All particle systems of an object's bodies.
class ParticleController {
public:
    /// Takes those that the body has collected (see PrefabInstance::FindParticles).
    void AddGO(const PrefabInstance& instance);
    void RemoveGO(const PrefabInstance& instance);
    void StopEmit();
    void SetParticleAmount(float amount);
    void Clear();

private:
    template<class F>
    void ForEach(F&& call);

    std::unordered_map<int, std::list<Render::ParticleInstance>> m_ParticleCollection; // by the id of the body's node
};

} // namespace Engine
