/*
 * Makes the parts of a scene follow one render quality. Each component enters itself in a shared
 * registry when added and is told the current quality at once; a later change goes through the
 * registry to the components still alive. Grass is switched on or off, terrain details and
 * particle amounts are scaled from their recorded full values, so repeated changes don't add up.
 */
#include "presentation/scene/KemoObj.h"

#include "base/Numbers.h"
#include "engine/core/Node.h"
#include "engine/render/Particles.h"
#include "engine/render/Terrain.h"

namespace Engine {

void KemoObj::OnAdded() {
    // Registering calls SetQuality, so the quality is applied before OnAwake runs.
    SceneKemoObjManager::Instance().Regeist(*this);
    OnAwake();
}

void KemoObj::OnDestroyed() {
    // A static component leaves its entry behind; SetQuality of the manager erases it once the
    // reference has turned null.
    if (!isStatic) SceneKemoObjManager::Instance().Deregeist(*this);
    OnRelease();
}

void GrassObj::SetQuality(float quality) { GetNode()->SetActive(quality >= 0.5f); }

void TerrainObj::SetQuality(float quality) {
    if (!terrain) return;
    terrain->detailDensity = orignDensity * quality;
    terrain->detailDistance = orignDis * quality;
}

void ParticleObj::SetQuality(float quality) {
    globleQuality = quality;
    UpdateQuality();
}

void ParticleObj::SetSelfQuality(float self) {
    if (std::exchange(selfQuality, self) != self) UpdateQuality();
}

void ParticleObj::UpdateQuality() {
    // The search runs at most once, even if it finds nothing. Particles named by the template skip
    // it and rely on the template's orignAmount.
    if (particles.empty() && !std::exchange(finded, true)) {
        orignAmount.clear();
        for (engine::ParticleSystem* system : GetNode()->AllBelow<engine::ParticleSystem>(true)) {
            particles.emplace_back(system);
            orignAmount.push_back(system->maxParticles);
        }
    }
    // The two lists are paired by index, so without an amount for each system nothing is scaled.
    if (orignAmount.size() != particles.size()) return;
    for (std::size_t i = 0; i < particles.size(); ++i)
        if (particles[i])
            particles[i]->maxParticles =
                base::ToInt32(std::ceil(selfQuality * (globleQuality * static_cast<float>(orignAmount[i]))));
}

void ParticleObj::Active(bool active) {
    if (particles.empty() || std::exchange(selfActive, active) == active) return;
    for (const auto& system : particles)
        if (system) system->GetNode()->SetActive(active);
}

void ParticleObj::SetActiveEffect(bool active) {
    if (std::exchange(selfEffectActive, active) == active) return;
    for (const auto& node : UVObjList)
        if (node) node->SetActive(active);
}

void ParticleObj::SetRenderOrder(int order) {
    for (const auto& system : particles) {
        if (!system) continue;
        system->GetRenderer()->sortingOrder = order;
        for (engine::Renderer* renderer : system->GetNode()->AllBelow<engine::Renderer>())
            renderer->sortingOrder = order;
    }
}

void SceneKemoObjManager::Regeist(KemoObj& obj) {
    m_ObjDic.Set(obj.InstanceId(), &obj);
    obj.SetQuality(m_Quality);
}

void SceneKemoObjManager::SetQuality(float quality) {
    m_Quality = quality;
    for (auto entry = m_ObjDic.begin(); entry != m_ObjDic.end();) {
        if (!entry->second) {
            entry = m_ObjDic.Erase(entry);
            continue;
        }
        entry->second->SetQuality(quality);
        ++entry;
    }
}

} // namespace Engine
