/*
 * Keeps pooled wrappers for renderers and references to particles, and applies common settings to
 * both. The setters store a value and apply it to what is present, and AddGO reads the stored
 * values for what arrives later. Listeners of RenderEvent hear of a renderer after it is set up
 * and, when its body is removed, before it is recycled. Clear empties the lists, and Spwan
 * restores the default settings for the next use.
 */
#include "render/materials/RenderController.h"

#include "presentation/objects/PrefabInstance.h"
#include "presentation/scene/KemoObj.h"
#include "render/materials/RenderObjectPool.h"

namespace Engine {

using Render::RenderObjectPool;

namespace {
// A renderer may be destroyed while its instance is still listed, so such entries are skipped.
template<class F>
void EachRenderer(const RenderController::Instances& instances, F&& call) {
    for (const auto& instance : instances)
        if (engine::Renderer* renderer = instance->RendererCom()) call(*renderer);
}
} // namespace

RenderController::RenderController() : m_RenderSwicher({this, &RenderController::ActiveRender}) {}
RenderController::~RenderController() = default;

void RenderController::Spwan() {
    m_AllRenderLayer = m_AllRenderSortingOrder = 0;
    m_RenderSwicher.ResetToDefault();
    m_ParticleActive = m_EffectActive = true;
    m_ParticleQuality = 1;
}

void RenderController::AddGO(PrefabInstance& instance, bool isMain) {
    for (const auto& renderer : instance.ChildRender()) {
        if (!renderer) continue;
        auto* added = m_RenderInstance.emplace_back(RenderObjectPool::Instance().CreatRenderInstance()).get();
        // Must precede SetLayer below, since it records the renderer's layer for restoring it on
        // recycling.
        added->SetRenderOld(*renderer);
        added->SetMainRender(isMain);
        renderer->castShadows = renderer->receiveShadows = false; // the shadow projector draws them
        renderer->SetEnabled(IsRenderEnable());
        renderer->GetNode()->SetLayer(m_AllRenderLayer);
        renderer->sortingOrder = m_AllRenderSortingOrder;
        if (const auto skin = base::DynamicCast<engine::SkinnedMeshRenderer>(renderer))
            skin->updateWhenOffscreen = skin->motionVectors = false;
        // Comes last, so that listeners meet a renderer that already has its settings;
        // MaterialAddInstance adds its material here.
        RenderEvent.OnEvent(true, added);
    }
    instance.FindParticleCom();
    if (ParticleObj* particles = instance.ParticleObj()) {
        particles->Active(m_ParticleActive);
        particles->SetSelfQuality(m_ParticleQuality);
        particles->SetActiveEffect(m_EffectActive);
        m_ParticleObj.emplace_back(particles);
    }
}

void RenderController::RemoveGO(PrefabInstance& instance) {
    const auto& renderers = instance.ChildRender();
    // Runs backwards, so that erasing an entry does not shift those still to be visited.
    for (std::size_t i = m_RenderInstance.size(); i-- > 0;) {
        // Those whose renderer was destroyed go too, since nobody can name them any more.
        const engine::Renderer* renderer = m_RenderInstance[i]->RendererCom();
        if (renderer && std::find(renderers.begin(), renderers.end(), renderer) == renderers.end()) continue;
        // Listeners find their entries by this pointer and need the instance intact, so the event
        // precedes the recycling.
        RenderEvent.OnEvent(false, m_RenderInstance[i].get());
        RenderObjectPool::Instance().RecycleRenderInstance(m_RenderInstance[i]);
        m_RenderInstance.erase(m_RenderInstance.begin() + static_cast<std::ptrdiff_t>(i));
    }
    const auto particles = std::find(m_ParticleObj.begin(), m_ParticleObj.end(), instance.ParticleObj());
    // The particles keep their last settings; the controller only forgets them.
    if (particles != m_ParticleObj.end()) m_ParticleObj.erase(particles);
}

std::vector<engine::Renderer*> RenderController::MainMeshes() const {
    std::vector<engine::Renderer*> meshes;
    for (const auto& instance : m_RenderInstance)
        if (instance->RendererCom() && instance->IsMainRender() && instance->IsMeshRender())
            meshes.push_back(instance->RendererCom());
    return meshes;
}

void RenderController::SetAllRenderLayer(int layer) {
    m_AllRenderLayer = layer;
    EachRenderer(m_RenderInstance, [=](engine::Renderer& renderer) { renderer.GetNode()->SetLayer(layer); });
}

void RenderController::SetAllRenderSortingOrder(int order) {
    m_AllRenderSortingOrder = order;
    for (const auto& instance : m_RenderInstance) instance->SetRenderSortingOrder(order);
}

// Stores nothing itself: AddGO asks the switcher on behalf of renderers that come later.
void RenderController::ActiveRender(bool active) {
    EachRenderer(m_RenderInstance, [=](engine::Renderer& renderer) { renderer.SetEnabled(active); });
}

void RenderController::ActiveParticle(bool active) {
    m_ParticleActive = active;
    for (const auto& particles : m_ParticleObj)
        if (particles) particles->Active(active);
}

void RenderController::SetParticleQuality(float quality) {
    m_ParticleQuality = quality;
    for (const auto& particles : m_ParticleObj)
        if (particles) particles->SetSelfQuality(quality);
}

void RenderController::SetActiveEffect(bool active) {
    // An unchanged flag needs no pass, since AddGO already gave it to particles that came later.
    if (std::exchange(m_EffectActive, active) == active) return;
    for (const auto& particles : m_ParticleObj)
        if (particles) particles->SetActiveEffect(active);
}

void RenderController::Clear() {
    for (auto& instance : m_RenderInstance) RenderObjectPool::Instance().RecycleRenderInstance(instance);
    m_RenderInstance.clear();
    // The list is already empty, so a switch back to the default reaches no renderer here;
    // RenderInstance::Clear enables each one itself.
    m_RenderSwicher.ResetToDefault();
    m_ParticleObj.clear();
    RenderEvent.Clear();
}

} // namespace Engine
