/*
 * Runs weather particles from loading to their fading out. UpdateAppearance starts the loader, and
 * OnChangeBody moves the particle controller from the old body to the new one. Die stops emission
 * and starts a countdown that Tick carries on until IsDead. Rain also keeps an amount and follows
 * a leader.
 */
#include "presentation/scene/CsWeatherObj.h"

#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/CsScene.h"

using base::Vec3;

namespace Engine::Scene::CsObject {

void CsWeatherObj::Spwan() {
    CsLogicObj::Spwan();
    m_ModelID = 0;
    m_IsDie = m_IsDead = false;
}

void CsWeatherObj::Recycle() {
    // Stopped before the controller is cleared, so that no late body adds particles.
    m_Loader.Stop();
    m_ParticleController.Clear();
    CsLogicObj::Recycle();
}

void CsWeatherObj::Release() {
    m_Loader.Stop();
    m_ParticleController.Clear();
    CsLogicObj::Release();
}

void CsWeatherObj::UpdateAppearance(std::uint32_t unique_id) {
    SetUniqueID(unique_id);
    CsScene& scene = base::Deref(GetScene());
    m_Loader.Load(scene, scene.OtherGOCreator(), m_ModelID);
}

void CsWeatherObj::OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) {
    newGO.FindParticles();
    CsLogicObj::OnChangeBody(old, newGO);
    if (old) m_ParticleController.RemoveGO(*old);
    m_ParticleController.AddGO(newGO);
    // A body that arrives after Die must not start to emit.
    if (m_IsDie) m_ParticleController.StopEmit();
}

void CsWeatherObj::Tick(float delta) {
    CsLogicObj::Tick(delta);
    // After Die(1), ticks of 0.4 leave 0.6, 0.2 and then -0.2, so the third one makes it dead.
    if (m_IsDie && !m_IsDead) m_IsDead = (timeLeft_ -= delta) <= 0;
}

void CsWeatherObj::Die(float time) {
    timeLeft_ = time;
    m_IsDie = true;
    m_ParticleController.StopEmit();
}

void CsRain::Spwan() {
    CsWeatherObj::Spwan();
    m_Amount = 1;
    m_FollowTrans = nullptr;
}

void CsRain::Tick(float delta) {
    CsWeatherObj::Tick(delta);
    UpdateFollow();
}

void CsRain::SetRainAmount(float amount) {
    m_Amount = amount;
    m_ParticleController.SetParticleAmount(amount);
}

void CsRain::SetFollowTrans(Common::ITransformObject* followTrans, Vec3 offset) {
    m_FollowTrans = followTrans;
    m_FollowOffset = offset;
}

void CsRain::OnChangeBody(PrefabInstance* old, PrefabInstance& newGO) {
    CsWeatherObj::OnChangeBody(old, newGO);
    // The amount may have been set before this body came, so it is applied again.
    SetRainAmount(m_Amount);
}

void CsRain::UpdateFollow() {
    const engine::Node* leader = m_FollowTrans ? m_FollowTrans->GetTrans() : nullptr;
    // Without a leader the rain stays where it is.
    if (!leader) return;
    const Vec3 forward = leader->Forward();
    SetPosition(leader->Position() + Horizontal(forward) * m_FollowOffset.z + leader->Right() * m_FollowOffset.x +
                Vec3::Up * m_FollowOffset.y);
}

} // namespace Engine::Scene::CsObject
