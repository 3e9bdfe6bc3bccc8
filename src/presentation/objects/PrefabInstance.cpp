/*
 * Wraps a node so that it can serve several lives. SetGO takes the node and notes its name, tag,
 * layer and scale; Spwan and Recycle stand at the two ends of each life, and Release destroys the
 * node. Child parts are searched for when first needed and then kept across lives. They are held
 * by references that turn null if a part is destroyed, so the loops test each one.
 */
#include "presentation/objects/PrefabInstance.h"

#include "common/nodes/PrefabInfo.h"
#include "common/objects/SceneComponents.h"
#include "engine/render/Terrain.h"
#include "media/effects/EffectBase.h"
#include "presentation/scene/KemoObj.h"
#include "render/effects/ShaderData.h"
#include "resources/bundles/SceneNodeManager.h"
#include "world/body/RoleModelInfo.h"

using base::Vec3;

namespace Engine {

namespace {

template<class T, class List>
void Assign(PrefabInstance::Parts<T>& parts, const List& found) {
    parts.assign(found.begin(), found.end());
}

/// Of a renderer or a terrain.
template<class T>
void Illuminate(T& part, const PrefabInstance::LightMaps& maps) {
    // Parts with the same name share one entry; a part without an entry keeps the values it has.
    const auto found = maps.find(base::StringHash(part.Name()));
    if (found == maps.end()) return;
    const Render::LightMapData& map = found->second;
    part.lightmapIndex = map.index;
    part.lightmapScaleOffset = {map.x, map.y, map.z, map.w};
}

} // namespace

void PrefabInstance::SetGO(engine::Node& go) {
    m_IsOrign = false;
    m_GO = &go;
    m_OrignName = go.Name();
    m_OrignTag = go.Tag();
    m_OrignLayer = go.Layer();
    // Only x is kept, and 0 becomes 1 so that Spwan does not shrink the body to nothing.
    m_OrignScale = go.LocalScale().x == 0 ? 1 : go.LocalScale().x;
    if (m_PrefabID == 0) return;
    m_GOInfo = go.Get<KemoComponents::PrefabGOInfo>();
    m_RoleModel = go.Get<RoleModelInfo>();
    if (m_RoleModel && m_RoleModel->controller) m_RoleModel->controller->SetStepOffset(0);
    if (m_RoleModel) m_Animator = m_RoleModel->GetAnimator();
}

void PrefabInstance::Spwan() {
    if (m_GO) {
        m_GO->SetLocalScale(m_GOInfo ? m_GOInfo->orignScale : Vec3::One * m_OrignScale);
        if (m_PrefabID != 0) m_GO->SetActive(true);
    }
    // Opens the new life for one set of maps. The last ID is kept on purpose, as the node still
    // carries those values.
    m_LightMapApplyed = false;
    m_Valid = true;
    // A delay set in the last life must not carry over to this one.
    m_ResDelayTime = -1;
}

void PrefabInstance::Recycle() {
    if (engine::Node* go = GO()) {
        if (m_PrefabID != 0) go->SetActive(false);
        go->SetParent(m_OrignParent.Get());
        go->SetPosition({});
        go->SetRotation({});
        go->SetName(m_OrignName);
        go->SetTag(m_OrignTag);
        go->SetLayer(m_OrignLayer);
    }
    // The marks stay on the node for the next life; only the owner goes, so that the colliders of
    // an idle body no longer lead to it.
    for (const auto& mark : {m_MarkCom, m_HurtMark})
        if (mark) mark->owner = {};
    m_Valid = false;
}

void PrefabInstance::Release() {
    // An empty node did not come from SceneNodeManager and is destroyed directly; the others go
    // back through it.
    if (m_PrefabID == 0)
        engine::Destroy(m_GO);
    else if (m_GO)
        Com::Res::SceneNodeManager::Instance().Destroy(m_GO, m_ResDelayTime);
    m_GO = nullptr;
    m_Valid = false;
}

void PrefabInstance::SetParent(engine::Node* parent) {
    if (m_GO) m_GO->SetParent(parent ? parent : m_OrignParent.Get());
}

void PrefabInstance::SetOwner(const base::ObjectRef& owner) {
    if (!m_MarkCom) m_MarkCom = AddComponent<Common::MarkObject>();
    // The hurt collider may sit on another node than the body, so it gets a mark of its own.
    if (!m_HurtMark && m_RoleModel && m_RoleModel->hurtCollider)
        m_HurtMark = m_RoleModel->hurtCollider->GetNode()->GetOrAdd<Common::MarkObject>();
    for (const auto& mark : {m_MarkCom, m_HurtMark})
        if (mark) mark->owner = owner;
}

void PrefabInstance::SetCastShadow(bool cast) {
    // The value starts as true and outlives Recycle, just like the state of the renderers, so an
    // unchanged value needs no search and no writing.
    if (std::exchange(m_CastShadow, cast) == cast) return;
    FindChildRender();
    FindChildTerrain();
    for (const auto& renderer : m_ChildRender)
        if (renderer) renderer->castShadows = cast;
    for (const auto& terrain : m_ChildTerrain)
        if (terrain) terrain->castShadows = cast;
}

void PrefabInstance::ApplyLightMap(const LightMaps& lightMapData, int lightMapID) {
    // If set 5 was applied in the last life, 5 is skipped in this one and 7 is applied; after
    // that, any further set is ignored until the next Spwan.
    if (m_LightMapApplyed || m_LastLightMapID == lightMapID) return;
    m_LastLightMapID = lightMapID;
    m_LightMapApplyed = true;
    FindChildRender();
    FindChildTerrain();
    for (const auto& renderer : m_ChildRender)
        if (base::DynamicCast<engine::MeshRenderer>(renderer) ||
            base::DynamicCast<engine::SkinnedMeshRenderer>(renderer))
            Illuminate(*renderer, lightMapData);
    for (const auto& terrain : m_ChildTerrain)
        if (terrain) Illuminate(*terrain, lightMapData);
}

engine::Animator* PrefabInstance::AnimatorCom() {
    // Only a hit is kept; while there is no animator, each call searches again.
    if (!m_Animator && m_PrefabID != 0) m_Animator = GetComponent<engine::Animator>();
    return m_Animator.Get();
}

engine::CharacterController* PrefabInstance::GetCharacterController() {
    if (!m_Controller) m_Controller = GetComponent<engine::CharacterController>();
    return m_Controller.Get();
}

void PrefabInstance::FindChildRender() {
    // StartSearch marks the search as done only when there is a node, so a call before SetGO does
    // not use it up. Renderers added to the node later are not found.
    if (!StartSearch(m_RenderFinded)) return;
    // A role model or an effect has its own list of renderers, which saves the walk through the
    // nodes below.
    if (m_RoleModel)
        Assign(m_ChildRender, m_RoleModel->allRenderers);
    else if (const auto* effect = m_GO->Get<EffectBase>())
        Assign(m_ChildRender, effect->GetRenders());
    else
        Assign(m_ChildRender, m_GO->AllBelow<engine::Renderer>());
}

void PrefabInstance::FindChildTerrain() {
    if (StartSearch(m_TerrainFinded)) Assign(m_ChildTerrain, m_GO->AllBelow<engine::Terrain>());
}

void PrefabInstance::FindParticles() {
    if (StartSearch(m_ParticleFinded)) Assign(m_ChildParticle, m_GO->AllBelow<engine::ParticleSystem>());
}

void PrefabInstance::FindParticleCom() {
    if (StartSearch(m_particleComFinded)) m_ParticleCom = m_GO->Get<Engine::ParticleObj>();
}

} // namespace Engine
