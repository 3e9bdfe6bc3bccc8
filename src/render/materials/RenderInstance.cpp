/*
 * Wraps one renderer and mirrors its materials as a list of MaterialInstance. SetRenderOld takes
 * the originals, and AddMaterial appends extras behind them; MakeMaterialsOwn relies on that
 * order. Adding and removing rewrite the renderer's slots from the list, then tell the handlers,
 * which a RenderFadeInstance sets to follow the changes. Clear takes the extras out and restores
 * the layer before the wrappers go back to the pool.
 */
#include "render/materials/RenderInstance.h"

#include "engine/core/Node.h"
#include "render/materials/RenderObjectPool.h"

namespace Engine::Render {

RenderInstance::RenderInstance() = default;
RenderInstance::~RenderInstance() = default;

void RenderInstance::SetRenderOld(engine::Renderer& render) {
    m_OrignLayer = render.GetNode()->Layer();
    m_Render = &render;
    m_IsMeshRender =
        dynamic_cast<engine::MeshRenderer*>(&render) || dynamic_cast<engine::SkinnedMeshRenderer*>(&render);
    for (const auto& material : render.SharedMaterials())
        if (material) Append(material.Get(), true);
}

bool RenderInstance::IsTag(std::string_view tag) const { return m_Render && m_Render->GetNode()->Tag() == tag; }

void RenderInstance::SetRenderSortingOrder(int sortingOrder) {
    if (m_Render) m_Render->sortingOrder = sortingOrder;
}

// Changes the list only; updating the renderer's slots is left to the caller.
MaterialInstance& RenderInstance::Append(engine::Material* material, bool isOrign) {
    MaterialInstance& instance = *m_Material.emplace_back(RenderObjectPool::Instance().CreatMaterialInstance());
    instance.SetController(this);
    instance.SetMaterial(material);
    instance.SetOrign(isOrign);
    return instance;
}

MaterialInstance* RenderInstance::AddMaterial(engine::Material* m) {
    MaterialInstance& added = Append(m, false);
    FillSlots(true);
    OnAddMaterial(added);
    return &added;
}

void RenderInstance::RemoveMaterial(const MaterialInstance* m) {
    const auto found = std::ranges::find(m_Material, m, &std::unique_ptr<MaterialInstance>::get);
    if (found == m_Material.end()) return;
    // Kept alive past the erase, because the handler still needs it and the pool takes it back
    // last.
    auto removed = std::move(*found);
    m_Material.erase(found);
    FillSlots(true);
    OnRemoveMaterial(*removed);
    RenderObjectPool::Instance().RecycleMaterialInstance(removed);
}

void RenderInstance::MakeMaterialsOwn() {
    if (!m_Render) return;
    const bool hasExtras = HasExtraMaterial();
    // Extras step aside so that only originals are replaced: slots A, B, X shrink to A, B, turn
    // into the own A1, B1, and end as A1, B1, X.
    if (hasExtras) FillSlots(false);
    auto instance = m_Material.begin();
    // Empty slots are skipped as in SetRenderOld, so that materials and instances stay paired.
    for (const auto& own : m_Render->OwnMaterials())
        if (own && instance != m_Material.end()) (*instance++)->SetMaterial(own.Get());
    if (hasExtras) FillSlots(true);
}

bool RenderInstance::HasExtraMaterial() const {
    // An empty list counts as having no extras.
    return !std::ranges::all_of(m_Material, &MaterialInstance::IsOrignMaterial);
}

void RenderInstance::FillSlots(bool withExtras) {
    if (!m_Render) return;
    engine::Renderer::MaterialList slots;
    slots.reserve(m_Material.size());
    for (const auto& instance : m_Material)
        if (withExtras || instance->IsOrignMaterial()) slots.emplace_back(instance->MaterialObject());
    m_Render->SetSharedMaterials(std::move(slots));
}

std::unique_ptr<RenderFadeInstance> RenderInstance::CreatFadeInstance() {
    auto fade = RenderObjectPool::Instance().CreatRenderFadeInstance();
    fade->SetRenderInstance(*this);
    return fade;
}

void RenderInstance::RecycleFadeInstance(std::unique_ptr<RenderFadeInstance>& fade) {
    RenderObjectPool::Instance().RecycleRenderFadeInstance(fade);
}

void RenderInstance::Clear() {
    if (m_Render) {
        m_Render->GetNode()->SetLayer(m_OrignLayer);
        m_Render->SetEnabled(true);
    }
    // Must come before the recycling, which clears the materials and flags that FillSlots reads.
    if (HasExtraMaterial()) FillSlots(false);
    for (auto& instance : m_Material) RenderObjectPool::Instance().RecycleMaterialInstance(instance);
    m_Material.clear();
    m_Render = nullptr;
    OnAddMaterial.Reset();
    OnRemoveMaterial.Reset();
}

} // namespace Engine::Render
