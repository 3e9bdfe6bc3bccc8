/*
 * Loads a material by id and appends it to the fitting renderers of a controller. The load's
 * callback covers the renderers present at that moment, and the controller's events cover those
 * that come or go later. Both paths meet in OnAddRender, which does nothing until the material is
 * there.
 */
#include "render/materials/MaterialAddInstance.h"

#include "render/materials/MaterialInstance.h"
#include "render/materials/RenderInstance.h"
#include "resources/bundles/AssetsLoadManager.h"
#include "resources/bundles/EngineObjectManager.h"

using Com::Res::AssetsLoadManager;
using Com::Res::EngineObjectManager;

namespace Engine::Render {

MaterialAddInstance::MaterialAddInstance() = default;
MaterialAddInstance::~MaterialAddInstance() = default;

void MaterialAddInstance::Init() {
    m_Controller->RenderEvent.AddEvent(this);
    m_Loader = AssetsLoadManager::Instance().CreatSingleLoader();
}

void MaterialAddInstance::AddMaterial(int materialID, bool onlyMainRender) {
    // Set before loading, since the load's callback filters renderers by it.
    m_OnlyMainBody = onlyMainRender;
    base::Deref(m_Loader).Load(materialID, 0, {}, this);
}

void MaterialAddInstance::OnResourcePrepare(Com::Res::BaseAssetsLoader*, int, int id, const base::Variant&) {
    EngineObjectManager::Instance().ReturnEngineObject(m_UseID);
    m_UseID = EngineObjectManager::Instance().GetEngineObject(id, m_Material);
    if (!m_Controller) return;
    for (const auto& instance : m_Controller->RenderInstance()) OnAddRender(*instance);
}

void MaterialAddInstance::OnRenderChange(bool isAdd, RenderInstance* ins) {
    if (isAdd) return OnAddRender(*ins);
    // The renderer is about to be recycled together with its materials, so dropping the reference
    // is enough.
    std::erase_if(m_AddMaterial, [=](const auto& entry) { return !entry || entry->Controller() == ins; });
}

void MaterialAddInstance::OnAddRender(RenderInstance& ins) {
    if (m_Material && CheckRenderValid(ins)) m_AddMaterial.emplace_back(ins.AddMaterial(m_Material.Get()));
}

bool MaterialAddInstance::CheckRenderValid(const RenderInstance& ins) const {
    // With m_OnlyMainBody set, an attachment's mesh is refused; without it, the same mesh passes
    // unless its node is tagged Effect.
    return ins.IsMeshRender() && (ins.IsMainRender() || !m_OnlyMainBody) && !ins.IsTag("Effect");
}

void MaterialAddInstance::RemoveMaterial() {
    // A load still under way must not deliver its material after the removal.
    if (m_Loader) m_Loader->Stop();
    for (const auto& entry : m_AddMaterial)
        if (entry) entry->Controller()->RemoveMaterial(entry.Get());
    m_AddMaterial.clear();
    m_Material = nullptr;
}

void MaterialAddInstance::Clear() {
    if (m_Controller) m_Controller->RenderEvent.RemoveEvent(this);
    // The material leaves the renderers before its engine object is returned below.
    RemoveMaterial();
    AssetsLoadManager::Instance().Recycle(m_Loader);
    m_Controller = nullptr;
    EngineObjectManager::Instance().ReturnEngineObject(m_UseID);
}

} // namespace Engine::Render
