/*
 * Counts how often each material id was added, so that the first AddMaterial takes an instance
 * from the pool and the last RemoveMaterial gives it back.
 */
#include "presentation/avatar/AvatarAddMaterial.h"

#include "presentation/avatar/CsAvatar.h"
#include "render/materials/RenderObjectPool.h"

namespace Engine {

using Render::RenderObjectPool;

AvatarAddMaterial::AvatarAddMaterial() = default;
AvatarAddMaterial::~AvatarAddMaterial() = default;

void AvatarAddMaterial::AddMaterial(int id, bool onlyMainBody) {
    AddInstance& record = m_Material[id];
    if (++record.count > 1) return;
    record.instance = RenderObjectPool::Instance().CreatMaterialAddInstance();
    record.instance->SetController(&Avatar().RenderCenter());
    record.instance->Init();
    record.instance->AddMaterial(id, onlyMainBody);
}

void AvatarAddMaterial::RemoveMaterial(int id) {
    const auto found = m_Material.find(id);
    if (found == m_Material.end() || --found->second.count > 0) return;
    RenderObjectPool::Instance().RecycleMaterialAddInstance(found->second.instance);
    m_Material.erase(found);
}

void AvatarAddMaterial::Clear() {
    // Gives back each instance whatever its count. A RemoveMaterial that comes afterwards finds no
    // record and does nothing, so a late remove does no harm.
    for (auto& [id, record] : m_Material) RenderObjectPool::Instance().RecycleMaterialAddInstance(record.instance);
    m_Material.clear();
}

} // namespace Engine
